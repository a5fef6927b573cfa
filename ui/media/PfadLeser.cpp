/*
 * Turns path text into a geometry in one pass from left to right. Lies reads the optional fill
 * rule and then command after command; LiesBefehl takes the letter and repeats LiesGruppe for as
 * long as numbers follow, and the pieces go into a PathBuilder. The reading position, the current
 * point, the start of the figure and the last control point are shared members, so the order of
 * the reads is the order of the text. Whoever reads a value also skips the separators behind it.
 * Faults end the reading with an exception.
 */
#include "ui/media/PfadLeser.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "global/grafik/SvgNumberScanner.h"

namespace Tervan::UI::Media {

namespace {

// The message in Lies spells this number out, so both must change together.
constexpr size_t LaengsterText = 1'000'000;
constexpr std::u16string_view ZuGross = u"Koordinate wird zu gross (nicht endlich)";

} // namespace

Ref<PathGeometry> PfadLeser::Lies() {
    if (text_.size() > LaengsterText)
        Wirf(u"Pfad zu lang (" + ZahlText(text_.size()) + u" Zeichen, erlaubt 1000000)", 0);
    UeberspringeLeerraum();
    FillRule regel = LiesFuellregel();
    // Ends surely, as LiesBefehl either consumes at least its letter or throws.
    while (ort_ < text_.size())
        LiesBefehl();
    Ref<PathGeometry> pfad = pfad_.Build(regel);
    // Catches points that LiesBefehl does not look at: the first control point of a cubic and
    // those of arcs. The place is then the end of the text.
    if (!std::ranges::all_of(pfad->Punkte(), [](Point p) { return p.IstEndlich(); }))
        Wirf(ZuGross, ort_);
    return pfad;
}

FillRule PfadLeser::LiesFuellregel() {
    if (!IstEines(u"Ff"))
        return FillRule::Nonzero;
    ort_++;
    UeberspringeLeerraum();
    if (!IstEines(u"01"))
        Wirf(u"Nach F muss 0 oder 1 stehen", ort_);
    auto regel = text_[ort_++] == u'0' ? FillRule::EvenOdd : FillRule::Nonzero;
    UeberspringeLeerraum();
    return regel;
}

// Commands --------------------------------------------------------------------

void PfadLeser::LiesBefehl() {
    // Clearing this bit makes small letters capital, such as l (0x6C) to L (0x4C); befehl keeps
    // the original to tell relative from absolute.
    char16_t befehl = text_[ort_], art = befehl & ~0x20;
    // A character outside the basic plane takes two units, and the message must not cut it in
    // half.
    if (art < u'A' || art > u'Z')
        Wirf(u"Befehl erwartet, nicht „" +
                 std::u16string(text_.substr(ort_, IstImPaar(text_, ort_ + 1) ? 2 : 1)) + u"“",
             ort_);
    // Faults reported from here on name the place after the letter and its blanks: "L 1 1" fails
    // at 2.
    ort_++;
    UeberspringeLeerraum();

    if (art == u'Z') {
        if (figur_ != Offen)
            Wirf(u"Z ohne offene Teilfigur", ort_);
        pfad_.Close();
        figur_ = Geschlossen;
        punkt_ = start_;
        kurve_ = 0;
        return;
    }
    if (std::u16string_view(u"MLHVCSQTA").find(art) == std::u16string_view::npos)
        Wirf(u"Unbekannter Befehl „" + std::u16string(1, befehl) + u"“", ort_);
    if (art != u'M' && figur_ == Keine)
        Wirf(u"Der Pfad muss mit M beginnen", ort_);
    // After Z a drawing command may follow without M. It starts a new figure where the closed one
    // began: "M0 0L1 1Zl5 0" gives a second M0,0.
    if (art != u'M' && figur_ == Geschlossen)
        Beginne(start_);

    bool relativ = befehl != art;
    do {
        size_t anfang = ort_;
        LiesGruppe(art, relativ);
        // The control point counts only after a curve; otherwise it may be left over from an
        // earlier one. The place is that of the group, not of the letter.
        if (!punkt_.IstEndlich() || (kurve_ && !kontrolle_.IstEndlich()))
            Wirf(ZuGross, anfang);
        // Further pairs after M are lines, and relative ones stay relative: "m1,1 2,0" leads to
        // (1,1) and then (3,1).
        if (art == u'M')
            art = u'L';
    } while (BeginntZahl());
}

void PfadLeser::LiesGruppe(char16_t art, bool relativ) {
    // Copied because punkt_ changes below; all points of a relative group count from where the
    // group began.
    Point von = punkt_, bezug = relativ ? von : Point();
    // A smooth curve mirrors the last control point of its predecessor, if that was of its kind.
    auto gespiegelt = [&](char16_t kurve) { return kurve_ == kurve ? 2 * von - kontrolle_ : von; };
    // Kept apart from kurve_ until the end, since gespiegelt still asks for the predecessor's
    // kind. Lines, moves and arcs leave 0, so a smooth curve after them starts with its control
    // point at the current point.
    char16_t kurve = 0;
    switch (art) {
    case u'M':
        Beginne(LiesPunkt(bezug));
        break;
    case u'L':
        LinieNach(LiesPunkt(bezug));
        break;
    case u'H':
        LinieNach({bezug.X + LiesZahl(), von.Y});
        break;
    case u'V':
        LinieNach({von.X, bezug.Y + LiesZahl()});
        break;
    case u'C':
    case u'S': {
        kurve = u'C';
        // Must come before kontrolle_ is overwritten, as the mirror needs the old one: control
        // (1,2) and current point (2,2) give (3,2).
        Point c = art == kurve ? LiesPunkt(bezug) : gespiegelt(kurve);
        kontrolle_ = LiesPunkt(bezug);
        punkt_ = LiesPunkt(bezug);
        pfad_.CubicTo(c.X, c.Y, kontrolle_.X, kontrolle_.Y, punkt_.X, punkt_.Y);
        break;
    }
    case u'Q':
    case u'T':
        kurve = u'Q';
        // The mirrored point is stored too, so that a chain of T swings on: (1,2), (3,-2), (5,2).
        kontrolle_ = art == kurve ? LiesPunkt(bezug) : gespiegelt(kurve);
        punkt_ = LiesPunkt(bezug);
        pfad_.QuadraticTo(kontrolle_.X, kontrolle_.Y, punkt_.X, punkt_.Y);
        break;
    case u'A': {
        // Braces guarantee evaluation from left to right, so the X radius is read first.
        Size radien = {LiesZahl(), LiesZahl()};
        double grad = LiesZahl();
        bool gross = LiesFlagge(), vorwaerts = LiesFlagge();
        punkt_ = LiesPunkt(bezug);
        FuegeBogen({von, punkt_, radien, grad, gross, vorwaerts});
        break;
    }
    }
    kurve_ = kurve;
}

void PfadLeser::Beginne(Point start) {
    start_ = punkt_ = start;
    figur_ = Offen;
    pfad_.MoveTo(start.X, start.Y);
}

void PfadLeser::LinieNach(Point ziel) {
    punkt_ = ziel;
    pfad_.LineTo(ziel.X, ziel.Y);
}

void PfadLeser::FuegeBogen(const Global::Grafik::Ellipsenbogen& bogen) {
    // An arc that ends where it starts draws nothing, not even a line of no length.
    if (bogen.Von == bogen.Bis)
        return;
    const auto kurven = bogen.AlsKurven();
    for (const auto& k : kurven)
        pfad_.CubicTo(k.C1.X, k.C1.Y, k.C2.X, k.C2.Y, k.Bis.X, k.Bis.Y);
    // No curves come back for a radius of 0, for example; the arc then becomes a straight line.
    if (kurven.Anzahl == 0)
        LinieNach(bogen.Bis);
}

// Values ----------------------------------------------------------------------

Point PfadLeser::LiesPunkt(Point bezug) {
    double x = LiesZahl(), y = LiesZahl();
    return bezug + Point{x, y};
}

double PfadLeser::LiesZahl() {
    // Kept for the messages, because ort_ moves on while the number is read.
    size_t anfang = ort_;
    auto zahl = Global::Grafik::NimmZahl(text_, ort_);
    if (!zahl)
        Wirf(u"Zahl erwartet", anfang);
    if (!std::isfinite(*zahl))
        Wirf(u"Zahl ausserhalb des Bereichs", anfang);
    UeberspringeTrenner();
    return *zahl;
}

bool PfadLeser::LiesFlagge() {
    if (!IstEines(u"01"))
        Wirf(u"Bogenflagge 0 oder 1 erwartet", ort_);
    // Takes a single character, so flags may stick to what follows: "0110 0" is 0, 1, 10, 0.
    bool wert = text_[ort_++] == u'1';
    UeberspringeTrenner();
    return wert;
}

void PfadLeser::UeberspringeTrenner() {
    UeberspringeLeerraum();
    if (!IstEines(u","))
        return;
    ort_++;
    UeberspringeLeerraum();
    // A comma promises another number, so "M 1," fails here and not at a later read.
    if (!BeginntZahl())
        Wirf(u"Nach dem Komma fehlt eine Zahl", ort_);
}

void PfadLeser::UeberspringeLeerraum() {
    while (IstEines(u" \t\n\f\r"))
        ort_++;
}

void PfadLeser::Wirf(std::u16string_view meldung, size_t stelle) {
    throw FormatException(std::u16string(meldung) + u"; Stelle " + ZahlText(stelle) + u".");
}

} // namespace Tervan::UI::Media
