/*
 * Runs each C# source in the "auszug" folder of the test data through parser, compilation and
 * Auszug, and compares the lines with the text file beside it. Both sides are sets, so order and
 * repetition do not count. Each differing line is reported on its own, as missing or as too much.
 */
#include "plattform/csharp/Auszug.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"

#include <algorithm>
#include <gtest/gtest.h>

// Sources with everything that is awkward in C#, and beside them what a compiler made of them.

namespace Tervan::CSharp {

namespace {

std::u16string Lies(std::u16string_view pfad) {
    Bytes bytes = LiesDatei(pfad, 1 << 20);
    std::string_view text = AlsZeichen(bytes);
    if (!text.starts_with("\xFF\xFE"))
        return VonUtf8(text);
    // One unit fewer than the bytes hold, for the mark in front.
    std::u16string aus(text.size() / 2 - 1, u'\0');
    std::memcpy(aus.data(), text.data() + 2, aus.size() * 2);
    return aus;
}

} // namespace

TEST(Auszug, WieVomUebersetzer) {
    std::vector<Ref<MetadataReference>> verweise;
    for (const char16_t* name : {u"mscorlib.dll", u"System.dll"})
        verweise.push_back(MetadataReference::CreateFromFile(u"/usr/lib/mono/4.5/" + std::u16string(name)));
    // The cases need both libraries, so a machine without them stops here.
    ASSERT_TRUE(verweise[0] && verweise[1]);
    int faelle = 0;
    for (const Ordnereintrag& datei : LiesOrdner(VonUtf8(Testdaten) + u"auszug")) {
        if (!datei.pfad.ends_with(u".cs"))
            continue;
        Ref<SyntaxTree> baum = SyntaxTree::ParseText(Lies(datei.pfad));
        EXPECT_EQ(
            std::ranges::count(baum->GetDiagnostics(), DiagnosticSeverity::Error, &Diagnostic::Severity), 0);
        std::set<std::u16string> ist = Auszug(Compilation::Create(u"A", {baum}, verweise)->Assembly()), soll;
        // Cutting two characters leaves the dot: "a.cs" becomes "a." and then "a.txt".
        std::u16string text = Lies(datei.pfad.substr(0, datei.pfad.size() - 2) + u"txt");
        for (std::u16string_view zeile : Teile(text, u'\n'))
            if (!zeile.empty())
                soll.emplace(zeile);
        std::vector<std::u16string> anders;
        // Needs sorted ranges, which the sets are.
        std::ranges::set_symmetric_difference(ist, soll, std::back_inserter(anders));
        for (const std::u16string& zeile : anders)
            ADD_FAILURE() << NachUtf8(datei.pfad) << (soll.contains(zeile) ? ": missing " : ": too much ")
                          << NachUtf8(zeile);
        faelle++;
    }
    // Keeps the test from passing when the folder is empty or only partly there.
    EXPECT_GE(faelle, 16);
}

} // namespace Tervan::CSharp
