/*
 * Checks the translation in both directions and the comparison of URIs. Tables pair each URI with
 * its path or with nothing, and paths made from raw bytes have to survive the way through Von and
 * back through Pfad.
 */
#include "basis/dateien/Dateiuri.h"

#include "basis/dateien/Pfad.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Dateiuri, PfadOderNichts) {
    // The long entry has 8 + 2041 = 2049 characters, one more than allowed. "%2F" and "%3A" show
    // that the checks see the decoded text: the first hides a second root and is refused, the
    // second completes the drive "c:".
    struct {
        std::u16string uri;
        std::optional<std::u16string> pfad;
    } faelle[] = {
        {u"file:///home/x", u"/home/x"},
        {u"file:/home/x", u"/home/x"},
        {u"file:///home/./%C3%A4%20b//%F0%9F%98%80%25.txt?x=1#y", u"/home/ä b/\U0001F600%.txt"},
        {u"file:///a%4%zzb%C3%41", Pfad::VonSystem("/a%4%zzb\xC3"
                                                   "A")},
        {u"file:///../../a", u"/a"},
        {u"file:///", u"/"},
        {u"file:///C:/Users/a/../b/x.txt", u"C:\\Users\\b\\x.txt"},
        {u"FILE:///c:/", u"C:\\"},
        {u"file:///c:", u"C:\\"},
        {u"file:///c%3A/a%20b.txt", u"C:\\a b.txt"},
        {u"file:///c:/a.txt:stream", std::nullopt},
        {u"file:///home/10:30/x%3Ay", u"/home/10:30/x:y"},
        {u"file://localhost/a", u"/a"},
        {u"file:///c:a.txt", std::nullopt},
        {u"file:////server/share/a", std::nullopt},
        {u"file:///%2Fserver/share", std::nullopt},
        {u"file://server/share/a.txt", std::nullopt},
        {u"file:///a%00b", std::nullopt},
        {u"file:///" + std::u16string(2041, u'a'), std::nullopt},
        {u"http:///a", std::nullopt},
        {u"", std::nullopt},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Dateiuri::Pfad(f.uri), f.pfad);
}

TEST(Dateiuri, PfadeKommenZurueck) {
    EXPECT_EQ(Dateiuri::Von(u"/home/ich/Mein Ordner/ä%#?.c++"),
              u"file:///home/ich/Mein%20Ordner/%C3%A4%25%23%3F.c++");
    // The last path holds a Latin-1 byte and a cut emoji, neither of them valid UTF-8.
    for (const std::string_view bytes :
         {"/home/10:30/Mein Ordner/ä%20#?\\&\U0001F600[1].c++", "/", "/\xE4hre\xF0\x9F.txt"}) {
        const std::u16string pfad = Pfad::VonSystem(bytes);
        EXPECT_EQ(Dateiuri::Pfad(Dateiuri::Von(pfad)), pfad);
    }
}

TEST(Dateiuri, GrossUndKleinZaehlenNurAufLaufwerkenNicht) {
    EXPECT_TRUE(Dateiuri::Gleich(u"file:///c:/A.txt", u"file:///C:/a.TXT"));
    // An encoded space equals a plain one, and "x/.." cancels out.
    EXPECT_TRUE(Dateiuri::Gleich(u"file:///a%20b", u"file:///x/../a b"));
    EXPECT_FALSE(Dateiuri::Gleich(u"file:///Makefile", u"file:///makefile"));
    // What is no file URI equals nothing but the identical text.
    EXPECT_FALSE(Dateiuri::Gleich(u"file:///a", u"untitled:a"));
    EXPECT_TRUE(Dateiuri::Gleich(u"untitled:a", u"untitled:a"));
}

} // namespace Tervan
