#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace Tervan::Global::Css {

/// An element as selectors see it. Names, ids and classes compare by unit.
class ICssElement {
public:
    virtual std::u16string_view Name() const = 0;
    virtual std::optional<std::u16string_view> Id() const = 0;
    virtual std::span<const std::u16string_view> Classes() const = 0;
    virtual std::optional<std::u16string_view> Attribute(std::u16string_view name) const = 0;

    virtual const ICssElement* Parent() const = 0;
    /// Null for the first child and for the root.
    virtual const ICssElement* CssPreviousSibling() const = 0;
    /// Counted from 1. The root is the first and the last of its kind.
    virtual int64_t CssPosition(bool fromEnd) const = 0;

protected:
    ~ICssElement() = default;
};

} // namespace Tervan::Global::Css
