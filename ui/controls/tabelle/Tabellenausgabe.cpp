/*
 * Exports the rows and visible columns of a grid as tab-separated text, as quoted fields with a
 * chosen separator, or as a JSON array of objects. Schreibe drives it: Zeilen picks the row ranges
 * and may narrow the columns, then BaueZeile fills the line buffer for each row, and the buffer
 * goes to the caller's writer. Line and cell buffers are members reused from row to row, so one
 * object can run only one export at a time. Columns dropped for a cell selection do not come back,
 * so a later export on the same object would lack them.
 */
#include "ui/controls/tabelle/Tabellenausgabe.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabellendaten/Zahlenkiste.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

using enum DataGridExportFormat;

namespace {
constexpr std::u16string_view Umbruch = u"\r\n";
// Size in UTF-16 units of the buffer a cell is formatted into, and so the longest text Wert can
// return.
constexpr size_t HoechsteTextlaenge = 65'536;
} // namespace

// The text format ignores the given separator and uses a tab. The list of columns is taken here
// once, so columns shown or hidden later do not change the export.
Tabellenausgabe::Tabellenausgabe(DataGrid& grid, DataGridExportFormat format, char16_t trenner,
                                 const Kultur& kultur)
    : grid_(grid), format_(format), trenner_(format == Text ? u'\t' : trenner), kultur_(kultur) {
    for (const auto& spalte : grid.Anordnung.SichtbareSpalten())
        spalten_.push_back({spalte, grid.Anordnung.StelleVon(spalte.get()), {}});
}

std::u16string Tabellenausgabe::Kopftext(const DataGridColumn& spalte) {
    return WertText(Ref<Objekt>(spalte.Header()));
}

// What is written ----------------------------------------------------------------------------------------

std::vector<Zeilenbereich> Tabellenausgabe::Zeilen(bool nurAuswahl) {
    const auto zellen = grid_.Zellen.Bereiche();
    // Besides choosing the rows this sets the flag that IstDabei reads, so Zeilen has to run
    // before any row is built.
    nurZellen_ = nurAuswahl && grid_.SelectionUnit() != DataGridSelectionUnit::FullRow && !zellen.empty();
    if (!nurAuswahl)
        return {{0, grid_.ZaehleZeilen()}};
    if (!nurZellen_)
        return grid_.Ansicht.OffeneZeilen(grid_.Auswahl.Bereiche());
    // Grows one rectangle around all selected ranges, ends exclusive. Rows 2 to 4 at columns 1 to
    // 2 and rows 6 to 7 at columns 3 to 4 give rows 2 to 7 and columns 1 to 4. Cells inside it
    // that are not selected are blanked later through IstDabei.
    DataGridCellRange alle = zellen.front();
    for (const DataGridCellRange& bereich : zellen) {
        alle.VonZeile = std::min(alle.VonZeile, bereich.VonZeile);
        alle.BisZeile = std::max(alle.BisZeile, bereich.BisZeile);
        alle.VonStelle = std::min(alle.VonStelle, bereich.VonStelle);
        alle.BisStelle = std::max(alle.BisStelle, bereich.BisStelle);
    }
    std::erase_if(spalten_, [&](const Spalte& spalte) {
        return spalte.Stelle < alle.VonStelle || spalte.Stelle >= alle.BisStelle;
    });
    return grid_.Ansicht.OffeneZeilen(std::array{Zeilenbereich{alle.VonZeile, alle.BisZeile}});
}

bool Tabellenausgabe::IstDabei(int32_t zeile, const Spalte& spalte) const {
    return !nurZellen_ || grid_.Zellen.IstZelleGewaehlt(zeile, spalte.Stelle);
}

/// Gives each column a name of its own.
void Tabellenausgabe::BenenneSpalten() {
    std::unordered_set<std::u16string> vergeben;
    for (size_t i = 0; i < spalten_.size(); i++) {
        std::u16string name = Kopftext(*spalten_[i].Quelle);
        if (name.empty())
            name = u"Spalte" + ZahlText(i + 1);
        // Headers Name, Name, Name_2 become Name, Name_2, Name_2_2, as each candidate is checked
        // against all names given so far. An object with repeated keys would lose values in many
        // JSON readers.
        std::u16string schluessel = name;
        for (int nummer = 2; !vergeben.insert(schluessel).second; nummer++)
            schluessel = name + u"_" + ZahlText(nummer);
        spalten_[i].Schluessel = std::move(schluessel);
    }
}

// Writing ------------------------------------------------------------------------------------------------

Tabellenausgabe::Ergebnis Tabellenausgabe::Schreibe(bool nurAuswahl, bool mitKopf, const Schreiber& schreiber,
                                                    Grenzen grenzen) {
    // Only a character limit below the default switches to limited output; a row limit alone
    // leaves the line breaks as they are.
    const bool begrenzt = grenzen.Zeichen < Grenzen().Zeichen, json = format_ == Json;
    const std::vector<Zeilenbereich> bereiche = Zeilen(nurAuswahl);
    int64_t geschrieben = 0;
    bool erste = true;
    // With a character limit, the break goes before each line but the first, so delimited output
    // is counted exactly. With a limit of 10, abcd and efgh fit as 4 + 2 + 4, and the next line is
    // refused.
    auto schreibe = [&] {
        const std::u16string_view davor = begrenzt && !erste ? Umbruch : std::u16string_view();
        const int64_t laenge = int64_t(zeile_.size() + davor.size());
        // Returns before anything is written, so a line goes out whole or not at all.
        if (begrenzt && laenge > grenzen.Zeichen - geschrieben)
            return false;
        geschrieben += laenge;
        erste = false;
        schreiber(davor);
        schreiber(zeile_);
        if (!begrenzt && !json)
            schreiber(Umbruch);
        return true;
    };

    if (json) {
        // Has to follow Zeilen, which may have removed columns. JSON has no header line, as each
        // object carries the names itself.
        BenenneSpalten();
        schreiber(u"[");
    } else if (mitKopf && !spalten_.empty()) {
        zeile_.clear();
        for (const Spalte& spalte : spalten_) {
            if (&spalte != &spalten_.front())
                zeile_ += trenner_;
            Feld(Kopftext(*spalte.Quelle));
        }
        if (!schreibe())
            return {0, true};
    }
    Ergebnis ergebnis;
    for (const auto& [von, bis] : bereiche)
        for (int32_t i = von; i < bis && !spalten_.empty() && !ergebnis.Gekuerzt; i++) {
            // A row at the limit is not built, but it does mark the result as shortened. With a
            // limit of 3, three rows count as complete, and only a fourth sets Gekuerzt.
            if (ergebnis.Zeilen < grenzen.Zeilen)
                BaueZeile(i, ergebnis.Zeilen == 0);
            ergebnis.Gekuerzt = ergebnis.Zeilen >= grenzen.Zeilen || !schreibe();
            ergebnis.Zeilen += !ergebnis.Gekuerzt;
        }
    if (begrenzt && !json && ergebnis.Zeilen > 0 && zeile_.empty())
        schreiber(Umbruch); // else whoever reads it would not see that last line
    if (json)
        schreiber(ergebnis.Zeilen > 0 ? u"\r\n]\r\n" : u"]\r\n");
    return ergebnis;
}

void Tabellenausgabe::BaueZeile(int32_t zeile, bool erste) {
    const Ref<Objekt> item = grid_.ZeileBei(zeile);
    zeile_.clear();
    // The comma belongs to the start of a row, so none is left dangling when the export stops
    // early.
    if (format_ == Json)
        zeile_ += erste ? u"\r\n" : u",\r\n";
    if (!item) {
        zeile_ += format_ == Json ? u"null" : u"";
        return;
    }
    if (format_ == Json)
        zeile_ += u'{';
    for (const Spalte& spalte : spalten_) {
        // A cell that is not selected still gets its separator or key, which keeps the later
        // values under their own columns.
        const bool dabei = IstDabei(zeile, spalte);
        if (&spalte != &spalten_.front())
            zeile_ += format_ == Json ? u',' : trenner_;
        if (format_ != Json) {
            Feld(dabei ? Wert(*spalte.Quelle, item.get()) : std::u16string_view());
            continue;
        }
        JsonText(spalte.Schluessel);
        zeile_ += u':';
        if (dabei)
            JsonWert(*spalte.Quelle, item.get());
        else
            zeile_ += u"null";
    }
    if (format_ == Json)
        zeile_ += u'}';
}

// The result points into puffer_ and holds only until the next call, so it has to be used up at
// once. The fallback length of 0 turns a failed formatting into an empty text.
std::u16string_view Tabellenausgabe::Wert(DataGridColumn& spalte, Objekt* item) {
    puffer_.resize(HoechsteTextlaenge);
    const size_t laenge =
        Anwendung::Versuche([&] { return spalte.FormatiereKopie(item, puffer_, kultur_); }, size_t(0));
    return std::u16string_view(puffer_).substr(0, laenge);
}

void Tabellenausgabe::Feld(std::u16string_view text) {
    auto istBesonders = [&](char16_t c) { return c == trenner_ || c == u'"' || c == u'\r' || c == u'\n'; };
    // This format has no quoting, so tabs and line breaks inside a value become spaces; otherwise
    // they would split it into further cells or rows.
    if (format_ == Text) {
        for (const char16_t c : text)
            zeile_ += c == u'\t' || c == u'\r' || c == u'\n' ? u' ' : c;
        return;
    }
    // Alone in its line, an empty field would look like no row at all.
    const bool zitiert = text.empty() ? spalten_.size() == 1
                                      : IstWhiteSpace(text.front()) || IstWhiteSpace(text.back()) ||
                                            std::any_of(text.begin(), text.end(), istBesonders);
    if (!zitiert) {
        zeile_ += text;
        return;
    }
    zeile_ += u'"';
    // Quotes inside a quoted field are doubled, so 5" is written as "5""".
    for (const char16_t c : text)
        zeile_.append(c == u'"' ? 2 : 1, c);
    zeile_ += u'"';
}

// Json ---------------------------------------------------------------------------------------------------

void Tabellenausgabe::JsonWert(DataGridColumn& spalte, Objekt* item) {
    const auto* gebunden = Als<DataGridBoundColumn>(&spalte);
    const Ref<Zellbindung> bindung = gebunden ? gebunden->Binding() : nullptr;
    // Three cases are kept apart: no optional value means no binding or a failed read and leads to
    // the formatted text, a null inside it is written as null, and anything else goes by its type.
    std::optional<Ref<Objekt>> wert;
    if (bindung)
        wert = Anwendung::Versuche([&] { return bindung->Lies(item); }, std::optional<Ref<Objekt>>());
    // Numbers use the invariant culture, since JSON demands a decimal point whatever kultur_ says.
    // NaN and the infinities have no JSON number form and are written as quoted text.
    auto schreibeZahl = [&](auto zahl) {
        if constexpr (std::is_integral_v<decltype(zahl)>)
            zeile_ += ZahlText(zahl);
        else if (std::isfinite(zahl))
            HaengeZahlAn(zeile_, zahl, Kultur::Invariant());
        else
            JsonText(Wert(spalte, item));
    };
    if (wert && !*wert)
        zeile_ += u"null";
    else if (const bool* wahr = wert ? Entpacke<bool>(*wert) : nullptr)
        zeile_ += *wahr ? u"true" : u"false";
    else if (const auto* dezimal = wert ? Entpacke<Decimal>(*wert) : nullptr)
        zeile_ += dezimal->Text(Kultur::Invariant());
    else if (!wert || !NimmZahl(wert->get(), schreibeZahl))
        JsonText(Wert(spalte, item));
}

void Tabellenausgabe::JsonText(std::u16string_view text) {
    zeile_ += u'"';
    for (const char16_t c : text)
        switch (c) {
        case u'"':
        case u'\\':
            zeile_ += {u'\\', c};
            break;
        case u'\t':
            zeile_ += u"\\t";
            break;
        case u'\n':
            zeile_ += u"\\n";
            break;
        case u'\r':
            zeile_ += u"\\r";
            break;
        default:
            if (c < 0x20 || c == 0x2028 || c == 0x2029)
                zeile_ += u"\\u" + NachKlein(HexText(c, 4));
            else
                zeile_ += c;
        }
    zeile_ += u'"';
}

} // namespace Tervan::UI::Controls
