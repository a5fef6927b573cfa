/*
 * Parses a condition once into a flat list of nodes and evaluates it later as often as needed.
 * WennLeser descends from the weakest operator to the strongest, "||", "&&", "!", then the
 * comparisons, and appends a node after its operands. The root is therefore the last node, and
 * Gilt starts there and follows the indices downwards. Keys are looked up through the caller's
 * function during evaluation, so the parsed expression holds names and no state. Parse errors are
 * thrown as text and end in TryLies.
 */
#include "app/protokoll/WennAusdruck.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"

#include <cmath>

namespace Tervan::Studio {

namespace {

// A text counts as true unless it is empty, so "0" and "false" as texts are true. A missing value
// is false.
bool Wahr(const Kontextwert& wert) {
    struct {
        bool operator()(std::monostate) const { return false; }
        bool operator()(bool w) const { return w; }
        bool operator()(int64_t w) const { return w != 0; }
        bool operator()(double w) const { return w != 0; }
        bool operator()(const std::u16string& w) const { return !w.empty(); }
    } pruefe;
    return std::visit(pruefe, wert);
}

// A bool is deliberately no number here, so true and 1 are not equal.
std::optional<double> AlsZahl(const Kontextwert& wert) {
    if (auto* ganz = std::get_if<int64_t>(&wert))
        return static_cast<double>(*ganz);
    if (auto* zahl = std::get_if<double>(&wert))
        return *zahl;
    return std::nullopt;
}

// Two numbers are compared by value, whether whole or not: 1 equals 1.0. Otherwise the kinds have
// to match too, so the text '1' is not equal to 1.
bool SindGleich(const Kontextwert& a, const Kontextwert& b) {
    auto zahlA = AlsZahl(a), zahlB = AlsZahl(b);
    return zahlA && zahlB ? *zahlA == *zahlB : a == b;
}

// Hyphen and dot belong to words, so "a-b" is one key and needs no quotes.
bool IstWortzeichen(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'-' ||
           c == u'.' || c == u'_';
}

} // namespace

/// Reads one expression by descent; errors leave it as the text to show.
class WennLeser {
public:
    explicit WennLeser(std::u16string_view text) : text_(text) {}

    WennAusdruck Lies() {
        if (IstLeer(text_))
            throw std::u16string(u"Der Ausdruck ist leer.");
        if (text_.size() > WennAusdruck::MaxZeichen)
            throw Verbinde(u"Der Ausdruck hat mehr als ", WennAusdruck::MaxZeichen, u" Zeichen.");
        Oder();
        Ueberspringe();
        // Oder stops at what it cannot use. For "a b" that is index 2, reported as place 3, since
        // users count from 1.
        if (ort_ < text_.size())
            throw Verbinde(u"Unerwartetes Zeichen an Stelle ", ort_ + 1, u".");
        ergebnis_.text_ = text_;
        // Empties the reader, so Lies can be called once per reader.
        return std::move(ergebnis_);
    }

private:
    using Art = WennAusdruck::Art;

    size_t Oder() {
        size_t links = Und();
        // The loop groups from the left: "a || b || c" becomes (a || b) || c.
        while (Nimm(u"||"))
            links = Neu(Art::Oder, links, Und());
        return links;
    }

    size_t Und() {
        size_t links = Nicht();
        while (Nimm(u"&&"))
            links = Neu(Art::Und, links, Nicht());
        return links;
    }

    size_t Nicht() {
        Ueberspringe();
        // "!=" is excluded so that it is not read as a negation; at this place it ends in the
        // error for a missing value. At the end of the text substr gives an empty view and does
        // not throw.
        if (text_.substr(ort_, 1) != u"!" || text_.substr(ort_, 2) == u"!=")
            return Vergleich();
        ort_++;
        // A row of "!" recurses just as brackets do, so it counts towards the same depth.
        Stufe stufe(*this);
        return Neu(Art::Nicht, Nicht(), 0);
    }

    // Binds tighter than "!", so "!a == b" means !(a == b). There is no loop: in "a == b == c" the
    // second "==" is left over and reported by Lies.
    size_t Vergleich() {
        size_t links = Wert();
        if (Nimm(u"=="))
            return Neu(Art::Gleich, links, Wert());
        if (Nimm(u"!="))
            return Neu(Art::Ungleich, links, Wert());
        return links;
    }

    size_t Wert() {
        Ueberspringe();
        if (ort_ == text_.size())
            throw std::u16string(u"Am Ende fehlt ein Wert.");
        if (text_[ort_] == u'(')
            return Klammer();
        if (text_[ort_] == u'\'')
            return Text();
        size_t ende = ort_;
        while (ende < text_.size() && IstWortzeichen(text_[ende]))
            ende++;
        if (ende == ort_)
            throw Verbinde(u"An Stelle ", ort_ + 1, u" wird ein Wert erwartet, nicht „", text_[ort_], u"“.");
        std::u16string_view wort = text_.substr(ort_, ende - ort_);
        ort_ = ende;
        return Wort(wort);
    }

    size_t Klammer() {
        ort_++;
        Stufe stufe(*this);
        size_t innen = Oder();
        // Nimm has skipped the blanks even when it fails, so the place in the message is that of
        // the next character.
        if (!Nimm(u")"))
            throw Verbinde(u"An Stelle ", ort_ + 1, u" fehlt „)“.");
        return innen;
    }

    size_t Text() {
        // There is no escape: the next quote ends the text, so a text cannot contain one.
        size_t ende = text_.find(u'\'', ort_ + 1);
        if (ende == text_.npos)
            throw Verbinde(u"Der Text ab Stelle ", ort_ + 1, u" ist nicht geschlossen.");
        std::u16string wert(text_.substr(ort_ + 1, ende - ort_ - 1));
        ort_ = ende + 1;
        return Neu(Art::Fest, 0, 0, std::move(wert));
    }

    size_t Wort(std::u16string_view wort) {
        // Spelled exactly so; "True" would be a key.
        if (wort == u"true" || wort == u"false")
            return Neu(Art::Fest, 0, 0, wort == u"true");
        // A word that begins with a digit or hyphen must be a number, so "1a" is an error and not
        // a key.
        if (wort[0] != u'-' && !IstZiffer(wort[0]))
            return Neu(Art::Schluessel, 0, 0, std::u16string(wort));
        // Whole numbers are tried first and stay int64_t; "1.5" falls through to the double below.
        if (auto ganz = LiesGanzzahl<int64_t>(wort))
            return Neu(Art::Fest, 0, 0, *ganz);
        // Programs write these numbers, so they look the same in every culture.
        auto zahl = LiesZahl(wort, Kultur::Invariant());
        if (!zahl || !std::isfinite(*zahl))
            throw Verbinde(u"„", wort, u"“ ist keine Zahl.");
        return Neu(Art::Fest, 0, 0, *zahl);
    }

    // Counts one level for as long as it lives, on errors inside as well. The limit keeps nested
    // input from exhausting the stack.
    struct Stufe {
        explicit Stufe(WennLeser& leser) : tiefe(leser.tiefe_) {
            if (++tiefe > WennAusdruck::MaxTiefe)
                throw Verbinde(u"Der Ausdruck ist tiefer als ", WennAusdruck::MaxTiefe, u" Stufen.");
        }
        ~Stufe() { tiefe--; }
        int& tiefe;
    };

    // Returns an index and not a pointer, because the vector may move its nodes as it grows.
    size_t Neu(Art art, size_t links, size_t rechts, Kontextwert wert = {}) {
        ergebnis_.knoten_.push_back({art, std::move(wert), links, rechts});
        return ergebnis_.knoten_.size() - 1;
    }

    void Ueberspringe() {
        while (ort_ < text_.size() && IstWhiteSpace(text_[ort_]))
            ort_++;
    }

    bool Nimm(std::u16string_view zeichen) {
        Ueberspringe();
        if (!text_.substr(ort_).starts_with(zeichen))
            return false;
        ort_ += zeichen.size();
        return true;
    }

    std::u16string_view text_;
    size_t ort_ = 0;
    int tiefe_ = 0;
    WennAusdruck ergebnis_;
};

std::optional<WennAusdruck> WennAusdruck::TryLies(std::u16string_view text, std::u16string* fehler) {
    try {
        // `fehler` may be null and is written on failure only. Exceptions of other types pass
        // through.
        return WennLeser(text).Lies();
    } catch (std::u16string& meldung) {
        if (fehler)
            *fehler = std::move(meldung);
        return std::nullopt;
    }
}

bool WennAusdruck::Gilt(const std::function<Kontextwert(std::u16string_view)>& lies) const {
    // Needs at least one node, which a successful parse guarantees.
    return Wahr(Wert(knoten_.size() - 1, lies));
}

Kontextwert WennAusdruck::Wert(size_t ort,
                               const std::function<Kontextwert(std::u16string_view)>& lies) const {
    const Knoten& k = knoten_[ort];
    switch (k.art) {
    case Art::Fest:
        return k.wert;
    case Art::Schluessel:
        return lies(std::get<std::u16string>(k.wert));
    case Art::Nicht:
        return !Wahr(Wert(k.links, lies));
    case Art::Und:
        // The right side is not evaluated when the left one decides, so its keys are not looked
        // up. The result is a bool, not the value of an operand.
        return Wahr(Wert(k.links, lies)) && Wahr(Wert(k.rechts, lies));
    case Art::Oder:
        return Wahr(Wert(k.links, lies)) || Wahr(Wert(k.rechts, lies));
    default:
        // Serves both comparisons: for "!=" the right side is false, so equal values give false. A
        // new Art without its own case would end up here.
        return SindGleich(Wert(k.links, lies), Wert(k.rechts, lies)) == (k.art == Art::Gleich);
    }
}

} // namespace Tervan::Studio
