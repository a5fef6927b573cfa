#pragma once

#include "app/debuggen/Haltepunktabgleich.h"
#include "app/protokoll/DebugGrenzen.h"
#include "basis/prozesse/Prozess.h"

#include <set>

namespace Tervan::Studio {

class DebugDienst;

/// A frame of the call stack. Lines and columns count from 0.
struct DebugRahmen {
    int32_t Id = 0;
    std::u16string Name;
    std::optional<std::u16string> Datei;  ///< of this machine
    std::optional<int32_t> Quellreferenz; ///< of a text that only the adapter has
    std::optional<std::u16string> Quellname;
    int32_t Zeile = 0, Spalte = 0;
    TERVAN_VERBUND(DebugRahmen, Id, Name, Datei, Quellreferenz, Quellname, Zeile, Spalte)
};

/// A value, or why there is none.
struct DebugAuswertung {
    std::optional<Global::Dap::DapVariable> Wert;
    std::optional<std::u16string> Fehler;
    TERVAN_VERBUND(DebugAuswertung, Wert, Fehler)
};

enum class Sitzungszustand : int32_t { Beendet, Startet, Laeuft, Angehalten, Endet };

/// One program under one debug adapter, from the first greeting to the end of both. Any thread may call.
/// Adapters are strangers: whatever they do, no call here fails for it, and an end comes to its end.
class DebugSitzung final : public Objekt {
public:
    using DapVariable = Global::Dap::DapVariable;
    using Wahltext = std::optional<std::u16string>;
    using Wahlzahl = std::optional<int32_t>;

    /// Without a process when somebody else has started the adapter.
    DebugSitzung(Ref<DebugDienst> dienst, std::u16string name, DebugKonfiguration konfiguration,
                 DebugAdapterStart start, Ref<Global::Dap::DapGegenstelle> adapter, Ref<Prozess> prozess,
                 const Ref<DebugSitzung>& eltern, Ref<Zeilenverlaeufe> verlaeufe = nullptr);

    const std::u16string Name;
    const DebugKonfiguration Konfiguration;
    const DebugAdapterStart AdapterStart;

    /// On the thread of the change.
    Ereignis<DebugSitzung&> Geaendert;

    // Life -------------------------------------------------------------------------------

    /// To be called once. Nothing, or why it didn't start; then it still has to be ended.
    Aufgabe<Wahltext> StarteAsync(CancellationToken abbruch = {}) { return Starte(this, std::move(abbruch)); }
    /// Ends when the adapter has. Without order when that is gone already; then `meldung` tells the user.
    Aufgabe<> EndeAsync(bool ordentlich = true, std::u16string meldung = {});
    /// Its end has begun, or is over.
    bool Endet() const { return endet_; }
    /// The child ends with this one. False when that has begun.
    bool FuegeKind(Ref<DebugSitzung> kind);
    /// Those of one file, or of all for an empty text, as far as they have changed.
    void SendeHaltepunkte(const std::u16string& datei);

    // State ------------------------------------------------------------------------------

    Sitzungszustand Zustand() const;
    bool IstAngehalten() const { return Zustand() == Sitzungszustand::Angehalten; }
    /// Nothing before the adapter has answered.
    Global::Dap::DapFaehigkeiten Faehigkeiten() const;
    /// The last one; stays when the program goes on.
    std::optional<Global::Dap::DapHalt> Halt() const;
    /// That stopped last.
    Wahlzahl Thread() const;
    /// Grows whenever the program goes on: what was asked before is worth nothing then.
    int32_t Laufnummer() const { return laufnummer_; }
    /// Grows with every stop.
    int32_t Haltnummer() const { return haltnummer_; }

    // Questions about the present stop; no answer when the program has gone on ---------------

    Aufgabe<std::vector<Global::Dap::DapThread>> ThreadsAsync(CancellationToken abbruch = {}) {
        return HoleThreads(this, std::move(abbruch));
    }
    /// Of the thread that stopped last, if none is named.
    Aufgabe<std::vector<DebugRahmen>> RahmenAsync(Wahlzahl thread, int32_t anfang, int32_t anzahl,
                                                  CancellationToken abbruch = {}) {
        return HoleRahmen(this, thread, anfang, anzahl, std::move(abbruch));
    }
    Aufgabe<std::vector<Global::Dap::DapBereich>> BereicheAsync(int32_t rahmen,
                                                                CancellationToken abbruch = {}) {
        return HoleBereiche(this, rahmen, std::move(abbruch));
    }
    /// What a scope or a variable holds. (0, 0) stands for everything.
    Aufgabe<std::vector<DapVariable>> VariablenAsync(int32_t referenz, int32_t anfang, int32_t anzahl,
                                                     CancellationToken abbruch = {}) {
        return HoleVariablen(this, referenz, anfang, anzahl, std::move(abbruch));
    }
    /// For "hover", "watch" or "repl".
    Aufgabe<DebugAuswertung> AuswertenAsync(std::u16string ausdruck, Wahlzahl rahmen, std::u16string kontext,
                                            CancellationToken abbruch = {});
    /// `referenz` is that of what holds the variable.
    Aufgabe<DebugAuswertung> SetzeVariableAsync(int32_t referenz, std::u16string name, std::u16string wert,
                                                CancellationToken abbruch = {});
    /// A text that only the adapter has.
    Aufgabe<Wahltext> QuelleAsync(int32_t referenz, CancellationToken abbruch = {}) {
        return HoleQuelle(this, referenz, std::move(abbruch));
    }
    /// What the adapter knows of the fault that stopped the program.
    Aufgabe<Wahltext> AusnahmeAsync() { return HoleAusnahme(this); }

    // Running ------------------------------------------------------------------------------

    Aufgabe<> AnhaltenAsync() { return HalteAn(this); }
    /// "continue", "next", "stepIn" or "stepOut".
    Aufgabe<> LaufeAsync(std::u16string befehl) { return Laufe(this, std::move(befehl)); }

    /// A path as adapters send it; nothing for what is no file of this machine.
    static Wahltext Pfad(const Wahltext& text);

private:
    using Selbst = Ref<DebugSitzung>;

    // Life
    static Aufgabe<Wahltext> Starte(Selbst ich, CancellationToken abbruch);
    static Aufgabe<> Begruesse(Selbst ich, CancellationToken abbruch);
    static Aufgabe<> Wache(Selbst ich, CancellationTokenSource start);
    static Aufgabe<> Konfiguriere(Selbst ich);
    static Aufgabe<> Ende(Selbst ich, bool ordentlich, std::u16string meldung);
    static Aufgabe<bool> Verabschiede(Selbst ich);
    void BeendeProzesse(int64_t frist);
    void Melde();
    void SchreibeZeile(std::u16string_view text) const;
    bool Lebt() const { return zustand_ != Sitzungszustand::Endet && zustand_ != Sitzungszustand::Beendet; }

    // What the adapter tells and wants
    void MeldeAn();
    void BeiInitialisiert(const Json&);
    void BeiHalt(const Json& inhalt);
    void BeiFortsetzung(const Json&) { Fortsetzen(); }
    void BeiAusgabe(const Json& inhalt);
    void BeiSitzungsende(const Json& inhalt);
    void BeiProgrammende(const Json& inhalt);
    void BeiHaltepunkt(const Json& inhalt);
    void BeiKindprozess(const Json& inhalt);
    static Aufgabe<Json> StarteImTerminal(Selbst ich, Json argumente);
    static Aufgabe<Json> StarteKind(Selbst ich, Json argumente);
    void MerkeProgramm(int32_t id);

    // Questions
    static Aufgabe<std::optional<Json>> Frage(Selbst ich, std::u16string befehl, Json argumente = {},
                                              CancellationToken abbruch = {});
    static Aufgabe<bool> FrageMitFrist(Selbst ich, std::u16string befehl, Json argumente, int64_t dauer);
    static Aufgabe<std::vector<Global::Dap::DapThread>> HoleThreads(Selbst ich, CancellationToken abbruch);
    static Aufgabe<Wahlzahl> WaehleThread(Selbst ich);
    static Aufgabe<std::vector<DebugRahmen>> HoleRahmen(Selbst ich, Wahlzahl thread, int32_t anfang,
                                                        int32_t anzahl, CancellationToken abbruch);
    static Aufgabe<std::vector<Global::Dap::DapBereich>> HoleBereiche(Selbst ich, int32_t rahmen,
                                                                      CancellationToken abbruch);
    static Aufgabe<std::vector<DapVariable>> HoleVariablen(Selbst ich, int32_t referenz, int32_t anfang,
                                                           int32_t anzahl, CancellationToken abbruch);
    static Aufgabe<Wahltext> HoleQuelle(Selbst ich, int32_t referenz, CancellationToken abbruch);
    static Aufgabe<Wahltext> HoleAusnahme(Selbst ich);
    static Aufgabe<DebugAuswertung> Werte(Selbst ich, std::u16string befehl, Json argumente,
                                          CancellationToken abbruch);
    DebugRahmen Uebersetze(Global::Dap::DapRahmen rahmen) const;
    template <typename T>
    std::vector<T> Merke(int32_t laufnummer, std::set<int32_t>& ids, int32_t T::*id, std::vector<T> liste);
    bool Kennt(const std::set<int32_t>& ids, int32_t id) const;

    // Running
    static Aufgabe<> HalteAn(Selbst ich);
    static Aufgabe<> Laufe(Selbst ich, std::u16string befehl);
    void Fortsetzen();
    void NimmZurueck(int32_t laufnummer, const std::u16string& grund);

    const Ref<DebugDienst> dienst_;
    const Ref<Global::Dap::DapGegenstelle> adapter_;
    const Ref<Prozess> prozess_;
    const bool beendetProgramm_; // it began with this session, or with the one above
    const Ref<Haltepunktabgleich> haltepunkte_;
    const Aufgabenquelle<> begruesst_, beendet_;
    std::atomic<bool> endet_ = false;
    bool kenntCode_ = false, wartetAufCode_ = false; // with which the program ended; for the reader's thread
    std::atomic<int32_t> laufnummer_ = 0, haltnummer_ = 0;

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    Sitzungszustand zustand_ = Sitzungszustand::Startet;
    Global::Dap::DapFaehigkeiten faehigkeiten_;
    std::u16string startfehler_ = u"Der Start wurde abgebrochen.";
    std::optional<Global::Dap::DapHalt> halt_;
    Wahlzahl thread_;
    bool pausiert_ = false; // the user wants it
    bool konfiguriert_ = false;
    std::set<int32_t> rahmen_, referenzen_; // that the adapter gave since the program stopped
    std::vector<Ref<DebugSitzung>> kinder_;
    std::vector<Deskriptor> programme_; // in terminals
    int32_t terminals_ = 0;
};

} // namespace Tervan::Studio
