/*
 * Turns the text of a key gesture into a key with modifiers and back. Reading splits at each plus
 * sign: the last part has to name a key, those before it modifiers, and one part that can't be
 * read gives no gesture at all. Writing uses one fixed order, so "shift+ctrl+s" comes back as
 * "Ctrl+Shift+S".
 */
#include "ui/core/eingabe/KeyGesture.h"

#include "basis/text/Tastenworte.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Eingabe {

namespace {

constexpr size_t MaxLaenge = 64;

template <typename T>
std::optional<T> Schlage(std::span<const Tastenworte::Wort> worte, std::u16string_view text) {
    const std::u16string_view name = Tastenworte::Name(worte, text);
    return name.empty() ? std::nullopt : LiesAufzaehlung<T>(name);
}

std::optional<Key> LiesTaste(std::u16string_view wort) {
    // "7" becomes D0 + 7, which needs D0 to D9 to follow each other in Key; Name makes the same
    // step backwards.
    if (wort.size() == 1 && wort[0] >= u'0' && wort[0] <= u'9')
        return Key(int(Key::D0) + wort[0] - u'0');
    if (auto taste = Schlage<Key>(Tastenworte::Tasten, wort))
        return taste;
    const auto taste = LiesAufzaehlung<Key>(wort);
    // A modifier can't be the key of a gesture. This relies on Key keeping the modifier keys
    // together from LeftShift to RWin.
    const bool nurModifikator = taste && *taste >= Key::LeftShift && *taste <= Key::RWin;
    return taste && *taste != Key::None && !nurModifikator ? taste : std::nullopt;
}

} // namespace

std::optional<KeyGesture> KeyGesture::TryParse(std::u16string_view text) {
    if (IstLeer(text) || text.size() > MaxLaenge)
        return std::nullopt;
    auto teile = Teile(text, u'+');
    const auto taste = LiesTaste(Trimme(teile.back()));
    teile.pop_back();
    auto modifikatoren = ModifierKeys::None;
    for (std::u16string_view teil : teile) {
        const auto modifikator = Schlage<ModifierKeys>(Tastenworte::Modifikatoren, Trimme(teil));
        // A modifier given twice spoils the gesture, also under two names: "Strg+Ctrl+S" is
        // refused.
        if (!modifikator || Hat(modifikatoren, *modifikator))
            return std::nullopt;
        modifikatoren |= *modifikator;
    }
    return taste ? std::optional(KeyGesture{*taste, modifikatoren}) : std::nullopt;
}

std::u16string KeyGesture::Name(Eingabe::Key taste) {
    if (taste >= Eingabe::Key::D0 && taste <= Eingabe::Key::D9)
        return std::u16string(1, char16_t(u'0' + int(taste) - int(Eingabe::Key::D0)));
    return AufzaehlungsText(taste);
}

std::u16string KeyGesture::ToString() const {
    std::u16string text;
    constexpr std::pair<std::u16string_view, ModifierKeys> Folge[] = {{u"Ctrl+", ModifierKeys::Control},
                                                                      {u"Win+", ModifierKeys::Windows},
                                                                      {u"Alt+", ModifierKeys::Alt},
                                                                      {u"Shift+", ModifierKeys::Shift}};
    for (const auto& modifikator : Folge)
        if (Hat(Modifiers, modifikator.second))
            text += modifikator.first;
    return text + Name(Key);
}

} // namespace Tervan::UI::Eingabe
