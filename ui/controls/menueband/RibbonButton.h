#pragma once

#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Controls {

enum class RibbonItemSize : uint8_t {
    Large,  // a label under the icon
    Medium, // beside it
    Small,  // only the icon, if there is one
};
TERVAN_AUFZAEHLUNG(RibbonItemSize, Large, Medium, Small)

/// Icon and label of a button in a ribbon.
class RibbonInhalt : public Layout::StackPanel {
    TERVAN_KLASSE(RibbonInhalt, StackPanel, u"Tervan.UI.Controls")

public:
    /// The icon is an element, or a text whose characters are signs.
    void Baue(Objekt* icon, const std::u16string& label, RibbonItemSize groesse);

private:
    void NimmSymbol(Objekt* icon, double groesse);
};

/// What a ribbon and its groups know of such buttons.
class IRibbonteil {
public:
    RibbonItemSize Groesse() const { return groesse_; }
    void SetGroesse(RibbonItemSize groesse) {
        if (std::exchange(groesse_, groesse) != groesse)
            Baue();
    }
    virtual const std::u16string& KeyTip() const = 0;

protected:
    virtual void Baue() = 0;
    ~IRibbonteil() = default;

    const Ref<RibbonInhalt> anzeige_ = Neu<RibbonInhalt>();

private:
    RibbonItemSize groesse_ = RibbonItemSize::Large;
};

/// A command of a ribbon. Its group decides how large it is.
class RibbonButton : public Button, public IRibbonteil {
    TERVAN_KLASSE(RibbonButton, Button, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Label)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Icon)
    /// The key that runs it after Alt and the key of its tab.
    TERVAN_EIGENSCHAFT(std::u16string, KeyTip)

protected:
    void Aufbau() override;
    void Baue() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void LabelGeaendert(const std::u16string& alt, const std::u16string& neu);
};

/// One that stays on or off.
class RibbonToggleButton : public ToggleButton, public IRibbonteil {
    TERVAN_KLASSE(RibbonToggleButton, ToggleButton, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Label)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Icon)
    TERVAN_EIGENSCHAFT(std::u16string, KeyTip)

protected:
    void Aufbau() override;
    void Baue() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void LabelGeaendert(const std::u16string& alt, const std::u16string& neu);
};

} // namespace Tervan::UI::Controls
