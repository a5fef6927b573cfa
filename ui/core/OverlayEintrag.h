#pragma once

#include "ui/core/FrameworkElement.h"

namespace Tervan::UI {

/// Something that lies over the content of a window for a while: a popup, a menu,
/// a tip. Opened on the OverlayEbene of its owner's window, and closed with it.
///
/// Events, inherited values and resources go through the owner, the layout goes
/// through the layer. Who wants to open an entry again keeps a reference to it.
class OverlayEintrag : public FrameworkElement {
    TERVAN_KLASSE(OverlayEintrag, FrameworkElement, u"Tervan.UI")

public:
    explicit OverlayEintrag(UIElement& besitzer) : besitzer_(&besitzer) {}

    /// Null once it is gone.
    UIElement* Besitzer() const { return besitzer_.Hole().get(); }
    UIElement* Child() const { return kind_.get(); }
    void SetChild(Ref<UIElement> kind);
    /// For what may be shown again while it is being closed, and still stands in its last entry then.
    void Uebernimm(const Ref<UIElement>& kind);

    /// Covers the whole window, so that a press beside the child closes the entry; so do Escape and a request
    /// to go back.
    bool SchliesstAusserhalb() const { return schliesstAusserhalb_; }
    void SetSchliesstAusserhalb(bool wert);
    /// Nothing behind it is reached before it has been answered.
    virtual bool IstModal() const { return false; }
    /// An element that can be pressed nevertheless, mostly the one that opened the entry.
    UIElement* Durchlass() const { return durchlass_.Hole().get(); }
    void SetDurchlass(UIElement* element) { durchlass_ = element; }

    /// Where the child stands in the window, unless Platziere knows better.
    Point Position;

    /// The entry wants to be closed. Without handlers it closes itself.
    Ereignis<> SchliessenVerlangt;

    Visual* RoutenEltern() const override { return Besitzer(); }

protected:
    // What kinds of entries decide -----------------------------------------------------------

    /// Where the child stands, from the left top corner of the window, also of a mirrored one. It is kept
    /// inside the window. Content that can scroll may be given less than it wants.
    virtual Point Platziere(Size /*ebene*/, Size& /*kind*/) { return Position; }
    virtual void OnSchliessenVerlangt();
    /// The owner has left the window. The entry is closed after this in any case.
    virtual void OnBesitzerVerloren() {}
    /// Place the entry anew whenever something in the window is shown or hidden.
    virtual bool FolgtSichtbarkeit() const { return false; }

    bool HitTestCore(Point lokal) override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override { return endgueltig; }

private:
    friend class OverlayEbene;
    static void RichteKlasseEin();
    void BeimDruckAusserhalb(RoutedEventArgs& e);
    bool ImDurchlass(Point lokal) const;
    void PlatziereKind();

    Schwach<UIElement> besitzer_;
    Schwach<UIElement> durchlass_;
    Ref<UIElement> kind_;
    bool schliesstAusserhalb_ = false;
};

} // namespace Tervan::UI
