#include "basis/proben/Testfehler.h"
#include "ui/controls/menues/Menueprobe.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Eingabe;

class MenuTest : public Menuefenster {
protected:
    MenuTest() {
        oeffnen->SetInputGestureText(u"Strg+O");
        gesperrt->SetIsEnabled(false);
        haken->SetIsCheckable(true);
        for (const auto& menue : {datei, ansicht, hilfe})
            leiste->Items().Add(menue);
        fenster->Bilder();
        inhalt->Focus();
    }

    Ref<MenuItem> neu = Eintrag(u"_Neu"), oeffnen = Eintrag(u"Ö_ffnen …"), gesperrt = Eintrag(u"_Speichern"),
                  letztes = Eintrag(u"a.txt"), zuletzt = Eintrag(u"_Zuletzt", {letztes, Eintrag(u"b.txt")}),
                  beenden = Eintrag(u"_Beenden");
    Ref<MenuItem> datei = Eintrag(u"_Datei", {neu, oeffnen, gesperrt, zuletzt, Neu<Separator>(), beenden});
    Ref<MenuItem> haken = Eintrag(u"_Übersicht"), status = Eintrag(u"_Statusleiste");
    Ref<MenuItem> ansicht = Eintrag(u"_Ansicht", {haken, status});
    Ref<MenuItem> hilfe = Eintrag(u"_Hilfe");
};

// Keys ----------------------------------------------------------------------------------------

TEST_F(MenuTest, PfeiltastenGehenDurchAlleEbenen) {
    const std::pair<Key, const char*> weg[]{
        {Key::F10, "Datei"},     {Key::Right, "Ansicht"},  {Key::Right, "Hilfe"},  {Key::Down, "Hilfe"},
        {Key::Right, "Datei"},   {Key::Left, "Hilfe"},     {Key::Right, "Datei"},  {Key::Down, "Neu"},
        {Key::Down, "Öffnen …"}, {Key::Down, "Zuletzt"},   {Key::Down, "Beenden"}, {Key::Down, "Neu"},
        {Key::Up, "Beenden"},    {Key::Up, "Zuletzt"},     {Key::Right, "a.txt"},  {Key::Left, "Zuletzt"},
        {Key::Enter, "a.txt"},   {Key::Escape, "Zuletzt"}, {Key::Right, "a.txt"},  {Key::Right, "Übersicht"},
        {Key::Left, "Neu"},      {Key::Tab, "Neu"},        {Key::Escape, "Datei"}, {Key::Escape, "-"},
    };
    int schritt = 0;
    for (const auto& [taste, fokus] : weg) {
        fenster->Taste(taste);
        EXPECT_EQ(Fokus(), fokus) << "step " << schritt++;
    }
    EXPECT_FALSE(datei->IsSubmenuOpen());
}

TEST_F(MenuTest, EinFeldImEintragNimmtWasManTippt) {
    auto feld = Neu<TextBox>();
    neu->SetHeader(feld);
    datei->SetIsSubmenuOpen(true);
    fenster->Bilder();
    feld->Focus();
    fenster->Tippe(u"b z");
    EXPECT_EQ(feld->Text(), u"b z");
    EXPECT_TRUE(datei->IsSubmenuOpen());
}

TEST_F(MenuTest, VonRechtsNachLinksSindDiePfeileVertauscht) {
    wurzel->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Taste(Key::F10);
    fenster->Taste(Key::Left);
    EXPECT_EQ(Fokus(), "Ansicht");
    fenster->Taste(Key::Right);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Z);
    EXPECT_EQ(Fokus(), "a.txt");
    Zeige("rechts");
    const auto x = [&](const UIElement& element) { return Mitte(element).X; };
    EXPECT_LT(x(*letztes), x(*zuletzt));
    EXPECT_LT(x(*ansicht), x(*datei));
}

TEST_F(MenuTest, AltAlleinFuehrtHineinUndHinaus) {
    auto alt = [&](bool runter) { runter ? fenster->Druecke(Key::LeftAlt) : fenster->Lasse(Key::LeftAlt); };
    fenster->Taste(Key::LeftAlt);
    EXPECT_EQ(Fokus(), "Datei");
    fenster->Taste(Key::LeftAlt);
    EXPECT_EQ(Fokus(), "-");

    alt(true);
    fenster->Taste(Key::Tab, ModifierKeys::Alt);
    alt(false);
    alt(true);
    fenster->Klicke(Mitte(*inhalt));
    alt(false);
    alt(true);
    alt(true); // repeats itself
    alt(false);
    alt(true);
    Menu::VergissAlt();
    alt(false);
    fenster->Taste(Key::LeftAlt, ModifierKeys::Shift); // another keyboard
    alt(true);
    fenster->Taste(Key::None, ModifierKeys::Alt); // the window is moved
    alt(false);
    fenster->Taste(Key::F10, ModifierKeys::Control);
    EXPECT_EQ(Fokus(), "-");
    fenster->Druecke(Key::LeftAlt); // and then another window comes
    fenster->Melde(Hosts::FensterAenderungsArt::Deaktiviert);
    EXPECT_EQ(Fokus(), "-");
}

TEST_F(MenuTest, ZugriffstastenWaehlen) {
    std::u16string getippt;
    inhalt->AddHandler(UIElement::TextInputEvent,
                       [&](UIElement&, TextInputEventArgs& e) { getippt += char16_t(e.Zeichen); });
    fenster->Taste(Key::D, ModifierKeys::Alt);
    EXPECT_EQ(Fokus(), "Neu");
    fenster->Taste(Key::B);
    EXPECT_EQ(Spur(), "Beenden ");
    EXPECT_EQ(Fokus(), "-");
    fenster->Taste(Key::B);
    EXPECT_EQ(getippt, u"b") << "the character that chose an entry is no text";

    // With several entries for a key, it goes from one to the next.
    status->SetHeader(u"_Übergang");
    fenster->Taste(Key::A, ModifierKeys::Alt);
    fenster->Tippe(u"ü");
    EXPECT_EQ(Fokus(), "Übergang");
    fenster->Tippe(u"Ü");
    EXPECT_EQ(Fokus(), "Übersicht");
    EXPECT_EQ(Spur(), "");
    fenster->Taste(Key::F10);
    EXPECT_EQ(Fokus(), "-");
}

TEST_F(MenuTest, BeschriftungenMarkierenIhreZugriffstaste) {
    const struct {
        const char16_t *kopf, *gezeigt;
        char16_t taste;
    } faelle[]{
        {u"_Datei", u"Datei", u'D'}, {u"Snake__case", u"Snake_case", 0},
        {u"Ende_", u"Ende_", 0},     {u"_7 Zip", u"7 Zip", u'7'},
        {u"_a_b", u"ab", u'A'},      {u"_-x", u"-x", 0},
    };
    for (const auto& [kopf, gezeigt, taste] : faelle) {
        neu->SetHeader(kopf);
        EXPECT_EQ(*Entpacke<std::u16string>(neu->AnzeigeKopf()), gezeigt);
        EXPECT_EQ(neu->Automation().Name(), gezeigt);
        EXPECT_EQ(neu->HatZugriffstaste(taste), taste != 0) << NachUtf8(kopf);
    }
}

// Pointers ------------------------------------------------------------------------------------

TEST_F(MenuTest, DerZeigerOeffnetUndWaehlt) {
    const Point aufDatei = Mitte(*datei), aufAnsicht = Mitte(*ansicht);
    fenster->Bewege(aufDatei);
    fenster->Bewege(aufAnsicht);
    EXPECT_FALSE(ansicht->IsSubmenuOpen());
    fenster->Bewege(aufDatei);
    fenster->Druecke(aufDatei);
    EXPECT_TRUE(datei->IsSubmenuOpen());
    fenster->Bewege(aufAnsicht);
    EXPECT_TRUE(ansicht->IsSubmenuOpen());
    EXPECT_FALSE(datei->IsSubmenuOpen());
    fenster->Bewege(aufDatei);
    const Point aufZuletzt = Mitte(*zuletzt);
    fenster->Bewege(aufZuletzt);
    EXPECT_TRUE(zuletzt->IsSubmenuOpen());
    Zeige("leiste");
    fenster->Bewege(Mitte(*letztes));
    EXPECT_EQ(Fokus(), "a.txt") << "the keys go on from where the pointer is";
    fenster->Bewege(Mitte(*neu));
    EXPECT_EQ(Fokus(), "Neu");
    EXPECT_FALSE(zuletzt->IsSubmenuOpen());
    fenster->Lasse(Mitte(*neu)); // of the press on the bar
    EXPECT_EQ(Spur(), "Neu ");
    EXPECT_EQ(Fokus(), "-");
    EXPECT_FALSE(datei->IsSubmenuOpen());

    fenster->Klicke(aufDatei);
    fenster->Bewege(aufZuletzt);
    fenster->Klicke(aufZuletzt); // which the pointer has opened
    EXPECT_TRUE(zuletzt->IsSubmenuOpen());
    fenster->Klicke(Mitte(*gesperrt));
    EXPECT_TRUE(datei->IsSubmenuOpen());
    fenster->Klicke(aufDatei);
    EXPECT_FALSE(datei->IsSubmenuOpen());
    EXPECT_EQ(Fokus(), "-");
}

TEST_F(MenuTest, EinLangesMenueRolltUndBleibtNebenSeinemKopf) {
    for (int i = 0; i < 40; i++)
        hilfe->Items().Add(Eintrag(u"Eintrag"));
    auto letzter = Eintrag(u"Letzter");
    hilfe->Items().Add(letzter);
    fenster->Klicke(*hilfe);
    EXPECT_TRUE(hilfe->IsSubmenuOpen());
    EXPECT_EQ(Spur(), "") << "the click that opens it chooses nothing";
    EXPECT_GT(Mitte(*letzter).Y, 300);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Up);
    fenster->Bilder();
    EXPECT_EQ(Fokus(), "Letzter");
    EXPECT_LT(Mitte(*letzter).Y, 300);
    fenster->Klicke(*letzter);
    EXPECT_EQ(Spur(), "Letzter ");
}

TEST_F(MenuTest, DatenHabenKeineZugriffstasten) {
    auto daten = Neu<ObservableCollection>();
    daten->Add(u"my_file.c");
    hilfe->SetItemsSource(daten);
    fenster->Klicke(*hilfe);
    fenster->Taste(Key::Down);
    EXPECT_EQ(Fokus(), "my_file.c");
    daten->RemoveAt(0); // the focused entry goes, the keyboard stays with the menu
    daten->Add(u"neu.c");
    fenster->Bilder();
    fenster->Taste(Key::Down);
    EXPECT_EQ(Fokus(), "neu.c");
}

TEST_F(MenuTest, EinElementBleibtInJederVorlage) {
    auto feld = Neu<TextBox>();
    leiste->Items().Add(feld);
    fenster->Bilder();
    leiste->SetTemplate(ControlTemplate::Fuer<Menu>(
        [](Menu&, VorlagenKontext& kontext) { return ItemsControl::ElementPanel(kontext); }));
    fenster->Bilder();
    EXPECT_GT(feld->ActualWidth(), 0);
    EXPECT_TRUE(leiste->Enthaelt(feld.get()));
}

TEST_F(MenuTest, EinFingerBrauchtKeinenZeigerVorher) {
    fenster->Zeigerart = ZeigerArt::Touch;
    fenster->Klicke(*datei);
    fenster->Klicke(*zuletzt);
    EXPECT_TRUE(zuletzt->IsSubmenuOpen());
    fenster->Klicke(*ansicht);
    EXPECT_TRUE(ansicht->IsSubmenuOpen());
    fenster->Klicke(*haken);
    EXPECT_EQ(Spur(), "Übersicht ");
}

TEST_F(MenuTest, EinDruckDanebenSchliesstNur) {
    int gedrueckt = 0;
    inhalt->AddHandler(UIElement::PointerPressedEvent, [&](UIElement&, PointerEventArgs&) { gedrueckt++; });
    fenster->Klicke(Mitte(*datei));
    fenster->Klicke({390, 290});
    EXPECT_FALSE(datei->IsSubmenuOpen());
    EXPECT_EQ(gedrueckt, 0);
    fenster->Klicke({390, 290});
    EXPECT_EQ(gedrueckt, 1);

    // Also where nothing can take the focus.
    inhalt->SetFocusable(false);
    fenster->Klicke(Mitte(*datei));
    fenster->Klicke({390, 290});
    EXPECT_EQ(Fokus(), "");
}

/// What doesn't act doesn't take the keyboard either.
TEST_F(MenuTest, NachEinemDruckDanebenSchreibtManWeiter) {
    const auto feld = Neu<TextBox>(), anderes = Neu<TextBox>();
    for (const auto& unten : {feld, anderes}) {
        Layout::DockPanel::SetDock(*unten, Layout::Dock::Bottom);
        wurzel->Children.Insert(1, unten);
    }
    fenster->Bilder();
    for (const auto& [daneben, fokus] :
         {std::pair<UIElement*, UIElement*>(inhalt.get(), feld.get()), {anderes.get(), anderes.get()}}) {
        feld->Focus();
        fenster->Klicke(*datei);
        fenster->Klicke(*daneben);
        EXPECT_FALSE(datei->IsSubmenuOpen());
        EXPECT_EQ(fenster.Fokus(), fokus);
    }
}

// Clicks --------------------------------------------------------------------------------------

TEST_F(MenuTest, EinBefehlSperrtSeinenEintrag) {
    bool darf = false;
    Ref<Befehle::ICommand> befehl = Neu<Befehle::RelayCommand>(
        [&] {
            spur += haken->IsChecked() ? "läuft " : "?";
            befehl->CanExecuteChanged();
        },
        [&] { return darf; });
    haken->SetCommand(befehl);
    EXPECT_FALSE(haken->IsEnabled());
    haken->OnClick();
    EXPECT_EQ(Spur(), "");
    darf = true;
    befehl->CanExecuteChanged();
    haken->OnClick();
    EXPECT_EQ(Spur(), "Übersicht läuft ");
    EXPECT_TRUE(haken->IsEnabled());
    ansicht->Items().Clear();
    haken = nullptr;
    EXPECT_FALSE(befehl->CanExecuteChanged);
}

TEST_F(MenuTest, EinGescheiterterBefehlWirdGemeldet) {
    Rueckruf<UnbehandelteAusnahmeEventArgs&> hoere([&](UnbehandelteAusnahmeEventArgs& e) {
        spur += "gemeldet ";
        e.Handled = true;
    });
    Anwendung::UnhandledException += hoere;
    neu->SetCommand(Neu<Befehle::RelayCommand>([] { throw InvalidOperationException(u"nein"); }));
    datei->Betaetige(true);
    neu->OnClick();
    EXPECT_EQ(Spur(), "Neu gemeldet ");
    EXPECT_FALSE(datei->IsSubmenuOpen());
    Anwendung::UnhandledException -= hoere;
}

/// What is clicked may take the menu away, the window, or put another menu in its place.
TEST_F(MenuTest, HandlerDuerfenAllesWegnehmen) {
    const std::function<void()> taten[]{
        [&] { datei->Items().Clear(); },
        [&] { wurzel->Children.Remove(leiste.get()); },
        [&] { fenster->Dispose(); },
    };
    for (const auto& tat : taten) {
        auto eintrag = Eintrag(u"Tat");
        eintrag->AddHandler(MenuItem::ClickEvent, [&](UIElement&, RoutedEventArgs&) { tat(); });
        datei->Items().Add(eintrag);
        datei->Betaetige(true);
        fenster->Bilder();
        const Schwach<MenuItem> beobachtet(eintrag);
        eintrag = nullptr;
        beobachtet.Hole()->OnClick();
        EXPECT_EQ(Spur(), "Tat ");
        datei->Items().Clear();
        EXPECT_FALSE(beobachtet.Hole());
    }
}

TEST_F(MenuTest, EinOffenesMenueGehtMitSeinerLeiste) {
    zuletzt->Betaetige(true);
    datei->Betaetige(true);
    fenster->Bilder();
    wurzel->Children.Remove(leiste.get());
    EXPECT_FALSE(datei->IsSubmenuOpen());
    EXPECT_EQ(bindung->Fensterwurzel().Overlays().VisualChildrenCount(), 0u);
    fenster->Klicke({390, 290});
    EXPECT_EQ(Fokus(), "-");
}

TEST_F(MenuTest, UntermenuesHabenEineGrenze) {
    Ref<MenuItem> eintrag = datei;
    for (int ebene = 2; ebene <= 33; ebene++) {
        auto naechster = Eintrag(u"tiefer");
        eintrag->Items().Add(naechster);
        eintrag->Betaetige(false);
        eintrag = naechster;
    }
    eintrag->Items().Add(Eintrag(u"zu tief"));
    testing::internal::CaptureStderr();
    eintrag->Betaetige(false);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Untermenüs sind höchstens 32 Ebenen tief.\n");
    EXPECT_FALSE(eintrag->IsSubmenuOpen());
}

// Others that look at menus -------------------------------------------------------------------

TEST_F(MenuTest, HilfsprogrammeBedienenEintraege) {
    using namespace Automation;
    auto muster = [](MenuItem& eintrag, PatternInterface art) {
        return Peers::UIElementAutomationPeer::CreatePeerForElement(eintrag).GetPattern(art);
    };
    EXPECT_FALSE(muster(*datei, PatternInterface::Invoke));
    EXPECT_FALSE(muster(*neu, PatternInterface::Toggle));
    auto* klappt = Als<Provider::IExpandCollapseProvider>(muster(*datei, PatternInterface::ExpandCollapse));
    EXPECT_EQ(klappt->ExpandCollapseState(), ExpandCollapseState::Collapsed);
    klappt->Expand();
    EXPECT_EQ(klappt->ExpandCollapseState(), ExpandCollapseState::Expanded);
    Als<Provider::IInvokeProvider>(muster(*neu, PatternInterface::Invoke))->Invoke();
    EXPECT_EQ(Spur(), "Neu ");
    Als<Provider::IToggleProvider>(muster(*haken, PatternInterface::Toggle))->Toggle();
    EXPECT_TRUE(haken->IsChecked());
    EXPECT_THROW(Als<Provider::IInvokeProvider>(muster(*gesperrt, PatternInterface::Invoke))->Invoke(),
                 ElementNotEnabledException);
}

TEST_F(MenuTest, DasSystemZeigtDasHauptmenue) {
    using namespace Dienste;
    hilfe->SetVisibility(Visibility::Collapsed);
    EXPECT_EQ(Menu::Systemmenue(bindung->Fensterwurzel()), leiste.get());
    leiste->SetzeImSystem(true);
    fenster->Bilder();
    EXPECT_EQ(inhalt->ActualHeight(), 300);
    EXPECT_EQ(Menu::Systemmenue(bindung->Fensterwurzel()), leiste.get());
    EXPECT_EQ(Menu::Hauptmenue(bindung->Fensterwurzel()), nullptr);

    const auto eintraege = leiste->NativeEintraege();
    ASSERT_EQ(eintraege.size(), 2u);
    EXPECT_EQ(eintraege[0].Text, u"_Datei");
    EXPECT_EQ(eintraege[1].Id, 10);
    EXPECT_TRUE(eintraege[0].Kinder[4].Trennlinie);
    NativesMenue::Finde(eintraege, 2)->Waehle();
    NativesMenue::Finde(eintraege, 4)->Waehle();
    EXPECT_EQ(Spur(), "Neu ");
    leiste->SetzeImSystem(false);
    EXPECT_EQ(Menu::Hauptmenue(bindung->Fensterwurzel()), leiste.get());
}

} // namespace
} // namespace Tervan::UI::Controls
