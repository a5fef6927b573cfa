#include "ui/text/Textzeiger.h"

#include "ui/text/TextBlock.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {

TEST(Textzeiger, WaehltSoVielWieGeklicktWurde) {
    using enum Textzeiger::Einheit;
    using Auswahl = Textzeiger::Auswahl;
    const auto element = Neu<TextBlock>();
    Textzeiger zeiger(*element);
    auto zehner = [](int32_t ort, Textzeiger::Einheit) {
        return Textbereich{ort / 10 * 10, ort / 10 * 10 + 10};
    };
    EXPECT_EQ(zeiger.Beginne(Zeichen, 25, {}, zehner), (Auswahl{25, 25}));
    EXPECT_EQ(zeiger.Ziehe(3, 25, zehner), (Auswahl{25, 3}));
    EXPECT_EQ(zeiger.Beginne(Zeichen, 25, 7, zehner), (Auswahl{7, 25}));
    EXPECT_EQ(zeiger.Beginne(Wort, 25, 7, zehner), (Auswahl{20, 30}));
    EXPECT_EQ(zeiger.Ziehe(47, 20, zehner), (Auswahl{20, 50}));
    EXPECT_EQ(zeiger.Ziehe(3, 20, zehner), (Auswahl{30, 0})) << "what it began with stays selected";
}

} // namespace Tervan::UI::Controls
