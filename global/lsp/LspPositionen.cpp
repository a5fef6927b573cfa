/*
 * Turns offsets in a text into lines and columns and back, both counted from 0, columns in
 * char16_t units. Index and PositionVon walk the text from its start and use ZeilenEnde to keep a
 * column from running into the line break.
 */
#include "global/lsp/LspPositionen.h"

namespace Tervan::Global::Lsp::LspPositionen {

size_t ZeilenEnde(std::u16string_view text, size_t ab) {
    return std::min(text.find_first_of(u"\r\n", ab), text.size());
}

size_t Index(std::u16string_view text, Position position) {
    size_t start = 0;
    for (int32_t zeile = 0; zeile < position.Line; zeile++) {
        size_t ende = ZeilenEnde(text, start);
        if (ende == text.size())
            return ende;
        start = ende + (text.substr(ende).starts_with(u"\r\n") ? 2 : 1);
    }
    if (position.Line < 0 || position.Character < 0)
        return start;
    return std::min(start + static_cast<size_t>(position.Character), ZeilenEnde(text, start));
}

Position PositionVon(std::u16string_view text, size_t index) {
    index = std::min(index, text.size());
    int32_t zeile = 0;
    size_t start = 0;
    for (size_t i = 0; i < index; i++)
        if (text[i] == '\n' || (text[i] == '\r' && !text.substr(i + 1).starts_with(u'\n'))) {
            zeile++;
            start = i + 1;
        }
    // Between CR and LF the line has not changed yet, so the column stops before the CR: in
    // u"ab\r\ncd" index 3 gives {0, 2}.
    return {zeile, static_cast<int32_t>(std::min(index, ZeilenEnde(text, start)) - start)};
}

Range Bereich(std::u16string_view text, size_t start, size_t ende) {
    return {PositionVon(text, start), PositionVon(text, ende)};
}

} // namespace Tervan::Global::Lsp::LspPositionen
