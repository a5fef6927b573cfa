#pragma once

#include "ui/layout/TeileCollection.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class NavigationView;

/// An area of the program, or a group of them, in a navigation view.
class NavigationViewItem : public ContentControl {
    TERVAN_KLASSE(NavigationViewItem, ContentControl, u"Tervan.UI.Controls")

public:
    /// An element or a path.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Icon)
    /// Behind the name: how many there are, what is new.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Badge)
    Layout::TeileCollection<NavigationViewItem> MenuItems;
    TERVAN_EIGENSCHAFT(bool, IsExpanded)
    /// Off: something happens, but the user stays where he is.
    TERVAN_EIGENSCHAFT(bool, SelectsOnInvoked)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    /// There is only room for the icon.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsKompakt)
    /// Has items of its own.
    TERVAN_LESBARE_EIGENSCHAFT(bool, IstGruppe)
    /// In how many groups it stands.
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, Tiefe)
    NavigationView* NavigationsAnsicht() const;

protected:
    void Aufbau() override;
    /// The gaps between rows belong to them.
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class NavigationView;
    enum class Lage : uint8_t { Bereich, Oben, Unten };
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    static Ref<UIElement> Bereichszeile(VorlagenKontext& kontext);
    static Ref<UIElement> Leisteneintrag(VorlagenKontext& kontext, bool unten);
    void Stehe(Lage lage);
    void GewaehltGeaendert();
    void AufgeklapptGeaendert();
    void GruppeGeaendert();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Schwach<Objekt> ansicht_, gruppe_; // in which it stands
    Lage lage_ = Lage::Bereich;
};

} // namespace Tervan::UI::Controls
