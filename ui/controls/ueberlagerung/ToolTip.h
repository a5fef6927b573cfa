#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI {
class Fensterwurzel;
}

namespace Tervan::UI::Controls {

/// The small box with help beside the pointer.
class ToolTip : public ContentControl {
    TERVAN_KLASSE(ToolTip, ContentControl, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

/// Shows help for the element on which the pointer rests:
///
///     ToolTipService::SetToolTip(*knopf, u"Speichert alle Dateien");
class ToolTipService : public Objekt {
    TERVAN_KLASSE(ToolTipService, Objekt, u"Tervan.UI.Controls")

public:
    /// A text, an element or a ToolTip of its own.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<Objekt>, ToolTip)

    // In milliseconds, up to a minute.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, InitialShowDelay)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, ShowDuration)
    /// So soon after another tip, the next one doesn't wait.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(int32_t, BetweenShowDelay)

private:
    class Dienst;
    static const TervanProperty<Ref<Objekt>> DienstProperty; // on the root of a window
    static void RichteKlasseEin();
    static void HilfetextNachfuehren(UIElement& element, Objekt* alt, Objekt* neu);
    static Dienst& Von(Fensterwurzel& fenster);
    template <typename TArgs>
    static void Verberge(Fensterwurzel& fenster, TArgs&);
};

} // namespace Tervan::UI::Controls
