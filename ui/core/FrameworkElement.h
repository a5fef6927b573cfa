#pragma once

#include "ui/core/FlowDirection.h"
#include "ui/core/Thickness.h"
#include "ui/core/UIElement.h"

namespace Tervan::UI {

class ResourceDictionary;
class StilZustand;
class Style;
class Theme;
template <typename T>
class RessourcenSchluessel;

enum class HorizontalAlignment : uint8_t { Left, Center, Right, Stretch };
TERVAN_AUFZAEHLUNG(HorizontalAlignment, Left, Center, Right, Stretch)

enum class VerticalAlignment : uint8_t { Top, Center, Bottom, Stretch };
TERVAN_AUFZAEHLUNG(VerticalAlignment, Top, Center, Bottom, Stretch)

/// FlowDirection as a question with three answers.
enum class RightToLeft : uint8_t { No, Yes, Inherit };
TERVAN_AUFZAEHLUNG(RightToLeft, No, Yes, Inherit)

/// Asks the scrolling elements around `Ziel` to show a part of it.
class RequestBringIntoViewEventArgs;

/// Base of every control, panel and layer: size and alignment, name, resources,
/// style and theme.
///
/// Subclasses lay out their content in MeasureOverride and ArrangeOverride; margin,
/// explicit sizes and alignment are dealt with around them.
class FrameworkElement : public UIElement {
    TERVAN_KLASSE(FrameworkElement, UIElement, u"Tervan.UI")

public:
    ~FrameworkElement() override;

    // Size and place ------------------------------------------------------------------

    /// NaN: as large as the content wants.
    TERVAN_EIGENSCHAFT(double, Width)
    TERVAN_EIGENSCHAFT(double, Height)
    TERVAN_EIGENSCHAFT(double, MinWidth)
    TERVAN_EIGENSCHAFT(double, MinHeight)
    TERVAN_EIGENSCHAFT(double, MaxWidth)
    TERVAN_EIGENSCHAFT(double, MaxHeight)
    TERVAN_EIGENSCHAFT(Thickness, Margin)
    TERVAN_EIGENSCHAFT(UI::HorizontalAlignment, HorizontalAlignment)
    TERVAN_EIGENSCHAFT(UI::VerticalAlignment, VerticalAlignment)

    double ActualWidth() const { return Lage().Width; }
    double ActualHeight() const { return Lage().Height; }

    static const RoutedEvent<RequestBringIntoViewEventArgs> RequestBringIntoViewEvent;
    /// Asks the scrolling elements around this one to show it, or a part of it in own coordinates.
    void BringIntoView() { BringIntoView({0, 0, ActualWidth(), ActualHeight()}); }
    void BringIntoView(const Rect& bereich);

    // Direction of writing --------------------------------------------------------------

    static const TervanProperty<UI::FlowDirection> FlowDirectionProperty;
    UI::FlowDirection FlowDirection() const { return GetValue(FlowDirectionProperty); }
    /// MatchParent takes back what was set.
    void SetFlowDirection(UI::FlowDirection richtung);
    UI::RightToLeft RightToLeft() const;
    void SetRightToLeft(UI::RightToLeft wert);

    // Identity and data -------------------------------------------------------------------

    /// Letters, digits and "_", not beginning with a digit; or empty.
    TERVAN_EIGENSCHAFT(std::u16string, Name)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Tag)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, DataContext)
    /// The element of that name, from here down; does not look into other windows and user controls.
    FrameworkElement* FindName(std::u16string_view name);

    // Look ----------------------------------------------------------------------------------

    TERVAN_EIGENSCHAFT(Ref<UI::Style>, Style)
    TERVAN_EIGENSCHAFT(Ref<UI::Theme>, Theme)
    /// The element's own resources, made when first asked for.
    ResourceDictionary& Resources();
    /// Asks the element, its ancestors and at last its theme.
    template <typename T>
    std::optional<T> TryFindResource(const RessourcenSchluessel<T>& schluessel) const;

protected:
    // What kinds of elements decide ---------------------------------------------------------

    /// By default the children get all the room, one behind the other.
    virtual Size MeasureOverride(Size verfuegbar);
    virtual Size ArrangeOverride(Size endgueltig);

    /// For elements that lay out from right to left themselves, such as texts: they are not mirrored, and
    /// their children are placed from the right.
    virtual bool BleibtUngespiegelt() const { return false; }
    virtual void SchreibrichtungGeaendert() {}
    virtual void OnRessourcenGeaendert();
    virtual void OnThemeChanged(UI::Theme* alt, UI::Theme* neu);

    void Aufbau() override;
    Size MeasureCore(Size verfuegbar) final;
    void ArrangeCore(const Rect& endgueltig) final;
    bool DarstellungRechtsNachLinks() const override;

private:
    friend class Visual;
    static void VerweiseNachEinhaengen(Visual& v);

    Size inhalt_; // of the last measure, without margin
    Ref<ResourceDictionary> ressourcen_;
    Ref<StilZustand> themeStil_;
    Ref<StilZustand> stil_;
};

} // namespace Tervan::UI
