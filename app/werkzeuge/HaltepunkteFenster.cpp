/*
 * Builds the breakpoint table and carries changes both ways between its rows and punkte_. Edits in
 * the check box and the text columns go through Aendere, which alters the row's own copy and then
 * hands it to punkte_. Enter and taps raise Geoeffnet, and Delete takes the breakpoint out of
 * punkte_. The way back is Aktualisiere, which fits the rows to what Alle returns and keeps as
 * many of them as it can.
 */
#include "app/werkzeuge/HaltepunkteFenster.h"

#include "app/werkzeuge/Werkzeugtabelle.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "ui/controls/tabelle/spalten/DataGridCheckBoxColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Eingabe::Key;
using UI::Eingabe::PointerEventArgs;

static const Werkzeug<HaltepunkteFenster> werkzeug({.Id = u"debuggen.haltepunkte",
                                                    .Platz = Werkzeugplatz::Rechts,
                                                    .Rang = 30,
                                                    .Befehl = u"debuggen.fenster.haltepunkte"});

// Lines count from 0 inside and from 1 for the user: Zeile 2 in /tmp/a.c reads "a.c, Zeile 3",
// with the debugger's message after a colon if there is one.
std::u16string HaltepunktEintrag::Ort() const {
    return Verbinde(Anzeigename(Pfad::Name(Punkt.Datei)), u", Zeile ", Punkt.Zeile + 1,
                    Meldung.empty() ? u"" : u": ", Meldung);
}

void HaltepunktEintrag::Setze(const Haltepunkt& haltepunkt, const std::u16string& meldung) {
    // The single | is needed: both exchanges have to run. With || a changed breakpoint would leave
    // the old message standing. No property is named, since Ort draws on both.
    if ((std::exchange(Punkt, haltepunkt) != haltepunkt) | (std::exchange(Meldung, meldung) != meldung))
        PropertyChanged(*this, u"");
}

void HaltepunkteFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    using E = HaltepunktEintrag;
    tabelle_->Automation().SetName(u"Haltepunkte");
    MacheNiedrig(*tabelle_);
    // The rows stay in the order of Alle, as Aktualisiere compares the two index by index.
    tabelle_->SetCanUserSortColumns(false);
    tabelle_->Columns().Add(Spalte<E, DataGridCheckBoxColumn>(
        u"", 32, [](E& e) { return e.Punkt.Aktiv; },
        [this](E& e, const bool& aktiv) { Aendere(e, [&](Haltepunkt& p) { p.Aktiv = aktiv; }); }));
    tabelle_->Columns().Add(Spalte<E>(u"Ort", 240, &E::Ort));
    FuegeTextspalte(u"Bedingung", &Haltepunkt::Bedingung);
    FuegeTextspalte(u"Trefferzahl", &Haltepunkt::Trefferzahl);
    FuegeTextspalte(u"Protokollmeldung", &Haltepunkt::Protokoll);
    // A click turns round the box of the current cell; here, that of any.
    tabelle_->Flaeche().AddHandler(PreviewPointerPressedEvent, [this](UIElement&, PointerEventArgs& e) {
        const auto* zelle = e.Source->Naechstes<DataGridCell>();
        if (!zelle || &zelle->Spalte() != &tabelle_->Columns()[0] || tabelle_->Bearbeitung.IstOffen())
            return;
        // This happens in the preview event, so the pressed cell is already the current one when
        // the grid itself gets the press.
        tabelle_->SetzeAktuelleSpalte(&zelle->Spalte());
        tabelle_->Auswahl.SetzeAktuell(zelle->Zeile()->Index());
    });
    tabelle_->Flaeche().AddHandler(TappedEvent, [this](UIElement&, UI::Eingabe::TappedEventArgs& e) {
        const auto eintrag = GewaehlteZeile<E>(*tabelle_);
        // A selected row does not mean that one was hit: a click beside or below the rows keeps
        // the selection, but there is no cell around its source.
        const auto* zelle = e.Source->Naechstes<DataGridCell>();
        if (!zelle || &zelle->Spalte() == &tabelle_->Columns()[0] || !eintrag ||
            tabelle_->Bearbeitung.IstOffen())
            return;
        Geoeffnet(eintrag->Punkt);
        tabelle_->Focus(); // the next click may begin to edit
    });
    tabelle_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        const auto eintrag = GewaehlteZeile<E>(*tabelle_);
        const bool loescht = e.Key == Key::Delete, oeffnet = e.Key == Key::Enter;
        // F2 is not marked as handled. Only the current column may change here; the key then goes
        // on to the grid, which begins the edit there.
        if (e.Key == Key::F2 && eintrag && !tabelle_->Bearbeitung.IstOffen())
            GeheZuFremdem(eintrag->Punkt);
        if (!(loescht || oeffnet) || !eintrag || tabelle_->Bearbeitung.IstOffen())
            return;
        e.Handled = true;
        // Deleting changes punkte_ alone; the row goes when Aktualisiere runs afterwards.
        if (oeffnet)
            Geoeffnet(eintrag->Punkt);
        else
            punkte_->Entferne(eintrag->Punkt.Datei, eintrag->Punkt.Zeile);
    });
    tabelle_->SetItemsSource(zeilen_);
    SetContent(Ref<Objekt>(tabelle_));
}

/// White space alone is nothing.
void HaltepunkteFenster::FuegeTextspalte(const char16_t* kopf,
                                         std::optional<std::u16string> Haltepunkt::*text) {
    using E = HaltepunktEintrag;
    // No text and an empty one look the same in the cell; schreibe turns an empty one back into
    // nullopt.
    const auto lies = [text](E& e) { return (e.Punkt.*text).value_or(u""); };
    const auto schreibe = [this, text](E& e, const std::u16string& wert) {
        Aendere(e, [&](Haltepunkt& p) {
            const std::u16string rest(Trimme(wert));
            // What the user enters counts as their own from here on, before Aendere passes the
            // breakpoint to punkte_.
            if (!rest.empty())
                punkte_->Fremde->NimmEingabe(rest);
            p.*text = rest.empty() ? std::nullopt : std::optional(rest);
        });
    };
    const auto spalte = Spalte<E>(kopf, 160, lies, schreibe);
    tabelle_->Columns().Add(spalte);
    textspalten_.push_back({spalte, text});
    // Writing back the same text is what confirms it, as schreibe calls NimmEingabe even if
    // nothing differs. Text that Fremde does not hold needs no such round.
    BeiEingabe(*tabelle_, *spalte, [this, lies, schreibe](Objekt& zeile) {
        auto& e = static_cast<E&>(zeile);
        if (punkte_->Fremde->Enthaelt(lies(e)))
            schreibe(e, lies(e));
    });
}

/// Wherever in the row somebody wants to confirm what came with the folder, the first such text is edited.
void HaltepunkteFenster::GeheZuFremdem(const Haltepunkt& punkt) {
    const auto wartet = [&](const Textspalte& spalte) {
        const auto& text = punkt.*spalte.Text;
        return text && punkte_->Fremde->Enthaelt(*text);
    };
    // The end if the current column is the check box or the place, which are not among
    // textspalten_.
    const auto hier =
        std::ranges::find(textspalten_, tabelle_->AktuelleSpalte(), [](auto& s) { return s.Spalte.get(); });
    const auto erste = std::ranges::find_if(textspalten_, wartet);
    // A current column whose own text waits is kept. If only the condition waits and the hit count
    // is current, the condition becomes current; if nothing waits, F2 edits where one is. The test
    // for the end has to come before hier is dereferenced.
    if (erste != textspalten_.end() && (hier == textspalten_.end() || !wartet(*hier)))
        tabelle_->SetzeAktuelleSpalte(erste->Spalte.get());
}

template <typename F>
void HaltepunkteFenster::Aendere(HaltepunktEintrag& eintrag, F&& aendere) {
    const Haltepunkt vorher = eintrag.Punkt;
    // Has to be asked before aendere runs, which may call NimmEingabe. If a foreign i==3 is
    // confirmed as it stands, the breakpoint equals vorher, and only wartete makes punkte_ hear of
    // it.
    const bool wartete = punkte_->IstFremd(vorher);
    aendere(eintrag.Punkt);
    if (wartete || eintrag.Punkt != vorher)
        punkte_->Setze(eintrag.Punkt);
}

void HaltepunkteFenster::Setze(Ref<Haltepunkte> punkte) {
    // Must not be null, as Aktualisiere reads from it at once.
    punkte_ = std::move(punkte);
    Aktualisiere();
}

/// Rows come or go where the first one differs; the others go on, even when a debugger has found them better
/// lines, and with them whoever is typing there.
void HaltepunkteFenster::Aktualisiere() {
    const std::vector<Haltepunkt> punkte = punkte_->Alle();
    const auto anzahl = int32_t(punkte.size());
    // Only file and line make a row the same; a changed condition or message does not cost it its
    // place.
    const auto gleich = [&](int32_t i) {
        const Haltepunkt& alter = Zeile(i).Punkt;
        return alter.Zeile == punkte[size_t(i)].Zeile && alter.Datei == punkte[size_t(i)].Datei;
    };
    // Read before rows are removed, since that can clear the selection.
    const int32_t gewaehlt = tabelle_->SelectedIndex();
    // Of rows at 3, 7 and 9 without the 7, ab stops at 1 and that row is removed. If the debugger
    // moves 7 to 8, ab stops there too, but the count is equal, so the row stays and is only
    // updated.
    int32_t ab = 0;
    while (ab < std::min(anzahl, zeilen_->Count()) && gleich(ab))
        ab++;
    while (zeilen_->Count() > anzahl)
        zeilen_->RemoveAt(ab);
    // If several are missing, each new row starts with the same breakpoint; the loop below gives
    // every row its own.
    while (zeilen_->Count() < anzahl)
        zeilen_->Insert(ab, Neu<HaltepunktEintrag>(punkte[size_t(ab)]));
    for (int32_t i = 0; i < anzahl; i++) {
        const Haltepunkt& punkt = punkte[size_t(i)];
        Zeile(i).Setze(punkt, punkte_->Meldung(punkt.Datei, punkt.Zeile));
    }
    // Without the last of three rows, gewaehlt is 2 and anzahl 2, so row 1 is selected; without
    // the first, row 0 is.
    if (gewaehlt >= 0 && tabelle_->SelectedIndex() < 0 && anzahl > 0) // the next one can be deleted, too
        tabelle_->WaehleZeile(std::min(gewaehlt, anzahl - 1));
}

} // namespace Tervan::Studio::App
