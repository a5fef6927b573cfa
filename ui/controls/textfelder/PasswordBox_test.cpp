/*
 * Checks that a secret leaves the field neither through display, clipboard, words or undo, nor by
 * lingering in memory. For the latter a computed sequence is typed, and the test then searches the
 * writable memory of its own process through `/proc`, once while the field lives and once after it
 * is gone.
 */
#include "ui/controls/textfelder/PasswordBox.h"

#include "ui/controls/textfelder/Feldprobe.h"

#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

TEST(PasswordBox, ZeigtUndKopiertNichts) {
    Feldprobe<PasswordBox> probe;
    probe.Fenster->Tippe(u"geheimes Wort");
    EXPECT_EQ(probe.Fenster->Vorgelesen(), "Fenster\n  Kennwortfeld Fokussiert [WertSetzen]\n");
    EXPECT_TRUE(probe.Fenster->Texteingabe().Kennwort);
    probe.Fenster->Ablagetext = u"vorher";
    probe.Fenster->Taste(Key::A, Control);
    probe.Fenster->Taste(Key::C, Control);
    probe.Fenster->Taste(Key::X, Control);
    EXPECT_EQ(probe.Fenster->Ablagetext, u"vorher");
    // Right puts the caret at the end and Left before the last t. Control+Back then takes
    // everything in front of the caret, the space being no boundary, and undo does not bring it
    // back.
    probe.Fenster->Taste(Key::Right);
    probe.Fenster->Taste(Key::Left);
    probe.Fenster->Taste(Key::Back, Control); // there are no words to be guessed
    EXPECT_EQ(probe.Stand(), u"|t");
    probe.Fenster->Taste(Key::Z, Control);
    EXPECT_EQ(probe.Stand(), u"|t");

    probe.Feld->SetPasswordChar(u'*');
    EXPECT_THROW(probe.Feld->SetPasswordChar(u'\a'), ArgumentException);
    EXPECT_THROW(probe.Feld->SetPasswordChar(char16_t(0xD800)), ArgumentException);
}

/// The secret, which the test itself never holds. It is longer than the processor's registers, of which
/// copies lie on the stack.
constexpr size_t Laenge = 50;
// Computed anew for each character, so that no array with the sequence lies in memory. The
// remainder is 0 to 57, which gives characters from A to z: 0 yields A, 1 yields K, 2 yields c.
char16_t Geheimes(size_t i) { return char16_t(u'A' + (i * i * 7 + i * 3) % 58); }

bool Steht(std::u16string_view text) {
    // The bound keeps all 50 units within the text, so the inner loop needs no check of its own.
    for (size_t i = 0; i + Laenge <= text.size(); i++) {
        size_t gleiche = 0;
        while (gleiche < Laenge && text[i + gleiche] == Geheimes(gleiche))
            gleiche++;
        if (gleiche == Laenge)
            return true;
    }
    return false;
}

/// Whether it stands anywhere in the process's memory.
bool ImSpeicher() {
    std::ifstream karte("/proc/self/maps");
    const int speicher = open("/proc/self/mem", O_RDONLY);
    std::u16string seite(1 << 19, u'\0');
    bool gefunden = false;
    for (std::string zeile; std::getline(karte, zeile) && !gefunden;) {
        unsigned long von, bis;
        // Looks at mappings that can be read and written, and passes over those above 2 GiB.
        if (zeile.find(" rw") == zeile.npos || std::sscanf(zeile.c_str(), "%lx-%lx", &von, &bis) != 2 ||
            bis - von > (1ul << 31))
            continue;
        // Each step is 100 bytes shorter than the buffer of 1 MiB, so a sequence that crosses the
        // edge of one piece lies whole in the next. The step is even, which keeps the UTF-16 units
        // aligned.
        for (; von < bis && !gefunden; von += seite.size() * 2 - 2 * Laenge) {
            // In this file the offset is the address. A piece that cannot be read counts as not
            // found.
            const ssize_t gelesen =
                pread(speicher, seite.data(), std::min<size_t>(bis - von, seite.size() * 2), off_t(von));
            gefunden = gelesen > 0 && Steht({seite.data(), size_t(gelesen) / 2});
        }
    }
    close(speicher);
    Wische(seite); // it has held a copy
    return gefunden;
}

TEST(PasswordBox, HinterlaesstNichts) {
    {
        Feldprobe<PasswordBox> probe;
        // Types the sequence 20 times, character by character, so that copies left behind while
        // the text grows would be found later.
        for (size_t i = 0; i < 20 * Laenge; i++) {
            const char16_t zeichen = Geheimes(i % Laenge);
            probe.Fenster->Tippe({&zeichen, 1});
        }
        probe.Fenster->Taste(Key::Home);
        // Takes out exactly one sequence, so what remains is 19 whole ones.
        for (size_t i = 0; i < Laenge; i++)
            probe.Fenster->Taste(Key::Delete);
        EXPECT_EQ(probe.Feld->Password().size(), 19 * Laenge);
        // Shows that the search finds the sequence while it is there; without this the last check
        // could pass for a search that reads nothing.
        EXPECT_TRUE(ImSpeicher());
    }
    EXPECT_FALSE(ImSpeicher());
}

} // namespace
} // namespace Tervan::UI::Controls
