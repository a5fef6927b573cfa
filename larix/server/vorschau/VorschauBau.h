#pragma once

#include "larix/server/Analysator.h"
#include "larix/vorschau/Abbild.h"

namespace Tervan::UI::Larix::Sprachserver {

/// What the host of a preview is to show. Without `Eigene` it could not be built, and `Fehler` says why.
struct Bauergebnis {
    using Seiten = std::map<std::u16string, Ref<CSharp::SyntaxTree>>; // translated, by class
    using Klassen = std::vector<Designer::Protokoll::Abbild::Klasse>;

    Ref<CSharp::SyntaxTree> Eigene; // the page itself
    std::shared_ptr<const Seiten>
        Andere; // the same object as long as none of them has changed, like the next
    std::shared_ptr<const Klassen> NurInCs;
    std::u16string Klasse;
    std::vector<std::u16string> Abhaengigkeiten; // full paths
    std::u16string Fehler;
    std::u16string Hinweis; // what is wrong though there is something to show

    /// What a host lacks that has got `bekannt`, or nothing yet.
    Designer::Protokoll::Abbild FuerHost(const Bauergebnis* bekannt) const;
};

/// Builds the preview of one document. As long as nothing has changed, the result is the very same object.
class VorschauBau {
public:
    using Ergebnis = std::shared_ptr<const Bauergebnis>;
    Ergebnis Baue(const DokumentAnalyse& analyse, Analysator& analysator, const CancellationToken& abbruch);

private:
    using Baum = Ref<CSharp::SyntaxTree>;
    struct Uebersetzt {
        Larix::Eingabe Eingabe;
        Ref<CSharp::Compilation> Kompilation;
        bool Gezeigt; // with marks that lead back to the markup
        Baum Quelle;  // null when there is no C# text
    };
    /// The rest of the project, which seldom changes while somebody types.
    struct Umgebung {
        Ref<CSharp::Compilation> Kompilation;
        std::u16string Klasse; // of the page itself
        std::vector<std::u16string> Codefehler;
        std::shared_ptr<const Bauergebnis::Klassen> NurInCs;

        EquatableArray<Woerterbuch> Tabellen;
        std::vector<int32_t> Stand;
        std::shared_ptr<const Bauergebnis::Seiten> Seiten;
        std::u16string Doppelte; // two pages that are one class
        std::vector<std::u16string> Seitenfehler;
    };

    Baum HoleBaum(const std::u16string& pfad, const Larix::Eingabe& eingabe,
                  const Ref<CSharp::Compilation>& kompilation, bool gezeigt,
                  const CSharp::ParseOptions& optionen, const CancellationToken& abbruch);
    void FolgeCode(const Ref<CSharp::Compilation>& kompilation, const std::u16string& klasse,
                   const std::u16string& einstieg, const CSharp::ParseOptions& optionen);
    void FolgeSeiten(const DokumentAnalyse& analyse, Analysator& analysator,
                     const CSharp::ParseOptions& optionen, const CancellationToken& abbruch);
    static std::vector<std::u16string> Abhaengigkeiten(const ProjektInfo& info);
    static std::vector<std::u16string> Fehler(const std::vector<CSharp::Diagnostic>& meldungen);
    static std::u16string Beschreibe(const CSharp::Diagnostic& meldung);

    std::unordered_map<std::u16string, Uebersetzt> uebersetzte_; // by path
    Umgebung umgebung_;
    Ergebnis letztes_;
};

} // namespace Tervan::UI::Larix::Sprachserver
