#pragma once

#include "basis/fehler/Ausnahme.h"
#include "plattform/win32/Win32.h"

#include <variant>

/// How a program shows its windows to screen readers and test tools, under the names of UI Automation: the
/// interfaces that its elements implement, their numbers, and the calls by which it tells of changes. A
/// Barrieredienst takes all of it to the desktop's accessibility bus.
///
/// Elements are asked on another thread than that of the windows.
namespace Tervan::Uia {

using Win32::HWND;

/// What a property or an attribute says; equal only when the types are, too.
using Variante = std::variant<std::monostate, int32_t, double, bool, std::u16string, Ref<Objekt>>;

struct UiaRect {
    double left = 0, top = 0, width = 0, height = 0;
    bool operator==(const UiaRect&) const = default;
};
struct UiaPoint {
    double x = 0, y = 0;
    bool operator==(const UiaPoint&) const = default;
};

// Failures ----------------------------------------------------------------------------

constexpr uint32_t E_INVALIDARG = 0x80070057, UIA_E_ELEMENTNOTENABLED = 0x80040200,
                   UIA_E_ELEMENTNOTAVAILABLE = 0x80040201, UIA_E_INVALIDOPERATION = 0x80131509;

/// Raised by the calls of elements. Other programs learn the number alone.
class UiaException : public Ausnahme {
public:
    UiaException(uint32_t hresult, std::u16string nachricht)
        : Ausnahme(std::move(nachricht)), hresult_(hresult) {}
    uint32_t Hresult() const { return hresult_; }
    const char* Typname() const noexcept override { return "UiaException"; }

private:
    uint32_t hresult_;
};

// Elements ----------------------------------------------------------------------------

/// An element of a window. What it can do besides, GetPatternProvider gives as one of the interfaces below.
class IRawElementProviderSimple : public Objekt {
public:
    /// Null when the element doesn't have it now.
    virtual Objekt* GetPatternProvider(int32_t muster) = 0;
    virtual Variante GetPropertyValue(int32_t eigenschaft) = 0;
};

enum NavigateDirection {
    NavigateDirection_Parent,
    NavigateDirection_NextSibling,
    NavigateDirection_PreviousSibling,
    NavigateDirection_FirstChild,
    NavigateDirection_LastChild,
};
constexpr int32_t UiaAppendRuntimeId = 3;

using Element = Ref<IRawElementProviderSimple>;

class IRawElementProviderFragment {
public:
    virtual Element Navigate(int32_t richtung) = 0;
    /// UiaAppendRuntimeId and a number of its own; nothing for the root, which its window tells apart.
    virtual std::vector<int32_t> GetRuntimeId() = 0;
    /// On the screen. Empty for the root, whose window is known.
    virtual UiaRect GetBoundingRectangle() = 0;
    virtual void SetFocus() = 0;
    virtual Element GetFragmentRoot() = 0;

protected:
    ~IRawElementProviderFragment() = default;
};

/// The root of a window has it besides.
class IRawElementProviderFragmentRoot {
public:
    virtual Element ElementProviderFromPoint(double x, double y) = 0;
    virtual Element GetFocus() = 0;

protected:
    ~IRawElementProviderFragmentRoot() = default;
};

// Patterns ----------------------------------------------------------------------------

class IUiaInvoke {
public:
    virtual void Invoke() = 0;

protected:
    ~IUiaInvoke() = default;
};

enum { ToggleState_Off, ToggleState_On, ToggleState_Indeterminate };
class IUiaToggle {
public:
    virtual void Toggle() = 0;
    virtual int32_t GetToggleState() = 0;

protected:
    ~IUiaToggle() = default;
};

enum {
    ExpandCollapseState_Collapsed,
    ExpandCollapseState_Expanded,
    ExpandCollapseState_PartiallyExpanded,
    ExpandCollapseState_LeafNode,
};
class IUiaExpandCollapse {
public:
    virtual void Expand() = 0;
    virtual void Collapse() = 0;
    virtual int32_t GetExpandCollapseState() = 0;

protected:
    ~IUiaExpandCollapse() = default;
};

class IUiaSelection {
public:
    virtual std::vector<Element> GetSelection() = 0;
    virtual bool GetCanSelectMultiple() = 0;
    virtual bool GetIsSelectionRequired() = 0;

protected:
    ~IUiaSelection() = default;
};

class IUiaSelectionItem {
public:
    virtual void Select() = 0;
    virtual void AddToSelection() = 0;
    virtual void RemoveFromSelection() = 0;
    virtual bool GetIsSelected() = 0;
    virtual Element GetSelectionContainer() = 0;

protected:
    ~IUiaSelectionItem() = default;
};

/// An element can have a text and a range, so the names differ.
class IUiaValue {
public:
    virtual void SetValueText(std::u16string_view text) = 0;
    virtual std::u16string GetValueText() = 0;
    virtual bool GetIsTextReadOnly() = 0;

protected:
    ~IUiaValue() = default;
};

class IUiaRangeValue {
public:
    virtual void SetValue(double wert) = 0;
    virtual double GetValue() = 0;
    virtual bool GetIsReadOnly() = 0;
    virtual double GetMaximum() = 0;
    virtual double GetMinimum() = 0;
    virtual double GetLargeChange() = 0;
    virtual double GetSmallChange() = 0;

protected:
    ~IUiaRangeValue() = default;
};

class IUiaScroll {
public:
    virtual void Scroll(int32_t waagrecht, int32_t senkrecht) = 0;
    virtual void SetScrollPercent(double waagrecht, double senkrecht) = 0;
    virtual double GetHorizontalScrollPercent() = 0;
    virtual double GetVerticalScrollPercent() = 0;
    virtual double GetHorizontalViewSize() = 0;
    virtual double GetVerticalViewSize() = 0;
    virtual bool GetHorizontallyScrollable() = 0;
    virtual bool GetVerticallyScrollable() = 0;

protected:
    ~IUiaScroll() = default;
};

class IUiaScrollItem {
public:
    virtual void ScrollIntoView() = 0;

protected:
    ~IUiaScrollItem() = default;
};

class IUiaTransform {
public:
    /// To a point of the screen.
    virtual void Move(double x, double y) = 0;
    virtual void Resize(double breite, double hoehe) = 0;
    virtual void Rotate(double grad) = 0;
    virtual bool GetCanMove() = 0;
    virtual bool GetCanResize() = 0;
    virtual bool GetCanRotate() = 0;

protected:
    ~IUiaTransform() = default;
};

class IUiaGrid {
public:
    virtual Element GetItem(int32_t zeile, int32_t spalte) = 0;
    virtual int32_t GetRowCount() = 0;
    virtual int32_t GetColumnCount() = 0;

protected:
    ~IUiaGrid() = default;
};

class IUiaGridItem {
public:
    virtual int32_t GetRow() = 0;
    virtual int32_t GetColumn() = 0;
    virtual int32_t GetRowSpan() = 0;
    virtual int32_t GetColumnSpan() = 0;
    virtual Element GetContainingGrid() = 0;

protected:
    ~IUiaGridItem() = default;
};

enum { RowOrColumnMajor_RowMajor };
class IUiaTable {
public:
    virtual std::vector<Element> GetRowHeaders() = 0;
    virtual std::vector<Element> GetColumnHeaders() = 0;
    virtual int32_t GetRowOrColumnMajor() = 0;

protected:
    ~IUiaTable() = default;
};

class IUiaTableItem {
public:
    virtual std::vector<Element> GetRowHeaderItems() = 0;
    virtual std::vector<Element> GetColumnHeaderItems() = 0;

protected:
    ~IUiaTableItem() = default;
};

// Texts -------------------------------------------------------------------------------

enum TextUnit {
    TextUnit_Character,
    TextUnit_Format,
    TextUnit_Word,
    TextUnit_Line,
    TextUnit_Paragraph,
    TextUnit_Page,
    TextUnit_Document,
};
enum TextPatternRangeEndpoint { TextPatternRangeEndpoint_Start, TextPatternRangeEndpoint_End };

/// A part of a text, from one place to another.
class IUiaTextRange : public Objekt {
public:
    using Bereich = Ref<IUiaTextRange>;

    virtual Bereich Clone() = 0;
    virtual bool Compare(const IUiaTextRange& anderer) = 0;
    /// Negative, 0 or positive.
    virtual int32_t CompareEndpoints(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) = 0;
    virtual void ExpandToEnclosingUnit(int32_t einheit) = 0;
    /// Null when there is none.
    virtual Bereich FindAttribute(int32_t attribut, const Variante& wert, bool rueckwaerts) = 0;
    virtual Bereich FindText(std::u16string_view text, bool rueckwaerts, bool grossKleinEgal) = 0;
    virtual Variante GetAttributeValue(int32_t attribut) = 0;
    virtual std::vector<UiaRect> GetBoundingRectangles() = 0;
    virtual Element GetEnclosingElement() = 0;
    /// -1: all of it.
    virtual std::u16string GetText(int32_t hoechstens) = 0;
    /// Answers how many units it has moved.
    virtual int32_t Move(int32_t einheit, int32_t anzahl) = 0;
    virtual int32_t MoveEndpointByUnit(int32_t ende, int32_t einheit, int32_t anzahl) = 0;
    virtual void MoveEndpointByRange(int32_t eigener, const IUiaTextRange& anderer, int32_t dessen) = 0;
    virtual void Select() = 0;
    virtual void AddToSelection() = 0;
    virtual void RemoveFromSelection() = 0;
    virtual void ScrollIntoView(bool obenAn) = 0;
    virtual std::vector<Element> GetChildren() = 0;

    // The accessibility bus names places by numbers. These count UTF-16 units.
    virtual int32_t Anfang() const = 0;
    virtual int32_t Ende() const = 0;
    virtual void Lege(int32_t anfang, int32_t ende) = 0;
};
using Textbereich = IUiaTextRange::Bereich;

enum { SupportedTextSelection_Single = 1 };
class IUiaText {
public:
    virtual std::vector<Textbereich> GetTextSelection() = 0;
    virtual std::vector<Textbereich> GetVisibleRanges() = 0;
    virtual Textbereich RangeFromChild(const Element& kind) = 0;
    /// An empty one where the caret stands, whatever the point.
    virtual Textbereich RangeFromPoint(UiaPoint punkt) = 0;
    virtual Textbereich GetDocumentRange() = 0;
    virtual int32_t GetSupportedTextSelection() = 0;

protected:
    ~IUiaText() = default;
};

// Numbers -----------------------------------------------------------------------------

enum Muster : int32_t {
    UIA_InvokePatternId = 10000,
    UIA_SelectionPatternId = 10001,
    UIA_ValuePatternId = 10002,
    UIA_RangeValuePatternId = 10003,
    UIA_ScrollPatternId = 10004,
    UIA_ExpandCollapsePatternId = 10005,
    UIA_GridPatternId = 10006,
    UIA_GridItemPatternId = 10007,
    UIA_SelectionItemPatternId = 10010,
    UIA_TablePatternId = 10012,
    UIA_TableItemPatternId = 10013,
    UIA_TextPatternId = 10014,
    UIA_TogglePatternId = 10015,
    UIA_TransformPatternId = 10016,
    UIA_ScrollItemPatternId = 10017,
};

enum Ereignisart : int32_t {
    UIA_AutomationFocusChangedEventId = 20005,
    UIA_SelectionItem_ElementSelectedEventId = 20012,
    UIA_Text_TextSelectionChangedEventId = 20014,
    UIA_Text_TextChangedEventId = 20015,
    UIA_LiveRegionChangedEventId = 20024,
};

enum Eigenschaft : int32_t {
    UIA_ControlTypePropertyId = 30003,
    UIA_LocalizedControlTypePropertyId = 30004,
    UIA_NamePropertyId = 30005,
    UIA_HasKeyboardFocusPropertyId = 30008,
    UIA_IsKeyboardFocusablePropertyId = 30009,
    UIA_IsEnabledPropertyId = 30010,
    UIA_AutomationIdPropertyId = 30011,
    UIA_ClassNamePropertyId = 30012,
    UIA_HelpTextPropertyId = 30013,
    UIA_IsControlElementPropertyId = 30016,
    UIA_IsContentElementPropertyId = 30017,
    UIA_IsPasswordPropertyId = 30019,
    UIA_IsOffscreenPropertyId = 30022,
    UIA_OrientationPropertyId = 30023,
    UIA_FrameworkIdPropertyId = 30024,
    UIA_ValueValuePropertyId = 30045,
    UIA_RangeValueValuePropertyId = 30047,
    UIA_ExpandCollapseExpandCollapseStatePropertyId = 30070,
    UIA_SelectionItemIsSelectedPropertyId = 30079,
    UIA_ToggleToggleStatePropertyId = 30086,
    /// What no property of its own tells: a role, such as "switch", and "multiline=true;modal=true".
    UIA_AriaRolePropertyId = 30101,
    UIA_AriaPropertiesPropertyId = 30102,
    UIA_LiveSettingPropertyId = 30135,
    UIA_PositionInSetPropertyId = 30152,
    UIA_SizeOfSetPropertyId = 30153,
    UIA_LevelPropertyId = 30154,
    UIA_FullDescriptionPropertyId = 30159,
    UIA_IsDialogPropertyId = 30174,
};

enum Attribut : int32_t {
    UIA_BackgroundColorAttributeId = 40001,
    UIA_CultureAttributeId = 40004,
    UIA_FontNameAttributeId = 40005,
    UIA_FontSizeAttributeId = 40006,
    UIA_FontWeightAttributeId = 40007,
    UIA_ForegroundColorAttributeId = 40008,
    UIA_IsItalicAttributeId = 40014,
    UIA_IsSubscriptAttributeId = 40016,
    UIA_IsSuperscriptAttributeId = 40017,
    UIA_StrikethroughStyleAttributeId = 40026,
    UIA_UnderlineStyleAttributeId = 40030,
};

enum Steuerelementart : int32_t {
    UIA_ButtonControlTypeId = 50000,
    UIA_CalendarControlTypeId = 50001,
    UIA_CheckBoxControlTypeId = 50002,
    UIA_ComboBoxControlTypeId = 50003,
    UIA_EditControlTypeId = 50004,
    UIA_HyperlinkControlTypeId = 50005,
    UIA_ImageControlTypeId = 50006,
    UIA_ListItemControlTypeId = 50007,
    UIA_ListControlTypeId = 50008,
    UIA_MenuControlTypeId = 50009,
    UIA_MenuBarControlTypeId = 50010,
    UIA_MenuItemControlTypeId = 50011,
    UIA_ProgressBarControlTypeId = 50012,
    UIA_RadioButtonControlTypeId = 50013,
    UIA_ScrollBarControlTypeId = 50014,
    UIA_SliderControlTypeId = 50015,
    UIA_SpinnerControlTypeId = 50016,
    UIA_StatusBarControlTypeId = 50017,
    UIA_TabControlTypeId = 50018,
    UIA_TabItemControlTypeId = 50019,
    UIA_TextControlTypeId = 50020,
    UIA_ToolBarControlTypeId = 50021,
    UIA_ToolTipControlTypeId = 50022,
    UIA_TreeControlTypeId = 50023,
    UIA_TreeItemControlTypeId = 50024,
    UIA_CustomControlTypeId = 50025,
    UIA_GroupControlTypeId = 50026,
    UIA_ThumbControlTypeId = 50027,
    UIA_DataGridControlTypeId = 50028,
    UIA_DataItemControlTypeId = 50029,
    UIA_SplitButtonControlTypeId = 50031,
    UIA_WindowControlTypeId = 50032,
    UIA_PaneControlTypeId = 50033,
    UIA_HeaderItemControlTypeId = 50035,
    UIA_SeparatorControlTypeId = 50038,
};

enum { OrientationType_None, OrientationType_Horizontal, OrientationType_Vertical };

// Calls, on the thread of the windows ---------------------------------------------------

/// In lParam of the WM_GETOBJECT that asks a window for its root.
constexpr int32_t UiaRootObjectId = -25;
/// In its place: nobody asks any more. The window may forget its elements until it is asked for the root
/// again.
constexpr int32_t UiaNobodyId = -26;

/// The answer to that message. Without a root, the window has none any more.
intptr_t UiaReturnRawElementProvider(HWND hwnd, uintptr_t wParam, intptr_t lParam, Element wurzel);
/// Whether anybody wants to hear of changes. From any thread.
bool UiaClientsAreListening();
void UiaRaiseAutomationEvent(Element element, int32_t ereignis);
void UiaRaiseAutomationPropertyChangedEvent(Element element, int32_t eigenschaft, Variante vorher,
                                            Variante jetzt);

enum { StructureChangeType_ChildRemoved = 1, StructureChangeType_ChildrenInvalidated = 2 };
/// The element is the parent; a removed child is told by its runtime id.
void UiaRaiseStructureChangedEvent(Element element, int32_t art, std::vector<int32_t> id);

constexpr int32_t NotificationKind_Other = 4;
enum { NotificationProcessing_ImportantMostRecent = 1, NotificationProcessing_All = 2 };
void UiaRaiseNotificationEvent(Element element, int32_t art, int32_t dringlichkeit, std::u16string text,
                               std::u16string vorgang);

/// The two answers of GetAttributeValue that are no values: several at once, and nothing to tell.
const Ref<Objekt>& UiaGetReservedMixedAttributeValue();
const Ref<Objekt>& UiaGetReservedNotSupportedValue();

} // namespace Tervan::Uia
