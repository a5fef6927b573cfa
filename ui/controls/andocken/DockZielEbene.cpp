/*
 * Draws the places where something dragged can be dropped, and a preview of the one that is hit.
 * The targets come from the manager's DockZug in the manager's coordinates. A layer stands either
 * over the manager or in a floating window; Hier picks the targets that are its own, and OnRender
 * shifts them into its coordinates before Zeichne paints them.
 */
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/Pen.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Media::Color;
using Media::SolidColorBrush;
using Themes::Pinsel;

/// A window of the desktop shows the targets of its own group.
bool DockZielEbene::Hier(const DockDropTarget& ziel) const {
    const auto eigenes = fenster_.Hole();
    const auto* seines = ziel.Group ? ziel.Group->Fenster() : nullptr;
    // Without a window, the layer takes what lies within the manager: targets at its edges, which
    // have no group, groups in the tree, and floating windows that are not native.
    return eigenes ? seines == eigenes.get() : !seines || !seines->Nativ();
}

void DockZielEbene::OnRender(Media::DrawingContext& zeichnung) {
    const auto fenster = fenster_.Hole();
    auto* manager = fenster ? fenster->Manager() : Naechstes<DockManager>();
    // A floating window that is not native leaves the drawing to the manager's layer, which shows
    // its targets already.
    if (!manager || manager->Zug().Ziele().empty() || (fenster && !fenster->Nativ()))
        return;
    // With the window's corner at 500 in the manager, a target at 520 is drawn at 20.
    const Point versatz = fenster ? manager->AusNativ(*fenster, {0, 0}) : Point{0, 0};
    zeichnung.PushTransform({1, 0, 0, 1, -versatz.X, -versatz.Y});
    Zeichne(zeichnung, *manager);
    zeichnung.Pop();
}

namespace {

/// The third of a sign that stands for a side; all of it for the group itself.
Rect Anteil(const Rect& r, std::optional<Dock> seite) {
    if (!seite)
        return r;
    const double b = r.Width / 3, h = r.Height / 3;
    switch (*seite) {
    case Dock::Left:
        return {r.X, r.Y, b, r.Height};
    case Dock::Top:
        return {r.X, r.Y, r.Width, h};
    case Dock::Right:
        return {r.Right() - b, r.Y, b, r.Height};
    default:
        return {r.X, r.Bottom() - h, r.Width, h};
    }
}

Pinsel MitAlpha(Color farbe, uint8_t alpha) {
    farbe.A = alpha;
    return Neu<SolidColorBrush>(farbe);
}

} // namespace

void DockZielEbene::Zeichne(Media::DrawingContext& zeichnung, DockManager& manager) {
    auto suche = [&](const Themes::Farbschluessel& schluessel, Color sonst) -> Pinsel {
        const auto gefunden = TryFindResource(schluessel);
        return gefunden && *gefunden ? *gefunden : Neu<SolidColorBrush>(sonst);
    };
    const Pinsel vomTheme = suche(Themes::Farben::Akzent, {255, 0, 0x78, 0xD7});
    // The accent is needed as a colour, to vary its alpha. A theme brush that is not a solid one
    // has none to give, so the fixed colour stands in for it.
    const auto* einfarbig = Als<SolidColorBrush>(vomTheme);
    const Color akzent = einfarbig ? einfarbig->Color() : Color{255, 0, 0x78, 0xD7};
    const Pinsel voll = MitAlpha(akzent, 255), matt = MitAlpha(akzent, 160);
    // The surface of the theme lets what is below shine through.
    const Pinsel grund = suche(Themes::Farben::FensterHintergrund, {255, 255, 255, 255}),
                 flaeche = suche(Themes::Farben::Flaeche, {255, 255, 255, 255});
    const auto rand = Neu<Media::Pen>(suche(Themes::Farben::RandStark, {255, 128, 128, 128}), 1);
    const auto linie = Neu<Media::Pen>(voll, 1);

    const DockDropTarget* getroffenes = manager.Zug().Getroffenes();
    // Drawn before the buttons, so that the preview does not cover them.
    if (getroffenes && Hier(*getroffenes))
        zeichnung.DrawRectangle(MitAlpha(akzent, 64), Neu<Media::Pen>(voll, 2), getroffenes->Preview);
    for (const DockDropTarget& ziel : manager.Zug().Ziele()) {
        if (!Hier(ziel))
            continue;
        zeichnung.DrawRoundedRectangle(grund, nullptr, ziel.Button, 4, 4);
        zeichnung.DrawRoundedRectangle(flaeche, rand, ziel.Button, 4, 4);
        // A button of 32 leaves a sign of 20, of which a side fills a third.
        const Rect innen{ziel.Button.X + 6, ziel.Button.Y + 6, ziel.Button.Width - 12,
                         ziel.Button.Height - 12};
        // Compared by address, so the loop must go over the targets by reference; a copy would
        // never be the one that was hit.
        zeichnung.DrawRectangle(&ziel == getroffenes ? voll : matt, nullptr, Anteil(innen, ziel.Side));
        zeichnung.DrawRectangle(nullptr, linie, innen);
    }
}

} // namespace Tervan::UI::Controls
