#include "ui/editor/CodeDokument.h"

#include "basis/fehler/Meldung.h"
#include "ui/editor/Zeilenbreiten.h"
#include "ui/editor/Zeilenmarken.h"
#include "ui/text/TextKomposition.h"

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

/// Whatever one does around them, breakpoints stay with their statements, and undo puts all of them back.
TEST(CodeDokument, HaltepunkteBleibenBeiIhrerAnweisung) {
    for (uint32_t lauf = 0; lauf < 300; lauf++) {
        std::mt19937 zufall(lauf);
        auto wuerfle = [&](int32_t seiten) { return int32_t(zufall() % uint32_t(seiten)); };
        std::u16string text;
        std::vector<CodeZeilenmarke> alle;
        for (int32_t z = 0; z < 20; z++) {
            if (wuerfle(3) > 0) {
                text += Verbinde(std::u16string(size_t(4 * wuerfle(2)), u' '), u"<", z, u">");
                if (z % 2 == 0)
                    alle.push_back({z, CodeMarkenArt::Haltepunkt});
            }
            text += u'\n';
        }
        auto dokument = Neu<CodeDokument>(text);
        TextPuffer& puffer = dokument->Puffer();
        Zeilenmarken marken;
        marken.Setze(alle);
        dokument->Geaendert += [&](const CodeAenderung&) { marken.Folge(dokument->Verschiebung()); };
        auto pruefe = [&](const char* was) {
            for (int32_t z = 0; z < dokument->Zeilenzahl(); z++) {
                const std::u16string zeile(dokument->Zeile(z));
                const size_t ende = zeile.find(u'>');
                if (ende != zeile.npos) {
                    ASSERT_EQ(std::ranges::count(marken.Alle(), z, &CodeZeilenmarke::Zeile),
                              (zeile[ende - 1] - u'0') % 2 == 0)
                        << was << " in run " << lauf << ", line " << z;
                }
            }
        };
        for (int i = 0; i < 40 && !testing::Test::HasFatalFailure(); i++) {
            const int32_t erste = wuerfle(dokument->Zeilenzahl()),
                          letzte = std::min(erste + wuerfle(4), dokument->Zeilenzahl() - 1);
            const auto textanfang = [&](int32_t z) {
                return std::min(dokument->Anfang(z) + 4 * wuerfle(2) * dokument->Zeile(z).starts_with(u' '),
                                dokument->ZeilenEnde(z));
            };
            const int32_t von = textanfang(erste), bis = std::max(textanfang(letzte), von);
            puffer.Waehle(von, von);
            switch (wuerfle(7)) {
            case 0: // Enter in front of a statement, and Backspace
                dokument->Ersetze(von, von, u"\n    ", AenderungsArt::Ersetzen);
                pruefe("Enter");
                for (int32_t n = wuerfle(2) * 5; n > 0; n--)
                    puffer.LoescheRueckwaerts(false);
                pruefe("Backspace");
                break;
            case 1:
                dokument->Ersetze(von, bis, u"", AenderungsArt::Ersetzen);
                pruefe("Cut");
                break;
            case 2:
                dokument->Ersetze(von, dokument->ZeilenEnde(letzte), u"", AenderungsArt::Ersetzen);
                pruefe("Cut to the end");
                break;
            case 3: // in place of an empty line and its break
                if (dokument->Zeile(erste).empty() && von < dokument->Laenge())
                    dokument->Ersetze(von, von + 1, u"x", AenderungsArt::Ersetzen);
                pruefe("Typing over an empty line");
                break;
            case 4: { // which brings the old text back at its end
                TextKomposition komposition(puffer);
                puffer.Waehle(von, bis);
                komposition.Aendere(u"^", 1);
                komposition.Aendere(u"^a", 2);
                komposition.Beende();
                pruefe("Composition");
                break;
            }
            case 5:
                for (int32_t n = wuerfle(5); n > 0 && puffer.Rueckgaengig(); n--)
                    pruefe("Undo");
                break;
            default:
                for (int32_t n = wuerfle(5); n > 0 && puffer.Wiederholen(); n--)
                    pruefe("Redo");
            }
        }
        while (puffer.Rueckgaengig())
            pruefe("Undo");
        auto sortierte = marken.Alle();
        std::ranges::sort(sortierte, {}, &CodeZeilenmarke::Zeile);
        ASSERT_EQ(sortierte, alle);
    }
}

} // namespace Tervan::UI::Controls
