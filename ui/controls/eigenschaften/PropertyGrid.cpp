#include "ui/controls/eigenschaften/PropertyGrid.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/eigenschaften/PropertyGridItem.h"
#include "ui/controls/eigenschaften/Spaltenpaar.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/Thumb.h"
#include "ui/controls/suche/SearchBox.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

class PropertyGridAutomationPeer final : public PeerFuer<Controls::PropertyGrid> {
    TERVAN_KLASSE(PropertyGridAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override {
        const std::u16string& name = Element().Automation().Name();
        return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::Eigenschaften) : name;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(
    PropertyGrid, SelectedObjectProperty, .Changed = &PropertyGrid::ObjektGeaendert,
    .Validate = [](Objekt* objekt) {
        return !objekt || Als<TervanObject>(objekt) || Als<PropertySource>(objekt);
    });
TERVAN_DEFINIERE(PropertyGrid, IsCategorizedProperty, .DefaultValue = true,
                 .Changed = &PropertyGrid::OrdnungGeaendert);

void PropertyGrid::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &PropertyGrid::BeimKlick);
    Thumb::DragStartedEvent.RegisterClassHandler(Klasse(), &PropertyGrid::BeginneZug);
    Thumb::DragDeltaEvent.RegisterClassHandler(Klasse(), &PropertyGrid::Ziehe);
}

void PropertyGrid::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

Ref<Automation::Peers::AutomationPeer> PropertyGrid::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PropertyGridAutomationPeer>(*this);
}

// What it shows -------------------------------------------------------------------------------------------

void PropertyGrid::ObjektGeaendert() {
    for (const auto& zeile : std::vector(zeilen_))
        zeile->UebernimmText(); // what was typed was meant for the object that was shown
    const Rueckruf<> horcher(this, &PropertyGrid::QuelleGeaendert);
    if (quelle_)
        quelle_->Geaendert -= horcher;
    const Ref<Objekt> objekt = SelectedObject();
    quelle_ = Als<PropertySource>(objekt);
    if (auto* eigenes = Als<TervanObject>(objekt))
        quelle_ = PropertySource::Fuer(eigenes);
    if (quelle_)
        quelle_->Geaendert += horcher;
    QuelleGeaendert();
}

void PropertyGrid::QuelleGeaendert() {
    liesNeu_ = true;
    InvalidateMeasure();
}

void PropertyGrid::OrdnungGeaendert() {
    ordneNeu_ = true;
    InvalidateMeasure();
}

void PropertyGrid::OnApplyTemplate() {
    zeilen_.clear(); // they may still stand in the tree of another template
    kategorien_.clear();
    if (auto* suche = GetTemplateChild<SearchBox>(u"PART_Suche"))
        suche->Abonniere(AutoCompleteBox::TextProperty, Rueckruf<>(this, &PropertyGrid::OrdnungGeaendert));
    liesNeu_ = true;
}

Size PropertyGrid::MeasureOverride(Size verfuegbar) {
    ApplyTemplate();
    if (std::exchange(liesNeu_, false))
        LiesZeilen();
    if (std::exchange(ordneNeu_, false))
        OrdneZeilen();
    return Control::MeasureOverride(verfuegbar);
}

/// Rows of properties that are still there stay, with all that the user is doing in them.
void PropertyGrid::LiesZeilen() {
    auto schluessel = [](const PropertyItem& e) {
        return Verbinde(e.Kategorie, u"\n", e.Name, u"\n", e.Schluessel);
    };
    std::unordered_map<std::u16string, Ref<PropertyGridItem>> alte;
    for (const auto& zeile : zeilen_)
        alte.emplace(schluessel(zeile->Eintrag()), zeile);

    std::vector<Ref<PropertyGridItem>> neue;
    for (const PropertyItem& eintrag : quelle_ ? quelle_->LiesEigenschaften() : std::vector<PropertyItem>()) {
        const auto alt = alte.find(schluessel(eintrag));
        if (alt != alte.end() && alt->second->Eintrag().Werttyp == eintrag.Werttyp) {
            alt->second->Zeige(eintrag);
            neue.push_back(alt->second);
        } else {
            neue.push_back(Neu<PropertyGridItem>(*this, eintrag));
        }
    }
    ordneNeu_ |= neue != zeilen_;
    zeilen_ = std::move(neue);
}

PropertyGridCategory& PropertyGrid::Kategorie(const std::u16string& titel) {
    for (const auto& kategorie : kategorien_)
        if (kategorie->Titel == titel)
            return *kategorie;
    return *kategorien_.emplace_back(Neu<PropertyGridCategory>(*this, titel));
}

std::vector<Ref<ListBoxItem>> PropertyGrid::Sichtbare() {
    auto* suche = GetTemplateChild<SearchBox>(u"PART_Suche");
    const std::u16string gesucht(suche ? Trimme(suche->Text()) : u"");
    std::vector<Ref<PropertyGridItem>> zeilen;
    for (const auto& zeile : zeilen_)
        if (Tervan::Finde(zeile->Eintrag().Name, gesucht, GrossKlein::Egal) != std::u16string::npos)
            zeilen.push_back(zeile);
    if (!IsCategorized()) {
        std::ranges::stable_sort(zeilen, [](const auto& a, const auto& b) {
            return Vergleiche(a->Kurzname(), b->Kurzname(), GrossKlein::Egal) < 0;
        });
        return {zeilen.begin(), zeilen.end()};
    }

    std::vector<std::pair<PropertyGridCategory*, std::vector<Ref<ListBoxItem>>>> gruppen;
    for (const auto& zeile : zeilen) {
        auto* kategorie = &Kategorie(zeile->Eintrag().Kategorie);
        auto ort = std::ranges::find(gruppen, kategorie, [](const auto& g) { return g.first; });
        if (ort == gruppen.end())
            ort = gruppen.insert(ort, {kategorie, {kategorie}});
        if (kategorie->IsExpanded() || !gesucht.empty())
            ort->second.push_back(zeile);
    }
    std::vector<Ref<ListBoxItem>> alle;
    for (const auto& gruppe : gruppen)
        alle.insert(alle.end(), gruppe.second.begin(), gruppe.second.end());
    return alle;
}

/// Touches only what differs, so that the list stays where it is scrolled to.
void PropertyGrid::OrdneZeilen() {
    auto* liste = GetTemplateChild<ListBox>(u"PART_Liste");
    if (!liste)
        return;
    const std::vector<Ref<ListBoxItem>> soll = Sichtbare();
    ItemCollection& ist = liste->Items();
    const int32_t anzahl = int32_t(soll.size());
    int32_t vorn = 0, hinten = 0;
    while (vorn < std::min(anzahl, ist.Count()) && ist.Item(vorn) == soll[vorn])
        vorn++;
    while (hinten < std::min(anzahl, ist.Count()) - vorn &&
           ist.Item(ist.Count() - 1 - hinten) == soll[anzahl - 1 - hinten])
        hinten++;
    while (ist.Count() > vorn + hinten)
        ist.RemoveAt(ist.Count() - 1 - hinten);
    for (int32_t i = vorn; i < anzahl - hinten; i++)
        ist.Insert(i, soll[i]);
}

// What the user does --------------------------------------------------------------------------------------

Aufgabe<> PropertyGrid::UebernimmAsync() {
    const auto zeilen = zeilen_;
    for (const auto& zeile : zeilen)
        zeile->UebernimmText();
    for (const auto& zeile : zeilen)
        if (const auto uebergabe = zeile->Uebergabe())
            co_await Erste(*uebergabe);
}

void PropertyGrid::BeimKlick(RoutedEventArgs& e) {
    auto* knopf = GetTemplateChild<ToggleButton>(u"PART_Alphabetisch");
    if (!knopf || e.Source != knopf)
        return;
    SetIsCategorized(knopf->IsChecked() != true);
    e.Handled = true;
}

void PropertyGrid::BeginneZug(ZiehArgs& e) {
    if (e.Source == GetTemplateChild<Thumb>(u"PART_Teiler"))
        zugbreite_ = GetValue(Spaltenpaar::NamensbreiteProperty);
}

void PropertyGrid::Ziehe(ZiehArgs& e) {
    if (e.Source == GetTemplateChild<Thumb>(u"PART_Teiler"))
        SetValue(
            Spaltenpaar::NamensbreiteProperty,
            std::clamp(zugbreite_ + e.WegIn(*this).X, Spaltenpaar::Mindestbreite,
                       std::max(Spaltenpaar::Mindestbreite, ActualWidth() - Spaltenpaar::Mindestbreite)));
}

} // namespace Tervan::UI::Controls
