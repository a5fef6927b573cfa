#pragma once

#include "plattform/barriere/Busknoten.h"
#include "plattform/barriere/Buswerte.h"
#include "plattform/win32/Bus.h"

#include <deque>
#include <functional>
#include <unordered_map>

namespace Tervan::Barriere {

/// What a window has told of one of its elements.
struct Aenderung {
    enum Teil : uint8_t {
        Kinder = 1,
        Angaben = 2,
        Inhalt = 4,
        Caret = 8,
        Fokus = 16,
        Gesprochen = 32, // what it says now is to be read out
        Meldung = 64,    // Text is
    };
    Uia::Element Element;
    uint8_t Teile = 0;
    std::u16string Text{};
};

/// The program as the accessibility bus knows it: below it the windows, below them their elements. Reads what
/// has changed, and tells the bus how that differs from what it has heard before.
class Busbaum {
public:
    static constexpr int32_t Programm = 0;
    static std::string Pfad(int32_t id);
    /// The number in a path. Nothing for paths of others.
    static std::optional<int32_t> Kennung(std::string_view pfad);

    explicit Busbaum(sd_bus* bus);

    const Busknoten* Finde(int32_t id) const;
    std::vector<int32_t> Alle() const;
    /// 0 for what the bus doesn't know.
    int32_t Kennung(const Uia::Element& element) const;
    /// Of a node, the window that it stands in.
    Win32::HWND Fenster(const Busknoten& knoten) const;

    // What windows tell ----------------------------------------------------------------------

    void NimmFenster(Win32::HWND hwnd, Uia::Element wurzel);
    void VergissFenster(Win32::HWND hwnd);
    /// Which window has the keys; null when it belongs to another program.
    void SetzeAktives(Win32::HWND hwnd);
    void Nimm(const Aenderung& aenderung);

private:
    static int32_t KennungVon(Win32::HWND hwnd);

    void LiesTeilbaum(const Uia::Element& element, int32_t id, int32_t eltern);
    void LiesFeld(Busknoten& knoten);
    void MerkeFeld(const Busknoten& knoten);
    void PruefeAusgelassenes(const Uia::Element& element);
    void LiesKinder(int32_t id, bool neu);
    void LiesAngaben(Busknoten& knoten);
    void LiesText(Busknoten& knoten);
    void LiesMarke(Busknoten& knoten);
    void Vergiss(int32_t id);
    void LiesFokus();
    void SetzeFokus(int32_t id);
    void SetzeZustand(int32_t id, uint64_t bit, bool an);
    void SageAn(int32_t fenster, std::string text);

    template <typename T>
    void Melde(int32_t id, const char* schnittstelle, const char* was, const char* detail, int32_t a,
               int32_t b, const T& wert);
    void MeldeZustaende(int32_t id, uint64_t alte, uint64_t neue);

    sd_bus* const bus_;
    std::unordered_map<int32_t, Busknoten> knoten_;
    std::unordered_map<int32_t, int32_t> felder_; // each with the node that it is one with
    int32_t aktives_ = 0;                         // the window that has the keys
    int32_t fokus_ = 0;                           // the element in it
    std::deque<int32_t> ansagen_;                 // messages of which readers may still want to know
    int32_t ansagenummer_ = 0;
};

} // namespace Tervan::Barriere
