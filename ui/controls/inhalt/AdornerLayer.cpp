/*
 * Puts adorners over their elements and keeps them there. Arranging asks Lage for each element's
 * box and then shows the adorner in it, or takes it out of the visual tree when the box is empty.
 * Elements can move without the layer being arranged, so Melde hooks FuehreNach to the window's
 * NachLayout, which compares the boxes with the platz_ last used and asks for a new layout at the
 * first difference.
 */
#include "ui/controls/inhalt/AdornerLayer.h"

#include "ui/controls/inhalt/AdornerDecorator.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/Fensterwurzel.h"

namespace Tervan::UI::Controls {

// An adorner may outlive the layer; with ebene_ cleared it can be added to another one.
AdornerLayer::~AdornerLayer() {
    MeldeAb();
    for (Adorner& adorner : Alle())
        adorner.ebene_ = nullptr;
}

AdornerLayer* AdornerLayer::Von(const Visual& element) {
    // The element itself doesn't count, even if it is an AdornerDecorator.
    const Visual* eltern = element.VisualParent();
    auto* traeger = eltern ? eltern->Naechstes<AdornerDecorator>() : nullptr;
    return traeger ? &traeger->Ebene() : nullptr;
}

void AdornerLayer::FuegeHinzu(const Ref<Adorner>& adorner) {
    PruefeZugriff();
    if (!adorner)
        throw ArgumentNullException(u"adorner");
    // An adorner out of sight has no visual parent, but still its ebene_.
    if (adorner->ebene_ || adorner->VisualParent())
        throw InvalidOperationException(u"Der Adorner liegt schon in einer Ebene; zuerst dort entfernen.");
    adorner_.FuegeEin(adorner_.size(), adorner);
    adorner->ebene_ = this;
    InvalidateMeasure();
}

void AdornerLayer::Entferne(Adorner& adorner) {
    PruefeZugriff();
    if (adorner.ebene_ != this)
        return;
    // The list may hold the last reference, and the adorner is still used after leaving it.
    Lebensbereich bereich;
    adorner.ebene_ = nullptr;
    adorner_.Entferne(adorner_.Finde(adorner));
    if (adorner.VisualParent() == this)
        RemoveVisualChild(&adorner);
}

// Layout --------------------------------------------------------------------------------

static bool Sichtbar(const Visual& element) {
    for (const Visual& v : Aufwaerts(&element))
        if (v.Visibility() != Visibility::Visible)
            return false;
    return true;
}

Rect AdornerLayer::Lage(const UIElement* element) const {
    if (!element || !Sichtbar(*element) || IstAbgeschnitten(*element) || &element->Oberstes() != &Oberstes())
        return {};
    const auto vonWurzel = LokalZuWurzel().TryInvert();
    if (!vonWurzel)
        return {};
    const Rect& lage = element->Lage();
    return Transformiere({0, 0, lage.Width, lage.Height}, element->LokalZuWurzel() * *vonWurzel);
}

Size AdornerLayer::ArrangeOverride(Size endgueltig) {
    Melde();
    size_t gezeigte = 0;
    for (Adorner& adorner : Alle()) {
        if (!adorner.Element())
            Entferne(adorner);
        if (adorner.ebene_ != this) // or a callback took it away
            continue;
        const bool istKind = adorner.VisualParent() == this;
        adorner.platz_ = Lage(adorner.Element().get());
        if (!adorner.platz_.IsEmpty()) {
            // gezeigte counts the shown ones before this, so it returns to its old place: with
            // only b shown, a goes in at 0, before b. A callback may have removed some, hence the
            // minimum.
            if (!istKind)
                InsertVisualChild(std::min(gezeigte, VisualChildrenCount()), &adorner);
            adorner.Measure({adorner.platz_.Width, adorner.platz_.Height});
            adorner.Arrange(adorner.platz_);
            // Measure or Arrange may have run a callback that removed it.
            gezeigte += adorner.VisualParent() == this;
        } else if (istKind) {
            RemoveVisualChild(&adorner);
        }
    }
    return endgueltig;
}

// Elements move without the layer being asked to lay out anew. So it looks after each pass of its window.

void AdornerLayer::Melde() {
    auto* fenster = Fensterwurzel::Von(*this);
    if (adorner_.size() == 0 || fenster_ == fenster)
        return;
    MeldeAb();
    if (!fenster)
        return;
    fenster->NachLayout += {this, &AdornerLayer::FuehreNach};
    fenster_ = fenster;
}

void AdornerLayer::MeldeAb() {
    if (const Ref<Fensterwurzel> fenster = std::exchange(fenster_, {}).Hole())
        fenster->NachLayout -= {this, &AdornerLayer::FuehreNach};
}

void AdornerLayer::FuehreNach() {
    if (adorner_.size() == 0)
        return MeldeAb();
    if (fenster_ != Fensterwurzel::Von(*this)) {
        MeldeAb();
        // ArrangeOverride calls Melde, which then follows the new window.
        return InvalidateArrange(); // where it stands next
    }
    for (Adorner& adorner : Alle())
        if (Lage(adorner.Element().get()) != adorner.platz_)
            return InvalidateMeasure();
}

} // namespace Tervan::UI::Controls
