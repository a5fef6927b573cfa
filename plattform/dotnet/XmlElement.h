#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Dotnet {

/// An element of a project file with all that stands in it.
struct XmlElement {
    std::u16string Name;
    std::vector<std::pair<std::u16string, std::u16string>> Attribute;
    std::u16string Text; // its own, without that of its children
    std::vector<XmlElement> Kinder;

    /// Fails with an XmlException, or for files that can't be read.
    static XmlElement Lies(std::u16string_view pfad);

    /// Empty when there is none.
    std::u16string_view Attribut(std::u16string_view name) const;
    /// An attribute, or a child that says the same; empty when there is neither.
    std::u16string_view Merkmal(std::u16string_view name) const;
};

} // namespace Tervan::Dotnet
