/*
 * Turns C++ values into Json and back, with the branch chosen by type at compile time. NachJson
 * and VonJson call themselves for entries and fields. Both walk the fields of a structure in step
 * with MitgliedsnamenVon, so Feldnamen and Felder() have to list the same fields in the same
 * order. On the way back LiesFeld puts the name of the field before the message of a
 * FormatException, so an error from deep inside arrives with its path.
 */
#pragma once

#include "basis/fehler/Meldung.h"
#include "basis/json/Json.h"
#include "basis/objekte/Wert.h"
#include "basis/text/Text.h"

#include <map>

/// Structures as JSON, for protocols: any structure with a TERVAN_VERBUND line can be written and read. A
/// member has the name of its field with a lower-case first letter. What is missing or null reads as the
/// field's default, what is unknown is ignored, and an empty optional isn't written. Enumerations travel as
/// names; their numbers are read, too.
namespace Tervan {

template <typename T>
inline constexpr bool IstTextmap = false;
// Keys have to be std::u16string, because they become the names of members.
template <typename T>
inline constexpr bool IstTextmap<std::map<std::u16string, T>> = true;

template <typename T>
Json NachJson(const T& wert);

/// A FormatException for values of another kind.
template <typename T>
T VonJson(const Json& json);

// The machinery ------------------------------------------------------------

template <>
inline Json VonJson<Json>(const Json& json) {
    // Any kind will do, but LiesFeld doesn't come here for null, so a field of type Json keeps its
    // default then.
    return json;
}

inline std::vector<std::u16string> Mitgliedsnamen(std::u16string_view feldnamen) {
    std::vector<std::u16string> namen;
    for (std::u16string_view feld : Teile(feldnamen, u',')) {
        namen.emplace_back(Trimme(feld));
        // Only the first letter changes: "Name, MaxTiefe" gives "name" and "maxTiefe". A field
        // name must not be empty, because its first character is replaced.
        namen.back()[0] = NachKlein(std::u16string_view(namen.back()).substr(0, 1))[0];
    }
    return namen;
}

template <Verbund T>
const std::vector<std::u16string>& MitgliedsnamenVon() {
    // Made once for each type, at the first call, so pointers into it stay valid.
    static const std::vector<std::u16string> namen = Mitgliedsnamen(T::Feldnamen);
    return namen;
}

template <typename T>
Json NachJson(const T& wert) {
    if constexpr (IstOptional<T>) {
        // In a list the empty optional still takes its place and is written as null.
        return wert ? NachJson(*wert) : Json();
    } else if constexpr (IstListe<T>) {
        Json::Liste liste;
        for (const auto& eintrag : wert)
            liste.push_back(NachJson(eintrag));
        return liste;
    } else if constexpr (IstTextmap<T>) {
        Json::Objekt objekt;
        for (const auto& [name, eintrag] : wert)
            objekt.push_back({name, NachJson(eintrag)});
        return objekt;
    } else if constexpr (std::is_enum_v<T>) {
        return AufzaehlungsText(wert);
    } else if constexpr (Verbund<T>) {
        Json::Objekt objekt;
        auto* name = MitgliedsnamenVon<T>().data();
        // The fold runs from left to right, which keeps name in step with the fields.
        std::apply(
            [&](const auto&... felder) {
                (objekt.push_back({*name++, NachJson(felder)}), ...);
            },
            wert.Felder());
        return objekt;
    } else {
        return wert;
    }
}

template <typename T>
void LiesFeld(const Json& json, std::u16string_view name, T& feld) {
    try {
        if (json.IstDa() && !json.IstNull())
            feld = VonJson<T>(json);
    } catch (const FormatException& e) {
        // Levels add up from the inside out: „a“: „b“: Der Wert hat die falsche Art.
        throw FormatException(Verbinde(u"„", name, u"“: ", e.Nachricht()));
    }
}

template <typename T>
T VonJson(const Json& json) {
    auto fordere = [](auto&& wert) {
        if (!wert)
            throw FormatException(u"Der Wert hat die falsche Art.");
        return *std::forward<decltype(wert)>(wert);
    };
    T ergebnis{};
    // Holds for entries, too: [1, null] read as a list of int gives 1 and 0.
    if (!json.IstDa() || json.IstNull())
        return ergebnis;
    if constexpr (IstOptional<T>) {
        ergebnis = VonJson<typename T::value_type>(json);
    } else if constexpr (std::is_same_v<T, bool>) {
        ergebnis = fordere(json.AlsWahrheitswert());
    } else if constexpr (std::integral<T>) {
        // A number that doesn't fit is an error and isn't cut off: 300 for a uint8_t throws.
        ergebnis = fordere(json.AlsGanzzahl<T>());
    } else if constexpr (std::floating_point<T>) {
        ergebnis = fordere(json.AlsZahl());
    } else if constexpr (std::is_same_v<T, std::u16string>) {
        ergebnis = fordere(json.AlsText());
    } else if constexpr (std::is_enum_v<T>) {
        auto zahl = json.AlsGanzzahl<std::underlying_type_t<T>>();
        ergebnis = zahl ? static_cast<T>(*zahl) : fordere(LiesAufzaehlung<T>(fordere(json.AlsText())));
        // The cast above takes any number of the underlying type, so numbers without a member are
        // turned away here.
        if (!IstMitglied(ergebnis))
            throw FormatException(u"Diesen Wert gibt es nicht.");
    } else if constexpr (IstListe<T>) {
        if (!json.IstListe())
            throw FormatException(u"Der Wert muss eine Liste sein.");
        for (const Json& eintrag : json.AlsListe())
            ergebnis.push_back(VonJson<typename T::value_type>(eintrag));
    } else {
        if (!json.IstObjekt())
            throw FormatException(u"Der Wert muss ein Objekt sein.");
        if constexpr (IstTextmap<T>) {
            for (const auto& [name, wert] : json.AlsObjekt())
                ergebnis[std::u16string(name)] = VonJson<typename T::mapped_type>(wert);
        } else {
            auto* name = MitgliedsnamenVon<T>().data();
            // Felder() has to give references into ergebnis, or what is read would be lost.
            // Writing through the const_cast is allowed because ergebnis itself isn't const.
            std::apply(
                [&]<typename... F>(const F&... felder) {
                    ((LiesFeld(json[*name], *name, const_cast<F&>(felder)), name++), ...);
                },
                ergebnis.Felder());
        }
    }
    return ergebnis;
}

} // namespace Tervan
