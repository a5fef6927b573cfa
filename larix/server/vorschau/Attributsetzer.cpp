/*
 * Works out the text replacements that set, remove, move or resize attributes in markup, without
 * touching the text itself. Suche walks the pieces of one tag and gives Setze either the attribute
 * or the end of the tag. SetzeWert adds the case where the value stands between tags. Verschieber
 * reads the present numbers with Wert, computes new ones and sends them through Zusammen. Offsets
 * refer to the unchanged text, and an empty optional means that nothing may be changed, unlike an
 * empty change, which is a success.
 */
#include "larix/server/vorschau/Attributsetzer.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "larix/server/vorschau/Ablage.h"

#include <cmath>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

// Lengths count UTF-16 units, and the value is measured before masking makes it longer.
constexpr size_t MaxName = 256, MaxWert = 100'000;
constexpr double MaxZahl = 1'000'000;

/// What no document can hold, not even masked.
bool HatVerbotenes(std::u16string_view text) {
    // Two passes are needed: the first looks at whole code points, the second at single units, to
    // find halves of surrogate pairs that stand alone.
    for (const char32_t c : Skalare(text))
        if ((c < 0x20 && c != '\t' && c != '\n' && c != '\r') || c == 0xFFFE || c == 0xFFFF)
            return true;
    for (size_t i = 0; i < text.size(); i++)
        if ((IstHoheHaelfte(text[i]) && !IstImPaar(text, i + 1)) ||
            (IstTiefeHaelfte(text[i]) && !IstImPaar(text, i)))
            return true;
    return false;
}

// An empty part fails, so that names such as "a..b" or "Canvas." are refused by GueltigerName.
bool GueltigerTeil(std::u16string_view teil) {
    const auto beginnt = [](char16_t c) { return c == u'_' || IstBuchstabe(c); };
    return !teil.empty() && beginnt(teil[0]) &&
           std::ranges::all_of(teil, [&](char16_t c) { return beginnt(c) || IstZiffer(c); });
}

/// The pieces of an attribute in a tag.
struct Attributstelle {
    // Either both pointers are set or only Tagende is. The pointers lead into the pieces of the
    // markup and live no longer than those.
    const Stueck* Name = nullptr;
    const Stueck* Wert = nullptr;
    std::optional<size_t> Tagende; // when the tag has no such attribute
};

/// Nothing for a tag that isn't whole.
std::optional<Attributstelle> Suche(const Markuptext& markup, size_t nameOffset, std::u16string_view name) {
    const auto element = markup.Element(nameOffset);
    if (!element)
        return std::nullopt;
    const auto& s = markup.Stuecke;
    for (size_t i = *element + 1; i < s.size(); i++) {
        // An unfinished piece, or another tag before this one is closed, means that the end of the
        // tag can't be known.
        if (s[i].Offen || s[i].Art == StueckArt::TagAuf || s[i].Art == StueckArt::EndTagAuf)
            return std::nullopt;
        if (s[i].Art == StueckArt::TagZu || s[i].Art == StueckArt::LeerTagZu)
            return Attributstelle{.Tagende = s[i].Anfang};
        // The name is compared as written, with its prefix, and the first match wins.
        if (s[i].Art != StueckArt::AttributName || markup.An(s[i]) != name)
            continue;
        size_t wert = i + 1;
        while (wert < s.size() && s[wert].Art == StueckArt::Gleich)
            wert++;
        // A name without a complete value gives nothing rather than Tagende, or Setze would add
        // the attribute a second time. The length of 2 stands for both quotes, which Setze and
        // Wert cut off unchecked.
        if (wert == s.size() || s[wert].Art != StueckArt::Wert || s[wert].Offen || s[wert].Laenge < 2)
            return std::nullopt;
        return Attributstelle{&s[i], &s[wert]};
    }
    return std::nullopt;
}

} // namespace

std::optional<size_t> Markuptext::Element(size_t nameOffset) const {
    // The binary search relies on the pieces being sorted by their start.
    const auto s = std::ranges::lower_bound(Stuecke, nameOffset, {}, &Stueck::Anfang);
    const size_t i = size_t(s - Stuecke.begin());
    // The piece before must open a start tag, so the name in an end tag doesn't count.
    const bool da = s != Stuecke.end() && s->Anfang == nameOffset && s->Art == StueckArt::ElementName &&
                    i > 0 && Stuecke[i - 1].Art == StueckArt::TagAuf;
    return da ? std::optional(i) : std::nullopt;
}

size_t Markuptext::NachLetztem(size_t ende) const {
    while (ende > 0 && IstLuecke(Text[ende - 1]))
        ende--;
    return ende;
}

// Attributsetzer ----------------------------------------------------------------------------

bool Attributsetzer::GueltigerName(std::u16string_view name) {
    if (name.size() > MaxName)
        return false;
    // One part per turn: "Canvas.Left" is checked as "Canvas", then as "Left".
    while (true) {
        const size_t ende = std::min(name.find_first_of(u".:"), name.size());
        if (!GueltigerTeil(name.substr(0, ende)))
            return false;
        if (ende == name.size())
            return true;
        name.remove_prefix(ende + 1);
    }
}

std::u16string Attributsetzer::Maskiere(std::u16string_view wert, char16_t quote) {
    std::u16string text;
    // An XML parser turns a raw tab or line break in an attribute into a space, so these are
    // written as character references. Only the quote that encloses the value is masked; the other
    // kind may stand as it is.
    for (const char16_t c : wert)
        if (c == u'\t' || c == u'\n' || c == u'\r')
            text += Verbinde(u"&#", int32_t(c), u";");
        else if (c == u'&')
            text += u"&amp;";
        else if (c == u'<')
            text += u"&lt;";
        else if (c == quote)
            text += c == u'"' ? u"&quot;" : u"&apos;";
        else
            text += c;
    return text;
}

std::optional<std::u16string_view> Attributsetzer::Lies(const Markuptext& markup, size_t nameOffset,
                                                        std::u16string_view name) {
    const auto stelle = Suche(markup, nameOffset, name);
    return stelle && stelle->Wert ? std::optional(markup.An(*stelle->Wert)) : std::nullopt;
}

std::optional<Aenderung> Attributsetzer::Setze(const Markuptext& markup, size_t nameOffset,
                                               std::u16string_view name,
                                               const std::optional<std::u16string>& wert) {
    if (!GueltigerName(name) || (wert && (wert->size() > MaxWert || HatVerbotenes(*wert))))
        return std::nullopt;
    const auto stelle = Suche(markup, nameOffset, name);
    if (!stelle)
        return std::nullopt;
    if (stelle->Tagende) {
        // There is nothing to remove, which is a success with an empty change.
        if (!wert)
            return Aenderung{*stelle->Tagende, *stelle->Tagende, {}};
        // The new attribute goes before the white space at the tag's end: in "<Button />" the end
        // is at 8, the insertion at 7, which keeps the space before "/>".
        const size_t ort = markup.NachLetztem(*stelle->Tagende);
        return Aenderung{ort, ort, Verbinde(u" ", name, u"=\"", Maskiere(*wert, u'"'), u"\"")};
    }
    const Stueck& alter = *stelle->Wert;
    // The white space before the name goes too: `<A X="1" Y="2">` without X becomes `<A Y="2">`.
    if (!wert)
        return Aenderung{markup.NachLetztem(stelle->Name->Anfang), alter.Ende(), {}};
    // The quotes stay, so the value is masked for the kind that is already there.
    return Aenderung{alter.Anfang + 1, alter.Ende() - 1, Maskiere(*wert, markup.Text[alter.Anfang])};
}

/// As text between tags, white space is lost and braces are just braces.
static bool BleibtAlsInhalt(std::u16string_view wert) {
    return Trimme(wert).size() == wert.size() && wert.find_first_of(u"\t\r\n") == wert.npos &&
           wert.find(u"  ") == wert.npos && !wert.starts_with(u'{');
}

std::optional<std::vector<Aenderung>> Attributsetzer::SetzeWert(const Markuptext& markup, size_t nameOffset,
                                                                std::u16string_view name,
                                                                const std::optional<std::u16string>& wert,
                                                                std::u16string_view inhalt) {
    // Runs even if its result isn't used below, because it also checks the name, the value and the
    // tag.
    const auto attribut = Setze(markup, nameOffset, name, wert);
    if (!attribut)
        return std::nullopt;
    const auto kind = Ablage::Kindwert(markup, nameOffset, name, inhalt);
    if (!kind)
        return std::vector{*attribut};
    if (!wert)
        return std::vector{Aenderung{kind->GanzVon, kind->GanzBis, {}}};
    // The value moves into the attribute, and the text between the tags must go in the same step,
    // or the property would be set twice.
    if (!BleibtAlsInhalt(*wert))
        return std::vector{*attribut, Aenderung{kind->GanzVon, kind->GanzBis, {}}};
    std::u16string neu;
    // Character data may not contain "]]>", and Maskiere leaves ">" alone: "a]]>b" becomes
    // "a]]&gt;b". No quote needs masking here.
    for (const char16_t c : Maskiere(*wert, u'\0'))
        neu += c == u'>' && neu.ends_with(u"]]") ? std::u16string(u"&gt;") : std::u16string(1, c);
    return std::vector{Aenderung{kind->Von, kind->Bis, std::move(neu)}};
}

// Verschieber -------------------------------------------------------------------------------

std::u16string Verschieber::Zahl(double x) {
    // Clamping comes first to keep the conversion to an integer defined. NaN would pass through
    // it, so callers must rule that out. Halves round away from zero: 2.5 gives "3", -2.5 gives
    // "-3".
    return ZahlText(int64_t(std::round(std::clamp(x, -MaxZahl, MaxZahl))));
}

/// 0 without one. Nothing for a binding or another extension: a number in its place would destroy it.
std::optional<double> Verschieber::Wert(const Markuptext& markup, size_t nameOffset,
                                        std::u16string_view name) {
    std::u16string_view text = Attributsetzer::Lies(markup, nameOffset, name).value_or(u"\"\"");
    text = Trimme(text.substr(1, text.size() - 2));
    // Text between the tags takes precedence over the attribute. Elements in it are treated like a
    // binding by putting a brace in their place, which the next test refuses.
    if (const auto kind = Ablage::Kindwert(markup, nameOffset, name, u""))
        text = kind->HatElemente ? u"{" : Trimme(markup.Text.substr(kind->Von, kind->Bis - kind->Von));
    // A leading "{}" is the XAML escape for literal text, so it doesn't mark an extension.
    if (text.starts_with(u'{') && !text.starts_with(u"{}"))
        return std::nullopt;
    // Text that is no finite number, such as "Auto", counts as 0 and may thus be overwritten.
    const double wert = LiesZahl<double>(text, Kultur::Invariant()).value_or(0);
    return std::isfinite(wert) ? wert : 0;
}

/// Without prefix, and of "Grid.Children" only "Grid".
std::u16string_view Verschieber::ElternTyp(const Markuptext& markup, size_t nameOffset) {
    // A stack of the elements still open when the wanted one begins. In `<Canvas><A/><B>`, A is
    // pushed and popped again, so B finds Canvas on top.
    std::vector<std::u16string_view> offen;
    const auto& s = markup.Stuecke;
    for (size_t i = 0; i < s.size(); i++) {
        if (s[i].Art == StueckArt::ElementName && i > 0 && s[i - 1].Art == StueckArt::TagAuf) {
            if (s[i].Anfang == nameOffset)
                break;
            offen.push_back(markup.An(s[i]));
        } else if ((s[i].Art == StueckArt::EndTagAuf || s[i].Art == StueckArt::LeerTagZu) && !offen.empty()) {
            offen.pop_back();
        }
    }
    if (offen.empty())
        return {};
    const std::u16string_view typ = offen.back().substr(offen.back().find(u':') + 1); // npos + 1 is 0
    return typ.substr(0, typ.find(u'.'));
}

/// Each of them must work. Two insertions at one place become one, so that their order is sure.
std::optional<Verschieber::Aenderungen> Verschieber::Zusammen(const Markuptext& markup, size_t nameOffset,
                                                              const std::vector<Paar>& paare) {
    Aenderungen alle;
    for (const Paar& paar : paare) {
        // Each pair is worked out on the unchanged markup. The changes come in the order of the
        // pairs, which need not be that of their offsets.
        const auto aenderungen = Attributsetzer::SetzeWert(markup, nameOffset, paar.Name, paar.Wert);
        if (!aenderungen)
            return std::nullopt;
        // If both Canvas.Left and Canvas.Top are missing, both insertions fall on the same offset
        // and are joined, Left first.
        for (const Aenderung& neu : *aenderungen)
            if (!alle.empty() && neu.Von == neu.Bis && alle.back().Von == neu.Von &&
                alle.back().Bis == neu.Bis)
                alle.back().Neu += neu.Neu;
            else
                alle.push_back(neu);
    }
    return alle;
}

std::optional<Verschieber::Aenderungen> Verschieber::Verschiebe(const Markuptext& markup, size_t nameOffset,
                                                                double dx, double dy) {
    const std::u16string_view eltern = ElternTyp(markup, nameOffset);
    if (!std::isfinite(dx) || !std::isfinite(dy) || (eltern != u"Canvas" && eltern != u"AnchorPanel"))
        return std::nullopt;
    const auto links = Wert(markup, nameOffset, u"Canvas.Left"),
               oben = Wert(markup, nameOffset, u"Canvas.Top");
    // One bound coordinate stops the whole move, so an element never moves along one axis only.
    if (!links || !oben)
        return std::nullopt;
    // With Canvas.Left="10" and dx 4.6, 14.6 is written as "15"; a missing Canvas.Top with dy -3
    // becomes "-3".
    return Zusammen(markup, nameOffset,
                    {{u"Canvas.Left", Zahl(*links + dx)}, {u"Canvas.Top", Zahl(*oben + dy)}});
}

std::optional<Verschieber::Aenderungen> Verschieber::Groesse(const Markuptext& markup, size_t nameOffset,
                                                             double breite, double hoehe) {
    if (!std::isfinite(breite) || !std::isfinite(hoehe))
        return std::nullopt;
    std::vector<Paar> paare;
    // The sizes are absolute, so Wert only serves to leave out bound ones. A negative size becomes
    // "0".
    for (const auto& [name, wert] : {std::pair(u"Width", breite), {u"Height", hoehe}})
        if (Wert(markup, nameOffset, name))
            paare.push_back({name, Zahl(std::max(wert, 0.0))});
    return paare.empty() ? std::nullopt : Zusammen(markup, nameOffset, paare);
}

} // namespace Tervan::UI::Larix::Sprachserver
