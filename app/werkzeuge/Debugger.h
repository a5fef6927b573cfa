#pragma once

#include "app/debuggen/DebugDienst.h"
#include "app/fenster/Anliegen.h"
#include "app/werkzeuge/AufruflisteFenster.h"
#include "app/werkzeuge/Haltmarken.h"
#include "ui/core/DispatcherTimer.h"

#include <set>

namespace Tervan::Studio::App {

/// Debugging in the studio: its commands, and what the windows show of the program while it stands.
class Debugger final : public Objekt {
    TERVAN_KLASSE(Debugger, Objekt, u"Tervan.Studio.App")

public:
    explicit Debugger(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override;

private:
    using Selbst = Ref<Debugger>;
    using Sitzung = Ref<DebugSitzung>;

    void RichteFensterEin();
    void RichteBefehleEin();
    /// Calls a method soon, once for any number of wishes, which may come from any thread.
    std::function<void()> Gebuendelt(void (Debugger::*schritt)());

    // Commands
    Aufgabe<> StarteAsync();
    Aufgabe<> StarteNeuAsync();
    Aufgabe<> HalteAnAsync();
    static Aufgabe<> Laufe(Selbst ich, std::u16string befehl);
    void SchalteHaltepunkt();
    static Aufgabe<> Begleite(Selbst ich, Aufgabe<std::optional<std::u16string>> start);
    void Begonnen(const std::optional<std::u16string>& fehler);

    // What belongs to the folder
    void WechsleOrdner();
    static Aufgabe<> LadeHaltepunkte(Selbst ich, std::u16string ordner);
    void SpeichereHaltepunkte();
    void MerkeAusdruecke();
    void MerkeEingabe(const std::u16string& ausdruck);
    bool HatFremde() const;
    static Aufgabe<> ErlaubeBekannte(Selbst ich);
    /// Before they could do anything.
    static Aufgabe<> FrageNachFremden(Selbst ich);
    void HaltepunkteGeaendert();
    void Sichere(UI::DispatcherTimer& uhr);

    // Following the program
    struct Haltbild { // what is asked first at a stop
        Schwach<DebugSitzung> Sitzung;
        int32_t Nummer;
        int64_t Zeit = JetztMs();
        Aufgabe<std::vector<DebugRahmen>> Rahmen;
        Aufgabe<AufruflisteFenster::Threads> Threads;
        explicit Haltbild(const Ref<DebugSitzung>& sitzung);
        bool IstVon(const Ref<DebugSitzung>& sitzung) const {
            return Sitzung == sitzung.get() && Nummer == sitzung->Haltnummer();
        }
    };
    void Beobachte();
    Haltbild HoleHaltbild(const Sitzung& sitzung) const;
    void Folge();
    static Aufgabe<> FolgeNach(Selbst ich, int32_t folge);
    static Aufgabe<> WendeNach(Selbst ich, int32_t folge);
    void ZeigeZustand(const Sitzung& sitzung);
    enum class Stand : uint8_t { Aus, Laeuft, Angehalten };
    void ZeigeStand(Stand stand);
    void SetzeTitel(std::u16string_view zusatz);
    void VergissHalt();
    void BeendeAnzeige();

    // While it stands
    static Aufgabe<> ZeigeHalt(Selbst ich, Sitzung sitzung);
    static Aufgabe<> ErklaereHalt(Selbst ich, Sitzung sitzung);
    static Aufgabe<std::u16string> PruefeBedingung(Selbst ich, Sitzung sitzung);
    static Aufgabe<> ZeigeThread(Selbst ich, int32_t thread);
    /// `nebenbei`: the keyboard stays where it is.
    static Aufgabe<> ZeigeRahmen(Selbst ich, std::optional<DebugRahmen> rahmen, bool nebenbei = false);
    static Aufgabe<Ref<EditorDokument>> Oeffne(Selbst ich, DebugRahmen rahmen, bool nebenbei);
    bool HatDatei(const DebugRahmen& rahmen) const;
    std::optional<Haltmarken::Ort> OrtVon(const DebugRahmen& rahmen) const;
    std::optional<DebugRahmen> Sehenswerter() const;
    void ZeigeWerte();
    /// So that what happened at that time comes in the middle of it.
    bool BenutzerTippt(int64_t zeit) const;
    void GibTastaturZurueck();
    /// Nothing while the program runs.
    Haltmarken::Haltestelle Haltestelle() const;
    /// Answers to questions of an earlier stop come too late.
    bool Gilt(const Sitzung& sitzung, int32_t laufnummer) const {
        return sitzung->Laufnummer() == laufnummer && dienst_->Aktive() == sitzung;
    }

    IStudio& studio_; // owns this
    const Ref<Haltepunkte> punkte_ = Neu<Haltepunkte>();
    Ref<DebugDienst> dienst_;
    Ref<Haltmarken> marken_;
    Json gemerkte_ = Json::Liste();     // what is watched, as the settings know it
    std::set<std::u16string> gefragte_; // the folders of whose expressions the user has heard
    const Ref<UI::DispatcherTimer> uhr_ = Neu<UI::DispatcherTimer>(UI::DispatcherPrioritaet::Hintergrund);
    int32_t startende_ = 0;    // the user may ask again while it is built
    int32_t folgen_ = 0;       // only the last one counts
    Stand stand_ = Stand::Aus; // as the user knows it

    struct Haltpost { // from the debuggers' threads to that of the window
        std::mutex Sperre;
        std::optional<Haltbild> Bild; // of the latest stop
        bool Unterwegs = false;
    };
    const std::shared_ptr<Haltpost> post_ = std::make_shared<Haltpost>();
    Sitzung gezeigte_; // whose stop is shown
    int32_t haltnummer_ = -1;
    int64_t haltzeit_ = 0, befehlszeit_ = 0;
    bool ausTerminal_ = false;           // from where the stop has taken the keyboard
    std::optional<Anliegen> weiter_;     // the user lets the program go on, and was there before
    int32_t wahlen_ = 0;                 // of frames and threads; only the last one counts
    Schwach<DebugSitzung> vorgestellte_; // has brought its windows to the front
    AufruflisteFenster::Threads threads_;
    std::optional<int32_t> thread_; // whose frames are shown
    std::vector<DebugRahmen> rahmen_;
    std::set<std::u16string> quelldateien_; // theirs, as far as they are there
    std::optional<DebugRahmen> gewaehlter_;
    std::optional<Haltmarken::Ort> ausfuehrung_;
    std::vector<Ref<EditorDokument>> quellen_; // texts that only the adapter has
};

} // namespace Tervan::Studio::App
