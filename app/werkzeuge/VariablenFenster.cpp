/*
 * Fills two panes with values of the stopped program, one with the scopes of a frame and one with
 * expressions the user has typed. Zeige notes session and frame and starts ZeigeAsync, which gets
 * the roots from the subclass through HoleAsync and merges them by name into the nodes already
 * there, so that open rows stay open from stop to stop. The display counter and the session's run
 * number keep late answers out of the tree. In the pane for expressions, root i belongs to
 * expression i, and one blank root follows them.
 */
#include "app/werkzeuge/VariablenFenster.h"

#include "app/werkzeuge/Werkzeugtabelle.h"
#include "basis/text/Text.h"
#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

static const Werkzeug<LokalFenster> lokal({.Id = u"debuggen.lokal",
                                           .Platz = Werkzeugplatz::Unten,
                                           .Rang = 40,
                                           .Befehl = u"debuggen.fenster.lokal"});
static const Werkzeug<UeberwachenFenster> ueberwachen({.Id = u"debuggen.ueberwachen",
                                                       .Titel = u"Überwachen 1",
                                                       .Platz = Werkzeugplatz::Unten,
                                                       .Rang = 50,
                                                       .Befehl = u"debuggen.fenster.ueberwachen"});

void VariablenFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    using K = VariablenKnoten;
    using Text = std::u16string;
    auto daten = Neu<BaumdatenVon<K>>([](K& k) { return Ref<UI::IList>(k.Kinder()); });
    // The open state lives in the node, not in the table: opening a row ends in SetzeAufgeklappt,
    // and that is what fetches the children.
    daten->Aufgeklappt = UI::Bindung::BindingPath::Stufe<K, bool>(
        u"Aufgeklappt", [](K& k) { return k.Aufgeklappt(); },
        [](K& k, const bool& wert) { k.SetzeAufgeklappt(wert); });
    tabelle_->SetBaum(daten);
    Abonniere(TitleProperty, Rueckruf<>([this] { tabelle_->Automation().SetName(Title()); }));
    MacheNiedrig(*tabelle_);
    // The order of the rows has a meaning: the row for the next page and the blank one for a new
    // expression belong at the end.
    tabelle_->SetCanUserSortColumns(false);
    auto name = Spalte<K>(u"Name", 220, &K::Name, Umbenenner());
    auto wert = Spalte<K>(u"Wert", 320, &K::Wert, [this](K& k, const Text& wert) { Setze(k, wert); });
    auto typ = Spalte<K>(u"Typ", 160, &K::Typ);
    auto baum = Neu<DataGridExpanderColumn>(name);
    baum->SetWidth(name->Width());
    for (const Ref<DataGridColumn>& spalte :
         {Ref<DataGridColumn>(baum), Ref<DataGridColumn>(wert), Ref<DataGridColumn>(typ)})
        tabelle_->Columns().Add(spalte);
    SetContent(Ref<Objekt>(tabelle_));
}

void VariablenFenster::Zeige(Ref<DebugSitzung> sitzung, std::optional<int32_t> rahmen) {
    sitzung_ = std::move(sitzung);
    rahmen_ = rahmen;
    // Raising the counter outdates a fetch still under way, so of two quick calls only the second
    // fills the tree.
    Nebenbei(ZeigeAsync(Ref(this), ++anzeigen_));
}

// A page that arrives after the program has gone on describes values that are past. The nullopt
// makes the node leave its rows as they are.
static Aufgabe<VariablenKnoten::Seite> HoleSeite(Ref<DebugSitzung> sitzung, int32_t laufnummer,
                                                 int32_t referenz, int32_t anfang, int32_t anzahl) {
    auto werte = co_await sitzung->VariablenAsync(referenz, anfang, anzahl);
    if (laufnummer != sitzung->Laufnummer())
        co_return std::nullopt;
    co_return werte;
}

/// Whoever steps on before all is there keeps what is open until the next stop.
Aufgabe<> VariablenFenster::ZeigeAsync(Ref<VariablenFenster> ich, int32_t anzeige) {
    // Held in a local, since Zeige may put another session into sitzung_ during the wait.
    const Ref<DebugSitzung> sitzung = ich->sitzung_;
    const int32_t laufnummer = sitzung ? sitzung->Laufnummer() : 0;
    const Wurzeln wurzeln = co_await ich->HoleAsync(sitzung, ich->rahmen_);
    if (anzeige != ich->anzeigen_ || (sitzung && laufnummer != sitzung->Laufnummer()))
        co_return;
    VariablenKnoten::Lader lader;
    // Captures by value, because the nodes keep this function after the coroutine has ended. The
    // run number stays that of this stop, so a node left over from it gets nullopt. Without a
    // session the function stays empty, and no node can be opened.
    if (sitzung)
        lader = [=](int32_t referenz, int32_t anfang, int32_t anzahl) {
            return HoleSeite(sitzung, laufnummer, referenz, anfang, anzahl);
        };
    if (wurzeln.Werte.empty()) { // the nodes wait for the next stop, to stay open
        ich->tabelle_->SetRoots(nullptr);
        co_return;
    }
    const auto erste = [&] { return ich->wurzeln_->Count() > 0 ? ich->wurzeln_->Item(0) : nullptr; };
    const Ref<Objekt> bisherige = erste();
    VariablenKnoten::Zeige(*ich->wurzeln_, 0, wurzeln.Werte, wurzeln.Behaelter, lader);
    // If the first scope has the same name at the next stop, its node is found again and keeps the
    // state the user gave it. Only a new node is opened here.
    if (wurzeln.ErsteOffen && erste() != bisherige)
        Als<VariablenKnoten>(erste().get())->SetzeAufgeklappt(true);
    ich->tabelle_->SetRoots(Ref<UI::IEnumerable>(ich->wurzeln_));
}

// Container 0 means that nothing holds the value, as with scope rows and the roots of the
// expression pane. Those can't be set.
void VariablenFenster::Setze(VariablenKnoten& knoten, const std::u16string& wert) {
    if (sitzung_ && wert != knoten.Wert() && knoten.Behaelter() > 0 &&
        sitzung_->Faehigkeiten().VariableSetzen)
        Nebenbei(SetzeAsync(Ref(this), Ref(&knoten), wert));
}

/// What adapters answer to it is worth little: some refuse by giving the old value. So all is asked for
/// again.
Aufgabe<> VariablenFenster::SetzeAsync(Ref<VariablenFenster> ich, Ref<VariablenKnoten> knoten,
                                       std::u16string wert) {
    co_await ich->sitzung_->SetzeVariableAsync(knoten->Behaelter(), knoten->Name(), std::move(wert));
    ich->Gesetzt();
}

// What is in scope ------------------------------------------------------------------------------------

/// A single scope needs no row of its own. Of several, the first one is that of the function.
Aufgabe<VariablenFenster::Wurzeln> LokalFenster::HoleAsync(Ref<DebugSitzung> sitzung,
                                                           std::optional<int32_t> rahmen) {
    Wurzeln wurzeln;
    if (!sitzung || !rahmen)
        co_return wurzeln;
    const auto bereiche = co_await sitzung->BereicheAsync(*rahmen);
    // The variables become roots, so the scope's reference has to travel along in Behaelter; with
    // 0 there, Setze would turn every change down.
    if (bereiche.size() == 1) {
        wurzeln.Behaelter = bereiche[0].Referenz;
        wurzeln.Werte = co_await sitzung->VariablenAsync(wurzeln.Behaelter, 0, 0);
        co_return wurzeln;
    }
    // Also set when there is no scope at all, but then Werte is empty and ZeigeAsync returns
    // before it looks for a first row.
    wurzeln.ErsteOffen = true;
    for (const auto& bereich : bereiche)
        wurzeln.Werte.push_back({.Name = bereich.Name, .Referenz = bereich.Referenz});
    co_return wurzeln;
}

// Expressions --------------------------------------------------------------------------------------------

void UeberwachenFenster::Aufbau() {
    // Has to come first, as it adds the columns that are indexed below.
    VariablenFenster::Aufbau();
    for (const size_t spalte : {0, 1}) // the expression, or its value, where the message stands
        BeiEingabe(*tabelle_, tabelle_->Columns()[spalte], [this](Objekt& zeile) {
            auto& knoten = static_cast<VariablenKnoten&>(zeile);
            // Renaming the row to its own name passes the expression to Fremde as user input and
            // then fetches anew.
            if (Fremde->Enthaelt(knoten.Name()))
                Umbenenner()(knoten, knoten.Name());
        });
    tabelle_->AddHandler(PreviewKeyDownEvent, [this](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
        const auto knoten = GewaehlteZeile<VariablenKnoten>(*tabelle_);
        // While a cell is being edited, Delete belongs to its text.
        if (e.Key != UI::Eingabe::Key::Delete || e.Modifikatoren != UI::Eingabe::ModifierKeys::None ||
            !knoten || tabelle_->Bearbeitung.IstOffen())
            return;
        e.Handled = true;
        // An empty name removes the expression. On the blank last row there is nothing to remove.
        Umbenenner()(*knoten, u"");
    });
    ZeigeNeu();
}

void UeberwachenFenster::SetzeAusdruecke(const Texte& ausdruecke) {
    constexpr size_t Hoechstens = 200;
    ausdruecke_.clear();
    for (const std::u16string& ausdruck : ausdruecke)
        if (!IstLeer(ausdruck) && ausdruecke_.size() < Hoechstens)
            ausdruecke_.push_back(ausdruck);
    ZeigeNeu();
}

/// Whoever comes to watch something can type it at once.
bool UeberwachenFenster::Fokussiere() {
    // Only without a selection, so that a row the user has chosen stays chosen.
    if (tabelle_->SelectedIndex() < 0)
        tabelle_->SetSelectedIndex(tabelle_->ZaehleZeilen() - 1);
    return VariablenFenster::Fokussiere();
}

Aufgabe<VariablenFenster::Wurzeln> UeberwachenFenster::HoleAsync(Ref<DebugSitzung> sitzung,
                                                                 std::optional<int32_t> rahmen) {
    // A copy, because expressions can be renamed or deleted during the waits below, and answer i
    // must still meet expression i.
    const Texte ausdruecke = ausdruecke_;
    const bool steht = sitzung && rahmen;
    // The requests are all made before the first answer is awaited. A slot stays empty for an
    // expression in Fremde, and without a stopped frame for every one.
    std::vector<std::optional<Aufgabe<DebugAuswertung>>> antworten(ausdruecke.size());
    for (size_t i = 0; steht && i < ausdruecke.size(); i++)
        if (!Fremde->Enthaelt(ausdruecke[i]))
            antworten[i] = sitzung->AuswertenAsync(ausdruecke[i], rahmen, u"watch");
    Wurzeln wurzeln;
    for (size_t i = 0; i < ausdruecke.size(); i++) {
        DapVariable wert;
        if (antworten[i]) {
            const DebugAuswertung antwort = co_await *antworten[i];
            // A failed evaluation keeps its row and shows the message as its value. Leaving it out
            // would shift the rows behind it against ausdruecke_.
            wert = antwort.Wert ? *antwort.Wert : DapVariable{.Wert = *antwort.Fehler};
        } else if (steht) {
            wert.Wert = FremdeAusdruecke::Hinweis;
        }
        wert.Name = ausdruecke[i];
        wurzeln.Werte.push_back(std::move(wert));
    }
    wurzeln.Werte.emplace_back(); // for a new one
    co_return wurzeln;
}

std::function<void(VariablenKnoten&, const std::u16string&)> UeberwachenFenster::Umbenenner() {
    return [this](VariablenKnoten& knoten, const std::u16string& text) {
        const int32_t ort = wurzeln_->IndexOf(Ref<Objekt>(&knoten));
        // The name column serves the whole tree, so children get here too. They aren't in wurzeln_
        // and keep their names.
        if (ort < 0)
            return;
        const std::u16string neuer(Trimme(text));
        // With expressions a and b the roots are a, b and the blank one. Typing c into root 2
        // finds 2 >= 2, so c is appended and a new blank root follows. Deleting root 0 takes place
        // 0 out of both lists, which keeps them in step.
        const bool istNeu = size_t(ort) >= ausdruecke_.size();
        if (!neuer.empty()) { // the same rows go on, and with them whoever is typing there
            Fremde->NimmEingabe(neuer);
            // Has to happen before ZeigeNeu: nodes are matched by name, and under its old name
            // this row would be removed and replaced by another.
            knoten.BenenneUm(neuer);
            if (!istNeu) {
                ausdruecke_[size_t(ort)] = neuer;
            } else {
                ausdruecke_.push_back(neuer);
                wurzeln_->Add(Neu<VariablenKnoten>(u""));
            }
        } else if (!istNeu) {
            ausdruecke_.erase(ausdruecke_.begin() + ort);
            wurzeln_->RemoveAt(ort);
        }
        AusdrueckeGeaendert();
        ZeigeNeu();
    };
}

} // namespace Tervan::Studio::App
