#pragma once

#include "basis/Kultur.h"
#include "ui/core/daten/BindingPath.h"

#include <span>

namespace Tervan::UI::Controls {

/// What a check box in a cell shows.
enum class KaestchenZustand : uint8_t { Keins, Aus, An, Unbestimmt };
TERVAN_AUFZAEHLUNG(KaestchenZustand, Keins, Aus, An, Unbestimmt)

/// The way from a row to the value of one of its cells:
///
///     spalte->SetBinding(Zellbindung::Aus(BindingPath::Stufe<Kunde, std::u16string>(u"Name", …), true));
///
/// It reads, compares, writes and parses the value. What fails is told in words for the user; errors of the
/// program's own functions go to the application first.
class Zellbindung : public Objekt {
    TERVAN_KLASSE(Zellbindung, Objekt, u"Tervan.UI.Controls")

public:
    template <typename TZeile, typename TWert>
    static Ref<Zellbindung> Aus(Ref<Bindung::IBindingPath<TZeile, TWert>> pfad, bool bearbeitbar);

    virtual const Typ& Werttyp() const = 0;
    /// Also for one that may be absent.
    virtual bool IstWahrheitswert() const = 0;
    virtual bool IstBearbeitbar() const = 0;

    /// Nothing where the row has no such value; null is a value.
    virtual std::optional<Ref<Objekt>> Lies(Objekt* zeile) const = 0;
    /// Writes the text of the value, as much as there is room for, and answers its length.
    virtual size_t Formatiere(Objekt* zeile, std::span<char16_t> ziel, std::u16string_view format,
                              const Kultur& kultur) const = 0;
    virtual KaestchenZustand LiesKaestchen(Objekt* zeile) const = 0;
    /// Less than, equal to or greater than 0. Rows without a value come first. Throws what reading throws.
    virtual int Vergleiche(Objekt* a, Objekt* b) const = 0;

    // These answer why it failed, or an empty text. -----------------------------------------

    virtual std::u16string Schreibe(Objekt* zeile, const Ref<Objekt>& wert) const = 0;
    virtual std::u16string SchreibeText(Objekt* zeile, std::u16string_view text,
                                        const Kultur& kultur) const = 0;

    /// Calls whenever the value of the row changes on which it hangs; null when nothing can tell.
    virtual Ref<Bindung::IUmhaengbaresAbo> NeuesZellAbo(const Rueckruf<>& geaendert) const = 0;
};

template <typename TZeile, typename TWert>
Ref<Zellbindung> Zellbindung::Aus(Ref<Bindung::IBindingPath<TZeile, TWert>>, bool) {
    return nullptr;
}

} // namespace Tervan::UI::Controls
