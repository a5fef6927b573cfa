#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI {
class Fensterwurzel;
}

namespace Tervan::UI::Layout {

/// The edges at which a SichererBereich keeps its child clear.
enum class Kanten : uint8_t { Keine = 0, Links = 1, Oben = 2, Rechts = 4, Unten = 8, Alle = 15 };
TERVAN_FLAGGEN(Kanten, Keine, Links, Oben, Rechts, Unten, Alle)

/// What becomes of a window's content when a keyboard covers the lower part of the screen.
enum class TastaturAnpassung : uint8_t {
    Verkleinern,
    Verschieben, // just far enough to keep the focused text in sight
    Keine,
};
TERVAN_AUFZAEHLUNG(TastaturAnpassung, Verkleinern, Verschieben, Keine)

/// Keeps its child clear of what covers the edges of the window: the system's
/// bars, cut-outs, a keyboard on the screen. Another one inside it only deals with
/// what this one has left.
class SichererBereich : public FrameworkElement {
    TERVAN_KLASSE(SichererBereich, FrameworkElement, u"Tervan.UI.Layout")
    TERVAN_INHALT(Child)

public:
    TERVAN_EIGENSCHAFT(Layout::Kanten, Kanten)
    UIElement* Child() const { return kind_.get(); }
    void SetChild(Ref<UIElement> kind);

    /// For the content of a window: it reaches below the system's bars, and keeps clear of them itself.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(bool, RandZuRand)
    /// For the content of a window.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Layout::TastaturAnpassung, TastaturAnpassung)

private:
    friend class UI::Fensterwurzel;
    static const TervanPropertyKey<Thickness> EinzuegePropertyKey;

public:
    /// What is still to be kept clear where an element stands; flows down from the window.
    static constexpr const TervanProperty<Thickness>& EinzuegeProperty = EinzuegePropertyKey.Property;
    static Thickness GetEinzuege(const TervanObject& objekt) { return objekt.GetValue(EinzuegeProperty); }

    /// Edges that are not finite and positive become 0, and none is larger than 100,000.
    static Thickness Saubere(const Thickness& t);
    /// Edge by edge, the larger one.
    static Thickness Groesser(const Thickness& a, const Thickness& b);
    /// Edge by edge, what `a` has more than `b`.
    static Thickness Abzug(const Thickness& a, const Thickness& b);

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    Thickness Einrueckung() const;
    void Neuberechnen();

    Ref<UIElement> kind_;
    Thickness eingerueckt_; // at the last measure
};

} // namespace Tervan::UI::Layout
