/*
 * Keeps the path of the one open folder, works out where settings, host and extensions lie, and
 * searches a folder for files that match event patterns. The search turns each usable pattern into
 * one anchored expression, then walks the tree breadth first and tests every file against the
 * patterns still open. A pattern leaves that list with its first match, so the walk can stop as
 * soon as the list is empty. The search keeps nothing between calls and doesn't depend on which
 * folder is open.
 */
#include "app/kern/Arbeitsbereich.h"

#include "app/protokoll/Aufgaben.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

#include <deque>

namespace Tervan::Studio {

void Arbeitsbereich::Oeffne(std::u16string_view ordner) {
    std::u16string neu = ordner.empty() ? u"" : Pfad::Voll(ordner);
    // Both sides are full paths, so another spelling of the open folder, such as "x/../y" for "y",
    // raises no event.
    if (neu == ordner_)
        return;
    // Set before the event is raised, so that handlers who ask for the folder get the new one.
    ordner_ = std::move(neu);
    Geaendert();
}

std::u16string Arbeitsbereich::Startordner() const {
    return std::u16string(Pfad::OhneEndtrenner(ordner_.empty() ? Heimordner() : ordner_)) + u"/";
}

std::u16string Arbeitsbereich::Einstellungsdatei() const {
    return ordner_.empty() ? u"" : Pfad::Verbinde(ordner_, u".tstudio/einstellungen.json");
}

std::u16string StudioOrdner::Konfiguration() {
    return Pfad::Verbinde(Konfigurationsordner(), u"Tervan.Studio");
}

std::u16string StudioOrdner::Host() { return Pfad::Verbinde(Programmordner(), u"host/Tervan.Studio.Host"); }

std::vector<std::u16string> StudioOrdner::Erweiterungen() {
    return {Pfad::Verbinde(Programmordner(), u"erweiterungen"),
            Pfad::Verbinde(Konfiguration(), u"erweiterungen")};
}

// Which files there are ------------------------------------------------------------

namespace {

// The root has depth 0. Folders at depth 4 are still read, but their subfolders are not.
constexpr int32_t MaxEintraege = 10'000, MaxTiefe = 4;
constexpr std::u16string_view Uebergangen[] = {u"bin", u"obj", u"node_modules", u".git"};

struct Muster {
    std::u16string ereignis;
    Ausdruck ausdruck;
    bool mitOrdnern;
};

std::u16string AlsAusdruck(std::u16string_view glob) {
    std::u16string text = u"^";
    for (size_t i = 0; i < glob.size(); i++) {
        std::u16string_view rest = glob.substr(i);
        if (rest.starts_with(u"**/")) {
            text += u"(?:.*/)?";
            i += 2;
        } else if (rest.starts_with(u"**")) {
            text += u".*";
            i++;
        } else if (rest[0] == u'*' || rest[0] == u'?') {
            text += rest[0] == u'*' ? u"[^/]*" : u"[^/]";
        } else {
            if (rest[0] == u'.')
                text += u'\\';
            text += rest[0];
        }
    }
    return text + u"$";
}

std::vector<Muster> LiesMuster(const std::vector<std::u16string>& ereignisse) {
    std::vector<Muster> liste;
    for (const std::u16string& e : ereignisse) {
        if (!AufgabenGrenzen::IstArbeitsbereichMuster(e) ||
            std::ranges::find(liste, e, &Muster::ereignis) != liste.end())
            continue;
        std::u16string_view glob = std::u16string_view(e).substr(AufgabenGrenzen::Arbeitsbereich.size());
        // A pattern that gives no valid expression is dropped without a word, like duplicates and
        // events of other kinds above.
        if (auto ausdruck = Ausdruck::Baue(AlsAusdruck(glob), {.GrossKleinEgal = true, .Linear = true}))
            liste.push_back({e, *ausdruck, glob.find(u'/') != glob.npos});
    }
    return liste;
}

std::vector<Ordnereintrag> LiesOrdnerWennMoeglich(const std::u16string& pfad) {
    try {
        return LiesOrdner(pfad);
    } catch (const Ausnahme&) {
        // A folder that can't be read counts as empty, so the search goes on with the others.
        return {};
    }
}

} // namespace

std::vector<std::u16string> FindeArbeitsbereichsereignisse(std::u16string_view ordner,
                                                           const std::vector<std::u16string>& ereignisse) {
    std::vector<std::u16string> gefunden;
    std::vector<Muster> offen = LiesMuster(ereignisse);
    if (ordner.empty() || ArtVon(ordner) != Dateiart::Ordner)
        return gefunden;

    struct Besuch {
        std::u16string pfad, relativ; // relative ones end in "/"
        int32_t tiefe;
    };
    int32_t gesehen = 0;
    for (std::deque<Besuch> warten = {{std::u16string(ordner), u"", 0}}; !warten.empty();
         warten.pop_front()) {
        const Besuch besuch = warten.front();
        for (const Ordnereintrag& eintrag : LiesOrdnerWennMoeglich(besuch.pfad)) {
            // Following links could lead out of the folder or round in circles.
            if (eintrag.istVerweis)
                continue;
            // Checked for each entry, folders included. The 10,001st ends the search with what has
            // been found so far.
            if (offen.empty() || ++gesehen > MaxEintraege)
                return gefunden;
            std::u16string_view name = Pfad::Name(eintrag.pfad);
            if (eintrag.istOrdner) {
                if (besuch.tiefe < MaxTiefe && std::ranges::none_of(Uebergangen, [&](auto u) {
                        return Gleich(u, name, GrossKlein::Egal);
                    }))
                    warten.push_back(
                        {eintrag.pfad, besuch.relativ + std::u16string(name) + u"/", besuch.tiefe + 1});
                continue;
            }
            std::u16string relativ = besuch.relativ + std::u16string(name);
            // Backwards, because erasing moves only the entries behind i, and those have been
            // tested already.
            for (size_t i = offen.size(); i-- > 0;)
                if (offen[i].ausdruck.Finde(offen[i].mitOrdnern ? relativ : name)) {
                    gefunden.push_back(offen[i].ereignis);
                    offen.erase(offen.begin() + i);
                }
        }
    }
    return gefunden;
}

} // namespace Tervan::Studio
