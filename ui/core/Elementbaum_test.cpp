#include "basis/Testfehler.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/LayoutManager.h"
#include <gtest/gtest.h>
namespace Tervan::UI {
namespace {
class Kasten : public FrameworkElement {
    TERVAN_KLASSE(Kasten, FrameworkElement, u"Test")
};
TEST(Elementbaum, LegtAus) {
    auto a = Neu<Kasten>(), b = Neu<Kasten>();
    a->AddVisualChild(b);
    b->SetWidth(50);
    b->SetHeight(20);
    EXPECT_TRUE(LayoutManager::Aktualisiere(*a, {200, 100}));
    EXPECT_EQ(b->Lage(), (Rect{75, 40, 50, 20}));
    EXPECT_EQ(a->HitTest({80, 45}), b.get());
}
} // namespace
} // namespace Tervan::UI
