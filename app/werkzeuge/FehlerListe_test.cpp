/*
 * Checks that the error list keeps the chosen order and the selected finding while its sources are
 * replaced. The order is read from the text that the window would read out, and the selection from
 * what Geoeffnet reports. The steps build on each other: each click on a header starts from the
 * order that the one before has left.
 */
#include "app/werkzeuge/FehlerListe.h"

#include "basis/text/Text.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {
namespace {

using UI::Eingabe::Key;

// Sets no Schwere; the expectations below rank such a finding before a warning.
SprachDiagnose Fund(const std::u16string& datei, int32_t zeile, const std::u16string& meldung) {
    return {.Uri = u"file:///p/" + datei,
            .Sprache = u"bau",
            .Bereich = {{zeile, 0}, {zeile, 1}},
            .Meldung = meldung};
}

/// Findings come anew with every key that is typed.
TEST(FehlerListe, GewaehlteOrdnungBleibt) {
    const auto diagnosen = Neu<DiagnosenSammlung>();
    diagnosen->SetzeQuelle(u"bau", {Fund(u"a", 9, u"mitte"), Fund(u"b", 1, u"zuletzt")});
    const auto liste = Neu<FehlerListe>(diagnosen);
    UI::Hosts::Probefenster fenster(liste, 1200, 300);
    fenster->Bilder();
    auto folge = [&] {
        fenster->Bilder();
        const std::string text = fenster->Vorgelesen();
        std::vector<std::pair<size_t, std::string>> orte;
        // A message that is not shown is left out of the result, so the string tells both which
        // rows there are and in what order.
        for (const char* meldung : {"anfangs", "mitte", "zuletzt"})
            if (const size_t ort = text.find(meldung); ort != text.npos)
                orte.emplace_back(ort, meldung);
        std::ranges::sort(orte);
        std::string namen;
        for (const auto& [ort, meldung] : orte)
            namen += meldung + " ";
        return namen;
    };
    // File a comes first although its finding is on a later line than that of b, 9 against 1.
    EXPECT_EQ(folge(), "mitte zuletzt ") << "by file";
    EXPECT_NE(fenster->Vorgelesen().find("\"Fehler\""), std::string::npos) << "not the sign for it";
    // One click would sort upwards and give the same order as before; only the second, downwards,
    // can be told from it.
    constexpr UI::Point beschreibung{300, 55}; // the header
    fenster->Klicke(beschreibung);
    fenster->Klicke(beschreibung);
    EXPECT_EQ(folge(), "zuletzt mitte ");
    diagnosen->SetzeQuelle(u"bau",
                           {Fund(u"a", 9, u"mitte"), Fund(u"b", 1, u"zuletzt"), Fund(u"c", 2, u"anfangs")});
    liste->Aktualisiere();
    EXPECT_EQ(folge(), "zuletzt mitte anfangs ");

    constexpr UI::Point zeichen{20, 55};
    auto warnung = Fund(u"a", 0, u"anfangs");
    warnung.Schwere = DiagnoseSchwere::Warnung;
    diagnosen->SetzeQuelle(u"bau", {warnung, Fund(u"a", 9, u"mitte"), Fund(u"b", 1, u"zuletzt")});
    fenster->Klicke(zeichen);
    EXPECT_EQ(folge(), "mitte zuletzt anfangs ") << "the worst first";
    fenster->Klicke(beschreibung);
    fenster->Klicke(beschreibung);
    diagnosen->SetzeQuelle(u"bau",
                           {Fund(u"a", 9, u"mitte"), Fund(u"b", 1, u"zuletzt"), Fund(u"c", 2, u"anfangs")});

    // So does what is selected, also when it is found anew.
    std::u16string geoeffnete;
    liste->Geoeffnet += [&](const SprachDiagnose& d) { geoeffnete += d.Meldung + u" "; };
    // Downwards by message the rows are zuletzt, mitte, anfangs; the click takes the middle one
    // and opens it for the first time.
    fenster->Klicke({300, 108});
    // The first round brings the same two findings again from another source, the second takes
    // anfangs out of bau. Enter has to open mitte both times.
    for (const char16_t* quelle : {u"neu", u"bau"}) {
        diagnosen->SetzeQuelle(quelle, {Fund(u"a", 9, u"mitte"), Fund(u"b", 1, u"zuletzt")});
        liste->Aktualisiere();
        fenster->Taste(Key::Enter);
    }
    fenster->Klicke({300, 250}); // below the rows
    EXPECT_EQ(geoeffnete, u"mitte mitte mitte ");
}

} // namespace
} // namespace Tervan::Studio::App
