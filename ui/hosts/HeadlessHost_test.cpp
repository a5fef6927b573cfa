/*
 * Drives windows without a screen and checks what they draw, report and let go. The drawing tests
 * build a tree of coloured boxes, change it, let the window run its outstanding frames and then
 * read back pixels, redrawn areas or events. A change merely marks the tree as stale, so a check
 * has to come after the frames have run. Another group closes or hides a window from inside its
 * own callbacks, while the code that raised them is still running. The rest check the host's run,
 * keyboard steps, pixel limits and insets.
 */
#include "basis/text/Text.h"
#include "ui/hosts/Probefenster.h"

#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/media/Brush.h"
#include "ui/media/Pen.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Hosts {
namespace {

using Media::Color;

/// A coloured box with a border that can hold others at fixed places.
class Feld : public FrameworkElement {
    TERVAN_KLASSE(Feld, FrameworkElement, u"Test")
public:
    // Place in the parent, whose ArrangeOverride reads it; width and height are also the size
    // MeasureOverride asks for. The root is given the whole window instead.
    Rect ort{0, 0, 100, 100};
    Color farbe{255, 40, 90, 160};
    void Faerbe(Color neu) {
        farbe = neu;
        InvalidateVisual();
    }
    // A move needs a new layout and not just a new drawing, because ort takes effect when the
    // parent arranges its children.
    void Stelle(const Rect& neu) {
        ort = neu;
        InvalidateMeasure();
    }

protected:
    void OnRender(Media::DrawingContext& zeichnung) override {
        zeichnung.DrawRoundedRectangle(Neu<Media::SolidColorBrush>(farbe), nullptr, Kasten(), 6, 6);
    }
    Size MeasureOverride(Size verfuegbar) override {
        // Children are measured, but the answer depends on ort alone. Each child has to be a Feld,
        // as arranging needs its ort.
        for (const auto& kind : NimmKinderStand())
            Als<Feld>(kind)->Measure(verfuegbar);
        return {ort.Width, ort.Height};
    }
    Size ArrangeOverride(Size groesse) override {
        for (const auto& kind : NimmKinderStand())
            Als<Feld>(kind)->Arrange(Als<Feld>(kind)->ort);
        return groesse;
    }
};

class FensterbindungTest : public testing::Test {
protected:
    // Must stay declared before fenster, whose initialiser uses it: members are initialised in the
    // order of their declaration.
    Ref<Feld> inhalt = Neu<Feld>();
    Probefenster fenster{inhalt, 300, 200};
};

TEST_F(FensterbindungTest, EinBildZeigtNurWasNeuIst) {
    auto kasten = Neu<Feld>();
    kasten->Stelle({20, 30, 50, 40});
    kasten->farbe = {255, 255, 0, 0};
    inhalt->AddVisualChild(kasten);
    EXPECT_EQ(fenster->Bilder(), 1);
    EXPECT_EQ(fenster->Bereiche(), (std::vector<PixelRechteck>{{0, 0, 300, 200}}));
    EXPECT_EQ(fenster->Farbe(45, 50), (Color{255, 255, 0, 0}));
    EXPECT_EQ(fenster->Farbe(0, 0), (Color{255, 255, 255, 255})); // outside the round corner

    kasten->Faerbe({255, 0, 255, 0});
    EXPECT_EQ(fenster->Bilder(), 1);
    // The box covers x 20 to 70 and y 30 to 70; one pixel more on each side gives 19 to 71 and 29
    // to 71, so 52 by 42.
    EXPECT_EQ(fenster->Bereiche(), (std::vector<PixelRechteck>{{19, 29, 52, 42}}));
    EXPECT_EQ(fenster->Farbe(45, 50), (Color{255, 0, 255, 0}));
    EXPECT_FALSE(fenster->Bild());

    fenster->SetzeSkalierung(1.5);
    fenster->Bilder();
    EXPECT_EQ(fenster->Flaeche()->Breite(), 450);
    EXPECT_EQ(fenster->Farbe(68, 75), (Color{255, 0, 255, 0}));
}

// Random changes are drawn piece by piece in the window and at one go in a fresh Darstellung. An
// area the window failed to redraw would keep old pixels and differ.
TEST_F(FensterbindungTest, EinTeilbildGleichtDemGanzen) {
    std::mt19937 zufall(7);
    auto zahl = [&](int bis) { return int(zufall() % bis); };
    std::vector<Ref<Feld>> felder{inhalt};
    for (int runde = 0; runde < 400; runde++) {
        Ref<Feld> feld = felder[zahl(int(felder.size()))];
        switch (zahl(8)) {
        case 0:
            // At most 30 boxes. The parent was picked before the new box joins the list, so the
            // tree can't get a cycle.
            if (felder.size() < 30) {
                felder.push_back(Neu<Feld>());
                felder.back()->Stelle(
                    {double(zahl(200)), double(zahl(150)), double(zahl(90)), double(zahl(90))});
                feld->AddVisualChild(felder.back());
                feld->InvalidateMeasure();
            }
            break;
        case 1:
            feld->Faerbe({uint8_t(zahl(256)), uint8_t(zahl(256)), uint8_t(zahl(256)), uint8_t(zahl(256))});
            break;
        case 2:
            feld->Stelle({zahl(2000) / 10.0, zahl(1500) / 10.0, zahl(900) / 10.0, zahl(900) / 10.0});
            break;
        case 3:
            feld->SetOpacity(zahl(11) / 10.0);
            break;
        case 4:
            feld->SetVisibility(Visibility(zahl(3)));
            break;
        case 5:
            feld->SetClipToBounds(zahl(2));
            break;
        case 6:
            feld->SetRenderTransform(Matrix::CreateRotation(zahl(4) * 15));
            break;
        case 7:
            // Without children there is nothing to move, and zahl(0) would divide by zero.
            if (const int anzahl = int(feld->VisualChildrenCount()))
                feld->MoveVisualChild(zahl(anzahl), zahl(anzahl));
            break;
        }
        // Case 4 may have hidden the root; it is shown again so that later rounds don't compare
        // empty pictures.
        inhalt->SetVisibility(Visibility::Visible);
        fenster->Bilder();
        // The same tree, drawn whole.
        Darstellung ganz(fenster.Wurzel());
        ganz.Zeichne(fenster->Groesse(), 1);
        ASSERT_TRUE(std::ranges::equal(std::as_const(*ganz.Flaeche()).Pixel(),
                                       std::as_const(*fenster->Flaeche()).Pixel()))
            << "round " << runde;
    }
}

TEST_F(FensterbindungTest, EingabenErreichenDieElemente) {
    std::u16string spur;
    inhalt->SetFocusable(true);
    inhalt->SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::Hand));
    inhalt->AddHandler(UIElement::TextInputEvent,
                       [&](UIElement&, Eingabe::TextInputEventArgs& e) { spur += char16_t(e.Zeichen); });
    fenster->Klicke(*inhalt);
    fenster->Tippe(u"Grüße");
    EXPECT_EQ(spur, u"Grüße");
    EXPECT_EQ(fenster->Cursor()->Art(), Eingabe::CursorArt::Hand);
    // Attached after the first click, which would otherwise already close the window. Now the
    // window closes while it is still delivering the press.
    inhalt->AddHandler(UIElement::PointerPressedEvent,
                       [&](UIElement&, Eingabe::PointerEventArgs&) { fenster->FrageSchliessen(); });
    fenster->Druecke({50, 50});
    EXPECT_TRUE(fenster->IstGeschlossen());
    EXPECT_FALSE(inhalt->VisualParent());
}

// Two boxes slide under a pointer that stays at (80, 80): with x at 0 the first covers 0 to 100
// and is hit, with x at -50 the second covers 50 to 150. The hit state has to follow the layout.
TEST_F(FensterbindungTest, WasUnterEinenRuhendenZeigerRuecktIstBetreten) {
    auto a = Neu<Feld>(), b = Neu<Feld>();
    inhalt->AddVisualChild(a);
    inhalt->AddVisualChild(b);
    int bewegungen = 0;
    inhalt->AddHandler(UIElement::PointerMovedEvent,
                       [&](UIElement&, Eingabe::PointerEventArgs&) { bewegungen++; });
    auto verschiebe = [&](double x) { // and tells which of the two is lit
        a->Stelle({x, 0, 100, 100});
        b->Stelle({x + 100, 0, 100, 100});
        fenster->Bilder();
        return std::pair(a->IsPointerOver(), b->IsPointerOver());
    };
    verschiebe(0);
    fenster->Bewege({80, 80});
    EXPECT_EQ(verschiebe(0), std::pair(true, false));
    EXPECT_EQ(verschiebe(-50), std::pair(false, true));
    b->SetIsEnabled(false);
    b->SetIsEnabled(true);
    EXPECT_EQ(verschiebe(-50), std::pair(false, true)) << "a command couldn't run for a moment";
    b->SetVisibility(Visibility::Hidden);
    fenster->Bilder();
    b->SetVisibility(Visibility::Visible);
    fenster->Bilder();
    EXPECT_TRUE(b->IsPointerOver());
    EXPECT_EQ(bewegungen, 1) << "the pointer itself rests";
    fenster->Druecke({80, 80});
    ASSERT_TRUE(fenster.Bindung().EingabeVerwaltung().Fange(*b, 1));
    // By place the pointer is over a again; the capture outweighs that.
    EXPECT_EQ(verschiebe(0), std::pair(false, true)) << "who has captured it keeps it";
}

TEST_F(FensterbindungTest, EineLayoutSchleifeWirdEinmalGemeldet) {
    // Marks its measure as stale in both passes, so layout never settles by itself. The frame has
    // to end all the same, with one message and not one per attempt.
    struct Unruhig : Feld {
        TERVAN_KLASSE(Unruhig, Feld, u"Test")

    public:
        Size MeasureOverride(Size) override {
            InvalidateMeasure();
            return {10, 10};
        }
        Size ArrangeOverride(Size groesse) override {
            InvalidateMeasure();
            return groesse;
        }
    };
    fenster->Bilder();
    Layout::Meldungen meldungen;
    inhalt->AddVisualChild(Neu<Unruhig>());
    inhalt->InvalidateMeasure();
    EXPECT_LE(fenster->Bilder(), 3);
    EXPECT_EQ(meldungen.Texte.size(), 1u);
}

TEST_F(FensterbindungTest, EinFehlerBeimZeichnenWirdEinmalGemeldetUndHinterlaesstNichts) {
    struct Heikel : Feld {
        TERVAN_KLASSE(Heikel, Feld, u"Test")

    public:
        bool scheitert = true;
        void OnRender(Media::DrawingContext& zeichnung) override {
            Feld::OnRender(zeichnung);
            // Still pushed when the event handler throws, as Pop is then skipped. The box is drawn
            // before the push, so a good frame shows it opaque; an opacity left over would spoil
            // the pure red expected below.
            zeichnung.PushOpacity(0.5);
            RoutedEventArgs args(GotFocusEvent);
            if (scheitert)
                RaiseEvent(args);
            zeichnung.Pop();
        }
    };
    auto heikel = Neu<Heikel>();
    heikel->AddHandler(UIElement::GotFocusEvent,
                       [](UIElement&, RoutedEventArgs&) { throw FormatException(); });
    inhalt->AddVisualChild(heikel);
    int gemeldet = 0;
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> hoere = [&](UnbehandelteAusnahmeEventArgs&) {
        gemeldet++;
    };
    Anwendung::UnhandledException += hoere;
    EXPECT_THROW(fenster->Bild(), FormatException);
    // The static event outlives the test while hoere refers to the local gemeldet, so the handler
    // has to come off again.
    Anwendung::UnhandledException -= hoere;
    EXPECT_EQ(gemeldet, 1);
    heikel->scheitert = false;
    heikel->Faerbe({255, 255, 0, 0});
    EXPECT_EQ(fenster->Farbe(50, 50), (Color{255, 255, 0, 0}));
    // heikel is 100 wide, so 300 means that the frame after the failure redrew the whole window
    // and not just the changed box.
    EXPECT_EQ(fenster->Bereiche().front().Breite, 300);
}

TEST_F(FensterbindungTest, VerborgeneFensterZeichnenNicht) {
    fenster->Bilder();
    fenster->Melde(FensterAenderungsArt::Verborgen);
    inhalt->Faerbe({255, 0, 0, 0});
    EXPECT_EQ(fenster->Bilder(), 0);
    fenster->Melde(FensterAenderungsArt::Sichtbar);
    EXPECT_EQ(fenster->Bilder(), 1);
    EXPECT_EQ(fenster->Bereiche().front().Breite, 300);
}

/// Turns while its window draws: what is asked for then must not be lost.
TEST_F(FensterbindungTest, WasInEinemBildBeginntBekommtDasNaechste) {
    struct Laeufer : Feld, Eingabe::ITaktTeilnehmer {
        TERVAN_KLASSE(Laeufer, Feld, u"Test")

    public:
        // True asks for another tick: the count goes 1, 2, 3 and ends with the third.
        bool Takt(int64_t) override { return ++bilder < 3; }
        Size ArrangeOverride(Size groesse) override {
            // Registers in the middle of the first frame. exchange sets the flag and returns its
            // old value, so later layouts don't register again.
            if (!std::exchange(begonnen, true))
                Eingabe::EingabeVerwaltung::Von(*this)->MeldeAnimation(*this);
            return groesse;
        }
        bool begonnen = false;
        int bilder = 0;
    };
    auto laeufer = Neu<Laeufer>();
    inhalt->AddVisualChild(laeufer);
    fenster->Bilder();
    EXPECT_EQ(laeufer->bilder, 3);
}

/// Every step of a frame runs code of others, which may end or hide the window.
TEST(Fensterbindung, EinFensterDarfInJedemSchrittGehen) {
    // Keiner must stay last: the loop below runs up to it, and it is the step that never fires.
    enum Schritt { Takt, Messen, Ordnen, NachLayout, Zeichnen, Vorlesen, Klicken, Keiner };
    struct Zuender : Feld, Eingabe::ITaktTeilnehmer {
        TERVAN_KLASSE(Zuender, Feld, u"Test")

    public:
        Schritt wann = Keiner;
        std::function<void()> tue;
        // Empties tue before calling it, so it fires once even if the step comes round again,
        // while a temporary keeps the function alive as it runs. An empty tue later proves that
        // the step was reached.
        void Bei(Schritt schritt) {
            if (schritt == wann && tue)
                std::exchange(tue, nullptr)();
        }
        // Qualified because Takt alone names this method here. The comma runs Bei first and then
        // returns false, so the animation lasts one tick.
        bool Takt(int64_t) override { return Bei(Schritt::Takt), false; }
        Size MeasureOverride(Size groesse) override { return Bei(Messen), Feld::MeasureOverride(groesse); }
        Size ArrangeOverride(Size groesse) override { return Bei(Ordnen), Feld::ArrangeOverride(groesse); }
        void OnRender(Media::DrawingContext& zeichnung) override {
            Bei(Zeichnen);
            Feld::OnRender(zeichnung);
        }
    };
    for (const auto ende : {FensterAenderungsArt::Geschlossen, FensterAenderungsArt::Verborgen})
        for (int schritt = Takt; schritt < Keiner; schritt++) {
            SCOPED_TRACE(schritt);
            auto feld = Neu<Zuender>();
            const Probefenster fenster(feld, 60, 60);
            auto bei = [&](Schritt hier) {
                // The raw pointer keeps feld from owning itself through its own handlers; the
                // local Ref outlives fenster. The open parameter list fits events of different
                // kinds.
                return [feld = feld.get(), hier](auto&&...) { feld->Bei(hier); };
            };
            // wann is still Keiner, so this first frame sets nothing off.
            fenster->Bilder();
            Barrierebaum& baum = fenster.Bindung().Barriere();
            baum.Aktiviere();
            baum.Ereignisse += bei(Vorlesen);
            fenster.Wurzel().NachLayout += bei(NachLayout);
            feld->AddHandler(UIElement::PointerPressedEvent, bei(Klicken));
            feld->wann = Schritt(schritt);
            feld->tue = [&] {
                ende == FensterAenderungsArt::Geschlossen ? fenster->Dispose() : fenster->Melde(ende);
            };
            // From here work is queued for the steps of a frame: a tick, a new role for assistive
            // programs to hear of, layout and drawing.
            fenster.Bindung().EingabeVerwaltung().MeldeAnimation(*feld);
            feld->Automation().SetRolle(Automation::AutomationRolle::Gruppe);
            feld->InvalidateMeasure();
            feld->InvalidateVisual();
            // Has to run the outstanding frame as well as the press, as no Bilder call comes
            // before the check.
            fenster->Klicke({5, 5});
            EXPECT_FALSE(feld->tue);
            fenster->Melde(FensterAenderungsArt::Sichtbar);
            EXPECT_EQ(fenster->Bilder() > 0, ende == FensterAenderungsArt::Verborgen);
        }
}

TEST_F(FensterbindungTest, DasSystemZeigtDasMenue) {
    struct Menue : Objekt, Dienste::ISystemmenue {
        std::vector<Dienste::NativerMenueeintrag> NativeEintraege() override { return {}; }
        void SetzeImSystem(bool imSystem) override { drin = imSystem; }
        bool drin = false;
    };
    // Static, so the lambda below can use it without a capture. It therefore outlives the test and
    // is cleared at the end, together with Suche.
    static Ref<Menue> menue;
    Dienste::ISystemmenue::Suche = [](const Fensterwurzel&) -> Ref<Objekt> { return menue; };
    // erstes keeps the first menu alive after menue moves on, so that its drin can still be read.
    const Ref<Menue> erstes = menue = Neu<Menue>();
    auto zeichne = [&] {
        inhalt->InvalidateMeasure();
        fenster->Bilder();
    };
    zeichne();
    EXPECT_FALSE(fenster->Menue); // there is no bar
    fenster->HatMenueleiste = true;
    zeichne();
    EXPECT_EQ(fenster->Menue, erstes.get());
    EXPECT_TRUE(erstes->drin);
    menue = Neu<Menue>();
    zeichne();
    EXPECT_FALSE(erstes->drin);
    EXPECT_TRUE(menue->drin);
    fenster.Bindung().Dispose();
    EXPECT_FALSE(menue->drin);
    EXPECT_FALSE(fenster->Menue);
    menue = nullptr;
    Dienste::ISystemmenue::Suche = nullptr;
}

TEST_F(FensterbindungTest, EineTastaturAufDemSchirmNimmtPlatz) {
    const Eingabe::TexteingabeZustand text{.Aktiv = true};
    fenster->Tastaturhoehe = 80;
    fenster->SetzeTexteingabe(text);
    EXPECT_EQ(fenster->Einzuege().Tastatur.Bottom, 80);
    fenster->Melde(FensterAenderungsArt::Verborgen);
    EXPECT_EQ(fenster->Einzuege().Tastatur.Bottom, 0);
    fenster->Melde(FensterAenderungsArt::Sichtbar);
    // The same state again: after hiding it has to bring the keyboard back and may not pass as no
    // change.
    fenster->SetzeTexteingabe(text);
    EXPECT_EQ(fenster->Einzuege().Tastatur.Bottom, 80);
}

TEST_F(FensterbindungTest, DerBenutzerTutWasDerTestSagt) {
    std::string spur;
    auto merke = [&](UIElement&, Eingabe::PointerEventArgs& e) {
        spur += NachUtf8(WertText(e.ZeigerArt) + u" " + WertText(e.GeaenderteTaste) + u" " +
                         WertText(e.Modifikatoren) + u"; ");
    };
    inhalt->AddHandler(UIElement::PointerPressedEvent, merke);
    inhalt->AddHandler(UIElement::PointerReleasedEvent, merke);
    fenster->Gehalten = Eingabe::ModifierKeys::Control;
    fenster->Klicke(*inhalt, Eingabe::ZeigerTasten::Rechts);
    fenster->Gehalten = Eingabe::ModifierKeys::None;
    fenster->Zeigerart = Eingabe::ZeigerArt::Touch;
    fenster->Klicke(*inhalt);
    EXPECT_EQ(spur, "Maus Rechts Control; Maus Rechts Control; Touch Links None; Touch Links None; ");
}

TEST(HeadlessFenster, EinKleinesBildIstEinText) {
    auto feld = Neu<Feld>();
    feld->farbe = {255, 0, 0, 0};
    feld->Stelle({0, 0, 1, 1});
    // The box fills the window although its ort is 1 by 1; pixels cut by the round corners show as
    // o. The text starts right after the opening bracket, since a line break there would count as
    // part of it.
    EXPECT_EQ(Probefenster(feld, 15, 8)->Gesehen(), R"(...o#######o...
.o###########o.
o#############o
###############
###############
o#############o
.o###########o.
...o#######o...
)");
}

TEST(Tastaturplan, ZeigtDieTastaturWennSieGebrauchtWird) {
    using Plattform::Tastaturplan;
    Tastaturplan plan;
    Eingabe::TexteingabeZustand text{.Aktiv = true};
    EXPECT_EQ(plan.Melde({}), Tastaturplan::Schritt::Keiner);
    EXPECT_EQ(plan.Melde(text), Tastaturplan::Schritt::Zeige);
    text.Caret = {1, 2, 3, 4};
    EXPECT_EQ(plan.Melde(text), Tastaturplan::Schritt::Keiner);
    text.Tastatur = Eingabe::Tastaturart::Zahl;
    EXPECT_EQ(plan.Melde(text), Tastaturplan::Schritt::Erneuere);
    // The end of text input gives no step to hide the keyboard. The same text afterwards therefore
    // gives Erneuere and not Zeige.
    EXPECT_EQ(plan.Melde({}), Tastaturplan::Schritt::Keiner);
    EXPECT_EQ(plan.Melde(text), Tastaturplan::Schritt::Erneuere);
}

TEST(Darstellung, MasseSindBegrenzt) {
    // The numbers fit a limit of 65'536 × 2'025 = 132'710'400 pixels with the width served first:
    // divided by 20'000 that is 6'635.52, cut to 6'635.
    EXPECT_EQ(Darstellung::Pixelmass(20'000, 20'000), (PixelRechteck{0, 0, 20'000, 6'635}));
    EXPECT_EQ(Darstellung::Pixelmass(1e9, std::numeric_limits<double>::infinity()),
              (PixelRechteck{0, 0, 65'536, 2'025}));
    // 10.2 to 15.2 and 10.7 to 15.7 both widen to whole pixels 10 to 16, then by one on each side
    // to 9 to 17: start 9, length 8.
    EXPECT_EQ(Darstellung::InPixel({10.2, 10.7, 5, 5}, 1), (PixelRechteck{9, 9, 8, 8}));
}

TEST(HeadlessHost, LaeuftBisNichtsMehrZuTunIst) {
    auto host = Neu<HeadlessHost>();
    int gelaufen = 0;
    host->Starte([&] {
        host->ErzeugeFenster({.Titel = u"Eins"});
        // The Ref is gone at the end of this statement, yet Sichtbare still finds the icon until
        // Entferne.
        Neu<Dienste::TrayIcon>()->Zeige();
        EXPECT_EQ(host->Taskleiste.Symbole.size(), 1u);
        Dienste::TrayIcon::Sichtbare().front()->Entferne();
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Normal, [&] { gelaufen++; });
    });
    EXPECT_EQ(gelaufen, 1);
    EXPECT_FALSE(Dienste::TrayIcon::Dienst());
    EXPECT_FALSE(Dispatcher::Aktuell());
    ASSERT_EQ(host->Fenster().size(), 1);
    host->Fenster().front()->Dispose();
    EXPECT_TRUE(host->Fenster().empty());
}

TEST(HeadlessHost, JederSchrittDarfDasFensterSchliessenDasKeinerHaelt) {
    auto host = Neu<HeadlessHost>();
    void (*const schritte[])(HeadlessFenster&) = {
        [](HeadlessFenster& f) { f.Taste(Eingabe::Key::Escape); },
        [](HeadlessFenster& f) { f.Klicke(Point()); },
        [](HeadlessFenster& f) { f.Tippe(u"ab"); },
        [](HeadlessFenster& f) { f.FordereBildAn(), f.Bilder(); },
        [](HeadlessFenster& f) { f.FordereBildAn(), f.Rolle(Point(), 1); },
        [](HeadlessFenster& f) { f.SetzeGroesse(Size()); },
        [](HeadlessFenster& f) { f.Melde(FensterAenderungsArt::Verborgen); },
        [](HeadlessFenster& f) { f.FrageSchliessen(); },
    };
    for (auto schritt : schritte) {
        // The returned Ref is dropped, so the host is what holds the window. Disposing it inside
        // an event takes that hold away while the called method is still running.
        host->ErzeugeFenster({});
        // A Ref here would keep the window alive and hide the case. After schritt the reference
        // may dangle, so the check asks the host instead.
        HeadlessFenster& fenster = *host->Fenster().front();
        fenster.Eingabe += [&](const Eingabe::EingabeEreignis&) { fenster.Dispose(); };
        fenster.BildTakt += [&](int64_t) { fenster.Dispose(); };
        fenster.Geaendert += [&](const FensterAenderung&) { fenster.Dispose(); };
        fenster.SchliessenAngefragt += [&](CancelEventArgs&) { fenster.Dispose(); };
        schritt(fenster);
        EXPECT_TRUE(host->Fenster().empty());
    }
}

TEST(Einzuege, LinksUndObenGewinnen) {
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    // On the right, 40 - 30 leaves 10 of the 30. For the keyboard, -1 and NaN become 0 and 500 is
    // cut to the height of 100.
    EXPECT_EQ((Einzuege{{30, 20, 30, 20}, {-1, NaN, 0, 500}}.Begrenzt({40, 100})),
              (Einzuege{{30, 20, 10, 20}, {0, 0, 0, 100}}));
}

} // namespace
} // namespace Tervan::UI::Hosts
