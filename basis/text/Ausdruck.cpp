/*
 * Wraps the engines for regular expressions: Baue picks one by the rules, a Suchlauf walks through
 * a text match by match, and a Treffer answers for groups and fills in templates. Finde is a
 * Suchlauf that stops after its first match. The Suchlauf reuses one Treffer, so what Weiter
 * points to changes with the next call.
 */
#include "basis/text/Ausdruck.h"

#include "basis/text/Ausdruckwerk.h"

namespace Tervan {

namespace {

/// Nobody writes longer ones, and some take seconds to translate.
constexpr size_t Hoechstlaenge = 10'000;

} // namespace

std::optional<Ausdruck> Ausdruck::Baue(std::u16string_view muster, const Regeln& regeln,
                                       std::u16string* grund) {
    // Stands as the reason if the pattern is too long; otherwise the engine gets it to fill in its
    // own.
    std::u16string warum = u"länger als 10000 Zeichen";
    std::shared_ptr<const Ausdruckwerk> werk;
    if (muster.size() <= Hoechstlaenge)
        werk = (regeln.Linear ? BaueLinearesWerk : BaueVollesWerk)(muster, regeln, warum);
    if (werk)
        return Ausdruck(std::move(werk));
    if (grund)
        *grund = std::move(warum);
    return {};
}

std::optional<Treffer> Ausdruck::Finde(std::u16string_view text, size_t ab) const {
    Suchlauf lauf(*this, text, ab);
    if (!lauf.Weiter())
        return {};
    return std::move(lauf.treffer_);
}

// Suchlauf ------------------------------------------------------------------

Suchlauf::Suchlauf(const Ausdruck& ausdruck, std::u16string_view text, size_t ab)
    : gang_(ausdruck.werk_->Beginne(text)), ab_(IstImPaar(text, ab) ? ab + 1 : ab) {
    treffer_.werk_ = ausdruck.werk_;
    treffer_.text_ = text;
}

Suchlauf::~Suchlauf() = default;

const Treffer* Suchlauf::Weiter() {
    // After an empty match at the very end `ab_` lies one beyond the text, which ends the search.
    if (ab_ > treffer_.text_.size() || !gang_->Finde(ab_, treffer_.stellen_))
        return nullptr;
    ab_ = treffer_.Ende();
    // An empty match would be found again at the same place for ever, so the search steps over one
    // character, which is two units for a surrogate pair.
    if (treffer_.Laenge() == 0)
        ab_ += IstImPaar(treffer_.text_, ab_ + 1) ? 2 : 1;
    return &treffer_;
}

// Treffer -------------------------------------------------------------------

std::optional<std::u16string_view> Treffer::Gruppe(size_t nummer) const {
    // A group that took no part in the match gives nothing, unlike one that matched an empty
    // stretch.
    if (nummer >= stellen_.size() || stellen_[nummer].Anfang == text_.npos)
        return {};
    auto [anfang, ende] = stellen_[nummer];
    return text_.substr(anfang, ende - anfang);
}

std::optional<std::u16string_view> Treffer::Gruppe(std::u16string_view name) const {
    size_t nummer = werk_->Gruppe(name);
    // 0 stands for an unknown name here, as the whole match is reached by number only.
    return nummer == 0 ? std::nullopt : Gruppe(nummer);
}

namespace {

bool NurZiffern(std::u16string_view text) {
    return !text.empty() && text.find_first_not_of(u"0123456789") == text.npos;
}

/// A number too large for any group stays too large.
size_t Nummer(std::u16string_view ziffern) {
    // Capped after each digit, so the multiplication starts from a thousand million at most and
    // cannot overflow 64 bits.
    size_t nummer = 0;
    for (char16_t c : ziffern)
        nummer = std::min<size_t>(nummer * 10 + (c - u'0'), 1'000'000'000);
    return nummer;
}

} // namespace

std::u16string Treffer::Ersatz(std::u16string_view vorlage) const {
    std::u16string text;
    for (;;) {
        size_t dollar = vorlage.find(u'$');
        text += vorlage.substr(0, dollar);
        if (dollar == vorlage.npos)
            return text;
        vorlage.remove_prefix(dollar + 1);

        if (vorlage.starts_with(u'$')) {
            text += u'$';
            vorlage.remove_prefix(1);
            continue;
        }
        // Without a closing brace the name comes out empty, as a brace is no digit.
        size_t klammer = vorlage.starts_with(u'{') ? vorlage.find(u'}') : vorlage.npos;
        auto name = klammer != vorlage.npos ? vorlage.substr(1, klammer - 1)
                                            : vorlage.substr(0, vorlage.find_first_not_of(u"0123456789"));
        // Digits are taken as far as they go: $12 is group 12, while ${1}2 is group 1 followed by
        // a 2.
        bool zahl = NurZiffern(name);
        size_t nummer = zahl ? Nummer(name) : werk_->Gruppe(name);
        // For an unknown group only the dollar is written, and the rest follows as plain text:
        // with groups 0 to 2, "$7x" stays "$7x". 0 counts only when written as a number.
        if (nummer >= stellen_.size() || (nummer == 0 && !zahl)) {
            text += u'$';
            continue;
        }
        text += Gruppe(nummer).value_or(u"");
        vorlage.remove_prefix(klammer != vorlage.npos ? klammer + 1 : name.size());
    }
}

} // namespace Tervan
