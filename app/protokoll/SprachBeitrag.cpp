/*
 * Tests a method name against a list of refusals; what is not on it passes.
 */
#include "app/protokoll/SprachBeitrag.h"

namespace Tervan::Studio::SprachGrenzen {

bool IstErlaubteMeldung(std::u16string_view methode) {
    // "workspace/didChangeConfiguration" passes, "textDocument/didOpen" fails by its prefix. The
    // length counts UTF-16 units, and 128 is still allowed.
    return !methode.empty() && methode.size() <= 128 && methode != u"initialize" &&
           methode != u"initialized" && methode != u"shutdown" && methode != u"exit" &&
           !methode.starts_with(u"textDocument/") && !methode.starts_with(u"$/");
}

} // namespace Tervan::Studio::SprachGrenzen
