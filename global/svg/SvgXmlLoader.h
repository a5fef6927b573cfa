#pragma once

#include "basis/xml/Xml.h"
#include "global/svg/SvgElement.h"

#include <memory>

namespace Tervan::Global::Svg {

class SvgXmlLoader {
public:
    /// Whatever is wrong with the file, or beyond the limits, is an InvalidDataException.
    static std::unique_ptr<const SvgDocument> Load(std::span<const uint8_t> data, const SvgLimits& limits);

private:
    SvgXmlLoader(SvgDocument& dokument, const SvgLimits& limits) : dokument_(dokument), limits_(limits) {}

    void ReadDocument();
    void Beginne(const XmlKnoten& knoten);
    void Beende();
    void LiesText(std::u16string_view text, bool leer);
    void SchliesseText();
    SvgElement& Neu(std::u16string_view name);
    std::span<const SvgElement::Attribut> ReadAttributes(std::span<const XmlAttribut> attribute);
    std::span<const std::u16string_view> LiesKlassen(std::u16string_view text);
    template <typename T>
    std::span<const T> Behalte(const std::vector<T>& werte);

    SvgDocument& dokument_;
    const SvgLimits& limits_;
    std::vector<SvgElement*> offen_;
    int32_t elemente_ = 0;
    int32_t fremdeTiefe_ = 0;    // of elements that are passed over
    int32_t fremdinhalt_ = 0;    // how many "foreignObject" are open: anything may stand in them
    int32_t texte_ = 0;          // how many "text" are open
    bool leerraum_ = false;      // behind the last node in a "text"
    std::u16string_view stueck_; // a text so far …
    std::u16string stuecke_;     // … made of several pieces, if this isn't empty
    std::vector<SvgElement::Attribut> attribute_;
    std::vector<std::u16string_view> klassen_;
};

} // namespace Tervan::Global::Svg
