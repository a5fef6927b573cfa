#include "global/text/GposEngine.h"

#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/TrueTypeFont.h"
#include "global/text/Lookuplauf.h"

namespace Tervan::Global::Text {

using BigEndian::S16;
using BigEndian::U16;
using Fonts::CoverageIndex;

namespace {

enum Typ { Single = 1, MarkToBase = 4, MarkToMark = 6, Context = 7, Chaining = 8 };
constexpr Lookupfolge::Art Gpos{1 << Single | 1 << MarkToBase | 1 << MarkToMark | 1 << Chaining, 0, Context,
                                Chaining};
constexpr int Markenklasse = 3;
constexpr size_t HoechstensKlassifizierte = 65536;

class Platzierung : public Lookuplauf<Platzierung> {
public:
    Platzierung(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle,
                const std::vector<bool>& marken, std::span<ShapedGlyph> glyphen, bool rechtsNachLinks)
        : Lookuplauf(daten, tabelle, glyphen.size()), marken_(marken), glyphen_(glyphen),
          rechtsNachLinks_(rechtsNachLinks) {}

    size_t Anzahl() const { return glyphen_.size(); }
    uint16_t Glyphe(size_t ort) const { return static_cast<uint16_t>(glyphen_[ort].Glyph); }
    int Wende(int typ, size_t unter, size_t ort) {
        int format = U16(daten_, unter);
        if (typ == Single)
            return Verschiebe(unter, format, ort) ? 1 : Nichts;
        if (typ == MarkToBase && format == 1)
            return SetzeAufBasis(unter, ort) ? 1 : Nichts;
        if (typ == MarkToMark && format == 1)
            return SetzeAufMarke(unter, ort) ? 1 : Nichts;
        if (typ == Chaining && format == 3)
            return RegelNachDeckung<true>(unter, ort) != Nichts ? 1 : Nichts;
        return Nichts;
    }

private:
    struct Punkt {
        int X, Y;
    };

    /// Damaged fonts add up to more than an int holds: what they get is nonsense anyway, but defined.
    static int Summe(int64_t a, int64_t b) { return static_cast<int>(a + b); }

    bool IstMarke(size_t ort) const {
        size_t glyphe = Glyphe(ort);
        return glyphe < marken_.size() && marken_[glyphe];
    }

    /// Adds a value record: X and Y placement and X advance, each if its bit is set.
    bool Verschiebe(size_t unter, int format, size_t ort) {
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(ort));
        if (index < 0 || format < 1 || format > 2)
            return false;
        unsigned felder = U16(daten_, unter + 4);
        size_t satz = unter + 6;
        if (format == 2) {
            if (index >= U16(daten_, unter + 6))
                return false;
            satz += 2 + 2 * size_t(std::popcount(felder)) * size_t(index);
        }
        auto werte = Ausschnitt(daten_, satz, 2 * size_t(std::popcount(felder & 7)));
        auto& glyphe = glyphen_[ort];
        int* const ziele[] = {&glyphe.XOffset, &glyphe.YOffset, &glyphe.XAdvance};
        size_t stelle = 0;
        for (unsigned feld = 0; feld < 3; feld++)
            if (felder >> feld & 1) {
                *ziele[feld] = Summe(*ziele[feld], S16(werte, stelle));
                stelle += 2;
            }
        return true;
    }

    bool SetzeAufBasis(size_t unter, size_t ort) {
        if (!IstMarke(ort))
            return false;
        size_t basis = ort;
        int weg = 0;
        do {
            if (basis == 0 || !Nimm(1))
                return false;
            weg = Summe(weg, glyphen_[--basis].XAdvance);
        } while (IstMarke(basis));
        auto versatz = Versatz(unter, ort, basis);
        if (!versatz)
            return false;
        glyphen_[ort].XOffset = Summe(versatz->X, rechtsNachLinks_ ? 0 : -int64_t{weg});
        glyphen_[ort].YOffset = versatz->Y;
        return true;
    }

    bool SetzeAufMarke(size_t unter, size_t ort) {
        if (ort == 0 || !IstMarke(ort) || !IstMarke(ort - 1))
            return false;
        auto versatz = Versatz(unter, ort, ort - 1);
        if (!versatz)
            return false;
        auto& untere = glyphen_[ort - 1];
        glyphen_[ort].XOffset = Summe(untere.XOffset, int64_t{versatz->X} - untere.XAdvance);
        glyphen_[ort].YOffset = Summe(untere.YOffset, versatz->Y);
        return true;
    }

    /// From the anchor of a mark to the one that its class has on the glyph below.
    std::optional<Punkt> Versatz(size_t unter, size_t marke, size_t basis) const {
        int markenindex = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(marke));
        int basisindex = CoverageIndex(daten_, unter + U16(daten_, unter + 4), Glyphe(basis));
        size_t klassen = U16(daten_, unter + 6);
        size_t marken = unter + U16(daten_, unter + 8);
        size_t basen = unter + U16(daten_, unter + 10);
        if (markenindex < 0 || markenindex >= U16(daten_, marken) || basisindex < 0 ||
            basisindex >= U16(daten_, basen))
            return {};
        size_t satz = marken + 2 + 4 * size_t(markenindex);
        size_t klasse = U16(daten_, satz);
        if (klasse >= klassen)
            return {};
        size_t markenanker = U16(daten_, satz + 2);
        size_t basisanker = U16(daten_, basen + 2 + 2 * (size_t(basisindex) * klassen + klasse));
        if (markenanker == 0 || basisanker == 0)
            return {};
        auto a = Anker(basen + basisanker), b = Anker(marken + markenanker);
        return Punkt{a.X - b.X, a.Y - b.Y};
    }
    Punkt Anker(size_t ort) const { return {S16(daten_, ort + 2), S16(daten_, ort + 4)}; }

    const std::vector<bool>& marken_;
    std::span<ShapedGlyph> glyphen_;
    bool rechtsNachLinks_;
};

} // namespace

GposEngine::GposEngine(const Fonts::TrueTypeFont& font)
    : daten_(font.Bytes()), tabelle_(Fonts::LayoutTable::Parse(font, "GPOS")) {
    if (tabelle_)
        features_ = Featureliste(daten_, font.TableOffset("GPOS"));
    if (HasAny())
        // What was read before a fault stays.
        Sammler().Versuche([&] { LiesMarken(font); });
}

void GposEngine::LiesMarken(const Fonts::TrueTypeFont& font) {
    size_t gdef = font.TableOffset("GDEF");
    size_t klassen = gdef > 0 ? U16(daten_, gdef + 4) : 0;
    if (klassen == 0)
        return;
    klassen += gdef;
    marken_.resize(0x10000);
    size_t anzahl = U16(daten_, klassen + (U16(daten_, klassen) == 1 ? 4 : 2));
    if (U16(daten_, klassen) == 1) {
        size_t erste = U16(daten_, klassen + 2);
        for (size_t i = 0; i < anzahl && erste + i < marken_.size(); i++)
            marken_[erste + i] = U16(daten_, klassen + 6 + 2 * i) == Markenklasse;
        return;
    }
    if (U16(daten_, klassen) != 2)
        return;
    size_t summe = 0;
    for (size_t satz = klassen + 4; anzahl > 0; anzahl--, satz += 6) {
        size_t erste = U16(daten_, satz), letzte = U16(daten_, satz + 2);
        summe += letzte >= erste ? letzte - erste + 1 : 0;
        if (summe > HoechstensKlassifizierte) {
            marken_.clear();
            return;
        }
        if (U16(daten_, satz + 4) == Markenklasse)
            for (size_t glyphe = erste; glyphe <= letzte; glyphe++)
                marken_[glyphe] = true;
    }
}

Lookupfolge GposEngine::Folge(std::span<const Fonts::Tag> features) const {
    return tabelle_ ? Lookupfolge(daten_, *tabelle_, Gpos, features_.LookupsOf(features)) : Lookupfolge();
}

void GposEngine::Apply(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks, const Lookupfolge& folge) const {
    if (folge.Bloecke() > 0)
        Platzierung(daten_, *tabelle_, marken_, glyphen, rechtsNachLinks).Laufe(folge);
}

} // namespace Tervan::Global::Text
