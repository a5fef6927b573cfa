/*
 * Checks that the built-in manifest parses, that the register takes it without a message, and that
 * the file menu comes out in order.
 */
#include "app/kern/StudioManifest.h"

#include "app/kern/BeitragsRegister.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(StudioManifest, AllesGilt) {
    const Beitraege& b = StudioManifest().Beitraege;
    // These numbers change with every entry added to the text or removed from it.
    EXPECT_EQ(b.Befehle.size(), 51u);
    EXPECT_EQ(b.Menues.size(), 54u);
    EXPECT_EQ(b.Leisten.size(), 12u);
    EXPECT_EQ(b.Kuerzel.size(), 37u);
    EXPECT_EQ(b.Einstellungen.size(), 2u);

    auto beitraege = Neu<BeitragsRegister>(Neu<BefehlsRegister>());
    EXPECT_EQ(beitraege->Fuege(StudioManifest()), std::vector<std::u16string>());
    auto datei = beitraege->Menue(u"hauptmenue/datei", KontextWerte());
    std::u16string titel;
    for (auto& e : datei)
        titel += (e.IstTrenner ? u"-" : e.Titel) + u"|";
    EXPECT_EQ(titel, u"Öffnen|-|Schliessen|Ordner schliessen|-|Speichern|Alle speichern|-|Beenden|");
    // 1@1 comes before 1@2, though the text lists them the other way round.
    EXPECT_EQ(datei[0].Kinder[0].Titel, u"Datei öffnen…");
}

} // namespace Tervan::Studio
