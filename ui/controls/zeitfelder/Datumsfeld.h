#pragma once

#include "ui/controls/datum/Kalenderformat.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class Border;
class Button;
class Popup;

/// Base of fields for dates and times: something to type into, and a calendar or drums that drop down.
class Datumsfeld : public Control {
    TERVAN_KLASSE(Datumsfeld, Control, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, IsDropDownOpen)
    /// Null: that of the language in which the controls speak.
    TERVAN_EIGENSCHAFT(Ref<Controls::Kalenderformat>, Kalenderformat)
    Ref<Controls::Kalenderformat> GeltendesFormat() const;

    /// For what drops down: in a window that is smaller than the calendar, it scrolls.
    static Ref<UIElement> Rollend(const Ref<UIElement>& kalender);

protected:
    Datumsfeld() = default;

    // What the kinds of fields decide -------------------------------------------------------------

    /// The part that is typed into; null without a template.
    virtual UIElement* Feld() const = 0;
    /// What the button says to assistive programs.
    virtual std::u16string Knopfname() const = 0;
    virtual void FormatGeaendert() = 0;
    /// In the language of the controls.
    virtual void Beschrifte();
    /// Before and after it drops down. Afterwards the focus may go there.
    virtual void BereiteKlappe() {}
    virtual void Aufgeklappt() = 0;
    virtual void Zugeklappt() {}

    void Aufbau() override;
    void OnApplyTemplate() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;

    /// For templates: PART_Klappe with the content on the given surface.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche, Ref<UIElement> inhalt);

private:
    static void RichteKlasseEin();
    void OffenGeaendert();
    void ZeigeFokus();
    void PopupZu(Popup&) { SetIsDropDownOpen(false); }
    void KulturGeaendert();
    void VorTaste(Eingabe::KeyEventArgs& e);
    void BeimKlick(RoutedEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);

    Ref<Popup> popup_;
    Ref<Button> knopf_;
};

} // namespace Tervan::UI::Controls
