/*
 * Tests the calculator directly and the number and spin controls in a Probefenster, where keys,
 * typed text and clicks take the way of real input. The main concern is when a draft in the field
 * becomes the value, and that formatting alone doesn't change the value. The other tests follow
 * the selection of DomainUpDown through steps and changes of its list, and the places of the
 * buttons in ButtonSpinner.
 */
#include "ui/controls/zahlen/ButtonSpinner.h"
#include "ui/controls/zahlen/DomainUpDown.h"
#include "ui/controls/zahlen/Drehknopf.h"
#include "ui/controls/zahlen/NumberBox.h"
#include "ui/controls/zahlen/NumericUpDown.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/Rechner.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

TEST(Rechner, RechnetInDerKultur) {
    const Kultur& deutsch = Kultur::Fuer(u"de-DE");
    struct Fall {
        std::u16string text;
        std::optional<double> wert;
    };
    // An empty value stands for failure. The last three cases lie at the limits: 63 parentheses
    // are the deepest nesting that passes, 64 are one too many, and 1001 characters are one more
    // than Rechne takes.
    for (const Fall& fall : {Fall{u"2+3*4", 14},
                             {u"(2+3) * 4", 20},
                             {u"2^3^2", 512},
                             {u"-2^2", 4},
                             {u"1,5*2", 3},
                             {u"10-4-3", 3},
                             {u"--1", 1},
                             {u"1/0", {}},
                             {u"2 3", {}},
                             {u"1.5", {}},
                             {u"(1", {}},
                             {u"", {}},
                             {std::u16string(63, u'(') + u"1" + std::u16string(63, u')'), 1},
                             {std::u16string(64, u'(') + u"1" + std::u16string(64, u')'), {}},
                             {std::u16string(1001, u'1'), {}}})
        EXPECT_EQ(Rechne(fall.text, deutsch), fall.wert) << NachUtf8(fall.text);
}

TEST(NumberBox, GiltMitEnterSchrittUndFokus) {
    const Kulturwechsel deutsch(u"de-DE");
    // The second box gives Tab a place to move the focus to.
    auto zahl = Neu<NumberBox>(), andere = Neu<NumberBox>();
    auto seite = Neu<Layout::StackPanel>();
    seite->FuegeHinzu(zahl);
    seite->FuegeHinzu(andere);
    const Hosts::Probefenster fenster(seite, 200, 100);
    fenster->Bild();
    auto& feld = *zahl->GetTemplateChild<TextBox>(u"PART_Text");
    feld.Focus();
    auto tippe = [&](const char16_t* text) {
        // Selecting first makes the typed text replace the old one instead of adding to it.
        feld.SelectAll();
        fenster->Tippe(text);
    };
    tippe(u"1,5");
    // Typing alone sets nothing; the value is still none.
    EXPECT_TRUE(std::isnan(zahl->Value()));
    // The step commits the draft first: 1.5 and then 1 more.
    fenster->Taste(Key::Up);
    EXPECT_EQ(zahl->Value(), 2.5);
    tippe(u"quatsch");
    // What can't be read gives way to the last value, here 2.5.
    fenster->Taste(Key::Enter);
    EXPECT_EQ(feld.Text(), u"2,5");
    fenster->Taste(Key::Back);
    EXPECT_EQ(feld.Text(), u"2,") << "the caret stands behind the number";

    // The field shows less than there is; leaving it changes nothing.
    zahl->SetNumberFormat(u"F2");
    zahl->SetValue(3.14159);
    EXPECT_EQ(feld.Text(), u"3,14");
    // The text still equals the formatted value, so it isn't read back and the value doesn't
    // shrink to 3.14.
    fenster->Taste(Key::Tab);
    EXPECT_EQ(zahl->Value(), 3.14159);

    zahl->SetMinimum(0);
    zahl->SetMaximum(10);
    zahl->SetIsWrapEnabled(true);
    feld.Focus();
    // A large step up from 3.14159 would pass 10, so wrapping leads to the other end, 0. The step
    // down from there comes out at 10.
    fenster->Taste(Key::PageUp);
    EXPECT_EQ(zahl->Value(), 0);
    fenster->Taste(Key::Down);
    EXPECT_EQ(zahl->Value(), 10);
    zahl->SetValidationMode(NumberBoxValidationMode::Disabled);
    tippe(u"x");
    // With validation disabled, unreadable text stays, and the step doesn't write over it.
    fenster->Taste(Key::Down);
    EXPECT_EQ(feld.Text(), u"x");
    // Blank text isn't an error but means no number, so the value becomes NaN.
    tippe(u" ");
    fenster->Taste(Key::Enter);
    EXPECT_TRUE(std::isnan(zahl->Value()));
}

TEST(NumberBox, LiestWasSeinFormatSchreibt) {
    const Kulturwechsel deutsch(u"de-DE");
    auto zahl = Neu<NumberBox>();
    int angekommen = 0;
    const Hosts::Probefenster fenster(zahl, 200, 40);
    // Counts Enter and Escape that get as far as the root, which tells whether the box used them
    // up.
    fenster.Wurzel().AddHandler(UIElement::KeyDownEvent, [&](UIElement&, Eingabe::KeyEventArgs& e) {
        angekommen += e.Key == Key::Enter || e.Key == Key::Escape;
    });
    fenster->Bild();
    auto& feld = *zahl->GetTemplateChild<TextBox>(u"PART_Text");
    feld.Focus();
    struct Fall {
        const char16_t *format, *text;
        double wert;
    };
    // Each text is read by the rules of the format: 12,5 % is 0.125, and the 2 in the unit m2
    // isn't taken for a digit of the number. The unit may also be left out, as with 4,5.
    for (const Fall& fall : {Fall{u"N2", u"11.234,50", 11234.5},
                             {u"N2", u"-1.234", -1234},
                             {u"G", u"1.500", 1500},
                             {u"G", u"1.5", 7}, // no group
                             {u"P1", u"12,5 %", 0.125},
                             {u"C", u"-1.234,50 €", -1234.5},
                             {u"0.0 m2", u"3,5 m2", 3.5},
                             {u"0.0 m2", u"4,5", 4.5}}) {
        zahl->SetNumberFormat(fall.format);
        // 7 is what remains if the text is refused, as 1.5 is: a point in German separates groups,
        // and a group has three digits.
        zahl->SetValue(7);
        feld.SelectAll();
        fenster->Tippe(fall.text);
        fenster->Taste(Key::Enter);
        EXPECT_EQ(zahl->Value(), fall.wert) << NachUtf8(fall.text);
    }
    // Each Enter so far had a draft to commit, so none of them reached the root.
    EXPECT_EQ(angekommen, 0);
    fenster->Taste(Key::Enter); // nothing to commit or to discard
    fenster->Taste(Key::Escape);
    EXPECT_EQ(angekommen, 2);
}

TEST(NumericUpDown, RundetNurDieAnzeige) {
    auto zahl = Neu<NumericUpDown>();
    zahl->SetKultur(Kultur::Fuer(u"de-DE"));
    zahl->SetNachkommastellen(2);
    const Hosts::Probefenster fenster(zahl, 200, 40);
    fenster->Bild();
    auto& feld = *zahl->GetTemplateChild<TextBox>(u"PART_Text");
    feld.Focus();
    feld.SelectAll();
    fenster->Tippe(u"12,345");
    fenster->Taste(Key::Enter);
    // The value keeps all three decimals, while the field rounds to two.
    EXPECT_EQ(zahl->Value(), 12.345);
    EXPECT_EQ(feld.Text(), u"12,35");
    for (const auto art : {Eingabe::ZeigerArt::Touch, Eingabe::ZeigerArt::Maus}) {
        // Each round starts without focus, so that the click alone decides whether the field gets
        // it.
        fenster.Bindung().EingabeVerwaltung().Fokussiere(nullptr);
        fenster->Zeigerart = art;
        fenster->Klicke(*zahl->GetTemplateChild<UIElement>(u"PART_Hoch"));
        EXPECT_EQ(feld.IsFocused(), art == Eingabe::ZeigerArt::Maus) << "a finger opens no keyboard";
    }
    // Two clicks add 2 to 12.345. Had the shown 12,35 been read back in between, this would be
    // 14.35.
    EXPECT_EQ(zahl->Value(), 14.345);
    zahl->SetKultur(Kultur::Fuer(u"en-US"));
    EXPECT_EQ(feld.Text(), u"14.35");
    EXPECT_EQ(feld.Tastatur(), Eingabe::Tastaturart::Dezimalzahl);
    fenster->BehalteBild(u"Zahl");
}

class DomainUpDownTest : public testing::Test {
protected:
    DomainUpDownTest() {
        for (const char16_t* name : {u"Bach", u"Berg", u"Aue"})
            wahl->Items().Add(name);
        // Writes down each change of selection, so the tests see the order of the changes and also
        // notice one too many.
        wahl->SelectedItemChanged +=
            [this](DomainUpDown& w) { spur += NachUtf8(DomainUpDown::Anzeige(w.SelectedItem())) + " "; };
        fenster->Bild();
        wahl->Focus();
    }
    // Empties the record as it is read, so each check sees just what happened since the last one.
    std::string Spur() { return std::exchange(spur, ""); }

    // The order counts: fenster is made from wahl, and as members are destroyed in reverse, spur
    // outlives both while the handler may still write to it.
    std::string spur;
    Ref<DomainUpDown> wahl = Neu<DomainUpDown>();
    Hosts::Probefenster fenster{wahl, 200, 40};
};

TEST_F(DomainUpDownTest, GehtSchrittweiseUndNachDemAnfang) {
    fenster->BehalteBild(u"Wahl");
    // Nothing is chosen at first, so the first step down leads to Bach.
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Up); // the first one stays
    EXPECT_EQ(Spur(), "Bach Berg Bach ");
    wahl->SetWrap(true);
    fenster->Taste(Key::Up);
    EXPECT_EQ(Spur(), "Aue ");
    wahl->GetTemplateChild<TextBox>(u"PART_Text")->SelectAll();
    // The beginning is enough, and case doesn't matter: "be" finds Berg.
    fenster->Tippe(u"be");
    fenster->Taste(Key::Enter);
    EXPECT_EQ(Spur(), "Berg ");
    EXPECT_EQ(wahl->Text(), u"Berg");

    wahl->SetReadOnly(true);
    // When read-only, each letter goes to the next entry that begins with it: from Berg round to
    // Bach, then to Berg; the ! finds nothing, and a leads to Aue.
    fenster->Tippe(u"bb!a");
    EXPECT_EQ(Spur(), "Bach Berg Aue ");
    wahl->Items().Clear();
    bool genommen = false;
    // The true at the end lets the handler see events that are already handled; without it,
    // genommen would stay false.
    fenster.Wurzel().AddHandler(
        UIElement::TextInputEvent, [&](UIElement&, Eingabe::TextInputEventArgs& e) { genommen = e.Handled; },
        true);
    fenster->Tippe(u"b");
    EXPECT_TRUE(genommen) << "also while there is nothing to choose";
}

TEST_F(DomainUpDownTest, BleibtBeiSeinemEintragWennDieListeSichAendert) {
    wahl->SetSelectedIndex(1);
    // Discards the record of the selection just made.
    Spur();
    wahl->Items().Insert(0, u"Zeder");
    // The index follows the entry: Berg moves from 1 to 2, and no change is reported, as the empty
    // record shows below.
    EXPECT_EQ(wahl->SelectedIndex(), 2);
    wahl->SetSorted(true);
    wahl->Items().Add(u"Baum");
    EXPECT_EQ(wahl->SelectedIndex(), 3); // Aue, Bach, Baum, Berg, Zeder
    EXPECT_EQ(Spur(), "");
    wahl->Items().Remove(u"Berg");
    EXPECT_EQ(wahl->SelectedIndex(), -1);
    // Removing the chosen entry does count as a change; with nothing selected the name is empty,
    // which leaves the space alone.
    EXPECT_EQ(Spur(), " ");
}

TEST(ButtonSpinner, StelltDieKnoepfeWieDasThemeWill) {
    auto feld = Neu<ButtonSpinner>();
    feld->SetContent(u"Zwölf");
    feld->SetWidth(200);
    const Hosts::Probefenster fenster(feld, 200, 40);
    auto knopf = [&](const char16_t* name) { return feld->GetTemplateChild<Drehknopf>(name); };
    int bild = 0;
    // The places of the upper and the lower button.
    auto orte = [&](Location seite, bool uebereinander, bool geteilt) {
        feld->Resources().Setze(ButtonSpinner::Uebereinander, uebereinander);
        feld->Resources().Setze(ButtonSpinner::Geteilt, geteilt);
        feld->SetButtonSpinnerLocation(seite);
        fenster->Bilder();
        fenster->BehalteBild(Verbinde(u"Drehfeld ", ++bild));
        std::string text;
        for (const char16_t* name : {u"PART_IncreaseButton", u"PART_DecreaseButton"}) {
            const Rect lage = knopf(name)->Lage();
            // Turns a place into letters for a field 200 wide: a button at 0 gives l, at 28 L, at
            // 144 r and at 172 R. One higher than 20 stands beside the other; a lower one is
            // marked o above or u below.
            text += (lage.X < 100 ? lage.X < 28 ? "l" : "L" : lage.X > 150 ? "R" : "r");
            text += lage.Height > 20 ? " " : lage.Y < 10 ? "o " : "u ";
        }
        return text;
    };
    EXPECT_EQ(orte(Location::Right, false, false), "R r ");
    EXPECT_EQ(orte(Location::Left, false, false), "l L ");
    EXPECT_EQ(orte(Location::Right, true, false), "Ro Ru ");
    EXPECT_EQ(orte(Location::Left, true, false), "lo lu ");
    // When split, the buttons stand at both ends, although the location is Left.
    EXPECT_EQ(orte(Location::Left, false, true), "R l ");
    EXPECT_EQ(knopf(u"PART_IncreaseButton")->ActualWidth(), 28);
    // Under a new theme without a width for the buttons, they fall back from 28 to 24.
    feld->SetTheme(Neu<Theme>(u"ohne Breite"));
    fenster->Bilder();
    EXPECT_EQ(knopf(u"PART_IncreaseButton")->ActualWidth(), 24);
}

} // namespace
} // namespace Tervan::UI::Controls
