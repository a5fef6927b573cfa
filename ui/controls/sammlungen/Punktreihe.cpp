/*
 * Shared behaviour of rows of dots: drawing, keys, clicks, accessibility and the tie to a
 * selector. Derived classes supply count, place and the look of a dot, and every input ends in
 * their GeheZu. Changes run both ways: Folge subscribes to a selector and Uebernimm brings its
 * state in, while TeileMit carries a new place back. The flag uebernimmt_ keeps the first
 * direction from setting off the second.
 */
#include "ui/controls/sammlungen/Punktreihe.h"

#include "basis/fehler/Solange.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Automation::Peers {

// Offers the row as a range counted from 1, while the control counts from 0.
class PunktreiheAutomationPeer final : public PeerFuer<Controls::Punktreihe, Provider::IRangeValueProvider> {
    TERVAN_KLASSE(PunktreiheAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    double Value() const override { return Element().Stelle() + 1; }
    double Minimum() const override { return 1; }
    // At least 1, so the range is valid even without pages.
    double Maximum() const override { return std::max(1, Element().Anzahl()); }
    double SmallChange() const override { return 1; }
    double LargeChange() const override { return 1; }
    bool IsReadOnly() const override { return !Element().IsEnabled(); }
    void SetValue(double wert) override {
        // Written as a negation so that NaN is refused too. Fractions within the range are cut
        // off: 3.7 leads to index 2.
        if (!(wert >= Minimum() && wert <= Maximum()))
            throw ArgumentOutOfRangeException(u"wert");
        Aktives(u"Blättern").GeheZu(int32_t(wert) - 1);
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

void Punktreihe::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    HorizontalAlignmentProperty.OverrideMetadata(Klasse(), UI::HorizontalAlignment::Center);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Punktreihe::BeiTaste);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &Punktreihe::BeimDruck);
}

void Punktreihe::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Schieberegler);
}

/// The dots are drawn; only the frame of the focus is an element.
ControlTemplate* Punktreihe::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Control>([](Control&, VorlagenKontext& kontext) {
        Themes::ZeigeFokus(kontext);
        return Neu<Layout::Panel>();
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> Punktreihe::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PunktreiheAutomationPeer>(*this);
}

// The dots ------------------------------------------------------------------------------------------

void Punktreihe::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    // The dots are painted here and are no elements of their own, so a change of what Farbe
    // depends on has to ask for a new picture.
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &TextElement::ForegroundProperty)
        InvalidateVisual();
}

// Keeps the current dot in the middle where it can. With 10 pages and 5 dots, place 4 starts at 2,
// place 1 at 0, and place 9 at 5 instead of 7, so the window never runs past the end.
int32_t Punktreihe::Erster() const {
    const int32_t fenster = Sichtbare();
    return fenster >= Anzahl() ? 0 : Begrenze(Stelle() - fenster / 2, 0, Anzahl() - fenster);
}

Ref<Media::Brush> Punktreihe::Farbe(bool aktuell) const {
    if (aktuell)
        return IsEnabled() ? TextElement::WirksamerVordergrund(*this)
                           : Themes::Suche(*this, Themes::Farben::TextAus);
    // The call is virtual, so a colour set in a derived class also gives the pale one. Its alpha
    // is scaled by 102/255, so 255 becomes 102; a brush that is not one solid colour is replaced
    // by grey.
    const Ref<Media::Brush> voll = Farbe(true);
    const auto* farbe = Als<Media::SolidColorBrush>(voll);
    Media::Color blass = farbe ? farbe->Color() : Media::Color{255, 128, 128, 128};
    blass.A = uint8_t(blass.A * 0x66 / 255);
    return Neu<Media::SolidColorBrush>(blass);
}

void Punktreihe::OnRender(Media::DrawingContext& zeichnung) {
    const double schritt = Schritt();
    zeichnung.PushClip(Kasten()); // there may be room for fewer
    for (int32_t i = 0; i < Sichtbare(); i++)
        Zeichne(zeichnung, {Anfang() + i * schritt + schritt / 2, ActualHeight() / 2},
                Erster() + i == Stelle());
    zeichnung.Pop();
}

// The selector ----------------------------------------------------------------------------------------

void Punktreihe::Folge(Selector* selector) {
    const Ref<Selector> alt = selector_.Hole();
    // Following the same selector again must not subscribe twice.
    if (selector == alt)
        return;
    if (alt) {
        gewaehlt_->Dispose();
        alt->Items().CollectionChanged -= {this, &Punktreihe::EintraegeGeaendert};
    }
    // Set before Uebernimm, which reads the selector from here. Null ends the following and leaves
    // count and place as they are.
    selector_ = Schwach<Selector>(selector);
    if (selector) {
        gewaehlt_ =
            selector->Abonniere(Selector::SelectedIndexProperty, Rueckruf<>(this, &Punktreihe::Uebernimm));
        selector->Items().CollectionChanged += {this, &Punktreihe::EintraegeGeaendert};
        Uebernimm();
    }
}

void Punktreihe::Uebernimm() {
    // Setting the number may itself move the place. While the flag is held, TeileMit does not
    // write such a passing place into the selector.
    if (const Ref<Selector> selector = selector_.Hole())
        Solange(uebernimmt_, [&] { Uebernimm(selector->AnzeigeAnzahl(), selector->SelectedIndex()); });
}

void Punktreihe::TeileMit(int32_t stelle) {
    const Ref<Selector> selector = selector_.Hole();
    // Places the selector does not have are kept back, such as -1 or one beyond its entries.
    if (selector && !uebernimmt_ && stelle >= 0 && stelle < selector->AnzeigeAnzahl())
        selector->SetSelectedIndex(stelle);
}

// What the user does ------------------------------------------------------------------------------------

void Punktreihe::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    // Rounds down, so that a click just left of the first dot gives -1 and not 0. At a step of 12,
    // 30 to the right of the start is dot 2; if the window begins at 5, that is page 7.
    const double i = std::floor((e.PositionIn(*this).X - Anfang()) / Schritt());
    if (!(i >= 0 && i < Sichtbare()))
        return;
    e.Handled = true;
    GeheZu(Erster() + int32_t(i));
}

void Punktreihe::BeiTaste(Eingabe::KeyEventArgs& e) {
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    if (e.Modifikatoren != Eingabe::ModifierKeys::None || (taste != Key::Left && taste != Key::Right))
        return;
    const int32_t ziel = Stelle() + (taste == Key::Left ? -1 : 1);
    // At either end the key stays unhandled, so that others may still use it.
    if (ziel < 0 || ziel >= Anzahl())
        return;
    e.Handled = true;
    GeheZu(ziel);
}

} // namespace Tervan::UI::Controls
