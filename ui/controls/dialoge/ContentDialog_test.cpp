/*
 * Drives the dialog, and the message and task cards, in a probe window with keys and clicks, and
 * checks the layout of the panels they use. The fixture puts a button behind the question and
 * writes its clicks and each Closed into one string, so that a single comparison shows what
 * happened, how often and in what order. Zeige opens the dialog and lets the window draw before a
 * test goes on. Many tests let handlers close or show the dialog again halfway, as this is where
 * the order of its steps counts.
 */
#include "ui/controls/dialoge/ContentDialog.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/dialoge/Aufgabenkarte.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {
namespace {

using namespace Layout;
using Eingabe::Key;
using Eingabe::ModifierKeys;

/// A window with a button that counts, and a question over it.
struct ContentDialogTest : testing::Test {
    ContentDialogTest() {
        wurzel->FuegeHinzu(hinten);
        hinten->AddHandler(ButtonBase::ClickEvent,
                           [this](UIElement&, RoutedEventArgs&) { spur += "hinten "; });
        // An Enter that got past the dialog would press this button and leave a "hinten " in spur.
        hinten->SetIsDefault(true);
        dialog->SetTitle(u"Änderungen speichern?");
        dialog->SetContent(u"Drei Dateien sind noch nicht gespeichert. Ohne Speichern gehen alle Änderungen "
                           u"seit dem letzten Mal verloren.");
        dialog->SetPrimaryButtonText(u"Speichern");
        dialog->SetSecondaryButtonText(u"Verwerfen");
        dialog->SetCloseButtonText(u"Abbrechen");
        dialog->SetDefaultButton(ContentDialogButton::Primary);
        dialog->Closed += [this](ContentDialog&, const ContentDialogClosedEventArgs& e) {
            // The number is the value of the result: "Ende0 " for None, "Ende1 " for Primary,
            // "Ende2 " for Secondary.
            spur += "Ende" + std::to_string(int(e.Result)) + " ";
        };
        fenster->Bilder();
        // The button has the focus before each question, so a test can see it come back, or use
        // its loss.
        hinten->Focus();
    }
    Aufgabe<ContentDialogResult> Zeige() {
        auto antwort = dialog->ZeigeAsync(*wurzel);
        fenster->Bilder();
        return antwort;
    }
    // The caption of the focused button, or "?" if the focus is elsewhere or the button has no
    // content.
    std::string Fokus() {
        auto* knopf = Als<Button>(fenster.Fokus());
        return knopf && knopf->Content() ? NachUtf8(knopf->Content()->ToString()) : "?";
    }

    std::string spur;
    Ref<Button> hinten = Neu<Button>();
    Ref<StackPanel> wurzel = Neu<StackPanel>();
    Ref<ContentDialog> dialog = Neu<ContentDialog>();
    // Has to stand below wurzel, since members are initialized in the order of their declaration
    // and the window takes the panel.
    Hosts::Probefenster fenster{wurzel, 640, 320};
};

TEST_F(ContentDialogTest, WartetAufDieAntwortUndHaeltDenFokus) {
    const auto antwort = Zeige();
    EXPECT_FALSE(antwort.IstFertig());
    // The refused second call throws at once and leaves the first showing as it was, as the rest
    // of the test shows.
    EXPECT_EQ(Fehlertext([&] { (void)dialog->ZeigeAsync(*wurzel); }),
              "InvalidOperationException: Der Dialog ist schon offen.");
    EXPECT_EQ(Fokus(), "Speichern");
    fenster->BehalteBild(u"ContentDialog_hell");
    // The focus starts on the first of three buttons, so the third Tab has to lead from the last
    // one back to it.
    for (const char* erwartet : {"Verwerfen", "Abbrechen", "Speichern"}) {
        fenster->Taste(Key::Tab);
        EXPECT_EQ(Fokus(), erwartet);
    }
    // The arrow keys go round as well: left of the first button comes the last.
    fenster->Taste(Key::Left);
    EXPECT_EQ(Fokus(), "Abbrechen");
    fenster->Taste(Key::Right);
    EXPECT_EQ(Fokus(), "Speichern");
    fenster->Taste(Key::Tab, ModifierKeys::Shift);
    EXPECT_EQ(Fokus(), "Abbrechen");
    // Neither the click nor the key may reach the window. The proof is spur further down, which
    // has no "hinten " before the end of the question.
    fenster->Klicke(*hinten);
    fenster->Taste(Key::F5);
    EXPECT_EQ(Fokus(), "Abbrechen");

    // The focus is on "Abbrechen", so Enter presses that and not the default button; Primary would
    // give 1 instead of 0.
    fenster->Taste(Key::Enter);
    EXPECT_EQ(antwort.Ergebnis(), ContentDialogResult::None);
    EXPECT_EQ(fenster.Fokus(), hinten.get());
    EXPECT_EQ(spur, "Ende0 ");
    // The same click as before now arrives, as nothing covers the button any more.
    fenster->Klicke(*hinten);
    EXPECT_EQ(spur, "Ende0 hinten ");
}

/// A row that is being edited, say, may go with its focus, and the dialog belongs to it.
TEST_F(ContentDialogTest, InSeinenFeldernLaesstSichSchreiben) {
    auto feld = Neu<TextBox>();
    dialog->SetContent(feld);
    const auto antwort = Zeige();
    feld->Focus();
    // The dialog and its entry hold back keys and text, but only after the field has had them. The
    // empty spur says that no character closed the dialog or pressed the button behind.
    fenster->Tippe(u"Jörg 2 + 3");
    EXPECT_EQ(feld->Text(), u"Jörg 2 + 3");
    EXPECT_EQ(spur, "");
    fenster->Taste(Key::Escape);
    EXPECT_TRUE(antwort.IstFertig());
}

TEST_F(ContentDialogTest, BeginntAufDerGewaehltenZeile) {
    auto liste = Neu<ListBox>();
    for (const char16_t* zeile : {u"eins", u"zwei", u"drei", u"vier"})
        liste->Items().Add(Verpacke(std::u16string(zeile)));
    liste->SetSelectedIndex(2);
    dialog->SetContent(liste);
    const auto antwort = Zeige();
    // The way to row 3 leads only over the selected row 2. Had the focus begun on the first row,
    // Down would have chosen row 1.
    fenster->Taste(Key::Down);
    EXPECT_EQ(liste->SelectedIndex(), 3);
}

TEST_F(ContentDialogTest, VerliertDenBesitzerBeimOeffnen) {
    // The button loses its focus to the opening dialog and is removed in that moment, and it is
    // the button to which the dialog belongs here. ZeigeAsync thus returns a task that is already
    // answered, and Opened stays out: "offen " is missing in spur.
    hinten->AddHandler(UIElement::LostFocusEvent,
                       [this](UIElement&, RoutedEventArgs&) { wurzel->Children.Clear(); });
    dialog->Opened += [this](ContentDialog&) { spur += "offen "; };
    const auto antwort = dialog->ZeigeAsync(*hinten);
    fenster->Bilder();
    EXPECT_EQ(antwort.Ergebnis(), ContentDialogResult::None);
    EXPECT_EQ(spur, "Ende0 ");
}

TEST_F(ContentDialogTest, WirdBeimSchliessenWiederGezeigt) {
    auto feld = Neu<TextBox>();
    dialog->SetContent(feld);
    const auto erste = Zeige();
    feld->Focus();
    std::optional<Aufgabe<ContentDialogResult>> zweite;
    // Runs in the middle of the first closing, when the layer takes the focus from the field. The
    // dialog has to count as closed by then, or the second call would throw.
    feld->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) {
        // Only once, since the second closing could take the focus from the field again.
        if (!zweite)
            zweite = dialog->ZeigeAsync(*wurzel);
    });
    fenster->Taste(Key::Escape);
    fenster->Bilder();
    // The first task gets its answer although the dialog already has a new source for the second
    // one.
    EXPECT_EQ(erste.Ergebnis(), ContentDialogResult::None);
    ASSERT_TRUE(zweite);
    EXPECT_FALSE(zweite->IstFertig());
    fenster->Klicke(*dialog->GetTemplateChild<Button>(u"PART_Primaer"));
    EXPECT_EQ(zweite->Ergebnis(), ContentDialogResult::Primary);
    EXPECT_EQ(spur, "Ende0 Ende1 ");
}

TEST_F(ContentDialogTest, EineAntwortGiltNurDerFrageDieDaWar) {
    std::optional<Aufgabe<ContentDialogResult>> zweite;
    // The handler answers with None itself and doesn't set Cancel. Closed then shows the dialog
    // again before the click on the primary button has been dealt with to its end.
    dialog->PrimaryButtonClick += [](ContentDialog& d, CancelEventArgs&) { d.Schliesse(); };
    dialog->Closed += [&](ContentDialog&, const ContentDialogClosedEventArgs&) {
        if (!zweite)
            zweite = dialog->ZeigeAsync(*wurzel);
    };
    const auto erste = Zeige();
    fenster->Taste(Key::Enter);
    EXPECT_EQ(erste.Ergebnis(), ContentDialogResult::None);
    // If the click went on to close whatever is open now, the second question would already be
    // answered with Primary.
    ASSERT_FALSE(zweite->IstFertig());
    dialog->Schliesse(ContentDialogResult::Secondary);
    EXPECT_EQ(zweite->Ergebnis(), ContentDialogResult::Secondary);
}

TEST_F(ContentDialogTest, ImGeschlossenenFensterFragtNiemandMehr) {
    auto naechster = Neu<ContentDialog>();
    auto karte = Neu<Meldungskarte>();
    std::optional<Aufgabe<ContentDialogResult>> frage;
    std::optional<Aufgabe<MessageBoxResult>> meldung;
    // Runs while the window is losing its content, when no new question can be shown. ZeigeAsync
    // must not throw here into the code that closes the window; the error waits in the tasks.
    dialog->Closed += [&](ContentDialog&, const ContentDialogClosedEventArgs&) {
        frage = naechster->ZeigeAsync(*wurzel);
        meldung = karte->ZeigeAsync(*wurzel);
    };
    (void)Zeige();
    fenster.Wurzel().LoeseInhalt();
    ASSERT_TRUE(frage);
    // The error comes out only where somebody asks for the result. The message card passes it on
    // in the same way.
    EXPECT_THROW(frage->Ergebnis(), InvalidOperationException);
    ASSERT_TRUE(meldung->IstFertig());
    EXPECT_THROW(meldung->Ergebnis(), InvalidOperationException);
}

TEST_F(ContentDialogTest, EnterUndEscapeAntworten) {
    auto feld = Neu<TextBox>();
    dialog->SetContent(feld);
    const auto erste = Zeige();
    // The field in the content goes before the default button.
    EXPECT_EQ(fenster.Fokus(), feld.get());
    // Two reasons for Enter not to answer, one after the other: first the default button is
    // disabled, then the field wants the key for a new line. Only without both does the dialog
    // close.
    dialog->SetIsPrimaryButtonEnabled(false);
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(dialog->IstOffen());
    dialog->SetIsPrimaryButtonEnabled(true);
    feld->SetAcceptsReturn(true);
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(dialog->IstOffen());
    feld->SetAcceptsReturn(false);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(erste.Ergebnis(), ContentDialogResult::Primary);

    bool behalte = true;
    dialog->Closing += [&](ContentDialog&, ContentDialogClosingEventArgs& e) { e.Cancel = behalte; };
    // A button without a text isn't shown, yet Escape still gives its answer.
    dialog->SetCloseButtonText(u"");
    const auto zweite = Zeige();
    fenster->Taste(Key::Escape);
    EXPECT_TRUE(dialog->IstOffen());
    // The handler holds the variable by reference, so the second Escape gets through.
    behalte = false;
    fenster->Taste(Key::Escape);
    EXPECT_EQ(zweite.Ergebnis(), ContentDialogResult::None);

    const auto dritte = Zeige();
    fenster.Wurzel().LoeseInhalt();
    EXPECT_EQ(dritte.Ergebnis(), ContentDialogResult::None) << "closes with its window";
    // Three showings, three ends: the Escape that Closing refused has left no entry.
    EXPECT_EQ(spur, "Ende1 Ende0 Ende0 ");
}

TEST_F(ContentDialogTest, WerVonEinerTasteHoertDarfDasFensterLeeren) {
    const auto antwort = Zeige();
    // The window is emptied while the key is still on its way, so the handlers that come after
    // this one meet a closed dialog and have to leave it alone.
    dialog->AddHandler(UIElement::PreviewKeyDownEvent,
                       [this](UIElement&, Eingabe::KeyEventArgs&) { fenster.Wurzel().LoeseInhalt(); });
    fenster->Taste(Key::Left);
    EXPECT_EQ(antwort.Ergebnis(), ContentDialogResult::None);
}

TEST_F(ContentDialogTest, PasstInSchmaleFenster) {
    wurzel->SetTheme(&Themes::Fluent::Dunkel());
    wurzel->SetBackground(wurzel->TryFindResource(Themes::Farben::FensterHintergrund).value());
    fenster->SetzeGroesse({330, 320});
    const auto antwort = Zeige();
    fenster->BehalteBild(u"ContentDialog_schmal_dunkel");
    // One width is just above the smallest one of the dialog, 320, the other below it. At 240 the
    // dialog has to give up its minimum, or it would stick out.
    for (const double breite : {330, 240}) {
        fenster->SetzeGroesse({breite, 320});
        fenster->Bilder();
        EXPECT_GE(dialog->Lage().X, 0);
        EXPECT_LE(dialog->Lage().Right(), breite);
        const auto& knopf = *dialog->GetTemplateChild<Button>(u"PART_Schliessen");
        // The middle plus half the width is the right edge of the last button, which has to stay
        // inside the window too.
        EXPECT_LE(fenster->Mitte(knopf).X + knopf.ActualWidth() / 2, breite);
    }
    dialog->Schliesse(ContentDialogResult::Secondary);
    EXPECT_EQ(antwort.Ergebnis(), ContentDialogResult::Secondary);
}

TEST(Knopfreihe, StelltKnoepfeNebenOderUntereinander) {
    struct Fall {
        std::vector<std::pair<const RessourcenSchluessel<bool>*, bool>> Theme;
        double Breite;
        // One group for each child, hidden ones included: x, y, width and height.
        std::string Erwartet;
    };
    // The visible buttons are 60, 80 and 100 wide. As a rule all get the widest, 100, with gaps of
    // 8: 3 * 100 + 2 * 8 = 316, so in 400 they start at 84, and in 250 they are stacked in steps
    // of 20 + 8. With Textknoepfe they keep their own widths, 256 in all, and start at 144.
    // BestaetigenZuletzt turns the order round, and TextMittig shares out the whole width: (400 -
    // 16) / 3 = 128.
    for (const Fall& fall :
         {Fall{{}, 400, "84 0 100 20, 192 0 100 20, 0 0 0 0, 300 0 100 20"},
          Fall{{}, 250, "0 0 250 20, 0 28 250 20, 0 0 0 0, 0 56 250 20"},
          Fall{{{&Knopfreihe::Textknoepfe, true}}, 400, "144 0 60 20, 212 0 80 20, 0 0 0 0, 300 0 100 20"},
          Fall{{{&Knopfreihe::BestaetigenZuletzt, true}},
               400,
               "300 0 100 20, 192 0 100 20, 0 0 0 0, 84 0 100 20"},
          Fall{{{&Knopfreihe::TextMittig, true}}, 400, "0 0 128 20, 136 0 128 20, 0 0 0 0, 272 0 128 20"},
          Fall{{{&Knopfreihe::Gestapelt, true}}, 400, "0 0 400 20, 0 28 400 20, 0 0 0 0, 0 56 400 20"}}) {
        const auto reihe = Tafel<Knopfreihe>({K(60, 20), K(80, 20), Versteckt(50, 20), K(100, 20)});
        // Set on the row itself, where they act like the values of a theme.
        for (const auto& [schluessel, wert] : fall.Theme)
            reihe->Resources().Setze(*schluessel, wert);
        EXPECT_EQ(Lagen(*reihe, fall.Breite, 20), fall.Erwartet);
    }
}

TEST(Meldungsinhalt, StelltDasSymbolNebenOderUeberDenText) {
    const auto inhalt = Tafel<Meldungsinhalt>({K(9, 9), K(32, 32), K<Absatz>(300, 20)});
    // Beside the symbol, 200 - 32 - 16 = 152 remain for the text. The paragraph of 300 x 20 keeps
    // its area when it wraps, so it becomes 6000 / 152 = 39.47 high, more than the 32 of the
    // symbol.
    EXPECT_EQ(Wunsch(*inhalt, 200, 300), "200 39.47");
    EXPECT_EQ(Lagen(*inhalt, 200, 100), "0 0 0 0, 0 0 32 32, 48 0 152 100");
    inhalt->Resources().Setze(Knopfreihe::TextMittig, true);
    // Now the symbol stands in the middle, at (200 - 32) / 2 = 84, and the text gets the full
    // width below it: it starts at 32 + 16 = 48 and has 52 left.
    EXPECT_EQ(Lagen(*inhalt, 200, 100), "0 0 0 0, 84 0 32 32, 0 48 200 52");
}

TEST(DetailsAnsicht, ZeigtDenTextAufWunsch) {
    auto details = Neu<DetailsAnsicht>();
    EXPECT_EQ(details->Text->Visibility(), Visibility::Collapsed);
    details->Schalter->SetIsExpanded(true);
    EXPECT_EQ(details->Text->Visibility(), Visibility::Visible);
}

TEST_F(ContentDialogTest, MeldungenWartenAufEineIhrerAntworten) {
    auto karte = Neu<Meldungskarte>();
    karte->SetTitel(u"Gesperrt");
    karte->SetText(
        u"Die Datei wird gerade von einem anderen Programm benutzt und lässt sich nicht schreiben.");
    karte->SetSymbol(MessageBoxImage::Warning);
    // The answers decide on the buttons. The first one has the focus and gets Enter, and Escape
    // gives Cancel.
    karte->SetAntworten({MessageBoxResult::Retry, MessageBoxResult::Cancel});
    const auto erste = karte->ZeigeAsync(*wurzel);
    fenster->Bilder();
    fenster->BehalteBild(u"Meldungskarte_hell");
    EXPECT_EQ(Fokus(), "Wiederholen");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(erste.Ergebnis(), MessageBoxResult::Retry);
    EXPECT_EQ(fenster.Fokus(), hinten.get());
    // The same card can be shown again after an answer, with the texts it has.
    const auto zweite = karte->ZeigeAsync(*wurzel);
    fenster->Bilder();
    fenster->Taste(Key::Escape);
    EXPECT_EQ(zweite.Ergebnis(), MessageBoxResult::Cancel);
    EXPECT_FALSE(karte->Beantwortet);
}

TEST_F(ContentDialogTest, LangeMeldungenBehaltenIhreKnoepfe) {
    std::u16string text;
    for (int i = 0; i < 200; i++)
        text += u"Zeile\n";
    auto karte = Neu<Meldungskarte>();
    karte->SetText(text);
    karte->SetAntworten({MessageBoxResult::Retry, MessageBoxResult::Cancel});
    const auto antwort = karte->ZeigeAsync(*wurzel);
    fenster->Bilder();
    // 200 lines are far higher than the window of 320. The card scrolls its text itself, so the
    // focused button still lies within the window.
    EXPECT_LT(fenster->Mitte(*fenster.Fokus()).Y, fenster->Groesse().Height);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(antwort.Ergebnis(), MessageBoxResult::Retry);
}

TEST_F(ContentDialogTest, AufgabenMerkenWasDerBenutzerTut) {
    auto karte = Neu<Aufgabenkarte>();
    karte->SetSeite({.Symbol = TaskDialogIcon::SchildGelb,
                     .Ueberschrift = u"Ordner ersetzen?",
                     .Text = u"Am Ziel gibt es schon einen Ordner dieses Namens.",
                     .Wahlen = {u"Zusammenführen", u"Ersetzen"},
                     .MitFortschritt = true,
                     .Antworten = {MessageBoxResult::Ok, MessageBoxResult::Cancel},
                     .Details = u"/home/ada/Projekte",
                     .Bestaetigung = u"Für alle weiteren",
                     .Fusssymbol = TaskDialogIcon::Information,
                     .Fusszeile = u"Gelöschtes liegt im Papierkorb."});
    karte->SetFortschritt(40);
    const auto antwort = karte->ZeigeAsync(*wurzel);
    fenster->Bilder();
    fenster->BehalteBild(u"Aufgabenkarte_hell");
    // The card has no title of its own here; its heading becomes the name of the dialog.
    EXPECT_NE(fenster->Vorgelesen().find("Dialog \"Ordner ersetzen?\""), std::string::npos);
    fenster->Taste(Key::Space); // on the details
    EXPECT_TRUE(karte->ZeigtDetails());
    fenster->Taste(Key::Tab); // to the choices
    fenster->Taste(Key::Space);
    EXPECT_EQ(karte->Wahl(), 0);
    fenster->Taste(Key::Tab);
    fenster->Taste(Key::Space);
    EXPECT_EQ(karte->Wahl(), 1);
    // The first two stops are "OK" and "Abbrechen", the third is the check box, which Space then
    // sets.
    for (int i = 0; i < 3; i++)
        fenster->Taste(Key::Tab); // over the buttons
    fenster->Taste(Key::Space);
    EXPECT_TRUE(karte->IstBestaetigt());
    // Back the same way: once to "Abbrechen", once more to "OK", which Enter then presses.
    fenster->Taste(Key::Tab, ModifierKeys::Shift);
    EXPECT_EQ(Fokus(), "Abbrechen");
    fenster->Taste(Key::Tab, ModifierKeys::Shift);
    fenster->Taste(Key::Enter);
    ASSERT_TRUE(antwort.IstFertig());
    EXPECT_EQ(antwort.Ergebnis(), MessageBoxResult::Ok);
    // The choice can still be read after the card has closed, which is when the waiting code needs
    // it.
    EXPECT_EQ(karte->Wahl(), 1);
}

TEST(Meldungskarte, BeschriftetAntworten) {
    std::string texte;
    // 0, 8 and 255 have no caption of their own and get "Weiter", so that a button never stands
    // there without a text.
    for (const int antwort : {0, 1, 2, 3, 4, 5, 6, 7, 8, 10, 255})
        texte += NachUtf8(Meldungskarte::Beschriftung(MessageBoxResult(antwort))) + ", ";
    EXPECT_EQ(texte, "Weiter, OK, Abbrechen, Beenden, Wiederholen, Ignorieren, Ja, Nein, Weiter, Erneut "
                     "versuchen, Weiter, ");
}

} // namespace
} // namespace Tervan::UI::Controls
