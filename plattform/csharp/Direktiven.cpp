/*
 * Reads the lines of a C# text that begin with "#" and tells the reader of the text where to go
 * on. For each such place Lies stores a jump, either to the end of the line or over the branches
 * that don't count; a second reading takes the stored jump, so symbols and open branches change
 * only once. Along the way #line, #nullable and messages are gathered in lists in the order of the
 * text, and Nullbar searches its list by place. New places must therefore come in ascending order,
 * and SchliesseAb belongs after the last one.
 */
#include "plattform/csharp/Direktiven.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Zerleger.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

// Besides the usual space, the byte order mark (FEFF) and the no-break space (A0) count.
bool IstLuecke(char16_t c) {
    return c == u' ' || c == u'\t' || c == u'\f' || c == u'\v' || c == 0xFEFF || c == 0xA0;
}

std::u16string_view OhneLuecken(std::u16string_view text) {
    while (!text.empty() && IstLuecke(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && IstLuecke(text.back()))
        text.remove_suffix(1);
    return text;
}

/// Takes the word at the beginning of the text, and the space behind it.
std::u16string_view NimmWort(std::u16string_view& text) {
    // The word is empty if the text begins with some other character; nothing but space is taken
    // then.
    size_t n = 0;
    while (n < text.size() && IstNamensteil(text[n]))
        n++;
    std::u16string_view wort = text.substr(0, n);
    text = OhneLuecken(text.substr(n));
    return wort;
}

// Leaves the text untouched when the sign isn't there, so callers can try one sign after another.
bool Nimm(std::u16string_view& text, std::u16string_view zeichen) {
    if (!text.starts_with(zeichen))
        return false;
    text = OhneLuecken(text.substr(zeichen.size()));
    return true;
}

/// What stands behind #if and #elif. Remarks end it.
class Bedingung {
public:
    Bedingung(std::u16string_view text, const std::set<std::u16string, std::less<>>& symbole)
        : text_(OhneLuecken(text)), symbole_(symbole) {}

    // Each level calls the one that binds tighter: Oder, Und, Gleich, Einzeln. "A || B && C" is
    // thus read as A or (B and C).
    bool Oder() {
        bool wert = Und();
        // Uses |= and not ||, because the right side has to be read even when the result is
        // already certain. Otherwise its text would be left over for the next level. Und does the
        // same with &=.
        while (Nimm(text_, u"||"))
            wert |= Und();
        return wert;
    }

private:
    bool Und() {
        bool wert = Gleich();
        while (Nimm(text_, u"&&"))
            wert &= Gleich();
        return wert;
    }
    // Goes from left to right: "A == B != C" compares the result of the first pair with C.
    bool Gleich() {
        bool wert = Einzeln();
        for (;;)
            if (Nimm(text_, u"=="))
                wert = wert == Einzeln();
            else if (Nimm(text_, u"!="))
                wert = wert != Einzeln();
            else
                return wert;
    }
    bool Einzeln() {
        bool nicht = false;
        // Leaves "!=" alone, which would otherwise lose its "!" here. Each "!" turns the result
        // round, so "!!A" is A.
        while (!text_.starts_with(u"!=") && Nimm(text_, u"!"))
            nicht = !nicht;
        // The depth is limited because each parenthesis costs several nested calls on the stack.
        // From 100 on, "(" is no longer taken as one.
        if (tiefe_ < 100 && Nimm(text_, u"(")) {
            tiefe_++;
            bool wert = Oder();
            // A closing parenthesis that isn't there is passed over without a message.
            Nimm(text_, u")");
            tiefe_--;
            return wert != nicht;
        }
        std::u16string_view wort = NimmWort(text_);
        // The words true and false win over symbols of the same name; an unknown symbol is false.
        bool wert = wort == u"true" || (wort != u"false" && symbole_.contains(wort));
        return wert != nicht;
    }

    std::u16string_view text_;
    const std::set<std::u16string, std::less<>>& symbole_;
    int tiefe_ = 0;
};

} // namespace

// Stops on the character that ends the line, not behind it, or at the end of the text.
int32_t Direktiven::Zeilenschluss(int32_t ort) const {
    while (static_cast<size_t>(ort) < text_.size() && !IstZeilenende(text_[ort]))
        ort++;
    return ort;
}

int32_t Direktiven::Lies(int32_t ort) {
    // Reading may go back to an earlier place. Running the line again would open a second #if or
    // repeat a message, so the stored answer is used.
    if (!spruenge_.empty() && ort <= spruenge_.back().von)
        return Weiter(ort);
    int32_t nach = LiesNeue(ort);
    // Appending keeps the list sorted by "von", which the binary search in Weiter relies on.
    spruenge_.push_back({ort, nach});
    return nach;
}

int32_t Direktiven::Weiter(int32_t ort) const {
    auto sprung = std::ranges::lower_bound(spruenge_, ort, {}, &Sprung::von);
    // A "#" without a stored jump only skips its own line.
    return sprung != spruenge_.end() && sprung->von == ort ? sprung->nach : Zeilenschluss(ort);
}

int32_t Direktiven::LiesNeue(int32_t ort) {
    int32_t schluss = Zeilenschluss(ort);
    std::u16string_view rest = OhneLuecken(text_.substr(ort + 1, schluss - ort - 1));
    std::u16string_view wort = NimmWort(rest);
    if (wort == u"if") {
        // Remembers whether a branch has been taken yet. If the condition is false, Ueberspringe
        // looks for one that holds.
        zweige_.push_back(Gilt(rest));
        return zweige_.back() ? schluss : Ueberspringe(schluss);
    }
    if (wort == u"elif" || wort == u"else") {
        if (zweige_.empty())
            return Melde(ort, u"CS1028", u"Unerwartete Präprozessoranweisung."), schluss;
        return Ueberspringe(schluss); // the branch before it has been read
    }
    if (wort == u"endif") {
        if (zweige_.empty())
            Melde(ort, u"CS1028", u"Unerwartete Präprozessoranweisung.");
        else
            zweige_.pop_back();
    } else if (wort == u"define") {
        symbole_.emplace(NimmWort(rest));
    } else if (wort == u"undef") {
        symbole_.erase(std::u16string(NimmWort(rest)));
    } else if (wort == u"line") {
        LiesZeilenangabe(rest, schluss);
    } else if (wort == u"nullable") {
        std::u16string_view wie = NimmWort(rest);
        // "#nullable enable warnings" concerns only warnings and leaves the annotations as they
        // were. "restore" stores nothing as the value, which differs from having no entry: it ends
        // the effect of the lines before it.
        if (!rest.starts_with(u"warnings"))
            nullbar_.push_back({ort, wie == u"restore" ? std::nullopt : std::optional(wie == u"enable")});
    } else if (wort == u"error" || wort == u"warning") {
        bool fehler = wort == u"error";
        Melde(ort, fehler ? u"CS1029" : u"CS1030", std::u16string(rest));
        // Melde enters everything as an error; the entry just made is lowered here.
        if (!fehler)
            fehler_.back().Schwere = DiagnosticSeverity::Warning;
    }
    return schluss;
}

/// Over the branches that don't count, to the end of the line that begins or ends the next one.
int32_t Direktiven::Ueberspringe(int32_t ort) {
    // Counts the #if lines inside the skipped part, so that their #else and #endif aren't taken
    // for those of the outer one.
    int tiefe = 0;
    while (static_cast<size_t>(ort) < text_.size()) {
        ort++; // the end of a line; of CR LF the second one is a line without anything
        int32_t anfang = ort;
        while (static_cast<size_t>(ort) < text_.size() && IstLuecke(text_[ort]))
            ort++;
        int32_t schluss = Zeilenschluss(ort);
        if (static_cast<size_t>(ort) < text_.size() && text_[ort] == u'#') {
            std::u16string_view rest = OhneLuecken(text_.substr(ort + 1, schluss - ort - 1));
            std::u16string_view wort = NimmWort(rest);
            if (wort == u"if") {
                tiefe++;
            } else if (wort == u"endif") {
                if (tiefe-- == 0) {
                    zweige_.pop_back();
                    return schluss;
                }
            } else if (tiefe == 0 && !zweige_.back() &&
                       (wort == u"else" || (wort == u"elif" && Gilt(rest)))) {
                // Reached only if no branch has counted before. With "#if A", "#elif B", "#else"
                // and only B defined, the stop is here at #elif; #else later finds the flag set
                // and skips on to #endif.
                zweige_.back() = true;
                return schluss;
            }
        }
        ort = std::max(anfang, schluss);
    }
    // The text ended inside the branch. The #if stays open, which lets SchliesseAb report it.
    return ort;
}

bool Direktiven::Gilt(std::u16string_view bedingung) const { return Bedingung(bedingung, symbole_).Oder(); }

void Direktiven::LiesZeilenangabe(std::u16string_view rest, int32_t naechsteZeile) {
    Zeilenangabe angabe{.Ort = naechsteZeile};
    // The numbers in the text count from 1, those stored from 0. Something that isn't a number is
    // taken as 1 and gives 0.
    auto zahl = [&] { return LiesGanzzahl<int32_t>(NimmWort(rest)).value_or(1) - 1; };
    auto stelle = [&](int32_t& zeile, int32_t& spalte) {
        Nimm(rest, u"(");
        zeile = zahl();
        Nimm(rest, u",");
        spalte = zahl();
        Nimm(rest, u")");
    };
    if (rest.starts_with(u"(")) {
        stelle(angabe.Zeile, angabe.Spalte);
        Nimm(rest, u"-");
        stelle(angabe.Endzeile, angabe.Endspalte);
        // The offset is a count and not a position, so the 1 that zahl() takes off is added again.
        // "(3, 5) - (3, 9) 4" gives 2, 4, 2, 8 and 4.
        if (!rest.empty() && rest[0] != u'"')
            angabe.Versatz = zahl() + 1;
    } else if (rest.starts_with(u"hidden")) {
        // Makes no entry, so the one before it remains in force.
        return;
    } else if (!rest.starts_with(u"default")) {
        angabe.Zeile = zahl();
    }
    // The path is a view into the text and is valid only as long as that is. Without one, the path
    // of the entry before is taken over, except after "default", where Zeile stays -1.
    if (size_t ende = rest.find(u'"', 1); rest.starts_with(u'"') && ende != rest.npos)
        angabe.Pfad = rest.substr(1, ende - 1);
    else if (angabe.Zeile >= 0 && !zeilen_.empty())
        angabe.Pfad = zeilen_.back().Pfad;
    zeilen_.push_back(angabe);
}

std::optional<bool> Direktiven::Nullbar(int32_t ort) const {
    // Finds the first entry behind the place; the one before it counts. An entry exactly at the
    // place already has effect.
    auto naechste = std::ranges::upper_bound(nullbar_, ort, {}, &Nullangabe::ort);
    return naechste == nullbar_.begin() ? std::nullopt : std::prev(naechste)->an;
}

void Direktiven::SchliesseAb() {
    // Gives one message however many #if are open.
    if (!zweige_.empty())
        Melde(static_cast<int32_t>(text_.size()), u"CS1027", u"#endif erwartet.");
    spruenge_.shrink_to_fit();
}

void Direktiven::Melde(int32_t ort, const char16_t* id, std::u16string text) {
    fehler_.push_back({{ort, Zeilenschluss(ort)}, id, std::move(text)});
}

} // namespace Tervan::CSharp
