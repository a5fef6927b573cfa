#pragma once

#include "ui/core/eingabe/Befehl.h"
#include "ui/core/stil/RessourcenSchluessel.h"
#include "ui/text/Inline.h"

namespace Tervan::UI {
class FrameworkElement;
}

namespace Tervan::UI::Controls {

class Hyperlink;
class RequestNavigateEventArgs;

/// When links are underlined.
enum class LinkBehavior : uint8_t { SystemDefault, AlwaysUnderline, HoverUnderline, NeverUnderline };
TERVAN_AUFZAEHLUNG(LinkBehavior, SystemDefault, AlwaysUnderline, HoverUnderline, NeverUnderline)

/// Text that leads somewhere: a text block puts an area over it that takes clicks
/// and the focus.
class Hyperlink : public Span {
    TERVAN_KLASSE(Hyperlink, Span, u"Tervan.UI.Controls")
    TERVAN_INHALT(Inlines)
    TERVAN_STANDARDEREIGNIS(Click)

public:
    /// Where Anwendung::Verweisoeffner is to go; a program that sets none deals with RequestNavigate itself.
    /// Empty for links that only do something.
    TERVAN_EIGENSCHAFT(std::u16string, NavigateUri)
    /// While it can't run, the link is disabled.
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)
    TERVAN_EIGENSCHAFT(bool, IsEnabled)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, ToolTip)
    /// Whether following the link does anything.
    bool Wirksam() const { return IsEnabled() && befehl_.Ausfuehrbar(); }

    Ereignis<Hyperlink&, RoutedEventArgs&> Click;
    /// Also raised on the text block, from where it travels up.
    Ereignis<Hyperlink&, RequestNavigateEventArgs&> RequestNavigate;
    static const RoutedEvent<RoutedEventArgs> ClickEvent;
    static const RoutedEvent<RequestNavigateEventArgs> RequestNavigateEvent;

    /// Follows the link: asks to go to its address, clicks, and runs the command. All three happen, whatever
    /// fails; the first failure that nobody takes is raised at the end.
    void Loese();

    // Addresses ---------------------------------------------------------------------------

    /// Has the application open the address, unless a handler has dealt with it or it is none of the web's.
    static void Oeffne(const RequestNavigateEventArgs& e, Sammler& fehler);
    /// True for http, https and mailto.
    static bool ErlaubtesSchema(std::u16string_view uri);
    /// An address as people should read it before they go there: nothing in it hides the real host.
    static std::u16string Zieladresse(std::u16string_view uri);

    // Look ----------------------------------------------------------------------------------

    /// What does not come from the theme. Whoever changes it calls TextBlock::VerweisGeaendert.
    struct Eigenes {
        Ref<Media::Brush> Normal, Aktiv, Besucht, Aus;
        LinkBehavior Unterstrich = LinkBehavior::SystemDefault;
    } Aussehen;
    bool IstBesucht = false;
    bool IstUnterZeiger = false;
    bool IstGedrueckt = false;
    /// The colour of the link now, on a block that is enabled or not; null for that of the text.
    Ref<Media::Brush> Farbe(const FrameworkElement& block) const;
    bool IstUnterstrichen() const;

    static constexpr RessourcenSchluessel<Ref<Media::Brush>> Verweisfarbe{u"Theme.Verweis"},
        VerweisfarbeUeber{u"Theme.VerweisUeber"}, VerweisfarbeGedrueckt{u"Theme.VerweisGedrueckt"},
        VerweisfarbeBesucht{u"Theme.VerweisBesucht"};

private:
    void Aktualisiere();
    void PruefeCommand();
    void Folge(Sammler& fehler);
    void Navigiere(const std::u16string& uri, Sammler& fehler);

    int tiefe_ = 0; // of links followed by their own handlers
    Befehle::Befehlswache befehl_;
};

/// Somebody wants to go to an address. Who takes the matter over sets Handled.
class RequestNavigateEventArgs : public RoutedEventArgs {
public:
    explicit RequestNavigateEventArgs(std::u16string uri)
        : RoutedEventArgs(Hyperlink::RequestNavigateEvent, Abgeleitet()), Uri(std::move(uri)) {}

    const std::u16string Uri;
    /// Null for buttons.
    Hyperlink* Link = nullptr;
};

} // namespace Tervan::UI::Controls
