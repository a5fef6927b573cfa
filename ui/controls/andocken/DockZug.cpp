/*
 * Carries a drag from the press to the release, be it of a content, a floating window or the edges
 * of one. Beginne captures the pointer and fills stand_, of which there is one at a time; Bewegt
 * moves things and refreshes the targets; Losgelassen docks or floats. Positions are kept in the
 * manager's coordinates, also when the pointer is caught by a native window. Tabs are reordered
 * and windows moved during the drag already, while a change of group waits for the release.
 */
#include "ui/controls/andocken/DockZug.h"

#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/controls/andocken/DockTabStrip.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::PointerEventArgs;
using Layout::Dock;

// Beginning and end -----------------------------------------------------------------------

void DockZug::Beginne(Stand stand, UIElement& faenger, PointerEventArgs& e) {
    auto* eingabe = EingabeVerwaltung::Von(faenger);
    // A second drag is refused before it can touch the capture, and stand_ is filled only once the
    // capture has succeeded, so a drag in progress has had its catcher.
    if (stand_ || !eingabe || !eingabe->Fange(faenger, e.ZeigerId))
        return;
    stand.Faenger = &faenger;
    stand.Zeiger = e.ZeigerId;
    stand.Start = Punkt(e, faenger);
    stand_ = stand;
}

void DockZug::Beginne(DockContent& inhalt, PointerEventArgs& e) {
    if (!manager_.Gehoert(inhalt))
        return;
    const auto* gruppe = inhalt.Gruppe();
    auto* fenster = gruppe ? gruppe->Fenster() : nullptr;
    // A content in a native window is caught by that window, others by the manager. Gilt later
    // accepts events from this catcher alone.
    UIElement& faenger = fenster && fenster->Nativ() ? static_cast<UIElement&>(*fenster) : manager_;
    Beginne({.Inhalt = &inhalt}, faenger, e);
}

/// Where the user sees the window: its layer keeps it reachable, whatever its bounds say.
Rect DockZug::Gezeigt(const DockFloatingWindow& fenster) const {
    return fenster.VisualParent() ? LageIn(fenster) : fenster.FloatingBounds();
}

void DockZug::Beginne(DockFloatingWindow& fenster, PointerEventArgs& e) {
    Beginne({.Fenster = &fenster, .Lage = Gezeigt(fenster)}, manager_, e);
}

void DockZug::BeginneGroesse(DockFloatingWindow& fenster, DockKanten kanten, PointerEventArgs& e) {
    // Counts as begun from the start: an edge follows the pointer at once, without the least
    // distance that a move has to cover.
    Beginne({.Fenster = &fenster, .Lage = Gezeigt(fenster), .Kanten = kanten, .Begonnen = true}, manager_, e);
}

void DockZug::Beende() {
    // The state is taken out before the capture is released. Should the release report a lost
    // capture, Gilt finds no drag any more and FangVerloren does nothing. Without a drag, the call
    // has no effect.
    const auto stand = std::exchange(stand_, std::nullopt);
    if (!stand)
        return;
    SetzeZiele({}, {});
    const auto faenger = stand->Faenger.Hole();
    if (auto* eingabe = faenger ? EingabeVerwaltung::Von(*faenger) : nullptr)
        eingabe->GibFrei(*faenger, stand->Zeiger);
}

// Places ----------------------------------------------------------------------------------

bool DockZug::Gilt(const PointerEventArgs& e, const UIElement& an) const {
    // Both must match: another finger has a different pointer, and the same pointer may be
    // reported by an element that did not catch it.
    return stand_ && stand_->Zeiger == e.ZeigerId && stand_->Faenger == &an;
}

Point DockZug::Punkt(const PointerEventArgs& e, const UIElement& an) const {
    if (const auto* fenster = Als<DockFloatingWindow>(&an); fenster && fenster->Nativ())
        return manager_.AusNativ(*fenster, e.Position);
    return e.PositionIn(manager_);
}

Rect DockZug::LageIn(const FrameworkElement& element) const {
    // In a native window the corner goes through the window's root into the manager's coordinates;
    // the size is taken over as it is.
    if (const auto* fenster = element.Naechstes<DockFloatingWindow>(); fenster && fenster->Nativ()) {
        const Matrix m = element.LokalZuWurzel();
        const Point ecke = manager_.AusNativ(*fenster, m.Transform({0, 0}));
        return {ecke.X, ecke.Y, element.ActualWidth(), element.ActualHeight()};
    }
    return DockTrennerEbene::Uebertrage({0, 0, element.ActualWidth(), element.ActualHeight()}, element,
                                        manager_);
}

namespace {

// Buttons around a group are 36 apart from middle to middle, which leaves a gap of 4.
constexpr double Knopf = 32, Schritt = Knopf + 4, Randabstand = 8;
constexpr double Mindestweg = 4;
constexpr Dock Seiten[] = {Dock::Left, Dock::Right, Dock::Top, Dock::Bottom};

Rect KnopfUm(double x, double y) { return {x - Knopf / 2, y - Knopf / 2, Knopf, Knopf}; }

/// The part of an area at one of its sides.
Rect AnSeite(const Rect& r, Dock seite, double breite, double hoehe) {
    switch (seite) {
    case Dock::Left:
        return {r.X, r.Y, breite, r.Height};
    case Dock::Right:
        return {r.Right() - breite, r.Y, breite, r.Height};
    case Dock::Top:
        return {r.X, r.Y, r.Width, hoehe};
    default:
        return {r.X, r.Bottom() - hoehe, r.Width, hoehe};
    }
}

DockDropTarget Randziel(Dock seite, double b, double h) {
    // The middle of the button is 8 + 16 = 24 from the edge, so at the left it reaches from 8 to
    // 40. The preview has the manager's default length, but at most half of the manager.
    const double rand = Randabstand + Knopf / 2;
    const Rect knopf = seite == Dock::Left    ? KnopfUm(rand, h / 2)
                       : seite == Dock::Right ? KnopfUm(b - rand, h / 2)
                       : seite == Dock::Top   ? KnopfUm(b / 2, rand)
                                              : KnopfUm(b / 2, h - rand);
    return {nullptr, seite, knopf,
            AnSeite({0, 0, b, h}, seite, std::min(DockManager::Vorgabelaenge(Dock::Left), b / 2),
                    std::min(DockManager::Vorgabelaenge(Dock::Top), h / 2))};
}

DockDropTarget Seitenziel(DockTabGroup& gruppe, const Rect& r, Dock seite) {
    const double dx = seite == Dock::Left    ? -Schritt
                      : seite == Dock::Right ? Schritt
                                             : 0,
                 dy = seite == Dock::Top      ? -Schritt
                      : seite == Dock::Bottom ? Schritt
                                              : 0;
    // For a group of 400 by 300 at the origin, the left button is centred at 164, 150 and the
    // preview covers the left 200.
    return {&gruppe, seite, KnopfUm(r.X + r.Width / 2 + dx, r.Y + r.Height / 2 + dy),
            AnSeite(r, seite, r.Width / 2, r.Height / 2)};
}

} // namespace

/// Documents go among documents only. A group of which all would go is no neighbour for itself, and a
/// floating one takes nobody beside it.
std::vector<DockDropTarget> DockZug::FindeZiele(const std::vector<Ref<DockContent>>& inhalte,
                                                const DockTabGroup* quelle, Point ort,
                                                const DockTabGroup* ausser) const {
    // A single document among the contents is enough to bind the whole move to document groups.
    const bool dokumente = std::any_of(inhalte.begin(), inhalte.end(),
                                       [](const auto& inhalt) { return Als<DockDocument>(inhalt); });
    std::vector<DockDropTarget> ziele;
    // These come first in the list, and SetzeZiele takes the first button that is hit: where
    // buttons overlap, the edge of the manager wins.
    if (!dokumente)
        for (const Dock seite : Seiten)
            ziele.push_back(Randziel(seite, manager_.ActualWidth(), manager_.ActualHeight()));
    const auto gruppen = manager_.Groups();
    // Floating windows lie above the tree, the last one in front.
    const auto treffer = std::find_if(gruppen.rbegin(), gruppen.rend(), [&](const DockTabGroup* gruppe) {
        return gruppe != ausser && gruppe->Visibility() == Visibility::Visible &&
               LageIn(*gruppe).Contains(ort);
    });
    if (treffer == gruppen.rend() || (dokumente && !(*treffer)->IsDocumentGroup()))
        return ziele;
    DockTabGroup& gruppe = **treffer;
    const Rect lage = LageIn(gruppe);
    ziele.push_back(
        {&gruppe, std::nullopt, KnopfUm(lage.X + lage.Width / 2, lage.Y + lage.Height / 2), lage});
    if (!gruppe.Fenster() && !(&gruppe == quelle && gruppe.Contents.Count() < 2))
        for (const Dock seite : Seiten)
            ziele.push_back(Seitenziel(gruppe, lage, seite));
    return ziele;
}

void DockZug::SetzeZiele(std::vector<DockDropTarget> ziele, Point ort) {
    // Nothing to show before or after, so no redrawing, as with each move along the tabs.
    if (ziele.empty() && ziele_.empty())
        return;
    auto treffer = std::find_if(ziele.begin(), ziele.end(),
                                [&](const DockDropTarget& ziel) { return ziel.Button.Contains(ort); });
    if (treffer == ziele.end()) // who lets go over the tabs of a group wants to be among them
        treffer = std::find_if(ziele.begin(), ziele.end(), [&](const DockDropTarget& ziel) {
            // Just the target for the group as a whole counts here; those for its sides are hit by
            // their buttons alone.
            const auto* leiste = ziel.Group && !ziel.Side ? ziel.Group->Reiterleiste() : nullptr;
            return leiste && leiste->Visibility() == Visibility::Visible && LageIn(*leiste).Contains(ort);
        });
    // An index, with -1 for none, as it stays right when the list is moved into ziele_.
    getroffenes_ = treffer == ziele.end() ? -1 : int(treffer - ziele.begin());
    ziele_ = std::move(ziele);
    manager_.ZeichneZieleNeu();
}

// Moving ----------------------------------------------------------------------------------

void DockZug::Bewegt(PointerEventArgs& e, UIElement& an) {
    if (!Gilt(e, an))
        return;
    e.Handled = true;
    const Point ort = Punkt(e, an);
    const double dx = ort.X - stand_->Start.X, dy = ort.Y - stand_->Start.Y;
    // The sum is finite only if both distances are, so one test catches a position that could not
    // be converted. A drag begins when either distance reaches 4: 3 and 3 is too little, 0 and 4
    // is enough. Once begun, it goes on even back at the start.
    if (!IstEndlich(dx + dy) || (!stand_->Begonnen && std::abs(dx) < Mindestweg && std::abs(dy) < Mindestweg))
        return;
    stand_->Begonnen = true;
    if (const auto inhalt = stand_->Inhalt.Hole())
        return BewegeInhalt(*inhalt, ort);
    const auto fenster = stand_->Fenster.Hole();
    if (!fenster)
        return Beende();
    // Worked out from the bounds at the start and the whole way since then, not from step to step,
    // so that rounding or limits on the way do not add up.
    if (stand_->Kanten != DockKanten::Keine)
        return fenster->SetFloatingBounds(DockFloatingWindow::Gezogen(stand_->Lage, stand_->Kanten, dx, dy));
    const Rect& lage = stand_->Lage;
    fenster->SetFloatingBounds({lage.X + dx, lage.Y + dy, lage.Width, lage.Height});
    // The window's own group is left out: it lies under the pointer and would hide the groups
    // below.
    SetzeZiele(FindeZiele(fenster->Gruppe().Contents.Stand(), nullptr, ort, &fenster->Gruppe()), ort);
}

void DockZug::BewegeInhalt(DockContent& inhalt, Point ort) {
    const Ref<DockTabGroup> gruppe = inhalt.Gruppe();
    if (!gruppe)
        return Beende(); // it was closed meanwhile
    // Kept for the release, where a content without a target floats only if the pointer was last
    // seen away from the tabs.
    stand_->NebenReitern = !InLeiste(*gruppe, ort);
    if (!stand_->NebenReitern) {
        SetzeZiele({}, ort);
        return Umordnen(*gruppe, inhalt, ort);
    }
    // A content alone in a floating window takes the window's group along, so that group is looked
    // through to what lies below.
    const bool alleinImFenster = gruppe->Fenster() && gruppe->Contents.Count() == 1;
    SetzeZiele(FindeZiele({&inhalt}, gruppe.get(), ort, alleinImFenster ? gruppe.get() : nullptr), ort);
}

/// Around the tabs, the pointer may stray a little up and down.
bool DockZug::InLeiste(const DockTabGroup& gruppe, Point ort) const {
    constexpr double spielraum = 20;
    const auto* leiste = gruppe.Reiter() ? gruppe.Reiterleiste() : nullptr;
    if (!leiste || leiste->Visibility() != Visibility::Visible)
        return false;
    const Rect lage = LageIn(*gruppe.Reiter());
    return ort.X >= lage.X && ort.X <= lage.Right() && ort.Y >= lage.Y - spielraum &&
           ort.Y <= lage.Bottom() + spielraum;
}

void DockZug::Umordnen(DockTabGroup& gruppe, DockContent& inhalt, Point ort) const {
    // Measured from the left of the first tab, hidden ones included: 50 into the strip with 50
    // hidden in front is 100.
    const double x = ort.X - LageIn(*gruppe.Reiter()).X + gruppe.Reiter()->Verborgen();
    const int32_t jetzt = gruppe.Contents.IndexOf(&inhalt), letzter = gruppe.Contents.Count() - 1;
    if (jetzt < 0)
        return;
    auto breite = [&](int32_t i) { return gruppe.Koepfe()[size_t(i)]->DesiredSize().Width; };
    const double eigene = breite(jetzt);
    double links = 0;
    for (int32_t i = 0; i < jetzt; i++)
        links += breite(i);
    // A tab passes another one only when it lies under the pointer afterwards, too. Those of different widths
    // would swap to and fro.
    int32_t ziel = jetzt;
    // A tab of 50 at 0 passes a neighbour of 80 at x = 80, where it will begin afterwards. On the
    // way back it passes at x < 80 + (50 - 80) = 50, where it will end. In between, nothing moves.
    while (ziel < letzter && x >= links + std::max(eigene, breite(ziel + 1)))
        links += breite(++ziel);
    while (ziel > 0 && x < links + std::min(0.0, eigene - breite(ziel - 1)))
        links -= breite(--ziel);
    // The loops only count, because breite reads the headers in the present order; the content is
    // moved once, at the end.
    if (jetzt != ziel)
        gruppe.Contents.Move(jetzt, ziel);
}

// Letting go ------------------------------------------------------------------------------

void DockZug::Losgelassen(PointerEventArgs& e, UIElement& an) {
    if (!Gilt(e, an))
        return;
    e.Handled = true;
    SignalArgs::Bereich bereich;
    // State and target are copied, since Beende clears both. It runs before the docking, so that
    // the layout changes with no drag in progress and no targets shown.
    const Stand stand = *stand_;
    const auto* getroffenes = Getroffenes();
    const auto ziel = getroffenes ? std::optional(*getroffenes) : std::nullopt;
    const Point ort = Punkt(e, an);
    Beende();
    const auto gruppen = manager_.Groups();
    // A target without a group is an edge of the manager and cannot have gone.
    if (ziel && ziel->Group && std::find(gruppen.begin(), gruppen.end(), ziel->Group.get()) == gruppen.end())
        return; // it has gone meanwhile
    // A window released without a target falls through to the return below and stays where the
    // drag has put it.
    if (const auto fenster = stand.Fenster.Hole(); fenster && ziel)
        return DockeFenster(*fenster, *ziel);
    const auto inhalt = stand.Inhalt.Hole();
    if (!inhalt || !manager_.Gehoert(*inhalt))
        return;
    // A mere click on a tab has neither a target nor a drag that has begun, and so changes nothing
    // here.
    if (ziel)
        manager_.MoveTo(inhalt, ziel->Group.get(), ziel->Side);
    else if (stand.Begonnen && stand.NebenReitern)
        manager_.Float(inhalt, manager_.SchwebeLageAm(*inhalt, ort));
}

/// Documents go first: where they stand, the others can follow.
void DockZug::DockeFenster(DockFloatingWindow& fenster, const DockDropTarget& ziel) {
    // A copy of the list, and the selected content noted beforehand, because the moves below empty
    // the window's group.
    auto inhalte = fenster.Gruppe().Contents.Stand();
    const Ref<DockContent> gewaehlter = fenster.Gruppe().SelectedContent();
    if (inhalte.empty())
        return;
    const auto erster = std::find_if(inhalte.begin(), inhalte.end(),
                                     [](const auto& inhalt) { return Als<DockDocument>(inhalt); });
    // The anchor settles the place: it goes to the target, and the others then follow into
    // whatever group it has landed in.
    const Ref<DockContent> anker = erster == inhalte.end() ? inhalte[0] : *erster;
    manager_.MoveTo(anker, ziel.Group.get(), ziel.Side);
    for (const auto& inhalt : inhalte)
        if (inhalt != anker && anker->Gruppe())
            manager_.MoveTo(inhalt, anker->Gruppe());
    // The anchor went ahead, so A, D, B with a document D may have lost its order. Step i brings
    // the i-th content of the old list to place i; those before it are settled, and a content that
    // is not in the group has a negative index and is passed over. Without a side, the contents
    // joined a group that has its own order, which is left alone.
    if (ziel.Side) // alone in their new group: the order that they had
        for (int32_t i = 0; auto* gruppe = anker->Gruppe(); i++) {
            if (size_t(i) >= inhalte.size())
                break;
            if (const int32_t jetzt = gruppe->Contents.IndexOf(inhalte[size_t(i)].get()); jetzt >= i)
                gruppe->Contents.Move(jetzt, i);
        }
    // Comes last, so that the moves before it cannot change the selection again.
    if (gewaehlter && manager_.Gehoert(*gewaehlter))
        manager_.SetActiveContent(gewaehlter);
}

void DockZug::FangVerloren(PointerEventArgs& e, UIElement& an) {
    if (!Gilt(e, an))
        return;
    // The capture is gone already, so unlike in Beende there is nothing to release. What was moved
    // so far stays.
    stand_.reset();
    SetzeZiele({}, {});
}

void DockZug::Taste(Eingabe::KeyEventArgs& e) {
    // Escape ends a drag first, and only without one draws in what has come out at the edge. With
    // neither, the key stays unhandled for others.
    if (e.Key != Eingabe::Key::Escape || (!Laeuft() && !manager_.Rand().Ausgefahrene()))
        return;
    e.Handled = true;
    if (Laeuft())
        Beende();
    else
        manager_.Rand().FahreEin();
}

} // namespace Tervan::UI::Controls
