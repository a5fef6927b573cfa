#include "basis/proben/Testfehler.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/seiten/Druckdialog.h"
#include "ui/controls/seiten/Druckvorschau.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Fensterwarten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {
namespace {

using Dienste::Druckauftrag;
using Eingabe::Key;
using Global::Szenen::PageSize;
using Global::Szenen::Seitenszene;
using Hosts::Drucken::Drucker;

Bytes Svg(std::string_view farbe, int breite, int hoehe) {
    const std::string text = "<svg width='" + std::to_string(breite) + "' height='" + std::to_string(hoehe) +
                             "'><rect width='4000' height='4000' fill='" + std::string(farbe) +
                             "'/><circle cx='90' cy='90' r='60' fill='white'/><text x='50' y='96' "
                             "font-size='20'>Seite</text></svg>";
    return Bytes(std::vector<uint8_t>(text.begin(), text.end()));
}

Ref<LayoutDocument> Zeichnungen() {
    return Neu<LayoutDocument>(
        u"Zeichnungen", std::vector{Svg("teal", 300, 200), Svg("orange", 2000, 400), Svg("navy", 180, 180)});
}

// Pages ---------------------------------------------------------------------------------

TEST(LayoutDocument, LegtJedeZeichnungAufEineSeite) {
    const auto seiten = Zeichnungen()->Seiten(PageSize{600, 800});
    ASSERT_EQ(seiten.size(), 3u);
    auto rahmen = [&](size_t seite) {
        const auto argumente = (*seiten[seite])[0].Argumente;
        return Rect{std::get<double>(argumente[1]), std::get<double>(argumente[2]),
                    std::get<double>(argumente[3]), std::get<double>(argumente[4])};
    };
    EXPECT_EQ(rahmen(0), (Rect{187.5, 325, 225, 150})); // as large as it wants to be
    EXPECT_EQ(rahmen(1), (Rect{36, 347.2, 528, 105.6}));
}

TEST(Seitenansicht, StapeltSeitenUnterDerBreitesten) {
    auto ansicht = Neu<Seitenansicht>();
    ansicht->Measure({100, 100});
    EXPECT_EQ(ansicht->DesiredSize(), Size());
    auto szenen = Neu<ObservableCollection>();
    szenen->Add(Neu<Seitenszene>(PageSize{600, 300}));
    szenen->Add(Neu<Seitenszene>(PageSize{300, 600}));
    ansicht->SetSzenen(szenen);
    ansicht->Measure({2000, 2000});
    EXPECT_EQ(ansicht->DesiredSize(), (Size{800 + 32, 16 + 400 + 16 + 800 + 16}));
    EXPECT_EQ(ansicht->Seitenlage(1), (Rect{216, 432, 400, 800}));
    EXPECT_EQ(ansicht->Seitenlage(2), std::nullopt);
    EXPECT_THROW(ansicht->SetMassstab(101), ArgumentException);
    EXPECT_THROW(ansicht->SetSeitenabstand(-1), ArgumentException);
    ansicht->SetDokument(Zeichnungen());
    EXPECT_EQ(ansicht->Seiten().size(), 3u);
    ansicht->SetDokument(nullptr);
    EXPECT_TRUE(ansicht->Seiten().empty());
}

// Preview -------------------------------------------------------------------------------

struct DruckvorschauTest : testing::Test {
    DruckvorschauTest() {
        vorschau->SetDokument(Zeichnungen());
        fenster->Bilder();
    }
    void Klicke(std::u16string_view teil) {
        fenster->Klicke(*vorschau->GetTemplateChild<UIElement>(teil));
        fenster->Bilder();
    }
    const Ref<Druckvorschau> vorschau = Neu<Druckvorschau>();
    Hosts::Probefenster fenster{vorschau, 900, 700};
};

TEST_F(DruckvorschauTest, BlaettertVergroessertUndDruckt) {
    const auto& ansicht = *vorschau->GetTemplateChild<Seitenansicht>(u"PART_Seite");
    EXPECT_LT(ansicht.DesiredSize().Height, 700); // all of the page is seen
    const double ganz = ansicht.Massstab();
    Klicke(u"PART_Vorige");
    EXPECT_EQ(vorschau->Seite(), 0);
    for (int i = 0; i < 4; i++)
        Klicke(u"PART_Naechste");
    EXPECT_EQ(vorschau->Seite(), 2);
    EXPECT_NE(fenster->Vorgelesen().find("Seite 3 von 3"), std::string::npos) << fenster->Vorgelesen();
    Klicke(u"PART_Groesser");
    EXPECT_DOUBLE_EQ(ansicht.Massstab(), ganz * 1.25);

    Klicke(u"PART_Quer");
    vorschau->SetPapierformat(Dienste::Seitenformat::A5());
    Klicke(u"PART_Drucken");
    const auto& druck = fenster->Drucke.at(0);
    EXPECT_EQ(druck.Auftrag->Titel(), u"Zeichnungen");
    EXPECT_EQ(druck.Auftrag->Seiten().size(), 3u);
    EXPECT_NE(druck.Pdf.find("/MediaBox [0 0 595.2756 419.5276]"), std::string::npos);

    vorschau->SetDokument(nullptr);
    EXPECT_EQ(vorschau->Seite(), 0);
    Klicke(u"PART_Drucken");
    EXPECT_EQ(fenster->Drucke.size(), 1u);
}

TEST(DruckvorschauAussehen, InHellUndDunkel) {
    for (const bool dunkel : {false, true}) {
        auto vorschau = Neu<Druckvorschau>();
        vorschau->SetTheme(&(dunkel ? Themes::Fluent::Dunkel() : Themes::Fluent::Hell()));
        vorschau->SetDokument(Zeichnungen());
        Hosts::Probefenster fenster(vorschau, 820, 640);
        fenster->Bilder();
        fenster->BehalteBild(dunkel ? u"druckvorschau-dunkel" : u"druckvorschau-hell");
        EXPECT_EQ(fenster->Farbe(2, 320).R < 128, dunkel) << "around the paper";
    }
}

// Dialog --------------------------------------------------------------------------------

/// A window with a service for printing, and printers that are none.
struct DruckdialogTest : testing::Test {
    DruckdialogTest() {
        Druckdialog::Alle = [] { return drucker; };
        Druckdialog::Drucke = [](const Druckauftrag&, std::u16string_view name, int32_t kopien,
                                 const CancellationToken&) {
            if (name == u"voll")
                throw InvalidOperationException(u"Der Drucker hat den Auftrag nicht angenommen: voll");
            gedruckt += NachUtf8(name) + " x" + std::to_string(kopien);
        };
        gedruckt.clear();
        drucker = {{u"voll", u"Büro", u"2. Stock", Drucker::Zustand::Angehalten},
                   {u"flur", u"Flur", u"", Drucker::Zustand::Bereit, true}};
        besitzer->SetWidth(640);
        besitzer->SetHeight(480);
        besitzer->Show(host);
    }
    ~DruckdialogTest() override {
        besitzer->Close();
        dispatcher->Dispose();
        Druckdialog::Alle = &Drucker::Alle;
        Druckdialog::Drucke = &Drucker::Drucke;
    }
    Hosts::HeadlessFenster& Fenster() { return *host->Fenster().back(); }
    void Warte(const std::function<bool()>& bis) {
        ASSERT_TRUE(Hosts::WarteBis(Fenster(), bis)) << Fenster().Vorgelesen();
    }
    void WarteAufText(const char* text) {
        Warte([&] { return Fenster().Vorgelesen().find(text) != std::string::npos; });
    }
    Aufgabe<bool> Drucke() {
        return dienst->DruckeAsync(
            Neu<Druckauftrag>(u"x", Size{10, 10}, std::vector{Media::DrawingList::LeereListe()}),
            abbruch.Token());
    }

    static inline std::vector<Drucker> drucker;
    static inline std::string gedruckt;
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    const Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    const Ref<Window> besitzer = Neu<Window>();
    const Ref<Druckdialog> dienst = Neu<Druckdialog>(*besitzer);
    const CancellationTokenSource abbruch;
};

TEST_F(DruckdialogTest, DrucktWoEsGeht) {
    const auto antwort = Drucke();
    WarteAufText("2. Stock – angehalten");
    Fenster().BehalteBild(u"druckdialog");
    Fenster().Taste(Key::Up);
    Fenster().Taste(Key::Enter);
    WarteAufText("nicht angenommen: voll");
    Fenster().BehalteBild(u"druckdialog-fehler");
    Fenster().Taste(Key::Down);
    Fenster().Taste(Key::Enter);
    Warte([&] { return antwort.IstFertig(); });
    EXPECT_TRUE(antwort.Ergebnis());
    EXPECT_EQ(gedruckt, "flur x1");
}

TEST_F(DruckdialogTest, LaesstEsBleiben) {
    const auto verworfen = Drucke();
    WarteAufText("Flur");
    Fenster().Taste(Key::Escape);
    Warte([&] { return verworfen.IstFertig(); });
    EXPECT_FALSE(verworfen.Ergebnis());

    drucker.clear();
    const auto abgebrochen = Drucke();
    WarteAufText("Es ist kein Drucker eingerichtet.");
    abbruch.BrichAb();
    Warte([&] { return abgebrochen.IstFertig(); });
    EXPECT_EQ(abgebrochen.Stand(), Aufgabenstand::Abgebrochen);
    EXPECT_THROW(Neu<Druckdialog>(*besitzer)->DruckeAsync(nullptr, {}), ArgumentNullException);
}

} // namespace
} // namespace Tervan::UI::Controls
