/*
 * Checks how key gestures are read from text, and which binding gets a key when nested elements
 * both have one for it. The second test sends keys through a real EingabeVerwaltung to the focused
 * inner element and collects a letter from each command that runs.
 */
#include "ui/core/eingabe/InputBinding.h"

#include "basis/text/Text.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Eingabe {
namespace {

TEST(KeyGesture, LiestVieleSchreibweisen) {
    struct {
        std::u16string_view Text;
        std::u16string_view Geste; // empty: refused
    } const faelle[] = {
        {u"ctrl + shift + s", u"Ctrl+Shift+S"},
        {u"Strg+Umschalt+S", u"Ctrl+Shift+S"},
        {u"⌘+⇧+S", u"Ctrl+Shift+S"},
        {u"⌃+A", u"Win+A"},
        {u"alt+win+strg+f4", u"Ctrl+Win+Alt+F4"},
        {u"Ctrl+0", u"Ctrl+0"},
        {u"Alt+Plus", u"Alt+OemPlus"},
        {u"Entf", u"Delete"},
        {u"a", u"A"},
        {u"Ctrl+Ctrl+A", u""},
        {u"Ctrl+Strg+A", u""},
        {u"Ctrl+", u""},
        {u"Foo+A", u""},
        {u"Ctrl+LeftCtrl", u""},
        {u"Ctrl+12", u""},
        {u"None", u""},
        {u" ", u""},
    };
    // What is accepted has to come out in one fixed spelling, with the modifiers in a fixed order,
    // and reading that again must give the same gesture.
    for (const auto& fall : faelle) {
        const auto geste = KeyGesture::TryParse(fall.Text);
        EXPECT_EQ(geste ? geste->ToString() : u"", fall.Geste) << NachUtf8(fall.Text);
        if (geste) {
            EXPECT_EQ(KeyGesture::TryParse(geste->ToString()), geste);
        }
    }
    // 65 characters are refused, even though most of them are blanks.
    EXPECT_FALSE(KeyGesture::TryParse(std::u16string(64, u' ') + u"A"));
}

class Ding : public FrameworkElement {
    TERVAN_KLASSE(Ding, FrameworkElement, u"Test")
};

TEST(InputBinding, DieInnersteBindungDieKannLaeuft) {
    auto aussen = Neu<Ding>(), innen = Neu<Ding>();
    aussen->AddVisualChild(innen);
    auto fenster = Neu<Fensterwurzel>(*aussen);
    EingabeVerwaltung eingabe(*fenster);
    innen->SetFocusable(true);
    innen->Focus();
    std::u16string spur;
    bool darf = true;
    auto druecke = [&](ModifierKeys modifikatoren) {
        eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::S, modifikatoren, false, 0));
        return std::exchange(spur, u"");
    };
    // Each command writes its letter and then presses Ctrl+S again from within. The limit of five
    // letters ends this if a running command were started again after all.
    auto befehl = [&](char16_t zeichen, std::function<bool()> bedingung = nullptr) {
        return Neu<Befehle::RelayCommand>(
            [&, zeichen] {
                spur += zeichen;
                if (spur.size() < 5)
                    eingabe.Verarbeite(EingabeEreignis::Taste(true, Key::S, ModifierKeys::Control, false, 0));
            },
            std::move(bedingung));
    };
    const auto speichern = *KeyGesture::TryParse(u"Strg+S");
    aussen->InputBindings().Add(Neu<KeyBinding>(speichern, befehl(u'a')));
    innen->InputBindings().Add(Neu<KeyBinding>(speichern, befehl(u'i', [&] { return darf; })));
    // A running command is not started again: the key that it presses goes on to the outer one.
    EXPECT_EQ(druecke(ModifierKeys::Control), u"ia");
    // Now the inner command refuses, so the key passes straight to the outer one.
    darf = false;
    EXPECT_EQ(druecke(ModifierKeys::Control), u"a");
    // Modifiers must match exactly: an extra Shift makes it another gesture, for which neither
    // element has a binding.
    EXPECT_EQ(druecke(ModifierKeys::Control | ModifierKeys::Shift), u"");
}

} // namespace
} // namespace Tervan::UI::Eingabe
