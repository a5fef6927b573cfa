#include "basis/Ausnahme.h"

#include "basis/Text.h"

namespace Tervan {

const char* Ausnahme::what() const noexcept {
    try {
        if (utf8_.empty())
            utf8_ = NachUtf8(nachricht_);
        return utf8_.c_str();
    } catch (...) {
        return Typname();
    }
}

} // namespace Tervan
