#pragma once

#include "ui/controls/andocken/DockTabGroup.h"
#include "ui/controls/fenster/Window.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI::Controls {

class Border;
class DockManager;
class DockSchwebefenster;
class DockZielEbene;
class MenuItem;

/// The edges of a window by which it is resized; a corner has two.
enum class DockKanten : uint8_t { Keine = 0, Links = 1, Oben = 2, Rechts = 4, Unten = 8 };
TERVAN_FLAGGEN(DockKanten, Keine, Links, Oben, Rechts, Unten)

/// A group that was torn off. It floats over the layout, or stands in a window of the desktop.
class DockFloatingWindow : public Control {
    TERVAN_KLASSE(DockFloatingWindow, Control, u"Tervan.UI.Controls")

public:
    DockFloatingWindow(DockManager& manager, Ref<DockTabGroup> gruppe, const Rect& lage);

    /// In the manager's coordinates, also in a window of the desktop. May lie outside: what is shown stays in
    /// reach.
    TERVAN_EIGENSCHAFT(Rect, FloatingBounds)
    TERVAN_EIGENSCHAFT(bool, IsActive)
    /// The layout had another size when the bounds were chosen. All of the window is shown then.
    bool KommtVonAnderswo = false;

    DockManager* Manager() const;
    DockTabGroup& Gruppe() const { return *gruppe_; }
    /// That of the selected content.
    std::u16string Title() const;

    /// The window of the desktop, or null.
    DockSchwebefenster* Nativ() const { return nativ_.Hole().get(); }
    void SetNativ(DockSchwebefenster* fenster);

    DockKanten KantenBei(Point ort) const;
    /// The bounds after an edge was dragged. They don't get too small, and the opposite edge stays.
    static Rect Gezogen(const Rect& start, DockKanten kanten, double dx, double dy);

protected:
    void Aufbau() override;
    bool HitTestCore(Point lokal) override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    static void RichteKlasseEin();
    void LageGeaendert();
    void Aktualisiere();
    void WahlGeaendert(DockTabGroup&) { Aktualisiere(); }
    void SchliesseAlle(UIElement&, RoutedEventArgs&);
    void DockeAn(UIElement&, RoutedEventArgs&);
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    bool IstDoppelt(const Eingabe::PointerEventArgs& e);

    const Schwach<DockManager> manager_;
    const Ref<DockTabGroup> gruppe_;
    const Rect anfangslage_;
    Schwach<DockSchwebefenster> nativ_;
    struct Druck {
        int64_t Zeit;
        Point Ort;
    };
    std::optional<Druck> letzterDruck_; // on the title bar
};

/// Holds the floating windows over the layout, each where it wants to be, but in reach.
class DockSchwebeEbene : public Layout::Panel {
    TERVAN_KLASSE(DockSchwebeEbene, Panel, u"Tervan.UI.Controls")

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    Size groesse_; // for which the windows have their places
};

/// A window of the desktop around a floating one.
class DockSchwebefenster : public Window {
    TERVAN_KLASSE(DockSchwebefenster, Window, u"Tervan.UI.Controls")

public:
    explicit DockSchwebefenster(Ref<DockFloatingWindow> inhalt = nullptr) : inhalt_(std::move(inhalt)) {}

    /// Gives the floating window back, and closes.
    void Entlasse();
    /// The title has changed.
    void Aktualisiere(const std::u16string& titel);
    void ZeichneZieleNeu();

protected:
    void Aufbau() override;
    void OnClosing(CancelEventArgs& e) override;
    void OnClosed() override;

private:
    void Uebernimm();
    void LageGeaendert(Window&) { Uebernimm(); }
    void DockeAn(UIElement&, RoutedEventArgs&);

    Ref<DockFloatingWindow> inhalt_; // nothing once it has been given back
    Ref<Border> rahmen_;
    Ref<DockZielEbene> ziele_;
    Ref<MenuItem> andocken_; // in the window menu
};

} // namespace Tervan::UI::Controls
