#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Tervan::UI::Eingabe {

/// Empty folders with names of their own that travel with files dragged out of the
/// program: where one turns up, the files were dropped.
class Ziehordner {
public:
    /// The folder that holds them; nobody but the user can write there.
    static std::u16string Marken();
    /// By the path alone; the folder need not exist.
    static bool IstMarke(std::u16string_view pfad) { return Kennung(pfad).has_value(); }
    /// Its 32 hexadecimal digits in lower case.
    static std::optional<std::u16string> Kennung(std::u16string_view pfad);
};

} // namespace Tervan::UI::Eingabe
