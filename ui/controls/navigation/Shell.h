#pragma once

#include "ui/controls/ansichten/SplitView.h"
#include "ui/controls/navigation/ShellItem.h"

namespace Tervan::UI::Controls {

class Border;
class SelectorBar;

enum class FlyoutBehavior : uint8_t {
    Disabled, // the areas aren't listed
    Flyout,   // a button opens their list
    Locked,   // it is always there
};
TERVAN_AUFZAEHLUNG(FlyoutBehavior, Disabled, Flyout, Locked)

struct ShellNavigatedEventArgs {
    std::u16string VorherOrt, JetztOrt;
};
struct ShellNavigatingEventArgs {
    std::u16string Ziel;
};

/// The frame of a program with three levels: areas in a list at the side, their sections below the page, and
/// the contents of a section above it.
class Shell : public Control {
    TERVAN_KLASSE(Shell, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)
    TERVAN_STANDARDEREIGNIS(Navigated)

public:
    Shell();

    TERVAN_EIGENSCHAFT(Controls::FlyoutBehavior, FlyoutBehavior)
    Layout::TeileCollection<ShellItem> Items;
    ShellItem* CurrentItem() const { return aktueller_.get(); }
    void SetCurrentItem(const Ref<ShellItem>& value);
    /// "//area/section/content", or empty.
    std::u16string Ort() const;
    Ereignis<Shell&, const ShellNavigatedEventArgs&> Navigated;
    Ereignis<Shell&, const ShellNavigatingEventArgs&> Navigating;

    /// Shows what the items say now.
    void Aktualisiere();

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    static void RichteKlasseEin();
    void EintraegeGeaendert();
    void WaehleErsten();
    void MeldeOrt(const std::u16string& vorher);
    void Baue();
    void FuelleListe();
    Ref<UIElement> NeuerListenknopf(size_t index);
    void ZeigeSeite();
    void SchalteBereich() { teiler_->SetIsPaneOpen(!teiler_->IsPaneOpen()); }
    void InhaltGewaehlt(SelectorBar&);
    void SektionGewaehlt(SelectorBar&);

    const Ref<SplitView> teiler_;
    const Ref<Layout::Panel> liste_;
    const Ref<SelectorBar> oben_, unten_;
    const Ref<Border> inhalt_;
    Ref<ShellItem> aktueller_;
    bool steht_ = false;   // it has been chosen or seen
    bool baut_ = false;    // the bars are filled, and nobody has chosen anything
    bool nochmal_ = false; // something has changed since that began
    bool meldet_ = false;
};

} // namespace Tervan::UI::Controls
