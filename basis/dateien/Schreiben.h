#pragma once

#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <span>

#include <unistd.h>

namespace Tervan {

/// False with errno if not all of it could be written.
inline bool SchreibeGanz(int deskriptor, std::span<const uint8_t> inhalt) {
    while (!inhalt.empty()) {
        const ssize_t geschrieben = write(deskriptor, inhalt.data(), inhalt.size());
        if (geschrieben < 0 && errno != EINTR)
            return false;
        inhalt = inhalt.subspan(std::max<ssize_t>(geschrieben, 0));
    }
    return true;
}

} // namespace Tervan
