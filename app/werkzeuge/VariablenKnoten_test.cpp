/*
 * Tests the nodes against made-up loaders and the expression pane through key strokes. Two tests
 * call VariablenKnoten::Zeige as a pane would, let the dispatcher finish the loading, and compare
 * the number of rows or the text from Baum. The third drives a whole pane in a test window without
 * a debug session, so its rows have names but no values.
 */
#include "app/werkzeuge/VariablenFenster.h"

#include "basis/text/Text.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {
namespace {

using Werte = std::vector<Global::Dap::DapVariable>;
using Seite = VariablenKnoten::Seite;

/// "a=1(b=2)": what the list shows.
std::string Baum(const UI::IList& liste) {
    std::string text;
    for (int32_t i = 0; i < liste.Count(); i++) {
        const auto& k = *Als<VariablenKnoten>(liste.Item(i).get());
        text += (i > 0 ? " " : "") + NachUtf8(k.Name()) + (k.Wert().empty() ? "" : "=" + NachUtf8(k.Wert()));
        if (k.Aufgeklappt())
            text += "(" + Baum(*k.Kinder()) + ")";
    }
    return text;
}

class VariablenTest : public testing::Test {
protected:
    ~VariablenTest() override { dispatcher->Dispose(); }
    // Loading runs beside the caller, so the dispatcher has to work through its queue before the
    // children can be counted.
    void Klappe(int32_t ort, UI::IList& in) {
        Als<VariablenKnoten>(in.Item(ort).get())->SetzeAufgeklappt(true);
        dispatcher->Abarbeiten();
    }

    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
    const Ref<UI::ObservableCollection> wurzeln = Neu<UI::ObservableCollection>();
};

TEST_F(VariablenTest, SeitenVon500) {
    // The counts include the row for the next page. 1200 values give 500 + 1, then 1000 + 1, then
    // 1200, as the last page isn't full. Exactly 500 also give 501, and the second page, empty or
    // repeated, takes the extra row away.
    struct {
        int32_t anzahl;
        bool kenntSeiten;
        std::vector<int32_t> geladen; // after each page
    } faelle[] = {
        {0, true, {1}}, // "(keine)"
        {300, true, {300}},    {500, true, {501, 500}},  {1200, true, {501, 1001, 1200}},
        {1200, false, {1200}}, {500, false, {501, 500}},
    };
    for (const auto& fall : faelle) {
        SCOPED_TRACE(fall.anzahl);
        const VariablenKnoten::Lader lader = [&](int32_t, int32_t anfang, int32_t anzahl) -> Aufgabe<Seite> {
            Werte werte;
            // An adapter that doesn't know pages ignores the start and the number and sends all it
            // has: 1200 at once are not the 500 asked for, so no further row appears.
            const int32_t bis = fall.kenntSeiten ? std::min(anfang + anzahl, fall.anzahl) : fall.anzahl;
            for (int32_t i = fall.kenntSeiten ? anfang : 0; i < bis; i++)
                werte.push_back({.Name = VonUtf8(std::to_string(i))});
            co_return werte;
        };
        VariablenKnoten::Zeige(*wurzeln, 0, {{.Name = u"feld", .Referenz = 1}}, 0, lader);
        auto& kinder = *Als<VariablenKnoten>(wurzeln->Item(0).get())->Kinder();
        Klappe(0, *wurzeln);
        for (size_t i = 0; i < fall.geladen.size(); i++) {
            EXPECT_EQ(kinder.Count(), fall.geladen[i]);
            // The last row is the one for the next page only while another count is expected.
            if (i + 1 < fall.geladen.size())
                Klappe(kinder.Count() - 1, kinder);
        }
        // Otherwise the next case would find the node by its name, already open and with the old
        // rows.
        wurzeln->Clear();
    }
}

TEST_F(VariablenTest, BleibenOffenWennDasProgrammWeitergeht) {
    std::u16string x = u"1";
    bool laeuft = false;
    const VariablenKnoten::Lader lader = [&](int32_t referenz, int32_t, int32_t) -> Aufgabe<Seite> {
        if (laeuft)
            co_return std::nullopt;
        // References ending in 1 stand for p and hold x and innen; innen gets the next number,
        // such as 12 after 11, and holds y. New references at each stop show that nodes are
        // matched by name alone.
        if (referenz % 10 == 1)
            co_return Werte{{.Name = u"x", .Wert = x}, {.Name = u"innen", .Referenz = referenz + 1}};
        // The blank in front has to be trimmed, or y would show as "y= 1".
        co_return Werte{{.Name = u"y", .Wert = u" " + x}};
    };
    const auto zeige = [&](Werte werte) {
        VariablenKnoten::Zeige(*wurzeln, 0, werte, 0, lader);
        dispatcher->Abarbeiten();
        return Baum(*wurzeln);
    };
    EXPECT_EQ(zeige({{.Name = u"p", .Wert = u"a", .Referenz = 1}, {.Name = u"i"}}), "p=a i");
    Klappe(0, *wurzeln);
    Klappe(1, *Als<VariablenKnoten>(wurzeln->Item(0).get())->Kinder());
    EXPECT_EQ(Baum(*wurzeln), "p=a(x=1 innen(y=1)) i");
    x = u"2";
    // Nobody opens anything here: p and innen are still open and fetch their children through the
    // new references.
    EXPECT_EQ(zeige({{.Name = u"p", .Wert = u"b", .Referenz = 11}, {.Name = u"i", .Wert = u"0"}}),
              "p=b(x=2 innen(y=2)) i=0");
    laeuft = true; // the user steps on before it has answered
    const Werte naechste{{.Name = u"neu"}, {.Name = u"p", .Wert = u"c", .Referenz = 21}};
    EXPECT_EQ(zeige(naechste), "neu p=c(x=2 innen(y=2))") << "one more comes into scope in front";
    laeuft = false;
    x = u"3";
    // The same roots once more, now with answers, so the rows that had kept 2 take over 3.
    EXPECT_EQ(zeige(naechste), "neu p=c(x=3 innen(y=3))");
    // With p its whole subtree goes, as no value has its name any more.
    EXPECT_EQ(zeige({{.Name = u"q", .Referenz = 31}}), "q");
}

TEST_F(VariablenTest, AusdrueckeNacheinander) {
    const auto pane = Neu<UeberwachenFenster>();
    UI::Hosts::Probefenster fenster(pane, 800, 200);
    fenster->Bilder();
    // Nothing is selected yet, so this selects the blank row, and the first key typed lands there.
    pane->Fokussiere();
    for (const char16_t* ausdruck : {u"a", u"b", u"c"}) {
        fenster->Tippe(ausdruck);
        fenster->Taste(UI::Eingabe::Key::Enter);
        dispatcher->Abarbeiten();
        fenster->Bilder();
    }
    EXPECT_EQ(pane->Ausdruecke(), (UeberwachenFenster::Texte{u"a", u"b", u"c"}));

    // After c the selection is on the blank row at 3. Two steps up lead to b at 1, and Delete
    // removes it.
    for (const auto taste : {UI::Eingabe::Key::Up, UI::Eingabe::Key::Up, UI::Eingabe::Key::Delete}) {
        fenster->Taste(taste);
        dispatcher->Abarbeiten();
        fenster->Bilder();
    }
    EXPECT_EQ(pane->Ausdruecke(), (UeberwachenFenster::Texte{u"a", u"c"}));
}

} // namespace
} // namespace Tervan::Studio::App
