/*
 * Tests the controls for system views against headless views, so no real browser or player is
 * needed. Each test puts controls into a Probefenster, draws frames so that views are made and
 * placed, and compares what the view was told with what the control reports. The media test sets
 * the time through the frames it draws, so its steps build on one another and cannot be reordered.
 */
#include "basis/text/Text.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/regler/Slider.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/systemansichten/MediaTransportControls.h"
#include "ui/controls/systemansichten/WebView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/HeadlessAnsichten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using namespace std::chrono_literals;
using Hosts::HeadlessMedienAnsicht;
using Hosts::HeadlessWebAnsicht;

// Frames come first, because a view is made only after the element was arranged and Nachfuehren
// ran. The newest view is taken; T has to be its real type, since the cast checks nothing.
template <typename T>
T& Ansicht(const Hosts::Probefenster& fenster) {
    fenster->Bilder();
    return static_cast<T&>(*fenster->Ansichten.back());
}

TEST(WebView, StehtWoDasElementStehtUndGehtNurInsNetz) {
    auto web = Neu<WebView>();
    web->SetHeight(200);
    auto rolle = Neu<Layout::ScrollViewer>();
    auto stapel = Neu<Layout::StackPanel>();
    stapel->FuegeHinzu(web);
    // Makes the content 700 high in a window of 120, which leaves room to scroll by 300.
    auto hoch = Neu<TextBlock>();
    hoch->SetHeight(500);
    stapel->FuegeHinzu(hoch);
    rolle->SetContent(stapel);
    Hosts::Probefenster fenster(rolle, 300, 120);
    auto& ansicht = Ansicht<HeadlessWebAnsicht>(fenster);
    EXPECT_TRUE(ansicht.Sichtbar);
    EXPECT_EQ(ansicht.Lage.Height, 200);
    // Lage keeps the full 200; only the 120 that the window shows are in the cutout.
    EXPECT_EQ(ansicht.Ausschnitt.Height, 120);
    rolle->ScrolleZu({0, 150});
    fenster->Bilder();
    // Scrolled by 150, the view reaches from -150 to 50, so 50 of it can be seen.
    EXPECT_EQ(ansicht.Lage.Y, -150);
    EXPECT_EQ(ansicht.Ausschnitt.Height, 50);
    // Now it ends at -100, above the window, and nothing is left of the cutout.
    rolle->ScrolleZu({0, 300});
    fenster->Bilder();
    EXPECT_FALSE(ansicht.Sichtbar);

    std::u16string spur;
    web->Navigating += [&](WebView&, WebViewNavigatingEventArgs& e) { spur += u"? " + e.Uri + u" "; };
    web->NavigationCompleted += [&](WebView&, const WebViewNavigationCompletedEventArgs& e) {
        spur += e.Erfolgreich ? u"da " : u"fehlt ";
    };
    // The scheme is in capitals to show that its case does not matter.
    ansicht.Seiten[u"HTTPS://a.example/"] = u"<title>Eine Seite</title>";
    web->SetSource(u"HTTPS://a.example/");
    EXPECT_EQ(web->Automation().Name(), u"Eine Seite");
    // Leaves no trace in spur: neither event is raised for a file address.
    web->SetSource(u"file:///etc/passwd");
    ansicht.Navigiere(u"https://b.example/"); // the user follows a link
    EXPECT_EQ(web->Source(), u"https://b.example/");
    // The second page is not in Seiten, so it fails, yet Source has followed the link.
    EXPECT_EQ(spur, u"? HTTPS://a.example/ da ? https://b.example/ fehlt ");
    EXPECT_EQ(ansicht.Verlauf.size(), 2u);

    // Holds the view beyond its removal, so that Geschlossen can still be read through ansicht.
    const Ref<Dienste::Systemansicht> alte = &ansicht;
    stapel->Entferne(web.get());
    fenster->Bilder();
    EXPECT_TRUE(ansicht.Geschlossen);
    stapel->FuegeHinzu(web);
    // Back in the window, the element gets a new view, which opens the last source by itself.
    EXPECT_EQ(Ansicht<HeadlessWebAnsicht>(fenster).Verlauf.back(), u"https://b.example/");
}

TEST(WebView, ZeigtOhneAnsichtSeinenNamen) {
    auto web = Neu<WebView>();
    Hosts::Probefenster fenster(web, 200, 100);
    // Has to come before the frames, which would otherwise create a view.
    fenster->HatSystemansichten = false;
    fenster->Bilder();
    EXPECT_NE(fenster->Vorgelesen().find("Text \"WebView\""), std::string::npos);
    fenster->BehalteBild(u"WebView_Platzhalter");
}

TEST(MediaElement, SpieltMitSeinenKnoepfen) {
    auto film = Neu<MediaElement>();
    auto knoepfe = Neu<MediaTransportControls>();
    knoepfe->SetTarget(film);
    Layout::DockPanel::SetDock(*knoepfe, Layout::Dock::Bottom);
    auto flaeche = Neu<Layout::DockPanel>();
    flaeche->FuegeHinzu(knoepfe);
    flaeche->FuegeHinzu(film);
    Hosts::Probefenster fenster(flaeche, 400, 300);
    auto& ansicht = Ansicht<HeadlessMedienAnsicht>(fenster);
    ansicht.Medien[u"film"] = 10min;
    std::string spur;
    film->CurrentStateChanged +=
        [&](MediaElement& f) { spur += NachUtf8(AufzaehlungsText(f.CurrentState())) + " "; };
    film->MediaOpened += [&](MediaElement&) { spur += "offen "; };
    std::u16string fehler;
    film->MediaFailed += [&](MediaElement&, const std::u16string& f) { fehler = f; };
    auto zeit = [&] { return NachUtf8(knoepfe->GetTemplateChild<TextBlock>(u"PART_Zeit")->Text()); };
    auto klicke = [&](std::u16string_view teil) {
        fenster->Klicke(*knoepfe->GetTemplateChild<Button>(teil));
    };
    // Frame times are in milliseconds and start a second after the window's clock, so that time
    // does not run backwards.
    const int64_t anfang = fenster->Zeit() + 1000;
    auto nach = [&](int64_t sekunden) {
        fenster->Bild(anfang + sekunden * 1000);
        return zeit();
    };
    EXPECT_EQ(zeit(), "0:00 / 0:00");
    const std::string gelesen = fenster->Vorgelesen();
    size_t ort = 0;
    // Each search goes on from the last hit, so the names must also come in this order.
    for (const char* teil : {"\"Spielen\"", "\"Stopp\"", "\"Stelle\"", "\"0:00 / 0:00\"", "\"Stumm\""})
        EXPECT_NE(ort = gelesen.find(teil, ort), std::string::npos) << teil << " in\n" << gelesen;
    film->SetSource(u"film");
    EXPECT_EQ(nach(0), "0:00 / 10:00");
    // AutoPlay is on by default: the medium is Pausiert when MediaOpened is raised and plays only
    // afterwards.
    EXPECT_EQ(spur, "Oeffnet Pausiert offen Spielt ");
    EXPECT_EQ(nach(65), "1:05 / 10:00");
    film->SetSpeedRatio(2);
    // 65 s and then 5 s at double speed make 75 s.
    EXPECT_EQ(nach(70), "1:15 / 10:00");
    fenster->BehalteBild(u"MediaElement");
    klicke(u"PART_Spielen");
    EXPECT_EQ(film->CurrentState(), MediaElementState::Pausiert);
    // Moves the slider as a user would. Geschoben seeks to 590 s, and the reported position renews
    // the text without another frame, although the film is paused.
    knoepfe->GetTemplateChild<Slider>(u"PART_Regler")->SetValue(590);
    EXPECT_EQ(zeit(), "9:50 / 10:00");
    klicke(u"PART_Spielen");
    // The last 10 s take 5 s at double speed, so the end is reached before this frame and the
    // state becomes Gestoppt.
    EXPECT_EQ(nach(80), "10:00 / 10:00");
    EXPECT_EQ(film->CurrentState(), MediaElementState::Gestoppt);
    klicke(u"PART_Stumm");
    EXPECT_TRUE(ansicht.Einstellung.Stumm);
    // The film has already stopped at its end; Stop still takes it back to the beginning.
    klicke(u"PART_Stopp");
    EXPECT_EQ(zeit(), "0:00 / 10:00");

    film->SetSource(u"unbekannt");
    nach(81);
    EXPECT_EQ(fehler, u"Das Medium wurde nicht gefunden.");
    // After a failure there is no open medium, so Play changes nothing.
    film->Play();
    EXPECT_EQ(film->CurrentState(), MediaElementState::Fehlgeschlagen);
    film->SetSource(u"film");
    // Cleared before a frame could finish the opening, which must not come through later.
    film->SetSource(u"");
    nach(81);
    EXPECT_EQ(film->CurrentState(), MediaElementState::Geschlossen);
    film->SetVolume(7);
    // Falls back to the default 1, not to the 2 set before; the volume of 7 is limited to 1.
    film->SetSpeedRatio(Unbestimmt);
    EXPECT_EQ(std::pair(film->Volume(), film->SpeedRatio()), std::pair(1.0, 1.0));
    EXPECT_EQ(MediaTransportControls::Zeit(1h + 2min + 3s), u"1:02:03");

    // Other templates may have texts on the buttons.
    knoepfe->SetTemplate(
        ControlTemplate::Fuer<MediaTransportControls>([](MediaTransportControls&, VorlagenKontext& kontext) {
            // Has all four parts that Aktualisiere looks for. With one missing it would return
            // early, and the texts would prove nothing.
            auto zeile = Neu<Layout::DockPanel>();
            for (const char16_t* name : {u"PART_Spielen", u"PART_Stumm"}) {
                auto knopf = kontext.Teil(name, Neu<Button>());
                knopf->SetContent(u"Los");
                zeile->FuegeHinzu(knopf);
            }
            zeile->FuegeHinzu(kontext.Teil(u"PART_Regler", Neu<Slider>()));
            zeile->FuegeHinzu(kontext.Teil(u"PART_Zeit", Neu<TextBlock>()));
            return zeile;
        }));
    film->SetIsMuted(false);
    nach(82);
    // Content that is not a PathIcon gets no symbol, so the text is still there.
    EXPECT_EQ(*Entpacke<std::u16string>(knoepfe->GetTemplateChild<Button>(u"PART_Stumm")->Content()), u"Los");
}

} // namespace
} // namespace Tervan::UI::Controls
