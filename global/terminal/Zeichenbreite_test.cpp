/*
 * Checks the column widths of single characters, often at the edge of a range, with ambiguous ones
 * counted first as narrow and then as wide.
 */
#include "global/terminal/Zeichenbreite.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Terminal {

TEST(Zeichenbreite, Spalten) {
    struct {
        char32_t zeichen;
        int breite, mehrdeutig;
    } faelle[] = {
        {0x1F, 0, 0},    {0x7E, 1, 1},    {0x7F, 0, 0},     {0x9F, 0, 0},   {0xA0, 1, 1},   {0xAD, 1, 1},
        {0x301, 0, 0},   {0x200B, 0, 0},  {0x200D, 0, 0},   {0x1160, 0, 0}, {0x4E00, 2, 2}, {0x303E, 2, 2},
        {0x303F, 1, 1},  {0x1F600, 2, 2}, {0x3B1, 1, 2},    {0x2010, 1, 2}, {0x2670, 1, 1}, {0xD800, 0, 0},
        {0x3FFFD, 2, 2}, {0x3FFFE, 1, 1}, {0x110000, 0, 0},
    };
    // U+03B1 must give 1 and then 2, while U+4E00 gives 2 both times.
    for (auto& f : faelle) {
        EXPECT_EQ(Zeichenbreite::Von(f.zeichen, false), f.breite) << std::hex << uint32_t(f.zeichen);
        EXPECT_EQ(Zeichenbreite::Von(f.zeichen, true), f.mehrdeutig) << std::hex << uint32_t(f.zeichen);
    }
}

} // namespace Tervan::Global::Terminal
