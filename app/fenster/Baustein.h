#pragma once

#include "app/fenster/Bekannte.h"
#include "app/fenster/IStudio.h"

namespace Tervan::Studio::App {

/// Makes the object of a feature that isn't just a window.
class Bausteinart : public Bekannte<Bausteinart> {
public:
    Ref<Objekt> (*const Erzeuge)(IStudio& studio);

protected:
    explicit Bausteinart(Ref<Objekt> (*erzeuge)(IStudio&)) : Erzeuge(erzeuge) {}
};

/// A feature of the studio. There is one object of its class as long as there is the studio, made before the
/// extensions are read; nothing else names it:
///
///     static const Baustein<Haltepunktmarken> baustein;
template <typename T>
class Baustein final : public Bausteinart {
public:
    Baustein() : Bausteinart([](IStudio& studio) { return Ref<Objekt>(Neu<T>(studio)); }) {}
};

} // namespace Tervan::Studio::App
