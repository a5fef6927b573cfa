/*
 * Copies the selection as text with tabs and line breaks, and writes such text into the cells from
 * the current one on. PasteText cuts the text into values, collects its target rows, adds missing
 * ones where that is allowed, and only then writes. Targets carry their source index, because a
 * written value may move a row in a sorted view; WaehleEingefuegte turns the indexes back into
 * shown rows and selects them. Values that don't fit are gathered on the way and told in one
 * message at the end, so they don't hold up the others.
 */
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenausgabe.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

namespace {

// Limits copying and pasting alike.
constexpr int32_t MaxZeilen = 100'000;
constexpr size_t MaxWerte = 1000; // of a row

void Melde(std::u16string nachricht) {
    Anwendung::Melde(std::make_exception_ptr(InvalidOperationException(std::move(nachricht))));
}

// Null when the grid has no input manager or that one has no clipboard; copying and pasting then
// do nothing.
Dienste::IZwischenablage* ZwischenablageVon(const DataGrid& grid) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(grid);
    return eingabe ? eingabe->Zwischenablage : nullptr;
}

/// Values between tabs and line breaks. There are no quotes.
struct Tabellentext {
    // Views into the text given to the constructor, which must outlive this object.
    std::vector<std::vector<std::u16string_view>> Zeilen;
    bool Gekuerzt = false;

    explicit Tabellentext(std::u16string_view text) {
        while (!text.empty() && Zeilen.size() < MaxZeilen) {
            const size_t ende = std::min(text.find_first_of(u"\r\n"), text.size());
            auto werte = Teile(text.substr(0, ende), u'\t');
            text.remove_prefix(ende);
            // Takes one break: two characters for \r\n, one for a lone \r or \n, none at the end
            // of the text. A final break adds no row, so "a\r\nb\r\n" gives two.
            text.remove_prefix(text.starts_with(u"\r\n") ? 2 : !text.empty());
            // Runs before push_back, so the + 1 counts the row at hand: it is the last one
            // allowed, and there is text behind it.
            Gekuerzt |= werte.size() > MaxWerte || (!text.empty() && Zeilen.size() + 1 == MaxZeilen);
            werte.resize(std::min(werte.size(), MaxWerte));
            Zeilen.push_back(std::move(werte));
        }
    }
};

/// What didn't fit, to be told at the end.
struct Einfuegefehler {
    static constexpr int MaxGenannte = 5;
    int Anzahl = 0;
    std::u16string Genannte;

    void Merke(size_t zeile, const DataGridColumn& spalte, std::u16string_view grund) {
        // Counts all failures but names only the first five; Text shows the rest as an ellipsis. A
        // full stop at the end of the reason is cut off, since Text sets its own.
        if (Anzahl++ < MaxGenannte)
            Genannte +=
                Verbinde(Anzahl > 1 ? u"; " : u"", u"Zeile ", zeile, u", ", Tabellenausgabe::Kopftext(spalte),
                         u": ", grund.substr(0, grund.size() - grund.ends_with(u'.')));
    }
    std::u16string Text() const {
        return Anzahl == 0 ? u""
                           : ZahlText(Anzahl) + u" Werte liessen sich nicht einfügen: " + Genannte +
                                 (Anzahl > MaxGenannte ? u" …" : u"") + u". ";
    }
};

/// False when the column takes no texts; that is nothing to tell of.
bool NimmtText(const DataGridColumn& spalte) {
    const auto* gebunden = Als<DataGridBoundColumn>(&spalte);
    return gebunden && !spalte.IsReadOnly() && gebunden->Binding() && gebunden->Binding()->IstBearbeitbar();
}

} // namespace

// Copying ------------------------------------------------------------------------------------------------

void Zeilenpflege::SetKopierZeichenGrenze(int32_t zeichen) {
    if (zeichen < 1 || zeichen > 20'000'000)
        throw ArgumentOutOfRangeException(u"value");
    kopierZeichenGrenze_ = zeichen;
}

void Zeilenpflege::Kopiere(bool mitKopf) {
    SignalArgs::Bereich bereich;
    grid_.VerarbeiteEingang();
    auto* ablage = ZwischenablageVon(grid_);
    if (!ablage || grid_.Auswahl.AnzahlGewaehlte() == 0)
        return;
    std::u16string text;
    const auto [zeilen, gekuerzt] =
        Tabellenausgabe(grid_, DataGridExportFormat::Text)
            .Schreibe(true, mitKopf, [&](std::u16string_view teil) { text += teil; },
                      {kopierZeichenGrenze_, MaxZeilen});
    // Not even one row fits: the clipboard keeps what it held.
    if (gekuerzt && zeilen == 0)
        return Melde(u"Schon die erste gewählte Zeile ist länger als " + ZahlText(kopierZeichenGrenze_) +
                     u" Zeichen (KopierZeichenGrenze); es wurde nichts kopiert.");
    if (gekuerzt)
        Melde(u"Die Auswahl ist zu gross für die Zwischenablage (höchstens " + ZahlText(MaxZeilen) +
              u" Zeilen und " + ZahlText(kopierZeichenGrenze_) +
              u" Zeichen); kopiert werden nur die ersten " + ZahlText(zeilen) + u" Zeilen.");
    if (zeilen > 0)
        Anwendung::Versuche([&] { ablage->SchreibeText(text); });
}

// Pasting ------------------------------------------------------------------------------------------------

void Zeilenpflege::FuegeEin() {
    SignalArgs::Bereich bereich;
    auto* ablage = ZwischenablageVon(grid_);
    // Without a clipboard, or when reading fails, this is nullopt and nothing is pasted.
    const auto text =
        ablage ? Anwendung::Versuche([&] { return ablage->LeseText(); }, std::nullopt) : std::nullopt;
    if (text)
        PasteText(*text);
}

/// The rows from one on, as far as there are any. What a collapsed group hides stays as it is.
std::vector<Zeilenpflege::Ziel> Zeilenpflege::Ziele(int32_t abZeile, size_t anzahl) {
    const SortierteQuelle* sicht = grid_.Ansicht.Sicht();
    std::vector<Ziel> ziele;
    // Rows that show no cells use up no line of the text: with rows 1 and 2 hidden, two lines from
    // row 0 on go to rows 0 and 3.
    for (int32_t i = abZeile; i < grid_.ZaehleZeilen() && ziele.size() < anzahl; i++)
        if (grid_.Ansicht.ZeigtZellen(i))
            ziele.push_back({grid_.ZeileBei(i), sicht ? sicht->Basisort(i) : i});
    return ziele;
}

int32_t Zeilenpflege::PasteText(const std::u16string& text) {
    SignalArgs::Bereich bereich;
    grid_.PruefeZugriff();
    grid_.VerarbeiteEingang();
    const int32_t zeile = grid_.Auswahl.Aktuell(), stelle = grid_.Anordnung.StelleVon(grid_.AktuelleSpalte());
    if (grid_.IsReadOnly() || grid_.Bearbeitung.IstOffen() || zeile < 0 || stelle < 0)
        return 0;
    const Tabellentext tabelle(text);
    if (tabelle.Zeilen.empty())
        return 0;
    std::vector<Ref<DataGridColumn>> spalten;
    for (const auto& spalte : grid_.Anordnung.SichtbareSpalten())
        if (grid_.Anordnung.StelleVon(spalte.get()) >= stelle)
            spalten.push_back(spalte);

    // All rows come first: what is written may give them another order.
    const Ref<Zeilenquelle> quelle = grid_.Ansicht.Gebunden();
    std::vector<Ziel> ziele = Ziele(zeile, tabelle.Zeilen.size());
    if (const size_t fehlende = tabelle.Zeilen.size() - ziele.size(); fehlende > 0 && grid_.CanUserAddRows())
        grid_.Ansicht.AendereZeilen(fehlende, [&] {
            while (ziele.size() < tabelle.Zeilen.size()) {
                const Ref<Objekt> neue = HaengeAn();
                // One refusal ends the adding; rows added until then still get their values.
                if (!neue)
                    break;
                ziele.push_back({neue, QuellIndex(*neue)});
            }
        });

    int32_t geschriebene = 0;
    size_t breite = 1;
    Einfuegefehler fehler;
    for (size_t i = 0; i < ziele.size(); i++) {
        const auto& werte = tabelle.Zeilen[i];
        for (size_t k = 0; ziele[i].Item && k < std::min(werte.size(), spalten.size()); k++) {
            std::u16string grund;
            // Counted before the column is asked. A column that takes no text still uses up its
            // value, so the values behind it stay in their own columns, and it can belong to the
            // selection.
            breite = std::max(breite, k + 1);
            if (!NimmtText(*spalten[k]))
                continue;
            // The cast relies on NimmtText, which lets only bound columns through.
            auto& spalte = static_cast<DataGridBoundColumn&>(*spalten[k]);
            if (Zellbearbeitung::Versuche(
                    [&] { return spalte.SchreibeEingefuegt(ziele[i].Item.get(), werte[k], grund); }, grund))
                geschriebene++;
            else
                fehler.Merke(size_t(zeile) + i + 1, spalte, grund);
        }
    }

    std::u16string meldung = fehler.Text();
    if (const size_t uebrige = tabelle.Zeilen.size() - ziele.size())
        meldung += ZahlText(uebrige) + u" Zeilen passen nicht mehr in die Tabelle (CanUserAddRows ist aus). ";
    if (tabelle.Gekuerzt)
        meldung += u"Eingefügt werden höchstens " + ZahlText(MaxZeilen) + u" Zeilen und " +
                   ZahlText(MaxWerte) + u" Werte je Zeile.";
    if (!meldung.empty())
        Melde(std::u16string(Trimme(meldung)));
    // If writing led the grid to another source, the stored indexes mean nothing there.
    if (quelle == grid_.Ansicht.Gebunden()) {
        // Asks for the place only now, as writing may have moved the column; max below keeps the
        // range from ending before its start. The + 1 makes the end exclusive: two values from
        // place 1 on select {1, 3}.
        const int32_t letzte =
            breite <= spalten.size() ? grid_.Anordnung.StelleVon(spalten[breite - 1].get()) : stelle;
        WaehleEingefuegte(ziele, stelle, std::max(letzte, stelle) + 1);
    }
    return geschriebene;
}

void Zeilenpflege::WaehleEingefuegte(const std::vector<Ziel>& ziele, int32_t vonStelle, int32_t bisStelle) {
    std::vector<int32_t> zeilen;
    // Rows that the filters drop after the paste are left out of the selection.
    for (const Ziel& ziel : ziele)
        if (const int32_t zeile = Anzeigezeile(ziel.QuellIndex); zeile >= 0) {
            zeilen.push_back(zeile);
            grid_.Flaeche().ZeigeZeileNeu(zeile);
        }
    if (zeilen.empty())
        return;
    // Taken before sorting: the row of the first pasted line that is still shown becomes current,
    // wherever it stands.
    const int32_t erste = zeilen.front();
    std::sort(zeilen.begin(), zeilen.end());
    std::vector<DataGridCellRange> bereiche;
    // Joins neighbours: rows 2, 3 and 5 become the ranges 2 to 4 and 5 to 6, ends excluded.
    for (const int32_t zeile : zeilen)
        if (!bereiche.empty() && bereiche.back().BisZeile == zeile)
            bereiche.back().BisZeile++;
        else
            bereiche.push_back({zeile, zeile + 1, vonStelle, bisStelle});

    if (grid_.SelectionUnit() != DataGridSelectionUnit::FullRow) {
        grid_.Zellen.Setze(std::move(bereiche));
    } else {
        grid_.Auswahl.Leere();
        if (grid_.SelectionMode() == SelectionMode::Single)
            bereiche = {{erste, erste + 1}};
        for (const auto& bereich : bereiche)
            grid_.Auswahl.Fuege(bereich.VonZeile, bereich.BisZeile);
    }
    grid_.Auswahl.SetzeAktuell(erste);
    grid_.Auffrischen();
}

} // namespace Tervan::UI::Controls
