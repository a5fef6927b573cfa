#pragma once

#include "app/kern/LspDokument.h"
#include "app/protokoll/Sprachmeldungen.h"
#include "basis/aufgaben/Aufgabensperre.h"
#include "global/jsonrpc/RpcGegenstelle.h"
#include "global/lsp/LspLeser.h"

namespace Tervan::Studio {

/// Speaks with one running language server. What the server can't do, or fails to do, is answered with
/// nothing; only the start tells why it failed. Any thread may call it. For a new process there is a new one.
class LspKunde final : public Objekt {
public:
    using Position = Global::Lsp::Position;

    LspKunde(Ref<Global::RpcGegenstelle> rpc, std::u16string sprache)
        : Sprache(std::move(sprache)), rpc_(std::move(rpc)) {}

    const std::u16string Sprache;
    /// Nothing before the server has answered.
    Global::Lsp::ServerFaehigkeiten Faehigkeiten() const;

    // Life -------------------------------------------------------------------

    Aufgabe<> InitialisiereAsync(SprachStartParameter start, std::u16string arbeitsordner,
                                 CancellationToken abbruch);
    /// What the user or the folder sets has changed: servers ask for it again.
    void MeldeEinstellungen();
    /// Takes leave of the server; somebody else ends the process.
    Aufgabe<> StoppeAsync(CancellationToken abbruch);

    // Documents ----------------------------------------------------------------

    /// The folder from which the server would read beside the document what nobody trusts, as if it were the
    /// open one; mostly empty.
    std::u16string LiestFremdes(const LspDokument& dokument) const;
    /// It hears nothing of such a document, and no more of one that has become such.
    void Geoeffnet(LspDokument& dokument);
    /// Sends all changes since the last time; false if there were none, or if the server doesn't have the
    /// document.
    bool Geaendert(LspDokument& dokument);
    void Gespeichert(LspDokument& dokument);
    void Geschlossen(LspDokument& dokument);

    // Questions ----------------------------------------------------------------

    Aufgabe<std::optional<Global::Lsp::Vorschlagsliste>>
    VorschlaegeAsync(std::u16string uri, Position stelle, Global::Lsp::CompletionContext anlass,
                     CancellationToken abbruch);
    Aufgabe<std::optional<Global::Lsp::Diagnosenliste>> DiagnosenAbrufenAsync(std::u16string uri,
                                                                              CancellationToken abbruch);
    Aufgabe<std::optional<Global::Lsp::LspSignaturHilfe>> SignaturenAsync(std::u16string uri, Position stelle,
                                                                          CancellationToken abbruch);
    Aufgabe<std::optional<std::u16string>> HoverAsync(std::u16string uri, Position stelle,
                                                      CancellationToken abbruch);
    Aufgabe<std::optional<std::vector<Global::Lsp::Location>>>
    DefinitionAsync(std::u16string uri, Position stelle, CancellationToken abbruch);
    /// Whether there is something to rename. The server's refusals come out, here and below.
    Aufgabe<bool> LaesstUmbenennenAsync(std::u16string uri, Position stelle, CancellationToken abbruch);
    Aufgabe<std::optional<Global::Lsp::LspBearbeitung>>
    UmbenennenAsync(std::u16string uri, Position stelle, std::u16string neuerName, CancellationToken abbruch);
    /// Nothing when the server doesn't know how to.
    Aufgabe<std::optional<std::vector<Global::Lsp::TextEdit>>>
    FormatierenAsync(std::u16string uri, int32_t tabBreite, bool leerzeichen, CancellationToken abbruch);
    /// Semantic tokens, five numbers each.
    Aufgabe<std::optional<std::vector<int32_t>>> FarbenAsync(std::u16string uri, CancellationToken abbruch);

    // Whatever else there is -----------------------------------------------------

    void Melde(std::u16string_view methode, const Json& wert);
    /// A question of any kind; the server's error comes out.
    Aufgabe<Json> FrageRohAsync(std::u16string methode, Json wert, CancellationToken abbruch);

private:
    void VertraueEigenem(LspDokument& dokument) const;
    bool SendeAenderungen(LspDokument& dokument, int32_t abgleich);
    /// What the server answers, if it does.
    static Aufgabe<std::optional<Json>> FrageAsync(Ref<Global::RpcGegenstelle> rpc, bool erlaubt,
                                                   std::u16string methode, Json parameter,
                                                   CancellationToken abbruch);

    const Ref<Global::RpcGegenstelle> rpc_;
    Aufgabensperre farbplaetze_{8}; // for who opens a hundred files: servers refuse so many questions at once
    mutable std::mutex sperre_;     // guards what follows
    Json einstellungen_;            // that came with the start
    std::u16string arbeitsordner_;
    bool liestEinstellungen_ = false, suchtBaudaten_ = false; // clangd, above each document
    Global::Lsp::ServerFaehigkeiten faehigkeiten_;
};

} // namespace Tervan::Studio
