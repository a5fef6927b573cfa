/*
 * Collects accent colour, dark mode, contrast, font and animation settings into one value, with a
 * default for what can't be read. High contrast comes last because its palette overrides the dark
 * setting.
 */
#include "ui/hosts/windows/Systemdarstellung.h"

#include "plattform/win32/Win32.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Win32;

SystemDarstellung Systemdarstellung::Lies() {
    // Read as 0xRRGGBB; the default 0x0078D4 gives 0, 120, 212. The top byte is ignored and the
    // colour made opaque.
    const uint32_t akzent = DwmGetColorizationColor().value_or(0x0078D4);
    std::u16string schrift = GetMessageFontW();
    // A missing theme value is not equal to 0, so it counts as light.
    SystemDarstellung gelesen{.Akzent = {255, uint8_t(akzent >> 16), uint8_t(akzent >> 8), uint8_t(akzent)},
                              .Dunkel = RegGetValueW(u"AppsUseLightTheme") == 0u,
                              .HoherKontrast = SystemParametersInfoW(SPI_GETHIGHCONTRAST),
                              .Systemschrift = schrift.empty() ? u"Segoe UI Variable" : std::move(schrift),
                              .BewegungReduziert = !SystemParametersInfoW(SPI_GETCLIENTAREAANIMATION)};
    if (gelesen.HoherKontrast) {
        gelesen.Kontrastfarben = Kontrastfarben(GetSysColor);
        gelesen.Dunkel = gelesen.Kontrastfarben->IstDunkel();
    }
    return gelesen;
}

// Taking the lookup as a function lets other palettes than the system's be converted.
Themes::Systemfarben Systemdarstellung::Kontrastfarben(uint32_t (*farbe)(int)) {
    auto lies = [&](int index) { return AusColorref(farbe(index)); };
    return {.Fenster = lies(COLOR_WINDOW),
            .FensterText = lies(COLOR_WINDOWTEXT),
            .Hervorhebung = lies(COLOR_HIGHLIGHT),
            .HervorhebungText = lies(COLOR_HIGHLIGHTTEXT),
            .Schaltflaeche = lies(COLOR_BTNFACE),
            .SchaltflaecheText = lies(COLOR_BTNTEXT),
            .Verweis = lies(COLOR_HOTLIGHT),
            .TextAus = lies(COLOR_GRAYTEXT)};
}

// A COLORREF has red in its lowest byte, the reverse of the accent above: 0x0000FF is pure red.
Media::Color Systemdarstellung::AusColorref(uint32_t farbe) {
    return {255, uint8_t(farbe), uint8_t(farbe >> 8), uint8_t(farbe >> 16)};
}

} // namespace Tervan::UI::Hosts::Windows
