/*
 * Turns CSS text into a sheet of rules, starting rules and keyframes, or a style attribute into
 * declarations. Parse copies the text into the sheet's memory, replaces comments and lets a reader
 * walk over it with a single position. Selectors and values are views, so that memory must live as
 * long as they do. Blocks of "@starting-style" and of "@media" queries that apply go on a stack,
 * and the main loop reads their content like rules outside. What can't be read is passed over up
 * to its end, and limits cap characters, rules and the declarations of a block.
 */
#include "global/css/CssParser.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "global/css/CssMediaQuery.h"
#include "global/css/CssText.h"

namespace Tervan::Global::Css {

namespace {

/// Puts a space in the place of each comment. What follows a comment without an end is lost.
std::u16string_view OhneKommentare(std::u16string_view text, std::pmr::memory_resource& speicher) {
    // Without a comment the given view goes back as it is, so the result may point into the
    // caller's text and not into `speicher`.
    if (text.find(u"/*") == text.npos)
        return text;
    // A closed comment has at least four characters and leaves one space, so the result fits into
    // the length of the text.
    char16_t* const anfang = HoleText(speicher, text.size());
    char16_t* ziel = anfang;
    Anfuehrung anfuehrung;
    for (size_t i = 0; i < text.size(); i++) {
        if (anfuehrung.Nimm(text[i]) || !text.substr(i).starts_with(u"/*")) {
            *ziel++ = text[i];
            continue;
        }
        const size_t ende = text.find(u"*/", i + 2);
        if (ende == text.npos)
            break;
        *ziel++ = u' ';
        i = ende + 1;
    }
    return {anfang, static_cast<size_t>(ziel - anfang)};
}

/// Hands out the pieces between separators that stand outside of strings and parentheses.
class Stuecke {
public:
    Stuecke(std::u16string_view text, char16_t trenner) : rest_(text), trenner_(trenner) {}

    // The piece that reaches the end of the text sets `zuEnde_`. So "a;" gives "a", then an empty
    // piece, then nothing, and an empty text gives one empty piece. Callers have to cope with
    // empty pieces.
    std::optional<std::u16string_view> Naechstes() {
        if (zuEnde_)
            return std::nullopt;
        Anfuehrung anfuehrung;
        int tiefe = 0;
        size_t i = 0;
        for (; i < rest_.size(); i++) {
            const char16_t c = rest_[i];
            if (anfuehrung.Nimm(c))
                continue;
            if (c == trenner_ && tiefe == 0)
                break;
            // A closing parenthesis without an opening one is ignored; below zero, the depth would
            // hide the separators that follow.
            if (c == u'(')
                tiefe++;
            else if (c == u')')
                tiefe = std::max(tiefe - 1, 0);
        }
        const std::u16string_view stueck = rest_.substr(0, i);
        zuEnde_ = i == rest_.size();
        rest_.remove_prefix(std::min(i + 1, rest_.size()));
        return Trimme(stueck);
    }

private:
    std::u16string_view rest_;
    const char16_t trenner_;
    bool zuEnde_ = false;
};

// The name ends at the first colon, so the value may hold more of them. The last "!" is cut off
// only if "important" follows: "red ! important" gives "red" and the mark. The value stays a view
// into `text`.
std::optional<CssDeclaration> LiesAngabe(std::u16string_view text, std::pmr::memory_resource& speicher) {
    const size_t trenner = text.find(u':');
    if (trenner == text.npos)
        return std::nullopt;
    const std::u16string_view name = Trimme(text.substr(0, trenner));
    std::u16string_view wert = Trimme(text.substr(trenner + 1));
    const size_t ausruf = wert.rfind(u'!');
    const bool wichtig =
        ausruf != wert.npos && Gleich(Trimme(wert.substr(ausruf + 1)), u"important", GrossKlein::EgalAscii);
    if (wichtig)
        wert = Trimme(wert.substr(0, ausruf));
    if (name.empty() || wert.empty())
        return std::nullopt;
    return CssDeclaration{InKleinschrift(name, speicher), wert, wichtig};
}

CssDeclarations LiesAngaben(std::u16string_view block, const CssLimits& limits,
                            std::pmr::memory_resource& speicher) {
    CssDeclarations angaben;
    Stuecke stuecke(block, u';');
    // Only declarations that could be read count toward the limit, and a negative limit acts as 0.
    while (angaben.size() < static_cast<size_t>(std::max(limits.MaxDeclarations, 0))) {
        const auto stueck = stuecke.Naechstes();
        if (!stueck)
            break;
        if (auto angabe = LiesAngabe(*stueck, speicher))
            angaben.push_back(*angabe);
    }
    return angaben;
}

// An empty list becomes a null pointer, by which LiesRegel and OhneAnfaenge tell that there is
// nothing to keep.
CssDeclarationBlock AlsBlock(CssDeclarations angaben) {
    return angaben.empty() ? nullptr : std::make_shared<const CssDeclarations>(std::move(angaben));
}

/// Finds the ends of blocks. However they nest, no text takes long: what one search passes, others know.
class Blockenden {
public:
    explicit Blockenden(std::u16string_view text) : text_(text), ende_(text.size() + 1) {}

    /// The closing brace of the block whose content begins at `ab`, or the end of the text.
    size_t Von(size_t ab) {
        // 0 is free to mean unknown: a content begins behind a brace, so no block can end at 0.
        if (ende_[ab])
            return ende_[ab];
        // Holds where the contents of the open blocks begin, the innermost last. For "a{b{}}" and
        // `ab` 2, the search notes the end 4 for the content at 4, then 5 for the one at 2. A
        // later question for 4 is answered from the table.
        std::vector<size_t> offen = {ab};
        Anfuehrung anfuehrung;
        for (size_t i = ab; i < text_.size() && !offen.empty(); i++) {
            if (anfuehrung.Nimm(text_[i]))
                continue;
            if (text_[i] == u'{') {
                // A block with a known end is jumped over: `i` lands on its closing brace and the
                // loop steps past it. Otherwise deep nesting would have the same text searched
                // again for each level.
                if (const uint32_t bekannt = ende_[i + 1])
                    i = bekannt;
                else
                    offen.push_back(i + 1);
            } else if (text_[i] == u'}') {
                ende_[offen.back()] = static_cast<uint32_t>(i);
                offen.pop_back();
            }
        }
        // Blocks that are still open end with the text. Noting this for all of them spares the
        // next search.
        for (size_t block : offen)
            ende_[block] = static_cast<uint32_t>(text_.size());
        return ende_[ab];
    }

private:
    const std::u16string_view text_;
    std::vector<uint32_t> ende_; // by where the content begins; 0 where nobody has looked
};

/// "from", "to" or "50%".
std::optional<double> LiesZeitpunkt(std::u16string_view text) {
    if (Gleich(text, u"from", GrossKlein::EgalAscii))
        return 0;
    if (Gleich(text, u"to", GrossKlein::EgalAscii))
        return 1;
    if (!text.ends_with(u'%'))
        return std::nullopt;
    // Percentages become fractions, so "50%" gives 0.5. What lies outside of 0 to 100 is no place
    // in time.
    const auto prozent = LiesZahl(text.substr(0, text.size() - 1), Kultur::Invariant());
    return prozent && *prozent >= 0 && *prozent <= 100 ? std::optional(*prozent / 100) : std::nullopt;
}

std::vector<CssKeyframe> LiesKeyframes(std::u16string_view body, const CssLimits& limits,
                                       std::pmr::memory_resource& speicher) {
    constexpr size_t Hoechstens = 1000;
    std::vector<CssKeyframe> keyframes;
    while (keyframes.size() < Hoechstens) {
        const size_t auf = body.find(u'{'), zu = body.find(u'}', auf);
        if (auf == body.npos || zu == body.npos)
            break;
        std::vector<std::optional<double>> orte;
        for (std::u16string_view ort : Teile(body.substr(0, auf), u','))
            orte.push_back(LiesZeitpunkt(Trimme(ort)));
        // One place that can't be read drops the whole block: "from, 200%" leaves no keyframe, not
        // even the first.
        if (std::ranges::all_of(orte, [](auto& ort) { return ort.has_value(); })) {
            CssDeclarations angaben = LiesAngaben(body.substr(auf + 1, zu - auf - 1), limits, speicher);
            // Important declarations don't count in keyframes, as the CSS standard has it. The
            // places of one block share the remaining list, and even an empty list makes a
            // keyframe.
            std::erase_if(angaben, [](const CssDeclaration& d) { return d.IsImportant; });
            const auto block = std::make_shared<const CssDeclarations>(std::move(angaben));
            for (auto& ort : orte)
                keyframes.push_back({*ort, block});
        }
        body.remove_prefix(zu + 1);
    }
    return keyframes;
}

constexpr std::u16string_view StartingStyle = u"@starting-style";

} // namespace

// Reads the sheet from front to back. A method that reads a rule leaves `ort_` behind it or at the
// start of the block it enters; one that returns false hasn't moved it, so the next can try the
// same place.
class CssStylesheet::Leser {
public:
    Leser(CssStylesheet& blatt, std::u16string_view text, const CssLimits& limits,
          std::optional<std::u16string_view> mediaType, std::optional<double> width)
        : blatt_(blatt), text_(text), bloecke_(text), limits_(limits), medium_(mediaType), breite_(width) {}

    void Lies() {
        for (;;) {
            UeberspringeLeerraum();
            // Closes the entered blocks that end here, several in a row if need be. A block
            // without a closing brace ends with the text, where there is no brace to step over.
            while (!offen_.empty() && ort_ >= offen_.back().Ende) {
                ort_ = std::min(offen_.back().Ende + 1, text_.size());
                anfangsbloecke_ -= offen_.back().IstAnfang;
                offen_.pop_back();
                UeberspringeLeerraum();
            }
            if (ort_ == text_.size() || IstVoll())
                return;
            if (text_[ort_] == u'@')
                LiesAtRegel();
            else
                LiesRegel();
        }
    }

private:
    /// A block whose rules count as if they stood outside.
    struct Offen {
        size_t Ende;
        bool IstAnfang; // of "@starting-style"
    };

    size_t Grenze() const { return offen_.empty() ? text_.size() : offen_.back().Ende; }
    // One full list ends the reading, even if the other still has room.
    bool IstVoll() const {
        const auto hoechstens = static_cast<size_t>(std::max(limits_.MaxRules, 0));
        return blatt_.regeln_.size() >= hoechstens || blatt_.anfangsregeln_.size() >= hoechstens;
    }
    void UeberspringeLeerraum() {
        while (ort_ < text_.size() && IstWhiteSpace(text_[ort_]))
            ort_++;
    }

    /// What stands from `ab` to the next opening brace, and the content of the block behind it.
    struct Block {
        std::u16string_view Davor, Inhalt;
        size_t Anfang, Ende;
    };
    /// The next opening brace. Many may ask for the same one.
    size_t KlammerAb(size_t ab) {
        // The last answer holds for each start between the old one and the brace: if the search
        // from 5 found 40, the one from 10 would too. If it found none, the answer holds up to the
        // end, so many rules without blocks don't search the rest again and again.
        if (ab < gesuchtAb_ || ab > klammer_) {
            gesuchtAb_ = ab;
            klammer_ = text_.find(u'{', ab);
        }
        return klammer_;
    }
    std::optional<Block> SucheBlock(size_t ab) {
        const size_t grenze = Grenze(), klammer = KlammerAb(ab);
        // A brace behind the limit belongs to something outside of the entered block. `npos` is
        // covered as well.
        if (klammer >= grenze)
            return std::nullopt;
        const size_t ende = std::min(bloecke_.Von(klammer + 1), grenze);
        return Block{Trimme(text_.substr(ab, klammer - ab)), text_.substr(klammer + 1, ende - klammer - 1),
                     klammer + 1, ende};
    }
    // Goes no further than the surrounding block, so that Lies sees its end and closes it.
    void Verlasse(const Block& block) { ort_ = std::min(block.Ende + 1, Grenze()); }
    // Moves only to the start of the content. Lies reads on from there and closes the block later,
    // so nesting needs no recursion.
    void Betrete(const Block& block, bool istAnfang) {
        offen_.push_back({block.Ende, istAnfang});
        anfangsbloecke_ += istAnfang;
        ort_ = block.Anfang;
    }

    // Rules -------------------------------------------------------------------

    void LiesRegel() {
        const auto block = SucheBlock(ort_);
        if (!block) {
            ort_ = Grenze();
            return;
        }
        // Comes before all the returns below, so that each of them leaves the rule behind.
        Verlasse(*block);
        std::vector<CssDeclarationBlock> anfaenge;
        const CssDeclarationBlock angaben =
            AlsBlock(LiesAngaben(OhneAnfaenge(block->Inhalt, anfaenge), limits_, blatt_.speicher_));
        if (!angaben && anfaenge.empty())
            return;

        // Each selector gets a rule of its own, and they share the declarations. One that can't be
        // read is noted and doesn't cost the others their rule.
        Stuecke selektoren(block->Davor, u',');
        while (!IstVoll()) {
            const auto text = selektoren.Naechstes();
            if (!text)
                return;
            if (text->empty())
                continue;
            const auto selektor = CssSelector::TryParse(*text, limits_, blatt_.speicher_);
            if (!selektor) {
                blatt_.fremdeSelektoren_.push_back(*text);
                continue;
            }
            // Within an entered "@starting-style" the rule's own declarations are the starting
            // values, and blocks of that kind inside the rule are left out.
            if (angaben)
                Fuege(anfangsbloecke_ > 0 ? blatt_.anfangsregeln_ : blatt_.regeln_, *selektor, angaben);
            if (anfangsbloecke_ == 0)
                for (auto& anfang : anfaenge)
                    Fuege(blatt_.anfangsregeln_, *selektor, anfang);
        }
    }

    void Fuege(std::vector<CssRule>& regeln, const CssSelector& selektor,
               const CssDeclarationBlock& angaben) {
        // The number is the index in this list and so keeps the order of the sheet. One selector
        // may bring several starting blocks, so the limit is checked for each.
        if (regeln.size() < static_cast<size_t>(limits_.MaxRules))
            regeln.push_back({selektor, angaben, static_cast<int32_t>(regeln.size())});
    }

    /// Takes the "@starting-style" blocks out of the content of a rule.
    std::u16string_view OhneAnfaenge(std::u16string_view inhalt, std::vector<CssDeclarationBlock>& anfaenge) {
        std::u16string rest;
        // `inhalt` must be a view into `text_`: the distance turns its positions into those that
        // `bloecke_` knows.
        const auto versatz = static_cast<size_t>(inhalt.data() - text_.data());
        size_t genommen = 0;
        for (size_t ort = 0; (ort = inhalt.find(u'@', ort)) != inhalt.npos;) {
            // In "a:1;@starting-style{a:0}b:2" the "@" is at 4, the opening brace at 19 and the
            // closing one at 23. The search goes on at 24, and "a:1;b:2" remains.
            const size_t klammer = AnfangsblockBei(inhalt, ort);
            if (klammer == inhalt.npos) {
                ort++;
                continue;
            }
            const size_t ende = std::min(bloecke_.Von(versatz + klammer + 1) - versatz, inhalt.size());
            if (auto angaben = AlsBlock(
                    LiesAngaben(inhalt.substr(klammer + 1, ende - klammer - 1), limits_, blatt_.speicher_)))
                anfaenge.push_back(std::move(angaben));
            rest += inhalt.substr(genommen, ort - genommen);
            ort = genommen = std::min(ende + 1, inhalt.size());
        }
        if (genommen == 0)
            return inhalt;
        rest += inhalt.substr(genommen);
        // The declarations will hold views of this text, but `rest` ends with the method, so it
        // moves to the sheet's memory.
        char16_t* kopie = HoleText(blatt_.speicher_, rest.size());
        std::ranges::copy(rest, kopie);
        return {kopie, rest.size()};
    }

    /// The opening brace behind "@starting-style", if that and nothing else stands at `ort`.
    static size_t AnfangsblockBei(std::u16string_view text, size_t ort) {
        if (!Beginnt(text.substr(ort), StartingStyle, GrossKlein::EgalAscii))
            return text.npos;
        ort += StartingStyle.size();
        while (ort < text.size() && IstWhiteSpace(text[ort]))
            ort++;
        // With anything but white space before the brace, as in "@starting-style-x {", it is
        // another rule.
        return ort < text.size() && text[ort] == u'{' ? ort : text.npos;
    }

    // Rules that begin with "@" ---------------------------------------------------

    void LiesAtRegel() {
        const std::u16string_view rest = text_.substr(ort_, Grenze() - ort_);
        if (LiesKeyframesRegel(rest))
            return;
        if (const size_t klammer = AnfangsblockBei(rest, 0); klammer != rest.npos) {
            // The brace was found in `rest`, so it lies before the limit and SucheBlock can't come
            // back empty.
            Betrete(*SucheBlock(ort_ + klammer), true);
            return;
        }
        // Without a medium, "@media" falls through to the code below, which skips its block.
        if (medium_ && LiesMedienregel(rest))
            return;
        // Anything else ends with a semicolon or with its block.
        const size_t ende = rest.find_first_of(u";{");
        if (ende == rest.npos)
            ort_ = Grenze();
        else if (rest[ende] == u';')
            ort_ += ende + 1;
        else
            Verlasse(*SucheBlock(ort_ + ende));
    }

    bool LiesKeyframesRegel(std::u16string_view rest) {
        for (std::u16string_view wort :
             {u"@keyframes", u"@-webkit-keyframes", u"@-moz-keyframes", u"@-o-keyframes"}) {
            // The check of the size keeps the look at the character behind the word inside the
            // text.
            if (!Beginnt(rest, wort, GrossKlein::EgalAscii) || rest.size() == wort.size())
                continue;
            const char16_t danach = rest[wort.size()];
            const auto block = SucheBlock(ort_ + wort.size());
            // In "@keyframes-x" the word goes on, so it is another rule. `ort_` hasn't moved, and
            // LiesAtRegel passes over it.
            if (!block || !(IstWhiteSpace(danach) || danach == u'"' || danach == u'\''))
                return false;
            std::u16string_view name = block->Davor;
            while (!name.empty() && (name.front() == u'"' || name.front() == u'\''))
                name.remove_prefix(1);
            while (!name.empty() && (name.back() == u'"' || name.back() == u'\''))
                name.remove_suffix(1);
            name = Trimme(name);
            if (name.empty() || std::ranges::any_of(name, [](char16_t c) { return IstWhiteSpace(c); }))
                return false;
            // A later block takes the place of an earlier one with the same name.
            blatt_.keyframes_[name] = LiesKeyframes(block->Inhalt, limits_, blatt_.speicher_);
            Verlasse(*block);
            return true;
        }
        return false;
    }

    bool LiesMedienregel(std::u16string_view rest) {
        constexpr std::u16string_view Wort = u"@media";
        const auto block =
            Beginnt(rest, Wort, GrossKlein::EgalAscii) ? SucheBlock(ort_ + Wort.size()) : std::nullopt;
        if (!block)
            return false;
        // The caller has checked that there is a medium. Only a query that applies opens its
        // block; one that can't be answered is noted, then skipped like one that fails.
        const CssMediaMatch ergebnis = CssMediaQuery::Evaluate(block->Davor, *medium_, breite_);
        if (ergebnis == CssMediaMatch::Applies) {
            Betrete(*block, false);
            return true;
        }
        if (ergebnis == CssMediaMatch::Unsupported)
            blatt_.fremdeMedien_.push_back(block->Davor);
        Verlasse(*block);
        return true;
    }

    CssStylesheet& blatt_;
    const std::u16string_view text_;
    Blockenden bloecke_;
    const CssLimits& limits_;
    const std::optional<std::u16string_view> medium_;
    const std::optional<double> breite_;
    size_t ort_ = 0;
    size_t gesuchtAb_ = text_.npos, klammer_ = 0; // the opening brace that was found last
    std::vector<Offen> offen_;
    // How many blocks in `offen_` are "@starting-style". Betrete and Lies must change both
    // together.
    int anfangsbloecke_ = 0;
};

std::shared_ptr<const CssStylesheet> CssParser::Parse(std::u16string_view css, const CssLimits& limits,
                                                      std::optional<std::u16string_view> mediaType,
                                                      std::optional<double> width) {
    std::shared_ptr<CssStylesheet> blatt(new CssStylesheet);
    // Comments are still in the text here, so they count toward the limit.
    css = css.substr(0, static_cast<size_t>(std::max(limits.MaxCharacters, 0)));
    // The sheet may outlive the caller's text, so its views have to point into a copy of its own.
    char16_t* kopie = HoleText(blatt->speicher_, css.size());
    std::ranges::copy(css, kopie);
    const std::u16string_view text = OhneKommentare({kopie, css.size()}, blatt->speicher_);
    CssStylesheet::Leser(*blatt, text, limits, mediaType, width).Lies();
    if (blatt->IsEmpty())
        return CssStylesheet::Empty();
    blatt->Ordne();
    return blatt;
}

CssDeclarations CssParser::ParseInlineDeclarations(std::u16string_view declarations, const CssLimits& limits,
                                                   std::pmr::memory_resource& speicher) {
    declarations = declarations.substr(0, static_cast<size_t>(std::max(limits.MaxCharacters, 0)));
    return LiesAngaben(OhneKommentare(declarations, speicher), limits, speicher);
}

} // namespace Tervan::Global::Css
