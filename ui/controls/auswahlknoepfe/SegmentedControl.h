#pragma once

#include "ui/controls/listen/Selector.h"
#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/media/PathGeometry.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class SegmentedControl;

/// Where a segment stands: only the outer ones have round corners.
enum class SegmentLage : uint8_t { Einzeln, Erstes, Mitte, Letztes };
TERVAN_AUFZAEHLUNG(SegmentLage, Einzeln, Erstes, Mitte, Letztes)

/// One of the joined buttons of a SegmentedControl.
class SegmentedControlItem : public ContentControl {
    TERVAN_KLASSE(SegmentedControlItem, ContentControl, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::PathGeometry>, Icon)
    /// Among the others; not where Visual::Lage() says.
    TERVAN_LESBARE_EIGENSCHAFT(SegmentLage, Lage)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsPressed)

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    const TervanProperty<bool>* GedruecktEigenschaft() const override { return &IsPressedProperty; }
    void OnRender(Media::DrawingContext& zeichnung) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class SegmentedControl;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    Schwach<SegmentedControl> reihe_; // also while that shows nothing yet
    bool namenGeprueft_ = false;
};

/// Joined buttons of which one is selected, or several:
///
///     <SegmentedControl SelectedIndex="0">
///       <SegmentedControlItem>Tag</SegmentedControlItem>
///       <SegmentedControlItem>Woche</SegmentedControlItem>
///     </SegmentedControl>
class SegmentedControl : public Selector {
    TERVAN_KLASSE(SegmentedControl, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Controls::SelectionMode, SelectionMode)
    /// The last selected segment stays so.
    TERVAN_EIGENSCHAFT(bool, IsSelectionRequired)
    /// Otherwise each is as wide as its content, and all share what is left.
    TERVAN_EIGENSCHAFT(bool, IsEqualWidth)

    // Never written; a theme may set them.
    /// The selected segment looks like a thumb on a rail, and a finger can slide it.
    static constexpr RessourcenSchluessel<bool> Schieber{u"Theme.SegmentSchieber"};
    /// Selected segments show a check mark in place of their icon.
    static constexpr RessourcenSchluessel<bool> Haken{u"Theme.SegmentHaken"};

protected:
    void Aufbau() override;
    Size ArrangeOverride(Size endgueltig) override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override {
        return IstGenau<SegmentedControlItem>(item);
    }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<SegmentedControlItem>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void OnSelectionChanged(const SelectionChangedEventArgs& e) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class SegmentedControlItem;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void ModusGewechselt();
    void MissNeu();

    SegmentedControlItem* Segment(int32_t index) const;
    int32_t Naechstes(int32_t start, int32_t schritt) const;
    SegmentedControlItem* Halt() const;
    void BeiTaste(Eingabe::KeyEventArgs& e);

    SegmentedControlItem* SegmentUnter(const Eingabe::PointerEventArgs& e) const;
    bool Gleitet(const Eingabe::PointerEventArgs& e) const;
    void Druecke(SegmentedControlItem* segment);
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);

    Eingabe::Zeigerfang zeiger_{*this};
    Schwach<SegmentedControlItem> gehalten_; // on which the press began, or to which it has slid
};

/// Lays out the segments.
class Segmentreihe : public Layout::Panel {
    TERVAN_KLASSE(Segmentreihe, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    struct Breiten {
        int Anzahl = 0;
        double Summe = 0, Groesste = 0;
    };
    Breiten Zaehle() const;
    bool GleicheBreite() const;
};

} // namespace Tervan::UI::Controls
