/*
 * Carries a torn-off tab group, and arranges the layer in which such windows lie over the layout.
 * The same object either lies in that layer with its own title bar and edges, or sits in a window
 * of the desktop, and Nativ() tells the two apart. A press on an edge or on the title bar leads to
 * resizing, dragging or redocking through the manager, while new FloatingBounds only ask the layer
 * for another layout. The layer works out the visible place from the bounds and does not write it
 * back, so the user's choice outlasts a smaller layout.
 */
#include "ui/controls/andocken/DockFloatingWindow.h"

#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::PointerEventArgs;

TERVAN_DEFINIERE(DockFloatingWindow, FloatingBoundsProperty, .Changed = &DockFloatingWindow::LageGeaendert,
                 .Validate = &Rect::IstEndlich);
TERVAN_DEFINIERE(DockFloatingWindow, IsActiveProperty);

DockFloatingWindow::DockFloatingWindow(DockManager& manager, Ref<DockTabGroup> gruppe, const Rect& lage)
    : manager_(&manager), gruppe_(std::move(gruppe)), anfangslage_(lage) {}

/// In a window of the desktop it does not stand below its manager, which so hears of the events from here.
void DockFloatingWindow::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    PreviewPointerPressedEvent.RegisterClassHandler(
        Klasse(),
        [](DockFloatingWindow& f, PointerEventArgs&) {
            if (auto* manager = f.Manager())
                manager->NachVorn(f);
        },
        true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DockFloatingWindow::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &DockFloatingWindow::Bewegt, true);
    PointerReleasedEvent.RegisterClassHandler(
        Klasse(),
        [](DockFloatingWindow& f, PointerEventArgs& e) {
            // Over the layout, the manager stands above this window in the tree and gets the same
            // event by its own class handler, so passing it on would handle one release twice.
            // Only in a window of the desktop does it have to go this way. The handlers below ask
            // Nativ() for the same reason.
            if (auto* manager = f.Nativ() ? f.Manager() : nullptr)
                manager->Zug().Losgelassen(e, f);
        },
        true);
    PointerCaptureLostEvent.RegisterClassHandler(
        Klasse(),
        [](DockFloatingWindow& f, PointerEventArgs& e) {
            if (auto* manager = f.Nativ() ? f.Manager() : nullptr)
                manager->Zug().FangVerloren(e, f);
        },
        true);
    KeyDownEvent.RegisterClassHandler(Klasse(), [](DockFloatingWindow& f, Eingabe::KeyEventArgs& e) {
        if (auto* manager = f.Nativ() ? f.Manager() : nullptr)
            manager->Zug().Taste(e);
    });
    GotFocusEvent.RegisterClassHandler(
        Klasse(),
        [](DockFloatingWindow& f, RoutedEventArgs& e) {
            if (auto* manager = f.Nativ() ? f.Manager() : nullptr)
                manager->Fokus(e.Source);
        },
        true);
}

void DockFloatingWindow::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Fenster);
    // From here on the group knows its window: DockManager::Von goes from a group to its
    // Fenster(), and MoveTo refuses to split a group that has one.
    gruppe_->SetIsFloating(true);
    gruppe_->SetFenster(this);
    gruppe_->WahlGeaendert += {this, &DockFloatingWindow::WahlGeaendert};
    // Changing the bounds runs LageGeaendert, which clears KommtVonAnderswo. Whoever wants that
    // flag set must do so after this step, or it is lost.
    SetFloatingBounds(anfangslage_);
}

void DockFloatingWindow::OnApplyTemplate() {
    if (auto* platz = GetTemplateChild<Border>(u"PART_Inhalt")) {
        // After a change of template the group still hangs in the old Border. It has to leave that
        // one first, as an element has only one visual parent.
        if (auto* frueherer = Als<Border>(gruppe_->VisualParent()))
            frueherer->SetChild(nullptr);
        platz->SetChild(gruppe_);
    }
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Schliessen"))
        knopf->AddHandler(ButtonBase::ClickEvent, {this, &DockFloatingWindow::SchliesseAlle});
    if (auto* knopf = GetTemplateChild<ButtonBase>(u"PART_Andocken"))
        knopf->AddHandler(ButtonBase::ClickEvent, {this, &DockFloatingWindow::DockeAn});
    Aktualisiere();
}

DockManager* DockFloatingWindow::Manager() const { return manager_.Hole().get(); }

std::u16string DockFloatingWindow::Title() const {
    const auto* gewaehlter = gruppe_->SelectedContent();
    return gewaehlter ? std::u16string(gewaehlter->Title()) : u"";
}

void DockFloatingWindow::SetNativ(DockSchwebefenster* fenster) {
    // Must come first: Aktualisiere below reads Nativ() to hide the title bar and to pass the
    // title on to the window around it.
    nativ_ = fenster;
    gruppe_->SetIsInNativeWindow(fenster != nullptr);
    if (fenster)
        SetCornerRadius({}); // the window around it has its own
    else
        ClearValue(CornerRadiusProperty);
    Aktualisiere();
}

void DockFloatingWindow::Aktualisiere() {
    const std::u16string titel = Title();
    Automation().SetName(titel);
    if (auto* leiste = GetTemplateChild<UIElement>(u"PART_Titelleiste"))
        leiste->SetVisibility(Themes::WennSichtbar(!Nativ()));
    if (auto* text = GetTemplateChild<TextBlock>(u"PART_Titel"))
        text->SetText(titel);
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_Schliessen"))
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltSchliessen, titel));
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_Andocken"))
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltAndocken, titel));
    if (auto* fenster = Nativ())
        fenster->Aktualisiere(titel);
    SetIsActive(gruppe_->IsActive());
}

void DockFloatingWindow::LageGeaendert() {
    // New bounds are chosen for the layer as it is now, so Platz may again let the window hang
    // over the edge instead of pulling all of it inside.
    KommtVonAnderswo = false;
    if (auto* ebene = Als<UIElement>(VisualParent()))
        ebene->InvalidateMeasure();
}

// What the user does ----------------------------------------------------------------------

bool DockFloatingWindow::HitTestCore(Point lokal) {
    return lokal.X >= 0 && lokal.X <= ActualWidth() && lokal.Y >= 0 && lokal.Y <= ActualHeight();
}

DockKanten DockFloatingWindow::KantenBei(Point ort) const {
    constexpr double band = 6;
    const double b = ActualWidth(), h = ActualHeight();
    if (Nativ() || !(ort.X >= 0 && ort.X <= b && ort.Y >= 0 && ort.Y <= h))
        return DockKanten::Keine;
    // In a window of 200 by 100, the point (3, 97) gives Links and Unten, the lower left corner,
    // and (100, 3) gives Oben alone. Where a window is so narrow that both bands overlap, Links
    // and Oben win because they are asked first.
    return (ort.X <= band       ? DockKanten::Links
            : ort.X >= b - band ? DockKanten::Rechts
                                : DockKanten::Keine) |
           (ort.Y <= band       ? DockKanten::Oben
            : ort.Y >= h - band ? DockKanten::Unten
                                : DockKanten::Keine);
}

Rect DockFloatingWindow::Gezogen(const Rect& start, DockKanten kanten, double dx, double dy) {
    constexpr auto kleinste = DockManager::KleinsteSchwebegroesse;
    double l = start.X, o = start.Y, r = start.Right(), u = start.Bottom();
    // Suppose the smallest width is 120, and the bounds reach from 100 to 300. Dragging Links by
    // 150 would put l at 250, but r - 120 is 180, so l stops at 180. The other edge is never
    // written for this, which is what keeps it in place.
    if (Hat(kanten, DockKanten::Links))
        l = std::min(l + dx, r - kleinste.Width);
    if (Hat(kanten, DockKanten::Rechts))
        r = std::max(l + kleinste.Width, r + dx);
    if (Hat(kanten, DockKanten::Oben))
        o = std::min(o + dy, u - kleinste.Height);
    if (Hat(kanten, DockKanten::Unten))
        u = std::max(o + kleinste.Height, u + dy);
    return {l, o, r - l, u - o};
}

void DockFloatingWindow::Bewegt(PointerEventArgs& e) {
    using Eingabe::CursorArt;
    if (Nativ()) {
        if (auto* manager = Manager())
            manager->Zug().Bewegt(e, *this);
        return;
    }
    const DockKanten kanten = KantenBei(e.PositionIn(*this));
    if (kanten == DockKanten::Keine)
        return ClearValue(CursorProperty);
    // fallend is true if Links and Oben are both set or both missing. In a corner that means upper
    // left or lower right. On a plain edge it means nothing, so the choice below asks it last.
    const bool waagrecht = Hat(kanten, DockKanten::Links) || Hat(kanten, DockKanten::Rechts),
               senkrecht = Hat(kanten, DockKanten::Oben) || Hat(kanten, DockKanten::Unten),
               fallend = Hat(kanten, DockKanten::Links) == Hat(kanten, DockKanten::Oben);
    SetCursor(&Eingabe::Cursor::Von(!senkrecht   ? CursorArt::SizeWE
                                    : !waagrecht ? CursorArt::SizeNS
                                    : fallend    ? CursorArt::SizeNWSE
                                                 : CursorArt::SizeNESW));
}

void DockFloatingWindow::Gedrueckt(PointerEventArgs& e) {
    auto* manager = Manager();
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !manager)
        return;
    // Edges are asked before the title bar, so where the band overlaps the bar a press resizes. In
    // a window of the desktop KantenBei gives Keine, and this step falls away.
    if (const DockKanten kanten = KantenBei(e.PositionIn(*this)); kanten != DockKanten::Keine) {
        e.Handled = true;
        return manager->Zug().BeginneGroesse(*this, kanten, e);
    }
    auto* leiste = GetTemplateChild<UIElement>(u"PART_Titelleiste");
    if (!leiste || !leiste->Enthaelt(e.Source))
        return;
    e.Handled = true;
    // Has to be asked before a drag begins, so that the second press docks the window instead of
    // dragging it.
    if (IstDoppelt(e))
        return manager->Redock(this);
    if (const Ref<DockContent> gewaehlter = gruppe_->SelectedContent())
        gruppe_->Betritt(*gewaehlter);
    manager->Zug().Beginne(*this, e);
}

bool DockFloatingWindow::IstDoppelt(const PointerEventArgs& e) {
    constexpr int64_t frist = 500;
    constexpr double spielraum = 4;
    // Each press replaces the remembered one, also when it comes too late or too far away, and so
    // can be the first of a new pair.
    const auto vorher = std::exchange(letzterDruck_, Druck{e.Zeit, e.Position});
    if (!vorher || e.Zeit - vorher->Zeit > frist || std::abs(e.Position.X - vorher->Ort.X) > spielraum ||
        std::abs(e.Position.Y - vorher->Ort.Y) > spielraum)
        return false;
    // Forgotten, so that a third press does not form another pair with the second. Presses in one
    // spot at the times 1000, 1300 and 1600 give false, true, false.
    letzterDruck_.reset();
    return true;
}

void DockFloatingWindow::SchliesseAlle(UIElement&, RoutedEventArgs&) {
    // Goes through a copy, since closing a content can take it out of the group during the loop.
    for (const auto& inhalt : gruppe_->Contents.Stand())
        inhalt->Close();
}

void DockFloatingWindow::DockeAn(UIElement&, RoutedEventArgs&) {
    if (auto* manager = Manager())
        manager->Redock(this);
}

// The layer -------------------------------------------------------------------------------

/// Where the user has dragged it, something is always left to grasp.
static Rect Platz(const DockFloatingWindow& fenster, Size ebene) {
    constexpr double sichtbar = 40;
    const Rect lage = fenster.FloatingBounds();
    // The size is cut to the layer first, then the position is moved until all fits. In a layer
    // 800 wide, a window at 700 with a width of 300 is shown at 500.
    if (fenster.KommtVonAnderswo) {
        const double breite = std::min(lage.Width, ebene.Width), hoehe = std::min(lage.Height, ebene.Height);
        return {Begrenze(lage.X, 0.0, ebene.Width - breite), Begrenze(lage.Y, 0.0, ebene.Height - hoehe),
                breite, hoehe};
    }
    // Here only 40 units must stay within reach. In a layer 800 wide, a window 300 wide may lie
    // anywhere from -260 to 760. At the top it cannot leave the layer at all. The inner max keeps
    // the upper limit from falling below the lower one in a tiny layer.
    const double links = sichtbar - lage.Width;
    return {Begrenze(lage.X, links, std::max(links, ebene.Width - sichtbar)),
            Begrenze(lage.Y, 0.0, std::max(0.0, ebene.Height - sichtbar)), lage.Width, lage.Height};
}

Size DockSchwebeEbene::MeasureOverride(Size verfuegbar) {
    for (auto& fenster : Kinder<DockFloatingWindow>()) {
        const Rect platz = Platz(fenster, verfuegbar);
        fenster.Measure({platz.Width, platz.Height});
    }
    // Asks for no room of its own, so floating windows never make the layout larger.
    return {};
}

Size DockSchwebeEbene::ArrangeOverride(Size endgueltig) {
    const bool andere = std::exchange(groesse_, endgueltig) != endgueltig;
    for (auto& fenster : Kinder<DockFloatingWindow>()) {
        // The flag is only added here, never taken away. It stays until the window gets new
        // bounds.
        fenster.KommtVonAnderswo |= andere;
        const Rect platz = Platz(fenster, endgueltig);
        // Measured once more, because the flag may have been set just now and the final size may
        // differ from the one offered, so Platz can give another size than in MeasureOverride.
        fenster.Measure({platz.Width, platz.Height});
        fenster.Arrange(platz);
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
