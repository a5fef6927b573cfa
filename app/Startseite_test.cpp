#include "app/Startseite.h"

#include "basis/Text.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {
namespace {

using UI::Eingabe::Key;

TEST(Startseite, FolgtRadZeigerUndTasten) {
    auto host = Neu<UI::Hosts::HeadlessHost>();
    auto fenster = ErzeugeStartfenster();
    fenster->Show(host);
    const Ref<UI::Hosts::HeadlessFenster> bild = host->Fenster()[0];
    bild->Bilder();
    auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*fenster);
    auto fokus = [&] {
        auto* knopf = Als<UI::Controls::Button>(eingabe->FokusElement());
        return knopf ? knopf->Content()->ToString() : std::u16string();
    };

    bild->Klicke({100, 250});
    const std::u16string erster = fokus();
    EXPECT_TRUE(erster.starts_with(u"Eintrag ")) << NachUtf8(erster);
    bild->Taste(Key::Down);
    bild->Taste(Key::Enter);
    bild->Bilder();
    EXPECT_NE(fokus(), erster);
    bild->BehalteBild(u"Startseite");

    bild->Rolle({100, 250}, -10);
    bild->Bilder();
    bild->Klicke({100, 250});
    EXPECT_NE(fokus(), erster);

    bild->Taste(Key::D, UI::Eingabe::ModifierKeys::Alt);
    bild->Bilder();
    bild->Taste(Key::B);
    EXPECT_TRUE(bild->IstGeschlossen());
}

} // namespace
} // namespace Tervan::Studio
