/*
 * Turns each SVG drawing of the document into a page of its own, centred on the paper within a
 * margin. Groesse finds the size a drawing gets there, and Seiten places it.
 */
#include "ui/controls/seiten/LayoutDocument.h"

#include "basis/fehler/Ausnahme.h"
#include "global/svg/SvgZeichnung.h"

namespace Tervan::UI::Controls {

using Global::Grafik::Size;
using Global::Szenen::PageSize;
using Global::Szenen::Seitenszene;

namespace {

constexpr double Rand = 36; // half an inch, which printers can't reach

/// One that can't be read takes all the room: the page will say so there.
Size Groesse(const Bytes& zeichnung, Size platz) {
    try {
        const Size eigene = Global::Svg::SvgZeichnung::Groesse(zeichnung);
        // The 1.0 keeps small drawings from being enlarged. One of 1000 by 400 in a room of 500 by
        // 600 gets a factor of 0.5 and becomes 500 by 200.
        const double s = std::min({1.0, platz.Width / eigene.Width, platz.Height / eigene.Height});
        return {eigene.Width * s, eigene.Height * s};
    } catch (const InvalidDataException&) {
        return platz;
    }
}

} // namespace

std::vector<Ref<Seitenszene>> LayoutDocument::Seiten(PageSize papier) const {
    // Paper narrower than both margins would leave a negative room, so at least 1 point remains.
    const Size platz{std::max(papier.Width - 2 * Rand, 1.0), std::max(papier.Height - 2 * Rand, 1.0)};
    std::vector<Ref<Seitenszene>> seiten;
    for (const Bytes& zeichnung : zeichnungen_) {
        const auto [breite, hoehe] = Groesse(zeichnung, platz);
        auto seite = Neu<Seitenszene>(papier);
        seite->Fuege(u"DrawSvgInFrame", std::make_shared<const Bytes>(zeichnung), (papier.Width - breite) / 2,
                     (papier.Height - hoehe) / 2, breite, hoehe);
        seiten.push_back(std::move(seite));
    }
    return seiten;
}

} // namespace Tervan::UI::Controls
