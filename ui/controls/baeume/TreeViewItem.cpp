/*
 * Runs a single row of the tree: it shows what the tree tells it, passes presses, expanding and
 * focus on to the tree, and builds the default look. Zeige must come first, as it sets the tree
 * and node that ZeigeHaken needs for its subscriptions; Loese ends these and lets go of both. When
 * the program's data report a change, the row has the tree read the children again or fetches its
 * check and lock state anew. While zeigtGerade_ is set, a new IsExpanded comes from the tree and
 * isn't sent back to it.
 */
#include "ui/controls/baeume/TreeViewItem.h"

#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using Eingabe::ZeigerTasten;

TERVAN_DEFINIERE(TreeViewItem, TiefePropertyKey);
TERVAN_DEFINIERE(TreeViewItem, EinzugPropertyKey);
TERVAN_DEFINIERE(TreeViewItem, HatKinderPropertyKey, .Changed = &TreeViewItem::StandGeaendert);
TERVAN_DEFINIERE(TreeViewItem, IsSelectedPropertyKey, .Changed = &TreeViewItem::StandGeaendert);
// Can be set from outside, unlike the properties with a key, so its handler must also tell the
// tree.
TERVAN_DEFINIERE(TreeViewItem, IsExpandedProperty, .Changed = &TreeViewItem::AufgeklapptGesetzt);
TERVAN_DEFINIERE(TreeViewItem, HatHakenPropertyKey, .Changed = &TreeViewItem::StandGeaendert);
// The default has to be given: an empty optional would mean undetermined, not unchecked.
TERVAN_DEFINIERE(TreeViewItem, IsCheckedPropertyKey, .DefaultValue = false,
                 .Changed = &TreeViewItem::StandGeaendert);
TERVAN_DEFINIERE(TreeViewItem, IsLockedPropertyKey, .Changed = &TreeViewItem::StandGeaendert);
TERVAN_DEFINIERE(TreeViewItem, SperrgrundPropertyKey);

void TreeViewItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    BackgroundProperty.OverrideMetadata(Klasse(), Themes::Durchsichtig); // the whole row takes presses
    // BeimFokus reacts only when the row itself gets the focus, so the row must be able to take
    // it.
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TreeViewItem::BeimDruck);
    GotFocusEvent.RegisterClassHandler(Klasse(), &TreeViewItem::BeimFokus);
}

void TreeViewItem::Aufbau() {
    ContentControl::Aufbau();
    using enum Automation::AutomationAktionen;
    Automation().SetRolle(Automation::AutomationRolle::Baumeintrag);
    Automation().SetAktionen(AufZuklappen | Auswaehlen);
}

// What the tree says ---------------------------------------------------------------------------

void TreeViewItem::BeendeAbos() {
    // Each field is emptied before its subscription is disposed of, so a call that comes back in
    // meanwhile finds nothing to end twice.
    for (Ref<Griff>* abo : {&aboAufgeklappt_, &aboHaken_, &aboSperre_})
        if (const Ref<Griff> altes = std::exchange(*abo, nullptr))
            altes->Dispose();
}

void TreeViewItem::Zeige(TreeView& baum, Ref<Objekt> knoten, const Stand& stand) {
    // The subscriptions belong to the node shown before. They end before knoten_ changes, or its
    // reports would be taken for those of the new node.
    BeendeAbos();
    // Held weakly, so that a row doesn't keep its tree alive.
    baum_ = Schwach<TreeView>(&baum);
    knoten_ = std::move(knoten);
    SetTiefe(stand.Tiefe);
    SetEinzug(stand.Einzug);
    SetHatKinder(stand.HatKinder);
    SetIsSelected(stand.Gewaehlt);
    // The former value is kept and put back instead of false, so that a nested call doesn't clear
    // the flag for the outer one.
    const bool vorher = std::exchange(zeigtGerade_, true);
    Endlich([&] { SetIsExpanded(stand.Offen); }, [&] { zeigtGerade_ = vorher; });
    if (const Ref<Baumdaten> daten = baum.Baum())
        Anwendung::Versuche([&] {
            aboAufgeklappt_ =
                daten->AbonniereAufgeklappt(knoten_.get(), {this, &TreeViewItem::DatenAufgeklappt});
        });
}

void TreeViewItem::ZeigeHaken(bool hatHaken, std::optional<bool> haken, const std::u16string& sperrgrund) {
    SetHatHaken(hatHaken);
    SetIsChecked(haken);
    // The reason is also the lock: an empty text means that the node isn't locked.
    SetIsLocked(!sperrgrund.empty());
    SetSperrgrund(sperrgrund);
    Automation().SetHelpText(sperrgrund);
    const Ref<TreeView> baum = baum_.Hole();
    const Ref<Baumdaten> daten = baum ? baum->Baum() : nullptr;
    if (!hatHaken || !daten || !knoten_)
        return;
    // One callback serves both subscriptions, because DatenHaken reads check and lock together.
    const Rueckruf<> geaendert{this, &TreeViewItem::DatenHaken};
    // DatenHaken calls this method again on each report, so subscriptions that exist are kept.
    // BeendeAbos empties the fields when the row gets another node.
    if (!aboHaken_)
        Anwendung::Versuche([&] { aboHaken_ = daten->AbonniereHaken(knoten_.get(), geaendert); });
    if (!aboSperre_)
        Anwendung::Versuche([&] { aboSperre_ = daten->AbonniereSperre(knoten_.get(), geaendert); });
}

void TreeViewItem::Loese() {
    // After this, presses, focus and a changed IsExpanded find no tree and have no effect on one.
    // The properties keep their last values.
    BeendeAbos();
    baum_ = {};
    knoten_ = nullptr;
}

void TreeViewItem::StandGeaendert() { Automation::AutomationBeobachtung::Geaendert(this); }

// What the item says ------------------------------------------------------------------------------

void TreeViewItem::AufgeklapptGesetzt() {
    // Automation hears of the change whether the tree or somebody else made it; only the call to
    // the tree depends on the flag.
    StandGeaendert();
    if (const Ref<TreeView> baum = baum_.Hole(); baum && !zeigtGerade_)
        baum->SetzeAufgeklappt(Ref(knoten_), IsExpanded()); // the data may give the row another node
}

void TreeViewItem::DatenAufgeklappt() {
    // Reports from a thread other than the row's own are passed over before the tree is touched.
    const Ref<TreeView> baum = FadenId() == Heimatfaden() ? baum_.Hole() : nullptr;
    // While the rows write the expanded state into the data themselves, the report is only their
    // echo, and reading the children again would be for nothing.
    if (baum && !baum->Zeilen().SchreibtAufgeklappt())
        baum->Aktualisiere(Ref(knoten_));
}

void TreeViewItem::DatenHaken() {
    const Ref<TreeView> baum = FadenId() == Heimatfaden() ? baum_.Hole() : nullptr;
    // The callback carries no values, so all three are fetched from the tree and its data. Baum
    // may have been set to null since the subscription.
    if (baum && baum->Baum())
        ZeigeHaken(baum->Baum()->HatHakenZugriff(), baum->LiesHaken(knoten_), baum->LiesSperre(knoten_));
}

void TreeViewItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    // For buttons other than left and right the tree stays null, and the event goes on unhandled.
    const Ref<TreeView> baum = links || e.GeaenderteTaste == ZeigerTasten::Rechts ? baum_.Hole() : nullptr;
    if (!baum)
        return;
    auto trifft = [&](std::u16string_view name) {
        // Only the left button can hit a part: a right press on the check box reaches the tree as
        // Stelle::Zeile. A template without the part gives null, which counts as not hit.
        auto* teil = links ? GetTemplateChild<UIElement>(name) : nullptr;
        return teil && teil->Enthaelt(e.Source);
    };
    baum->Geklickt(*this, e,
                   trifft(u"PART_Aufklapper")  ? TreeView::Stelle::Aufklapper
                   : trifft(u"PART_Kaestchen") ? TreeView::Stelle::Kaestchen
                                               : TreeView::Stelle::Zeile);
    e.Handled = links; // the other button opens menus, too
}

TreeViewItem* TreeViewItem::Getippt(const Eingabe::TappedEventArgs& e) {
    // Climbs from the tapped element to the nearest row. If its template has no PART_Aufklapper, a
    // tap anywhere in the row means the row.
    auto* zeile = e.Source ? e.Source->Naechstes<TreeViewItem>() : nullptr;
    const auto* aufklapper = zeile ? zeile->GetTemplateChild<UIElement>(u"PART_Aufklapper") : nullptr;
    return aufklapper && aufklapper->Enthaelt(e.Source) ? nullptr : zeile;
}

void TreeViewItem::BeimFokus(RoutedEventArgs& e) {
    // Focus that went to an element inside the row is left alone.
    if (const Ref<TreeView> baum = e.Source == this ? baum_.Hole() : nullptr)
        baum->fokus_.Uebernimm(*this);
}

// Its look -------------------------------------------------------------------------------------------

Ref<Border> TreeViewItem::Zeile(VorlagenKontext& kontext, const Ref<UIElement>& zeichen,
                                std::initializer_list<Ref<UIElement>> weitere) {
    // An empty element as wide as the indent pushes everything after it to the right.
    auto einzug = Neu<Border>();
    kontext.Binde(*einzug, WidthProperty, EinzugProperty);

    auto aufklapper = kontext.Teil(u"PART_Aufklapper", Neu<Border>());
    aufklapper->SetWidth(16);
    aufklapper->SetHeight(16);
    // Transparent instead of no background, so that a press beside the strokes of the sign still
    // hits the expander.
    aufklapper->SetBackground(Themes::Durchsichtig);
    aufklapper->SetVerticalAlignment(UI::VerticalAlignment::Center);
    aufklapper->SetChild(zeichen);
    // Without children it keeps its room, so that the rows of a level stand below each other.
    kontext.Binde(*aufklapper, VisibilityProperty, [](const TreeViewItem& item) {
        return Themes::WennSichtbar(item.HatKinder(), UI::Visibility::Hidden);
    });

    auto panel = Neu<Layout::DockPanel>(); // a text that is too long ends with the row
    panel->FuegeHinzu(einzug);
    panel->FuegeHinzu(aufklapper);
    for (const auto& element : weitere)
        panel->FuegeHinzu(element);
    // Docks what has been added so far, in that order from the left. The content is added after
    // the loop and gets the width that is left.
    for (UIElement& element : panel->Children)
        Layout::DockPanel::SetDock(element, Layout::Dock::Left);
    panel->FuegeHinzu(Darsteller(kontext));
    auto zeile = Neu<Border>();
    zeile->SetChild(panel);
    return zeile;
}

Ref<Border> TreeViewItem::Kaestchen(VorlagenKontext& kontext, const Ref<UIElement>& anzeige) {
    // BeimDruck looks for this name; under another one, a press on the box would count as a press
    // on the row.
    auto rahmen = kontext.Teil(u"PART_Kaestchen", Neu<Border>());
    rahmen->SetMinWidth(20);
    rahmen->SetMinHeight(20);
    rahmen->SetBackground(Themes::Durchsichtig);
    rahmen->SetVerticalAlignment(UI::VerticalAlignment::Center);
    rahmen->SetMargin({0, 0, 4, 0});
    rahmen->SetChild(anzeige);
    kontext.Binde(*rahmen, VisibilityProperty,
                  [](const TreeViewItem& item) { return Themes::WennSichtbar(item.HatHaken()); });
    // Only a locked row has a tool tip, which gives the reason; null means none.
    kontext.Binde(*rahmen, ToolTipService::ToolTipProperty, [](const TreeViewItem& item) {
        return item.IsLocked() ? Verpacke(std::u16string(item.Sperrgrund())) : nullptr;
    });
    return rahmen;
}

ControlTemplate* TreeViewItem::StandardVorlage() const {
    // Built at the first call and then shared by the rows, so whatever differs between them must
    // be bound, not read once.
    static const auto vorlage =
        ControlTemplate::Fuer<TreeViewItem>([](TreeViewItem&, VorlagenKontext& kontext) {
            auto pfeil = Neu<FluentGlyphe>();
            kontext.Binde(*pfeil, FluentGlyphe::FormProperty, [](const TreeViewItem& item) {
                return item.IsExpanded() ? GlyphenForm::PfeilUnten : GlyphenForm::PfeilRechts;
            });
            // The sign takes the foreground in effect for the row, and so keeps the colour of its
            // text.
            kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty,
                          [](const TreeViewItem& item) { return TextElement::WirksamerVordergrund(item); });
            // No further elements are passed, so this template has no check box, even when
            // HatHaken is true.
            auto zeile = Zeile(kontext, pfeil);
            kontext.Binde(*zeile, Border::BackgroundProperty, BackgroundProperty);
            return zeile;
        });
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
