/*
 * Works out which dictionaries a document reaches through the Source references in its tree.
 * References and dictionary paths are brought into one normal form, so that they can be compared
 * as plain strings. Waehle puts the document's references in a queue, looks them up among the
 * known dictionaries and appends the references of those it takes, until the queue is read or the
 * limit is reached.
 */
#include "larix/dokument/Abhaengigkeiten.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

#include <deque>
#include <map>
#include <unordered_map>

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxWoerterbuecher = 64;

void SammleVerweise(const LxKnoten& knoten, std::u16string_view datei,
                    std::vector<std::u16string>& verweise) {
    if (knoten.Ns == MarkupNamensraum && knoten.Name == u"ResourceDictionary") {
        for (const LxAttribut& attribut : knoten.Attribute) {
            if (!attribut.Ns.empty() || attribut.Name != u"Source")
                continue;
            if (auto pfad = Abhaengigkeiten::Aufloesen(datei, attribut.Wert))
                verweise.push_back(std::move(*pfad));
        }
    }
    for (const LxKnoten& kind : knoten.Kinder)
        SammleVerweise(kind, datei, verweise);
}

/// Whether nothing in the path asks for another form. Most paths are so.
bool IstNormal(std::u16string_view pfad) {
    char16_t vorher = 0;
    for (char16_t c : pfad) {
        if (c == u'\\' || (vorher == u'/' && (c == u'/' || c == u'.')))
            return false;
        vorher = c;
    }
    return vorher != u'/' && !pfad.starts_with(u'.');
}

} // namespace

std::u16string Abhaengigkeiten::Normalisiere(std::u16string_view pfad) {
    if (IstNormal(pfad))
        return std::u16string(pfad);
    std::u16string mitSchraegstrichen(pfad);
    std::replace(mitSchraegstrichen.begin(), mitSchraegstrichen.end(), u'\\', u'/');

    std::vector<std::u16string_view> behalten;
    for (std::u16string_view teil : Teile(mitSchraegstrichen, u'/')) {
        if (teil.empty() || teil == u".")
            continue;
        // A ".." removes the name before it and stays where there is none: "a/../../../b" loses
        // "a" to the first and keeps the other two.
        if (teil == u".." && !behalten.empty() && behalten.back() != u"..")
            behalten.pop_back();
        else
            behalten.push_back(teil);
    }

    // Splitting leaves empty parts in front that the loop drops, so leading slashes are counted
    // here: two for a server, else one or none.
    size_t schraegstriche = mitSchraegstrichen.starts_with(u"//") ? 2 : mitSchraegstrichen.starts_with(u'/');
    std::u16string ergebnis(schraegstriche, u'/');
    for (size_t i = 0; i < behalten.size(); i++)
        ergebnis.append(i > 0, u'/').append(behalten[i]);
    return ergebnis;
}

std::optional<std::u16string> Abhaengigkeiten::Aufloesen(std::u16string_view vonDatei,
                                                         std::u16string_view quelle) {
    quelle = Trimme(quelle);
    // A colon means a drive or a scheme, a leading slash a rooted path; neither is relative to the
    // file.
    if (quelle.empty() || quelle.find(u':') != quelle.npos || quelle[0] == u'/' || quelle[0] == u'\\')
        return std::nullopt;
    std::u16string pfad = Normalisiere(vonDatei);
    pfad.resize(pfad.rfind(u'/') + 1); // nothing is left without a slash
    return Normalisiere(pfad.append(quelle));
}

Eingabe Abhaengigkeiten::Waehle(const Dokument& dokument, const EquatableArray<Woerterbuch>& woerterbuecher) {
    std::vector<std::u16string> schlange;
    if (dokument.Wurzel)
        SammleVerweise(*dokument.Wurzel, dokument.Pfad, schlange);
    if (schlange.empty())
        return {.Dokument = dokument};

    std::unordered_map<std::u16string_view, const Woerterbuch*> bekannt(woerterbuecher.size());
    // The keys of bekannt are views, so normalised paths need an owner that doesn't move them. A
    // deque leaves its strings in place as it grows; a vector would move them, and views of short
    // ones would dangle.
    std::deque<std::u16string> normalisierte;
    for (const Woerterbuch& woerterbuch : woerterbuecher) {
        std::u16string_view pfad = woerterbuch.Pfad;
        if (!IstNormal(pfad))
            pfad = normalisierte.emplace_back(Normalisiere(pfad));
        bekannt[pfad] = &woerterbuch;
    }

    // Sorted by path, so that the order of the references doesn't decide the order of the result.
    std::map<std::u16string_view, const Woerterbuch*> gewaehlt;
    size_t gelesen = 0;
    // The queue grows while it is read, hence an index instead of an iterator.
    for (; gelesen < schlange.size() && gewaehlt.size() < MaxWoerterbuecher; gelesen++) {
        auto fund = bekannt.find(schlange[gelesen]);
        if (fund == bekannt.end()) // the translator tells of another spelling
            fund = std::find_if(bekannt.begin(), bekannt.end(), [&](const auto& b) {
                return Gleich(b.first, schlange[gelesen], GrossKlein::Egal);
            });
        // A dictionary that is already taken isn't followed again, which ends cycles.
        if (fund == bekannt.end() || !gewaehlt.emplace(fund->first, fund->second).second)
            continue;
        const auto& quellen = fund->second->Quellen;
        schlange.insert(schlange.end(), quellen.begin(), quellen.end());
    }
    // References left unread count only if they name a known dictionary that wasn't taken; repeats
    // and unknown files cut nothing off.
    bool abgeschnitten =
        std::any_of(schlange.begin() + gelesen, schlange.end(), [&](const std::u16string& pfad) {
            return bekannt.contains(pfad) && !gewaehlt.contains(pfad);
        });

    std::vector<Woerterbuch> auswahl;
    for (const auto& [pfad, woerterbuch] : gewaehlt)
        auswahl.push_back(*woerterbuch);
    return {dokument, std::move(auswahl), abgeschnitten};
}

} // namespace Tervan::UI::Larix
