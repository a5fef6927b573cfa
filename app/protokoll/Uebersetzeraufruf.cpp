/*
 * Turns a command line into the few facts about a C or C++ compiler call that matter for reading
 * its sources. Zerlege cuts the line into words and marks the border between commands with empty
 * ones; Von looks for the first compiler among such words and reads on to the next border. It
 * sorts the words behind the compiler by lists of known names into switches, warnings and sources,
 * and drops without a message what none of them knows.
 */
#include "app/protokoll/Uebersetzeraufruf.h"

#include "basis/dateien/Pfad.h"

#include <algorithm>
#include <set>

namespace Tervan::Studio {

namespace {

using Namen = std::set<std::u16string_view>;

/// What ends a command: no word can be empty or hold a NUL. Who reads it would see a shorter one, and take
/// the next for its value.
bool IstEnde(std::u16string_view wort) { return wort.empty() || wort.find(u'\0') != wort.npos; }

/// "/usr/bin/x86_64-linux-gnu-gcc-12", but not "@x-gcc": that is a file with more switches, there too.
bool IstUebersetzer(std::u16string_view wort) {
    // For "x86_64-linux-gnu-gcc-12" the last character that is neither digit nor dot is the hyphen
    // before 12, so "-12" is cut off. What follows the last remaining hyphen is "gcc". A name
    // without a hyphen is looked up whole, because npos + 1 is 0.
    static const Namen Bekannte = {u"cc", u"c++", u"gcc", u"g++", u"clang", u"clang++"};
    std::u16string_view name = Pfad::Name(wort);
    if (const size_t version = name.find_last_not_of(u"0123456789.");
        version != name.npos && name[version] == u'-')
        name = name.substr(0, version);
    return !name.starts_with(u'@') && !IstEnde(wort) && Bekannte.contains(name.substr(name.rfind(u'-') + 1));
}

// Switches whose value is the next word. The match is exact: "-Iinc" carries its value itself and
// is left to IstHarmlos.
bool HatWert(std::u16string_view wort) {
    static const Namen Schalter = {u"-D",         u"-U",        u"-I",       u"-isystem", u"-iquote",
                                   u"-idirafter", u"-isysroot", u"-include", u"-imacros"};
    return Schalter.contains(wort);
}

/// Whole names, or what stands in front of a value: others begin the same way, as "-fmodules-cache-path=".
bool IstHarmlos(std::u16string_view wort) {
    static const Namen Ganze = {u"-ansi",
                                u"-pthread",
                                u"-m32",
                                u"-m64",
                                u"-nostdinc",
                                u"-nostdinc++",
                                u"-ffreestanding",
                                u"-fno-exceptions",
                                u"-fno-rtti",
                                u"-fms-extensions",
                                u"-fshort-enums",
                                u"-fsigned-char",
                                u"-funsigned-char",
                                u"-fchar8_t",
                                u"-fno-char8_t",
                                u"-fopenmp",
                                u"-fPIC",
                                u"-fPIE",
                                u"-xc",
                                u"-xc++",
                                u"-xc-header",
                                u"-xc++-header",
                                u"-msse3",
                                u"-mssse3",
                                u"-msse4",
                                u"-msse4.1",
                                u"-msse4.2",
                                u"-mavx",
                                u"-mavx2",
                                u"-mavx512f",
                                u"-mfma",
                                u"-mf16c",
                                u"-mbmi",
                                u"-mbmi2",
                                u"-mpopcnt",
                                u"-maes",
                                u"-mpclmul",
                                u"-mthumb",
                                u"-fno-operator-names",
                                u"-fcoroutines",
                                u"-fcoroutines-ts",
                                u"-fblocks",
                                u"-fgnu89-inline",
                                u"-fno-builtin"};
    // These count only with "=" and a value: "-march=native" is looked up as "-march", while a
    // bare "-march" is not accepted.
    static const Namen VorWert = {u"-std",  u"-stdlib", u"--sysroot",   u"--target", u"-march",
                                  u"-mcpu", u"-mabi",   u"-mfloat-abi", u"-mfpu"};
    if (wort.starts_with(u"--target=") && wort.find(u'/') != wort.npos) // a file with more switches
        return false;
    // A bare "-D", "-U" or "-I" does not get here from Von, which has already taken it together
    // with its value.
    return wort.starts_with(u"-D") || wort.starts_with(u"-U") || wort.starts_with(u"-I") ||
           Ganze.contains(wort) ||
           (wort.find(u'=') != wort.npos && VorWert.contains(wort.substr(0, wort.find(u'='))));
}

/// With a comma it is for the linker or another program.
bool IstWarnung(std::u16string_view wort) {
    // "-Wall" is a warning, "-Wl,-rpath" is not.
    return (wort.starts_with(u"-W") && wort.find(u',') == wort.npos) || wort == u"-pedantic" || wort == u"-w";
}

} // namespace

bool Uebersetzeraufruf::IstQuelle(std::u16string_view wort) {
    static const Namen Endungen = {u".c", u".cc", u".cpp", u".cxx"};
    // The hyphen is tested first, since a switch can end like a source too.
    return !wort.starts_with(u'-') && Endungen.contains(Pfad::Endung(wort));
}

// From "ccache", "/usr/bin/g++", "-I", "inc", "-O2", "-o", "a.o", "a.cpp" come the compiler "g++",
// the switches "-I" and "inc", and the source "a.cpp".
Uebersetzeraufruf Uebersetzeraufruf::Von(std::span<const std::u16string> worte) {
    Uebersetzeraufruf aufruf;
    // Skips whatever stands in front, borders included, so in "cd build && gcc a.c" the second
    // command is found. Without a compiler all fields stay empty.
    const auto anfang = std::ranges::find_if(worte, IstUebersetzer);
    if (anfang == worte.end())
        return aufruf;
    aufruf.Uebersetzer = Pfad::Name(*anfang);
    // The next empty word ends the call, so the words of a following command are not taken for
    // arguments.
    const std::span rest(anfang + 1, std::find_if(anfang + 1, worte.end(), IstEnde));
    for (size_t i = 0; i < rest.size(); i++) {
        const std::u16string& wort = rest[i];
        // "-o" is not in HatWert because it is not to be kept, but its value must be consumed
        // here. Otherwise the output "a.c" of "-o a.c" would count as a source.
        const bool hatWert = HatWert(wort) || wort == u"-o";
        // From here on rest[i] is the value, while `wort` still refers to the switch. A switch at
        // the very end has no value and is dropped.
        if (hatWert && ++i == rest.size())
            break;
        // For a word without a separate value rest[i] is the word itself, so this one test covers
        // both cases.
        if (wort == u"-o" || rest[i].starts_with(u'@')) // that is a file with more switches, also as a value
            continue;
        // In "-I -Wall" both words are dropped.
        if (hatWert && rest[i].starts_with(u'-')) // would be a switch for whoever counts otherwise
            continue;
        // Switch and value are stored as two neighbouring entries, so the order of Schalter
        // matters. The test for "++23" has to come before IstHarmlos, which would accept
        // "-std=c++23" unchanged; here it becomes "-std=c++2b".
        if (hatWert)
            aufruf.Schalter.insert(aufruf.Schalter.end(), {wort, rest[i]});
        else if (wort.starts_with(u"-std=") && wort.ends_with(u"++23")) // as clangd has called it for years
            aufruf.Schalter.push_back(wort.substr(0, wort.size() - 1) + u"b");
        else if (IstHarmlos(wort))
            aufruf.Schalter.push_back(wort);
        else if (IstWarnung(wort))
            aufruf.Warnungen.push_back(wort);
        else if (IstQuelle(wort))
            aufruf.Quellen.push_back(wort);
    }
    return aufruf;
}

Uebersetzeraufruf::Worte Uebersetzeraufruf::Zerlege(std::u16string_view zeile) {
    constexpr std::u16string_view Trenner = u";|&()<>";
    // There is at least one word from the start, so back() is valid throughout; an empty line
    // gives one empty word.
    Worte worte(1);
    char16_t anfuehrung = 0;
    for (size_t i = 0; i < zeile.size(); i++) {
        const char16_t c = zeile[i];
        // Between backticks everything is skipped, backslashes and other quotes too, up to the
        // next backtick.
        if (anfuehrung == u'`') {
            anfuehrung = c == u'`' ? 0 : anfuehrung;
        } else if (c == anfuehrung) {
            anfuehrung = 0;
        } else if (c == u'\\' && anfuehrung != u'\'' && i + 1 < zeile.size()) {
            worte.back() += zeile[++i];
        } else if (anfuehrung == 0 && (c == u'"' || c == u'\'' || c == u'`')) {
            // A quote does not begin a new word: -DA="b c" becomes the one word "-DA=b c".
            anfuehrung = c;
        } else if (anfuehrung == 0 && (c == u' ' || c == u'\t' || Trenner.find(c) != Trenner.npos)) {
            // Several blanks in a row open one new word. A separator adds another, which leaves
            // the empty one as the border: "a;b" gives "a", "", "b". With "&&" there are two empty
            // words, which is the same to Von, as it stops at the first.
            if (!worte.back().empty())
                worte.emplace_back();
            if (c != u' ' && c != u'\t')
                worte.emplace_back();
        } else {
            worte.back() += c;
        }
    }
    return worte;
}

} // namespace Tervan::Studio
