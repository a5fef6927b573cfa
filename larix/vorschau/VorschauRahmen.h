#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Wert.h"
#include "basis/prozesse/Strom.h"

#include <functional>

/// How the language server speaks with the program that shows a page: in frames of a head and bytes.
namespace Tervan::UI::Designer::Protokoll {

TERVAN_AUSNAHME(VorschauProtokollFehler, Ausnahme, u"");

/// A part of the picture, in its pixels. Its PNG has so many bytes.
struct Kachel {
    int32_t X = 0, Y = 0, B = 0, H = 0, Laenge = 0;
    TERVAN_VERBUND(Kachel, X, Y, B, H, Laenge)
};

/// An element in the picture, and where its name stands in the markup.
struct Glied {
    int32_t Zeile = 0, Spalte = 0;
    double X = 0, Y = 0, B = 0, H = 0;
    std::u16string Typ;
    TERVAN_VERBUND(Glied, Zeile, Spalte, X, Y, B, H, Typ)
};

struct Eigenschaft {
    std::u16string Name, Typ, Wert, Kategorie;
    bool NurLesbar = false;
    TERVAN_VERBUND(Eigenschaft, Name, Typ, Wert, Kategorie, NurLesbar)
};

/// The head of each frame. Requests and answers use what they need; the rest isn't sent.
struct VorschauKopf {
    std::u16string Art; // "laden", "bild", "groesse", "treffer", "eigenschaften", "eingabe", "ende"
    int32_t Id = 0;     // an answer has that of its request

    std::u16string Klasse;
    std::vector<std::u16string> Abhaengigkeiten;
    double Breite = 0, Hoehe = 0, Skalierung = 0;
    bool Dunkel = false;
    std::u16string Umgebung;

    double X = 0, Y = 0;
    std::u16string Ereignis; // "bewegen", "druecken", "loslassen", "rad", "taste", "text"
    int32_t Taste = 0;
    double Rad = 0;
    std::u16string Text, Key;
    int32_t Mod = 0;

    bool Ok = false;
    std::u16string Fehler;
    std::vector<std::u16string> Hinweise;
    int32_t BildBreite = 0, BildHoehe = 0;
    bool Voll = false; // not only what has changed
    std::optional<std::vector<std::optional<Kachel>>> Kacheln;
    std::optional<std::vector<std::optional<Glied>>> Kette;
    int32_t Zeile = 0, Spalte = 0;
    std::vector<Eigenschaft> Eigenschaften;

    TERVAN_VERBUND(VorschauKopf, Art, Id, Klasse, Abhaengigkeiten, Breite, Hoehe, Skalierung, Dunkel,
                   Umgebung, X, Y, Ereignis, Taste, Rad, Text, Key, Mod, Ok, Fehler, Hinweise, BildBreite,
                   BildHoehe, Voll, Kacheln, Kette, Zeile, Spalte, Eigenschaften)
};

struct VorschauInhalt {
    VorschauKopf Kopf;
    std::vector<uint8_t> Nutzlast;
};

/// Frames on a stream: the lengths of head and bytes, then both.
class VorschauRahmen {
public:
    static constexpr size_t MaxKopf = 1 << 20, MaxNutzlast = 128 << 20;

    /// Nothing is written when the frame can't be. An IOException when the other side is gone.
    static void Schreibe(Strom& strom, const VorschauKopf& kopf, std::span<const uint8_t> nutzlast = {});

    /// Reads some bytes, as Strom::Lies does.
    using Leser = std::function<size_t(std::span<uint8_t>)>;
    /// Nothing when the stream has ended. After an error nobody knows where the next frame begins.
    static std::optional<VorschauInhalt> Lies(const Leser& leser);
    static std::optional<VorschauInhalt> Lies(Strom& strom) {
        return Lies([&](std::span<uint8_t> ziel) { return strom.Lies(ziel); });
    }

    static bool Endlich(const VorschauKopf& kopf);

private:
    static size_t Fuelle(const Leser& leser, std::span<uint8_t> ziel);
};

} // namespace Tervan::UI::Designer::Protokoll
