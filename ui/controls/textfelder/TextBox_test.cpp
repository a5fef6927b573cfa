#include "ui/controls/textfelder/TextBox.h"

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/Feldprobe.h"
#include "ui/controls/textfelder/PasswordBox.h"
#include "ui/core/daten/Validation.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::EingabeArt;
using Eingabe::EingabeEreignis;
using Eingabe::Key;
using enum Eingabe::ModifierKeys;

TEST(TextBox, TastenBewegenWaehlenUndLoeschen) {
    struct {
        std::u16string_view vorher;
        Key taste;
        Eingabe::ModifierKeys mit;
        std::u16string_view nachher;
    } faelle[] = {
        {u"Guten| Tag", Key::Left, None, u"Gute|n Tag"},
        {u"Gut^en| Tag", Key::Left, None, u"Gut|en Tag"},
        {u"Gut^en| Tag", Key::Right, None, u"Guten| Tag"},
        {u"Guten| Tag", Key::Right, Control, u"Guten |Tag"},
        {u"Guten Ta|g", Key::Left, Control | Shift, u"Guten |Ta^g"},
        {u"Guten| Tag", Key::Home, Shift, u"|Guten^ Tag"},
        {u"eins\nzw|ei\ndrei", Key::End, None, u"eins\nzwei|\ndrei"},
        {u"eins\nzw|ei\ndrei", Key::Home, Control, u"|eins\nzwei\ndrei"},
        {u"Datei |אבג", Key::End, None, u"Datei אבג|"}, // where the text ends, not the line on the screen
        {u"אבג.txt|", Key::Home, None, u"|אבג.txt"},
        {u"eins\nzwei\ndre|i", Key::Up, None, u"eins\nzwe|i\ndrei"},
        {u"ei|ns", Key::Up, None, u"ei|ns"},
        {u"e|ins\nzwei", Key::Down, Shift, u"e^ins\nz|wei"},
        {u"eins\nz|wei", Key::Down, None, u"eins\nz|wei"},
        {u"e🙂|", Key::Back, None, u"e|"},
        {u"Guten Tag|", Key::Back, Control, u"Guten |"},
        {u"Gu^ten| Tag", Key::Delete, None, u"Gu| Tag"},
        {u"|Guten Tag", Key::Delete, Control, u"|Tag"},
        {u"a|b", Key::Enter, None, u"a\n|b"},
        {u"a|b", Key::Enter, Control, u"a|b"},
        {u"a|b", Key::Tab, None, u"a\t|b"},
        {u"a|b", Key::A, Control, u"^ab|"},
    };
    Feldprobe<TextBox> probe(300, 100);
    probe.Feld->SetAcceptsReturn(true);
    probe.Feld->SetAcceptsTab(true);
    for (auto& f : faelle) {
        probe.Setze(f.vorher);
        ASSERT_EQ(probe.Stand(), f.vorher);
        probe.Fenster->Taste(f.taste, f.mit);
        EXPECT_EQ(NachUtf8(probe.Stand()), NachUtf8(f.nachher)) << NachUtf8(f.vorher);
        EXPECT_EQ(probe.Feld->Text(), probe.Feld->Puffer().ToString());
    }
}

TEST(TextBox, BlaettertSeitenweise) {
    Feldprobe<TextBox> probe(300, 100);
    probe.Feld->SetAcceptsReturn(true);
    std::u16string text;
    for (int i = 0; i < 40; i++)
        text += u"Zeile\n";
    probe.Feld->SetText(text);
    probe.Feld->Select(3, 0);
    auto zeile = [&](Key taste) {
        probe.Fenster->Taste(taste);
        probe.Fenster->Bilder();
        EXPECT_EQ(probe.Feld->Puffer().Caret() % 6, 3) << "the caret stays in its column";
        return probe.Feld->Puffer().Caret() / 6;
    };
    const int32_t seite = zeile(Key::PageDown);
    EXPECT_GE(seite, 4);
    EXPECT_EQ(zeile(Key::PageDown), 2 * seite);
    EXPECT_EQ(zeile(Key::PageUp), seite);
    for (int i = 0; i < 3; i++)
        zeile(Key::PageUp);
    EXPECT_EQ(probe.Feld->Puffer().Caret(), 3);
}

TEST(TextBox, PfeileGehenWieDieZeileLaeuft) {
    Feldprobe<TextBox> probe;
    probe.Setze(u"|אבג");
    probe.Fenster->Taste(Key::Left);
    EXPECT_EQ(probe.Stand(), u"א|בג");
    probe.Fenster->Taste(Key::End);
    EXPECT_EQ(probe.Stand(), u"אבג|");
    probe.Fenster->Taste(Key::Right);
    EXPECT_EQ(probe.Stand(), u"אב|ג");
}

TEST(TextBox, TabWaehltWasDarinSteht) {
    auto eins = Neu<TextBox>(), zwei = Neu<TextBox>(), mehr = Neu<TextBox>();
    mehr->SetAcceptsReturn(true);
    auto stapel = Neu<Layout::StackPanel>();
    for (const auto& feld : {eins, zwei, mehr}) {
        feld->SetText(u"Text");
        stapel->FuegeHinzu(feld);
    }
    Hosts::Probefenster fenster(stapel, 200, 150);
    fenster->Bilder();
    eins->Focus();
    EXPECT_EQ(eins->SelectionLength(), 0);
    fenster->Taste(Key::Tab);
    EXPECT_EQ(zwei->SelectionLength(), 4);
    fenster->Taste(Key::Tab);
    EXPECT_TRUE(mehr->IsFocused());
    EXPECT_EQ(mehr->SelectionLength(), 0);
    fenster->Klicke(*zwei);
    EXPECT_EQ(zwei->SelectionLength(), 0);
}

TEST(TextBox, ZwischenablageUndRueckgaengig) {
    Feldprobe<TextBox> probe;
    auto& ablage = probe.Fenster->Ablagetext;
    probe.Setze(u"Gu^ten| Tag");
    probe.Fenster->Taste(Key::X, Control);
    EXPECT_EQ(ablage, u"ten");
    EXPECT_EQ(probe.Stand(), u"Gu| Tag");
    ablage = u"t\r\nund schlecht";
    probe.Fenster->Taste(Key::Insert, Shift);
    EXPECT_EQ(probe.Stand(), u"Gut| Tag");
    ablage = u"\nx"; // nothing is left of it in a field of one line
    EXPECT_FALSE(probe.Feld->Paste());

    probe.Fenster->Taste(Key::Z, Control);
    probe.Fenster->Taste(Key::Z, Control);
    EXPECT_EQ(probe.Stand(), u"Gu^ten| Tag");
    probe.Fenster->Taste(Key::Y, Control);
    probe.Fenster->Taste(Key::Z, Control | Shift);
    EXPECT_EQ(probe.Stand(), u"Gut| Tag");

    probe.Feld->SetIsReadOnly(true);
    probe.Fenster->Taste(Key::Z, Control);
    probe.Fenster->Taste(Key::Back);
    probe.Fenster->Tippe(u"x");
    EXPECT_EQ(probe.Stand(), u"Gut| Tag");
}

TEST(TextBox, ZeigerWaehltZeichenWorteUndZeilen) {
    Feldprobe<TextBox> probe(300, 100);
    probe.Feld->SetAcceptsReturn(true);
    probe.Setze(u"Guten Tag\nWelt|");
    const double y = 8;
    probe.Fenster->Klicke({32, y});
    EXPECT_EQ(probe.Stand(), u"Gut|en Tag\nWelt");
    probe.Fenster->Klicke({32, y});
    EXPECT_EQ(probe.Stand(), u"^Guten| Tag\nWelt");
    probe.Fenster->Klicke({32, y});
    EXPECT_EQ(probe.Stand(), u"^Guten Tag\n|Welt");
    probe.Fenster->Klicke({48, y}); // nearer to the space, but on the letter
    EXPECT_EQ(probe.Stand(), u"Guten| Tag\nWelt");
    probe.Fenster->Klicke({48, y});
    EXPECT_EQ(probe.Stand(), u"^Guten| Tag\nWelt");

    probe.Fenster->Klicke({48, y}, Eingabe::ZeigerTasten::Rechts); // a menu is for what is selected
    EXPECT_EQ(probe.Stand(), u"^Guten| Tag\nWelt");
    probe.Fenster->Klicke({72, y}, Eingabe::ZeigerTasten::Rechts); // or for where it opens
    EXPECT_EQ(probe.Stand(), u"Guten T|ag\nWelt");
    probe.Fenster->Taste(Key::A, Control);
    probe.Fenster->Klicke({100, y + 19}, Eingabe::ZeigerTasten::Rechts); // beside the end
    EXPECT_EQ(probe.Stand(), u"^Guten Tag\nWelt|");
    probe.Fenster->Taste(Key::Home, Control);
    probe.Fenster->Taste(Key::End, Shift);
    probe.Fenster->Klicke({100, y}, Eingabe::ZeigerTasten::Rechts); // or of a line
    EXPECT_EQ(probe.Stand(), u"^Guten Tag|\nWelt");

    probe.Fenster->Klicke({72, y});
    probe.Fenster->Druecke({72, y}); // the second press of a double click
    probe.Fenster->Bewege({12, y});
    EXPECT_EQ(probe.Stand(), u"|Guten Tag^\nWelt");
    probe.Fenster->Bewege({12, y + 19});
    EXPECT_EQ(probe.Stand(), u"Guten ^Tag\nWelt|");
    probe.Fenster->Lasse({12, y + 19});
    probe.Fenster->Bewege({100, y});
    EXPECT_EQ(probe.Stand(), u"Guten ^Tag\nWelt|");
}

TEST(TextBox, DasRadRolltAuchBeimZiehen) {
    Feldprobe<TextBox> probe(300, 100);
    probe.Feld->SetAcceptsReturn(true);
    probe.Feld->SetText(std::u16string(100, u'\n'));
    probe.Fenster->Druecke({20, 30});
    probe.Fenster->Bewege({20, 70});
    const int32_t vorher = probe.Feld->SelectionLength();
    probe.Fenster->Rolle({20, 70}, -4);
    for (int i = 0; i < 2; i++)
        probe.Fenster->Bild(probe.Fenster->Zeit() + 60);
    EXPECT_GE(probe.Feld->SelectionLength(), vorher + 8);
    probe.Fenster->Lasse({20, 70});
}

TEST(TextBox, DasCaretStehtWoGeschriebenWird) {
    Feldprobe<TextBox> probe(60, 20);
    auto stelle = [&] { // above the points there is nothing but the caret
        probe.Fenster->Bild();
        for (int x = 0; x < 60; x++)
            if (probe.Fenster->Farbe(x, 12).R < 128)
                return x / 10;
        return -1;
    };
    probe.Fenster->Tippe(u"....");
    EXPECT_EQ(stelle(), 4);
    probe.Fenster->Taste(Key::Left);
    EXPECT_EQ(stelle(), 3);
    probe.Fenster->Klicke({12, 8});
    EXPECT_EQ(stelle(), 1);
}

TEST(TextBox, TextFolgtDemPufferUndUmgekehrt) {
    Feldprobe<TextBox> probe;
    std::vector<std::u16string> gemeldet;
    probe.Feld->AddHandler(TextBoxBase::TextChangedEvent,
                           [&](UIElement&, RoutedEventArgs&) { gemeldet.push_back(probe.Feld->Text()); });
    probe.Fenster->Tippe(u"ab");
    probe.Feld->SetText(u"ab"); // nothing new
    probe.Feld->SetMaxLength(3);
    probe.Feld->SetText(u"abcdef");
    EXPECT_EQ(gemeldet, (std::vector<std::u16string>{u"a", u"ab", u"abc"}));
    EXPECT_EQ(probe.Feld->Text(), u"abc");
    EXPECT_EQ(probe.Stand(), u"|abc");

    // A handler that corrects what is typed leaves the caret where it is.
    probe.Feld->SetMaxLength(0);
    probe.Feld->Abonniere(TextBox::TextProperty, Rueckruf<>([&] {
                              probe.Feld->SetText(NachGross(std::u16string_view(probe.Feld->Text())));
                          }));
    probe.Fenster->Tippe(u"xy");
    EXPECT_EQ(probe.Stand(), u"XY|ABC");

    Feldprobe<TextBox> andere;
    andere.Feld->AddHandler(TextBoxBase::TextChangedEvent, [&](UIElement&, RoutedEventArgs&) {
        andere.Feld->SetText(NachGross(std::u16string_view(andere.Feld->Text())));
    });
    andere.Fenster->Tippe(u"abc");
    EXPECT_EQ(andere.Stand(), u"ABC|");
}

/// A long text is copied into Text only when somebody wants it.
TEST(TextBox, LangerTextWirdGelesenWieErIst) {
    const std::u16string lang(100'000, u'a');
    Feldprobe<TextBox> probe;
    TextBox& feld = *probe.Feld;
    const auto neu = [&] {
        feld.SetText(lang);
        probe.Fenster->Tippe(u"x");
    };
    neu();
    EXPECT_EQ(feld.Text(), u"x" + lang);
    neu();
    feld.SetText(lang); // what is stored still
    EXPECT_EQ(feld.Puffer().Text(), lang);
    neu();
    feld.ClearValue(TextBox::TextProperty);
    EXPECT_EQ(feld.Puffer().Laenge(), 0);
    neu();
    feld.SelectAll();
    probe.Fenster->Taste(Key::Back);
    EXPECT_EQ(feld.Text(), u"");

    neu();
    int rufe = 0;
    feld.Abonniere(TextBox::TextProperty, Rueckruf<>([&] { rufe++; }));
    EXPECT_EQ(rufe, 0) << "that was before";
    probe.Fenster->Tippe(u"y");
    EXPECT_EQ(rufe, 1);
}

/// Of a paragraph only the lines in view are drawn. They look as if each were a paragraph.
TEST(TextBox, LangerAbsatzZeigtSeineZeilen) {
    Feldprobe<TextBox> einer(300, 100), viele(300, 100);
    std::u16string text;
    for (int i = 0; i < 50; i++)
        text += i % 7 == 0 ? u"abcdefghi ABCDEFGHI abcdefghi " : u"ABCDEFGHI abcdefghi ijklmnopq ";
    for (auto* probe : {&einer, &viele}) {
        probe->Feld->SetAcceptsReturn(true);
        probe->Feld->SetTextWrapping(TextWrapping::Wrap);
        probe->Feld->SetText(text);
        for (size_t i = 29; i < text.size(); i += 30)
            text[i] = u'\n';
        probe->Feld->Select(5, 30 * 30);
        probe->Fenster->Bilder();
    }
    for (int y = 0; y < 100; y++)
        for (int x = 0; x < 280; x += 3)
            ASSERT_EQ(einer.Fenster->Farbe(x, y), viele.Fenster->Farbe(x, y)) << x << " " << y;
}

TEST(TextBox, VorlageFolgtLangemText) {
    Feldprobe<TextBox> probe;
    Ref<Layout::ScrollViewer> teil;
    probe.Feld->SetTemplate(ControlTemplate::Fuer<TextBox>([&](TextBox&, VorlagenKontext& kontext) {
        teil = kontext.Teil(u"PART_ContentHost", Neu<Layout::ScrollViewer>());
        kontext.Binde(*teil, FrameworkElement::MaxWidthProperty,
                      [](const TextBox& feld) { return double(feld.Text().size()); });
        return teil;
    }));
    probe.Feld->SetText(std::u16string(100'000, u'a'));
    probe.Fenster->Bilder();
    probe.Fenster->Tippe(u"xy");
    EXPECT_EQ(teil->MaxWidth(), 100'002);
}

TEST(TextBox, EnterLoestDieEingabeaktionAus) {
    Feldprobe<TextBox> probe;
    probe.Fenster->Taste(Key::Enter);
    EXPECT_EQ(probe.Fenster.Fokus(), probe.Feld.get());
    probe.Feld->SetEingabeaktion(Eingabe::Eingabeaktion::Fertig);
    probe.Fenster->Taste(Key::Enter);
    EXPECT_NE(probe.Fenster.Fokus(), probe.Feld.get());
}

// An input method puts a text together in place of the selection.
TEST(TextBox, Komposition) {
    Feldprobe<TextBox> probe;
    auto komponiere = [&](EingabeArt art, std::u16string_view text, int cursor = -1) {
        probe.Fenster.Bindung().EingabeVerwaltung().Verarbeite(
            EingabeEreignis::Komposition(art, text, cursor, 0));
    };
    probe.Setze(u"Gu^ten| Tag");
    probe.Feld->SetMaxLength(9);
    komponiere(EingabeArt::KompositionBeginn, u"");
    komponiere(EingabeArt::KompositionAenderung, u"にほ", 1);
    EXPECT_EQ(probe.Stand(), u"Guに|ほ Tag");
    komponiere(EingabeArt::KompositionEnde, u"日本");
    EXPECT_EQ(probe.Stand(), u"Gu日本| Tag");
    probe.Fenster->Taste(Key::Z, Control);
    EXPECT_EQ(probe.Stand(), u"Gu^ten| Tag") << "one step, without what was on the way";

    // Whatever else the user does takes the text as it is; a new text from outside drops it.
    komponiere(EingabeArt::KompositionAenderung, u"かな");
    probe.Fenster->Taste(Key::Home);
    EXPECT_EQ(probe.Stand(), u"|Guかな Tag");
    komponiere(EingabeArt::KompositionAenderung, u"x");
    int beendet = 0; // else the input method goes on with what it has
    probe.Fenster.Bindung().EingabeVerwaltung().TexteingabeGeaendert +=
        [&](const Eingabe::TexteingabeZustand& z) { beendet += !z.Aktiv; };
    probe.Feld->SetText(u"neu");
    EXPECT_EQ(beendet, 1);
    komponiere(EingabeArt::KompositionEnde, u"");
    EXPECT_EQ(probe.Stand(), u"|neu");

    komponiere(EingabeArt::KompositionAenderung, u"zu lang fuer das Feld");
    komponiere(EingabeArt::KompositionEnde, u"");
    EXPECT_EQ(probe.Stand(), u"|neu");
}

TEST(TextBox, ZeigtDasCaretUndSagtWoEsSteht) {
    Feldprobe<TextBox> probe(100, 30);
    probe.Fenster->Tippe(u"Guten Tag, liebe Welt");
    probe.Fenster->Bilder(3);
    const auto& eingabe = probe.Fenster->Texteingabe();
    EXPECT_TRUE(eingabe.Aktiv && eingabe.ImeErlaubt);
    EXPECT_GT(eingabe.Caret.X, 90);
    EXPECT_LE(eingabe.Caret.Right(), 100);
    probe.Fenster->Taste(Key::Home);
    probe.Fenster->Bilder(3);
    EXPECT_EQ(probe.Fenster->Texteingabe().Caret.X, 0);
    EXPECT_EQ(probe.Feld->ZeichenRechteck(2).X, 20 - 0.5);
}

TEST(TextBox, EineSeiteFolgtDemDerSchreibt) {
    auto feld = Neu<TextBox>();
    feld->SetAcceptsReturn(true);
    feld->SetText(u"1\n2\n3\n4\n5\n6\n7\n8");
    auto seite = Neu<Layout::ScrollViewer>();
    seite->SetContent(feld);
    const Hosts::Probefenster fenster(seite, 200, 60);
    fenster->Bilder();
    feld->Focus();
    feld->Select(15, 0);
    fenster->Bilder();
    EXPECT_EQ(seite->Offset().Y, 0) << "the program moves it, not the user";
    fenster->Taste(Key::Enter);
    fenster->Bilder();
    EXPECT_GE(seite->Offset().Y + 60, feld->ActualHeight() - 10);
    fenster->Taste(Key::Home, Control);
    fenster->Bilder();
    EXPECT_LT(seite->Offset().Y, 10);
}

TEST(TextBox, SiehtInHellUndDunkelNachSeinemZustandAus) {
    for (Theme* theme : {&Themes::Fluent::Hell(), &Themes::Fluent::Dunkel()}) {
        auto stapel = Neu<Layout::StackPanel>();
        stapel->SetTheme(theme);
        auto feld = [&]<typename T>(std::type_identity<T>, std::u16string_view text) {
            auto neues = Neu<T>();
            neues->SetMargin({10, 5, 10, 5});
            neues->SetPlaceholderText(u"Platzhalter");
            if constexpr (std::is_same_v<T, PasswordBox>)
                neues->SetPassword(text);
            else
                neues->SetText(std::u16string(text));
            stapel->FuegeHinzu(neues);
            return neues;
        };
        constexpr std::type_identity<TextBox> plain;
        feld(plain, u"");
        auto ueber = feld(plain, u"Unter dem Zeiger");
        auto fokus = feld(plain, u"Mit dem Fokus und einer Auswahl");
        feld(plain, u"Abgeschaltet")->SetIsEnabled(false);
        Bindung::Validation::Setze(*feld(plain, u"Mit einem Fehler"), u"Das ist keine Zahl.");
        feld(std::type_identity<PasswordBox>{}, u"geheim");
        auto mehr = feld(
            plain, u"Mehrere Zeilen, die umbrochen werden,\nund noch eine\nund noch eine\nund noch eine");
        mehr->SetTextWrapping(TextWrapping::Wrap);
        mehr->SetHeight(80);

        auto grund = Neu<Border>();
        grund->SetTheme(theme);
        grund->SetBackground(theme->Ressourcen->TryGet(Themes::Farben::FensterHintergrund).value());
        grund->SetChild(stapel);
        Hosts::Probefenster fenster(grund, 260, 352);
        fokus->Focus();
        fokus->Select(4, 9);
        fenster->Bewege(fenster->Mitte(*ueber));
        fenster->Bilder();
        fenster->BehalteBild(theme->Dunkel ? u"Textfelder dunkel" : u"Textfelder hell");

        const Point unten = fenster->Mitte(*fokus) + Point{0, 15};
        const auto akzent = theme->Ressourcen->TryGet(Themes::Farben::Akzent).value();
        EXPECT_EQ(fenster->Farbe(int(unten.X), int(unten.Y)), Als<Media::SolidColorBrush>(akzent)->Color());
    }
}

TEST(TextBox, WirdVorgelesen) {
    Feldprobe<TextBox> probe;
    probe.Fenster->Tippe(u"Guten Tag");
    probe.Feld->SetPlaceholderText(u"Name");
    probe.Feld->SetAcceptsReturn(true);
    EXPECT_EQ(probe.Fenster->Vorgelesen(),
              "Fenster\n  Eingabefeld = \"Guten Tag\" Fokussiert, Mehrzeilig, Editierbar [WertSetzen]\n");
}

} // namespace
} // namespace Tervan::UI::Controls
