#include "basis/Ausnahme.h"

#include "basis/Text.h"

#include <cxxabi.h>
#include <memory>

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

Fehlerangaben Beschreibe(const std::exception_ptr& fehler) {
    try {
        std::rethrow_exception(fehler);
    } catch (const Ausnahme& ausnahme) {
        return {VonUtf8(ausnahme.Typname()), ausnahme.Nachricht()};
    } catch (const std::exception& fremde) {
        std::unique_ptr<char, decltype(&std::free)> name(
            abi::__cxa_demangle(typeid(fremde).name(), nullptr, nullptr, nullptr), &std::free);
        return {VonUtf8(name ? name.get() : typeid(fremde).name()), VonUtf8(fremde.what())};
    } catch (...) {
        return {u"unbekannt", u"Ein unbekannter Fehler ist aufgetreten."};
    }
}

} // namespace Tervan
