#pragma once

#include "basis/prozesse/Umgebung.h"
#include "basis/zahlen/Zahl.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <random>

namespace Tervan::Affen {

/// Draws lots. The same seed gives the same ones.
class Los {
public:
    explicit Los(uint32_t samen) : zufall_(samen) {}

    /// From 0 on, below the limit.
    int Zahl(int grenze) { return int(zufall_() % uint32_t(grenze)); }
    bool Einmal(int in) { return Zahl(in) == 0; }
    /// How many steps come one after the other, before the next frame.
    int Stoss() { return Einmal(3) ? 1 : 2 + Zahl(49); }
    int32_t Irgendeine() { return int32_t(zufall_()); }
    template <typename L>
    auto& Eines(L&& liste) {
        return liste[size_t(Zahl(int(std::size(liste))))];
    }
    std::u16string Text() {
        static constexpr const char16_t* texte[] = {u"",
                                                    u"Wort",
                                                    u"zwei Wörter\nund eine Zeile",
                                                    u"\u202Eאבג",
                                                    u"👩‍👩‍👧",
                                                    u"\xD800",
                                                    u"M0,0 L100,1e9 Z",
                                                    u"a",
                                                    u"17"};
        return Eines(texte);
    }

private:
    std::mt19937 zufall_;
};

/// What the monkeys of a test do: a few windows, always the same ones, or as TERVAN_AFFE=1000000 (steps) and
/// TERVAN_SAMEN=7 tell.
class Spielplan {
public:
    explicit Spielplan(int schritte)
        : fenster_(std::max(AusUmgebung(u"TERVAN_AFFE", schritte) / Schritte, 1)) {}

    /// In one window, with one seed.
    static constexpr int Schritte = 300;
    /// Plays with one seed after the other; `spiele(samen, i)`.
    template <typename F>
    void Spiele(F&& spiele) const {
        const int samen = AusUmgebung(u"TERVAN_SAMEN", 1);
        for (int i = 0; i < fenster_; i++) {
            const std::string name = "TERVAN_SAMEN=" + std::to_string(uint32_t(samen + i));
            SCOPED_TRACE(name);
            if (Umgebungsvariable(u"TERVAN_AFFE")) // may be the last thing that the program says
                std::puts(name.c_str()), std::fflush(stdout);
            spiele(uint32_t(samen + i), i);
        }
    }
    int Fenster() const { return fenster_; }

private:
    static int AusUmgebung(std::u16string_view name, int vorgabe) {
        return LiesGanzzahl<int>(Umgebungsvariable(name).value_or(u"")).value_or(vorgabe);
    }
    const int fenster_;
};

} // namespace Tervan::Affen
