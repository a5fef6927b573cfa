#pragma once

#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/listen/Selector.h"
#include "ui/controls/listen/Zeilenfokus.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class ListBox;

/// A row of a list.
class ListBoxItem : public ContentControl {
    TERVAN_KLASSE(ListBoxItem, ContentControl, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
    /// The gaps between rows belong to them.
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    ListBox* Liste() const;
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);
};

/// A list that scrolls, in which one or several rows can be selected:
///
///     auto liste = Neu<ListBox>();
///     liste->SetItemsSource(obst);
///     liste->SetSelectionMode(SelectionMode::Extended);
///
/// Only the rows in sight exist, so it may be of any length.
class ListBox : public Selector {
    TERVAN_KLASSE(ListBox, Selector, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")

public:
    TERVAN_EIGENSCHAFT(Controls::SelectionMode, SelectionMode)

    void ScrollIntoView(const Objektgabe& item) { BringIndexIntoView(IndexInAnzeige(item)); }
    /// The row that has the keyboard focus, or would get it.
    int32_t FokusIndex() const { return fokus_.Index(); }
    /// The letters by which the user has just looked for a row, whether there is one or not.
    const std::u16string& Getippt() const { return fokus_.Getippt(); }
    /// As if a key had led to the row.
    void GeheZu(int32_t index) { fokus_.Navigiere(index, Eingabe::ModifierKeys::None); }

    /// For templates: the panel with the rows in a view that scrolls, PART_ScrollViewer, with a border
    /// around.
    static Ref<UIElement> Rahmen(VorlagenKontext& kontext);

protected:
    /// For lists in which keys lead elsewhere: the index that a key leads to, -1 for keys that mean nothing,
    /// or no answer.
    virtual std::optional<int32_t> Navigationsziel(Eingabe::Key /*taste*/, int32_t /*fokusIndex*/,
                                                   int32_t /*anzahl*/) {
        return std::nullopt;
    }

    /// The space bar on a row.
    virtual void OnLeertaste(int32_t index, Eingabe::ModifierKeys tasten);

    /// Whether a press there is for the row itself and can drag it, not for a part that does something else.
    virtual bool TrifftZeile(const ListBoxItem& /*zeile*/, const Eingabe::PointerEventArgs& /*e*/) const {
        return true;
    }

    /// Items that are moved within the list leave it for a moment.
    virtual void BeimAblegen(Eingabe::DragEventArgs& e);

    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return Als<ListBoxItem>(item); }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<ListBoxItem>(); }
    void OnSelectionChanged(const SelectionChangedEventArgs&) override { InvalidateArrange(); }
    /// The row in which an element stands; null when that isn't one of this list.
    ListBoxItem* ZeileVon(Visual* ort) const;

private:
    friend class ListBoxItem;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ModusGeaendert() { Auswahl.SetModus(SelectionMode()); }
    void Geklickt(const ListBoxItem& zeile, const Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e) { fokus_.Tippe(e); }
    void BeimFokus(RoutedEventArgs& e);

    // Dragging rows
    void BeiBewegung(Eingabe::PointerEventArgs& e);
    void VorLoslassen(Eingabe::PointerEventArgs& e);
    std::pair<int32_t, Rect> Einfuegestelle(const Eingabe::DragEventArgs& e) const;
    void BeimZiehen(Eingabe::DragEventArgs& e);
    void BeimVerlassen(Eingabe::DragEventArgs&);

    Zeilenfokus fokus_{*this, Auswahl};
    Ziehbeginn ziehbeginn_;
    Ablagemarke ablagemarke_;
};

} // namespace Tervan::UI::Controls
