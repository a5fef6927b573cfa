/*
 * Lets the user move the border between two neighbouring tracks of a grid, by pointer, by arrow
 * keys or through calls that name a size or a place. Each of these ways works on a plan, a
 * snapshot from Plane() of the two tracks, their sizes and the limits of the move; Bewege then
 * applies an offset to it. Offsets count from the sizes in the plan, so a drag keeps one plan in
 * zug_ from start to end, while keys and calls make a new one for each move. During a drag the
 * tracks either follow at once or, with a preview, only a bar in the overlay moves and the tracks
 * change when the drag ends.
 */
#include "ui/controls/teiler/GridSplitter.h"

#include "ui/controls/teiler/TeilerAutomationPeer.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Layout::DefinitionBase;
using Layout::Grid;
using Layout::GridLength;

namespace {
// Gezogen divides by the increment, so zero must not get through. NaN fails both comparisons and
// is refused too.
constexpr bool IstSchrittweite(double d) { return d > 0 && d < Unendlich; }
} // namespace

TERVAN_DEFINIERE(GridSplitter, ResizeDirectionProperty, .Changed = &GridSplitter::RichtungGeaendert,
                 .Validate = IstMitglied<GridResizeDirection>);
TERVAN_DEFINIERE(GridSplitter, ResizeBehaviorProperty, .Validate = IstMitglied<GridResizeBehavior>);
TERVAN_DEFINIERE(GridSplitter, ShowsPreviewProperty);
TERVAN_DEFINIERE(GridSplitter, PreviewStyleProperty);
TERVAN_DEFINIERE(GridSplitter, DragIncrementProperty, .DefaultValue = 1, .Validate = IstSchrittweite);
TERVAN_DEFINIERE(GridSplitter, KeyboardIncrementProperty, .DefaultValue = 10, .Validate = IstSchrittweite);
TERVAN_DEFINIERE(GridSplitter, IstSpaltenTeilerPropertyKey, .DefaultValue = true);

void GridSplitter::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    // Under Auto this alignment makes the splitter divide columns, and BasedOnAlignment then pairs
    // its own column with the next one.
    HorizontalAlignmentProperty.OverrideMetadata(Klasse(), UI::HorizontalAlignment::Right);
    DragStartedEvent.RegisterClassHandler(Klasse(), &GridSplitter::ZugBegonnen);
    DragDeltaEvent.RegisterClassHandler(Klasse(), &GridSplitter::Gezogen);
    DragCompletedEvent.RegisterClassHandler(Klasse(), &GridSplitter::ZugBeendet);
    KeyDownEvent.RegisterClassHandler(Klasse(), &GridSplitter::BeiTaste);
}

void GridSplitter::Aufbau() {
    Thumb::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Teiler);
}

// What it moves ---------------------------------------------------------------------------

namespace {

// The pointers come in the order of the grid, so that an index here is a column or row number.
// They own nothing: Plan::Gilt compares them with the tracks it holds.
std::vector<DefinitionBase*> Spuren(const Grid& raster, bool spalten) {
    std::vector<DefinitionBase*> spuren;
    auto sammle = [&](const auto& definitionen) {
        for (const auto& definition : definitionen)
            spuren.push_back(definition.get());
    };
    spalten ? sammle(raster.ColumnDefinitions) : sammle(raster.RowDefinitions);
    return spuren;
}

} // namespace

// The size is a parameter because ArrangeOverride asks with the size it is just being given, while
// Plane() asks with the actual one.
bool GridSplitter::TeiltSpalten(Size groesse) const {
    if (ResizeDirection() != GridResizeDirection::Auto)
        return ResizeDirection() == GridResizeDirection::Columns;
    // Under Auto, anything but a horizontal stretch means columns. Stretched both ways, the shape
    // decides: 4 by 300 divides columns, 300 by 4 rows, and a square counts as columns.
    return HorizontalAlignment() != UI::HorizontalAlignment::Stretch ||
           (VerticalAlignment() == UI::VerticalAlignment::Stretch && groesse.Width <= groesse.Height);
}

GridResizeBehavior GridSplitter::Verhalten(bool spalten) const {
    if (ResizeBehavior() != GridResizeBehavior::BasedOnAlignment)
        return ResizeBehavior();
    // Both alignments begin with the near side and have the far one third.
    switch (spalten ? int(HorizontalAlignment()) : int(VerticalAlignment())) {
    // Stands for Top as well when rows are divided, as Right below stands for Bottom.
    case int(UI::HorizontalAlignment::Left):
        return GridResizeBehavior::PreviousAndCurrent;
    case int(UI::HorizontalAlignment::Right):
        return GridResizeBehavior::CurrentAndNext;
    default:
        return GridResizeBehavior::PreviousAndNext;
    }
}

std::optional<GridSplitter::Plan> GridSplitter::Plane() const {
    auto* raster = Als<Grid>(VisualParent());
    if (!raster)
        return std::nullopt;
    const bool spalten = TeiltSpalten({ActualWidth(), ActualHeight()});
    const auto spuren = Spuren(*raster, spalten);
    const int anzahl = int(spuren.size());
    // A column or row past the end counts as the last one. Without definitions this becomes -1,
    // and the check of anzahl below ends the method before any index is used.
    const int hier = std::min(spalten ? Grid::GetColumn(*this) : Grid::GetRow(*this), anzahl - 1);
    const int spanne = spalten ? Grid::GetColumnSpan(*this) : Grid::GetRowSpan(*this);
    // The span counts only as far as the grid reaches: a span of 3 in the last column is 1 and is
    // accepted, but a splitter that really covers two tracks has no plan.
    if (!anzahl || std::min(spanne, anzahl - hier) != 1)
        return std::nullopt;
    const GridResizeBehavior verhalten = Verhalten(spalten);
    // With the splitter in track 1, CurrentAndNext gives tracks 1 and 2, PreviousAndCurrent 0 and
    // 1, and PreviousAndNext 0 and 2. A pair that would reach over the edge of the grid gives no
    // plan.
    const int erste = verhalten == GridResizeBehavior::CurrentAndNext ? hier : hier - 1;
    const int zweite = verhalten == GridResizeBehavior::PreviousAndCurrent ? hier : hier + 1;
    if (erste < 0 || zweite >= anzahl)
        return std::nullopt;

    // A track never gets smaller than the splitter that stands in it.
    const double eigene = spalten ? ActualWidth() : ActualHeight();
    auto min = [&](int i) { return i == hier ? std::max(spuren[i]->Min(), eigene) : spuren[i]->Min(); };
    // Where the limits contradict each other, the minimum wins.
    auto max = [&](int i) { return std::max(spuren[i]->Max(), min(i)); };
    const double a = spuren[erste]->ActualSize(), b = spuren[zweite]->ActualSize();
    if (!std::isfinite(a) || !std::isfinite(b))
        return std::nullopt;
    // The other tracks of the grid stay as they are: shares keep their sum. But a track at one of its limits
    // has another size than its share says; then one that isn't tells how much room a share means.
    auto istFrei = [&](int i) {
        return spuren[i]->ActualSize() > spuren[i]->Min() && spuren[i]->ActualSize() < spuren[i]->Max();
    };
    // Three tracks of one share each, the first held at its Max of 100 and the others at 300: the
    // sum of shares for the first two would be 2, but a free track shows that 300 is worth 1, so
    // their 400 are worth 1.33. If no star track is free, the plain sum stays.
    double gewicht = spuren[erste]->Laenge().Value + spuren[zweite]->Laenge().Value;
    for (int i = 0; i < anzahl && !(istFrei(erste) && istFrei(zweite)); i++)
        if (spuren[i]->Laenge().IsStar() && istFrei(i))
            gewicht = spuren[i]->Laenge().Value / spuren[i]->ActualSize() * (a + b);
    // Unten and Oben bound the offset, which is positive when the first track grows. With sizes
    // 100 and 200, minimums of 20 and no maximums, it may run from -80 to 180.
    return Plan{.Raster = raster,
                .Spalten = spalten,
                .Index = size_t(erste),
                .Erste = spuren[erste],
                .Zweite = spuren[zweite],
                .LaengeErste = spuren[erste]->Laenge(),
                .LaengeZweite = spuren[zweite]->Laenge(),
                .GroesseErste = a,
                .GroesseZweite = b,
                .Gewicht = gewicht,
                .Unten = std::max(min(erste) - a, b - max(zweite)),
                .Oben = std::min(max(erste) - a, b - min(zweite))};
}

/// Whether the tracks still stand where they stood.
bool GridSplitter::Plan::Gilt() const {
    const auto spuren = Spuren(*Raster, Spalten);
    // The first track must still be at its old index, the second only somewhere in the grid. Both
    // are compared by identity, so a replaced definition ends the plan even if it has the same
    // length.
    const size_t zweite = std::find(spuren.begin(), spuren.end(), Zweite.get()) - spuren.begin();
    return Index < spuren.size() && spuren[Index] == Erste.get() && zweite < spuren.size();
}

/// Where there is too little room for both tracks already, nothing moves.
double GridSplitter::Plan::Begrenzt(double versatz) const {
    return Unten <= Oben ? Begrenze(versatz, Unten, Oben) : 0;
}

/// What a way in the window means along the grid, which may be mirrored or scaled.
double GridSplitter::Plan::Entlang(Point weg) const {
    // A grid scaled to nothing has no inverse; then no way leads along it.
    const auto zumRaster = Raster->LokalZuWurzel().TryInvert();
    if (!zumRaster)
        return 0;
    // The difference of two transformed points drops the place of the grid and keeps its scale and
    // mirroring: 60 in the window are 30 in a grid drawn at double size, and -30 if it is mirrored
    // as well.
    const Point ort = zumRaster->Transform(weg) - zumRaster->Transform({});
    return Spalten ? ort.X : ort.Y;
}

void GridSplitter::Plan::Verschiebe(double versatz) const {
    const double a = std::max(0.0, GroesseErste + versatz), b = std::max(0.0, GroesseZweite - versatz);
    auto setze = [](DefinitionBase& spur, GridLength laenge, double groesse) {
        spur.SetLaenge(laenge);
        spur.NimmVorweg(groesse);
    };
    // One fixed length is enough to move the border, so the second track keeps its definition even
    // if it is fixed too. Only when the first is a star and the second isn't does the second get
    // the new length.
    if (!LaengeErste.IsStar())
        return setze(*Erste, GridLength::Pixel(a), a);
    if (!LaengeZweite.IsStar())
        return setze(*Zweite, GridLength::Pixel(b), b);
    // Without a finite weight the sizes themselves serve as shares.
    const double summe = a + b, gewicht = std::isfinite(Gewicht) ? Gewicht : summe;
    // Written as negations so that NaN ends here too, before the division.
    if (!(summe > 0) || !(gewicht > 0) || !std::isfinite(summe))
        return;
    // Sizes 100 and 300 with weight 4, moved by 50, become 150 and 250: shares of 1.5 and 2.5,
    // which still add up to 4.
    const double anteil = a / summe * gewicht;
    setze(*Erste, GridLength::Star(anteil), a);
    setze(*Zweite, GridLength::Star(std::max(0.0, gewicht - anteil)), b);
}

void GridSplitter::Plan::StelleWiederHer() const {
    // Puts back the lengths as they were defined, stars included, and not the sizes measured at
    // the start.
    Erste->SetLaenge(LaengeErste);
    Zweite->SetLaenge(LaengeZweite);
}

/// False when nothing has changed.
bool GridSplitter::Bewege(const Plan& plan, double versatz) {
    // VorBewegung, if set, hears the size that the first track would get and stops the move by
    // answering false.
    const bool zieht = IsDragging();
    if (!plan.Gilt() || (VorBewegung && !VorBewegung(plan.GroesseErste + versatz)) ||
        IsDragging() != zieht) // who was asked has ended the drag, and with it the plan
        return false;
    plan.Verschiebe(versatz);
    return true;
}

void GridSplitter::BewegeUm(double versatz) {
    const auto plan = Plane();
    if (!plan)
        return;
    // Bounded before Bewege, so VorBewegung never hears of a size beyond the limits, and a move
    // that ends at zero calls neither function.
    versatz = plan->Begrenzt(versatz);
    if (versatz != 0 && Bewege(*plan, versatz) && NachBewegung)
        NachBewegung();
}

std::optional<GridSplitter::Bereich> GridSplitter::LiesBereich() const {
    const auto plan = Plane();
    if (!plan)
        return std::nullopt;
    const double jetzt = plan->GroesseErste;
    // The size of the first track now, then its least and its greatest: 100 with offsets from -80
    // to 180 gives 100, 20 and 280.
    return Bereich{jetzt, std::max(0.0, jetzt + plan->Unten), Layout::Endliche(jetzt + plan->Oben)};
}

void GridSplitter::SetzeBereich(double groesse) {
    // A running drag counts from the sizes at its start, so its next step would overwrite a size
    // set here.
    if (IsDragging())
        return;
    if (const auto plan = Plane())
        BewegeUm(groesse - plan->GroesseErste);
}

void GridSplitter::VerschiebeNach(Point ort) {
    if (IsDragging())
        return;
    // The place is one in the window, meant for the origin of the splitter; the way there from its
    // present origin is turned into grid units.
    if (const auto plan = Plane())
        BewegeUm(plan->Entlang(ort - LokalZuWurzel().Transform({})));
}

// What the user does ----------------------------------------------------------------------

void GridSplitter::ZugBegonnen(ZiehArgs&) {
    SchliesseVorschau();
    versatz_ = 0;
    geaendert_ = false;
    // Plan and offset must be set before the preview is shown, as StelleVorschau reads both.
    // Without a plan the drag goes on but moves nothing.
    zug_ = Plane();
    if (zug_ && ShowsPreview())
        ZeigeVorschau();
}

void GridSplitter::Gezogen(ZiehArgs& e) {
    if (!zug_)
        return;
    if (!zug_->Gilt()) {
        zug_.reset();
        return SchliesseVorschau();
    }
    const double schritt = DragIncrement();
    const double weg = zug_->Entlang({e.HorizontalChange, e.VerticalChange});
    // Rounded first and bounded after, so the limit can be reached even off the steps: with steps
    // of 5, a way of 14 becomes 15, and 12 if Oben is 12. The way counts from the start of the
    // drag, like the sizes in the plan.
    const double versatz = zug_->Begrenzt(std::nearbyint(weg / schritt) * schritt);
    if (versatz == versatz_ || !std::isfinite(versatz))
        return;
    // Decided by the bar and not by ShowsPreview: if no overlay was found, the tracks follow at
    // once. After a refusal by Bewege versatz_ stays as it was, so the next event asks again.
    if (vorschau_) {
        versatz_ = versatz;
        StelleVorschau();
    } else if (Bewege(*zug_, versatz)) {
        versatz_ = versatz;
        geaendert_ = true;
    }
}

void GridSplitter::ZugBeendet(ZiehArgs& e) {
    // Taken out of the member first, so that nothing called from here on finds a drag still
    // planned.
    const auto zug = std::exchange(zug_, std::nullopt);
    const bool vorschau = vorschau_ != nullptr;
    SchliesseVorschau();
    if (!zug)
        return;
    if (e.Canceled) {
        // Only a drag without preview can have changed the tracks by now. After the restoring,
        // geaendert_ stays true and NachBewegung still hears of it.
        if (geaendert_ && zug->Gilt())
            zug->StelleWiederHer();
    } else if (vorschau && versatz_ != 0) {
        geaendert_ = Bewege(*zug, versatz_);
    }
    if (geaendert_ && NachBewegung)
        NachBewegung();
}

void GridSplitter::BeiTaste(Eingabe::KeyEventArgs& e) {
    using Eingabe::Key;
    if (e.Handled || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    // During a drag only Escape has a meaning; the other keys are left unhandled and don't move
    // the splitter.
    if (IsDragging()) {
        if (e.Key == Key::Escape) {
            e.Handled = true;
            CancelDrag();
        }
        return;
    }
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const bool waagrecht = taste == Key::Left || taste == Key::Right;
    if (!waagrecht && taste != Key::Up && taste != Key::Down)
        return;
    const auto plan = Plane();
    if (!plan)
        return;
    // Arrows across the direction of the splitter are used up as well, without moving anything, as
    // are those that meet a limit.
    e.Handled = true;
    if (waagrecht == plan->Spalten)
        BewegeUm(taste == Key::Left || taste == Key::Up ? -KeyboardIncrement() : KeyboardIncrement());
}

// Preview -----------------------------------------------------------------------------------

class GridSplitter::Vorschauleiste : public Control {
    TERVAN_KLASSE(Vorschauleiste, Control, u"Tervan.UI.Controls")

protected:
    ControlTemplate* StandardVorlage() const override {
        static const auto vorlage = ControlTemplate::Fuer<Control>(
            [](Control&, VorlagenKontext& kontext) { return Border::Fuer(kontext); });
        return vorlage.get();
    }
};

void GridSplitter::ZeigeVorschau() {
    auto* ebene = OverlayEbene::Von(*this);
    if (!ebene)
        return;
    static const Ref<Media::Brush> grau = Neu<Media::SolidColorBrush>(Media::Color{0x55, 0x80, 0x80, 0x80});
    auto leiste = Neu<Vorschauleiste>();
    // The bar may lie under the pointer during the drag and must take neither hits nor focus from
    // the splitter.
    leiste->SetIsHitTestVisible(false);
    leiste->SetFocusable(false);
    const Rect huelle = Popup::Huelle(*this);
    leiste->SetWidth(huelle.Width);
    leiste->SetHeight(huelle.Height);
    if (PreviewStyle())
        leiste->SetStyle(PreviewStyle());
    else
        leiste->SetBackground(TryFindResource(Vorschaufarbe).value_or(grau));
    vorschau_ = Neu<OverlayEintrag>(*this);
    vorschau_->SetChild(leiste);
    StelleVorschau();
    ebene->Oeffne(vorschau_);
}

void GridSplitter::StelleVorschau() {
    const Matrix raster = zug_->Raster->LokalZuWurzel();
    const Point weg = zug_->Spalten ? Point{versatz_, 0} : Point{0, versatz_};
    const Rect huelle = Popup::Huelle(*this);
    // The splitter stays in place during a preview, so its hull is the fixed start, and the offset
    // in grid units is turned back into a way in the window, the reverse of Entlang.
    vorschau_->Position = Point{huelle.X, huelle.Y} + (raster.Transform(weg) - raster.Transform({}));
    vorschau_->InvalidateArrange();
}

void GridSplitter::SchliesseVorschau() {
    // The member is emptied first and the local reference keeps the entry alive while the overlay
    // closes it. Does nothing if there is no preview, so ZugBegonnen and ZugBeendet can call it
    // without asking.
    const Ref<OverlayEintrag> vorschau = std::exchange(vorschau_, nullptr);
    if (auto* ebene = vorschau ? Als<OverlayEbene>(vorschau->VisualParent()) : nullptr)
        ebene->Schliesse(*vorschau);
}

// Pointer and place -------------------------------------------------------------------------

void GridSplitter::RichtungGeaendert() {
    InvalidateArrange();
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->AktualisiereCursor();
}

Size GridSplitter::ArrangeOverride(Size endgueltig) {
    // Settled here because under Auto the answer can depend on the final size. Hit testing and
    // cursor read the stored result.
    SetIstSpaltenTeiler(TeiltSpalten(endgueltig));
    return Thumb::ArrangeOverride(endgueltig);
}

/// A thin line is hard to hit: a strip on both sides belongs to it.
bool GridSplitter::HitTestCore(Point lokal) {
    const double dicke = IstSpaltenTeiler() ? ActualWidth() : ActualHeight();
    // A splitter 4 thick with a hit width of 12 gets 4 more on each side; one already thicker than
    // the hit width gets none, and none gets more than 8.
    const double rand = Begrenze((Themes::Suche(*this, Trefferbreite, 0) - dicke) / 2, 0.0, 8.0);
    const Size groesse{ActualWidth(), ActualHeight()};
    return (IstSpaltenTeiler() ? Rect{-rand, 0, groesse.Width + 2 * rand, groesse.Height}
                               : Rect{0, -rand, groesse.Width, groesse.Height + 2 * rand})
        .Contains(lokal);
}

Eingabe::Cursor* GridSplitter::StandardCursor() const {
    using Eingabe::CursorArt;
    if (!IsEnabled())
        return nullptr;
    return &Eingabe::Cursor::Von(IstSpaltenTeiler() ? CursorArt::SizeWE : CursorArt::SizeNS);
}

Ref<Automation::Peers::AutomationPeer> GridSplitter::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::GridSplitterAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
