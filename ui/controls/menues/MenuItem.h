#pragma once

#include "ui/controls/listen/HeaderedItemsControl.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Controls {

class Border;
class MenuBase;
class Popup;

enum class MenuItemRole : uint8_t {
    TopLevelItem, // in the menu bar
    TopLevelHeader,
    SubmenuItem, // everywhere else
    SubmenuHeader,
};
TERVAN_AUFZAEHLUNG(MenuItemRole, TopLevelItem, TopLevelHeader, SubmenuItem, SubmenuHeader)

/// An entry of a menu. Without items it does something when it is clicked, with
/// items it opens a menu of its own.
///
///     auto oeffnen = Neu<MenuItem>();
///     oeffnen->SetHeader(u"Ö_ffnen …"); // the key F chooses it
///     oeffnen->SetCommand(befehl);
///     datei->Items().Add(oeffnen);
class MenuItem : public HeaderedItemsControl, public Dienste::IMenueelement {
    TERVAN_KLASSE(MenuItem, HeaderedItemsControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Click)

public:
    /// Raised when the menu has closed.
    static const RoutedEvent<RoutedEventArgs> ClickEvent;
    /// Runs after Click. While it can't run, the entry is disabled.
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)

    /// A click turns IsChecked round.
    TERVAN_EIGENSCHAFT(bool, IsCheckable)
    TERVAN_EIGENSCHAFT(bool, IsChecked)
    /// The keys that do the same. Only shown: an InputBinding makes them work.
    TERVAN_EIGENSCHAFT(std::u16string, InputGestureText)

    TERVAN_EIGENSCHAFT(bool, IsSubmenuOpen)
    TERVAN_LESBARE_EIGENSCHAFT(MenuItemRole, Role)
    /// The header as it is shown: a text without the mark of its access key.
    TERVAN_LESBARE_EIGENSCHAFT(Ref<Objekt>, AnzeigeKopf)

    /// What a click does. Nothing while the entry is disabled.
    virtual void OnClick();
    /// Clicks, or opens the submenu; on request its first entry gets the focus.
    void Betaetige(bool fokussiereErsten);
    void WaehleNativ() override;

    bool HatZugriffstaste(char16_t zeichen) const;
    /// What keys and typed characters mean as access keys; 0 for those that are none.
    static char16_t Zeichen(Eingabe::Key taste);
    static char16_t ZeichenAusText(char32_t zeichen);

    // For templates ------------------------------------------------------------------------

    /// Fills the row: check mark, header, keys, arrow.
    static void Zeile(VorlagenKontext& kontext, Border& zeile, const Ref<UIElement>& haken,
                      const Ref<UIElement>& pfeil);
    /// The submenu on a surface, PART_Popup.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche);

    // For menus ------------------------------------------------------------------------------

    /// Escape: closes the submenu, or else the menu in which the entry stands.
    void GeheHinaus();
    /// Has a container of `besitzer` show its item.
    static void Vorbereiten(ItemsControl& besitzer, UIElement& container, Objekt* item);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
    bool IsEnabledCore() const override { return befehl_.Ausfuehrbar(); }
    bool IsItemItsOwnContainerOverride(Objekt* item) const override;
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<MenuItem>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs&) override { AktualisiereRolle(Besitzer()); }
    void OnHeaderChanged(Objekt* neu) override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    // Where the entry stands
    ItemsControl* Besitzer() const { return ItemsControlFromItemContainer(*this); }
    MenuItem* Elterneintrag() const { return Als<MenuItem>(Besitzer()); }
    MenuBase* Wurzel() const;
    int Tiefe() const;
    bool IstInLeiste() const { return Role() <= MenuItemRole::TopLevelHeader; }
    void AktualisiereRolle(const ItemsControl* besitzer);

    void PruefeCommand();
    void UntermenueGeaendert(bool alt, bool neu);
    void PopupGeschlossen(Popup& popup);
    void AutomationNeu();

    // Input
    void BeiTaste(Eingabe::KeyEventArgs& e);
    bool NimmTaste(Eingabe::Key taste);
    bool GeheSeitwaerts(Eingabe::Key taste);
    void HoleZurueck();
    void WechsleLeiste(int richtung);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimLoslassen(Eingabe::PointerEventArgs& e);
    void BeiBewegung(Eingabe::PointerEventArgs& e);
    bool GehoertHierher(const Eingabe::PointerEventArgs& e) const;
    bool IstGetroffen(const Eingabe::PointerEventArgs& e) const;

    Befehle::Befehlswache befehl_;
    char16_t zugriffszeichen_ = 0;
};

} // namespace Tervan::UI::Controls
