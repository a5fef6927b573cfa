#include "app/kern/Baubefehle.h"

#include "app/protokoll/Baudaten.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"

#include <set>

namespace Tervan::Studio {

namespace {

using Worte = std::vector<std::u16string>;

/// The words of the commands in a line, as a shell would take them; an empty one between two commands. What
/// is to be replaced by the output of others is left out.
Worte Zerlege(std::u16string_view zeile) {
    constexpr std::u16string_view Trenner = u";|&()<>";
    Worte worte(1);
    char16_t anfuehrung = 0;
    for (size_t i = 0; i < zeile.size(); i++) {
        const char16_t c = zeile[i];
        if (anfuehrung == u'`') {
            anfuehrung = c == u'`' ? 0 : anfuehrung;
        } else if (c == anfuehrung) {
            anfuehrung = 0;
        } else if (c == u'\\' && anfuehrung != u'\'' && i + 1 < zeile.size()) {
            worte.back() += zeile[++i];
        } else if (anfuehrung == 0 && (c == u'"' || c == u'\'' || c == u'`')) {
            anfuehrung = c;
        } else if (anfuehrung == 0 && (c == u' ' || c == u'\t' || Trenner.find(c) != Trenner.npos)) {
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

/// "/usr/bin/x86_64-linux-gnu-gcc-12"
bool IstUebersetzer(std::u16string_view wort) {
    static const std::set<std::u16string_view> Namen = {u"cc", u"c++", u"gcc", u"g++", u"clang", u"clang++"};
    std::u16string_view name = Pfad::Name(wort);
    if (const size_t version = name.find_last_not_of(u"0123456789.");
        version != name.npos && name[version] == u'-')
        name = name.substr(0, version);
    return Namen.contains(name.substr(name.rfind(u'-') + 1));
}

bool IstQuelle(std::u16string_view wort) {
    static const std::set<std::u16string_view> Endungen = {u".c", u".cc", u".cpp", u".cxx"};
    return !wort.starts_with(u'-') && Endungen.contains(Pfad::Endung(wort));
}

/// What a language server has to know to see the same text. The others could be harmful there.
struct Aufruf {
    Baudaten::Schalter Schalter;
    Worte Quellen;

    void Nimm(std::span<const std::u16string> worte) {
        static const std::set<std::u16string_view> MitWert = {
            u"-D", u"-U", u"-I", u"-isystem", u"-iquote", u"-idirafter", u"-include", u"-imacros"};
        for (size_t i = 0; i < worte.size() && !worte[i].empty(); i++) {
            const std::u16string& wort = worte[i];
            if (MitWert.contains(wort) && i + 1 < worte.size())
                Schalter.insert(Schalter.end(), {wort, worte[++i]});
            else if (wort == u"-o")
                i++;
            else if (wort.starts_with(u"-D") || wort.starts_with(u"-U") || wort.starts_with(u"-I") ||
                     wort.starts_with(u"-std=") || wort == u"-ansi" || wort == u"-pthread")
                Schalter.push_back(wort);
            else if (IstQuelle(wort))
                Quellen.push_back(wort);
        }
    }
};

} // namespace

void Baubefehle::Lies(std::u16string_view zeile, const Makeordner& ordner) {
    constexpr size_t MaxZeile = 65'536, MaxQuellen = 20'000;
    if (zeile.size() > MaxZeile || zeile.find(u".c") == zeile.npos || eintraege_.size() > MaxQuellen)
        return;
    const Worte worte = Zerlege(zeile);
    const auto uebersetzer = std::ranges::find_if(worte, IstUebersetzer);
    if (uebersetzer == worte.end())
        return;
    Aufruf aufruf;
    aufruf.Nimm({uebersetzer + 1, worte.end()});
    for (const std::u16string& quelle : aufruf.Quellen)
        for (const std::u16string& einer : ordner.Alle()) {
            std::u16string pfad = Pfad::Voll(Pfad::Verbinde(einer, quelle));
            if (ArtVon(pfad) != Dateiart::Datei)
                continue;
            eintraege_.insert_or_assign(pfad, Baudaten::Gebaut(einer, pfad, aufruf.Schalter));
            break;
        }
}

Json::Liste Baubefehle::Eintraege() const {
    Json::Liste alle;
    for (const auto& [quelle, eintrag] : eintraege_)
        alle.push_back(eintrag);
    return alle;
}

} // namespace Tervan::Studio
