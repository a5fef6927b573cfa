/*
 * Reads key chords from text, writes them in one fixed form, and finds the command for a key
 * press. That fixed form is the key of the table's maps, so Belege and Druecke both go through
 * Tastenkuerzel::Text and different spellings meet in one entry. Belege keeps single strokes and
 * beginnings of longer chords apart. The table doesn't remember a waiting stroke: Druecke returns
 * it, and the caller passes it in with the next press.
 */
#include "app/kern/KuerzelTabelle.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Studio {

namespace {

constexpr size_t MaxZeichen = 64;

// The name is what gets printed, eingabe what is understood. Each name must also be found in its
// own eingabe, or printed chords could not be read again.
struct Woerter {
    std::u16string_view name;
    std::initializer_list<std::u16string_view> eingabe;

    bool Kennt(std::u16string_view wort) const {
        return std::any_of(eingabe.begin(), eingabe.end(),
                           [&](auto e) { return Gleich(e, wort, GrossKlein::Egal); });
    }
};

// In the order in which they are printed, one for each flag.
const Woerter Modifikatoren[] = {
    {u"Strg", {u"strg", u"ctrl", u"control"}},
    {u"Umschalt", {u"umschalt", u"shift"}},
    {u"Alt", {u"alt", u"opt", u"option"}},
    {u"Meta", {u"meta", u"win", u"cmd", u"command", u"super"}},
};

const Woerter Tasten[] = {
    {u"Enter", {u"enter", u"eingabe", u"return"}},
    {u"Esc", {u"esc", u"escape"}},
    {u"Tab", {u"tab"}},
    {u"Leertaste", {u"leertaste", u"space"}},
    {u"Entf", {u"entf", u"delete", u"del"}},
    {u"Rücktaste", {u"rücktaste", u"ruecktaste", u"backspace"}},
    {u"Einfg", {u"einfg", u"insert"}},
    {u"Pos1", {u"pos1", u"home"}},
    {u"Ende", {u"ende", u"end"}},
    {u"BildAuf", {u"bildauf", u"pageup"}},
    {u"BildAb", {u"bildab", u"pagedown"}},
    {u"Links", {u"links", u"left"}},
    {u"Rechts", {u"rechts", u"right"}},
    {u"Oben", {u"oben", u"up"}},
    {u"Unten", {u"unten", u"down"}},
    {u"Pause", {u"pause", u"untbr", u"break"}},
};

// The place in Modifikatoren is the bit: 0 gives Strg (1), 3 gives Meta (8). Reordering the array
// without the enum would mix up the keys.
constexpr Modifikator Flagge(size_t ort) { return static_cast<Modifikator>(1 << ort); }

Modifikator LiesModifikator(std::u16string_view wort) {
    for (size_t i = 0; i < std::size(Modifikatoren); i++)
        if (Modifikatoren[i].Kennt(wort))
            return Flagge(i);
    return Modifikator::Keine;
}

/// Empty if there is no such key.
std::u16string Tastenname(std::u16string_view wort) {
    // A single character is its own key in upper case, so "p" and "P" are the same; a tab, as in
    // "Strg+\t", is refused.
    if (wort.size() == 1)
        return IstWhiteSpace(wort[0]) ? u"" : NachGross(wort);
    for (const Woerter& taste : Tasten)
        if (taste.Kennt(wort))
            return std::u16string(taste.name);
    // The min keeps substr from throwing on an empty word, which "Strg+" leaves as its last part.
    std::u16string_view nummer = wort.substr(std::min<size_t>(1, wort.size()));
    if (wort.empty() || (wort[0] != u'F' && wort[0] != u'f') ||
        nummer.find_first_not_of(u"0123456789") != nummer.npos)
        return {};
    // Going through the number gives one spelling: "f05" becomes "F5". What can't be read counts
    // as 0 and is refused like F0 and F25.
    int zahl = LiesGanzzahl<int>(nummer).value_or(0);
    return zahl >= 1 && zahl <= 24 ? u"F" + ZahlText(zahl) : u"";
}

std::optional<Taste> LiesAkkord(std::u16string_view text) {
    // "Strg++" ends in the key "+".
    bool plus = text.size() > 1 && text.ends_with(u"++");
    // For "Strg++" the last two characters are cut off before splitting, which leaves "Strg"; the
    // key "+" is then added as its own part.
    auto teile = Teile(plus ? text.substr(0, text.size() - 2) : text, u'+');
    if (plus)
        teile.push_back(u"+");
    Taste taste;
    // All parts but the last must be modifiers, so "F+1" fails at "F". Order and repetition don't
    // matter, as they end up as flags.
    for (size_t i = 0; i + 1 < teile.size(); i++) {
        Modifikator mod = LiesModifikator(teile[i]);
        if (mod == Modifikator::Keine)
            return std::nullopt;
        taste.Mod |= mod;
    }
    taste.Name = Tastenname(teile.back());
    return taste.Name.empty() ? std::nullopt : std::optional(taste);
}

} // namespace

std::vector<Taste> Tastenkuerzel::Lies(std::u16string_view text) {
    std::vector<Taste> kuerzel;
    // Counted before blanks are skipped, so padding uses up the limit too.
    if (text.size() > MaxZeichen)
        return {};
    for (std::u16string_view teil : Teile(text, u' ')) {
        if (teil.empty())
            continue;
        auto taste = LiesAkkord(teil);
        // One bad stroke or a third one refuses the whole text; no partial chord is returned.
        if (!taste || kuerzel.size() == 2)
            return {};
        kuerzel.push_back(*taste);
    }
    return kuerzel;
}

// Walks the flags in table order, whatever order was typed: "Strg+Alt+Umschalt+x" comes out as
// "Strg+Umschalt+Alt+X".
std::u16string Tastenkuerzel::Text(const Taste& taste) {
    std::u16string text;
    for (size_t i = 0; i < std::size(Modifikatoren); i++)
        if (Hat(taste.Mod, Flagge(i)))
            (text += Modifikatoren[i].name) += u'+';
    return text += taste.Name;
}

std::u16string Tastenkuerzel::Text(const std::vector<Taste>& kuerzel) {
    std::u16string text;
    for (const Taste& taste : kuerzel)
        (text += text.empty() ? u"" : u" ") += Text(taste);
    return text;
}

bool KuerzelTabelle::Belege(std::u16string_view befehl, std::u16string_view kuerzel,
                            std::u16string_view wenn) {
    auto tasten = Tastenkuerzel::Lies(kuerzel);
    auto ausdruck = wenn.empty() ? std::nullopt : WennAusdruck::TryLies(wenn);
    if (tasten.empty() || (!wenn.empty() && !ausdruck))
        return false;
    std::u16string text = Tastenkuerzel::Text(tasten), erste = Tastenkuerzel::Text(tasten[0]);
    // Checks both directions: with "Strg+K Strg+O" bound, "Strg+K" alone is refused, and with
    // "Strg+O" bound, so is "Strg+O X". Otherwise a first stroke would be both a command and a
    // reason to wait.
    if (tasten.size() == 1 ? anfaenge_.contains(text) : belegungen_.contains(erste))
        return false;
    // This may create the list, but then the loop has nothing to compare and can't refuse, so no
    // empty list stays behind to block longer chords.
    auto& belegungen = belegungen_[text];
    for (const Belegung& b : belegungen)
        if ((b.wenn ? b.wenn->ToString() : u"") == wenn)
            return false;
    belegungen.push_back({std::u16string(befehl), std::move(ausdruck)});
    if (tasten.size() == 2)
        anfaenge_.insert(erste);
    // emplace leaves an existing entry alone, so menus keep showing the first chord of a command.
    anzeige_.emplace(befehl, text);
    return true;
}

std::optional<std::u16string> KuerzelTabelle::Waehle(std::u16string_view kuerzel,
                                                     const KontextWerte& kontext) const {
    auto gefunden = belegungen_.find(kuerzel);
    if (gefunden == belegungen_.end())
        return std::nullopt;
    auto& liste = gefunden->second;
    // Searched from the back because later bindings win; one without a condition always fits and
    // hides those before it.
    auto passend = std::find_if(liste.rbegin(), liste.rend(),
                                [&](const Belegung& b) { return !b.wenn || kontext.Gilt(*b.wenn); });
    return passend == liste.rend() ? std::nullopt : std::optional(passend->befehl);
}

KuerzelErgebnis KuerzelTabelle::Druecke(const Taste& taste, const KontextWerte& kontext,
                                        const std::optional<Taste>& erste) const {
    if (auto befehl =
            Waehle(erste ? Tastenkuerzel::Text({*erste, taste}) : Tastenkuerzel::Text(taste), kontext))
        return {KuerzelErgebnis::Befehl, {}, *befehl};
    // A second stroke that fits nothing ends the chord and is not tried as a new beginning.
    if (erste || !anfaenge_.contains(Tastenkuerzel::Text(taste)))
        return {};
    return {KuerzelErgebnis::Wartet, taste, {}};
}

std::u16string KuerzelTabelle::KuerzelVon(std::u16string_view befehl) const {
    auto gefunden = anzeige_.find(befehl);
    return gefunden == anzeige_.end() ? std::u16string() : gefunden->second;
}

} // namespace Tervan::Studio
