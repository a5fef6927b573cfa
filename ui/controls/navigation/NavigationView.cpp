/*
 * Shows a program's areas in a pane beside the content or in a bar above or below it, and changes
 * between these with the width. Measuring settles the active mode; Stelle then brings the
 * template's parts in line with it, and StelleEintraege puts the items into the one panel that
 * belongs to the mode. EintraegeGeaendert flattens the tree of items into alle_, from which the
 * visible rows are chosen. A click on an item ends in Ausgeloest, which expands, selects or opens
 * a menu. Stelle may run before there is a template, as it skips parts it does not find.
 */
#include "ui/controls/navigation/NavigationView.h"

#include "ui/controls/ansichten/SplitView.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/menues/MenuFlyout.h"
#include "ui/controls/navigation/Frame.h"
#include "ui/controls/reiter/Reiterleiste.h"
#include "ui/controls/reiter/Reiterreihe.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/Tastaturfokus.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;
using enum NavigationViewPaneDisplayMode;

TERVAN_DEFINIERE(NavigationView, ContentProperty);
TERVAN_DEFINIERE(NavigationView, HeaderProperty);
TERVAN_DEFINIERE(NavigationView, SelectedItemProperty, .Changed = &NavigationView::WahlGeaendert);
// The active mode is worked out in MeasureOverride, so a change here asks for a new measure
// instead of calling Stelle.
TERVAN_DEFINIERE(NavigationView, PaneDisplayModeProperty, .Changed = &NavigationView::InvalidateMeasure,
                 .Validate = IstMitglied<NavigationViewPaneDisplayMode>);
TERVAN_DEFINIERE(NavigationView, AktiverModusPropertyKey, .DefaultValue = Left);
TERVAN_DEFINIERE(NavigationView, IsPaneOpenProperty, .DefaultValue = true,
                 .Changed = &NavigationView::Stelle);
TERVAN_DEFINIERE(NavigationView, OpenPaneLengthProperty, .DefaultValue = 320,
                 .Changed = &NavigationView::Stelle, .Validate = IstLaenge);
TERVAN_DEFINIERE(NavigationView, CompactPaneLengthProperty, .DefaultValue = 48,
                 .Changed = &NavigationView::Stelle, .Validate = IstLaenge);
// Inherited, so that a brush set on the view reaches the items below it.
TERVAN_DEFINIERE(NavigationView, AuswahlPinselProperty,
                 .DefaultValue = Neu<Media::SolidColorBrush>(Media::Color{0x30, 0x80, 0x80, 0x80}),
                 .Inherits = true);
TERVAN_DEFINIERE(NavigationView, IsBackButtonVisibleProperty, .DefaultValue = true,
                 .Changed = &NavigationView::Stelle);
TERVAN_DEFINIERE(NavigationView, IsBackEnabledProperty, .Changed = &NavigationView::Stelle);

void NavigationView::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    // The view itself takes no focus; its items do, as they override the same property with true.
    FocusableProperty.OverrideMetadata(Klasse(), false);
}

void NavigationView::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    // This covers the top level. A change inside a group arrives through
    // NavigationViewItem::GruppeGeaendert, which ends in the same method.
    MenuItems.Geaendert += {this, &NavigationView::EintraegeGeaendert};
}

// The template --------------------------------------------------------------------------------

struct NavigationView::Vorlagenbau {
    NavigationView& Ansicht;
    VorlagenKontext& Kontext;

    static void Fuege(DockPanel& panel, const Ref<UIElement>& kind, Dock seite) {
        DockPanel::SetDock(*kind, seite);
        panel.FuegeHinzu(kind);
    }

    using Klick = void (NavigationView::*)(UIElement&, RoutedEventArgs&);
    // Stelle finds the button again by its part name, to show, hide or disable it. The click is
    // bound to the view and not to this builder, which is a temporary and gone once the template
    // is built.
    Ref<Button> Knopf(std::u16string_view teil, Symbole::Symbol symbol, Standardtext name, Klick klick) {
        auto knopf = Kontext.Teil(teil, Neu<Button>());
        GibLeistenstil(*knopf, Ansicht, ToolBar::Knopfstil);
        knopf->SetContent(PathIcon::Mit(symbol, 16));
        knopf->SetPadding({11, 9, 11, 9});
        knopf->SetMargin({4, 2, 4, 2});
        knopf->Automation().SetName(Standardtexte::Text(name));
        knopf->AddHandler(ButtonBase::ClickEvent, {&Ansicht, klick});
        return knopf;
    }
    Ref<Button> Zurueck(std::u16string_view teil) {
        return Knopf(teil, Symbole::PfeilLinks(), Standardtext::Zurueck, &NavigationView::GeheZurueck);
    }
    Ref<Button> Menue(std::u16string_view teil) {
        return Knopf(teil, Symbole::Menue(), Standardtext::Navigation, &NavigationView::SchalteBereich);
    }

    /// A panel for items, between which the arrows move.
    template <typename T>
    Ref<T> Eintraege(std::u16string_view teil) {
        // T is the panel of the place: a StackPanel in the pane, a Reiterreihe in the bars.
        // StelleEintraege fills it later by its part name.
        auto liste = Kontext.Teil(teil, Neu<T>());
        liste->Automation().SetRolle(Automation::AutomationRolle::Liste);
        Eingabe::KeyboardNavigation::SetDirectionalNavigation(*liste, Eingabe::KeyboardNavigationMode::Cycle);
        return liste;
    }

    /// Beside the content.
    Ref<Objekt> Bereich() {
        auto rolle = Neu<Layout::ScrollViewer>();
        rolle->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
        rolle->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
        rolle->SetContent(Eintraege<Layout::StackPanel>(u"PART_Liste"));
        auto bereich = Neu<DockPanel>();
        // Both buttons stay outside the ScrollViewer, so a long list does not scroll them away.
        Fuege(*bereich, Zurueck(u"PART_Zurueck"), Dock::Top);
        Fuege(*bereich, Menue(u"PART_Menue"), Dock::Top);
        bereich->FuegeHinzu(rolle);
        return bereich;
    }

    /// Above and below the content, the items stand side by side.
    Ref<Reiterleiste> Leiste(std::u16string_view teil) {
        auto leiste = Neu<Reiterleiste>();
        leiste->SetKoepfe(Eintraege<Reiterreihe>(teil));
        return leiste;
    }

    Ref<UIElement> Kopfzeile() {
        auto kopf = Neu<ContentPresenter>();
        Kontext.Binde(*kopf, ContentPresenter::ContentProperty, HeaderProperty);
        // Without a header the margin falls away, so that the empty presenter leaves no gap above
        // the content.
        Kontext.Binde(*kopf, MarginProperty, [](const NavigationView& a) {
            return a.Header() ? Thickness{16, 12, 16, 12} : Thickness();
        });
        kopf->SetVerticalAlignment(UI::VerticalAlignment::Center);
        TextElement::SetFontSize(*kopf, 24);
        TextElement::SetFontWeight(*kopf, 600);
        auto zeile = Neu<DockPanel>();
        Fuege(*zeile, Zurueck(u"PART_ZurueckOben"), Dock::Left);
        zeile->FuegeHinzu(kopf);
        return zeile;
    }

    Ref<Objekt> Seite() {
        // The template holds both bars in every mode; Stelle shows one of them or neither. The
        // menu button above is there for LeftMinimal, the row of items for Top.
        auto oben = Kontext.Teil(u"PART_Oben", Neu<DockPanel>());
        Fuege(*oben, Menue(u"PART_MenueOben"), Dock::Left);
        oben->FuegeHinzu(Leiste(u"PART_ReiheOben"));
        auto unten = Kontext.Teil(u"PART_Unten", Leiste(u"PART_ReiheUnten"));
        for (Layout::Panel* flaeche : std::initializer_list<Layout::Panel*>{oben.get(), unten.get()})
            Kontext.Binde(*flaeche, Layout::Panel::BackgroundProperty, BackgroundProperty);
        auto inhalt = Neu<ContentPresenter>();
        Kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentProperty);
        auto seite = Neu<DockPanel>();
        // The order counts: the upper bar is docked before the header row, so the header comes
        // below it and directly above the content.
        Fuege(*seite, oben, Dock::Top);
        Fuege(*seite, unten, Dock::Bottom);
        Fuege(*seite, Kopfzeile(), Dock::Top);
        seite->FuegeHinzu(inhalt);
        return seite;
    }

    Ref<UIElement> Alles() {
        auto teiler = Kontext.Teil(u"PART_Teiler", Neu<SplitView>());
        Kontext.Binde(*teiler, SplitView::PaneBackgroundProperty, BackgroundProperty);
        teiler->SetPane(Bereich());
        teiler->SetContent(Seite());
        teiler->PaneClosed += {&Ansicht, &NavigationView::BereichGeschlossen};
        return teiler;
    }
};

ControlTemplate* NavigationView::StandardVorlage() const {
    // One template, made on first use, is shared by the views; the function in it gets the view it
    // is building for. The static reference owns it, which is why a plain pointer can be returned.
    static const auto vorlage =
        ControlTemplate::Fuer<NavigationView>([](NavigationView& ansicht, VorlagenKontext& kontext) {
            return Vorlagenbau{ansicht, kontext}.Alles();
        });
    return vorlage.get();
}

// A mode set by the program wins over the width. For a finite width, Auto comes to one of three:
// 900 gives Left, 700 gives LeftCompact and 599 gives Bottom, while exactly 840 or 600 already
// counts as the wider one.
NavigationViewPaneDisplayMode NavigationView::Modus(double breite) const {
    constexpr double breit = 840, mittel = 600;
    if (PaneDisplayMode() != Auto)
        return PaneDisplayMode();
    // Infinity would pass the first comparison below and switch to Left, so the present mode is
    // kept.
    if (std::isinf(breite)) // somebody only asks how much it would like
        return AktiverModus();
    return breite >= breit ? Left : breite >= mittel ? LeftCompact : Bottom;
}

Size NavigationView::MeasureOverride(Size verfuegbar) {
    const auto alt = AktiverModus(), neu = Modus(verfuegbar.Width);
    if (alt != neu) {
        // This has to come before SetIsPaneOpen, whose change calls Stelle, which would otherwise
        // arrange everything for the old mode.
        SetAktiverModus(neu);
        auto klapptAuf = [](auto modus) { return modus == LeftCompact || modus == LeftMinimal; };
        // Left opens the pane; LeftCompact and LeftMinimal close it when the mode before was
        // neither of them. Shrinking from 900 to 700 goes from Left to LeftCompact and closes it,
        // but between LeftCompact and LeftMinimal it stays as the user had it. Top and Bottom
        // leave the value alone.
        if (neu == Left || (klapptAuf(neu) && !klapptAuf(alt)))
            SetIsPaneOpen(neu == Left); // over the content it opens only on demand
        // Top and Bottom do not touch IsPaneOpen, so no change of it would arrange the parts for
        // them. It has to happen before the base class measures, so that this pass already counts
        // the right parts.
        Stelle();
    }
    return Control::MeasureOverride(verfuegbar);
}

/// Everything that the template has to its place, as the mode wants it.
void NavigationView::Stelle() {
    // Gives null for a part that is not there, so callers can adjust the part further only if it
    // exists. OnApplyTemplate calls Stelle again once the parts can be found.
    auto zeige = [this](std::u16string_view name, bool gezeigt) {
        auto* teil = GetTemplateChild<UIElement>(name);
        if (teil)
            teil->SetVisibility(Themes::WennSichtbar(gezeigt));
        return teil;
    };
    const auto modus = AktiverModus();
    zeige(u"PART_Oben", modus == LeftMinimal || modus == Top);
    zeige(u"PART_Unten", modus == Bottom);
    zeige(u"PART_MenueOben", modus == LeftMinimal);
    zeige(u"PART_Menue", modus != Left);
    // In the pane, the button keeps its place and is merely disabled when there is no way back;
    // the one beside the header disappears instead.
    if (auto* zurueck = zeige(u"PART_Zurueck", ImBereich() && IsBackButtonVisible()))
        zurueck->SetIsEnabled(KannZurueck());
    // Without a pane, the way back begins beside the header.
    zeige(u"PART_ZurueckOben", !ImBereich() && IsBackButtonVisible() && KannZurueck());

    if (auto* teiler = GetTemplateChild<SplitView>(u"PART_Teiler")) {
        teiler->SetOpenPaneLength(OpenPaneLength());
        teiler->SetCompactPaneLength(CompactPaneLength());
        teiler->SetDisplayMode(modus == Left          ? SplitViewDisplayMode::Inline
                               : modus == LeftCompact ? SplitViewDisplayMode::CompactOverlay
                                                      : SplitViewDisplayMode::Overlay);
        // Left holds the pane open whatever IsPaneOpen says, which is why it has no menu button.
        // Top and Bottom hold it shut, but IsPaneOpen keeps its value.
        teiler->SetIsPaneOpen(modus == Left || (ImBereich() && IsPaneOpen()));
    }
    StelleEintraege();
}

void NavigationView::StelleEintraege() {
    using Eintrag = NavigationViewItem;
    const auto lage = ImBereich()             ? Eintrag::Lage::Bereich
                      : AktiverModus() == Top ? Eintrag::Lage::Oben
                                              : Eintrag::Lage::Unten;
    // In the pane, an open group is followed by what belongs to it.
    std::vector<Ref<Eintrag>> gezeigte;
    // One pass is enough because alle_ has each group before its items: a group found in gezeigte
    // is itself visible. If A is closed and holds an open B with C in it, B is left out, and so C
    // is too. In a bar, only items without a group remain.
    for (const auto& eintrag : alle_) {
        const auto* gruppe = Als<Eintrag>(eintrag->gruppe_.Hole().get());
        const bool offen = gruppe && !IstEng() && gruppe->IsExpanded() &&
                           std::find(gezeigte.begin(), gezeigte.end(), gruppe) != gezeigte.end();
        if (!gruppe || (offen && ImBereich()))
            gezeigte.push_back(eintrag);
        // Hidden items are told as well, so that they already fit when their group opens.
        eintrag->Stehe(lage);
        eintrag->SetIsKompakt(IstEng());
    }
    // The order must be that of NavigationViewItem::Lage, whose value is the index: Bereich 0,
    // Oben 1, Unten 2. The other two panels are emptied before the third is filled, so that no
    // item stands in two at once.
    static constexpr std::u16string_view namen[] = {u"PART_Liste", u"PART_ReiheOben", u"PART_ReiheUnten"};
    for (size_t i = 0; i < std::size(namen); i++)
        if (auto* leere = i != size_t(lage) ? GetTemplateChild<Layout::Panel>(namen[i]) : nullptr)
            leere->Children.Clear();
    auto* ort = GetTemplateChild<Layout::Panel>(namen[size_t(lage)]);
    if (ort)
        Layout::StelleIn(*ort, gezeigte);
    if (auto* reihe = Als<Reiterreihe>(ort))
        reihe->Geteilt = lage == Eintrag::Lage::Unten;
}

// The items -----------------------------------------------------------------------------------

void NavigationView::EintraegeGeaendert() {
    // Items at depth 64 are still taken, but not what they contain. This also ends the recursion
    // should a group contain itself.
    constexpr int32_t hoechstens = 64;
    SignalArgs::Bereich bereich;
    // The old list holds its references to the end of the method, so removed items are still alive
    // while they are detached below.
    const auto vorher = std::exchange(alle_, {});
    auto nimm = [&](auto& nimm, const auto& liste, NavigationViewItem* gruppe, int32_t tiefe) -> void {
        for (const auto& eintrag : liste.Stand()) {
            // These links are set anew for the whole tree on each change, so an item that moved to
            // another group gets its new group and depth here.
            eintrag->ansicht_ = Schwach<Objekt>(this);
            eintrag->gruppe_ = Schwach<Objekt>(gruppe);
            eintrag->SetTiefe(tiefe);
            alle_.push_back(eintrag);
            if (tiefe < hoechstens)
                nimm(nimm, eintrag->MenuItems, eintrag.get(), tiefe + 1);
        }
    };
    nimm(nimm, MenuItems, nullptr, 0);
    for (const auto& eintrag : vorher)
        if (std::find(alle_.begin(), alle_.end(), eintrag) == alle_.end()) {
            // An item that has left the tree must not reach this view any more. If it was the
            // selected one, the selection becomes null, and SelectionChanged reports that.
            eintrag->ansicht_ = eintrag->gruppe_ = nullptr;
            if (SelectedItem() == eintrag)
                SetSelectedItem(nullptr);
        }
    Stelle();
}

void NavigationView::WahlGeaendert(NavigationViewItem* alt, NavigationViewItem* neu) {
    // Both flags are set before the event, so that its handlers find the items already in their
    // new state.
    if (alt)
        alt->SetIsSelected(false);
    if (neu)
        neu->SetIsSelected(true);
    SelectionChanged(*this, {neu});
}

void NavigationView::Ausgeloest(NavigationViewItem& eintrag) {
    SignalArgs::Bereich bereich;
    const bool gruppe = eintrag.MenuItems.Count() > 0;
    // In the pane, a group is neither selected nor reported by ItemInvoked; it opens or closes.
    // While only icons are shown its items would have no room, so the first click expands it and
    // opens the pane, even if it was expanded before. The next click then closes the group.
    if (gruppe && ImBereich()) {
        const bool eng = IstEng();
        eintrag.SetIsExpanded(eng || !eintrag.IsExpanded());
        if (eng)
            SetIsPaneOpen(true);
        return;
    }
    // Selecting comes first, so that handlers of ItemInvoked already see the new SelectedItem.
    if (eintrag.SelectsOnInvoked())
        SetSelectedItem(&eintrag);
    ItemInvoked(*this, {&eintrag});
    // In these two modes the pane lies over the content and has done its work once something is
    // chosen.
    if (AktiverModus() == LeftCompact || AktiverModus() == LeftMinimal)
        SetIsPaneOpen(false);
    if (gruppe)
        ZeigeGruppe(eintrag);
}

/// In a bar there is no room for what belongs to an item: it comes in a menu.
void NavigationView::ZeigeGruppe(NavigationViewItem& eintrag) {
    auto fuelle = [this](auto& fuelle, ItemCollection& menue, const NavigationViewItem& gruppe) -> void {
        // Goes down through nested groups, each becoming a submenu. A content that is not text
        // cannot serve as a header, so the automation name stands in for it.
        for (const auto& kind : gruppe.MenuItems.Stand()) {
            auto zeile = Neu<MenuFlyoutItem>();
            const auto* text = Entpacke<std::u16string>(kind->Content());
            zeile->SetHeader(Dienste::NativesMenue::Woertlich(text ? *text : kind->Automation().Name()));
            zeile->SetIsChecked(kind->IsSelected());
            fuelle(fuelle, zeile->Items(), *kind);
            // A line does what a click on its item does. It holds the item itself, but the view
            // only weakly, so a menu that outlasts the view does nothing.
            zeile->AddHandler(MenuItem::ClickEvent,
                              [ich = Schwach<NavigationView>(this), kind](UIElement&, RoutedEventArgs&) {
                                  if (const Ref<NavigationView> ansicht = ich.Hole())
                                      ansicht->Ausgeloest(*kind);
                              });
            menue.Add(zeile);
        }
    };
    auto menue = Neu<MenuFlyout>();
    fuelle(fuelle, menue->Items(), eintrag);
    menue->ZeigeAn(eintrag);
}

// The pane, and the way back --------------------------------------------------------------------

void NavigationView::BereichGeschlossen(SplitView& teiler) {
    // Carries a closing of the SplitView back into IsPaneOpen. When Stelle shuts the pane for Top
    // or Bottom, the first condition keeps the value from being lost.
    if (ImBereich() && IsPaneOpen() && teiler.DisplayMode() != SplitViewDisplayMode::Inline)
        SetIsPaneOpen(false);
}

// With a frame set, IsBackEnabled has no say.
bool NavigationView::KannZurueck() const { return rahmen_ ? rahmen_->CanGoBack() : IsBackEnabled(); }

void NavigationView::SetZurueckFrame(Ref<Frame> rahmen) {
    PruefeZugriff();
    if (rahmen == rahmen_)
        return;
    // The old frame has to be let go before rahmen_ is replaced, or its navigation would go on
    // calling Stelle here. The new one is watched because each navigation can change whether there
    // is a way back.
    if (rahmen_)
        rahmen_->Navigated -= {this, &NavigationView::FrameNavigiert};
    rahmen_ = std::move(rahmen);
    if (rahmen_)
        rahmen_->Navigated += {this, &NavigationView::FrameNavigiert};
    Stelle();
}

void NavigationView::GeheZurueck(UIElement&, RoutedEventArgs&) {
    // The local reference keeps the frame alive during GoBack, even if a handler sets another
    // frame meanwhile.
    if (const Ref<Frame> rahmen = rahmen_)
        rahmen->GoBack();
    else
        BackRequested(*this);
}

} // namespace Tervan::UI::Controls
