#pragma once

namespace Tervan::Global::Terminal::Zeichenbreite {

/// How many columns a character takes: 0, 1 or 2. With `mehrdeutigBreit`, what East Asian fonts draw wide
/// counts as wide.
int Von(char32_t c, bool mehrdeutigBreit);

} // namespace Tervan::Global::Terminal::Zeichenbreite
