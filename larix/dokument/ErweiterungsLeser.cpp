/*
 * Turns a text such as "{Name a, b=c}" into a tree of extensions by recursive descent. The methods
 * of Zerteiler share one position, which moves behind whatever they take. LiesErweiterung reads
 * the brace, the name and the arguments between commas; a value that begins with a brace leads
 * from LiesWert back to it, one level deeper. Scheitere notes place and reason of a fault, and its
 * false is passed up at once, so no later fault replaces the first. Position and fault belong to
 * the caller and must outlive the Zerteiler.
 */
#include "larix/dokument/ErweiterungsLeser.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <set>

namespace Tervan::UI::Larix {

namespace {

constexpr int MaxTiefe = 8;

/// Every step answers whether it succeeded; the first that doesn't has told why.
class Zerteiler {
public:
    Zerteiler(std::u16string_view text, size_t& pos, Textfehler& fehler)
        : text_(text), pos_(pos), fehler_(fehler) {}

    bool LiesErweiterung(Erweiterung& erweiterung, int tiefe);
    bool VerlangeEnde();

private:
    using Namen = std::set<std::u16string_view>;

    bool LiesName(Erweiterung& erweiterung);
    bool LiesArgument(Erweiterung& erweiterung, Namen& vergeben, int tiefe);
    bool LiesWert(ErwArgument& argument, bool istBenannt, int tiefe);
    bool LiesZitat(std::u16string& text);
    bool LiesOffenenText(std::u16string& text);

    std::u16string_view NimmArgumentnamen();
    std::u16string_view NimmNamen(std::u16string_view sonderzeichen);
    char16_t NimmZeichen();
    bool IstAmEnde() const { return pos_ == text_.size(); }
    bool Steht(char16_t c) const { return !IstAmEnde() && text_[pos_] == c; }
    // Moves on only over c itself; the position behind it isn't 0, so the result is then true.
    bool Nimm(char16_t c) { return Steht(c) && ++pos_; }
    void UeberspringeLeerraum();

    bool Scheitere(size_t stelle, std::u16string text) {
        fehler_ = {stelle, std::move(text)};
        return false;
    }

    std::u16string_view text_;
    size_t& pos_;
    Textfehler& fehler_;
};

bool Zerteiler::LiesErweiterung(Erweiterung& erweiterung, int tiefe) {
    // The depth counts the extensions around this one, so 0 to 7 pass. This also bounds the
    // recursion through LiesArgument and LiesWert.
    if (tiefe >= MaxTiefe)
        return Scheitere(
            pos_, Formatiere(u"Markup-Erweiterungen dürfen höchstens {0} Stufen tief geschachtelt sein.",
                             MaxTiefe));
    erweiterung.Anfang = pos_;
    if (!Nimm(u'{'))
        return Scheitere(pos_, u"„{“ erwartet.");
    if (!LiesName(erweiterung))
        return false;

    Namen vergeben;
    for (bool istErstes = true;; istErstes = false) {
        UeberspringeLeerraum();
        if (IstAmEnde())
            return Scheitere(pos_, u"„}“ fehlt.");
        if (Nimm(u'}'))
            return true;
        // The first argument follows the name without a comma. In "{A ,x}" the comma is therefore
        // left for LiesArgument, which finds an empty argument there.
        if (!istErstes && !Nimm(u','))
            return Scheitere(pos_, u"„,“ oder „}“ erwartet.");
        UeberspringeLeerraum();
        // After a comma an argument must come: in "{A x,}" the brace isn't taken as the end but
        // leaves an empty argument, which fails.
        if (!LiesArgument(erweiterung, vergeben, tiefe))
            return false;
    }
}

bool Zerteiler::VerlangeEnde() {
    UeberspringeLeerraum();
    return IstAmEnde() || Scheitere(pos_, u"Nach der schliessenden Klammer darf nichts mehr stehen.");
}

bool Zerteiler::LiesName(Erweiterung& erweiterung) {
    UeberspringeLeerraum();
    size_t anfang = pos_;
    // Takes colons too, as many as there are, so that "a:b:c" is refused as one name instead of
    // breaking off at the second colon.
    std::u16string_view ganz = NimmNamen(u".:_");
    if (ganz.empty())
        return Scheitere(pos_, u"Name der Markup-Erweiterung erwartet.");
    size_t doppelpunkt = ganz.find(u':');
    std::u16string_view name = ganz.substr(doppelpunkt + 1); // all of it without a colon
    if (name.empty() || name.find(u':') != name.npos)
        return Scheitere(anfang, Formatiere(u"Ungültiger Name „{0}“.", ganz));
    erweiterung.Name = name;
    if (doppelpunkt != ganz.npos)
        erweiterung.Praefix = ganz.substr(0, doppelpunkt);
    return true;
}

bool Zerteiler::LiesArgument(Erweiterung& erweiterung, Namen& vergeben, int tiefe) {
    size_t anfang = pos_;
    std::u16string_view name = NimmArgumentnamen();
    // The value begins here, behind the name and "="; the earlier offset is kept for faults of the
    // argument as a whole. In "{Binding Path=Name}" they are 14 and 9.
    ErwArgument argument{.Anfang = pos_};
    if (!LiesWert(argument, !name.empty(), tiefe))
        return false;
    if (name.empty()) {
        if (!erweiterung.Benannt.empty())
            return Scheitere(anfang, u"Positionsargumente stehen vor benannten.");
        erweiterung.Positionen.push_back(std::move(argument));
        return true;
    }
    // The set holds views of the text being read, not of the strings in Benannt, which may move as
    // it grows.
    if (!vergeben.insert(name).second)
        return Scheitere(anfang, Formatiere(u"„{0}“ steht doppelt.", name));
    erweiterung.Benannt.emplace_back(name, std::move(argument));
    return true;
}

bool Zerteiler::LiesWert(ErwArgument& argument, bool istBenannt, int tiefe) {
    if (Steht(u'{')) {
        auto innere = std::make_shared<Erweiterung>();
        argument.Erweiterung = innere;
        return LiesErweiterung(*innere, tiefe + 1);
    }
    if (Steht(u'"') || Steht(u'\'')) {
        argument.Anfang++; // the quotes are no part of it
        return LiesZitat(argument.Text);
    }
    // Without quotes a value may be empty only behind a name, as in "b= ,"; quotes allow it
    // anywhere.
    if (!LiesOffenenText(argument.Text))
        return false;
    return istBenannt || !argument.Text.empty() ||
           Scheitere(argument.Anfang, u"Ein Positionsargument darf nicht leer sein.");
}

bool Zerteiler::LiesZitat(std::u16string& text) {
    size_t anfang = pos_;
    char16_t zeichen = text_[pos_++];
    while (!Nimm(zeichen)) {
        if (IstAmEnde())
            return Scheitere(anfang, u"Das Anführungszeichen wird nicht geschlossen.");
        // Takes a backslash together with the quote behind it, so the loop doesn't see a masked
        // quote as the end.
        text += NimmZeichen();
    }
    return true;
}

bool Zerteiler::LiesOffenenText(std::u16string& text) {
    // Leaves the comma or brace for LiesErweiterung, which also notices if the text ends here.
    while (!IstAmEnde() && !Steht(u',') && !Steht(u'}')) {
        if (Steht(u'{'))
            return Scheitere(pos_, u"Eine Klammer „{“ mitten im Text muss mit „\\“ maskiert werden.");
        text += NimmZeichen();
    }
    // Trimmed after unmasking, so a backslash doesn't keep a space at either end; quotes do.
    text = Trimme(text);
    return true;
}

/// Empty if the argument has no name; then nothing is taken.
std::u16string_view Zerteiler::NimmArgumentnamen() {
    size_t anfang = pos_;
    std::u16string_view name = NimmNamen(u"_.");
    UeberspringeLeerraum();
    // Without "=" the word is the start of a value and is read again: "a b = c" is one positional
    // argument, since "b" and not "=" follows "a".
    if (name.empty() || !Nimm(u'=')) {
        pos_ = anfang;
        return {};
    }
    UeberspringeLeerraum();
    return name;
}

std::u16string_view Zerteiler::NimmNamen(std::u16string_view sonderzeichen) {
    size_t anfang = pos_;
    while (!IstAmEnde() && (IstBuchstabe(text_[pos_]) || IstZiffer(text_[pos_]) ||
                            sonderzeichen.find(text_[pos_]) != text_.npos))
        pos_++;
    return text_.substr(anfang, pos_ - anfang);
}

/// The next character; a backslash gives the one behind it.
char16_t Zerteiler::NimmZeichen() {
    // At the very end a backslash stands for itself. The callers see to it that a character is
    // left.
    if (Steht(u'\\') && pos_ + 1 < text_.size())
        pos_++;
    return text_[pos_++];
}

void Zerteiler::UeberspringeLeerraum() {
    while (!IstAmEnde() && IstWhiteSpace(text_[pos_]))
        pos_++;
}

} // namespace

const ErwArgument* Erweiterung::Hole(std::u16string_view name) const {
    for (const auto& [vergeben, argument] : Benannt) {
        if (vergeben == name)
            return &argument;
    }
    return nullptr;
}

std::optional<Erweiterung> ErweiterungsLeser::Lies(std::u16string_view text, Textfehler& fehler) {
    size_t pos = 0;
    Zerteiler zerteiler(text, pos, fehler);
    Erweiterung erweiterung;
    if (!zerteiler.LiesErweiterung(erweiterung, 0) || !zerteiler.VerlangeEnde())
        return std::nullopt;
    return erweiterung;
}

std::optional<Erweiterung> ErweiterungsLeser::LiesErweiterung(std::u16string_view text, size_t& pos,
                                                              int tiefe, Textfehler& fehler) {
    Erweiterung erweiterung;
    // What follows the closing brace is left to the caller. After a fault the position stays where
    // reading stopped.
    if (!Zerteiler(text, pos, fehler).LiesErweiterung(erweiterung, tiefe))
        return std::nullopt;
    return erweiterung;
}

} // namespace Tervan::UI::Larix
