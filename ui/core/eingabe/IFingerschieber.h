#pragma once

#include "ui/media/Rect.h"

namespace Tervan::UI {
class UIElement;
}

namespace Tervan::UI::Eingabe {

class PointerEventArgs;

/// An element that moves its content with a finger itself, such as one that scrolls.
class IFingerschieber {
public:
    virtual bool SchiebtFinger(uint32_t zeigerId) const = 0;
    /// Also true when it takes the finger now, because of this event.
    virtual bool SchiebtOderFaengt(PointerEventArgs& e) = 0;
    /// A finger was put down on its content, or near.
    virtual void FingerAuf(PointerEventArgs& e) = 0;
    /// Whether a finger on its content that goes that way means the content, even where that ends. Without a
    /// way: whether any could.
    virtual bool ErwartetFinger(uint32_t zeigerId, Media::Point weg) const = 0;

    /// Whether one between the place where the finger is and an element around it does.
    static bool InnererUebernimmt(UIElement* innen, const UIElement& aussen, PointerEventArgs& e);

protected:
    ~IFingerschieber() = default;
};

/// An element in which something follows a finger, such as a slider: who drags along it means that, and not
/// what scrolls around it.
class IFingerzug {
public:
    /// Whether a way, as the element sees it, leads along it.
    virtual bool FolgtFinger(Media::Point weg) const = 0;

protected:
    ~IFingerzug() = default;
};

} // namespace Tervan::UI::Eingabe
