#pragma once

#include "basis/prozesse/Strom.h"

#include <string>

namespace Tervan::Global {

enum class LeseArt : uint8_t {
    Nachricht,
    Ende,         ///< nothing more will come
    Uebersprungen ///< a frame that was damaged or too large; the next call reads the next one
};

struct LeseErgebnis {
    LeseArt Art;
    std::string Inhalt;    ///< the body of a message; of one that is too large, how it begins
    std::u16string Fehler; ///< why a frame was skipped
};

/// Cuts a stream of frames with Content-Length headers into their bodies. Whatever comes in, it stays in step
/// as long as the lengths are true. For one thread at a time.
class NachrichtenLeser {
public:
    explicit NachrichtenLeser(Ref<Strom> quelle) : quelle_(std::move(quelle)), puffer_(1 << 16) {}

    /// Waits for the next frame.
    LeseErgebnis Lies();

    static constexpr int64_t Hoechstlaenge = 16'777'216;

private:
    struct Kopf;
    enum class Zeile : uint8_t { Gelesen, ZuLang, Ende };

    bool Fuelle();
    Zeile LiesZeile(std::string& zeile);
    bool LiesKopf(Kopf& kopf);
    template <typename F>
    bool NimmBytes(int64_t anzahl, F&& nimm);
    bool Verwirf(int64_t anzahl);

    Ref<Strom> quelle_;
    std::vector<uint8_t> puffer_;
    size_t stelle_ = 0, ende_ = 0;
};

} // namespace Tervan::Global
