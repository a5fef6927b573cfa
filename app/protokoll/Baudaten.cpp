#include "app/protokoll/Baudaten.h"

#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/zahlen/Zahl.h"

#include <map>

namespace Tervan::Studio {

namespace {

// Who has written an entry: the compiler's name tells it, and what a copied one calls its output.
constexpr std::u16string_view Vermuter = u"clang", Bauender = u"cc", Kopie = u"kopie";
constexpr int64_t MaxBytes = 64 << 20;

using Eintraege = std::map<std::u16string, Json, std::less<>>; // by source

std::u16string Datei(std::u16string_view ordner) {
    return Pfad::Verbinde(Baudaten::Ablage(ordner), u"compile_commands.json");
}

Json Eintrag(std::u16string_view ordner, std::u16string_view quelle, std::u16string_view uebersetzer,
             const Baudaten::Schalter& schalter) {
    Json::Liste aufruf{uebersetzer};
    aufruf.insert(aufruf.end(), schalter.begin(), schalter.end());
    aufruf.emplace_back(quelle);
    return Json::Objekt{{u"directory", ordner}, {u"file", quelle}, {u"arguments", aufruf}};
}

bool IstKopie(const Json& eintrag) { return eintrag[u"output"].AlsText() == Kopie; }
bool IstVermutet(const Json& eintrag) { return eintrag[u"arguments"][0].AlsText() == Vermuter; }

std::u16string Quelle(const Json& eintrag) {
    return std::u16string(eintrag[u"file"].AlsText().value_or(u""));
}

Json LiesListe(std::u16string_view datei) {
    try {
        return Json::Lies(LiesDatei(datei, MaxBytes));
    } catch (const Ausnahme&) { // there is none, or a damaged one
        return {};
    }
}

Eintraege Lies(std::u16string_view ordner) {
    Eintraege alle;
    const Json json = LiesListe(Datei(ordner));
    for (const Json& eintrag : json.AlsListe())
        alle.emplace(Quelle(eintrag), eintrag);
    return alle;
}

void Schreibe(std::u16string_view ordner, const Eintraege& alle) {
    Json::Liste liste;
    for (const auto& [quelle, eintrag] : alle)
        liste.push_back(eintrag);
    LegeOrdnerAn(Baudaten::Ablage(ordner));
    ErsetzeDatei(Datei(ordner), AlsBytes(Json(std::move(liste)).Schreibe()));
}

/// What is safe in an entry of the folder's own; nothing where it names no source.
Json Kopiere(const Json& eintrag, std::u16string_view neben) {
    std::vector<std::u16string> worte;
    if (const auto zeile = eintrag[u"command"].AlsText())
        worte = Uebersetzeraufruf::Zerlege(*zeile);
    for (const Json& wort : eintrag[u"arguments"].AlsListe())
        worte.emplace_back(wort.AlsText().value_or(u""));
    if (worte.empty() || Quelle(eintrag).empty())
        return {};
    auto aufruf = Uebersetzeraufruf::Von(worte);
    if (aufruf.Uebersetzer.empty()) {
        worte.front() = u"cc"; // one that nobody here knows
        aufruf = Uebersetzeraufruf::Von(worte);
    }
    aufruf.Schalter.insert(aufruf.Schalter.end(), aufruf.Warnungen.begin(), aufruf.Warnungen.end());
    const std::u16string ordner =
        Pfad::Voll(Pfad::Verbinde(neben, eintrag[u"directory"].AlsText().value_or(u".")));
    const std::u16string quelle = OhneOrdnerverweise(Pfad::Voll(Pfad::Verbinde(ordner, Quelle(eintrag))));
    Json kopie = Eintrag(ordner, quelle, aufruf.Uebersetzer, aufruf.Schalter);
    kopie.Setze(u"output", Kopie);
    return kopie;
}

} // namespace

std::u16string Baudaten::Ablage(std::u16string_view ordner) {
    const std::u16string name = HexText(std::hash<std::u16string_view>()(ordner), 16);
    return Pfad::Verbinde(Zustandsordner(), u"Tervan.Studio/quellen/" + name);
}

Json Baudaten::Vermutet(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter) {
    return Eintrag(ordner, quelle, Vermuter, schalter);
}

Json Baudaten::Gebaut(std::u16string_view ordner, std::u16string_view quelle, const Schalter& schalter) {
    return Eintrag(ordner, quelle, Bauender, schalter);
}

Json::Liste Baudaten::Kopiert(std::u16string_view datei) {
    Json::Liste kopien;
    const Json json = LiesListe(datei);
    for (const Json& eintrag : json.AlsListe())
        try {
            if (Json kopie = Kopiere(eintrag, Pfad::Ordner(datei)); kopie.IstDa())
                kopien.push_back(std::move(kopie));
        } catch (const Ausnahme&) { // what it names can be no path
        }
    return kopien;
}

void Baudaten::KopiereFuer(std::u16string_view quelle) {
    const auto stamm = [](std::u16string_view pfad) {
        return pfad.substr(0, pfad.size() - Pfad::Endung(pfad).size());
    };
    const auto naehe = [&](const Json& eintrag) {
        const std::u16string andere = Quelle(eintrag);
        return andere == quelle ? 2 : int(Pfad::Name(stamm(andere)) == Pfad::Name(stamm(quelle)));
    };
    Json::Liste kopien;
    for (auto ordner = Pfad::Ordner(quelle); kopien.empty() && !ordner.empty(); ordner = Pfad::Ordner(ordner))
        for (std::u16string_view name : {u"compile_commands.json", u"build/compile_commands.json"})
            if (kopien.empty())
                kopien = Kopiert(Pfad::Verbinde(ordner, name));
    Eintraege alle = Lies({});
    if (const auto naechste = std::ranges::max_element(kopien, {}, naehe); naechste != kopien.end())
        alle.insert_or_assign(Quelle(*naechste), *naechste);
    try {
        Schreibe({}, alle); // even without any: servers don't look soon again for a file that wasn't there
    } catch (const Ausnahme&) { // there is less help then
    }
}

void Baudaten::SetzeUngebaute(std::u16string_view ordner, const Json::Liste& eintraege) {
    Eintraege alle = Lies(ordner);
    std::erase_if(alle, [](const auto& e) { return IstKopie(e.second) || IstVermutet(e.second); });
    for (const Json& eintrag : eintraege)
        if (IstKopie(eintrag))
            alle.insert_or_assign(Quelle(eintrag), eintrag);
        else
            alle.emplace(Quelle(eintrag), eintrag);
    Schreibe(ordner, alle);
}

bool Baudaten::Ergaenze(std::u16string_view ordner, const Json::Liste& gebaute) {
    Eintraege alle = Lies(ordner);
    bool neu = false;
    for (const Json& eintrag : gebaute) {
        Json& alter = alle[Quelle(eintrag)];
        if (IstKopie(alter))
            continue;
        neu |= alter != eintrag;
        alter = eintrag;
    }
    try {
        if (neu)
            Schreibe(ordner, alle);
    } catch (const Ausnahme&) { // there is less help then
        return false;
    }
    return neu;
}

bool Baudaten::HatEigene(std::u16string_view ordner) {
    return std::ranges::any_of(Lies(ordner), [](const auto& e) {
        return !IstKopie(e.second) &&
               (IstVermutet(e.second) || e.second[u"arguments"][0].AlsText() == Bauender);
    });
}

} // namespace Tervan::Studio
