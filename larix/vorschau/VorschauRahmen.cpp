#include "larix/vorschau/VorschauRahmen.h"

#include "basis/fehler/Meldung.h"
#include "basis/json/JsonForm.h"

#include <cmath>

namespace Tervan::UI::Designer::Protokoll {

namespace {

bool IstVorgabe(const Json& wert) {
    return wert.IstNull() || wert.AlsWahrheitswert() == false || wert.AlsZahl() == 0.0 ||
           wert.AlsText() == std::u16string_view();
}

/// Members that have the default of their type aren't sent.
Json OhneVorgaben(const Json& json) {
    if (json.IstListe()) {
        Json::Liste liste;
        for (const Json& eintrag : json.AlsListe())
            liste.push_back(OhneVorgaben(eintrag));
        return liste;
    }
    if (!json.IstObjekt())
        return json;
    Json::Objekt objekt;
    for (const Json::Mitglied& m : json.AlsObjekt())
        if (!IstVorgabe(m.Wert))
            objekt.push_back({m.Name, OhneVorgaben(m.Wert)});
    return objekt;
}

std::string Kopftext(VorschauKopf kopf) {
    try {
        Json json = NachJson(kopf);
        for (const char16_t* liste : {u"abhaengigkeiten", u"hinweise", u"eigenschaften"})
            if (json[liste].AlsListe().empty())
                json.Entferne(liste);
        return OhneVorgaben(json).Schreibe();
    } catch (const ArgumentException&) {
        throw VorschauProtokollFehler(
            u"Der Kopf enthält Werte, die sich nicht senden lassen (nicht-endliche Zahl).");
    }
}

constexpr char16_t NichtEndlich[] = u"Der Kopf des Rahmens enthält eine nicht-endliche Zahl.";

bool HatUnendliches(const Json& json) {
    return (json.IstZahl() && !json.AlsZahl()) || std::ranges::any_of(json.AlsListe(), HatUnendliches) ||
           std::ranges::any_of(json.AlsObjekt(), HatUnendliches, &Json::Mitglied::Wert);
}

VorschauKopf LiesKopf(std::span<const uint8_t> utf8) {
    Json json;
    VorschauKopf kopf;
    try {
        json = Json::Lies(utf8);
        kopf = VonJson<VorschauKopf>(json);
    } catch (const FormatException&) {
        throw VorschauProtokollFehler(HatUnendliches(json) ? NichtEndlich
                                                           : u"Der Kopf des Rahmens ist kein gültiges JSON.");
    }
    if (json.IstNull())
        throw VorschauProtokollFehler(u"Der Kopf des Rahmens ist leer.");
    if (!VorschauRahmen::Endlich(kopf))
        throw VorschauProtokollFehler(NichtEndlich);
    return kopf;
}

void Lege(uint8_t* stelle, size_t wert) {
    for (int i = 0; i < 4; i++)
        stelle[i] = uint8_t(wert >> 8 * i);
}
uint32_t Nimm(const uint8_t* stelle) {
    return uint32_t(stelle[0]) | uint32_t(stelle[1]) << 8 | uint32_t(stelle[2]) << 16 |
           uint32_t(stelle[3]) << 24;
}

[[noreturn]] void WirfAbgeschnitten() { throw VorschauProtokollFehler(u"Der Rahmen ist abgeschnitten."); }

} // namespace

void VorschauRahmen::Schreibe(Strom& strom, const VorschauKopf& kopf, std::span<const uint8_t> nutzlast) {
    const std::string text = Kopftext(kopf);
    if (text.size() > MaxKopf || nutzlast.size() > MaxNutzlast)
        throw VorschauProtokollFehler(u"Der Rahmen wäre grösser als erlaubt.");
    std::vector<uint8_t> anfang(8 + text.size());
    Lege(anfang.data(), text.size());
    Lege(&anfang[4], nutzlast.size());
    std::ranges::copy(text, anfang.begin() + 8);
    if (!strom.Schreibe(anfang) || (!nutzlast.empty() && !strom.Schreibe(nutzlast)))
        throw IOException(u"Die andere Seite liest nicht mehr.");
}

size_t VorschauRahmen::Fuelle(const Leser& leser, std::span<uint8_t> ziel) {
    size_t gelesen = 0;
    while (gelesen < ziel.size()) {
        const size_t n = leser(ziel.subspan(gelesen));
        if (n == 0)
            break;
        gelesen += n;
    }
    return gelesen;
}

std::optional<VorschauInhalt> VorschauRahmen::Lies(const Leser& leser) {
    uint8_t laengen[8];
    const size_t gelesen = Fuelle(leser, laengen);
    if (gelesen == 0)
        return std::nullopt;
    if (gelesen < sizeof laengen)
        WirfAbgeschnitten();
    const uint32_t kopflaenge = Nimm(laengen), nutzlaenge = Nimm(laengen + 4);
    if (kopflaenge == 0 || kopflaenge > MaxKopf || nutzlaenge > MaxNutzlast)
        throw VorschauProtokollFehler(Verbinde(u"Unzulässige Längen im Rahmen (", int32_t(kopflaenge), u", ",
                                               int32_t(nutzlaenge), u")."));
    std::vector<uint8_t> kopf(kopflaenge);
    if (Fuelle(leser, kopf) < kopflaenge)
        WirfAbgeschnitten();
    VorschauInhalt inhalt;
    inhalt.Nutzlast.resize(nutzlaenge);
    if (Fuelle(leser, inhalt.Nutzlast) < nutzlaenge)
        WirfAbgeschnitten();
    inhalt.Kopf = LiesKopf(kopf);
    return inhalt;
}

bool VorschauRahmen::Endlich(const VorschauKopf& k) {
    for (double zahl : {k.Breite, k.Hoehe, k.Skalierung, k.X, k.Y, k.Rad})
        if (!std::isfinite(zahl))
            return false;
    return !k.Kette || std::ranges::all_of(*k.Kette, [](const std::optional<Glied>& g) {
        return g && std::isfinite(g->X) && std::isfinite(g->Y) && std::isfinite(g->B) && std::isfinite(g->H);
    });
}

} // namespace Tervan::UI::Designer::Protokoll
