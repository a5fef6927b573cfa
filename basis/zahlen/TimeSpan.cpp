/*
 * Writes a TimeSpan as text and reads it back without losing a tick. Both directions work on an
 * unsigned amount and treat the sign apart, as the smallest value has no positive counterpart in
 * int64_t. Leser eats the text from the front and goes on after a mistake; Lies judges once, at
 * the end.
 */
#include "basis/zahlen/TimeSpan.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

using namespace std::chrono_literals;

namespace Tervan {

std::u16string TimeSpan::ToString() const {
    // Negated as unsigned, so min() gives 9223372036854775808 instead of overflowing.
    uint64_t ticks = Ticks() < 0 ? 0 - static_cast<uint64_t>(Ticks()) : Ticks();
    uint64_t sekunden = ticks / 10'000'000, tage = sekunden / 86400;
    std::u16string text = Ticks() < 0 ? u"-" : u"";
    if (tage)
        text += ZahlText(tage) + u'.';
    text += DezimalText(sekunden / 3600 % 24, 2) + u':' + DezimalText(sekunden / 60 % 60, 2) + u':' +
            DezimalText(sekunden % 60, 2);
    // A fraction has all seven places: 40 ms are 400000 ticks and become .0400000.
    if (ticks % 10'000'000)
        text += u'.' + DezimalText(ticks % 10'000'000, 7);
    return text;
}

namespace {

/// Takes a text apart from the front, adds up the ticks and remembers whether all was as expected.
struct Leser {
    std::u16string_view rest;
    uint64_t ticks = 0;
    bool gut = true;

    bool Nimm(char16_t zeichen) {
        bool da = rest.starts_with(zeichen);
        // da counts as 1 or 0 characters.
        rest.remove_prefix(da);
        return da;
    }
    void Erwarte(char16_t zeichen) { gut &= Nimm(zeichen); }
    std::u16string_view Ziffern() {
        auto ziffern = rest.substr(0, rest.find_first_not_of(u"0123456789"));
        rest.remove_prefix(ziffern.size());
        return ziffern;
    }
    void Zahl(TimeSpan einheit, uint64_t hoechstens) {
        auto zahl = LiesGanzzahl<uint64_t>(Ziffern());
        gut &= zahl && *zahl <= hoechstens;
        // After a mistake zahl may be empty, so it is read only while all is well.
        if (gut)
            ticks += *zahl * einheit.Ticks();
    }
    void Bruchteil() {
        std::u16string ziffern(Ziffern());
        gut &= !ziffern.empty() && ziffern.size() <= 7;
        // Filled up on the right, "5" becomes 5000000 ticks, half a second. An empty or overlong
        // run is cut or filled too, so the next line has seven digits to read even after a
        // mistake.
        ziffern.resize(7, u'0');
        ticks += *LiesGanzzahl<uint64_t>(ziffern);
    }
};

} // namespace

std::optional<TimeSpan> TimeSpan::Lies(std::u16string_view text) {
    Leser leser{Trimme(text)};
    bool minus = leser.Nimm(u'-');
    // The first separator decides what the first number means: days before a dot or alone, hours
    // before a colon. So "1.2" is a day and two hours that lack their minutes, and gives nothing.
    size_t trenner = leser.rest.find_first_of(u".:");
    bool nurTage = trenner == text.npos;
    if (nurTage || leser.rest[trenner] == u'.') {
        leser.Zahl(24h, max() / TimeSpan(24h));
        if (!nurTage)
            leser.Erwarte(u'.');
    }
    if (!nurTage) {
        leser.Zahl(1h, 23);
        leser.Erwarte(u':');
        leser.Zahl(1min, 59);
        if (leser.Nimm(u':')) {
            leser.Zahl(1s, 59);
            if (leser.Nimm(u'.'))
                leser.Bruchteil();
        }
    }
    // A minus allows one tick more, which makes min() readable.
    uint64_t grenze = static_cast<uint64_t>(std::numeric_limits<int64_t>::max()) + minus;
    if (!leser.gut || !leser.rest.empty() || leser.ticks > grenze)
        return std::nullopt;
    return TimeSpan(static_cast<int64_t>(minus ? 0 - leser.ticks : leser.ticks));
}

} // namespace Tervan
