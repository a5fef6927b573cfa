/*
 * Passes the four steps of a drag (entering, moving, leaving and dropping) on to the window, which
 * answers with the effect that a drop would have there. All of them run through one function,
 * which translates the keys, limits the answer and turns an exception into no effect. Only
 * entering reads the dragged data; the later steps pass null for it.
 */
#include "ui/hosts/windows/WindowsAblage.h"

#include "ui/core/Anwendung.h"
#include "ui/hosts/windows/Oledaten.h"
#include "ui/hosts/windows/WindowsFenster.h"

namespace Tervan::UI::Hosts::Windows {

using Eingabe::DataObject;
using Eingabe::DragDropEffects;
using Eingabe::EingabeArt;
using Eingabe::ModifierKeys;

namespace {

// MK_SHIFT together with MK_CONTROL gives Shift | Control; other bits, such as those of the mouse
// buttons, are left out.
ModifierKeys Modifikatoren(uintptr_t tasten) {
    ModifierKeys unten = ModifierKeys::None;
    for (auto [taste, m] : {std::pair(Win32::MK_SHIFT, ModifierKeys::Shift),
                            {Win32::MK_CONTROL, ModifierKeys::Control},
                            {Win32::MK_ALT, ModifierKeys::Alt}})
        if (tasten & taste)
            unten = unten | m;
    return unten;
}

} // namespace

uint32_t WindowsAblage::DragEnter(const Win32::Ziehgut& gut, uintptr_t tasten, Win32::POINT ort,
                                  uint32_t erlaubt) {
    return Melde(EingabeArt::AblageDarueber, Oledaten::Lies(gut), tasten, ort, erlaubt);
}

uint32_t WindowsAblage::DragOver(uintptr_t tasten, Win32::POINT ort, uint32_t erlaubt) {
    return Melde(EingabeArt::AblageDarueber, nullptr, tasten, ort, erlaubt);
}

// Leaving brings neither keys nor effects, and nobody asks for the answer.
void WindowsAblage::DragLeave() { Melde(EingabeArt::AblageVerlassen, nullptr, 0, {}, 0); }

uint32_t WindowsAblage::Drop(uintptr_t tasten, Win32::POINT ort, uint32_t erlaubt) {
    return Melde(EingabeArt::AblageAbgelegt, nullptr, tasten, ort, erlaubt);
}

/// The other program learns nothing of failures here, except that nothing was taken.
uint32_t WindowsAblage::Melde(EingabeArt art, Ref<DataObject> daten, uintptr_t tasten, Win32::POINT ort,
                              uint32_t erlaubt) {
    const Ref<WindowsFenster> halt(&fenster_); // a handler may close it
    const auto wirkungen = DragDropEffects(erlaubt);
    SignalArgs::Bereich bereich;
    try {
        // Cut down to what the source allows: if that is only Copy, an answer of Copy | Move
        // leaves Copy.
        return uint32_t(wirkungen &
                        halt->MeldeAblage(art, std::move(daten), Modifikatoren(tasten), ort, wirkungen));
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
        return Win32::DROPEFFECT_NONE;
    }
}

} // namespace Tervan::UI::Hosts::Windows
