#include "global/fonts/GlyfInstancer.h"

#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/GlyfOutlines.h"
#include "global/fonts/GposInstancer.h"
#include "global/fonts/GvarReader.h"
#include "global/fonts/SfntWriter.h"
#include "global/fonts/TrueTypeFont.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::Haenge;
using BigEndian::Speichere;

namespace {

/// Tables that a plain font does not have, or that are written anew.
constexpr Tag Ausgelassene[] = {"fvar", "gvar", "avar", "HVAR", "MVAR",
                                "STAT", "cvar", "glyf", "loca", "hmtx"};

/// Stand behind a glyph's points and move like them. The first is where the glyph begins,
/// the second where the next one does; the others are for vertical lines.
constexpr size_t Phantompunkte = 4;

int Gerundet(double wert) { return GanzInt(RundeAuf(wert)); }

class Instanz {
public:
    Instanz(const TrueTypeFont& font, std::span<const double> koordinaten)
        : font_(font), koordinaten_(koordinaten),
          gvar_(font.Bytes(), font.TableOffset("gvar"), koordinaten, font.GlyphCount()),
          vorrat_(1'000'000 + 256 * font.Bytes().size()) {}

    Bytes Baue() {
        for (int glyphe = 0; glyphe < font_.GlyphCount(); glyphe++)
            Bewege(glyphe);
        orte_.push_back(glyf_.size());
        auto loca = WriteLoca(orte_, true);
        for (auto& [glyphe, ursprung] : zusammengesetzte_)
            Umrahme(glyphe, ursprung, loca);
        return Schreibe();
    }

private:
    enum class Art { Leer, Einfach, Zusammengesetzt };

    /// Appends the glyph with moved points to the new tables.
    void Bewege(int glyphe) {
        orte_.push_back(glyf_.size());
        Art art = Lies(glyphe);
        auto [ursprung, breite] = Verschiebe(glyphe, art);
        int links = art == Art::Einfach ? LinkesEnde() - ursprung : font_.LeftSideBearing(glyphe);
        Haenge<uint16_t>(hmtx_, static_cast<uint16_t>(std::clamp(breite, 0, 65535)));
        Haenge<int16_t>(hmtx_, static_cast<int16_t>(links));

        if (art == Art::Zusammengesetzt) {
            SchreibeKomponenten();
            zusammengesetzte_.emplace_back(glyphe, ursprung);
        } else if (!glyphe_.Points.empty()) {
            glyphe_.Write(glyf_);
        }
        glyf_.resize((glyf_.size() + 1) & ~size_t{1});
        // Glyphs of a hostile file may all lie in the same place.
        if (glyf_.size() > 1'000'000 + 16 * font_.Bytes().size())
            throw InvalidDataException(u"Die Instanz der Schrift wird zu gross.");
    }

    Art Lies(int glyphe) {
        auto stelle = font_.TryGlyphLocation(glyphe);
        glyphe_.EndPoints.clear();
        glyphe_.Points.clear();
        if (!stelle || stelle->empty()) // one that has no place in the file is empty, too
            return Art::Leer;
        // A glyph may be longer than its place: it is read on into what follows.
        auto daten = font_.Glyphs().Glyf;
        daten = daten.subspan(static_cast<size_t>(stelle->data() - daten.data()));
        if (IsComposite(daten)) {
            LiesKomponenten(daten);
            return Art::Zusammengesetzt;
        }
        if (!glyphe_.Read(daten, 65536))
            WirfLesenJenseits();
        return Art::Einfach;
    }

    /// Moves the points, and with them where the glyph begins and how wide it is.
    std::pair<int, int> Verschiebe(int glyphe, Art art) {
        int links = art == Art::Zusammengesetzt ? kopfLinks_ : LinkesEnde();
        int ursprung = art == Art::Leer ? 0 : links - font_.LeftSideBearing(glyphe);
        auto& punkte = glyphe_.Points;
        size_t anzahl = punkte.size();
        punkte.push_back({ursprung, 0, 0});
        punkte.push_back({ursprung + font_.AdvanceWidth(glyphe), 0, 0});
        punkte.resize(anzahl + Phantompunkte);

        auto deltas = gvar_.ComputeDeltas(glyphe, punkte, glyphe_.EndPoints, vorrat_);
        for (size_t i = 0; i < punkte.size(); i++) {
            punkte[i].X += Gerundet(deltas[i].X);
            punkte[i].Y += Gerundet(deltas[i].Y);
        }
        std::pair metrik(punkte[anzahl].X, punkte[anzahl + 1].X - punkte[anzahl].X);
        punkte.resize(anzahl);
        return metrik;
    }

    int LinkesEnde() const {
        return glyphe_.Points.empty() ? 0 : std::ranges::min(glyphe_.Points, {}, &GlyfPoint::X).X;
    }

    // Composite glyphs: each component counts as a point, at its offset --------------------

    void LiesKomponenten(std::span<const uint8_t> daten) {
        kopfLinks_ = BigEndian::S16(daten, 2);
        komponenten_.clear();
        CompositeReader teil(daten);
        while (teil.Next()) {
            komponenten_.push_back(teil);
            glyphe_.Points.push_back({teil.Arg1, teil.Arg2, 0});
        }
        if (teil.IsCutOff())
            WirfLesenJenseits();
        glyphe_.Instructions = {};
        if (teil.Flags & CompositeReader::HasInstructions)
            glyphe_.Instructions = Ausschnitt(daten, teil.Ende() + 2, BigEndian::U16(daten, teil.Ende()));
    }

    void SchreibeKomponenten() {
        Haenge<int16_t>(glyf_, -1);
        glyf_.resize(glyf_.size() + 8); // the box, once all glyphs have moved
        for (size_t i = 0; i < komponenten_.size(); i++) {
            auto& teil = komponenten_[i];
            bool versetzt = teil.Flags & CompositeReader::ArgsAreXY;
            int x = versetzt ? glyphe_.Points[i].X : teil.Arg1;
            int y = versetzt ? glyphe_.Points[i].Y : teil.Arg2;
            bool worte =
                versetzt ? x != int8_t(x) || y != int8_t(y) : teil.Flags & CompositeReader::ArgsAreWords;
            Haenge<uint16_t>(glyf_, static_cast<uint16_t>((teil.Flags & ~CompositeReader::ArgsAreWords) |
                                                          (worte ? CompositeReader::ArgsAreWords : 0)));
            Haenge<uint16_t>(glyf_, static_cast<uint16_t>(teil.GlyphId));
            for (int argument : {x, y}) {
                if (worte)
                    Haenge<uint16_t>(glyf_, static_cast<uint16_t>(argument));
                else
                    glyf_.push_back(static_cast<uint8_t>(argument));
            }
            glyf_.insert(glyf_.end(), teil.Scale.begin(), teil.Scale.end());
        }
        if (glyphe_.Instructions.empty())
            return;
        Haenge<uint16_t>(glyf_, static_cast<uint16_t>(glyphe_.Instructions.size()));
        glyf_.insert(glyf_.end(), glyphe_.Instructions.begin(), glyphe_.Instructions.end());
    }

    /// Sets the box and the side bearing of a composite glyph by the moved glyphs in it.
    void Umrahme(int glyphe, int ursprung, std::span<const uint8_t> loca) {
        auto punkte = GlyfOutlines({glyf_, loca, true, font_.GlyphCount()}).Points(glyphe, vorrat_);
        if (punkte.empty())
            return;
        auto [links, rechts] = std::ranges::minmax(punkte, {}, &GlyfOutlines::Punkt::X);
        auto [unten, oben] = std::ranges::minmax(punkte, {}, &GlyfOutlines::Punkt::Y);
        uint8_t* kopf = glyf_.data() + orte_[size_t(glyphe)];
        for (double wert : {links.X, unten.Y, rechts.X, oben.Y})
            Speichere<int16_t>(kopf += 2, static_cast<int16_t>(Gerundet(wert)));
        Speichere<int16_t>(&hmtx_[4 * size_t(glyphe) + 2],
                           static_cast<int16_t>(Gerundet(links.X) - ursprung));
    }

    // The file --------------------------------------------------------------------------------

    Bytes Schreibe() {
        bool lang = glyf_.size() > 0x1FFFF;
        auto loca = WriteLoca(orte_, lang);
        std::vector<SfntWriter::Table> tabellen = {{"glyf", glyf_}, {"loca", loca}, {"hmtx", hmtx_}};
        for (auto& tabelle : font_.Tables())
            if (std::ranges::find(Ausgelassene, tabelle.Tag) == std::end(Ausgelassene))
                tabellen.push_back({tabelle.Tag, Ausschnitt(font_.Bytes(), tabelle.Offset, tabelle.Length)});
        const auto gpos = GposInstancer::Instantiate(font_, koordinaten_);
        if (auto tabelle = std::ranges::find(tabellen, Tag("GPOS"), &SfntWriter::Table::Tag);
            tabelle != tabellen.end())
            tabelle->Data = gpos;
        auto head = Geaendert(tabellen, "head", 50, lang ? 1 : 0);
        auto hhea = Geaendert(tabellen, "hhea", 34, font_.GlyphCount());
        return SfntWriter::Write(SfntWriter::TrueTypeVersion, std::move(tabellen));
    }

    /// Puts a copy in place of the table, with another number at `ort`. The list refers to the result.
    static std::vector<uint8_t> Geaendert(std::vector<SfntWriter::Table>& tabellen, Tag tag, size_t ort,
                                          int wert) {
        auto tabelle = std::ranges::find(tabellen, tag, &SfntWriter::Table::Tag);
        std::vector<uint8_t> kopie(tabelle->Data.begin(), tabelle->Data.end());
        if (ort + 2 <= kopie.size())
            Speichere<uint16_t>(&kopie[ort], static_cast<uint16_t>(wert));
        tabelle->Data = kopie;
        return kopie;
    }

    const TrueTypeFont& font_;
    const std::span<const double> koordinaten_;
    GvarReader gvar_;
    Arbeitsvorrat vorrat_;
    std::vector<uint8_t> glyf_, hmtx_;
    std::vector<size_t> orte_; // where each glyph begins in `glyf_`
    /// Composite glyphs, and where their origin has moved to.
    std::vector<std::pair<int, int>> zusammengesetzte_;

    // The glyph that is being moved.
    SimpleGlyph glyphe_;
    std::vector<CompositeReader> komponenten_;
    int kopfLinks_ = 0; // the left end of a composite glyph, by its own account
};

} // namespace

Bytes GlyfInstancer::Instantiate(const TrueTypeFont& font, std::span<const double> koordinaten) {
    return Instanz(font, koordinaten).Baue();
}

} // namespace Tervan::Global::Fonts
