#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/core/dienste/Systemansichten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Controls {

/// The place of something that the system draws, in front of the window. Where the host has no such view, the
/// element shows what would stand there.
class NativeControlHost : public FrameworkElement, public Eingabe::ISystemansichtHalter {
    TERVAN_KLASSE(NativeControlHost, FrameworkElement, u"Tervan.UI.Controls")

public:
    bool Nachfuehren(Eingabe::EingabeVerwaltung& eingabe) override;
    void Trenne() override;

protected:
    // What kinds of views decide ------------------------------------------------------------

    virtual Dienste::Systemansichtsart Art() const = 0;
    /// The view is there.
    virtual void Verbunden(Dienste::Systemansicht& ansicht) = 0;
    /// It is about to go.
    virtual void Getrennt(Dienste::Systemansicht& ansicht) = 0;

    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    /// Where the view stands in the window, and what of it can be seen.
    struct Stand {
        bool Sichtbar = false;
        Rect Lage, Ausschnitt;
        bool operator==(const Stand&) const = default;
    };
    Stand Lage() const;
    void SetzeAnsicht(Ref<Dienste::Systemansicht> ansicht);

    Ref<UIElement> platzhalter_;
    Ref<Dienste::Systemansicht> ansicht_;
    Eingabe::EingabeVerwaltung* eingabe_ = nullptr; // that asks after each frame; only compared
    bool versucht_ = false;                         // the host was asked for a view
    Stand gemeldet_;
};

} // namespace Tervan::UI::Controls
