/*
 * Keeps the three tracks of a grid (area, bar, area) and the properties in step, in both
 * directions. A changed property sets neuAnwenden_ and asks for layout; Measure or Arrange then
 * has WendeAn build the tracks, place the parts and share out the room. When the user moves the
 * bar, VorBewegung asks the handlers and stores the new distance, while the splitter itself
 * changes the tracks. An Arrange with nothing to apply goes the other way: FuehreNach takes the
 * real size of the first track as SplitterDistance. setztSelbst_ marks these own writes, so that
 * they don't start another round.
 */
#include "ui/controls/teiler/SplitContainer.h"

#include "ui/core/Anwendung.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Layout::Grid;
using Layout::GridLength;

TERVAN_DEFINIERE(SplitContainer, Panel1Property, .Coerce = &SplitContainer::NimmInhalt);
TERVAN_DEFINIERE(SplitContainer, Panel2Property, .Coerce = &SplitContainer::NimmInhalt);
// From here on the properties share Ungueltig, which writes no sizes to the tracks. Limits are
// applied during layout, so distance and minimum sizes can be set in either order.
TERVAN_DEFINIERE(SplitContainer, OrientationProperty, .DefaultValue = Layout::Orientation::Vertical,
                 .Changed = &SplitContainer::Ungueltig, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(SplitContainer, SplitterDistanceProperty, .DefaultValue = 50,
                 .Changed = &SplitContainer::Ungueltig, .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitContainer, SplitterWidthProperty, .DefaultValue = 4,
                 .Changed = &SplitContainer::Ungueltig, .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitContainer, Panel1MinSizeProperty, .DefaultValue = 25,
                 .Changed = &SplitContainer::Ungueltig, .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitContainer, Panel2MinSizeProperty, .DefaultValue = 25,
                 .Changed = &SplitContainer::Ungueltig, .Validate = IstLaenge);
TERVAN_DEFINIERE(SplitContainer, FixedPanelProperty, .Changed = &SplitContainer::Ungueltig,
                 .Validate = IstMitglied<Controls::FixedPanel>);
TERVAN_DEFINIERE(SplitContainer, IsSplitterFixedProperty, .Changed = &SplitContainer::Ungueltig);
TERVAN_DEFINIERE(SplitContainer, Panel1CollapsedProperty, .Changed = &SplitContainer::Ungueltig);
TERVAN_DEFINIERE(SplitContainer, Panel2CollapsedProperty, .Changed = &SplitContainer::Ungueltig);

void SplitContainer::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

// The parts -------------------------------------------------------------------------------

ControlTemplate* SplitContainer::StandardVorlage() const {
    // One template serves all containers and lives as long as the program, so the bare pointer
    // that is returned stays valid.
    static const auto vorlage =
        ControlTemplate::Fuer<SplitContainer>([](SplitContainer&, VorlagenKontext& kontext) {
            auto raster = kontext.Teil(u"PART_Raster", Neu<Grid>());
            auto bereich1 = kontext.Teil(u"PART_Bereich1", Neu<ContentPresenter>());
            auto bereich2 = kontext.Teil(u"PART_Bereich2", Neu<ContentPresenter>());
            kontext.Binde(*bereich1, ContentPresenter::ContentProperty, Panel1Property);
            kontext.Binde(*bereich2, ContentPresenter::ContentProperty, Panel2Property);
            auto teiler = kontext.Teil(u"PART_Teiler", Neu<GridSplitter>());
            teiler->SetHorizontalAlignment(UI::HorizontalAlignment::Stretch);
            raster->FuegeHinzu(bereich1);
            raster->FuegeHinzu(bereich2);
            raster->FuegeHinzu(teiler);
            return raster;
        });
    return vorlage.get();
}

void SplitContainer::OnApplyTemplate() {
    raster_ = GetTemplateChild<Grid>(u"PART_Raster");
    bereich1_ = GetTemplateChild<UIElement>(u"PART_Bereich1");
    bereich2_ = GetTemplateChild<UIElement>(u"PART_Bereich2");
    teiler_ = GetTemplateChild<GridSplitter>(u"PART_Teiler");
    if (teiler_) {
        // The splitter belongs to the container's tree, so a strong reference here would be a
        // cycle that keeps both alive. If the container is gone, the false answer stops the move.
        teiler_->VorBewegung = [ich = Schwach<SplitContainer>(this)](double distanz) {
            const auto halt = ich.Hole();
            return halt && halt->VorBewegung(distanz);
        };
        teiler_->NachBewegung = [ich = Schwach<SplitContainer>(this)] {
            if (const auto halt = ich.Hole())
                halt->NachBewegung();
        };
    }
    // A new template brings a grid that knows nothing of the properties yet.
    neuAnwenden_ = true;
}

bool SplitContainer::VorBewegung(double distanz) {
    SplitterCancelEventArgs e;
    e.SplitterDistance = distanz;
    // A handler that fails can't block the bar: its Cancel is dropped and the move goes on.
    if (!Anwendung::Versuche([&] { SplitterMoving(*this, e); }))
        e.Cancel = false;
    if (e.Cancel)
        return false;
    // Stored with setztSelbst_ set, so the tracks aren't rebuilt in the middle of a drag.
    SetzeDistanz(distanz);
    return true;
}

void SplitContainer::NachBewegung() {
    Anwendung::Versuche([&] { SplitterMoved(*this); });
}

// From the properties to the grid -------------------------------------------------------------

void SplitContainer::Ungueltig() {
    // Comes before the test of setztSelbst_ and doesn't wait for layout, so locking the bar works
    // at once.
    if (teiler_)
        teiler_->SetIsEnabled(!IsSplitterFixed());
    if (setztSelbst_)
        return;
    neuAnwenden_ = true;
    InvalidateMeasure();
}

Size SplitContainer::MeasureOverride(Size verfuegbar) {
    // The parts must exist before WendeAn can use them, and a new template sets neuAnwenden_.
    ApplyTemplate();
    if (neuAnwenden_) {
        const double ausdehnung = Ausdehnung(verfuegbar);
        // With unlimited room there is nothing to share out, so the last arranged extent stands
        // in. Before the first Arrange that is 0; WendeAn then does nothing and leaves the flag
        // for ArrangeOverride.
        WendeAn(std::isfinite(ausdehnung) ? ausdehnung : letzteAusdehnung_);
    }
    return Control::MeasureOverride(verfuegbar);
}

Size SplitContainer::ArrangeOverride(Size endgueltig) {
    letzteAusdehnung_ = Ausdehnung(endgueltig);
    // Remembered because WendeAn clears the flag. In a pass that has just applied the properties
    // they are the source, and reading the tracks back could overwrite them. The flag is tested
    // again below, as a property may change while the children are arranged.
    const bool anwenden = neuAnwenden_;
    if (anwenden)
        WendeAn(letzteAusdehnung_);
    const Size groesse = Control::ArrangeOverride(endgueltig);
    if (!anwenden && !neuAnwenden_)
        FuehreNach();
    return groesse;
}

void SplitContainer::WendeAn(double ausdehnung) {
    // Written as a negation so that NaN is turned away too. The flag is cleared only after this
    // test, so a later pass tries again.
    if (!(ausdehnung > 0) || !raster_ || !bereich1_ || !bereich2_ || !teiler_)
        return;
    neuAnwenden_ = false;
    BaueSpuren();
    StelleTeile();
    const Spuren spuren = *LiesSpuren();
    if (Panel1Collapsed() || Panel2Collapsed())
        VerteileGeklappt(spuren);
    else
        Verteile(spuren, ausdehnung);
}

// Tracks in the other direction would split the areas a second time, so they go when the
// orientation changes. Tracks that are already there stay; their sizes are set afterwards.
void SplitContainer::BaueSpuren() {
    auto baue = [](auto& andere, auto& spuren, auto neu) {
        if (andere.Count() > 0)
            andere.Clear();
        while (spuren.Count() < 3)
            spuren.Add(neu());
    };
    if (IstSenkrecht())
        baue(raster_->RowDefinitions, raster_->ColumnDefinitions, Neu<Layout::ColumnDefinition>);
    else
        baue(raster_->ColumnDefinitions, raster_->RowDefinitions, Neu<Layout::RowDefinition>);
}

// The result holds references into the grid's definitions, so it must be read anew after
// BaueSpuren and not be kept.
std::optional<SplitContainer::Spuren> SplitContainer::LiesSpuren() const {
    auto lies = [](const auto& spuren) {
        return spuren.Count() == 3 ? std::optional<Spuren>({spuren[0], spuren[1], spuren[2]}) : std::nullopt;
    };
    return IstSenkrecht() ? lies(raster_->ColumnDefinitions) : lies(raster_->RowDefinitions);
}

void SplitContainer::StelleTeile() {
    int32_t zelle = 0;
    // The order of this list is the order of the cells: area 0, bar 1, area 2.
    for (UIElement* teil : {bereich1_.get(), static_cast<UIElement*>(teiler_.get()), bereich2_.get()}) {
        Grid::SetColumn(*teil, IstSenkrecht() ? zelle : 0);
        Grid::SetRow(*teil, IstSenkrecht() ? 0 : zelle);
        zelle++;
    }
    auto zeige = [](UIElement& teil, bool sichtbar) {
        teil.SetVisibility(sichtbar ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    };
    zeige(*bereich1_, !Panel1Collapsed());
    zeige(*bereich2_, !Panel2Collapsed());
    zeige(*teiler_, !Panel1Collapsed() && !Panel2Collapsed());
    teiler_->SetResizeDirection(IstSenkrecht() ? GridResizeDirection::Columns : GridResizeDirection::Rows);
    // The bar has a track of its own in the middle, so the border it moves lies between the tracks
    // before and behind it.
    teiler_->SetResizeBehavior(GridResizeBehavior::PreviousAndNext);
    teiler_->SetIsEnabled(!IsSplitterFixed());
}

namespace {

void Setze(Layout::DefinitionBase& spur, GridLength laenge, double min, double max = Unendlich) {
    spur.SetLaenge(laenge);
    spur.SetMin(min);
    spur.SetMax(max);
}

} // namespace

// The closed area gets 0 as size and as maximum, the open one all the room without its minimum.
// SplitterDistance isn't touched, so the old distance is back when the area opens again.
void SplitContainer::VerteileGeklappt(const Spuren& spuren) {
    auto klappe = [](Layout::DefinitionBase& spur, bool zu) {
        Setze(spur, zu ? GridLength::Pixel(0) : GridLength::Star(), 0, zu ? 0 : Unendlich);
    };
    klappe(spuren.Erste, Panel1Collapsed());
    Setze(spuren.Teiler, GridLength::Pixel(0), 0);
    klappe(spuren.Zweite, Panel2Collapsed());
}

void SplitContainer::Verteile(const Spuren& spuren, double ausdehnung) {
    const double min1 = Panel1MinSize(), min2 = Panel2MinSize();
    const double platz = std::max(0.0, ausdehnung - SplitterWidth());
    // The first area's minimum goes before that of the second, but neither goes beyond the room.
    // With an extent of 100, a bar of 4 and minimums of 25, a distance of 90 becomes 71, which
    // leaves 25. With only 20 of room the first area gets 20 and the second 0.
    const double distanz = std::min(Begrenze(SplitterDistance(), min1, std::max(platz - min2, min1)), platz);
    SetzeDistanz(distanz);
    const double rest = platz - distanz;

    GridLength erste = GridLength::Star(), zweite = GridLength::Star();
    if (FixedPanel() == FixedPanel::Panel1)
        erste = GridLength::Pixel(distanz);
    else if (FixedPanel() == FixedPanel::Panel2)
        zweite = GridLength::Pixel(rest);
    else if (platz > 0) {
        // The sizes serve as weights, so both areas grow in proportion: 50 and 146 at an extent of
        // 200 become 100 and 292 at 396. Without room both weights would be 0, so the equal shares
        // stay.
        erste = GridLength::Star(distanz);
        zweite = GridLength::Star(rest);
    }
    Setze(spuren.Erste, erste, min1);
    Setze(spuren.Teiler, GridLength::Pixel(SplitterWidth()), 0);
    Setze(spuren.Zweite, zweite, min2);
    // Has to come last, since Setze has just put the maximum back to infinite.
    SetzeGrenzen(ausdehnung);
}

/// The area that is no share must leave the other one its room.
void SplitContainer::SetzeGrenzen(double ausdehnung) {
    const auto spuren = LiesSpuren();
    if (!spuren)
        return;
    const double min1 = Panel1MinSize(), min2 = Panel2MinSize();
    const double platz = std::max(0.0, ausdehnung - SplitterWidth());
    // With 196 of room and a minimum of 25 for the other area, the fixed one may reach 171. Two
    // shares need no maximum.
    if (FixedPanel() == FixedPanel::Panel1)
        spuren->Erste.SetMax(std::max(platz - min2, min1));
    else if (FixedPanel() == FixedPanel::Panel2)
        spuren->Zweite.SetMax(std::max(platz - min1, min2));
}

// And back --------------------------------------------------------------------------------------

void SplitContainer::SetzeDistanz(double wert) {
    wert = AlsLaenge(wert);
    if (wert == SplitterDistance())
        return;
    // The old value is kept instead of false, so that a nested call doesn't lift the mark too
    // early.
    const bool vorher = std::exchange(setztSelbst_, true);
    Endlich([&] { SetSplitterDistance(wert); }, [&] { setztSelbst_ = vorher; });
}

void SplitContainer::FuehreNach() {
    if (!raster_ || Panel1Collapsed() || Panel2Collapsed())
        return;
    // The extent may have changed without any property changing, so the limit is renewed here.
    SetzeGrenzen(letzteAusdehnung_);
    if (const auto spuren = LiesSpuren()) {
        const double laenge = spuren->Erste.ActualSize();
        // The tolerance keeps rounding in the layout from changing the property on each pass.
        if (std::isfinite(laenge) && std::abs(laenge - SplitterDistance()) > 1e-6)
            SetzeDistanz(laenge);
    }
}

} // namespace Tervan::UI::Controls
