/*
 * Feeds made-up input into an EingabeVerwaltung and checks what reaches a small tree of boxes. The
 * fixture builds the window, lays it out once and lets handlers write event names into a trace,
 * which tests compare as a string; Spur empties it, so each check sees only what is new. Calls
 * take effect at once, but changes of place, and focus that waits for the layout, need
 * LayoutManager::Aktualisiere first. The last tests cover the value type EingabeEreignis, a long
 * random run, and the participants and system views that are called with the frames.
 */
#include "basis/fehler/Meldung.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Eingabe {
namespace {

/// An element at a fixed place in its parent.
class Kasten : public FrameworkElement {
    TERVAN_KLASSE(Kasten, FrameworkElement, u"Test")
public:
    Kasten(std::u16string name, Rect ort) : kurz(std::move(name)), ort(ort) {}
    const std::u16string kurz;
    // In the parent's coordinates. Tests may change it, but it counts only after InvalidateMeasure
    // and a new layout.
    Rect ort;

protected:
    Size MeasureOverride(Size verfuegbar) override {
        // Children must be boxes themselves, since the cast is dereferenced unchecked. Their sizes
        // don't matter: the box reports its own fixed one.
        for (const auto& kind : NimmKinderStand())
            Als<Kasten>(kind)->Measure(verfuegbar);
        return {ort.Width, ort.Height};
    }
    Size ArrangeOverride(Size groesse) override {
        for (const auto& eintrag : NimmKinderStand()) {
            auto* kind = Als<Kasten>(eintrag);
            // The child's own rectangle decides, not the space that is left, so children may
            // overlap or stick out.
            kind->Arrange(kind->ort);
        }
        return groesse;
    }
};

/// Has to be answered first.
class Frage final : public OverlayEintrag {
    TERVAN_KLASSE(Frage, OverlayEintrag, u"Test")
public:
    using OverlayEintrag::OverlayEintrag;
    // Makes everything outside the overlay unreachable for the focus while it is open.
    bool IstModal() const override { return true; }
};

/// A window of boxes whose events are written down: "B.PointerEntered" and so on.
class EingabeTest : public testing::Test {
protected:
    Ref<Kasten> Neuer(std::u16string name, Rect ort, const Ref<Kasten>& eltern) {
        auto kasten = Neu<Kasten>(std::move(name), ort);
        // Boxes can have the focus unless a test takes that away. With null as parent the box
        // stays outside the window.
        kasten->SetFocusable(true);
        if (eltern)
            eltern->AddVisualChild(kasten);
        return kasten;
    }
    template <typename Args>
    void Notiere(const Ref<Kasten>& kasten, const RoutedEvent<Args>& ereignis) {
        // Writes down the element whose handler runs, so one event can show up under several names
        // if several boxes listen.
        kasten->AddHandler(ereignis, [this](UIElement& element, Args& e) {
            spur += Verbinde(static_cast<Kasten&>(element).kurz, u".", e.RoutedEvent().Name(), u" ");
        });
    }
    void NotiereZeiger(const Ref<Kasten>& kasten) {
        // Moves are left out; the traces show only borders, presses, releases and lost captures.
        for (auto* ereignis : {&UIElement::PointerEnteredEvent, &UIElement::PointerExitedEvent,
                               &UIElement::PointerCaptureLostEvent, &UIElement::PointerPressedEvent,
                               &UIElement::PointerReleasedEvent})
            Notiere(kasten, *ereignis);
    }
    // Number 1 is the one that Mausfang asks for. Other numbers stand for further pointers.
    bool Maus(EingabeArt art, Point ort, ZeigerTasten tasten = ZeigerTasten::Keine,
              ZeigerTasten geaendert = ZeigerTasten::Keine, uint32_t id = 1) {
        return eingabe.Verarbeite(
            EingabeEreignis::Zeiger(art, id, ZeigerArt::Maus, ort, tasten, geaendert, ModifierKeys::None, 0));
    }
    void Finger(EingabeArt art, Point ort, uint32_t id) {
        // A finger holds its button down until it is lifted. The event names the buttons held
        // afterwards, hence none on release.
        const auto tasten = art == EingabeArt::ZeigerLosgelassen ? ZeigerTasten::Keine : ZeigerTasten::Links;
        eingabe.Verarbeite(EingabeEreignis::Zeiger(art, id, ZeigerArt::Touch, ort, tasten,
                                                   ZeigerTasten::Links, ModifierKeys::None, 0));
    }
    bool Taste(Key key, ModifierKeys modifikatoren = ModifierKeys::None) {
        // Only presses: the key stays in the list of held ones until it is pressed again or
        // SetzeZurueck releases it.
        return eingabe.Verarbeite(EingabeEreignis::Taste(true, key, modifikatoren, false, 0));
    }
    std::u16string Fokus() const {
        auto* element = Als<Kasten>(eingabe.FokusElement());
        // A dash means nobody, or an element that isn't a box.
        return element ? element->kurz : u"-";
    }
    std::u16string Spur() { return std::exchange(spur, u""); }

    // P holds A and B side by side; A holds the smaller C.
    Ref<Kasten> p = Neuer(u"P", {0, 0, 400, 200}, nullptr);
    Ref<Kasten> a = Neuer(u"A", {0, 0, 100, 100}, p);
    Ref<Kasten> b = Neuer(u"B", {100, 0, 100, 100}, p);
    // In the window C reaches from 10 to 60 both ways, so (20, 20) hits C, (70, 80) only A, and
    // (150, 20) B.
    Ref<Kasten> c = Neuer(u"C", {10, 10, 50, 50}, a);
    Ref<Fensterwurzel> fenster = Neu<Fensterwurzel>(*p);
    // Declared after the window that it refers to, and therefore destroyed before it.
    EingabeVerwaltung eingabe{*fenster};
    std::u16string spur;

    // Without this first layout the boxes would have no places, and no pointer could hit them.
    void SetUp() override { LayoutManager::Aktualisiere(*fenster, {400, 200}); }
};

// Pointers --------------------------------------------------------------------------------

TEST_F(EingabeTest, ZeigerVerlassenVonInnenUndBetretenVonAussen) {
    for (const auto& k : {p, a, b, c})
        NotiereZeiger(k);
    // Goes straight into C, so all three are entered, from the outside in.
    Maus(EingabeArt::ZeigerBewegt, {20, 20});
    EXPECT_EQ(Spur(), u"P.PointerEntered A.PointerEntered C.PointerEntered ");
    // P lies around both places and gets no event; only the boxes that differ are left and
    // entered.
    Maus(EingabeArt::ZeigerBewegt, {150, 20});
    EXPECT_EQ(Spur(), u"C.PointerExited A.PointerExited B.PointerEntered ");
    EXPECT_TRUE(p->IsPointerOver() && b->IsPointerOver() && !a->IsPointerOver());
    Maus(EingabeArt::ZeigerBewegt, {160, 20}, {}, {}, 2); // a second mouse
    // The first mouse leaves, but the second still rests at (160, 20), so B stays marked.
    Maus(EingabeArt::ZeigerVerlassen, {});
    EXPECT_TRUE(b->IsPointerOver());
    eingabe.SetzeZurueck();
    EXPECT_FALSE(b->IsPointerOver() || p->IsPointerOver());
}

TEST_F(EingabeTest, WerUnterDemZeigerVerschwindetSiehtNichtMehrDanachAus) {
    const Animation::Uebergang<double> langsam(std::chrono::milliseconds(100),
                                               Animation::Interpolationen::Zahl);
    // Leaving B starts a slow way back to 1. Since Takt is never called here, the value can only
    // be right if the removal ends the animation at once.
    b->Abonniere(UIElement::IsPointerOverProperty, [&](TervanObject&, bool, bool ueber) {
        Animation::Animator::Animiere(*b, Visual::OpacityProperty, ueber ? 0.5 : 1, langsam, Vorrang::Lokal);
    });
    Maus(EingabeArt::ZeigerBewegt, {150, 20});
    p->RemoveVisualChild(b.get());
    EXPECT_EQ(b->Opacity(), 1);
}

TEST_F(EingabeTest, EinFaengerBekommtAllesBisZumLoslassen) {
    NotiereZeiger(a);
    NotiereZeiger(b);
    a->AddHandler(UIElement::PointerPressedEvent, [&](UIElement&, PointerEventArgs& e) {
        EXPECT_TRUE(eingabe.Fange(*a, e.ZeigerId));
        // The press is at (70, 80) in the window and C begins at (10, 10), which leaves (60, 70),
        // even though C isn't hit.
        EXPECT_EQ(e.PositionIn(*c), (Point{60, 70}));
    });
    Maus(EingabeArt::ZeigerBewegt, {70, 80}); // the press that follows enters nothing anew
    Maus(EingabeArt::ZeigerGedrueckt, {70, 80}, ZeigerTasten::Links, ZeigerTasten::Links);
    // The pointer is over B now, but while A has it captured, A is only left and B isn't entered.
    Maus(EingabeArt::ZeigerBewegt, {150, 20}, ZeigerTasten::Links);
    EXPECT_TRUE(a->HasPointerCapture(1));
    EXPECT_EQ(Spur(), u"A.PointerEntered A.PointerPressed A.PointerExited ");
    // The release still goes to A. B is entered only after the capture has ended.
    Maus(EingabeArt::ZeigerLosgelassen, {150, 20}, ZeigerTasten::Keine, ZeigerTasten::Links);
    EXPECT_EQ(Spur(), u"A.PointerReleased A.PointerCaptureLost B.PointerEntered ");
}

TEST_F(EingabeTest, WasGehtVerliertZeigerFangUndFokus) {
    NotiereZeiger(a);
    NotiereZeiger(c);
    Notiere(c, UIElement::LostFocusEvent);
    // The press alone moves the focus to C; the capture is taken separately.
    Maus(EingabeArt::ZeigerGedrueckt, {20, 20}, ZeigerTasten::Links, ZeigerTasten::Links);
    eingabe.Fange(*c, 1);
    EXPECT_EQ(Fokus(), u"C");
    Spur();
    // Focus goes first, then the capture, then the hovering, in the order of
    // TeilbaumVerliertEingabe.
    a->RemoveVisualChild(c.get());
    EXPECT_EQ(Spur(), u"C.LostFocus C.PointerCaptureLost C.PointerExited ");
    EXPECT_EQ(Fokus(), u"A");
    // The pointer hasn't moved, yet it counts as over A, the former parent.
    EXPECT_EQ(eingabe.ZeigerUeber(1), a.get());
    // With A disabled, the focus moves further out to P, and A can't capture either.
    a->SetIsEnabled(false);
    EXPECT_EQ(Fokus(), u"P");
    EXPECT_FALSE(eingabe.Fange(*a, 1));
}

TEST_F(EingabeTest, FingerGebenIhrenPlatzFrei) {
    // Takes up all places for pointers: 16 at once are followed.
    for (uint32_t id = 1; id <= 16; id++)
        Finger(EingabeArt::ZeigerGedrueckt, {20, 20}, id);
    NotiereZeiger(c);
    // The seventeenth is ignored without a trace until finger 5 makes room; then the same press is
    // accepted.
    Finger(EingabeArt::ZeigerGedrueckt, {20, 20}, 17);
    EXPECT_EQ(Spur(), u"");
    Finger(EingabeArt::ZeigerLosgelassen, {20, 20}, 5);
    Finger(EingabeArt::ZeigerGedrueckt, {20, 20}, 17);
    EXPECT_EQ(Spur(), u"C.PointerReleased C.PointerExited C.PointerEntered C.PointerPressed ");
    // Includes finger 5, which is already gone: a release of an unknown pointer must do no harm to
    // the count.
    for (uint32_t id = 1; id <= 17; id++)
        Finger(EingabeArt::ZeigerLosgelassen, {20, 20}, id);
    EXPECT_FALSE(c->IsPointerOver());
}

TEST_F(EingabeTest, EinHandlerDarfDasFensterLeeren) {
    a->AddHandler(UIElement::PointerEnteredEvent, [&](UIElement&, PointerEventArgs&) {
        p->RemoveVisualChild(a.get());
        // Drops the fixture's references too, so the boxes may die while their own event is still
        // under way.
        a = c = nullptr;
    });
    NotiereZeiger(b);
    Maus(EingabeArt::ZeigerBewegt, {20, 20});
    // The pointer's former place no longer exists; B must be entered all the same.
    Maus(EingabeArt::ZeigerBewegt, {150, 20});
    EXPECT_EQ(Spur(), u"B.PointerEntered ");
}

TEST_F(EingabeTest, DerInnersteCursorGiltWennKeinerErzwungenIst) {
    std::u16string cursor;
    eingabe.CursorGeaendert += [&](Cursor& neu) { cursor += neu.ToString() + u" "; };
    a->SetCursor(&Cursor::Von(CursorArt::Wait));
    c->SetCursor(&Cursor::Von(CursorArt::Hand));
    Maus(EingabeArt::ZeigerBewegt, {20, 20});
    // The pointer rests over C, but the forced cursor of A shows at once.
    a->SetForceCursor(true);
    Maus(EingabeArt::ZeigerBewegt, {150, 20});
    // From B to outside the window the cursor remains the arrow, so nothing is reported.
    Maus(EingabeArt::ZeigerVerlassen, {});
    Maus(EingabeArt::ZeigerBewegt, {20, 20}, {}, {}, 2); // a pen, say
    EXPECT_EQ(cursor, u"Hand Wait Arrow Wait ");
}

// Keys and focus --------------------------------------------------------------------------------

TEST_F(EingabeTest, TabGehtNachNummernDannNachDemDokument) {
    // Leaves A, C and B as the only stops, in this document order.
    p->SetFocusable(false);
    auto lauf = [&](int schritte, ModifierKeys modifikatoren = ModifierKeys::None) {
        std::u16string weg;
        while (schritte-- > 0) {
            EXPECT_TRUE(Taste(Key::Tab, modifikatoren));
            weg += Fokus();
        }
        return weg;
    };
    EXPECT_EQ(lauf(4), u"ACBA");
    // The run before ended at A, so going back wraps to B and then reaches C.
    EXPECT_EQ(lauf(2, ModifierKeys::Shift), u"BC");
    // Puts B before the boxes without a number. The order is now B, A, C, and from C the way wraps
    // to B.
    b->SetTabIndex(1);
    EXPECT_EQ(lauf(3), u"BAC");
    // Takes C out with it, so B is the only stop left and Tab returns to it each time.
    a->SetIsEnabled(false);
    EXPECT_EQ(lauf(2), u"BB");
    EXPECT_FALSE(Taste(Key::Tab, ModifierKeys::Control));
    // B has no successor, and without wrapping the focus can't move.
    EXPECT_FALSE(eingabe.BewegeFokus(false, false));
}

TEST_F(EingabeTest, WerDieTastaturHatteBekommtSieWieder) {
    using Eingabe::KeyboardNavigation;
    // Four ways to make C unable to have the focus and able again: hidden itself, disabled from
    // outside, not focusable, covered.
    const std::function<void(bool)> wege[] = {
        [&](bool da) { c->SetVisibility(da ? Visibility::Visible : Visibility::Hidden); },
        [&](bool da) { a->SetIsEnabled(da); },
        [&](bool da) { c->SetFocusable(da); },
        [&](bool da) { c->SetValue(KeyboardNavigation::VerdecktProperty, !da); },
    };
    const auto ordne = [&] { LayoutManager::Aktualisiere(*fenster, {400, 200}); };
    // First nobody around C can step in, then P can. A is out of it in both rounds.
    for (const bool umgebung : {false, true}) {
        p->SetFocusable(umgebung);
        a->SetFocusable(false);
        for (const auto& weg : wege) {
            ASSERT_TRUE(c->Focus());
            weg(false);
            ordne();
            EXPECT_EQ(Fokus(), umgebung ? u"P" : u"-") << "nobody beside it";
            EXPECT_FALSE(c->Focus());
            // C gets the focus back by itself after the layout; nobody calls Focus again.
            weg(true);
            ordne();
            EXPECT_EQ(Fokus(), u"C");

            weg(false);
            // An explicit choice ends the waiting, so the return of C changes nothing.
            b->Focus();
            weg(true);
            ordne();
            EXPECT_EQ(Fokus(), u"B") << "who was given it meanwhile keeps it";
        }
    }
    p->SetFocusable(false);
    c->Focus();
    // C can't keep the focus, but its place remains the starting point for Tab.
    c->SetIsEnabled(false);
    Taste(Key::Tab);
    EXPECT_EQ(Fokus(), u"B") << "Tab goes on from there";
    c->SetIsEnabled(true);
    c->Focus();
    a->SetFocusable(true);
    a->SetIsEnabled(false);
    // A would be the previous stop, but it is disabled, so the search wraps to B.
    Taste(Key::Tab, ModifierKeys::Shift);
    EXPECT_EQ(Fokus(), u"B") << "not to what is disabled around it";
    a->SetIsEnabled(true);
    a->SetFocusable(false);
    c->Focus();
    a->RemoveVisualChild(c.get());
    // C isn't coming back, so the layout gives the focus to the nearest stop, which is B.
    ordne();
    EXPECT_EQ(Fokus(), u"B") << "nobody waits for what is gone";
}

TEST_F(EingabeTest, WasVerdecktIstBekommtKeineTasten) {
    a->Focus();
    const auto frage = Neu<Frage>(*p);
    const auto knopf = Neuer(u"K", {0, 0, 10, 10}, nullptr);
    frage->SetChild(knopf);
    fenster->Overlays().Oeffne(frage);
    LayoutManager::Aktualisiere(*fenster, {400, 200});
    EXPECT_EQ(Fokus(), u"K");
    // Refused while the question is open, but remembered: B gets the focus when it closes.
    EXPECT_FALSE(b->Focus());
    // Tab can't leave the modal overlay either, and K is the only stop in it.
    Taste(Key::Tab);
    EXPECT_EQ(Fokus(), u"K");
    for (const bool kommt : {false, true}) { // a page that isn't in the window yet
        const auto seite = Neuer(u"S", {0, 0, 10, 10}, nullptr);
        // Takes the focus away at once and waits for the page. In the first round it never comes,
        // so nobody gets the focus.
        eingabe.SucheFokus(*seite);
        LayoutManager::Aktualisiere(*fenster, {400, 200});
        EXPECT_EQ(Fokus(), u"-");
        if (kommt)
            knopf->AddVisualChild(seite);
        LayoutManager::Aktualisiere(*fenster, {400, 200});
        EXPECT_EQ(Fokus(), kommt ? u"S" : u"-");
    }
    fenster->Overlays().Schliesse(*frage);
    EXPECT_EQ(Fokus(), u"B") << "who asked meanwhile gets it then";

    eingabe.Verdecke(*b);
    // B now covers the whole window and, as a veil, shuts A off from the keys.
    b->ort = {0, 0, 400, 200};
    a->Focus();
    b->InvalidateMeasure();
    LayoutManager::Aktualisiere(*fenster, {400, 200});
    EXPECT_NE(Fokus(), u"A");
}

TEST_F(EingabeTest, OhneFokusGehenTastenAnDenInhalt) {
    int tasten = 0;
    // The window was made with P as its content, so the key must arrive there when nobody has the
    // focus.
    fenster->Inhalt()->AddHandler(UIElement::KeyDownEvent, [&](UIElement&, KeyEventArgs&) { tasten++; });
    eingabe.Fokussiere(nullptr);
    eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::S, ModifierKeys::Control, false, 0));
    EXPECT_EQ(tasten, 1);
}

TEST_F(EingabeTest, PfeileBleibenInIhremBehaelter) {
    struct {
        KeyboardNavigationMode Modus;
        std::u16string Weg;
    } const faelle[] = {{KeyboardNavigationMode::None, u"AAA"},
                        {KeyboardNavigationMode::Contained, u"CBB"},
                        {KeyboardNavigationMode::Cycle, u"CBA"},
                        {KeyboardNavigationMode::Continue, u"CBP"}};
    for (const auto& fall : faelle) {
        KeyboardNavigation::SetDirectionalNavigation(*p, fall.Modus);
        a->Focus();
        std::u16string weg;
        for (int i = 0; i < 3; i++) {
            Taste(Key::Right);
            weg += Fokus();
        }
        EXPECT_EQ(weg, fall.Weg);
    }
}

TEST_F(EingabeTest, WerImLostFocusUmlenktGewinnt) {
    a->Focus();
    Notiere(b, UIElement::GotFocusEvent);
    Notiere(c, UIElement::GotFocusEvent);
    // Redirects while the change to B is under way. The inner call wins: B gets no GotFocus, and
    // its Focus returns false.
    a->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) { c->Focus(); });
    EXPECT_FALSE(b->Focus());
    EXPECT_EQ(Spur(), u"C.GotFocus ");
    EXPECT_TRUE(c->IsFocused() && !a->IsFocused() && !b->IsFocused());
}

TEST_F(EingabeTest, EinMenueGibtDenFokusZurueck) {
    a->Focus();
    FocusManager::SetIsFocusScope(*b, true);
    auto eintrag = Neuer(u"E", {0, 0, 10, 10}, b);
    eintrag->Focus();
    // The scope remembers who had the focus before it went into B: A, not the entry E.
    EXPECT_TRUE(FocusManager::FokusZurueck(*b));
    EXPECT_EQ(Fokus(), u"A");
    b->Focus();
    // Who had it before is gone, so there is nobody to give it back to.
    p->RemoveVisualChild(a.get());
    EXPECT_FALSE(FocusManager::FokusZurueck(*b));
}

TEST_F(EingabeTest, VorabBehandeltesBleibtBehandelt) {
    a->Focus();
    // Handled during the preview, Tab neither reaches the KeyDown handler of A nor moves the
    // focus, but still counts as handled.
    p->AddHandler(UIElement::PreviewKeyDownEvent, [](UIElement&, KeyEventArgs& e) { e.Handled = true; });
    Notiere(a, UIElement::KeyDownEvent);
    EXPECT_TRUE(Taste(Key::Tab));
    // Joined into one string, this checks two things: the focus is still at A, and the trace is
    // empty.
    EXPECT_EQ(Fokus() + Spur(), u"A");
}

// Text --------------------------------------------------------------------------------------------

TEST_F(EingabeTest, EineKompositionOhneAbnehmerWirdGetippt) {
    a->Focus();
    std::u32string getippt;
    a->AddHandler(UIElement::TextInputEvent,
                  [&](UIElement&, TextInputEventArgs& e) { getippt += e.Zeichen; });
    auto ende = EingabeEreignis::Komposition(EingabeArt::KompositionEnde, u"ä😀", -1, 0);
    // The cursor counts UTF-16 units: one for the first character and two for the second.
    EXPECT_EQ(ende.KompositionsCursor, 3);
    eingabe.Verarbeite(ende);
    EXPECT_EQ(getippt, U"ä😀");
    // From now on somebody takes the composition itself, so nothing more is typed and the text
    // stays at two characters.
    a->AddHandler(UIElement::TextCompositionEvent,
                  [](UIElement&, TextCompositionEventArgs& e) { e.Handled = true; });
    EXPECT_TRUE(eingabe.Verarbeite(ende));
    EXPECT_EQ(getippt.size(), 2);
}

TEST_F(EingabeTest, DerHostErfaehrtJedenTextzustandEinmal) {
    std::vector<TexteingabeZustand> zustaende;
    // Both signals fill one list, so the test counts states no matter which way they come.
    for (auto* ereignis : {&eingabe.TexteingabeGeaendert, &eingabe.TexteingabeVerschoben})
        *ereignis += [&](const TexteingabeZustand& z) { zustaende.push_back(z); };
    c->Focus();
    eingabe.MeldeTexteingabe(*c, {.Caret = {5, 5, 1, 16}, .Mehrzeilig = true});
    // Equal to the report before, so the host hears nothing; the next one comes from B, which
    // doesn't have the focus.
    eingabe.MeldeTexteingabe(*c, {.Caret = {5, 5, 1, 16}, .Mehrzeilig = true});
    eingabe.MeldeTexteingabe(*b, {});
    // Moves C along by 20, which turns the caret's Y from 15 into 35.
    a->ort.Y = 20; // which the editor in it doesn't notice
    p->InvalidateMeasure();
    LayoutManager::Aktualisiere(*fenster, {400, 200});
    // The move to B ends the input of C: the third state is the default one.
    b->Focus();
    ASSERT_EQ(zustaende.size(), 3);
    EXPECT_EQ(zustaende[0].Caret, (Rect{15, 15, 1, 16}));
    EXPECT_EQ(zustaende[1].Caret, (Rect{15, 35, 1, 16}));
    EXPECT_EQ(zustaende[2], TexteingabeZustand());
}

TEST(EingabeEreignis, WerteWerdenBegrenzt) {
    auto rad = [](double x, double y) { return EingabeEreignis::Rad(0, {}, x, y, ModifierKeys::None, 0); };
    // Wheel steps are limited to between -100 and 100; an infinite value becomes 0.
    EXPECT_EQ(rad(250, -1000).RadX, 100);
    EXPECT_EQ(rad(250, -1000).RadY, -100);
    EXPECT_EQ(rad(Unendlich, 0).RadX, 0);
    // With the surrogate pair the text has 4097 units, one over the limit. A cut at 4096 would
    // split the pair, so 4095 remain.
    std::u16string lang(4095, u'x');
    lang += u"😀";
    EXPECT_EQ(EingabeEreignis::Komposition(EingabeArt::KompositionBeginn, lang, -1, 0).KompositionsCursor,
              4095);
    // Position 2 lies between the halves of the pair and moves back to its start.
    EXPECT_EQ(EingabeEreignis::Komposition(EingabeArt::KompositionBeginn, u"a😀", 2, 0).KompositionsCursor, 1);
    EXPECT_EQ(Fehlertext([] { EingabeEreignis::Komposition(EingabeArt::Text, u"", 0, 0); }),
              "ArgumentOutOfRangeException art: Keine Kompositionsart.");
}

TEST(EingabeEreignis, IstEinWert) {
    auto ereignis = EingabeEreignis::Text(u'a', ModifierKeys::Shift, 7);
    EXPECT_EQ(ereignis, EingabeEreignis::Text(u'a', ModifierKeys::Shift, 7));
    // NaN is unequal to itself in plain floating-point comparison, but as a value the event must
    // equal its copy.
    ereignis.Druck = NAN;
    EXPECT_EQ(ereignis, EingabeEreignis(ereignis));
    EXPECT_NE(ereignis, EingabeEreignis::Text(u'a', ModifierKeys::Shift, 7));
    const std::u16string text = WertText(ereignis);
    EXPECT_TRUE(text.starts_with(u"EingabeEreignis { Art = Text, Zeit = 7, ") &&
                text.ends_with(u", IstZeiger = False }"));
}

TEST_F(EingabeTest, EinUnruhigesFensterHinterlaesstNichts) {
    // A fixed seed gives the same run every time, so a failure can be repeated.
    std::mt19937 zufall(3);
    auto zahl = [&](int bis) { return int(zufall() % bis); };
    std::vector<Schwach<Kasten>> alle;
    // The boxes that can be picked. Those removed along with a parent stay in the list, so
    // detached ones are disturbed as well.
    std::vector<Ref<Kasten>> da{p};
    auto stoere = [&] {
        // Holds its own reference, because the actions raise events whose handlers disturb again
        // and may take the box out of the list.
        Ref<Kasten> k = da[zahl(int(da.size()))];
        switch (zahl(6)) {
        case 0:
            da.push_back(Neuer(u"x", {double(zahl(300)), double(zahl(150)), 80, 60}, k));
            alle.push_back(Schwach<Kasten>(da.back()));
            break;
        case 1:
            if (k != p && k->VisualParent())
                k->VisualParent()->RemoveVisualChild(k.get());
            if (k != p)
                std::erase(da, k);
            break;
        case 2:
            // P stays enabled, visible and in the window throughout; otherwise the run could come
            // to rest early.
            k->SetIsEnabled(k == p || zahl(3) > 0);
            break;
        case 3:
            k->SetVisibility(k == p ? Visibility::Visible : Visibility(zahl(3)));
            break;
        case 4:
            eingabe.Fange(*k, 1 + zahl(4));
            break;
        case 5:
            k->Focus();
            break;
        }
    };
    // Handlers change the tree in the middle of an event, which is where stale targets would show.
    for (auto* ereignis : {&UIElement::PointerEnteredEvent, &UIElement::PointerExitedEvent,
                           &UIElement::PointerCaptureLostEvent, &UIElement::PointerPressedEvent})
        p->AddHandler(
            *ereignis, [&](UIElement&, PointerEventArgs&) { stoere(); }, true);
    p->AddHandler(UIElement::LostFocusEvent, [&](UIElement&, RoutedEventArgs&) { stoere(); });
    for (int i = 0; i < 5'000; i++) {
        const Point ort{double(zahl(400)), double(zahl(200))};
        const uint32_t id = 1 + zahl(4);
        // Only the first three kinds: pressed, moved and released, in any order, so releases come
        // without presses too.
        const auto art = EingabeArt(zahl(3));
        if (id < 3)
            Maus(art, ort, ZeigerTasten(zahl(2)), ZeigerTasten::Links, id);
        else
            Finger(art, ort, id);
        if (zahl(20) == 0)
            Taste(zahl(2) ? Key::Tab : Key::Right);
        if (zahl(10) == 0)
            stoere();
        // The layout is seldom renewed, so many events meet boxes whose places are out of date.
        if (zahl(30) == 0)
            LayoutManager::Aktualisiere(*fenster, {400, 200});
        eingabe.Takt(i);
    }
    eingabe.SetzeZurueck();
    // After the reset no pointer may be left over a box that is still alive.
    for (const auto& schwach : alle)
        if (Ref<Kasten> k = schwach.Hole()) {
            EXPECT_FALSE(k->IsPointerOver());
        }
    fenster->LoeseInhalt();
    da.clear();
    // With the content detached and the list empty, these are the last references of the test. A
    // box that survives is still held by somebody else.
    p = a = b = c = nullptr;
    for (const auto& schwach : alle)
        EXPECT_FALSE(schwach.Hole());
}

// Movement ------------------------------------------------------------------------------------------

TEST_F(EingabeTest, WerSichBewegtBekommtJedesBildBisErFertigIst) {
    struct Laeufer : Objekt, ITaktTeilnehmer {
        bool Takt(int64_t) override {
            // Asks again in each call, since the rest is forgotten before it.
            if (ruhtBis)
                verwaltung->LasseRuhen(*this, ruhtBis);
            // With a rest of 2, the first frame answers true and the second false.
            return --rest > 0;
        }
        int rest = 2;
        int64_t ruhtBis = 0;
        EingabeVerwaltung* verwaltung = nullptr;
    };
    int bilder = 0;
    eingabe.TaktAngefordert += [&] { bilder++; };
    auto laeufer = Neu<Laeufer>(), verschwindet = Neu<Laeufer>();
    eingabe.MeldeAnimation(*laeufer);
    eingabe.MeldeAnimation(*laeufer);
    eingabe.MeldeAnimation(*verschwindet);
    // Two participants, three registrations: the repeated one requests no frame.
    EXPECT_EQ(bilder, 2);
    // Registration doesn't keep it alive, so the next frame just drops its entry.
    verschwindet = nullptr;
    EXPECT_TRUE(eingabe.Takt(0));
    EXPECT_FALSE(eingabe.Takt(16));
    EXPECT_EQ(laeufer->rest, 0);

    // One that rests has time, until somebody wakes it.
    laeufer->rest = 9;
    laeufer->ruhtBis = 100;
    laeufer->verwaltung = &eingabe;
    eingabe.MeldeAnimation(*laeufer);
    // It is called and stays registered, but rests until 100, so no frame is needed at 32.
    EXPECT_FALSE(eingabe.Takt(32));
    EXPECT_EQ(eingabe.NaechsterTakt(), 100);
    // Its time has come, and since it asks for 100 again, it is still due.
    EXPECT_TRUE(eingabe.Takt(100));
    laeufer->ruhtBis = 500;
    EXPECT_FALSE(eingabe.Takt(116));
    bilder = 0;
    // Waking sets the rest until 500 back to zero and requests exactly one frame.
    eingabe.MeldeAnimation(*laeufer);
    EXPECT_EQ(bilder, 1);
}

TEST_F(EingabeTest, SystemansichtenFolgenBisIhrElementGeht) {
    struct Halter : Objekt, ISystemansichtHalter {
        // Answers true once and then false. A double entry would use up both answers in the first
        // frame.
        bool Nachfuehren(EingabeVerwaltung&) override { return ++gefuehrt < 2; }
        void Trenne() override { getrennt++; }
        int gefuehrt = 0, getrennt = 0;
    };
    auto geht = Neu<Halter>(), bleibt = Neu<Halter>();
    // Far enough below the limit to answer true in all three frames.
    bleibt->gefuehrt = -10;
    eingabe.MeldeSystemansicht(*geht);
    eingabe.MeldeSystemansicht(*geht);
    eingabe.MeldeSystemansicht(*bleibt);
    for (int i = 0; i < 3; i++)
        eingabe.FuehreSystemansichtenNach();
    EXPECT_EQ(geht->gefuehrt, 2);
    eingabe.TrenneSystemansichten();
    eingabe.TrenneSystemansichten();
    // Already dropped after its false, so it isn't detached. The other one is, and only once
    // despite the second call.
    EXPECT_EQ(geht->getrennt, 0);
    EXPECT_EQ(bleibt->getrennt, 1);
}

} // namespace
} // namespace Tervan::UI::Eingabe
