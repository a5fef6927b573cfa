#include "app/fenster/JsonBruecke.h"

#include "app/protokoll/DatenWerte.h"
#include "basis/objekte/Kiste.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App::JsonBruecke {

using namespace UI::Markup::Laufzeit;

constexpr int32_t MaxTiefe = 32;

Ref<Objekt> Wandle(const Json& wert) {
    if (wert.IstObjekt()) {
        auto objekt = Neu<LarixObjekt>();
        for (const Json::Mitglied& mitglied : wert.AlsObjekt())
            objekt->Setze(mitglied.Name, Wandle(mitglied.Wert));
        return objekt;
    }
    if (wert.IstListe()) {
        auto liste = Neu<LarixListe>();
        for (const Json& eintrag : wert.AlsListe())
            liste->Add(Wandle(eintrag));
        return liste;
    }
    if (const auto text = wert.AlsText())
        return Verpacke(std::u16string(*text));
    if (const auto wahr = wert.AlsWahrheitswert())
        return Verpacke(*wahr);
    if (const auto ganz = wert.AlsGanzzahl())
        return Verpacke(*ganz);
    return Verpacke(wert.AlsZahl());
}

Json Roh(const Objekt* wert, int32_t tiefe) {
    if (tiefe > MaxTiefe)
        throw ArgumentException(u"Die Daten sind zu tief verschachtelt.", u"wert");
    if (const auto* objekt = Als<LarixObjekt>(wert)) {
        Json::Objekt mitglieder;
        for (const auto& eintrag : objekt->Eintraege())
            mitglieder.push_back({eintrag.Schluessel, Roh(eintrag.Wert.get(), tiefe + 1)});
        return mitglieder;
    }
    if (const auto* liste = Als<LarixListe>(wert)) {
        Json::Liste eintraege;
        for (int32_t i = 0; i < liste->Count(); i++)
            eintraege.push_back(Roh(liste->Item(i).get(), tiefe + 1));
        return eintraege;
    }
    if (const auto* text = Entpacke<std::u16string>(wert))
        return *text;
    if (const auto* wahr = Entpacke<bool>(wert))
        return *wahr;
    if (const auto* ganz = Entpacke<int64_t>(wert))
        return *ganz;
    if (const auto* zahl = Entpacke<double>(wert))
        return *zahl;
    return nullptr;
}

static bool Ersetze(LarixObjekt& wurzel, const LarixObjekt* neu) {
    if (!neu)
        return false;
    LarixSchritt::FuehreAus([&] {
        for (const auto& alter : std::vector(wurzel.Eintraege()))
            if (!neu->TryGet(alter.Schluessel))
                wurzel.Setze(alter.Schluessel, nullptr);
        for (const auto& neuer : neu->Eintraege())
            wurzel.Setze(neuer.Schluessel, neuer.Wert);
    });
    return true;
}

bool Setze(LarixObjekt& wurzel, std::u16string_view pfad, const Ref<Objekt>& wert) {
    if (!DatenWerte::IstPfad(pfad) || !LarixDatenGrenzen::IstErlaubt(wert.get()))
        return false;
    if (pfad.empty())
        return Ersetze(wurzel, Als<LarixObjekt>(wert.get()));
    const auto stufen = Teile(pfad, u'.');
    Ref<LarixObjekt> ort(&wurzel);
    for (size_t i = 0; i + 1 < stufen.size(); i++) {
        const auto naechster = ort->TryGet(stufen[i]);
        Ref<LarixObjekt> objekt(naechster ? Als<LarixObjekt>(naechster->get()) : nullptr);
        if (!objekt)
            ort->Setze(stufen[i], objekt = Neu<LarixObjekt>());
        ort = objekt;
    }
    ort->Setze(stufen.back(), wert);
    return true;
}

} // namespace Tervan::Studio::App::JsonBruecke
