#include "ui/themes/Fluent.h"

#include "basis/text/Text.h"
#include "ui/themes/Farben.h"

#include <deque>
#include <mutex>

namespace Tervan::UI::Themes {

namespace {

// Whoever has controls has this file, so their windows have a look from the start on.
[[maybe_unused]] const bool istStandard = (Theme::SetzeStandard(Fluent::Hell), true);

const Farbwert textfarbe{Theme::Textfarbe, Farben::TextPrimaer};
const Masswert schriftgroesse{Theme::Schriftgroesse, 14};
const std::u16string Hausschrift = u"Segoe UI Variable";

Ref<Theme> Baue(bool dunkel, std::optional<Media::Color> akzent, const std::u16string& schrift) {
    auto theme = Neu<Theme>(dunkel ? u"Fluent dunkel" : u"Fluent hell");
    theme->Designsprache = Designsprache::Fluent;
    theme->Dunkel = dunkel;
    const Media::Color eigener =
        dunkel ? Media::Color{0xFF, 0x60, 0xCD, 0xFF} : Media::Color{0xFF, 0x00, 0x5F, 0xB8};
    theme->Ressourcen->Setze(Theme::Schriftfamilie, schrift);
    Themenwert::TrageAlle(*theme->Ressourcen,
                          {dunkel, akzent ? Fluent::Abgeleitet(*akzent, dunkel) : eigener});
    theme->Ressourcen->FriereEin();
    return theme;
}

} // namespace

Theme& Fluent::Hell() {
    static const Ref<Theme> theme = Baue(false, {}, Hausschrift);
    return *theme;
}
Theme& Fluent::Dunkel() {
    static const Ref<Theme> theme = Baue(true, {}, Hausschrift);
    return *theme;
}

Ref<Theme> Fluent::Erzeuge(bool dunkel, std::optional<Media::Color> akzent, std::u16string_view schrift) {
    struct Eintrag {
        bool Dunkel;
        std::optional<Media::Color> Akzent;
        std::u16string Schrift;
        Ref<Theme> Gebaut;
    };
    static std::mutex sperre;
    static std::deque<Eintrag> gebaute;
    constexpr size_t hoechstens = 16;

    if (IstLeer(schrift))
        schrift = Hausschrift;
    if (!akzent && schrift == Hausschrift)
        return dunkel ? &Dunkel() : &Hell();
    std::lock_guard wache(sperre);
    for (const Eintrag& e : gebaute)
        if (e.Dunkel == dunkel && e.Akzent == akzent && e.Schrift == schrift)
            return e.Gebaut;
    Eintrag neu{dunkel, akzent, std::u16string(schrift), nullptr};
    neu.Gebaut = Baue(dunkel, akzent, neu.Schrift);
    if (gebaute.size() == hoechstens)
        gebaute.pop_front();
    return gebaute.emplace_back(std::move(neu)).Gebaut;
}

void Fluent::Registriere(const Typ& klasse, Theme::Stilfabrik fabrik) {
    Theme::RegistriereStandard(klasse, fabrik);
}

Media::Color Fluent::Abgeleitet(Media::Color farbe, bool dunkel) {
    auto kanal = [&](double c) { return uint8_t(std::lround(dunkel ? c + (255 - c) * 0.6 : c - c * 0.2)); };
    return {255, kanal(farbe.R), kanal(farbe.G), kanal(farbe.B)};
}

} // namespace Tervan::UI::Themes
