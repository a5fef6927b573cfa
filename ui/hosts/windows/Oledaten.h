#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/eingabe/DataObject.h"

/// What is dragged, as the framework has it and as programs exchange it.
namespace Tervan::UI::Hosts::Windows::Oledaten {

/// Without what only this program understands. Of data with files that don't exist yet, others get only
/// these.
Win32::Ziehgut Von(const Ref<Eingabe::DataObject>& daten);
/// Of the program's own drags the very object that is dragged.
Ref<Eingabe::DataObject> Lies(const Win32::Ziehgut& gut);

} // namespace Tervan::UI::Hosts::Windows::Oledaten
