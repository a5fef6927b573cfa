/*
 * Lets any column of a table show the levels of a tree. The cell keeps one content element and a
 * small record of level and state, from which layout, drawing and presses follow. The column
 * creates such cells and forwards the rest to its inner column. Where it is handed an element, it
 * unwraps the cell first, because the inner column must get back the element that it made itself.
 */
#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

/// The cell of a tree's node: indented by its level, with a triangle that shows or hides its children.
class DataGridExpanderCell : public FrameworkElement {
    TERVAN_KLASSE(DataGridExpanderCell, FrameworkElement, u"Tervan.UI.Controls")

public:
    // The content must not be null; the column checks that before it makes a cell.
    explicit DataGridExpanderCell(Ref<UIElement> inhalt) : inhalt_(std::move(inhalt)) {}

    UIElement& Inhalt() const { return *inhalt_; }
    /// The content can stand elsewhere from now on.
    void LasseInhalt();

    // What a cell needs to know of its node's place. Zeige compares it as a whole and skips layout
    // and drawing when nothing differs.
    struct Lage {
        int32_t Stufe = 0;
        bool HatKinder = false, IstOffen = false;
        double Einzug = 0; // for each level
        // False in editors: the space stays, but no triangle is drawn and presses are ignored.
        bool ZeigtGlyphe = true;
        TERVAN_VERBUND(Lage, Stufe, HatKinder, IstOffen, Einzug, ZeigtGlyphe)
    };
    void Zeige(Ref<Objekt> knoten, const Lage& lage);

protected:
    void Aufbau() override;
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    static void RichteKlasseEin();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    // Where the triangle's strip begins: level 3 with 16 for each level gives 48, and roots give
    // 0.
    double Einzug() const { return lage_.Stufe * lage_.Einzug; }

    // Kept free for nodes without children too, so that the contents of siblings line up. It is
    // also the width in which a press counts.
    static constexpr double Glyphenbreite = 16;
    // Fixed for the life of the cell; another content needs another cell.
    const Ref<UIElement> inhalt_;
    // Null while the row has no item to show; presses then do nothing.
    Ref<Objekt> knoten_;
    Lage lage_;
};

/// Shows another column with the levels of a tree. What that column can do, this one can.
class DataGridExpanderColumn : public DataGridBoundColumn {
    TERVAN_KLASSE(DataGridExpanderColumn, DataGridBoundColumn, u"Tervan.UI.Controls")
    TERVAN_INHALT(Inner)

public:
    explicit DataGridExpanderColumn(Ref<DataGridColumn> inner);
    DataGridColumn& Inner() const { return *innere_; }
    void SetInner(Ref<DataGridColumn> inner);
    // Answers for the inner column as well, so that a search for either one leads to this column.
    bool Zeigt(const DataGridColumn& spalte) const override { return this == &spalte || innere_ == &spalte; }

    Ref<UIElement> ErzeugeElement() override;
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    // Taken from the inner column, which may be of a kind whose values don't come from the one
    // binding that this column mirrors.
    std::vector<Ref<Zellbindung>> Bindungen() const override { return innere_->Bindungen(); }
    int Vergleiche(Sortierlauf& lauf, Objekt* a, Objekt* b) override {
        return innere_->Vergleiche(lauf, a, b);
    }
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override {
        return innere_->FormatiereKopie(item, ziel, kultur);
    }
    size_t FormatiereAnzeige(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override {
        return innere_->FormatiereAnzeige(item, ziel, kultur);
    }
    std::u16string SortierSchluessel() const override;
    bool BestimmtZeilenhoehe() const override { return innere_->BestimmtZeilenhoehe(); }

    bool IstBearbeitbar() const override { return innere_->IstBearbeitbar(); }
    Ref<UIElement> ErzeugeEditor() override;
    bool ZeigeImEditor(UIElement& editor, Objekt* item,
                       const std::optional<std::u16string>& eingabe) override;
    void FokussiereEditor(UIElement& editor, bool allesWaehlen) override;
    bool Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) override;
    void GibEditorFrei(UIElement& editor) override;
    bool IstSofortSchalter() const override { return innere_->IstSofortSchalter(); }
    bool Schalte(Objekt* item, std::u16string& fehler) override { return innere_->Schalte(item, fehler); }
    bool SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler) override;

protected:
    void Aufbau() override;
    void BesitzerGewechselt(DataGrid* grid) override;

private:
    static void Pruefe(const DataGridColumn* inner);
    void Verlasse() override;
    // With null it releases the inner column from its grid.
    void BindeInnere(DataGrid* grid);
    void Nimm();
    void InnereBindungGeaendert();
    void EigeneBindungGeaendert();

    // Never null once constructed, as Pruefe throws on null; the forwarding methods rely on that.
    Ref<DataGridColumn> innere_;
    // Null while the inner column isn't a bound one.
    Ref<Griff> abo_; // to its binding
};

} // namespace Tervan::UI::Controls
