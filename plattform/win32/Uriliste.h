#pragma once

#include "plattform/win32/Win32.h"

/// Files and addresses as programs hand them over: one URI in each line.
namespace Tervan::Win32::Uriliste {

/// The files, or else the address.
std::string Von(const Ziehgut& gut);
/// Adds what is in a list that comes from outside. Lines that are neither are skipped.
void Lies(std::string_view liste, Ziehgut& gut);

} // namespace Tervan::Win32::Uriliste
