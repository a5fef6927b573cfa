#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/eingabe/EingabeEreignis.h"

#include <optional>

/// What messages mean to the framework. The system counts in pixels, the
/// framework in units of 1/96 inch; the scale says how many pixels one unit has.
namespace Tervan::UI::Hosts::Windows::Uebersetzer {

using Eingabe::EingabeEreignis;
using Eingabe::Key;
using Eingabe::ModifierKeys;
using Media::Point;
using Media::Size;

double SkalierungAusDpi(uint32_t dpi);
Point InEinheiten(Point pixel, double skalierung);
/// A length that a window can have.
int32_t Pixel(double laenge);
/// A place in a window.
int32_t Ort(double pixel);

struct Pixelmass {
    int32_t Breite, Hoehe;
};
Pixelmass InPixel(Size groesse, double skalierung);

Point LageAusLParam(intptr_t lParam);
Size GroesseAusWmSize(intptr_t lParam, double skalierung);

// Nothing for messages of other kinds.
std::optional<EingabeEreignis> Maus(uint32_t message, uintptr_t wParam, intptr_t lParam, double skalierung,
                                    ModifierKeys modifikatoren, int64_t zeit);
std::optional<EingabeEreignis> Rad(uint32_t message, uintptr_t wParam, Point ort, double skalierung,
                                   ModifierKeys modifikatoren, int64_t zeit);
std::optional<EingabeEreignis> Zeiger(uint32_t message, const Win32::POINTER_INFO& zeiger, Point ort,
                                      double skalierung, ModifierKeys modifikatoren, int64_t zeit,
                                      float druck);
std::optional<EingabeEreignis> Tastatur(uint32_t message, uintptr_t wParam, intptr_t lParam,
                                        ModifierKeys modifikatoren, int64_t zeit);
Key Taste(uint32_t virtuelle, intptr_t lParam);
/// How hard a pen presses, from 0 to 1; in the middle while that isn't known.
float Stiftdruck(uint32_t maske, uint32_t druck, bool kontakt);

} // namespace Tervan::UI::Hosts::Windows::Uebersetzer
