#pragma once

#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

/// Content on a surface of its own, which can be clicked as a whole.
class Card : public ContentControl {
    TERVAN_KLASSE(Card, ContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Click)
    TERVAN_ABLAGE(u"Header=\"Titel\" Content=\"Inhalt\" Width=\"200\"")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Footer)
    /// How far it stands out, from 0 to 5.
    TERVAN_EIGENSCHAFT(int32_t, Elevation)
    TERVAN_EIGENSCHAFT(bool, IsClickable)
    static const RoutedEvent<RoutedEventArgs> ClickEvent;

    virtual void OnClick();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    Ref<Objekt> NimmTeil(Objekt* neu) { return PruefeInhalt(neu), neu; }
    void KlickbarGeaendert();
    void KlickeWennAktiv();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void Taste(Eingabe::KeyEventArgs& e);

    Eingabe::Zeigerfang zeiger_{*this};
};

} // namespace Tervan::UI::Controls
