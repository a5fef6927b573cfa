#pragma once

#include "app/kern/DiagnosenSammlung.h"
#include "app/protokoll/HostProtokoll.h"
#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"

#include <set>

namespace Tervan::Studio {

/// How a task ended.
struct AufgabenLauf {
    std::optional<int32_t> Code; ///< nothing when it could not be started
    bool Abgebrochen = false;
    int32_t Fehler = 0, Warnungen = 0; ///< that its patterns found
    bool SchalterNeu =
        false; ///< it has shown how sources are compiled, and language servers didn't know that
    TERVAN_VERBUND(AufgabenLauf, Code, Abgebrochen, Fehler, Warnungen, SchalterNeu)

    bool Erfolgreich() const { return Code == 0 && !Abgebrochen; }
};

/// Where the output of a task goes. Called from several threads at once.
class IAufgabenAusgabe {
public:
    virtual ~IAufgabenAusgabe() = default;
    virtual void Zeile(std::u16string_view text) = 0;
    /// Only for tasks that could not be started.
    virtual void Fertig(const AufgabenLauf&) {}
};

/// Runs tasks and collects the errors that they report. Any thread may use it.
class AufgabenDienst final : public Objekt {
public:
    AufgabenDienst(Ref<DiagnosenSammlung> diagnosen, std::function<std::u16string()> arbeitsordner,
                   std::function<int64_t()> uhr = JetztMs);

    /// Ends with the program; what it started and left behind may write for two more seconds.
    Aufgabe<AufgabenLauf> FuehreAusAsync(StudioAufgabe aufgabe, std::shared_ptr<IAufgabenAusgabe> ausgabe,
                                         CancellationToken abbruch = {});

    /// Kills every run of the task.
    void Breche(std::u16string_view id);
    void BrecheAlle();
    /// What tasks have found up to now, and what those that still run will find.
    void VergissFunde();
    /// Nobody could renew what others than these have found.
    void BehalteFunde(const std::vector<AufgabenEintrag>& aufgaben);

private:
    struct Lauf;
    void Breche(std::function<bool(const Lauf&)> welche);

    const Ref<DiagnosenSammlung> diagnosen_;
    const std::function<std::u16string()> arbeitsordner_;
    const std::function<int64_t()> uhr_;
    std::mutex sperre_;
    std::vector<Ref<Lauf>> laeufe_;
    std::set<std::u16string> quellen_; // of what was found
};

} // namespace Tervan::Studio
