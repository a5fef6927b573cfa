/*
 * Shows the cells of a tree of sections as rows in a stack inside a scroll viewer. Baue turns the
 * tree into titles and rows; it runs when Root changes and, through the subscriptions it makes,
 * when sections, cells or titles change. Loese ends those subscriptions and frees the cells'
 * elements, so it must run before new rows are built. The rows pass clicks, keys and automation
 * calls on to Aktiviere of their cell, and ask the table for their height and for the neighbour
 * that the arrow keys lead to.
 */
#include "ui/controls/sammlungen/TableView.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/listen/Zeilenvorlage.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Automation::Peers {

class TableViewRowAutomationPeer final
    : public PeerFuer<Controls::TableViewRow, Provider::IInvokeProvider, Provider::IToggleProvider> {
    TERVAN_KLASSE(TableViewRowAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override { return SelectorItemAutomationPeer::Zeilenname(*this); }
    Objekt* GetPattern(PatternInterface muster) override {
        // Toggle is offered just for rows whose cell is a SwitchCell; other patterns are left to
        // the base class. Without this, a plain text row would claim to have an on/off state.
        return muster == PatternInterface::Toggle && !Schalter() ? nullptr : PeerFuer::GetPattern(muster);
    }
    void Invoke() override { Aktives(u"Auslösen").Zelle->Aktiviere(); }
    void Toggle() override { Aktives(u"Umschalten").Zelle->Aktiviere(); }
    Automation::ToggleState ToggleState() const override {
        return Schalter() && Schalter()->On() ? Automation::ToggleState::On : Automation::ToggleState::Off;
    }

private:
    const Controls::SwitchCell* Schalter() const { return Als<Controls::SwitchCell>(Element().Zelle); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

// A row -------------------------------------------------------------------------------------------

void TableViewRow::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TableViewRow::BeimDruck);
    KeyDownEvent.RegisterClassHandler(Klasse(), &TableViewRow::BeiTaste);
}

void TableViewRow::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
    Automation().SetAktionen(Automation::AutomationAktionen::Ausloesen);
}

ControlTemplate* TableViewRow::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<TableViewRow>([](TableViewRow&, VorlagenKontext& kontext) {
            auto zeile = Neu<Border>();
            zeile->SetChild(Darsteller(kontext));
            kontext.Binde(*zeile, OpacityProperty, [](const Control& c) { return c.IsEnabled() ? 1 : 0.4; });
            return FluentZeile(kontext, zeile, {[](const Control&) { return false; }});
        });
    return vorlage.get();
}

Ref<Style> TableViewRow::Aussehen() {
    using namespace Themes;
    return Stil<TableViewRow>({
        {PaddingProperty, Masse::ZeileAbstand},
        {CornerRadiusProperty, Masse::ZeileRadius},
        {HorizontalContentAlignmentProperty, HorizontalAlignment::Stretch},
        {VerticalContentAlignmentProperty, VerticalAlignment::Center},
    });
}

Ref<Automation::Peers::AutomationPeer> TableViewRow::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TableViewRowAutomationPeer>(*this);
}

void TableViewRow::Aktualisiere() {
    // A disabled cell disables its row, which also makes Nachbar skip it.
    SetIsEnabled(Zelle->IsEnabled());
    Automation().SetName(Zelle->Name());
    // The owner is held weakly. Once it is gone the row keeps the height it had.
    if (const Ref<TableView> besitzer = besitzer_.Hole())
        SetHeight(besitzer->HoeheFuer(*Zelle));
}

void TableViewRow::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    e.Handled = true;
    Focus();
    Zelle->Aktiviere();
}

void TableViewRow::BeiTaste(Eingabe::KeyEventArgs& e) {
    const Ref<TableView> besitzer = besitzer_.Hole();
    // Keys that come from an element inside the row, such as a switch, are left to that element.
    // Otherwise one press of Space could count twice.
    if (e.Source != this || !besitzer)
        return;
    if (e.Key == Key::Enter || e.Key == Key::Space) {
        e.Handled = true;
        return Zelle->Aktiviere();
    }
    if (e.Key != Key::Down && e.Key != Key::Up)
        return;
    auto* nachbar = besitzer->Nachbar(*this, e.Key == Key::Down ? 1 : -1);
    // Handled only if the focus really moved, so at the first or last usable row the key stays
    // free for others.
    e.Handled = nachbar && nachbar->Focus();
}

// The table -----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(TableView, RootProperty, .Changed = &TableView::Baue);
TERVAN_DEFINIERE(TableView, IntentProperty, .Validate = IstMitglied<TableIntent>);
// -1 is the one value below zero that is let through, and stands for the usual height. Zero, other
// negative numbers, infinity and NaN are refused.
TERVAN_DEFINIERE(
    TableView, RowHeightProperty, .DefaultValue = -1, .Changed = &TableView::Hoehen,
    .Validate = [](double wert) { return wert == -1 || (std::isfinite(wert) && wert > 0); });
TERVAN_DEFINIERE(TableView, HasUnevenRowsProperty, .Changed = &TableView::Hoehen);

// The table takes no focus itself; its rows do, as they override the same metadata with true.
void TableView::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

TableView::TableView() : stapel_(Neu<Layout::StackPanel>()), rolle_(Neu<Layout::ScrollViewer>()) {}

void TableView::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
    rolle_->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    rolle_->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rolle_->SetContent(stapel_);
    AddVisualChild(rolle_);
}

double TableView::HoeheFuer(const Cell& zelle) const {
    constexpr double ueblich = 44;
    // HasUnevenRows wins over RowHeight. With it off, a RowHeight of 30 gives 30, and the default
    // of -1 gives 44.
    return HasUnevenRows() ? zelle.Height() : RowHeight() > 0 ? RowHeight() : ueblich;
}

void TableView::Hoehen() {
    for (const auto& zeile : zeilen_)
        zeile->Aktualisiere();
}

TableViewRow* TableView::Nachbar(const TableViewRow& zeile, int schritt) const {
    const auto anzahl = int64_t(zeilen_.size());
    // The index is signed because going up from row 0 makes it -1, which ends the loop. With three
    // rows of which the middle one is disabled, a step of 1 from row 0 tries 1, passes over it and
    // returns row 2.
    for (int64_t i = std::find(zeilen_.begin(), zeilen_.end(), &zeile) - zeilen_.begin() + schritt;
         i >= 0 && i < anzahl; i += schritt)
        if (zeilen_[size_t(i)]->IsEnabled())
            return zeilen_[size_t(i)].get();
    return nullptr;
}

/// Gives the cells' elements back, for other rows to show.
void TableView::Loese() {
    // wurzel_ is the root that was subscribed to. Root() may already return the new one here, so
    // it can't be used for unsubscribing.
    if (wurzel_)
        wurzel_->Sections.Geaendert -= {this, &TableView::Baue};
    // The members are emptied before the loops run over their old content, so whatever is called
    // from there finds no half-released lists.
    for (const auto& abschnitt : std::exchange(abschnitte_, {}))
        abschnitt->Cells.Geaendert -= {this, &TableView::Baue};
    for (const auto& wache : std::exchange(titelwachen_, {}))
        wache->Dispose();
    for (const auto& zeile : std::exchange(zeilen_, {})) {
        // A cell that has since been given another row keeps that link; only a link to this very
        // row is cut.
        if (zeile->Zelle->Gastzeile() == zeile)
            zeile->Zelle->zeile_ = nullptr;
        // The cell's element must be out of the old row before a new one can take it in. Hence the
        // presenter is emptied right here too, if the template has one.
        zeile->SetContent(nullptr);
        if (auto* inhalt = zeile->GetTemplateChild<ContentPresenter>(u"PART_Inhalt"))
            inhalt->LeereSofort();
    }
    stapel_->Children.Clear();
}

// Rebuilds everything, whatever has changed, and then puts the focus back where it was. Without a
// root the table is left empty.
void TableView::Baue() {
    SignalArgs::Bereich bereich;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const Ref<UIElement> fokus = eingabe ? eingabe->FokusElement() : nullptr;
    const auto* bisher = fokus ? fokus->Naechstes<TableViewRow>() : nullptr;
    // The cell is remembered rather than the row, since Loese drops all rows while the cell may
    // turn up again in a new one. It stays null when the focus was outside this table.
    const Ref<Cell> fokussierte = bisher && Enthaelt(bisher) ? bisher->Zelle : nullptr;
    Loese();
    wurzel_ = Root();
    if (!wurzel_)
        return;
    wurzel_->Sections.Geaendert += {this, &TableView::Baue};
    // Kept as a copy, so that Loese can unsubscribe from these very sections even after some have
    // been removed from the root.
    abschnitte_ = wurzel_->Sections.Stand();
    for (const auto& abschnitt : abschnitte_) {
        abschnitt->Cells.Geaendert += {this, &TableView::Baue};
        titelwachen_.push_back(
            abschnitt->Abonniere(TableSection::TitleProperty, Rueckruf<>(this, &TableView::Baue)));
        if (!abschnitt->Title().empty()) {
            auto titel = Neu<TextBlock>();
            titel->SetText(abschnitt->Title());
            titel->SetMargin({16, 16, 16, 6}); // as the text of the rows
            titel->SetOpacity(0.7);
            TextElement::SetFontWeight(*titel, 600);
            TextElement::SetFontSize(*titel, 12);
            stapel_->FuegeHinzu(titel);
        }
        for (const auto& zelle : abschnitt->Cells.Stand()) {
            auto zeile = Neu<TableViewRow>(*this, zelle);
            // Weak, because the row already owns the cell; a strong link back would keep both
            // alive forever.
            zelle->zeile_ = Schwach<Objekt>(zeile.get());
            zeile->SetContent(zelle->ZellAnsicht());
            zeile->Aktualisiere();
            zeilen_.push_back(zeile);
            stapel_->FuegeHinzu(zeile);
        }
    }
    // No row is found if the cell has been removed or nothing here had the focus; then the focus
    // is left alone.
    if (auto* neue = fokussierte ? fokussierte->Gastzeile() : nullptr) {
        // If an element inside the cell had the focus, it gets it back. If it was the old row
        // itself, that isn't in the new one, so the new row takes the focus.
        neue->Measure({ActualWidth(), ActualHeight()}); // now the cell's element stands in it
        (neue->Enthaelt(fokus.get()) ? fokus.get() : neue)->Focus();
    }
}

} // namespace Tervan::UI::Controls
