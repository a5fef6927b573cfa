#pragma once

#include "ui/media/PathGeometry.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

enum class InfoBadgeSeverity : uint8_t { Attention, Informational, Success, Caution, Critical };
TERVAN_AUFZAEHLUNG(InfoBadgeSeverity, Attention, Informational, Success, Caution, Critical)

/// A number, a sign or just a dot that says: there is something new.
class InfoBadge : public Control {
    TERVAN_KLASSE(InfoBadge, Control, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Value=\"3\"")

public:
    using Control::SetValue;
    /// Negative: a dot.
    TERVAN_EIGENSCHAFT(int32_t, Value)
    /// Beyond, it shows "99+".
    TERVAN_EIGENSCHAFT(int32_t, MaxValue)
    /// Takes the place of the number.
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    TERVAN_EIGENSCHAFT(InfoBadgeSeverity, Severity)

    std::u16string Anzeige() const;
    bool IstPunkt() const { return !Icon() && Value() < 0; }

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    ControlTemplate* StandardVorlage() const override;

private:
    static void RichteKlasseEin();
    void Geaendert();
};

/// Puts a badge on the right top corner of any element, over everything in the window:
///
///     auto zahl = Neu<InfoBadge>();
///     zahl->SetValue(3);
///     Badge::SetInhalt(*postfach, zahl);
class Badge final : public Objekt {
    TERVAN_KLASSE(Badge, Objekt, u"Tervan.UI.Controls")

public:
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(Ref<UIElement>, Inhalt)
};

} // namespace Tervan::UI::Controls
