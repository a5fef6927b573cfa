#pragma once

#include "ui/controls/reiter/Reiterfolge.h"
#include "ui/controls/reiter/TabItem.h"
#include "ui/core/eingabe/ITaktTeilnehmer.h"

namespace Tervan::UI::Controls {

/// A strip of headers and the content of the selected one:
///
///     auto reiter = Neu<TabControl>();
///     auto ausgabe = Neu<TabItem>();
///     ausgabe->SetHeader(u"Ausgabe");
///     ausgabe->SetContent(text);
///     reiter->Items().Add(ausgabe);
///
/// Of items that are no tabs, the strip shows the header by ItemTemplate, and the
/// content by ContentTemplate.
class TabControl : public Selector, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(TabControl, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Controls::TabStripPlacement, TabStripPlacement)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, ContentTemplate)
    TERVAN_LESBARE_EIGENSCHAFT(Ref<Objekt>, SelectedContent)
    TERVAN_LESBARE_EIGENSCHAFT(Ref<DataTemplate>, SelectedContentTemplate)
    /// What is dragged over a header and held there for a while selects the tab.
    TERVAN_EIGENSCHAFT(bool, WaehleBeimZiehen)

    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return Als<TabItem>(item); }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<TabItem>(); }
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void OnSelectionChanged(const SelectionChangedEventArgs& e) override;
    int32_t ErsatzStelle() const override { return Naechster(-1, 1, false); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class TabItem;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void LageGeaendert();
    void KoepfeAlsZiel();

    int32_t Naechster(int32_t start, int32_t schritt, bool umlaufen) const {
        return Reiterfolge::Naechster(*this, start, schritt, umlaufen);
    }
    int32_t Tastenziel(const Eingabe::KeyEventArgs& e) const;
    void BeiTaste(Eingabe::KeyEventArgs& e);
    int32_t IndexVon(const TabItem& tab) const { return ItemContainerGenerator.IndexFromContainer(tab); }
    void FokussiereKopf(int32_t index);
    void Waehle(const TabItem& tab);

    void ZeigeInhalt();
    void SetzeTabHalt() { Reiterfolge::SetzeTabHalt(*this); }
    void ZeigeGewaehlten();
    void ZiehUeberKopf(TabItem& tab);

    Size platz_;                        // of the last arrange
    Schwach<TabItem> fokusTab_;         // the header that has the focus
    Schwach<TabItem> ziehKopf_;         // the header over which something is held
    std::optional<int64_t> ziehBeginn_; // since then; nothing before the next frame
};

} // namespace Tervan::UI::Controls
