/*
 * Works out a typed sum in one pass, without building a tree. Each level asks the tighter one for
 * its operands, from Summe through Produkt and Potenz to MitVorzeichen and Zahl, and all share
 * rest_, the text not yet read. An empty result at one level is handed up through the others, so a
 * single error voids the whole.
 */
#include "ui/controls/zahlen/Rechner.h"

#include "basis/text/Unicode.h"
#include "basis/zahlen/Arithmetik.h"
#include "basis/zahlen/Zahl.h"

#include <cmath>

namespace Tervan::UI::Controls {

namespace {

constexpr size_t MaxLaenge = 1000;
// Limits the recursion and so the use of the stack: 63 nested parentheses pass, the 64th fails.
constexpr int MaxTiefe = 64;

/// Reads from left to right; a function for each level of what binds tighter. Nothing means failure.
class Leser {
public:
    Leser(std::u16string_view text, const Kultur& kultur) : rest_(text), kultur_(kultur) {}

    // Text left over means failure, as in "2 3", where Summe stops after the 2. The check for a
    // finite result turns down 1/0.
    std::optional<double> Alles() {
        const auto summe = Summe();
        return summe && Ende() && IstEndlich(*summe) ? summe : std::nullopt;
    }

private:
    using Wert = std::optional<double>;

    // The loop gathers from the left, so 10-4-3 is (10-4)-3 = 3. A character that is no + or -
    // stays in rest_ for the caller, such as the closing parenthesis.
    Wert Summe() {
        Wert links = Produkt();
        while (links) {
            const char16_t zeichen = Nimm(u"+-");
            if (!zeichen)
                break;
            const Wert rechts = Produkt();
            links = rechts ? Wert(zeichen == u'+' ? *links + *rechts : *links - *rechts) : std::nullopt;
        }
        return links;
    }
    Wert Produkt() {
        Wert links = Potenz();
        while (links) {
            const char16_t zeichen = Nimm(u"*/");
            if (!zeichen)
                break;
            const Wert rechts = Potenz();
            links = rechts ? Wert(zeichen == u'*' ? *links * *rechts : *links / *rechts) : std::nullopt;
        }
        return links;
    }
    // The exponent calls Potenz again and so binds to the right: 2^3^2 is 2^9 = 512. The base
    // already has its sign, which makes -2^2 the square of -2.
    Wert Potenz() {
        const Wert basis = MitVorzeichen();
        if (!basis || !Nimm(u"^"))
            return basis;
        const Wert exponent = Tiefer(&Leser::Potenz);
        return exponent ? Wert(std::pow(*basis, *exponent)) : std::nullopt;
    }
    Wert MitVorzeichen() {
        switch (Nimm(u"-+(")) {
        case u'-': {
            const Wert wert = Tiefer(&Leser::MitVorzeichen);
            return wert ? Wert(-*wert) : std::nullopt;
        }
        case u'+':
            return Tiefer(&Leser::MitVorzeichen);
        case u'(': {
            const Wert wert = Tiefer(&Leser::Summe);
            return Nimm(u")") ? wert : std::nullopt;
        }
        default:
            return Zahl();
        }
    }
    // Gathers digits and decimal separators and leaves it to LiesZahl to judge them. In German
    // "1.5" ends at the point; the ".5" left over makes Alles fail.
    Wert Zahl() {
        Ende();
        size_t n = 0;
        while (n < rest_.size())
            if (rest_[n] >= u'0' && rest_[n] <= u'9')
                n++;
            else if (rest_.substr(n).starts_with(kultur_.Dezimal))
                n += kultur_.Dezimal.size();
            else
                break;
        const std::u16string_view ziffern = rest_.substr(0, n);
        rest_.remove_prefix(n);
        return n ? LiesZahl<double>(ziffern, kultur_) : std::nullopt;
    }

    // Signs, parentheses and exponents recurse through here, so that tiefe_ counts them together.
    Wert Tiefer(Wert (Leser::*was)()) {
        if (tiefe_ + 1 >= MaxTiefe)
            return std::nullopt;
        tiefe_++;
        const Wert wert = (this->*was)();
        tiefe_--;
        return wert;
    }
    /// Passes over white space; true when nothing follows.
    bool Ende() {
        while (!rest_.empty() && IstWhiteSpace(rest_[0]))
            rest_.remove_prefix(1);
        return rest_.empty();
    }
    /// The next character, if it is one of these.
    char16_t Nimm(std::u16string_view zeichen) {
        if (Ende() || zeichen.find(rest_[0]) == zeichen.npos)
            return 0;
        const char16_t c = rest_[0];
        rest_.remove_prefix(1);
        return c;
    }

    std::u16string_view rest_;
    const Kultur& kultur_;
    int tiefe_ = 0;
};

} // namespace

std::optional<double> Rechne(std::u16string_view ausdruck, const Kultur& kultur) {
    return ausdruck.size() <= MaxLaenge ? Leser(ausdruck, kultur).Alles() : std::nullopt;
}

} // namespace Tervan::UI::Controls
