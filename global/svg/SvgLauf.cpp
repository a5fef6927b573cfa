/*
 * Walks an SVG element tree in document order and turns it into calls on a drawing surface. The
 * ids and the style sheet of the whole tree are gathered before drawing starts, so a reference may
 * point forwards. Kinder, Element and ZeichneNachName call each other down the tree and hand on an
 * Umgebung with the style and opacity from above; Verwende enters the same path at another
 * element. Unsupported content becomes a finding and drawing goes on, while a passed limit or a
 * circle of references throws and ends the run.
 */
#include "global/svg/SvgLauf.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/css/CssParser.h"
#include "global/svg/SvgLength.h"

namespace Tervan::Global::Svg {

using Grafik::Matrix;
using Grafik::Point;

namespace {

template <typename F>
void FuerAlle(const SvgElement& element, F&& f) {
    // The parent comes before its children, which gives the callers document order. Text nodes are
    // visited too.
    f(element);
    for (const SvgElement* kind = element.FirstChild(); kind; kind = kind->Next())
        FuerAlle(*kind, f);
}

// Where an id occurs twice, the first element in document order keeps it, because emplace leaves
// an existing key alone. The map holds pointers into the tree, so the tree must outlive it.
SvgIds SammleIds(const SvgElement& root) {
    SvgIds ids;
    FuerAlle(root, [&](const SvgElement& e) {
        if (const auto id = e.Id(); id && !id->empty())
            ids.emplace(*id, &e);
    });
    return ids;
}

// Joins the style elements into one sheet in document order, with a line break between them so
// that the end of one can't run into the start of the next. A missing or blank type counts as CSS.
std::shared_ptr<const Css::CssStylesheet> LiesStylesheet(const SvgElement& root) {
    std::u16string css;
    FuerAlle(root, [&](const SvgElement& e) {
        if (e.Name() != u"style")
            return;
        const std::u16string_view type = Trimme(e.Attribute(u"type").value_or(u""));
        if (type.empty() || type == u"text/css")
            css.append(css.empty() ? u"" : u"\n").append(Trimme(e.Text()));
    });
    return css.empty() ? Css::CssStylesheet::Empty() : Css::CssParser::Parse(css);
}

/// Elements that are drawn by those who refer to them, or not at all.
bool IstStumm(std::u16string_view name) {
    // Names in this set are passed over without a finding when they turn up where something should
    // be drawn. Any other unknown name is reported by Uebergehe.
    static const std::set<std::u16string_view> stumme = {u"defs",           u"stop",
                                                         u"mask",           u"desc",
                                                         u"title",          u"metadata",
                                                         u"style",          u"script",
                                                         u"symbol",         u"marker",
                                                         u"pattern",        u"clipPath",
                                                         u"filter",         u"linearGradient",
                                                         u"radialGradient", u"mpath",
                                                         u"tspan",          u"set",
                                                         u"animate",        u"animateColor",
                                                         u"animateMotion",  u"animateTransform"};
    return stumme.contains(name);
}

} // namespace

SvgLauf::SvgLauf(const SvgElement& root, Szenen::IZeichenflaeche& flaeche, Grafik::Size sichtbar,
                 const SvgLimits& limits)
    : flaeche_(flaeche), limits_(limits), sichtbar_(sichtbar), ids_(SammleIds(root)),
      kaskade_(LiesStylesheet(root)) {}

// The root gives only its style here: drawing starts at its children, with an opacity factor of 1
// and a use depth of 0.
void SvgLauf::Zeichne(const SvgElement& root) { Kinder(root, {kaskade_.Inherit({}, root)}); }

// Limits ------------------------------------------------------------------------------

/// Elements that are used again and again are read each time.
void SvgLauf::Lies(const SvgElement& element) {
    // The sum grows over the whole run, so an element reached through several references adds its
    // size each time. With MaxCharacters at 1000, a sum of 4000 still passes and 4001 throws.
    const int64_t hoechstens = 4 * limits_.MaxCharacters;
    zeichen_ += element.Umfang();
    if (zeichen_ > hoechstens)
        throw InvalidDataException(Verbinde(u"SVG: es würden mehr als ", hoechstens, u" Zeichen gelesen."));
}

// One budget for all that makes the output grow: path segments, gradient stops, dash entries and
// the characters of texts.
void SvgLauf::Zaehle(size_t segmente) {
    segmente_ += static_cast<int64_t>(segmente);
    if (segmente_ > limits_.MaxDrawnSegments)
        throw InvalidDataException(
            Verbinde(u"SVG: es würden mehr als ", limits_.MaxDrawnSegments, u" Segmente gezeichnet."));
}

// Elements ----------------------------------------------------------------------------

void SvgLauf::Kinder(const SvgElement& element, const Umgebung& umgebung) {
    for (const SvgElement* kind = element.FirstChild(); kind; kind = kind->Next())
        if (!kind->IsText())
            Element(*kind, umgebung);
}

void SvgLauf::Element(const SvgElement& element, const Umgebung& umgebung) {
    // Counted before anything else, so invisible elements and repeated visits through `use` take
    // their share of the limit too.
    if (++elementzahl_ > limits_.MaxDrawnElements)
        throw InvalidDataException(
            Verbinde(u"SVG: es würden mehr als ", limits_.MaxDrawnElements, u" Elemente gezeichnet."));
    Lies(element);
    // The opacity is handed on as it came: the element's own Opacity isn't in it yet. Those who
    // draw, or go down to children, multiply it in once.
    const Umgebung eigene{kaskade_.Inherit(umgebung.Stil, element), umgebung.Deckkraft, umgebung.UseTiefe};
    // Ends the whole subtree, as the children are reached only through ZeichneNachName.
    if (!eigene.Stil.Visible)
        return;
    if (!eigene.Stil.Filter.empty())
        Fund(u"SVG_FILTER_PREVIEW",
             u"Ein Filter wird in dieser Ausgabe nicht gerechnet; das Element erscheint ungefiltert.");
    if (!eigene.Stil.Mask.empty())
        Fund(u"SVG_MASK_PREVIEW",
             u"Eine Maske wird in dieser Ausgabe nicht angewandt; das Element erscheint unmaskiert.");
    ZeichneNachName(element, eigene);
}

void SvgLauf::ZeichneNachName(const SvgElement& element, const Umgebung& umgebung) {
    const std::u16string_view name = element.Name();
    if (SvgShapes::IsShape(name)) {
        Form(element, umgebung);
    } else if (name == u"g" || name == u"a" || name == u"switch" || name == u"svg") {
        // Only a nested svg has a place of its own; the other groups begin at the origin.
        const Point ort = name == u"svg" ? Point{Laenge(element, u"x"), Laenge(element, u"y")} : Point();
        MitRahmen(element, umgebung.Stil, ort, [&] {
            // Opacity goes down as a product instead of being set on the surface. A shape with 0.8
            // in two groups of 0.5 is drawn with 0.5 * 0.5 * 0.8 = 0.2.
            Kinder(element, {umgebung.Stil, umgebung.Deckkraft * umgebung.Stil.Opacity, umgebung.UseTiefe});
        });
    } else if (name == u"use") {
        Verwende(element, umgebung);
    } else if (name == u"text") {
        MitRahmen(element, umgebung.Stil, {}, [&] { Text(element, umgebung); });
    } else if (name == u"image") {
        MitRahmen(element, umgebung.Stil, {}, [&] { Bild(element); });
    } else if (name == u"foreignObject") {
        Fund(u"SVG_FOREIGNOBJECT_SKIPPED", u"Ein <foreignObject> (Fremdinhalt) wird nicht gezeichnet.");
    } else {
        Uebergehe(element);
    }
}

void SvgLauf::Uebergehe(const SvgElement& element) {
    const std::u16string_view name = element.Name();
    if (name == u"textPath" || name == u"tref")
        Fund(u"SVG_TEXTPATH_SKIPPED",
             Verbinde(u"Ein <", name, u"> wurde übergangen (Text entlang eines Pfads)."));
    else if (!element.IsText() && !IstStumm(name))
        Fund(u"SVG_ELEMENT_SKIPPED",
             Verbinde(u"Das Element <", name, u"> wird nicht unterstützt und wurde übergangen."));
}

// Draws the target in the place of the `use`, with the style and opacity of the `use` as what
// comes from above. A missing target is only reported.
void SvgLauf::Verwende(const SvgElement& use, const Umgebung& umgebung) {
    const std::u16string_view href = Trimme(use.Attribute(u"href").value_or(u""));
    const SvgElement* ziel = Ziel(href);
    if (!ziel) {
        Fund(u"SVG_USE_UNRESOLVED",
             Verbinde(u"Ein <use> verweist auf '", href, u"' — dazu gibt es kein Element."));
        return;
    }
    // The depth is tested before the reference is noted. With MaxUseDepth at 2, the depths 0 and 1
    // are drawn, and a third `use` inside them throws.
    if (umgebung.UseTiefe >= limits_.MaxUseDepth)
        throw InvalidDataException(
            Verbinde(u"SVG: die <use>-Verweise sind tiefer als ", limits_.MaxUseDepth, u" geschachtelt."));
    // The set holds the references on the current path, not all seen so far. It is cleared of this
    // one below, so two `use` elements side by side may share a target, and only one inside the
    // other is a circle.
    if (!aktiveVerweise_.insert(href).second)
        throw InvalidDataException(Verbinde(u"SVG: der <use>-Verweis auf '", href, u"' ist zyklisch."));
    MitRahmen(use, umgebung.Stil, {Laenge(use, u"x"), Laenge(use, u"y")}, [&] {
        Umgebung innen{umgebung.Stil, umgebung.Deckkraft * umgebung.Stil.Opacity, umgebung.UseTiefe + 1};
        if (ziel->Name() != u"symbol")
            return Element(*ziel, innen);
        // A symbol doesn't go through Element, which would pass it over in silence. So its style
        // is inherited and its opacity multiplied here, before its children are drawn.
        innen.Stil = kaskade_.Inherit(umgebung.Stil, *ziel);
        innen.Deckkraft *= innen.Stil.Opacity;
        Kinder(*ziel, innen);
    });
    aktiveVerweise_.erase(href);
}

// Transforms and clips -------------------------------------------------------------------

/// Draws in the coordinates of the element, moved by `versatz`, and within its clip path.
void SvgLauf::MitRahmen(const SvgElement& element, const SvgStyle& stil, Point versatz,
                        const std::function<void()>& zeichne) {
    // The left factor acts first: a point is moved by `versatz`, then transformed. With x = 10 and
    // scale(2), the origin lands at 20, not at 10.
    const Matrix matrix = Matrix::CreateTranslation(versatz.X, versatz.Y) *
                          SvgTransformParser::Parse(element.Attribute(u"transform").value_or(u""));
    const SvgElement* clipPath = Schnittpfad(stil.ClipPath);
    // Without a matrix or a clip there is no state to protect, so Save and Restore are spared.
    if (matrix.IsIdentity() && !clipPath)
        return zeichne();
    flaeche_.Save();
    if (!matrix.IsIdentity())
        flaeche_.ConcatMatrix(matrix.M11, matrix.M12, matrix.M21, matrix.M22, matrix.OffsetX, matrix.OffsetY);
    // The clip comes after the matrix, because its shapes are given in the coordinates of the
    // element.
    if (clipPath)
        Beschneide(*clipPath);
    zeichne();
    flaeche_.Restore();
}

// Null means that the element is drawn unclipped. That is silent for a value that is no url(...),
// and reported for a reference that can't be used.
const SvgElement* SvgLauf::Schnittpfad(std::u16string_view verweis) {
    if (!Beginnt(verweis, u"url(", GrossKlein::EgalAscii))
        return nullptr;
    const SvgElement* ziel = Ziel(verweis);
    if (!ziel || ziel->Name() != u"clipPath") {
        Fund(u"SVG_CLIPPATH_UNRESOLVED", Verbinde(u"Ein 'clip-path' verweist auf '", verweis,
                                                  u"' — dazu gibt es kein <clipPath>; nicht beschnitten."));
        return nullptr;
    }
    if (ziel->Attribute(u"clipPathUnits") == u"objectBoundingBox") {
        Fund(u"SVG_CLIPUNITS_PREVIEW",
             u"Ein <clipPath> in Objekt-Einheiten wird in dieser Ausgabe nicht angewandt.");
        return nullptr;
    }
    return ziel;
}

// Collects all shapes into one path and clips once, since clips set one after the other would
// leave only what they have in common. The style starts from the defaults and the clipPath, not
// from the element being clipped.
void SvgLauf::Beschneide(const SvgElement& clipPath) {
    const SvgStyle stil = kaskade_.Inherit({}, clipPath);
    const Matrix aussen = SvgTransformParser::Parse(clipPath.Attribute(u"transform").value_or(u""));
    bool leer = true, geradeUngerade = false;
    for (const SvgElement* kind = clipPath.FirstChild(); kind; kind = kind->Next()) {
        // The children don't pass through Element, so their size is added here.
        Lies(*kind);
        if (!SvgShapes::IsShape(kind->Name())) {
            Uebergehe(*kind);
            continue;
        }
        const auto form = SvgShapes::Build(*kind, limits_);
        if (!form)
            continue;
        leer = false;
        geradeUngerade |= kaskade_.Inherit(stil, *kind).ClipRuleEvenOdd;
        // The transforms go into the points, the child's first and then that of the clipPath. A
        // matrix set on the surface would also move what is drawn after the clip.
        Geometrie(*form, SvgTransformParser::Parse(kind->Attribute(u"transform").value_or(u"")) * aussen);
    }
    // A clipPath without a usable shape hides the element, unlike a missing one. The single point
    // gives the clip a path that encloses nothing.
    if (leer)
        flaeche_.MoveTo(0, 0); // nothing is left
    if (geradeUngerade)
        flaeche_.ClipPathEvenOdd();
    else
        flaeche_.ClipPath();
}

// Values ----------------------------------------------------------------------------------

/// The element behind "#id" or "url(#id)", or null.
const SvgElement* SvgLauf::Ziel(std::u16string_view verweis) const {
    verweis = Trimme(verweis);
    if (Beginnt(verweis, u"url(", GrossKlein::EgalAscii)) {
        // For "url('#a')" the bracket is at 8, so four characters from 4 on give "'#a'"; without
        // the quotes "#a" is left, and "a" is looked up. Without a closing bracket the text
        // becomes empty and the result null.
        const size_t zu = verweis.find(u')');
        verweis = Trimme(verweis.substr(4, zu == verweis.npos ? 0 : zu - 4));
        // The minimum keeps substr within the text when there is nothing but quotes; the result is
        // then empty.
        const size_t anfang = std::min(verweis.find_first_not_of(u"\"'"), verweis.size());
        verweis = verweis.substr(anfang, verweis.find_last_not_of(u"\"'") + 1 - anfang);
    }
    if (verweis.size() < 2 || verweis[0] != u'#')
        return nullptr;
    const auto fund = ids_.find(verweis.substr(1));
    return fund == ids_.end() ? nullptr : fund->second;
}

double SvgLauf::Laenge(const SvgElement& element, std::u16string_view name) {
    const std::u16string_view text = element.Attribute(name).value_or(u"");
    // A missing or blank attribute counts as 0, so callers that must tell the two apart ask for
    // the attribute themselves.
    return IstLeer(text) ? 0 : SvgLength::ParseUserUnits(text, 0);
}

} // namespace Tervan::Global::Svg
