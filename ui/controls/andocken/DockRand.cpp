/*
 * Hides tool windows at the four edges of a DockManager, slides one of them out at a time and puts
 * them back into the layout. AutoHide and Restore check their argument and then work inside the
 * manager's BaueUm. What is hidden lives in verstecke_, and BaueLeisten derives the tabs from that
 * list, so a change to the list has to be followed by it. The pane that is slid out is held in
 * ausgefahrene_ and sits as the child of platz_; FahreEin has to free it from there before it can
 * go into a group.
 */
#include "ui/controls/andocken/DockRand.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Themes::WennSichtbar;

namespace {
// For these two sides a size from the edge inwards is a width and the tabs stand below one
// another; for the other two it is a height and they stand side by side.
bool IstWaagrecht(Dock seite) { return seite == Dock::Left || seite == Dock::Right; }
} // namespace

// Hiding and coming back --------------------------------------------------------------------

void DockManager::AutoHide(DockTabGroup* gruppe) {
    if (!gruppe)
        throw ArgumentNullException(u"gruppe");
    PruefeZugriff();
    if (gruppe->IsDocumentGroup())
        throw InvalidOperationException(u"Der Dokumentbereich lässt sich nicht ausblenden.");
    const auto gruppen = Groups();
    if (std::find(gruppen.begin(), gruppen.end(), gruppe) == gruppen.end())
        throw InvalidOperationException(u"Die Gruppe steht nicht in diesem Andock-Bereich.");
    // The checks come before BaueUm, so that a refused call leaves the layout as it was.
    BaueUm([&] { rand_.Verstecke(*gruppe); });
}

void DockManager::Restore(DockPane* pane) {
    if (!pane)
        throw ArgumentNullException(u"pane");
    PruefeZugriff();
    if (!rand_.VersteckVon(*pane))
        throw InvalidOperationException(Verbinde(u"„", pane->Title(), u"“ ist nicht ausgeblendet."));
    BaueUm([&] { rand_.StelleWiederHer(*pane); });
}

// The content must be a DockPane, as the cast isn't checked. If the pane was slid out, FahreEin
// has already moved the activity on; the test here catches one that is active without being out.
void DockManager::VerstecktGeschlossen(DockContent& inhalt) {
    rand_.Entlasse(static_cast<DockPane&>(inhalt));
    if (ActiveContent() == &inhalt)
        SetActiveContent(ActiveDocument());
}

// The pointer leads into verstecke_ and holds only until that vector changes. Callers look it up
// again after calls that may do so.
DockRand::Versteck* DockRand::VersteckVon(const DockContent& inhalt) {
    for (Versteck& versteck : verstecke_)
        for (const auto& pane : versteck.Panes)
            if (pane.get() == &inhalt)
                return &versteck;
    return nullptr;
}

/// The edge to which the middle of the group is nearest, as a share of the manager's size.
Dock DockRand::NaechsterRand(const DockTabGroup& gruppe) const {
    // The group's area in the manager's coordinates, so that groups nested at different depths
    // compare alike.
    const Rect r =
        DockTrennerEbene::Uebertrage({0, 0, gruppe.ActualWidth(), gruppe.ActualHeight()}, gruppe, manager_);
    // Offsets of the group's middle from the manager's middle, as shares of its size. In a manager
    // of 1000 by 600, a middle at (100, 240) gives dx = -0.4 and dy = -0.1, hence Left. The lower
    // bound of 1 avoids a division by zero before the first layout.
    const double b = std::max(1.0, manager_.ActualWidth()), h = std::max(1.0, manager_.ActualHeight()),
                 dx = (r.X + r.Width / 2 - b / 2) / b, dy = (r.Y + r.Height / 2 - h / 2) / h;
    // A tie goes to left or right, and a group exactly in the middle goes to the left.
    if (std::abs(dx) >= std::abs(dy))
        return dx <= 0 ? Dock::Left : Dock::Right;
    return dy <= 0 ? Dock::Top : Dock::Bottom;
}

void DockRand::Verstecke(DockTabGroup& gruppe) {
    Versteck neues{.Gezeigte = Als<DockPane>(gruppe.SelectedContent())};
    for (const auto& inhalt : gruppe.Contents.Stand())
        if (auto* pane = Als<DockPane>(inhalt))
            neues.Panes.push_back(pane);
    if (neues.Panes.empty())
        return;
    // Focus, edge and size are read before the panes leave the group, because afterwards there is
    // nothing left to read them from.
    const bool fokus = neues.Panes[0]->HatTastatur();
    // A group in a floating window isn't taken as the place to return to; the group that its first
    // pane had before is used instead.
    neues.Gruppe = gruppe.Fenster() ? neues.Panes[0]->VorigeGruppe() : &gruppe;
    neues.Seite = NaechsterRand(gruppe);
    const double jetzt = IstWaagrecht(neues.Seite) ? gruppe.ActualWidth() : gruppe.ActualHeight();
    // A group that was never laid out has the size 0 and gets the default for its edge.
    neues.Groesse = jetzt > 0 ? jetzt : DockManager::Vorgabelaenge(neues.Seite);
    for (const auto& pane : neues.Panes)
        gruppe.Contents.Remove(pane.get());
    Nimm(std::move(neues));
    BaueLeisten();
    if (fokus)
        manager_.GibTastaturWeiter();
}

// Only marks the panes and appends the set. Tabs appear with the next BaueLeisten, so several sets
// can be taken in before the bars are built once.
void DockRand::Nimm(Versteck versteck) {
    for (const auto& pane : versteck.Panes) {
        pane->verstecktIn_ = &manager_;
        pane->vorigeGruppe_ = versteck.Gruppe; // also after loading: closed from here, it comes back there
    }
    verstecke_.push_back(std::move(versteck));
}

void DockRand::StelleWiederHer(DockPane& pane) {
    Ref<DockPane> benutzte; // who types there goes on in it
    // If a pane of the same set is slid out, it has to leave platz_ first, since it comes back
    // into the group together with the others.
    if (ausgefahrene_ && VersteckVon(*ausgefahrene_) == VersteckVon(pane)) {
        if (DockManager::HatFokus(*ausklapper_))
            benutzte = ausgefahrene_;
        FahreEin();
    }
    // Looked up only after FahreEin, which changes the active content and so may set off other
    // work.
    auto* ort = VersteckVon(pane);
    if (!ort)
        return;
    // The set is moved out before its place is erased; from then on ort points at nothing that may
    // be used.
    const Versteck versteck = std::move(*ort);
    verstecke_.erase(verstecke_.begin() + (ort - verstecke_.data()));
    Ref<DockTabGroup> ziel = versteck.Gruppe.Hole();
    const auto gruppen = manager_.Groups();
    // The old group may have been destroyed, which leaves ziel null, or have left the layout. Then
    // a new group is created at the remembered edge with the remembered size.
    if (std::find(gruppen.begin(), gruppen.end(), ziel.get()) == gruppen.end()) {
        ziel = DockManager::NeueGruppe(false);
        DockSplitPanel::SetLength(*ziel, Layout::GridLength::Pixel(versteck.Groesse));
        manager_.AnDieSeite(ziel, versteck.Seite);
    }
    for (const auto& einer : versteck.Panes) {
        einer->verstecktIn_ = {};
        ziel->Contents.Add(einer);
    }
    // Selected after all panes have been added, so that the one slid out last is in front,
    // whatever the adding has selected. It is skipped if it no longer exists or isn't in the
    // group.
    if (const auto gezeigte = versteck.Gezeigte.Hole(); gezeigte && ziel->Contents.Contains(gezeigte.get()))
        ziel->SetSelectedContent(gezeigte);
    BaueLeisten();
    if (benutzte)
        ziel->Betritt(*benutzte);
    else if (manager_.ActiveContent())
        manager_.AktivGeaendert();
}

void DockRand::Entlasse(DockPane& pane) {
    if (ausgefahrene_ == &pane)
        FahreEin();
    auto* versteck = VersteckVon(pane);
    if (!versteck)
        return;
    // Keeps the pane alive while its entry is erased, as that entry may hold the last reference,
    // and serves as the value to compare with.
    const Ref<DockPane> halt = &pane;
    std::erase(versteck->Panes, halt);
    // An empty set is removed altogether, which keeps Panes[0] valid wherever a set is read.
    // Otherwise the first remaining pane replaces the one that was remembered as shown.
    if (versteck->Panes.empty())
        verstecke_.erase(verstecke_.begin() + (versteck - verstecke_.data()));
    else if (versteck->Gezeigte == &pane)
        versteck->Gezeigte = versteck->Panes[0];
    pane.verstecktIn_ = {};
    BaueLeisten();
}

// Clears the marks and the list but not the bars: their tabs stay until the next BaueLeisten.
void DockRand::Leere() {
    for (const auto& versteck : verstecke_)
        for (const auto& pane : versteck.Panes)
            pane->verstecktIn_ = {};
    verstecke_.clear();
}

// The tabs at the edges ---------------------------------------------------------------------

void DockRand::HoleTeile() {
    // A new template brings new parts. The pane and the tabs must leave the old ones first,
    // because an element can't have two parents.
    if (platz_)
        platz_->SetChild(nullptr);
    auto leiste = [&](std::u16string_view name) {
        return manager_.GetTemplateChild<Layout::StackPanel>(name);
    };
    for (auto& alte : leisten_)
        if (alte)
            alte->Children.Clear();
    leisten_[int(Dock::Left)] = leiste(u"PART_LeisteLinks");
    leisten_[int(Dock::Top)] = leiste(u"PART_LeisteOben");
    leisten_[int(Dock::Right)] = leiste(u"PART_LeisteRechts");
    leisten_[int(Dock::Bottom)] = leiste(u"PART_LeisteUnten");
    ebene_ = manager_.GetTemplateChild<DockAusklappEbene>(u"PART_Ausklappebene");
    ausklapper_ = manager_.GetTemplateChild<Border>(u"PART_Ausklapper");
    platz_ = manager_.GetTemplateChild<Border>(u"PART_AusklappInhalt");
    // The new template starts with nothing slid out; FahreEin isn't used, as it would work on
    // parts that have just been exchanged.
    ausgefahrene_ = nullptr;

    if (auto* knopf = manager_.GetTemplateChild<ButtonBase>(u"PART_AusklappPin"))
        knopf->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) {
            // The copy keeps the pane alive during the call, in which FahreEin empties
            // ausgefahrene_.
            if (const auto pane = ausgefahrene_)
                manager_.Restore(pane.get());
        });
    if (auto* knopf = manager_.GetTemplateChild<ButtonBase>(u"PART_AusklappSchliessen"))
        knopf->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) {
            if (const auto pane = ausgefahrene_)
                pane->Close();
        });
    BaueLeisten();
}

void DockRand::BaueLeisten() {
    constexpr double abstand = 12; // between what was hidden apart
    // Tabs are used again where pane and edge are the same, so that a rebuild doesn't replace a
    // tab that is in use. What is still in this list at the end is dropped.
    auto alte = std::exchange(reiter_, {});
    for (const auto& leiste : leisten_)
        if (leiste)
            leiste->Children.Clear();
    for (const Versteck& versteck : verstecke_)
        for (const auto& pane : versteck.Panes) {
            const auto& leiste = leisten_[int(versteck.Seite)];
            auto alter = std::find_if(alte.begin(), alte.end(), [&](const auto& reiter) {
                return reiter && &reiter->Pane() == pane.get() && reiter->Seite() == versteck.Seite;
            });
            // Taking a tab out leaves a null in the old list, which the search above skips.
            auto reiter = alter != alte.end() ? std::exchange(*alter, nullptr)
                                              : Neu<DockAutoHideTab>(manager_, *pane, versteck.Seite);
            reiter->Aktualisiere();
            reiter->SetIsShown(pane == ausgefahrene_);
            // The first tab of a set keeps a distance if others stand before it. Two sets of two
            // and one panes on the left get the top margins 0, 0 and 12.
            const bool neuerSatz = leiste && leiste->Children.Count() && pane == versteck.Panes[0];
            const double davor = neuerSatz ? abstand : 0;
            reiter->SetMargin(IstWaagrecht(versteck.Seite) ? Thickness{0, davor, 0, 0}
                                                           : Thickness{davor, 0, 0, 0});
            reiter_.push_back(reiter);
            if (leiste)
                leiste->FuegeHinzu(reiter);
        }
    // An edge without tabs takes no room.
    for (const auto& leiste : leisten_)
        if (leiste)
            leiste->SetVisibility(WennSichtbar(leiste->Children.Count() > 0));
}

// Sliding -----------------------------------------------------------------------------------

void DockRand::Geklickt(DockPane& pane) {
    if (ausgefahrene_ == &pane)
        return FahreEin();
    FahreAus(pane);
    // Comes after FahreAus, since the pane can take the keyboard only once it is in the visible
    // tree.
    pane.NimmTastatur();
}

void DockRand::FahreAus(DockPane& pane) {
    if (!VersteckVon(pane) || !ebene_ || !ausklapper_ || !platz_ || ausgefahrene_ == &pane)
        return;
    SignalArgs::Bereich bereich;
    // Slides in whichever other pane is out. The set is looked up afresh afterwards, because the
    // change of the active content in there may have altered the list.
    FahreEin();
    auto* versteck = VersteckVon(pane);
    if (!versteck)
        return;
    // Set before the activation at the end, so that a call for the same pane coming back from
    // there returns at the first test.
    ausgefahrene_ = &pane;
    versteck->Gezeigte = &pane;
    const Dock seite = versteck->Seite;
    const double groesse = versteck->Groesse;
    platz_->SetChild(&pane);
    ZeigeTitel();
    ausklapper_->SetVisibility(Visibility::Visible);
    ebene_->FahreHeraus(seite, groesse);
    for (const auto& reiter : reiter_)
        reiter->SetIsShown(&reiter->Pane() == &pane);
    if (manager_.ActiveContent() != &pane)
        manager_.SetActiveContent(&pane);
}

void DockRand::FahreEin() {
    // Emptied first: a nested call, for instance from the change of the active content below,
    // finds nothing to do.
    const auto pane = std::exchange(ausgefahrene_, nullptr);
    if (!pane)
        return;
    SignalArgs::Bereich bereich;
    // Asked while the pane is still in place. A focused tab counts too, so the keyboard moves on
    // to the active content in that case as well.
    const bool fokus = DockManager::HatFokus(*ausklapper_) ||
                       std::ranges::any_of(reiter_, [](const auto& reiter) { return reiter->IsFocused(); });
    platz_->SetChild(nullptr);
    ausklapper_->SetVisibility(Visibility::Collapsed);
    for (const auto& reiter : reiter_)
        reiter->SetIsShown(false);
    if (manager_.ActiveContent() == pane.get())
        manager_.SetActiveContent(manager_.ActiveDocument());
    if (const Ref<DockContent> aktiver = fokus ? manager_.ActiveContent() : nullptr)
        aktiver->NimmTastatur();
}

void DockRand::ZeigeTitel() {
    if (!ausgefahrene_)
        return;
    const std::u16string titel = ausgefahrene_->Title();
    ausklapper_->Automation().SetName(titel);
    if (auto* text = manager_.GetTemplateChild<TextBlock>(u"PART_AusklappTitel"))
        text->SetText(titel);
    if (auto* knopf = manager_.GetTemplateChild<UIElement>(u"PART_AusklappPin"))
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltAndocken, titel));
    if (auto* knopf = manager_.GetTemplateChild<UIElement>(u"PART_AusklappSchliessen")) {
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltSchliessen, titel));
        knopf->SetVisibility(WennSichtbar(ausgefahrene_->CanClose()));
    }
}

void DockRand::VorDruck(Eingabe::PointerEventArgs& e) {
    if (!ausgefahrene_ || ausklapper_->Umfasst(e.Source))
        return;
    // Sliding in on this press would let the click that follows find nothing out, and Geklickt
    // would slide the pane out again.
    for (const auto& reiter : reiter_)
        if (&reiter->Pane() == ausgefahrene_.get() && reiter->Enthaelt(e.Source))
            return; // its click slides it in
    FahreEin();
}

} // namespace Tervan::UI::Controls
