/*
 * Finds the project file for a folder by climbing from it towards the root, with the innermost
 * limit around the folder as the last one looked at.
 */
#include "plattform/dotnet/Projektsuche.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan::Dotnet {

namespace {

constexpr int MaxHinauf = 32;

// A shared beginning isn't enough: `/a/b` lies in `/a`, but `/ab` doesn't. The root is special
// because it already ends with the separator.
bool LiegtIn(std::u16string_view ordner, std::u16string_view pfad) {
    return pfad.starts_with(ordner) &&
           (ordner == u"/" || pfad.substr(ordner.size()).starts_with(u'/') || pfad.size() == ordner.size());
}

} // namespace

// The result is a view that owns no text, so `grenzen` must outlive it.
std::u16string_view GrenzeFuer(std::u16string_view ordner, std::span<const std::u16string> grenzen) {
    std::u16string_view beste;
    for (const std::u16string& grenze : grenzen)
        if (const auto g = Pfad::OhneEndtrenner(grenze);
            !IstLeer(g) && LiegtIn(g, ordner) && g.size() > beste.size())
            beste = g;
    return beste;
}

std::u16string SucheProjekt(std::u16string_view ordner, std::span<const std::u16string> grenzen) {
    const std::u16string_view grenze = GrenzeFuer(ordner, grenzen);
    try {
        for (int i = 0; i < MaxHinauf && !ordner.empty(); i++, ordner = Pfad::Ordner(ordner)) {
            for (const Ordnereintrag& eintrag : LiesOrdner(ordner)) // by their names
                if (!eintrag.istOrdner && Endet(eintrag.pfad, u".csproj", GrossKlein::Egal))
                    return eintrag.pfad;
            // The check comes after the search, so the limit itself is still looked through.
            // Without a limit, only the root or MaxHinauf ends the climb.
            if (ordner == grenze)
                break;
        }
    } catch (const Ausnahme&) {
        // An unreadable folder: nobody knows what lies in it.
    }
    // An unreadable folder ends up here, too, even if a project lies further up.
    return {};
}

} // namespace Tervan::Dotnet
