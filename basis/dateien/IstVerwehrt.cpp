/*
 * Asks stat whether access is denied: other failures, such as a missing file, give false.
 */
#include "basis/dateien/IstVerwehrt.h"

#include "basis/dateien/Pfad.h"

#include <cerrno>

#include <sys/stat.h>

namespace Tervan {

bool IstVerwehrt(std::u16string_view pfad) {
    struct stat stand;
    return !pfad.empty() && stat(Pfad::FuerSystem(pfad).c_str(), &stand) < 0 && errno == EACCES;
}

} // namespace Tervan
