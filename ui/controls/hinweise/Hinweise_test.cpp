#include "ui/controls/hinweise/Card.h"
#include "ui/controls/hinweise/InfoBadge.h"
#include "ui/controls/hinweise/InfoBar.h"
#include "ui/controls/hinweise/NotificationCard.h"
#include "ui/controls/hinweise/TeachingTip.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Hosts::Probefenster;

TEST(InfoBar, SchliesstWennNiemandWiderspricht) {
    auto leiste = Neu<InfoBar>();
    leiste->SetTitle(u"Gespeichert");
    leiste->SetMessage(u"Alle Dateien sind gesichert.");
    std::string folge;
    bool halte = false;
    leiste->CloseButtonClick += [&](InfoBar&, RoutedEventArgs&) { folge += "Klick "; };
    leiste->Closing += [&](InfoBar&, InfoBarClosingEventArgs& e) {
        folge += "Closing" + std::to_string(int(e.Ursache)) + " ";
        e.Abbruch = halte;
    };
    leiste->Closed += [&](InfoBar&, const InfoBarClosedEventArgs& e) {
        folge += "Closed" + std::to_string(int(e.Ursache)) + " ";
    };
    Probefenster fenster(leiste, 500, 200);
    fenster->Bilder();
    EXPECT_EQ(leiste->DesiredSize().Height, 0);
    leiste->SetIsOpen(true);
    fenster->Bilder();
    EXPECT_GT(leiste->DesiredSize().Height, 40);
    EXPECT_NE(fenster->Vorgelesen().find("Benachrichtigung \"Gespeichert\""), std::string::npos);
    fenster->BehalteBild(u"infobar");

    leiste->SetIsOpen(false);
    EXPECT_EQ(std::exchange(folge, {}), "Closing1 Closed1 ");
    halte = true;
    leiste->SetIsOpen(true);
    leiste->SetIsOpen(false);
    EXPECT_TRUE(leiste->IsOpen());
    auto& kreuz = *leiste->GetTemplateChild<ButtonBase>(u"PART_Schliessen");
    fenster->Klicke(kreuz);
    EXPECT_TRUE(leiste->IsOpen());
    halte = false;
    fenster->Klicke(kreuz);
    EXPECT_FALSE(leiste->IsOpen());
    EXPECT_EQ(std::exchange(folge, {}), "Closing1 Klick Closing0 Klick Closing0 Closed0 ");

    leiste->SetIsOpen(true);
    leiste->Closing += [](InfoBar& bar, InfoBarClosingEventArgs&) { bar.SetIsOpen(false); };
    fenster->Bilder();
    fenster->Klicke(kreuz);
    EXPECT_EQ(folge, "Klick Closing0 Closed0 ");
}

TEST(InfoBadge, ZeigtZahlZeichenOderPunkt) {
    auto badge = Neu<InfoBadge>();
    Probefenster fenster(badge, 60, 40);
    auto groesse = [&] { return fenster->Bilder(), badge->DesiredSize(); };
    EXPECT_EQ(groesse(), (Size{8, 8}));
    EXPECT_EQ(badge->Automation().Name(), u"Hinweis");
    badge->SetValue(0);
    EXPECT_EQ(groesse().Height, 16);
    badge->SetValue(100);
    EXPECT_EQ(badge->Automation().Name(), u"99+");
    EXPECT_GT(groesse().Width, 20);
    badge->SetIcon(Symbole::Haken());
    EXPECT_EQ(groesse(), (Size{16, 16}));
    EXPECT_EQ(badge->Anzeige(), u"");
}

TEST(Badge, FolgtSeinemElement) {
    auto knopf = Neu<Button>();
    knopf->SetContent(u"Postfach");
    auto badge = Neu<InfoBadge>();
    badge->SetValue(3);
    Badge::SetInhalt(*knopf, badge); // before there is a window
    auto luft = Neu<Border>();
    luft->SetHeight(200);
    auto stapel = Neu<Layout::StackPanel>();
    stapel->FuegeHinzu(knopf);
    stapel->FuegeHinzu(luft);
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetMargin({20, 20, 20, 20});
    roller->SetContent(stapel);
    Probefenster fenster(roller, 200, 120);
    fenster->Bilder();

    const Point ecke = knopf->LokalZuWurzel().Transform({knopf->ActualWidth(), 0});
    const Point mitte = fenster->Mitte(*badge);
    EXPECT_NEAR(mitte.X, ecke.X, 1);
    EXPECT_NEAR(mitte.Y, ecke.Y, 1);
    fenster->BehalteBild(u"badge");
    auto& eintrag = static_cast<UIElement&>(*badge->VisualParent());
    auto sichtbar = [&] { return fenster->Bilder(), eintrag.Visibility() == Visibility::Visible; };
    EXPECT_TRUE(sichtbar());
    roller->ScrolleZu({0, 100});
    EXPECT_FALSE(sichtbar());
    roller->ScrolleZu({0, 0});
    EXPECT_TRUE(sichtbar());
    knopf->SetVisibility(Visibility::Collapsed);
    EXPECT_FALSE(sichtbar());
    knopf->SetVisibility(Visibility::Visible);

    stapel->Entferne(knopf.get());
    fenster->Bilder();
    EXPECT_FALSE(eintrag.VisualParent());
    stapel->FuegeEin(0, knopf);
    EXPECT_TRUE(sichtbar());
    EXPECT_TRUE(eintrag.VisualParent());
    Badge::SetInhalt(*knopf, nullptr);
    EXPECT_FALSE(badge->VisualParent());
    EXPECT_EQ(fenster.Wurzel().Overlays().VisualChildrenCount(), 0u);
}

TEST(Badge, IstNichtsOffenes) {
    auto stapel = Neu<Layout::StackPanel>();
    for (int i = 0; i < 300; i++) {
        auto knopf = Neu<Border>();
        Badge::SetInhalt(*knopf, Neu<InfoBadge>());
        stapel->FuegeHinzu(knopf);
    }
    Probefenster fenster(stapel, 200, 120);
    fenster->Bilder(); // fails where they count
    const auto weiterer = Neu<OverlayEintrag>(*stapel);
    fenster.Wurzel().Overlays().Oeffne(weiterer);
    EXPECT_TRUE(weiterer->VisualParent());
}

TEST(Card, KlicktWennSieDarf) {
    auto karte = Neu<Card>();
    karte->SetHeader(Verpacke(u"Bericht"));
    karte->SetContent(u"Zwölf Seiten");
    karte->SetMargin({10, 10, 10, 10});
    int klicks = 0;
    karte->AddHandler(Card::ClickEvent, [&](UIElement&, RoutedEventArgs&) { klicks++; });
    Probefenster fenster(karte, 200, 120);
    fenster->Klicke(*karte);
    EXPECT_EQ(klicks, 0);
    EXPECT_FALSE(karte->Focusable());
    karte->SetIsClickable(true);
    fenster->Klicke(*karte);
    EXPECT_EQ(klicks, 1);
    fenster->Druecke(fenster->Mitte(*karte));
    fenster->Lasse({2, 2});
    EXPECT_EQ(klicks, 1);
    fenster->Taste(Key::Enter, ModifierKeys::Shift);
    fenster->Taste(Key::Space);
    EXPECT_EQ(klicks, 2);
    EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n"
                                     "  Schaltflaeche \"Zwölf Seiten\" Fokussiert [Aufrufen]\n"
                                     "    Text \"Bericht\"\n"
                                     "    Text \"Zwölf Seiten\"\n");
    fenster->BehalteBild(u"card");
}

TEST(NotificationCard, MeldetKreuzUndAktion) {
    auto karte = Neu<NotificationCard>();
    karte->SetTitle(u"Fertig");
    karte->SetNotificationType(NotificationType::Error);
    EXPECT_EQ(karte->Automation().LiveSetting(), Automation::AutomationLiveSetting::Assertive);
    auto leiste = Neu<Snackbar>();
    leiste->SetMessage(u"Gelöscht");
    auto stapel = Neu<Layout::StackPanel>();
    stapel->FuegeHinzu(karte);
    stapel->FuegeHinzu(leiste);
    std::string folge;
    karte->AddHandler(ButtonBase::ClickEvent, [&](UIElement&, RoutedEventArgs&) { folge += "Klick "; });
    karte->SchliessenAngefordert += [&](NotificationCard&, RoutedEventArgs&) { folge += "Zu "; };
    leiste->AktionGeklickt += [&](Snackbar&, RoutedEventArgs&) { folge += "Aktion "; };
    leiste->ZeigerUeber = [&](bool da) { folge += da ? "da " : "weg "; };
    Probefenster fenster(stapel, 400, 200);
    fenster->Bilder();
    fenster->Klicke(*karte->GetTemplateChild<UIElement>(u"PART_Schliessen"));
    fenster->Klicke(*karte);
    auto& aktion = *leiste->GetTemplateChild<UIElement>(u"PART_Aktion");
    EXPECT_EQ(aktion.Visibility(), Visibility::Collapsed);
    leiste->SetActionText(u"Rückgängig");
    fenster->Klicke(aktion);
    fenster->Bewege({300, 190});
    EXPECT_EQ(folge, "Zu Klick da Aktion weg ");

    fenster->SetzeGroesse({200, 300}); // narrower than they like to be
    fenster->Bilder();
    EXPECT_EQ(karte->Lage().Width, 200);
    EXPECT_EQ(leiste->Lage().Width, 200);
    fenster->BehalteBild(u"hinweise-schmal");
}

TEST(TeachingTip, ErklaertEinElement) {
    auto knopf = Neu<Button>();
    knopf->SetContent(u"Suchen");
    knopf->SetHorizontalAlignment(HorizontalAlignment::Center);
    auto tipp = Neu<TeachingTip>();
    tipp->SetIsOpen(true);
    EXPECT_FALSE(tipp->IsOpen()); // there is no window
    tipp->SetTarget(knopf.get());
    tipp->SetTitle(u"Neu: Ersetzen");
    tipp->SetSubtitle(u"Gefundenes lässt sich jetzt in einem Zug ersetzen.");
    tipp->SetActionButtonContent(u"Ausprobieren");
    std::string folge;
    bool halte = false;
    tipp->ActionButtonClick += [&](TeachingTip&) { folge += "Aktion "; };
    tipp->CloseButtonClick += [&](TeachingTip&) { folge += "Klick "; };
    tipp->Closing += [&](TeachingTip&, TeachingTipClosingEventArgs& e) { e.Cancel = halte; };
    tipp->Closed += [&](TeachingTip&, const TeachingTipClosedEventArgs& e) {
        folge += "Closed" + std::to_string(int(e.Reason)) + " ";
    };
    Probefenster fenster(knopf, 500, 400);
    fenster->Bilder();
    auto karte = [&]() -> UIElement& {
        fenster->Bilder();
        auto& ebene = fenster.Wurzel().Overlays();
        EXPECT_EQ(ebene.VisualChildrenCount(), 1u);
        return *static_cast<OverlayEintrag&>(ebene.GetVisualChild(0)).Child();
    };
    tipp->SetIsOpen(true);
    EXPECT_EQ(karte().Lage().Y, knopf->LokalZuWurzel().OffsetY + knopf->Kasten().Height + 12);
    EXPECT_NEAR(fenster->Mitte(karte()).X, fenster->Mitte(*knopf).X, 1);
    fenster->BehalteBild(u"teachingtip");
    EXPECT_NE(fenster->Vorgelesen().find("Benachrichtigung \"Neu: Ersetzen\"\n"
                                         "      Schaltflaeche \"Schliessen\" [Aufrufen]\n"),
              std::string::npos);

    halte = true;
    tipp->SetIsOpen(false);
    EXPECT_TRUE(tipp->IsOpen());
    halte = false;
    const Rueckruf<TeachingTip&, TeachingTipClosingEventArgs&> wirft =
        [](TeachingTip&, TeachingTipClosingEventArgs&) { throw InvalidOperationException(u"Nein."); };
    tipp->Closing += wirft;
    EXPECT_THROW(tipp->SetIsOpen(false), InvalidOperationException);
    EXPECT_TRUE(tipp->IsOpen()); // as the card
    tipp->Closing -= wirft;
    tipp->SetIsOpen(false);
    tipp->SetIsLightDismissEnabled(true);
    tipp->SetIsOpen(true);
    karte();
    fenster->Klicke({5, 395});
    EXPECT_FALSE(tipp->IsOpen());
    tipp->SetIsOpen(true);
    karte();
    fenster.Bindung().EingabeVerwaltung().BewegeFokus(false, true);
    EXPECT_EQ(folge, "Closed2 Closed1 ");

    const Schwach<TeachingTip> rest(tipp.get());
    tipp = nullptr; // what is open lives on
    EXPECT_TRUE(rest.Hole());
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(rest.Hole());
}

TEST(TeachingTip, FuehrtVonEinemElementZumNaechsten) {
    auto zeile = Neu<Layout::StackPanel>();
    auto erster = Neu<Button>(), zweiter = Neu<Button>();
    zeile->FuegeHinzu(erster);
    zeile->FuegeHinzu(zweiter);
    erster->SetHeight(100);
    Probefenster fenster(zeile, 500, 400);
    fenster->Bilder();
    auto tipp = Neu<TeachingTip>();
    tipp->SetTarget(erster.get());
    tipp->SetIsOpen(true);
    auto oben = [&] {
        fenster->Bilder();
        auto& ebene = fenster.Wurzel().Overlays();
        return ebene.VisualChildrenCount() ? static_cast<OverlayEintrag&>(ebene.GetVisualChild(0)).Child()
                                           : nullptr;
    };
    const double vorher = oben()->Lage().Y;
    tipp->SetTarget(zweiter.get());
    EXPECT_GT(oben()->Lage().Y, vorher);

    tipp->CloseButtonClick += [&](TeachingTip& t) {
        t.SetIsOpen(false);
        t.SetTarget(erster.get());
        t.SetIsOpen(true);
    };
    for (int i = 0; i < 3; i++)
        fenster->Taste(Key::Tab); // past both to the cross
    fenster->Taste(Key::Escape);
    ASSERT_TRUE(oben());
    EXPECT_EQ(oben()->Lage().Y, vorher);
    tipp->SetIsOpen(false);
}

TEST(TeachingTip, IstNurOffenWennManIhnSieht) {
    auto tipp = Neu<TeachingTip>();
    Probefenster fenster(tipp, 500, 400);
    auto& ebene = fenster.Wurzel().Overlays();
    for (int i = 0; i < 256; i++)
        ebene.Oeffne(Neu<OverlayEintrag>(*tipp));
    EXPECT_THROW(tipp->SetIsOpen(true), InvalidOperationException); // there is too much open
    EXPECT_FALSE(tipp->IsOpen());
    ebene.SchliesseAlle();
    tipp->SetIsOpen(true);
    EXPECT_EQ(ebene.VisualChildrenCount(), 1u);

    tipp->Closing += [](TeachingTip& t, TeachingTipClosingEventArgs&) { t.SetIsOpen(true); };
    tipp->SetIsOpen(false);
    EXPECT_EQ(tipp->IsOpen(), ebene.VisualChildrenCount() == 1);

    tipp->SetIsOpen(true);
    tipp->Closed += [](TeachingTip& t, const TeachingTipClosedEventArgs&) { t.SetIsOpen(true); };
    fenster.Wurzel().LoeseInhalt(); // the next tip can't come any more
    EXPECT_FALSE(tipp->IsOpen());
}

TEST(TeachingTip, FindetPlatz) {
    using enum TeachingTipPlacementMode;
    auto ziel = Neu<Border>();
    ziel->SetWidth(40);
    ziel->SetHeight(40);
    Probefenster fenster(ziel, 700, 300);
    const struct {
        TeachingTipPlacementMode Wunsch;
        Thickness Lage; // of the target
        const char* Ort;
    } faelle[] = {
        {Auto, {330, 20, 0, 0}, "unten"},   {Auto, {330, 240, 0, 0}, "oben"},
        {Top, {330, 20, 0, 0}, "unten"},    {Bottom, {330, 240, 0, 0}, "oben"},
        {Left, {330, 130, 0, 0}, "links"},  {Left, {20, 130, 0, 0}, "rechts"},
        {Right, {640, 130, 0, 0}, "links"}, {Center, {20, 20, 0, 0}, "mitte"},
    };
    ziel->SetHorizontalAlignment(HorizontalAlignment::Left);
    ziel->SetVerticalAlignment(VerticalAlignment::Top);
    for (const auto& fall : faelle) {
        ziel->SetMargin(fall.Lage);
        auto tipp = Neu<TeachingTip>();
        tipp->SetTarget(ziel.get());
        tipp->SetTitle(u"Hier");
        tipp->SetPreferredPlacement(fall.Wunsch);
        fenster->Bilder();
        tipp->SetIsOpen(true);
        fenster->Bilder();
        const Rect k =
            static_cast<OverlayEintrag&>(fenster.Wurzel().Overlays().GetVisualChild(0)).Child()->Lage();
        const Rect z{fall.Lage.Left, fall.Lage.Top, 40, 40};
        const char* ort = k.Y >= z.Bottom()   ? "unten"
                          : k.Bottom() <= z.Y ? "oben"
                          : k.X >= z.Right()  ? "rechts"
                          : k.Right() <= z.X  ? "links"
                                              : "mitte";
        const bool inDerMitte =
            std::abs(k.X + k.Width / 2 - 350) < 1 && std::abs(k.Y + k.Height / 2 - 150) < 1;
        EXPECT_STREQ(fall.Wunsch == Center && inDerMitte ? "mitte" : ort, fall.Ort) << int(fall.Wunsch);
        tipp->SetIsOpen(false);
    }
}

} // namespace
} // namespace Tervan::UI::Controls
