/*
 * Checks the character tables at chosen points and the cutting of text into script runs. The table
 * samples include code points beyond Unicode's last one, which must give a default. The run
 * samples cover neutral text, brackets and unassigned characters, and a very long row of brackets.
 */
#include "global/text/ScriptItemizer.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Text {

TEST(Zeichendaten, Stichproben) {
    using enum BidiClass;
    // 0x110000 and ~0u are no characters, yet the lookup has to answer L for them instead of
    // reading past its table.
    const std::pair<uint32_t, BidiClass> richtungen[] = {
        {0, BN},     {9, S},      {0x0A, B},    {0x20, WS},     {0x378, L},    {0x590, R}, {0x660, AN},
        {0x6F0, EN}, {0x2029, B}, {0xFDD0, BN}, {0x10FFFF, BN}, {0x110000, L}, {~0u, L},   {0x8A0, AL},
    };
    for (auto [zeichen, klasse] : richtungen)
        EXPECT_EQ(BidiClassTable::Of(zeichen), klasse) << std::hex << zeichen;

    const std::pair<char32_t, Script> schriften[] = {
        {0x41, Script::Latin},         {0x300, Script::Inherited}, {0x640, Script::Common},
        {0x378, Script::Unknown},      {0x10940, Script::Sidetic}, {0x11DB0, Script::Tolong_Siki},
        {0x16EA0, Script::Beria_Erfe}, {0x1E6C0, Script::Tai_Yo},  {0x110000, Script::Unknown},
    };
    for (auto [zeichen, schrift] : schriften)
        EXPECT_EQ(ScriptTable::Of(zeichen), schrift) << std::hex << uint32_t(zeichen);
    // Pins the numbers behind the names, so that a script inserted in the middle of the
    // enumeration is noticed.
    EXPECT_EQ(int(Script::Common), 26);
    EXPECT_EQ(int(Script::Zanabazar_Square), 174);

    const std::pair<char32_t, JoiningType> verbindungen[] = {
        {0x621, JoiningType::NonJoining},   {0x622, JoiningType::RightJoining},
        {0x628, JoiningType::DualJoining},  {0x200D, JoiningType::JoinCausing},
        {0xA872, JoiningType::LeftJoining}, {0xAD, JoiningType::Transparent},
    };
    for (auto [zeichen, art] : verbindungen)
        EXPECT_EQ(JoiningTypeTable::Of(zeichen), art) << std::hex << uint32_t(zeichen);

    // Two numbers share one value, the second from bit 6 upwards: 0x93F packs 16 and 1 into 16 +
    // 64 = 80.
    const std::pair<char32_t, int> indisch[] = {
        {0x915, 1},   {0x93F, 16 | 1 << 6}, {0x94D, 17 | 4 << 6}, {0x25CC, 3},
        {0x200C, 34}, {0x200D, 35},         {0x16D7A, 0},
    };
    for (auto [zeichen, wert] : indisch)
        EXPECT_EQ(IndicCategory::Raw(zeichen), wert) << std::hex << uint32_t(zeichen);

    EXPECT_EQ(Spiegelbild(U'('), U')');
    EXPECT_EQ(Spiegelbild(0x298D), char32_t{0x2990});
    // A character without a mirror image comes back unchanged.
    EXPECT_EQ(Spiegelbild(U'a'), U'a');
}

TEST(ScriptItemizer, Laeufe) {
    using enum Script;
    struct Fall {
        std::u32string_view Text;
        std::vector<ScriptRun> Laeufe;
    };
    // In "a(β)c" the closing bracket takes the Latin of its opening partner. That ends the Greek
    // run after one character, and "c" joins the bracket in the run at 3. In "a]β" there is no
    // partner, so the bracket stays with the "a" before it.
    const Fall faelle[] = {
        {U"", {}},
        {U"1, 2", {{0, 4, Common}}},
        {U"\u0301\u0301", {{0, 2, Common}}},
        {U"«ab αβ»", {{0, 4, Latin}, {4, 3, Greek}}},
        {U"a(β)c", {{0, 2, Latin}, {2, 1, Greek}, {3, 2, Latin}}},
        {U"(a β)", {{0, 3, Latin}, {3, 1, Greek}, {4, 1, Common}}},
        {U"a]β", {{0, 2, Latin}, {2, 1, Greek}}},
        {U"a\u0378", {{0, 1, Latin}, {1, 1, Unknown}}},
    };
    for (auto& fall : faelle)
        EXPECT_EQ(ScriptItemizer::Itemize(fall.Text), fall.Laeufe) << fall.Laeufe.size();
    // No bracket here finds its partner. As at most 64 open ones are kept, the search takes about
    // 200,000 * 64 steps instead of 200,000 * 200,000.
    EXPECT_EQ(ScriptItemizer::Itemize(std::u32string(200'000, U'(') + std::u32string(200'000, U']')).size(),
              1u);
}

} // namespace Tervan::Global::Text
