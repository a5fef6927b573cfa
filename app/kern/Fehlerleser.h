#pragma once

#include "app/kern/DiagnosenSammlung.h"
#include "app/protokoll/Aufgaben.h"

namespace Tervan::Studio {

/// Finds errors and warnings in what tasks write. A pattern tells by the names of its groups what it caught:
/// "datei", "zeile", "spalte", "schwere", "code" and "meldung".
class Fehlerleser {
public:
    /// Without those patterns that are no expressions.
    explicit Fehlerleser(const std::vector<Fehlermuster>& muster);

    bool IstLeer() const { return muster_.empty(); }
    /// What the first pattern says that fits. Files are named from the pattern's folder or this one.
    std::optional<SprachDiagnose> Lies(std::u16string_view zeile, const std::u16string& arbeitsordner,
                                       const std::u16string& quelle) const;

private:
    struct Muster {
        Ausdruck Regex;
        std::optional<std::u16string> Basisordner;
    };
    std::vector<Muster> muster_;
};

} // namespace Tervan::Studio
