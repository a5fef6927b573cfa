/*
 * Checks how names, text direction, resources, styles and data contexts pass from one element to
 * another. The trees are built from a test element whose overrides answer from public fields, so a
 * test can make it a name scope, give it content outside the visual tree, or run code while
 * resources are being read. The tests change something in a tree and look at the effect on other
 * elements; some then take the tree apart and check what is left.
 */
#include "ui/core/FrameworkElement.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"

#include <gtest/gtest.h>

namespace Tervan::UI {
namespace {

class Teil : public FrameworkElement {
    TERVAN_KLASSE(Teil, FrameworkElement, u"Test")

public:
    explicit Teil(std::u16string name = {}) { SetName(name); }
    bool Namensbereich = false;
    Ref<Visual> Inhalt;
    std::function<void()> BeiRessourcen;
    int Gelesen = 0;

private:
    bool IstNamensbereich() const override { return Namensbereich; }
    Visual* InhaltAnderswo() const override { return Inhalt.get(); }
    void OnRessourcenGeaendert() override {
        Gelesen++;
        if (BeiRessourcen)
            BeiRessourcen();
    }
};
// Derived from Teil so that a style for Teil can reach it, while one made for Knopf is refused by
// a plain Teil.
class Knopf : public Teil {
    TERVAN_KLASSE(Knopf, Teil, u"Test")
public:
    using Teil::Teil;
};

TEST(FrameworkElement, FindNameAchtetFremdeNamen) {
    auto fenster = Neu<Teil>(), maske = Neu<Teil>(u"maske"), innen = Neu<Teil>(u"innen"),
         popup = Neu<Teil>(u"popup"), schild = Neu<Teil>(u"schild");
    fenster->AddVisualChild(maske);
    maske->AddVisualChild(innen);
    fenster->Inhalt = popup;
    popup->AddVisualChild(schild);
    // Two scopes, one inside the other: maske itself is named in that of fenster, its child innen
    // only in its own. schild is found through Inhalt, although popup is no visual child of
    // fenster.
    fenster->Namensbereich = maske->Namensbereich = true;
    EXPECT_EQ(fenster->FindName(u"maske"), maske.get());
    EXPECT_EQ(fenster->FindName(u"innen"), nullptr);
    EXPECT_EQ(maske->FindName(u"innen"), innen.get());
    EXPECT_EQ(fenster->FindName(u"schild"), schild.get());
    EXPECT_EQ(fenster->FindName(u""), nullptr);
    for (auto [name, gilt] :
         {std::pair(u"", true), {u"_a1", true}, {u"Größe", true}, {u"1a", false}, {u"a-b", false}})
        EXPECT_EQ(FrameworkElement::IstName(name), gilt) << NachUtf8(name);
}

TEST(FrameworkElement, RightToLeftFragtNachDemEigenenWert) {
    auto element = Neu<Teil>(), kind = Neu<Teil>();
    element->AddVisualChild(kind);
    element->SetRightToLeft(RightToLeft::Yes);
    EXPECT_EQ(element->RightToLeft(), RightToLeft::Yes);
    EXPECT_EQ(kind->RightToLeft(), RightToLeft::Inherit);
    EXPECT_EQ(kind->FlowDirection(), FlowDirection::RightToLeft);
    auto stil = Neu<Style>(Teil::Klasse());
    // MatchParent from a style sets no direction of its own: kind goes on following element, to
    // RightToLeft and, below, back to LeftToRight.
    kind->SetStyle(stil->Setze(FrameworkElement::FlowDirectionProperty, FlowDirection::MatchParent));
    EXPECT_EQ(kind->FlowDirection(), FlowDirection::RightToLeft);
    element->SetRightToLeft(RightToLeft::Inherit);
    EXPECT_EQ(kind->FlowDirection(), FlowDirection::LeftToRight);
    EXPECT_EQ(Fehlertext([&] { element->SetRightToLeft(RightToLeft(3)); }),
              "ArgumentOutOfRangeException value: Unbekannter Wert.");
}

// Resources -----------------------------------------------------------------------------------

const RessourcenSchluessel<double> Breite(u"Breite"), Hoehe(u"Hoehe");

// The search from menue goes by way of the owner: entry, knopf, inhalt, window, and the theme
// last. Each value set below stands nearer to menue than the one before, so 3 wins there, while
// inhalt, above knopf, still sees 2.
TEST(Ressourcen, DasNaechsteGilt) {
    auto inhalt = Neu<Teil>(), knopf = Neu<Teil>(), menue = Neu<Teil>();
    auto fenster = Neu<Fensterwurzel>(*inhalt);
    inhalt->AddVisualChild(knopf);
    auto eintrag = Neu<OverlayEintrag>(*knopf);
    eintrag->SetChild(menue);
    fenster->Overlays().Oeffne(eintrag);
    EXPECT_EQ(menue->TryFindResource(Breite), std::nullopt);
    auto theme = Neu<Theme>(u"Test");
    theme->Ressourcen->Setze(Breite, 1);
    fenster->SetTheme(theme);
    EXPECT_EQ(menue->TryFindResource(Breite), 1);
    fenster->Resources().Setze(Breite, 2);
    EXPECT_EQ(menue->TryFindResource(Breite), 2);
    knopf->Resources().Setze(Breite, 3);
    EXPECT_EQ(menue->TryFindResource(Breite), 3);
    EXPECT_EQ(inhalt->TryFindResource(Breite), 2);
    EXPECT_EQ(menue->Gelesen, 2); // once for each change above it
}

// While resources are read anew, others change: in this window and in a tree apart.
TEST(Ressourcen, KeinWeitererLaufGehtVerloren) {
    auto fenster = Neu<Teil>(), kind = Neu<Teil>(), anderswo = Neu<Teil>();
    fenster->AddVisualChild(kind);
    fenster->Resources();
    anderswo->Resources();
    kind->BeiRessourcen = [&] {
        fenster->Resources().Setze(Hoehe, 5);
        anderswo->Resources().Setze(Hoehe, 5);
    };
    // The callback writes above kind and into a tree apart while this change is still being passed
    // on. Both writes must be delivered, once each.
    kind->Resources().Setze(Breite, 1);
    EXPECT_EQ(fenster->Gelesen, 1);
    EXPECT_EQ(anderswo->Gelesen, 1);

    kind->Resources().Setze(Hoehe, 0);
    kind->TryFindResource(Breite);
    // Each run writes the key again and thereby asks for the next: from 0, the first run writes 1
    // and the 64th writes 64. Then the exception ends it, and the last value written stays.
    kind->BeiRessourcen = [&] { kind->Resources().Setze(Hoehe, *kind->TryFindResource(Hoehe) + 1); };
    EXPECT_EQ(Fehlertext([&] { kind->Resources().Setze(Breite, 2); }),
              "InvalidOperationException: Ressourcenänderungen lösen sich über 64 Läufe gegenseitig aus (ein "
              "Rückruf schreibt immer wieder in ein Wörterbuch); das weitere Nachlaufen entfällt.");
    EXPECT_EQ(kind->TryFindResource(Hoehe), 64);
}

TEST(Ressourcen, WerUmziehtLaesstSieZurueck) {
    auto fenster = Neu<Teil>(), seite = Neu<Teil>(), teil = Neu<Teil>(), anderes = Neu<Teil>();
    fenster->Resources().Setze(Breite, 1);
    fenster->AddVisualChild(seite);
    seite->AddVisualChild(teil);
    // Two steps, so that teil leaves a parent which has no resources above it any more. It must
    // still read anew later, as it once stood below those of fenster.
    fenster->RemoveVisualChild(seite.get());
    seite->RemoveVisualChild(teil.get());
    teil->Gelesen = 0;
    for (int i = 0; i < 2; i++) {
        anderes->AddVisualChild(teil);
        // The count isn't reset between rounds: the first move reads anew, the second, between
        // places without resources, adds nothing.
        EXPECT_EQ(teil->Gelesen, 1);
        anderes->RemoveVisualChild(teil.get());
    }
}

// Styles --------------------------------------------------------------------------------------

TEST(Stil, EigenerStilVorDemDesThemes) {
    auto theme = Neu<Theme>(u"Test");
    // Width is a fixed value, Height a key looked up from where the element stands, so it takes
    // effect once flaeche has a value for it.
    theme->SetzeStil(Teil::Klasse(), Neu<Style>(Teil::Klasse())
                                         ->Setze(FrameworkElement::WidthProperty, 10)
                                         ->Setze(FrameworkElement::HeightProperty, Hoehe));
    const Ref<Teil> flaeche = Neu<Teil>(), knopf = Neu<Knopf>();
    flaeche->AddVisualChild(knopf);
    flaeche->SetTheme(theme);
    EXPECT_EQ(knopf->Width(), 10);
    flaeche->Resources().Setze(Hoehe, 7);
    EXPECT_EQ(knopf->Height(), 7);

    knopf->SetStyle(Neu<Style>(Knopf::Klasse())->Setze(FrameworkElement::WidthProperty, 20));
    EXPECT_EQ(knopf->Width(), 20);
    EXPECT_EQ(Fehlertext([&] { flaeche->SetStyle(knopf->Style()); }),
              "InvalidOperationException: Der Style für Knopf passt nicht auf Teil.");
    EXPECT_EQ(flaeche->Width(), 10);

    flaeche->RemoveVisualChild(knopf.get());
    EXPECT_EQ(knopf->Width(), 20);
    knopf->SetStyle(nullptr);
    EXPECT_NE(knopf->Width(), knopf->Width()); // NaN: neither theme nor style
}

TEST(FrameworkElement, DatenDieDasElementSelbstSindHaltenEsNicht) {
    auto seite = Neu<Teil>(), kind = Neu<Teil>();
    seite->AddVisualChild(kind);
    // seite is its own data context; a counted reference to itself would keep it alive for ever.
    seite->SetDataContext(seite);
    EXPECT_EQ(kind->DataContext(), seite.get());
    const Schwach<Teil> lebt(seite);
    seite = nullptr;
    EXPECT_FALSE(lebt.Hole());
    EXPECT_EQ(kind->DataContext(), nullptr);
}

TEST(Stil, DerLetzteGiltAuchWennEinStilDenNaechstenSetzt) {
    auto knopf = Neu<Knopf>();
    auto breit = Neu<Style>(Knopf::Klasse())->Setze(FrameworkElement::WidthProperty, 100),
         hoch = Neu<Style>(Knopf::Klasse())->Setze(FrameworkElement::HeightProperty, 50);
    // Setting breit makes Width 100, and this callback sets hoch before SetStyle(breit) has
    // returned. The later style has to win whole: Height 50, and nothing left of Width.
    knopf->Abonniere(FrameworkElement::WidthProperty, [&] { knopf->SetStyle(hoch); });
    knopf->SetStyle(breit);
    EXPECT_EQ(knopf->Height(), 50);
    EXPECT_NE(knopf->Width(), knopf->Width());
    // Width is unset already and doesn't change here, so the callback doesn't bring hoch back.
    knopf->SetStyle(nullptr);
    EXPECT_NE(knopf->Height(), knopf->Height());
}

} // namespace
} // namespace Tervan::UI
