/*
 * Turns a recording of drawing commands into the operators of a PDF content stream. Seite sets up
 * the coordinates, then Inhalt goes through the commands with a stack of open pushes and hands
 * shapes, pictures and glyph runs to methods that append to text_. Fonts, gradients, groups and
 * masks are asked of mittel_, which answers with names to write into the content. A group borrows
 * text_ until its pop, while masks and lines in gradient colours are written by further PdfVektor
 * objects that share mittel_.
 */
#include "ui/hosts/druck/PdfVektor.h"

#include "global/pdf/PdfObject.h"
#include "ui/hosts/druck/Wortteil.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/Pen.h"

namespace Tervan::UI::Hosts::Drucken {

using Media::Color;
using Media::DrawingCommand;
using Media::DrawingCommandKind;
using Media::PathGeometry;
using Media::PathVerb;
using Media::Pen;
using Media::Point;

namespace {

// Numbers farther out are brought to this limit. Times the 10'000 of Z it gives 3.2e11, far within
// int64_t.
constexpr double Weitester = 32'000'000;
/// On paper for each unit. Some fonts have pictures of several sizes to choose from.
constexpr double Druckpunkte = 300 / 96.0;

/// The colour of a brush that has only one.
std::optional<Color> Einfarbig(const Media::Brush& pinsel) {
    if (auto* farbe = Als<Media::SolidColorBrush>(&pinsel))
        return farbe->Color();
    // A gradient without length shows its last colour, and so does an ellipse without extent
    // below. Both read the last stop, so there must be at least one. Catching them here also keeps
    // zero radii away from PdfVerlauf, which divides by them.
    if (auto* linear = Als<Media::LinearGradientBrush>(&pinsel))
        return linear->StartPoint() == linear->EndPoint() ? std::optional(linear->Stops().back().Color)
                                                          : std::nullopt;
    if (auto* radial = Als<Media::RadialGradientBrush>(&pinsel))
        if (!(radial->RadiusX() > 0 && radial->RadiusY() > 0))
            return radial->Stops().back().Color;
    return {};
}

/// Such brushes are there to be touched, not to be seen.
bool IstUnsichtbar(const Media::Brush& pinsel) {
    auto farbe = Einfarbig(pinsel);
    // Gradients are not looked into: one whose stops are all transparent still counts as visible.
    return farbe && farbe->A == 0;
}

/// Nothing is drawn of shapes with a coordinate that is no number.
bool IstZeichenbar(const PathGeometry& form) {
    // Infinite coordinates pass this test; Pfad brings them to the limit.
    return !form.Verben().empty() &&
           std::ranges::none_of(form.Punkte(), [](Point p) { return std::isnan(p.X) || std::isnan(p.Y); });
}

// Pens and pages number these in ways of their own.
char Linienende(Media::PenLineCap ende) {
    return ende == Media::PenLineCap::Flat ? '0' : ende == Media::PenLineCap::Round ? '1' : '2';
}
char Linienecke(Media::PenLineJoin ecke) {
    return ecke == Media::PenLineJoin::Miter ? '0' : ecke == Media::PenLineJoin::Round ? '1' : '2';
}

} // namespace

// Numbers ---------------------------------------------------------------------------

/// With as many decimals as the divisor, a power of ten, has zeros.
static std::string Dezimal(double zahl, int64_t teiler) {
    // PDF cannot write infinity or NaN, and the integer below could not hold them.
    if (!std::isfinite(zahl))
        return "0";
    // Counts in parts of 1 / teiler, so that the digits come from exact integers: -2.05 with
    // 10'000 becomes -20500.
    int64_t betrag = Ganz<int64_t>(RundeGerade(Begrenze(zahl, -Weitester, Weitester) * double(teiler)));
    std::string text;
    // The sign is tested after rounding: -0.00001 has become 0 by now and gets no minus.
    if (betrag < 0) {
        text = "-";
        betrag = -betrag;
    }
    text += std::to_string(betrag / teiler);
    if (int64_t rest = betrag % teiler) {
        text += '.';
        // Ends when the rest is used up, so no zeros trail: a rest of 500 out of 10'000 gives 0
        // for the thousands, 5 for the hundreds, and stops.
        for (int64_t stelle = teiler / 10; rest > 0; rest %= stelle, stelle /= 10)
            text += static_cast<char>('0' + rest / stelle);
    }
    return text;
}

std::string PdfVektor::Z(double zahl) { return Dezimal(zahl, 10'000); }

/// What is scaled down a lot needs more digits than a place on the paper.
static std::string Faktor(double zahl) {
    // Raises the divisor until about four digits count: 0.000123456 ends at 10'000'000 and is
    // written as 0.0001235, where Z would leave 0.0001. A factor of 0 runs up to the largest
    // divisor and still comes out as 0.
    int64_t teiler = 10'000;
    while (std::abs(zahl) * double(teiler) < 1'000 && teiler < 1'000'000'000'000)
        teiler *= 10;
    return Dezimal(zahl, teiler);
}

std::string PdfVektor::Punkt(Point punkt) { return Z(punkt.X) + " " + Z(punkt.Y); }

std::string PdfVektor::Matrix(const Media::Matrix& m) {
    // The offsets are places and do with the decimals of Z. An error in a factor grows with the
    // coordinates it is multiplied by.
    return Faktor(m.M11) + " " + Faktor(m.M12) + " " + Faktor(m.M21) + " " + Faktor(m.M22) + " " +
           Z(m.OffsetX) + " " + Z(m.OffsetY);
}

std::string PdfVektor::Rgb(Color farbe) {
    return Z(farbe.R / 255.0) + " " + Z(farbe.G / 255.0) + " " + Z(farbe.B / 255.0);
}

// Recordings --------------------------------------------------------------------------

std::string PdfVektor::Seite(const Media::DrawingList& liste, double hoehe, IPdfMittel& mittel) {
    PdfVektor seite(mittel);
    // Units of 1/96 inch become points of 1/72 inch, hence 0.75. With a height of 842, y = 0 lands
    // at 842 and y = 100 at 767.
    seite.text_ = "0.75 0 0 -0.75 0 " + Z(hoehe) + " cm\n"; // points count upwards
    seite.Inhalt(liste);
    return std::move(seite.text_);
}

void PdfVektor::Inhalt(const Media::DrawingList& liste) {
    // Skipped pushes have an entry too, so that a pop meets its own push. The recording must be
    // balanced: a pop with nothing open would read from an empty vector.
    std::vector<Stufe> stufen;
    for (const DrawingCommand& befehl : liste.Commands()) {
        bool uebergangen = !stufen.empty() && stufen.back().Art == Stufe::Art::Uebergangen;
        switch (befehl.Kind) {
        case DrawingCommandKind::DrawGeometry:
            if (!uebergangen)
                Geometrie(*befehl.Geometry, befehl.Brush.get(), befehl.Pen.get());
            break;
        case DrawingCommandKind::DrawGlyphRun:
            if (!uebergangen)
                Text(*befehl.GlyphRun, *befehl.Brush);
            break;
        case DrawingCommandKind::DrawImage:
            if (auto* bild = Als<Media::BitmapSource>(befehl.Image); bild && !uebergangen)
                Bild(*bild, befehl.Transform);
            break;
        case DrawingCommandKind::Pop:
            Beende(std::move(stufen.back()));
            stufen.pop_back();
            break;
        default:
            // Whatever is pushed within a skipped part is skipped as well, without asking Beginne.
            stufen.push_back(uebergangen ? Stufe{Stufe::Art::Uebergangen} : Beginne(befehl));
        }
    }
}

/// Passes over what nobody would see: readers may fail where nothing is left of a page.
PdfVektor::Stufe PdfVektor::Beginne(const DrawingCommand& push) {
    if (push.Kind == DrawingCommandKind::PushTransform) {
        // A matrix without an inverse presses its content into a line or a point.
        if (!push.Transform.TryInvert())
            return {Stufe::Art::Uebergangen};
        text_ += "q " + Matrix(push.Transform) + " cm\n";
        return {Stufe::Art::Zustand};
    }
    if (push.Kind == DrawingCommandKind::PushClip) {
        const PathGeometry& form = *push.Geometry;
        // A clip without area lets nothing through, so its content is left out up to the pop.
        if (!IstZeichenbar(form) || form.Grenzen().IsEmpty())
            return {Stufe::Art::Uebergangen};
        text_ += "q ";
        Pfad(form);
        text_ += form.FillRule() == Media::FillRule::Nonzero ? "W n\n" : "W* n\n";
        return {Stufe::Art::Zustand};
    }
    if (push.Opacity == 0)
        return {Stufe::Art::Uebergangen};
    // From here on text_ takes the content of the group, and what was written before waits in
    // Davor. The pointer leads into the list that Inhalt is still going through.
    return {Stufe::Art::Gruppe, &push, std::exchange(text_, {})};
}

void PdfVektor::Beende(Stufe stufe) {
    if (stufe.Art == Stufe::Art::Zustand)
        text_ += "Q\n";
    // The exchange takes out the content of the group and puts the earlier text back before
    // SchliesseGruppe appends to it.
    if (stufe.Art == Stufe::Art::Gruppe)
        SchliesseGruppe(*stufe.Push, std::exchange(text_, std::move(stufe.Davor)));
}

void PdfVektor::SchliesseGruppe(const DrawingCommand& push, std::string inhalt) {
    // Tested before mittel_ is asked for anything, so a group that drew nothing leaves no
    // resources behind.
    if (inhalt.empty())
        return;
    text_ += "q /" + Gruppenzustand(push) + " gs /" + mittel_.Gruppe(std::move(inhalt)) + " Do Q\n";
}

std::string PdfVektor::Gruppenzustand(const DrawingCommand& push) {
    if (push.Kind == DrawingCommandKind::PushOpacity)
        return mittel_.Deckkraft(push.Opacity, push.Opacity);
    if (push.Kind == DrawingCommandKind::PushBlendMode)
        return mittel_.Mischmodus(push.Blend);
    // What is neither opacity nor blend mode is taken for a mask. Its drawing gets a PdfVektor of
    // its own, so that text_ here stays as it is, and becomes a group, which is what PDF makes
    // masks from.
    PdfVektor maske(mittel_);
    maske.Inhalt(*push.Mask.Drawing);
    return mittel_.Maske(mittel_.Gruppe(std::move(maske.text_)),
                         push.Mask.Kind == Media::OpacityMaskKind::Luminosity);
}

// Shapes --------------------------------------------------------------------------------

void PdfVektor::Geometrie(const PathGeometry& form, Media::Brush* pinsel, const Pen* stift) {
    if (!IstZeichenbar(form))
        return;
    // The filling comes first, so that the line lies on top of it.
    if (pinsel && !IstUnsichtbar(*pinsel))
        Fuelle(form, *pinsel);
    if (stift && !IstUnsichtbar(*stift->Brush()))
        Konturiere(form, *stift);
}

void PdfVektor::Fuelle(const PathGeometry& form, Media::Brush& pinsel) {
    if (form.Grenzen().IsEmpty())
        return; // readers would show a thin line
    std::string_view regel = form.FillRule() == Media::FillRule::Nonzero ? "" : "*";
    text_ += "q ";
    if (auto farbe = Einfarbig(pinsel)) {
        Farbe(*farbe, " rg\n");
        Pfad(form);
        text_.append("f").append(regel).append(" Q\n");
        return;
    }
    // The operator sh takes no path and paints all that the clip leaves open. So the shape becomes
    // the clip, and Q removes it again.
    Pfad(form);
    text_.append("W").append(regel).append(" n ");
    Flaeche(pinsel);
    text_ += "Q\n";
}

void PdfVektor::Konturiere(const PathGeometry& form, const Pen& stift) {
    constexpr double duennster = 0.0001; // a width of 0 would be the thinnest line that the device can draw
    // Put this way round, the test also turns away a thickness that is NaN.
    if (!(stift.Thickness() >= duennster))
        return;
    if (auto farbe = Einfarbig(*stift.Brush()))
        return Strich(form, stift, *farbe);
    // Pages know no pens of many colours: the gradient is seen through a mask in the form of the line.
    PdfVektor linie(mittel_), verlauf(mittel_);
    // The line must be opaque, because the mask is made from its alpha and not from its
    // brightness.
    linie.Strich(form, stift, {255, 0, 0, 0});
    verlauf.Flaeche(*stift.Brush());
    text_ += "q /" + mittel_.Maske(mittel_.Gruppe(std::move(linie.text_)), false) + " gs /" +
             mittel_.Gruppe(std::move(verlauf.text_)) + " Do Q\n";
}

void PdfVektor::Strich(const PathGeometry& form, const Pen& stift, Color farbe) {
    // All properties of the line stand before the path: PDF allows no change of state between a
    // path and the S that draws it.
    text_ += "q " + Z(stift.Thickness()) + " w ";
    text_ += {Linienende(stift.LineCap()), ' ', 'J', ' ', Linienecke(stift.LineJoin()), ' ', 'j', ' '};
    text_ += Z(stift.MiterLimit()) + " M ";
    Muster(stift);
    Farbe(farbe, " RG\n");
    Pfad(form);
    text_ += "S Q\n";
}

void PdfVektor::Muster(const Pen& stift) {
    constexpr double kuerzestes = 0.01; // finer patterns are solid lines, as on the screen
    double gesamt = 0;
    std::string laengen;
    for (double anteil : stift.DashArray()) {
        // The pen gives dashes as multiples of its thickness, but the operator d wants lengths.
        gesamt += anteil * stift.Thickness();
        laengen += (laengen.empty() ? "" : " ") + Z(anteil * stift.Thickness());
    }
    if (!(gesamt >= kuerzestes))
        return;
    if (stift.DashArray().size() % 2 != 0)
        gesamt *= 2; // the second time, dashes and gaps change places
    // Brings the offset into one round of the pattern, from 0 on. With a thickness of 2, dashes of
    // 3 and 1 and an offset of -1, the round is 8 long, -2 becomes 6, and the line gets "[6 2] 6
    // d".
    double versatz = std::fmod(stift.DashOffset() * stift.Thickness(), gesamt);
    text_ += "[" + laengen + "] " + Z(versatz < 0 ? versatz + gesamt : versatz) + " d ";
}

void PdfVektor::Pfad(const PathGeometry& form) {
    auto punkt = [&](Point p) {
        // Clamped before Z sees it: Z writes infinity as 0, which would pull the point to the
        // origin instead of far out.
        text_ += Punkt({Begrenze(p.X, -Weitester, Weitester), Begrenze(p.Y, -Weitester, Weitester)}) + " ";
    };
    bool offen = false;
    Point ort;
    const Point* p = form.Punkte().data();
    for (PathVerb verb : form.Verben()) {
        offen |= verb == PathVerb::MoveTo;
        size_t anzahl = PunkteJeVerb(verb);
        // The exchange yields whether a figure was open before this verb, so the Close that ends
        // it is still written. Skipped verbs must move p on all the same, or later verbs would
        // read the wrong points.
        if (!std::exchange(offen, offen && verb != PathVerb::Close)) {
            p += anzahl;
            continue; // lines after Close belong to no figure
        }
        if (verb == PathVerb::QuadraticTo) {
            // PDF has only cubic curves. Control points two thirds of the way to the quadratic one
            // give the same curve: from (0,0) by (3,3) to (6,0) they are (2,2) and (4,2).
            punkt(ort + 2 / 3.0 * (p[0] - ort));
            punkt(p[1] + 2 / 3.0 * (p[0] - p[1]));
            punkt(p[1]);
        } else {
            std::for_each_n(p, anzahl, punkt);
        }
        p += anzahl;
        // The end of this piece is where a following quadratic curve starts. Close needs no care
        // here, since only a MoveTo counts after it.
        if (anzahl > 0)
            ort = p[-1];
        text_ += verb == PathVerb::MoveTo   ? "m\n"
                 : verb == PathVerb::LineTo ? "l\n"
                 : verb == PathVerb::Close  ? "h\n"
                                            : "c\n";
    }
}

void PdfVektor::Flaeche(Media::Brush& verlauf) {
    std::string davor, name;
    if (auto* gitter = Als<Media::MeshGradientBrush>(&verlauf))
        name = mittel_.Gitter(*gitter, davor);
    else if (auto* farben = Als<Media::GradientBrush>(&verlauf))
        name = mittel_.Verlauf(*farben, davor);
    // Without a name nothing is painted. What davor changes stays in force after sh, so callers
    // need a q and Q around this or a group of its own.
    if (!name.empty())
        text_ += davor + "/" + name + " sh ";
}

void PdfVektor::Farbe(Color farbe, std::string_view operation) {
    // Alpha is no part of a PDF colour but of the graphics state, so it lasts until the next Q of
    // the caller.
    if (farbe.A < 255)
        text_ += "/" + mittel_.Deckkraft(farbe.A / 255.0, farbe.A / 255.0) + " gs ";
    text_.append(Rgb(farbe)).append(operation);
}

void PdfVektor::Bild(Media::BitmapSource& bild, const Media::Matrix& einheitsquadrat) {
    // PDF puts the top row of a picture at y = 1 of the unit square, while recordings have it at y
    // = 0. The second matrix turns it over.
    if (einheitsquadrat.TryInvert())
        text_ += "q " + Matrix(einheitsquadrat) + " cm 1 0 0 -1 0 1 cm /" + mittel_.Bild(bild) + " Do Q\n";
}

// Text ------------------------------------------------------------------------------------

void PdfVektor::Text(const Media::GlyphRun& lauf, Media::Brush& pinsel) {
    auto* schrift = Als<Media::Schrift>(lauf.Typeface());
    std::vector<size_t> einfache;
    for (size_t i = 0; i < lauf.Count(); i++) {
        int32_t glyphe = lauf.GlyphIds()[i];
        // Without a Schrift all glyphs go the other way, so einfache stays empty and schrift is
        // not dereferenced below. The size must be the one FarbigeGlyphe asks with, so that both
        // decide alike.
        if (schrift && !schrift->TryGetFarbebenen(glyphe) &&
            !schrift->TryGetFarbbild(glyphe, lauf.EmSize() * Druckpunkte))
            einfache.push_back(i);
        else
            FarbigeGlyphe(lauf, i, pinsel);
    }
    // Checked only after the coloured glyphs, whose layers may have brushes of their own and be
    // seen even if this one is not.
    if (einfache.empty() || IstUnsichtbar(pinsel))
        return;
    text_ += "q ";
    if (auto farbe = Einfarbig(pinsel)) {
        Farbe(*farbe, " rg BT ");
        Schriftzug(lauf, *schrift, einfache);
    } else {
        // Mode 7 adds the glyphs to the clip, which takes effect at the ET that Schriftzug writes.
        // So the gradient has to come after it.
        text_ += "BT 7 Tr "; // glyphs that only say where the gradient is seen
        Schriftzug(lauf, *schrift, einfache);
        // Blanks alone would say nothing, and the gradient would cover the page.
        if (std::ranges::any_of(einfache, [&](size_t i) {
                return schrift->TryGetGlyphOutline(lauf.GlyphIds()[i]) != nullptr;
            }))
            Flaeche(pinsel);
    }
    text_ += "Q\n";
}

void PdfVektor::Schriftzug(const Media::GlyphRun& lauf, Media::Schrift& schrift,
                           std::span<const size_t> glyphen) {
    text_ += "/" + mittel_.Schrift(schrift) + " " + Z(lauf.EmSize()) + " Tf\n";
    auto woerter = Wortteil::Finde(lauf, schrift);
    auto wort = woerter.begin();
    bool offen = false;
    auto schliesse = [&] {
        if (std::exchange(offen, false))
            text_ += "EMC\n";
    };
    for (size_t i : glyphen) {
        // Relies on glyphs and words both being in ascending order. Words may be passed over
        // entirely when their glyphs were drawn in colour.
        if (wort != woerter.end() && i >= wort->Ab + wort->Anzahl) {
            schliesse();
            while (wort != woerter.end() && i >= wort->Ab + wort->Anzahl)
                ++wort;
        }
        int32_t glyphe = lauf.GlyphIds()[i];
        // States the text of a word once, at its first glyph here, for copying and searching. A
        // single glyph that already stands for its text needs no such mark. FEFF announces UTF-16,
        // high byte first.
        if (wort != woerter.end() && !offen && !wort->Text.empty() &&
            (wort->Anzahl > 1 || !mittel_.Bedeutet(schrift, glyphe, wort->Text))) {
            text_ += "/Span <</ActualText <FEFF";
            for (char16_t einheit : wort->Text)
                Global::Pdf::HaengeHexAn(text_, einheit);
            text_ += ">>> BDC\n";
            offen = true;
        }
        // Each glyph gets its own place, so advance widths from the font have no influence. The -1
        // sets it upright again on the page that Seite has turned over. Glyphe gives something to
        // be replaced by the code when the file ends.
        text_ += "1 0 0 -1 " + Punkt(lauf.Origin() + lauf.Positions()[i]) + " Tm " +
                 mittel_.Glyphe(schrift, glyphe) + " Tj\n";
    }
    // A span must end within the text object in which it began, hence before ET.
    schliesse();
    text_ += "ET ";
}

/// Fonts in PDF files have no colours of their own: such a glyph is drawn as the shapes or the picture it is.
/// So are those of a program's own typeface, which has no file.
void PdfVektor::FarbigeGlyphe(const Media::GlyphRun& lauf, size_t stelle, Media::Brush& pinsel) {
    Media::IGlyphTypeface& schrift = *lauf.Typeface();
    int32_t glyphe = lauf.GlyphIds()[stelle];
    double einheit = lauf.EmSize() / schrift.UnitsPerEm();
    Point ort = lauf.Origin() + lauf.Positions()[stelle];
    // From font units, with y upwards, to the recording: at a size of 16 and 2048 units per em,
    // one unit is 0.0078125.
    Media::Matrix matrix{einheit, 0, 0, -einheit, ort.X, ort.Y};

    if (auto* ebenen = schrift.TryGetFarbebenen(glyphe)) {
        for (const Media::Farbebene& ebene : *ebenen) {
            // The layer's own transform is applied first, then the way to the recording.
            Media::Matrix m = ebene.Transform * matrix;
            if (!ebene.Pinsel) {
                // The outline is transformed instead of the coordinate system, so that a gradient
                // of the text keeps its place in the recording. A layer's own brush, below,
                // belongs to the coordinates of the layer and moves along with cm.
                Geometrie(*ebene.Umriss->Transformiert(m), &pinsel, nullptr);
                continue;
            }
            text_ += "q " + Matrix(m) + " cm\n";
            Geometrie(*ebene.Umriss, ebene.Pinsel.get(), nullptr);
            text_ += "Q\n";
        }
    } else if (auto* bild = schrift.TryGetFarbbild(glyphe, lauf.EmSize() * Druckpunkte)) {
        const Media::Rect& lage = bild->Lage;
        // Font units count upwards, so the top of the picture is at Bottom(): with Y = -200 and a
        // height of 1000, the unit square's 0 goes to 800 and its 1 to -200.
        Bild(*bild->Bild, Media::Matrix{lage.Width, 0, 0, -lage.Height, lage.X, lage.Bottom()} * matrix);
    } else if (auto* umriss = schrift.TryGetGlyphOutline(glyphe)) {
        text_ += "q " + Matrix(matrix) + " cm\n";
        Geometrie(*umriss, &pinsel, nullptr);
        text_ += "Q\n";
    }
}

} // namespace Tervan::UI::Hosts::Drucken
