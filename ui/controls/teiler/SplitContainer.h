#pragma once

#include "ui/controls/teiler/GridSplitter.h"
#include "ui/core/CancelEventArgs.h"

namespace Tervan::UI::Controls {

/// The area that keeps its size when the control gets another one.
enum class FixedPanel : uint8_t { None, Panel1, Panel2 };
TERVAN_AUFZAEHLUNG(FixedPanel, None, Panel1, Panel2)

struct SplitterCancelEventArgs : CancelEventArgs {
    /// To where the splitter would go.
    double SplitterDistance = 0;
};

/// Two areas and a bar between them that the user moves.
class SplitContainer : public Control {
    TERVAN_KLASSE(SplitContainer, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SplitterMoved)
    TERVAN_ABLAGE(u"Width=\"200\" Height=\"100\"")

public:
    /// The left or upper area, and the other one.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Panel1)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Panel2)
    /// That of the bar: Vertical puts the areas side by side.
    TERVAN_EIGENSCHAFT(Layout::Orientation, Orientation)
    /// The size of the first area; follows the user.
    TERVAN_EIGENSCHAFT(double, SplitterDistance)
    TERVAN_EIGENSCHAFT(double, SplitterWidth)
    TERVAN_EIGENSCHAFT(double, Panel1MinSize)
    TERVAN_EIGENSCHAFT(double, Panel2MinSize)
    TERVAN_EIGENSCHAFT(Controls::FixedPanel, FixedPanel)
    TERVAN_EIGENSCHAFT(bool, IsSplitterFixed)
    TERVAN_EIGENSCHAFT(bool, Panel1Collapsed)
    TERVAN_EIGENSCHAFT(bool, Panel2Collapsed)

    Ereignis<SplitContainer&, SplitterCancelEventArgs&> SplitterMoving;
    Ereignis<SplitContainer&> SplitterMoved;

protected:
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<Objekt> NimmInhalt(Objekt* neu) { return PruefeInhalt(neu), neu; }
    void Ungueltig();

    bool IstSenkrecht() const { return Orientation() == Layout::Orientation::Vertical; }
    double Ausdehnung(Size groesse) const { return IstSenkrecht() ? groesse.Width : groesse.Height; }
    /// The three tracks; nothing while the grid has others.
    struct Spuren {
        Layout::DefinitionBase &Erste, &Teiler, &Zweite;
    };
    std::optional<Spuren> LiesSpuren() const;
    void WendeAn(double ausdehnung);
    void BaueSpuren();
    void StelleTeile();
    void VerteileGeklappt(const Spuren& spuren);
    void Verteile(const Spuren& spuren, double ausdehnung);
    void SetzeGrenzen(double ausdehnung);
    void SetzeDistanz(double wert);
    void FuehreNach();

    bool VorBewegung(double distanz);
    void NachBewegung();

    // The template's parts; they belong to its tree.
    Ref<Layout::Grid> raster_;
    Ref<UIElement> bereich1_, bereich2_;
    Ref<GridSplitter> teiler_;
    bool neuAnwenden_ = false; // the grid doesn't follow the properties yet
    bool setztSelbst_ = false;
    double letzteAusdehnung_ = 0;
};

} // namespace Tervan::UI::Controls
