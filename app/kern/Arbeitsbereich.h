#pragma once

#include "basis/objekte/Ereignis.h"

#include <string>
#include <vector>

namespace Tervan::Studio {

/// The open folder; at most one.
class Arbeitsbereich {
public:
    Ereignis<> Geaendert;

    /// An empty text closes it.
    void Oeffne(std::u16string_view ordner);
    /// The full path; empty when none is open.
    const std::u16string& Ordner() const { return ordner_; }
    /// Where the user is likely to look for a file; with a separator at the end.
    std::u16string Startordner() const;
    /// Where the settings of this folder stand; empty when none is open.
    std::u16string Einstellungsdatei() const;

private:
    std::u16string ordner_;
};

namespace StudioOrdner {

/// Of the user: settings, layout, installed extensions.
std::u16string Konfiguration();
/// The program that runs the extensions.
std::u16string Host();
/// Where extensions are looked for: those of the studio, then those of the user.
std::vector<std::u16string> Erweiterungen();

} // namespace StudioOrdner

/// The events "arbeitsbereich:" + pattern for which the folder has a file. "*" and "?" stand for parts of a
/// name, "**/" for any folders. A pattern without "/" looks at names alone. Looks four folders deep, at
/// 10,000 entries, and into nothing that was built or downloaded.
std::vector<std::u16string> FindeArbeitsbereichsereignisse(std::u16string_view ordner,
                                                           const std::vector<std::u16string>& ereignisse);

} // namespace Tervan::Studio
