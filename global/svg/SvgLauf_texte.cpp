/*
 * Draws texts and embedded pictures. A text takes two passes: Sammle and SetzeText cut it into
 * pieces and move a pen along, and only then does Text draw them, because the shift for the anchor
 * depends on the final position of the pen. The nested tspan elements share one Textsatz, so pen
 * and spacing carry on from one piece to the next. Bild decodes base64 data and places the picture
 * in its frame.
 */
#include "basis/text/Base64.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "global/svg/SvgLauf.h"
#include "global/svg/SvgTextFont.h"

namespace Tervan::Global::Svg {

namespace {

/// The words with one space between them.
std::u16string Worte(std::u16string_view text) {
    // Leading and trailing space falls away, and any run of white space counts as one: "  a \n b "
    // becomes "a b".
    std::u16string worte;
    for (char16_t c : text)
        if (!IstWhiteSpace(c))
            worte += c;
        else if (!worte.empty() && worte.back() != u' ')
            worte += u' ';
    if (worte.ends_with(u' '))
        worte.pop_back();
    return worte;
}

/// The content of "data:…;base64,…"; nothing for any other address.
std::optional<std::u16string_view> EingebetteteDaten(std::u16string_view href) {
    // The part before the first comma must end in ";base64". In "data:image/png;base64,AAAA" the
    // comma is at 21, and the result is a view of "AAAA" within `href`.
    const size_t komma = href.find(u',');
    const bool eingebettet = komma != href.npos && Beginnt(href, u"data:", GrossKlein::EgalAscii) &&
                             Endet(href.substr(0, komma), u";base64", GrossKlein::EgalAscii);
    return eingebettet ? std::optional(href.substr(komma + 1)) : std::nullopt;
}

} // namespace

/// A text element while its pieces are collected.
struct SvgLauf::Textsatz {
    struct Stueck {
        std::u16string Text;
        // Empty where nothing is painted; the piece is kept but not drawn.
        std::optional<SvgColor> Farbe;
        Grafik::Point Ort;
        double Groesse, Deckkraft;
        Fonts::StandardFont Schrift;
    };
    std::vector<Stueck> Stuecke;
    // Where the next piece begins, on the baseline.
    Grafik::Point Stift;
    bool XGesetzt = false; // by a part of the text: then the whole has no anchor
    bool Anfang = true;    // the next piece begins at a place of its own, so no space parts it from the last
    bool Leerraum = false; // between the last piece and the next
};

void SvgLauf::Text(const SvgElement& element, const Umgebung& umgebung) {
    const double anfang = Laenge(element, u"x");
    Textsatz satz{.Stift = {anfang, Laenge(element, u"y")}};
    Sammle(element, umgebung, satz);
    double versatz = 0;
    // The pen has moved from the start by the whole advance. From 100 to 140, Middle shifts by
    // -20, so the text covers 80 to 120; the other anchor shifts by -40, so it ends at 100.
    if (!satz.XGesetzt && umgebung.Stil.TextAnchor != SvgStyle::Anchor::Start)
        versatz = (anfang - satz.Stift.X) * (umgebung.Stil.TextAnchor == SvgStyle::Anchor::Middle ? 0.5 : 1);
    for (Textsatz::Stueck& s : satz.Stuecke) {
        if (!s.Farbe)
            continue;
        flaeche_.Save();
        Deckkraft(s.Deckkraft);
        // Puts the origin at the piece and mirrors the y axis, which points down in SVG, so that
        // the glyphs stand upright.
        flaeche_.ConcatMatrix(1, 0, 0, -1, s.Ort.X + versatz, s.Ort.Y);
        flaeche_.DrawText(std::move(s.Text), 0, 0, s.Schrift, s.Groesse, Komponenten(*s.Farbe)).Restore();
    }
}

void SvgLauf::Sammle(const SvgElement& element, const Umgebung& umgebung, Textsatz& satz) {
    const SvgStyle& stil = umgebung.Stil;
    for (const SvgElement* kind = element.FirstChild(); kind; kind = kind->Next()) {
        Lies(*kind);
        // Noted before the kind of the child is known, so the space before a skipped or invisible
        // child still parts the words around it.
        satz.Leerraum |= kind->LeerraumDavor();
        if (kind->IsText()) {
            SetzeText(kind->Text(), umgebung, satz);
            continue;
        }
        if (kind->Name() != u"tspan") {
            Uebergehe(*kind);
            continue;
        }
        // Built as in Element, but with the opacity of the enclosing element multiplied in, as
        // there is no group step in between.
        const Umgebung innen{kaskade_.Inherit(stil, *kind), umgebung.Deckkraft * stil.Opacity,
                             umgebung.UseTiefe};
        if (!innen.Stil.Visible)
            continue;
        if (kind->Attribute(u"x")) {
            satz.Stift.X = Laenge(*kind, u"x");
            satz.XGesetzt = true;
        }
        if (kind->Attribute(u"y"))
            satz.Stift.Y = Laenge(*kind, u"y");
        // An absolute place starts afresh; dx and dy alone only shift the pen and keep the space
        // before the piece.
        if (kind->Attribute(u"x") || kind->Attribute(u"y"))
            satz.Anfang = true;
        satz.Stift = satz.Stift + Grafik::Point{Laenge(*kind, u"dx"), Laenge(*kind, u"dy")};
        // The pen isn't set back afterwards, so text behind the tspan goes on where the tspan
        // ended.
        Sammle(*kind, innen, satz);
    }
}

void SvgLauf::SetzeText(std::u16string_view quelle, const Umgebung& umgebung, Textsatz& satz) {
    std::u16string text = Worte(quelle);
    // Past this point the source has at least one character, which front() and back() rely on.
    if (text.empty())
        return;
    Zaehle(text.size());
    const SvgStyle& stil = umgebung.Stil;
    if (stil.Fill.Kind == SvgPaintKind::None && stil.Stroke.Kind != SvgPaintKind::None)
        Fund(u"SVG_TEXT_STROKE_SKIPPED", u"Text, der nur einen Umriss hat, wird nicht gezeichnet.");
    // The space goes to the front of the later piece, so none is left over at the end of the text.
    // "a " followed by "b" gives "a" and " b".
    if (!std::exchange(satz.Anfang, false) && (satz.Leerraum || IstWhiteSpace(quelle.front())))
        text.insert(0, 1, u' ');
    satz.Leerraum = IstWhiteSpace(quelle.back());
    const Fonts::StandardFont schrift = SvgTextFont::Resolve(stil.FontFamily, stil.Bold, stil.Italic);
    // Measured with the added space, and before the text is moved into the piece.
    const double breite = Fonts::Standard14Fonts::Measure(schrift, text, stil.FontSize);
    satz.Stuecke.push_back(
        {std::move(text),
         Farbe(stil.Fill.Kind == SvgPaintKind::CurrentColor ? stil.Color : stil.Fill, u"fill"), satz.Stift,
         stil.FontSize, umgebung.Deckkraft * stil.Opacity * stil.FillOpacity, schrift});
    // Also for a piece without a colour: unpainted text still takes up its width.
    satz.Stift.X += breite;
}

void SvgLauf::Bild(const SvgElement& element) {
    const auto daten = EingebetteteDaten(Trimme(element.Attribute(u"href").value_or(u"")));
    if (!daten) {
        Fund(u"SVG_IMAGE_SKIPPED",
             u"Ein <image> ohne eingebettete Daten (data:…;base64) wird nicht geladen.");
        return;
    }
    // The entry is made even if decoding fails, so a picture drawn again through `use` is reported
    // again but not decoded again.
    const auto [eintrag, neu] = bilder_.try_emplace(&element);
    if (neu)
        if (const auto bytes = VonBase64(*daten))
            eintrag->second = Bytes(std::vector<uint8_t>(bytes->begin(), bytes->end()));
    if (eintrag->second.empty()) {
        Fund(u"SVG_IMAGE_SKIPPED", u"Ein <image> hat unlesbare eingebettete Daten.");
        return;
    }

    const Grafik::Rect r{Laenge(element, u"x"), Laenge(element, u"y"), Laenge(element, u"width"),
                         Laenge(element, u"height")};
    if (r.IsEmpty())
        return PruefeProzente(element);
    const std::u16string_view lage = Trimme(element.Attribute(u"preserveAspectRatio").value_or(u""));
    auto rahmen = Szenen::ImagePlacement::Frame(r.X, r.Y, r.Width, r.Height);
    // "xMidYMid slice" fills the frame and may be cut off; a missing value or "meet" fits the
    // whole picture in.
    rahmen.Fit = lage == u"none"            ? Szenen::ImageFit::Stretch
                 : lage.ends_with(u"slice") ? Szenen::ImageFit::Cover
                                            : Szenen::ImageFit::Contain;
    // Mirrors the picture about the middle of its own frame, which stays in place. With Y = 20 and
    // Height = 100 the offset is 140, so 20 and 120 change places.
    flaeche_.Save().ConcatMatrix(1, 0, 0, -1, 0, 2 * r.Y + r.Height);
    flaeche_.DrawImage(eintrag->second, rahmen).Restore();
}

} // namespace Tervan::Global::Svg
