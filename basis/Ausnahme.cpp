#include "basis/Ausnahme.h"

#include "basis/Text.h"

namespace Tervan {

// The UTF-8 text is made here and not in what(): several threads may hold the same error.
Ausnahme::Ausnahme(std::u16string nachricht, std::exception_ptr ursache)
    : nachricht_(std::move(nachricht)), ursache_(std::move(ursache)), utf8_(NachUtf8(nachricht_)) {}

} // namespace Tervan
