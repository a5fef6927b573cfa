#include "ui/text/Hyperlink.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/stil/Theme.h"
#include "ui/media/Brush.h"
#include "ui/text/Adresse.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Hyperlink, NavigateUriProperty, .Changed = &Hyperlink::Aktualisiere);
TERVAN_DEFINIERE(Hyperlink, CommandProperty, .Changed = &Hyperlink::PruefeCommand);
TERVAN_DEFINIERE(Hyperlink, CommandParameterProperty, .Changed = &Hyperlink::PruefeCommand);
TERVAN_DEFINIERE(Hyperlink, IsEnabledProperty, .DefaultValue = true, .Changed = &Hyperlink::Aktualisiere);
TERVAN_DEFINIERE(Hyperlink, ToolTipProperty, .Changed = &Hyperlink::Aktualisiere);
const RoutedEvent<RequestNavigateEventArgs> Hyperlink::RequestNavigateEvent{Klasse(), u"RequestNavigate",
                                                                            RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> Hyperlink::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};

void Hyperlink::Aktualisiere() {
    if (auto* block = Als<TextBlock>(Wurzel()))
        block->VerweisGeaendert(*this);
}

void Hyperlink::PruefeCommand() {
    PruefeZugriff(); // commands may tell of changes on any thread
    if (befehl_.Pruefe(Command(), CommandParameter(), {this, &Hyperlink::PruefeCommand}))
        Aktualisiere();
}

// Following -----------------------------------------------------------------------------------

void Hyperlink::Loese() {
    constexpr int hoechstens = 16;
    if (!Wirksam())
        return;
    if (tiefe_ >= hoechstens) {
        Anwendung::Melde(std::make_exception_ptr(
            InvalidOperationException(Verbinde(u"Ein Handler löst den Hyperlink immer wieder aus (mehr als ",
                                               hoechstens, u" Stufen); das weitere Auslösen entfällt."))));
        return;
    }
    SignalArgs::Bereich bereich;
    Sammler fehler;
    tiefe_++;
    Endlich([&] { Folge(fehler); }, [&] { tiefe_--; });
    SignalArgs::Wirf(fehler);
}

void Hyperlink::Folge(Sammler& fehler) {
    if (const std::u16string uri = NavigateUri(); !uri.empty())
        Navigiere(uri, fehler);
    RoutedEventArgs e(ClickEvent);
    SignalArgs::RufeAlle(fehler, Click, *this, e);
    if (auto* command = Command())
        SignalArgs::Versuche(fehler, [&] {
            if (Objekt* parameter = CommandParameter(); command->CanExecute(parameter))
                command->Execute(parameter);
        });
}

void Hyperlink::Navigiere(const std::u16string& uri, Sammler& fehler) {
    RequestNavigateEventArgs e(uri);
    e.Link = this;
    SignalArgs::RufeAlle(fehler, RequestNavigate, *this, e);
    if (auto* block = Als<TextBlock>(Wurzel()))
        SignalArgs::Versuche(fehler, [&] { block->RaiseEvent(e); });
    Oeffne(e, fehler);
}

void Hyperlink::Oeffne(const RequestNavigateEventArgs& e, Sammler& fehler) {
    if (!e.Handled && ErlaubtesSchema(e.Uri))
        SignalArgs::Versuche(fehler, [&] { Anwendung::Verweisoeffner(e.Uri); });
}

bool Hyperlink::ErlaubtesSchema(std::u16string_view uri) {
    const auto adresse = Adresse::Lies(uri);
    return adresse &&
           (adresse->Schema == u"http" || adresse->Schema == u"https" || adresse->Schema == u"mailto");
}

std::u16string Hyperlink::Zieladresse(std::u16string_view uri) {
    auto adresse = Adresse::Lies(uri);
    if (!adresse)
        return {};
    adresse->Host = adresse->NetzHost();
    if (adresse->Benutzer.empty() || adresse->Host.empty())
        return adresse->Text();
    return u"Host " + adresse->Host + u": " + adresse->Text();
}

// Look -------------------------------------------------------------------------------------------

Ref<Media::Brush> Hyperlink::Farbe(const FrameworkElement& block) const {
    auto farbe = [&](const Ref<Media::Brush>& eigene, const Ref<Media::Brush>& ersatz, auto& schluessel) {
        return eigene ? eigene : ersatz ? ersatz : block.TryFindResource(schluessel).value_or(nullptr);
    };
    if (!Wirksam() || !block.IsEnabled())
        return farbe(Aussehen.Aus, nullptr, Theme::TextfarbeAus);
    if (IstGedrueckt)
        return farbe(Aussehen.Aktiv, Aussehen.Normal, VerweisfarbeGedrueckt);
    if (IstBesucht)
        return farbe(Aussehen.Besucht, nullptr, VerweisfarbeBesucht);
    return farbe(Aussehen.Normal, nullptr, IstUnterZeiger ? VerweisfarbeUeber : Verweisfarbe);
}

bool Hyperlink::IstUnterstrichen() const {
    return Aussehen.Unterstrich != LinkBehavior::NeverUnderline &&
           (Aussehen.Unterstrich != LinkBehavior::HoverUnderline || IstUnterZeiger);
}

} // namespace Tervan::UI::Controls
