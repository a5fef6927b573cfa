#pragma once

#include "app/fenster/Anliegen.h"
#include "app/fenster/StartLeiste.h"
#include "app/kern/AufgabenDienst.h"
#include "app/kern/HostAnschluss.h"

#include <set>

namespace Tervan::Studio::App {

/// Builds, tests and starts programs: runs the tasks and start profiles that extensions offer, with what they
/// write in the output window. Belongs to the main window.
class Aufgabenwerk final : public Objekt {
public:
    Aufgabenwerk(IStudio& studio, Ref<HostAnschluss> host, const Ref<DiagnosenSammlung>& diagnosen);

    const Ref<StartLeiste> Leiste = Neu<StartLeiste>();
    /// A task has ended with some, and the user shall see them.
    Ereignis<> FehlerGefunden;

    /// What is offered may have changed; it is asked for once, in a moment.
    void Plane();
    void OrdnerGewechselt();

    /// Why there is nothing that the command could run; empty if that isn't known, or isn't so.
    std::u16string Hindernis(std::u16string_view befehl) const;
    /// A program that was started has ended. The user hears of it when it has crashed.
    void MeldeAbsturz(std::u16string_view titel, int32_t code);

    /// The user has done nothing since he last wanted something built or started.
    bool BenutzerWartet() const { return wunsch_ && wunsch_->Gilt(); }

    /// The start profile, for the file in front if it runs that; else nothing, and the user knows why.
    std::optional<StartprofilEintrag> HoleProfil();
    /// Runs the task that has to come first, then the program. False if that isn't started, and the user
    /// knows why.
    Aufgabe<bool> StarteOhneDebuggenAsync();
    /// Saves, and runs the task that has to come first. Why the program isn't to be started, or nothing: then
    /// the entry is the one to start, for which the caller waits.
    Aufgabe<std::optional<std::u16string>> FuehreVorherAusAsync(StartprofilEintrag& eintrag,
                                                                CancellationToken abbruch = {});
    /// That task has, the last time.
    bool FandFehler() const { return fandFehler_; }

    /// Everything ends.
    void Beende();

protected:
    void Aufbau() override;

private:
    using Texte = std::vector<std::u16string>;
    using Argumente = IStudio::Argumente;
    using Aufgabenliste = std::optional<std::vector<AufgabenEintrag>>;

    void BieteBefehle();
    void MerkeVorn();
    Aufgabe<> ErstelleEinmalAsync(std::u16string gruppe);
    /// Runs the task of a group, or lets the user choose; without a group among all.
    Aufgabe<> ErstelleAsync(std::u16string gruppe);
    Aufgabe<bool> SpeichereAsync();
    Aufgabe<> FuehreBenannteAusAsync(std::u16string erweiterung, std::u16string id);
    Aufgabe<> WaehleProfilAsync(Argumente argumente);
    void WaehleProfil(std::u16string_view erweiterung, std::u16string_view id);
    /// Cancels the tasks; programs go on.
    void BrecheAufgabenAb();
    void Vergiss(const CancellationTokenSource& abbruch);
    Aufgabe<> AktualisiereAsync();
    Aufgabe<Aufgabenliste> HoleAufgabenAsync(std::optional<std::u16string> erweiterung = {});
    Aufgabe<AufgabenLauf> FuehreAusAsync(StudioAufgabe aufgabe, CancellationTokenSource abbruch = {});
    Aufgabe<std::optional<std::u16string>> NimmGebautesAsync(StartprofilEintrag& eintrag, bool gewuenscht);
    Aufgabe<AufgabenLauf> LaufeAsync(StudioAufgabe aufgabe, std::optional<Aufgabe<AufgabenLauf>> davor,
                                     CancellationTokenSource abbruch);
    Aufgabe<bool> StarteAsync(StartprofilEintrag eintrag);
    void StarteProgramm(const Startprofil& profil);
    Aufgabe<> StarteImTerminalAsync(std::u16string titel, Prozessstart start);
    Aufgabe<> FuehreProgrammAusAsync(StudioAufgabe aufgabe);
    Aufgabe<> LassePruefen();
    void ZeigeKanal(std::u16string_view kanal, const std::u16string& ersteZeile);
    void SetzeKontext(const std::vector<AufgabenEintrag>& aufgaben, bool profile);
    void MeldeFehler(const Texte& fehler);
    void MerkeProfil(const StartprofilEintrag& eintrag);

    IStudio& studio_; // owns this
    const Ref<HostAnschluss> host_;
    const Ref<AufgabenDienst> dienst_;
    std::optional<Anliegen> wunsch_;
    std::vector<CancellationTokenSource> laufende_, programme_;
    std::map<std::u16string, Aufgabe<AufgabenLauf>> bauten_; // the last one in each folder
    std::map<std::u16string, Aufgabe<bool>> starts_;         // that of each profile
    std::map<std::u16string, Aufgabe<>> gruppenlaeufe_;      // that of each group
    std::set<std::u16string> gemeldete_;
    std::map<std::u16string, std::u16string> vorn_; // the last file in front, by extension
    int32_t generation_ = 0, bekannte_ = -1; // the last time that tasks were asked for, and that they came
    bool geplant_ = false, fandFehler_ = false, prueftBald_ = false;
};

} // namespace Tervan::Studio::App
