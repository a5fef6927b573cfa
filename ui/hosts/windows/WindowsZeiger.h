#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/media/ImageSource.h"

#include <unordered_map>

namespace Tervan::UI::Hosts::Windows {

/// The cursors of a window as the system shows them. Those made from pictures are
/// kept for as long as there are few.
class WindowsZeiger {
public:
    WindowsZeiger();
    ~WindowsZeiger() { Dispose(); }
    WindowsZeiger(const WindowsZeiger&) = delete;

    /// Makes a cursor the current one. Null hides the pointer.
    Win32::HCURSOR Setze(Eingabe::Cursor& cursor);
    Win32::HCURSOR Aktueller() const { return aktueller_; }
    void Dispose();

    /// The system's own cursor of a kind; null for None.
    static Win32::HCURSOR Standard(Eingabe::CursorArt art);
    /// Null when the system can't show the picture. Whoever asks frees it with DestroyIcon.
    static Win32::HCURSOR ErzeugeBild(const Media::BitmapSource& bild, uint32_t x, uint32_t y);

private:
    Win32::HCURSOR Handle(Eingabe::Cursor& cursor);

    static constexpr size_t HoechsteAnzahl = 32;
    std::unordered_map<Ref<Eingabe::Cursor>, Win32::HCURSOR> bilder_;
    Win32::HCURSOR aktueller_;
};

} // namespace Tervan::UI::Hosts::Windows
