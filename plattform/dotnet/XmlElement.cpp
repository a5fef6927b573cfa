/*
 * Reads an XML file into a tree of elements that own their names, attributes, text and children,
 * and looks up values in it without regard to ASCII case. The lookups return views into the
 * element, so it must outlive them.
 */
#include "plattform/dotnet/XmlElement.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Textdatei.h"
#include "basis/text/Text.h"
#include "basis/xml/Xml.h"

namespace Tervan::Dotnet {

XmlElement XmlElement::Lies(std::u16string_view pfad) {
    constexpr size_t MaxTiefe = 1000; // all that goes through them is recursive
    const std::u16string text = TextVon(LiesDatei(pfad, 16 << 20));
    // The first entry is a placeholder that receives the root as its child, so closing an element
    // always finds a parent.
    std::vector<XmlElement> offen(1); // what stands around the node
    XmlLeser leser(text);
    while (const XmlKnoten* knoten = leser.Lies()) {
        if (knoten->Art == XmlArt::Element) {
            XmlElement element{.Name = std::u16string(knoten->Name)};
            for (const XmlAttribut& a : knoten->Attribute)
                element.Attribute.emplace_back(a.Name, a.Wert);
            // The placeholder counts, too: 1000 elements may stand in each other, and the next one
            // throws.
            if (offen.size() > MaxTiefe)
                throw Ausnahme(u"In der Projektdatei stehen zu viele Elemente ineinander.");
            offen.push_back(std::move(element));
        } else if (knoten->Art != XmlArt::EndElement) {
            offen.back().Text += knoten->Wert;
        }
        // An element without content is opened and closed in the same step.
        if (knoten->Art == XmlArt::EndElement || knoten->IstLeer) {
            XmlElement fertig = std::move(offen.back());
            offen.pop_back();
            offen.back().Kinder.push_back(std::move(fertig));
        }
    }
    return std::move(offen.front().Kinder.at(0)); // the reader makes sure that there is a root
}

std::u16string_view XmlElement::Attribut(std::u16string_view name) const {
    for (const auto& [attribut, wert] : Attribute)
        if (Gleich(attribut, name, GrossKlein::EgalAscii))
            return wert;
    return {};
}

// An attribute wins over a child element of the same name. Only a missing one gives a view with a
// null pointer; an empty one points to its string.
std::u16string_view XmlElement::Merkmal(std::u16string_view name) const {
    if (const std::u16string_view wert = Attribut(name); wert.data()) // an empty one counts, too
        return wert;
    for (const XmlElement& kind : Kinder)
        if (Gleich(kind.Name, name, GrossKlein::EgalAscii))
            return Trimme(kind.Text);
    return {};
}

} // namespace Tervan::Dotnet
