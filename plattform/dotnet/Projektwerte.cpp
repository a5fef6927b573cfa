/*
 * Keeps the properties of a project, puts their values into texts and decides conditions. Values
 * enter through Lege; Ersetze reads them back through Hole for plain names and through Rechne for
 * the one function it knows. Gilt hands a condition to Bedingungsleser, which reads it by
 * recursive descent and calls Ersetze for its operands. What can't be computed is thrown as
 * Unmoeglich once it is needed. Limits on length, nesting and copied characters stop input that
 * grows too far.
 */
#include "plattform/dotnet/Projektwerte.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/dotnet/Dateimuster.h"

namespace Tervan::Dotnet {

namespace {
// Values that name each other grow very quickly.
constexpr size_t MaxWert = 1 << 16, MaxWerte = 1 << 22, MaxErsetzte = 1 << 30, MaxGrund = 300;

/// Where the bracket ends that begins there; npos when it doesn't.
size_t Klammerende(std::u16string_view text, size_t anfang) {
    // `anfang` must be the place of the opening bracket. In `(a(b)c)` the depth goes 1, 2, 1, 0 at
    // the brackets, and the answer is 6.
    int tiefe = 0;
    for (size_t i = anfang; i < text.size(); i++) {
        tiefe += int(text[i] == u'(') - int(text[i] == u')');
        if (tiefe == 0)
            return i;
    }
    return text.npos;
}
} // namespace

// The setters all end here. A fixed value stays, and later ones are dropped silently, even from a
// second SetzeFest. Keys are in lower case, so `TargetFramework` and `targetframework` share one
// place.
void Projektwerte::Lege(std::u16string_view name, Wert wert) {
    Wert& platz = werte_[NachKlein(name)];
    if (platz.Fest)
        return;
    // The old text leaves the total as the new one enters: 10 characters replaced by 4 lower it by
    // 6. This must come before the move, after which the size of `wert` can't be relied on.
    laenge_ = laenge_ - platz.Text.size() + wert.Text.size();
    platz = std::move(wert);
    if (laenge_ > MaxWerte)
        throw Ausnahme(u"Die Eigenschaften des Projekts sind zusammen zu lang.");
}
void Projektwerte::SetzeFest(std::u16string_view name, std::u16string wert) {
    Lege(name, {.Text = std::move(wert), .Fest = true});
}
void Projektwerte::Setze(std::u16string_view name, std::u16string wert) {
    Lege(name, {.Text = std::move(wert)});
}
void Projektwerte::SetzeUnmoeglich(std::u16string_view name, std::u16string grund) {
    Lege(name, {.Grund = std::u16string(Kuerze(grund, MaxGrund))});
}

// An entry hides the environment variable of the same name, even when its text is empty.
std::u16string Projektwerte::Hole(std::u16string_view name) const {
    auto wert = werte_.find(NachKlein(name));
    if (wert == werte_.end())
        return Umgebungsvariable(name).value_or(u"");
    if (!wert->second.Grund.empty())
        throw Unmoeglich(wert->second.Grund);
    return wert->second.Text;
}

// Only `text` is searched, not the values put in, so a `$(B)` inside a value stays as it is and
// names can't lead in a circle.
std::u16string Projektwerte::Ersetze(std::u16string_view text) const {
    std::u16string ganz;
    for (size_t anfang; (anfang = text.find(u"$(")) != text.npos;) {
        const size_t ende = Klammerende(text, anfang + 1);
        if (ende == text.npos)
            break; // it stands for itself
        const std::u16string_view name = text.substr(anfang + 2, ende - anfang - 2);
        const bool istName =
            !name.empty() &&
            name.find_first_not_of(u"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-") ==
                name.npos;
        ganz += text.substr(0, anfang);
        ganz += istName ? Hole(name) : Rechne(name);
        // Counts the whole result so far, not just the new piece: with 3 characters in A,
        // `$(A)$(A)` adds 3 and then 6. The sum goes on across calls.
        ersetzte_ += ganz.size();
        // Checked after each insertion: ten copies of 10,000 characters stop at the seventh, since
        // 70,000 is more than 65,536.
        if (ganz.size() > MaxWert || ersetzte_ > MaxErsetzte)
            throw Unmoeglich(u"Der Wert, in den $(" + std::u16string(name) +
                             u") eingesetzt wird, ist zu lang.");
        text.remove_prefix(ende + 1);
    }
    return ganz += text;
}

/// The one function that many projects need: with it, a folder's own settings go on with those from above.
std::u16string Projektwerte::Rechne(std::u16string_view ausdruck) const {
    constexpr std::u16string_view Funktion = u"[MSBuild]::GetPathOfFileAbove(";
    std::vector<std::u16string_view> angaben;
    if (Beginnt(ausdruck, Funktion, GrossKlein::EgalAscii) && ausdruck.ends_with(u')'))
        angaben = Teile(ausdruck.substr(Funktion.size(), ausdruck.size() - Funktion.size() - 1), u',');
    // An empty `$()` fails here, too. A nested `$([` is refused before the arguments go back
    // through Ersetze, so functions can't stand in each other.
    if (angaben.empty() || angaben.size() > 2 || ausdruck.find(u"$([") != ausdruck.npos)
        throw Unmoeglich(u"„$(" + std::u16string(ausdruck) + u")“ kann nur MSBuild berechnen.");
    // The quotes come off before values are put in, so quotes that belong to a value stay.
    const auto pfad = [this](std::u16string_view angabe) {
        angabe = Trimme(angabe);
        if (angabe.size() >= 2 && angabe.starts_with(u'\'') && angabe.ends_with(u'\''))
            angabe = angabe.substr(1, angabe.size() - 2);
        return MitSchraegstrichen(Ersetze(angabe));
    };
    const std::u16string name = pfad(angaben[0]);
    const std::u16string anfang = Pfad::Voll(
        Pfad::Verbinde(Hole(u"MSBuildThisFileDirectory"), angaben.size() == 2 ? pfad(angaben[1]) : u""));
    for (auto ordner = Pfad::OhneEndtrenner(anfang); !ordner.empty(); ordner = Pfad::Ordner(ordner)) {
        std::u16string datei = Pfad::Verbinde(ordner, name);
        // A long path tried in many folders is costly even when nothing is found, so it counts
        // towards the same sum as in Ersetze.
        ersetzte_ += datei.size();
        if (ersetzte_ > MaxErsetzte)
            throw Unmoeglich(u"Das Projekt auszuwerten dauert zu lange.");
        if (ArtVon(datei) == Dateiart::Datei)
            return datei;
    }
    // Finding nothing is no error: a condition can compare the result with `''`.
    return {};
}

// Conditions ----------------------------------------------------------------------------------

namespace {

// Oder consists of Und and Und of Einzelne, so `and` binds more tightly than `or`. The methods
// take what they have read off the front of `rest_`, so a reader serves for one condition only.
class Bedingungsleser {
public:
    Bedingungsleser(const Projektwerte& werte, std::u16string_view text, std::u16string_view ordner)
        : werte_(werte), ganz_(text), rest_(text), ordner_(ordner) {}

    bool Lies() {
        if (ganz_.size() > MaxWert)
            Scheitere();
        const bool gilt = Oder();
        // Without this, the `'b'` in `'a' == 'a' 'b'` would go unnoticed.
        if (!rest_.empty() && !IstLeer(rest_))
            Scheitere();
        return gilt;
    }

private:
    [[noreturn]] void Scheitere() const {
        throw Unmoeglich(u"Die Bedingung „" + std::u16string(ganz_) + u"“ kann nur MSBuild auswerten.");
    }
    // Blanks are taken even when the word doesn't follow; Wert relies on that for values without
    // quotes.
    bool Nimm(std::u16string_view wort) {
        while (!rest_.empty() && IstLeer(rest_.substr(0, 1)))
            rest_.remove_prefix(1);
        if (!Beginnt(rest_, wort, GrossKlein::EgalAscii))
            return false;
        rest_.remove_prefix(wort.size());
        return true;
    }
    void Verlange(std::u16string_view wort) {
        if (!Nimm(wort))
            Scheitere();
    }

    // All parts are read, but nothing is asked for in those that no longer matter: `'$(A)' != '' and
    // '$(A)' > '5'` never compares what isn't there.

    bool Lies(bool zaehlt, bool (Bedingungsleser::*teil)()) {
        // Inside a part that doesn't matter, nothing can matter again, whatever the inner `and` or
        // `or` passes.
        const bool vorher = std::exchange(zaehlt_, zaehlt_ && zaehlt);
        const bool gilt = (this->*teil)();
        zaehlt_ = vorher;
        return gilt;
    }
    bool Oder() {
        // With `||` in place of `|=`, the right side wouldn't be read once the left holds, and its
        // text would be left over for Lies to fail on. The same goes for `&=` in Und.
        bool gilt = Und();
        while (Nimm(u"or"))
            gilt |= Lies(!gilt, &Bedingungsleser::Und);
        return gilt;
    }
    bool Und() {
        bool gilt = Einzelne();
        while (Nimm(u"and"))
            gilt &= Lies(gilt, &Bedingungsleser::Einzelne);
        return gilt;
    }
    bool Einzelne() {
        constexpr int MeisteTeile = 1000; // they may stand in each other
        // Each `!` and each bracket comes back here, so this also limits the depth of the
        // recursion.
        if (++teile_ > MeisteTeile)
            Scheitere();
        if (Nimm(u"!"))
            return !Einzelne();
        if (Nimm(u"(")) {
            const bool gilt = Oder();
            Verlange(u")");
            return gilt;
        }
        if (Nimm(u"Exists")) {
            Verlange(u"(");
            const std::u16string pfad = MitSchraegstrichen(Wert());
            Verlange(u")");
            // In a part that doesn't matter the path is empty, so the disk isn't asked.
            return !pfad.empty() && ArtVon(Pfad::Verbinde(ordner_, pfad)) != Dateiart::Fehlt;
        }
        const std::u16string links = Wert();
        if (Nimm(u"=="))
            return SindGleich(links, Wert());
        if (Nimm(u"!="))
            return !SindGleich(links, Wert());
        // The longer signs come first, as Nimm would find `>` in `>=` and leave the `=` behind.
        for (const char16_t* zeichen : {u">=", u"<=", u">", u"<"})
            if (Nimm(zeichen))
                return Vergleiche(links, zeichen, Wert());
        const auto wahr = AlsWahrheit(links);
        if (!wahr && zaehlt_)
            Scheitere();
        // The false stands in only where the result doesn't matter: after a true `or` or a false
        // `and`.
        return wahr.value_or(false);
    }
    static std::optional<bool> AlsWahrheit(std::u16string_view text) {
        for (const auto& [ja, nein] : {std::pair(u"true", u"false"), {u"on", u"off"}, {u"yes", u"no"}})
            if (const bool wahr = Gleich(text, ja, GrossKlein::Egal);
                wahr || Gleich(text, nein, GrossKlein::Egal))
                return wahr;
        return std::nullopt;
    }
    // Numbers come first, then truth values, then text without case: `8.0` equals `8`, and `Yes`
    // equals `true`.
    static bool SindGleich(std::u16string_view links, std::u16string_view rechts) {
        const auto a = LiesZahl(links, Kultur::Invariant()), b = LiesZahl(rechts, Kultur::Invariant());
        if (a && b)
            return *a == *b;
        const auto c = AlsWahrheit(links), d = AlsWahrheit(rechts);
        return c && d ? c == d : Gleich(links, rechts, GrossKlein::Egal);
    }
    bool Vergleiche(std::u16string_view links, std::u16string_view zeichen,
                    const std::u16string& rechts) const {
        // The operands are empty here and would fail as numbers.
        if (!zaehlt_)
            return false;
        const auto a = LiesZahl(links, Kultur::Invariant()), b = LiesZahl(rechts, Kultur::Invariant());
        if (!a || !b)
            Scheitere();
        return zeichen == u">="   ? *a >= *b
               : zeichen == u"<=" ? *a <= *b
               : zeichen == u">"  ? *a > *b
                                  : *a < *b;
    }
    /// Functions in a text have texts of their own.
    size_t Textende() const {
        // In `$(F('x'))' == ''` the first quote is at 4, but the bracket closes at 8, so the text
        // ends at the quote at 9. A bracket that never closes is plain text, and the first quote
        // counts.
        size_t ende = rest_.find(u'\'');
        for (size_t klammer = rest_.find(u"$("); klammer < ende;) {
            const size_t zu = Klammerende(rest_, klammer + 1);
            if (zu == rest_.npos)
                break;
            if (zu > ende)
                ende = rest_.find(u'\'', zu);
            klammer = rest_.find(u"$(", zu);
        }
        return ende;
    }
    std::u16string Wert() {
        size_t ende;
        if (Nimm(u"'")) {
            ende = Textende();
            if (ende == rest_.npos)
                Scheitere();
            const std::u16string_view text = rest_.substr(0, ende);
            rest_.remove_prefix(ende + 1);
            return Ersetze(text);
        }
        // Without quotes, `$(A)` goes up to its closing bracket, or to the end of the condition if
        // there is none. Other values stop at a blank, sign or bracket; a length of 0 means that
        // the operand is missing.
        ende = Beginnt(rest_, u"$(", GrossKlein::Zaehlt)
                   ? std::min(Klammerende(rest_, 1), rest_.size() - 1) + 1
                   : std::min(rest_.find_first_of(u" =!<>()"), rest_.size());
        if (!ende)
            Scheitere();
        const std::u16string_view text = rest_.substr(0, ende);
        rest_.remove_prefix(ende);
        return Ersetze(text);
    }
    std::u16string Ersetze(std::u16string_view text) const {
        // Here the parts that don't matter are kept from asking for values that would throw.
        return zaehlt_ ? werte_.Ersetze(text) : std::u16string();
    }

    const Projektwerte& werte_;
    const std::u16string_view ganz_;
    std::u16string_view rest_;
    const std::u16string_view ordner_;
    bool zaehlt_ = true;
    int teile_ = 0;
};

} // namespace

bool Projektwerte::Gilt(std::u16string_view bedingung, std::u16string_view ordner) const {
    return IstLeer(bedingung) || Bedingungsleser(*this, bedingung, ordner).Lies();
}

} // namespace Tervan::Dotnet
