#pragma once

#include "basis/objekte/Ereignis.h"
#include "larix/server/Schnappschuss.h"
#include "larix/server/Textpuffer.h"

namespace Tervan::UI::Larix::Sprachserver {

/// A document as the client edits it.
class OffenesDokument {
public:
    std::u16string Uri;
    std::u16string Pfad; // empty when it is no local file
    int32_t Version = 0;
    std::u16string Unbrauchbar;   // why it no longer follows the client, until it is opened again
    int32_t Aenderungsnummer = 0; // another one for each state of any document

    const std::shared_ptr<const Schnappschuss>& Stand() const;

private:
    friend class Dokumentablage;
    Textpuffer puffer_;
    mutable std::shared_ptr<const Schnappschuss> stand_;
};

/// The open documents, by their URIs as the client writes them.
class Dokumentablage {
public:
    void Oeffne(const Lsp::TextDocumentItem& dokument);
    void Aendere(const Lsp::DidChangeTextDocumentParams& aenderung);
    void Schliesse(const std::u16string& uri);
    /// When a change can't be applied, guessing would only make it worse.
    void MarkiereUnbrauchbar(const std::u16string& uri, std::u16string_view grund);

    const OffenesDokument* Hole(const std::u16string& uri) const;
    const OffenesDokument* HolePfad(std::u16string_view pfad) const;
    /// In the order in which they were opened.
    const std::vector<std::unique_ptr<OffenesDokument>>& Alle() const { return dokumente_; }

    Ereignis<const std::u16string&> Geoeffnet; // the URI
    Ereignis<const std::u16string&> Geaendert; // also opened or closed

    static constexpr size_t MaxDokumente = 1000, MaxUri = 2048, MaxTeile = 1000;

private:
    OffenesDokument* Finde(const std::u16string& uri);
    static bool WendeAn(OffenesDokument& dokument, const Lsp::TextDocumentContentChangeEvent& teil);

    std::vector<std::unique_ptr<OffenesDokument>> dokumente_;
    int32_t zaehler_ = 0;
};

} // namespace Tervan::UI::Larix::Sprachserver
