#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"

namespace Tervan::UI::Controls {

enum class NotificationType : uint8_t { Information, Success, Warning, Error };
TERVAN_AUFZAEHLUNG(NotificationType, Information, Success, Warning, Error)

/// A message that can be clicked and closed. Who places it decides where it stands, and for how long.
class NotificationCard : public ButtonBase {
    TERVAN_KLASSE(NotificationCard, ButtonBase, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Title=\"Titel\" Message=\"Text\"")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    TERVAN_EIGENSCHAFT(std::u16string, Message)
    TERVAN_EIGENSCHAFT(Controls::NotificationType, NotificationType)

    /// By its cross; it doesn't go by itself.
    Ereignis<NotificationCard&, RoutedEventArgs&> SchliessenAngefordert;
    /// For who places it: the pointer has come, or gone.
    Rueckruf<bool> ZeigerUeber;

protected:
    void OnApplyTemplate() override;
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    void OnContentChanged(Objekt*) override {}

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void TextGeaendert();
    void ArtGeaendert();
    void ZuGeklickt(UIElement&, RoutedEventArgs& e);
    void Betreten(RoutedEventArgs&) { ZeigerUeber(true); }
    void Verlassen(RoutedEventArgs&) { ZeigerUeber(false); }
};

/// A short message, perhaps with something to do about it.
class Snackbar : public Control {
    TERVAN_KLASSE(Snackbar, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(AktionGeklickt)
    TERVAN_ABLAGE(u"Message=\"Text\" ActionText=\"Aktion\"")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Message)
    /// Empty for none.
    TERVAN_EIGENSCHAFT(std::u16string, ActionText)

    Ereignis<Snackbar&, RoutedEventArgs&> AktionGeklickt;
    Rueckruf<bool> ZeigerUeber;

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void TextGeaendert();
    void Geklickt(UIElement&, RoutedEventArgs& e);
    void Betreten(RoutedEventArgs&) { ZeigerUeber(true); }
    void Verlassen(RoutedEventArgs&) { ZeigerUeber(false); }
};

} // namespace Tervan::UI::Controls
