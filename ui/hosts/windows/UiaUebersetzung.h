#pragma once

#include "plattform/barriere/Uia.h"
#include "ui/hosts/barriere/BarriereKnoten.h"

/// What the nodes of a window are called towards assistive programs.
namespace Tervan::UI::Hosts::Windows::UiaUebersetzung {

int32_t Steuerelementart(Automation::AutomationRolle rolle);
int32_t Steuerelementart(const BarriereKnoten& knoten);
/// Keines for a pattern that there isn't here.
BarriereMuster Muster(int32_t muster);
/// The properties that have changed.
std::vector<int32_t> Eigenschaften(BarriereEigenschaft geaenderte, const BarriereKnoten& knoten);
/// Nothing for what has no value of its own here. `wurzel` is the area of the window.
Uia::Variante Wert(const BarriereKnoten& knoten, int32_t eigenschaft, bool fokussiert,
                   const Media::Rect& wurzel);

/// From the units of a window, whose corner stands at (x, y), to pixels of the screen, and back.
Uia::UiaRect Bildschirm(const Media::Rect& r, double skalierung, double x, double y);
Media::Point Einheiten(double x, double y, double skalierung, double ursprungX, double ursprungY);
/// Touching edges are not enough.
bool Schneidet(const Media::Rect& a, const Media::Rect& b);

} // namespace Tervan::UI::Hosts::Windows::UiaUebersetzung
