/*
 * Feeds one bar a series of profile lists and checks which profile is selected after each. State
 * carries over from step to step, so their order matters.
 */
#include "app/fenster/StartLeiste.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {

TEST(StartLeiste, WasDaStehtBleibt) {
    constexpr struct {
        std::u16string_view Profile, Gemerktes, Erwartetes;
    } Schritte[] = {
        {u"b", u"", u"b"},  {u"ab", u"", u"b"}, {u"a", u"", u"a"},    // while the build writes the other one
        {u"ab", u"", u"b"}, {u"ca", u"", u"a"}, {u"cab", u"c", u"c"}, // its extension has come later
        {u"", u"", u""},    {u"ab", u"", u"a"},                       // another folder
    };
    const auto leiste = Neu<StartLeiste>();
    for (const auto& schritt : Schritte) {
        std::vector<StartprofilEintrag> profile;
        for (const char16_t name : schritt.Profile)
            profile.push_back({u"e", Startprofil{.Id = std::u16string(1, name)}});
        // An empty `Gemerktes` gives the key "e/", which matches no profile here. At "ca", b is
        // gone and c comes first, yet a is expected because it has stood there before.
        leiste->Setze(profile, u"e/" + std::u16string(schritt.Gemerktes));
        const auto* gewaehltes = leiste->Gewaehlt();
        EXPECT_EQ(gewaehltes ? gewaehltes->Profil->Id : u"", schritt.Erwartetes);
    }
}

} // namespace Tervan::Studio::App
