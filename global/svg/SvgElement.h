#pragma once

#include "global/css/ICssElement.h"

#include <memory_resource>
#include <string>

namespace Tervan::Global::Svg {

/// What a drawing may take at most.
struct SvgLimits {
    int64_t MaxCharacters = 64 << 20; ///< of the file
    int32_t MaxDepth = 100;
    int32_t MaxElements = 100'000;
    int32_t MaxPathSegments = 200'000; ///< of one path
    int32_t MaxUseDepth = 10;
    int32_t MaxDrawnElements = 200'000; ///< each counts as often as it is used
    int32_t MaxDrawnSegments = 2'000'000;
};

/// A node of an SVG file: an element, or a text whose name is "#text". It belongs to its document.
class SvgElement final : public Css::ICssElement {
public:
    struct Attribut {
        std::u16string_view Name, Wert;
    };

    std::u16string_view Name() const override { return name_; }
    std::optional<std::u16string_view> Id() const override { return Attribute(u"id"); }
    std::span<const std::u16string_view> Classes() const override { return klassen_; }
    std::optional<std::u16string_view> Attribute(std::u16string_view name) const override;
    /// By name. Prefixes are gone; "href" stands for the one of XLink, too.
    std::span<const Attribut> Attributes() const { return attribute_; }

    const SvgElement* Parent() const override { return vater_; }
    const SvgElement* FirstChild() const { return erstes_; }
    const SvgElement* Next() const { return naechstes_; }
    const SvgElement* CssPreviousSibling() const override { return voriges_; }
    int64_t CssPosition(bool fromEnd) const override {
        return !vater_ ? 1 : fromEnd ? vater_->kinder_ - nummer_ + 1 : nummer_;
    }

    bool IsText() const { return name_ == u"#text"; }
    /// Of a text, what it says; of an element, all texts that stand directly in it.
    std::u16string Text() const;
    /// Whether nothing but white space parts the node from what stands before it inside a `text` element.
    bool LeerraumDavor() const { return leerraumDavor_; }
    /// How much of the file it takes, without its children.
    int64_t Umfang() const { return umfang_; }

private:
    friend class SvgXmlLoader;

    std::u16string_view name_, text_;
    std::span<const Attribut> attribute_;
    std::span<const std::u16string_view> klassen_;
    SvgElement *vater_ = nullptr, *erstes_ = nullptr, *letztes_ = nullptr, *voriges_ = nullptr,
               *naechstes_ = nullptr;
    int64_t umfang_ = 0;
    int32_t nummer_ = 1, kinder_ = 0;
    bool leerraumDavor_ = false;
};

/// A file, read. The elements refer to its text.
struct SvgDocument {
    SvgDocument() = default;
    SvgDocument(const SvgDocument&) = delete;
    SvgDocument& operator=(const SvgDocument&) = delete;

    std::u16string Text;
    std::pmr::monotonic_buffer_resource Speicher;
    const SvgElement* Root = nullptr;
};

} // namespace Tervan::Global::Svg
