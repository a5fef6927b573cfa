#pragma once

#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Wert.h"
#include "basis/zahlen/DateTime.h"

#include <span>

namespace Tervan::UI::Controls {

/// Which week of a year is the first one.
enum class Wochenzaehlung : uint8_t {
    Iso,
    ErsterTag,     // that of the first of January
    ViertageWoche, // the first one with at least four days
    VolleWoche,
};
TERVAN_AUFZAEHLUNG(Wochenzaehlung, Iso, ErsterTag, ViertageWoche, VolleWoche)

/// What the days and months are called in a language. Weeks begin with Sunday here.
struct Kalendertexte {
    std::u16string Sprache; // such as "de"
    std::vector<std::u16string> Monate, MonateKurz;
    std::vector<std::u16string> Wochentage, WochentageKurz, WochentageKnapp, WochentageBuchstabe;

    static const Kalendertexte& Fuer(std::u16string_view sprache);
    /// What stands above the numbers of weeks.
    static std::u16string_view WocheKurz(std::u16string_view sprache);
};

/// How dates and times are written in a culture. Never changes, so all threads may share it.
///
/// In patterns, letters stand for parts of the date: "dddd, d. MMMM yyyy", "HH:mm:ss", "h:mm tt". Text stands
/// in apostrophes or behind a backslash; other signs stand for themselves.
class Kalenderformat final : public Objekt {
    TERVAN_KLASSE(Kalenderformat, Objekt, u"Tervan.UI.Controls")

public:
    struct Angaben {
        std::u16string Name; // such as "de-CH"
        Kalendertexte Texte;
        DayOfWeek ErsterWochentag = DayOfWeek::Monday;
        Controls::Wochenzaehlung Wochenzaehlung = Controls::Wochenzaehlung::Iso;
        std::u16string KurzesDatum, LangesDatum, MonatJahr, KurzeZeit, LangeZeit;
        std::u16string Vormittag{}, Nachmittag{};
    };
    explicit Kalenderformat(Angaben angaben);

    const Angaben& operator*() const { return angaben_; }
    const Angaben* operator->() const { return &angaben_; }
    /// The first sign between the parts of the short date.
    char16_t Datumstrenner() const { return trenner_; }
    /// Hours go from 1 to 12.
    bool ZwoelfStunden() const { return zwoelf_; }

    /// The number of the week. Weeks of the ISO begin on Mondays, whatever the culture says.
    int32_t Woche(DateTime tag, std::optional<DayOfWeek> ersterTag = {}) const;

    /// With `vierstelligesJahr`, no year is cut to two digits.
    std::u16string Formatiere(DateTime zeit, std::u16string_view muster,
                              bool vierstelligesJahr = false) const;
    /// Answers the length; nothing when there is too little room.
    std::optional<size_t> Formatiere(DateTime zeit, std::u16string_view muster, std::span<char16_t> ziel,
                                     bool vierstelligesJahr = false) const;

    // The built-in ones ---------------------------------------------------------------------------

    /// That of the language in which the controls speak.
    static Ref<Kalenderformat> Aktuell();
    /// Calls whenever that may have changed, as long as `wer` lives.
    static void Folge(Objekt& wer, Rueckruf<> ruf);

    /// The format of that name, else that of its language in Switzerland, else en-CH. Case doesn't matter.
    static Ref<Kalenderformat> Fuer(std::u16string_view name);
    /// Null when there is none of exactly that name.
    static Ref<Kalenderformat> Genau(std::u16string_view name);
    static Ref<Kalenderformat> StandardFuer(std::u16string_view sprache);

    static constexpr size_t MaxMuster = 128;

private:
    const Angaben angaben_;
    char16_t trenner_ = u'.';
    bool zwoelf_ = false;
};

/// A piece of a pattern: a part of the date, or text.
struct MusterTeil {
    char16_t Zeichen = 0; // the letter of the part; 0 for text
    int32_t Anzahl = 0;   // how many of them
    size_t Start = 0, Ende = 0;
    std::u16string_view Text{};

    bool IstFeld() const { return Zeichen != 0; }
    /// Takes the next piece of the pattern; false at its end. With `vierstelligesJahr`, any number of "y" is
    /// one piece.
    static bool Naechster(std::u16string_view muster, size_t& ort, bool vierstelligesJahr, MusterTeil& teil);
};

} // namespace Tervan::UI::Controls
