#pragma once

#include "ui/controls/ansichten/Ablauf.h"
#include "ui/controls/listen/Selector.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class TabStrip;

enum class TabStripModus : uint8_t {
    Fest,    // the headers share the width
    Rollbar, // each is as wide as its text
};
TERVAN_AUFZAEHLUNG(TabStripModus, Fest, Rollbar)

/// A header in a tab strip.
class TabStripItem : public ContentControl {
    TERVAN_KLASSE(TabStripItem, ContentControl, u"Tervan.UI.Controls")

public:
    /// Has a button that asks for its end.
    TERVAN_EIGENSCHAFT(bool, IsClosable)
    /// Asks the program to close the tab.
    void Schliessen();
    /// For templates: the content with the button.
    Ref<UIElement> Zeile(VorlagenKontext& kontext);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override { BenenneKnopf(); }
    void OnContentChanged(Objekt* neu) override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BenenneKnopf();
    TabStrip* Besitzer() const;
    void BeimDruck(Eingabe::PointerEventArgs& e);
};

struct TabCloseRequestedEventArgs {
    Ref<Objekt> Item;
    Ref<TabStripItem> Tab;
};

/// Headers without content: what the selected one stands for is shown by the program. A stroke glides to the
/// header that is selected.
class TabStrip : public Selector, public Eingabe::ITaktTeilnehmer {
    TERVAN_KLASSE(TabStrip, Selector, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(TabStripModus, Modus)
    /// The brush of the stroke; with null, that of the text.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Unterstrich)
    /// The user wants to close a tab. Nothing closes by itself: the program removes the item.
    Ereignis<TabStrip&, const TabCloseRequestedEventArgs&> TabCloseRequested;

    bool Takt(int64_t zeit) override;

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    bool IsItemItsOwnContainerOverride(Objekt* item) const override { return Als<TabStripItem>(item); }
    Ref<UIElement> GetContainerForItemOverride() override { return Neu<TabStripItem>(); }
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;
    void OnSelectionChanged(const SelectionChangedEventArgs& e) override;
    int32_t ErsatzStelle() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class TabStripItem;
    class TabStripPanel;
    /// Where the stroke stands.
    struct Strecke {
        double X = 0, Breite = 0;
    };
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void SchliessenAngefragt(TabStripItem& tab);
    void MissReihe();
    void ZeichneReihe();
    Strecke UnterstrichLage() const;

    Strecke start_, ziel_; // of the stroke, when it began to move and when it rests
    double fortschritt_ = 1;
    Ablauf ablauf_;
};

} // namespace Tervan::UI::Controls
