#pragma once

#include <string>
#include <string_view>

namespace Tervan {

/// How numbers are written in a language and country. The cultures live as long
/// as the program; pass and keep them by reference.
struct Kultur {
    std::u16string_view Name; // such as "de-DE"
    std::u16string_view Dezimal;
    std::u16string_view Gruppe;
    std::u16string_view Prozent;  // such as "n %": the number stands for "n"
    std::u16string_view Waehrung; // such as "n €"
    std::u16string_view Unendlich = u"∞";

    /// For everything that programs read: markup, files, keys, protocols.
    static const Kultur& Invariant();
    /// For everything that people read. LC_ALL, LC_NUMERIC or LANG choose it, once; German without them.
    static const Kultur& Aktuell();
    /// Name of the culture whose language and direction of writing the user prefers. It need not be one that
    /// `Fuer` knows. LC_ALL, LC_MESSAGES or LANG choose it; "de-DE" without them.
    static const std::u16string& Oberflaeche();

    /// The culture of that name, else the first of its language, else de-DE. Case doesn't matter.
    static const Kultur& Fuer(std::u16string_view name);
};

/// Sets `Aktuell` and `Oberflaeche` for this thread as long as it lives. For tests.
class Kulturwechsel {
public:
    explicit Kulturwechsel(std::u16string name);
    ~Kulturwechsel();
    Kulturwechsel(const Kulturwechsel&) = delete;

private:
    friend struct Kultur;
    const Kulturwechsel* vorher_;
    std::u16string name_;
    const Kultur& kultur_;
};

} // namespace Tervan
