/*
 * Runs a row of joined segments of which one or several are selected. The row, not the segment,
 * handles keys and pointers: it finds the segment concerned and passes it to the shared Schalte or
 * sets the selected index. A segment is held from press to release, and only the release selects.
 * Segments may carry IsSelected before containers exist, so they know their row through reihe_ and
 * report to its selection. ArrangeOverride works out the tab stop and each segment's place;
 * Segmentreihe shares out the width.
 */
#include "ui/controls/auswahlknoepfe/SegmentedControl.h"

#include "ui/controls/auswahlknoepfe/Auswahlknopfgruppe.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

using Controls::SegmentedControl;

class SegmentedControlAutomationPeer final : public SelectorAutomationPeer {
    TERVAN_KLASSE(SegmentedControlAutomationPeer, SelectorAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorAutomationPeer::SelectorAutomationPeer;
    bool IsSelectionRequired() const override {
        return static_cast<SegmentedControl&>(Owner()).IsSelectionRequired();
    }
};

class SegmentedControlItemAutomationPeer final : public SelectorItemAutomationPeer {
    TERVAN_KLASSE(SegmentedControlItemAutomationPeer, SelectorItemAutomationPeer,
                  u"Tervan.UI.Automation.Peers")

public:
    using SelectorItemAutomationPeer::SelectorItemAutomationPeer;

    AutomationRolle GetRolle() const override {
        const auto* reihe =
            Als<SegmentedControl>(Controls::ItemsControl::ItemsControlFromItemContainer(Owner()));
        // Asked afresh each time, since the mode can change. A segment without a row counts as an
        // option button.
        return reihe && reihe->SelectionMode() != Controls::SelectionMode::Single
                   ? AutomationRolle::Umschaltflaeche
                   : AutomationRolle::Optionsfeld;
    }
    AutomationZustand GetZustand() const override {
        const auto zustand = SelectorItemAutomationPeer::GetZustand();
        // Reports a selected segment as checked too, as it can appear as a toggle button when
        // several are allowed.
        return Controls::Selector::GetIsSelected(Owner()) ? zustand | AutomationZustand::Angekreuzt : zustand;
    }
    void AddToSelection() override {
        Aktive(u"Zur Auswahl hinzufügen")
            .Auswahl.Fuege(Controls::ItemsControl::ElementDesContainers(Owner()));
    }
    void RemoveFromSelection() override {
        auto& reihe = static_cast<SegmentedControl&>(Aktive(u"Aus der Auswahl entfernen"));
        // WaehleAb says no when this is the last one and one is required. The caller gets an
        // exception, so that the request doesn't seem to have worked.
        if (!Controls::Auswahlknopfgruppe::WaehleAb(
                reihe, Controls::ItemsControl::ElementDesContainers(Owner()), reihe.IsSelectionRequired()))
            throw InvalidOperationException(u"Ein Segment muss gewählt bleiben (Pflichtwahl).");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

// A segment ---------------------------------------------------------------------------------------

TERVAN_DEFINIERE(SegmentedControlItem, IconProperty);
// This and IsPressed are set by the row: the place in ArrangeOverride, the pressed state in
// Druecke.
TERVAN_DEFINIERE(SegmentedControlItem, LagePropertyKey);
TERVAN_DEFINIERE(SegmentedControlItem, IsPressedPropertyKey);

void SegmentedControlItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
}

void SegmentedControlItem::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Optionsfeld);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
    HoereMit();
}

Ref<Automation::Peers::AutomationPeer> SegmentedControlItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SegmentedControlItemAutomationPeer>(*this);
}

/// A segment can be selected before there is a row of containers that would tell.
void SegmentedControlItem::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ContentControl::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty || &eigenschaft == &VisibilityProperty)
        if (auto* reihe = ItemsControl::ItemsControlFromItemContainer(*this))
            reihe->InvalidateArrange(); // another segment may be the one that Tab finds
    // Goes on only for a segment that has just been selected and isn't in the visual tree yet.
    if (&eigenschaft != &Selector::IsSelectedProperty || VisualParent() || !Selector::GetIsSelected(*this))
        return;
    // reihe_ was set when the segment was added. The index makes sure that it is still among the
    // items of that row.
    if (const Ref<SegmentedControl> reihe = reihe_.Hole(); reihe && reihe->IndexInAnzeige(this) >= 0)
        reihe->Auswahl.Fuege(this);
}

void SegmentedControlItem::OnRender(Media::DrawingContext& zeichnung) {
    ContentControl::OnRender(zeichnung);
    // The exchange stands first so that the check is used up by the first drawing, whatever it
    // finds. A name, an element as content or a text that isn't empty will do.
    if (std::exchange(namenGeprueft_, true) || !Automation().Name().empty() || Als<UIElement>(Content()) ||
        !WertText(Ref<Objekt>(Content())).empty())
        return;
    // Reported and not thrown, so the drawing isn't broken off.
    Anwendung::MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(
        u"Ein Segment nur mit Symbol braucht einen Namen (Automation.Name) für den Bildschirmleser.")));
}

// The row -----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(SegmentedControl, SelectionModeProperty, .Changed = &SegmentedControl::ModusGewechselt,
                 .Validate = IstMitglied<Controls::SelectionMode>);
// Keeps the last selected segment from being switched off. It doesn't select one, so a row can
// start with none.
TERVAN_DEFINIERE(SegmentedControl, IsSelectionRequiredProperty, .DefaultValue = true);
TERVAN_DEFINIERE(SegmentedControl, IsEqualWidthProperty, .DefaultValue = true,
                 .Changed = &SegmentedControl::MissNeu);

void SegmentedControl::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<Segmentreihe>(); }));
    FocusableProperty.OverrideMetadata(Klasse(), false); // the segments can have the focus
    KeyDownEvent.RegisterClassHandler(Klasse(), &SegmentedControl::BeiTaste);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &SegmentedControl::BeimDruck);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &SegmentedControl::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &SegmentedControl::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &SegmentedControl::FangVerloren);
}

void SegmentedControl::Aufbau() {
    Selector::Aufbau();
    // Applies the default mode as well, for rows whose mode is never set.
    ModusGewechselt();
}

Ref<Automation::Peers::AutomationPeer> SegmentedControl::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SegmentedControlAutomationPeer>(*this);
}

void SegmentedControl::ModusGewechselt() { Auswahlknopfgruppe::SetzeModus(*this, SelectionMode()); }

void SegmentedControl::MissNeu() {
    // The widths are worked out in the panel, so that is what has to be measured again.
    if (Host())
        Host()->InvalidateMeasure();
}

// Segments that say themselves that they are selected -----------------------------------------------

void SegmentedControl::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    // A segment that is its own container can arrive already selected; the selection has to know
    // before the base class prepares it.
    if (item == &container && GetIsSelected(container))
        Auswahl.Fuege(item);
    Selector::PrepareContainerForItemOverride(container, item);
}

void SegmentedControl::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Selector::OnItemsChanged(e);
    for (const Ref<Objekt>& neues : e.NewItems)
        if (auto* segment = Als<SegmentedControlItem>(neues.get())) {
            // Lets the segment report a later change of IsSelected while there are no containers.
            segment->reihe_ = this;
            // Covers a segment selected before it was added. In Single mode it replaces the one
            // selected so far.
            if (GetIsSelected(*segment))
                Auswahl.Fuege(neues);
        }
}

void SegmentedControl::OnSelectionChanged(const SelectionChangedEventArgs& e) {
    for (const Ref<Objekt>& abgewaehltes : e.RemovedItems)
        if (auto* segment = Als<SegmentedControlItem>(abgewaehltes.get()))
            SetIsSelected(*segment, false); // it may not be a container yet
    // The tab stop follows the selection and is chosen while arranging.
    InvalidateArrange();
}

// Keys: there is one tab stop, and the arrows go on from there ----------------------------------------

SegmentedControlItem* SegmentedControl::Segment(int32_t index) const {
    // An index out of range is allowed and gives null, so callers can pass the -1 of an empty
    // selection or a failed search.
    auto* segment = index >= 0 && index < AnzeigeAnzahl()
                        ? Als<SegmentedControlItem>(ItemContainerGenerator.ContainerFromIndex(index))
                        : nullptr;
    return segment && segment->IsEnabled() && segment->Visibility() == UI::Visibility::Visible ? segment
                                                                                               : nullptr;
}

/// Goes round at the ends; -1 when none can be used.
int32_t SegmentedControl::Naechstes(int32_t start, int32_t schritt) const {
    const int32_t anzahl = AnzeigeAnzahl();
    // Ends with the start itself, so a lone usable segment finds itself. In C++ the remainder can
    // be negative, hence the second addition: from 0 back in a row of three, -1 % 3 is -1 and
    // becomes 2. From 2 forward with 0 disabled it tries 0, then takes 1. An empty row skips the
    // loop and so the division by zero.
    for (int32_t i = 1; i <= anzahl; i++)
        if (const int32_t ort = (anzahl + (start + schritt * i) % anzahl) % anzahl; Segment(ort))
            return ort;
    return -1;
}

SegmentedControlItem* SegmentedControl::Halt() const {
    // A selected segment that is disabled or hidden can't be the stop; Segment gives null for it.
    if (auto* gewaehltes = Segment(SelectedIndex()))
        return gewaehltes;
    SegmentedControlItem* fokussiertes = nullptr;
    FuerContainer([&](UIElement& segment) {
        if (segment.IsFocused())
            fokussiertes = Als<SegmentedControlItem>(&segment);
    });
    // With no usable selection the focused segment remains the stop, and failing that the first
    // usable one. The result is null when none can be used.
    return fokussiertes ? fokussiertes : Segment(Naechstes(-1, 1));
}

void SegmentedControl::BeiTaste(Eingabe::KeyEventArgs& e) {
    auto* segment = Als<SegmentedControlItem>(e.Source);
    // Stays -1 if the key comes from something other than a segment, such as an element inside
    // one.
    const int32_t hier = segment ? ItemContainerGenerator.IndexFromContainer(*segment) : -1;
    if (hier < 0 || e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    int32_t ziel = -1;
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Left:
    case Key::Up:
        ziel = Naechstes(hier, -1);
        break;
    case Key::Right:
    case Key::Down:
        ziel = Naechstes(hier, 1);
        break;
    case Key::Home:
        // Starts in front of the first segment, so the first try is index 0.
        ziel = Naechstes(-1, 1);
        break;
    case Key::End:
        // One step back from 0 wraps to the last index.
        ziel = Naechstes(0, -1);
        break;
    case Key::Space:
        // A key held down would otherwise switch the segment on and off in turn. Here ziel remains
        // -1, so the focus doesn't move.
        if (!e.Wiederholung)
            Auswahlknopfgruppe::Schalte(*this, *segment, IsSelectionRequired());
        break;
    default:
        return;
    }
    // Arrows count as handled even if no segment can be reached.
    e.Handled = true;
    // The reference keeps the segment alive while handlers of the focus change run.
    if (const Ref<SegmentedControlItem> naechstes = Segment(ziel)) {
        naechstes->Focus();
        // With one allowed, the selection follows the focus; with several, Space selects.
        if (SelectionMode() == SelectionMode::Single)
            SetSelectedIndex(ziel);
    }
}

// Pointers ----------------------------------------------------------------------------------------

SegmentedControlItem* SegmentedControl::SegmentUnter(const Eingabe::PointerEventArgs& e) const {
    SegmentedControlItem* getroffenes = nullptr;
    FuerContainer([&](UIElement& segment) {
        // Looks by position and not by the source of the event, as the pointer may have moved on
        // since the press.
        if (!getroffenes && segment.Visibility() == UI::Visibility::Visible &&
            segment.Kasten().Contains(e.PositionIn(segment)))
            getroffenes = Als<SegmentedControlItem>(&segment);
    });
    // A disabled segment counts as no segment at all.
    return getroffenes && getroffenes->IsEnabled() ? getroffenes : nullptr;
}

bool SegmentedControl::Gleitet(const Eingabe::PointerEventArgs& e) const {
    // Needs a finger and the resource set to true; without the resource nothing slides.
    return e.ZeigerArt == Eingabe::ZeigerArt::Touch && TryFindResource(Schieber).value_or(false);
}

void SegmentedControl::Druecke(SegmentedControlItem* segment) {
    FuerContainer([&](UIElement& anderes) {
        if (auto* s = Als<SegmentedControlItem>(&anderes))
            s->SetIsPressed(s == segment);
    });
}

void SegmentedControl::BeimDruck(Eingabe::PointerEventArgs& e) {
    auto* segment = SegmentUnter(e);
    // Nothing is shown as pressed unless the pointer could be taken.
    if (!segment || !zeiger_.Nimm(e))
        return;
    gehalten_ = segment;
    Druecke(segment);
}

void SegmentedControl::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    auto* hier = SegmentUnter(e);
    // When sliding, the hold passes to the segment under the finger. Beyond the row there is none,
    // and the last one stays held.
    if (hier && Gleitet(e))
        gehalten_ = hier;
    const Ref<SegmentedControlItem> gehaltenes = gehalten_.Hole();
    // Without sliding, the held segment looks pressed only while the pointer is over it: pressed
    // on "Monat" and moved to "Woche", neither does. It is pressed again on the way back.
    Druecke(hier == gehaltenes || Gleitet(e) ? gehaltenes.get() : nullptr);
}

void SegmentedControl::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    const Ref<SegmentedControlItem> ziel = SegmentUnter(e);
    // Without sliding it has to be the segment held since the press. Letting go outside the
    // segments selects nothing in either case.
    const bool zaehlt = ziel && (ziel == gehalten_.Hole() || Gleitet(e));
    zeiger_.Lasse();
    // Comes before Schalte, so that handlers of the selection change find no segment pressed.
    Druecke(nullptr);
    // This switches rather than selects: on a selected segment it takes the selection away, unless
    // it is the last one and one is required.
    if (zaehlt)
        Auswahlknopfgruppe::Schalte(*this, *ziel, IsSelectionRequired());
}

void SegmentedControl::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    // Ends the press like a release, but without selecting.
    zeiger_.Lasse();
    Druecke(nullptr);
}

// Layout ------------------------------------------------------------------------------------------

Size SegmentedControl::ArrangeOverride(Size endgueltig) {
    const auto* halt = Halt();
    std::vector<SegmentedControlItem*> gezeigte;
    FuerContainer([&](UIElement& container) {
        auto* segment = Als<SegmentedControlItem>(&container);
        if (!segment)
            return;
        // Makes one segment the tab stop and takes the others out of the tab order. The value has
        // theme precedence and isn't a local one.
        segment->SetValue(IsTabStopProperty, segment == halt, Vorrang::Theme);
        if (segment->Visibility() != UI::Visibility::Collapsed)
            gezeigte.push_back(segment);
    });
    for (auto* segment : gezeigte) {
        segment->SetValue(CornerRadiusProperty, CornerRadius(), Vorrang::Theme);
        // The lone segment is asked for first, as it is both front and back. Collapsed ones don't
        // count: with "Tag" collapsed, "Woche" becomes Erstes.
        segment->SetLage(gezeigte.size() == 1          ? SegmentLage::Einzeln
                         : segment == gezeigte.front() ? SegmentLage::Erstes
                         : segment == gezeigte.back()  ? SegmentLage::Letztes
                                                       : SegmentLage::Mitte);
    }
    // Comes last, so that the segments are arranged with their new place.
    return Selector::ArrangeOverride(endgueltig);
}

bool Segmentreihe::GleicheBreite() const {
    const auto* reihe = Als<SegmentedControl>(ItemsControl::GetItemsOwner(*this));
    // Without a row the answer is the default of IsEqualWidth.
    return !reihe || reihe->IsEqualWidth();
}

Segmentreihe::Breiten Segmentreihe::Zaehle() const {
    Breiten breiten;
    for (const UIElement& segment : Kinder<UIElement>())
        if (segment.Visibility() != UI::Visibility::Collapsed) {
            breiten.Anzahl++;
            // Uses the desired sizes, so the segments have to be measured before.
            breiten.Summe += segment.DesiredSize().Width;
            breiten.Groesste = std::max(breiten.Groesste, segment.DesiredSize().Width);
        }
    return breiten;
}

Size Segmentreihe::MeasureOverride(Size verfuegbar) {
    double hoehe = 0;
    for (UIElement& segment : Kinder<UIElement>()) {
        // The open width makes a segment report what it needs by itself.
        segment.Measure({Unendlich, verfuegbar.Height});
        hoehe = std::max(hoehe, segment.DesiredSize().Height);
    }
    const Breiten breiten = Zaehle();
    // For needs of 40 and 100, equal widths ask for 2 * 100 = 200 and the others for 140, in both
    // cases no more than there is.
    return {std::min(GleicheBreite() ? breiten.Anzahl * breiten.Groesste : breiten.Summe, verfuegbar.Width),
            hoehe};
}

Size Segmentreihe::ArrangeOverride(Size endgueltig) {
    const Breiten breiten = Zaehle();
    // With 180 for needs of 40 and 100, the spare 40 give 20 each: 60 and 120. If there is too
    // little room the share is 0 and the segments keep their desired widths. The lower bound of 1
    // avoids dividing by zero when none is shown.
    const double anteil = std::max(0.0, endgueltig.Width - breiten.Summe) / std::max(1, breiten.Anzahl);
    double x = 0;
    for (UIElement& segment : Kinder<UIElement>()) {
        if (segment.Visibility() == UI::Visibility::Collapsed) {
            // Gets an empty place and doesn't move x on.
            segment.Arrange({});
            continue;
        }
        const double breite =
            GleicheBreite() ? endgueltig.Width / breiten.Anzahl : segment.DesiredSize().Width + anteil;
        segment.Arrange({x, 0, breite, endgueltig.Height});
        x += breite;
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
