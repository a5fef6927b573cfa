#include "global/fonts/CffOutlines.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/CharstringInterpreter.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

// Charstrings ---------------------------------------------------------------------

namespace {

constexpr int HoechsteTiefe = 10;
constexpr size_t HoechstensOperationen = 100'000;

/// Hands the segments on to the caller's sink.
class Umrissziel {
public:
    explicit Umrissziel(IGlyphOutlineSink& ziel) : ziel_(ziel) {}
    void MoveTo(double x, double y) {
        begonnen_ = true;
        ziel_.MoveTo(x, y);
    }
    void LineTo(double x, double y) {
        if (begonnen_)
            ziel_.LineTo(x, y);
    }
    void CubicTo(double x1, double y1, double x2, double y2, double x, double y) {
        if (begonnen_)
            ziel_.CubicTo(x1, y1, x2, y2, x, y);
    }
    bool Begonnen() const { return begonnen_; }

private:
    IGlyphOutlineSink& ziel_;
    bool begonnen_ = false;
};

/// Grows a box around the segments.
class Rahmenziel {
public:
    void MoveTo(double x, double y) { Umfasse(x, y); }
    void LineTo(double x, double y) { Umfasse(x, y); }
    void CubicTo(double x1, double y1, double x2, double y2, double x, double y) {
        double vorX = x_, vorY = y_;
        Umfasse(x, y);
        FuerExtreme(vorX, x1, x2, x, [&](double wert) { Weite(wert, box_.XMin, box_.XMax); });
        FuerExtreme(vorY, y1, y2, y, [&](double wert) { Weite(wert, box_.YMin, box_.YMax); });
    }
    const CffOutlines::Box& Box() const { return box_; }
    bool IstLeer() const { return box_.XMin > box_.XMax; }

private:
    static void Weite(double wert, double& unten, double& oben) {
        unten = std::min(unten, wert);
        oben = std::max(oben, wert);
    }
    void Umfasse(double x, double y) {
        Weite(x_ = x, box_.XMin, box_.XMax);
        Weite(y_ = y, box_.YMin, box_.YMax);
    }

    /// The values of a cubic curve where it turns back between its ends.
    template <typename F>
    static void FuerExtreme(double p0, double p1, double p2, double p3, F&& was) {
        // The derivative is 3·(a·t² + b·t + c).
        double a = p3 - 3 * p2 + 3 * p1 - p0;
        double b = 2 * (p2 - 2 * p1 + p0);
        double c = p1 - p0;
        auto bei = [&](double t) {
            if (!(t > 0 && t < 1))
                return;
            double s = 1 - t;
            was(s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3);
        };
        if (std::abs(a) < 1e-12) {
            if (std::abs(b) >= 1e-12)
                bei(-c / b);
            return;
        }
        double diskriminante = b * b - 4 * a * c;
        if (diskriminante < 0)
            return;
        bei((-b + std::sqrt(diskriminante)) / (2 * a));
        bei((-b - std::sqrt(diskriminante)) / (2 * a));
    }

    static constexpr double Weit = std::numeric_limits<double>::max();
    CffOutlines::Box box_{Weit, Weit, -Weit, -Weit};
    double x_ = 0;
    double y_ = 0;
};

} // namespace

template <typename Ziel>
bool CffOutlines::Run(int glyphe, Ziel& ziel) const {
    auto charstring = charStrings_[static_cast<size_t>(glyphe)];
    if (!charstring)
        return false;
    static const CffIndex keine;
    size_t fontDict = fdSelect_[glyphe];
    auto& lokale = fontDict < lokaleSubrs_.size() ? lokaleSubrs_[fontDict] : keine;
    Arbeitsvorrat vorrat(HoechstensOperationen, u"CFF: zu viele CharString-Operationen.");
    CharstringInterpreter(ziel, {lokale, globaleSubrs_, HoechsteTiefe}, vorrat).Run(*charstring);
    return true;
}

bool CffOutlines::Feed(int glyphe, IGlyphOutlineSink& ziel) const {
    Umrissziel umriss(ziel);
    return Run(glyphe, umriss) && umriss.Begonnen();
}

std::optional<CffOutlines::Box> CffOutlines::Bounds(int glyphe) const {
    Rahmenziel rahmen;
    return Run(glyphe, rahmen) && !rahmen.IstLeer() ? std::optional(rahmen.Box()) : std::nullopt;
}

// The table -----------------------------------------------------------------------------

CffOutlines::CffOutlines(std::span<const uint8_t> tabelle) : tabelle_(tabelle) {
    if (tabelle.empty())
        throw InvalidDataException(u"CFF: Tabelle fehlt.");
    if (tabelle.size() < 4)
        throw InvalidDataException(u"CFF: zu kurz.");
    size_t ort = tabelle[2];
    if (ort <= 3 || ort > tabelle.size())
        throw InvalidDataException(u"CFF: ungueltige hdrSize.");
    CffIndex::Read(tabelle, ort); // names
    auto topDicts = CffIndex::Read(tabelle, ort);
    if (topDicts.Count() == 0)
        throw InvalidDataException(u"CFF: leerer Top-DICT-INDEX.");
    CffIndex::Read(tabelle, ort); // strings
    globaleSubrs_ = CffIndex::Read(tabelle, ort);

    auto topDict = CffDict::Parse(topDicts[0].value_or(std::span<const uint8_t>()));
    auto charStrings = topDict.Single(CffDict::CharStrings);
    if (!charStrings)
        throw InvalidDataException(u"CFF: kein CharStrings-Operator.");
    ort = static_cast<size_t>(*charStrings);
    charStrings_ = CffIndex::Read(tabelle, ort);
    cidKeyed_ = topDict.Has(CffDict::Ros);
    if (cidKeyed_)
        LiesFontDicts(topDict);
    else
        lokaleSubrs_.push_back(LokaleSubrs(topDict));
}

void CffOutlines::LiesFontDicts(const CffDict& topDict) {
    int fdArray = topDict.Single(CffDict::FDArray).value_or(0);
    int fdSelect = topDict.Single(CffDict::FDSelect).value_or(0);
    if (fdArray <= 0 || fdSelect <= 0)
        throw InvalidDataException(u"CFF: FDArray oder FDSelect fehlt.");
    size_t ort = static_cast<size_t>(fdArray);
    auto fontDicts = CffIndex::Read(tabelle_, ort);
    if (fontDicts.Count() < 1 || fontDicts.Count() > 256)
        throw InvalidDataException(u"CFF: ungueltige Zahl von Font-DICTs.");
    for (size_t i = 0; i < fontDicts.Count(); i++)
        lokaleSubrs_.push_back(
            LokaleSubrs(CffDict::Parse(fontDicts[i].value_or(std::span<const uint8_t>()))));
    fdSelect_ = FdSelect(tabelle_, static_cast<size_t>(fdSelect));
    if (!fdSelect_.IsKnown())
        throw InvalidDataException(u"CFF: unbekanntes FDSelect-Format.");
}

CffIndex CffOutlines::LokaleSubrs(const CffDict& dict) const {
    auto [laenge, ort] = dict.Two(CffDict::Private).value_or(std::pair(0, 0));
    if (laenge <= 0 || ort <= 0 || size_t(ort) + size_t(laenge) > tabelle_.size())
        return {};
    auto subrs = CffDict::Parse(tabelle_.subspan(size_t(ort), size_t(laenge))).Single(CffDict::Subrs);
    if (!subrs)
        return {};
    size_t stelle = size_t(ort) + size_t(*subrs);
    return CffIndex::Read(tabelle_, stelle);
}

} // namespace Tervan::Global::Fonts
