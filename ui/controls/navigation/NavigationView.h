#pragma once

#include "ui/controls/navigation/NavigationViewItem.h"

namespace Tervan::UI::Controls {

class Frame;
class SplitView;
struct NavigationEventArgs;

/// Where the areas are listed.
enum class NavigationViewPaneDisplayMode : uint8_t {
    Auto, // as the width allows
    Left,
    LeftCompact, // their icons; a button shows the names, too
    LeftMinimal, // behind a button
    Top,
    Bottom,
};
TERVAN_AUFZAEHLUNG(NavigationViewPaneDisplayMode, Auto, Left, LeftCompact, LeftMinimal, Top, Bottom)

struct NavigationViewEventArgs {
    Ref<NavigationViewItem> Eintrag; // null: none is selected any more
};

/// The frame of a program with a few areas: a list of them, and what the chosen one shows.
///
///     ansicht->MenuItems.Add(start);
///     ansicht->SetZurueckFrame(rahmen);
///     ansicht->SetContent(Ref<Objekt>(rahmen));
class NavigationView : public Control {
    TERVAN_KLASSE(NavigationView, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Header)
    Layout::TeileCollection<NavigationViewItem> MenuItems;
    TERVAN_EIGENSCHAFT(Ref<NavigationViewItem>, SelectedItem)
    Ereignis<NavigationView&, const NavigationViewEventArgs&> ItemInvoked, SelectionChanged;

    TERVAN_EIGENSCHAFT(NavigationViewPaneDisplayMode, PaneDisplayMode)
    /// What Auto has come to.
    TERVAN_LESBARE_EIGENSCHAFT(NavigationViewPaneDisplayMode, AktiverModus)
    TERVAN_EIGENSCHAFT(bool, IsPaneOpen)
    TERVAN_EIGENSCHAFT(double, OpenPaneLength)
    TERVAN_EIGENSCHAFT(double, CompactPaneLength)
    /// Behind the selected item; with null, as in lists.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, AuswahlPinsel)

    /// The way back is that of a frame, or else the program's own.
    Frame* ZurueckFrame() const { return rahmen_.get(); }
    void SetZurueckFrame(Ref<Frame> rahmen);
    TERVAN_EIGENSCHAFT(bool, IsBackButtonVisible)
    TERVAN_EIGENSCHAFT(bool, IsBackEnabled)
    Ereignis<NavigationView&> BackRequested;

    /// What a click on an item does.
    void Ausgeloest(NavigationViewItem& eintrag);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override { Stelle(); }
    Size MeasureOverride(Size verfuegbar) override;

private:
    friend class NavigationViewItem;
    struct Vorlagenbau;
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    NavigationViewPaneDisplayMode Modus(double breite) const;
    bool ImBereich() const { return AktiverModus() < NavigationViewPaneDisplayMode::Top; }
    bool IstEng() const {
        return AktiverModus() == NavigationViewPaneDisplayMode::LeftCompact && !IsPaneOpen();
    }
    bool KannZurueck() const;

    void EintraegeGeaendert();
    void Stelle();
    void StelleEintraege();
    void WahlGeaendert(NavigationViewItem* alt, NavigationViewItem* neu);
    void ZeigeGruppe(NavigationViewItem& eintrag);
    void FrameNavigiert(Frame&, const NavigationEventArgs&) { Stelle(); }
    void BereichGeschlossen(SplitView& teiler);
    void GeheZurueck(UIElement&, RoutedEventArgs&);
    void SchalteBereich(UIElement&, RoutedEventArgs&) { SetIsPaneOpen(!IsPaneOpen()); }

    std::vector<Ref<NavigationViewItem>> alle_; // also those in groups
    Ref<Frame> rahmen_;
};

} // namespace Tervan::UI::Controls
