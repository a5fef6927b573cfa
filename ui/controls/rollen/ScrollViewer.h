#pragma once

#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/core/FrameworkElement.h"
#include "ui/core/eingabe/IFingerschieber.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"
#include "ui/layout/Richtung.h"

namespace Tervan::UI::Controls {
class RangeBase;
class ScrollBar;
struct WertGeaendertArgs;
} // namespace Tervan::UI::Controls

namespace Tervan::UI::Layout {

enum class ScrollBarVisibility : uint8_t {
    Disabled, // the content has to do with the size of the view
    Auto,     // a bar while there is more than fits
    Hidden,   // scrolls, but shows no bar
    Visible,
};
TERVAN_AUFZAEHLUNG(ScrollBarVisibility, Disabled, Auto, Hidden, Visible)

/// Which part of how much is shown.
struct Bildlauf {
    Point Offset;
    Size Extent, Viewport;
    TERVAN_VERBUND(Bildlauf, Offset, Extent, Viewport)
};

class ScrollChangedEventArgs;

/// Shows a part of content that may be larger than itself. Wheel, fingers, scroll
/// bars and elements that want to be seen move the part.
///
/// Ordinary content is laid out whole and then only moved. Content that implements
/// IScrollInhalt scrolls itself.
class ScrollViewer : public FrameworkElement,
                     public Eingabe::IFingerschieber,
                     public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(ScrollViewer, FrameworkElement, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")
    TERVAN_INHALT(Content)
    TERVAN_STANDARDEREIGNIS(ScrollChanged)

public:
    ScrollViewer();
    ~ScrollViewer() override;

    UIElement* Content() const { return inhalt_.get(); }
    void SetContent(Ref<UIElement> inhalt);
    TERVAN_EIGENSCHAFT(ScrollBarVisibility, HorizontalScrollBarVisibility)
    TERVAN_EIGENSCHAFT(ScrollBarVisibility, VerticalScrollBarVisibility)

    /// The point of the content that stands in the left top corner.
    Point Offset() const;
    Size ViewportSize() const { return ausschnitt_; }
    Size ExtentSize() const { return ganz_; }
    /// Raised when any of them has changed, once the layout knows.
    static const RoutedEvent<ScrollChangedEventArgs> ScrollChangedEvent;

    /// Goes as far as the content reaches. NaN leaves an axis as it is.
    void ScrolleZu(Point ziel);
    void ScrolleUm(double dx, double dy);
    /// Moves as little as needed to show a part of the content; of one that is too large, the beginning.
    void ScrollIntoView(const Rect& bereich);
    /// For lists: something is dragged to a place. Near an edge, the view goes on by itself until it is
    /// dragged elsewhere, or nowhere any more.
    void RolleBeimZiehen(std::optional<Point> ort);
    /// For texts: who selects in here holds the pointer, and so gets the wheel, too. The pointer is over
    /// something else then, and moves once more.
    void RadBeimZiehen(Eingabe::PointerWheelEventArgs& e);

    bool SchiebtFinger(uint32_t zeigerId) const override;
    bool SchiebtOderFaengt(Eingabe::PointerEventArgs& e) override;
    void FingerAuf(Eingabe::PointerEventArgs& e) override;
    bool ErwartetFinger(uint32_t zeigerId, Point weg) const override;
    bool Takt(int64_t zeit) override;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    /// One on the content.
    struct Finger {
        uint32_t Id;
        Point Anfang, Offset; // when it was pressed
        Point Ort;            // the last one, and when that was
        int64_t Zeit;
        Point Tempo; // of the view, in units per second
        bool Schiebt = false;
    };
    /// The view goes on by itself, such as after a finger has left.
    struct Schwung {
        const Eingabe::EingabeVerwaltung* Eingabe;
        Point Tempo;
        int64_t Zeit;
        int Leertakte = 0;
        bool BeimZiehen = false; // goes on as fast as ever
    };

    static void RichteKlasseEin();
    void Rad(Eingabe::PointerWheelEventArgs& e);
    void Rolle(Eingabe::PointerWheelEventArgs& e);
    void FingerBewegt(Eingabe::PointerEventArgs& e);
    void FingerAb(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void FingerHinaus(Eingabe::PointerEventArgs& e);
    void BringeInSicht(RequestBringIntoViewEventArgs& e);

    IScrollInhalt* Selbstroller() const;
    Point Erreichbar(Point ziel) const;
    bool KannFangen(Point weg) const;
    bool NimmFinger(Eingabe::PointerEventArgs& e, Point weg);

    void OrdneLeisten();
    Controls::ScrollBar* ZeigeLeiste(Ref<Controls::ScrollBar>& leiste, Orientation richtung, bool gezeigt);
    void LeisteBewegt(Controls::RangeBase& leiste, const Controls::WertGeaendertArgs& e);
    void MeldeBildlauf();

    Ref<UIElement> inhalt_;
    Ref<Controls::ScrollBar> senkrecht_, waagrecht_; // made when they are first shown
    bool fuehrtLeisten_ = false;                     // what they say now comes from here
    Point offset_;                                   // of content that doesn't scroll itself
    Point geordnet_;                                 // the offset for which the content stands where it does
    Size ganz_, ausschnitt_;
    Bildlauf gemeldet_;
    std::optional<Finger> finger_;
    std::optional<Schwung> schwung_;
};

class ScrollChangedEventArgs : public RoutedEventArgs {
public:
    ScrollChangedEventArgs(const Bildlauf& vorher, const Bildlauf& jetzt)
        : RoutedEventArgs(ScrollViewer::ScrollChangedEvent, Abgeleitet()), Vorher(vorher), Jetzt(jetzt) {}

    const Bildlauf Vorher, Jetzt;

    double HorizontalOffset() const { return Jetzt.Offset.X; }
    double VerticalOffset() const { return Jetzt.Offset.Y; }
    double ExtentWidth() const { return Jetzt.Extent.Width; }
    double ExtentHeight() const { return Jetzt.Extent.Height; }
    double ViewportWidth() const { return Jetzt.Viewport.Width; }
    double ViewportHeight() const { return Jetzt.Viewport.Height; }
    double HorizontalChange() const { return Jetzt.Offset.X - Vorher.Offset.X; }
    double VerticalChange() const { return Jetzt.Offset.Y - Vorher.Offset.Y; }
    double ExtentWidthChange() const { return Jetzt.Extent.Width - Vorher.Extent.Width; }
    double ExtentHeightChange() const { return Jetzt.Extent.Height - Vorher.Extent.Height; }
    double ViewportWidthChange() const { return Jetzt.Viewport.Width - Vorher.Viewport.Width; }
    double ViewportHeightChange() const { return Jetzt.Viewport.Height - Vorher.Viewport.Height; }
};

} // namespace Tervan::UI::Layout
