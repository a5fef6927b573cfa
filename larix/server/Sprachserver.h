#pragma once

#include "global/lsp/LspServer.h"
#include "larix/server/Analysator.h"
#include "larix/server/Verbindung.h"
#include "larix/server/vorschau/Vorschauen.h"
#include "plattform/csharp/Aufwand.h"

namespace Tervan::UI::Larix::Sprachserver {

/// Paths that the client may set in place of the server's own.
struct VorschauOptionen {
    std::u16string Pfad;   // the host of the preview
    std::u16string Dotnet; // the launcher that runs it
};

/// The server for one client, from "initialize" to "exit". It owns all that the features need.
class Sprachserver {
public:
    /// Without a source, projects are evaluated by `dotnet`.
    Sprachserver(Ref<Strom> ein, Ref<Strom> aus, RpcOptionen optionen = {},
                 Ref<IProjektQuelle> projekte = {});

    /// Until the client takes its leave; the exit code of the program.
    int32_t Lauf() {
        const CSharp::Aufwand jeFrage(CSharp::Aufwand::JeFrage);
        return verbindung_.Lauf();
    }

private:
    using Abbruch = const CancellationToken&;

    // Sprachserver.cpp: life
    Json Initialisiere(const Json& parameter);
    void BeobachteDateien();
    static Lsp::ServerCapabilities Faehigkeiten();
    static std::u16string GueltigerPfad(const Json& pfad, std::initializer_list<std::u16string_view> erlaubt);
    void DateienGeaendert(const Lsp::DidChangeWatchedFilesParams& parameter);
    void Geaendert(Json parameter);
    Dokumentablage& Ablage(std::u16string_view uri);
    void Leerlauf(Abbruch abbruch);
    void Veroeffentliche(const std::u16string& uri, Abbruch abbruch);
    void Veroeffentliche(const DokumentAnalyse& analyse, std::optional<int32_t> version);
    void Widerrufe(const std::u16string& uri);
    void PruefeGeschlossene(Abbruch abbruch);

    // Sprachserver_anfragen.cpp: the methods that it answers
    void MeldeDokumenteAn();
    void MeldeAnfragenAn();
    void MeldeVorschauAn();
    Designer::ProzessKanal::Antwort StarteVorschau() const;
    /// A request about a place in a document; null where there is no such document.
    void Stelle(std::u16string methode, std::function<Json(const Sicht&, Abbruch)> behandler);

    struct Veroeffentlicht {
        std::u16string Uri;
        std::vector<Lsp::Diagnostic> Meldungen;
        std::optional<int32_t> Version; // none of a page that isn't open
    };
    /// What a page that isn't open was checked with, and all of a project.
    struct Geprueft {
        Larix::Eingabe Eingabe;
        Ref<CSharp::Compilation> Kompilation;
    };
    struct Durchgesehen {
        Ref<CSharp::Compilation> Kompilation;
        EquatableArray<Woerterbuch> Tabellen;
        int32_t Dateistand = 0;
        std::vector<std::u16string> Offene;
        bool operator==(const Durchgesehen&) const = default;
    };
    std::map<std::u16string, Geprueft> geschlossene_;            // by path
    std::map<std::u16string, Durchgesehen> durchgesehene_;       // by project file
    std::map<std::u16string, Veroeffentlicht> veroeffentlichte_; // by Dateiuri::Schluessel
    Dokumentablage dokumente_;                                   // pages
    Dokumentablage quellen_; // in C#, which others understand better: only renaming concerns them
    Verbindung verbindung_;
    Arbeitsbereich bereich_;
    Analysator analysator_{dokumente_, bereich_};
    VorschauOptionen vorschau_;
    Vorschauen vorschauen_{analysator_, [this] { return StarteVorschau(); }};
    bool mitSchnipseln_ = false; // the client knows snippets
    bool beobachtet_ = false;    // it can tell of changed files
};

} // namespace Tervan::UI::Larix::Sprachserver
