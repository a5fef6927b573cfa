#pragma once

#include "ui/core/TervanObject.h"

namespace Tervan::UI::Bindung {

/// Marks elements whose input cannot be taken. Templates of fields show it.
class Validation final : public Objekt {
    TERVAN_KLASSE(Validation, Objekt, u"Tervan.UI.Bindung")

private:
    static const TervanPropertyKey<std::u16string> FehlerPropertyKey;
    static const TervanPropertyKey<bool> HasErrorPropertyKey;

public:
    static constexpr const TervanProperty<std::u16string>& FehlerProperty = FehlerPropertyKey.Property;
    static constexpr const TervanProperty<bool>& HasErrorProperty = HasErrorPropertyKey.Property;

    /// Any text, also an empty one, marks the element; nothing takes the mark away.
    static void Setze(TervanObject& element, const std::optional<std::u16string>& fehler);
};

} // namespace Tervan::UI::Bindung
