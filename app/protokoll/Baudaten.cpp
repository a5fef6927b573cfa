#include "app/protokoll/Baudaten.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/zahlen/Zahl.h"

#include <map>

namespace Tervan::Studio {

namespace {

// The compiler's name tells who has written an entry.
constexpr std::u16string_view Vermuter = u"clang", Bauender = u"cc";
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

std::u16string Quelle(const Json& eintrag) {
    return std::u16string(eintrag[u"file"].AlsText().value_or(u""));
}

Eintraege Lies(std::u16string_view ordner) {
    Eintraege alle;
    try {
        const Json json = Json::Lies(LiesDatei(Datei(ordner), MaxBytes));
        for (const Json& eintrag : json.AlsListe())
            alle.emplace(Quelle(eintrag), eintrag);
    } catch (const Ausnahme&) { // there is none, or a damaged one
    }
    return alle;
}

void Schreibe(std::u16string_view ordner, const Eintraege& alle) {
    Json::Liste liste;
    for (const auto& [quelle, eintrag] : alle)
        liste.push_back(eintrag);
    LegeOrdnerAn(Baudaten::Ablage(ordner));
    ErsetzeDatei(Datei(ordner), AlsBytes(Json(std::move(liste)).Schreibe()));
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

void Baudaten::SetzeVermutete(std::u16string_view ordner, const Json::Liste& eintraege) {
    Eintraege alle = Lies(ordner);
    std::erase_if(alle, [](const auto& e) { return e.second[u"arguments"][0].AlsText() == Vermuter; });
    for (const Json& eintrag : eintraege)
        alle.emplace(Quelle(eintrag), eintrag);
    Schreibe(ordner, alle);
}

bool Baudaten::Ergaenze(std::u16string_view ordner, const Json::Liste& gebaute) {
    Eintraege alle = Lies(ordner);
    bool neu = false;
    for (const Json& eintrag : gebaute) {
        Json& alter = alle[Quelle(eintrag)];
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
        const auto wer = e.second[u"arguments"][0].AlsText();
        return wer == Vermuter || wer == Bauender;
    });
}

} // namespace Tervan::Studio
