#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "plattform/barriere/Busanschluss.h"

#include <mutex>
#include <thread>
#include <variant>

namespace Tervan::Barriere {

/// Lets screen readers and test tools into the windows of the program, as long as it lives. On a thread of
/// its own it waits until the desktop says that somebody wants in; only then are the windows asked for their
/// elements. All questions are answered there, whatever the windows do meanwhile, and no window ever waits
/// for a reader.
class Barrieredienst final : public Win32::Begleiter {
public:
    Barrieredienst();
    ~Barrieredienst();
    /// Null when there is none.
    static Barrieredienst* Hier();

    bool WirdGehoert() const { return wach_; }
    void NimmFenster(Win32::HWND hwnd, Uia::Element wurzel);
    void Nimm(Aenderung aenderung);

    void BeiFenster(Win32::HWND hwnd, Vorgang was) override;
    bool PruefeTaste(const Taste& taste) override;

private:
    using Auftrag = std::variant<Aenderung, std::function<void(Busanschluss&)>>;
    void Stelle(Auftrag auftrag);

    // On the thread of the bus
    void Laufe();
    void BeobachteSitzung();
    void FrageSitzung();
    void Schalte(bool an);
    void Verbinde(const char* adresse);
    void Trenne();
    void Wecke();
    void SageFenstern(int32_t objekt);
    void StelleUhr();
    void SchaueNach();
    void Arbeite();
    void Beantworte(uint32_t nummer, std::optional<bool> vergeben);

    Warteereignis wecker_{Warteereignis::SelbstLoeschend};
    std::mutex schloss_; // of the next three
    std::vector<Auftrag> auftraege_;
    std::vector<Win32::HWND> gezeigte_;
    Win32::HWND fokus_ = nullptr;
    std::atomic<bool> verbunden_ = false, beendet_ = false;
    std::atomic<bool> wach_ = false;   // somebody is there
    std::atomic<bool> haengt_ = false; // a reader has left a key without an answer
    std::atomic<int> offeneTasten_ = 0;

    sd_event* schleife_ = nullptr;
    bool gefragt_ = false; // since the last look whether somebody is there
    Win32::Bus sitzung_;
    std::unique_ptr<Busanschluss> anschluss_;
    std::thread faden_; // last: it uses all others
};

} // namespace Tervan::Barriere
