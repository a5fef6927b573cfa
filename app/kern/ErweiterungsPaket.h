#pragma once

#include "app/protokoll/Manifest.h"

#include <set>

namespace Tervan::Studio {

struct PaketErgebnis {
    std::optional<Studio::Manifest> Manifest; ///< of what is installed now
    std::u16string Fehler;
};

/// Extensions that come in one file: a ZIP archive of their folder.
namespace ErweiterungsPaket {

/// Either the new version is complete in its place afterwards, or all is as it was. Extensions that belong to
/// the studio can't be replaced.
PaketErgebnis Installiere(const std::u16string& paketDatei, const std::u16string& benutzerOrdner,
                          const std::set<std::u16string>& mitgelieferteIds);

/// False when there was none or it could not be deleted.
bool Entferne(std::u16string_view id, const std::u16string& benutzerOrdner);

} // namespace ErweiterungsPaket

} // namespace Tervan::Studio
