/*
 * Floats a content by moving it alone into a new group inside a window listed in fenster_, and
 * leads it back when it is docked again. A window is shown either as a child of schwebeebene_
 * inside the manager or in a desktop window of its own; NativesHauptfenster decides which. Bounds
 * are measured from the manager's corner, so the desktop variant converts them with
 * ManagerAufBildschirm. The order in fenster_ runs from back to front.
 */
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/Baumlauf.h"

// The floating windows of a docking layout.

namespace Tervan::UI::Controls {

using Layout::Dock;

DockFloatingWindow& DockManager::Float(const Ref<DockContent>& content, std::optional<Rect> bounds) {
    if (!content)
        throw ArgumentNullException(u"content");
    PruefeZugriff();
    PruefeGehoert(*content);
    // Read before the rebuild, because taking the content out changes its group and may cost it
    // the keyboard.
    const Ref<DockTabGroup> quelle = content->Gruppe();
    const bool fokus = content->HatTastatur();
    // Only the size from SchwebeLageAm is used here. A manager of 1000 by 600 and a size of 300 by
    // 200 give the position (350, 200).
    if (!bounds || !bounds->IstEndlich()) {
        const Rect lage = SchwebeLageAm(*content, {});
        bounds = {(ActualWidth() - lage.Width) / 2, (ActualHeight() - lage.Height) / 2, lage.Width,
                  lage.Height};
    }
    bounds->Width = std::max(bounds->Width, KleinsteSchwebegroesse.Width);
    bounds->Height = std::max(bounds->Height, KleinsteSchwebegroesse.Height);
    auto fenster = Neu<DockFloatingWindow>(*this, NeueGruppe(Als<DockDocument>(content)), *bounds);
    BaueUm([&] {
        // A content of this manager without a group is hidden in rand_, where the cast counts on a
        // DockPane. It has to leave its old place before Contents.Add, which refuses one that
        // still stands in a group.
        if (quelle)
            quelle->Contents.Remove(content.get());
        else
            rand_.Entlasse(static_cast<DockPane&>(*content));
        fenster_.push_back(fenster);
        fenster->Gruppe().Contents.Add(content);
        ZeigeFenster(*fenster);
        RaeumeAuf(quelle);
        SetActiveContent(content);
        if (fokus)
            content->NimmTastatur();
    });
    return *fenster;
}

/// Where a content floats that is torn off at a point: with its title bar under the pointer. Over the layout,
/// all of it is to be seen, so it gets smaller, or at last stands a little beside.
Rect DockManager::SchwebeLageAm(const DockContent& inhalt, Point ort) const {
    const auto* gruppe = inhalt.Gruppe();
    // A group not yet arranged has no size, so Schwebegroesse is used.
    const Size groesse = gruppe && gruppe->ActualWidth() > 0 && gruppe->ActualHeight() > 0
                             ? Size{gruppe->ActualWidth(), gruppe->ActualHeight()}
                             : Schwebegroesse;
    Rect lage{ort.X - 40, ort.Y - 14, groesse.Width, groesse.Height};
    if (NativesHauptfenster())
        return lage;
    // Suppose the manager is 1000 wide, Schwebegroesse 300 and the window 600 with X at 900: X
    // falls to 700, then Width to 300. If the manager is narrower than Schwebegroesse, X becomes 0
    // and the window hangs over instead of shrinking further.
    lage.X = Begrenze(lage.X, 0.0, std::max(0.0, ActualWidth() - std::min(lage.Width, Schwebegroesse.Width)));
    lage.Y =
        Begrenze(lage.Y, 0.0, std::max(0.0, ActualHeight() - std::min(lage.Height, Schwebegroesse.Height)));
    lage.Width = std::min(lage.Width, std::max(ActualWidth() - lage.X, Schwebegroesse.Width));
    lage.Height = std::min(lage.Height, std::max(ActualHeight() - lage.Y, Schwebegroesse.Height));
    return lage;
}

void DockManager::Redock(DockFloatingWindow* fenster) {
    if (!fenster)
        throw ArgumentNullException(u"fenster");
    PruefeZugriff();
    if (std::find(fenster_.begin(), fenster_.end(), fenster) == fenster_.end())
        throw InvalidOperationException(u"Das Fenster gehört nicht zu diesem Andock-Bereich.");
    BaueUm([&] {
        // Held by reference, because the window can close and let go of the group once its last
        // content is moved.
        const Ref<DockTabGroup> gruppe = &fenster->Gruppe();
        const Ref<DockContent> gewaehlter = gruppe->SelectedContent();
        const bool fokus = HatFokus(*fenster);
        for (const auto& inhalt : gruppe->Contents.Stand()) {
            const bool dokument = Als<DockDocument>(inhalt);
            // The earlier group counts only while it is in the tree, and for a document only if it
            // takes documents. Otherwise documents go to the document area and panes to the left
            // side.
            auto* frueher = inhalt->VorigeGruppe();
            if (IstImBaum(frueher) && (!dokument || frueher->IsDocumentGroup()))
                MoveTo(inhalt, frueher);
            else if (dokument)
                MoveTo(inhalt, DokumentbereichImBaum().get());
            else
                MoveTo(inhalt, nullptr, Dock::Left);
        }
        if (!gewaehlter || !Gehoert(*gewaehlter))
            return;
        SetActiveContent(gewaehlter);
        if (fokus)
            gewaehlter->NimmTastatur();
    });
}

void DockManager::NachVorn(DockFloatingWindow& fenster) {
    const auto ort = std::find(fenster_.begin(), fenster_.end(), &fenster);
    if (fenster.Nativ() || ort == fenster_.end() || ort + 1 == fenster_.end())
        return;
    // With [A, B, C] and A as fenster this gives [B, C, A]; the others keep their order. The
    // layer's children are moved alike, so both orders agree.
    std::rotate(ort, ort + 1, fenster_.end());
    if (schwebeebene_ && fenster.VisualParent() == schwebeebene_.get()) {
        auto& kinder = schwebeebene_->Children;
        schwebeebene_->MoveVisualChild(size_t(kinder.IndexOf(&fenster)), kinder.Count() - 1);
    }
}

/// Its last content has left.
void DockManager::SchliesseFenster(DockTabGroup& gruppe) {
    const auto ort = std::find(fenster_.begin(), fenster_.end(), gruppe.Fenster());
    if (ort == fenster_.end())
        return;
    SignalArgs::Bereich bereich;
    // The list may hold the last reference, so one is kept past the erase. Erasing comes before
    // closing, so that NimmZurueck no longer finds the window and does not put it back into the
    // layer.
    const Ref<DockFloatingWindow> fenster = *ort;
    fenster_.erase(ort);
    if (fenster->Nativ())
        SchliesseNativ(*fenster);
    else if (schwebeebene_ && fenster->VisualParent() == schwebeebene_.get())
        schwebeebene_->Entferne(fenster.get());
}

// In windows of the desktop -----------------------------------------------------------------

/// The application's window, if windows of the desktop can float beside it.
Window* DockManager::NativesHauptfenster() const {
    auto* fenster =
        FloatingWindowMode() == DockFloatingWindowMode::Native ? Window::FensterVon(*this) : nullptr;
    return fenster && fenster->HatLage() ? fenster : nullptr;
}

std::optional<Point> DockManager::ManagerAufBildschirm() const {
    const auto* fenster = Window::FensterVon(*this);
    if (!fenster || !fenster->HatLage() || !IstEndlich(fenster->Left() + fenster->Top()))
        return std::nullopt;
    const Point ecke = LokalZuWurzel().Transform({0, 0});
    return Point{fenster->Left() + ecke.X, fenster->Top() + ecke.Y};
}

// Turns a point within a floating desktop window into the manager's coordinates. With that window
// at (300, 200) and the manager at (100, 50), (10, 10) becomes (210, 160). Without a known
// position the point comes back unchanged.
Point DockManager::AusNativ(const DockFloatingWindow& fenster, Point punkt) const {
    const auto* nativ = fenster.Nativ();
    const auto hier = nativ ? ManagerAufBildschirm() : std::nullopt;
    if (!hier || !IstEndlich(nativ->Left() + nativ->Top()))
        return punkt;
    return {punkt.X + nativ->Left() - hier->X, punkt.Y + nativ->Top() - hier->Y};
}

void DockManager::ZeigeFenster(DockFloatingWindow& fenster) {
    if (auto* haupt = NativesHauptfenster())
        OeffneNativ(fenster, *haupt);
    else if (schwebeebene_)
        schwebeebene_->FuegeHinzu(&fenster);
}

void DockManager::OeffneNativ(DockFloatingWindow& fenster, Window& besitzer) {
    constexpr double weitestens = 100'000;
    const Rect lage = fenster.FloatingBounds();
    const Point hier = ManagerAufBildschirm().value_or(Point{});
    auto nativ = Neu<DockSchwebefenster>(&fenster);
    nativ->SetWidth(lage.Width);
    nativ->SetHeight(lage.Height);
    nativ->SetLeft(Begrenze(hier.X + lage.X, -weitestens, weitestens));
    nativ->SetTop(Begrenze(hier.Y + lage.Y, -weitestens, weitestens));
    nativ->SetShowInTaskbar(false);
    nativ->SetOwner(&besitzer);
    nativ->SetTheme(&GeltendesTheme());
    // What the manager finds on its way up, its contents find here, too.
    std::vector<Ref<ResourceDictionary>> ressourcen;
    for (auto& element : Aufwaerts<FrameworkElement>(this))
        ressourcen.push_back(&element.Resources());
    // The list runs from the manager outward and is added backwards, so the nearest dictionary
    // comes last.
    for (size_t i = ressourcen.size(); i-- > 0;)
        nativ->Resources().MergedDictionaries.Add(ressourcen[i]);
    // Set before Show, so that code running while the window opens already finds it through
    // Nativ().
    fenster.SetNativ(nativ.get());
    nativ->Show();
}

void DockManager::SchliesseNativ(DockFloatingWindow& fenster) {
    if (const Ref<DockSchwebefenster> nativ = fenster.Nativ())
        nativ->Entlasse();
}

/// The window of the desktop around it was closed from outside.
void DockManager::NimmZurueck(DockFloatingWindow& fenster) {
    if (schwebeebene_ && std::find(fenster_.begin(), fenster_.end(), &fenster) != fenster_.end())
        schwebeebene_->FuegeHinzu(&fenster);
}

void DockManager::HaengeUm() {
    SignalArgs::Bereich bereich;
    auto* haupt = NativesHauptfenster();
    // A copy, because closing or opening a window may run code that changes fenster_.
    for (const auto& fenster : std::vector(fenster_)) {
        if (haupt && !fenster->Nativ()) {
            if (schwebeebene_ && fenster->VisualParent() == schwebeebene_.get())
                schwebeebene_->Entferne(fenster.get());
            OeffneNativ(*fenster, *haupt);
        } else if (!haupt && fenster->Nativ()) {
            SchliesseNativ(*fenster);
            NimmZurueck(*fenster);
        }
    }
}

void DockManager::OnThemeChanged(UI::Theme& alt, UI::Theme& neu) {
    Control::OnThemeChanged(alt, neu);
    // Desktop windows got their theme by SetTheme in OeffneNativ, so a new one has to be handed on
    // to them here.
    for (const auto& fenster : fenster_)
        if (auto* nativ = fenster->Nativ())
            nativ->SetTheme(&neu);
}

void DockManager::ZeichneZieleNeu() {
    if (ziele_)
        ziele_->InvalidateVisual();
    for (const auto& fenster : fenster_)
        if (auto* nativ = fenster->Nativ())
            nativ->ZeichneZieleNeu();
}

} // namespace Tervan::UI::Controls
