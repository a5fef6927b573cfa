#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "ui/media/Color.h"

namespace Tervan::UI::Dienste {

class Druckauftrag;

class IDruckdienst {
public:
    /// False when the user has changed his mind.
    virtual Aufgabe<bool> DruckeAsync(Ref<Druckauftrag> auftrag, CancellationToken abbruch) = 0;

protected:
    ~IDruckdienst() = default;
};

/// Takes colours from anywhere on the screen.
class IPipette {
public:
    virtual bool KannWaehlen() const = 0;
    /// Without a colour when the user chose none.
    virtual Aufgabe<std::optional<Media::Color>> WaehleAsync(CancellationToken abbruch) = 0;

protected:
    ~IPipette() = default;
};

} // namespace Tervan::UI::Dienste
