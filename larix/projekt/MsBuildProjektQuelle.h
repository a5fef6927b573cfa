#pragma once

#include "larix/projekt/ProjektInfo.h"

#include <map>

namespace Tervan::UI::Larix {

/// Asks MSBuild, through the `dotnet` launcher.
///
/// An evaluation takes seconds, and users type meanwhile: who is cancelled leaves it running, and the next
/// call for the same project gets its answer.
class MsBuildProjektQuelle final : public IProjektQuelle {
    TERVAN_KLASSE(MsBuildProjektQuelle, IProjektQuelle, u"Tervan.UI.Larix")
public:
    explicit MsBuildProjektQuelle(std::u16string dotnet) : dotnet_(std::move(dotnet)) {}
    ~MsBuildProjektQuelle() override { Verwirf(); }

    /// The launcher for projects and .dll programs: the one that the environment names or the search path
    /// has, else our own, which does without an SDK.
    static std::u16string DotnetHost();

    Projektantwort Lade(const std::u16string& projektDatei, const CancellationToken& ct) override;
    /// Ends what is still running.
    void Verwirf() override;

private:
    struct Lauf;
    const std::u16string dotnet_;
    std::map<std::u16string, std::shared_ptr<Lauf>> laeufe_; // by project file
};

} // namespace Tervan::UI::Larix
