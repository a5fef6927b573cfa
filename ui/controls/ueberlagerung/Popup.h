#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

enum class PlacementMode : uint8_t {
    Bottom,
    Top,
    Right,
    Left,
    Center,
    Absolute, // at the offsets alone, from the left top corner of the window
};
TERVAN_AUFZAEHLUNG(PlacementMode, Bottom, Top, Right, Left, Center, Absolute)

/// Takes no room itself and shows its child over everything in the window: the
/// part of a control that drops down.
///
///     auto popup = kontext.Teil(u"PART_Popup", Neu<Popup>());
///     popup->SetChild(liste);
///     kontext.Binde(*popup, Popup::IsOpenProperty, ComboBox::IsDropDownOpenProperty);
class Popup : public FrameworkElement {
    TERVAN_KLASSE(Popup, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_INHALT(Child)
    TERVAN_STANDARDEREIGNIS(Opened)

public:
    /// Outside of a window this waits until the popup gets into one.
    TERVAN_EIGENSCHAFT(bool, IsOpen)
    UIElement* Child() const;
    void SetChild(Ref<UIElement> kind);

    /// Where the child stands, as seen from the target. It changes sides when there is no room, and is always
    /// kept inside the window.
    TERVAN_EIGENSCHAFT(PlacementMode, Placement)
    /// Without one, the popup's parent.
    TERVAN_EIGENSCHAFT(Schwach<UIElement>, PlacementTarget)
    TERVAN_EIGENSCHAFT(double, HorizontalOffset)
    TERVAN_EIGENSCHAFT(double, VerticalOffset)

    /// Otherwise a press elsewhere closes the popup, and so does Escape.
    TERVAN_EIGENSCHAFT(bool, StaysOpen)

    /// Only this part of the target counts, such as a word in a text. In the target's coordinates.
    void SetAusschnitt(const Rect& ausschnitt);
    /// The room for the child there.
    double Hoechsthoehe() const;

    /// An element outside that can be pressed while the popup is open.
    void SetDurchlass(UIElement* element);

    /// The child can scroll: where it is too high, it gets smaller instead of covering the target.
    bool Schrumpft = false;

    Ereignis<Popup&> Opened, Closed;

    /// The rectangle around an element, in the coordinates of the window.
    static Rect Huelle(const UIElement& element);
    /// Where something of the size `kind` stands beside a rectangle, moved away from it by `versatz`.
    static Point Platz(PlacementMode modus, const Rect& ziel, Point versatz, bool linkslaeufig, Size ebene,
                       Size kind);

    /// The room for it there.
    static double Hoechsthoehe(PlacementMode modus, const Rect& ziel, double abstand, Size ebene);

protected:
    void Aufbau() override;
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    Visual* InhaltAnderswo() const override { return Child(); }

private:
    class PopupEintrag;
    void IsOpenGeaendert(bool alt, bool neu);
    void OrtGeaendert();
    void StaysOpenGeaendert();
    void Zeige();
    void Verberge();
    Point Lage(Size ebene, Size& kind) const;
    double Hoechsthoehe(Size ebene) const;
    const UIElement& Ziel() const;
    Rect Zielort() const;

    Ref<PopupEintrag> eintrag_;
    std::optional<Rect> ausschnitt_;
};

} // namespace Tervan::UI::Controls
