/*
 * Checks the prepared answers, the PDF printing, the closed state and the two embedded views of a
 * headless window. The tests call the services directly and then read the answers, the recorded
 * questions and the events, which some of them collect in one string to check their order as well.
 */
#include "ui/hosts/HeadlessDienste.h"

#include "ui/hosts/HeadlessAnsichten.h"
#include "ui/hosts/HeadlessHost.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Hosts {
namespace {

using namespace std::chrono_literals;

class HeadlessDiensteTest : public testing::Test {
protected:
    // Without a host the window stands in no list, and this reference keeps it alive even after
    // Dispose.
    Ref<HeadlessFenster> fenster = Neu<HeadlessFenster>(nullptr, FensterOptionen{});
    CancellationTokenSource abbruch;
};

TEST_F(HeadlessDiensteTest, AntwortenSindVorbereitet) {
    // Nothing is prepared yet, which counts as a user who chooses nothing.
    EXPECT_TRUE(fenster->OeffneAsync({}, {}).Ergebnis().empty());
    fenster->Dateiantwort = {Neu<Dienste::Pfaddatei>(u"/a"), Neu<Dienste::Pfaddatei>(u"/b")};
    EXPECT_EQ(fenster->OeffneAsync({.Startpfad = u"ohne/wurzel"}, {}).Ergebnis().size(), 1u);
    EXPECT_EQ(fenster->OeffneAsync({.Mehrfach = true}, {}).Ergebnis().size(), 2u);
    // Entry 1 is the question with the path that has no root; the options are noted as checked,
    // and the check has emptied it.
    EXPECT_EQ(fenster->Dateifragen.at(1).Startpfad, u"");

    fenster->Pipettenfarbe = Media::Color{255, 1, 2, 3};
    EXPECT_EQ(fenster->WaehleAsync({}).Ergebnis(), fenster->Pipettenfarbe);
    Aufgabenquelle<HeadlessDienste::Farbwahl> spaeter;
    fenster->Pipettenantwort = [&](CancellationToken) { return spaeter.HoleAufgabe(); };
    auto wahl = fenster->WaehleAsync({});
    // The picker's answer is still out, so the task must wait for spaeter.
    EXPECT_FALSE(wahl.IstFertig());
    spaeter.Setze(std::nullopt);
    EXPECT_EQ(wahl.Ergebnis(), std::nullopt);

    abbruch.BrichAb();
    EXPECT_EQ(fenster->OeffneAsync({}, abbruch.Token()).Stand(), Aufgabenstand::Abgebrochen);
    EXPECT_EQ(fenster->WaehleAsync(abbruch.Token()).Stand(), Aufgabenstand::Abgebrochen);
    // The fixed colour and the late answer make two; the cancelled call was stopped before the
    // count.
    EXPECT_EQ(fenster->Pipettenfragen, 2);
}

TEST_F(HeadlessDiensteTest, GedrucktWirdAlsPdfWasKeinTestAblehnt) {
    auto auftrag = Neu<Dienste::Druckauftrag>(u"Brief", Dienste::Seitenformat::A4().Groesse(),
                                              std::vector{Media::DrawingList::LeereListe()});
    EXPECT_TRUE(fenster->DruckeAsync(auftrag, {}).Ergebnis());
    // A4 is 210 by 297 mm; at 72 points to 25.4 mm that is 595.2756 by 841.8898.
    EXPECT_NE(fenster->Drucke.at(0).Pdf.find("/MediaBox [0 0 595.2756 841.8898]"), std::string::npos);
    fenster->Druckentscheidung = [](const Dienste::Druckauftrag& a) { return a.Titel() != u"Brief"; };
    EXPECT_FALSE(fenster->DruckeAsync(auftrag, {}).Ergebnis());
    abbruch.BrichAb();
    EXPECT_EQ(fenster->DruckeAsync(auftrag, abbruch.Token()).Stand(), Aufgabenstand::Abgebrochen);
    // Neither the refused job nor the cancelled one was added.
    EXPECT_EQ(fenster->Drucke.size(), 1u);
}

TEST_F(HeadlessDiensteTest, EinGeschlossenesFensterTutNichts) {
    EXPECT_TRUE(fenster->SchreibeText(u"Text"));
    EXPECT_EQ(fenster->LeseText(), u"Text");
    fenster->Dispose();
    EXPECT_FALSE(fenster->SchreibeText(u"anderer"));
    // The text is still in Ablagetext, but a closed window doesn't hand it out.
    EXPECT_EQ(fenster->LeseText(), std::nullopt);
    EXPECT_FALSE(fenster->KannWaehlen());
    EXPECT_FALSE(fenster->KannHinausziehen());
    EXPECT_FALSE(fenster->Erzeuge(Dienste::Systemansichtsart::Web));
}

TEST_F(HeadlessDiensteTest, WebseitenHabenTitel) {
    auto web = Als<HeadlessWebAnsicht>(fenster->Erzeuge(Dienste::Systemansichtsart::Web));
    std::u16string spur;
    web->Navigiert += [](Dienste::WebNavigationArgs& e) { e.Cancel = e.Ziel == u"file:///"; };
    web->Geladen += [&](const std::u16string& adresse, bool da) { spur += adresse + (da ? u"+" : u"-"); };
    // The tags differ in case on purpose: the title is found all the same.
    web->Seiten[u"https://a"] = u"<head><TITLE>Grüße</title>";
    web->Navigiere(u"https://a");
    EXPECT_EQ(web->Titel(), u"Grüße");
    web->Navigiere(u"file:///");
    web->Navigiere(u"https://b");
    web->ZeigeHtml(u"<p>ohne");
    EXPECT_EQ(web->Titel(), std::nullopt);
    EXPECT_EQ(spur, u"https://a+https://b-about:blank+");
}

TEST_F(HeadlessDiensteTest, MedienLaufenMitDenBildern) {
    auto film = Als<HeadlessMedienAnsicht>(fenster->Erzeuge(Dienste::Systemansichtsart::Medien));
    std::u16string spur;
    film->Geoeffnet += [&] { spur += u"offen "; };
    film->Ende += [&] { spur += u"aus "; };
    film->Fehler += [&](const std::u16string& meldung) { spur += meldung; };
    // Moves the window's clock to the given time, then lets the view open its source or notice its
    // end.
    auto nach = [&](int64_t zeit) {
        fenster->FordereBildAn();
        fenster->Bild(zeit);
        film->Pruefe();
        return film->Position();
    };
    film->Medien[u"film"] = 2s;
    film->Oeffne(u"film");
    nach(100);
    film->Spiele();
    // Played from 100 to 600 at normal speed.
    EXPECT_EQ(nach(600), TimeSpan(500ms));
    film->Setze({.Tempo = 2});
    // The 500 ms so far stay, and 500 more at double speed add 1000.
    EXPECT_EQ(nach(1100), TimeSpan(1500ms));
    // 500 + 4400 * 2 = 9300 ms lie beyond the end, so the position stops at 2 s and Ende is
    // raised.
    EXPECT_EQ(nach(5000), TimeSpan(2s));
    film->Stoppe();
    film->Setze({.Endlos = true});
    film->Spiele();
    // Started at 5000 with the speed back to normal: 5000 ms modulo 2000 leave 1 s.
    EXPECT_EQ(nach(10'000), TimeSpan(1s));
    film->Oeffne(u"anderer");
    nach(10'001);
    EXPECT_EQ(spur, u"offen aus Das Medium wurde nicht gefunden.");
}

} // namespace
} // namespace Tervan::UI::Hosts
