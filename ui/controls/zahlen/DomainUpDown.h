#pragma once

#include "ui/core/daten/ObservableCollection.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class DomainUpDown;
class Spinner;
class SpinEventArgs;
class TextBox;

/// The items of a DomainUpDown. While that is sorted, new ones go where they belong.
class DomainUpDownItemCollection final : public ObservableCollection {
    TERVAN_KLASSE(DomainUpDownItemCollection, ObservableCollection, u"Tervan.UI.Controls")

public:
    explicit DomainUpDownItemCollection(DomainUpDown& besitzer) : besitzer_(&besitzer) {}
    void Insert(int32_t index, const Objektgabe& wert) override;
    void Sortiere();

private:
    const Schwach<DomainUpDown> besitzer_;
};

/// Steps through a few items, of which it shows one. Typing the beginning of an
/// item chooses it.
class DomainUpDown : public Control {
    TERVAN_KLASSE(DomainUpDown, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)
    TERVAN_STANDARDEREIGNIS(SelectedItemChanged)

public:
    DomainUpDown() : items_(Neu<DomainUpDownItemCollection>(*this)) {}

    /// -1 for none.
    TERVAN_EIGENSCHAFT(int32_t, SelectedIndex)
    /// From one end to the other.
    TERVAN_EIGENSCHAFT(bool, Wrap)
    TERVAN_EIGENSCHAFT(bool, Sorted)
    /// Nothing can be typed; a letter goes to the next item that begins with it.
    TERVAN_EIGENSCHAFT(bool, ReadOnly)

    DomainUpDownItemCollection& Items() const { return *items_; }
    Ref<Objekt> SelectedItem() const;
    void SetSelectedItem(const Objektgabe& item) { SetSelectedIndex(items_->IndexOf(item)); }
    Ereignis<DomainUpDown&> SelectedItemChanged;

    /// As it stands in the field.
    std::u16string Text() const;
    /// Towards the beginning of the items.
    void UpButton();
    void DownButton();
    /// Chooses the item that begins as the text does. False when there is none.
    bool Uebernimm();

    static std::u16string Anzeige(const Ref<Objekt>& item) { return item ? item->ToString() : u""; }

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    int32_t BegrenzeStelle(int32_t stelle) const;
    void StelleGewechselt();
    void SortierungGeaendert();
    void NurLesbarGeaendert();
    void EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e);
    void Gedreht(SpinEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiBuchstabe(Eingabe::TextInputEventArgs& e);
    void FokusGewechselt(RoutedEventArgs& e);

    TextBox* Feld() const;
    void Zeige();
    void SperreEnden();
    int32_t Suche(std::u16string_view anfang) const;

    const Ref<DomainUpDownItemCollection> items_;
    std::u16string text_; // while there is no field
    Ref<Objekt> gemeldetes_;
    bool folgtListe_ = false;
};

} // namespace Tervan::UI::Controls
