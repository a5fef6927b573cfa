#include "app/protokoll/SprachBeitrag.h"

namespace Tervan::Studio::SprachGrenzen {

constexpr std::u16string_view Namen[] = {u"csharp", u"java", u"javascript", u"typescript", u"json",
                                         u"xml",    u"html", u"css",        u"yaml",       u"sql"};
constinit const std::span<const std::u16string_view> Hervorhebungen = Namen;

bool IstErlaubteMeldung(std::u16string_view methode) {
    return !methode.empty() && methode.size() <= 128 && methode != u"initialize" &&
           methode != u"initialized" && methode != u"shutdown" && methode != u"exit" &&
           !methode.starts_with(u"textDocument/") && !methode.starts_with(u"$/");
}

} // namespace Tervan::Studio::SprachGrenzen
