/*
 * Turns the bytes of a font file into a face that shapes text, hands out outlines and varies along
 * its axes. Laden checks the directory of a collection before the parser gets to see it. The
 * constructor then reads heights, merits, axes and colours at once, while outlines and ink are
 * found when first asked for and kept for each glyph. Instanz makes varied faces and stores them
 * in their base, to which a request on an instance is passed back. Atomics guard what is known of
 * the glyphs, a mutex guards the stored instances.
 */
#include "ui/media/schrift/Schrift.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "global/text/TextShaper.h"
#include "ui/media/PathBuilder.h"

namespace Tervan::UI::Media {

using BigEndian::S16;
using BigEndian::U16;
using BigEndian::U32;
using Global::Fonts::TrueTypeFont;
using Global::Fonts::VariableFont;
using Global::Text::ShapedGlyph;

// Opening -------------------------------------------------------------------------

/// Where the table directory of a face begins. The tables are tested here, because a font by itself only
/// notices what it needs.
static size_t Verzeichnis(std::span<const uint8_t> datei, int nummer) {
    constexpr size_t hoechstensBytes = size_t{128} << 20;
    // AnzahlInSammlung also makes sure that the header holds all its offsets, so the read at 12 +
    // 4 * nummer stays inside the file.
    if (nummer < 0 || nummer >= Schrift::AnzahlInSammlung(datei))
        throw InvalidDataException(u"Die Sammlung enthält keine Schrift Nummer " + ZahlText(nummer) + u".");
    size_t ort = U32(datei, 12 + 4 * size_t(nummer));
    if (datei.size() < ort + 12)
        throw InvalidDataException(u"Das Tabellenverzeichnis liegt ausserhalb der Datei.");
    size_t anzahl = U16(datei, ort + 4);
    if (datei.size() < ort + 12 + 16 * anzahl)
        throw InvalidDataException(u"Das Tabellenverzeichnis ist abgeschnitten.");
    // Several entries may name the same bytes. Each then fits into the file, though together they
    // ask for far more than its size, so the sum has a limit of its own.
    size_t summe = 0;
    for (size_t satz = ort + 12; anzahl > 0; anzahl--, satz += 16) {
        // As a size_t, so that offset plus length is not added in 32 bits where size_t is wider:
        // 0xFFFFFFF0 + 0x20 would wrap round to 0x10 and pass the test.
        size_t laenge = U32(datei, satz + 12);
        if (datei.size() < U32(datei, satz + 8) + laenge)
            throw InvalidDataException(u"Eine Tabelle liegt ausserhalb der Datei.");
        summe += laenge;
        if (summe > hoechstensBytes)
            throw InvalidDataException(u"Die Schrift in der Sammlung ist zu gross.");
    }
    return ort;
}

bool Schrift::IstSammlung(std::span<const uint8_t> datei) {
    return datei.size() >= 4 && U32(datei, 0) == Global::Fonts::Tag("ttcf").Wert();
}

int Schrift::AnzahlInSammlung(std::span<const uint8_t> datei) {
    if (!IstSammlung(datei))
        return 1;
    if (datei.size() < 12)
        throw InvalidDataException(u"Der Kopf der Schriftsammlung ist abgeschnitten.");
    uint32_t anzahl = U32(datei, 8);
    if (anzahl < 1 || anzahl > 256)
        throw InvalidDataException(u"Die Schriftsammlung nennt eine ungültige Zahl von Schriften.");
    // Nothing beyond the header is looked at: for two faces 12 + 4 * 2 = 20 bytes will do.
    if (datei.size() < 12 + 4 * size_t{anzahl})
        throw InvalidDataException(u"Der Kopf der Schriftsammlung ist abgeschnitten.");
    return static_cast<int>(anzahl);
}

Ref<Schrift> Schrift::Laden(const Bytes& datei, int nummer) {
    if (IstSammlung(datei))
        return Neu<Schrift>(TrueTypeFont::Parse(datei, Verzeichnis(datei, nummer)));
    if (nummer != 0)
        throw InvalidDataException(u"Die Datei ist keine Sammlung; Schrift Nummer " + ZahlText(nummer) +
                                   u" gibt es nicht.");
    return Neu<Schrift>(TrueTypeFont::Parse(datei));
}

// font_ is declared first and so is set first; the other members are read from it.
Schrift::Schrift(std::shared_ptr<const TrueTypeFont> font)
    : font_(std::move(font)), merkmale_(Schriftmerkmale::Lies(*font_)),
      ascent_(double(font_->Ascender()) / font_->UnitsPerEm()),
      descent_(double(font_->Descender()) / font_->UnitsPerEm()),
      leser_(Global::Fonts::GlyphBoundsReader::Create(font_)), achsen_(VariableFont::Axes(*font_)),
      umrisse_(font_->GlyphCount()), tinte_(size_t(font_->GlyphCount())) {
    auto hhea = font_->Tabelle("hhea");
    // The gap is the 16-bit number at byte 8, so the table needs 10 bytes. A negative gap counts
    // as none, and a shorter table has none.
    lineGap_ = hhea.size() >= 10 ? std::max<double>(S16(hhea, 8), 0) / font_->UnitsPerEm() : 0;
    // Set in the body because the callback uses leser_ and umrisse_, which must be ready by then.
    // It tests the number first, since Umriss takes only glyphs that the font has.
    farben_ = Schriftfarben::Lies(
        *font_, [this](int glyphe) { return IstGlyphe(glyphe) ? Umriss(glyphe) : nullptr; });
}

// Text ------------------------------------------------------------------------------

bool Schrift::HatTinte(int glyphe) const {
    if (!IstGlyphe(glyphe))
        return false;
    auto& tinte = tinte_[size_t(glyphe)];
    if (tinte.load(std::memory_order_relaxed) == Tinte::Unbekannt) {
        // The box is quicker to read than the outline. A glyph without contours may have one of no size.
        const auto kasten = leser_.TryGetBounds(glyphe);
        const bool etwas = (kasten && (*kasten != Global::Fonts::GlyphBounds() || Umriss(glyphe))) ||
                           (farben_ && farben_->Zeichnet(glyphe));
        // Relaxed order is enough: the byte stands for itself and leads to no other data. Threads
        // that get here together work out the same answer from the same font.
        tinte.store(etwas ? Tinte::Etwas : Tinte::Keine, std::memory_order_relaxed);
    }
    return tinte.load(std::memory_order_relaxed) == Tinte::Etwas;
}

// Spaces, separators, controls and format characters are rightly blank. For others KannZeichnen
// takes a glyph without ink as a missing character.
bool Schrift::BrauchtKeineTinte(char32_t zeichen) {
    switch (KategorieVon(zeichen)) {
    case Kategorie::Zs:
    case Kategorie::Zl:
    case Kategorie::Zp:
    case Kategorie::Cc:
    case Kategorie::Cf:
        return true;
    default:
        return false;
    }
}

/// Tab characters are a gap. Most fonts have a box for them.
static void OeffneTabulatoren(const TrueTypeFont& font, std::u32string_view text,
                              std::vector<ShapedGlyph>& glyphen) {
    constexpr int leerzeichen = 4;
    // Glyph 0 means that there is no tab or that the font has no space; either way the glyphs stay
    // as they are. With a space 300 units wide, a tab becomes 4 * 300 = 1200 wide.
    const int leer = text.find(U'\t') == text.npos ? 0 : font.GidForCodepoint(U' ');
    if (leer == 0)
        return;
    for (ShapedGlyph& glyphe : glyphen)
        if (text[size_t(glyphe.Cluster)] == U'\t')
            glyphe = {leer, leerzeichen * font.AdvanceWidth(leer), 0, 0, glyphe.Cluster};
}

void Schrift::Forme(std::u32string_view text, bool rechtsNachLinks, std::vector<ShapedGlyph>& glyphen) const {
    try {
        Global::Text::TextShaper::ShapeRun(text, *font_, rechtsNachLinks, glyphen);
    } catch (const Ausnahme&) {
        // The shaper may have added some glyphs before it failed. Now each character gets one
        // glyph, with its index as the cluster.
        glyphen.clear();
        for (int i = 0; i < int(text.size()); i++) {
            int glyphe = font_->GidForCodepoint(text[size_t(i)]);
            glyphen.push_back({glyphe, font_->AdvanceWidth(glyphe), 0, 0, i});
        }
        // The result runs from the left, so the clusters 0, 1, 2 of a text from the right become
        // 2, 1, 0.
        if (rechtsNachLinks)
            std::reverse(glyphen.begin(), glyphen.end());
    }
    OeffneTabulatoren(*font_, text, glyphen);
}

// Variable fonts ----------------------------------------------------------------------

Schrift::Schrift(Schrift& basis, Achswerte werte)
    : Schrift(TrueTypeFont::Parse(VariableFont::Instantiate(*basis.font_, werte))) {
    // Takes the place of the axes read from the instantiated font, so that an instance offers the
    // same ones as its base.
    achsen_ = basis.achsen_;
    basis_ = &basis;
    // Kept alive beside the weak basis_, so that Instanz can still start from the unvaried font
    // when the base is gone.
    basisfont_ = basis.font_;
    werte_ = std::move(werte);
    for (auto& [tag, wert] : werte_) {
        if (tag == "wght")
            merkmale_.Gewicht = std::clamp(GanzInt(RundeGerade(wert)), 1, 1000);
        else if (tag == "wdth")
            merkmale_.Breite = Schriftmerkmale::BreiteAusProzent(wert);
        else if ((tag == "ital" && wert >= 0.5) || (tag == "slnt" && wert < 0))
            merkmale_.Kursiv = true;
    }
}

Ref<Schrift> Schrift::Instanz(const Achswerte& werte) {
    if (basisfont_) {
        Achswerte alle = werte;
        // insert leaves present keys alone, so new values win over those of this instance: "wght"
        // 900 asked for "slnt" 5 gives both, asked for "wght" 400 gives 400.
        alle.insert(werte_.begin(), werte_.end());
        Ref<Schrift> basis = basis_.Hole();
        return (basis ? basis : Neu<Schrift>(basisfont_))->Instanz(alle);
    }
    Achswerte abweichende;
    // Leaves only what makes a difference, so that equal wishes share one key: unknown axes and
    // defaults drop out, and 1e9 on an axis up to 900 becomes 900. NaN must not get in, as it
    // would upset the order of the map.
    for (auto& achse : achsen_)
        if (auto wert = werte.find(achse.Tag); wert != werte.end() && std::isfinite(wert->second))
            if (double w = Begrenze(wert->second, achse.Min, achse.Max); w != achse.Default)
                abweichende[achse.Tag] = w;
    if (abweichende.empty())
        return this;

    constexpr size_t hoechstens = 64;
    // Held while the font is built, so that two threads don't make the same instance twice.
    std::lock_guard halter(sperre_);
    auto fund = instanzen_.find(abweichende);
    if (fund == instanzen_.end()) {
        // Keeps the store from growing without end, say while a weight is animated. Faces still in
        // use live on through the references of their users.
        if (instanzen_.size() >= hoechstens)
            instanzen_.clear();
        // The entry comes first and copies the key, which is moved from below. If building fails
        // it stays null, and the next request gets this face without another try.
        fund = instanzen_.try_emplace(abweichende).first;
        try {
            fund->second = Neu<Schrift>(*this, std::move(abweichende));
        } catch (const Ausnahme&) {
            // The font is damaged just where it varies: it stays as it is.
        }
    }
    return fund->second ? fund->second : this;
}

Achswerte Schrift::AchswerteFuer(int gewicht, int breite, bool kursiv) const {
    Achswerte werte;
    for (auto& achse : achsen_) {
        if (achse.Tag == "wght")
            werte[achse.Tag] = gewicht;
        else if (achse.Tag == "wdth")
            werte[achse.Tag] = Schriftmerkmale::BreiteInProzent(breite);
        else if (achse.Tag == "ital")
            werte[achse.Tag] = kursiv ? 1 : 0;
    }
    // Slant stands in only where there is no "ital" axis, and only if it reaches below 0: with -10
    // to 0, italic gives -10 and upright 0.
    if (!werte.contains("ital"))
        for (auto& achse : achsen_)
            if (achse.Tag == "slnt" && achse.Min < 0)
                werte[achse.Tag] = kursiv ? achse.Min : 0;
    return werte;
}

// Outlines ------------------------------------------------------------------------------

namespace {

/// Builds a path of what a font draws.
class UmrissSammler final : public Global::Fonts::IGlyphOutlineSink {
public:
    void MoveTo(double x, double y) override {
        // A new contour ends the one before; the last is closed by Baue. Before the first there is
        // nothing to close.
        Schliesse();
        pfad_.MoveTo(x, y);
        offen_ = true;
    }
    void LineTo(double x, double y) override { pfad_.LineTo(x, y); }
    void QuadraticTo(double cx, double cy, double x, double y) override { pfad_.QuadraticTo(cx, cy, x, y); }
    void CubicTo(double ax, double ay, double bx, double by, double x, double y) override {
        pfad_.CubicTo(ax, ay, bx, by, x, y);
    }

    Ref<PathGeometry> Baue() {
        Schliesse();
        return pfad_.Build(FillRule::Nonzero);
    }

private:
    void Schliesse() {
        if (offen_)
            pfad_.Close();
    }

    PathBuilder pfad_;
    bool offen_ = false;
};

} // namespace

bool Schrift::IstRahmen(int32_t glyphe) const {
    constexpr char32_t Erstes = 0x2500, Letztes = 0x259F; // lines, corners and blocks
    // The font maps characters to glyphs and not back, so this tries up to 160 characters for each
    // call.
    for (char32_t c = Erstes; c <= Letztes; c++)
        if (font_->GidForCodepoint(c) == glyphe)
            return true;
    return false;
}

// Needs a glyph for which IstGlyphe holds. A null outline is kept too, so blank glyphs are read
// once. The reference holds as long as the face.
const Ref<PathGeometry>& Schrift::Umriss(int glyphe) const {
    return umrisse_.Hole(glyphe, [&] { return LiesUmriss(glyphe); });
}

Ref<PathGeometry> Schrift::LiesUmriss(int glyphe) const {
    UmrissSammler sammler;
    if (leser_.TryGetOutline(glyphe, sammler))
        return sammler.Baue();
    return glyphe == 0 ? NotdefKasten() : nullptr;
}

/// A hollow box for fonts that draw nothing in place of missing characters.
Ref<PathGeometry> Schrift::NotdefKasten() const {
    double em = font_->UnitsPerEm(), strich = em / 20, hoehe = 0.7 * em;
    // At least half an em, so that the box keeps its shape where glyph 0 has no width. With an em
    // of 1000 and an advance of up to 500 it runs from 50 to 450.
    double rechts = std::max<double>(font_->AdvanceWidth(0), em / 2) - strich;
    PathBuilder kasten;
    kasten.MoveTo(strich, 0).LineTo(strich, hoehe).LineTo(rechts, hoehe).LineTo(rechts, 0).Close();
    // Runs the other way round than the outer contour, so that the windings cancel out and the
    // nonzero rule leaves the middle empty.
    kasten.MoveTo(2 * strich, strich)
        .LineTo(rechts - strich, strich)
        .LineTo(rechts - strich, hoehe - strich)
        .LineTo(2 * strich, hoehe - strich)
        .Close();
    return kasten.Build(FillRule::Nonzero);
}

} // namespace Tervan::UI::Media
