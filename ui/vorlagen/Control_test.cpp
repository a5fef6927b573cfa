/*
 * Pins down what a control and its template promise each other: when a tree is built and given up,
 * which failures are reported and how, how bindings and visual states follow the control, and that
 * nothing outlives its owner. Trees are built by hand, with ApplyTemplate or Measure, so a test
 * decides what happens before and after. Where focus or time matters, the control hangs in a
 * Fensterwurzel, and EingabeVerwaltung gets the events and the clock from the test. Stufenvorlage
 * turns Stufe into a width, which shows whether a tree still follows its control.
 */
#include "ui/vorlagen/ControlTemplate.h"

#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/stil/Style.h"
#include "ui/core/stil/Theme.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/VisualStateManager.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

constexpr Size Unbegrenzt{std::numeric_limits<double>::infinity(), std::numeric_limits<double>::infinity()};

class Knopf : public Control {
    TERVAN_KLASSE(Knopf, Control, u"Test")
public:
    TERVAN_EIGENSCHAFT(int, Stufe)
    int gebaut = 0;

protected:
    // Counts the calls, not the trees: a control that never had a template stays at 0.
    void OnApplyTemplate() override { gebaut++; }
};
TERVAN_DEFINIERE(Knopf, StufeProperty);

/// The application takes every failure, and remembers it.
class Fehlerfaenger {
public:
    Fehlerfaenger() { Anwendung::UnhandledException += handler_; }
    // The handler captures this, so it must be gone from the static event before the object is.
    ~Fehlerfaenger() { Anwendung::UnhandledException -= handler_; }
    std::string Text;

private:
    // The exception comes as a pointer and is thrown again just to get its text. With Handled set,
    // the failing call goes on and returns, so a test can check its result as well.
    Rueckruf<UnbehandelteAusnahmeEventArgs&> handler_ = [this](UnbehandelteAusnahmeEventArgs& e) {
        Text = Fehlertext([&] { std::rethrow_exception(e.Ausnahme); });
        e.Handled = true;
    };
};

/// A box as wide as the control's Stufe.
Ref<ControlTemplate> Stufenvorlage() {
    return ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        // Ten units for each Stufe, so 3 gives a width of 30.
        k.Binde(*rahmen, Border::WidthProperty, [](const Knopf& knopf) { return knopf.Stufe() * 10.0; });
        k.Binde(*rahmen, Border::PaddingProperty, Control::PaddingProperty);
        return rahmen;
    });
}

// The template ------------------------------------------------------------------------

TEST(Control, BautEineVorlageEinmalUndErsetztSieGanz) {
    auto knopf = Neu<Knopf>();
    EXPECT_TRUE(knopf->ApplyTemplate()); // there is none, but now that is known
    knopf->Measure(Unbegrenzt);
    EXPECT_EQ(knopf->DesiredSize(), Size());
    EXPECT_EQ(knopf->gebaut, 0);

    knopf->SetTemplate(Stufenvorlage());
    knopf->SetStufe(3);
    knopf->Measure(Unbegrenzt);
    EXPECT_EQ(knopf->DesiredSize().Width, 30);
    EXPECT_FALSE(knopf->ApplyTemplate());
    // Held by a Ref, since the control lets go of its old tree when the next one is built, and the
    // checks below still read this border.
    const Ref<Border> alter = knopf->GetTemplateChild<Border>(u"PART_Rahmen");
    EXPECT_EQ(alter->VisualParent(), knopf.get());

    knopf->SetTemplate(Stufenvorlage());
    // The new template isn't built before the measure, so the old tree still follows this change,
    // to 4 * 10 = 40. Once it is replaced, Stufe 5 moves the new border to 50 and leaves the old
    // one at 40.
    knopf->SetStufe(4);
    knopf->Measure(Unbegrenzt);
    EXPECT_EQ(knopf->gebaut, 2);
    EXPECT_EQ(knopf->VisualChildrenCount(), 1);
    EXPECT_TRUE(Control::IstAbgeloest(*alter));
    knopf->SetStufe(5);
    EXPECT_EQ(alter->Width(), 40);
    EXPECT_EQ(knopf->GetTemplateChild<Border>(u"PART_Rahmen")->Width(), 50);
    // Going from a template to none calls OnApplyTemplate as well, which makes the third call
    // although no new tree stands. That is where a control drops its pointers to parts.
    knopf->SetTemplate(nullptr);
    knopf->Measure(Unbegrenzt);
    EXPECT_EQ(knopf->gebaut, 3) << "it must not go on with the old parts";
}

TEST(Control, EineFalscheVorlageLaesstDasControlLeer) {
    struct Fall {
        Ref<ControlTemplate> vorlage;
        const char* fehler;
    };
    // The first template fails inside ControlTemplate::Baue, for want of a root. The second is
    // made for Control, which a Knopf is, and does return a root; it fails only when the control
    // is to be hung under itself.
    const Fall faelle[] = {
        {ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext&) { return nullptr; }),
         "InvalidOperationException: Die Vorlage für Knopf hat keine Wurzel geliefert."},
        {Neu<ControlTemplate>(Control::Klasse(),
                              [](Control& control, VorlagenKontext&) { return Ref<UIElement>(&control); }),
         "InvalidOperationException: Ein Visual kann nicht unter sich selbst oder einem Nachkommen hängen."},
    };
    for (const Fall& fall : faelle) {
        auto knopf = Neu<Knopf>();
        knopf->SetTemplate(fall.vorlage);
        EXPECT_EQ(Fehlertext([&] { knopf->ApplyTemplate(); }), fall.fehler);
        // A failed build counts as done: the second call finds nothing due instead of throwing
        // again. The control keeps no half-built tree, and OnApplyTemplate isn't called.
        EXPECT_FALSE(knopf->ApplyTemplate());
        EXPECT_EQ(knopf->VisualChildrenCount(), 0);
        EXPECT_EQ(knopf->gebaut, 0);
    }

    // Fuer leaves the Bauplan empty for a null function instead of wrapping it, so the constructor
    // notices and throws here, not when the first control is built.
    EXPECT_THROW(ControlTemplate::Fuer<Knopf>(nullptr), ArgumentNullException);

    auto fremder = Neu<Control>();
    fremder->SetTemplate(Stufenvorlage());
    Fehlerfaenger faenger;
    // The wrong type is found before ControlTemplate::Baue is reached, which would throw an
    // InvalidCastException. It is reported to the application with a message that names both
    // types, and ApplyTemplate still returns true.
    EXPECT_TRUE(fremder->ApplyTemplate());
    EXPECT_EQ(faenger.Text, "InvalidOperationException: Die Vorlage für Knopf passt nicht auf Control.");
}

TEST(Control, NenntFehlendeTeile) {
    auto knopf = Neu<Knopf>();
    // No template has been applied yet; a required part is then reported in the same words as one
    // that the template lacks.
    EXPECT_EQ(Fehlertext([&] { knopf->GetTemplateChild<Control>(u"PART_X", true); }),
              "InvalidOperationException: Die Vorlage von Knopf hat keinen Teil „PART_X“.");
    knopf->SetTemplate(Stufenvorlage());
    knopf->ApplyTemplate();
    // The part exists but is a Border. Without erforderlich, the wrong type gives null just as a
    // missing part does; with it, the message tells the two cases apart.
    EXPECT_EQ(knopf->GetTemplateChild<Control>(u"PART_Rahmen"), nullptr);
    EXPECT_EQ(Fehlertext([&] { knopf->GetTemplateChild<Control>(u"PART_Rahmen", true); }),
              "InvalidOperationException: Der Teil „PART_Rahmen“ der Vorlage von Knopf ist ein Border, "
              "erwartet war Control.");
    EXPECT_EQ(Fehlertext([&] { knopf->GetTemplateChild<Control>(u"PART_X", true); }),
              "InvalidOperationException: Die Vorlage von Knopf hat keinen Teil „PART_X“.");
    Fehlerfaenger faenger;
    // When the application has handled the failure, even a required part comes back as null, so
    // callers must be ready for that.
    EXPECT_EQ(knopf->GetTemplateChild<Control>(u"PART_X", true), nullptr);
}

TEST(Control, ZeigtDenFokusNurNachTasten) {
    using namespace Eingabe;
    auto knopf = Neu<Knopf>();
    auto fenster = Neu<Fensterwurzel>(*knopf);
    EingabeVerwaltung eingabe{*fenster};
    // Gives the button its place in the window; the press at {50, 50} needs it to hit the button.
    LayoutManager::Aktualisiere(*fenster, {100, 100});
    eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::Tab, ModifierKeys::None, false, 0));
    EXPECT_TRUE(knopf->IsFocused() && knopf->IsFocusVisible());
    eingabe.Verarbeite(EingabeEreignis::Zeiger(EingabeArt::ZeigerGedrueckt, 1, ZeigerArt::Maus, {50, 50},
                                               ZeigerTasten::Links, ZeigerTasten::Links, ModifierKeys::None,
                                               0));
    // The press leaves the focus where it was. IsFocusVisible therefore has to change by the kind
    // of input alone, without a change of focus.
    EXPECT_TRUE(knopf->IsFocused() && !knopf->IsFocusVisible());
}

TEST(VisualStateManager, HaeltDieVorlageImZustandDesControls) {
    auto knopf = Neu<Knopf>();
    knopf->SetTemplate(ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
        // Both groups set the opacity of the same border, so the test can see whether one group's
        // value survives when the other changes its state. Normal and Unfocused set nothing.
        auto gruppe = Neu<VisualStateGroup>();
        gruppe->States = {Neu<VisualState>(u"Normal"), Neu<VisualState>(u"Disabled")};
        gruppe->States[1]->Setters = {{Visual::OpacityProperty, 0.5}};
        auto fokus = Neu<VisualStateGroup>();
        fokus->States = {Neu<VisualState>(u"Unfocused"), Neu<VisualState>(u"Focused")};
        fokus->States[1]->Setters = {{Visual::OpacityProperty, 0.7}};
        auto gruppen = Neu<VisualStateGroupCollection>();
        gruppen->Gruppen = {gruppe, fokus};
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        VisualStateManager::SetVisualStateGroups(*rahmen, gruppen);
        return rahmen;
    }));
    // Before the template is applied there are no groups in which a state could be found.
    EXPECT_FALSE(VisualStateManager::GoToState(*knopf, u"Normal"));
    // Disabled before the tree exists: the build itself must put the new tree into the current
    // state, as no change of IsEnabled follows that could do it.
    knopf->SetIsEnabled(false);
    knopf->ApplyTemplate();
    auto& rahmen = *knopf->GetTemplateChild<Border>(u"PART_Rahmen");
    EXPECT_EQ(rahmen.Opacity(), 0.5);
    knopf->SetIsEnabled(true);
    EXPECT_EQ(rahmen.Opacity(), 1);
    EXPECT_TRUE(VisualStateManager::GoToState(*knopf, u"Focused"));
    knopf->SetIsEnabled(false);
    knopf->SetIsEnabled(true);
    // Leaving Disabled takes back only its own 0.5. The other group is still in Focused, so its
    // 0.7 shows again and not the default of 1.
    EXPECT_EQ(rahmen.Opacity(), 0.7);
    // False because neither group has a state of that name.
    EXPECT_FALSE(VisualStateManager::GoToState(*knopf, u"Pressed"));
}

// Bindings ------------------------------------------------------------------------------

TEST(VorlagenKontext, OhneIhreBedingungGibtEineBindungDenWertFrei) {
    auto knopf = Neu<Knopf>();
    knopf->SetTemplate(ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        k.BindeWenn(
            *rahmen, Border::WidthProperty, [](const Knopf& knopf) { return knopf.Stufe() > 0; },
            [](const Knopf& knopf) { return knopf.Stufe(); });
        return rahmen;
    }));
    knopf->ApplyTemplate();
    auto& rahmen = *knopf->GetTemplateChild<Border>(u"PART_Rahmen");
    // With Stufe 0 the condition fails, and the border then has no local value at all, which is
    // more than a width of 0: a style or the default can apply. Stufe 7 sets the width, and going
    // back to 0 clears it again.
    EXPECT_FALSE(rahmen.HasLocalValue(Border::WidthProperty));
    knopf->SetStufe(7);
    EXPECT_EQ(rahmen.Width(), 7);
    knopf->SetStufe(0);
    EXPECT_FALSE(rahmen.HasLocalValue(Border::WidthProperty));
}

TEST(VorlagenKontext, NimmtNurZieleAusDerVorlage) {
    auto knopf = Neu<Knopf>();
    auto fenster = Neu<Border>();
    fenster->SetChild(knopf);
    const std::string fremd = "ArgumentException ziel: Das Ziel gehört nicht zum Baum der Vorlage (nicht das "
                              "Control selbst, kein fremdes Element).";
    auto binde = [](VorlagenKontext& k, UIElement& ziel) {
        return Fehlertext([&] { k.Binde(ziel, Visual::OpacityProperty, Visual::OpacityProperty); });
    };
    auto vorlage = ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext&) { return nullptr; });
    // Made by hand, without a build, so that each rule of the context can be tried on its own.
    auto kontext = Neu<VorlagenKontext>(*knopf, *vorlage);
    auto neuer = Neu<Border>();
    EXPECT_EQ(binde(*kontext, *knopf), fremd);
    EXPECT_EQ(binde(*kontext, *fenster), fremd);
    // A fresh element without a parent is accepted: templates bind their elements before they hang
    // them into the tree, as Stufenvorlage does with its border.
    EXPECT_EQ(binde(*kontext, *neuer), "");
    EXPECT_EQ(Fehlertext([&] {
                  kontext->Binde(*neuer, UIElement::IsFocusedProperty, UIElement::IsEnabledProperty);
              }),
              "ArgumentException zielEigenschaft: UIElement.IsFocused ist nur lesbar.");
    // The first entry succeeds and the second throws. The failed one must not displace the element
    // already entered under the name.
    EXPECT_EQ(Fehlertext([&] {
                  kontext->Teil(u"PART_A", neuer);
                  kontext->Teil(u"PART_A", fenster);
              }),
              "ArgumentException name: Der Teil „PART_A“ ist in dieser Vorlage schon vergeben.");
    EXPECT_EQ(kontext->FindeTeil(u"PART_A"), neuer.get());
    // From here on even a target that was accepted before is refused, so nothing can be bound for
    // a tree that has been given up.
    kontext->Loese();
    EXPECT_EQ(binde(*kontext, *neuer), "InvalidOperationException: Die Vorlage ist schon ersetzt.");
}

TEST(VorlagenKontext, UebergaengeGeltenErstFuerAenderungen) {
    static const Animation::Uebergang<double> weich(std::chrono::milliseconds(100),
                                                    Animation::Interpolationen::Zahl);
    // Static, so the lambda can read it without a capture. It gets its value in a statement of its
    // own because the test leaves it at 100, and a repeated run has to start at 10.
    static double breite;
    breite = 10;
    auto knopf = Neu<Knopf>();
    knopf->SetStufe(1);
    knopf->SetTemplate(ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        k.Binde(
            *rahmen, Border::WidthProperty, [](const Knopf& knopf) { return knopf.Stufe() * breite; }, weich);
        k.BindeWenn(
            *rahmen, Visual::OpacityProperty, [](const Knopf& knopf) { return knopf.Stufe() == 2; },
            [](const Knopf&) { return 0; }, weich);
        return rahmen;
    }));
    auto fenster = Neu<Fensterwurzel>(*knopf);
    Eingabe::EingabeVerwaltung eingabe{*fenster};
    knopf->ApplyTemplate();
    auto& rahmen = *knopf->GetTemplateChild<Border>(u"PART_Rahmen");
    // The first value stands at once, 1 * 10, although the binding has a transition: there is
    // nothing yet to come from.
    EXPECT_EQ(rahmen.Width(), 10);
    knopf->SetStufe(2);
    // The first tick after the change starts the transition, and 100 ms later it ends. At 1050 it
    // is half way from 10 to 20, so 15.
    eingabe.Takt(1000);
    eingabe.Takt(1050);
    EXPECT_EQ(rahmen.Width(), 15);
    eingabe.Takt(1100);
    EXPECT_EQ(rahmen.Width(), 20);

    knopf->SetStufe(3);
    eingabe.Takt(2000);
    // The binding can't notice this, as breite is no property; the change of theme is what makes
    // it run again. The result, 3 * 100, stands at once, and the tick at 2200 shows that the
    // interrupted transition to 30 doesn't write over it.
    breite = 100; // another theme, in the middle of a transition
    knopf->SetTheme(Neu<Theme>(u"Anderes"));
    EXPECT_EQ(rahmen.Width(), 300);
    eingabe.Takt(2200);
    EXPECT_EQ(rahmen.Width(), 300);

    // Stufe 2 meets the condition, so the opacity is on its way from 1 to 0 and stands at 0.5
    // after half the time.
    knopf->SetStufe(2);
    eingabe.Takt(3000);
    eingabe.Takt(3050);
    EXPECT_EQ(rahmen.Opacity(), 0.5);
    knopf->SetStufe(1); // the condition ends on the way
    // At this tick the opacity would have reached 0. The value was released with the condition, so
    // it is back at 1, without a transition.
    eingabe.Takt(3100);
    EXPECT_EQ(rahmen.Opacity(), 1);
}

/// The function of a binding brings another template: while the first one is built, or later.
TEST(VorlagenKontext, EineBindungDarfIhreVorlageErsetzen) {
    // With 1, the template is replaced while it is being built, so only the second tree is
    // counted. With 0, the first tree is finished and the later SetStufe(1) replaces it, which
    // makes two: hence 2 - vorher.
    for (int vorher : {0, 1}) {
        auto knopf = Neu<Knopf>();
        knopf->SetStufe(vorher);
        knopf->SetTemplate(ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
            auto rahmen = Neu<Border>();
            // Three alike, because the first to see Stufe 1 gives up the tree that the others
            // belong to. If those ran too, each would bring yet another template and gebaut would
            // be too high.
            for (int i = 0; i < 3; i++)
                k.Binde(*rahmen, Border::WidthProperty, [](Knopf& knopf) {
                    if (knopf.Stufe() == 1) {
                        knopf.SetTemplate(Stufenvorlage());
                        knopf.ApplyTemplate();
                    }
                    return 1;
                });
            return rahmen;
        }));
        knopf->ApplyTemplate();
        knopf->SetStufe(1);
        EXPECT_EQ(knopf->gebaut, 2 - vorher);
        EXPECT_EQ(knopf->VisualChildrenCount(), 1);
        knopf->SetStufe(2);
        // The first template names no part, so finding this one, with 2 * 10, proves that the new
        // tree stands and is bound.
        EXPECT_EQ(knopf->GetTemplateChild<Border>(u"PART_Rahmen")->Width(), 20);
    }
}

/// The bindings are written down once for all trees of a template, but each tree may read other properties,
/// or capture something of its own.
TEST(VorlagenKontext, JedeBindungFolgtDemWasSieGelesenHat) {
    int dritte = 0;
    auto vorlage = ControlTemplate::Fuer<Knopf>([&](Knopf&, VorlagenKontext& k) {
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        // What it depends on changes with Stufe: at 0 it reads MinHeight, later MinWidth. The
        // binding has to note what it read at each run, or SetMinWidth(7) would go unnoticed after
        // Stufe has become 5.
        k.Binde(*rahmen, Border::WidthProperty,
                [](const Knopf& knopf) { return knopf.Stufe() ? knopf.MinWidth() : knopf.MinHeight(); });
        // Each tree's function captures another number, 1 and then 2. A function kept from the
        // first tree would give a height of 5 both times instead of 5 and 10.
        k.Binde(*rahmen, Border::HeightProperty,
                [mal = ++dritte](const Knopf& knopf) { return mal * knopf.Stufe(); });
        // Runs only once AllowDrop is set on the control, so the border has no child until then.
        // It gets the context again and reaches the tree through Wurzel.
        k.Spaeter(UIElement::AllowDropProperty, [](VorlagenKontext& k) {
            static_cast<Border&>(k.Wurzel()).SetChild(k.Teil(u"PART_Spaet", Neu<Border>()));
        });
        return rahmen;
    });
    for (int mal = 1; mal <= 2; mal++) {
        auto knopf = Neu<Knopf>();
        knopf->SetTemplate(vorlage);
        knopf->ApplyTemplate();
        auto& rahmen = *knopf->GetTemplateChild<Border>(u"PART_Rahmen");
        knopf->SetMinHeight(3);
        EXPECT_EQ(rahmen.Width(), 3);
        knopf->SetStufe(5);
        knopf->SetMinWidth(7);
        EXPECT_EQ(rahmen.Width(), 7);
        EXPECT_EQ(rahmen.Height(), 5 * mal);
        EXPECT_FALSE(rahmen.Child());
        knopf->SetAllowDrop(true);
        EXPECT_TRUE(rahmen.Child());
    }
}

TEST(VorlagenKontext, EineFehlerhafteBindungHaeltDieAnderenNichtAuf) {
    auto knopf = Neu<Knopf>();
    knopf->SetTemplate(ControlTemplate::Fuer<Knopf>([](Knopf&, VorlagenKontext& k) {
        auto rahmen = k.Teil(u"PART_Rahmen", Neu<Border>());
        k.Binde(*rahmen, Border::HeightProperty, [](const Knopf& knopf) {
            if (knopf.Stufe() == 1)
                throw InvalidOperationException(u"böse");
            return knopf.Stufe();
        });
        k.Binde(*rahmen, Border::WidthProperty, [](const Knopf& knopf) { return knopf.Stufe(); });
        return rahmen;
    }));
    knopf->ApplyTemplate();
    // The failure reaches the caller of SetStufe, but only after the second binding has run: the
    // width is already 1, while the height keeps its last good value, 0.
    EXPECT_EQ(Fehlertext([&] { knopf->SetStufe(1); }), "InvalidOperationException: böse");
    auto& rahmen = *knopf->GetTemplateChild<Border>(u"PART_Rahmen");
    EXPECT_EQ(rahmen.Width(), 1);
    EXPECT_EQ(rahmen.Height(), 0);
}

// Lifetimes -----------------------------------------------------------------------------

template <typename T>
class Gezaehlt : public T {
    TERVAN_KLASSE(Gezaehlt, T, u"Test")
public:
    // Each instantiation has its own counter, so controls and borders are counted apart.
    static inline int lebende = 0;
    Gezaehlt() { lebende++; }
    ~Gezaehlt() override { lebende--; }
};

/// Controls by the hundred, with triggers, bindings that know other parts, and subscriptions to themselves.
TEST(Control, VieleWerdenGebautUmgestaltetUndFallengelassen) {
    constexpr RessourcenSchluessel<double> breite{u"Breite"};
    auto vorlage = [] {
        return ControlTemplate::Fuer<Knopf>([](Knopf& knopf, VorlagenKontext& k) {
            auto rahmen = k.Teil(u"PART_Rahmen", Neu<Gezaehlt<Border>>());
            auto innen = Neu<Gezaehlt<Border>>();
            rahmen->SetChild(innen);
            k.Binde(*innen, Border::WidthProperty, Knopf::MinWidthProperty);
            // Knows the outer border by a plain pointer, so that the binding doesn't own a part of
            // the tree it serves.
            k.Binde(*innen, Border::HeightProperty,
                    [r = rahmen.get()](const Knopf& knopf) { return r->Opacity() + knopf.Stufe(); });
            // The control subscribes to itself, and again with each tree. The counts at the end
            // show that this doesn't keep it alive.
            knopf.Abonniere(Knopf::StufeProperty, {&knopf, &Knopf::InvalidateMeasure});
            return rahmen;
        });
    };
    auto stil = [&] {
        auto neuer = Neu<Style>(Knopf::Klasse())
                         ->Setze(Control::TemplateProperty, vorlage())
                         ->Setze(Control::MinWidthProperty, breite);
        auto trigger = Neu<Trigger>()->Und(UIElement::IsEnabledProperty, false);
        trigger->Setters.Add({Control::PaddingProperty, {1, 1, 1, 1}});
        neuer->Triggers.Add(trigger);
        return neuer;
    };
    auto theme = Neu<Theme>(u"Test");
    theme->Ressourcen->Setze(breite, 5);
    theme->SetzeStil(Knopf::Klasse(), stil());
    {
        auto fenster = Neu<Border>();
        std::vector<Ref<Gezaehlt<Knopf>>> knoepfe;
        for (int i = 0; i < 500; i++) {
            knoepfe.push_back(Neu<Gezaehlt<Knopf>>());
            fenster->AddVisualChild(knoepfe.back());
        }
        fenster->SetTheme(theme);
        auto eigener = stil();
        for (const auto& knopf : knoepfe) {
            knopf->Measure(Unbegrenzt);
            // The theme's style has brought the first tree. This one has a template of its own, so
            // the next measure builds a second.
            knopf->SetStyle(eigener);
            knopf->Measure(Unbegrenzt);
            EXPECT_EQ(knopf->gebaut, 2);
        }
        fenster->SetIsEnabled(false);
        // Lies nearer to the controls than the theme, so its 9 wins over the 5 there. It goes
        // through the style to MinWidth and from there through the binding to the inner border.
        fenster->Resources().Setze(breite, 9);
        for (const auto& knopf : knoepfe)
            EXPECT_EQ(
                knopf->GetTemplateChild<Border>(u"PART_Rahmen")->Child()->GetValue(Border::WidthProperty), 9);
        // 500 controls with two borders each; the 1,000 borders of the first trees are already
        // gone.
        EXPECT_EQ(Gezaehlt<Border>::lebende, 1000);
    }
    // The block has released the window, the controls and their own style. A circle of references
    // would leave a count above 0; the theme still lives, but holds no trees.
    EXPECT_EQ(Gezaehlt<Knopf>::lebende, 0);
    EXPECT_EQ(Gezaehlt<Border>::lebende, 0);
}

} // namespace
} // namespace Tervan::UI::Controls
