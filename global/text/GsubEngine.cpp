/*
 * Replaces glyphs in a buffer as the lookups of a font's GSUB table say. A caller turns features
 * into a Lookupfolge, which can be used again, and applies it to a buffer. Each application makes
 * its own Ersetzung, whose base walks over the glyphs and calls Wende to pick the reader for a
 * subtable; contexts lead back into the base, which may call Wende again for nested lookups.
 * Whatever changes a glyph must report it through Melde afterwards, or steps that the new glyph
 * makes possible are missed.
 */
#include "global/text/GsubEngine.h"

#include "global/fonts/TrueTypeFont.h"
#include "global/text/Lookuplauf.h"

namespace Tervan::Global::Text {

using BigEndian::U16;
using Fonts::CoverageIndex;

namespace {

// The numbers are those in the table. 7, the extension type, is not among them, and a Lookupfolge
// leaves out lookups whose type has no bit in Gsub.
enum Typ { Single = 1, Multiple = 2, Alternate = 3, Ligature = 4, Context = 5, Chaining = 6, Reverse = 8 };
constexpr Lookupfolge::Art Gsub{1 << Single | 1 << Multiple | 1 << Alternate | 1 << Ligature | 1 << Context |
                                    1 << Chaining | 1 << Reverse,
                                Ligature, Context, Chaining};

// Serves one run over one buffer. A handler returns how far the walk moves on from `ort`, where 0
// means that another glyph has taken the same place, or Nichts if the next subtable may try.
class Ersetzung : public Lookuplauf<Ersetzung> {
public:
    static constexpr int Rueckwaerts = Reverse;
    static constexpr bool Platziert = false;

    Ersetzung(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle,
              const Glyphenklassen& klassen, Glyphenpuffer& glyphen)
        : Lookuplauf(daten, tabelle, klassen, glyphen.size()), glyphen_(glyphen) {}

    size_t Anzahl() const { return glyphen_.size(); }
    uint16_t Glyphe(size_t ort) const { return Stand(ort).Glyphe; }
    const Zeichenglyphe& Stand(size_t ort) const { return std::as_const(glyphen_)[ort]; }
    int Wende(int typ, size_t unter, size_t ort) {
        int format = U16(daten_, unter);
        // In format 3 a count follows the format, not the offset of a coverage table, so these
        // contexts must be handled before the common lookup below.
        if (typ == Chaining && format == 3)
            return RegelNachDeckung<true>(unter, ort);
        if (typ == Context && format == 3)
            return RegelNachDeckung<false>(unter, ort);
        // The index is also the row in the subtable's arrays. Handlers compare it with the array's
        // length, since a coverage table may name more glyphs than there are rows.
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(ort));
        if (index < 0)
            return Nichts;
        switch (typ) {
        case Single:
            return Einzelne(unter, format, ort, size_t(index));
        case Multiple:
            return format == 1 ? Mehrere(unter, ort, size_t(index)) : Nichts;
        case Alternate:
            return format == 1 ? Andere(unter, ort, size_t(index)) : Nichts;
        case Ligature:
            return format == 1 ? Verbinde(unter, ort, size_t(index)) : Nichts;
        case Context:
            return RegelNachAnfang<false>(unter, format, ort, size_t(index));
        case Chaining:
            return RegelNachAnfang<true>(unter, format, ort, size_t(index));
        case Reverse:
            return format == 1 ? VonHinten(unter, ort, size_t(index)) : Nichts;
        }
        return Nichts;
    }

private:
    int Setze(size_t ort, int glyphe) {
        auto& stelle = glyphen_[ort];
        stelle.Glyphe = static_cast<uint16_t>(glyphe);
        Erneuere(stelle, Zeichenglyphe::Ersetzt);
        Melde(ort, 1);
        return 1;
    }
    /// A new glyph is seen, whatever its character was.
    static void Erneuere(Zeichenglyphe& stelle, uint8_t zustand) {
        constexpr uint8_t bleibt =
            Zeichenglyphe::Ersetzt | Zeichenglyphe::IstLigatur | Zeichenglyphe::Vervielfacht;
        stelle.Zustand = (stelle.Zustand & bleibt) | zustand;
    }

    int Einzelne(size_t unter, int format, size_t ort, size_t index) {
        // The sum may pass 65535 and is cut to 16 bits in Setze, which is how negative differences
        // work: glyph 10 plus 65535 gives 65545, stored as 9.
        if (format == 1)
            return Setze(ort, Glyphe(ort) + U16(daten_, unter + 4));
        if (format == 2 && index < U16(daten_, unter + 4))
            return Setze(ort, U16(daten_, unter + 6 + 2 * index));
        return Nichts;
    }

    /// Of several forms the first.
    int Andere(size_t unter, size_t ort, size_t index) {
        if (index >= U16(daten_, unter + 4))
            return Nichts;
        size_t menge = unter + U16(daten_, unter + 6 + 2 * index);
        return U16(daten_, menge) > 0 ? Setze(ort, U16(daten_, menge + 2)) : Nichts;
    }

    int Mehrere(size_t unter, size_t ort, size_t index) {
        if (index >= U16(daten_, unter + 4))
            return Nichts;
        size_t folge = unter + U16(daten_, unter + 6 + 2 * index);
        size_t laenge = U16(daten_, folge);
        if (!glyphen_.HatPlatzFuer(laenge))
            return Nichts;
        // Taken before the buffer changes: if the sequence runs past the data and this throws, the
        // glyphs are still as they were.
        auto neue = Ausschnitt(daten_, folge + 2, 2 * laenge);
        if (laenge == 1)
            return Setze(ort, U16(neue, 0));
        auto alte = glyphen_[ort];
        auto* ziel = glyphen_.Ersetze(ort, 1, laenge);
        for (size_t i = 0; i < laenge; i++) {
            ziel[i] = alte;
            ziel[i].Glyphe = U16(neue, 2 * i);
            Erneuere(ziel[i], Zeichenglyphe::Ersetzt | Zeichenglyphe::Vervielfacht);
            // Three pieces of a free glyph get the parts 0, 1 and 2. A glyph that belongs to a
            // ligature keeps its part, because GehoerenZusammen compares it.
            if (alte.Ligatur == 0)
                ziel[i].Teil = static_cast<uint8_t>(i);
        }
        // Even with a length of 0 this looks again at the glyph in front, whose neighbour has
        // changed.
        Melde(ort, laenge);
        // An empty sequence removes the glyph: the next one has moved here and has its turn.
        return static_cast<int>(laenge);
    }

    // The arrays follow each other without offsets, so each count must be read to find the next.
    // With one glyph before and two behind, the counts are at 4, 8 and 14 from `unter`, and the
    // new glyphs begin at 16.
    int VonHinten(size_t unter, size_t ort, size_t index) {
        size_t stelle = unter + 4;
        size_t davor = U16(daten_, stelle), davorWerte = stelle + 2;
        stelle += 2 + 2 * davor;
        size_t danach = U16(daten_, stelle), danachWerte = stelle + 2;
        stelle += 2 + 2 * danach;
        size_t vorn = ort, hinten = ort;
        auto deckt = [&](size_t werte) {
            return [this, unter, werte](size_t i, uint16_t glyphe) {
                return CoverageIndex(daten_, unter + U16(daten_, werte + 2 * i), glyphe) >= 0;
            };
        };
        // Suche moves the position it is given, hence the two copies of `ort`. Going backwards,
        // coverage 0 belongs to the nearest glyph in front.
        if (index >= U16(daten_, stelle) || !Suche(vorn, davor, true, true, deckt(davorWerte)) ||
            !Suche(hinten, danach, false, true, deckt(danachWerte)))
            return Nichts;
        return Setze(ort, U16(daten_, stelle + 2 + 2 * index));
    }

    // Ligatures ---------------------------------------------------------------------------------

    int Verbinde(size_t unter, size_t ort, size_t index) {
        if (index >= U16(daten_, unter + 4))
            return Nichts;
        size_t menge = unter + U16(daten_, unter + 6 + 2 * index);
        auto ligaturen = Ausschnitt(daten_, menge + 2, 2 * size_t{U16(daten_, menge)});
        for (size_t i = 0; i < ligaturen.size(); i += 2) {
            size_t ligatur = menge + U16(ligaturen, i);
            size_t laenge = U16(daten_, ligatur + 2);
            Fund fund;
            // The cheap tests come first. Finde starts at k = 1, so the second component is read
            // at `ligatur + 4`; the first is already known from the coverage table. Once the work
            // allowance is used up, Nimm fails for all the remaining ligatures.
            if (laenge == 0 || ort + laenge > Anzahl() || !Nimm(1) ||
                !Finde(
                    ort, laenge, fund,
                    [&](size_t k, uint16_t glyphe) { return glyphe == U16(daten_, ligatur + 2 + 2 * k); }) ||
                !GehoerenZusammen(fund))
                continue;
            return Verbinde(fund, U16(daten_, ligatur));
        }
        return Nichts;
    }

    /// Marks join only if they stand on the same part of a ligature.
    bool GehoerenZusammen(const Fund& fund) const {
        auto& erste = Stand(fund.Stellen[0]);
        // Marks on parts 1 and 2 of ligature 5 do not join. If the first glyph is ligature 5
        // itself, a mark on one of its parts may join it, but one on ligature 6 may not.
        for (size_t i = 1; i < fund.Anzahl; i++) {
            auto& andere = Stand(fund.Stellen[i]);
            if (StehtAufTeil(erste) ? andere.Ligatur != erste.Ligatur || andere.Teil != erste.Teil
                                    : StehtAufTeil(andere) && andere.Ligatur != erste.Ligatur)
                return false;
        }
        return true;
    }
    // A ligature glyph has a number too, but its Teil counts its parts, so it must be ruled out
    // here.
    static bool StehtAufTeil(const Zeichenglyphe& stelle) {
        return stelle.Ligatur != 0 && stelle.Teil != 0 && !stelle.Ist(Zeichenglyphe::IstLigatur);
    }

    int Verbinde(const Fund& fund, uint16_t glyphe) {
        size_t ort = fund.Stellen[0];
        if (fund.Anzahl == 1)
            return Setze(ort, glyphe);
        // Marks that join stay where they stand, on a letter or on a part of another ligature.
        bool nurMarken = true, vonBuchstabe = klassen_.Von(Glyphe(ort)) == Glyphenklassen::Buchstabe;
        for (size_t i = 0; i < fund.Anzahl; i++) {
            bool marke = klassen_.IstMarke(Glyphe(fund.Stellen[i]));
            nurMarken &= marke;
            vonBuchstabe &= i == 0 || marke;
        }
        // Only other combinations than marks alone or a letter with marks make a ligature with a
        // number and parts, to which marks can be assigned.
        bool echte = !nurMarken && !vonBuchstabe;
        uint8_t nummer = echte ? glyphen_.NeueLigatur() : 0;
        int32_t quelle = Stand(ort).Quelle;
        uint8_t teile = 0, alteNummer = 0, alteTeile = 0;
        // Remembers the component counted last, which setzeAuf relies on. A ligature of two parts
        // followed by a letter gives 3 parts in all; the sum stops at 255.
        auto zaehle = [&](const Zeichenglyphe& stelle) {
            alteNummer = stelle.Ligatur;
            alteTeile = stelle.Ist(Zeichenglyphe::IstLigatur) && stelle.Teil > 0 ? stelle.Teil : 1;
            teile = static_cast<uint8_t>(std::min(255, teile + alteTeile));
        };
        // Turns a part of the old component into one of the whole. After a ligature of 3 parts and
        // a letter, a free mark gets 4 - 1 + 1 = 4. Before the letter is counted, a mark on part 2
        // keeps 3 - 3 + 2 = 2.
        auto setzeAuf = [&](Zeichenglyphe& marke) {
            int teil = marke.Teil == 0 || marke.Ligatur == 0 ? alteTeile : std::min(marke.Teil, alteTeile);
            marke.Teil = static_cast<uint8_t>(teile - alteTeile + teil);
            marke.Ligatur = nummer;
        };
        zaehle(Stand(ort));
        // From the front: what lies between the parts stands on the part before it.
        size_t weg = 0;
        // The places in `fund` are from before any removal, so `weg` is subtracted. Marks in
        // between must be assigned before zaehle moves on to the next component, and that
        // component must be read before it is removed.
        for (size_t i = 1; i < fund.Anzahl; i++) {
            size_t stelle = fund.Stellen[i] - weg;
            if (echte)
                for (size_t k = fund.Stellen[i - 1] - weg + 1; k < stelle; k++)
                    setzeAuf(glyphen_[k]);
            zaehle(Stand(stelle));
            quelle = std::min(quelle, Stand(stelle).Quelle);
            glyphen_.Ersetze(stelle, 1, 0);
            weg++;
        }
        // Marks behind the last component that stood on its old ligature follow it into the new
        // one. They are known by the old number, so without one there is nothing to look for.
        if (echte && alteNummer != 0)
            for (size_t k = fund.Stellen[fund.Anzahl - 1] - weg + 1; k < Anzahl(); k++) {
                auto& marke = glyphen_[k];
                if (marke.Ligatur != alteNummer || marke.Teil == 0 || marke.Ist(Zeichenglyphe::IstLigatur))
                    break;
                setzeAuf(marke);
            }
        auto& neu = glyphen_[ort];
        neu.Glyphe = glyphe;
        neu.Quelle = quelle;
        // Erneuere would keep this bit, so it has to be cleared separately.
        neu.Zustand &= static_cast<uint8_t>(~Zeichenglyphe::Vervielfacht);
        Erneuere(neu, Zeichenglyphe::Ersetzt | Zeichenglyphe::IstLigatur);
        if (echte) {
            neu.Ligatur = nummer;
            neu.Teil = teile;
        }
        Melde(ort, 1);
        // Counts the new glyph and those left between the components: for places 4, 6 and 7 it is
        // 8 - 4 - 2 = 2, so the walk goes on behind the match.
        return static_cast<int>(fund.Ende() - ort - weg);
    }

    Glyphenpuffer& glyphen_;
};

} // namespace

// The data is held as a view and the classes by reference, so their owners must outlive the
// engine. Without a GSUB table `features_` stays empty and the other methods do nothing.
GsubEngine::GsubEngine(const Fonts::TrueTypeFont& font)
    : daten_(font.Bytes()), ort_(font.TableOffset("GSUB")), tabelle_(Fonts::LayoutTable::Parse(font, "GSUB")),
      klassen_(font.Abgeleitet<Glyphenklassen>()) {
    if (tabelle_)
        features_ = Featureliste(daten_, ort_);
}

Featureliste GsubEngine::Features(std::span<const Fonts::Tag> schriften) const {
    return tabelle_ ? Featureliste(daten_, ort_, schriften) : Featureliste();
}

Lookupfolge GsubEngine::Folge(std::span<const Fonts::Tag> features) const {
    if (!tabelle_)
        return {};
    std::vector<Lookupfolge::Schritt> schritte;
    for (uint16_t lookup : features_.LookupsOf(features))
        schritte.push_back({lookup});
    // The result keeps pointers to lookups of `tabelle_`, so it must not outlive this engine.
    return Lookupfolge(daten_, *tabelle_, Gsub, schritte);
}

Lookupfolge GsubEngine::Folge(const Featureliste& liste, std::span<const Merkmal> merkmale) const {
    if (!tabelle_)
        return {};
    std::vector<Lookupfolge::Schritt> schritte;
    for (auto& merkmal : merkmale)
        for (uint16_t lookup : liste.LookupsOf({&merkmal.Name, 1}))
            schritte.push_back({lookup, merkmal.Regeln, merkmal.Maske});
    std::stable_sort(schritte.begin(), schritte.end(), [](auto& a, auto& b) { return a.Lookup < b.Lookup; });
    // Features that share a lookup run it once, for the glyphs of each.
    size_t anzahl = 0;
    // Sorting has put equal lookups side by side, so comparing with the last one kept is enough.
    // Lookup 3 with masks 2 and 4 becomes one step with mask 6; rules are united as well, so a
    // rule of one feature then holds for all that share the lookup.
    for (auto& schritt : schritte)
        if (anzahl > 0 && schritte[anzahl - 1].Lookup == schritt.Lookup) {
            schritte[anzahl - 1].Maske |= schritt.Maske;
            schritte[anzahl - 1].Regeln |= schritt.Regeln;
        } else {
            schritte[anzahl++] = schritt;
        }
    schritte.resize(anzahl);
    return Lookupfolge(daten_, *tabelle_, Gsub, schritte);
}

// An engine without a table hands out empty sequences, so the test also keeps `*tabelle_` from
// being read when there is none.
void GsubEngine::ApplyTracked(Glyphenpuffer& glyphen, const Lookupfolge& folge) const {
    if (folge.Bloecke() > 0)
        Ersetzung(daten_, *tabelle_, klassen_, glyphen).Laufe(folge);
}

} // namespace Tervan::Global::Text
