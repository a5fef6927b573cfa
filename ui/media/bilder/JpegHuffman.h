#pragma once

#include "basis/speicher/Bytes.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::UI::Media {

/// The number of bits `laenge` stands for, made negative below half of their range.
constexpr int32_t Extend(int32_t wert, int laenge) {
    return laenge > 0 && wert < 1 << (laenge - 1) ? wert - (1 << laenge) + 1 : wert;
}

/// Bits of the entropy-coded data, the highest of each byte first.
///
/// It reads ahead, yet only as far as the next marker, and complains about the
/// end of the data no earlier than a bit is missing. Inner loops work on a copy,
/// which the compiler keeps in registers; hence no function here hands out its
/// address.
class JpegBitReader {
public:
    explicit JpegBitReader(std::span<const uint8_t> daten)
        : naechstes_(daten.data()), ende_(daten.data() + daten.size()) {}

    /// Afterwards 32 bits are ready, unless the data end before.
    void Fuelle() {
        if (bereit_ >= 32)
            return;
        if (ende_ - naechstes_ >= 8) {
            auto acht = BigEndian::Lade<uint64_t>(naechstes_);
            if (!EnthaeltFF(acht)) {
                // Bits beyond the count are the same that the next call puts there.
                bits_ |= acht >> bereit_;
                naechstes_ += (63 - bereit_) >> 3;
                bereit_ |= 56;
                return;
            }
        }
        *this = FuelleEinzeln(*this);
    }
    int Bereit() const { return bereit_; }
    /// The next 1 to 16 bits; zeros stand in for those after the end.
    int Vorschau(int anzahl) const { return static_cast<int>(bits_ >> (64 - anzahl)); }
    void Verbrauche(int anzahl) {
        if (anzahl > bereit_) [[unlikely]]
            WirfEnde(naechstes_, ende_);
        bits_ <<= anzahl;
        bereit_ -= anzahl;
    }

    int ReadBit() { return Receive(1); }
    /// The next 0 to 16 bits as a number.
    int Receive(int anzahl) {
        Fuelle();
        int wert = static_cast<int>(bits_ >> 1 >> (63 - anzahl));
        Verbrauche(anzahl);
        return wert;
    }
    void ExpectRestartMarker();

private:
    static constexpr bool EnthaeltFF(uint64_t bytes) {
        return (~bytes - 0x0101'0101'0101'0101) & bytes & 0x8080'8080'8080'8080;
    }
    static JpegBitReader FuelleEinzeln(JpegBitReader leser);
    [[noreturn]] static void WirfEnde(const uint8_t* naechstes, const uint8_t* ende);

    const uint8_t* naechstes_;
    const uint8_t* ende_;
    uint64_t bits_ = 0; // from the top
    int bereit_ = 0;
};

class JpegHuffmanTable {
public:
    /// `anzahl` counts the codes of 1 to 16 bits, `zeichen` lists what they stand for.
    JpegHuffmanTable(std::span<const uint8_t, 16> anzahl, std::span<const uint8_t> zeichen);

    int Decode(JpegBitReader& leser) const {
        leser.Fuelle();
        Eintrag e = schnell_[leser.Vorschau(Kurz)];
        if (e.Code > 0) {
            leser.Verbrauche(e.Code);
            return e.Zeichen;
        }
        int laenge = Kurz + 1;
        while (laenge <= 16 && leser.Vorschau(laenge) > groesster_[laenge])
            laenge++;
        if (laenge > 16) [[unlikely]] {
            leser.Verbrauche(16); // complains if the data end within the code
            WirfUngueltig();
        }
        int code = leser.Vorschau(laenge);
        leser.Verbrauche(laenge);
        return zeichen_[code + versatz_[laenge]];
    }

    /// A symbol together with the value whose length is its lower half, where both fit into the few bits
    /// that one glance takes in.
    struct Eintrag {
        int16_t Wert; // 0 if there is none or it does not fit
        uint8_t Zeichen;
        uint8_t Code : 4;   // length of the code, 0 if it does not fit
        uint8_t Gesamt : 4; // length of code and value
    };
    Eintrag Schau(const JpegBitReader& leser) const { return schnell_[leser.Vorschau(Kurz)]; }

private:
    static constexpr int Kurz = 10;
    void Trage(int code, int laenge, uint8_t zeichen);
    [[noreturn]] static void WirfUngueltig();

    std::array<Eintrag, 1 << Kurz> schnell_{};
    std::array<int32_t, 17> groesster_; // code of each length, -1 for none
    std::array<int32_t, 17> versatz_;   // from a code to its place in zeichen_
    std::vector<uint8_t> zeichen_;
};

} // namespace Tervan::UI::Media
