#pragma once

#include "ui/layout/TeileCollection.h"

namespace Tervan::UI::Controls {

class TableViewRow;

/// What a row of a table view is about.
class Cell : public TervanObject {
    TERVAN_KLASSE(Cell, TervanObject, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(bool, IsEnabled)
    /// Counts where rows may differ. NaN: as the content wants.
    TERVAN_EIGENSCHAFT(double, Height)
    /// The row that shows the cell, or null.
    TableViewRow* Gastzeile() const;

    /// What the row shows: the same element each time.
    virtual Ref<Objekt> ZellAnsicht() = 0;
    /// The row as it is read out; where that is empty, what stands in it is.
    virtual std::u16string Name() const { return {}; }
    /// The user has chosen the row.
    virtual void Aktiviere() {}

protected:
    /// The row takes over what the cell says now.
    void ZeigeNeu();

private:
    friend class TableView;
    Schwach<Objekt> zeile_;
};

/// A text, with a further one behind it.
class TextCell : public Cell {
    TERVAN_KLASSE(TextCell, Cell, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Tapped)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(std::u16string, Detail)
    Ereignis<TextCell&> Tapped;

    Ref<Objekt> ZellAnsicht() override;
    std::u16string Name() const override;
    void Aktiviere() override { Tapped(*this); }

private:
    void TextGeaendert();
    Ref<UIElement> ansicht_;
};

/// Something that is on or off.
class SwitchCell : public Cell {
    TERVAN_KLASSE(SwitchCell, Cell, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(OnChanged)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(bool, On)
    Ereignis<SwitchCell&> OnChanged;

    Ref<Objekt> ZellAnsicht() override;
    std::u16string Name() const override { return Text(); }
    void Aktiviere() override { SetOn(!On()); }

private:
    void TextGeaendert();
    void Geschaltet();
    Ref<UIElement> ansicht_;
};

/// Anything else.
class ViewCell : public Cell {
    TERVAN_KLASSE(ViewCell, Cell, u"Tervan.UI.Controls")
    TERVAN_INHALT(View)

public:
    TERVAN_EIGENSCHAFT(Ref<UIElement>, View)
    Ref<Objekt> ZellAnsicht() override { return Ref<Objekt>(View()); }
};

/// Rows that belong together, under a title.
class TableSection : public TervanObject {
    TERVAN_KLASSE(TableSection, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Cells)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Title)
    Layout::TeileCollection<Cell> Cells;
};

class TableRoot : public TervanObject {
    TERVAN_KLASSE(TableRoot, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Sections)

public:
    Layout::TeileCollection<TableSection> Sections;
};

} // namespace Tervan::UI::Controls
