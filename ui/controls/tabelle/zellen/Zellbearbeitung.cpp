/*
 * Takes one cell edit from start to end. Beginne asks the handlers and lets Oeffne put the
 * column's editor into the cell; Beende asks them again, has Uebernimm hand over the value and
 * lets Schliesse clear up. SchreibeSofort raises the same events but writes without an editor.
 * Handlers and columns may change anything meanwhile, so stand_ and rechte_ are noted before such
 * calls and compared afterwards, while the flags turn away nested calls.
 */
#include "ui/controls/tabelle/zellen/Zellbearbeitung.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenausgabe.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/Validation.h"

namespace Tervan::UI::Controls {

using enum DataGridEditAction;

namespace {

/// The field turns red, and tells why on request. Without a text, it is well again.
void ZeigeFehler(UIElement& editor, const std::optional<std::u16string>& fehler) {
    Bindung::Validation::Setze(editor, fehler);
    ToolTipService::SetToolTip(editor, fehler ? Verpacke(*fehler) : nullptr);
}

} // namespace

// What can be edited -------------------------------------------------------------------------------------

bool Zellbearbeitung::Darf(DataGridColumn& spalte) const {
    // IstBearbeitbar comes last and runs under Versuche with false as the fallback, so the plain
    // conditions are settled before the column is asked.
    return !grid_.IsReadOnly() && !spalte.IsReadOnly() && spalte.Grid() == &grid_ && spalte.IstSichtbar() &&
           Anwendung::Versuche([&] { return spalte.IstBearbeitbar(); }, false);
}

bool Zellbearbeitung::KannBearbeiten(int32_t zeile, DataGridColumn& spalte, Ref<Objekt>* item) const {
    const bool sichtbar = grid_.Ansicht.ZeigtZellen(zeile); // not inside of a collapsed group
    // The item is looked up only for a cell that is shown and may be edited. `item` is written in
    // either case, with null on refusal, so callers can compare it later.
    const Ref<Objekt> gefunden = sichtbar && Darf(spalte) ? grid_.ZeileBei(zeile) : nullptr;
    if (item)
        *item = gefunden;
    return bool(gefunden);
}

bool Zellbearbeitung::KannZelleBearbeiten(const DataGridRow& zeile, DataGridColumn& spalte) const {
    return zeile.Inhalt().Element && Darf(spalte);
}

bool Zellbearbeitung::KannAktuelleSchalten() const {
    const auto [spalte, zeile] = grid_.CurrentCell();
    // Such columns never get an editor: Beginne refuses them, and SchreibeSofort switches them.
    return spalte && spalte->IstSofortSchalter() && KannBearbeiten(zeile, *spalte);
}

// The beginning ------------------------------------------------------------------------------------------

bool Zellbearbeitung::Beginne(const std::optional<std::u16string>& eingabe) {
    SignalArgs::Bereich bereich;
    grid_.VerarbeiteEingang();
    // An edit that is already open counts as success, and `eingabe` is then ignored.
    if (IstOffen())
        return true;
    const DataGridCellInfo zelle = grid_.CurrentCell();
    const auto& [spalte, zeile] = zelle;
    Ref<Objekt> item, jetzt;
    if (meldetBeginn_ || schreibt_ || !spalte || spalte->IstSofortSchalter() ||
        !KannBearbeiten(zeile, *spalte, &item))
        return false;
    const int32_t rechte = rechte_;
    // When a handler cancels here, no CellEditEnded follows.
    if (!MeldeBeginn(*spalte, zeile))
        return false;
    // The handler may have moved the current cell, replaced the item at the same index, or taken
    // away the right to edit. The editor opens only if all of that stands as before.
    const bool giltNoch = rechte == rechte_ && !IstOffen() && grid_.CurrentCell() == zelle &&
                          KannBearbeiten(zeile, *spalte, &jetzt) && jetzt == item;
    if (giltNoch && Oeffne(zeile, *spalte, item, eingabe))
        return true;
    // The beginning was announced and not cancelled, so its end is reported too. If a handler has
    // opened an edit meanwhile, that one reports its own end.
    if (!IstOffen())
        MeldeBeendet(*spalte, zeile, Cancel);
    return false;
}

/// False when there is no place for an editor, or none.
bool Zellbearbeitung::Oeffne(int32_t zeile, DataGridColumn& spalte, const Ref<Objekt>& item,
                             const std::optional<std::u16string>& eingabe) {
    grid_.ScrolleZurAktuellen(true);
    const Ref<DataGridCell> zelle = SichereZelle(zeile, spalte);
    if (!zelle)
        return false;
    // Creating and filling the editor runs column code, which could itself begin or end an edit.
    const int32_t stand = stand_;
    Ref<UIElement> editor;
    const bool zeigt = Anwendung::Versuche(
        [&] {
            editor = spalte.ErzeugeEditor();
            return editor && spalte.ZeigeImEditor(*editor, item.get(), eingabe);
        },
        false);
    if (!zeigt || stand != stand_)
        return false;
    // Text columns share one editor, which may still hang in the cell where it was last used.
    if (auto* alte = Als<DataGridCell>(editor->VisualParent()))
        alte->EntferneEditor();
    // The fields are set only once a cell and a filled editor exist. From here on IstOffen() is
    // true, and a failure above leaves no half-open edit behind.
    spalte_ = &spalte;
    zeile_ = zeile;
    item_ = item;
    editor_ = editor;
    zelle_ = zelle;
    stand_++;
    inSicht_ = true;
    ZeigeFehler(*editor, std::nullopt);
    editor->Automation().SetName(Tabellenausgabe::Kopftext(spalte));
    if (editor == textEditor_)
        textEditor_->SetPadding(zelle->Padding()); // the text stays where it stood
    zelle->ZeigeEditor(editor);
    HoereFokus(true);
    ruht_ = false;
    // The whole text is selected only if the user hasn't typed yet; otherwise the next key would
    // replace the first one.
    Fokussiere(!eingabe);
    return true;
}

/// What has just scrolled into sight gets its cells with the layout, so that must come first.
DataGridCell* Zellbearbeitung::SichereZelle(int32_t zeile, const DataGridColumn& spalte) {
    DataGridZeilenbereich& flaeche = grid_.Flaeche();
    // With meldetBeginn_ set, a call to Beginne from within the layout is turned away.
    if (flaeche.VisualParent())
        Solange(meldetBeginn_, [&] { flaeche.Arrange(flaeche.Lage()); });
    return flaeche.ZelleBei(zeile, spalte);
}

// The end ------------------------------------------------------------------------------------------------

bool Zellbearbeitung::Beende(DataGridEditAction aktion, bool erzwungen) {
    SignalArgs::Bereich bereich;
    if (!IstOffen())
        return true;
    // Cancel closes at once, and the outer call notices by stand_. A nested commit is refused, as
    // the outer call is still deciding.
    if (meldetEnde_ || uebernimmt_) { // a handler ends what is ending
        if (aktion == Cancel)
            Schliesse(Cancel);
        return aktion == Cancel;
    }
    // A commit that has become impossible turns into a cancel, and the handlers are told so.
    if (!KannUebernehmen(erzwungen))
        aktion = Cancel;
    const int32_t stand = stand_;
    // The answer matters only for a commit; a handler can't prevent a cancel.
    const bool erlaubt = MeldeEnde(*spalte_, zeile_, aktion);
    if (stand != stand_)
        return aktion == Cancel;
    if (aktion == Commit) {
        if (!erlaubt)
            return false;
        const bool uebernommen = Uebernimm();
        if (stand != stand_ || !uebernommen)
            return uebernommen;
    }
    Schliesse(aktion);
    return true;
}

// Without `erzwungen`, the row must still hold the item with which the edit began. With it, the
// value goes to item_ even if another item stands there by now.
bool Zellbearbeitung::KannUebernehmen(bool erzwungen) const {
    return spalte_->Grid() == &grid_ && !grid_.IsReadOnly() && !spalte_->IsReadOnly() &&
           (erzwungen || grid_.ZeileBei(zeile_) == item_);
}

/// Hands the value to the row. What can't be taken stays in the editor.
bool Zellbearbeitung::Uebernimm() {
    // The column may end the edit while it writes, which clears the fields. These references keep
    // the column and its editor alive until the call returns.
    const int32_t stand = stand_;
    const Ref<DataGridColumn> spalte = spalte_;
    const Ref<UIElement> editor = editor_;
    std::u16string fehler;
    bool uebernommen = false;
    verrutscht_ = false;
    Solange(uebernimmt_, [&] {
        uebernommen = Versuche([&] { return spalte->Uebernimm(*editor, item_.get(), fehler); }, fehler);
    });
    if (uebernommen || stand != stand_)
        return uebernommen;
    // BearbeitenBeenden sets this during the write. Since the edit was to end anyway, a refused
    // value is dropped rather than left open with an error.
    if (verrutscht_)
        Schliesse(Cancel);
    else
        ZeigeFehler(*editor, fehler.empty() ? u"Der Wert lässt sich nicht übernehmen." : fehler);
    return false;
}

void Zellbearbeitung::Schliesse(DataGridEditAction aktion) {
    // Asked first, since the focus is lost to the editor once it leaves the cell.
    const bool hatteFokus = HatFokus();
    // All fields are emptied before anything else is called, so handlers find the edit closed and
    // may begin another. The locals keep the objects alive for the steps below.
    const Ref<DataGridColumn> spalte = std::exchange(spalte_, nullptr);
    const int32_t zeile = std::exchange(zeile_, -1);
    const Ref<Objekt> item = std::exchange(item_, nullptr);
    const Ref<UIElement> editor = std::exchange(editor_, nullptr);
    const Ref<DataGridCell> zelle = std::exchange(zelle_, nullptr);
    stand_++;
    // Makes a Beginne or SchreibeSofort that is waiting for its handlers give up.
    rechte_++;
    HoereFokus(false);
    Sammler fehler;
    // Each step runs on its own and its errors are gathered, so one that fails doesn't keep the
    // later ones from running. Wirf deals with them at the end.
    auto versuche = [&](auto&& schritt) { SignalArgs::Versuche(fehler, schritt); };
    versuche([&] { ZeigeFehler(*editor, std::nullopt); });
    versuche([&] { zelle->EntferneEditor(); });
    versuche([&] { spalte->GibEditorFrei(*editor); });
    versuche([&] { hatteFokus&& grid_.Focus(); });
    versuche([&] { grid_.Flaeche().ZeigeZeileNeu(zeile); });
    versuche([&] { MeldeBeendet(*spalte, zeile, aktion); });
    versuche([&] { grid_.Pflege.NeueZeileBeendet(item, aktion); });
    SignalArgs::Wirf(fehler);
}

bool Zellbearbeitung::UebernimmOderBleibe() {
    if (Beende(Commit))
        return true;
    EditorFokus();
    return false;
}

void Zellbearbeitung::BearbeitenErzwungenBeenden() {
    // Goes up even if nothing is open, so that an edit still being announced doesn't open
    // afterwards. Schliesse is called directly: no CellEditEnding is raised and no handler can
    // object, but CellEditEnded still comes.
    rechte_++;
    const bool tippt = HatFokus();
    if (IstOffen())
        Schliesse(Cancel);
    ruht_ |= tippt;
}

void Zellbearbeitung::BearbeitenBeenden(bool erzwungen) {
    const bool tippt = HatFokus();
    if (uebernimmt_)
        verrutscht_ = true; // the edit ends anyway, as soon as the value is written
    else if (!Beende(Commit, erzwungen))
        Beende(Cancel);
    // Typing rests only if the editor is really gone; a handler may have opened a new one.
    ruht_ |= tippt && !IstOffen();
}

void Zellbearbeitung::SetInSicht(bool inSicht) {
    // Only the change from visible to hidden counts. No cancel follows a refused commit here, so
    // the editor stays open with its value.
    if (!std::exchange(inSicht_, inSicht) || inSicht)
        return;
    const bool tippt = HatFokus();
    Beende(Commit);
    ruht_ |= tippt && !IstOffen();
}

// Without an editor --------------------------------------------------------------------------------------

bool Zellbearbeitung::SchreibeSofort(int32_t zeile, DataGridColumn& spalte,
                                     const std::optional<std::u16string>& text, std::u16string& meldung) {
    SignalArgs::Bereich bereich;
    // Handlers may remove the column from the grid; this keeps it alive until the end.
    const Ref<DataGridColumn> halt(&spalte);
    auto lehneAb = [&](std::u16string_view warum) { return meldung = warum, false; };
    meldung.clear();
    grid_.VerarbeiteEingang();
    if (schreibt_ || meldetBeginn_)
        return lehneAb(u"Das Grid ist gerade mit einem anderen Vorgang beschäftigt.");
    if (!Beende(Commit))
        return lehneAb(u"Das Grid bearbeitet gerade eine Zelle, deren Wert sich nicht übernehmen lässt.");
    const auto* gebunden = Als<DataGridBoundColumn>(&spalte);
    // A text needs a bound column with a binding that isn't a switch; no text needs a switch.
    // Schreibe relies on this for its static_cast.
    const bool passt =
        text ? gebunden && gebunden->Binding() && !spalte.IstSofortSchalter() : spalte.IstSofortSchalter();
    Ref<Objekt> item, jetzt;
    if (!passt || !KannBearbeiten(zeile, spalte, &item))
        return lehneAb(u"Die Zelle ist schreibgeschützt.");

    bool geschrieben = false;
    // Until this is done, Beginne and any nested SchreibeSofort are refused.
    Solange(schreibt_, [&] {
        const int32_t rechte = rechte_;
        if (!MeldeBeginn(spalte, zeile) || rechte != rechte_ || !KannBearbeiten(zeile, spalte, &jetzt) ||
            jetzt != item)
            return void(lehneAb(u"Das Bearbeiten wurde abgelehnt."));
        // The beginning has been accepted, so CellEditEnded is the closing step: Commit if the
        // value was written, otherwise Cancel.
        Endlich(
            [&] {
                if (!MeldeEnde(spalte, zeile, Commit) || rechte != rechte_ || grid_.ZeileBei(zeile) != item)
                    return void(lehneAb(u"Das Übernehmen wurde abgelehnt."));
                geschrieben = Schreibe(spalte, item, text, meldung);
                grid_.Flaeche().ZeigeZeileNeu(zeile);
            },
            [&] { MeldeBeendet(spalte, zeile, geschrieben ? Commit : Cancel); });
    });
    return geschrieben;
}

bool Zellbearbeitung::Schreibe(DataGridColumn& spalte, const Ref<Objekt>& item,
                               const std::optional<std::u16string>& text, std::u16string& meldung) {
    auto schreibe = [&] {
        return text ? static_cast<DataGridBoundColumn&>(spalte).SchreibeEingefuegt(item.get(), *text, meldung)
                    : spalte.Schalte(item.get(), meldung);
    };
    return Versuche(schreibe, meldung);
}

// Events -------------------------------------------------------------------------------------------------

bool Zellbearbeitung::MeldeBeginn(DataGridColumn& spalte, int32_t zeile) {
    DataGridBeginningEditEventArgs e(DataGrid::BeginningEditEvent, &spalte, zeile);
    Solange(meldetBeginn_, [&] { grid_.RaiseEvent(e); });
    return !e.Cancel;
}

bool Zellbearbeitung::MeldeEnde(DataGridColumn& spalte, int32_t zeile, DataGridEditAction aktion) {
    DataGridCellEditEndingEventArgs e(DataGrid::CellEditEndingEvent, &spalte, zeile, aktion);
    Solange(meldetEnde_, [&] { grid_.RaiseEvent(e); });
    return !e.Cancel;
}

// Sets no flag, unlike the two above, so after Schliesse a handler may begin the next edit
// straight away. After SchreibeSofort it can't, as schreibt_ is still set.
void Zellbearbeitung::MeldeBeendet(DataGridColumn& spalte, int32_t zeile, DataGridEditAction aktion) {
    DataGridCellEditEndingEventArgs e(DataGrid::CellEditEndedEvent, &spalte, zeile, aktion);
    grid_.RaiseEvent(e);
}

// What happens around it ---------------------------------------------------------------------------------

void Zellbearbeitung::PruefeZelle(const DataGridCellInfo& aktuelle) {
    // While CellEditEnding is being raised, a change of the current cell doesn't start a second
    // ending.
    if (IstOffen() && !meldetEnde_ && (aktuelle.Zeile != zeile_ || aktuelle.Spalte != spalte_))
        BearbeitenBeenden(false);
}

/// The editor goes where its row goes, and ends with it.
void Zellbearbeitung::FolgeZeile(const ZeilenAenderung& aenderung, const Zeilenverbleib& verbleib) {
    // zeile_ is updated before the groups of the new row are opened. If the row has no new place,
    // the kind of change decides: with Neu the value is still committed to the old item, otherwise
    // it is dropped.
    if (const int32_t zeile = verbleib ? verbleib(zeile_) : -1; zeile >= 0)
        grid_.Ansicht.OeffneGruppen(zeile_ = zeile);
    else if (aenderung.Art == ZeilenAenderungsArt::Neu)
        BearbeitenBeenden(true);
    else
        BearbeitenErzwungenBeenden();
}

void Zellbearbeitung::SpalteSchreibschutz(DataGridColumn& spalte) {
    // If another column is concerned, or the protection was lifted, only rechte_ goes up, so a
    // pending start gives up rather than rely on its earlier check.
    if (&spalte == spalte_ && spalte.IsReadOnly())
        BearbeitenErzwungenBeenden();
    else
        rechte_++;
}

// For text columns ---------------------------------------------------------------------------------------

TextBox& Zellbearbeitung::TextEditor() {
    // Created on first use and then kept, so Oeffne can recognise it by comparing with
    // textEditor_.
    if (!textEditor_) {
        textEditor_ = Neu<TextBox>();
        textEditor_->SetMaxLength(65'536);
        textEditor_->SetBorderThickness({1, 1, 1, 1});
        textEditor_->SetMinHeight(0);
    }
    return *textEditor_;
}

std::span<char16_t> Zellbearbeitung::EditPuffer() {
    if (puffer_.empty())
        puffer_.resize(4096);
    return puffer_;
}

bool Zellbearbeitung::WachsePuffer() {
    // Grows only once, from 4096 to 65537 characters, one more than the text editor accepts; the
    // next call answers false. Resizing may move the memory, so a span from EditPuffer must be
    // fetched again afterwards.
    if (puffer_.size() > 4096)
        return false;
    puffer_.resize(65'537);
    return true;
}

} // namespace Tervan::UI::Controls
