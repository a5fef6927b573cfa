#include "ui/hosts/windows/WindowsZeiger.h"

#include "ui/media/raster/PixelFlaeche.h"

#include <algorithm>

namespace Tervan::UI::Hosts::Windows {

using Eingabe::Cursor;
using Eingabe::CursorArt;

void WindowsZeiger::Dispose() {
    for (auto& [_, bild] : bilder_)
        Win32::DestroyIcon(bild);
    bilder_.clear();
    aktueller_.reset();
}

Win32::HCURSOR WindowsZeiger::Setze(Cursor& cursor) { return *(aktueller_ = Handle(cursor)); }

Win32::HCURSOR WindowsZeiger::Handle(Cursor& cursor) {
    if (!cursor.Bild())
        return Standard(cursor.Art());
    if (auto ort = bilder_.find(Ref<Cursor>(&cursor)); ort != bilder_.end())
        return ort->second;
    if (bilder_.size() >= HoechsteAnzahl)
        std::erase_if(bilder_, [&](const auto& eintrag) {
            const bool frei = eintrag.second != aktueller_;
            if (frei)
                Win32::DestroyIcon(eintrag.second);
            return frei;
        });
    Win32::HCURSOR bild =
        ErzeugeBild(*cursor.Bild(), uint32_t(cursor.HotspotX()), uint32_t(cursor.HotspotY()));
    if (!bild)
        return Standard(cursor.Art());
    bilder_.emplace(&cursor, bild);
    return bild;
}

Win32::HCURSOR WindowsZeiger::Standard(CursorArt art) {
    static constexpr int Idc[] = {
        Win32::IDC_ARROW,       Win32::IDC_IBEAM,  Win32::IDC_HAND,   Win32::IDC_WAIT,
        Win32::IDC_APPSTARTING, Win32::IDC_CROSS,  Win32::IDC_HELP,   Win32::IDC_NO,
        Win32::IDC_SIZEALL,     Win32::IDC_SIZENS, Win32::IDC_SIZEWE, Win32::IDC_SIZENESW,
        Win32::IDC_SIZENWSE,
    };
    if (art == CursorArt::None)
        return nullptr;
    return Win32::LoadCursorW(size_t(art) < std::size(Idc) ? Idc[size_t(art)] : Win32::IDC_ARROW);
}

Win32::HBITMAP WindowsZeiger::ErzeugeBitmap(const Media::BitmapSource& bild) {
    uint32_t* bits = nullptr;
    Win32::HBITMAP bitmap = Win32::CreateDIBSection({bild.PixelWidth(), -bild.PixelHeight()}, bits);
    std::ranges::transform(bild.Pixels(), bits, Raster::PixelFlaeche::Entmultipliziert);
    return bitmap;
}

Win32::HCURSOR WindowsZeiger::ErzeugeBild(const Media::BitmapSource& bild, uint32_t x, uint32_t y) {
    Win32::HBITMAP farben = ErzeugeBitmap(bild);
    Win32::HCURSOR zeiger = Win32::CreateIconIndirect({x, y, farben});
    Win32::DeleteObject(farben);
    return zeiger;
}

} // namespace Tervan::UI::Hosts::Windows
