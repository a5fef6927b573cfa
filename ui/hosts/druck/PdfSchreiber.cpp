/*
 * Writes a PDF object by object straight to the sink and counts the bytes, so that the table at
 * the end can say where each object starts. Adding a page only keeps its content; pictures, states
 * and gradients go out at once and are reused by name, while groups, pages and fonts wait for
 * Schliesse. Only then is it known which glyphs each font needs, so until then glyphs stand in the
 * content as marks, which MitCodes replaces with codes. All pages and groups share one resource
 * dictionary, whose number is set with the first page.
 */
#include "ui/hosts/druck/PdfSchreiber.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "global/kompression/Kompression.h"
#include "global/pdf/FontEmbedder.h"
#include "global/pdf/PdfObjectWriter.h"
#include "ui/hosts/druck/PdfVektor.h"
#include "ui/hosts/druck/PdfVerlauf.h"
#include "ui/media/raster/PixelFlaeche.h"

#include <charconv>

namespace Tervan::UI::Hosts::Drucken {

using Global::Fonts::TrueTypeFont;
using Global::Pdf::HaengeHexAn;

namespace {

// Fixed numbers, which the constructor sets aside. The texts below also name them as "1 0 R" and
// "2 0 R", so both must change together.
constexpr int Katalog = 1, Seitenbaum = 2;
/// Shapes draw where they like.
constexpr std::string_view Ueberall = "/BBox [-1000000 -1000000 1000000 1000000]";
/// A glyph stands in the content as this, the number of its font, ":", its own number and the end.
constexpr char Glyphenanfang = 1, Glyphenende = 2;

/// Faces of one collection share their bytes, but not all of their tables.
bool SindGleich(const TrueTypeFont& a, const TrueTypeFont& b) {
    auto gleicheTabelle = [](auto& x, auto& y) {
        return x.Tag == y.Tag && x.Offset == y.Offset && x.Length == y.Length;
    };
    // The lists of tables are short and come first; the bytes are read through only where these
    // agree.
    return std::ranges::equal(a.Tables(), b.Tables(), gleicheTabelle) &&
           (a.Bytes() == b.Bytes() || std::ranges::equal(a.Bytes(), b.Bytes()));
}

/// A length on paper: readers take no others.
std::string Zahl(double wert) {
    // Written as a negation so that NaN, for which every comparison is false, ends up here as
    // well.
    if (!(wert > 0 && std::isfinite(wert)))
        return "1";
    return PdfVektor::Z(std::min(wert, 14'400.0));
}

// Plain ASCII becomes a string in brackets, anything else UTF-16 in hex behind the mark FEFF: "Ü"
// gives <FEFF00DC>. Control characters turn into blanks in both forms, and an empty text gives
// "()".
std::string Text(std::u16string_view text) {
    std::string ziel;
    if (std::ranges::all_of(text, [](char16_t c) { return c < 127; })) {
        for (char16_t c : text) {
            if (c == '(' || c == ')' || c == '\\')
                ziel += '\\';
            ziel += c < 32 ? ' ' : static_cast<char>(c);
        }
        return "(" + ziel + ")";
    }
    for (char16_t c : text)
        HaengeHexAn(ziel, std::max(c, u' '));
    return "<FEFF" + ziel + ">";
}

// An empty list gives no key at all. Otherwise the pair "Im5", 5 under "/XObject" becomes "
// /XObject << /Im5 5 0 R >>", with a blank in front so that the parts can be joined as they are.
std::string Liste(std::string_view schluessel, const std::vector<std::pair<std::string, int>>& eintraege) {
    if (eintraege.empty())
        return {};
    std::string text = " " + std::string(schluessel) + " <<";
    for (auto& [name, objekt] : eintraege)
        text += " /" + name + " " + std::to_string(objekt) + " 0 R";
    return text + " >>";
}

} // namespace

// The parentheses matter: orte_ starts with two entries, for the catalogue and the page tree, so
// the first number from Neu is 3.
PdfSchreiber::PdfSchreiber(Ausgabe ziel, std::u16string titel)
    : ziel_(std::move(ziel)), titel_(std::move(titel)), orte_(Seitenbaum) {
    if (!ziel_)
        throw ArgumentNullException(u"ziel");
    Schreibe("%PDF-1.4\n%\xE2\xE3\xCF\xD3\n"); // bytes beyond ASCII, so that nobody takes the file for a text
}

void PdfSchreiber::FuegeVektorSeiteHinzu(const Media::DrawingList& liste, double breite, double hoehe) {
    if (geschlossen_)
        throw InvalidOperationException(u"Die PDF ist schon geschlossen.");
    if (mittel_ == 0)
        mittel_ = Neu();
    int nummer = Neu();
    seiten_.push_back(nummer);
    // The list is turned into content before anything is appended here, and groups found on the
    // way append themselves. So they stand in front of their page, and only the page's number was
    // taken earlier.
    aufgeschobene_.push_back({PdfVektor::Seite(liste, hoehe, *this), breite, hoehe, nummer, false});
}

// Resources -----------------------------------------------------------------------------

void PdfSchreiber::PruefeMittel() const {
    // Counts objects, not resources. A gradient that lets something through takes the most here,
    // four: its opacity, the group around that, the state and the colours.
    constexpr size_t hoechstens = 400'000;
    if (orte_.size() > hoechstens)
        throw InvalidOperationException(u"Die PDF hätte mehr als 100000 Mittel.");
}

// Objects are named after their number by most callers, which makes the names unique within the
// shared dictionary.
std::string PdfSchreiber::Merke(Verzeichnis& verzeichnis, std::string name, int objekt) {
    return verzeichnis.emplace_back(std::move(name), objekt).first;
}

std::string PdfSchreiber::Bild(Media::BitmapSource& bild) {
    // The name is a reference into the map: empty means that the picture is new, and the
    // assignment at the end fills it for the next use.
    std::string& name = bilder_[&bild];
    if (!name.empty())
        return name;
    PruefeMittel();
    std::string farben, deckung;
    farben.reserve(3 * bild.Pixels().size());
    deckung.reserve(bild.Pixels().size());
    bool deckend = true;
    for (uint32_t pixel : bild.Pixels()) {
        deckend &= pixel >> 24 == 255;
        deckung += static_cast<char>(pixel >> 24);
        // PDF wants colours not yet multiplied by alpha: 0x80800000 gives the mask byte 0x80 and
        // the colour FF0000.
        const uint32_t farbe = Raster::PixelFlaeche::Entmultipliziert(pixel);
        for (int stelle : {16, 8, 0})
            farben += static_cast<char>(farbe >> stelle);
    }
    std::string form = "/Type /XObject /Subtype /Image /Width " + std::to_string(bild.PixelWidth()) +
                       " /Height " + std::to_string(bild.PixelHeight());
    std::string maske;
    // The mask goes out first, because the picture's dictionary names its number. An opaque
    // picture has none.
    if (!deckend)
        maske = " /SMask " +
                std::to_string(Strom(form + " /ColorSpace /DeviceGray /BitsPerComponent 8", deckung)) +
                " 0 R";
    int nummer = Strom(form + " /ColorSpace /DeviceRGB /BitsPerComponent 8" + maske, farben);
    return name = Merke(xObjekte_, "Im" + std::to_string(nummer), nummer);
}

/// A state of the graphics that its properties tell from all others.
std::string PdfSchreiber::Zustand(std::string_view eigenschaften) {
    if (auto fund = zustandsnamen_.find(eigenschaften); fund != zustandsnamen_.end())
        return fund->second;
    PruefeMittel();
    int nummer = Objekt("<< /Type /ExtGState " + std::string(eigenschaften) + " >>");
    return zustandsnamen_[std::string(eigenschaften)] =
               Merke(zustaende_, "Gs" + std::to_string(nummer), nummer);
}

std::string PdfSchreiber::Deckkraft(double fuellung, double strich) {
    auto tausendstel = [](double anteil) {
        return PdfVektor::Z(RundeGerade(Begrenze(anteil, 0.0, 1.0) * 1000) / 1000);
    };
    return Zustand("/ca " + tausendstel(fuellung) + " /CA " + tausendstel(strich));
}

// The mode is part of the name, so the name itself tells whether the state exists, and "Bm" keeps
// it apart from the numbered "Gs" states.
std::string PdfSchreiber::Mischmodus(Media::BlendMode modus) {
    std::string name = NachUtf8(AufzaehlungsText(modus)), mittel = "Bm" + name;
    if (std::ranges::find(zustaende_, mittel, &std::pair<std::string, int>::first) != zustaende_.end())
        return mittel;
    PruefeMittel();
    return Merke(zustaende_, mittel, Objekt("<< /Type /ExtGState /BM /" + name + " >>"));
}

// Returns the name of the shading and puts into davor what the content must say before it. Both
// are kept for each brush, so a second use writes no objects.
std::string PdfSchreiber::Verlauf(Media::GradientBrush& pinsel, std::string& davor) {
    Verlaufsmittel& mittel = verlaeufe_[&pinsel];
    if (mittel.Name.empty()) {
        PruefeMittel();
        PdfVerlauf verlauf(pinsel);
        mittel.Davor = verlauf.Abbildung();
        // The mask must come after the mapping: PDF ties a soft mask to the coordinates that hold
        // when it is set, and the opacity has to lie in the same ones as the colours.
        if (verlauf.IstDurchsichtig())
            mittel.Davor += Verlaufsmaske(Objekt(verlauf.Deckung()));
        int nummer = Objekt(verlauf.Farben());
        mittel.Name = Merke(schattierungen_, "Sh" + std::to_string(nummer), nummer);
    }
    davor = mittel.Davor;
    return mittel.Name;
}

std::string PdfSchreiber::Gitter(Media::MeshGradientBrush& pinsel, std::string& davor) {
    Verlaufsmittel& mittel = verlaeufe_[&pinsel];
    if (mittel.Name.empty()) {
        PruefeMittel();
        PdfGitter farben(pinsel, false), deckung(pinsel, true);
        // One corner below 255 is enough for a mask; an opaque mesh does without and leaves davor
        // empty.
        if (std::ranges::any_of(pinsel.Triangles(), [](const Media::MeshTriangle& t) {
                return t.ColorA.A < 255 || t.ColorB.A < 255 || t.ColorC.A < 255;
            }))
            mittel.Davor = Verlaufsmaske(Strom(deckung.Verzeichnis, deckung.Daten));
        int nummer = Strom(farben.Verzeichnis, farben.Daten);
        mittel.Name = Merke(schattierungen_, "Sh" + std::to_string(nummer), nummer);
    }
    davor = mittel.Davor;
    return mittel.Name;
}

/// The text that sets a state in which a shading says how much is seen.
std::string PdfSchreiber::Verlaufsmaske(int schattierung) {
    // The group draws the opacity as grey, and its luminosity then decides how much is seen. It
    // has its own resources and no glyphs, so it can be written at once, unlike those from Gruppe.
    // The result reads like "/Gs12 gs ", ready to stand in front of other operators.
    int gruppe = Strom("/Type /XObject /Subtype /Form " + std::string(Ueberall) +
                           " /Group << /S /Transparency /CS /DeviceGray >> /Resources << /Shading << /S " +
                           std::to_string(schattierung) + " 0 R >> >>",
                       "/S sh");
    return "/" + Zustand("/SMask << /S /Luminosity /G " + std::to_string(gruppe) + " 0 R >>") + " gs ";
}

// The content may hold marks for glyphs, so it has to wait for the fonts. Its number and name are
// settled now, so that pages and masks can already refer to it.
std::string PdfSchreiber::Gruppe(std::string inhalt) {
    PruefeMittel();
    int nummer = Neu();
    aufgeschobene_.push_back({std::move(inhalt), 0, 0, nummer, true});
    return Merke(xObjekte_, "Fm" + std::to_string(nummer), nummer);
}

// gruppe must be a name that Gruppe returned: its object is looked up by that name, and the state
// refers to its number.
std::string PdfSchreiber::Maske(std::string_view gruppe, bool helligkeit) {
    auto fund = std::ranges::find(xObjekte_, gruppe, &std::pair<std::string, int>::first);
    return Zustand(std::string("/SMask << /S /") + (helligkeit ? "Luminosity" : "Alpha") + " /G " +
                   std::to_string(fund->second) + " 0 R >>");
}

// Fonts -----------------------------------------------------------------------------------

size_t PdfSchreiber::SchriftIndex(Media::Schrift& schrift) {
    // Looks for the face by its address first, which is quick, and only for a new one by content.
    // Two faces loaded from the same file thus get one index and are embedded once.
    auto [stelle, neu] = schriftindex_.try_emplace(&schrift, schriften_.size());
    if (!neu)
        return stelle->second;
    auto fund = std::ranges::find_if(
        schriften_, [&](auto& bekannte) { return SindGleich(bekannte.Schrift->Font(), schrift.Font()); });
    // If none is equal, fund is the end and the index is the old size, exactly where the next line
    // appends the font. Fonts are never removed, so the indices in names and marks stay right.
    stelle->second = static_cast<size_t>(fund - schriften_.begin());
    if (fund == schriften_.end())
        schriften_.push_back({&schrift, std::vector<bool>(size_t(std::max(schrift.Font().GlyphCount(), 1)))});
    return stelle->second;
}

std::string PdfSchreiber::Schrift(Media::Schrift& schrift) {
    return "F" + std::to_string(SchriftIndex(schrift));
}

std::string PdfSchreiber::Glyphe(Media::Schrift& schrift, int32_t glyphe) {
    size_t index = SchriftIndex(schrift);
    auto& gebraucht = schriften_[index].Gebraucht;
    // Glyphs that the font doesn't have become glyph 0. Glyph 36 of font 0 is marked as used and
    // stands in the content as "0:36" between the two control characters.
    size_t nummer = glyphe >= 0 && size_t(glyphe) < gebraucht.size() ? size_t(glyphe) : 0;
    gebraucht[nummer] = true;
    return Glyphenanfang + std::to_string(index) + ":" + std::to_string(nummer) + Glyphenende;
}

// The first text given for a glyph stays, as try_emplace doesn't overwrite. False means that the
// glyph already stands for another text, so the font's table can't speak for this one.
bool PdfSchreiber::Bedeutet(Media::Schrift& schrift, int32_t glyphe, std::u16string_view text) {
    auto [eintrag, neu] = schriften_[SchriftIndex(schrift)].Texte.try_emplace(glyphe, text);
    return neu || eintrag->second == text;
}

void PdfSchreiber::SchreibeSchrift(Schriftmittel& schrift) {
    std::vector<int> glyphen;
    for (size_t i = 0; i < schrift.Gebraucht.size(); i++)
        if (schrift.Gebraucht[i])
            glyphen.push_back(static_cast<int>(i));
    // The embedder numbers its objects itself, from the next free number on. The loop below then
    // takes the same numbers from Neu: with 20 objects so far and 26 as the next number, five
    // calls reserve 21 to 25. Taking a number between these steps would make two objects share it.
    int erste = static_cast<int>(orte_.size()) + 1;
    auto ergebnis =
        Global::Pdf::FontEmbedder::Embed(schrift.Schrift->Font(), glyphen, erste, true, schrift.Texte);
    while (static_cast<int>(orte_.size()) + 1 < ergebnis.NextObjectNumber)
        Neu();
    for (auto& [id, objekt] : ergebnis.Objects)
        Objekt(id.ObjectNumber, Global::Pdf::PdfObjectWriter::ToBytes(objekt));
    schrift.Objekt = ergebnis.Type0Reference.Id.ObjectNumber;
    // Codes is indexed by the glyph's number in the original font, while the embedded font may
    // count differently. Glyphs without a code get 0.
    schrift.Codes.resize(schrift.Gebraucht.size());
    for (int glyphe : glyphen)
        schrift.Codes[size_t(glyphe)] = ergebnis.GlyphMap.Find(glyphe).value_or(0);
}

/// The content with the codes that show its glyphs.
std::string PdfSchreiber::MitCodes(std::string_view inhalt) const {
    std::string text;
    text.reserve(inhalt.size());
    for (;;) {
        // The content may use this character for nothing but marks. Without another one, substr
        // takes everything that is left.
        size_t anfang = inhalt.find(Glyphenanfang);
        text += inhalt.substr(0, anfang);
        if (anfang == std::string_view::npos)
            return text;
        size_t schrift = 0, glyphe = 0;
        const char* ende = inhalt.data() + inhalt.size();
        // from_chars stops at the ":", and the second call at the end mark, which is skipped
        // below. With code 5, the mark "0:36" becomes <0005>.
        auto trenner = std::from_chars(inhalt.data() + anfang + 1, ende, schrift).ptr;
        auto schluss = std::from_chars(trenner + 1, ende, glyphe).ptr;
        text += '<';
        HaengeHexAn(text, static_cast<uint16_t>(schriften_[schrift].Codes[glyphe]));
        text += '>';
        inhalt.remove_prefix(static_cast<size_t>(schluss + 1 - inhalt.data()));
    }
}

// Objects -----------------------------------------------------------------------------------

int PdfSchreiber::Neu() {
    // Objects count from 1, so number n has its place at index n - 1. The place stays 0 until
    // Beginne is called for it.
    orte_.push_back(0);
    return static_cast<int>(orte_.size());
}

// All output must go through here, or geschrieben_ and with it every later offset would be wrong.
void PdfSchreiber::Schreibe(std::string_view text) {
    ziel_(text);
    geschrieben_ += static_cast<int64_t>(text.size());
}

void PdfSchreiber::Beginne(int nummer) {
    // Taken before the head is written, since the table must point to its first digit.
    orte_[size_t(nummer) - 1] = geschrieben_;
    Schreibe(std::to_string(nummer) + " 0 obj\n");
}

void PdfSchreiber::Objekt(int nummer, std::string_view text) {
    Beginne(nummer);
    Schreibe(text);
    Schreibe("\nendobj\n");
}

int PdfSchreiber::Objekt(std::string_view text) {
    int nummer = Neu();
    Objekt(nummer, text);
    return nummer;
}

void PdfSchreiber::Strom(int nummer, std::string_view verzeichnis, std::string_view daten) {
    // Packed before the object begins, because the length stands in front of the data. It counts
    // the packed bytes only, without the line break before "endstream".
    auto gepackt = Global::Kompression::Zlib::Deflate(AlsBytes(daten));
    Beginne(nummer);
    Schreibe("<< " + std::string(verzeichnis) + (verzeichnis.empty() ? "" : " ") +
             "/Filter /FlateDecode /Length " + std::to_string(gepackt.size()) + " >>\nstream\n");
    Schreibe(AlsZeichen(gepackt));
    Schreibe("\nendstream\nendobj\n");
}

int PdfSchreiber::Strom(std::string_view verzeichnis, std::string_view daten) {
    int nummer = Neu();
    Strom(nummer, verzeichnis, daten);
    return nummer;
}

// The end -------------------------------------------------------------------------------------

void PdfSchreiber::SchreibeAufgeschobenes() {
    // Fonts come first, since MitCodes needs their codes for every group and page below.
    for (Schriftmittel& schrift : schriften_)
        SchreibeSchrift(schrift);
    std::string verweis = "/Resources " + std::to_string(mittel_) + " 0 R";
    for (auto& [inhalt, breite, hoehe, nummer, istGruppe] : aufgeschobene_) {
        if (istGruppe) {
            // By itself, so that what is inside mixes only with its like; masks ask for colours to be mixed
            // in.
            Strom(nummer,
                  "/Type /XObject /Subtype /Form " + std::string(Ueberall) +
                      " /Group << /S /Transparency /CS /DeviceRGB /I true >> " + verweis,
                  MitCodes(inhalt));
            continue;
        }
        // The content gets a new number, while the page uses the one that seiten_ has held since
        // it was added.
        int strom = Strom("", MitCodes(inhalt));
        Objekt(nummer, "<< /Type /Page /Parent 2 0 R /MediaBox [0 0 " + Zahl(breite) + " " + Zahl(hoehe) +
                           "] " + verweis + " /Contents " + std::to_string(strom) + " 0 R >>");
    }
    Verzeichnis schriften;
    for (size_t i = 0; i < schriften_.size(); i++)
        schriften.emplace_back("F" + std::to_string(i), schriften_[i].Objekt);
    // Written after the fonts, whose object numbers it needs; pages and groups have referred to it
    // by number long before.
    Objekt(mittel_, "<< /ProcSet [/PDF /Text /ImageB /ImageC]" + Liste("/Font", schriften) +
                        Liste("/XObject", xObjekte_) + Liste("/ExtGState", zustaende_) +
                        Liste("/Shading", schattierungen_) + " >>");
}

void PdfSchreiber::Schliesse() {
    if (geschlossen_)
        return;
    if (seiten_.empty())
        throw InvalidOperationException(u"Eine PDF braucht mindestens eine Seite.");
    // Set before anything is written, so if the sink throws halfway, another call won't write the
    // end a second time. Without pages the exception above comes first and the writer stays open.
    geschlossen_ = true;
    SchreibeAufgeschobenes();
    std::string seiten;
    for (int seite : seiten_)
        seiten += (seiten.empty() ? "" : " ") + std::to_string(seite) + " 0 R";
    Objekt(Seitenbaum,
           "<< /Type /Pages /Kids [" + seiten + "] /Count " + std::to_string(seiten_.size()) + " >>");
    Objekt(Katalog, "<< /Type /Catalog /Pages 2 0 R >>");
    // The information object is written while the argument is worked out, so its offset is already
    // known when the table begins.
    SchreibeQuerverweise(Objekt("<< /Title " + Text(titel_) + " /Producer (Tervan.UI) >>"));
}

void PdfSchreiber::SchreibeQuerverweise(int info) {
    int64_t ort = geschrieben_;
    // One more than the objects, for entry 0, the head of the list of free numbers.
    std::string anzahl = std::to_string(orte_.size() + 1);
    std::string text = "xref\n0 " + anzahl + "\n0000000000 65535 f \n";
    for (int64_t stelle : orte_) {
        std::string ziffern = std::to_string(stelle);
        // Every entry must have exactly 20 bytes, as readers calculate its place: offset 1234
        // gives "0000001234 00000 n", a blank and a line break. The minimum keeps the subtraction
        // from going below zero.
        text += std::string(10 - std::min<size_t>(ziffern.size(), 10), '0') + ziffern + " 00000 n \n";
    }
    Schreibe(text + "trailer\n<< /Size " + anzahl + " /Root 1 0 R /Info " + std::to_string(info) +
             " 0 R >>\nstartxref\n" + std::to_string(ort) + "\n%%EOF\n");
}

} // namespace Tervan::UI::Hosts::Drucken
