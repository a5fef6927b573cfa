/*
 * Turns the relative number groups of a language server into absolute sections of the text, each
 * with a colour kind. Abschnitte adds up lines and columns, finds the offset through a table of
 * line starts, and asks Art for the kind by the name in the legend. Numbers out of range are
 * clamped or dropped, so a section never reaches beyond the text.
 */
#include "app/kern/Farbtabelle.h"

namespace Tervan::Studio::Farbtabelle {

using namespace Global::Sprachen;

namespace {

std::optional<CodeArt> Art(std::u16string_view name, bool fest) {
    static constexpr std::pair<std::u16string_view, CodeArt> Arten[] = {
        {u"keyword", CodeArt::Schluesselwort},
        {u"string", CodeArt::Zeichenkette},
        {u"number", CodeArt::Zahl},
        {u"comment", CodeArt::Kommentar},
        {u"operator", CodeArt::Operator},
        {u"type", CodeArt::Typ},
        {u"class", CodeArt::Typ},
        {u"typeParameter", CodeArt::Typ},
        {u"function", CodeArt::Funktion},
        {u"method", CodeArt::Funktion},
        {u"variable", CodeArt::Variable},
        {u"namespace", CodeArt::Namensraum},
        {u"property", CodeArt::Eigenschaft},
        {u"parameter", CodeArt::Parameter},
        {u"enumMember", CodeArt::Konstante},
        {u"enum", CodeArt::Aufzaehlung},
        {u"interface", CodeArt::Schnittstelle},
        {u"struct", CodeArt::Struktur},
        {u"macro", CodeArt::Makro},
    };
    // `fest` matters for variables alone; a readonly property keeps its own kind.
    if (fest && name == u"variable")
        return CodeArt::Konstante;
    for (auto& [gesucht, art] : Arten)
        if (gesucht == name)
            return art;
    return std::nullopt;
}

} // namespace

std::vector<CodeFarbAbschnitt> Abschnitte(std::u16string_view text, std::span<const int32_t> daten,
                                          const Global::Lsp::SemanticTokensLegend& legende) {
    Zeilentafel zeilen;
    zeilen.Baue(text);
    auto& zusaetze = legende.TokenModifiers;
    auto readonly = std::ranges::find(zusaetze, u"readonly") - zusaetze.begin();
    // The place in the legend is the number of the bit: {"x", "readonly"} gives 1 << 1 = 2. If the
    // name is missing, `readonly` equals the size and the mask is 0, as it is from place 31 on,
    // where the shift would reach the sign bit.
    int32_t maske = readonly < std::min<int64_t>(std::ssize(zusaetze), 31) ? 1 << readonly : 0;

    std::vector<CodeFarbAbschnitt> abschnitte;
    // Each token counts from the one before. A server can send any numbers, so the sums are wide.
    int64_t zeile = 0, spalte = 0;
    // A rest of fewer than five numbers is ignored.
    for (; daten.size() >= 5; daten = daten.subspan(5)) {
        // The column is relative within a line and starts afresh on a new one.
        spalte = daten[0] == 0 ? spalte + daten[1] : daten[1];
        zeile += daten[0];
        // Later tokens count from this one, so none of them could be placed.
        if (zeile < 0 || zeile >= zeilen.Zeilenzahl())
            break;
        // A negative number becomes a huge one here and fails the test against the size below.
        auto typ = static_cast<size_t>(daten[3]);
        auto art = Art(typ < legende.TokenTypes.size() ? legende.TokenTypes[typ] : u"", daten[4] & maske);
        auto rest = static_cast<int64_t>(text.size());
        int64_t anfang = std::clamp<int64_t>(zeilen.Anfang(static_cast<int32_t>(zeile)) + spalte, 0, rest);
        // A token without a colour is skipped only here, after it has moved the position for the
        // next.
        if (art)
            abschnitte.push_back({static_cast<int32_t>(anfang),
                                  static_cast<int32_t>(std::clamp<int64_t>(daten[2], 0, rest - anfang)),
                                  *art});
    }
    return abschnitte;
}

} // namespace Tervan::Studio::Farbtabelle
