#pragma once

#include "ui/core/automation/AutomationArten.h"
#include "ui/media/Color.h"
#include "ui/media/Rect.h"

namespace Tervan::UI {
class UIElement;
}

/// What the peers of controls offer to assistive programs, one interface for each pattern. Actions that can't
/// be carried out raise an InvalidOperationException whose message is read out.
namespace Tervan::UI::Automation::Provider {

class IInvokeProvider {
public:
    virtual void Invoke() = 0;

protected:
    ~IInvokeProvider() = default;
};

class IToggleProvider {
public:
    virtual Automation::ToggleState ToggleState() const = 0;
    virtual void Toggle() = 0;

protected:
    ~IToggleProvider() = default;
};

class IExpandCollapseProvider {
public:
    virtual Automation::ExpandCollapseState ExpandCollapseState() const = 0;
    virtual void Expand() = 0;
    virtual void Collapse() = 0;

protected:
    ~IExpandCollapseProvider() = default;
};

class ISelectionProvider {
public:
    virtual bool CanSelectMultiple() const = 0;
    virtual bool IsSelectionRequired() const = 0;
    virtual std::vector<UIElement*> GetSelection() const = 0;

protected:
    ~ISelectionProvider() = default;
};

/// Whether the item is selected is said by its peer's state.
class ISelectionItemProvider {
public:
    /// The element that holds the selection, or null.
    virtual UIElement* SelectionContainer() const = 0;
    virtual void Select() = 0;
    virtual void AddToSelection() = 0;
    virtual void RemoveFromSelection() = 0;

protected:
    ~ISelectionItemProvider() = default;
};

/// A value as text. Many peers have a range, too, so the names differ from those there.
class IValueProvider {
public:
    virtual std::u16string ValueText() const = 0;
    virtual bool IsTextReadOnly() const = 0;
    virtual void SetValueText(std::u16string_view text) = 0;

protected:
    ~IValueProvider() = default;
};

class IRangeValueProvider {
public:
    virtual double Value() const = 0;
    virtual double Minimum() const = 0;
    virtual double Maximum() const = 0;
    virtual double SmallChange() const = 0;
    virtual double LargeChange() const = 0;
    virtual bool IsReadOnly() const = 0;
    virtual void SetValue(double wert) = 0;

protected:
    ~IRangeValueProvider() = default;
};

/// In percent; -1 means no scrolling along this axis as an answer, and no change as a demand.
class IScrollProvider {
public:
    virtual double HorizontalScrollPercent() const = 0;
    virtual double VerticalScrollPercent() const = 0;
    virtual double HorizontalViewSize() const = 0;
    virtual double VerticalViewSize() const = 0;
    virtual bool HorizontallyScrollable() const = 0;
    virtual bool VerticallyScrollable() const = 0;
    virtual void Scroll(ScrollAmount waagrecht, ScrollAmount senkrecht) = 0;
    virtual void SetScrollPercent(double waagrecht, double senkrecht) = 0;

protected:
    ~IScrollProvider() = default;
};

class IScrollItemProvider {
public:
    virtual void ScrollIntoView() = 0;

protected:
    ~IScrollItemProvider() = default;
};

class IGridProvider {
public:
    virtual int32_t RowCount() const = 0;
    virtual int32_t ColumnCount() const = 0;

protected:
    ~IGridProvider() = default;
};

class IGridItemProvider {
public:
    virtual int32_t Row() const = 0;
    virtual int32_t Column() const = 0;
    virtual UIElement* ContainingGrid() const = 0;

protected:
    ~IGridItemProvider() = default;
};

/// All offsets count UTF-16 units.
class ITextProvider {
public:
    virtual int32_t TextLength() const = 0;
    virtual int32_t SelectionStart() const = 0;
    virtual int32_t SelectionLength() const = 0;
    virtual int32_t CaretIndex() const = 0;
    virtual void Select(int32_t start, int32_t laenge) = 0;
    /// In the element's own coordinates; empty for what isn't shown.
    virtual Media::Rect GetCharacterBounds(int32_t index) const = 0;

protected:
    ~ITextProvider() = default;
};

/// A part of a text.
struct Textspanne {
    int32_t Anfang = 0, Ende = 0;
    TERVAN_VERBUND(Textspanne, Anfang, Ende)
};

/// How a part of a text looks.
struct TextAttribute {
    std::u16string Schriftart;
    double Schriftgroesse = 0;
    int32_t Schriftgewicht = 0;
    bool Kursiv = false;
    uint8_t Linien = 0;     // 1: underlined, 2: struck through
    uint8_t Grundlinie = 0; // 1: raised, 2: lowered
    std::optional<Media::Color> Vordergrund, Hintergrund;
    TERVAN_VERBUND(TextAttribute, Schriftart, Schriftgroesse, Schriftgewicht, Kursiv, Linien, Grundlinie,
                   Vordergrund, Hintergrund)
};

/// What a text provider may know besides. Each answer is for the part in which the offset lies.
class ITextAttributeProvider {
public:
    /// `lauf` becomes the part that looks alike.
    virtual TextAttribute GetAttributes(int32_t index, Textspanne& lauf) const = 0;
    virtual Textspanne GetLine(int32_t index) const = 0;
    virtual Textspanne GetParagraph(int32_t index) const = 0;

protected:
    ~ITextAttributeProvider() = default;
};

class ITransformProvider {
public:
    /// To a point of the window.
    virtual void Move(double x, double y) = 0;

protected:
    ~ITransformProvider() = default;
};

/// The pattern for which each interface is asked.
template <typename Anbieter>
constexpr PatternInterface MusterVon = PatternInterface();
template <>
inline constexpr auto MusterVon<IInvokeProvider> = PatternInterface::Invoke;
template <>
inline constexpr auto MusterVon<IToggleProvider> = PatternInterface::Toggle;
template <>
inline constexpr auto MusterVon<IExpandCollapseProvider> = PatternInterface::ExpandCollapse;
template <>
inline constexpr auto MusterVon<ISelectionProvider> = PatternInterface::Selection;
template <>
inline constexpr auto MusterVon<ISelectionItemProvider> = PatternInterface::SelectionItem;
template <>
inline constexpr auto MusterVon<IValueProvider> = PatternInterface::Value;
template <>
inline constexpr auto MusterVon<IRangeValueProvider> = PatternInterface::RangeValue;
template <>
inline constexpr auto MusterVon<IScrollProvider> = PatternInterface::Scroll;
template <>
inline constexpr auto MusterVon<IScrollItemProvider> = PatternInterface::ScrollItem;
template <>
inline constexpr auto MusterVon<IGridProvider> = PatternInterface::Grid;
template <>
inline constexpr auto MusterVon<IGridItemProvider> = PatternInterface::GridItem;
template <>
inline constexpr auto MusterVon<ITextProvider> = PatternInterface::Text;
template <>
inline constexpr auto MusterVon<ITransformProvider> = PatternInterface::Transform;

} // namespace Tervan::UI::Automation::Provider
