/*
 * Matches paths against wildcard patterns and lists the files that fit. Finde splits a pattern
 * into a fixed folder and a rest, has Lies collect the files below that folder on first use, and
 * holds each one against the rest with Passt. Passt goes folder by folder and leaves single names
 * to PasstName. Listing and filtering both count into one Aufwand, which throws when the sum grows
 * too large.
 */
#include "plattform/dotnet/Dateimuster.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "plattform/dotnet/Projektwerte.h"

#include <algorithm>

namespace Tervan::Dotnet {

namespace {

/// One name against one part of a pattern, in time that grows with the product of their lengths.
bool PasstName(std::u16string_view muster, std::u16string_view name) {
    size_t m = 0, n = 0, stern = muster.npos, ab = 0;
    while (n < name.size()) {
        if (m < muster.size() && (muster[m] == u'?' || (muster[m] == name[n] && muster[m] != u'*'))) {
            m++, n++;
        } else if (m < muster.size() && muster[m] == u'*') {
            stern = m++;
            ab = n;
        } else if (stern != muster.npos) {
            // After a mismatch the last star takes one more character: "a*b" on "abcb" first
            // matches the early b, then goes back until the star covers "bc".
            m = stern + 1;
            n = ++ab;
        } else {
            return false;
        }
    }
    return muster.find_first_not_of(u'*', m) == muster.npos;
}

std::u16string_view NimmTeil(std::u16string_view& pfad) {
    const size_t ende = std::min(pfad.find(u'/'), pfad.size());
    const std::u16string_view teil = pfad.substr(0, ende);
    // The last part has no slash behind it, and remove_prefix must not go past the end.
    pfad.remove_prefix(std::min(ende + 1, pfad.size()));
    return teil;
}

} // namespace

std::u16string MitSchraegstrichen(std::u16string_view pfad) {
    std::u16string text(pfad);
    std::replace(text.begin(), text.end(), u'\\', u'/');
    return text;
}

bool Passt(std::u16string_view muster, std::u16string_view pfad) {
    // Where the last "**" stands: like a star among characters, it may take one more folder whenever the rest
    // doesn't fit.
    std::u16string_view nachStern, abStern;
    bool hatStern = false;
    while (true) {
        std::u16string_view m = muster, p = pfad;
        const std::u16string_view teil = NimmTeil(m);
        if (teil == u"**") {
            if (m.empty())
                return true;
            hatStern = true;
            nachStern = muster = m;
            abStern = pfad;
            continue;
        }
        const std::u16string_view name = NimmTeil(p);
        // Pattern and path must end together, so "*.cs" doesn't fit "a/b.cs".
        if (!pfad.empty() && !muster.empty() && m.empty() == p.empty() && PasstName(teil, name)) {
            if (m.empty())
                return true;
            muster = m, pfad = p;
            continue;
        }
        if (!hatStern || abStern.find(u'/') == abStern.npos)
            return false;
        NimmTeil(abStern);
        muster = nachStern, pfad = abStern;
    }
}

void Aufwand::Zaehle(size_t schritte) {
    constexpr size_t Meiste = 60'000'000;
    // Without the cap, one huge count could wrap the sum around to a small one.
    summe_ += std::min(schritte, Meiste);
    if (summe_ > Meiste)
        throw Unmoeglich(u"Das Projekt auszuwerten dauert zu lange.");
}

void Dateisuche::Lies(const std::u16string& ordner, std::vector<std::u16string>& dateien) {
    constexpr size_t JeEintrag = 50;
    std::vector<Ordnereintrag> eintraege;
    try {
        eintraege = LiesOrdner(ordner);
    } catch (const Ausnahme&) {
        return;
    }
    aufwand_.Zaehle(JeEintrag * eintraege.size());
    // Linked folders aren't entered, since one could lead back up and never end.
    for (Ordnereintrag& e : eintraege)
        if (!e.istOrdner)
            dateien.push_back(std::move(e.pfad));
        else if (!e.istVerweis)
            Lies(e.pfad, dateien);
}

std::vector<std::u16string> Dateisuche::Finde(std::u16string_view ordner, std::u16string_view muster) {
    const size_t platzhalter = muster.find_first_of(u"*?");
    if (platzhalter == muster.npos)
        return {Pfad::Voll(Pfad::Verbinde(ordner, muster))};
    const size_t fest = muster.rfind(u'/', platzhalter) + 1; // 0 where no folder stands in front
    const std::u16string wurzel = std::u16string(
        Pfad::OhneEndtrenner(Pfad::Voll(Pfad::Verbinde(ordner, fest ? muster.substr(0, fest) : u"."))));
    const auto [gelesene, neu] = gelesene_.try_emplace(wurzel);
    if (neu)
        Lies(wurzel, gelesene->second);
    aufwand_.Zaehle(gelesene->second.size());
    std::vector<std::u16string> gefundene;
    // The separator behind the folder is skipped too, except at "/", which already ends in it.
    for (const std::u16string& datei : gelesene->second)
        if (Passt(muster.substr(fest), std::u16string_view(datei).substr(wurzel.size() + (wurzel != u"/"))))
            gefundene.push_back(datei);
    return gefundene;
}

} // namespace Tervan::Dotnet
