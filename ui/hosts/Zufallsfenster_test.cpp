#include "ui/core/FrameworkElement.h"
#include "ui/hosts/Darstellung.h"
#include "ui/layout/Canvas.h"
#include "ui/media/PathGeometry.h"
#include "ui/media/raster/Rasterisierer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <random>

// Random trees in which several things change before each frame. Drawing only what has changed must give the
// same picture as drawing all of it.

namespace Tervan::UI::Hosts {
namespace {

class Zufallsbaum {
public:
    explicit Zufallsbaum(uint32_t saat) : zufall_(saat) {
        for (int i = 0; i < 6; i++)
            Haenge(Neuer());
        bild_.Zeichne(Groesse, 1);
    }
    bool StimmtNachAenderungen() {
        for (int i = 1 + Zahl(7); i > 0; i--)
            Aendere(*alle_[Zahl(int(alle_.size()))]);
        bild_.Zeichne(Groesse, 1);
        return std::ranges::equal(bild_.Flaeche()->Pixel(), VollesBild()->Pixel());
    }

private:
    static constexpr Size Groesse{48, 32};

    int Zahl(int n) { return std::uniform_int_distribution(0, n - 1)(zufall_); }
    Ref<PixelFlaeche> VollesBild() {
        auto flaeche = Neu<PixelFlaeche>(int32_t(Groesse.Width), int32_t(Groesse.Height));
        std::ranges::fill(flaeche->Pixel(), 0xFFFF'FFFF);
        Media::DrawingContext zeichnung;
        wurzel_->Zeichne(zeichnung);
        Raster::Rasterisierer().Zeichne(*zeichnung.Close(), *flaeche, 1, flaeche->Gesamt());
        return flaeche;
    }
    Ref<Layout::Canvas> Neuer() {
        auto neuer = Neu<Layout::Canvas>();
        neuer->SetBackground(Neu<Media::SolidColorBrush>(
            Media::Color{255, uint8_t(Zahl(256)), uint8_t(Zahl(256)), uint8_t(Zahl(256))}));
        neuer->SetWidth(4 + Zahl(16));
        neuer->SetHeight(4 + Zahl(12));
        alle_.push_back(neuer);
        return neuer;
    }
    void Haenge(const Ref<Layout::Canvas>& element) {
        Layout::Canvas& eltern = Zahl(3) ? *alle_[Zahl(int(alle_.size()))] : *wurzel_;
        (element->Enthaelt(&eltern) ? *wurzel_ : eltern).Children.Add(element);
    }
    void Aendere(Layout::Canvas& e) {
        switch (Zahl(11)) {
        case 0:
            return e.SetRenderTransform(Matrix::CreateTranslation(Zahl(40) - 10, Zahl(30) - 10));
        case 1:
            return e.SetRenderTransform(Matrix::CreateScale(1 + Zahl(2), 1));
        case 2:
            return e.SetVisibility(Visibility(Zahl(3)));
        case 3:
            return e.SetClipToBounds(Zahl(2));
        case 4:
            return e.SetOpacity(Zahl(3) / 2.0);
        case 5:
            return e.SetFlowDirection(FlowDirection(Zahl(3)));
        case 6:
            return e.SetWidth(4 + Zahl(30));
        case 7:
            return Layout::Canvas::SetLeft(e, Zahl(90) - 30);
        case 8:
            return e.SetClip(Zahl(2) ? Media::PathGeometry::Rectangle({0, 0, 6, 6}) : nullptr);
        case 9:
            if (auto* eltern = Als<Layout::Canvas>(e.VisualParent());
                eltern && eltern->VisualChildrenCount() > 1)
                eltern->MoveVisualChild(0, eltern->VisualChildrenCount() - 1);
            return;
        default:
            const Ref<Layout::Canvas> halt(&e);
            static_cast<Layout::Canvas&>(*e.VisualParent()).Children.Remove(&e);
            return Haenge(halt);
        }
    }

    std::mt19937 zufall_;
    const Ref<Layout::Canvas> wurzel_ = Neu<Layout::Canvas>();
    std::vector<Ref<Layout::Canvas>> alle_;
    Darstellung bild_{*wurzel_};
};

TEST(Zufallsfenster, ZeigenWasEinVollesBildZeigt) {
    const auto tag = uint32_t(std::time(nullptr) / (24 * 60 * 60)); // other windows each day
    for (uint32_t saat = tag * 10'000; saat < tag * 10'000 + 1'500; saat++) {
        Zufallsbaum baum(saat);
        for (int bild = 0; bild < 40; bild++)
            ASSERT_TRUE(baum.StimmtNachAenderungen()) << "seed " << saat << ", frame " << bild;
    }
}

TEST(Zufallsfenster, GespiegeltesKommtZurueck) {
    auto flaeche = [](double links, double breite) {
        auto c = Neu<Layout::Canvas>();
        c->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0}));
        Layout::Canvas::SetLeft(*c, links);
        c->SetWidth(breite);
        c->SetHeight(5);
        return c;
    };
    auto wurzel = Neu<Layout::Canvas>(), aussen = flaeche(-20, 4), innen = flaeche(25, 4);
    wurzel->Children.Add(aussen);
    aussen->Children.Add(innen);
    Darstellung bild(*wurzel);
    auto gesehen = [&] { return bild.Zeichne({20, 10}, 1), bild.Flaeche()->Zeile(2)[7] == 0xFF00'0000; };
    EXPECT_TRUE(gesehen());
    aussen->SetFlowDirection(FlowDirection::RightToLeft);
    EXPECT_FALSE(gesehen());
    aussen->SetFlowDirection(FlowDirection::LeftToRight);
    EXPECT_TRUE(gesehen());
}

} // namespace
} // namespace Tervan::UI::Hosts
