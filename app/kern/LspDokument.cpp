/*
 * Holds a document's text and version under one lock and turns each edit into the change event a
 * language server expects. Stelle does not lock, because Aendere calls it while holding the lock.
 */
#include "app/kern/LspDokument.h"

namespace Tervan::Studio {

using namespace Global::Lsp;

namespace {

bool ImZeilenende(std::u16string_view text, size_t ort) {
    return ort > 0 && ort < text.size() && text[ort - 1] == '\r' && text[ort] == '\n';
}

} // namespace

int32_t LspDokument::Version() const {
    std::lock_guard halt(sperre_);
    return version_;
}

std::u16string LspDokument::Text() const {
    std::lock_guard halt(sperre_);
    return text_;
}

TextDocumentItem LspDokument::Item() const {
    std::lock_guard halt(sperre_);
    return Stand();
}

void LspDokument::Schliesse() {
    std::lock_guard halt(sperre_);
    geschlossen_ = true;
}

bool LspDokument::IstGeschlossen() const {
    std::lock_guard halt(sperre_);
    return geschlossen_;
}

Position LspDokument::Stelle(size_t ort) const {
    auto [zeile, spalte] = zeilen_.Position(text_, static_cast<int32_t>(ort));
    return {zeile, spalte};
}

TextDocumentContentChangeEvent LspDokument::Aendere(int64_t start, int64_t laenge, std::u16string_view neu) {
    std::lock_guard halt(sperre_);
    auto groesse = static_cast<int64_t>(text_.size());
    // Out-of-range input is trimmed: a start behind the end appends, and too great a length stops
    // at the end.
    start = std::clamp<int64_t>(start, 0, groesse);
    int64_t ende = start + std::clamp<int64_t>(laenge, 0, groesse - start);

    // For servers, CR LF is one place: whoever cuts into it replaces both.
    bool vorn = ImZeilenende(text_, start), hinten = ImZeilenende(text_, ende);
    // The range must be worked out before the text changes, as it refers to the old text.
    // Inserting "x" at 2 in "a\r\nb" sends the range from 1 to 3 with "\rx\n".
    TextDocumentContentChangeEvent aenderung{Range{Stelle(start - vorn), Stelle(ende + hinten)},
                                             Verbinde(vorn ? u"\r" : u"", neu, hinten ? u"\n" : u"")};
    text_.replace(start, ende - start, neu);
    zeilen_.Aendere(text_, static_cast<int32_t>(start), static_cast<int32_t>(ende - start),
                    static_cast<int32_t>(neu.size()));
    version_++;
    // Changes are queued only if a receiver has been set.
    if (empfaenger_ != Schwach<LspKunde>())
        ungesendete_.push_back(aenderung);
    return aenderung;
}

} // namespace Tervan::Studio
