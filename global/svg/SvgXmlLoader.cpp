/*
 * Reads SVG bytes into a tree of elements. Load decodes the data and ReadDocument walks the XML
 * nodes, handing starts, ends and texts to Beginne, Beende and LiesText, with a stack of open
 * elements giving each new node its parent. Elements and lists are placed in the document's own
 * memory and names and values are views, so they are valid as long as the document lives. Foreign
 * elements are dropped except inside foreignObject.
 */
#include "global/svg/SvgXmlLoader.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Unicode.h"

namespace Tervan::Global::Svg {

namespace {

constexpr std::u16string_view SvgNamensraum = u"http://www.w3.org/2000/svg";

} // namespace

// Elements ----------------------------------------------------------------------

std::optional<std::u16string_view> SvgElement::Attribute(std::u16string_view name) const {
    // The binary search depends on ReadAttributes having sorted the list by name.
    const auto fund = std::ranges::lower_bound(attribute_, name, {}, &Attribut::Name);
    return fund != attribute_.end() && fund->Name == name ? std::optional(fund->Wert) : std::nullopt;
}

std::u16string SvgElement::Text() const {
    std::u16string text(text_);
    // Goes one level deep: for "ab<tspan>c</tspan>" the result is "ab".
    for (const SvgElement* kind = erstes_; kind; kind = kind->naechstes_)
        text += kind->text_;
    return text;
}

// Loading -------------------------------------------------------------------------

std::unique_ptr<const SvgDocument> SvgXmlLoader::Load(std::span<const uint8_t> data,
                                                      const SvgLimits& limits) {
    if (data.empty())
        throw InvalidDataException(u"SVG: die Daten sind leer.");
    auto dokument = std::make_unique<SvgDocument>();
    try {
        // A negative limit counts as zero.
        const auto hoechstens = static_cast<size_t>(std::max<int64_t>(limits.MaxCharacters, 0));
        // Spares decoding data that must be too long: with a limit of 40, 164 bytes give 41 and
        // are refused at once, while 163 are decoded and counted.
        if (data.size() / 4 <= hoechstens) // no character takes more bytes
            dokument->Text = XmlText(data);
        // Thrown inside the try block so that it is reported in the same way as malformed XML.
        if (data.size() / 4 > hoechstens || dokument->Text.size() > hoechstens)
            throw XmlException(u"Die Datei hat zu viele Zeichen.", hoechstens);
        SvgXmlLoader(*dokument, limits).ReadDocument();
    } catch (const XmlException& fehler) {
        throw InvalidDataException(u"SVG: die Datei liess sich nicht lesen (XmlException).",
                                   std::current_exception());
    }
    // Happens when the outermost element is foreign, as it is skipped with all its content.
    if (!dokument->Root)
        throw InvalidDataException(u"SVG: die Datei enthaelt kein 'svg'-Element.");
    return dokument;
}

void SvgXmlLoader::ReadDocument() {
    // The reader shares the document's text and memory, so what it hands out may be kept in the
    // tree.
    XmlLeser leser(dokument_.Text, &dokument_.Speicher, Dokumenttyp::Uebergangen);
    while (const XmlKnoten* knoten = leser.Lies()) {
        switch (knoten->Art) {
        case XmlArt::Element:
            if (fremdeTiefe_ > 0)
                fremdeTiefe_ += !knoten->IstLeer;
            else
                Beginne(*knoten);
            break;
        case XmlArt::EndElement:
            if (fremdeTiefe_ > 0)
                fremdeTiefe_--;
            else
                Beende();
            break;
        default:
            // Text outside the root is ignored.
            if (fremdeTiefe_ == 0 && !offen_.empty())
                LiesText(knoten->Wert, knoten->Art == XmlArt::Leerraum);
        }
    }
}

void SvgXmlLoader::Beginne(const XmlKnoten& knoten) {
    // Comes first, so that pending text becomes a node ahead of this element and under the same
    // parent.
    SchliesseText();
    // Elements without a namespace count as SVG. Skipped ones return before the limits and are not
    // counted.
    if (!knoten.Ns.empty() && knoten.Ns != SvgNamensraum && fremdinhalt_ == 0) {
        fremdeTiefe_ = !knoten.IstLeer;
        return;
    }
    if (++elemente_ > limits_.MaxElements)
        throw InvalidDataException(Verbinde(u"SVG: die Datei hat mehr als ", limits_.MaxElements,
                                            u" Elemente — das ueberschreitet die Grenze."));
    if (offen_.size() >= static_cast<size_t>(std::max(limits_.MaxDepth, 0)))
        throw InvalidDataException(Verbinde(u"SVG: die Elemente sind tiefer als ", limits_.MaxDepth,
                                            u" geschachtelt — das ueberschreitet die Grenze."));
    if (!dokument_.Root && knoten.Name != u"svg")
        throw InvalidDataException(
            Verbinde(u"SVG: das Wurzelelement heisst '", knoten.Name, u"', erwartet wird 'svg'."));

    SvgElement& element = Neu(knoten.Name);
    element.attribute_ = ReadAttributes(knoten.Attribute);
    element.klassen_ = LiesKlassen(element.Attribute(u"class").value_or(u""));
    element.umfang_ = static_cast<int64_t>(knoten.Ende - knoten.Anfang);
    if (!dokument_.Root)
        dokument_.Root = &element;
    // An empty element gets no end node, so pushing it would leave it open.
    if (knoten.IstLeer)
        return;
    offen_.push_back(&element);
    // Counters instead of flags, because these elements may be nested; Beende takes the same
    // amounts off again.
    fremdinhalt_ += element.name_ == u"foreignObject";
    texte_ += element.name_ == u"text";
}

void SvgXmlLoader::Beende() {
    SchliesseText();
    fremdinhalt_ -= offen_.back()->name_ == u"foreignObject";
    texte_ -= offen_.back()->name_ == u"text";
    offen_.pop_back();
}

// Texts ---------------------------------------------------------------------------

/// Comments may part a text; here it is one.
void SvgXmlLoader::LiesText(std::u16string_view text, bool leer) {
    // Whitespace with no text before it makes no node. Inside a text element it is noted for the
    // next node, elsewhere it is dropped.
    if (leer && stueck_.empty()) {
        leerraum_ = texte_ > 0;
        return;
    }
    // A text in one piece stays a view; copying starts with the second piece.
    if (stueck_.empty()) {
        stueck_ = text;
        return;
    }
    if (stuecke_.empty())
        stuecke_ = stueck_;
    stuecke_ += text;
}

void SvgXmlLoader::SchliesseText() {
    if (stueck_.empty())
        return;
    SvgElement& element = Neu(u"#text");
    if (!stuecke_.empty()) {
        // The joined text has to move into the document, as the buffer is reused for the next one.
        const std::span<const char16_t> kopie = Behalte(std::vector(stuecke_.begin(), stuecke_.end()));
        stueck_ = {kopie.data(), kopie.size()};
        stuecke_.clear();
    }
    // Emptying the view marks the text as closed, so a second call does nothing.
    element.text_ = std::exchange(stueck_, {});
    element.umfang_ = static_cast<int64_t>(element.text_.size());
}

// Memory --------------------------------------------------------------------------

SvgElement& SvgXmlLoader::Neu(std::u16string_view name) {
    static_assert(std::is_trivially_destructible_v<SvgElement>); // nobody will
    SvgElement& neues =
        *new (dokument_.Speicher.allocate(sizeof(SvgElement), alignof(SvgElement))) SvgElement;
    neues.name_ = name;
    // The flag goes to exactly one node, the next to be created.
    neues.leerraumDavor_ = std::exchange(leerraum_, false);
    if (offen_.empty())
        return neues;
    SvgElement& vater = *offen_.back();
    neues.vater_ = &vater;
    // Numbers start at 1 and include text nodes.
    neues.nummer_ = ++vater.kinder_;
    neues.voriges_ = vater.letztes_;
    (vater.letztes_ ? vater.letztes_->naechstes_ : vater.erstes_) = &neues;
    vater.letztes_ = &neues;
    return neues;
}

template <typename T>
std::span<const T> SvgXmlLoader::Behalte(const std::vector<T>& werte) {
    if (werte.empty())
        return {};
    T* platz = static_cast<T*>(dokument_.Speicher.allocate(werte.size() * sizeof(T), alignof(T)));
    std::ranges::copy(werte, platz);
    return {platz, werte.size()};
}

/// Of several with the same name, the first counts.
std::span<const SvgElement::Attribut> SvgXmlLoader::ReadAttributes(std::span<const XmlAttribut> attribute) {
    using Attribut = SvgElement::Attribut;
    // A reused work buffer; Behalte makes the lasting copy.
    attribute_.clear();
    for (const XmlAttribut& a : attribute)
        if (a.Ns != XmlnsNamensraum)
            attribute_.push_back({a.Name, a.Wert});
    // The sort must be stable: equal names stay in document order, and unique then keeps the
    // first. Namespaces aren't compared, so xlink:href and href compete here.
    std::ranges::stable_sort(attribute_, {}, &Attribut::Name);
    auto gleich = [](const Attribut& a, const Attribut& b) { return a.Name == b.Name; };
    attribute_.erase(std::unique(attribute_.begin(), attribute_.end(), gleich), attribute_.end());
    return Behalte(attribute_);
}

std::span<const std::u16string_view> SvgXmlLoader::LiesKlassen(std::u16string_view text) {
    klassen_.clear();
    // The loop's own step passes over the space that ended a word. " a  b " gives "a" and "b",
    // with the empty stretches filtered out below.
    for (size_t ort = 0; ort < text.size(); ort++) {
        const size_t anfang = ort;
        while (ort < text.size() && !IstWhiteSpace(text[ort]))
            ort++;
        if (ort > anfang)
            klassen_.push_back(text.substr(anfang, ort - anfang));
    }
    return Behalte(klassen_);
}

} // namespace Tervan::Global::Svg
