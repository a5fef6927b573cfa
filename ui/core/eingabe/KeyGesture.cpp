#include "ui/core/eingabe/KeyGesture.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Eingabe {

namespace {

constexpr size_t MaxLaenge = 64;

template <typename T>
struct Wort {
    std::u16string_view Text;
    T Wert;
};

constexpr Wort<ModifierKeys> Modifikatoren[] = {
    {u"ctrl", ModifierKeys::Control},    {u"strg", ModifierKeys::Control},
    {u"control", ModifierKeys::Control}, {u"command", ModifierKeys::Control},
    {u"cmd", ModifierKeys::Control},     {u"primary", ModifierKeys::Control},
    {u"⌘", ModifierKeys::Control},       {u"alt", ModifierKeys::Alt},
    {u"option", ModifierKeys::Alt},      {u"⌥", ModifierKeys::Alt},
    {u"shift", ModifierKeys::Shift},     {u"umschalt", ModifierKeys::Shift},
    {u"maj", ModifierKeys::Shift},       {u"maiusc", ModifierKeys::Shift},
    {u"⇧", ModifierKeys::Shift},         {u"win", ModifierKeys::Windows},
    {u"windows", ModifierKeys::Windows}, {u"meta", ModifierKeys::Windows},
    {u"super", ModifierKeys::Windows},   {u"⌃", ModifierKeys::Windows},
};

constexpr Wort<Key> Tastennamen[] = {
    {u"del", Key::Delete},     {u"entf", Key::Delete},     {u"ins", Key::Insert},
    {u"einfg", Key::Insert},   {u"esc", Key::Escape},      {u"rück", Key::Back},
    {u"backspace", Key::Back}, {u"pgup", Key::PageUp},     {u"bildauf", Key::PageUp},
    {u"pgdn", Key::PageDown},  {u"bildab", Key::PageDown}, {u"return", Key::Enter},
    {u"eingabe", Key::Enter},  {u"leertaste", Key::Space}, {u"plus", Key::OemPlus},
    {u"minus", Key::OemMinus},
};

template <typename T, size_t N>
std::optional<T> Schlage(const Wort<T> (&woerter)[N], std::u16string_view text) {
    const std::u16string klein = NachKlein(text);
    for (const auto& wort : woerter)
        if (wort.Text == klein)
            return wort.Wert;
    return std::nullopt;
}

std::optional<Key> LiesTaste(std::u16string_view wort) {
    if (wort.size() == 1 && wort[0] >= u'0' && wort[0] <= u'9')
        return Key(int(Key::D0) + wort[0] - u'0');
    if (auto taste = Schlage(Tastennamen, wort))
        return taste;
    const auto taste = LiesAufzaehlung<Key>(wort);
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
        const auto modifikator = Schlage(Modifikatoren, Trimme(teil));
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
    constexpr Wort<ModifierKeys> Folge[] = {{u"Ctrl+", ModifierKeys::Control},
                                            {u"Win+", ModifierKeys::Windows},
                                            {u"Alt+", ModifierKeys::Alt},
                                            {u"Shift+", ModifierKeys::Shift}};
    for (const auto& modifikator : Folge)
        if (Hat(Modifiers, modifikator.Wert))
            text += modifikator.Text;
    return text + Name(Key);
}

} // namespace Tervan::UI::Eingabe
