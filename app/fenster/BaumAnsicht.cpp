/*
 * Shows a tree whose nodes come from the extension host, one level at a time. LadeNeuAsync fills
 * the roots or a single node, and opening a node leads through Oeffne to LadeKinderAsync; both
 * ways end in FuelleAsync, which asks the host and replaces the contents of a list. An entry's
 * Offen and Geladen decide whether opening it asks at all, and fragen_ sorts out answers that have
 * been overtaken. A tap, Enter or the context menu runs commands for the selected node.
 */
#include "app/fenster/BaumAnsicht.h"

#include "app/kern/BeitragsRegister.h"
#include "app/kern/HostAnschluss.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// A node with children begins with a single placeholder, which stays until FuelleAsync clears the
// list. A leaf keeps Kinder null, and that is how the other methods tell the two apart.
BaumEintrag::BaumEintrag(BaumKnoten knoten) : Knoten(std::move(knoten)) {
    if (!Knoten.HatKinder)
        return;
    Kinder = Neu<UI::ObservableCollection>();
    Kinder->Add(Neu<BaumEintrag>(BaumKnoten{.Id = u"…", .Text = u"Wird geladen…"}));
}

namespace {

/// Rows show the sign that the extension has named, before their text.
class Symbolbaum final : public TreeView {
    TERVAN_KLASSE(Symbolbaum, TreeView, u"Tervan.Studio.App")

protected:
    // The base class prepares the row first; only then is its content replaced by a line of sign
    // and text. Rows without a sign that is known keep what the base class gave them.
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override {
        TreeView::PrepareContainerForItemOverride(container, item);
        const auto* eintrag = Als<BaumEintrag>(item);
        const auto symbol = eintrag ? Symbol(eintrag->Knoten.Symbol.value_or(u"")) : nullptr;
        // With a sign, the content is a panel and no longer plain text, so the row gets its name
        // for automation here. Otherwise the name is emptied, so that none is left from an earlier
        // item.
        container.Automation().SetName(symbol ? eintrag->Knoten.Text : u"");
        if (!symbol)
            return;
        auto text = Neu<TextBlock>();
        text->SetText(eintrag->Knoten.Text);
        auto zeile = Neu<UI::Layout::StackPanel>();
        zeile->SetOrientation(UI::Layout::Orientation::Horizontal);
        zeile->SetSpacing(6);
        zeile->FuegeHinzu(PathIcon::Mit(symbol, 14));
        zeile->FuegeHinzu(text);
        static_cast<ContentControl&>(container).SetContent(Ref<Objekt>(zeile));
    }

private:
    // Upper and lower case don't matter, and the first match counts. A name that isn't among the
    // symbols gives null, and the row shows just its text.
    static Ref<UI::Media::PathGeometry> Symbol(std::u16string_view name) {
        for (const auto& benanntes : Symbole::Alle())
            if (Gleich(benanntes.Name, name, GrossKlein::Egal))
                return benanntes.Symbol;
        return nullptr;
    }
};

} // namespace

BaumAnsicht::BaumAnsicht(IStudio& studio, AnsichtsBeitrag ansicht)
    : studio_(studio), ansicht_(std::move(ansicht)), baum_(Neu<Symbolbaum>()) {}

void BaumAnsicht::Aufbau() {
    Werkzeugfenster::Aufbau();
    SetId(ansicht_.Id);
    SetTitle(ansicht_.Titel);
    SetContent(Ref<Objekt>(baum_));
    auto daten = Neu<BaumdatenVon<BaumEintrag>>([](BaumEintrag& e) -> Ref<UI::IList> { return e.Kinder; });
    // The tree reads the open state from the entry, but writes it through Oeffne, so that opening
    // a row also loads what is below it.
    daten->Aufgeklappt = UI::Bindung::BindingPath::Stufe<BaumEintrag, bool>(
        u"Offen", [](BaumEintrag& e) { return e.Offen; },
        [this](BaumEintrag& e, const bool& offen) { Oeffne(e, offen); });
    baum_->SetBaum(daten);
    baum_->SetItemsSource(wurzeln_);
    baum_->AddHandler(TappedEvent, [this](UIElement&, UI::Eingabe::TappedEventArgs& e) {
        e.Handled = true;
        if (TreeViewItem::Getippt(e))
            Betaetige();
    });
    // Takes Enter before the tree does, but only for a node with a command. Without one the key
    // goes on to the tree, and while the context menu is open it belongs to that.
    baum_->AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        const auto* eintrag = Gewaehlter();
        if (e.Key != UI::Eingabe::Key::Enter || !eintrag || !eintrag->Knoten.Befehl ||
            ContextMenuService::GetContextMenu(*baum_)->IsOpen())
            return;
        e.Handled = true;
        Betaetige();
    });
    studio_.HaengeKontextmenue(
        *baum_,
        [this]() -> std::vector<MenueEintrag> {
            const auto* eintrag = Gewaehlter();
            if (!eintrag)
                return {};
            // Has to be set before the menu is asked for, as its entries are chosen by this
            // context. A node without a value of its own sets an empty one, or that of the node
            // before would still count.
            studio_.Kontext().Setze(u"knotenKontext", eintrag->Knoten.Kontext
                                                          ? Kontextwert(*eintrag->Knoten.Kontext)
                                                          : Kontextwert());
            return studio_.Beitraege().Menue(u"kontext/ansicht/" + ansicht_.Id, studio_.Kontext());
        },
        [this](const std::u16string& befehl) { FuehreAus(befehl); });
}

// Loading -------------------------------------------------------------------------------------------

Ref<BaumEintrag> BaumAnsicht::Finde(const UI::ObservableCollection& eintraege, std::u16string_view id) {
    // Goes depth first, so of two nodes with the same id the upper one is found. Only what has
    // been loaded can be found; null means that the node isn't in the tree.
    for (int32_t i = 0; i < eintraege.Count(); i++) {
        Ref<BaumEintrag> eintrag(Als<BaumEintrag>(eintraege.Item(i)));
        if (eintrag->Knoten.Id == id)
            return eintrag;
        if (eintrag->Kinder)
            if (auto gefundener = Finde(*eintrag->Kinder, id))
                return gefundener;
    }
    return nullptr;
}

/// False when the host can't answer; the list stays as it was. Of several questions, the last one counts.
Aufgabe<bool> BaumAnsicht::FuelleAsync(Ref<UI::ObservableCollection> liste,
                                       std::optional<std::u16string> knoten) {
    // Keeps the view alive while the host is being asked, even if its window is closed meanwhile.
    const Ref ich(this);
    IStudio& studio = studio_;
    const auto fenster = studio.Fenster();
    // Each node counts its own questions, with the empty key for the roots. If a node is asked for
    // twice, the questions are 1 and 2; when the answer to 1 comes, the counter says 2, and the
    // answer is dropped. That still returns true, since the later question takes care of the list.
    const int32_t frage = ++fragen_[knoten];
    try {
        const auto kinder = co_await studio.Host().KinderAsync(ansicht_.Id, knoten);
        if (frage != fragen_[knoten])
            co_return true;
        // Cleared only after the answer is there, so the old nodes stay visible during the wait
        // and after a failure.
        liste->Clear();
        for (const BaumKnoten& kind : kinder)
            liste->Add(Neu<BaumEintrag>(kind));
        co_return true;
    } catch (const Ausnahme& fehler) {
        studio.Melde(u"Erweiterungen", Verbinde(ansicht_.Titel, u": ", fehler.Nachricht()));
        co_return false;
    }
}

// A node that isn't found, perhaps because its parent was never opened, leads to reading the whole
// tree.
Aufgabe<> BaumAnsicht::LadeNeuAsync(std::optional<std::u16string> knoten) {
    const Ref ich(this);
    if (const auto eintrag = knoten ? Finde(*wurzeln_, *knoten) : nullptr) {
        co_await LadeKinderAsync(eintrag);
        co_return;
    }
    // A root that stands alone is opened at once if it has children, so that the user sees more
    // than one row.
    if (!co_await FuelleAsync(wurzeln_, std::nullopt) || wurzeln_->Count() != 1)
        co_return;
    const Ref<Objekt> einzige = wurzeln_->Item(0);
    if (Als<BaumEintrag>(einzige)->Kinder)
        baum_->SetzeAufgeklappt(einzige, true);
}

Aufgabe<> BaumAnsicht::LadeKinderAsync(Ref<BaumEintrag> eintrag) {
    const Ref ich(this);
    if (!eintrag->Kinder)
        co_return;
    // Set before the wait, so that closing and opening the node during it doesn't ask a second
    // time.
    eintrag->Geladen = true;
    const std::optional<std::u16string> id(eintrag->Knoten.Id); // named, see Aufgabe.h
    if (co_await FuelleAsync(eintrag->Kinder, id))
        co_return;
    eintrag->Geladen = false; // the next opening tries again
    // Oeffne loads only on a change from closed to open, so the node has to be closed for the next
    // try.
    baum_->SetzeAufgeklappt(eintrag, false);
}

void BaumAnsicht::Oeffne(BaumEintrag& eintrag, bool offen) {
    // Stores the new state and compares it with the old one in one go; setting the same state
    // twice does nothing. The reference that is passed on keeps the entry alive, even if its list
    // is cleared while it loads.
    if (std::exchange(eintrag.Offen, offen) != offen && offen && !eintrag.Geladen)
        Nebenbei(LadeKinderAsync(Ref(&eintrag)));
}

// What the user does ----------------------------------------------------------------------------------

void BaumAnsicht::Betaetige() {
    const Ref<BaumEintrag> eintrag(Gewaehlter());
    if (!eintrag)
        return;
    // A command goes before opening: a node that has both runs the command, and only one without a
    // command is opened or closed by this.
    if (const auto& befehl = eintrag->Knoten.Befehl)
        Nebenbei(studio_.Befehle().AusfuehrenAsync(*befehl, eintrag->Knoten.Argumente));
    else if (eintrag->Kinder)
        baum_->SetzeAufgeklappt(eintrag, !eintrag->Offen);
}

/// From the menu of a node, which the command is told first.
void BaumAnsicht::FuehreAus(const std::u16string& befehl) {
    const auto* eintrag = Gewaehlter();
    if (!eintrag)
        return;
    // For a node "n" with the argument "x" the command gets "n", "x". Betaetige, in contrast,
    // passes only "x".
    std::vector<std::u16string> argumente{eintrag->Knoten.Id};
    argumente.insert(argumente.end(), eintrag->Knoten.Argumente.begin(), eintrag->Knoten.Argumente.end());
    Nebenbei(studio_.Befehle().AusfuehrenAsync(befehl, std::move(argumente)));
}

} // namespace Tervan::Studio::App
