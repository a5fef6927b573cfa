/*
 * Drives drags with made-up input events through EingabeVerwaltung and compares what the target
 * heard with what the drag reports. The fixture lays out a source and a target side by side, and
 * its handlers write each event with its effect into a trace that Spur returns and empties.
 * Beginne presses the pointer over the source and starts the drag; the tests then move, release,
 * cancel or hand it to a fake host. Two tests at the end check the format limit of DataObject and
 * the marker paths of Ziehordner.
 */
#include "ui/core/eingabe/DragDrop.h"

#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/Ziehordner.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Eingabe {
namespace {

class Halle : public FrameworkElement {
    TERVAN_KLASSE(Halle, FrameworkElement, u"Test")
};

// A host that takes every drag and answers only when a test sets `ende`, so the test decides how
// long the drop outside takes.
struct Aussenwelt : IHostZiehen {
    bool KannHinausziehen() const override { return true; }
    Aufgabe<DragDropEffects> ZieheHinausAsync(Ref<DataObject>, DragDropEffects) override {
        return ende.HoleAufgabe();
    }
    Aufgabenquelle<DragDropEffects> ende;
};

/// Drags from the left half of a window, where the source is, to the right one, which takes drops.
class DragDropTest : public testing::Test {
protected:
    // The order matters: the window needs its content, and the input manager needs the window.
    Ref<Halle> alles = Neu<Halle>(), quelle = Neu<Halle>(), ziel = Neu<Halle>();
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*alles);
    EingabeVerwaltung eingabe{*fenster};
    Ref<DataObject> daten = Neu<DataObject>();
    std::u16string spur;

    void SetUp() override {
        for (const auto& [element, seite] :
             {std::pair(quelle, HorizontalAlignment::Left), std::pair(ziel, HorizontalAlignment::Right)}) {
            element->SetWidth(200);
            element->SetHorizontalAlignment(seite);
            alles->AddVisualChild(element);
        }
        ziel->SetAllowDrop(true);
        // These handlers are added first and so note the effect before handlers of a single test
        // change it.
        for (auto* ereignis : {&UIElement::DragEnterEvent, &UIElement::DragOverEvent,
                               &UIElement::DragLeaveEvent, &UIElement::DropEvent})
            ziel->AddHandler(*ereignis, [this](UIElement&, DragEventArgs& e) {
                spur += Verbinde(e.RoutedEvent().Name(), u":", e.Wirkung, u" ");
            });
        // Hit tests need a layout. At 400 by 100 the source covers x from 0 to 200 and the target
        // x from 200 to 400.
        LayoutManager::Aktualisiere(*fenster, {400, 100});
    }
    void Zeiger(EingabeArt art, Point ort, ModifierKeys modifikatoren = ModifierKeys::None) {
        // Everything but the release reports the left button as held, since a move without buttons
        // would cancel the drag.
        const auto tasten = art == EingabeArt::ZeigerLosgelassen ? ZeigerTasten::Keine : ZeigerTasten::Links;
        eingabe.Verarbeite(EingabeEreignis::Zeiger(art, 1, ZeigerArt::Maus, ort, tasten, ZeigerTasten::Links,
                                                   modifikatoren, 0));
    }
    // The press must come first, because DoDragDrop takes over the pointer that is pressed.
    Ref<ZiehVorgang> Beginne(DragDropEffects erlaubt = DragDropEffects::All) {
        Zeiger(EingabeArt::ZeigerGedrueckt, {50, 50});
        eingabe.Verarbeite(EingabeEreignis::Rad(1, {50, 50}, 0, 1, ModifierKeys::None, 0)); // hides no button
        return DragDrop::DoDragDrop(*quelle, daten, erlaubt);
    }
    std::u16string Spur() { return std::exchange(spur, u""); }
};

TEST_F(DragDropTest, EinZugEndetMitDerAblage) {
    EXPECT_FALSE(DragDrop::DoDragDrop(*quelle, daten, DragDropEffects::All)); // nothing is pressed
    auto vorgang = Beginne();
    // A second drag is refused while the first is running.
    EXPECT_FALSE(DragDrop::DoDragDrop(*quelle, daten, DragDropEffects::All));
    // From the source into the target: one move brings both DragEnter and DragOver.
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    EXPECT_EQ(Spur(), u"DragEnter:Move DragOver:Move ");
    // The target stays the same, so there is no second DragEnter; Control turns the default effect
    // into Copy.
    Zeiger(EingabeArt::ZeigerBewegt, {301, 50}, ModifierKeys::Control);
    EXPECT_EQ(Spur(), u"DragOver:Copy ");
    // The keys differ from the last move, so the target gets a DragOver with Move before the drop.
    Zeiger(EingabeArt::ZeigerLosgelassen, {301, 50}); // the key was let go before
    EXPECT_EQ(Spur(), u"DragOver:Move Drop:Move ");
    EXPECT_EQ(vorgang->Ergebnis().Ergebnis(), DragDropEffects::Move);
    EXPECT_FALSE(vorgang->Aktiv());
}

TEST_F(DragDropTest, WasNichtErlaubtIstGeschiehtNicht) {
    // Move is the default without keys but is not allowed here, so the target is offered Copy.
    auto vorgang = Beginne(DragDropEffects::Copy | DragDropEffects::Link);
    Rueckruf<UIElement&, DragEventArgs&> verschiebe(
        [](UIElement&, DragEventArgs& e) { e.Wirkung = DragDropEffects::Move; });
    ziel->AddHandler(UIElement::DragOverEvent, verschiebe);
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    // The handler asked for Move; cut down to Copy | Link, nothing is left.
    EXPECT_EQ(vorgang->Wirkung(), DragDropEffects::None);
    Zeiger(EingabeArt::ZeigerLosgelassen, {300, 50});
    // The refusal turns the release into DragLeave. The trace says Copy throughout, because each
    // report starts again from the default.
    EXPECT_EQ(Spur(), u"DragEnter:Copy DragOver:Copy DragLeave:Copy ");
}

/// The source would delete what nobody has.
TEST_F(DragDropTest, WasNiemandNimmtGehoertNochDerQuelle) {
    // Takes the exception of the failing handler, so that it counts as handled and the test can go
    // on.
    const Rueckruf<UnbehandelteAusnahmeEventArgs&> nimm = [](auto& e) { e.Handled = true; };
    Anwendung::UnhandledException += nimm;
    auto lege = [&] {
        const auto vorgang = Beginne();
        Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
        Zeiger(EingabeArt::ZeigerLosgelassen, {300, 50});
        return vorgang->Ergebnis().Ergebnis();
    };
    // The tracing handler still succeeds on this drop, but a single failure is enough for None.
    ziel->AddHandler(UIElement::DropEvent, [](UIElement&, DragEventArgs&) { throw IOException(u"voll"); });
    EXPECT_EQ(lege(), DragDropEffects::None) << "a handler has failed";
    // Now the parent takes drops without having a handler. DragOver keeps the default Move, so the
    // drop is raised, yet nobody has received the data.
    ziel->SetAllowDrop(false);
    alles->SetAllowDrop(true);
    EXPECT_EQ(lege(), DragDropEffects::None) << "there is no handler";
    // The event is shared by the whole application; left in place, the handler would act in later
    // tests too.
    Anwendung::UnhandledException -= nimm;
}

TEST_F(DragDropTest, EscapeUndVerschwundeneZieleBeendenSauber) {
    auto vorgang = Beginne();
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    // The target vanishes during the drag, and the next move finds nothing that allows drops.
    alles->RemoveVisualChild(ziel.get());
    Zeiger(EingabeArt::ZeigerBewegt, {310, 50});
    EXPECT_EQ(vorgang->Wirkung(), DragDropEffects::None);
    // True says that Escape was used up by the drag.
    EXPECT_TRUE(eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::Escape, ModifierKeys::None, false, 0)));
    EXPECT_EQ(vorgang->Ergebnis().Ergebnis(), DragDropEffects::None);
}

TEST_F(DragDropTest, OhneDasLoslassenEndetEinZugTrotzdem) {
    auto vorgang = Beginne();
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    // The release comes at the place of the last move, so only the check for visibility notices
    // that the target has gone.
    alles->RemoveVisualChild(ziel.get());
    Spur();
    Zeiger(EingabeArt::ZeigerLosgelassen, {300, 50});
    EXPECT_EQ(Spur(), u"DragLeave:Move ") << "nothing is dropped on what has gone";

    vorgang = Beginne();
    // A reset ends a drag that is still in the window.
    eingabe.SetzeZurueck();
    EXPECT_FALSE(vorgang->Aktiv());
    vorgang = Beginne();
    // A move without any button means that the release was lost, and the drag is cancelled.
    eingabe.Verarbeite(EingabeEreignis::Zeiger(EingabeArt::ZeigerBewegt, 1, ZeigerArt::Maus, {60, 50},
                                               ZeigerTasten::Keine, ZeigerTasten::Keine, ModifierKeys::None,
                                               0));
    EXPECT_FALSE(vorgang->Aktiv());
}

TEST_F(DragDropTest, HandlerBrechenAbUndBeginnenNeu) {
    // The source takes drops as well, so it becomes the target as soon as the drag begins.
    quelle->SetAllowDrop(true);
    auto vorgang = Beginne();
    // Cancels in the middle of a move, between leaving the old target and entering the new one.
    quelle->AddHandler(UIElement::DragLeaveEvent, [&](UIElement&, DragEventArgs&) { vorgang->Abbrechen(); });
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    EXPECT_EQ(Spur(), u"") << "nobody would tell the next target that it is over";
    EXPECT_EQ(vorgang->Wirkung(), DragDropEffects::None);
    Zeiger(EingabeArt::ZeigerLosgelassen, {300, 50});

    quelle->SetAllowDrop(false);
    vorgang = Beginne();
    // Starts as true, so the check at the end fails if Beendet is never raised.
    bool neuer = true;
    vorgang->Beendet += [&](ZiehVorgang&, DragDropEffects) {
        neuer = bool(DragDrop::DoDragDrop(*quelle, daten, DragDropEffects::All));
    };
    Zeiger(EingabeArt::ZeigerLosgelassen, {50, 50});
    EXPECT_FALSE(neuer) << "no button is pressed any more";
}

TEST_F(DragDropTest, DerHostTraegtDenZugHinaus) {
    Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge(); // brings the end back to this thread
    Aussenwelt welt;
    eingabe.Ziehen().SetzeHost(&welt);
    auto vorgang = Beginne();
    // The data holds nothing for other programs yet, so the host is not asked and the drag moves
    // on inside.
    Zeiger(EingabeArt::ZeigerBewegt, {-5, 50}); // nothing that others understand stays inside
    EXPECT_TRUE(vorgang->Aktiv());
    daten->SetText(u"Text");
    // Gives the drag a target again, whose DragLeave handler can then throw on the way out.
    Zeiger(EingabeArt::ZeigerBewegt, {300, 50});
    const Rueckruf<UIElement&, DragEventArgs&> wirf([](UIElement&, DragEventArgs&) { throw IOException(); });
    ziel->AddHandler(UIElement::DragLeaveEvent, wirf);
    // The exception arrives here only after the host has taken the drag.
    EXPECT_THROW(Zeiger(EingabeArt::ZeigerBewegt, {-6, 50}), IOException); // which doesn't keep it here
    ziel->RemoveHandler(UIElement::DragLeaveEvent, wirf);
    bool gedrueckt = false;
    quelle->AddHandler(UIElement::PointerPressedEvent,
                       [&](UIElement&, PointerEventArgs&) { gedrueckt = true; });
    // It comes back from outside and is dropped here.
    auto ablage = [&](EingabeArt art) {
        // Outside allows Copy alone, so the default Move gives way to Copy.
        return eingabe.Verarbeite(
            EingabeEreignis::Ablage(art, {300, 50}, daten, DragDropEffects::Copy, ModifierKeys::None, 0));
    };
    EXPECT_TRUE(ablage(EingabeArt::AblageDarueber));
    EXPECT_TRUE(ablage(EingabeArt::AblageAbgelegt));
    // Kept by Ziehfuehrung after the foreign drag has ended.
    EXPECT_EQ(eingabe.Ziehen().Ablageergebnis(), DragDropEffects::Copy);
    // While the target takes its time, the window goes on.
    Zeiger(EingabeArt::ZeigerLosgelassen, {50, 50});
    // The release belonged to the drag outside and was swallowed. The press after it shows that
    // the pointer is free, so the source hears of it.
    EXPECT_FALSE(gedrueckt);
    Zeiger(EingabeArt::ZeigerGedrueckt, {50, 50});
    EXPECT_TRUE(gedrueckt);
    // Only the host's answer ends this drag, not the pointer.
    EXPECT_TRUE(vorgang->Aktiv());
    welt.ende.Setze(DragDropEffects::Copy);
    // The end comes through the dispatcher, so it has to be worked off here; a wait that runs out
    // ends the loop.
    while (vorgang->Aktiv() && dispatcher->Wartegriff().Warte(5'000))
        dispatcher->Abarbeiten();
    EXPECT_EQ(vorgang->Ergebnis().Ergebnis(), DragDropEffects::Copy);
    dispatcher->Dispose();
}

TEST(DataObject, HatHoechstens64Formate) {
    auto daten = Neu<DataObject>();
    for (int i = 0; i < 64; i++)
        daten->SetData(Verbinde(u"f", i), daten.get());
    // Replacing a format that is there needs no new place, so it works at 64; the text after it
    // would be the 65th.
    daten->SetData(u"f3", Neu<DataObject>());
    EXPECT_EQ(Fehlertext([&] { daten->SetText(u"zu viel"); }),
              "InvalidOperationException: Höchstens 64 Formate je Datenobjekt.");
    // The entries refer to the object itself; setting them to null takes these references out
    // again.
    for (int i = 0; i < 64; i++)
        daten->SetData(Verbinde(u"f", i), nullptr);
}

TEST(Ziehordner, MarkenGehoerenNichtZuDenDateien) {
    const std::u16string marke = Ziehordner::Marken() + u"/Tervan.UI.Ziehen." + std::u16string(32, u'A');
    // A trailing slash does no harm, and the identifier comes back in lower case.
    EXPECT_EQ(Ziehordner::Kennung(marke + u"/"), std::u16string(32, u'a'));
    // 33 characters are one too many, and the right name in another folder is no marker either.
    EXPECT_FALSE(Ziehordner::IstMarke(marke + u"A"));
    EXPECT_FALSE(Ziehordner::IstMarke(u"/woanders/Tervan.UI.Ziehen." + std::u16string(32, u'A')));
    auto daten = Neu<DataObject>();
    daten->SetFiles({marke, u"/home/a.txt"});
    // The marker was set like a file but is left out when the files are read.
    EXPECT_EQ(daten->GetFiles(), (std::vector<std::u16string>{u"/home/a.txt"}));
    daten->SetDateien(
        {Neu<Dienste::Pfaddatei>(u"/home/a.txt"), Neu<Dienste::Pfaddatei>(u"/home/x/../b.txt")});
    // a.txt was given both as a path and as a file but appears once, and /home/x/../b.txt is
    // resolved to /home/b.txt.
    EXPECT_EQ(daten->AlleDateipfade(), (std::vector<std::u16string>{u"/home/a.txt", u"/home/b.txt"}));
}

} // namespace
} // namespace Tervan::UI::Eingabe
