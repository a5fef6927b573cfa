/*
 * Checks each Ausgang at its border: a target that fits, one byte too many or too few, cut input
 * and input that is no such data. The zlib data are packed here first, the Brotli data are given
 * as bytes.
 */
#include "global/kompression/Kompression.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Kompression {

TEST(Zlib, HinUndZurueck) {
    std::vector<uint8_t> daten(100'000);
    // Runs of 100 equal bytes, starting over at 0 after 25,600, so that packing below half the
    // size is certain.
    for (size_t i = 0; i < daten.size(); i++)
        daten[i] = static_cast<uint8_t>(i / 100);
    auto gepackt = Zlib::Deflate(daten);
    EXPECT_LT(gepackt.size(), daten.size() / 2);

    std::vector<uint8_t> ziel(daten.size());
    EXPECT_EQ(Zlib::Inflate(gepackt, ziel), Ausgang::Ganz);
    EXPECT_EQ(ziel, daten);
    EXPECT_EQ(Zlib::Inflate(gepackt, std::span(ziel).first(10)), Ausgang::Ganz);
    // One byte more than the data hold, so the stream ends properly but the target isn't full.
    ziel.push_back(0);
    EXPECT_EQ(Zlib::Inflate(gepackt, ziel), Ausgang::ZuKurz);
    EXPECT_EQ(Zlib::Inflate(std::span(gepackt).first(gepackt.size() / 2), ziel), Ausgang::ZuKurz);
    // Breaks the zlib header, so inflate refuses the data before it unpacks anything.
    gepackt[0] = 0;
    EXPECT_EQ(Zlib::Inflate(gepackt, ziel), Ausgang::Beschaedigt);
}

TEST(Brotli, WaechstNurBisZurGrenze) {
    // 1000 letters "a".
    const uint8_t gepackt[] = {0x1B, 0xE7, 0x03, 0xF8, 0x25, 0xC2, 0xA2, 0xB1, 0x40, 0x20, 0x34};
    std::vector<uint8_t> ziel;
    EXPECT_EQ(Brotli::Decompress(gepackt, 1000, ziel), Ausgang::Ganz);
    EXPECT_EQ(ziel, std::vector<uint8_t>(1000, 'a'));
    // Asks for one byte less than the data hold; at 1000 the same bytes were Ganz.
    EXPECT_EQ(Brotli::Decompress(gepackt, 999, ziel), Ausgang::ZuGross);
    EXPECT_EQ(Brotli::Decompress(std::span(gepackt).first(5), 1000, ziel), Ausgang::ZuKurz);
    const uint8_t unsinn[] = {0xFF, 0xFF, 0xFF, 0xFF};
    EXPECT_EQ(Brotli::Decompress(unsinn, 1000, ziel), Ausgang::Beschaedigt);
}

} // namespace Tervan::Global::Kompression
