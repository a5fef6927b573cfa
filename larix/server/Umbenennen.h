#pragma once

#include "global/lsp/LspServer.h"
#include "larix/server/Analysator.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Gives a new name to an x:Name or to the key of a resource, wherever it is used: in markup, and in the C#
/// sources that use the fields made of them.
class Umbenennen {
public:
    static std::optional<Lsp::PrepareRenameResult> Vorbereiten(const Sicht& sicht);
    /// `quellen` are the C# sources that the client has open. Fails with a JsonRpcFehler that says why not.
    static Lsp::WorkspaceEdit Ausfuehren(const Sicht& sicht, std::u16string_view neuerName,
                                         Analysator& analysator, const Dokumentablage& quellen,
                                         const CancellationToken& abbruch);

    static constexpr size_t MaxDateien = 5000;

private:
    Umbenennen(const Sicht& sicht, const Fund& fund, std::u16string neu, Analysator& analysator,
               const Dokumentablage& quellen, const CancellationToken& abbruch)
        : analyse_(*sicht.Analyse), fund_(fund), neu_(std::move(neu)), analysator_(analysator),
          quellen_(quellen), abbruch_(abbruch) {}

    void Name();
    void Schluessel();
    void PruefeVerdeckung(const DokumentAnalyse& analyse) const;
    void VerweiseAnderer(const DokumentAnalyse& erklaerende);
    std::vector<std::u16string> Dateien() const;
    void PruefeKlasse(const DokumentAnalyse& analyse, std::u16string_view klasse) const;
    bool Kollidiert(std::u16string_view klasse) const;
    void Neu(const DokumentAnalyse& analyse, const Fund& fund);
    void NeuInCSharp(const DokumentAnalyse& analyse, std::u16string_view verschachtelt);

    const DokumentAnalyse& analyse_;
    const Fund& fund_;
    const std::u16string neu_;
    Analysator& analysator_;
    const Dokumentablage& quellen_;
    const CancellationToken& abbruch_;
    Lsp::WorkspaceEdit edit_;
};

} // namespace Tervan::UI::Larix::Sprachserver
