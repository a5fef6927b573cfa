#pragma once

#include "ui/controls/listen/ListBox.h"

namespace Tervan::UI::Controls {

class Popup;

/// An item in the list that drops down. The keyboard stays in the box and only
/// highlights items.
class ComboBoxItem : public ListBoxItem {
    TERVAN_KLASSE(ComboBoxItem, ListBoxItem, u"Tervan.UI.Controls")

public:
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsHighlighted)

private:
    friend class ComboBox;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeimDruck(Eingabe::PointerEventArgs& e);
};

/// A box that shows the selected one of its items; the others drop down. With
/// IsEditable it is a field: what is typed finds the item that begins like that and
/// completes its text.
class ComboBox : public Selector {
    TERVAN_KLASSE(ComboBox, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, IsDropDownOpen)
    TERVAN_EIGENSCHAFT(double, MaxDropDownHeight)
    Ereignis<ComboBox&> DropDownOpened, DropDownClosed;
    /// What the box shows of the selected item. An element is in the list and can't be here, too.
    TERVAN_LESBARE_EIGENSCHAFT(Ref<Objekt>, SelectionBoxItem)

    TERVAN_EIGENSCHAFT(bool, IsEditable)
    /// What is typed, or the text of the selected item.
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(bool, IsReadOnly)
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    TERVAN_EIGENSCHAFT(bool, IsTextSearchEnabled)
    TERVAN_EIGENSCHAFT(bool, IsTextSearchCaseSensitive)
    /// A press into the field leaves the list open.
    TERVAN_EIGENSCHAFT(bool, StaysOpenOnEdit)

    /// The item in the open list that Enter chooses, or null.
    UIElement* Hervorgehobener() const;

    /// For templates: PART_EditierHost, in which the item is shown or the text edited.
    static Ref<Border> Box(VorlagenKontext& kontext);
    /// For templates: PART_Popup with the items on the given surface.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche);

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return IstGenau<ComboBoxItem>(item); }
    Ref<UIElement> GetContainerForItemOverride() override;
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void OnSelectionChanged(const SelectionChangedEventArgs& e) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class ComboBoxItem;
    class Bearbeitungsfeld;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    void OffenGeaendert();
    void PopupZu(Popup&) { SetIsDropDownOpen(false); }
    void Markiere(int32_t index);
    void Hebe(int32_t index);
    void Gehe(int32_t index);
    void WaehleIndex(int32_t index);
    int32_t Bezug() const { return IsDropDownOpen() ? hervorgehoben_ : SelectedIndex(); }
    void EintragGeklickt(const ComboBoxItem& eintrag);

    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void VorDruck(Eingabe::PointerEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);
    void OhneFokus(RoutedEventArgs& e);

    void EditierbarGeaendert();
    void FeldGeaendert();
    void SetzeFeldEin();
    void FokussiereFeld();
    void TextGesetzt();
    void TextGetippt(bool eingefuegt, int32_t ort);
    void MerkeWortlaut(const std::u16string& text, int32_t ort, bool passt);
    void GewaehlterGeaendert();
    void AuswahlZumText();
    void WaehleVomText(int32_t index);
    template <typename F>
    static void Unter(bool& flagge, F&& schritt);

    Ref<Objekt> hervorgehobener_; // which may come back in another list
    int32_t hervorgehoben_ = -1;
    Tippsuche tippsuche_; // in a box that is no field
    Ref<Griff> inhalt_;   // while the selected item is an element, whose content may change
    Ref<Popup> popup_;
    Ref<Border> host_;
    Ref<UIElement> anzeige_; // what the field has displaced in the host
    Ref<Bearbeitungsfeld> feld_;
    std::u16string wortlaut_; // of what was typed so far, while an item completes it
    bool schreibtFeld_ = false, schreibtText_ = false, waehltVomText_ = false;
    bool feldFokusOffen_ = false; // the field gets the focus as soon as it can
};

} // namespace Tervan::UI::Controls
