/*
 * Builds the texts of errors: the UTF-8 form once at construction, and through Beschreibe a kind
 * and a message for whatever was thrown, foreign exceptions included.
 */
#include "basis/fehler/Ausnahme.h"

#include "basis/text/Text.h"

#include <cxxabi.h>
#include <memory>

namespace Tervan {

// The UTF-8 text is made here and not in what(): several threads may hold the same error.
Ausnahme::Ausnahme(std::u16string nachricht, std::exception_ptr ursache)
    : nachricht_(std::move(nachricht)), ursache_(std::move(ursache)), utf8_(NachUtf8(nachricht_)) {}

// The parameter goes only into what(), for example as " (pfad)"; Nachricht() stays without it.
Ausnahme::Ausnahme(std::u16string nachricht, std::exception_ptr ursache, std::u16string_view parameter)
    : Ausnahme(std::move(nachricht), std::move(ursache)) {
    if (!parameter.empty())
        utf8_ += " (" + NachUtf8(parameter) + ")";
}

// `fehler` must not be null. The special kinds are caught before their bases, or their own texts
// would never be reached.
Fehlerangaben Beschreibe(const std::exception_ptr& fehler) {
    try {
        std::rethrow_exception(fehler);
    } catch (const ArgumentNullException& ausnahme) {
        return {VonUtf8(ausnahme.Typname()), ausnahme.Nachricht() + u" (" + ausnahme.Parameter() + u")"};
    } catch (const Ausnahme& ausnahme) {
        return {VonUtf8(ausnahme.Typname()), ausnahme.Nachricht()};
    } catch (const std::bad_alloc&) {
        return {u"std::bad_alloc", u"Der Speicher reicht nicht."};
    } catch (const std::exception& fremde) {
        // The readable name is allocated with malloc; where there is none, the raw one serves.
        std::unique_ptr<char, decltype(&std::free)> name(
            abi::__cxa_demangle(typeid(fremde).name(), nullptr, nullptr, nullptr), &std::free);
        return {VonUtf8(name ? name.get() : typeid(fremde).name()), VonUtf8(fremde.what())};
    } catch (...) {
        return {u"unbekannt", u"Ein unbekannter Fehler ist aufgetreten."};
    }
}

} // namespace Tervan
