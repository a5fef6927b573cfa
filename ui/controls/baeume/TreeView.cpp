/*
 * Shows a tree as a flat list of rows and turns clicks and keys into expanding, checking and
 * selecting. Changes of the children, the roots or an expanded state go through ErsetzeZeilen,
 * which has the rows replaced, brings the current row and the anchor back to their nodes and only
 * then tells the panel. Rows found not to fit their data while a container is prepared are noted
 * and read again at the next arrangement. The selection holds nodes and not rows, so it outlasts
 * the closing of a parent.
 */
#include "ui/controls/baeume/TreeView.h"

#include "ui/controls/baeume/CheckRegelArgs.h"
#include "ui/controls/baeume/TreeViewItem.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/listen/VirtualizingStackPanel.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

TERVAN_DEFINIERE(TreeView, BaumProperty, .Changed = &TreeView::BaumGeaendert);
// The indent is multiplied by the depth, so 3 levels of 16 give 48. An infinite value would give
// NaN for roots, whose depth is 0.
TERVAN_DEFINIERE(
    TreeView, EinrueckungProperty, .DefaultValue = 16, .Changed = &TreeView::EinrueckungGeaendert,
    .Validate = [](double wert) { return std::isfinite(wert) && wert >= 0; });
TERVAN_DEFINIERE(TreeView, SelectionModeProperty, .Changed = &TreeView::ModusGeaendert,
                 .Validate = IstMitglied<Controls::SelectionMode>);
TERVAN_DEFINIERE(TreeView, StandardRegelAktivProperty, .DefaultValue = true);
TERVAN_DEFINIERE(
    TreeView, MaxFolgeaenderungenProperty, .DefaultValue = 10'000'000,
    .Validate = [](int32_t wert) { return wert >= 0; });
const RoutedEvent<CheckRegelArgs> TreeView::PreviewCheckRegelnAnwendenEvent{
    Klasse(), u"PreviewCheckRegelnAnwenden", RoutingStrategy::Tunnel};
const RoutedEvent<CheckRegelArgs> TreeView::CheckRegelnAnwendenEvent{Klasse(), u"CheckRegelnAnwenden",
                                                                     RoutingStrategy::Bubble};
const RoutedEvent<CheckStatesChangedArgs> TreeView::CheckStatesChangedEvent{Klasse(), u"CheckStatesChanged",
                                                                            RoutingStrategy::Bubble};
const RoutedEvent<SelectionChangedEventArgs> TreeView::SelectionChangedEvent{Klasse(), u"SelectionChanged",
                                                                             RoutingStrategy::Bubble};

void TreeView::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ItemsPanelProperty.OverrideMetadata(
        Klasse(), Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &TreeView::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &TreeView::BeiText);
    GotFocusEvent.RegisterClassHandler(Klasse(), &TreeView::BeimFokus);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &TreeView::BeiBewegung);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &TreeView::BeiBewegung); // the first move may lead out
    PreviewPointerReleasedEvent.RegisterClassHandler(Klasse(), &TreeView::VorLoslassen);
    DragEnterEvent.RegisterClassHandler(Klasse(), &TreeView::BeimZiehen);
    DragOverEvent.RegisterClassHandler(Klasse(), &TreeView::BeimZiehen);
    DragLeaveEvent.RegisterClassHandler(Klasse(), &TreeView::BeimVerlassen);
    DropEvent.RegisterClassHandler(Klasse(), &TreeView::BeimAblegen);
}

void TreeView::Aufbau() {
    ItemsControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Baum);
    Auswahl.Geaendert += {this, &TreeView::AuswahlGeaendert};
    zeilen_->KinderGeaendert += {this, &TreeView::FolgeKindern};
}

ControlTemplate* TreeView::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<TreeView>(
        [](TreeView&, VorlagenKontext& kontext) { return ListBox::Rahmen(kontext); });
    return vorlage.get();
}

// Rows ---------------------------------------------------------------------------------------------

/// The current row and the anchor stay with their nodes, whatever happens to the rows.
template <typename F>
Baumzeilen::Ersatz TreeView::ErsetzeZeilen(F&& ersetze) {
    auto knotenAn = [&](int32_t index) {
        return index >= 0 && index < zeilen_->Count() ? zeilen_->Item(index) : nullptr;
    };
    // Taken before the rows change, since the indices mean other rows afterwards. If row 5 is
    // current and opening row 2 adds 3 rows, the node is found again at 8.
    const Ref<Objekt> aktuell = knotenAn(Auswahl.Aktuell()), anker = knotenAn(Auswahl.Anker());
    Baumzeilen::Ersatz ersatz = ersetze();
    auto steht = [&](const Ref<Objekt>& knoten, int32_t index) {
        return !knoten || knotenAn(index) == knoten;
    };
    if (!steht(aktuell, Auswahl.Aktuell()))
        if (const int32_t index = zeilen_->IndexVon(aktuell.get()); index >= 0)
            Auswahl.SetzeAktuell(index);
    if (!steht(anker, Auswahl.Anker()))
        if (const int32_t index = zeilen_->IndexVon(anker.get()); index >= 0)
            Auswahl.SetzeAnker(index);
    // Without a current row, the first selected node provides it; the index stays -1 while that
    // node has no row.
    if (Auswahl.Aktuell() < 0 && !Auswahl.IstLeer())
        Auswahl.SetzeAktuell(zeilen_->IndexVon(Auswahl.Erstes().get()));
    // Comes last, so that the rows and the current index fit together when the panel hears of the
    // change.
    MeldeErsatz(ersatz);
    InvalidateArrange();
    return ersatz;
}

/// The other rows keep their containers: a click meets the row that is seen, also before the next layout.
void TreeView::MeldeErsatz(const Baumzeilen::Ersatz& ersatz) {
    using enum NotifyCollectionChangedAction;
    // Only panels that virtualize show all rows anew, such as the parent, which may have got its first child.
    if (!Als<VirtualizingPanel>(Host()) || (ersatz.Weg > 0) == (ersatz.Dazu > 0))
        return MeldeAnzeigeGeaendert({});
    // From here on rows either went or came, not both. Those that went are no longer in zeilen_,
    // so their nodes come from `ersatz`.
    if (ersatz.Weg > 0)
        return MeldeAnzeigeGeaendert({Remove, {}, -1, ersatz.Alte, ersatz.Ab});
    NotifyCollectionChangedEventArgs dazu{Add, {}, ersatz.Ab};
    for (int32_t i = 0; i < ersatz.Dazu; i++)
        dazu.NewItems.push_back(zeilen_->Item(ersatz.Ab + i));
    MeldeAnzeigeGeaendert(dazu);
}

/// `sonst`: which row is the current one when that has gone.
void TreeView::FolgeAuswahl(const Baumzeilen::Ersatz& ersatz, int32_t sonst) {
    // Read before the shifts, because the range below is in the old numbering. With Ab = 4 and Weg
    // = 3, a current row 4, 5 or 6 has gone and `sonst`, an index of the new rows, takes its
    // place. ErsetzeZeilen still prefers the old node if it has a row again.
    const int32_t aktuell = Auswahl.Aktuell();
    if (ersatz.Weg > 0)
        Auswahl.Verschiebe(ersatz.Ab, -ersatz.Weg);
    if (ersatz.Dazu > 0)
        Auswahl.Verschiebe(ersatz.Ab, ersatz.Dazu);
    if (aktuell >= ersatz.Ab && aktuell < ersatz.Ab + ersatz.Weg)
        Auswahl.SetzeAktuell(sonst);
}

/// What the data no longer have isn't selected any more. What is only out of sight is.
void TreeView::LassEntfernte(const Baumzeilen::Ersatz& ersatz) {
    // Up to this many nodes are looked up one by one; for more, one set of all rows replaces the
    // repeated searches.
    constexpr size_t wenige = 16;
    std::unordered_set<const Objekt*> alle;
    if (ersatz.Alte.size() > wenige && !Auswahl.IstLeer())
        for (int32_t i = 0; i < zeilen_->Count(); i++)
            alle.insert(zeilen_->An(i).Knoten.get());
    auto nochDa = [&](const Ref<Objekt>& knoten) {
        // An empty set means that it wasn't filled, or that there are no rows, where the search
        // finds nothing either.
        return alle.empty() ? zeilen_->IndexVon(knoten.get()) >= 0 : alle.contains(knoten.get());
    };
    Auswahl.Bereinige(&ersatz.Alte, nochDa, {});
}

Baumzeilen::Ersatz TreeView::LiesWurzeln() {
    unstimmige_.clear();
    auto ersatz = zeilen_->BaueNeu(Items());
    Auswahl.SetzeAktuell(Auswahl.Aktuell()); // -1 beyond the end
    Auswahl.SetzeAnker(Auswahl.Anker());
    return ersatz;
}

void TreeView::BaueNeu() {
    ErsetzeZeilen([&] { return LiesWurzeln(); });
}

void TreeView::FolgeKindern(const Ref<Objekt>& knoten, const IList& kinder,
                            const NotifyCollectionChangedEventArgs& e) {
    LassEntfernte(ErsetzeZeilen([&] {
        // Replacing only the changed rows is tried first; when the report can't be matched with
        // the rows, everything below the node is read again.
        auto ersatz = zeilen_->Folge(knoten, kinder, e);
        if (!ersatz)
            ersatz = zeilen_->Aktualisiere(knoten);
        unstimmige_.erase(knoten);
        FolgeAuswahl(*ersatz, zeilen_->IndexVon(knoten.get()));
        return *std::move(ersatz);
    }));
}

void TreeView::Aktualisiere(const Ref<Objekt>& knoten) {
    // A node without a row has nothing to read again, but the checks of null and of access are
    // made all the same.
    if (zeilen_->IndexVon(Knoten(knoten).get()) < 0)
        return PruefeZugriff();
    // Unlike FolgeKindern, this leaves the selection alone: after closing a node, what was below
    // it is only out of sight.
    ErsetzeZeilen([&] {
        unstimmige_.erase(knoten);
        auto ersatz = zeilen_->Aktualisiere(knoten);
        FolgeAuswahl(ersatz, zeilen_->IndexVon(knoten.get()));
        return ersatz;
    });
}

const Ref<Objekt>& TreeView::Knoten(const Ref<Objekt>& knoten) {
    if (!knoten)
        throw ArgumentNullException(u"knoten");
    return knoten;
}

void TreeView::SetzeAufgeklappt(const Ref<Objekt>& knoten, bool wert) {
    PruefeZugriff();
    if (zeilen_->SchreibeAufgeklappt(Knoten(knoten), wert))
        Aktualisiere(knoten);
}

void TreeView::VergissEigenes() {
    // What was noted about nodes of the former data would otherwise be applied again when the same
    // nodes come up in the new ones.
    zeilen_->VergissOffene();
    haken_.Vergiss();
    nachzugleichen_.clear();
    unstimmige_.clear();
}

void TreeView::BaumGeaendert() {
    // BaueNeu reads children and expanded states through zeilen_, so the new tree has to be in
    // place and the old notes gone before it runs.
    zeilen_->SetzeBaum(Baum());
    VergissEigenes();
    BaueNeu();
}

void TreeView::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    // A reset of the same source keeps the expanded nodes; another source makes the tree forget
    // them.
    if (e.Action == NotifyCollectionChangedAction::Reset && letzteQuelle_ != ItemsSource()) {
        letzteQuelle_ = ItemsSource();
        VergissEigenes();
    }
    LassEntfernte(ErsetzeZeilen([&] {
        auto ersatz = zeilen_->Folge(nullptr, Items(), e);
        if (!ersatz)
            return LiesWurzeln();
        // Roots have no parent row to fall back to, so the row now at Ab becomes current, or the
        // last one. If the last two of five rows go, Ab is 3 and Count() is 3, which gives 2; an
        // emptied tree gives -1.
        FolgeAuswahl(*ersatz, std::min(ersatz->Ab, zeilen_->Count() - 1));
        return *std::move(ersatz);
    }));
}

void TreeView::GleicheAb() {
    // Taken out first: reading again may prepare containers, and what these add waits for the next
    // arrangement instead of disturbing the loop.
    for (const auto& knoten : std::exchange(nachzugleichen_, {})) {
        Aktualisiere(knoten);
        // Still wrong after reading: it is noted, so that PrepareContainerForItemOverride doesn't
        // ask for it again with each arrangement. A report of changed children lifts that.
        if (const int32_t index = zeilen_->IndexVon(knoten.get()); index >= 0 && !zeilen_->Stimmt(index))
            unstimmige_.insert(knoten);
    }
}

Size TreeView::ArrangeOverride(Size endgueltig) {
    GleicheAb();
    const Size groesse = ItemsControl::ArrangeOverride(endgueltig);
    fokus_.NachOrdnen();
    return groesse;
}

Ref<UIElement> TreeView::GetContainerForItemOverride() { return Neu<TreeViewItem>(); }

void TreeView::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* zeile = Als<TreeViewItem>(&container);
    if (!zeile)
        return;
    const int32_t index = BereiteterIndex();
    if (!item || index < 0 || index >= zeilen_->Count())
        return zeile->Loese();
    const auto [knoten, tiefe] = zeilen_->An(index);
    zeilen_->Beobachte(knoten); // also while it is closed: it may get its first child, or lose the last
    zeile->Zeige(*this, knoten,
                 {.Tiefe = tiefe,
                  .Einzug = Einrueckung() * tiefe,
                  .HatKinder = zeilen_->AnzahlKinder(knoten.get()) > 0,
                  .Offen = zeilen_->IstAufgeklappt(knoten),
                  .Gewaehlt = Auswahl.Enthaelt(knoten)});
    zeile->ZeigeHaken(HatHaken(), LiesHaken(knoten), LiesSperre(knoten));
    // The rows must not be replaced while their containers are being prepared, so the node is only
    // noted and GleicheAb reads it later.
    if (zeilen_->Stimmt(index))
        unstimmige_.erase(knoten);
    else if (!unstimmige_.contains(knoten))
        nachzugleichen_.insert(knoten);
}

void TreeView::ClearContainerForItemOverride(UIElement& container, Objekt* item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    if (auto* zeile = Als<TreeViewItem>(&container))
        zeile->Loese();
}

// Check boxes ----------------------------------------------------------------------------------------

HakenErgebnis TreeView::SchalteHaken(const Ref<Objekt>& knoten, bool auswahlweit) {
    const bool alle = auswahlweit && Auswahl.Auswahl().size() > 1 && Auswahl.Enthaelt(knoten);
    // The given node decides for all: unchecked and undecided lead to checked, checked to
    // unchecked. With true, false and false selected and the first one toggled, all three are
    // asked to become unchecked.
    return haken_.Schalte(alle ? Auswahl.Auswahl() : Elemente{knoten}, LiesHaken(knoten) != true);
}

void TreeView::ZeigeHaken() {
    FuerContainer([&](UIElement& container) {
        if (auto* zeile = Als<TreeViewItem>(&container); zeile && zeile->Knoten())
            zeile->ZeigeHaken(HatHaken(), LiesHaken(zeile->Knoten()), LiesSperre(zeile->Knoten()));
    });
}

// Selection ------------------------------------------------------------------------------------------

Ref<Objekt> TreeView::SelectedItem() const { return Auswahl.Erstes(); }

void TreeView::AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg) {
    SignalArgs::Bereich bereich;
    FuerContainer([&](UIElement& container) {
        if (auto* zeile = Als<TreeViewItem>(&container))
            zeile->ZeigeAuswahl(Auswahl.Enthaelt(zeile->Knoten()));
    });
    InvalidateArrange();
    // Raised last, so that handlers find the visible rows in step with the selection.
    SelectionChangedEventArgs e(SelectionChangedEvent, dazu, weg);
    RaiseEvent(e);
}

void TreeView::Geklickt(const TreeViewItem& zeile, const Eingabe::PointerEventArgs& e, Stelle stelle) {
    const int32_t index = ItemContainerGenerator.IndexFromContainer(zeile);
    // Held here because opening or closing may detach the row from its node before the method
    // ends.
    const Ref<Objekt> knoten = zeile.Knoten();
    if (index < 0 || !knoten)
        return;
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    if (stelle == Stelle::Aufklapper) {
        Auswahl.SetzeAktuell(index); // the arrow keys go on from there
        if (zeilen_->AnzahlKinder(knoten.get()) > 0)
            SetzeAufgeklappt(knoten, !IstAufgeklappt(knoten));
        return;
    }
    if (stelle == Stelle::Kaestchen) {
        Auswahl.SetzeAktuell(index);
        // Only this node is toggled, even when it is one of several selected, and the selection
        // stays as it is.
        SchalteHaken(knoten, false);
    } else if (Auswahl.Enthaelt(knoten) &&
               (!links || (CanReorderItems() && e.Modifikatoren == ModifierKeys::None))) {
        Auswahl.SetzeAktuell(index); // a drag or a menu is for the whole selection
        if (links)
            ziehbeginn_.Merke(index);
    } else
        Auswahl.Klicke(index, links ? e.Modifikatoren : ModifierKeys::None);
    // Asked after the click, which may just have taken the row out of the selection; then there is
    // nothing to drag.
    if (links && stelle == Stelle::Zeile && CanReorderItems() && Auswahl.Enthaelt(knoten))
        ziehbeginn_.Druecke(e.PositionIn(*this));
    InvalidateArrange();
}

void TreeView::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t index = fokus_.Index();
    if (index < 0 || fokus_.GehoertZumTippen(e) || !Zeilenfokus::GehoertDerListe(*this, e))
        return;
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    // Assumed until no branch wants the key. Right on a node without children therefore counts as
    // handled though nothing moves.
    e.Handled = true;
    if (const auto ziel = fokus_.Ziel(taste)) {
        fokus_.Navigiere(*ziel, e.Modifikatoren);
    } else if (taste == Key::Right || taste == Key::Left) {
        fokus_.VergissGetipptes(); // the next letters are of another name, mostly of one that has just come
        taste == Key::Right ? GeheHinein(index) : GeheHinaus(index);
    } else if (taste == Key::Space && e.Modifikatoren == ModifierKeys::None && HatHaken()) {
        Auswahl.SetzeAktuell(index);
        SchalteHaken(zeilen_->Item(index), true);
    } else if (taste == Key::Space && (e.Modifikatoren & ~ModifierKeys::Control) == ModifierKeys::None) {
        // With check boxes, plain Space was taken above and only Control+Space comes here; without
        // them, both do. Shift+Space stays unhandled.
        Auswahl.SetzeAktuell(index);
        Auswahl.Leertaste(e.Modifikatoren);
    } else if (taste == Key::A && e.Modifikatoren == ModifierKeys::Control &&
               SelectionMode() != SelectionMode::Single) {
        Auswahl.AlleAuswaehlen();
    } else {
        e.Handled = false;
    }
}

/// Opens a node; from an open one to its first child.
void TreeView::GeheHinein(int32_t index) {
    const Ref<Objekt> knoten = zeilen_->Item(index);
    if (zeilen_->AnzahlKinder(knoten.get()) == 0)
        return;
    // The first child stands directly below its open parent.
    if (IstAufgeklappt(knoten))
        fokus_.Navigiere(index + 1, ModifierKeys::None);
    else
        SetzeAufgeklappt(knoten, true);
}

/// Closes a node; from a closed one to its parent.
void TreeView::GeheHinaus(int32_t index) {
    const Ref<Objekt> knoten = zeilen_->Item(index);
    // Asking for children first lets a childless node that counts as expanded go straight to its
    // parent. A closed root has none and stays current.
    if (zeilen_->AnzahlKinder(knoten.get()) > 0 && IstAufgeklappt(knoten))
        SetzeAufgeklappt(knoten, false);
    else if (const int32_t eltern = zeilen_->ElternZeile(index); eltern >= 0)
        fokus_.Navigiere(eltern, ModifierKeys::None);
}

void TreeView::BeimFokus(RoutedEventArgs& e) {
    // Focus that went to an element inside the tree is left where it is.
    if (e.Source == this)
        fokus_.ReicheWeiter();
}

} // namespace Tervan::UI::Controls
