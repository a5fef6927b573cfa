#pragma once

#include "basis/zahlen/Kultur.h"
#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/controls/tabellendaten/Bereichsauswahl.h"

namespace Tervan::UI::Controls {

enum class DataGridExportFormat : uint8_t {
    Text, // values between tabs
    Csv,  // values between separators, in quotes where that is needed
    Json, // an array with an object for each row
};
TERVAN_AUFZAEHLUNG(DataGridExportFormat, Text, Csv, Json)

/// Rows of a grid as text, for the clipboard, for drags and for files:
///
///     Tabellenausgabe csv(*grid, DataGridExportFormat::Csv, u';');
///     csv.Schreibe(false, true, [&](std::u16string_view text) { datei += text; });
class Tabellenausgabe {
public:
    using Schreiber = std::function<void(std::u16string_view)>;

    /// Writes the columns that can be seen now, in their order.
    Tabellenausgabe(DataGrid& grid, DataGridExportFormat format, char16_t trenner = u'\t',
                    const Kultur& kultur = Kultur::Aktuell());

    struct Grenzen {
        int64_t Zeichen = std::numeric_limits<int64_t>::max(); // with fewer, no line break ends the text
        int32_t Zeilen = std::numeric_limits<int32_t>::max();
    };
    struct Ergebnis {
        int32_t Zeilen = 0; // without that of the headers
        bool Gekuerzt = false;
    };
    Ergebnis Schreibe(bool nurAuswahl, bool mitKopf, const Schreiber& schreiber, Grenzen grenzen);
    Ergebnis Schreibe(bool nurAuswahl, bool mitKopf, const Schreiber& schreiber) {
        return Schreibe(nurAuswahl, mitKopf, schreiber, Grenzen());
    }

    static std::u16string Kopftext(const DataGridColumn& spalte);

private:
    struct Spalte {
        Ref<DataGridColumn> Quelle;
        int32_t Stelle;
        std::u16string Schluessel; // for Json
    };
    std::vector<Zeilenbereich> Zeilen(bool nurAuswahl);
    void BenenneSpalten();
    bool IstDabei(int32_t zeile, const Spalte& spalte) const;

    void BaueZeile(int32_t zeile, bool erste);
    std::u16string_view Wert(DataGridColumn& spalte, Objekt* item);
    void Feld(std::u16string_view text);
    void JsonWert(DataGridColumn& spalte, Objekt* item);
    void JsonText(std::u16string_view text);

    DataGrid& grid_;
    const DataGridExportFormat format_;
    const char16_t trenner_;
    const Kultur& kultur_;
    std::vector<Spalte> spalten_;
    bool nurZellen_ = false; // of the rectangle around the selected cells, only those
    std::u16string zeile_, puffer_;
};

} // namespace Tervan::UI::Controls
