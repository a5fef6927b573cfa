#pragma once

#include "ui/core/OverlayEbene.h"

namespace Tervan::UI::Automation {
class IAutomationsBeobachter;
}
namespace Tervan::UI::Layout {
enum class TastaturAnpassung : uint8_t;
}

namespace Tervan::UI {

/// The topmost element of a window: holds the content and, in front of it, what
/// is open over it. Keeps the content clear of the system's bars and of a keyboard
/// on the screen.
class Fensterwurzel : public FrameworkElement {
    TERVAN_KLASSE(Fensterwurzel, FrameworkElement, u"Tervan.UI")

public:
    explicit Fensterwurzel(UIElement& inhalt) : inhalt_(&inhalt) {}

    /// That of the window in which the visual stands, or null.
    static Fensterwurzel* Von(const Visual& v);

    UIElement* Inhalt() const { return inhalt_.get(); }
    OverlayEbene& Overlays() const { return *overlays_; }
    /// Closes what is open and lets the content go.
    void LoeseInhalt();

    /// How far the system's bars and the keyboard on the screen reach into the window.
    void SetzeEinzuege(const Thickness& sicher, const Thickness& tastatur);
    /// Keeps the focused text in sight of a keyboard on the screen, once the layout is up to date.
    void ZeigeFokus();
    /// The content treats the edges in another way.
    void EinzuegeGeaendert();

    /// For what must follow the layout: raised after each pass.
    Ereignis<> NachLayout;
    /// Who keeps the picture of the window for assistive programs. Clears this when it goes.
    Automation::IAutomationsBeobachter* Beobachter = nullptr;

protected:
    void Aufbau() override;
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    friend class LayoutManager;
    static void RichteKlasseEin();
    void BeimTastendruckVorab(Eingabe::KeyEventArgs& e);
    void BeimZurueckVorab(RoutedEventArgs& e);

    /// What the root keeps free around the content, and what is left for the content to keep free.
    struct Aufteilung {
        Thickness Inhalt, Rest;
    };
    Aufteilung TeileAuf() const;
    Layout::TastaturAnpassung Anpassung() const;
    void Nachlauf();
    void ZeigeFokusJetzt();

    Ref<UIElement> inhalt_;
    Ref<OverlayEbene> overlays_;
    Thickness sicher_, tastatur_;
    Thickness gemessenerRand_; // that of the last measure
    Size groesse_;             // that of the last arrange
    double hub_ = 0;           // how far the content stands higher because of the keyboard
    bool fokusZeigen_ = false; // after the next layout pass
};

} // namespace Tervan::UI
