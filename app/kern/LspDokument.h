#pragma once

#include "app/protokoll/Baudaten.h"
#include "global/lsp/Lsp.h"
#include "global/sprachen/Zeilentafel.h"

#include <mutex>

namespace Tervan::Studio {

/// The text of an open document as language servers are told of it. It is changed on the UI thread and sent
/// from any; so it knows itself what its server has seen and what is still to be sent. No edit goes out
/// twice, and none is missing.
class LspDokument final : public Objekt {
public:
    LspDokument(std::u16string uri, std::u16string sprache, std::u16string text, Baudaten::Umfeld umfeld = {})
        : Uri(std::move(uri)), Sprache(std::move(sprache)), text_(std::move(text)),
          umfeld_(std::move(umfeld)) {
        zeilen_.Baue(text_);
    }

    const std::u16string Uri;
    const std::u16string Sprache;

    /// Begins at 1 and grows with every change.
    int32_t Version() const;
    std::u16string Text() const;
    Global::Lsp::TextDocumentItem Item() const;

    /// The editor is gone: no server is to open it any more.
    void Schliesse();
    bool IstGeschlossen() const;

    /// Others have brought, or taken away, what lies above the file.
    void SetzeUmfeld(Baudaten::Umfeld umfeld) {
        const std::lock_guard halt(sperre_);
        umfeld_ = std::move(umfeld);
    }

    /// What lies beyond the text counts as its end. Answers with the change as servers are told: it never
    /// begins or ends between CR and LF.
    Global::Lsp::TextDocumentContentChangeEvent Aendere(int64_t start, int64_t laenge,
                                                        std::u16string_view neu);

private:
    friend class LspKunde; // sends, and notes what it sent
    Global::Lsp::Position Stelle(size_t ort) const;
    Global::Lsp::TextDocumentItem Stand() const { return {Uri, Sprache, version_, text_}; }

    mutable std::mutex sperre_;
    std::u16string text_;
    Global::Sprachen::Zeilentafel zeilen_;
    int32_t version_ = 1;
    Schwach<class LspKunde> empfaenger_; // whose server has it open
    bool geschlossen_ = false;
    std::vector<Global::Lsp::TextDocumentContentChangeEvent> ungesendete_;
    Baudaten::Umfeld umfeld_; // as far as nobody has trusted it
};

} // namespace Tervan::Studio
