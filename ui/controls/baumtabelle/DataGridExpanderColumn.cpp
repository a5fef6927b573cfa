/*
 * Puts an indent and a triangle in front of another column's cells and leaves values, editing and
 * comparing to that column. The column wraps each element or editor of the inner one in a cell.
 * When a value is shown, the inner column fills its own element, and the TreeDataGrid gives the
 * cell its node, level and state through ZeigeKnoten, which ends in Zeige. A press on the triangle
 * goes the other way, from Gedrueckt to Toggle of the nearest tree. The inner column shares the
 * grid of the outer one, and if it is a bound column, their bindings are kept equal.
 */
#include "ui/controls/baumtabelle/DataGridExpanderColumn.h"

#include "ui/controls/baumtabelle/TreeDataGrid.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/PathBuilder.h"
#include "ui/themes/Farben.h"

namespace Tervan::UI::Controls {

// The cell -----------------------------------------------------------------------------------------

void DataGridExpanderCell::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DataGridExpanderCell::Gedrueckt);
}

void DataGridExpanderCell::Aufbau() {
    FrameworkElement::Aufbau();
    AddVisualChild(inhalt_);
}

void DataGridExpanderCell::LasseInhalt() {
    // The content may already have another parent, or none after an earlier call; then nothing is
    // removed. inhalt_ itself stays set, so Inhalt() can still be used afterwards.
    if (inhalt_->VisualParent() == this)
        RemoveVisualChild(inhalt_.get());
}

void DataGridExpanderCell::Zeige(Ref<Objekt> knoten, const Lage& lage) {
    // Stored before the comparison: another node with the same level and state needs no new
    // layout, but a press must toggle the new one.
    knoten_ = std::move(knoten);
    if (lage == lage_)
        return;
    lage_ = lage;
    InvalidateMeasure();
    InvalidateVisual();
}

Size DataGridExpanderCell::MeasureOverride(Size verfuegbar) {
    // At level 2 with an indent of 16, vorn is 2 * 16 + 16 = 48, so of 200 available the content
    // is offered 152. In a column narrower than that it is offered 0, not a negative width.
    const double vorn = Einzug() + Glyphenbreite;
    inhalt_->Measure({std::max(0.0, verfuegbar.Width - vorn), verfuegbar.Height});
    return {vorn + inhalt_->DesiredSize().Width, inhalt_->DesiredSize().Height};
}

Size DataGridExpanderCell::ArrangeOverride(Size endgueltig) {
    // Cut to the final width, so that the content shrinks to 0 when the indent alone fills the
    // cell.
    const double vorn = std::min(Einzug() + Glyphenbreite, endgueltig.Width);
    inhalt_->Arrange({vorn, 0, endgueltig.Width - vorn, endgueltig.Height});
    return endgueltig;
}

void DataGridExpanderCell::OnRender(Media::DrawingContext& zeichnung) {
    if (!lage_.ZeigtGlyphe || !lage_.HatKinder || Kasten().Height <= 0)
        return;
    static const Ref<Media::Brush> sonst = Neu<Media::SolidColorBrush>(Media::Color{0xFF, 0x50, 0x50, 0x50});
    const double x = Einzug() + Glyphenbreite / 2, y = Kasten().Height / 2;
    Media::PathBuilder dreieck;
    // The tip points down when open and sideways when closed. At level 1 with an indent of 16 and
    // a height of 20, x is 24 and y is 10, so the open triangle runs from (20, 8) over (28, 8) to
    // (24, 13).
    if (lage_.IstOffen)
        dreieck.MoveTo(x - 4, y - 2).LineTo(x + 4, y - 2).LineTo(x, y + 3).Close();
    else
        dreieck.MoveTo(x - 2, y - 4).LineTo(x + 3, y).LineTo(x - 2, y + 4).Close();
    zeichnung.DrawGeometry(TryFindResource(Themes::Farben::TextPrimaer).value_or(sonst), nullptr,
                           dreieck.Build(Media::FillRule::Nonzero));
}

void DataGridExpanderCell::Gedrueckt(Eingabe::PointerEventArgs& e) {
    // Counted from the left edge of the triangle's strip: at level 2 with an indent of 16, presses
    // from 32 to below 48 toggle, at whatever height in the cell. Others stay unhandled and can
    // still serve the grid.
    const double x = e.PositionIn(*this).X - Einzug();
    auto* baum = Naechstes<TreeDataGrid>();
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !lage_.ZeigtGlyphe || !lage_.HatKinder ||
        !knoten_ || !baum || x < 0 || x >= Glyphenbreite)
        return;
    e.Handled = true;
    baum->Toggle(Ref(knoten_)); // the data may give the cell another node
}

// The column ---------------------------------------------------------------------------------------

void DataGridExpanderColumn::Pruefe(const DataGridColumn* inner) {
    if (!inner)
        throw ArgumentNullException(u"inner");
    // The outer column sets the grid of its inner one itself, so a column that already belongs to
    // a grid can't be taken.
    if (inner->Grid())
        throw ArgumentException(u"Die innere Spalte steht schon in einem Grid.", u"inner");
    if (inner->GetType().IstEin(Klasse()))
        throw ArgumentException(u"Eine Baumspalte lässt sich nicht verschachteln.", u"inner");
}

DataGridExpanderColumn::DataGridExpanderColumn(Ref<DataGridColumn> inner) : innere_(std::move(inner)) {
    // The parameter has been moved from by now, so the member is checked.
    Pruefe(innere_.get());
}

void DataGridExpanderColumn::Aufbau() {
    DataGridBoundColumn::Aufbau();
    Abonniere(BindingProperty, Rueckruf<>(this, &DataGridExpanderColumn::EigeneBindungGeaendert));
    // At the start the inner binding wins: Nimm copies it over the one of this column.
    Nimm();
}

void DataGridExpanderColumn::SetInner(Ref<DataGridColumn> inner) {
    // Comes before Pruefe, which would refuse the present inner column as soon as it has a grid.
    if (inner == innere_)
        return;
    // Throws before anything is undone, so a refused column leaves the old one working.
    Pruefe(inner.get());
    // The old column leaves the grid while innere_ still points to it. Its subscription must end
    // too, or its later changes would be taken for those of the new column.
    BindeInnere(nullptr);
    if (abo_)
        abo_->Dispose();
    abo_ = nullptr;
    innere_ = std::move(inner);
    BindeInnere(Grid());
    Nimm();
    Melde(SpaltenAenderung::Zellaufbau);
}

void DataGridExpanderColumn::Nimm() {
    // Only a missing header is filled in. One that is already there stays, also when the inner
    // column is exchanged.
    if (!Header())
        SetHeader(innere_->Header());
    if (!Als<DataGridBoundColumn>(innere_))
        return;
    abo_ = innere_->Abonniere(BindingProperty,
                              Rueckruf<>(this, &DataGridExpanderColumn::InnereBindungGeaendert));
    InnereBindungGeaendert();
}

// Both follow each other; equal ones end that.
void DataGridExpanderColumn::InnereBindungGeaendert() {
    // The cast holds because Nimm subscribes only to bound columns and SetInner ends the
    // subscription before it changes innere_.
    SetBinding(static_cast<DataGridBoundColumn&>(*innere_).Binding());
}
void DataGridExpanderColumn::EigeneBindungGeaendert() {
    if (auto* gebundene = Als<DataGridBoundColumn>(innere_))
        gebundene->SetBinding(Binding());
}

void DataGridExpanderColumn::BindeInnere(DataGrid* grid) {
    // Set before the call, so that the inner column finds its new grid when it is told of the
    // change.
    innere_->grid_ = grid;
    innere_->BesitzerGewechselt(grid);
}
void DataGridExpanderColumn::BesitzerGewechselt(DataGrid* grid) { BindeInnere(grid); }
void DataGridExpanderColumn::Verlasse() {
    DataGridBoundColumn::Verlasse();
    innere_->Verlasse();
}

std::u16string DataGridExpanderColumn::SortierSchluessel() const {
    return SortMemberPath().empty() ? innere_->SortierSchluessel() : std::u16string(SortMemberPath());
}

// Its cells

Ref<UIElement> DataGridExpanderColumn::ErzeugeElement() {
    Ref<UIElement> inhalt = innere_->ErzeugeElement();
    // A cell can't do without content, so null is passed on rather than wrapped.
    return inhalt ? Neu<DataGridExpanderCell>(std::move(inhalt)) : nullptr;
}

void DataGridExpanderColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    auto* zelle = Als<DataGridExpanderCell>(&element);
    if (!zelle)
        return;
    innere_->ZeigeWert(zelle->Inhalt(), item, zustand);
    auto* baum = Als<TreeDataGrid>(Grid());
    if (baum && item && zustand == ZeilenZustand::Vorhanden)
        baum->ZeigeKnoten(*zelle, item, true);
    else
        zelle->Zeige(nullptr, {});
}

Ref<UIElement> DataGridExpanderColumn::ErzeugeEditor() {
    Ref<UIElement> editor = innere_->ErzeugeEditor();
    return editor ? Neu<DataGridExpanderCell>(std::move(editor)) : nullptr;
}

bool DataGridExpanderColumn::ZeigeImEditor(UIElement& editor, Objekt* item,
                                           const std::optional<std::u16string>& eingabe) {
    auto* zelle = Als<DataGridExpanderCell>(&editor);
    if (!zelle)
        return false;
    if (auto* baum = Als<TreeDataGrid>(Grid()); baum && item)
        baum->ZeigeKnoten(*zelle, item, false);
    return innere_->ZeigeImEditor(zelle->Inhalt(), item, eingabe);
}

void DataGridExpanderColumn::FokussiereEditor(UIElement& editor, bool allesWaehlen) {
    if (auto* zelle = Als<DataGridExpanderCell>(&editor))
        innere_->FokussiereEditor(zelle->Inhalt(), allesWaehlen);
}

bool DataGridExpanderColumn::Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) {
    auto* zelle = Als<DataGridExpanderCell>(&editor);
    return zelle && innere_->Uebernimm(zelle->Inhalt(), item, fehler);
}

void DataGridExpanderColumn::GibEditorFrei(UIElement& editor) {
    if (auto* zelle = Als<DataGridExpanderCell>(&editor)) {
        // Taken out of the cell first, since the inner column may put the editor elsewhere and an
        // element has one visual parent at a time.
        zelle->LasseInhalt();
        innere_->GibEditorFrei(zelle->Inhalt());
    }
}

bool DataGridExpanderColumn::SchreibeEingefuegt(Objekt* item, std::u16string_view text,
                                                std::u16string& fehler) {
    // Cleared first, so that a refusal because the inner column isn't bound carries no old
    // message.
    fehler.clear();
    auto* gebundene = Als<DataGridBoundColumn>(innere_);
    return gebundene && gebundene->SchreibeEingefuegt(item, text, fehler);
}

} // namespace Tervan::UI::Controls
