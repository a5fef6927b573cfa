#pragma once

#include "ui/themes/Themenwert.h"

namespace Tervan::UI::Themes {

/// A colour that a theme may have. Ours doesn't: whoever uses it brings its own.
class Wahlfarbe : public Farbschluessel, Themenwert {
public:
    explicit Wahlfarbe(std::u16string_view name)
        : Farbschluessel(name), Themenwert(static_cast<const RessourcenSchluessel<>&>(*this)) {}

private:
    bool Trage(ResourceDictionary&, const Variante&) const override { return true; }
};

} // namespace Tervan::UI::Themes
