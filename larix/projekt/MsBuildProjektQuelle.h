#pragma once

#include "larix/projekt/ProjektInfo.h"

#include <map>
#include <set>

namespace Tervan::UI::Larix {

/// Asks MSBuild, through the `dotnet` launcher.
///
/// An evaluation takes seconds, and users type meanwhile: who is cancelled leaves it running, and the next
/// call for the same project gets its answer.
class MsBuildProjektQuelle final : public IProjektQuelle {
    TERVAN_KLASSE(MsBuildProjektQuelle, IProjektQuelle, u"Tervan.UI.Larix")
public:
    /// MSBuild runs what a project says. Until the user has agreed, `harmlos` answers, if there is one.
    explicit MsBuildProjektQuelle(std::u16string dotnet, std::u16string harmlos = {})
        : dotnet_(std::move(dotnet)), harmlos_(harmlos.empty() ? dotnet_ : std::move(harmlos)) {}
    ~MsBuildProjektQuelle() override { Verwirf(); }

    /// The launcher for projects and .dll programs: the one that the environment names or the search path
    /// has, else our own, which does without an SDK.
    static std::u16string DotnetHost();
    /// Our own; it runs nothing of a project.
    static std::u16string EigenerHost();

    Projektantwort Lade(const std::u16string& projektDatei, const CancellationToken& ct) override;
    /// Ends what is still running.
    void Verwirf() override;
    bool Erlaube(const std::u16string& projektDatei, bool erlaubt) override;

private:
    struct Lauf;
    const std::u16string dotnet_, harmlos_;
    std::set<std::u16string> erlaubte_;
    std::map<std::u16string, std::shared_ptr<Lauf>> laeufe_; // by project file
};

} // namespace Tervan::UI::Larix
