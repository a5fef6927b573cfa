#pragma once

#include "ui/controls/andocken/DockDropTarget.h"

namespace Tervan::UI::Controls {

enum class DockKanten : uint8_t;

/// What the user drags in a manager: a content, by its tab or title bar, or a floating window or its edge.
/// There is one drag at a time. While it lasts, places show where the thing can go.
class DockZug {
public:
    explicit DockZug(DockManager& manager) : manager_(manager) {}

    // A press begins it; the thing moves when the pointer has gone a little way.
    void Beginne(DockContent& inhalt, Eingabe::PointerEventArgs& e);
    void Beginne(DockFloatingWindow& fenster, Eingabe::PointerEventArgs& e);
    void BeginneGroesse(DockFloatingWindow& fenster, DockKanten kanten, Eingabe::PointerEventArgs& e);
    /// Nothing goes anywhere; a window stays where it is by now.
    void Beende();
    bool Laeuft() const { return stand_.has_value(); }

    // The events of the manager, and of the floating windows of the desktop. `an`: whose they are.
    void Bewegt(Eingabe::PointerEventArgs& e, UIElement& an);
    void Losgelassen(Eingabe::PointerEventArgs& e, UIElement& an);
    void FangVerloren(Eingabe::PointerEventArgs& e, UIElement& an);
    void Taste(Eingabe::KeyEventArgs& e);

    const std::vector<DockDropTarget>& Ziele() const { return ziele_; }
    /// The one under the pointer, or null.
    const DockDropTarget* Getroffenes() const {
        return getroffenes_ < 0 ? nullptr : &ziele_[size_t(getroffenes_)];
    }

private:
    struct Stand {
        Schwach<UIElement> Faenger; // has captured the pointer
        Schwach<DockContent> Inhalt;
        Schwach<DockFloatingWindow> Fenster;
        uint32_t Zeiger = 0;
        Point Start;
        Rect Lage; // of the window at the start
        DockKanten Kanten{};
        bool Begonnen = false;
        bool NebenReitern = false; // the last move was away from the tabs of the group
    };
    void Beginne(Stand stand, UIElement& faenger, Eingabe::PointerEventArgs& e);
    bool Gilt(const Eingabe::PointerEventArgs& e, const UIElement& an) const;
    Point Punkt(const Eingabe::PointerEventArgs& e, const UIElement& an) const;
    Rect LageIn(const FrameworkElement& element) const;
    Rect Gezeigt(const DockFloatingWindow& fenster) const;

    void BewegeInhalt(DockContent& inhalt, Point ort);
    bool InLeiste(const DockTabGroup& gruppe, Point ort) const;
    void Umordnen(DockTabGroup& gruppe, DockContent& inhalt, Point ort) const;
    void SetzeZiele(std::vector<DockDropTarget> ziele, Point ort);
    std::vector<DockDropTarget> FindeZiele(const std::vector<Ref<DockContent>>& inhalte,
                                           const DockTabGroup* quelle, Point ort,
                                           const DockTabGroup* ausser) const;
    void DockeFenster(DockFloatingWindow& fenster, const DockDropTarget& ziel);

    DockManager& manager_; // owns this
    std::optional<Stand> stand_;
    std::vector<DockDropTarget> ziele_;
    int getroffenes_ = -1;
};

} // namespace Tervan::UI::Controls
