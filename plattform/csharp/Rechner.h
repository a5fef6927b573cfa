#pragma once

#include "plattform/csharp/Festwertrechnung.h"
#include "plattform/csharp/Quellgruppe.h"
#include "plattform/csharp/Syntaxleser.h"

namespace Tervan::CSharp {

/// Works out constant expressions.
class Rechner : Syntaxleser {
public:
    /// `ab` is where the expression begins, or the "(" of arguments.
    Rechner(Quellgruppe& gruppe, const Bindungsort& ort, int32_t ab);

    /// Nothing when it is not constant.
    std::optional<Festwert> Wert();

    std::vector<Attributargument> Argumente();

private:
    using Ergebnis = std::optional<Festwert>;
    struct Zeichen {
        std::u16string_view Text;
        int Vorrang = 0;
    };

    Zeichen Operator() const;
    Ergebnis Binaer(int vorrang);
    Ergebnis Unaer();
    Ergebnis Klammerausdruck();
    Ergebnis Grundausdruck();
    Ergebnis Neues();
    std::vector<Festwert> Liste(char16_t ende);
    Ergebnis Name();
    Ergebnis Nameof();
    Ergebnis Konstante(const Typ* typ, std::u16string_view name);
    const Typ* Typangabe(); // "(T)"

    Quellgruppe& gruppe_;
    const Bindungsort& ort_;
    const Festwertrechnung rechnung_;
};

} // namespace Tervan::CSharp
