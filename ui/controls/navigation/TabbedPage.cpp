/*
 * Shows one of several pages under a bar of their names and keeps bar, content and aktuelle_ in
 * step. Baue refills the bar when the pages or their captions change; both it and the user's
 * choice lead to SetCurrentPage, which swaps the content and raises the events. Measuring decides
 * whether the bar stands at the top or the bottom, and arranging relies on that.
 */
#include "ui/controls/navigation/TabbedPage.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/reiter/SelectorBar.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(TabbedPage, BarPlacementProperty, .Changed = &TabbedPage::InvalidateMeasure,
                 .Validate = IstMitglied<TabbedPageBarPlacement>);

void TabbedPage::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

TabbedPage::TabbedPage()
    : leiste_(Neu<SelectorBar>()), leistenflaeche_(Neu<Border>()), inhalt_(Neu<Border>()) {}

void TabbedPage::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    leistenflaeche_->SetChild(leiste_);
    AddVisualChild(leistenflaeche_);
    AddVisualChild(inhalt_);
    leiste_->SelectionChanged += {this, &TabbedPage::ReiterGewaehlt};
    Children.Geaendert += {this, &TabbedPage::Baue};
}

void TabbedPage::Baue() {
    std::vector<SelectorBar::Name> namen;
    for (const auto& seite : Children.Stand()) {
        namen.push_back({seite->Title(), seite->Icon()});
        // Removing the handler first keeps it connected just once, however often Baue runs.
        seite->BeschriftungGeaendert -= {this, &TabbedPage::Baue};
        seite->BeschriftungGeaendert += {this, &TabbedPage::Baue};
    }
    // The bar is filled before a page is chosen, because SetCurrentPage selects a tab by its
    // index. baut_ keeps ReiterGewaehlt from taking the filling for a choice.
    Solange(baut_, [&] { leiste_->Beschrifte(namen, Children.IndexOf(aktuelle_.get())); });
    if (!Children.Contains(aktuelle_.get()))
        SetCurrentPage(Children.Count() > 0 ? &Children[0] : nullptr);
}

void TabbedPage::ReiterGewaehlt(SelectorBar&) {
    const int32_t index = leiste_->Items.IndexOf(leiste_->SelectedItem());
    if (!baut_ && index >= 0 && index < Children.Count())
        SetCurrentPage(&Children[index]);
}

void TabbedPage::SetCurrentPage(const Ref<ContentPage>& value) {
    if (value && !Children.Contains(value.get()))
        throw ArgumentException(u"Die Seite gehört nicht zu dieser TabbedPage.", u"value");
    if (value == aktuelle_)
        return;
    SignalArgs::Bereich bereich;
    // aktuelle_ changes before the events, so selecting the tab below comes back here with the
    // same page and returns at once. A handler of Disappearing may choose yet another page; the
    // lines after it therefore read aktuelle_ and not value.
    if (const Ref<ContentPage> alte = std::exchange(aktuelle_, value))
        alte->Disappearing(*alte);
    inhalt_->SetChild(aktuelle_);
    if (const int32_t index = Children.IndexOf(aktuelle_.get()); index >= 0 && index < leiste_->Items.Count())
        leiste_->Items[index].SetIsSelected(true);
    if (const Ref<ContentPage> neue = aktuelle_)
        neue->Appearing(*neue);
    CurrentPageChanged(*this);
}

Size TabbedPage::MeasureOverride(Size verfuegbar) {
    constexpr double schmal = 600;
    // Under Auto a width of 599 puts the bar at the bottom and 600 at the top.
    amBoden_ = BarPlacement() == TabbedPageBarPlacement::Bottom ||
               (BarPlacement() == TabbedPageBarPlacement::Auto && verfuegbar.Width < schmal);
    leistenflaeche_->SetBackground(Themes::Suche(*this, Themes::Farben::LeisteFlaeche));
    leistenflaeche_->Measure({verfuegbar.Width, Unendlich});
    const Size leiste = leistenflaeche_->DesiredSize();
    inhalt_->Measure({verfuegbar.Width, std::max(0.0, verfuegbar.Height - leiste.Height)});
    const Size inhalt = inhalt_->DesiredSize();
    return {std::max(leiste.Width, inhalt.Width), leiste.Height + inhalt.Height};
}

Size TabbedPage::ArrangeOverride(Size endgueltig) {
    const double leiste = leistenflaeche_->DesiredSize().Height;
    // With a height of 800 and a bar of 48 the rest is 752: at the bottom the bar starts at 752
    // and the content at 0, otherwise the content starts at 48.
    const double rest = std::max(0.0, endgueltig.Height - leiste);
    leistenflaeche_->Arrange({0, amBoden_ ? rest : 0, endgueltig.Width, leiste});
    inhalt_->Arrange({0, amBoden_ ? 0 : leiste, endgueltig.Width, rest});
    return endgueltig;
}

} // namespace Tervan::UI::Controls
