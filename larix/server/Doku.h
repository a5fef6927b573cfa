#pragma once

#include <string>
#include <string_view>

namespace Tervan::UI::Larix::Sprachserver {

/// Documentation comments of C# as Markdown: summary, result and remarks.
class Doku {
public:
    static std::u16string Markdown(std::u16string_view xml);

    static std::u16string Maskiere(std::u16string_view text);
    /// A text between as many backticks as it takes.
    static std::u16string Code(std::u16string_view text);
    static std::u16string Zaun(std::u16string_view text, size_t mindestens);
    /// "Button.Content" of "P:Tervan.UI.Controls.Button.Content"
    static std::u16string KurzerName(std::u16string_view cref);
};

} // namespace Tervan::UI::Larix::Sprachserver
