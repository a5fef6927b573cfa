#pragma once

#include "ui/core/OverlayEintrag.h"

namespace Tervan::UI {

/// Lies over the content of a window and holds what is open there, the last
/// opened in front.
class OverlayEbene : public FrameworkElement {
    TERVAN_KLASSE(OverlayEbene, FrameworkElement, u"Tervan.UI")

public:
    ~OverlayEbene() override;

    /// That of the window in which the element stands, or null.
    static OverlayEbene* Von(const Visual& element);

    /// The same for who wants to open something: null also while the window is being emptied.
    static OverlayEbene* FuerNeues(const Visual& element);

    /// The owner must stand in this window.
    void Oeffne(Ref<OverlayEintrag> eintrag);
    /// Does nothing when the entry isn't open here.
    void Schliesse(OverlayEintrag& eintrag);
    /// The frontmost entry that closes with Escape, or null.
    OverlayEintrag* Oberstes() const;
    /// Asks it to do so; false when there is none.
    bool SchliesseOberstes();
    /// The frontmost entry that has to be answered first, or null.
    OverlayEintrag* Modaler() const;
    /// While this runs, nothing can be opened.
    void SchliesseAlle();

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    void KindEntfernt(Visual& kind, Visual& wurzel) override;

private:
    friend class Fensterwurzel;
    friend class UIElement;
    friend class Visual;
    void PlatziereAlle();
    /// Closes what belongs to elements that have left the window.
    void TeilbaumEntfernt(Visual& teilbaum);
    void SichtbarkeitImFensterGeaendert();
    template <typename F>
    void LoeseVonBesitzern(F&& betroffen);

    bool wirdGeleert_ = false;
};

} // namespace Tervan::UI
