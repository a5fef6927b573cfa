#include "global/text/GsubEngine.h"

#include "global/fonts/TrueTypeFont.h"
#include "global/text/Lookuplauf.h"

namespace Tervan::Global::Text {

using BigEndian::U16;
using Fonts::CoverageIndex;
using Fonts::GlyphClass;

namespace {

enum Typ { Single = 1, Multiple = 2, Ligature = 4, Context = 5, Chaining = 6 };
constexpr Lookupfolge::Art Gsub{1 << Single | 1 << Multiple | 1 << Ligature | 1 << Context | 1 << Chaining,
                                Ligature, Context, Chaining};
constexpr size_t HoechstensGlyphen = 65536;

class Ersetzung : public Lookuplauf<Ersetzung> {
public:
    Ersetzung(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle, Glyphenpuffer& glyphen)
        : Lookuplauf(daten, tabelle, glyphen.size()), glyphen_(glyphen) {}

    size_t Anzahl() const { return glyphen_.size(); }
    uint16_t Glyphe(size_t ort) const { return glyphen_[ort].Glyphe; }
    int Wende(int typ, size_t unter, size_t ort) {
        int format = U16(daten_, unter);
        if (typ == Chaining && format == 3)
            return RegelNachDeckung<true>(unter, ort);
        if (typ == Context && format == 3)
            return RegelNachDeckung<false>(unter, ort);
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(ort));
        if (index < 0)
            return Nichts;
        switch (typ) {
        case Single:
            return Einzelne(unter, format, ort, size_t(index));
        case Multiple:
            return format == 1 ? Mehrere(unter, ort, size_t(index)) : Nichts;
        case Ligature:
            return format == 1 ? Verbinde(unter, ort, size_t(index)) : Nichts;
        case Context:
            return RegelNachAnfang<false>(unter, format, ort, size_t(index));
        case Chaining:
            return RegelNachAnfang<true>(unter, format, ort, size_t(index));
        }
        return Nichts;
    }

private:
    int Einzelne(size_t unter, int format, size_t ort, size_t index) {
        auto& glyphe = glyphen_[ort].Glyphe;
        if (format == 1)
            glyphe = static_cast<uint16_t>(glyphe + U16(daten_, unter + 4));
        else if (format == 2 && index < U16(daten_, unter + 4))
            glyphe = U16(daten_, unter + 6 + 2 * index);
        else
            return Nichts;
        Melde(ort, 1);
        return 1;
    }

    int Mehrere(size_t unter, size_t ort, size_t index) {
        if (index >= U16(daten_, unter + 4))
            return Nichts;
        size_t folge = unter + U16(daten_, unter + 6 + 2 * index);
        size_t laenge = U16(daten_, folge);
        if (Anzahl() - 1 + laenge > HoechstensGlyphen)
            return Nichts;
        auto neue = Ausschnitt(daten_, folge + 2, 2 * laenge);
        int32_t quelle = glyphen_[ort].Quelle;
        auto* ziel = glyphen_.Ersetze(ort, 1, laenge);
        for (size_t i = 0; i < laenge; i++)
            ziel[i] = {U16(neue, 2 * i), quelle};
        Melde(ort, laenge);
        // An empty sequence removes the glyph: the next one has moved here and has its turn.
        return static_cast<int>(laenge);
    }

    int Verbinde(size_t unter, size_t ort, size_t index) {
        if (index >= U16(daten_, unter + 4))
            return Nichts;
        size_t menge = unter + U16(daten_, unter + 6 + 2 * index);
        auto ligaturen = Ausschnitt(daten_, menge + 2, 2 * size_t{U16(daten_, menge)});
        for (size_t i = 0; i < ligaturen.size(); i += 2) {
            size_t ligatur = menge + U16(ligaturen, i);
            size_t laenge = U16(daten_, ligatur + 2);
            if (laenge == 0 || ort + laenge > Anzahl() || !Nimm(laenge) || !Folgen(ligatur + 4, ort, laenge))
                continue;
            uint16_t glyphe = U16(daten_, ligatur);
            int32_t quelle = glyphen_[ort].Quelle;
            for (size_t k = 1; k < laenge; k++)
                quelle = std::min(quelle, glyphen_[ort + k].Quelle);
            *glyphen_.Ersetze(ort, laenge, 1) = {glyphe, quelle};
            Melde(ort, 1);
            return 1;
        }
        return Nichts;
    }
    bool Folgen(size_t teile, size_t ort, size_t laenge) const {
        for (size_t k = 1; k < laenge; k++)
            if (Glyphe(ort + k) != U16(daten_, teile + 2 * (k - 1)))
                return false;
        return true;
    }

    /// Contexts that keep their rules by the first glyph or by its class.
    template <bool Kette>
    int RegelNachAnfang(size_t unter, int format, size_t ort, size_t index) {
        if (format == 1)
            return Regeln<Kette>(unter, 4, index, ort,
                                 [](int, uint16_t glyphe, uint16_t verlangt) { return glyphe == verlangt; });
        if (format != 2)
            return Nichts;
        // Classes before, here and behind; a plain context has those in the middle only.
        size_t klassen[3] = {};
        for (size_t teil = 0; teil < 3; teil++)
            klassen[teil] = unter + U16(daten_, unter + 4 + (Kette ? 2 * teil : 0));
        size_t klasse = size_t(GlyphClass(daten_, klassen[1], Glyphe(ort)));
        return Regeln<Kette>(unter, Kette ? 10 : 6, klasse, ort,
                             [&](int teil, uint16_t glyphe, uint16_t verlangt) {
                                 return GlyphClass(daten_, klassen[teil], glyphe) == verlangt;
                             });
    }
    /// Tries the rules of one set in the list at `unter + liste`.
    template <bool Kette, typename F>
    int Regeln(size_t unter, size_t liste, size_t satz, size_t ort, F&& passt) {
        size_t menge = satz < U16(daten_, unter + liste) ? U16(daten_, unter + liste + 2 + 2 * satz) : 0;
        if (menge == 0)
            return Nichts;
        menge += unter;
        auto regeln = Ausschnitt(daten_, menge + 2, 2 * size_t{U16(daten_, menge)});
        for (size_t i = 0; i < regeln.size(); i += 2)
            if (int fertig = Regel<Kette>(menge + U16(regeln, i), ort, 1, passt); fertig != Nichts)
                return fertig;
        return Nichts;
    }

    Glyphenpuffer& glyphen_;
};

} // namespace

GsubEngine::GsubEngine(const Fonts::TrueTypeFont& font)
    : daten_(font.Bytes()), tabelle_(Fonts::LayoutTable::Parse(font, "GSUB")) {
    if (tabelle_)
        features_ = Featureliste(daten_, font.TableOffset("GSUB"));
}

Lookupfolge GsubEngine::Folge(std::span<const Fonts::Tag> features) const {
    if (!tabelle_)
        return {};
    return Lookupfolge(daten_, *tabelle_, Gsub, features_.LookupsOf(features));
}

Lookupfolge GsubEngine::FolgeNacheinander(std::span<const Fonts::Tag> features) const {
    if (!tabelle_)
        return {};
    std::vector<uint16_t> alle;
    for (auto feature : features) {
        auto eigene = features_.LookupsOf({&feature, 1});
        alle.insert(alle.end(), eigene.begin(), eigene.end());
    }
    return Lookupfolge(daten_, *tabelle_, Gsub, alle);
}

Lookupfolge GsubEngine::FolgeEinfacher(Fonts::Tag feature) const {
    return tabelle_ ? Lookupfolge(daten_, *tabelle_, {1 << Single, Ligature, Context, Chaining},
                                  features_.LookupsOf({&feature, 1}))
                    : Lookupfolge();
}

void GsubEngine::ApplyTracked(Glyphenpuffer& glyphen, const Lookupfolge& folge) const {
    if (folge.Bloecke() > 0)
        Ersetzung(daten_, *tabelle_, glyphen).Laufe(folge);
}

} // namespace Tervan::Global::Text
