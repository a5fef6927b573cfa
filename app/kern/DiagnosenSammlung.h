#pragma once

#include "basis/objekte/Ereignis.h"
#include "global/lsp/LspLeser.h"

#include <map>
#include <memory>
#include <mutex>
#include <unordered_map>

namespace Tervan::Studio {

enum class DiagnoseSchwere : int32_t { Fehler = 1, Warnung, Hinweis, Meldung };
TERVAN_AUFZAEHLUNG(DiagnoseSchwere, Fehler, Warnung, Hinweis, Meldung)

struct SprachDiagnose {
    std::u16string Uri;     ///< empty for what tasks found in no file
    std::u16string Sprache; ///< who found it: a language, or a task
    Global::Lsp::Range Bereich;
    DiagnoseSchwere Schwere = DiagnoseSchwere::Fehler;
    std::optional<std::u16string> Code;
    std::u16string Meldung;
    TERVAN_VERBUND(SprachDiagnose, Uri, Sprache, Bereich, Schwere, Code, Meldung)
};

/// All that language servers and tasks have found, by document and source. Any thread may use it. Whoever
/// finds without end is cut off: 10,000 for a document and source, 50,000 in all.
class DiagnosenSammlung final : public Objekt {
public:
    /// What a source has found in a document. It never changes: others take its place.
    using Funde = std::shared_ptr<const std::vector<SprachDiagnose>>;

    /// The URI of a document; comes on the thread that changed something.
    Ereignis<const std::u16string&> Geaendert;

    /// Takes the place of what the language found in this document before. How many were too many.
    int32_t Setze(const std::u16string& sprache, const Global::Lsp::Diagnosenliste& liste);
    /// Takes the place of all that the source found before, in whatever document.
    int32_t SetzeQuelle(const std::u16string& quelle, std::vector<SprachDiagnose> diagnosen);
    /// Lines have come or gone in front of a place. What others than `sprache` have found behind it, and
    /// won't look for again, moves along.
    void Verschiebe(const std::u16string& uri, const std::u16string& sprache, Global::Lsp::Position ab,
                    int32_t zeilen);
    void LoescheSprache(const std::u16string& sprache) { SetzeQuelle(sprache, {}); }

    std::vector<SprachDiagnose> Von(std::u16string_view uri) const;
    std::vector<Funde> Alle() const;
    /// How many were ever too many.
    int32_t Gekuerzt() const;

private:
    using Diagnosen = std::vector<SprachDiagnose>;
    int32_t Trage(std::u16string schluessel, const std::u16string& quelle, Diagnosen diagnosen);
    void Entferne(const std::u16string& schluessel, const std::u16string& quelle);

    mutable std::mutex sperre_;
    std::unordered_map<std::u16string, std::map<std::u16string, Funde>> dokumente_; // no list is empty
    size_t anzahl_ = 0;
    int32_t gekuerzt_ = 0;
};

} // namespace Tervan::Studio
