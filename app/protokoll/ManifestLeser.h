#pragma once

#include "app/protokoll/Manifest.h"

namespace Tervan::Studio {

struct ManifestErgebnis {
    std::optional<Studio::Manifest> Manifest; ///< nothing when it is refused
    std::vector<std::u16string> Fehler;       ///< with a manifest: what was left out of it
};

/// Reads the manifests of extensions. One bad entry is dropped, the rest stays.
namespace ManifestLeser {

inline constexpr std::u16string_view Dateiname = u"erweiterung.json";

ManifestErgebnis LiesOrdner(std::u16string_view ordner);
/// `json` is UTF-8.
ManifestErgebnis Lies(std::string_view json, std::u16string_view ordner);

} // namespace ManifestLeser

} // namespace Tervan::Studio
