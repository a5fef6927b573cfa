#include "ui/controls/listen/ItemsRepeater.h"

#include "ui/controls/listen/Reihenprobe.h"
#include "ui/core/LayoutManager.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

/// As long as the number that it shows.
class Strecke : public FrameworkElement {
    TERVAN_KLASSE(Strecke, FrameworkElement, u"Test")
protected:
    void Aufbau() override {
        FrameworkElement::Aufbau();
        HoereMit();
    }
    Size MeasureOverride(Size) override {
        const auto* laenge = Entpacke<int>(DataContext());
        return laenge ? Size{double(*laenge), double(*laenge)} : Size();
    }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override {
        FrameworkElement::EigenschaftGeaendert(eigenschaft);
        if (&eigenschaft == &DataContextProperty)
            InvalidateMeasure();
    }
};

/// Numbers as elements of that length, in a view 100 long.
struct Probe {
    Probe() {
        repeater->SetUseLayoutRounding(false);
        repeater->SetItemTemplate(Neu<DataTemplate>([](Objekt*) { return Neu<Strecke>(); }));
        repeater->ElementPrepared +=
            [this](ItemsRepeater&, UIElement& e, int32_t index) { offene[&e] = index; };
        repeater->ElementClearing += [this](ItemsRepeater&, UIElement& e) { offene.erase(&e); };
    }
    /// The items that exist with their places: "3@-10 4@20".
    std::string Lagen() {
        EXPECT_TRUE(LayoutManager::Aktualisiere(*repeater, {100, 100}));
        std::map<int32_t, int> lagen;
        for (UIElement& kind : repeater->Kinder<UIElement>())
            if (const int32_t index = repeater->GetElementIndex(kind); index >= 0) {
                lagen[index] = int(std::lround(waagrecht ? kind.Lage().X : kind.Lage().Y));
                EXPECT_EQ(offene[&kind], index);
            }
        EXPECT_EQ(lagen.size(), offene.size());
        std::string text;
        for (const auto& [index, ort] : lagen)
            text += (text.empty() ? "" : " ") + std::to_string(index) + "@" + std::to_string(ort);
        return text;
    }
    Ref<ItemsRepeater> repeater = Neu<ItemsRepeater>();
    std::map<UIElement*, int32_t> offene; // with the index that was told
    bool waagrecht = false;
};

TEST(ItemsRepeater, HatNurWasManSieht) {
    Probe p;
    p.repeater->SetCacheLength(0);
    EXPECT_EQ(p.Lagen(), "");
    for (int i = 0; i < 1000; i++)
        p.repeater->Items().Add(40);
    EXPECT_EQ(p.Lagen(), "0@0 1@40 2@80");
    p.repeater->BringIndexIntoView(999);
    EXPECT_EQ(p.Lagen(), "997@-20 998@20 999@60");
    p.repeater->Items().Add(30); // the end stays in sight
    p.Lagen();
    p.repeater->SetOffset({0, 1e9});
    EXPECT_EQ(p.Lagen(), "998@-10 999@30 1000@70");

    auto stapel = Neu<StackLayout>();
    stapel->SetSpacing(10);
    p.repeater->SetLayout(stapel);
    p.repeater->SetOffset({0, 0});
    EXPECT_EQ(p.Lagen(), "0@0 1@50");
    stapel->SetOrientation(Layout::Orientation::Horizontal);
    p.waagrecht = true;
    EXPECT_EQ(p.Lagen(), "0@0 1@50");
    p.repeater->SetOffset({75, 0});
    EXPECT_EQ(p.Lagen(), "1@-25 2@25 3@75");
    EXPECT_EQ(p.repeater->ExtentSize().Width, 1001 * 50 - 10);
}

/// The first item lets the others seem longer than they are.
TEST(ItemsRepeater, ZeigtAllesWennEsDochHineinpasst) {
    Probe p;
    p.repeater->SetCacheLength(0);
    for (const int laenge : {46, 10, 10, 10})
        p.repeater->Items().Add(laenge);
    p.repeater->BringIndexIntoView(3);
    EXPECT_EQ(p.Lagen(), "0@0 1@46 2@56 3@66");
}

TEST(ItemsRepeater, WerEinElementBekommtDarfAndereHinzufuegenUndEntfernen) {
    for (const int ziel : {2, 4}) {
        Probe p;
        for (int i = 0; i < 3; i++)
            p.repeater->Items().Add(20);
        p.repeater->ElementPrepared += [ziel](ItemsRepeater& repeater, UIElement&, int32_t index) {
            ItemCollection& items = repeater.Items();
            EXPECT_LT(index, items.Count());
            while (items.Count() > ziel)
                items.RemoveAt(ziel);
            if (index == items.Count() - 1 && index < ziel - 1) // as lists do that load more at their end
                items.Add(20);
        };
        EXPECT_EQ(p.Lagen(), ziel == 2 ? "0@0 1@20" : "0@0 1@20 2@40 3@60");
    }
}

/// Whatever happens, the elements in sight follow each other without a gap.
TEST(ItemsRepeater, LaesstKeineLuecken) {
    std::mt19937 zufall(5);
    auto zahl = [&](int grenze) { return int(zufall() % unsigned(grenze)); };
    Probe p;
    auto& items = p.repeater->Items();
    for (int i = 0; i < 300; i++)
        items.Add(5 + zahl(60));
    auto lage = [&](int32_t index) -> std::optional<Rect> {
        for (UIElement& kind : p.repeater->Kinder<UIElement>())
            if (p.repeater->GetElementIndex(kind) == index)
                return kind.Lage();
        return std::nullopt;
    };
    for (int schritt = 0; schritt < 300; schritt++) {
        std::optional<Rect> bleibt; // of the last one, when another is appended
        switch (zahl(6)) {
        case 0:
            items.Insert(zahl(items.Count()), 5 + zahl(60));
            break;
        case 5:
            if (zahl(2))
                p.repeater->BringIndexIntoView(items.Count() - 1 - zahl(20));
            p.Lagen();
            bleibt = lage(items.Count() - 1);
            items.Add(5 + zahl(60));
            p.Lagen();
            if (bleibt && bleibt->Y < 100) {
                ASSERT_NEAR(lage(items.Count() - 2)->Y, bleibt->Y, 1e-6) << schritt;
            }
            break;
        case 1:
            items.RemoveAt(zahl(items.Count()));
            break;
        case 2: {
            const int32_t ziel = zahl(items.Count());
            p.repeater->BringIndexIntoView(ziel);
            p.Lagen();
            const auto gezeigt = lage(ziel);
            ASSERT_TRUE(gezeigt && gezeigt->Y > -1e-6 && gezeigt->Bottom() < 100 + 1e-6) << schritt;
            break;
        }
        default:
            p.repeater->SetOffset({0, p.repeater->Offset().Y + zahl(400) - 200});
        }
        p.Lagen();
        double bisher = Unbestimmt, oben = 1e9;
        for (int32_t i = 0; i < items.Count(); i++)
            for (UIElement& kind : p.repeater->Kinder<UIElement>())
                if (p.repeater->GetElementIndex(kind) == i) {
                    ASSERT_TRUE(std::isnan(bisher) || std::abs(kind.Lage().Y - bisher) < 1e-6) << schritt;
                    ASSERT_EQ(kind.Lage().Height, *Entpacke<int>(items.Item(i))) << schritt;
                    oben = std::min(oben, kind.Lage().Y);
                    bisher = kind.Lage().Bottom();
                }
        ASSERT_LE(oben, 0) << schritt;
        ASSERT_GE(bisher, 100 - 1e-6) << schritt;
    }
}

TEST(ItemsRepeater, WerTipptBehaeltSeinElementAuchAusserSicht) {
    std::vector<Ref<Tippfeld>> felder;
    auto repeater = Neu<ItemsRepeater>();
    repeater->SetItemTemplate(
        Neu<DataTemplate>([&](Objekt*) { return felder.emplace_back(Neu<Tippfeld>()); }));
    for (int i = 0; i < 1000; i++)
        repeater->Items().Add(i);
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetContent(repeater);
    Hosts::Probefenster fenster(rolle, 100, 100);
    fenster->Bilder();
    const Ref<Tippfeld> erstes = felder.front();
    erstes->Focus();
    fenster->Rolle({50, 50}, -100);
    fenster->Bilder();
    EXPECT_GT(repeater->Offset().Y, 1000);
    fenster->Tippe(u"a");
    repeater->Items().Insert(0, -1);
    fenster->Bilder();
    fenster->Tippe(u"b");
    EXPECT_EQ(erstes->Text, u"ab");
    fenster->Rolle({50, 50}, 1000);
    fenster->Bilder();
    EXPECT_EQ(fenster->Mitte(*erstes).Y, 30);
}

/// What stands elsewhere leaves a gap, and the items behind it are there.
TEST(ItemsRepeater, ElementeDieWoandersStehenBleibenDort) {
    Probe p;
    auto dort = Neu<Layout::Panel>();
    auto element = Neu<Strecke>();
    dort->FuegeHinzu(element);
    p.repeater->Items().Add(40);
    p.repeater->Items().Add(Ref<Objekt>(element));
    p.repeater->Items().Add(40);
    EXPECT_EQ(p.Lagen(), "0@0 1@40 2@40");
    EXPECT_EQ(element->VisualParent(), dort.get());
}

} // namespace
} // namespace Tervan::UI::Controls
