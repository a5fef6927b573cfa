#pragma once

#include "basis/objekte/Typ.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

/// The languages that a text can be coloured in, one line at a time and without any window:
///
///     Ref<ICodeSprache> sprache = CodeSprachen::NachDateiname(pfad);
///     ZerlegeText(*sprache, text, [](size_t anfang, std::u16string_view zeile, auto& abschnitte) { … });
namespace Tervan::Global::Sprachen {

/// What a section of code is. The lexers know the first ten; a language server can tell more.
enum class CodeArt : uint8_t {
    Text,
    Schluesselwort,
    Bezeichner,
    Zeichenkette,
    Zahl,
    Kommentar,
    Operator,
    Typ, // also keys of objects, names of CSS properties, annotations
    Funktion,
    Variable,
    Namensraum,
    Eigenschaft,
    Parameter,
    Konstante,
    Aufzaehlung,
    Schnittstelle,
    Struktur,
    Makro,
};

/// Offset and length within the line, in UTF-16 units.
struct CodeAbschnitt {
    int32_t Anfang;
    int32_t Laenge;
    CodeArt Art;
    bool operator==(const CodeAbschnitt&) const = default;
};

struct Namensworte;

/// A language as the editor sees it. What else one can do (proposals, folding …) stands in interfaces of
/// Codehilfen.h, to be asked for with Als<…>().
class ICodeSprache : public Objekt {
    TERVAN_KLASSE(ICodeSprache, Objekt, u"Tervan.UI.Controls")
public:
    /// Appends the sections of a line, which comes without its break, from left to right and without overlap;
    /// plain text gets none. `zustand` tells what the line before left open, 0 at the start of a text; the
    /// answer is that for the next line. Both depend on nothing but line and state.
    virtual int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                            std::vector<CodeAbschnitt>& abschnitte) const = 0;

    /// Plain text is prose, as between the tags of markup. Strings are values there.
    virtual bool HatProsa() const { return false; }
    /// Whether lines have to be indented with spaces, or with tabs; nothing where people may choose.
    virtual std::optional<bool> VerlangtLeerzeichen() const { return std::nullopt; }
    /// Behind which words names are made.
    virtual const Namensworte& Namen() const;
};

/// The line that begins at `ort`, without its break (LF, CR LF or CR); moves `ort` to the next one, or to
/// npos behind the last.
std::u16string_view NimmZeile(std::u16string_view text, size_t& ort);

/// Calls `ruf(anfang, zeile, abschnitte)` for every line.
template <typename F>
void ZerlegeText(const ICodeSprache& sprache, std::u16string_view text, F&& ruf) {
    std::vector<CodeAbschnitt> abschnitte;
    int32_t zustand = 0;
    for (size_t ort = 0; ort != text.npos;) {
        size_t anfang = ort;
        auto zeile = NimmZeile(text, ort);
        abschnitte.clear();
        zustand = sprache.Zerlege(zeile, zustand, abschnitte);
        ruf(anfang, zeile, abschnitte);
    }
}

} // namespace Tervan::Global::Sprachen
