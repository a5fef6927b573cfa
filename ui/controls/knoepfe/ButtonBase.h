#pragma once

#include "ui/controls/knoepfe/Standardtasten.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/core/eingabe/EingabeEreignis.h"
#include "ui/core/eingabe/IWirktBeimLoslassen.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

enum class ClickMode : uint8_t {
    Release, // a press that ends on the control clicks
    Press,   // it clicks as soon as it begins
};
TERVAN_AUFZAEHLUNG(ClickMode, Release, Press)

/// Base of everything that can be clicked: by a pointer, by Space and Enter, or by
/// a call of OnClick. Each click raises Click and then runs the command.
class ButtonBase : public ContentControl, public INimmtEnter, public Eingabe::IWirktBeimLoslassen {
    TERVAN_KLASSE(ButtonBase, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Click)

public:
    static const RoutedEvent<RoutedEventArgs> ClickEvent;
    TERVAN_EIGENSCHAFT(Controls::ClickMode, ClickMode)
    /// While it can't run, the control is disabled.
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)
    /// Held by a pointer that is over the control, or by Space.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsPressed)

    /// Clicks, also a disabled control.
    virtual void OnClick();

    bool NimmtEnter() const override { return IsFocused(); }
    bool WirktBeimLoslassen() const override { return ClickMode() == ClickMode::Release; }
    /// Drawn in the accent colour: switched on, for example.
    virtual bool IstHervorgehoben() const { return false; }

protected:
    virtual void OnIsPressedChanged(bool /*gedrueckt*/) {}
    /// Whether a pointer at that point, in own coordinates, can press the control.
    virtual bool ImKlickbereich(Point punkt, Eingabe::ZeigerArt art) const;
    void SetzeGedrueckt(bool gedrueckt);

    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    ControlTemplate* StandardVorlage() const override;
    bool IsEnabledCore() const override { return befehl_.Ausfuehrbar(); }
    const TervanProperty<bool>* GedruecktEigenschaft() const override { return &IsPressedProperty; }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void TasteRunter(Eingabe::KeyEventArgs& e);
    void TasteHoch(Eingabe::KeyEventArgs& e);
    void Abbrechen(RoutedEventArgs& e);
    bool IstGetroffen(const Eingabe::PointerEventArgs& e) const;
    void KlickeWennAktiv();

    void PruefeCommand();

    Befehle::Befehlswache befehl_;
    Eingabe::Zeigerfang zeiger_{*this};
    bool leertaste_ = false; // is held
};

} // namespace Tervan::UI::Controls
