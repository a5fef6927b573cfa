/*
 * Drives a wizard in a probe window with clicks, keys and direct calls, and checks which page is
 * current, how the steps are listed and where the focus goes. Each test builds its own Probe,
 * whose constructor adds one page per title and then lets the window draw. The steps are mostly
 * compared as a short string, so one line shows number, title, visited state and current step
 * together. The tests run in sequence within themselves: later expectations build on the pages
 * visited and the properties set before.
 */
#include "ui/controls/assistent/Wizard.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Panel.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;

// The check box gives each page something that can take the focus, which DerFokusGehtMit needs.
Ref<WizardPage> Seite(const char16_t* titel) {
    auto seite = Neu<WizardPage>();
    seite->SetTitle(titel);
    auto feld = Neu<CheckBox>();
    feld->SetContent(titel);
    seite->SetContent(feld);
    return seite;
}

struct Probe {
    explicit Probe(std::initializer_list<const char16_t*> titel) {
        for (const char16_t* t : titel)
            Assistent->Pages.Add(Seite(t));
        Fenster->Bilder();
    }
    std::u16string Hier() const { return Assistent->CurrentPage()->Title(); }
    WizardPage& operator[](size_t i) const { return Assistent->Pages[i]; }
    ButtonBase& Knopf(const char16_t* name) const {
        return *Assistent->GetTemplateChild<ButtonBase>(name, true);
    }
    /// "1A2b": capital letters for what was seen, with a star for the current one.
    std::string Schritte() const {
        std::string schritte;
        for (const auto& schritt : Assistent->Schritte()) {
            // Only the first letter counts, and it must be an ASCII capital: adding 32 turns B
            // (66) into b (98). The numeric titles of AllesIstErreichbar don't pass through here.
            const char titel = char(schritt->Titel()[0]);
            schritte += std::to_string(schritt->Nummer());
            schritte += schritt->State() == WizardStepState::Upcoming ? char(titel + 32) : titel;
            if (schritt->State() == WizardStepState::Current)
                schritte += '*';
        }
        return schritte;
    }

    // Must be declared before Fenster, which is built from it; members are initialised in the
    // order of their declaration.
    const Ref<Wizard> Assistent = Neu<Wizard>();
    const Hosts::Probefenster Fenster{Assistent, 600, 320};
};

TEST(Wizard, AllesIstErreichbar) {
    const Probe p{u"1", u"2", u"3", u"4", u"5", u"6", u"7", u"8", u"9", u"10", u"11"};
    // Ten moves from the first of eleven pages end on the last, so the back button is in use and
    // the step at index 10 is the current one.
    for (int i = 0; i < 10; i++)
        p.Assistent->GoNext();
    for (const double breite : {800, 600, 350}) {
        p.Fenster->SetzeGroesse({breite, 320});
        p.Fenster->Bilder();
        // At 800 the back button has to lie beyond the first 200, at 600 and 350 just inside the
        // left edge. The last step is checked against the height of 320 at 800 only.
        EXPECT_GT(p.Fenster->Mitte(p.Knopf(u"PART_Zurueck")).X, breite > 700 ? 200 : 0);
        if (breite > 700) {
            EXPECT_LT(p.Fenster->Mitte(*p.Assistent->Schritte()[10]).Y, 320);
        }
    }
}

TEST(Wizard, FuehrtDurchDieSeiten) {
    Probe p{u"Art", u"Bild", u"Ort"};
    int fertig = 0;
    p.Assistent->Finished += [&](Wizard&) { fertig++; };
    EXPECT_EQ(p.Schritte(), "1A*2b3o");
    EXPECT_FALSE(p.Knopf(u"PART_Zurueck").IsEnabled());
    // A page left out loses its step and the rest are numbered anew: Ort moves from 3 to 2.
    p[1].SetIsIncluded(false);
    p.Fenster->Klicke(p.Knopf(u"PART_Weiter"));
    EXPECT_EQ(p.Hier(), u"Ort");
    EXPECT_EQ(p.Schritte(), "1A2O*");
    p.Fenster->BehalteBild(u"wizard");
    // Ort is now the last page, so the same button finishes instead of going on.
    EXPECT_EQ(*Entpacke<std::u16string>(p.Knopf(u"PART_Weiter").Content()), u"Fertig stellen");
    // Back to Art, where CanFinish then allows finishing although two pages follow.
    p.Fenster->Taste(Key::Left, ModifierKeys::Alt);
    p[1].SetIsIncluded(true);
    p[0].SetCanFinish(true);
    p.Fenster->Klicke(p.Knopf(u"PART_Fertig"));
    EXPECT_EQ(fertig, 1);
    p[0].SetCanGoNext(false);
    EXPECT_FALSE(p.Assistent->GoNext());
    p[0].SetCanGoNext(true);
    // Ort was visited and keeps its capital though it lies ahead again. Bild was skipped, so it is
    // still small.
    EXPECT_EQ(p.Schritte(), "1A*2b3O");

    // The list leads back, not on.
    p.Fenster->Klicke(*p.Assistent->Schritte()[2]);
    EXPECT_EQ(p.Hier(), u"Art");
    p.Assistent->GoNext();
    p.Fenster->Klicke(*p.Assistent->Schritte()[0]);
    EXPECT_EQ(p.Hier(), u"Art");
    const std::string gelesen = p.Fenster->Vorgelesen();
    EXPECT_EQ(gelesen.substr(0, gelesen.find("    Kontroll")),
              "Fenster\n"
              "  Gruppe \"Art\"\n"
              "    Liste \"Schritte\"\n"
              "      Listeneintrag \"Art\" Ausgewaehlt [Auswaehlen]\n"
              "      Listeneintrag \"Bild\" [Auswaehlen]\n"
              "      Listeneintrag \"Ort\" [Auswaehlen]\n"
              "    Text \"Art\"\n");
    EXPECT_GT(gelesen.find("Weiter"), gelesen.find("Kontroll"));
}

TEST(Wizard, DerFokusGehtMit) {
    Probe p{u"Art", u"Ort"};
    static_cast<CheckBox&>(*p[0].Content()).Focus();
    p.Fenster->Taste(Key::Right, ModifierKeys::Alt);
    EXPECT_EQ(p.Hier(), u"Ort");
    EXPECT_EQ(p.Fenster.Fokus(), p[1].Content());
}

TEST(Wizard, SeitenDuerfenWidersprechenUndUmlenken) {
    Probe p{u"Art", u"Bild", u"Ort"};
    bool gut = false;
    p[0].Validating += [&](WizardPage&, WizardValidatingEventArgs& e) {
        e.Cancel = !gut;
        e.ErrorMessage = u"Bitte eine Art wählen.";
        // Runs during validation, so the target of GoNext has to be chosen after it: Bild is put
        // back before the second try and still passed over.
        p[1].SetIsIncluded(false); // what is chosen here needs no picture
    };
    EXPECT_FALSE(p.Assistent->GoNext());
    auto& fehler = *p.Assistent->GetTemplateChild<TextBlock>(u"PART_Fehler");
    EXPECT_EQ(fehler.Text(), u"Bitte eine Art wählen.");
    p.Fenster->BehalteBild(u"wizard_fehler");
    gut = true;
    p[1].SetIsIncluded(true);
    EXPECT_TRUE(p.Assistent->GoNext());
    EXPECT_EQ(p.Hier(), u"Ort");
    EXPECT_EQ(fehler.Text(), u"");

    // A handler takes away the page to which it should go.
    p.Assistent->PageChanging += [&](Wizard& w, WizardPageChangingEventArgs&) { w.Pages.RemoveAt(0); };
    EXPECT_FALSE(p.Assistent->GoBack());
    EXPECT_EQ(p.Hier(), u"Ort");
}

TEST(Wizard, SeitenKommenUndGehen) {
    Probe p{u"Art", u"Ort"};
    // The current page is kept as a page, not as an index: Art stays current while it moves from 0
    // to 1 and back.
    p.Assistent->Pages.Insert(0, Seite(u"Bild"));
    EXPECT_EQ(p.Hier(), u"Art");
    p.Assistent->Pages.RemoveAt(0);
    EXPECT_EQ(p.Hier(), u"Art");
    // Now the current page itself goes, and the next one takes its place.
    p.Assistent->Pages.RemoveAt(0);
    EXPECT_EQ(p.Hier(), u"Ort");
    // The page still stands in the first wizard, and a second one must not take it.
    EXPECT_THROW(Neu<Wizard>()->Pages.Add(&p[0]), InvalidOperationException);
    // Keeps the page alive beyond Clear, so that its release can be checked and the page used
    // again below.
    const Ref<WizardPage> letzte = &p[0];
    p.Assistent->Pages.Clear();
    EXPECT_FALSE(p.Assistent->CurrentPage());
    EXPECT_FALSE(letzte->VisualParent());
    EXPECT_FALSE(p.Knopf(u"PART_Weiter").IsEnabled());
    for (size_t i = 0; i < WizardPageCollection::Hoechstens; i++)
        p.Assistent->Pages.Add(Neu<WizardPage>());
    // Clear has released this page, so it is the full count of 256 that makes Add throw, not an
    // earlier owner.
    EXPECT_THROW(p.Assistent->Pages.Add(letzte), InvalidOperationException);
}

TEST(Wizard, EineAndereVorlageUebernimmtAlles) {
    Probe p{u"Art", u"Ort"};
    // Has only two of the parts, without buttons or error text. The wizard must do without the
    // others and move the current page and both steps into the new ones.
    p.Assistent->SetTemplate(ControlTemplate::Fuer<Wizard>([](Wizard&, VorlagenKontext& kontext) {
        auto teile = Neu<Layout::Panel>();
        teile->FuegeHinzu(kontext.Teil(u"PART_Inhalt", Neu<Border>()));
        teile->FuegeHinzu(kontext.Teil(u"PART_Schrittliste", Neu<Layout::Panel>()));
        return teile;
    }));
    p.Fenster->Bilder();
    EXPECT_EQ(p.Assistent->GetTemplateChild<Border>(u"PART_Inhalt")->Child(), &p[0]);
    EXPECT_EQ(p.Assistent->GetTemplateChild<Layout::Panel>(u"PART_Schrittliste")->Children.Count(), 2u);
}

} // namespace
} // namespace Tervan::UI::Controls
