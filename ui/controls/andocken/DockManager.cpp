/*
 * Holds the tree of split panels and tab groups, the floating windows and the panes hidden at the
 * edge together as one layout, and moves contents between them. Show and MoveTo check their
 * arguments, then work inside BaueUm: they find a group, add and select the content, and clear
 * away what was left empty. When a content leaves, Entfernt hands the active role on, and
 * AktivGeaendert brings groups and hidden panes into line with it. Wishes that come while baut_ is
 * set wait for HoleNach. Remembered places let closed panes return, and keep their empty groups in
 * the tree.
 */
#include "ui/controls/andocken/DockManager.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockSplitter.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::KeyEventArgs;
using Eingabe::PointerEventArgs;
using Layout::Dock;

TERVAN_DEFINIERE(DockManager, RootProperty, .Changed = &DockManager::WurzelGeaendert);
TERVAN_DEFINIERE(DockManager, ActiveContentProperty, .Changed = &DockManager::AktivGeaendert,
                 .Coerce = &DockManager::PruefeAktiven<DockContent>);
TERVAN_DEFINIERE(DockManager, ActiveDocumentProperty, .Coerce = &DockManager::PruefeAktiven<DockDocument>);
TERVAN_DEFINIERE(DockManager, FloatingWindowModeProperty, .Changed = &DockManager::HaengeUm,
                 .Validate = IstMitglied<DockFloatingWindowMode>);

DockManager::DockManager() = default;
DockManager::~DockManager() = default;

// These handlers cover what lies below the manager in the tree. Floating windows in a window of
// the desktop do not, and pass their events on to the same drag and to Fokus themselves.
void DockManager::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    GotFocusEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, RoutedEventArgs& e) { m.Fokus(e.Source); }, true);
    PreviewPointerPressedEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, PointerEventArgs& e) { m.rand_.VorDruck(e); }, true);
    PointerMovedEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, PointerEventArgs& e) { m.zug_.Bewegt(e, m); }, true);
    PointerReleasedEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, PointerEventArgs& e) { m.zug_.Losgelassen(e, m); }, true);
    PointerCaptureLostEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, PointerEventArgs& e) { m.zug_.FangVerloren(e, m); }, true);
    KeyDownEvent.RegisterClassHandler(Klasse(), [](DockManager& m, KeyEventArgs& e) { m.zug_.Taste(e); });
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(),
                                             [](DockManager& m, KeyEventArgs& e) { m.navigator_.Taste(e); });
    PreviewKeyUpEvent.RegisterClassHandler(
        Klasse(), [](DockManager& m, KeyEventArgs& e) { m.navigator_.TasteLos(e); }, true);
}

void DockManager::OnApplyTemplate() {
    SignalArgs::Bereich bereich;
    // The old part has to let go of the root before the new one takes it, or the root would have
    // two parents.
    if (wurzelteil_)
        wurzelteil_->SetChild(nullptr);
    wurzelteil_ = GetTemplateChild<Border>(u"PART_Wurzel");
    if (wurzelteil_)
        wurzelteil_->SetChild(Root());
    ziele_ = GetTemplateChild<DockZielEbene>(u"PART_Ziele");
    trenner_ = GetTemplateChild<DockTrennerEbene>(u"PART_Trenner");
    TrennerGeaendert();
    // Has to happen before schwebeebene_ is replaced, as the old layer is known only through it.
    // Windows of the desktop have another parent and are passed over.
    for (const auto& fenster : fenster_)
        if (schwebeebene_ && fenster->VisualParent() == schwebeebene_.get())
            schwebeebene_->Entferne(fenster.get());
    schwebeebene_ = GetTemplateChild<DockSchwebeEbene>(u"PART_Schwebeebene");
    for (const auto& fenster : fenster_)
        if (schwebeebene_ && !fenster->Nativ())
            schwebeebene_->FuegeHinzu(fenster);
    rand_.HoleTeile();
}

// What belongs here -----------------------------------------------------------------------

DockManager* DockManager::Von(const Visual& visual) {
    // A docked group has no Fenster(), so the climb goes on up to the manager. In a window of the
    // desktop the tree ends before any manager is reached, and the way leads through the floating
    // window instead.
    for (Visual& hier : Aufwaerts(&visual)) {
        if (auto* manager = Als<DockManager>(&hier))
            return manager;
        const auto* gruppe = Als<DockTabGroup>(&hier);
        if (auto* fenster = gruppe ? gruppe->Fenster() : Als<DockFloatingWindow>(&hier))
            return fenster->Manager();
    }
    return nullptr;
}

std::vector<DockTabGroup*> DockManager::Groups() const {
    // The tree comes first and the floating windows after it. DocumentGroup and Find take the
    // first match, so they prefer what is docked.
    auto gruppen = GruppenIn(Root());
    for (const auto& fenster : fenster_)
        gruppen.push_back(&fenster->Gruppe());
    return gruppen;
}

DockTabGroup* DockManager::DocumentGroup() const {
    for (DockTabGroup* gruppe : Groups())
        if (gruppe->IsDocumentGroup())
            return gruppe;
    return nullptr;
}

std::vector<DockContent*> DockManager::Contents() const {
    std::vector<DockContent*> alle;
    for (const DockTabGroup* gruppe : Groups())
        for (const auto& inhalt : gruppe->Contents.Stand())
            alle.push_back(inhalt.get());
    // Hidden panes stand in no group and have to be added here. Closed ones are missing, which
    // WirdErwartet relies on when it asks Find. The pointers own nothing, so they are good only as
    // long as the layout keeps the contents.
    for (const auto& versteck : rand_.Verstecke())
        for (const auto& pane : versteck.Panes)
            alle.push_back(pane.get());
    return alle;
}

DockContent* DockManager::Find(std::u16string_view id) const {
    for (DockContent* inhalt : Contents())
        if (inhalt->Id() == id)
            return inhalt;
    return nullptr;
}

bool DockManager::Gehoert(const DockContent& inhalt) const {
    // A closed content has neither a group nor a hiding place, and so belongs to no manager.
    const auto* gruppe = inhalt.Gruppe();
    if (!gruppe)
        return inhalt.VerstecktIn() == this;
    const auto gruppen = Groups();
    return std::find(gruppen.begin(), gruppen.end(), gruppe) != gruppen.end();
}

void DockManager::PruefeGehoert(const DockContent& inhalt) const {
    if (!Gehoert(inhalt))
        throw InvalidOperationException(
            Verbinde(u"„", inhalt.Title(), u"“ steht nicht in diesem Andock-Bereich."));
}

// Showing and moving ------------------------------------------------------------------------

void DockManager::Show(const Ref<DockContent>& content, std::optional<Dock> side) {
    if (!content)
        throw ArgumentNullException(u"content");
    PruefeZugriff();
    // In the middle of a rebuild the wish is only noted, and the check for another manager is made
    // when HoleNach calls Show again.
    if (baut_)
        return (void)zuZeigen_.emplace_back(content, side);
    const bool istVersteckt = !content->Gruppe() && content->VerstecktIn();
    if ((content->Gruppe() || istVersteckt) && !Gehoert(*content))
        throw InvalidOperationException(
            Verbinde(u"„", content->Title(), u"“ steht in einem anderen Andock-Bereich."));
    BaueUm([&] {
        // The side counts only for a content that is in no group and not hidden. A hidden pane
        // slides out, and one that already has a group is just selected there.
        if (istVersteckt)
            return rand_.FahreAus(static_cast<DockPane&>(*content));
        if (!content->Gruppe()) {
            // Read before Add, because the content then has a new place. If it went back to the
            // same group, that group is no longer empty and RaeumeAuf leaves it alone.
            const Ref<DockTabGroup> davor = content->VorigeGruppe();
            PlatzFuer(*content, side)->Contents.Add(content);
            if (davor && !davor->IsDocumentGroup())
                RaeumeAuf(davor); // its place is elsewhere now
        }
        if (auto* gruppe = content->Gruppe())
            gruppe->SetSelectedContent(content);
        SetActiveContent(content);
    });
}

namespace {

/// A tool group that nobody sees, and that would take that side of the whole layout; null for none.
DockTabGroup* LeereAmRand(UIElement* knoten, Dock seite) {
    const auto achse = seite == Dock::Top || seite == Dock::Bottom ? Layout::Orientation::Vertical
                                                                   : Layout::Orientation::Horizontal;
    // A subtree counts as empty only if it has groups, and all of them are tool groups without
    // contents. An empty group for documents is still seen.
    auto istLeer = [](UIElement* k) {
        const auto gruppen = DockManager::GruppenIn(k); // something else may stand there, too
        return !gruppen.empty() && std::ranges::none_of(gruppen, [](auto* g) {
            return g->IsDocumentGroup() || g->Contents.Count();
        });
    };
    while (auto* teilung = Als<DockSplitPanel>(knoten)) {
        std::vector<UIElement*> kinder;
        for (UIElement& kind : teilung->Children)
            kinder.push_back(&kind);
        // For Left, a horizontal panel leads on to its first child, whether that is empty or not.
        // In a vertical panel the children share the left side, so the search goes on only if
        // exactly one of them is not empty. With two filled ones no single group could take the
        // whole side, and the result is null.
        const bool nebeneinander = teilung->Orientation() == achse;
        if (!nebeneinander) // then only one of them may be seen
            std::erase_if(kinder, istLeer);
        if (kinder.empty() || (!nebeneinander && kinder.size() > 1))
            return nullptr;
        knoten = seite == Dock::Left || seite == Dock::Top ? kinder.front() : kinder.back();
        if (istLeer(knoten))
            return DockManager::GruppenIn(knoten).front();
    }
    return nullptr;
}

Ref<DockTabGroup> GruppeAmRand(DockManager& manager, bool fuerDokumente, Dock seite) {
    // An empty tool group that already has this side is used again, so that repeated showing does
    // not pile up groups. Documents get a new group each time.
    if (auto* leere = fuerDokumente ? nullptr : LeereAmRand(manager.Root(), seite))
        return leere;
    auto neue = DockManager::NeueGruppe(fuerDokumente);
    DockSplitPanel::SetLength(*neue, Layout::GridLength::Pixel(DockManager::Vorgabelaenge(seite)));
    manager.AnDieSeite(neue, seite);
    return neue;
}

} // namespace

void DockManager::HoleNach() {
    // Emptied before anything is shown, so that wishes arriving meanwhile start a new list. A call
    // that finds holtNach_ set drops what it has taken.
    const auto zuZeigen = std::exchange(zuZeigen_, {});
    if (!holtNach_) // two that both want to be seen would go on forever
        Solange(holtNach_, [&] {
            for (const auto& [inhalt, seite] : zuZeigen)
                Show(inhalt, seite);
        });
    // Several changes of the active content in one step give one event, with the content that is
    // active at the end. The event also comes when none is active any more.
    if (!std::exchange(meldetAktiven_, false))
        return;
    if (auto* aktiver = ActiveContent()) // not those that were active only within the step
        navigator_.Merke(*aktiver);
    ActiveContentChanged(*this);
}

/// The group into which a content goes that is in none.
Ref<DockTabGroup> DockManager::PlatzFuer(DockContent& inhalt, std::optional<Dock> seite) {
    // A given side beats the remembered place. Without one, documents go to other documents, and
    // panes to where they were, or to the left if that is gone.
    const bool dokument = Als<DockDocument>(&inhalt);
    if (!seite) {
        if (dokument)
            return Dokumentplatz();
        if (auto* frueherer = FruehererPlatz(inhalt))
            return frueherer;
        seite = Dock::Left;
    }
    return GruppeAmRand(*this, dokument, *seite);
}

/// Beside the document that was active last.
Ref<DockTabGroup> DockManager::Dokumentplatz() {
    // The active document counts only if it stands in this manager and in a group for documents.
    // Otherwise the first such group is taken, and a new area is made if there is none.
    const auto* aktives = ActiveDocument();
    if (auto* gruppe = aktives && Gehoert(*aktives) ? aktives->Gruppe() : nullptr;
        gruppe && gruppe->IsDocumentGroup())
        return gruppe;
    if (auto* gruppe = DocumentGroup())
        return gruppe;
    return DokumentbereichImBaum();
}

void DockManager::MoveTo(const Ref<DockContent>& content, DockTabGroup* gruppe, std::optional<Dock> side) {
    if (!content)
        throw ArgumentNullException(u"content");
    PruefeZugriff();
    // A group alone means among its tabs, a group with a side means a new group next to it, and a
    // side alone means the edge of the whole layout. All checks come before the rebuild, so a
    // refused move changes nothing.
    if (!gruppe && !side)
        throw ArgumentException(u"Eine Gruppe, eine Seite oder beides.", u"gruppe");
    PruefeGehoert(*content);
    const auto gruppen = Groups();
    if (gruppe && std::find(gruppen.begin(), gruppen.end(), gruppe) == gruppen.end())
        throw InvalidOperationException(u"Die Gruppe steht nicht in diesem Andock-Bereich.");
    // The target of a document must be a group for documents, with or without a side, so the edge
    // of the whole layout is refused to it.
    const bool dokument = Als<DockDocument>(content);
    // A floating group is alone in its window.
    if ((dokument && !(gruppe && gruppe->IsDocumentGroup())) || (gruppe && side && gruppe->Fenster()))
        throw InvalidOperationException(Verbinde(u"„", content->Title(), u"“ kann dort nicht andocken."));
    const Ref<DockTabGroup> quelle = content->Gruppe(), davor = content->VorigeGruppe();
    // Nothing would change here: the content stays in its group, or would be split off from a
    // group in which it is alone.
    if (quelle && gruppe == quelle.get() && (!side || quelle->Contents.Count() < 2))
        return;

    BaueUm([&] {
        // Asked before the content is taken out, as it cannot keep the keyboard while it is in no
        // group.
        const bool fokus = content->HatTastatur();
        Ref<DockTabGroup> ziel = gruppe;
        if (side) {
            // The target is put in place while the content still stands in its old group. Taking
            // it out first could close a floating window or change the tree under the new group.
            ziel = gruppe ? NeueGruppe(dokument) : GruppeAmRand(*this, dokument, *side);
            if (gruppe)
                Neben(*gruppe, ziel, *side);
        }
        if (quelle)
            quelle->Contents.Remove(content.get());
        else
            rand_.Entlasse(static_cast<DockPane&>(*content));
        // Groups() is asked anew, because taking the content out can run other code, and the list
        // from above may be out of date.
        if (const auto jetzt = Groups(); std::ranges::find(jetzt, ziel.get()) == jetzt.end())
            ziel = PlatzFuer(*content, side); // who lost the focus has emptied it
        ziel->Contents.Add(content);
        ziel->SetSelectedContent(content);
        // Only after Add, so that the target is not taken for an empty group. Null is fine for
        // both, as a hidden pane has no source.
        RaeumeAuf(quelle);
        RaeumeAuf(davor);
        SetActiveContent(content);
        if (fokus)
            content->NimmTastatur();
    });
}

/// A content has left a group, which has selected another one already.
void DockManager::Entfernt(DockContent& inhalt, DockTabGroup& gruppe) {
    // With tabs A and B and A active, closing A makes B active. If A was alone, the selection is
    // null and nothing is active.
    if (ActiveContent() == &inhalt)
        SetActiveContent(gruppe.SelectedContent());
    if (ActiveDocument() == &inhalt)
        SetActiveDocument(gruppe.IsDocumentGroup() ? Als<DockDocument>(gruppe.SelectedContent()) : nullptr);
    // A floating window does not outlive its last content.
    if (gruppe.Fenster() && !gruppe.Contents.Count())
        SchliesseFenster(gruppe);
}

// The active one ----------------------------------------------------------------------------

void DockManager::AktivGeaendert() {
    const Ref<DockContent> aktiver = ActiveContent();
    // Changes only for a document. While a tool window is active, the last document stays
    // remembered, and Dokumentplatz and GibTastaturWeiter build on that.
    if (auto* dokument = Als<DockDocument>(aktiver))
        SetActiveDocument(dokument);
    auto* seine = aktiver ? aktiver->Gruppe() : nullptr;
    for (DockTabGroup* gruppe : Groups())
        gruppe->SetIsActive(gruppe == seine);
    if (seine) {
        rand_.FahreEin(); // who goes on here wants to see it
        seine->SetSelectedContent(aktiver);
    } else if (aktiver && aktiver->VerstecktIn() == this) {
        rand_.FahreAus(static_cast<DockPane&>(*aktiver));
    }
    // Only notes the change. HoleNach raises the event, so listeners do not see a layout that is
    // half rebuilt.
    BaueUm([&] { meldetAktiven_ = true; });
}

void DockManager::WurzelGeaendert() {
    SignalArgs::Bereich bereich;
    if (!wurzelteil_)
        ApplyTemplate(); // so that the tree hangs below the manager from the start
    // ApplyTemplate above may already have put the new root in place, hence the comparison.
    if (wurzelteil_ && wurzelteil_->Child() != Root()) {
        wurzelteil_->SetChild(nullptr);
        wurzelteil_->SetChild(Root());
    }
    // During a rebuild the root can change while a content is between two groups. Checking now
    // would take the active role from a content that is about to come back.
    if (wirdUmgebaut_)
        return;
    if (auto* aktiver = ActiveContent(); aktiver && !Gehoert(*aktiver))
        SetActiveContent(nullptr);
    if (auto* dokument = ActiveDocument(); dokument && !Gehoert(*dokument))
        SetActiveDocument(nullptr);
}

bool DockManager::HatFokus(const UIElement& bereich) {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(bereich);
    return eingabe && eingabe->FokusElement() && bereich.Enthaelt(eingabe->FokusElement());
}

/// The content in which the focus is becomes the active one.
void DockManager::Fokus(UIElement* quelle) {
    // The innermost content that belongs to this manager wins. Contents of a manager nested inside
    // fail Gehoert, and the climb goes on to the one around them.
    for (auto& inhalt : Aufwaerts<DockContent>(quelle, this))
        if (Gehoert(inhalt)) {
            // Stored also when the content is active already, so that it follows the focus within
            // the content.
            inhalt.letzterFokus_ = quelle;
            if (ActiveContent() != &inhalt)
                SetActiveContent(&inhalt);
            return;
        }
}

void DockManager::GibTastaturWeiter() {
    const Ref<DockContent> aktiver = ActiveContent();
    if (const Ref<DockContent> naechster = aktiver ? aktiver : Ref<DockContent>(ActiveDocument()))
        naechster->NimmTastatur();
}

// Remembered places -------------------------------------------------------------------------

void DockManager::MerkeGeschlossen(DockContent& inhalt) {
    if (!Als<DockPane>(&inhalt))
        return;
    // With an id the place is kept under that id, and also serves another object that carries it.
    // Without one only the object itself can be recognised, so it is held weakly and does not live
    // longer for it.
    if (!inhalt.Id().empty())
        return MerkePlatz(inhalt.Id(), inhalt.VorigeGruppe());
    // Drops the dead and those that have a group again, so the list does not grow with every
    // closing.
    std::erase_if(geschlosseneOhneId_, [](const auto& schwach) {
        const auto lebt = schwach.Hole();
        return !lebt || lebt->Gruppe();
    });
    geschlosseneOhneId_.push_back(&inhalt);
}

/// With null, it is only known to be closed.
void DockManager::MerkePlatz(const std::u16string& id, DockTabGroup* gruppe) {
    const auto alter =
        std::find_if(plaetze_.begin(), plaetze_.end(), [&](const Platz& platz) { return platz.Id == id; });
    // There is one entry for each id, and a later closing overwrites the place. Once MaxPlaetze is
    // reached, new ids are not remembered, while known ones are still updated.
    if (alter != plaetze_.end())
        alter->Gruppe = gruppe;
    else if (plaetze_.size() < MaxPlaetze)
        plaetze_.push_back({id, gruppe});
}

DockTabGroup* DockManager::FruehererPlatz(const DockContent& inhalt) const {
    const auto gruppen = Groups();
    auto steht = [&](const DockTabGroup* gruppe) {
        return std::find(gruppen.begin(), gruppen.end(), gruppe) != gruppen.end();
    };
    // The content's own memory comes before the id. Floating groups count as well, since Groups()
    // includes them.
    if (auto* vorige = inhalt.VorigeGruppe(); vorige && steht(vorige))
        return vorige;
    for (const Platz& platz : plaetze_)
        if (!platz.Id.empty() && platz.Id == inhalt.Id()) {
            // The first entry with this id decides, even if its group is gone. The caller then
            // looks for another place.
            auto* gruppe = platz.Gruppe.Hole().get();
            return gruppe && steht(gruppe) ? gruppe : nullptr;
        }
    return nullptr;
}

bool DockManager::IstImBaum(const DockTabGroup* gruppe) const {
    const auto gruppen = GruppenIn(Root());
    return gruppe && std::find(gruppen.begin(), gruppen.end(), gruppe) != gruppen.end();
}

/// Whether a content that is closed, hidden or torn off would come back to the group.
bool DockManager::WirdErwartet(const DockTabGroup& gruppe) const {
    for (const auto& versteck : rand_.Verstecke())
        if (versteck.Gruppe == &gruppe)
            return true;
    for (const auto& fenster : fenster_)
        for (const auto& inhalt : fenster->Gruppe().Contents.Stand())
            if (inhalt->VorigeGruppe() == &gruppe)
                return true;
    for (const auto& schwach : geschlosseneOhneId_)
        if (const auto lebt = schwach.Hole(); lebt && !lebt->Gruppe() && lebt->VorigeGruppe() == &gruppe)
            return true;
    // A remembered place counts only while its content is away. If a pane was closed in this
    // group, the group is kept, but once Find sees the pane somewhere else, the entry no longer
    // holds it.
    return std::any_of(plaetze_.begin(), plaetze_.end(),
                       [&](const Platz& platz) { return platz.Gruppe == &gruppe && !Find(platz.Id); });
}

/// Takes a group out of the tree that a content has left for another place, if it is empty and nobody comes
/// back. Otherwise each such move would leave a level behind. The last group for documents stays.
void DockManager::RaeumeAuf(const Ref<DockTabGroup>& gruppe) {
    // Floating groups are not in the tree and end here. Their windows are closed by Entfernt.
    if (!gruppe || gruppe->Contents.Count() || !IstImBaum(gruppe.get()))
        return;
    const auto gruppen = GruppenIn(Root());
    // Only groups in the tree are compared, so a group for documents in a floating window does not
    // make the last docked one superfluous.
    const bool uebrig = gruppe->IsDocumentGroup()
                            ? std::any_of(gruppen.begin(), gruppen.end(),
                                          [&](auto* g) { return g != gruppe.get() && g->IsDocumentGroup(); })
                            : !WirdErwartet(*gruppe);
    if (uebrig)
        Entferne(*gruppe);
}

} // namespace Tervan::UI::Controls
