/*
 * Runs regular expressions on ICU within limits of time and memory. BaueVollesWerk rewrites the
 * pattern with Uebersetze, compiles it and returns a Werk, or null and a reason if ICU refuses it.
 * The Werk keeps the compiled pattern, and its Beginne makes a Gang for one text, which holds the
 * matcher and the clock. All searches of a Gang draw on one allowance of time; once ICU's
 * callbacks find it spent, Finde ends with a TimeoutException.
 */
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Ausdruckwerk.h"
#include "basis/zahlen/Uhr.h"

#include <unicode/regex.h>

namespace Tervan {
namespace {

/// Frames of the ways not yet tried stand on the heap, up to this size.
constexpr int32_t Wegspeicher = 64 << 20;
/// An honest expression reads at least so many units in a millisecond, also on a busy machine.
constexpr int64_t Lesetempo = 2'000;

class Werk;

class Gang : public Ausdruckgang {
public:
    Gang(const icu::RegexPattern& muster, std::u16string_view text, int64_t frist);
    bool Finde(size_t ab, std::vector<Stelle>& stellen) override;

private:
    // ICU hands back the pointer given at registration. A false result stops the search with an
    // error, which Pruefe turns into an exception.
    static UBool BeiSchritten(const void* gang, int32_t) {
        return static_cast<Gang*>(const_cast<void*>(gang))->HatZeit();
    }
    static UBool BeiOrt(const void* gang, int64_t ort) {
        return static_cast<Gang*>(const_cast<void*>(gang))->RueckeVor(ort);
    }
    /// Long texts get more time, but only for what has been read: so one line can't eat up that of all.
    bool HatZeit() const { return JetztMs() - beginn_ <= frist_ + (ort_ - ab_) / Lesetempo; }
    /// Called for every unit, so the clock is asked for every 32nd only.
    bool RueckeVor(int64_t ort) {
        ort_ = ort;
        return ++rufe_ % 32 != 0 || HatZeit();
    }
    void Pruefe(UErrorCode fehler) const;

    std::unique_ptr<icu::RegexMatcher> matcher_;
    // A beginn_ of 0 means that no search has started. ab_ is the offset of the first search and
    // ort_ how far the current one has come, so 100,000 units read in between add 50 ms to frist_.
    int64_t frist_, beginn_ = 0, ab_ = 0, ort_ = 0;
    uint32_t rufe_ = 0;
};

void Gang::Pruefe(UErrorCode fehler) const {
    if (U_SUCCESS(fehler))
        return;
    if (fehler == U_MEMORY_ALLOCATION_ERROR)
        throw OutOfMemoryException();
    // Every other error counts as too much effort, a full stack of untried ways included.
    throw TimeoutException(u"Der reguläre Ausdruck braucht zu lange.");
}

Gang::Gang(const icu::RegexPattern& muster, std::u16string_view text, int64_t frist) : frist_(frist) {
    UErrorCode fehler = U_ZERO_ERROR;
    matcher_.reset(muster.matcher(fehler));
    Pruefe(fehler);
    // The matcher keeps a shallow clone of this UText, so it can be closed here, but the
    // characters themselves have to outlive the Gang.
    UText quelle = UTEXT_INITIALIZER;
    utext_openUChars(&quelle, text.data(), static_cast<int64_t>(text.size()), &fehler);
    matcher_->reset(&quelle);
    utext_close(&quelle);
    matcher_->setStackLimit(Wegspeicher, fehler);
    // ICU keeps this pointer, so the Gang must stay at its address as long as it searches.
    matcher_->setMatchCallback(BeiSchritten, this, fehler);
    matcher_->setFindProgressCallback(BeiOrt, this, fehler);
    Pruefe(fehler);
}

bool Gang::Finde(size_t ab, std::vector<Stelle>& stellen) {
    // The clock starts with the first search, not with the constructor, and isn't reset by later
    // ones.
    if (beginn_ == 0) {
        beginn_ = JetztMs();
        ab_ = static_cast<int64_t>(ab);
    }
    ort_ = static_cast<int64_t>(ab);
    UErrorCode fehler = U_ZERO_ERROR;
    bool gefunden = matcher_->find(ort_, fehler);
    Pruefe(fehler);
    if (!gefunden)
        return false;
    // Entry 0 is the whole match, the groups follow from 1. For a group that took no part ICU
    // gives -1, which the cast turns into the largest size_t, the same as npos.
    stellen.resize(matcher_->groupCount() + 1);
    for (int32_t i = 0; i < static_cast<int32_t>(stellen.size()); i++)
        stellen[i] = {static_cast<size_t>(matcher_->start64(i, fehler)),
                      static_cast<size_t>(matcher_->end64(i, fehler))};
    return true;
}

class Werk : public Ausdruckwerk {
public:
    Werk(std::unique_ptr<const icu::RegexPattern> muster, int64_t frist)
        : muster_(std::move(muster)), frist_(frist) {}

    std::unique_ptr<Ausdruckgang> Beginne(std::u16string_view text) const override {
        // The matcher refers to the pattern without owning it, so the Werk has to outlive the
        // Gang.
        return std::make_unique<Gang>(*muster_, text, frist_);
    }
    size_t Gruppe(std::u16string_view name) const override {
        UErrorCode fehler = U_ZERO_ERROR;
        icu::UnicodeString icuName(false, name.data(), static_cast<int32_t>(name.size()));
        int32_t nummer = muster_->groupNumberFromName(icuName, fehler);
        // An unknown name gives 0, which can't be mistaken for a named group, since 0 is the whole
        // match.
        return U_SUCCESS(fehler) ? static_cast<size_t>(nummer) : 0;
    }

private:
    std::unique_ptr<const icu::RegexPattern> muster_;
    int64_t frist_;
};

/// How long "{2}", "{2,}" or "{2,5}" is; 0 for braces that count nothing.
size_t Zaehler(std::u16string_view muster) {
    constexpr std::u16string_view ziffern = u"0123456789";
    // Starts behind the brace. In "{2,5}" the digits end at 2, behind the comma they end at 4,
    // where "}" stands, and the result is 5. "{,5}" stops at 1 and counts nothing.
    size_t ende = std::min(muster.find_first_not_of(ziffern, 1), muster.size());
    if (ende == 1)
        return 0;
    if (muster.substr(ende).starts_with(u','))
        ende = std::min(muster.find_first_not_of(ziffern, ende + 1), muster.size());
    return muster.substr(ende).starts_with(u'}') ? ende + 1 : 0;
}

/// Up to the end of what closes it, or all.
size_t Bis(std::u16string_view muster, std::u16string_view schluss) {
    const size_t ort = muster.find(schluss);
    return ort == muster.npos ? muster.size() : ort + schluss.size();
}

/// The engine takes braces and, within sets, brackets and "&" for more than others do.
std::u16string Uebersetze(std::u16string_view muster) {
    std::u16string ziel;
    // Whether the current place is within a set, where other characters need a backslash than
    // outside: "a{b}" becomes "a\{b\}" and "[a&&b]" becomes "[a\&\&b]", while "a{2}" stays as it
    // is.
    bool menge = false;
    // The length can exceed what is left, as for a single backslash at the end, so it is capped.
    for (size_t laenge; !muster.empty(); muster.remove_prefix(std::min(laenge, muster.size()))) {
        const char16_t c = muster[0], n = muster.size() > 1 ? muster[1] : u'\0';
        laenge = 1;
        if (c == u'\\') {
            const bool klammer =
                muster.size() > 2 && muster[2] == u'{' && (n == u'p' || n == u'P' || n == u'x' || n == u'N');
            // Escapes are copied whole, up to "\E" or the closing brace where they have one;
            // otherwise the brace of "\p{L}" would get a backslash.
            laenge = n == u'Q' ? Bis(muster, u"\\E") : klammer ? Bis(muster, u"}") : 2;
        } else if (menge) {
            if (c == u'[' && n == u':')
                laenge = Bis(muster, u":]");
            else if (c == u'[' || c == u'&')
                ziel += u'\\';
            // An escaped "]" doesn't get here, and "[:alpha:]" was taken in one piece, so its
            // bracket doesn't end the set.
            menge = c != u']';
        } else if (c == u'[') {
            menge = true;
            laenge += n == u'^';
            laenge += muster.substr(laenge).starts_with(u']'); // as the first one, it belongs to the set
        } else if (c == u'{' && Zaehler(muster) > 0) {
            laenge = Zaehler(muster);
        } else if (c == u'{' || c == u'}') {
            ziel += u'\\';
        }
        ziel += muster.substr(0, laenge);
    }
    return ziel;
}

} // namespace

std::shared_ptr<const Ausdruckwerk> BaueVollesWerk(std::u16string_view muster, const Ausdruck::Regeln& regeln,
                                                   std::u16string& grund) {
    uint32_t wahl =
        (regeln.GrossKleinEgal ? UREGEX_CASE_INSENSITIVE : 0) | (regeln.Mehrzeilig ? UREGEX_MULTILINE : 0);
    const std::u16string uebersetzt = Uebersetze(muster);
    // An alias without a copy, so uebersetzt has to live until the pattern is compiled.
    icu::UnicodeString text(false, uebersetzt.data(), static_cast<int32_t>(uebersetzt.size()));
    UParseError ort{};
    UErrorCode fehler = U_ZERO_ERROR;
    std::unique_ptr<icu::RegexPattern> fertig(icu::RegexPattern::compile(text, wahl, ort, fehler));
    if (fehler == U_MEMORY_ALLOCATION_ERROR)
        throw OutOfMemoryException();
    if (U_SUCCESS(fehler))
        return std::make_shared<Werk>(std::move(fertig), regeln.Frist);
    // The quoted context comes from the rewritten pattern and may show backslashes that the caller
    // didn't write.
    grund = u"ungültig bei „" + std::u16string(ort.preContext) + u"“";
    return nullptr;
}

} // namespace Tervan
