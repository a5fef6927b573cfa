#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace Tervan::Global::Terminal {

/// What a control sequence carries.
struct Steuerfolge {
    static constexpr int MaxParameter = 32;

    std::array<int, MaxParameter> Werte;
    std::array<bool, MaxParameter> Untergeordnet; ///< a colon stood before it, no semicolon
    int Anzahl = 0;
    char32_t Marke = 0;    ///< one of "<=>?", or 0
    char32_t Zwischen = 0; ///< the first intermediate character, or 0
    std::u16string Text;   ///< the content of a string

    /// Missing parameters and those that are 0 have the default value.
    int Wert(int i, int vorgabe) const { return i < Anzahl && Werte[i] != 0 ? Werte[i] : vorgabe; }
};

/// Finds the control sequences in what a program writes. They may be cut anywhere.
class Folgenleser {
public:
    /// Is told what has been found.
    class Empfaenger {
    public:
        virtual void BeiSteuerzeichen(char32_t c) = 0;
        virtual void BeiEscape(const Steuerfolge& folge, char32_t ende) = 0;
        virtual void BeiCsi(const Steuerfolge& folge, char32_t ende) = 0;
        virtual void BeiOsc(std::u16string_view text) = 0;
        virtual void BeiDcs(std::u16string_view text) = 0;

    protected:
        ~Empfaenger() = default;
    };

    explicit Folgenleser(Empfaenger& empfaenger) : empfaenger_(empfaenger) {}

    /// Whether the next character is text, unless it is a control character.
    bool IstImText() const { return zustand_ == Zustand::Grund; }
    void Lies(char32_t c);

private:
    enum class Zustand : uint8_t {
        Grund,
        Escape,
        EscapeZwischen,
        CsiAnfang,
        CsiParameter,
        CsiZwischen,
        CsiIgnorieren,
        Osc,
        Dcs,
        Zeichenkette, // a string that means nothing here
    };

    bool IstInKette() const { return zustand_ >= Zustand::Osc; }
    void Beginne(Zustand zustand);
    void BeginneNach(char32_t c);
    void LiesKette(char32_t c);
    void BeendeKette();
    void LiesCsi(char32_t c);
    void NimmParameter(char32_t c);

    Empfaenger& empfaenger_;
    Zustand zustand_ = Zustand::Grund;
    bool escInKette_ = false;
    Steuerfolge folge_;
};

} // namespace Tervan::Global::Terminal
