#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

enum class FlexDirection : uint8_t { Row, RowReverse, Column, ColumnReverse };
TERVAN_AUFZAEHLUNG(FlexDirection, Row, RowReverse, Column, ColumnReverse)

enum class FlexWrap : uint8_t { NoWrap, Wrap, Reverse };
TERVAN_AUFZAEHLUNG(FlexWrap, NoWrap, Wrap, Reverse)

enum class FlexJustify : uint8_t { Start, Center, End, SpaceBetween, SpaceAround, SpaceEvenly };
TERVAN_AUFZAEHLUNG(FlexJustify, Start, Center, End, SpaceBetween, SpaceAround, SpaceEvenly)

enum class FlexAlignItems : uint8_t { Stretch, Center, Start, End };
TERVAN_AUFZAEHLUNG(FlexAlignItems, Stretch, Center, Start, End)

enum class FlexAlignContent : uint8_t { Stretch, Center, Start, End, SpaceBetween, SpaceAround, SpaceEvenly };
TERVAN_AUFZAEHLUNG(FlexAlignContent, Stretch, Center, Start, End, SpaceBetween, SpaceAround, SpaceEvenly)

/// Auto, or the members of FlexAlignItems in their order.
enum class FlexAlignSelf : uint8_t { Auto, Stretch, Center, Start, End };
TERVAN_AUFZAEHLUNG(FlexAlignSelf, Auto, Stretch, Center, Start, End)

/// How long a child is before it grows or shrinks: a length, a share of the panel, or what it wants.
struct FlexBasis {
    double Length = Unbestimmt;
    bool IsRelative = false;
    TERVAN_VERBUND(FlexBasis, Length, IsRelative)

    bool IsAuto() const { return std::isnan(Length); }
    bool IstGueltig() const;
    std::u16string ToString() const;
};

/// Children along a line that grow and shrink to fill it, in one line or several.
class FlexLayout : public Panel {
    TERVAN_KLASSE(FlexLayout, Panel, u"Tervan.UI.Layout")

public:
    TERVAN_EIGENSCHAFT(FlexDirection, Direction)
    TERVAN_EIGENSCHAFT(FlexWrap, Wrap)
    TERVAN_EIGENSCHAFT(FlexJustify, JustifyContent)
    TERVAN_EIGENSCHAFT(FlexAlignItems, AlignItems)
    /// How the lines stand; a single one that must not wrap fills the panel.
    TERVAN_EIGENSCHAFT(FlexAlignContent, AlignContent)

    // The part that a child has in what is left over, or missing.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Grow)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(double, Shrink)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, Order)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(FlexAlignSelf, AlignSelf)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(FlexBasis, Basis)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Teil {
        Ref<UIElement> Kind;
        int32_t Order;
        double Basis, Laenge, Quer;
        Rect Platz;
    };
    struct Zeile {
        size_t Anfang, Ende;
        double Dicke;
    };
    bool Waagrecht() const { return Direction() < FlexDirection::Column; }
    void Sammle(Laengen verfuegbar);
    void BildeZeilen(double laenge);
    double Verteile(const Zeile& zeile, double laenge);
    void OrdneZeile(const Zeile& zeile, Laengen endgueltig, double quer);

    // From one measure to the next.
    std::vector<Teil> teile_;
    std::vector<Zeile> zeilen_;
};

} // namespace Tervan::UI::Layout
