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

/// The secret, as it never stands in the test itself.
constexpr char16_t Schleier = 0x5A5A;
constexpr char16_t Verschleiert[] = {u'K' ^ Schleier, u'o' ^ Schleier, u'r' ^ Schleier, u'a' ^ Schleier,
                                     u'l' ^ Schleier, u'l' ^ Schleier, u'e' ^ Schleier, u'7' ^ Schleier};

bool Steht(std::u16string_view text, size_t laenge) {
    const auto gleich = [](char16_t a, char16_t b) { return a == (b ^ Schleier); };
    return std::search(text.begin(), text.end(), Verschleiert, Verschleiert + laenge, gleich) != text.end();
}

/// Whether so much of it stands anywhere in the process's memory.
bool ImSpeicher(size_t laenge) {
    std::ifstream karte("/proc/self/maps");
    const int speicher = open("/proc/self/mem", O_RDONLY);
    std::u16string seite(1 << 19, u'\0');
    bool gefunden = false;
    for (std::string zeile; std::getline(karte, zeile) && !gefunden;) {
        unsigned long von, bis;
        if (zeile.find(" rw") == zeile.npos || std::sscanf(zeile.c_str(), "%lx-%lx", &von, &bis) != 2 ||
            bis - von > (1ul << 31))
            continue;
        for (; von < bis && !gefunden; von += seite.size() * 2 - 64) {
            const ssize_t gelesen =
                pread(speicher, seite.data(), std::min<size_t>(bis - von, seite.size() * 2), off_t(von));
            gefunden = gelesen > 0 && Steht({seite.data(), size_t(gelesen) / 2}, laenge);
        }
    }
    close(speicher);
    Wische(seite); // it has held a copy
    return gefunden;
}

TEST(PasswordBox, HinterlaesstNichts) {
    {
        Feldprobe<PasswordBox> probe;
        for (int lauf = 0; lauf < 20; lauf++)
            for (char16_t c : Verschleiert) {
                const char16_t zeichen = c ^ Schleier;
                probe.Fenster->Tippe({&zeichen, 1});
            }
        probe.Fenster->Taste(Key::Home);
        for (int i = 0; i < 8; i++)
            probe.Fenster->Taste(Key::Delete);
        EXPECT_EQ(probe.Feld->Password().size(), 19 * 8u);
        EXPECT_TRUE(ImSpeicher(8));
    }
    EXPECT_FALSE(ImSpeicher(4));
}

} // namespace
} // namespace Tervan::UI::Controls
