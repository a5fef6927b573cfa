#pragma once

#include "app/protokoll/Manifest.h"

#include <set>

namespace Tervan::Studio {

struct PaketErgebnis {
    std::optional<Studio::Manifest> Manifest; ///< of what is installed now
    std::u16string Fehler;
    /// The folder that it would take the place of, when that holds more than the studio has unpacked there:
    /// whoever wants it replaced all the same says so with `Eigenes::Weicht`.
    std::u16string EigenerOrdner;
};

/// Extensions that come in one file: a ZIP archive of their folder.
namespace ErweiterungsPaket {

/// What people have made themselves, where extensions are installed.
enum class Eigenes : bool { Bleibt, Weicht };

/// Either the new version is complete in its place afterwards, or all is as it was. Extensions that belong to
/// the studio can't be replaced.
PaketErgebnis Installiere(const std::u16string& paketDatei, const std::u16string& benutzerOrdner,
                          const std::set<std::u16string>& mitgelieferteIds,
                          Eigenes eigenes = Eigenes::Bleibt);

/// Whether the folder of an extension holds what a package has brought, and nothing else: then nothing is
/// lost with it. Reads all of it.
bool IstWieEntpackt(const std::u16string& ordner);

/// Deletes the folder of an extension, whatever its name. False when it is none of those in `benutzerOrdner`.
/// Fails when it can't be deleted.
bool Entferne(const std::u16string& ordner, const std::u16string& benutzerOrdner);

} // namespace ErweiterungsPaket

} // namespace Tervan::Studio
