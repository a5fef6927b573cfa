/*
 * Shows a rating as a row of stars and lets a user change it by pointer, key or automation. These
 * three end in SetzeVomBenutzer, which marks the change as the user's for the event; the coercion
 * by Gerundet then puts each rating on the grid of StepSize. While no pointer is held, hovering
 * sets just a preview, which drawing prefers to the rating. A press remembers the rating it found,
 * moves follow the pointer, and the release decides whether the change stays, is taken back or
 * clears the rating. Measuring, drawing and hit testing share the same star size and gap, so they
 * have to change together.
 */
#include "ui/controls/regler/RatingBar.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Automation::Peers {

class RatingBarAutomationPeer final
    : public PeerFuer<Controls::RatingBar, Provider::IRangeValueProvider, Provider::IValueProvider> {
    TERVAN_KLASSE(RatingBarAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override {
        const std::u16string name = PeerFuer::GetName();
        return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::Bewertung) : name;
    }
    double Value() const override { return Element().Rating(); }
    double Minimum() const override { return 0; }
    double Maximum() const override { return Element().NumStars(); }
    double SmallChange() const override { return Element().StepSize(); }
    // One whole star, however fine StepSize is.
    double LargeChange() const override { return 1; }
    bool IsReadOnly() const override { return Element().IsIndicator() || !Element().IsEnabled(); }
    void SetValue(double wert) override {
        auto& leiste = Aktives(u"Wert setzen");
        if (leiste.IsIndicator())
            throw InvalidOperationException(u"Wert setzen ist nicht möglich: Die Sternleiste zeigt nur an.");
        // The negated form refuses NaN as well, which Gerundet would otherwise turn into 0.
        if (!(wert >= 0 && wert <= Maximum()))
            throw InvalidOperationException(
                Verbinde(u"Der Wert liegt nicht zwischen 0 und ", leiste.NumStars(), u"."));
        // Counts as a change by the user; a value between two steps is accepted and rounded by the
        // coercion.
        leiste.SetzeVomBenutzer(wert);
    }
    std::u16string ValueText() const override { return Element().Wertetext(); }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(
            u"Der Text der Sternleiste ist nur lesbar; den Wert setzt RangeValue.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using namespace Themes;
using Eingabe::Key;

namespace {

constexpr int32_t MaxSterne = 100;

const Farbe Stern{u"Theme.BewertungStern", Farben::Akzent};
const Farbe Leer{u"Theme.BewertungLeer", Farben::TextSekundaer};
const Farbe Vorschau{u"Theme.BewertungVorschau", Farben::AkzentUeber};
const Farbe Aus{u"Theme.BewertungAus", Farben::TextAus};
const Mass<double> SternGroesse{u"Theme.BewertungGroesse", 20}, SternAbstand{u"Theme.BewertungAbstand", 4};

} // namespace

TERVAN_DEFINIERE(RatingBar, NumStarsProperty, .DefaultValue = 5, .Changed = &RatingBar::RasterGeaendert,
                 .Validate = &RatingBar::PruefeAnzahl);
TERVAN_DEFINIERE(RatingBar, RatingProperty, .Changed = &RatingBar::RatingGeaendert,
                 .Coerce = &RatingBar::Gerundet);
// Gerundet and WertBei divide by the step, so 0 must not get through.
TERVAN_DEFINIERE(
    RatingBar, StepSizeProperty, .DefaultValue = 1, .Changed = &RatingBar::RasterGeaendert,
    .Validate = [](double schritt) { return IstEndlich(schritt) && schritt > 0; });
TERVAN_DEFINIERE(RatingBar, IsIndicatorProperty, .Changed = &RatingBar::AnzeigeGeaendert);
TERVAN_DEFINIERE(RatingBar, IsClearEnabledProperty, .DefaultValue = true);
TERVAN_DEFINIERE(RatingBar, IsDirectionReversedProperty, .Changed = &RatingBar::InvalidateVisual);

void RatingBar::RichteKlasseEin() {
    Fluent::Gestalte<Aussehen>(Klasse());
    PointerPressedEvent.RegisterClassHandler(Klasse(), &RatingBar::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &RatingBar::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &RatingBar::Losgelassen);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &RatingBar::Verlassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &RatingBar::FangVerloren);
    KeyDownEvent.RegisterClassHandler(Klasse(), &RatingBar::BeiTaste);
}

Ref<Style> RatingBar::Aussehen() {
    // The padding of 3 keeps the stars clear of the focus frame, whose stroke of 2 along a
    // rectangle set in by 1 covers the outermost 2 units.
    return Stil<RatingBar>({
        {PaddingProperty, {3, 3, 3, 3}},
        {HorizontalAlignmentProperty, HorizontalAlignment::Left},
        {VerticalAlignmentProperty, VerticalAlignment::Center},
    });
}

void RatingBar::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Schieberegler);
    Automation().SetAktionen(Automation::AutomationAktionen::WertSetzen);
    HoereMit();
}

void RatingBar::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Control::EigenschaftGeaendert(eigenschaft);
    // Both change colours or the frame and leave the size as it is, so a repaint is enough.
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &IsFocusVisibleProperty)
        InvalidateVisual();
}

Ref<Automation::Peers::AutomationPeer> RatingBar::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::RatingBarAutomationPeer>(*this);
}

// The rating --------------------------------------------------------------------------------------

bool RatingBar::PruefeAnzahl(int32_t anzahl) {
    // Throws instead of returning false, so that the message can name the permitted range.
    if (anzahl < 1 || anzahl > MaxSterne)
        throw ArgumentOutOfRangeException(u"NumStars", Verbinde(u"1 bis ", MaxSterne, u" Sterne."),
                                          WertText(anzahl));
    return true;
}

double RatingBar::Gerundet(double wert) const {
    if (!IstEndlich(wert))
        return 0;
    // A step of 0.5 turns 3.3 into 3.5. Clamping comes last, so the full rating can be reached
    // even off the grid: with 5 stars and a step of 2, 5 is rounded to 6 and cut back to 5.
    return std::clamp(std::round(wert / StepSize()) * StepSize(), 0.0, double(NumStars()));
}

void RatingBar::RasterGeaendert() {
    // The rating may no longer fit: going from 5 stars to 3 turns a rating of 4 into 3.
    CoerceValue(RatingProperty);
    InvalidateMeasure();
    InvalidateVisual();
}

void RatingBar::AnzeigeGeaendert() {
    // A bar that just displays takes no keyboard focus, and a preview left from hovering would
    // hide the rating.
    SetFocusable(!IsIndicator());
    SetzeVorschau({});
}

void RatingBar::RatingGeaendert(double alt, double neu) {
    InvalidateVisual();
    RatingChanged(*this, {alt, neu, vomBenutzer_});
}

void RatingBar::SetzeVomBenutzer(double rating) {
    // RatingGeaendert reads the flag while SetRating runs, so the setting has to happen inside the
    // call.
    Solange(vomBenutzer_, [&] { SetRating(rating); });
}

std::u16string RatingBar::Wertetext() const {
    if (Rating() <= 0)
        return Standardtexte::Text(Standardtext::KeineBewertung);
    // Two decimals hide what the arithmetic leaves behind: 3.3333 becomes 3.33 and
    // 0.30000000000000004 becomes 0.3.
    std::u16string zahl = WertText(std::round(Rating() * 100) / 100);
    if (Standardtexte::Sprache() != u"en")
        std::ranges::replace(zahl, u'.', u',');
    return Formatiere(Standardtexte::Text(Standardtext::SterneVon), zahl, NumStars());
}

// Drawing -----------------------------------------------------------------------------------------

double RatingBar::Groesse() const { return std::clamp(Suche(*this, SternGroesse), 1.0, 200.0); }
double RatingBar::Abstand() const { return std::min(Suche(*this, SternAbstand), 100.0); }

// The space on offer is ignored. With the defaults, 5 stars of 20, 4 gaps of 4 and the padding
// make 122 by 26.
Size RatingBar::MeasureOverride(Size) {
    const Thickness p = Padding();
    return {NumStars() * Groesse() + (NumStars() - 1) * Abstand() + p.Left + p.Right,
            Groesse() + p.Top + p.Bottom};
}

double RatingBar::SternX(int32_t stern) const {
    // At a width of 122, star 1 stands at 27. Reversed, star 0 stands at 99 on the right and star
    // 4 at 3.
    const double weg = stern * (Groesse() + Abstand());
    return IsDirectionReversed() ? ActualWidth() - Padding().Right - Groesse() - weg : Padding().Left + weg;
}

/// All stars are drawn, also where there is room for fewer.
Rect RatingBar::Zeichenbereich() const {
    // In a reversed row the last star is the leftmost, and with too little room it lies left of
    // the element: at a width of 60 it starts at -59.
    const double links = std::min(SternX(0), SternX(NumStars() - 1));
    return Kasten().Union({links, Padding().Top, NumStars() * (Groesse() + Abstand()), Groesse()});
}

/// On the square of 16 units on which signs are drawn.
void RatingBar::ZeichneStern(Media::DrawingContext& zeichnung, const Ref<Media::Brush>& pinsel,
                             double anteil) const {
    if (anteil <= 0)
        return;
    // Part of a star is made by clipping the whole sign. A quarter shows 0 to 4 of the 16 units,
    // or 12 to 16 when reversed, so that the filling grows in the direction of the row.
    if (anteil < 1)
        zeichnung.PushClip({IsDirectionReversed() ? 16 * (1 - anteil) : 0, 0, 16 * anteil, 16});
    zeichnung.DrawGeometry(pinsel, nullptr, Symbole::Stern());
    // Has to use the same condition as the push, or the stack of the drawing context gets out of
    // step.
    if (anteil < 1)
        zeichnung.Pop();
}

void RatingBar::OnRender(Media::DrawingContext& zeichnung) {
    const auto pinsel = [this](const Farbschluessel& farbe) {
        // A colour that isn't found gives way to the foreground of the text.
        const Pinsel eigener = Suche(*this, farbe);
        return eigener ? eigener : TextElement::WirksamerVordergrund(*this);
    };
    const Pinsel umriss = pinsel(IsEnabled() ? Leer : Aus);
    const Pinsel fuellung = pinsel(!IsEnabled() ? Aus : vorschau_ ? Vorschau : Stern);
    const Thickness p = Padding();
    // The row is centred in the height left over but doesn't rise above the top padding. A size of
    // 20 gives a scale of 1.25.
    const double k = Groesse() / 16, gezeigt = vorschau_.value_or(Rating()),
                 y = p.Top + std::max(0.0, (ActualHeight() - p.Top - p.Bottom - Groesse()) / 2);
    for (int32_t i = 0; i < NumStars(); i++) {
        zeichnung.PushTransform({k, 0, 0, k, SternX(i), y});
        zeichnung.DrawGeometry(umriss, nullptr, Symbole::SternUmriss());
        // Each star gets its own share of the value: 3.5 fills stars 0 to 2, half of star 3 and
        // nothing of star 4, whose outline still shows.
        ZeichneStern(zeichnung, fuellung, std::clamp(gezeigt - i, 0.0, 1.0));
        zeichnung.Pop();
    }
    if (IsFocusVisible())
        zeichnung.DrawRoundedRectangle(
            nullptr, Stift(Suche(*this, Farben::FokusAussen), 2),
            {1, 1, std::max(0.0, ActualWidth() - 2), std::max(0.0, ActualHeight() - 2)}, 4, 4);
}

// Pointers ----------------------------------------------------------------------------------------

/// What a click there gives: one step at least.
double RatingBar::WertBei(const Eingabe::PointerEventArgs& e) const {
    // With the default sizes and a step of 0.5, a point 60 into the row lies in star 2 at 0.6 of
    // its width; 2.6 is rounded up to 3.
    const double x = e.PositionIn(*this).X, schritt = StepSize(), feld = Groesse() + Abstand();
    const double weg = IsDirectionReversed() ? ActualWidth() - Padding().Right - x : x - Padding().Left;
    if (!IstEndlich(weg))
        return schritt;
    const double stern = std::clamp(std::floor(weg / feld), 0.0, NumStars() - 1.0);
    // The gap behind a star counts as its right edge: 46 into the row still gives 2 stars.
    const double anteil = std::clamp((weg - stern * feld) / Groesse(), 0.0, 1.0);
    // The small deduction keeps a quotient such as 3.0000000000000004 from being rounded up to 4.
    // The result is a whole number of steps, as in Gerundet, which is why the handlers can compare
    // it with the rating by ==.
    const double wert = std::ceil((stern + anteil) / schritt - 1e-9) * schritt;
    return std::min(std::max(wert, schritt), double(NumStars()));
}

void RatingBar::SetzeVorschau(std::optional<double> wert) {
    if (vorschau_ == wert)
        return;
    vorschau_ = wert;
    InvalidateVisual();
}

void RatingBar::Gedrueckt(Eingabe::PointerEventArgs& e) {
    // The pointer is taken last, so a bar that can't be changed doesn't hold one.
    if (IsIndicator() || !IsEnabled() || !zeiger_.Nimm(e))
        return;
    beimDruck_ = Rating();
    // Drawing prefers the preview, so it has to go before the rating can show what the press does.
    SetzeVorschau({});
    const double wert = WertBei(e);
    // A press on the current rating changes nothing yet; it may clear it, but that is left to the
    // release.
    darfLoeschen_ = IsClearEnabled() && wert == beimDruck_;
    if (!darfLoeschen_)
        SetzeVomBenutzer(wert);
}

void RatingBar::Bewegt(Eingabe::PointerEventArgs& e) {
    if (IsIndicator())
        return;
    const bool innen = Kasten().Contains(e.PositionIn(*this));
    // Nothing is held, so this is hovering: it sets the preview and leaves the rating alone.
    if (!zeiger_)
        return SetzeVorschau(innen && IsEnabled() ? std::optional(WertBei(e)) : std::nullopt);
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    // Outside the bar the rating goes back to what it was at the press, and it follows again once
    // the pointer returns.
    const double wert = innen ? WertBei(e) : beimDruck_;
    // Once lost, the right to clear doesn't come back within the same press: from 3 to 4 and back
    // to 3 leaves 3.
    darfLoeschen_ &= innen && wert == beimDruck_;
    SetzeVomBenutzer(wert);
}

void RatingBar::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
    // The flag is taken and reset in one go, so it can't reach into the next press.
    const bool innen = Kasten().Contains(e.PositionIn(*this)), loescht = std::exchange(darfLoeschen_, false);
    // A release outside takes the change back. Inside, the rating set by the last press or move
    // stays, unless the press was on the old rating and hasn't left it.
    if (!innen)
        SetzeVomBenutzer(beimDruck_);
    else if (loescht && WertBei(e) == beimDruck_)
        SetzeVomBenutzer(0);
}

// Unlike a release outside, this keeps the rating as the last move left it and just gives up the
// pointer and the right to clear.
void RatingBar::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    zeiger_.Lasse();
    darfLoeschen_ = false;
}

// Keys --------------------------------------------------------------------------------------------

std::optional<double> RatingBar::Tastenwert(Key taste) const {
    // The lowest rating the keys can reach: 0 if clearing is allowed, otherwise one step.
    const double schritt = StepSize(), mindestens = IsClearEnabled() ? 0 : schritt;
    const double waagrecht = IsDirectionReversed() ? -schritt : schritt;
    // Bounded below alone; a step beyond the last star is cut back by Gerundet.
    const auto um = [&](double weg) { return std::max(Rating() + weg, mindestens); };
    const auto ziffer = [&](int wert) -> std::optional<double> {
        // A digit without a matching star gives no value, so BeiTaste leaves the key to others: 7
        // does nothing with 5 stars.
        if (wert > NumStars() || (wert == 0 && !IsClearEnabled()))
            return std::nullopt;
        return wert;
    };
    switch (taste) {
    case Key::End:
        return NumStars();
    case Key::Home:
        return mindestens;
    case Key::Up:
        return um(schritt);
    case Key::Down:
        return um(-schritt);
    case Key::Right:
        return um(waagrecht);
    case Key::Left:
        return um(-waagrecht);
    default:
        if (taste >= Key::D0 && taste <= Key::D9)
            return ziffer(int(taste) - int(Key::D0));
        if (taste >= Key::NumPad0 && taste <= Key::NumPad9)
            return ziffer(int(taste) - int(Key::NumPad0));
        return std::nullopt;
    }
}

void RatingBar::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (!IsEnabled() || IsIndicator() || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    if (const auto wert = Tastenwert(Eingabe::Schreibrichtung::Waagrecht(*this, e.Key))) {
        // Set for each key that has a meaning here, even if the rating is already at its end and
        // stays the same.
        e.Handled = true;
        SetzeVomBenutzer(*wert);
    }
}

} // namespace Tervan::UI::Controls
