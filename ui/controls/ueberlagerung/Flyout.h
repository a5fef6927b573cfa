#pragma once

#include "ui/controls/ueberlagerung/FlyoutBase.h"
#include "ui/core/OverlayEbene.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

/// Any element on a surface beside another one.
class Flyout : public FlyoutBase {
    TERVAN_KLASSE(Flyout, FlyoutBase, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)

public:
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Content)
    /// Around the content.
    Thickness Innenrand{8, 8, 8, 8};

    // The look of what drops down; themes set it.
    static constexpr RessourcenSchluessel<Ref<Media::Brush>> KlappeFlaeche{u"Theme.KlappknopfKlappeFlaeche"},
        KlappeRand{u"Theme.KlappknopfKlappeRand"};
    static constexpr RessourcenSchluessel<UI::CornerRadius> KlappeRadius{u"Theme.KlappknopfKlappeRadius"};
    /// A lower edge twice as thick.
    static constexpr RessourcenSchluessel<bool> KlappeSchatten{u"Theme.KlappknopfKlappeSchatten"};
    /// Gives that look to a surface that opens for `ziel`.
    static void GestalteFlaeche(Border& flaeche, const UIElement& ziel);
    /// The same in a template.
    static void GestalteFlaeche(Border& flaeche, VorlagenKontext& kontext);

    /// A view that scrolls where there is no room for its content. The scroll viewer fills it in.
    static inline Ref<UIElement> (*Rollend)(Ref<UIElement> inhalt) = nullptr;

protected:
    bool OeffneAn(UIElement& ziel, std::optional<Point> punkt) override;
    void SchliesseInhalt() override;

private:
    class FlyoutEintrag;
    void InhaltGeaendert();
    bool OeffneFlaeche(OverlayEbene& ebene, const Ref<OverlayEintrag>& eintrag);
    Point Lage(const UIElement& ziel, Size ebene, Size kind) const;

    Schwach<OverlayEintrag> eintrag_; // while open; it holds this flyout
    Ref<Border> flaeche_, traeger_;   // the surface, and what holds the content on it
};

} // namespace Tervan::UI::Controls
