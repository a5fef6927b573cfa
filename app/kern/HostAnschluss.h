#pragma once

#include "app/kern/BefehlsRegister.h"
#include "app/kern/IStudioOberflaeche.h"
#include "app/protokoll/HostProtokoll.h"
#include "app/protokoll/Manifest.h"
#include "app/protokoll/Sprachmeldungen.h"
#include "app/protokoll/WennAusdruck.h"
#include "basis/prozesse/Prozess.h"
#include "global/jsonrpc/RpcGegenstelle.h"

#include <set>

namespace Tervan::Studio {

/// The extension host: the program in which the extensions live. When it dies it is started again, with
/// everything that was active, until it has died three times within a minute.
///
/// Any thread may ask. Requests wait while the host starts; notifications are lost then. Events come on
/// threads of the connection.
class HostAnschluss : public Objekt {
public:
    /// Handlers of the host's commands run on the thread that makes this object.
    HostAnschluss(std::u16string hostPfad, std::shared_ptr<IStudioOberflaeche> ui,
                  Ref<BefehlsRegister> befehle, std::function<int64_t()> uhr = JetztMs);

    // Who answers the host. Set before the start; what is empty gives an empty answer.
    std::function<Aufgabe<Wahltext>(SprachStartParameter)> SprachStarten; ///< why it didn't start, or nothing
    std::function<Aufgabe<Json>(SprachFrageParameter, CancellationToken)> SprachFragen;
    std::function<void(SprachMeldungParameter)> SprachMelden;
    std::function<Aufgabe<Wahltext>(OeffnenParameter)> AnsichtOeffnen; ///< the new instance
    std::function<Wahltext(const std::u16string& schluessel)> EinstellungLesen;

    Ereignis<int32_t> Neugestartet;                    ///< how often by now
    Ereignis<const std::u16string&> AufgabenGeaendert; ///< the extension
    Ereignis<> SchalterGeaendert;                      ///< with which sources are compiled
    Ereignis<const std::u16string&> Aktiviert;         ///< the extension
    Ereignis<const DatenParameter&> DatenGesetzt;
    Ereignis<const std::u16string&, const Kontextwert&> KontextGesetzt;
    Ereignis<> HostAngehalten;

    // Life -------------------------------------------------------------------

    /// Ends when the host knows the extensions. To be called once.
    Aufgabe<> StarteAsync(std::vector<Manifest> erweiterungen, std::u16string arbeitsordner);
    /// Ends when the program has ended; after five seconds it is killed.
    Aufgabe<> DisposeAsync();
    /// For good, after too many crashes.
    bool IstAngehalten() const;

    // Requests: they fail with a JsonRpcFehler when the host can't answer ----------

    bool IstAktiv(std::u16string_view erweiterung) const;
    /// False after a crash, until all extensions are back that were active.
    bool IstVollstaendig() const;
    Aufgabe<Ergebnis> AktiviereAsync(std::u16string erweiterung);
    /// Fails with the reason when the command fails.
    Aufgabe<> FuehreAusAsync(std::u16string befehl, std::vector<std::u16string> argumente,
                             CancellationToken abbruch = {});
    /// Of one extension or of all. What is unusable is left out and named in `fehler`, which has to live as
    /// long as the request.
    Aufgabe<std::vector<AufgabenEintrag>> AufgabenAsync(std::vector<std::u16string>& fehler,
                                                        Wahltext erweiterung = {},
                                                        CancellationToken abbruch = {});
    Aufgabe<std::vector<StartprofilEintrag>> StartprofileAsync(std::vector<std::u16string>& fehler,
                                                               Wahltext erweiterung = {},
                                                               CancellationToken abbruch = {});
    /// Always with a start or a reason.
    Aufgabe<DebugAdapterErgebnis> DebugAdapterAsync(std::u16string erweiterung,
                                                    DebugKonfiguration konfiguration,
                                                    CancellationToken abbruch = {});
    Aufgabe<std::vector<BaumKnoten>> KinderAsync(std::u16string ansicht, Wahltext knoten,
                                                 CancellationToken abbruch = {});
    /// Nothing while there is no host.
    Aufgabe<std::optional<InhaltErgebnis>> InhaltAsync(std::u16string ansicht, std::u16string instanz,
                                                       Wahltext argument, CancellationToken abbruch = {});

    // Notifications ------------------------------------------------------------

    void MeldeEingabe(const DatenParameter& parameter) { Melde(u"ansicht/eingabe", parameter); }
    void MeldeEreignis(const EreignisParameter& parameter) { Melde(u"ansicht/ereignis", parameter); }
    void MeldeGeschlossen(const std::u16string& instanz) {
        Melde(u"ansicht/geschlossen", InstanzParameter{instanz});
    }
    /// Begins its server anew; false while there is no host that could.
    bool StarteServerNeu(const std::u16string& sprache) {
        const Gegenstelle gegenstelle = Verbundene();
        if (gegenstelle)
            gegenstelle->Melde(u"sprache/neuStarten", SprachwahlParameter{sprache});
        return gegenstelle != nullptr;
    }
    void MeldeSprachZustand(const SprachZustandParameter& parameter) { Melde(u"sprache/zustand", parameter); }
    /// Waits for a host that is behind: a language server may talk without end.
    void MeldeSprachMeldung(const SprachMeldungParameter& parameter) {
        if (Gegenstelle gegenstelle = Verbundene()) {
            gegenstelle->WarteAufPlatz();
            gegenstelle->Melde(u"sprache/gemeldet", parameter);
        }
    }
    /// An empty text stands for no folder. A host that starts later gets it, too.
    void MeldeArbeitsordner(const std::u16string& ordner);
    /// The folder whose own settings may start programs and write files; empty for none.
    void SetzeVertrauten(const std::u16string& ordner);
    /// Whether that is the open one.
    bool IstVertraut() const;

private:
    using Gegenstelle = Ref<Global::RpcGegenstelle>;
    using Verbindung = Aufgabenquelle<Gegenstelle>;

    Aufgabe<> StarteHost(Verbindung verbindung);
    Ref<Prozess> StarteProzess();
    void BeiTrennung(const Gegenstelle& gegenstelle);
    bool ZaehleAbsturz();
    void HalteAn(const Verbindung& verbindung);
    Aufgabe<bool> Versuche(Verbindung verbindung, bool nachAbsturz);
    Aufgabe<> StarteNeu(Verbindung verbindung);
    Aufgabe<> AktiviereWieder(Gegenstelle gegenstelle);
    bool IstBeendet() const;
    ArbeitsbereichParameter Bereich() const; // under the lock
    Aufgabe<std::optional<Ergebnis>> AktiviereUeber(Gegenstelle gegenstelle, std::u16string erweiterung);
    void Notiere(std::u16string_view text);

    Aufgabe<Gegenstelle> VerbindungAsync() const;
    Gegenstelle Verbundene() const;
    template <typename T>
    void Melde(std::u16string_view methode, const T& parameter) {
        if (Gegenstelle gegenstelle = Verbundene())
            gegenstelle->Melde(methode, parameter);
    }

    // What the host asks and tells
    void Behandle(Global::RpcGegenstelle& gegenstelle);
    Aufgabe<TextErgebnis> BeiSpracheStarten(SprachStartParameter parameter, CancellationToken);
    Aufgabe<JsonErgebnis> BeiSpracheFragen(SprachFrageParameter parameter, CancellationToken abbruch);
    Aufgabe<TextErgebnis> BeiEinstellungLesen(EinstellungParameter parameter, CancellationToken);
    Aufgabe<TextErgebnis> BeiMeldungZeigen(MeldungParameter parameter, CancellationToken);
    Aufgabe<TextErgebnis> BeiOrdnerWaehlen(FrageParameter parameter, CancellationToken);
    Aufgabe<TextErgebnis> BeiEingabeFrage(FrageParameter parameter, CancellationToken);
    Aufgabe<TextErgebnis> BeiAnsichtOeffnen(OeffnenParameter parameter, CancellationToken);
    Aufgabe<Ergebnis> BeiIdeBefehl(BefehlParameter parameter, CancellationToken);
    void BeiKontextSetzen(KontextParameter parameter);

    const std::u16string hostPfad_;
    const std::shared_ptr<IStudioOberflaeche> ui_;
    const Ref<BefehlsRegister> befehle_;
    const std::function<int64_t()> uhr_;
    const std::shared_ptr<SynchronizationContext> heimat_ = SynchronizationContext::Aktuell();

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    Verbindung verbindung_;     // the current one, or the one that everybody waits for
    Gegenstelle gegenstelle_;   // null while there is none that knows the extensions
    Ref<Prozess> prozess_;
    std::vector<Manifest> erweiterungen_;
    std::u16string arbeitsordner_, vertrauter_;
    std::set<std::u16string, std::less<>> aktive_;
    std::set<std::u16string> wiederzubelebende_; // were active when a host died
    std::vector<int64_t> abstuerze_;
    int32_t neustarts_ = 0;
    bool beendet_ = false;
    bool angehalten_ = false;
};

} // namespace Tervan::Studio
