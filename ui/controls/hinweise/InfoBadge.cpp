/*
 * Draws a small count, icon or dot, and hangs any element on the top right corner of another one.
 * A change to one of the badge's properties runs Geaendert, which asks for a new measure and
 * rewrites the automation name, while the template's bindings read the same Anzeige, IstPunkt and
 * StufeVon. For the attached property, BadgeGewechselt builds an overlay entry per element, and
 * the element's Angeordnet event opens it. Each placement then walks up from the element to find
 * the corner and to see whether it still shows.
 */
#include "ui/controls/hinweise/InfoBadge.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"

namespace Tervan::UI::Controls {

using namespace Themes;

// With no icon and the default of -1, a new badge is a dot.
TERVAN_DEFINIERE(InfoBadge, ValueProperty, .DefaultValue = -1, .Changed = &InfoBadge::Geaendert);
// Anzeige puts this limit in front of the plus sign, so it has to be at least 1.
TERVAN_DEFINIERE(
    InfoBadge, MaxValueProperty, .DefaultValue = 99, .Changed = &InfoBadge::Geaendert,
    .Validate = [](int32_t wert) { return wert > 0; });
TERVAN_DEFINIERE(InfoBadge, IconProperty, .Changed = &InfoBadge::Geaendert);
// StufeVon indexes its table with this value unchecked, so a value outside the enumeration must
// not get in.
TERVAN_DEFINIERE(InfoBadge, SeverityProperty, .Changed = &InfoBadge::Geaendert,
                 .Validate = IstMitglied<InfoBadgeSeverity>);

void InfoBadge::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    HorizontalAlignmentProperty.OverrideMetadata(Klasse(), HorizontalAlignment::Center);
    VerticalAlignmentProperty.OverrideMetadata(Klasse(), VerticalAlignment::Center);
}

void InfoBadge::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Text);
    // Changed callbacks need a change; this call gives a badge left at its defaults a name too.
    Geaendert();
}

std::u16string InfoBadge::Anzeige() const {
    // An icon wins over the number, so both never show at once. With a MaxValue of 99, 0 gives
    // "0", 99 gives "99" and 100 gives "99+".
    if (Icon() || Value() < 0)
        return {};
    return Value() > MaxValue() ? Verbinde(MaxValue(), u"+") : WertText(Value());
}

namespace {

/// The colour, another one for themes that don't have it, and the word.
struct Stufe {
    const Farbschluessel& Farbe;
    Media::Color Sonst;
    Standardtext Wort;
};
const Stufe& StufeVon(const InfoBadge& badge) {
    // The rows stand in the order of InfoBadgeSeverity, because its number is the index: Caution
    // is 3 and finds Farben::Warnung. A new member needs its row at the same position.
    static const Stufe stufen[] = {{Farben::Akzent, {255, 0, 95, 184}, Standardtext::Hinweis},
                                   {Farben::TextSekundaer, {255, 96, 96, 96}, Standardtext::Information},
                                   {Farben::Erfolg, {255, 15, 123, 15}, Standardtext::Erfolg},
                                   {Farben::Warnung, {255, 157, 93, 0}, Standardtext::Warnung},
                                   {Farben::Kritisch, {255, 196, 43, 28}, Standardtext::Fehler}};
    return stufen[int(badge.Severity())];
}

Pinsel SucheOder(const Control& c, const Farbschluessel& farbe, Media::Color sonst) {
    const Pinsel pinsel = Suche(c, farbe);
    return pinsel ? pinsel : Neu<Media::SolidColorBrush>(sonst);
}

} // namespace

void InfoBadge::Geaendert() {
    InvalidateMeasure();
    const std::u16string text = Anzeige();
    // A dot or an icon has no text to read out, so the word of its severity stands in. A badge
    // showing 3 is just named "3".
    Automation().SetName(text.empty() ? Standardtexte::Text(StufeVon(*this).Wort) : text);
}

Size InfoBadge::MeasureOverride(Size verfuegbar) {
    // The base measures the template even for a dot, whose fixed size then replaces the result.
    const Size wunsch = Control::MeasureOverride(verfuegbar);
    if (IstPunkt())
        return {8, 8};
    // A short number gets a circle of 16 by 16, a longer one grows sideways only: a wish of 27
    // gives 27 by 16.
    return {Icon() ? 16 : std::max(16.0, wunsch.Width), 16};
}

ControlTemplate* InfoBadge::StandardVorlage() const {
    // One template serves all badges, so nothing in here may keep a particular badge; the bindings
    // get theirs as an argument.
    static const auto vorlage = ControlTemplate::Fuer<InfoBadge>([](InfoBadge&, VorlagenKontext& kontext) {
        auto zahl = Neu<TextBlock>();
        auto symbol = PathIcon::Mit(nullptr, 10);
        auto zeichen = Neu<Layout::Panel>();
        for (const Ref<FrameworkElement>& teil :
             {Ref<FrameworkElement>(zahl), Ref<FrameworkElement>(symbol)}) {
            teil->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
            teil->SetVerticalAlignment(UI::VerticalAlignment::Center);
            teil->Automation().SetVerborgen(true); // the badge says it
            zeichen->FuegeHinzu(teil);
        }
        TextElement::SetFontSize(*zahl, 11);
        TextElement::SetFontWeight(*zahl, 600);
        kontext.Binde(*zahl, TextBlock::TextProperty, [](const InfoBadge& badge) { return badge.Anzeige(); });
        kontext.Binde(*symbol, PathIcon::DataProperty, IconProperty);
        kontext.Binde(*zeichen, VisibilityProperty,
                      [](const InfoBadge& badge) { return WennSichtbar(!badge.IstPunkt()); });
        kontext.Binde(*zeichen, TextElement::ForegroundProperty, [](const Control& c) {
            return SucheOder(c, Farben::TextAufAkzent, {255, 255, 255, 255});
        });

        auto flaeche = Neu<Border>();
        flaeche->SetPadding({4, 0, 4, 0});
        flaeche->SetChild(zeichen);
        kontext.Binde(*flaeche, Border::BackgroundProperty, [](const InfoBadge& badge) {
            return SucheOder(badge, StufeVon(badge).Farbe, StufeVon(badge).Sonst);
        });
        // Half the height from MeasureOverride, 8 for a dot and 16 otherwise, so the ends are
        // round. Change both together.
        kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                      [](const InfoBadge& badge) { return Ecken(badge.IstPunkt() ? 4 : 8); });
        return flaeche;
    });
    return vorlage.get();
}

// On another element --------------------------------------------------------------------------------

namespace {

/// Carries the badge, from the first layout of its element in a window on.
class Badgeeintrag final : public OverlayEintrag {
    TERVAN_KLASSE(Badgeeintrag, OverlayEintrag, u"Tervan.UI.Controls")

public:
    using OverlayEintrag::OverlayEintrag;

    // Runs after every layout of the element, so it must do nothing once the entry has a visual
    // parent. Without a layer, the next layout tries again.
    void Oeffne() {
        const Ref<UIElement> besitzer = Besitzer();
        if (auto* ebene = !VisualParent() && besitzer ? OverlayEbene::Von(*besitzer) : nullptr)
            ebene->Oeffne(this);
    }
    void Schliesse() {
        if (auto* ebene = Als<OverlayEbene>(VisualParent()))
            ebene->Schliesse(*this);
        // Also needed if it was never opened: the badge has to be free to go into another entry.
        SetChild(nullptr);
    }

protected:
    Point Platziere(Size, Size& kind) override {
        const UIElement* besitzer = Besitzer();
        Point ecke{besitzer ? besitzer->Kasten().Width : 0, 0};
        bool sichtbar = besitzer;
        // The corner is in the coordinates of v during the clip test and moves on to its parent's
        // afterwards, so the order matters. A corner at (40, 0) in an element shifted by (100, 50)
        // becomes (140, 50), and a badge of 16 by 16 lands at (132, 42).
        for (const Visual& v : Aufwaerts(besitzer)) {
            // What has scrolled away takes its badge along.
            sichtbar &= v.Visibility() == UI::Visibility::Visible &&
                        (&v == besitzer || !v.ClipToBounds() || Umgibt(v.Kasten(), ecke));
            ecke = v.LokalZuEltern().Transform(ecke);
        }
        SetVisibility(sichtbar ? UI::Visibility::Visible : UI::Visibility::Hidden);
        return {ecke.X - kind.Width / 2, ecke.Y - kind.Height / 2};
    }
    /// It opens again when the element gets into another window.
    void OnBesitzerVerloren() override { Besitzer()->InvalidateArrange(); }
    bool FolgtSichtbarkeit() const override { return true; }

private:
    /// Edges belong to it.
    static bool Umgibt(const Rect& r, Point p) {
        // An element that fills a clipping parent has its corner exactly on the edge, and its
        // badge should still show.
        return p.X >= r.X && p.Y >= r.Y && p.X <= r.Right() && p.Y <= r.Bottom();
    }
};

/// The one that shows the badge of an element.
const TervanProperty<Ref<Badgeeintrag>> EintragProperty{Badge::Klasse(), u"BadgeEintrag", {.Attached = true}};

void BadgeGewechselt(UIElement& element, UIElement*, UIElement* neu) {
    // The old entry goes completely before a new one is made. The local reference keeps it alive
    // after ClearValue, until Schliesse has taken it off the layer.
    if (const Ref<Badgeeintrag> alt = element.GetValue(EintragProperty)) {
        element.Angeordnet -= {alt.get(), &Badgeeintrag::Oeffne};
        element.ClearValue(EintragProperty);
        alt->Schliesse();
    }
    if (!neu)
        return;
    const auto eintrag = Neu<Badgeeintrag>(element);
    eintrag->SetIsHitTestVisible(false); // the element below is meant
    eintrag->SetChild(neu);
    element.SetValue(EintragProperty, eintrag);
    element.Angeordnet += {eintrag.get(), &Badgeeintrag::Oeffne};
    // An element that is already laid out would not raise Angeordnet by itself, and the badge
    // would wait for some later layout.
    element.InvalidateArrange();
}

} // namespace

TERVAN_DEFINIERE(Badge, InhaltProperty, .Changed = BadgeGewechselt, .Attached = true);

} // namespace Tervan::UI::Controls
