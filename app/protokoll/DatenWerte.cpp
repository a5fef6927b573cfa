/*
 * Walks a tree of JSON values and stops at the first thing that breaks a limit, giving the reason
 * as text. ZuJson turns such a reason into an exception and otherwise passes the value on. IstPfad
 * tests the names of a path one by one.
 */
#include "app/protokoll/DatenWerte.h"

#include "app/protokoll/Kennung.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::DatenWerte {

namespace {

constexpr int32_t MaxTiefe = 32, MaxWerte = 100'000;
constexpr size_t MaxBytes = 4 << 20;

// The count is shared by the whole walk and includes lists and objects themselves. The root has
// depth 0, so a value 32 levels below it still passes.
std::u16string Pruefe(const Json& wert, int32_t tiefe, int32_t& anzahl) {
    if (++anzahl > MaxWerte)
        return Verbinde(u"Mehr als ", MaxWerte, u" Werte.");
    if (tiefe > MaxTiefe)
        return Verbinde(u"Die Daten sind tiefer als ", MaxTiefe, u" Stufen.");
    if (!wert.IstDa())
        return u"Kein JSON-Wert.";
    if (wert.IstZahl() && !wert.AlsZahl())
        return u"Die Zahl ist zu gross.";
    for (const Json& eintrag : wert.AlsListe())
        if (auto grund = Pruefe(eintrag, tiefe + 1, anzahl); !grund.empty())
            return grund;
    for (const Json::Mitglied& mitglied : wert.AlsObjekt())
        if (auto grund = Pruefe(mitglied.Wert, tiefe + 1, anzahl); !grund.empty())
            return grund;
    return {};
}

} // namespace

std::u16string Pruefe(const Json& wert) {
    int32_t anzahl = 0;
    return Pruefe(wert, 0, anzahl);
}

Json ZuJson(Json wert) {
    std::u16string grund = Pruefe(wert);
    if (grund.empty() && wert.Schreibe().size() > MaxBytes)
        grund = Verbinde(u"Die Daten sind grösser als ", MaxBytes, u" Bytes.");
    if (!grund.empty())
        throw ArgumentException(grund, u"wert");
    return wert;
}

bool IstPfad(std::u16string_view pfad) {
    if (pfad.empty())
        return true;
    auto teile = Teile(pfad, u'.');
    // Two dots in a row, or one at an end, leave an empty name, which IstKennung refuses.
    return pfad.size() <= 1024 && teile.size() <= 16 &&
           std::ranges::all_of(teile, [](auto teil) { return IstKennung(teil); });
}

} // namespace Tervan::Studio::DatenWerte
