/*
 * Works the check boxes of a TreeView through gestures, program calls, keys and automation, and
 * then compares the state of the whole tree. The fixture gives each test the same five unchecked
 * nodes, and Stand writes their states as one string, so that a stray change anywhere shows.
 * Locks, limits, rule handlers and a setter that throws lead to refused changes, which must leave
 * that string as it was. Random trees are checked against a second tree that SchalteEinfach works
 * by plain recursion.
 */
#include "ui/controls/baeume/Baumhaken.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/baeume/Baumprobe.h"
#include "ui/controls/baeume/CheckRegelArgs.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/layout/Layoutprobe.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Bindung::BindingPath;
using Haken = std::optional<bool>;
using Eingabe::Key;

char Zeichen(Haken haken) { return !haken ? '?' : *haken ? 'x' : '-'; }

/// Box (pens, ink) and paper, all in check boxes.
class BaumhakenTest : public testing::Test {
protected:
    BaumhakenTest() {
        auto daten = Neu<BaumdatenVon<Knoten>>([](Knoten& k) { return k.Kinder; });
        daten->ElternVon = [](Knoten& k) { return Ref<Knoten>(k.Eltern); };
        daten->Haken = BindingPath::Stufe<Knoten, Haken>(
            u"Haken", [](Knoten& k) { return k.Haken; },
            [this](Knoten& k, const Haken& haken) {
                // Looks at kaputt only when a write happens, so a test can break a node long after
                // the data were handed over, and mend it again.
                if (&k == kaputt)
                    throw InvalidOperationException(u"kaputt");
                k.Haken = haken;
            });
        daten->Sperre = BindingPath::Stufe<Knoten, std::u16string>(
            u"Sperre", [](Knoten& k) { return k.Sperre; },
            [](Knoten& k, const std::u16string& grund) { k.Sperre = grund; });
        baum->SetBaum(daten);
        Zeige(kiste);
    }
    void Zeige(const Ref<Knoten>& wurzel) {
        baum->Items().Clear();
        baum->Items().Add(wurzel);
    }
    static std::string Stand(Knoten& k) {
        std::string text(1, Zeichen(k.Haken));
        for (const auto& kind : *k.Kinder)
            text += Stand(*Als<Knoten>(kind));
        return text;
    }
    std::string Stand() { return Stand(*kiste); }
    HakenErgebnis Schalte(const Ref<Knoten>& k) { return baum->SchalteHaken(k, false); }

    // Members are built in the order they are declared. schreibzeug takes stifte and tinte, and
    // kiste takes schreibzeug, so children have to come before their parents here.
    Ref<Knoten> stifte = Neu<Knoten>(u"Stifte"), tinte = Neu<Knoten>(u"Tinte"),
                papier = Neu<Knoten>(u"Papier");
    Ref<Knoten> schreibzeug = Neu<Knoten>(u"Schreibzeug", std::initializer_list<Ref<Knoten>>{stifte, tinte});
    Ref<Knoten> kiste = Neu<Knoten>(u"Kiste", std::initializer_list<Ref<Knoten>>{schreibzeug, papier});
    Ref<TreeView> baum = Neu<TreeView>();
    Knoten* kaputt = nullptr; // can't be written
};

TEST_F(BaumhakenTest, ElternFolgenDenKindern) {
    EXPECT_EQ(Schalte(stifte), HakenErgebnis::Geschrieben);
    EXPECT_EQ(Stand(), "??x--");
    Schalte(papier);
    Schalte(tinte);
    EXPECT_EQ(Stand(), "xxxxx");
    Schalte(schreibzeug);
    EXPECT_EQ(Stand(), "?---x");
    Schalte(kiste); // neither becomes checked
    EXPECT_EQ(Stand(), "xxxxx");
    baum->SetStandardRegelAktiv(false);
    Schalte(kiste);
    EXPECT_EQ(Stand(), "-xxxx");
}

TEST_F(BaumhakenTest, LaesstGesperrteStehen) {
    tinte->Sperre = u"leer";
    EXPECT_EQ(Schalte(tinte), HakenErgebnis::Gesperrt);
    Schalte(kiste);
    EXPECT_EQ(Stand(), "x?x-x"); // it keeps what was asked for; what lies between follows its children
    baum->AddHandler(TreeView::CheckRegelnAnwendenEvent,
                     [&](UIElement&, CheckRegelArgs& e) { e.Setze(tinte, true); });
    Layout::Meldungen meldungen;
    EXPECT_EQ(Schalte(stifte), HakenErgebnis::Verworfen);
    EXPECT_EQ(meldungen.Texte.at(0), u"Kontrollkästchen: Die Regel ändert den gesperrten Knoten „Tinte“ "
                                     u"(leer). Die ganze Änderung wird verworfen.");
    EXPECT_EQ(Stand(), "x?x-x");
}

TEST_F(BaumhakenTest, FragtDieRegeln) {
    // Pens need paper.
    std::string runden;
    // Notes for each round the size of the plan and how much of it is new. Checking stifte plans
    // itself and the two nodes above, 3/3; the rule adds papier, 4/1, as the root stays undecided.
    // Nothing new follows, so there is no third round.
    baum->AddHandler(TreeView::CheckRegelnAnwendenEvent, [&](UIElement&, CheckRegelArgs& e) {
        runden += std::to_string(e.Plan().size()) + "/" + std::to_string(e.Neuerungen().size()) + " ";
        for (const auto& [knoten, alt, neu] : e.Neuerungen())
            if (knoten == stifte && neu == true)
                e.Setze(papier, true);
    });
    Schalte(stifte);
    EXPECT_EQ(Stand(), "??x-x");
    EXPECT_EQ(runden, "3/3 4/1 ");
}

TEST_F(BaumhakenTest, VerwirftGanzOderGarNicht) {
    auto verworfen = [&](std::u16string_view meldung) {
        Layout::Meldungen meldungen;
        EXPECT_EQ(Schalte(kiste), HakenErgebnis::Verworfen);
        EXPECT_EQ(meldungen.Texte, std::vector<std::u16string>{std::u16string(meldung)});
        EXPECT_EQ(Stand(), "-----");
    };
    // Planning succeeds here and only writing papier throws, so what was already written has to be
    // taken back.
    kaputt = papier.get();
    verworfen(u"kaputt");
    kaputt = nullptr;
    // Checking kiste brings four nodes along, one too many for 3. With 0 the trigger itself is
    // over the limit, which has its own message. 4 is just enough, so the last case gets as far as
    // the rules.
    baum->SetMaxFolgeaenderungen(3);
    verworfen(u"Kontrollkästchen: Mehr als 3 Folgeänderungen. Die ganze Änderung wird verworfen.");
    baum->SetMaxFolgeaenderungen(0);
    verworfen(u"Kontrollkästchen: 1 Auslöser, erlaubt sind höchstens 0. Die ganze Änderung wird verworfen.");
    baum->SetMaxFolgeaenderungen(4);
    baum->AddHandler(TreeView::CheckRegelnAnwendenEvent, [&](UIElement&, CheckRegelArgs& e) {
        // Even rounds ask for true and odd ones for false, so the plan changes each time until the
        // limit of rounds stops it.
        e.Setze(papier, e.Runde % 2 == 0); // never content
    });
    verworfen(u"Kontrollkästchen: Die Regeln kommen nach 8 Runden nicht zur Ruhe. Die ganze Änderung wird "
              u"verworfen.");
}

/// Data that don't know of parents, in branches that nobody has opened.
TEST_F(BaumhakenTest, KenntDieElternUnterZugeklappten) {
    Als<BaumdatenVon<Knoten>>(baum->Baum())->ElternVon = nullptr;
    tinte->Sperre = u"leer";
    Schalte(kiste);
    EXPECT_EQ(Stand(), "x?x-x");
    // Nobody has come by them from above.
    testing::internal::CaptureStderr();
    // Only stifte goes from x to -, and the nodes above keep their states. With known parents the
    // same gesture would give "?---x".
    EXPECT_EQ(Schalte(stifte), HakenErgebnis::Geschrieben);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("Die Vorfahren eines nicht sichtbaren Knotens"),
              std::string::npos);
    EXPECT_EQ(Stand(), "x?--x");
}

/// Where no handler takes it, the program's own call fails; a click has nobody who could catch that.
TEST_F(BaumhakenTest, EinKlickWirftNicht) {
    baum->SetMaxFolgeaenderungen(3);
    testing::internal::CaptureStderr();
    EXPECT_EQ(Schalte(kiste), HakenErgebnis::Verworfen);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "Kontrollkästchen: Mehr als 3 Folgeänderungen. Die ganze Änderung wird verworfen.\n");
    EXPECT_THROW(baum->SetzeHaken({kiste}, true), InvalidOperationException);
    EXPECT_EQ(Stand(), "-----");
    baum->SetMaxFolgeaenderungen(4);
    EXPECT_EQ(baum->SetzeHaken({kiste}, true), HakenErgebnis::Geschrieben);
}

/// Checks a node by the plainest means: everything below gets the state, everything above is computed anew.
void SchalteEinfach(Knoten& k, bool wert) {
    auto hinab = [](auto& selbst, Knoten& k, bool wert) -> void {
        k.Haken = wert;
        for (const auto& kind : *k.Kinder)
            selbst(selbst, *Als<Knoten>(kind), wert);
    };
    hinab(hinab, k, wert);
    for (Knoten* e = k.Eltern; e; e = e->Eltern) {
        // An undecided child counts on both sides, as it differs from true and from false.
        // Children x and ? give 2 and 1, so undecided; two x give 2 and 0, so checked. Both can't
        // be 0, since e has at least the child we came from.
        int ja = 0, nein = 0;
        for (const auto& kind : *e->Kinder) {
            const Haken haken = Als<Knoten>(kind)->Haken;
            ja += haken != false;
            nein += haken != true;
        }
        e->Haken = ja && nein ? Haken() : Haken(ja > 0);
    }
}

TEST_F(BaumhakenTest, StimmtAufBeliebigenBaeumen) {
    // With a fixed seed the C++ standard lays down the generator's whole sequence, so a failing
    // round comes back on the next run.
    std::mt19937 zufall(3);
    for (int runde = 0; runde < 30; runde++) {
        std::vector<Ref<Knoten>> echte{Neu<Knoten>(u"0")}, vorbild{Neu<Knoten>(u"0")};
        for (int i = 1; i < 60; i++) {
            // Drawn from the nodes already there, so no cycle can arise, and used for both trees,
            // so an index means the same node in each.
            const size_t eltern = zufall() % echte.size();
            echte.push_back(echte[eltern]->Fuege(Neu<Knoten>(WertText(i))));
            vorbild.push_back(vorbild[eltern]->Fuege(Neu<Knoten>(WertText(i))));
        }
        Zeige(echte[0]);
        for (int i = 0; i < 40; i++) {
            const size_t ort = zufall() % echte.size();
            // The model goes first, because the wanted state is read from the real node before
            // Schalte changes it. Undecided becomes checked.
            SchalteEinfach(*vorbild[ort], echte[ort]->Haken != true);
            ASSERT_EQ(Schalte(echte[ort]), HakenErgebnis::Geschrieben);
            ASSERT_EQ(Stand(*echte[0]), Stand(*vorbild[0]));
        }
    }
}

TEST_F(BaumhakenTest, HoertAufZeigerUndTasten) {
    baum->SetzeAufgeklappt(kiste, true);
    Hosts::Probefenster fenster(baum, 220, 130);
    fenster->Bild();
    // kiste is open and schreibzeug closed, so row 2 is papier.
    auto& zeile = *Als<TreeViewItem>(baum->ItemContainerGenerator.ContainerFromIndex(2));
    fenster->Klicke(*zeile.GetTemplateChild<UIElement>(u"PART_Kaestchen"));
    EXPECT_EQ(Stand(), "?---x");
    EXPECT_FALSE(baum->SelectedItem());
    // Up leads to schreibzeug, which takes its children along, and with papier checked the root
    // follows. Had Space struck papier again, the result would be "-----".
    fenster->Taste(Key::Up);
    fenster->Taste(Key::Space);
    EXPECT_EQ(Stand(), "xxxxx");
    using namespace Automation;
    auto& peer = Peers::UIElementAutomationPeer::CreatePeerForElement(zeile);
    auto* schalter = dynamic_cast<Provider::IToggleProvider*>(peer.GetPattern(PatternInterface::Toggle));
    ASSERT_TRUE(schalter);
    schalter->Toggle();
    EXPECT_EQ(Stand(), "?xxx-");
    papier->Sperre = u"vergriffen";
    // Automation hears of the lock by an exception, where a click would only have it reported.
    EXPECT_THROW(schalter->Toggle(), InvalidOperationException);
    fenster->Bilder();
    fenster->BehalteBild(u"baum-haken");
}

} // namespace
} // namespace Tervan::UI::Controls
