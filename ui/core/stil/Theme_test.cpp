#include "ui/core/stil/Theme.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/stil/Style.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

class Grundknopf : public FrameworkElement {
    TERVAN_KLASSE(Grundknopf, FrameworkElement, u"Test")
};
class Knopf : public Grundknopf {
    TERVAN_KLASSE(Knopf, Grundknopf, u"Test")
};

TEST(Theme, StileGeltenAuchFuerAbgeleiteteKlassen) {
    auto theme = Neu<Theme>(u"Test");
    auto grund = Neu<Style>(Grundknopf::Klasse()), eigener = Neu<Style>(Grundknopf::Klasse());
    theme->SetzeStil(Grundknopf::Klasse(), grund);
    EXPECT_EQ(theme->StilFuer(Knopf::Klasse()), grund);
    theme->SetzeStil(Knopf::Klasse(), eigener);
    EXPECT_EQ(theme->StilFuer(Knopf::Klasse()), eigener);
    EXPECT_EQ(theme->StilFuer(FrameworkElement::Klasse()), nullptr);

    EXPECT_EQ(Fehlertext([&] { theme->SetzeStil(Grundknopf::Klasse(), Neu<Style>(Knopf::Klasse())); }),
              "ArgumentException stil: Der Style für Knopf passt nicht auf Grundknopf.");
    theme->Ressourcen->FriereEin();
    EXPECT_EQ(Fehlertext([&] { theme->SetzeStil(Knopf::Klasse(), grund); }),
              "InvalidOperationException: Das Theme ist eingefroren und kann nicht geändert werden.");
}

class Skala : public FrameworkElement {
    TERVAN_KLASSE(Skala, FrameworkElement, u"Test")
};
class Feinskala : public Skala {
    TERVAN_KLASSE(Feinskala, Skala, u"Test")
};

TEST(Theme, KlassenBringenEigeneStileMit) {
    static int laeufe;
    laeufe = 0;
    Theme::RegistriereStandard(Skala::Klasse(), [](Theme&) {
        laeufe++;
        return Neu<Style>(Skala::Klasse());
    });
    Theme::RegistriereStandard(Feinskala::Klasse(), [](Theme& theme) {
        laeufe++;
        return theme.StilFuer(Feinskala::Klasse());
    });
    auto theme = Neu<Theme>(u"Test");
    auto stil = theme->StilFuer(Skala::Klasse());
    EXPECT_EQ(theme->StilFuer(Skala::Klasse()), stil);
    EXPECT_EQ(laeufe, 1);

    // A factory that fails isn't asked again; the base class's style takes its place.
    EXPECT_EQ(Fehlertext([&] { theme->StilFuer(Feinskala::Klasse()); }),
              "InvalidOperationException: Die Fabrik des Standard-Styles für Feinskala in „Test“ ruft sich "
              "selbst.");
    EXPECT_EQ(theme->StilFuer(Feinskala::Klasse()), stil);
    EXPECT_EQ(laeufe, 2);
}

} // namespace
} // namespace Tervan::UI
