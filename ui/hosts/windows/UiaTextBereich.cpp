/*
 * Answers questions about a part of an element's text and moves its two ends. Methods that need
 * the text get it from Lies, which also fits both ends to it, so a range survives changes to the
 * text. Moves by unit build on Einheit, which finds the unit around a place, Schritt, which finds
 * the next place, and Schiebe, which repeats the step. What the characters don't show, such as
 * wrapped lines and formats, is asked of the window through Frage; where it has no answer, line
 * feeds or the whole text stand in.
 */
#include "ui/hosts/windows/UiaTextBereich.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Uia;
using Automation::Provider::TextAttribute;

namespace {

// Bounds the loops over formats in GetAttributeValue and FindAttribute. When it is reached, the
// answer rests on the runs seen so far.
constexpr int MaxLaeufe = 100'000; // of parts that look alike

// Characters and words: a word is what stands between white space ---------------------------------

int32_t Laenge(std::u16string_view s) { return int32_t(s.size()); }
// A place inside a surrogate pair goes back to the pair's start, as the bool counts as one unit:
// in a😀b 2 becomes 1. Places past the end count as the end.
int32_t ZeichenAnfang(std::u16string_view s, int32_t i) {
    return std::min(i, Laenge(s)) - IstImPaar(s, size_t(i));
}
// The same to the right: 2 becomes 3 in a😀b.
int32_t ZeichenEnde(std::u16string_view s, int32_t i) {
    return std::min(i, Laenge(s)) + IstImPaar(s, size_t(i));
}
// At the end it returns the end; Schiebe takes an unchanged place as the sign to stop.
int32_t NaechstesZeichen(std::u16string_view s, int32_t i) {
    return i >= Laenge(s) ? Laenge(s) : ZeichenEnde(s, i + 1);
}
int32_t VorigesZeichen(std::u16string_view s, int32_t i) { return i <= 1 ? 0 : ZeichenAnfang(s, i - 1); }

/// Goes on while the units are white space, or are none.
int32_t Vor(std::u16string_view s, int32_t p, bool leer) {
    // In "ab  cd" from 0 with leer false this stops at 2, and from 2 with leer true at 4.
    while (p < Laenge(s) && IstWhiteSpace(s[size_t(p)]) == leer)
        p++;
    return p;
}
int32_t Zurueck(std::u16string_view s, int32_t p, bool leer) {
    // Looks at the unit before p, so p itself may be the end of the text.
    while (p > 0 && IstWhiteSpace(s[size_t(p) - 1]) == leer)
        p--;
    return p;
}

/// Up to the line feeds around a place.
Textspanne ZeileOhneSatz(std::u16string_view s, int32_t p) {
    // The search back starts one unit before p, so a line feed at p still belongs to the line it
    // ends: in "ab\ncd" place 2 gives 0 to 2 and place 3 gives 3 to 5. Place 0 is handled apart
    // because 0 - 1 would wrap around and search the whole text. The line feed itself is not part
    // of the span.
    const size_t davor = p > 0 ? s.rfind(u'\n', size_t(p) - 1) : s.npos, danach = s.find(u'\n', size_t(p));
    return {davor == s.npos ? 0 : int32_t(davor) + 1, danach == s.npos ? Laenge(s) : int32_t(danach)};
}

Textspanne Begrenze(Textspanne spanne, std::u16string_view s) {
    // A span from the window need not match the text read here. The start is clamped first, so the
    // second clamp has a lower bound that is no greater than the length.
    const int32_t anfang = std::clamp(spanne.Anfang, 0, Laenge(s));
    return {anfang, std::clamp(spanne.Ende, anfang, Laenge(s))};
}

} // namespace

// The range -------------------------------------------------------------------------------------

void UiaTextBereich::Aufbau() {
    IUiaTextRange::Aufbau();
    // The constructor could only make the ends non-negative and ordered; this fits them to the
    // text.
    Lies();
}

auto UiaTextBereich::Lies() -> Lesung {
    // The view points into the text held by the reading, so callers keep the whole Lesung for as
    // long as they use Text.
    UiaElement::Lesung knoten = element_->Lies();
    const std::u16string_view text = knoten->Volltext();
    // Cutting the end first and then the start to the end keeps 0 <= anfang_ <= ende_ <= length: 5
    // and 5 in "ab" become 2 and 2.
    ende_ = std::min(ende_, Laenge(text));
    anfang_ = std::min(anfang_, ende_);
    // Noted before the ends are moved to whole characters. Otherwise an empty range at 2 in a😀b
    // would grow to 1 to 3; so it becomes 1 to 1, while 0 to 2, which isn't empty, grows to 0 to
    // 3.
    const bool leer = anfang_ == ende_;
    anfang_ = ZeichenAnfang(text, anfang_);
    ende_ = leer ? anfang_ : ZeichenEnde(text, ende_);
    return {std::move(knoten), text};
}

void UiaTextBereich::Lege(int32_t anfang, int32_t ende) {
    anfang_ = std::max(anfang, 0);
    ende_ = std::max(anfang_, ende);
    Lies();
}

const UiaTextBereich& UiaTextBereich::Eigener(const IUiaTextRange& anderer) const {
    // Places mean something within one element only, so a range of another element or of another
    // class is refused before its ends are used.
    auto* bereich = dynamic_cast<const UiaTextBereich*>(&anderer);
    if (!bereich || bereich->element_ != element_)
        throw UiaException(E_INVALIDARG, u"Fremder Bereich.");
    return *bereich;
}

auto UiaTextBereich::Clone() -> Bereich { return Neu<UiaTextBereich>(*element_, *bruecke_, anfang_, ende_); }

bool UiaTextBereich::Compare(const IUiaTextRange& anderer) {
    auto* bereich = dynamic_cast<const UiaTextBereich*>(&anderer);
    // Unlike CompareEndpoints, a foreign range is simply unequal here and throws nothing.
    return bereich && bereich->element_ == element_ && bereich->anfang_ == anfang_ && bereich->ende_ == ende_;
}

int32_t UiaTextBereich::CompareEndpoints(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) {
    const int32_t a = Ort(eigener), b = Eigener(anderer).Ort(dessen);
    // Gives -1, 0 or 1.
    return (a > b) - (a < b);
}

void UiaTextBereich::Setze(int32_t endpunkt, int32_t ort) {
    ort = std::clamp(ort, 0, Laenge(Lies().Text));
    const bool start = endpunkt == TextPatternRangeEndpoint_Start;
    (start ? anfang_ : ende_) = ort;
    // If the ends have crossed, the other one is pulled along and the range is empty: with 2 to 4,
    // a start set to 6 gives 6 to 6. The reading afterwards moves the ends to whole characters.
    if (ende_ < anfang_)
        (start ? ende_ : anfang_) = ort;
    Lies();
}

void UiaTextBereich::MoveEndpointByRange(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) {
    Setze(eigener, Eigener(anderer).Ort(dessen));
}

std::u16string UiaTextBereich::GetText(int32_t hoechstens) {
    if (hoechstens < -1)
        throw UiaException(E_INVALIDARG, u"Die Höchstlänge ist -1 (unbegrenzt) oder nicht negativ.");
    // Must come before the ends are used: they may be older than the text, and substr throws if
    // the start lies past its end.
    const Lesung lesung = Lies();
    const auto text = lesung.Text.substr(size_t(anfang_), size_t(ende_ - anfang_));
    return std::u16string(hoechstens < 0 ? text : Kuerze(text, std::min(size_t(hoechstens), text.size())));
}

auto UiaTextBereich::FindText(std::u16string_view gesucht, bool rueckwaerts, bool grossKleinEgal) -> Bereich {
    if (gesucht.empty())
        return nullptr;
    const Lesung lesung = Lies();
    const auto text = lesung.Text.substr(size_t(anfang_), size_t(ende_ - anfang_));
    const GrossKlein schreibung = grossKleinEgal ? GrossKlein::Egal : GrossKlein::Zaehlt;
    const size_t ort =
        rueckwaerts ? FindeLetztes(text, gesucht, schreibung) : Finde(text, gesucht, schreibung);
    if (ort == text.npos)
        return nullptr;
    // The hit is counted from the start of the range, so that is added: in a range from 3, a hit
    // at 5 lies at 8 in the text.
    const int32_t anfang = anfang_ + int32_t(ort);
    return Neu<UiaTextBereich>(*element_, *bruecke_, anfang, anfang + Laenge(gesucht));
}

std::vector<UiaRect> UiaTextBereich::GetBoundingRectangles() {
    Lies();
    if (anfang_ == ende_)
        return {};
    // One rectangle around the first and the last character. The question carries copies of the
    // ends and its own reference to the tree, so it doesn't depend on this range. An empty range
    // has left above, so ende - 1 is a real place.
    return {bruecke_->Bildschirm(bruecke_->FrageFenster(
        [baum = Ref(&bruecke_->Baum()), id = element_->Id(), anfang = anfang_, ende = ende_] {
            return baum->ZeichenRechteck(id, anfang).Union(baum->ZeichenRechteck(id, ende - 1));
        }))};
}

void UiaTextBereich::Select() {
    // The action takes start and length, not start and end: 3 to 7 goes out as 3 and 4.
    bruecke_->Baum().FuehreAus(element_->Id(),
                               {BarriereAktion::TextAuswaehlen, double(anfang_), double(ende_ - anfang_)});
}

void UiaTextBereich::AddToSelection() { throw UiaException(UIA_E_INVALIDOPERATION, u"Nur eine Auswahl."); }
void UiaTextBereich::RemoveFromSelection() { AddToSelection(); }

// Units -------------------------------------------------------------------------------------------

/// What the window knows of its text at a place, if it knows more than the text shows.
template <typename T>
std::optional<T> UiaTextBereich::Frage(std::optional<T> (Barrierebaum::*was)(int32_t, int32_t), int32_t ort) {
    // No value means that the window has nothing to add; Einheit then goes by the characters, and
    // the attribute methods give up.
    if (!element_->Lies()->Text.KenntAussehen)
        return std::nullopt;
    return bruecke_->FrageFenster(
        [=, baum = Ref(&bruecke_->Baum()), id = element_->Id()] { return (baum.get()->*was)(id, ort); });
}

/// The unit in which a place lies.
auto UiaTextBereich::Einheit(std::u16string_view text, int32_t einheit, int32_t ort) -> Spanne {
    switch (einheit) {
    case TextUnit_Character: {
        const int32_t anfang = ZeichenAnfang(text, ort);
        return {anfang, NaechstesZeichen(text, anfang)};
    }
    case TextUnit_Word:
        // A place right after a word belongs to that word, and one amid white space has an empty
        // unit: in "ab  cd" place 2 gives 0 to 2 and place 3 gives 3 to 3.
        return {Zurueck(text, ort, false), Vor(text, ort, false)};
    case TextUnit_Line:
    case TextUnit_Paragraph: {
        const auto zeile =
            Frage(einheit == TextUnit_Line ? &Barrierebaum::TextZeile : &Barrierebaum::TextAbsatz, ort);
        return zeile ? Begrenze(*zeile, text) : ZeileOhneSatz(text, ort);
    }
    case TextUnit_Format:
        if (const auto lauf = Frage(&Barrierebaum::TextAttribute, ort))
            return Begrenze(lauf->Spanne, text);
        // Without known formats the whole text is one unit, as it is for the document and for
        // units not listed here.
        [[fallthrough]];
    default:
        return {0, Laenge(text)};
    }
}

/// One unit on or back. The place itself where there is no other.
int32_t UiaTextBereich::Schritt(std::u16string_view text, int32_t einheit, int32_t ort, bool vor) {
    if (einheit == TextUnit_Character)
        return vor ? NaechstesZeichen(text, ort) : VorigesZeichen(text, ort);
    // Forward it leaves the word and then the white space, back it does the reverse, so both end
    // at the start of a word: in "ab  cd" 0 goes by 2 to 4, and 4 goes by 2 to 0.
    if (einheit == TextUnit_Word)
        return vor ? Vor(text, Vor(text, ort, false), true) : Zurueck(text, Zurueck(text, ort, true), false);
    const Spanne hier = Einheit(text, einheit, ort);
    if (vor) {
        const bool satz = (einheit == TextUnit_Line || einheit == TextUnit_Paragraph) &&
                          hier.Ende < Laenge(text) && text[size_t(hier.Ende)] == u'\n';
        return std::max(ort, hier.Ende + satz);
    }
    // Goes to the start of this unit first; from there, to the start of the unit that holds the
    // place before. By lines in "ab\ncd" 4 goes to 3, and 3 goes to 0.
    return hier.Anfang < ort || ort == 0 ? hier.Anfang : Einheit(text, einheit, ort - 1).Anfang;
}

int32_t UiaTextBereich::Schiebe(std::u16string_view text, int32_t& ort, int32_t einheit, int32_t anzahl) {
    // Counted in 64 bits, since the smallest int32_t has no positive counterpart there. The cap
    // spares useless rounds: for "ab" and -9 three steps are wanted, two succeed and -2 is
    // returned.
    const int64_t gewuenscht = std::min(std::abs(int64_t(anzahl)), int64_t(text.size()) + 1);
    int32_t schritte = 0;
    for (; schritte < gewuenscht; schritte++) {
        const int32_t naechster = Schritt(text, einheit, ort, anzahl > 0);
        if (naechster == ort)
            break;
        ort = naechster;
    }
    return anzahl < 0 ? -schritte : schritte;
}

void UiaTextBereich::ExpandToEnclosingUnit(int32_t einheit) {
    const Lesung lesung = Lies();
    // The start alone picks the unit; where the range ended before doesn't matter.
    const Spanne neu = Einheit(lesung.Text, einheit, anfang_);
    anfang_ = neu.Anfang;
    ende_ = neu.Ende;
}

int32_t UiaTextBereich::Move(int32_t einheit, int32_t anzahl) {
    const Lesung lesung = Lies();
    // An empty range stays empty when moved; another one covers a whole unit afterwards. By one
    // line in "ab\ncd", 1 to 2 first becomes 0 to 2, then its start goes to 3 and the range ends
    // as 3 to 5.
    const bool leer = anfang_ == ende_;
    if (!leer)
        ExpandToEnclosingUnit(einheit);
    const int32_t bewegt = Schiebe(lesung.Text, anfang_, einheit, anzahl);
    // Needed before the next reading: Lies cuts the start to the end, so with the old end a move
    // forward would be undone.
    ende_ = anfang_;
    if (!leer)
        ExpandToEnclosingUnit(einheit);
    return bewegt;
}

int32_t UiaTextBereich::MoveEndpointByUnit(int32_t endpunkt, int32_t einheit, int32_t anzahl) {
    const Lesung lesung = Lies();
    // Moves a copy, and Setze then writes it back and pulls the other end along if they cross.
    int32_t ort = Ort(endpunkt);
    const int32_t bewegt = Schiebe(lesung.Text, ort, einheit, anzahl);
    Setze(endpunkt, ort);
    return bewegt;
}

// Looks -------------------------------------------------------------------------------------------

namespace {

/// 0x00BBGGRR.
int32_t Farbe(const std::optional<Media::Color>& farbe, int32_t sonst) {
    return farbe ? farbe->R | farbe->G << 8 | farbe->B << 16 : sonst;
}

} // namespace

bool UiaTextattribute::Bekannt(int32_t attribut) {
    // Must name the same ids as the cases in Wert: an id missing here is reported as not
    // supported, and one missing there gives an empty value.
    constexpr int32_t alle[] = {UIA_BackgroundColorAttributeId,    UIA_FontNameAttributeId,
                                UIA_FontSizeAttributeId,           UIA_FontWeightAttributeId,
                                UIA_ForegroundColorAttributeId,    UIA_IsItalicAttributeId,
                                UIA_IsSubscriptAttributeId,        UIA_IsSuperscriptAttributeId,
                                UIA_StrikethroughStyleAttributeId, UIA_UnderlineStyleAttributeId};
    return std::ranges::count(alle, attribut) > 0;
}

Variante UiaTextattribute::Wert(int32_t attribut, const TextAttribute& a) {
    // From units of 1/96 inch to points of 1/72 inch: 12 units are 9 points.
    constexpr double PunkteJeEinheit = 72.0 / 96.0;
    // Two separate sets of numbers. Lines are flags, so 3 is both underlined and struck through;
    // the baseline is one value or another and is therefore compared whole.
    enum { Unterstrichen = 1, Durchgestrichen = 2, Hoch = 1, Tief = 2 };
    switch (attribut) {
    case UIA_BackgroundColorAttributeId:
        return Farbe(a.Hintergrund, 0xFFFFFF);
    case UIA_ForegroundColorAttributeId:
        return Farbe(a.Vordergrund, 0);
    case UIA_FontNameAttributeId:
        return a.Schriftart.empty() ? Variante() : a.Schriftart;
    case UIA_FontSizeAttributeId:
        return std::isfinite(a.Schriftgroesse) ? Variante(a.Schriftgroesse * PunkteJeEinheit) : Variante();
    case UIA_FontWeightAttributeId:
        return a.Schriftgewicht;
    case UIA_IsItalicAttributeId:
        return a.Kursiv;
    case UIA_IsSubscriptAttributeId:
        return a.Grundlinie == Tief;
    case UIA_IsSuperscriptAttributeId:
        return a.Grundlinie == Hoch;
    case UIA_StrikethroughStyleAttributeId:
        return int32_t((a.Linien & Durchgestrichen) != 0);
    case UIA_UnderlineStyleAttributeId:
        return int32_t((a.Linien & Unterstrichen) != 0);
    default:
        return {};
    }
}

Variante UiaTextBereich::GetAttributeValue(int32_t attribut) {
    Lies();
    if (!UiaTextattribute::Bekannt(attribut))
        return UiaGetReservedNotSupportedValue();
    std::optional<Variante> erster;
    // Goes from run to run until two values differ. The first run is looked at before any end is
    // checked, so an empty range tells the look at its place.
    for (int32_t ort = anfang_, laeufe = 1;; laeufe++) {
        const auto lauf = Frage(&Barrierebaum::TextAttribute, ort);
        if (!lauf)
            return UiaGetReservedNotSupportedValue();
        const Variante wert = UiaTextattribute::Wert(attribut, lauf->Attribute);
        if (erster && wert != *erster)
            return UiaGetReservedMixedAttributeValue();
        erster = wert;
        // The first condition stops a run that doesn't lead past ort, which would otherwise repeat
        // without end.
        if (lauf->Spanne.Ende <= ort || lauf->Spanne.Ende >= ende_ || laeufe >= MaxLaeufe)
            return wert;
        ort = lauf->Spanne.Ende;
    }
}

auto UiaTextBereich::FindAttribute(int32_t attribut, const Variante& wert, bool rueckwaerts) -> Bereich {
    const Lesung lesung = Lies();
    // Wert gives an empty value where a font name or size is missing, so a search for an empty
    // value is turned down instead of matching those places.
    if (!UiaTextattribute::Bekannt(attribut) || wert == Variante())
        return nullptr;
    std::vector<Spanne> treffer;
    for (int32_t ort = anfang_, laeufe = 0; ort < ende_ && laeufe < MaxLaeufe; laeufe++) {
        const auto lauf = Frage(&Barrierebaum::TextAttribute, ort);
        if (!lauf)
            return nullptr;
        // Goes on by at least one unit, whatever the window says, and not past the range. As ort <
        // ende_ holds here, the bounds are in order.
        const int32_t naechster = std::clamp(lauf->Spanne.Ende, ort + 1, ende_);
        if (UiaTextattribute::Wert(attribut, lauf->Attribute) == wert) {
            // Runs that match and touch become one hit: 0 to 3 and 3 to 5 give 0 to 5, while a
            // later match from 8 starts a new one.
            if (treffer.empty() || treffer.back().Ende != ort)
                treffer.push_back({ort, ort});
            treffer.back().Ende = naechster;
        }
        ort = naechster;
    }
    if (treffer.empty())
        return nullptr;
    auto [anfang, ende] = rueckwaerts ? treffer.back() : treffer.front();
    // Line feeds at the end are left out of the hit; a hit of nothing but line feeds becomes an
    // empty range at its start.
    while (ende > anfang && lesung.Text[size_t(ende) - 1] == u'\n')
        ende--;
    return Neu<UiaTextBereich>(*element_, *bruecke_, anfang, ende);
}

} // namespace Tervan::UI::Hosts::Windows
