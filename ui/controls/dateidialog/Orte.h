#pragma once

#include "ui/media/PathGeometry.h"

#include <vector>

namespace Tervan::UI::Controls {

/// A folder to which people often go.
class Ort final : public Objekt {
    TERVAN_KLASSE(Ort, Objekt, u"Tervan.UI.Controls")

public:
    Ort(std::u16string name, std::u16string pfad, Ref<Media::PathGeometry> symbol)
        : Name(std::move(name)), Pfad(std::move(pfad)), Symbol(std::move(symbol)) {}

    const std::u16string Name, Pfad;
    const Ref<Media::PathGeometry> Symbol;
    std::u16string ToString() const override { return Name; }
};

/// Those of the user, the disks, and what the user has marked in other programs. Reads files, so not for the
/// thread of a window.
std::vector<Ref<Ort>> LiesOrte();

} // namespace Tervan::UI::Controls
