#pragma once

#include "basis/prozesse/Prozess.h"
#include "larix/vorschau/StromKanal.h"

#include <mutex>

namespace Tervan::UI::Designer {

/// Keeps the end of what a program writes to its standard error stream, however much that is.
class StderrPuffer final : public Objekt {
public:
    /// Reads on a thread of its own until the stream ends.
    static Ref<StderrPuffer> Lies(Ref<Strom> strom);
    /// Whoever still writes there may outlive the program.
    void WarteAufEnde(int64_t hoechstens) { ende_.Warte(hoechstens); }
    std::u16string Text();

    void Nimm(std::span<const uint8_t> bytes);

private:
    static constexpr size_t Groesse = 65'536, Gezeigt = 16'384, MaxZeichen = 4'096;
    std::mutex sperre_;
    std::vector<uint8_t> ring_;
    size_t stelle_ = 0; // of the oldest byte, once the ring is full
    Warteereignis ende_{Warteereignis::Bleibend};
};

/// To a host that it has started, and that ends with it.
class ProzessKanal final : public StromKanal {
public:
    struct Antwort {
        std::unique_ptr<IVorschauKanal> Kanal;
        std::u16string Fehler; // without a channel
    };
    /// A program that needs one has a launcher.
    static Antwort Starte(const std::u16string& starter, const std::u16string& programm,
                          int64_t frist = 10'000);
    static Prozessstart Startangaben(const std::u16string& starter, const std::u16string& programm);

    ProzessKanal(Ref<Prozess> prozess, int64_t frist);
    ~ProzessKanal() override { Schliesse(); } // while Zusatz is still there

protected:
    std::u16string Zusatz() const override;

private:
    const Ref<StderrPuffer> fehlerausgabe_;
};

} // namespace Tervan::UI::Designer
