/*
 * Keeps a choice on three levels, area, section and content, and makes the side list, the two bars
 * and the page follow it. Changes to the items and choices of the user end in Aktualisiere, which
 * repeats Baue until nothing has changed meanwhile. The controls only mirror the state, which lies
 * in aktueller_ and in the current items of the levels below. Methods here that choose a place
 * read Ort before the change and hand it to MeldeOrt afterwards.
 */
#include "ui/controls/navigation/Shell.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/leisten/ToolBar.h"
#include "ui/controls/reiter/SelectorBar.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

TERVAN_DEFINIERE(Shell, FlyoutBehaviorProperty, .DefaultValue = FlyoutBehavior::Flyout,
                 .Changed = &Shell::Aktualisiere, .Validate = IstMitglied<Controls::FlyoutBehavior>);

void Shell::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

Shell::Shell()
    : teiler_(Neu<SplitView>()), liste_(Neu<Layout::StackPanel>()), oben_(Neu<SelectorBar>()),
      unten_(Neu<SelectorBar>()), inhalt_(Neu<Border>()) {}

void Shell::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    liste_->SetMargin({8, 8, 8, 8});
    auto rolle = Neu<Layout::ScrollViewer>();
    rolle->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    rolle->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rolle->SetContent(liste_);
    auto seite = Neu<DockPanel>();
    DockPanel::SetDock(*oben_, Dock::Top);
    DockPanel::SetDock(*unten_, Dock::Bottom);
    seite->FuegeHinzu(oben_);
    seite->FuegeHinzu(unten_);
    seite->FuegeHinzu(inhalt_);
    teiler_->SetOpenPaneLength(260);
    teiler_->SetPane(Ref<Objekt>(rolle));
    teiler_->SetContent(Ref<Objekt>(seite));
    AddVisualChild(teiler_);
    oben_->SelectionChanged += {this, &Shell::InhaltGewaehlt};
    unten_->SelectionChanged += {this, &Shell::SektionGewaehlt};
    Items.Geaendert += {this, &Shell::EintraegeGeaendert};
    Aktualisiere();
}

Size Shell::MeasureOverride(Size verfuegbar) {
    // From the first measuring on, Baue keeps a current item even when it is hidden; until then it
    // goes on looking for a visible one.
    steht_ = true;
    teiler_->SetPaneBackground(Themes::Suche(*this, Themes::Farben::KlappFlaeche));
    return Control::MeasureOverride(verfuegbar);
}

// A place needs all three levels: when one has no current item, the result is empty. The routes
// home, news and today give "//home/news/today".
std::u16string Shell::Ort() const {
    const auto* sektion = aktueller_ ? aktueller_->CurrentItem() : nullptr;
    const auto* inhalt = sektion ? sektion->CurrentItem() : nullptr;
    return inhalt ? Verbinde(u"//", aktueller_->Route(), u"/", sektion->Route(), u"/", inhalt->Route())
                  : std::u16string();
}

// Null is allowed and leaves the shell without a page; an item from elsewhere throws before
// anything changes. The old place has to be read before aktueller_ is replaced, or MeldeOrt
// couldn't tell the two apart.
void Shell::SetCurrentItem(const Ref<ShellItem>& value) {
    if (value && !Items.Contains(value.get()))
        throw ArgumentException(u"Der Eintrag gehört nicht zu dieser Shell.", u"value");
    const std::u16string vorher = Ort();
    aktueller_ = value;
    steht_ = true;
    Aktualisiere();
    if (FlyoutBehavior() == FlyoutBehavior::Flyout)
        teiler_->SetIsPaneOpen(false);
    MeldeOrt(vorher);
}

/// A handler may lead on to another place, and isn't told when it leads there again.
void Shell::MeldeOrt(const std::u16string& vorher) {
    // Outside a handler the event is raised even when the place has stayed the same. Inside one,
    // only a different place raises it again, which stops a handler that keeps asking for the same
    // target.
    if (!meldet_ || vorher != Ort())
        Solange(meldet_, [&] { Navigated(*this, {vorher, Ort()}); });
}

// What is seen --------------------------------------------------------------------------------

namespace {

// Works on a copy, so the collection keeps its hidden entries. Positions in the bars and in the
// side list count in this filtered list, not in Items.
template <typename T>
std::vector<Ref<T>> Sichtbare(const Layout::TeileCollection<T>& liste) {
    auto sichtbare = liste.Stand();
    std::erase_if(sichtbare, [](const Ref<T>& eintrag) { return !eintrag->IsVisible(); });
    return sichtbare;
}

template <typename T>
void Fuelle(SelectorBar& leiste, const std::vector<Ref<T>>& eintraege, const T* gewaehlter) {
    std::vector<SelectorBar::Name> namen;
    for (const auto& eintrag : eintraege)
        namen.push_back({eintrag->Title(), eintrag->Icon()});
    const auto ort = std::find(eintraege.begin(), eintraege.end(), gewaehlter);
    leiste.Beschrifte(namen, ort == eintraege.end() ? -1 : int32_t(ort - eintraege.begin()));
    leiste.SetVisibility(Themes::WennSichtbar(eintraege.size() > 1));
}

/// What was chosen in a bar; null when that is nothing.
template <typename T>
Ref<T> Gewaehlter(const SelectorBar& leiste, const std::vector<Ref<T>>& eintraege) {
    // Without a selection IndexOf gives -1, which as size_t is larger than any list and so ends in
    // null. The entries must be filtered as they were for Fuelle, or the index would point to a
    // neighbour.
    const auto index = size_t(leiste.Items.IndexOf(leiste.SelectedItem()));
    return index < eintraege.size() ? eintraege[index] : nullptr;
}

} // namespace

void Shell::EintraegeGeaendert() {
    if (!Items.Contains(aktueller_.get()))
        WaehleErsten();
    Aktualisiere();
}

void Shell::WaehleErsten() {
    const auto eintraege = Sichtbare(Items);
    aktueller_ = eintraege.empty() ? nullptr : eintraege[0];
}

/// A page that appears may lead on to another one.
void Shell::Aktualisiere() {
    constexpr int hoechstens = 8;
    // Set before baut_ is checked: a call from inside a running build only leaves this mark, and
    // the loop builds once more instead of nesting. The mark is cleared before Baue, so a change
    // during Baue isn't lost. After eight builds a further request is reported and the loop ends.
    nochmal_ = true;
    if (baut_)
        return;
    Solange(baut_, [&] {
        for (int runde = 0; std::exchange(nochmal_, false); runde++) {
            if (runde == hoechstens)
                return Anwendung::MeldeGrenze(u"Jede Seite der Shell führt gleich zu einer anderen weiter.");
            Baue();
        }
    });
}

void Shell::Baue() {
    // Entries report their changes through shell_, so those added since the last build are
    // connected here. Hidden ones are included, since it must be noticed when they become visible.
    for (const auto& eintrag : Items.Stand()) {
        eintrag->shell_ = this;
        for (const auto& sektion : eintrag->Items.Stand()) {
            sektion->shell_ = this;
            for (const auto& inhalt : sektion->Items.Stand())
                inhalt->shell_ = this;
        }
    }
    if (!steht_ && !(aktueller_ && aktueller_->IsVisible()))
        WaehleErsten(); // entries of a page are hidden only after they have been added
    const bool fest = FlyoutBehavior() == FlyoutBehavior::Locked;
    teiler_->SetDisplayMode(fest ? SplitViewDisplayMode::Inline : SplitViewDisplayMode::Overlay);
    // Locked forces the pane open and Disabled forces it shut. Under Flyout its state belongs to
    // the user, and a rebuild leaves it alone.
    if (FlyoutBehavior() != FlyoutBehavior::Flyout)
        teiler_->SetIsPaneOpen(fest);
    FuelleListe();
    const Ref<ShellSection> sektion = aktueller_ ? aktueller_->CurrentItem() : nullptr;
    Fuelle(*unten_, aktueller_ ? Sichtbare(aktueller_->Items) : std::vector<Ref<ShellSection>>(),
           sektion.get());
    Fuelle(*oben_, sektion ? Sichtbare(sektion->Items) : std::vector<Ref<ShellContent>>(),
           sektion ? sektion->CurrentItem() : nullptr);
    ZeigeSeite();
}

void Shell::FuelleListe() {
    const auto eintraege = Sichtbare(Items);
    // Buttons are reused by position. With five buttons and three entries the last two go, and the
    // others get new titles and check marks, so button i stands for visible entry i.
    while (liste_->Children.Count() > eintraege.size())
        liste_->Children.RemoveAt(liste_->Children.Count() - 1);
    for (size_t i = 0; i < eintraege.size(); i++) {
        if (i == liste_->Children.Count())
            liste_->FuegeHinzu(NeuerListenknopf(i));
        auto& knopf = static_cast<ToggleButton&>(liste_->Children[i]);
        knopf.SetContent(eintraege[i]->Title());
        knopf.SetIsChecked(eintraege[i] == aktueller_);
    }
}

Ref<UIElement> Shell::NeuerListenknopf(size_t index) {
    auto knopf = Neu<ToggleButton>();
    GibLeistenstil(*knopf, *this, ToolBar::Schalterstil);
    knopf->SetHorizontalAlignment(UI::HorizontalAlignment::Stretch);
    knopf->SetHorizontalContentAlignment(UI::HorizontalAlignment::Left);
    knopf->SetMinHeight(36);
    // The handler keeps a position and looks up the entry at the click, because the button may
    // have been given another entry since it was made.
    knopf->AddHandler(ButtonBase::ClickEvent, [this, index](UIElement&, RoutedEventArgs&) {
        if (const auto eintraege = Sichtbare(Items); index < eintraege.size())
            SetCurrentItem(eintraege[index]);
    });
    return knopf;
}

void Shell::ZeigeSeite() {
    const Ref<ShellSection> sektion = aktueller_ ? aktueller_->CurrentItem() : nullptr;
    const Ref<ShellContent> inhalt = sektion ? sektion->CurrentItem() : nullptr;
    const Ref<ContentPage> seite = inhalt ? inhalt->Inhaltsseite() : nullptr;
    if (!seite)
        return inhalt_->SetChild(nullptr);
    NavigationPage& navigation = *sektion->Navigation;
    // When the page is already the root, the stack above it stays, and the user finds the section
    // as they left it. Otherwise the page leaves the other sections' stacks before it becomes the
    // root here.
    if (navigation.RootPage() != seite) {
        // Several entries may lead to a page, and other pages, too. Who returns there begins anew.
        for (const auto& eintrag : Items.Stand())
            for (const auto& andere : eintrag->Items.Stand())
                if (andere != sektion && andere->Navigation->Hat(*seite))
                    andere->Navigation->Leere();
        navigation.SetzeWurzel(seite);
    }
    navigation.SetMenueAktion(
        FlyoutBehavior() == FlyoutBehavior::Flyout ? Rueckruf<>(this, &Shell::SchalteBereich) : Rueckruf<>());
    inhalt_->SetChild(&navigation);
}

// What the user chooses -------------------------------------------------------------------------

void Shell::InhaltGewaehlt(SelectorBar&) {
    // While baut_ is set, the selection comes from Fuelle and not from the user, so it is ignored.
    const Ref<ShellSection> sektion = !baut_ && aktueller_ ? aktueller_->CurrentItem() : nullptr;
    const auto inhalt = sektion ? Gewaehlter(*oben_, Sichtbare(sektion->Items)) : nullptr;
    if (!inhalt)
        return;
    const std::u16string vorher = Ort();
    sektion->SetCurrentItem(inhalt);
    MeldeOrt(vorher);
}

void Shell::SektionGewaehlt(SelectorBar&) {
    const auto sektion = !baut_ && aktueller_ ? Gewaehlter(*unten_, Sichtbare(aktueller_->Items)) : nullptr;
    if (!sektion)
        return;
    const std::u16string vorher = Ort();
    aktueller_->SetCurrentItem(sektion);
    MeldeOrt(vorher);
}

} // namespace Tervan::UI::Controls
