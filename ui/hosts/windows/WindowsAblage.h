#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/eingabe/DragDrop.h"

namespace Tervan::UI::Hosts::Windows {

class WindowsFenster;

/// Brings drags over a window to its elements, and what they make of them back.
class WindowsAblage final : public Win32::IDropTarget {
public:
    explicit WindowsAblage(WindowsFenster& fenster) : fenster_(fenster) {}

    uint32_t DragEnter(const Win32::Ziehgut& gut, uintptr_t tasten, Win32::POINT ort,
                       uint32_t erlaubt) override;
    uint32_t DragOver(uintptr_t tasten, Win32::POINT ort, uint32_t erlaubt) override;
    void DragLeave() override;
    uint32_t Drop(uintptr_t tasten, Win32::POINT ort, uint32_t erlaubt) override;

private:
    uint32_t Melde(Eingabe::EingabeArt art, Ref<Eingabe::DataObject> daten, uintptr_t tasten,
                   Win32::POINT ort, uint32_t erlaubt);

    WindowsFenster& fenster_;
};

} // namespace Tervan::UI::Hosts::Windows
