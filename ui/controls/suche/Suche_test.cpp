/*
 * Drives both boxes through a probe window with keys, text and clicks, and checks text, selection,
 * drop-down state and what screen readers get. The fixture is a template over the box type, so
 * both suites share the five cities and the helpers. Taste and Tippe draw after the input, before
 * a test looks at the result. Tests with late suggestions hold the answer back in an
 * Aufgabenquelle and run the dispatcher by hand to let it arrive.
 */
#include "ui/controls/suche/SearchBox.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/StackPanel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;

template <typename T>
class Suchprobe : public testing::Test {
protected:
    Suchprobe() {
        for (const char16_t* stadt : {u"Aachen", u"Berlin", u"Bern", u"Bremen", u"Köln"})
            staedte->Add(stadt);
        box->SetItemsSource(staedte);
        auto seite = Neu<Layout::StackPanel>();
        seite->FuegeHinzu(box);
        fenster = std::make_unique<Hosts::Probefenster>(seite, 200, 250);
        Zeige();
        box->Focus();
    }
    void Zeige() { (*fenster)->Bilder(); }
    void Taste(Key taste) {
        (*fenster)->Taste(taste);
        Zeige();
    }
    void Tippe(const char16_t* text) {
        (*fenster)->Tippe(text);
        Zeige();
    }
    // "-" stands for no selection.
    std::u16string Gewaehlt() const { return box->SelectedItem() ? box->SelectedItem()->ToString() : u"-"; }
    TextBox& Feld() { return *box->template GetTemplateChild<TextBox>(u"PART_TextBox"); }

    Ref<ObservableCollection> staedte = Neu<ObservableCollection>();
    Ref<T> box = Neu<T>();
    std::unique_ptr<Hosts::Probefenster> fenster;
};

using AutoCompleteBoxTest = Suchprobe<AutoCompleteBox>;

TEST_F(AutoCompleteBoxTest, SchlaegtVorWasBeginntWieGetippt) {
    Tippe(u"be");
    EXPECT_TRUE(box->IsDropDownOpen());
    // Berlin and Bern match in spite of the small b; Bremen begins with "br".
    EXPECT_EQ(box->Automation().HelpText(), u"2 Vorschläge");
    (*fenster)->BehalteBild(u"Vorschlaege");
    Taste(Key::Down);
    Taste(Key::Down);
    EXPECT_EQ(box->Text(), u"Bern");
    Taste(Key::Escape);
    EXPECT_EQ(box->Text(), u"be");
    EXPECT_FALSE(box->IsDropDownOpen());
    EXPECT_EQ(Gewaehlt(), u"-");

    // The list is closed, so the first Down opens it and the second goes to Berlin; above, with
    // the list open, two went on to Bern.
    Taste(Key::Down);
    Taste(Key::Down);
    Taste(Key::Enter);
    EXPECT_EQ(Gewaehlt(), u"Berlin");
    EXPECT_TRUE(Feld().IsFocused());
    // The text is now "Berlinx", so the taken item no longer fits and the selection goes.
    Tippe(u"x");
    EXPECT_EQ(box->Automation().HelpText(), u"Keine Treffer");
    EXPECT_FALSE(box->IsDropDownOpen());
    EXPECT_EQ(Gewaehlt(), u"-");

    box->SetText(u""); // with another text, the first one is the next again
    Tippe(u"be");
    Taste(Key::Down);
    Taste(Key::Back);
    EXPECT_EQ(box->Text(), u"Berli");
    Taste(Key::Down);
    EXPECT_EQ(box->Text(), u"Berlin");
}

TEST_F(AutoCompleteBoxTest, ZeigtNachJederTasteDieErstenVorschlaege) {
    for (int i = 0; i < 100; i++)
        staedte->Add(u"Bad " + ZahlText(i));
    Tippe(u"b");
    (*fenster)->Rolle({50, 100}, -20);
    // Rolled down under "b", the list must start at the top again for "ba", or "Bad 0" would be
    // out of sight.
    Tippe(u"a");
    EXPECT_NE((*fenster)->Vorgelesen().find("\"Bad 0\""), std::string::npos);
}

TEST_F(AutoCompleteBoxTest, SagtAuchWennDieKlappeVonSelbstZugeht) {
    int zu = 0;
    box->DropDownClosed += [&](AutoCompleteBox&) { zu++; };
    Tippe(u"be");
    // Closes the popup past IsDropDownOpen, so the box has to notice by itself, report once and
    // stop being read out as open.
    box->GetTemplateChild<Popup>(u"PART_Popup")->SetIsOpen(false);
    Zeige();
    EXPECT_EQ(zu, 1);
    EXPECT_EQ((*fenster)->Vorgelesen().find("Aufgeklappt"), std::string::npos);
}

TEST_F(AutoCompleteBoxTest, ErgaenztNurWerVorwaertsTippt) {
    box->SetIsTextCompletionEnabled(true);
    Tippe(u"ber");
    EXPECT_EQ(box->Text(), u"Berlin");
    // The added "lin" is selected, so Back removes just that and leaves "Ber", with the capital
    // from the item.
    EXPECT_EQ(Feld().SelectionLength(), 3);
    Taste(Key::Back);
    EXPECT_EQ(box->Text(), u"Ber");

    // An input method would find another text than its own.
    box->SetText(u"");
    using enum Eingabe::EingabeArt;
    for (auto [art, text] :
         {std::pair(KompositionAenderung, u"A"), {KompositionAenderung, u"Aa"}, {KompositionEnde, u"Aa"}})
        fenster->Bindung().EingabeVerwaltung().Verarbeite(
            Eingabe::EingabeEreignis::Komposition(art, text, -1, 0));
    // "Aachen" would fit, but is not written in, not even when the composition ends.
    EXPECT_EQ(box->Text(), u"Aa");
}

/// Nobody wants suggestions for a text that is gone.
TEST_F(AutoCompleteBoxTest, VerspaeteteVorschlaegeBleibenAus) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    std::vector<Aufgabenquelle<Ref<IEnumerable>>> lieferungen;
    box->AsynchronerLieferant = [&](std::u16string, CancellationToken) {
        return lieferungen.emplace_back().HoleAufgabe();
    };
    Tippe(u"a");
    // The text is empty again before answer 0 arrives. An empty text asks for nothing, so "b" gets
    // answer 1.
    Taste(Key::Back);
    lieferungen.at(0).Setze(staedte);
    dispatcher->Abarbeiten();
    EXPECT_FALSE(box->IsDropDownOpen());
    Tippe(u"b");
    EXPECT_FALSE(box->IsDropDownOpen());
    lieferungen.at(1).Setze(staedte);
    dispatcher->Abarbeiten();
    EXPECT_TRUE(box->IsDropDownOpen());
    Taste(Key::Escape);
    Tippe(u"e");
    // Answer 2 comes after the focus has left, and must not open the list any more.
    Eingabe::EingabeVerwaltung::Von(*box)->Fokussiere(nullptr);
    lieferungen.at(2).Setze(staedte);
    dispatcher->Abarbeiten();
    EXPECT_FALSE(box->IsDropDownOpen());
    dispatcher->Dispose();
}

TEST_F(AutoCompleteBoxTest, SchlaegtNurVorWasEsNochGibt) {
    Tippe(u"be");
    staedte->Add(u"Bebra"); // while they are seen
    EXPECT_EQ(box->Automation().HelpText(), u"3 Vorschläge");
    Taste(Key::Escape);
    // The source changes while the list is closed; the next opening must not show Berlin and Bern
    // again.
    staedte->Clear();
    staedte->Add(u"Beeskow");
    Taste(Key::Down);
    Taste(Key::Down);
    EXPECT_EQ(box->Text(), u"Beeskow");
}

TEST_F(AutoCompleteBoxTest, JederFilterNimmtDasSeine) {
    // For "e": Aachen, Berlin, Bern and Bremen contain it, Köln does not, and no city begins with
    // it or equals it.
    const std::pair<AutoCompleteFilterMode, const char16_t*> faelle[] = {
        {AutoCompleteFilterMode::None, u"5 Vorschläge"},
        {AutoCompleteFilterMode::StartsWithCaseSensitive, u"Keine Treffer"},
        {AutoCompleteFilterMode::Contains, u"4 Vorschläge"},
        {AutoCompleteFilterMode::Equals, u"Keine Treffer"},
    };
    for (const auto& [modus, hilfe] : faelle) {
        box->SetFilterMode(modus);
        // Emptied first, so that "e" is a change of text in each round and is searched under the
        // new mode.
        box->SetText(u"");
        box->SetText(u"e");
        EXPECT_EQ(box->Automation().HelpText(), hilfe) << int(modus);
    }
}

using SearchBoxTest = Suchprobe<SearchBox>;

TEST_F(SearchBoxTest, MeldetSuchenAbschickenUndLeeren) {
    std::string spur;
    // Without a delay, SearchChanged comes within the text change, so the order in the trace is
    // fixed.
    box->SetSearchDelay(0);
    box->SearchChanged += [&](SearchBox& b) { spur += "?" + NachUtf8(b.Text()) + " "; };
    box->SearchCleared += [&](SearchBox&) { spur += "leer "; };
    box->QuerySubmitted += [&](SearchBox&, const SearchBoxQuerySubmittedEventArgs& e) {
        spur += "!" + NachUtf8(e.Abfrage) + (e.Vorschlag ? "* " : " ");
    };
    (*fenster)->BehalteBild(u"Suchfeld");
    Tippe(u"k");
    Taste(Key::Enter);
    Taste(Key::Back);
    Tippe(u"b");
    Taste(Key::Down);
    Taste(Key::Enter);
    Taste(Key::Escape);
    // Back leaves an empty text and adds nothing. Down writes Berlin into the field, hence
    // "?Berlin", and the * after Enter marks a taken suggestion. Escape, with the list closed,
    // clears: first SearchCleared, then SearchChanged with no text.
    EXPECT_EQ(spur, "?k !k ?b ?Berlin !Berlin* leer ? ");
}

TEST_F(SearchBoxTest, HoertAufDieMaus) {
    Tippe(u"be");
    (*fenster)->Klicke(Point{100, 240}); // beside it
    EXPECT_FALSE(box->IsDropDownOpen());
    (*fenster)->Klicke(*box->GetTemplateChild<UIElement>(u"PART_Loeschknopf"));
    EXPECT_EQ(box->Text(), u"");
    EXPECT_TRUE(Feld().IsFocused());
}

TEST_F(SearchBoxTest, EscapeLeertErstDannGehtDasFlyout) {
    auto flyout = Neu<Flyout>();
    auto suche = Neu<SearchBox>();
    suche->SetItemsSource(staedte);
    flyout->SetContent(suche);
    flyout->ZeigeAn(*box);
    Zeige();
    suche->Focus();
    Tippe(u"be");
    for (const char16_t* text : {u"be", u""}) { // first the list closes
        Taste(Key::Escape);
        EXPECT_EQ(suche->Text(), text);
        EXPECT_TRUE(flyout->IsOpen());
    }
    // With no list and no text, the box leaves Escape to the flyout.
    Taste(Key::Escape);
    EXPECT_FALSE(flyout->IsOpen());
}

TEST_F(SearchBoxTest, NachDemAbschickenKlapptNichtsMehrAuf) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    const Aufgabenquelle<Ref<IEnumerable>> lieferung;
    box->AsynchronerLieferant = [&](std::u16string, CancellationToken) { return lieferung.HoleAufgabe(); };
    Tippe(u"b");
    // Enter comes while the answer is still out; arriving later, it must not open the list.
    Taste(Key::Enter);
    lieferung.Setze(staedte);
    dispatcher->Abarbeiten();
    EXPECT_FALSE(box->IsDropDownOpen());
    dispatcher->Dispose();
}

} // namespace
} // namespace Tervan::UI::Controls
