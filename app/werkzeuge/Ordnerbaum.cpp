/*
 * Shows the open folder as a tree whose folders are read when the tree asks for their children.
 * Dateiknoten::Kinder hands out a list with a placeholder and starts AktualisiereAsync, which
 * reads on a background thread and merges the result into that list. Known nodes are used again,
 * so the tree meets the same objects after a change. Ordnerbaum makes a new root when the folder
 * changes; when files change, it refreshes from the root down through the folders that were read
 * before.
 */
#include "app/werkzeuge/Ordnerbaum.h"

#include "app/fenster/StudioOptionen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Kollation.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// The files -------------------------------------------------------------------------------------

Dateiknoten::Dateiknoten(std::u16string pfad, bool istOrdner, std::shared_ptr<Ordnerwaechter> waechter)
    : Pfad(std::move(pfad)), IstOrdner(istOrdner), schluessel_(Namensschluessel(Pfad::Name(Pfad))),
      waechter_(std::move(waechter)) {}

// For display alone: a line break in a name comes out as a replacement character, while Pfad keeps
// the name that the disk knows.
std::u16string Dateiknoten::ToString() const {
    const std::u16string_view name = Pfad::Name(Pfad);
    return Anzeigename(name, name.size());
}

/// Folders first, then by name as people read it.
bool Dateiknoten::StehtVor(Objekt& a, Objekt& b) {
    // Both must be file nodes, since the casts don't check. The placeholder must therefore be out
    // of the list before anything is sorted in.
    const auto &dieser = static_cast<Dateiknoten&>(a), &anderer = static_cast<Dateiknoten&>(b);
    if (dieser.IstOrdner != anderer.IstOrdner)
        return dieser.IstOrdner;
    // The path decides between names with equal keys, which keeps the order definite.
    return std::tie(dieser.schluessel_, dieser.Pfad) < std::tie(anderer.schluessel_, anderer.Pfad);
}

/// What was there before stays the same node. Disks may be slow, or not answer at all: this is for threads
/// that can wait.
Dateiknoten::Liste Dateiknoten::Lies(const std::u16string& ordner, const Liste& bisherige,
                                     const std::shared_ptr<Ordnerwaechter>& waechter) {
    // Watched before it is read, so that a change in between is not missed.
    waechter->Beobachte(ordner);
    // The keys are views into the paths of the nodes, which `bisherige` keeps alive.
    std::unordered_map<std::u16string_view, Dateiknoten*> bekannte;
    for (const auto& einer : bisherige)
        if (auto* knoten = Als<Dateiknoten>(einer)) // not what says that it is being loaded
            bekannte.emplace(knoten->Pfad, knoten);
    Liste neue;
    try {
        for (const Ordnereintrag& e : LiesOrdner(ordner)) {
            const auto bekannter = bekannte.find(e.pfad);
            // A file that has become a folder of the same name gets a new node, because IstOrdner
            // is fixed for life.
            if (bekannter != bekannte.end() && bekannter->second->IstOrdner == e.istOrdner)
                neue.emplace_back(bekannter->second);
            else if (Pfad::Name(e.pfad) != u".git")
                neue.push_back(Neu<Dateiknoten>(e.pfad, e.istOrdner, waechter));
        }
    } catch (const Ausnahme&) {
        // Gone, or not for this user: it shows as empty.
    }
    // OrdnerIn and Uebernimm rely on this order.
    std::ranges::sort(neue, [](const auto& a, const auto& b) { return StehtVor(*a, *b); });
    return neue;
}

/// They stand in front of the files.
std::vector<Ref<Dateiknoten>> Dateiknoten::OrdnerIn(const Liste& knoten) {
    std::vector<Ref<Dateiknoten>> ordner;
    // Stops at the first file, so the list must be sorted by StehtVor and must not hold the
    // placeholder any more.
    for (const auto& einer : knoten) {
        auto& dieser = static_cast<Dateiknoten&>(*einer);
        if (!dieser.IstOrdner)
            break;
        ordner.emplace_back(&dieser);
    }
    return ordner;
}

const Ref<UI::Abgleichliste>& Dateiknoten::Kinder() {
    if (IstOrdner && !kinder_) {
        // The list must exist before the read starts: without one, AktualisiereAsync returns at
        // once.
        kinder_ = Neu<UI::Abgleichliste>();
        kinder_->Add(u"Wird geladen…");
        Nebenbei(AktualisiereAsync());
    }
    return kinder_;
}

Aufgabe<> Dateiknoten::AktualisiereAsync() {
    // A call during a read leaves a note for the running one and returns without waiting. Three
    // such calls lead to one more read, not three.
    nochmals_ = liest_;
    if (!kinder_ || liest_)
        co_return;
    // Keeps the node alive while it waits, even if the tree lets go of it.
    const Ref ich(this);
    // The placeholder counts as content. A folder that proves empty at its first read thus goes
    // from one entry to none, and LeereGeaendert is called.
    const bool leer = kinder_->Count() == 0;
    liest_ = true;
    do {
        nochmals_ = false;
        // The background thread gets copies and a snapshot of the list, not the node itself.
        auto lies = [pfad = Pfad, bisherige = kinder_->Stand(), waechter = waechter_] {
            return Lies(pfad, bisherige, waechter);
        };
        Liste neue = co_await ImHintergrundAsync(std::move(lies));
        // Passed on before the nodes enter the list, since the tree may ask them for their
        // children from then on.
        for (const auto& ordner : OrdnerIn(neue))
            ordner->LeereGeaendert = LeereGeaendert;
        // At the first read the placeholder goes before Uebernimm compares, because StehtVor would
        // take it for a file node.
        if (!std::exchange(gelesen_, true))
            kinder_->Clear();
        kinder_->Uebernimm(std::move(neue), StehtVor);
    } while (nochmals_);
    liest_ = false;
    if ((kinder_->Count() == 0) != leer)
        LeereGeaendert(*this);
    // Folders whose children nobody has asked for have no list and return at once, so this goes no
    // deeper than what was read.
    for (const auto& ordner : OrdnerIn(kinder_->Stand()))
        Nebenbei(ordner->AktualisiereAsync());
}

// The tree ----------------------------------------------------------------------------------------

static const std::u16string Zueinstellung = u"ordner.zu"; // whether the user goes without a tree

static const Werkzeug<Ordnerbaum> werkzeug({.Id = u"studio.ordner",
                                            .Titel = u"Ordner",
                                            .Platz = Werkzeugplatz::Links,
                                            .Rang = 10,
                                            .Befehl = u"studio.ansicht.ordner"});

void Ordnerbaum::Aufbau() {
    Werkzeugfenster::Aufbau();
    // A folder given at the start is still to come; the first WechsleOrdner uses this up.
    amAnfang_ = !studio_.Optionen().Arbeitsordner.empty();
    // Who closes an empty one says nothing about the next folder.
    Closed += [this](UI::Controls::DockContent&) {
        studio_.Einstellung().Setze(Zueinstellung, wurzel_ != nullptr);
    };
    studio_.Ordner().Geaendert += {this, &Ordnerbaum::WechsleOrdner};
    studio_.DateienGeaendert += {this, &Ordnerbaum::Aktualisiere};
    studio_.Begonnen += {this, &Ordnerbaum::Beginne};
    SetContent(Ref<Objekt>(baum_));
    baum_->Automation().SetName(u"Ordner");
    baum_->SetBaum(
        Neu<BaumdatenVon<Dateiknoten>>([](Dateiknoten& k) -> Ref<UI::IList> { return k.Kinder(); }));
    baum_->AddHandler(UI::UIElement::DoubleTappedEvent,
                      [this](UI::UIElement&, UI::Eingabe::TappedEventArgs& e) {
                          if (TreeViewItem::Getippt(e))
                              Oeffne();
                      });
    // The preview comes before the tree's own handling of the key. If Oeffne finds no file or
    // folder selected, Enter goes on as usual.
    baum_->AddHandler(UI::UIElement::PreviewKeyDownEvent,
                      [this](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
                          if (e.Key == UI::Eingabe::Key::Enter && Oeffne())
                              e.Handled = true;
                      });
}

/// Where the user starts with a folder, its files are what comes next.
void Ordnerbaum::Beginne() {
    if (wurzel_ && studio_.Andockung().Gehoert(*this) && !studio_.Andockung().ActiveDocument())
        studio_.Zeige(Ref(this));
}

/// A file in its editor, a folder in the tree.
bool Ordnerbaum::Oeffne() {
    // The line that says a folder is being loaded is no Dateiknoten, so nothing opens for it.
    const Ref<Dateiknoten> knoten(Als<Dateiknoten>(baum_->SelectedItem()));
    if (!knoten)
        return false;
    if (knoten->IstOrdner)
        baum_->SetzeAufgeklappt(knoten, !baum_->IstAufgeklappt(knoten));
    else
        Nebenbei(studio_.OeffneDateiAsync(knoten->Pfad));
    return true;
}

/// Who opens a folder wants to see it; at the start, all is as it was left.
void Ordnerbaum::WechsleOrdner() {
    const std::u16string& ordner = studio_.Ordner().Ordner();
    wurzel_ = ordner.empty() ? nullptr : Neu<Dateiknoten>(ordner, true, studio_.Waechter());
    // Must be set before Kinder starts the first read, which hands it on to the folders below.
    if (wurzel_)
        wurzel_->LeereGeaendert = {this, &Ordnerbaum::ZeigeAufklapper};
    baum_->SetItemsSource(wurzel_ ? wurzel_->Kinder() : nullptr);
    // The exchange stands first, so the stored setting counts for one change of folder at most. If
    // it is true at the start, the tree stays closed; a folder opened later shows it again.
    const bool bleibtZu = std::exchange(amAnfang_, false) &&
                          studio_.Einstellung().Roh(Zueinstellung, false).AlsWahrheitswert() == true;
    if (wurzel_ && !bleibtZu && !studio_.Andockung().Gehoert(*this))
        studio_.Andockung().Show(Ref(this));
}

/// The tree follows only what is open.
void Ordnerbaum::ZeigeAufklapper(Dateiknoten& knoten) { baum_->Aktualisiere(Ref(&knoten)); }

void Ordnerbaum::Aktualisiere() {
    if (wurzel_)
        Nebenbei(wurzel_->AktualisiereAsync());
}

} // namespace Tervan::Studio::App
