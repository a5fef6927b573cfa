/*
 * Lays out a row of fields, some of which stretch to fill the bar. Items that are neither fields
 * nor separators get a StatusBarItem around them, and all of them land in a StatusBarPanel. Its
 * measure pass takes natural widths, styles the separators and squeezes the fields if they don't
 * fit; its arrange pass then divides what is left among the springs. A change of Spring has to
 * invalidate the panel, since it is the panel that reads it.
 */
#include "ui/controls/leisten/StatusBar.h"

#include "ui/controls/menues/Separator.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(StatusBarItem, SpringProperty, .Changed = &StatusBarItem::SpringGeaendert);

void StatusBar::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<StatusBarPanel>(); }));
}

void StatusBarItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void StatusBar::Aufbau() {
    ItemsControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Statusleiste);
}

// Fields and separators go into the panel as they are. Anything else, such as a plain string, is
// wrapped by GetContainerForItemOverride.
bool StatusBar::IsItemItsOwnContainerOverride(Objekt* item) const {
    return Als<StatusBarItem>(item) || Als<Separator>(item);
}

Ref<UIElement> StatusBar::GetContainerForItemOverride() { return Neu<StatusBarItem>(); }

ControlTemplate* StatusBar::StandardVorlage() const {
    // One template serves all status bars. The static reference keeps it alive, which is why a
    // bare pointer may be returned.
    static const auto vorlage = ControlTemplate::Fuer<StatusBar>([](StatusBar&, VorlagenKontext& kontext) {
        auto rahmen = Border::Fuer(kontext);
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(ElementPanel(kontext));
        return rahmen;
    });
    return vorlage.get();
}

void StatusBarItem::SpringGeaendert() {
    // Spring changes how the panel divides its room, not what the field itself wants, so the
    // parent has to measure again. A field without a parent has nothing to update.
    if (auto* panel = Als<UIElement>(VisualParent()))
        panel->InvalidateMeasure();
}

// Layout --------------------------------------------------------------------------------

namespace {

bool IstFeder(const UIElement& feld) {
    const auto* eintrag = Als<StatusBarItem>(&feld);
    return eintrag && eintrag->Spring();
}

bool IstDa(const UIElement& feld) { return feld.Visibility() != Visibility::Collapsed; }

/// The other fields that take room.
bool IstFest(const UIElement& feld) { return IstDa(feld) && !IstFeder(feld); }

} // namespace

Size StatusBarPanel::MeasureOverride(Size verfuegbar) {
    const auto* leiste = Als<StatusBar>(ItemsControl::GetItemsOwner(*this));
    double feste = 0, federn = 0, hoehe = 0;
    bool hatFedern = false;
    for (UIElement& feld : Kinder<UIElement>()) {
        // The style comes before the measuring because it sets the width and margins of the
        // separator. A panel outside a status bar leaves separators as they are.
        if (auto* trenner = leiste ? Als<Separator>(&feld) : nullptr)
            GibLeistenstil(*trenner, *leiste, StatusBar::Trennerstil);
        // Unlimited width yields the natural width, which the sums below and Stauche start from.
        feld.Measure({Unendlich, verfuegbar.Height});
        hoehe = std::max(hoehe, feld.DesiredSize().Height);
        hatFedern |= IstFeder(feld) && IstDa(feld);
        (IstFeder(feld) ? federn : feste) += feld.DesiredSize().Width;
    }
    // Without an end there is no rest to share, so springs count with the width of their content.
    if (!std::isfinite(verfuegbar.Width))
        return {feste + federn, hoehe};
    if (feste > verfuegbar.Width)
        Stauche(verfuegbar);
    // A visible spring claims the whole width. Without one the bar asks for no more than its
    // fields need.
    return {hatFedern ? verfuegbar.Width : std::min(feste, verfuegbar.Width), hoehe};
}

/// Gives each field what the earlier ones have left.
void StatusBarPanel::Stauche(Size verfuegbar) {
    // With 80 units for fields of 50, 60 and 70 the first keeps its 50, the second is measured
    // again with 30 and the third with 0.
    double rest = verfuegbar.Width;
    for (UIElement& feld : Kinder<UIElement>()) {
        if (!IstFest(feld))
            continue;
        // Read before the new measuring: subtracting the natural width brings the rest to 0 as
        // soon as one field has been cut.
        const double breite = feld.DesiredSize().Width;
        if (breite > rest)
            feld.Measure({rest, verfuegbar.Height});
        rest = std::max(0.0, rest - breite);
    }
}

Size StatusBarPanel::ArrangeOverride(Size endgueltig) {
    double feste = 0;
    int federn = 0;
    for (const UIElement& feld : Kinder<UIElement>()) {
        if (IstFest(feld))
            feste += feld.DesiredSize().Width;
        else
            federn += IstDa(feld);
    }
    // At a width of 310 with 110 taken by fixed fields, two springs get 100 each. The lower bound
    // keeps them at 0 when the fixed fields alone are too wide.
    const double feder = federn ? std::max(0.0, endgueltig.Width - feste) / federn : 0;
    double x = 0;
    for (UIElement& feld : Kinder<UIElement>()) {
        if (!IstDa(feld)) {
            // A collapsed field gets an empty rectangle and doesn't move x, so the next one closes
            // up.
            feld.Arrange({});
            continue;
        }
        const double breite = IstFeder(feld) ? feder : feld.DesiredSize().Width;
        feld.Arrange({x, 0, breite, endgueltig.Height});
        x += breite;
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
