#pragma once

#include "app/debuggen/DebugAusgabe.h"
#include "app/debuggen/DebugSitzung.h"
#include "app/kern/ErweiterungsVerwaltung.h"

namespace Tervan::Studio {

/// Starts programs under debuggers and knows which run: one that the user started, and those that its
/// debugger started beside it. Belongs to the UI thread, but for what says otherwise.
class DebugDienst final : public Objekt {
public:
    using Wahltext = std::optional<std::u16string>;

    DebugDienst(Ref<ErweiterungsVerwaltung> verwaltung, Ref<Haltepunkte> punkte,
                std::shared_ptr<IStudioOberflaeche> oberflaeche, std::function<int64_t()> uhr = JetztMs);

    /// On the thread of the change.
    Ereignis<> Geaendert;
    /// Comes before everything else, and may change what is started; its text ends the start. To be set once.
    std::function<Aufgabe<Wahltext>(StartprofilEintrag&, CancellationToken)> VorStart;

    /// Nothing, or why it didn't start.
    Aufgabe<Wahltext> StarteAsync(StartprofilEintrag eintrag, CancellationToken abbruch = {}) {
        return Starte(this, std::move(eintrag), std::move(abbruch));
    }
    /// Ends what runs, and starts again what was started last.
    Aufgabe<Wahltext> NeuStartenAsync() { return StarteNeu(this); }
    /// Also a start on its way.
    Aufgabe<> BeendenAsync() {
        enden_++;
        return Beende(this);
    }
    /// For good.
    Aufgabe<> DisposeAsync();

    // From any thread ------------------------------------------------------------------------

    /// The one to be shown: of those that stand the last to stop. Null if none runs.
    Ref<DebugSitzung> Aktive() const;
    /// While that one runs, another that stands takes its place. False when there is none.
    bool WendeZuStehender();
    /// In the order of their starts.
    std::vector<Ref<DebugSitzung>> Sitzungen() const;
    const Ref<Haltepunkte>& Punkte() const { return punkte_; }

    // For the sessions ------------------------------------------------------------------------

    const std::shared_ptr<IStudioOberflaeche>& Oberflaeche() const { return oberflaeche_; }
    /// Whether the debugger cares for a file of that name.
    bool GiltFuer(const std::u16string& typ, std::u16string_view datei) const;
    /// For good.
    bool IstGeschlossen() const;
    /// For the output window; lines may come in pieces.
    void Schreibe(const void* wer, std::u16string_view text) { ausgabe_.Schreibe(wer, text); }
    void StarteKind(Ref<DebugSitzung> eltern, Global::Dap::DapStartAnfrage anfrage);
    /// A debugger may want any number of programs in terminals. False when it is one too many.
    bool NimmTerminal();
    void GibTerminals(int32_t zahl) { terminals_ -= zahl; }

protected:
    void Aufbau() override;

private:
    using Selbst = Ref<DebugDienst>;
    struct Startbereich;
    struct Ziel { // what a new session is for
        std::u16string Name;
        DebugKonfiguration Konfiguration;
        DebugAdapterStart Start;
        Ref<DebugSitzung> Eltern;
        Ref<Zeilenverlaeufe> Verlaeufe = nullptr;
    };

    static Aufgabe<Wahltext> Starte(Selbst ich, StartprofilEintrag eintrag, CancellationToken abbruch);
    static Aufgabe<Wahltext> StarteProfil(Selbst ich, StartprofilEintrag eintrag, CancellationToken abbruch);
    static Aufgabe<Wahltext> StarteNeu(Selbst ich);
    static Aufgabe<> Beende(Selbst ich);

    // In the pool: the window may be busy
    static Aufgabe<> VerbindeKind(Selbst ich, Ziel ziel);
    static Aufgabe<Wahltext> Verbinde(Selbst ich, Ziel ziel, CancellationToken abbruch);
    Ref<Prozess> StarteProzess(const DebugAdapterStart& start);
    bool Nimm(const Ref<DebugSitzung>& sitzung);

    void BeiHaltepunkten(const std::u16string& datei);
    void BeiAenderung(DebugSitzung& sitzung);
    Ref<DebugSitzung> Stehende() const;
    void Melde();

    const Ref<ErweiterungsVerwaltung> verwaltung_;
    const Ref<Haltepunkte> punkte_;
    const std::shared_ptr<IStudioOberflaeche> oberflaeche_;
    DebugAusgabe ausgabe_;
    std::atomic<int32_t> terminals_ = 0; // that sessions use
    std::atomic<int32_t> enden_ = 0;     // that were asked for: only after the last one something starts anew

    mutable std::mutex sperre_; // guards what follows; never held while anybody is called
    std::vector<Ref<DebugSitzung>> sitzungen_;
    Ref<DebugSitzung> aktive_;
    std::optional<StartprofilEintrag> letzter_;
    struct Start {
        CancellationTokenSource Abbruch;
        Aufgabenquelle<> Ende;
    };
    std::optional<Start> start_; // on its way
    int32_t verbindende_ = 0;    // that will be sessions
    bool geschlossen_ = false;
};

} // namespace Tervan::Studio
