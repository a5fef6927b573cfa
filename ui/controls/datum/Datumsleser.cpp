/*
 * Reads dates and times from typed text in two stages: Zerlege cuts the text into numbers and
 * words, then LiesDatum or LiesZeit gives these a meaning and checks their ranges. Each part keeps
 * its place in the text, so a failure can point at the character to blame. The order of day, month
 * and year comes from a pattern, the names from the Kalenderformat. LiesBeides tries both readers
 * on the whole text and on its pieces, and counts on them to write their output only when they
 * succeed.
 */
#include "ui/controls/datum/Datumsleser.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

std::u16string Leseergebnis::Text() const {
    if (Art == Leseart::Gelesen)
        return {};
    // Length goes before the kind of input. The other failures, an empty text among them, share
    // one message for dates and one for times.
    return Standardtexte::Text(Art == Leseart::ZuLang ? Standardtext::EingabeZuLang
                               : IstZeit              ? Standardtext::ZeitUnlesbar
                                                      : Standardtext::DatumUnlesbar);
}

namespace {

/// A number or a word of the text.
struct Teil {
    int32_t Start = 0, Laenge = 0;
    bool IstZahl = false;
    // Stays 0 for a word, and for a number is capped by Ziffern.
    int32_t Wert = 0;
};

// Filled in the order of the text. When Fehler is set, the parts before that place are still
// there, but the readers give up without using them.
struct Teile {
    static constexpr int32_t Hoechstens = 16;
    Teil Alle[Hoechstens];
    int32_t Anzahl = 0;
    int32_t Fehler = -1; // the place that can't be read
};

/// What is larger is no part of a date anyway.
int32_t Ziffern(std::u16string_view text) {
    int32_t wert = 0;
    // The cap after each digit keeps the next product at 10,000,009 at most, well within int32_t,
    // however many digits were typed.
    for (const char16_t c : text)
        wert = std::min(wert * 10 + (c - u'0'), 1'000'000);
    return wert;
}

// Each round takes a run of digits, a run of letters or a single separator. Runs need nothing
// between them: 14h30 gives 14, h and 30.
Teile Zerlege(std::u16string_view text, bool alsZeit) {
    // A colon is an error in a date. LiesBeides relies on that: 24.12.2026 12:00 fails as a whole
    // date and is then split at the space.
    const std::u16string_view trenner = alsZeit ? u".,:" : u".,/-";
    auto istZiffer = [&](size_t i) { return i < text.size() && text[i] >= u'0' && text[i] <= u'9'; };
    auto istBuchstabe = [&](size_t i) { return i < text.size() && IstBuchstabe(text[i]); };
    Teile teile;
    for (size_t ort = 0; ort < text.size();) {
        const size_t start = ort;
        if (istZiffer(ort)) {
            while (istZiffer(ort))
                ort++;
        } else {
            // In a time, a dot between letters belongs to the word, so p.m. becomes the word p.m
            // and a separator. The break at the end of the text comes before the condition would
            // read text[ort] past it.
            while (istBuchstabe(ort) ||
                   (alsZeit && ort > start && text[ort] == u'.' && istBuchstabe(ort + 1)))
                if (++ort == text.size())
                    break;
        }
        // Neither a digit nor a letter was found. A separator must be stepped over here, or the
        // loop would stay at the same place for good.
        if (ort == start) {
            if (!IstWhiteSpace(text[ort]) && trenner.find(text[ort]) == trenner.npos) {
                teile.Fehler = int32_t(ort);
                return teile;
            }
            ort++;
            continue;
        }
        // Checked before storing, so the seventeenth part is reported at its start and the array
        // is not overrun.
        if (teile.Anzahl == Teile::Hoechstens) {
            teile.Fehler = int32_t(start);
            return teile;
        }
        const bool zahl = istZiffer(start);
        teile.Alle[teile.Anzahl++] = {int32_t(start), int32_t(ort - start), zahl,
                                      zahl ? Ziffern(text.substr(start, ort - start)) : 0};
    }
    return teile;
}

bool Heisst(std::u16string_view wort, std::u16string_view name) {
    // Names such as "déc." carry a dot, but Zerlege treats the dot after a typed word in a date as
    // a separator; without this the two would not match.
    while (name.ends_with(u'.'))
        name.remove_suffix(1);
    return Gleich(wort, name, GrossKlein::Egal);
}

/// From 1 on; 0 for a word that names none.
int32_t MonatVon(std::u16string_view wort, const Kalendertexte& texte) {
    // Twelve names are certain in both lists, because the constructor of Kalenderformat refuses
    // any other count. The first month that fits wins.
    for (size_t i = 0; i < 12; i++)
        if (Heisst(wort, texte.Monate[i]) || Heisst(wort, texte.MonateKurz[i]))
            return int32_t(i) + 1;
    return 0;
}

bool IstWochentag(std::u16string_view wort, const Kalendertexte& texte) {
    // WochentageBuchstabe is left out: its single letters stand for several days, as T does for
    // Tuesday and Thursday.
    for (const auto* namen : {&texte.Wochentage, &texte.WochentageKurz, &texte.WochentageKnapp})
        if (std::ranges::any_of(*namen, [&](const auto& name) { return Heisst(wort, name); }))
            return true;
    return false;
}

enum class Folge { TagMonatJahr, MonatTagJahr, JahrMonatTag };

Folge FolgeVon(std::u16string_view muster) {
    // The same cut as in Formatiere, so both look at the same part of a long pattern.
    muster = muster.substr(0, Kalenderformat::MaxMuster);
    // A field the pattern lacks keeps npos and so counts as coming last.
    size_t tag = muster.npos, monat = tag, jahr = tag;
    MusterTeil teil;
    // Only the first place of a field counts: dd.MM.yyyy gives 0, 3 and 6, thus the day first,
    // while M/d/yyyy puts the month first. Quoted text arrives as a literal part, so letters in it
    // decide nothing.
    for (size_t ort = 0; MusterTeil::Naechster(muster, ort, false, teil);)
        if (size_t* erstes = teil.Zeichen == u'd'   ? &tag
                             : teil.Zeichen == u'M' ? &monat
                             : teil.Zeichen == u'y' ? &jahr
                                                    : nullptr)
            *erstes = std::min(*erstes, teil.Start);
    return jahr < tag && jahr < monat ? Folge::JahrMonatTag
           : monat < tag              ? Folge::MonatTagJahr
                                      : Folge::TagMonatJahr;
}

/// The parts of a date as far as they were typed; those without a length were not.
struct Datumsfelder {
    Teil Tag, Monat, Jahr;

    /// Takes them from a text without separators, in the order of the culture.
    bool NimmKompakt(std::u16string_view text, const Teil& zahl, Folge folge) {
        // Day and month take two digits each; the rest, none, two or four, is the year. 241226
        // read with the day first gives 24, 12 and 26.
        if (zahl.Laenge != 4 && zahl.Laenge != 6 && zahl.Laenge != 8)
            return false;
        int32_t ort = zahl.Start;
        auto nimm = [&](int32_t laenge) {
            const Teil teil{ort, laenge, true, Ziffern(text.substr(size_t(ort), size_t(laenge)))};
            ort += laenge;
            return teil;
        };
        // With 0 here, nimm returns a part without a length, which LiesDatum takes as a year that
        // wasn't typed.
        const int32_t jahr = zahl.Laenge - 4;
        if (folge == Folge::JahrMonatTag)
            Jahr = nimm(jahr);
        // Where the year leads, the month follows it, so the month is also first for JahrMonatTag.
        Teil& erstes = folge == Folge::TagMonatJahr ? Tag : Monat;
        erstes = nimm(2);
        (&erstes == &Tag ? Monat : Tag) = nimm(2);
        if (folge != Folge::JahrMonatTag)
            Jahr = nimm(jahr);
        return true;
    }

    // Needs two or three numbers. Two are day and month in the order of the culture, without a
    // year.
    void Nimm(std::span<const Teil> zahlen, Folge folge) {
        // A first number of four digits is the year in whatever culture: 2026-12-24 reads the same
        // under de-CH. What remains is then month before day.
        if (zahlen.size() == 3 && (zahlen[0].Laenge == 4 || folge == Folge::JahrMonatTag)) {
            Jahr = zahlen[0];
            zahlen = zahlen.subspan(1);
            folge = Folge::MonatTagJahr;
        }
        Tag = zahlen[folge == Folge::TagMonatJahr ? 0 : 1];
        Monat = zahlen[folge == Folge::TagMonatJahr ? 1 : 0];
        if (zahlen.size() == 3)
            Jahr = zahlen[2];
    }
    /// The numbers beside the name of a month.
    void NimmNebenMonat(std::span<const Teil> zahlen, Folge folge) {
        // Of two numbers the year is in front if the first has more than two digits, or if the
        // pattern starts with the year and the second is short enough for a day.
        const bool jahrVorn = zahlen.size() == 2 && (zahlen[0].Laenge > 2 ||
                                                     (folge == Folge::JahrMonatTag && zahlen[1].Laenge <= 2));
        // The flag serves as the index: the day is number 1 when the year is in front, else number
        // 0.
        Tag = zahlen[jahrVorn];
        if (zahlen.size() == 2)
            Jahr = zahlen[!jahrVorn];
    }
};

} // namespace

int32_t Datumsleser::ZweistelligesJahr(int32_t jahr, int32_t tag, int32_t monat, DateTime heute) {
    const DateTime anfang = heute.PlusMonate(-80 * 12).value_or(DateTime::Min());
    // First the year is put into the century in which the span begins. For a today of 24 December
    // 2026 the span begins on 24 December 1946, so 46 becomes 1946 and 20 becomes 1920.
    jahr += anfang.Jahr() / 100 * 100;
    // What lies before the beginning moves up a century: 1920 to 2020, and 23 December 1946 to
    // 2046. Comparing tuples needs no real date, which matters because LiesDatum checks the length
    // of the month only afterwards.
    const auto davor = std::tuple(jahr, monat, tag) < std::tuple(anfang.Jahr(), anfang.Monat(), anfang.Tag());
    return jahr + (davor ? 100 : 0);
}

Leseergebnis Datumsleser::LiesDatum(std::u16string_view text, const Kalenderformat& format,
                                    std::u16string_view muster, DateTime heute, DateTime& ergebnis) {
    const auto ende = int32_t(text.size());
    auto falsch = [](Leseart art, int32_t stelle) { return Leseergebnis{false, art, stelle}; };
    if (text.size() > MaxText)
        return falsch(Leseart::ZuLang, 0);
    if (IstLeer(text))
        return falsch(Leseart::Leer, 0);
    const Teile teile = Zerlege(text, false);
    if (teile.Fehler >= 0 || teile.Anzahl == 0)
        return falsch(Leseart::KeinDatum, std::max(teile.Fehler, 0));
    auto wort = [&](const Teil& teil) { return text.substr(size_t(teil.Start), size_t(teil.Laenge)); };

    const std::span alle(teile.Alle, size_t(teile.Anzahl));
    auto rest = alle;
    const Kalendertexte& texte = format->Texte;
    // "mar" is a day and a month in French: it is the day when another month follows.
    if (!alle[0].IstZahl && IstWochentag(wort(alle[0]), texte) &&
        (!MonatVon(wort(alle[0]), texte) ||
         std::ranges::any_of(alle.subspan(1), [](const Teil& teil) { return !teil.IstZahl; })))
        rest = alle.subspan(1);

    Datumsfelder felder;
    Teil zahlen[Teile::Hoechstens];
    size_t anzahl = 0;
    // Numbers are gathered in their order; one word may name the month, and a second word fails at
    // its own place.
    for (const Teil& teil : rest) {
        if (teil.IstZahl) {
            zahlen[anzahl++] = teil;
            continue;
        }
        const int32_t monat = felder.Monat.Laenge ? 0 : MonatVon(wort(teil), texte);
        if (!monat)
            return falsch(Leseart::KeinDatum, teil.Start);
        // The length is set to 2 whatever the name's own: it marks the month as found and passes
        // the later check for two digits at most.
        felder.Monat = {teil.Start, 2, false, monat};
    }

    const Folge folge = FolgeVon(muster.empty() ? std::u16string_view(format->KurzesDatum) : muster);
    const size_t hoechstens = felder.Monat.Laenge ? 2 : 3;
    // A missing number is reported at the end of the text, where typing would go on; one too many
    // is reported where it starts.
    if (anzahl == 0)
        return falsch(Leseart::KeinDatum, ende);
    if (anzahl > hoechstens)
        return falsch(Leseart::KeinDatum, zahlen[hoechstens].Start);
    if (felder.Monat.Laenge) {
        // With "Dezember 2026" the only number is a year, so the day is still missing.
        if (anzahl == 1 && zahlen[0].Laenge > 2)
            return falsch(Leseart::KeinDatum, ende);
        felder.NimmNebenMonat({zahlen, anzahl}, folge);
    } else if (anzahl > 1) {
        felder.Nimm({zahlen, anzahl}, folge);
    } else if (!felder.NimmKompakt(text, zahlen[0], folge)) {
        return falsch(Leseart::KeinDatum, zahlen[0].Start);
    }

    const auto& [tag, monat, jahr] = felder;
    // From here on the fields are checked whichever way they were filled. The length rules out
    // 024, whose value alone would pass.
    if (tag.Laenge > 2 || tag.Wert < 1 || tag.Wert > 31)
        return falsch(Leseart::TagFalsch, tag.Start);
    if (monat.Laenge > 2 || monat.Wert < 1 || monat.Wert > 12)
        return falsch(Leseart::MonatFalsch, monat.Start);
    // Two digits go through the century rule; a year of another length is taken as it stands, so
    // 24.12.5 lies in the year 5.
    const int32_t wert = jahr.Laenge == 0   ? heute.Jahr()
                         : jahr.Laenge == 2 ? ZweistelligesJahr(jahr.Wert, tag.Wert, monat.Wert, heute)
                                            : jahr.Wert;
    if (wert < 1 || wert > 9999)
        return falsch(Leseart::JahrFalsch, jahr.Start);
    // Must follow the checks of year and month, as it asks for the length of a certain month:
    // 31.02.2026 gets this far and fails at the day.
    if (tag.Wert > DateTime::TageIn(wert, monat.Wert))
        return falsch(Leseart::TagFalsch, tag.Start);
    // The output is written here and nowhere earlier, so a failed reading leaves the caller's
    // value as it was.
    ergebnis = DateTime(wert, monat.Wert, tag.Wert);
    return {false, Leseart::Gelesen, ende};
}

// Times -------------------------------------------------------------------------------------------

namespace {

enum class Kennung { Keine, Vormittag, Nachmittag };

Kennung KennungVon(std::u16string_view wort, const Kalenderformat& format) {
    std::u16string ohne(wort);
    // Brings "p.m" and "pm" to the same form before comparing.
    std::erase(ohne, u'.');
    auto ist = [&](std::u16string_view name) {
        // The test for an empty name also guards name[0]: German formats have no markers. A single
        // letter is enough, so "p" means "pm".
        return !name.empty() && (Gleich(ohne, name, GrossKlein::Egal) ||
                                 (ohne.size() == 1 && NachGross(ohne[0]) == NachGross(name[0])));
    };
    // The English markers come first and work in all cultures; those of the format follow.
    return ist(u"am")                ? Kennung::Vormittag
           : ist(u"pm")              ? Kennung::Nachmittag
           : ist(format->Vormittag)  ? Kennung::Vormittag
           : ist(format->Nachmittag) ? Kennung::Nachmittag
                                     : Kennung::Keine;
}

} // namespace

Leseergebnis Datumsleser::LiesZeit(std::u16string_view text, const Kalenderformat& format,
                                   TimeSpan& ergebnis) {
    auto falsch = [](int32_t stelle) { return Leseergebnis{true, Leseart::KeineZeit, stelle}; };
    if (text.size() > MaxText)
        return {true, Leseart::ZuLang, 0};
    if (IstLeer(text))
        return {true, Leseart::Leer, 0};
    const Teile teile = Zerlege(text, true);
    if (teile.Fehler >= 0)
        return falsch(teile.Fehler);

    auto kennung = Kennung::Keine;
    Teil zahlen[Teile::Hoechstens];
    size_t anzahl = 0;
    for (int32_t i = 0; i < teile.Anzahl; i++) {
        const Teil& teil = teile.Alle[i];
        const auto wort = text.substr(size_t(teil.Start), size_t(teil.Laenge));
        // An h between the numbers is passed over. Another word must be a marker, come last and
        // have a number before it, which is why "p.m. 3" fails at 0.
        if (teil.IstZahl) {
            zahlen[anzahl++] = teil;
        } else if (wort != u"h" && wort != u"H") {
            if (i + 1 == teile.Anzahl && anzahl > 0)
                kennung = KennungVon(wort, format);
            if (kennung == Kennung::Keine)
                return falsch(teil.Start);
        }
    }
    if (anzahl == 0)
        return falsch(teile.Anzahl ? teile.Alle[0].Start : int32_t(text.size()));
    if (anzahl > 3)
        return falsch(zahlen[3].Start);
    if (anzahl == 1 && zahlen[0].Laenge > 2) { // 930, 0930, 093005
        // A copy, because the loop below writes over zahlen[0].
        const Teil alles = zahlen[0];
        if (alles.Laenge == 5 || alles.Laenge > 6)
            return falsch(alles.Start);
        anzahl = 0;
        // An odd length gives the first group one digit: 930 becomes 9 and 30, while 093005
        // becomes 09, 30 and 05.
        for (int32_t ort = alles.Start, laenge = 2 - alles.Laenge % 2; ort < alles.Start + alles.Laenge;
             laenge = 2) {
            zahlen[anzahl++] = {ort, laenge, true, Ziffern(text.substr(size_t(ort), size_t(laenge)))};
            ort += laenge;
        }
    }
    for (size_t i = 0; i < anzahl; i++)
        if (zahlen[i].Laenge > 2)
            return falsch(zahlen[i].Start);

    // Numbers that weren't typed keep the value 0, so 14h is 14:00:00.
    Teil &stunde = zahlen[0], &minute = zahlen[1], &sekunde = zahlen[2];
    const bool zwoelf = kennung != Kennung::Keine;
    // With a marker the hour runs from 1 to 12, else from 0 to 23; 13 pm and 24:00 both fail.
    if (zwoelf ? stunde.Wert < 1 || stunde.Wert > 12 : stunde.Wert > 23)
        return falsch(stunde.Start);
    if (minute.Wert > 59)
        return falsch(minute.Start);
    if (sekunde.Wert > 59)
        return falsch(sekunde.Start);
    // The remainder turns 12 into 0: 12 am gives 0, 12 pm gives 12 and 2 pm gives 14.
    if (zwoelf)
        stunde.Wert = stunde.Wert % 12 + (kennung == Kennung::Nachmittag ? 12 : 0);
    ergebnis = std::chrono::seconds(stunde.Wert * 3600 + minute.Wert * 60 + sekunde.Wert);
    return {true, Leseart::Gelesen, int32_t(text.size())};
}

std::optional<DateTime> Datumsleser::LiesBeides(std::u16string_view text, const Kalenderformat& format,
                                                DateTime heute, std::u16string_view muster) {
    // Keeps today if the whole text is no date, because LiesDatum then leaves it alone; a time on
    // its own is added to this day.
    DateTime tag = heute.Datum();
    TimeSpan uhrzeit;
    text = Trimme(text);
    if (LiesDatum(text, format, muster, heute, tag))
        return tag;
    // Without a colon a time alone isn't tried: 930 or 14h30 gives nothing here, though LiesZeit
    // could read it.
    if (text.find(u':') != text.npos && LiesZeit(text, format, uhrzeit))
        return tag.Plus(uhrzeit);
    // Going backwards makes the date as long as possible. The loop ends at 1, so the date part is
    // never empty, and an empty text doesn't enter it.
    for (size_t ort = text.size(); ort-- > 1;) // "24. 12. 20 10:30": as much of it as can be is the date
        if ((IstWhiteSpace(text[ort]) || text[ort] == u'T') &&
            LiesDatum(text.substr(0, ort), format, muster, heute, tag) &&
            LiesZeit(text.substr(ort + 1), format, uhrzeit))
            return tag.Plus(uhrzeit);
    return std::nullopt;
}

} // namespace Tervan::UI::Controls
