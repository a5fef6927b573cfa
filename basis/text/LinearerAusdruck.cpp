/*
 * Runs expressions on RE2, whose time grows with the text alone. BaueLinearesWerk translates the
 * pattern, compiles it and refuses what is invalid or too costly; the resulting Werk starts a Gang
 * for each text. A Gang searches a UTF-8 copy and counts its places back into UTF-16 units. It
 * refers to the compiled pattern inside the Werk, which therefore has to outlive it.
 */
#include "basis/text/Ausdruckwerk.h"

#include <re2/re2.h>

namespace Tervan {
namespace {

/// Bounds states times groups, and so the time for each character: 8,000 cost 100 ms at worst.
constexpr int64_t Hoechstaufwand = 150'000;

/// All word characters one by one would make the machine a hundred times as large as the blocks that hold
/// them.
constexpr const char* Wortzeichen =
    "\\w\\x{AA}\\x{B5}\\x{BA}\\x{C0}-\\x{D6}\\x{D8}-\\x{F6}\\x{F8}-\\x{1FFF}\\x{2C00}-\\x{2DFF}"
    "\\x{3040}-\\x{D7FF}\\x{F900}-\\x{FAFF}\\x{10000}-\\x{1EFFF}";
constexpr const char* Leerzeichen = "\\s\\v\\x{85}\\pZ";

/// The engine reads UTF-8, names groups in another way, and knows only ASCII behind \s and \w.
std::string Uebersetze(std::u16string_view muster) {
    std::string quelle = NachUtf8(muster), ziel;
    bool klasse = false;
    // Inside a class the characters join the list as they are; outside they need brackets of their
    // own, so that a following + applies to the whole set.
    auto menge = [&](const char* zeichen) { ziel += klasse ? zeichen : "[" + std::string(zeichen) + "]"; };
    for (size_t i = 0; i < quelle.size(); i++) {
        char c = quelle[i], n = i + 1 < quelle.size() ? quelle[i + 1] : '\0';
        // A backslash is taken together with its successor, so \[ and \] neither open nor close a
        // class. One at the very end is passed on alone, and RE2 rejects it.
        if (c == '\\' && n != '\0') {
            i++;
            if (n == 's')
                menge(Leerzeichen);
            else if (n == 'w')
                menge(Wortzeichen);
            else
                ziel.append({c, n});
        } else if (!klasse && quelle.compare(i, 3, "(?<") == 0 && i + 3 < quelle.size() &&
                   quelle[i + 3] != '=' && quelle[i + 3] != '!') {
            // Only names come here; (?<= and (?<! are passed on unchanged for RE2 to refuse.
            ziel += "(?P<";
            i += 2;
        } else if (!klasse && c == '[') {
            klasse = true;
            ziel += c;
            if (n == '^')
                ziel += quelle[++i];
            // A ] directly behind [ or [^ is a member and doesn't close the class, as in []\d].
            if (i + 1 < quelle.size() && quelle[i + 1] == ']')
                ziel += quelle[++i];
        } else {
            klasse = klasse && c != ']';
            ziel += c;
        }
    }
    return ziel;
}

/// Units of UTF-16 that begin in a piece of UTF-8.
size_t Einheiten(std::string_view utf8) {
    // Continuation bytes count nothing, and a lead byte from F0 on counts two for its surrogate
    // pair: "ä😀" has six bytes and three units.
    size_t zahl = 0;
    for (unsigned char c : utf8)
        zahl += (c & 0xC0) != 0x80 ? 1 + (c >= 0xF0) : 0;
    return zahl;
}

class Gang : public Ausdruckgang {
public:
    Gang(const RE2& muster, std::u16string_view text)
        : muster_(muster), text_(NachUtf8(text)), gruppen_(muster.NumberOfCapturingGroups() + 1) {}

    bool Finde(size_t ab, std::vector<Stelle>& stellen) override {
        // If `ab` lies inside a pair, this ends behind it: from 1 in "😀a" the search starts at 2.
        while (ort_ < ab)
            Schritt();
        // Gets the whole text with a starting place, not just the rest, so that \b sees the
        // character before it.
        if (!muster_.Match(text_, byte_, text_.size(), RE2::UNANCHORED, gruppen_.data(),
                           static_cast<int>(gruppen_.size())))
            return false;
        size_t anfang = gruppen_[0].data() - text_.data();
        // The count needs the old byte_, so ort_ moves first. Both stop at the beginning of the
        // hit, from which Ort then counts; they never go back, because `ab` only grows.
        ort_ += Einheiten(std::string_view(text_).substr(byte_, anfang - byte_));
        byte_ = anfang;
        stellen.assign(gruppen_.size(), {});
        // A group that took no part has a null pointer and keeps npos, unlike one that caught an
        // empty piece.
        for (size_t i = 0; i < gruppen_.size(); i++)
            if (gruppen_[i].data())
                stellen[i] = Ort({gruppen_[i].data(), gruppen_[i].size()});
        return true;
    }

private:
    void Schritt() {
        ort_ += static_cast<unsigned char>(text_[byte_]) >= 0xF0 ? 2 : 1;
        do
            byte_++;
        while (byte_ < text_.size() && (text_[byte_] & 0xC0) == 0x80);
    }
    Stelle Ort(std::string_view gruppe) const {
        const char* anfang = text_.data() + byte_;
        size_t ort = ort_ + Einheiten({anfang, static_cast<size_t>(gruppe.data() - anfang)});
        return {ort, ort + Einheiten(gruppe)};
    }

    const RE2& muster_;
    // The entries of gruppen_ point into this copy, so it must stay unchanged.
    std::string text_;
    std::vector<re2::StringPiece> gruppen_;
    size_t byte_ = 0, ort_ = 0; // the same place in both encodings
};

class Werk : public Ausdruckwerk {
public:
    Werk(const std::string& muster, const RE2::Options& wahl) : muster_(muster, wahl) {}

    const RE2& Muster() const { return muster_; }
    std::unique_ptr<Ausdruckgang> Beginne(std::u16string_view text) const override {
        return std::make_unique<Gang>(muster_, text);
    }
    size_t Gruppe(std::u16string_view name) const override {
        auto& gruppen = muster_.NamedCapturingGroups();
        auto gruppe = gruppen.find(NachUtf8(name));
        return gruppe == gruppen.end() ? 0 : static_cast<size_t>(gruppe->second);
    }

private:
    RE2 muster_;
};

} // namespace

std::shared_ptr<const Ausdruckwerk> BaueLinearesWerk(std::u16string_view muster,
                                                     const Ausdruck::Regeln& regeln, std::u16string& grund) {
    RE2::Options wahl;
    wahl.set_log_errors(false);
    wahl.set_case_sensitive(!regeln.GrossKleinEgal);
    auto werk = std::make_shared<Werk>(Uebersetze(muster), wahl);
    const RE2& fertig = werk->Muster();
    // Too large a pattern isn't a wrong one; it falls through to the second message.
    if (!fertig.ok() && fertig.error_code() != RE2::ErrorPatternTooLarge) {
        grund = u"ungültig bei „" + VonUtf8(fertig.error_arg()) + u"“";
        return nullptr;
    }
    // Without groups up to 3,000 instructions pass, with 50 groups 1,500. The size means something
    // only for a pattern that compiled, hence the order of the tests.
    if (!fertig.ok() ||
        int64_t{fertig.ProgramSize()} * (50 + fertig.NumberOfCapturingGroups()) > Hoechstaufwand) {
        grund = u"zu aufwendig";
        return nullptr;
    }
    return werk;
}

} // namespace Tervan
