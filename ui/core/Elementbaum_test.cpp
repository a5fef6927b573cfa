/*
 * Compares a tree that has lived through random changes with a copy made afresh from its property
 * values. A picture is had by replaying the list of drawing commands and asking which boxes cover
 * a point, so no pixels are needed. Each round draws the old state, makes one change, updates the
 * layout and takes the reported area. It then checks positions, pictures and hits against each
 * other. The order matters: the reported area has to be emptied after the old picture and before
 * the change.
 */
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/LayoutManager.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathGeometry.h"

#include <gtest/gtest.h>

// Trees of random elements, changed at random. What is remembered between frames must never be seen: layout,
// covered areas and drawings are the same as in a tree that was made just now, and whatever looks different
// lies within the area that was reported. What is seen at a point is also what is hit there.

namespace Tervan::UI {
namespace {

/// Puts its children side by side, or leaves the layout to the base. Draws a rectangle by which it is known.
class Kasten : public FrameworkElement {
    TERVAN_KLASSE(Kasten, FrameworkElement, u"Test")

public:
    explicit Kasten(int nummer, bool reihe, bool ungespiegelt)
        : Nummer(nummer), reihe_(reihe), ungespiegelt_(ungespiegelt) {}
    // Copies the constructor's values, the properties set locally and, by recursion, the children
    // in their order. What the layout or the drawing has remembered isn't carried over, and that
    // is what makes the copy a fair measure.
    Ref<Kasten> Abbild() const {
        auto abbild = Neu<Kasten>(Nummer, reihe_, ungespiegelt_);
        for (const auto* eigenschaft : TervanProperty<>::Fuer(Klasse()))
            if (HasLocalValue(*eigenschaft))
                eigenschaft->SchreibeIn(*abbild, eigenschaft->LiesAus(*this));
        for (Kasten& kind : Kinder<Kasten>())
            abbild->AddVisualChild(kind.Abbild());
        return abbild;
    }
    const int Nummer;

private:
    Size MeasureOverride(Size verfuegbar) override {
        if (!reihe_)
            return FrameworkElement::MeasureOverride(verfuegbar);
        Size groesse;
        for (UIElement& kind : Kinder<UIElement>()) {
            // In a row the width is left open while the height is passed on, so the widths add up
            // and the tallest child sets the height.
            kind.Measure({Unendlich, verfuegbar.Height});
            groesse = {groesse.Width + kind.DesiredSize().Width,
                       std::max(groesse.Height, kind.DesiredSize().Height)};
        }
        return groesse;
    }
    Size ArrangeOverride(Size endgueltig) override {
        if (!reihe_)
            return FrameworkElement::ArrangeOverride(endgueltig);
        double x = 0;
        for (UIElement& kind : Kinder<UIElement>()) {
            // The slot is infinitely high, so the alignment and limits of the child meet an
            // unbounded size here too.
            kind.Arrange({x, 0, kind.DesiredSize().Width, Unendlich});
            x += kind.DesiredSize().Width;
        }
        return endgueltig;
    }
    bool BleibtUngespiegelt() const override { return ungespiegelt_; }
    void OnRender(Media::DrawingContext& dc) override {
        // The number travels in the red channel, from which Bild reads it back. The box is asked
        // of Visual by name because in this class a plain Kasten means the class itself.
        dc.DrawRectangle(Neu<Media::SolidColorBrush>(Media::Color{255, uint8_t(Nummer), 0, 0}), nullptr,
                         Visual::Kasten());
    }
    bool reihe_, ungespiegelt_;
};

/// A rectangle somewhere in the window.
struct Flaeche {
    // The matrix leads from the rectangle to the root. If it can't be inverted, the rectangle has
    // no area in the window and contains no point.
    Flaeche(const Rect& r, const Matrix& zuWurzel) : rechteck_(r), vonWurzel_(zuWurzel.TryInvert()) {}
    bool Enthaelt(Point p) const { return vonWurzel_ && rechteck_.Contains(vonWurzel_->Transform(p)); }

private:
    Rect rechteck_;
    std::optional<Matrix> vonWurzel_;
};

/// What can be seen in a window.
class Bild {
public:
    // Replays the commands with a stack of states. A command with a brush draws, Pop returns to
    // the state before, and everything else pushes a state built on the current one.
    explicit Bild(Kasten& wurzel, const Rect* bereich = nullptr) {
        struct Stand {
            Matrix Lage;
            std::vector<Flaeche> Ausschnitte;
            double Deckkraft = 1;
        };
        // The first entry is the state of the window itself: no clip and full opacity.
        std::vector<Stand> stand(1);
        Media::DrawingContext dc;
        wurzel.Zeichne(dc, bereich);
        const auto liste = dc.Close();
        for (const auto& befehl : liste->Commands()) {
            if (befehl.Kind == Media::DrawingCommandKind::Pop) {
                stand.pop_back();
                continue;
            }
            Stand neu = stand.back();
            // Taken with the position that holds before this command's own transform. For a drawn
            // rectangle it is simply one more area that has to contain the point, next to the
            // clips around it.
            if (befehl.Geometry)
                neu.Ausschnitte.emplace_back(befehl.Geometry->Grenzen(), neu.Lage);
            if (befehl.Brush)
                gezeichnet_.push_back(
                    {{Als<Media::SolidColorBrush>(befehl.Brush)->Color().R, neu.Deckkraft}, neu.Ausschnitte});
            else {
                // The command's own transform stands on the left: it applies first, and then those
                // around it.
                neu.Lage = befehl.Transform * neu.Lage;
                // Opacities multiply: 0.5 within 0.5 gives 0.25. Such powers of two are exact, so
                // the pictures can be compared with ==.
                neu.Deckkraft *= befehl.Opacity;
                stand.push_back(neu);
            }
        }
    }
    /// The elements that cover a point, from back to front, with their opacities.
    using Stapel = std::vector<std::pair<int, double>>;
    // Goes through the drawings in the order they were made, so the last number in the result is
    // the one in front.
    Stapel An(Point p) const {
        Stapel stapel;
        for (const auto& [wer, flaechen] : gezeichnet_)
            if (std::all_of(flaechen.begin(), flaechen.end(), [&](auto& f) { return f.Enthaelt(p); }))
                stapel.push_back(wer);
        return stapel;
    }

private:
    std::vector<std::pair<Stapel::value_type, std::vector<Flaeche>>> gezeichnet_;
};

class Zufallsbaum {
public:
    // The same seed gives the same tree and the same changes, so a failing seed can be run again
    // by itself.
    explicit Zufallsbaum(uint32_t saat) : zufall_(saat) {
        for (int i = 0; i < 25; i++)
            HaengeEin(NeuerKasten());
        for (int i = 0; i < 60; i++)
            Aendere();
    }

    // Makes one random change, or none if the choice falls on something that doesn't apply. The
    // caller has to update the layout afterwards; a new window size, too, takes effect only then.
    void Aendere() {
        const int was = Zahl(21);
        Kasten& kasten = *Eins(kaesten_);
        // The first nine choices are about size, place and direction. From 9 on the root takes
        // part like any other box.
        if (was < 9 && &kasten == Wurzel.get())
            return; // it keeps filling the window
        switch (was) {
        case 20:
            Fenster = {Eins({200.0, 170.0}), Eins({200.0, 150.0, 260.0})};
            return;
        case 0:
            // A value listed twice comes up twice as often: here the width is unset in two of five
            // cases.
            return kasten.SetWidth(Eins({Unbestimmt, Unbestimmt, 0.0, 13.0, 60.5}));
        case 1:
            return kasten.SetHeight(Eins({Unbestimmt, Unbestimmt, 0.0, 13.0, 60.5}));
        case 2:
            return kasten.SetMinWidth(Eins({0.0, 0.0, 20.0}));
        case 3:
            return kasten.SetMaxHeight(Eins({Unendlich, Unendlich, 30.0}));
        case 4:
            return kasten.SetMargin(Eins({Thickness{}, {3, 2, 1, 0}, {-5, 0, 4.2, -3}}));
        case 5:
            return kasten.SetHorizontalAlignment(HorizontalAlignment(Zahl(4)));
        case 6:
            return kasten.SetVerticalAlignment(VerticalAlignment(Zahl(4)));
        case 7:
            return kasten.SetFlowDirection(FlowDirection(Zahl(3)));
        case 8:
            return kasten.SetRenderTransform(
                Eins({Matrix(), Matrix::CreateScale(0.5, -2), Matrix::CreateTranslation(7, 30),
                      Matrix::CreateRotation(30)}));
        case 9:
            return kasten.SetVisibility(
                Eins({Visibility::Visible, Visibility::Visible, Visibility::Hidden, Visibility::Collapsed}));
        case 10:
            return kasten.SetClipToBounds(Zahl(3) == 0);
        case 11:
            return kasten.SetOpacity(Eins({1.0, 0.5}));
        case 12:
            return kasten.SetUseLayoutRounding(Zahl(2) == 0);
        case 13:
            return Wurzel->SetSkalierung(Eins({1.0, 1.25, 1.5, 2.0, 3.0}));
        case 14:
            return kasten.InvalidateVisual();
        case 15:
            return HaengeEin(NeuerKasten());
        default:
            // Reached by 16 to 19: one in four takes the box away for good, the others hang it in
            // again. The root has no parent, so nothing happens to it.
            if (auto* eltern = Als<Kasten>(kasten.VisualParent())) { // elsewhere, or away
                // Keeps the box alive: neither its parent nor, after Vergiss, the list holds it
                // any more, while Vergiss still asks it what it contains.
                Ref<Kasten> bleibt(&kasten);
                eltern->RemoveVisualChild(&kasten);
                eltern->InvalidateMeasure();
                was == 16 ? Vergiss(kasten) : HaengeEin(bleibt);
            }
        }
    }
    /// Somewhere in the window, on no edge.
    Point Stelle() { return {Zahl(2000) / 10.0 + 0.0371, Zahl(2000) / 10.0 + 0.0371}; }
    Size Fenster{200, 200};

    // Has to stand before kaesten_, which starts out with it: members are initialized in the order
    // of their declaration.
    Ref<Kasten> Wurzel = Neu<Kasten>(0, true, false);

private:
    // From 0 to grenze - 1, so grenze must be at least 1. The list of boxes meets that because the
    // root never leaves it.
    int Zahl(int grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall_); }
    template <typename T>
    T Eins(const std::vector<T>& werte) {
        return werte[Zahl(int(werte.size()))];
    }
    template <typename T>
    T Eins(std::initializer_list<T> werte) {
        return werte.begin()[Zahl(int(werte.size()))];
    }
    Ref<Kasten> NeuerKasten() {
        // A tree gets at most 25 + 60 + 10 = 95 boxes besides the root, so the numbers stay
        // distinct and fit the color channel.
        kaesten_.push_back(Neu<Kasten>(++letzter_ % 256, Zahl(3) == 0, Zahl(6) == 0));
        return kaesten_.back();
    }
    void HaengeEin(const Ref<Kasten>& kasten) {
        Ref<Kasten> eltern = Eins(kaesten_);
        // The parent is drawn from all boxes and may be the box itself or lie below it. That would
        // close a circle, so the root takes it instead.
        if (kasten->Enthaelt(eltern.get()))
            eltern = Wurzel;
        // One more place than there are children: with three of them 0 to 3, where 3 is the end.
        eltern->InsertVisualChild(Zahl(int(eltern->VisualChildrenCount()) + 1), kasten);
        kasten->InvalidateMeasure();
    }
    // Drops the whole subtree from the list, or later changes would go to boxes that no longer
    // hang in the window.
    void Vergiss(const Kasten& teilbaum) {
        std::erase_if(kaesten_, [&](const Ref<Kasten>& k) { return teilbaum.Enthaelt(k.get()); });
    }

    std::mt19937 zufall_;
    std::vector<Ref<Kasten>> kaesten_{Wurzel};
    int letzter_ = 0;
};

// Expects two trees of the same shape, as Abbild makes them. The comparison stops at a collapsed
// box and everything below it; for a hidden one the position still counts, but not the covered
// area.
void ErwarteGleich(const Kasten& a, const Kasten& b) {
    if (a.Visibility() == Visibility::Collapsed)
        return;
    EXPECT_EQ(WertText(a.Lage()), WertText(b.Lage())) << a.Nummer;
    if (a.Visibility() == Visibility::Visible) {
        EXPECT_EQ(WertText(a.Ausdehnung()), WertText(b.Ausdehnung())) << a.Nummer;
    }
    for (size_t i = 0; i < a.VisualChildrenCount(); i++)
        ErwarteGleich(static_cast<Kasten&>(a.GetVisualChild(i)), static_cast<Kasten&>(b.GetVisualChild(i)));
}

TEST(Elementbaum, WasBehaltenWirdFaelltNieAuf) {
    for (uint32_t saat = 0; saat < 100 && !testing::Test::HasFailure(); saat++) {
        SCOPED_TRACE(saat);
        Zufallsbaum baum(saat);
        ASSERT_TRUE(LayoutManager::Aktualisiere(*baum.Wurzel, baum.Fenster));
        for (int bild = 0; bild < 10 && !testing::Test::HasFailure(); bild++) {
            SCOPED_TRACE(bild);
            const Bild vorher(*baum.Wurzel);
            // Empties the area, so that what is taken after the change belongs to that change
            // alone.
            baum.Wurzel->NimmSchmutzBereich();
            baum.Aendere();
            ASSERT_TRUE(LayoutManager::Aktualisiere(*baum.Wurzel, baum.Fenster));
            const Rect schmutz = baum.Wurzel->NimmSchmutzBereich();

            auto neuer = baum.Wurzel->Abbild();
            LayoutManager::Aktualisiere(*neuer, baum.Fenster);
            ErwarteGleich(*baum.Wurzel, *neuer);

            // One picture limited to the reported area, one of the whole tree and one of the copy.
            const Bild teil(*baum.Wurzel, &schmutz), ganz(*baum.Wurzel), frisch(*neuer);
            for (int i = 0; i < 100; i++) {
                const Point p = baum.Stelle();
                if (p.X > baum.Fenster.Width || p.Y > baum.Fenster.Height)
                    continue;
                EXPECT_EQ(ganz.An(p), frisch.An(p));
                // Acts like a screen that redraws only the reported area: inside it the partial
                // picture counts, outside the old one stays. Both have to agree with the whole
                // picture.
                EXPECT_EQ(schmutz.Contains(p) ? teil.An(p) : vorher.An(p), ganz.An(p))
                    << NachUtf8(Verbinde(p, u" with ", schmutz));
                auto* getroffen = static_cast<Kasten*>(baum.Wurzel->HitTest(p));
                // -1 stands for nothing, since the numbers start at 0 with the root.
                EXPECT_EQ(getroffen ? getroffen->Nummer : -1,
                          ganz.An(p).empty() ? -1 : ganz.An(p).back().first);
            }
        }
    }
}

} // namespace
} // namespace Tervan::UI
