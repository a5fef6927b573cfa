#pragma once

#include <string>
#include <string_view>

namespace Tervan {

/// A name from elsewhere, such as that of a file, as it may stand in a sentence for people: on one line, with
/// "�" for what controls a text or turns it around, and "…" in place of the middle of a long one.
std::u16string Anzeigename(std::u16string_view name, size_t hoechstens = 60);
/// The same for a line of its own in a question, which ends nowhere within the name.
std::u16string Namenszeile(std::u16string_view name);

} // namespace Tervan
