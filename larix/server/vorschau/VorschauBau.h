#pragma once

#include "larix/server/Analysator.h"
#include "larix/vorschau/Abbild.h"

namespace Tervan::UI::Larix::Sprachserver {

/// What the host of a preview is to show. Without `Assembly` it could not be built, and `Fehler` says why.
struct Bauergebnis {
    std::optional<std::vector<uint8_t>> Assembly; // what stands for it: see Abbild
    std::u16string Klasse;
    std::vector<std::u16string> Abhaengigkeiten; // full paths
    std::u16string Fehler;
    std::u16string Hinweis; // what is wrong though there is something to show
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
    struct Letztes {
        std::vector<Baum> Baeume;
        Ref<CSharp::Compilation> Kompilation;
        std::u16string Klasse;
        VorschauBau::Ergebnis Bau;
    };

    Baum HoleBaum(const std::u16string& pfad, const Larix::Eingabe& eingabe,
                  const Ref<CSharp::Compilation>& kompilation, bool gezeigt,
                  const CSharp::ParseOptions& optionen, const CancellationToken& abbruch);
    std::vector<Baum> HoleBaeume(const DokumentAnalyse& analyse, Analysator& analysator,
                                 const CSharp::ParseOptions& optionen, std::u16string& doppelte,
                                 const CancellationToken& abbruch);
    void Uebersetze(const std::vector<Baum>& seiten, const CSharp::Compilation& kompilation,
                    Bauergebnis& ergebnis) const;
    static std::vector<std::u16string> Abhaengigkeiten(const ProjektInfo& info);
    static std::u16string Beschreibe(const CSharp::Diagnostic& meldung);

    std::unordered_map<std::u16string, Uebersetzt> uebersetzte_; // by path
    Letztes letztes_;
    Ref<CSharp::Compilation> klassenVon_;
    std::vector<Designer::Protokoll::Abbild::Klasse> klassen_;
};

} // namespace Tervan::UI::Larix::Sprachserver
