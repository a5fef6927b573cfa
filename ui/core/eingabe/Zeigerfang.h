#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI::Eingabe {

/// For elements that are held, like buttons and handles: the one pointer that has pressed the element with
/// its main button. It is captured until it is released.
class Zeigerfang {
public:
    explicit Zeigerfang(UIElement& element) : element_(element) {}

    /// Takes the pointer of a press. False when it is another button, when somebody holds the element
    /// already, and when the pointer can't be captured.
    bool Nimm(PointerEventArgs& e);
    void Lasse();

    explicit operator bool() const { return zeiger_.has_value(); }
    /// Whether the event comes from that pointer.
    bool Haelt(const PointerEventArgs& e) const;
    /// Whether it ends the press.
    bool Endet(const PointerEventArgs& e) const;
    /// For drags that scroll: outside of the view, they go on while the pointer rests.
    void GeheWeiterAusserhalb(const PointerEventArgs& e, const UIElement& sicht) const;

private:
    UIElement& element_; // owns this
    std::optional<uint32_t> zeiger_;
};

} // namespace Tervan::UI::Eingabe
