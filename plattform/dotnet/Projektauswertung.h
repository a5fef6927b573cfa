#pragma once

#include "basis/json/Json.h"
#include "plattform/dotnet/Dateimuster.h"
#include "plattform/dotnet/Projektwerte.h"
#include "plattform/dotnet/XmlElement.h"

#include <deque>
#include <memory>
#include <optional>
#include <set>

namespace Tervan::Dotnet {

/// Evaluates a project in SDK style as MSBuild does, but runs nothing: properties, conditions, imports,
/// files. Unmoeglich comes out where an answer would need more.
class Projektauswertung {
public:
    /// `bibliotheken` is the folder with the C# texts of the libraries that are known without an SDK. `feste`
    /// are properties of the command line.
    Projektauswertung(std::u16string projekt, std::u16string bibliotheken,
                      const std::vector<std::pair<std::u16string, std::u16string>>& feste = {},
                      std::shared_ptr<Aufwand> aufwand = std::make_shared<Aufwand>());

    std::u16string Wert(std::u16string_view name) const { return werte_.Hole(name); }
    /// `Compile`, `AdditionalFiles`, `ReferencePathWithRefAssemblies` or `ReferenceCopyLocalPaths`, as
    /// MSBuild lists them. Its own `Ungelesen` is what the project refers to and nobody here can read, a
    /// project with the `Grund`.
    Json Posten(std::u16string_view art);

private:
    struct Eintrag {
        std::u16string Name; // a full path for files
        const XmlElement* Element;
    };
    using Eintraege = std::vector<Eintrag>;

    void SetzeVorgaben();
    void SetzeSymbole();

    void LiesDatei(const std::u16string& pfad);
    static void PruefeSdk(std::u16string_view sdk);
    void LiesInhalt(const XmlElement& wurzel, std::u16string_view ordner);
    void LiesWerte(const XmlElement& gruppe, std::u16string_view ordner);
    void LiesEinfuhr(const XmlElement& einfuhr, std::u16string_view ordner);
    void LiesVonOben(std::u16string_view name);

    bool Nimmt(const std::vector<std::u16string>& muster, std::u16string_view name,
               bool (*passt)(std::u16string_view muster, std::u16string_view name) = Passt);
    Eintraege Sammle(std::u16string_view art, Eintraege eintraege = {});
    Eintraege Alle(std::u16string_view muster);
    Eintraege Quellen();
    Eintraege Beilagen();
    std::u16string Einfuhren();
    const Json::Liste& Verweise();
    Json::Liste SucheVerweise();
    Json::Liste Kopien();
    Eintraege Bibliotheken();
    std::optional<std::u16string> Bibliothek(const Eintrag& eintrag) const;
    std::u16string Ergebnis() const;
    template <typename F, typename G>
    void FuerProjekte(std::set<std::u16string>& bekannte, F&& nimm, G&& scheitert);
    void SammleUngelesenes(std::set<std::u16string>& bekannte, Json::Liste& posten);
    void SammleUngebaute(std::u16string_view art, std::set<std::u16string>& bekannte, Json::Liste& posten);

    const std::u16string projekt_, ordner_, bibliotheken_;
    Projektwerte werte_;
    std::deque<XmlElement> dateien_;         // all that were read
    std::vector<const XmlElement*> gruppen_; // of items: those see the last values of all properties
    std::vector<std::u16string> offene_;     // that import each other
    std::set<std::u16string> gelesene_;
    const std::shared_ptr<Aufwand> aufwand_;
    Dateisuche suche_{*aufwand_};
    std::optional<Json::Liste> verweise_;
};

} // namespace Tervan::Dotnet
