#pragma once

#include "basis/Aufgabe.h"
#include "basis/CancellationToken.h"
#include "ui/media/Color.h"
#include "ui/media/Rect.h"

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

enum class Systemansichtsart : uint8_t { Web, Medien };

/// A part of the window that the system draws.
class Systemansicht : public Griff {
public:
    /// Where the view stands in the window, and what of it can be seen.
    virtual void SetzeLage(const Media::Rect& lage, const Media::Rect& ausschnitt, bool sichtbar) = 0;
};

class IHostSystemansichten {
public:
    /// Null when the host has none of the kind.
    virtual Ref<Systemansicht> Erzeuge(Systemansichtsart art) = 0;

protected:
    ~IHostSystemansichten() = default;
};

} // namespace Tervan::UI::Dienste
