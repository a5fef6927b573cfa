#pragma once

#include "basis/text/Text.h"

#include <algorithm>
#include <span>

/// Words for keys in texts such as "Strg+Entf", beside the keys' own names.
namespace Tervan::Tastenworte {

using Wort =
    std::pair<std::u16string_view, std::u16string_view>; // in lower case, and the name that it stands for

inline constexpr Wort Modifikatoren[] = {
    {u"ctrl", u"Control"},    {u"strg", u"Control"},    {u"control", u"Control"}, {u"command", u"Control"},
    {u"cmd", u"Control"},     {u"primary", u"Control"}, {u"⌘", u"Control"},       {u"alt", u"Alt"},
    {u"option", u"Alt"},      {u"⌥", u"Alt"},           {u"shift", u"Shift"},     {u"umschalt", u"Shift"},
    {u"maj", u"Shift"},       {u"maiusc", u"Shift"},    {u"⇧", u"Shift"},         {u"win", u"Windows"},
    {u"windows", u"Windows"}, {u"meta", u"Windows"},    {u"super", u"Windows"},   {u"⌃", u"Windows"},
};

inline constexpr Wort Tasten[] = {
    {u"del", u"Delete"},     {u"entf", u"Delete"},     {u"ins", u"Insert"},      {u"einfg", u"Insert"},
    {u"esc", u"Escape"},     {u"rück", u"Back"},       {u"backspace", u"Back"},  {u"pgup", u"PageUp"},
    {u"bildauf", u"PageUp"}, {u"pgdn", u"PageDown"},   {u"bildab", u"PageDown"}, {u"return", u"Enter"},
    {u"eingabe", u"Enter"},  {u"leertaste", u"Space"}, {u"plus", u"OemPlus"},    {u"minus", u"OemMinus"},
};

/// Empty for words that aren't among them.
inline std::u16string_view Name(std::span<const Wort> worte, std::u16string_view text) {
    const auto wort = std::ranges::find(worte, NachKlein(text), &Wort::first);
    return wort == worte.end() ? std::u16string_view() : wort->second;
}

} // namespace Tervan::Tastenworte
