/*
 * Reads SVG lengths and `transform` lists out of text and inverts the matrices made from them.
 * Numbers come from an SvgNumberScanner; what stands around them, such as units, function names
 * and parentheses, is checked here. A length is one number and one unit, while a transform list is
 * read function by function and multiplied up into one matrix. Faults in the text leave as an
 * InvalidDataException that quotes it, whereas a matrix that can't be inverted is a plain empty
 * result.
 */
#include "global/svg/SvgLength.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/grafik/SvgNumberScanner.h"

#include <numbers>

namespace Tervan::Global::Svg {

using Grafik::Matrix;
using Grafik::SvgNumberScanner;

// Lengths -------------------------------------------------------------------------

double SvgLength::ParseUserUnits(std::u16string_view text, double reference) {
    text = Trimme(text);
    if (text.empty())
        throw InvalidDataException(u"SVG: leere Laengenangabe.");
    SvgNumberScanner leser(text);
    const auto zahl = leser.TryReadNumber();
    if (!zahl)
        throw InvalidDataException(Verbinde(u"SVG: '", text, u"' ist keine Laengenangabe."));

    // All that follows the number has to be the unit, so "5 mm" passes and "5 mm 3" fails as an
    // unknown unit. Units are compared exactly; "MM" is not "mm".
    const std::u16string_view einheit = Trimme(leser.Rest());
    double laenge = *zahl;
    // With 72 points to the inch, "12pt" gives 12 * 96 / 72 = 16, as does "1pc". "50%" of a
    // reference of 200 gives 100. Numbers without a unit and "px" pass through unchanged.
    if (einheit == u"%")
        laenge = laenge / 100 * reference;
    else if (einheit == u"pt")
        laenge = laenge * 96 / 72;
    else if (einheit == u"pc")
        laenge = laenge * 96 / 72 * 12;
    else if (einheit == u"mm")
        laenge = laenge * 96 / 25.4;
    else if (einheit == u"cm")
        laenge = laenge * 96 / 2.54;
    else if (einheit == u"in")
        laenge = laenge * 96;
    else if (einheit == u"em" || einheit == u"ex")
        throw InvalidDataException(Verbinde(u"SVG: die Einheit '", einheit,
                                            u"' haengt an der Schriftgroesse und wird hier nicht "
                                            u"unterstuetzt (in '",
                                            text, u"')."));
    else if (!einheit.empty() && einheit != u"px")
        throw InvalidDataException(
            Verbinde(u"SVG: '", einheit, u"' ist keine bekannte Laengeneinheit (in '", text, u"')."));
    // Comes after the conversion because that can overflow where the number itself did not, as
    // with "1e308in".
    if (!std::isfinite(laenge))
        throw InvalidDataException(Verbinde(u"SVG: '", text, u"' ergibt keine endliche Laenge."));
    return laenge;
}

// Transforms ------------------------------------------------------------------------

namespace {

constexpr bool IstBuchstabe(char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); }

// Chooses by name and number of arguments together; any other pair gives nothing, which the caller
// turns into the error. Each branch tests the count before it touches `z`.
std::optional<Matrix> MatrixVon(std::u16string_view name, std::span<const double> z) {
    // A lambda, so that `z[0]` is read only in the skew branches; `z` may be empty here. The angle
    // is in degrees.
    auto schraege = [&] { return std::tan(z[0] * std::numbers::pi / 180); };
    const size_t n = z.size();
    // A missing second argument means 0 here but repeats the first for `scale`: "translate(5)"
    // moves by (5, 0), "scale(2)" scales by (2, 2).
    if (name == u"translate" && (n == 1 || n == 2))
        return Matrix::CreateTranslation(z[0], n == 2 ? z[1] : 0);
    if (name == u"scale" && (n == 1 || n == 2))
        return Matrix::CreateScale(z[0], n == 2 ? z[1] : z[0]);
    if (name == u"rotate" && n == 1)
        return Matrix::CreateRotation(z[0]);
    // Moves the centre to the origin, turns, and moves it back. In these products the left factor
    // acts first.
    if (name == u"rotate" && n == 3)
        return Matrix::CreateTranslation(-z[1], -z[2]) * Matrix::CreateRotation(z[0]) *
               Matrix::CreateTranslation(z[1], z[2]);
    if (name == u"skewX" && n == 1)
        return Matrix{1, 0, schraege(), 1, 0, 0};
    if (name == u"skewY" && n == 1)
        return Matrix{1, schraege(), 0, 1, 0, 0};
    if (name == u"matrix" && n == 6)
        return Matrix{z[0], z[1], z[2], z[3], z[4], z[5]};
    return std::nullopt;
}

// Reads one transform list from front to back. `ort_` is the next unread character; each function
// read moves it behind its closing parenthesis.
class Transformleser {
public:
    explicit Transformleser(std::u16string_view text) : text_(text) {}

    Matrix Lies() {
        Matrix matrix;
        // Each further function goes to the left of the product and so acts before those already
        // read. "translate(10) scale(2)" takes x = 3 to 6 and then to 16. Separators are skipped
        // before every test of the end, so trailing ones start no new function.
        for (UeberspringeTrenner(); ort_ < text_.size(); UeberspringeTrenner())
            matrix = LiesFunktion() * matrix;
        return matrix;
    }

private:
    Matrix LiesFunktion() {
        const size_t anfang = ort_;
        while (ort_ < text_.size() && IstBuchstabe(text_[ort_]))
            ort_++;
        const std::u16string_view name = text_.substr(anfang, ort_ - anfang);
        UeberspringeTrenner();
        // The test for the end must come before the access to `text_[ort_]`. The name is empty if
        // the text goes on with anything but a letter.
        if (name.empty() || ort_ == text_.size() || text_[ort_] != u'(')
            Wirf(u"ist syntaktisch kaputt.");
        // Steps over the opening parenthesis first, so that `ort_` marks the start of the
        // arguments for the slice below.
        const size_t zu = text_.find(u')', ++ort_);
        if (zu == text_.npos)
            Wirf(u"hat eine nicht geschlossene Klammer.");

        std::array<double, 6> zahlen{};
        size_t anzahl = 0;
        SvgNumberScanner leser(text_.substr(ort_, zu - ort_));
        while (const auto zahl = leser.TryReadNumber()) {
            // Tested before the write: a seventh number raises an error instead of landing behind
            // the array.
            if (anzahl == zahlen.size())
                Wirf(u"hat zu viele Argumente.");
            zahlen[anzahl++] = *zahl;
        }
        // The scanner also stops at what it can't read. In "rotate(45deg)" the "deg" is left over,
        // and without this test it would be dropped silently.
        if (leser.PeekNonSeparator())
            Wirf(u"enthaelt unlesbare Argumente.");
        ort_ = zu + 1;

        // Hands over only the numbers that were read, since their count helps to choose the
        // function.
        const auto matrix = MatrixVon(name, std::span(zahlen).first(anzahl));
        if (!matrix)
            Wirf(Verbinde(u"nennt '", name, u"' mit ", anzahl, u" Argument(en) — das gibt es nicht."));
        if (!matrix->IstEndlich())
            Wirf(u"ergibt keine endliche Matrix.");
        return *matrix;
    }

    void UeberspringeTrenner() {
        while (ort_ < text_.size() && (text_[ort_] == u',' || IstWhiteSpace(text_[ort_])))
            ort_++;
    }

    [[noreturn]] void Wirf(std::u16string_view ende) const {
        throw InvalidDataException(Verbinde(u"SVG: 'transform=\"", text_, u"\"' ", ende));
    }

    // Only a view: the text has to outlive the reader. `Parse` uses the reader up within a single
    // expression.
    const std::u16string_view text_;
    size_t ort_ = 0;
};

} // namespace

Matrix SvgTransformParser::Parse(std::u16string_view text) { return Transformleser(text).Lies(); }

std::optional<Matrix> Umkehrung(const Matrix& matrix) {
    // Written as a negation so that a determinant of NaN is refused too. Scaling by 1e-7 both ways
    // has a determinant of 1e-14 and gives nothing; by 1e-5 it is 1e-10 and passes.
    if (!(std::abs(matrix.Determinant()) >= 1e-12))
        return std::nullopt;
    const auto umkehrung = matrix.TryInvert();
    return umkehrung && umkehrung->IstEndlich() ? umkehrung : std::nullopt;
}

} // namespace Tervan::Global::Svg
