/*
 * Lays out the commands of a ribbon in groups and makes the groups narrower until they fit.
 * Gruppenleiste picks a Stufe for its groups while measuring; the Stufe sets the size of a group's
 * buttons, and that size decides how they fall into columns. A collapsed group shows a single
 * button instead, and its items move from befehle_ to klappleiste_ inside the popup while it is
 * open. An item has one visual parent at a time, so Stelle does the moving both ways, and the
 * columns count only what stands in befehle_.
 */
#include "ui/controls/menueband/RibbonGroup.h"

#include "ui/controls/ueberlagerung/FokusHilfe.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/WrapPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Themes::WennSichtbar;

namespace {

// Three rows of 22 make the 66 that Hoehe() gives a group with a title; the title's 18 come on
// top.
constexpr double Titelhoehe = 18, Zeile = 22, Luecke = 2, Rand = 4;

/// Shows that something drops down.
class Gruppenknopf final : public RibbonButton {
    TERVAN_KLASSE(Gruppenknopf, RibbonButton, u"Tervan.UI.Controls")

protected:
    // The base version empties the panel, so the arrow has to be added again after each rebuild,
    // and after the label to stand behind it.
    void Baue() override {
        RibbonButton::Baue();
        auto pfeil = PathIcon::Mit(Symbole::ChevronUnten(), 8);
        pfeil->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
        pfeil->SetVerticalAlignment(UI::VerticalAlignment::Center);
        anzeige_->FuegeHinzu(pfeil);
    }
};

} // namespace

/// Holds the commands of a group in their columns.
class RibbonGroup::Befehlspanel final : public Layout::Panel {
    TERVAN_KLASSE(Befehlspanel, Panel, u"Tervan.UI.Controls")

protected:
    // The offered size is ignored: the group works out the columns, since it knows the items and
    // whether it is in one row.
    Size MeasureOverride(Size) override { return Gruppe().MissSpalten(); }
    Size ArrangeOverride(Size endgueltig) override {
        Gruppe().OrdneSpalten();
        return endgueltig;
    }

private:
    // The cast holds because RibbonGroup::Aufbau makes this panel a direct visual child of the
    // group. Put anything between them and it breaks.
    const RibbonGroup& Gruppe() const { return static_cast<const RibbonGroup&>(*VisualParent()); }
};

TERVAN_DEFINIERE(RibbonGroup, HeaderProperty, .Changed = &RibbonGroup::TitelGesetzt);
TERVAN_DEFINIERE(RibbonGroup, StufeProperty, .Changed = &RibbonGroup::StufeGeaendert,
                 .Validate = IstMitglied<RibbonGroupStufe>);
TERVAN_DEFINIERE(RibbonGroup, IsDropDownOpenProperty, .Changed = &RibbonGroup::KlappeGeaendert);

void RibbonGroup::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

void RibbonGroup::Aufbau() {
    titel_ = Neu<TextBlock>();
    titel_->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    titel_->SetOpacity(0.75);
    titel_->Automation().SetVerborgen(true); // the group says it
    TextElement::SetFontSize(*titel_, 12);

    knopf_ = Neu<Gruppenknopf>();
    knopf_->Automation().SetZustand(Automation::AutomationZustand::HatPopup, true);
    // The click is marked as handled, as it only opens or closes the group and isn't a command for
    // those further up.
    knopf_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs& e) { // a child of this
        e.Handled = true;
        SetIsDropDownOpen(!IsDropDownOpen());
    });

    befehle_ = Neu<Befehlspanel>();
    // Fields and boxes are as low as the buttons beside them.
    for (const auto* hoehe : {&Themes::Masse::FeldHoehe, &Themes::Masse::Schaltflaechenhoehe})
        befehle_->Resources().Setze(*hoehe, Zeile);
    // Set on befehle_ and not on the group, so items that move to klappleiste_ leave these tight
    // measures behind.
    for (const auto* abstand : {&Themes::Masse::FeldAbstand, &Themes::Masse::Innenabstand})
        befehle_->Resources().Setze(*abstand, {6, 1, 6, 1});
    klappleiste_ = Neu<Layout::WrapPanel>();
    klappleiste_->AddHandler(ButtonBase::ClickEvent, {this, &RibbonGroup::Geklickt});
    auto flaeche = Neu<Border>();
    flaeche->SetPadding({4, 4, 4, 4});
    flaeche->SetStyle(Stil<Border>({{Border::BackgroundProperty, Themes::Farben::KlappFlaeche},
                                    {Border::BorderBrushProperty, Themes::Farben::KlappRand},
                                    {Border::BorderThicknessProperty, {1, 1, 1, 1}},
                                    {Border::CornerRadiusProperty, Themes::Masse::KlappRadius}}));
    flaeche->SetChild(klappleiste_);
    klappe_ = Neu<Popup>();
    klappe_->SetStaysOpen(false);
    klappe_->SetPlacementTarget(knopf_.get());
    klappe_->SetDurchlass(knopf_.get());
    klappe_->SetChild(flaeche);
    // The popup can close by itself, since it doesn't stay open. The property must follow, because
    // its change is what brings the items back to befehle_.
    klappe_->Closed += [this](Popup&) { SetIsDropDownOpen(false); }; // a child of this

    AddVisualChild(befehle_);
    AddVisualChild(titel_);
    AddVisualChild(knopf_);
    AddVisualChild(klappe_);

    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    // The buttons and knopf_ need a size that suits the starting Stufe, even if that property
    // never changes.
    StufeGeaendert();
}

void RibbonGroup::TitelGesetzt() {
    titel_->SetText(Header());
    knopf_->SetLabel(Header());
    Automation().SetName(Header());
}

void RibbonGroup::SetEinzeilig(bool einzeilig) {
    if (std::exchange(einzeilig_, einzeilig) != einzeilig)
        StufeGeaendert();
}

// The items ---------------------------------------------------------------------------------------

/// Puts each item where the group shows it now. One that stands elsewhere stays there.
void RibbonGroup::Stelle() {
    // Each item is first taken out of the panel that is wrong now, which frees it for the right
    // one. The loop runs over a copy, so an item may have left Items meanwhile and is looked up
    // again. For A, B, C with B shown elsewhere, A goes to place 0, B is passed over without
    // raising ort, and C goes to place 1.
    SignalArgs::Bereich bereich;
    size_t ort = 0; // behind those that stand there before it
    for (const Ref<UIElement>& teil : Items.Stand()) {
        (IstAufgeklappt() ? befehle_ : klappleiste_)->Children.Remove(teil.get());
        Layout::Panel& leiste = IstAufgeklappt() ? *klappleiste_ : *befehle_;
        if (!teil->VisualParent() && std::find(Items.begin(), Items.end(), teil) != Items.end())
            leiste.FuegeEin(std::min(ort, leiste.Children.Count()), teil);
        ort += teil->VisualParent() == &leiste;
    }
}

void RibbonGroup::EintraegeGeaendert() {
    Stelle();
    // A collapsed group has the icon of its first command.
    if (const auto* erster = Items.Count() > 0 ? Als<RibbonButton>(&Items[0]) : nullptr) {
        // A PathIcon is an element and already stands in the command's own button, so knopf_ gets
        // a new one with the same data. A text can be shared; any other kind of icon gives none.
        const auto* symbol = Als<PathIcon>(erster->Icon());
        knopf_->SetIcon(symbol ? Ref<Objekt>(PathIcon::Mit(symbol->Data()))
                        : Entpacke<std::u16string>(erster->Icon()) ? Ref<Objekt>(erster->Icon())
                                                                   : nullptr);
    }
    // New items need the size that belongs to the current Stufe, and the group has to be measured
    // again.
    StufeGeaendert();
}

// Runs when the item is already out of Items, so Stelle would no longer come across it. It may
// stand in either panel, hence both.
void RibbonGroup::Entferne(UIElement& teil) {
    befehle_->Children.Remove(&teil);
    klappleiste_->Children.Remove(&teil);
}

void RibbonGroup::StufeGeaendert() {
    using enum RibbonGroupStufe;
    using enum RibbonItemSize;
    const RibbonGroupStufe stufe = Stufe();
    // In one row, Gross gives Medium and all other steps Small, so going from Mittel to Klein
    // saves no width there. With a title, a collapsed group falls through to Large, and its
    // commands drop down in full size.
    const RibbonItemSize groesse = einzeilig_        ? stufe == Gross ? Medium : Small
                                   : stufe == Mittel ? Medium
                                   : stufe == Klein  ? Small
                                                     : Large;
    for (const Ref<UIElement>& teil : Items)
        if (auto* knopf = Als<IRibbonteil>(teil.get()))
            knopf->SetGroesse(groesse);
    knopf_->SetGroesse(einzeilig_ ? Medium : Large);
    // Closing goes through KlappeGeaendert, which puts the items back into befehle_ before the
    // wider group is measured.
    if (stufe != Zugeklappt)
        SetIsDropDownOpen(false);
    InvalidateMeasure();
}

// What drops down ---------------------------------------------------------------------------------

void RibbonGroup::KlappeGeaendert() {
    // When closing, the popup shuts before the items leave it; when opening, they are in it before
    // it shows. If the property is set on a group that isn't collapsed, it is put back to false,
    // and the nested call ends there because the value no longer changes.
    SignalArgs::Bereich bereich;
    knopf_->Automation().SetZustand(Automation::AutomationZustand::Aufgeklappt, IstAufgeklappt());
    if (!IstAufgeklappt())
        klappe_->SetIsOpen(false);
    Stelle();
    if (!IstAufgeklappt())
        return SetIsDropDownOpen(false); // a wide group has nothing to open
    klappe_->SetIsOpen(true);
    klappe_->Child()->Measure({Unendlich, Unendlich}); // makes the elements that templates bring
    if (UIElement* erstes = FokusHilfe::Suche(*klappleiste_))
        erstes->Focus();
}

/// A command has been chosen; what stays on or off may be chosen among others.
void RibbonGroup::Geklickt(UIElement&, RoutedEventArgs& e) {
    // A RibbonToggleButton isn't a RibbonButton, so it leaves the group open, and so does a button
    // with a flyout of its own.
    if (const auto* knopf = Als<RibbonButton>(e.Source); knopf && !knopf->Flyout())
        SetIsDropDownOpen(false);
}

// Layout ------------------------------------------------------------------------------------------

/// The large ones stand alone, the others three to a column.
std::vector<RibbonGroup::Spalte> RibbonGroup::Spalten() const {
    // With one large item A and the medium items B, C, D and E, the columns are [A], [B, C, D] and
    // [E]. Elements that aren't ribbon buttons count as not large and stack with the others. In
    // one row each item has its own column.
    std::vector<Spalte> spalten;
    for (const Ref<UIElement>& teil : Items) {
        if (teil->VisualParent() != befehle_.get() || teil->Visibility() == UI::Visibility::Collapsed)
            continue;
        const auto istGross = [](UIElement* element) {
            const auto* knopf = Als<IRibbonteil>(element);
            return knopf && knopf->Groesse() == RibbonItemSize::Large;
        };
        if (einzeilig_ || istGross(teil.get()) || spalten.empty() || spalten.back().size() == 3 ||
            istGross(spalten.back().front()))
            spalten.emplace_back();
        spalten.back().push_back(teil.get());
    }
    return spalten;
}

double RibbonGroup::Breite(const Spalte& spalte) {
    double breite = 0;
    for (const UIElement* teil : spalte)
        breite = std::max(breite, teil->DesiredSize().Width);
    return breite;
}

double RibbonGroup::Zeilenhoehe(const Spalte& spalte) const {
    if (einzeilig_)
        return Hoehe();
    const auto* knopf = Als<IRibbonteil>(spalte.front());
    // Small and medium buttons get 22 even when their column isn't full. Otherwise the height is
    // shared: a large button gets all 66, and two fields in a column headed by a field get 33
    // each.
    return knopf && knopf->Groesse() != RibbonItemSize::Large ? Zeile : Hoehe() / double(spalte.size());
}

Size RibbonGroup::MissSpalten() const {
    // Width is unlimited here, as commands aren't squeezed; a narrower Stufe is the way to save
    // room. Each column adds a gap of 2, the last one too, so widths of 40 and 60 give 104.
    double breite = 0;
    for (const Spalte& spalte : Spalten()) {
        for (UIElement* teil : spalte)
            teil->Measure({Unendlich, Zeilenhoehe(spalte)});
        breite += Breite(spalte) + Luecke;
    }
    return {breite, Hoehe()};
}

// Uses the same columns and the widths found by MissSpalten, so it has to run after measuring.
// Ribbon buttons fill their row, while other elements keep their height and are centred: a field
// 22 high, alone in its column, starts at (66 - 22) / 2 = 22.
void RibbonGroup::OrdneSpalten() const {
    double x = 0;
    for (const Spalte& spalte : Spalten()) {
        const double breite = Breite(spalte), hoehe = Zeilenhoehe(spalte);
        double y = 0;
        for (UIElement* teil : spalte) {
            const double eigene =
                Als<IRibbonteil>(teil) ? hoehe : std::min(hoehe, teil->DesiredSize().Height);
            teil->Arrange({x, y + (hoehe - eigene) / 2, breite, eigene});
            y += hoehe;
        }
        x += breite + Luecke;
    }
}

Size RibbonGroup::MeasureOverride(Size verfuegbar) {
    const bool zu = Stufe() == RibbonGroupStufe::Zugeklappt;
    // Visibility is settled before anything is measured, because the parts that don't belong to
    // this Stufe must take no room.
    knopf_->SetVisibility(WennSichtbar(zu));
    befehle_->SetVisibility(WennSichtbar(!zu));
    titel_->SetVisibility(WennSichtbar(!zu && !einzeilig_)); // the button has it
    klappe_->Measure({});
    titel_->Measure({Unendlich, Unendlich});
    befehle_->Measure({Unendlich, Hoehe()});
    knopf_->Measure({std::max(0.0, verfuegbar.Width - 2 * Rand), Hoehe()});
    const double breite = zu ? std::max(48.0, knopf_->DesiredSize().Width)
                             : std::max(befehle_->DesiredSize().Width, titel_->DesiredSize().Width);
    // Only a collapsed group gives way to the offered width. If its button wants 30, it asks for
    // 48 + 8 = 56, but takes 50 if no more is offered. The others report their full need, which
    // Gruppenleiste relies on to see that they don't fit.
    return {zu ? std::min(breite + 2 * Rand, verfuegbar.Width) : breite + 2 * Rand,
            einzeilig_ ? Hoehe() : Hoehe() + Titelhoehe};
}

Size RibbonGroup::ArrangeOverride(Size endgueltig) {
    // Commands and button share one place, as only one of them is visible at a time.
    const Rect platz{Rand, 0, std::max(0.0, endgueltig.Width - 2 * Rand), Hoehe()};
    befehle_->Arrange(platz);
    knopf_->Arrange(platz);
    titel_->Arrange({0, Hoehe(), endgueltig.Width, Titelhoehe});
    klappe_->Arrange({});
    return endgueltig;
}

// All groups of a tab -----------------------------------------------------------------------------

std::vector<RibbonGroup*> Gruppenleiste::Sichtbare() const {
    std::vector<RibbonGroup*> gruppen;
    for (UIElement& kind : Kinder<UIElement>())
        if (auto* gruppe = Als<RibbonGroup>(&kind); gruppe && gruppe->Visibility() == UI::Visibility::Visible)
            gruppen.push_back(gruppe);
    return gruppen;
}

namespace {

// Adds up the widths from the last Measure, so a group whose Stufe has changed must be measured
// before this is asked again. Setze sees to that.
double Summe(const std::vector<RibbonGroup*>& gruppen) {
    double summe = 0;
    for (const RibbonGroup* gruppe : gruppen)
        summe += gruppe->DesiredSize().Width;
    return summe;
}

void Setze(RibbonGroup& gruppe, RibbonGroupStufe stufe, double hoehe) {
    // A Stufe set by the application is a local value and wins. The one chosen here is written
    // with theme rank, so it doesn't count as local and can be changed on the next pass. The group
    // is measured in both cases.
    if (!gruppe.HasLocalValue(RibbonGroup::StufeProperty))
        gruppe.SetValue(RibbonGroup::StufeProperty, stufe, Vorrang::Theme);
    gruppe.Measure({Unendlich, hoehe});
}

} // namespace

/// From the last to the first, each group gets narrower by one step, again and again until all have room.
void Gruppenleiste::PasseEin(const std::vector<RibbonGroup*>& gruppen, Size platz) {
    // Starting again from the widest step lets groups grow back when there is more room.
    for (RibbonGroup* gruppe : gruppen)
        Setze(*gruppe, RibbonGroupStufe::Gross, platz.Height);
    // Three rounds lead from Gross to Zugeklappt. If three groups are 200 wide at Gross and 120 at
    // Mittel, and there is room for 450, the sum goes from 600 to 520 and 440 as the last two
    // shrink; the first stays Gross.
    for (int runde = 0; runde < int(RibbonGroupStufe::Zugeklappt); runde++)
        for (size_t i = gruppen.size(); i-- > 0;) {
            if (Summe(gruppen) <= platz.Width)
                return;
            if (const auto stufe = gruppen[i]->Stufe(); stufe != RibbonGroupStufe::Zugeklappt)
                Setze(*gruppen[i], RibbonGroupStufe(int(stufe) + 1), platz.Height);
        }
}

Size Gruppenleiste::MeasureOverride(Size verfuegbar) {
    const auto gruppen = Sichtbare();
    const bool offen = std::ranges::any_of(gruppen, [](const auto* g) { return g->IsDropDownOpen(); });
    // Fitting starts at Gross, which would close an open group, so with one open it happens only
    // when the width has changed. The exchange stands first so that platz_ is updated either way;
    // its initial -1 makes the first pass fit. Collapsed groups that are still too wide together
    // are scaled afterwards: one of 60 in a sum of 300 gets 48 when 240 are there.
    if (std::exchange(platz_, verfuegbar.Width) != verfuegbar.Width || !offen)
        PasseEin(gruppen, verfuegbar);
    else
        for (RibbonGroup* gruppe : gruppen) // what is open stays so
            gruppe->Measure({Unendlich, verfuegbar.Height});

    // Where even that is too much, the buttons share what there is.
    if (const double summe = Summe(gruppen); summe > verfuegbar.Width)
        for (RibbonGroup* gruppe : gruppen)
            if (gruppe->Stufe() == RibbonGroupStufe::Zugeklappt)
                gruppe->Measure({gruppe->DesiredSize().Width * verfuegbar.Width / summe, verfuegbar.Height});
    const bool einzeilig = !gruppen.empty() && gruppen.front()->Einzeilig();
    // Both heights leave 2 above and below the groups: 32 + 4 = 36 in one row, and 66 + 18 + 4 =
    // 88 with titles.
    return {std::min(Summe(gruppen), verfuegbar.Width), einzeilig ? 36.0 : 88.0};
}

Size Gruppenleiste::ArrangeOverride(Size endgueltig) {
    double x = 0;
    for (RibbonGroup* gruppe : Sichtbare()) {
        const Size wunsch = gruppe->DesiredSize();
        gruppe->Arrange({x, 2, wunsch.Width, wunsch.Height});
        x += wunsch.Width;
    }
    // OnRender takes the lines from where the groups lie, and that has just been set.
    InvalidateVisual(); // the lines between them
    return endgueltig;
}

void Gruppenleiste::OnRender(Media::DrawingContext& zeichnung) {
    Panel::OnRender(zeichnung);
    static const auto stift =
        Neu<Media::Pen>(Neu<Media::SolidColorBrush>(Media::Color{48, 128, 128, 128}), 1);
    for (const RibbonGroup* gruppe : Sichtbare()) {
        // A line of width 1 is centred on its coordinate, so half a unit to the left keeps it
        // inside the group's right edge.
        const double x = gruppe->Lage().Right() - 0.5;
        zeichnung.DrawLine(stift, {x, 6}, {x, Kasten().Height - 6});
    }
}

} // namespace Tervan::UI::Controls
