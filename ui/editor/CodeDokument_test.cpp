#include "ui/editor/CodeDokument.h"

#include "basis/fehler/Meldung.h"
#include "ui/editor/Zeilenbreiten.h"
#include "ui/editor/Zeilenmarken.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI::Controls {

/// After any changes, lines and widths are those of a new document with the same text. It is long enough to
/// lie in several blocks.
TEST(CodeDokument, ZeilenFolgenJederAenderung) {
    std::mt19937 zufall(1);
    constexpr std::u16string_view Zeichen = u"ab\r\n\t\r\nc";
    auto text = [&](size_t laenge) {
        std::u16string t;
        while (t.size() < laenge)
            t += Zeichen[zufall() % Zeichen.size()];
        return t;
    };
    auto dokument = Neu<CodeDokument>(text(100'000));
    Zeilenbreiten breiten;
    breiten.Baue(*dokument, 4);
    int32_t zeilen = dokument->Zeilenzahl();
    dokument->Geaendert += [&](const CodeAenderung& a) {
        zeilen += a.ZeilenDelta;
        breiten.Folge(*dokument, a);
    };
    for (int i = 0; i < 600; i++) {
        const auto von = int32_t(zufall() % uint32_t(dokument->Laenge()));
        dokument->Ersetze(von, von + int32_t(zufall() % 6), text(zufall() % 6), AenderungsArt::Ersetzen);
        if (i % 3 == 0)
            dokument->Puffer().Rueckgaengig();
        if (i % 50)
            continue;
        const auto frisch = Neu<CodeDokument>(dokument->Text());
        Zeilenbreiten neue;
        neue.Baue(*frisch, 4);
        ASSERT_EQ(breiten.Groesste(), neue.Groesste());
        ASSERT_EQ(zeilen, frisch->Zeilenzahl());
        for (int32_t z = 0; z < zeilen; z++) {
            ASSERT_EQ(dokument->Anfang(z), frisch->Anfang(z));
            ASSERT_EQ(dokument->ZeilenEnde(z), frisch->ZeilenEnde(z));
        }
    }
}

TEST(CodeDokument, ErsetztMehreresAufEinmal) {
    auto dokument = Neu<CodeDokument>(u"eins zwei drei 😀");
    dokument->Puffer().Waehle(5, 9);
    EXPECT_TRUE(dokument->ErsetzeMehrere({{10, 14, u"3"}, {0, 4, u"1!"}, {0, 0, u"<"}, {0, 0, u">"}}));
    EXPECT_EQ(dokument->Text(), u"<>1! zwei 3 😀");
    EXPECT_EQ(dokument->Text(dokument->Puffer().Anker(), dokument->Puffer().Caret()), u"zwei");
    for (std::vector<CodeErsetzung> falsch : {std::vector<CodeErsetzung>{{0, 4, u""}, {2, 6, u""}},
                                              {{13, 13, u"x"}}, // within a pair
                                              {{-1, 0, u""}},
                                              {{0, 99, u""}}})
        EXPECT_FALSE(dokument->ErsetzeMehrere(falsch));
    EXPECT_TRUE(dokument->Puffer().Rueckgaengig());
    EXPECT_EQ(dokument->Text(), u"eins zwei drei 😀");
    EXPECT_FALSE(dokument->Puffer().Rueckgaengig());

    // Another program has written the file, with other line ends.
    dokument->Puffer().Waehle(10, 14);
    dokument->GleicheAn(u"eins\r\nzwei drei 😁");
    EXPECT_EQ(dokument->Text(), u"eins\r\nzwei drei 😁");
    EXPECT_EQ(dokument->Zeilenumbruch(), u"\r\n");
}

/// Whatever changes at several places at once, what stands between them stays with its text; so it does when
/// that is taken back and done again, or when another program has written the file.
TEST(CodeDokument, ZwischenDenStellenBleibtAlles) {
    std::mt19937 zufall(7);
    auto wuerfle = [&](int32_t seiten) { return int32_t(zufall() % uint32_t(seiten)); };
    for (int lauf = 0; lauf < 300; lauf++) {
        std::u16string text;
        for (int i = 0; i < 40; i++)
            text += Verbinde(i, u": Zeile\n");
        auto dokument = Neu<CodeDokument>(text);
        Zeilenmarken marken;
        Diagnoseliste funde;
        dokument->Geaendert += [&](const CodeAenderung&) {
            marken.Folge(dokument->Verschiebung());
            funde.Folge(dokument->Stellen());
        };
        std::vector<CodeZeilenmarke> alle;
        std::vector<CodeDiagnose> woerter;
        for (int32_t z = 0; z < 40; z++) {
            alle.push_back({z, CodeMarkenArt::Haltepunkt, Verbinde(z, u":")});
            woerter.push_back({dokument->Anfang(z), int32_t(alle.back().Hinweis.size()), CodeSchwere::Fehler,
                               alle.back().Hinweis});
        }
        marken.Setze(alle);
        funde.Setze(woerter, dokument->Laenge());

        std::vector<CodeErsetzung> ersetzungen;
        size_t entfernte = 0;
        for (int32_t z = 0; z < 40; z += 2 + wuerfle(8)) {
            const int32_t ende = dokument->ZeilenEnde(z), naechste = dokument->Anfang(z + 1);
            switch (wuerfle(4)) {
            case 0:
                ersetzungen.push_back({ende, ende, u"\nneu\nneu"});
                break;
            case 1:
                ersetzungen.push_back({dokument->Anfang(z), naechste, u""});
                entfernte++;
                break;
            case 2:
                ersetzungen.push_back({ende - 5, ende, u"x"});
                break;
            default:
                ersetzungen.push_back({dokument->Anfang(z), dokument->Anfang(z), u"neu\n"});
            }
        }
        auto pruefe = [&](size_t anzahl) {
            ASSERT_EQ(marken.Alle().size(), anzahl) << lauf;
            for (const auto& m : marken.Alle())
                ASSERT_TRUE(dokument->Zeile(m.Zeile).starts_with(m.Hinweis)) << lauf;
            for (const auto& f : funde.Alle())
                ASSERT_TRUE(f.Laenge == 0 || dokument->Text(f.Anfang, f.Anfang + f.Laenge) == f.Meldung);
        };
        if (lauf % 2 == 0) {
            ASSERT_TRUE(dokument->ErsetzeMehrere(ersetzungen));
        } else {
            auto anderer = Neu<CodeDokument>(text);
            anderer->ErsetzeMehrere(ersetzungen);
            dokument->GleicheAn(anderer->Text());
            ASSERT_EQ(dokument->Text(), anderer->Text());
        }
        for (int i = 0; i < 2; i++) {
            pruefe(40 - entfernte);
            dokument->Puffer().Rueckgaengig();
            ASSERT_EQ(dokument->Text(), text);
            pruefe(40);
            dokument->Puffer().Wiederholen();
        }
    }
}

} // namespace Tervan::UI::Controls
