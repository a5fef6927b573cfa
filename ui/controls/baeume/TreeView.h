#pragma once

#include "ui/controls/baeume/Baumhaken.h"
#include "ui/controls/baeume/Baumzeilen.h"
#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/listen/Selector.h"
#include "ui/controls/listen/Zeilenfokus.h"

namespace Tervan::UI::Controls {

class CheckStatesChangedArgs;
class TreeViewItem;

/// A tree of the program's objects. The roots are the items; what is below them, the
/// tree asks of Baum:
///
///     auto baum = Neu<TreeView>();
///     baum->SetBaum(Neu<BaumdatenVon<Ordner>>([](Ordner& ordner) { return ordner.Kinder(); }));
///     baum->SetItemsSource(ordner);
///
/// Each expanded node is one row below the other, and only the rows in sight exist.
class TreeView : public ItemsControl {
    TERVAN_KLASSE(TreeView, ItemsControl, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")
    TERVAN_STANDARDEREIGNIS(SelectionChanged)

public:
    TERVAN_EIGENSCHAFT(Ref<Baumdaten>, Baum)
    /// For each level.
    TERVAN_EIGENSCHAFT(double, Einrueckung)
    TERVAN_EIGENSCHAFT(Controls::SelectionMode, SelectionMode)
    static const RoutedEvent<SelectionChangedEventArgs> SelectionChangedEvent;

    /// Of several, the one that was selected first; null for none. What is selected stays so when it is no
    /// longer in sight.
    Ref<Objekt> SelectedItem() const;
    /// By the indexes of rows.
    Auswahlmodell Auswahl{[this] { return Zeilen().Count(); },
                          [this](int32_t i) { return Zeilen().Item(i); }};

    bool IstAufgeklappt(const Ref<Objekt>& knoten) const { return zeilen_->IstAufgeklappt(Knoten(knoten)); }
    void SetzeAufgeklappt(const Ref<Objekt>& knoten, bool wert);
    /// Reads the children of a node again. Only needed for data that don't tell of their changes.
    void Aktualisiere(const Ref<Objekt>& knoten);
    void ScrollIntoView(const Ref<Objekt>& knoten) {
        BringIndexIntoView(zeilen_->IndexVon(Knoten(knoten).get()));
    }
    const Baumzeilen& Zeilen() const { return *zeilen_; }

    // Check boxes: shown when Baum knows about them --------------------------------------------

    /// A checked node has all its children checked.
    TERVAN_EIGENSCHAFT(bool, StandardRegelAktiv)
    /// The most nodes that one change may change.
    TERVAN_EIGENSCHAFT(int32_t, MaxFolgeaenderungen)
    /// Rules of the program; they may ask for more changes, or prevent all of them.
    static const RoutedEvent<CheckRegelArgs> PreviewCheckRegelnAnwendenEvent, CheckRegelnAnwendenEvent;
    static const RoutedEvent<CheckStatesChangedArgs> CheckStatesChangedEvent;

    std::optional<bool> LiesHaken(const Ref<Objekt>& knoten) const { return haken_.Lies(Knoten(knoten)); }
    /// Empty when the node isn't locked.
    std::u16string LiesSperre(const Ref<Objekt>& knoten) const { return haken_.LiesSperre(Knoten(knoten)); }
    /// With `trotzSperre` also nodes that are locked.
    HakenErgebnis SetzeHaken(const std::vector<Ref<Objekt>>& knoten, std::optional<bool> haken,
                             bool trotzSperre = false) {
        return haken_.Setze(knoten, haken, trotzSperre);
    }
    /// Turns the node round, and with `auswahlweit` all that are selected with it, as a click does: what the
    /// rules refuse is only reported.
    HakenErgebnis SchalteHaken(const Ref<Objekt>& knoten, bool auswahlweit);

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Size ArrangeOverride(Size endgueltig) override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

    bool IsItemItsOwnContainerOverride(Objekt*) const override { return false; }
    Ref<UIElement> GetContainerForItemOverride() override;
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override;
    void ClearContainerForItemOverride(UIElement& container, Objekt* item) override;
    IList& Anzeige() const override { return *zeilen_; }
    void OnItemsChanged(const NotifyCollectionChangedEventArgs& e) override;

private:
    friend class Baumhaken;
    friend class TreeViewItem;
    using Elemente = Auswahlmodell::Elemente;
    enum class Stelle : uint8_t { Zeile, Aufklapper, Kaestchen };

    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    static const Ref<Objekt>& Knoten(const Ref<Objekt>& knoten);
    void BaumGeaendert();
    void EinrueckungGeaendert() { MeldeAnzeigeGeaendert({}); }
    void ModusGeaendert() { Auswahl.SetModus(SelectionMode()); }
    void AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg);

    bool HatHaken() const { return Baum() && Baum()->HatHakenZugriff(); }
    void ZeigeHaken();

    void VergissEigenes();
    void BaueNeu();
    void FolgeKindern(const Ref<Objekt>& knoten, const IList& kinder,
                      const NotifyCollectionChangedEventArgs& e);
    void FolgeAuswahl(const Baumzeilen::Ersatz& ersatz, int32_t sonst);
    Baumzeilen::Ersatz LiesWurzeln();
    void LassEntfernte(const Baumzeilen::Ersatz& ersatz);
    void GleicheAb();
    template <typename F>
    Baumzeilen::Ersatz ErsetzeZeilen(F&& ersetze);
    void MeldeErsatz(const Baumzeilen::Ersatz& ersatz);

    void Geklickt(const TreeViewItem& zeile, const Eingabe::PointerEventArgs& e, Stelle stelle);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    void BeiText(Eingabe::TextInputEventArgs& e) { fokus_.Tippe(e); }
    void GeheHinein(int32_t index);
    void GeheHinaus(int32_t index);
    void BeimFokus(RoutedEventArgs& e);

    // Dragging nodes
    struct Ablageziel {
        Ref<IList> Liste;                       // null: nothing can be dropped there
        int32_t Index = 0;                      // in the list
        Ref<Objekt> Knoten;                     // whose children the nodes join; null beside a row
        double Oben = 0, Hoehe = 0, Einzug = 0; // of the mark
    };
    Ref<IList> Geschwister(int32_t index) const;
    Ref<IList> Kinderliste(const Ref<Objekt>& knoten) const;
    bool WirdGezogen(int32_t index, const ListenEintraege& eintraege) const;
    Ablageziel Ablagestelle(const Eingabe::DragEventArgs& e, const ListenEintraege& eintraege) const;
    void BeiBewegung(Eingabe::PointerEventArgs& e);
    void VorLoslassen(Eingabe::PointerEventArgs&);
    void BeimZiehen(Eingabe::DragEventArgs& e);
    void BeimVerlassen(Eingabe::DragEventArgs&);
    void BeimAblegen(Eingabe::DragEventArgs& e);

    const Ref<Baumzeilen> zeilen_ = Neu<Baumzeilen>();
    Baumhaken haken_{*this};
    Zeilenfokus fokus_{*this, Auswahl};
    Ziehbeginn ziehbeginn_;
    Ablagemarke ablagemarke_;
    Ref<IEnumerable> letzteQuelle_;
    // Nodes whose rows don't fit: the data have changed without a word. Each is read again once.
    std::unordered_set<Ref<Objekt>> nachzugleichen_, unstimmige_;
};

} // namespace Tervan::UI::Controls
