/*
 * Checks that a part outlives the whole it was cut from, and that big-endian reads give the right
 * numbers and stop at the end.
 */
#include "basis/speicher/Bytes.h"

#include "basis/fehler/Ausnahme.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Bytes, TeileHaltenDenSpeicher) {
    Bytes teil = Bytes({1, 2, 3, 4, 5}).Teil(1, 3);
    EXPECT_EQ(std::vector<uint8_t>(teil.begin(), teil.end()), (std::vector<uint8_t>{2, 3, 4}));
    EXPECT_EQ(teil.Teil(3, 0).size(), 0u);
    EXPECT_THROW(teil.Teil(2, 2), ArgumentOutOfRangeException);
    EXPECT_EQ(teil, teil.Teil(0, 3));
    // The same content in other memory is not equal.
    EXPECT_NE(teil, Bytes({2, 3, 4}));
}

TEST(Bytes, LesenIstGeprueft) {
    const uint8_t daten[] = {0xFF, 0xFE, 0x00, 0x01, 0x80};
    EXPECT_EQ(BigEndian::U16(daten, 0), 0xFFFE);
    EXPECT_EQ(BigEndian::S16(daten, 0), -2);
    EXPECT_EQ(BigEndian::U24(daten, 2), 0x000180u);
    // FE 00 01 80 is 0xFE000180, with the sign bit set: 33554048 below zero.
    EXPECT_EQ(BigEndian::S32(daten, 1), -33554048);
    EXPECT_THROW(BigEndian::U16(daten, 4), ArgumentOutOfRangeException);
    EXPECT_THROW(BigEndian::U8(daten, 5), ArgumentOutOfRangeException);
    // A huge offset must not wrap round to a valid one.
    EXPECT_THROW(BigEndian::U32(daten, static_cast<size_t>(-2)), ArgumentOutOfRangeException);
}

} // namespace Tervan
