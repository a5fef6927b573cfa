#pragma once

#include "basis/objekte/Objekt.h"

#include <string>

namespace Tervan::UI::Controls {

/// A file or folder, as the list of a dialog shows it.
class Dateieintrag final : public Objekt {
    TERVAN_KLASSE(Dateieintrag, Objekt, u"Tervan.UI.Controls")

public:
    Dateieintrag(std::u16string_view name, bool istOrdner);

    const std::u16string Name;
    const std::string Schluessel; // for sorting
    const bool IstOrdner;         // or a link to one
    bool IstVerborgen() const { return Name.starts_with(u'.'); }
    std::u16string ToString() const override { return Name; }

    // Known later, and only on the thread of the list.
    int64_t Groesse = -1;
    int64_t Geaendert = 0; // in seconds since 1970; 0 for unknown
    /// Such as "1,2 MB"; empty for folders.
    std::u16string Groessentext() const;
    /// Such as "31.12.2026 14:05".
    std::u16string Zeittext() const;
};

} // namespace Tervan::UI::Controls
