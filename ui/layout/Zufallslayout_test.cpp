/*
 * Builds a tree of 40 elements for each seed, makes 300 random changes to it and then lays it out
 * five times in an ever narrower space, with one more change after each pass. Zufallsbaum owns the
 * elements and the generator; the test asks it only for the root, the elements and the next
 * change. Every random choice comes from that one generator, so within the same build a seed leads
 * to the same tree again, and the trace names the seed that failed.
 */
#include "basis/text/Text.h"
#include "ui/layout/AbsoluteLayout.h"
#include "ui/layout/AnchorPanel.h"
#include "ui/layout/Canvas.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/FlexLayout.h"
#include "ui/layout/FlowLayoutPanel.h"
#include "ui/layout/Grid.h"
#include "ui/layout/LayoutTransformControl.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/RelativePanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/TableLayoutPanel.h"
#include "ui/layout/UniformGrid.h"
#include "ui/layout/Viewbox.h"
#include "ui/layout/WrapPanel.h"

// Trees of all panels with random values for all that can be set, also extreme ones, and changed at random.
// Layout always comes to rest, and every place is finite.

namespace Tervan::UI::Layout {
namespace {

// The root Grid is elemente_[0] for the whole life of the tree. Every other element is appended
// after its parent, so a parent has the lower index and the tree can't contain a circle.
class Zufallsbaum {
public:
    // The root must be there first: HaengeEin picks a parent from the list and falls back on the
    // root. The changes start only when all 40 elements exist, so that references between elements
    // can reach the whole tree.
    explicit Zufallsbaum(uint32_t saat) : zufall_(saat) {
        elemente_.push_back(Neu<Grid>());
        while (elemente_.size() < 40)
            HaengeEin(NeuesElement());
        for (int i = 0; i < 300; i++)
            Aendere();
    }
    UIElement& Wurzel() { return *elemente_[0]; }
    const std::vector<Ref<UIElement>>& Elemente() const { return elemente_; }

    // Picks an element and a property independently of each other, so a property often lands on an
    // element whose parent makes no use of it. A call may also end without a change.
    void Aendere() {
        UIElement& element = *Eins(elemente_);
        // The root keeps its values. One draw in 40 hits it, so of the 300 calls in the
        // constructor about 292 get past this point.
        if (&element == elemente_[0].get())
            return;
        const auto* eigenschaft = Eins(Eigenschaften());
        const Typ& typ = eigenschaft->Werttyp();
        Ref<Objekt> wert;
        // The value is chosen by the type of the property, from sets that mix plain and extreme
        // values. 1e300 is finite, but a product of two such numbers overflows; a scale of 0 makes
        // a matrix that can't be inverted. A property that takes an element may get any of the
        // tree, even the target itself or its parent, so references can run in circles. A type
        // without a branch here goes to SetzeWahl, which sets its own choices and not the drawn
        // property.
        if (typ == TypVon<double>())
            wert =
                Verpacke(Eins(std::vector{0.0, 0.25, 1.0, 7.5, 30.0, 200.0, 1e6, 1e300, -5.0, Unbestimmt}));
        else if (typ == TypVon<int32_t>())
            wert = Verpacke(int32_t(Eins(std::vector{-1, 0, 1, 2, 3, 5, 40})));
        else if (typ == TypVon<bool>())
            wert = Verpacke(Zahl(2) == 0);
        else if (typ == TypVon<UIElement>())
            wert = Eins(elemente_);
        else if (typ == TypVon<Thickness>())
            wert = Verpacke(Thickness{double(Zahl(9)), -double(Zahl(9)), double(Zahl(9)), double(Zahl(9))});
        else if (typ == TypVon<Matrix>())
            wert = Verpacke(Matrix::CreateRotation(Zahl(360)) * Matrix::CreateScale(Zahl(4), 1));
        else if (typ == TypVon<Rect>())
            wert = Verpacke(Rect{Zahl(5) / 4.0, double(Zahl(50)), Zahl(5) / 4.0, -1});
        else if (typ == TypVon<FlexBasis>())
            wert = Verpacke(FlexBasis{Zahl(5) / 4.0, Zahl(2) == 0});
        else
            return SetzeWahl(element, Zahl(8));
        // Only ArgumentException counts as a refusal and ends the call quietly; any other
        // exception leaves this method and reaches the test.
        try {
            eigenschaft->SchreibeIn(element, wert);
        } catch (const ArgumentException&) { // not every value is fit for every property
        }
    }

private:
    // Gives 0 to grenze - 1, so grenze must be at least 1: with 0 the range would run from 0 to
    // -1, which the distribution doesn't allow.
    int Zahl(int grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall_); }
    // Returns a copy, since many callers pass a temporary vector into which a reference would
    // dangle. The vector must not be empty.
    template <typename T>
    T Eins(const std::vector<T>& werte) {
        return werte[Zahl(int(werte.size()))];
    }
    // Shared by all trees and built on the first call. The order is part of what a seed means:
    // adding or moving an entry changes which property a draw hits, and so the trees of all seeds.
    static const std::vector<const TervanProperty<>*>& Eigenschaften() {
        static const std::vector<const TervanProperty<>*> alle = [] {
            std::vector<const TervanProperty<>*> liste{&Grid::RowProperty,
                                                       &Grid::ColumnProperty,
                                                       &Grid::RowSpanProperty,
                                                       &Grid::ColumnSpanProperty,
                                                       &Canvas::LeftProperty,
                                                       &Canvas::TopProperty,
                                                       &Canvas::RightProperty,
                                                       &Canvas::BottomProperty,
                                                       &AbsoluteLayout::LayoutBoundsProperty,
                                                       &FlowLayoutPanel::FlowBreakProperty,
                                                       &TableLayoutPanel::RowProperty,
                                                       &TableLayoutPanel::ColumnProperty,
                                                       &TableLayoutPanel::RowSpanProperty,
                                                       &TableLayoutPanel::ColumnSpanProperty,
                                                       &FlexLayout::GrowProperty,
                                                       &FlexLayout::ShrinkProperty,
                                                       &FlexLayout::OrderProperty,
                                                       &FlexLayout::BasisProperty,
                                                       &RelativePanel::LeftOfProperty,
                                                       &RelativePanel::RightOfProperty,
                                                       &RelativePanel::BelowProperty,
                                                       &RelativePanel::AlignLeftWithProperty,
                                                       &RelativePanel::AlignRightWithProperty,
                                                       &RelativePanel::AlignRightWithPanelProperty,
                                                       &RelativePanel::AlignHorizontalCenterWithProperty,
                                                       &RelativePanel::AlignHorizontalCenterWithPanelProperty,
                                                       &DockPanel::DockProperty,
                                                       &FrameworkElement::MarginProperty,
                                                       &FrameworkElement::WidthProperty,
                                                       &FrameworkElement::HeightProperty,
                                                       &FrameworkElement::MinWidthProperty,
                                                       &FrameworkElement::MaxHeightProperty,
                                                       &StackPanel::SpacingProperty,
                                                       &UniformGrid::RowsProperty,
                                                       &UniformGrid::ColumnsProperty,
                                                       &TableLayoutPanel::ColumnCountProperty,
                                                       &TableLayoutPanel::RowCountProperty,
                                                       &AnchorPanel::DesignWidthProperty,
                                                       &AnchorPanel::PaddingProperty,
                                                       &LayoutTransformControl::LayoutTransformProperty};
            return liste;
        }();
        return alle;
    }
    // One number from 0 to 7 sets all choices together, cut to the range of each by the remainder.
    // With 7, Dock gets 3, DockStyle 1, the flex wrap 1 and AlignContent 0. The anchor and the
    // layout flags take the number uncut.
    void SetzeWahl(UIElement& element, int wert) {
        DockPanel::SetDock(element, Dock(wert % 4));
        AnchorPanel::SetDock(element, DockStyle(wert % 6));
        AnchorPanel::SetAnchor(element, AnchorStyles(wert));
        AbsoluteLayout::SetLayoutFlags(element, AbsoluteLayoutFlags(wert));
        // Only 0 hides an element, so one that is hidden reappears with any of the seven other
        // values.
        element.SetVisibility(wert == 0 ? Visibility::Collapsed : Visibility::Visible);
        if (auto* stapel = Als<StackPanel>(&element))
            stapel->SetOrientation(Orientation(wert % 2));
        if (auto* flex = Als<FlexLayout>(&element)) {
            flex->SetDirection(FlexDirection(wert % 4));
            flex->SetWrap(FlexWrap(wert % 3));
            flex->SetJustifyContent(FlexJustify(wert % 6));
            flex->SetAlignContent(FlexAlignContent(wert % 7));
        }
        if (auto* box = Als<Viewbox>(&element))
            box->SetStretch(Media::Stretch(wert % 4));
    }
    // Of the 18 numbers, 13 and 14 both give a Grid, and 16 and 17 both fall to the default, so
    // these two results come up twice as often as each of the others.
    Ref<UIElement> NeuesElement() {
        switch (Zahl(18)) {
        case 0:
            return Neu<StackPanel>();
        case 1:
            return Neu<WrapPanel>();
        case 2:
            return Neu<DockPanel>();
        case 3:
            return Neu<Canvas>();
        case 4:
            return Neu<UniformGrid>();
        case 5:
            return Neu<AbsoluteLayout>();
        case 6:
            return Neu<AnchorPanel>();
        case 7:
            return Neu<FlowLayoutPanel>();
        case 8:
            return Neu<TableLayoutPanel>();
        case 9:
            return Neu<RelativePanel>();
        case 10:
            return Neu<FlexLayout>();
        case 11:
            return Neu<Viewbox>();
        case 12:
            return Neu<LayoutTransformControl>();
        case 13:
        case 14:
            return NeuesGitter();
        case 15:
            return K<Absatz>(Zahl(300), 10);
        default:
            return K(Zahl(50), Zahl(50));
        }
    }
    // Makes 0 to 3 columns and 0 to 3 rows, so grids without any definitions occur too.
    Ref<Grid> NeuesGitter() {
        auto gitter = Neu<Grid>();
        // All three candidates are made before one is picked, so each call draws three numbers.
        // Star may get a weight of 0, and Pixel a length of 0.
        auto laenge = [&] {
            return Eins(
                std::vector{GridLength::Auto(), GridLength::Pixel(Zahl(40)), GridLength::Star(Zahl(3))});
        };
        for (int i = Zahl(4); i > 0; i--) {
            auto spalte = Neu<ColumnDefinition>();
            spalte->SetWidth(laenge());
            // The minimum of 0, 10 or 20 can exceed a pixel width, such as 20 over 5, so the two
            // contradict each other.
            spalte->SetMinWidth(Zahl(3) * 10);
            gitter->ColumnDefinitions.Add(spalte);
        }
        for (int i = Zahl(4); i > 0; i--) {
            auto zeile = Neu<RowDefinition>();
            zeile->SetHeight(laenge());
            // The limit of 20 can likewise lie below a pixel height, such as 35.
            zeile->SetMaxHeight(Eins(std::vector{Unendlich, 20.0}));
            gitter->RowDefinitions.Add(zeile);
        }
        return gitter;
    }
    // A Viewbox or LayoutTransformControl takes the child only while it has none, and a panel
    // takes it at any index from the front to the end. When no branch fits, as with a leaf, the
    // child goes to the root; the cast holds because the constructor made that a Grid.
    void HaengeEin(const Ref<UIElement>& kind) {
        UIElement* eltern = Eins(elemente_).get();
        if (auto* box = Als<Viewbox>(eltern); box && !box->Child())
            box->SetChild(kind);
        else if (auto* dreher = Als<LayoutTransformControl>(eltern); dreher && !dreher->Child())
            dreher->SetChild(kind);
        else if (auto* panel = Als<Panel>(eltern))
            panel->Children.Insert(Zahl(int(panel->Children.Count()) + 1), kind);
        else
            static_cast<Panel&>(Wurzel()).Children.Add(kind);
        // Appended only after the parent was drawn, or an element could become its own parent.
        elemente_.push_back(kind);
    }

    std::mt19937 zufall_;
    std::vector<Ref<UIElement>> elemente_;
};

TEST(Zufallslayout, KommtZurRuhe) {
    Meldungen meldungen;
    // Stops at the first seed that fails, so the output shows one broken tree and not its many
    // successors.
    for (uint32_t saat = 0; saat < 200 && !testing::Test::HasFailure(); saat++) {
        SCOPED_TRACE(saat);
        Zufallsbaum baum(saat);
        for (int bild = 0; bild < 5; bild++) {
            // The width falls from 400 by 100 each time, so the fifth pass has no width at all, at
            // an unchanged height of 300.
            EXPECT_TRUE(LayoutManager::Aktualisiere(baum.Wurzel(), {400.0 - bild * 100, 300}));
            for (const auto& element : baum.Elemente())
                EXPECT_TRUE(element->Lage().IstEndlich()) << NachUtf8(element->ToString());
            // Comes after the checks, so the first pass sees the tree as built and each later one
            // a tree already laid out, with at most one call's changes. What the fifth call
            // changes is not laid out any more.
            baum.Aendere();
        }
    }
}

} // namespace
} // namespace Tervan::UI::Layout
