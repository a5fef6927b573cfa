#include "app/Startseite.h"

#include "app/Rollliste.h"
#include "ui/controls/text/TextBlock.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/themes/Schlicht.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {
namespace {

TEST(Startseite, DieListeFolgtRadZeigerUndTasten) {
    UI::Theme::SetzeStandard(UI::Themes::Schlicht);
    auto host = Neu<UI::Hosts::HeadlessHost>();
    auto fenster = ErzeugeStartfenster();
    fenster->Show(host);
    UI::Hosts::HeadlessFenster& bild = *host->Fenster()[0];
    bild.Bilder();
    bild.Klicke({100, 200});
    auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*fenster);
    auto* liste = Als<Rollliste>(eingabe->FokusElement());
    ASSERT_TRUE(liste);
    const size_t erste = liste->Gewaehlt();
    bild.Taste(UI::Eingabe::Key::Down);
    EXPECT_EQ(liste->Gewaehlt(), erste + 1);
    bild.Rolle({100, 200}, -5);
    bild.Bilder();
    bild.BehalteBild(u"Startseite");
    bild.Klicke({100, 200});
    EXPECT_EQ(liste->Gewaehlt(), erste + 10);
    bild.Taste(UI::Eingabe::Key::End);
    EXPECT_EQ(liste->Gewaehlt(), 59);
    fenster->Close();
}

} // namespace
} // namespace Tervan::Studio
