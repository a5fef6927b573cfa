/*
 * Fills a tool window that has a thread box above a table of stack frames, and reports what the
 * user picks in either. Setze takes a whole new state in one go: it brings the box up to date,
 * then builds a fresh list of AufrufEintrag rows for the table. Choices go out through
 * ThreadGewaehlt and RahmenGewaehlt, which the Debugger listens to. While Setze works on the box,
 * setzt_ is true, so that its own changes don't come back as a choice of the user.
 */
#include "app/werkzeuge/AufruflisteFenster.h"

#include "app/werkzeuge/Werkzeugtabelle.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;

static const Werkzeug<AufruflisteFenster> werkzeug({.Id = u"debuggen.aufrufliste",
                                                    .Platz = Werkzeugplatz::Rechts,
                                                    .Rang = 20,
                                                    .Befehl = u"debuggen.fenster.aufrufliste"});

std::u16string AufrufEintrag::Ort() const {
    // Rahmen.Zeile counts from 0 and is shown from 1: a stored 41 reads "Zeile 42". A frame
    // without a file falls back to the name of its source.
    if (Rahmen.Datei)
        return Verbinde(Anzeigename(Pfad::Name(*Rahmen.Datei)), u", Zeile ", Rahmen.Zeile + 1);
    return Rahmen.Quellname ? Anzeigename(*Rahmen.Quellname) + u" (ohne Datei)" : u"[Keine Quelle]";
}

void AufruflisteFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    auswahl_->Automation().SetName(u"Thread");
    auswahl_->SetMinWidth(200);
    auswahl_->SetMargin({4, 4, 4, 4});
    auswahl_->AddHandler(Selector::SelectionChangedEvent,
                         [this](UIElement&, SelectionChangedEventArgs&) { WaehleThread(); });

    using E = AufrufEintrag;
    tabelle_->Automation().SetName(u"Aufrufliste");
    MacheNiedrig(*tabelle_);
    tabelle_->SetIsReadOnly(true);
    tabelle_->SetCanUserSortColumns(false);
    auto& spalten = tabelle_->Columns();
    spalten.Add(Spalte<E>(u"", 44, &E::Pfeil));
    spalten.Add(Spalte<E>(u"Name", 420, [](E& e) { return e.Rahmen.Name; }));
    spalten.Add(Spalte<E>(u"Ort", 220, &E::Ort));
    BeiWahl<E>(*tabelle_, [this](E& e) { RahmenGewaehlt(e.Rahmen); });

    auto flaeche = Neu<DockPanel>();
    DockPanel::SetDock(*auswahl_, UI::Layout::Dock::Top);
    flaeche->FuegeHinzu(auswahl_);
    flaeche->FuegeHinzu(tabelle_);
    SetContent(Ref<Objekt>(flaeche));
}

void AufruflisteFenster::Setze(Threads threads, std::optional<int32_t> thread,
                               const std::vector<DebugRahmen>& rahmen, const DebugRahmen* gewaehlter) {
    setzt_ = true;
    // The items are rebuilt only when the threads differ; otherwise at most the selection moves.
    if (threads != threads_) {
        threads_ = std::move(threads);
        auswahl_->Items().Clear();
        for (const auto& t : threads_)
            auswahl_->Items().Add(Verbinde(u"[", t.Id, u"] ", t.Name));
    }
    // Each Id is wrapped in an optional, so an empty `thread` equals none of them. Like an unknown
    // Id, it leads to -1, no selection.
    const auto ort = std::ranges::find(threads_, thread, [](const auto& t) { return std::optional(t.Id); });
    auswahl_->SetSelectedIndex(ort == threads_.end() ? -1 : int32_t(ort - threads_.begin()));
    setzt_ = false;

    auto zeilen = Neu<UI::ObservableCollection>();
    for (const DebugRahmen& r : rahmen) {
        const bool oben = zeilen->Count() == 0;
        // The top row keeps ▶ even when it is the chosen frame. With the frames 7, 8, 9 and 8
        // chosen, the column reads ▶, ➔ and nothing.
        const bool hier = gewaehlter && gewaehlter->Id == r.Id;
        zeilen->Add(Neu<AufrufEintrag>(r, oben ? u"▶" : hier ? u"➔" : u""));
    }
    tabelle_->SetItemsSource(zeilen);
}

void AufruflisteFenster::WaehleThread() {
    const int32_t index = auswahl_->SelectedIndex();
    // Setze fills the box in the order of threads_, so the index of an item is also that of its
    // thread.
    if (!setzt_ && index >= 0 && size_t(index) < threads_.size())
        ThreadGewaehlt(threads_[size_t(index)].Id);
}

} // namespace Tervan::Studio::App
