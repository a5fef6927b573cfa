#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tervan::Global::Kompression {

struct ArchivGrenzen {
    int64_t MaxBytes; ///< of everything, unpacked
    int32_t MaxEintraege;
    int64_t MaxBytesJeEintrag;
    int32_t MaxPfadlaenge;
};

/// ZIP archives from strangers.
class Archiv {
public:
    /// Unpacks into a folder that is empty or doesn't exist, and writes nothing outside of it. Refused are
    /// archives with links, with names that are no plain relative paths, and those beyond the limits. What
    /// failed leaves no folder behind. Empty on success, else the reason.
    static std::u16string Entpacke(std::u16string_view datei, std::u16string_view ziel,
                                   const ArchivGrenzen& grenzen);
};

} // namespace Tervan::Global::Kompression
