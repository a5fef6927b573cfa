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
    WindowsZeiger() = default;
    ~WindowsZeiger() { Dispose(); }
    WindowsZeiger(const WindowsZeiger&) = delete;

    /// Makes a cursor the current one. Null hides the pointer.
    Win32::HCURSOR Setze(Eingabe::Cursor& cursor);
    Win32::HCURSOR Aktueller() const {
        return aktueller_ ? *aktueller_ : Standard(Eingabe::CursorArt::Arrow);
    }
    void Dispose();

    /// The system's own cursor of a kind; null for None.
    static Win32::HCURSOR Standard(Eingabe::CursorArt art);
    /// The picture as the system takes it. Whoever asks frees it with DeleteObject.
    static Win32::HBITMAP ErzeugeBitmap(const Media::BitmapSource& bild);
    /// Null when the system can't show the picture. Whoever asks frees it with DestroyIcon.
    static Win32::HCURSOR ErzeugeBild(const Media::BitmapSource& bild, uint32_t x, uint32_t y);

private:
    Win32::HCURSOR Handle(Eingabe::Cursor& cursor);

    static constexpr size_t HoechsteAnzahl = 32;
    std::unordered_map<Ref<Eingabe::Cursor>, Win32::HCURSOR> bilder_;
    std::optional<Win32::HCURSOR> aktueller_; // none until the pointer comes: reading shapes takes its time
};

} // namespace Tervan::UI::Hosts::Windows
