/*
 * Runs arrays of lengths on both sides of the 2 MB limit through zeroing, filling and moving, and
 * checks that impossible lengths are refused. With four bytes each, 1 << 19 elements are exactly 2
 * MB.
 */
#include "basis/speicher/Feld.h"

#include "basis/fehler/Ausnahme.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Feld, KleinUndGross) {
    // Around the length from which on memory comes in large pages.
    for (size_t anzahl :
         {size_t{0}, size_t{1}, size_t{(1 << 19) - 1}, size_t{1 << 19}, size_t{(1 << 20) + 1}}) {
        auto feld = Feld<int32_t>::Nullen(anzahl);
        EXPECT_EQ(feld.size(), anzahl);
        EXPECT_TRUE(std::all_of(feld.begin(), feld.end(), [](int32_t i) { return i == 0; }));
        std::fill(feld.begin(), feld.end(), 7);

        Feld<int32_t> anderes = std::move(feld);
        EXPECT_TRUE(feld.empty());
        EXPECT_TRUE(std::all_of(anderes.begin(), anderes.end(), [](int32_t i) { return i == 7; }));
        // Gives the emptied array memory again, so that the next move brings a small block where
        // `anderes` held the long one.
        feld = Feld<int32_t>(3);
        anderes = std::move(feld);
        EXPECT_EQ(anderes.size(), 3u);
    }
    EXPECT_THROW(Feld<int32_t>(SIZE_MAX / 2), OutOfMemoryException);
    // 2^52 bytes pass the overflow check; here it is the system that refuses.
    EXPECT_THROW(Feld<int32_t>(size_t{1} << 50), OutOfMemoryException);
}

} // namespace Tervan
