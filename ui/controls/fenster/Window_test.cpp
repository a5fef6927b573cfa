/*
 * Drives windows on a host without a screen and checks both directions: what is set on a window
 * must arrive at the host, and what the host reports must arrive at the window. Handlers write
 * into one shared trace, so a single comparison checks which events came and in what order. Keys
 * and frames are triggered by hand on the host's side of a window, which exists only once the
 * window has been shown.
 */
#include "ui/controls/fenster/Window.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/fenster/TervanApp.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/core/eingabe/InputBinding.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

class WindowTest : public testing::Test {
protected:
    ~WindowTest() override { // an open window lives until somebody closes it
        // The temporary Ref keeps the window alive while Dispose() takes it off the host's list;
        // the loop ends only because the list shrinks.
        while (!host->Fenster().empty())
            Ref(host->Fenster().back())->Dispose();
    }

    Ref<Hosts::HeadlessHost> host = Neu<Hosts::HeadlessHost>();
    Ref<Window> fenster = Neu<Window>();
    std::u16string spur;

    // Writes "name? " when the window is asked whether it may close and "name! " once it has
    // closed. A trace of "1? 1! " thus means asked, then closed.
    Ref<Window> Neues(std::u16string name, Window* besitzer = nullptr) {
        auto neu = Neu<Window>();
        neu->SetTitle(name);
        neu->SetOwner(besitzer);
        neu->Closing += [this, name](Window&, CancelEventArgs&) { spur += name + u"? "; };
        neu->Closed += [this, name](Window&) { spur += name + u"! "; };
        return neu;
    }
    // Counts in the order of showing. The reference owns nothing, so a test whose window closes
    // during a call on it holds a Ref instead.
    Hosts::HeadlessFenster& Von(size_t i) { return *host->Fenster()[i]; }
    // Empties the trace as well, so each comparison sees only what came since the last one.
    std::u16string Spur() { return std::exchange(spur, u""); }
};

TEST_F(WindowTest, FensterUndHostHaltenSichAufDemLaufenden) {
    fenster->SetTitle(u"Eins");
    fenster->LocationChanged += [&](Window&) { spur += u"Lage "; };
    fenster->Show(host);
    Hosts::HeadlessFenster& bild = Von(0);
    EXPECT_EQ(bild.Groesse(), (Size{800, 600}));
    EXPECT_EQ(bild.Titel(), u"Eins");
    EXPECT_TRUE(fenster->IsActive());
    fenster->SetWidth(500);
    // Only the width was set; the height stays at the 600 the window was shown with.
    EXPECT_EQ(bild.Groesse(), (Size{500, 600}));
    bild.SetzeGroesse({640, 480});
    EXPECT_EQ(fenster->Height(), 480);
    fenster->SetWindowState(WindowState::Maximized);
    EXPECT_EQ(bild.Zustand(), WindowState::Maximized);
    for (auto zustand : {WindowState::Maximized, WindowState::FullScreen, WindowState::Normal}) {
        bild.SetzeZustand(zustand);
        EXPECT_EQ(fenster->WindowState(), zustand);
        bild.Bilder();
        // Back in Normal the window has the 640 by 480 from before it was maximized, not the size
        // of the screen.
        const Size soll = zustand == WindowState::Normal ? Size{640, 480} : bild.Bildschirm;
        EXPECT_EQ((Size{fenster->ActualWidth(), fenster->ActualHeight()}), soll) << "the content fills it";
        EXPECT_EQ(bild.Flaeche()->Breite(), soll.Width);
    }
    EXPECT_FALSE(Animation::Bewegung::GetReduziert(*fenster));
    host->Aussehen.BewegungReduziert = true;
    host->DarstellungGeaendert(host->Aussehen);
    EXPECT_TRUE(Animation::Bewegung::GetReduziert(*fenster));
    bild.SetzeLage({2'000'000, 5});
    bild.SetzeLage({2'000'000, 5});
    // Left stops at 1'000'000 although the host reports twice that. The trace is read here for the
    // first time, so its two entries are all that showing, resizing, the state changes and both
    // moves may leave.
    EXPECT_EQ(fenster->Left(), 1'000'000);
    EXPECT_EQ(Spur(), u"Lage Lage ");
    fenster->Close();
}

TEST_F(WindowTest, JederDarfDasSchliessenVerhindern) {
    auto eins = Neues(u"1"), zwei = Neues(u"2", eins.get());
    eins->Show(host);
    zwei->Show(host);
    // Kept in a variable because the same callback is taken off again below.
    Rueckruf<Window&, CancelEventArgs&> bleib([](Window& w, CancelEventArgs& e) {
        e.Cancel = true;
        EXPECT_FALSE(w.Close()); // is being asked just now
    });
    zwei->Closing += bleib;
    // The owner is asked first, then the window it owns. The refusal of the second keeps both
    // open, so the trace has no "!". The host's own question on the next line takes the same
    // course, and the nested Close() adds no question.
    EXPECT_FALSE(eins->Close());
    EXPECT_FALSE(Von(0).FrageSchliessen());
    EXPECT_EQ(Spur(), u"1? 2? 1? 2? ");
    zwei->Closing -= bleib;
    EXPECT_TRUE(eins->Close());
    // Questions run from the owner to the owned window, closing runs the other way: 2 is gone
    // before 1.
    EXPECT_EQ(Spur(), u"1? 2? 2! 1! ");
    // Closing a closed window again counts as success.
    EXPECT_TRUE(eins->Close());
    EXPECT_TRUE(host->Fenster().empty());
    EXPECT_EQ(Fehlertext([&] { eins->Show(host); }),
              "InvalidOperationException: Ein geschlossenes Fenster lässt sich nicht wieder zeigen.");
}

TEST_F(WindowTest, WasGeradeGetipptWirdZaehltBeimSchliessen) {
    auto feld = Neu<Button>(); // stands for one that takes its text when it loses the focus
    feld->AddHandler(UIElement::LostFocusEvent, [this](UIElement&, RoutedEventArgs&) { spur += u"Wert "; });
    auto neu = Neues(u"1");
    neu->SetContent(Ref<Objekt>(feld));
    neu->Closing += [](Window&, CancelEventArgs& e) { e.Cancel = true; };
    neu->Show(host);
    Von(0).Bilder();
    feld->Focus();
    EXPECT_FALSE(neu->Close());
    // The field loses the focus before anybody is asked, so a Closing handler already sees the new
    // value. After the refusal the focus is back in the field.
    EXPECT_EQ(Spur(), u"Wert 1? ");
    EXPECT_TRUE(feld->IsFocused());
}

TEST_F(WindowTest, EinDialogSperrtSeinenBesitzerBisZurAntwort) {
    fenster->Show(host);
    fenster->SetFocusable(true);
    fenster->Focus();
    int drinnen = 0;
    fenster->AddHandler(UIElement::KeyDownEvent, [&](UIElement&, Eingabe::KeyEventArgs&) { drinnen++; });
    // Sends one key to the owner and returns how many arrived there: 0 while a dialog locks it, 1
    // when it is usable.
    auto taste = [&] {
        Von(0).Taste(Key::A);
        return std::exchange(drinnen, 0);
    };
    auto dialog = Neues(u"d", fenster.get());
    // Not awaited: the call itself already shows the dialog, and the answer is picked up from the
    // task later.
    auto antwort = dialog->ZeigeDialogAsync();
    EXPECT_EQ(taste(), 0);
    EXPECT_EQ(Von(1).Vorgelesen(), "Dialog \"d\" Modal\n");
    EXPECT_EQ(Fehlertext([&] { dialog->SetOwner(nullptr); }),
              "InvalidOperationException: Der Besitzer eines offenen Dialogs lässt sich nicht ändern.");
    dialog->SetDialogResult(true);
    EXPECT_TRUE(antwort.Ergebnis());
    EXPECT_EQ(taste(), 1);

    // One that closes itself while it is being shown leaves its owner usable.
    auto kurz = Neues(u"k", fenster.get());
    // IsActive changes while the dialog is still being shown, so Close() runs in the middle of
    // that. Without a result the answer is false.
    kurz->Abonniere(Window::IsActiveProperty, Rueckruf<>([&] { kurz->Close(); }));
    EXPECT_FALSE(kurz->ZeigeDialogAsync().Ergebnis());
    EXPECT_EQ(taste(), 1);

    // Nobody can ask again while it closes, but it still answers.
    auto zweimal = Neues(u"z", fenster.get());
    // Runs while the first answer is still pending; the new request must fail without spoiling
    // that answer.
    zweimal->Closed += [&](Window& w) { EXPECT_NE(Fehlertext([&] { (void)w.ZeigeDialogAsync(host); }), ""); };
    antwort = zweimal->ZeigeDialogAsync();
    zweimal->SetDialogResult(true);
    EXPECT_TRUE(antwort.Ergebnis());
    EXPECT_EQ(taste(), 1);
    fenster->Close();
}

TEST_F(WindowTest, EinStillerDialogNimmtNichtsBisErAktivWird) {
    fenster->Show(host);
    fenster->SetFocusable(true);
    fenster->Focus();
    int drinnen = 0;
    fenster->AddHandler(UIElement::KeyDownEvent, [&](UIElement&, Eingabe::KeyEventArgs&) { drinnen++; });
    auto taste = [&] {
        Von(0).Taste(Key::A);
        return std::exchange(drinnen, 0);
    };
    auto stiller = Neues(u"s", fenster.get()), anderer = Neues(u"a", fenster.get());
    stiller->NimmtTastatur = false;
    const auto antwort = stiller->ZeigeDialogAsync();
    EXPECT_FALSE(stiller->IsActive());
    EXPECT_EQ(taste(), 1);

    // An ordinary dialog locks the shared owner at once, even though the silent one beside it does
    // not.
    const auto dazwischen = anderer->ZeigeDialogAsync();
    EXPECT_EQ(taste(), 0);
    anderer->Close();
    EXPECT_FALSE(stiller->IsActive()) << "the keyboard goes back to the owner";
    EXPECT_EQ(taste(), 1);

    // The dialog is already open, so this only leads the user to it; from here on it locks its
    // owner like any other.
    stiller->Show();
    EXPECT_TRUE(stiller->IsActive());
    EXPECT_EQ(taste(), 0);
    stiller->SetDialogResult(true);
    EXPECT_TRUE(antwort.Ergebnis());
    EXPECT_EQ(taste(), 1);
    fenster->Close();
}

TEST_F(WindowTest, EnterUndEscapeDrueckenKnoepfe) {
    auto panel = Neu<Layout::StackPanel>();
    auto knopf = [&](std::u16string name) {
        auto neu = Neu<Button>();
        neu->SetContent(name);
        neu->AddHandler(Button::ClickEvent,
                        [this, name](UIElement&, RoutedEventArgs&) { spur += name + u" "; });
        panel->Children.Add(neu);
        return neu;
    };
    auto ja = knopf(u"ja"), auch = knopf(u"auch"), nein = knopf(u"nein");
    auto feld = Neu<UserControl>();
    feld->SetFocusable(true);
    panel->Children.Add(feld);
    ja->SetIsDefault(true);
    auch->SetIsDefault(true);
    nein->SetIsCancel(true);
    fenster->SetContent(Ref<Objekt>(panel));
    fenster->Show(host);
    Von(0).Bilder();
    Von(0).Taste(Key::Enter);
    Von(0).Taste(Key::Enter, Eingabe::ModifierKeys::Shift);
    Von(0).Taste(Key::Escape);
    // Of two default buttons the first one, ja, is pressed. Shift+Enter presses none, and Escape
    // presses nein.
    EXPECT_EQ(Spur(), u"ja nein ");

    // A button shows that Enter presses it, unless the focus is on one that takes Enter itself.
    auto wirksame = [&] { return std::pair(ja->IsDefaulted(), auch->IsDefaulted()); };
    feld->Focus();
    EXPECT_EQ(wirksame(), std::pair(true, false));
    auch->SetTabIndex(1);
    nein->Focus();
    // With the focus on nein, Enter would press nein itself, so no default button is marked.
    EXPECT_EQ(wirksame(), std::pair(false, false));
    auch->Focus();
    // A focused default button comes before the first one: auch is marked, not ja.
    EXPECT_EQ(wirksame(), std::pair(false, true));
    auch->SetIsEnabled(false);
    Von(0).Taste(Key::Enter);
    // Disabling auch while it has the focus hands Enter back to ja.
    EXPECT_EQ(Spur(), u"ja ");

    // What lies over the window has buttons of its own.
    auto klappe = Neu<Popup>();
    panel->Children.Add(klappe);
    // Taken out of the panel first, as the field is about to become the child of the popup.
    panel->Children.Remove(feld.get());
    klappe->SetChild(feld);
    klappe->SetIsOpen(true);
    Von(0).Bilder();
    feld->Focus();
    Von(0).Taste(Key::Enter);
    EXPECT_EQ(Spur(), u"");
    fenster->Close();
}

TEST_F(WindowTest, EinAbbruchknopfBeantwortetDenDialog) {
    fenster->Show(host);
    auto dialog = Neues(u"d", fenster.get());
    auto nein = Neu<Button>();
    nein->SetIsCancel(true);
    dialog->SetContent(Ref<Objekt>(nein));
    auto antwort = dialog->ZeigeDialogAsync();
    // A Ref, because Escape closes the dialog while Taste() is still running on it.
    const Ref<Hosts::HeadlessFenster> bild = host->Fenster()[1];
    bild->Bilder();
    bild->Taste(Key::Escape);
    // The button has no click handler: being the cancel button is enough to close the dialog with
    // false.
    EXPECT_FALSE(antwort.Ergebnis());
    EXPECT_EQ(Spur(), u"d? d! ");
    // A late click must pass without an exception.
    nein->OnClick(); // of a closed window
    fenster->Close();
}

TEST_F(WindowTest, OhneFokusGeltenDieKuerzelDerSeite) {
    auto seite = Neu<Layout::StackPanel>();
    seite->InputBindings().Add(Neu<Eingabe::KeyBinding>(*Eingabe::KeyGesture::TryParse(u"Ctrl+T"),
                                                        Neu<Befehle::RelayCommand>([&] { spur += u"T"; })));
    fenster->SetContent(Ref<Objekt>(seite));
    fenster->Show(host);
    Von(0).Bilder();
    // Nothing has been given the focus, so the shortcut has to be found on the content of the
    // window.
    Von(0).Taste(Key::T, Eingabe::ModifierKeys::Control);
    EXPECT_EQ(Spur(), u"T");
}

TEST_F(WindowTest, BesitzerBildenKeinenKreis) {
    auto a = Neues(u"a"), b = Neues(u"b", a.get());
    // The first pass tries a as its own owner, the second b, which a already owns.
    for (Window* w : {a.get(), b.get()})
        EXPECT_EQ(
            Fehlertext([&] { a->SetOwner(w); }),
            "InvalidOperationException: Ein Fenster kann nicht sich selbst oder einem seiner besessenen "
            "Fenster gehören.");
    a->Close();
    // The failed attempts left b with a. Neither window was ever shown: a is asked, while b closes
    // along with it unasked.
    EXPECT_EQ(Spur(), u"a? b! a! ");
}

TEST(Hostwahl, HeadlessGiltInJederSchreibung) {
    EXPECT_EQ(Hostwahl::Waehle(u"  HeadLess "), HostArt::Headless);
    // Blanks around the word are ignored only within limits: the few above pass, the long run here
    // does not. Whatever is not recognized, like a missing value, means Windows.
    for (auto wert : {u"headless2", u"", u"headless                          "})
        EXPECT_EQ(Hostwahl::Waehle(std::u16string_view(wert)), HostArt::Windows);
    EXPECT_EQ(Hostwahl::Waehle(std::nullopt), HostArt::Windows);
}

} // namespace
} // namespace Tervan::UI::Controls
