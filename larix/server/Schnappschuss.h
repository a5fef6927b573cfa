#pragma once

#include "global/lsp/Lsp.h"
#include "larix/dokument/Dokument.h"
#include "larix/server/XmlZerleger.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace Lsp = Global::Lsp;

/// A document as it was at one moment. Places are offsets in the text, lines and characters of the protocol,
/// or those of the markup reader, which knows more line ends. What lies beyond the text counts as the nearest
/// place in it. Belongs to one thread.
class Schnappschuss {
public:
    Schnappschuss(std::u16string text, int32_t version, int32_t aenderungsnummer)
        : Text(std::move(text)), Version(version), Aenderungsnummer(aenderungsnummer) {}

    const std::u16string Text;
    const int32_t Version;
    const int32_t Aenderungsnummer;

    const std::vector<Stueck>& Stuecke() const {
        return stuecke_.empty() ? stuecke_ = XmlZerleger::Zerlege(Text) : stuecke_;
    }

    Lsp::Position Position(size_t offset) const;
    size_t Offset(Lsp::Position position) const;
    size_t Offset(Larix::Ort ort) const;
    Larix::Ort Ort(size_t offset) const;

    Lsp::Range Bereich(size_t von, size_t bis) const { return {Position(von), Position(std::max(von, bis))}; }
    Lsp::Range Bereich(Larix::Ort ort, int32_t laenge) const;

private:
    using Anfaenge = std::vector<size_t>;
    Anfaenge Suche(bool mitTrennern) const;
    const Anfaenge& Zeilen() const { return zeilen_.empty() ? zeilen_ = Suche(false) : zeilen_; }
    const Anfaenge& OrtZeilen() const { return ortZeilen_.empty() ? ortZeilen_ = Suche(true) : ortZeilen_; }
    size_t Ende(const Anfaenge& anfaenge, size_t zeile, std::u16string_view umbrueche) const;

    mutable Anfaenge zeilen_, ortZeilen_; // made when somebody asks
    mutable std::vector<Stueck> stuecke_;
};

} // namespace Tervan::UI::Larix::Sprachserver
