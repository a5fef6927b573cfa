#pragma once

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/sammlungen/Cell.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class TableView;

/// What a table view is for.
enum class TableIntent : uint8_t { Data, Form, Menu, Settings };
TERVAN_AUFZAEHLUNG(TableIntent, Data, Form, Menu, Settings)

/// A row of a table view.
class TableViewRow : public ContentControl {
    TERVAN_KLASSE(TableViewRow, ContentControl, u"Tervan.UI.Controls")

public:
    TableViewRow(TableView& besitzer, Ref<Cell> zelle) : Zelle(std::move(zelle)), besitzer_(&besitzer) {}
    const Ref<Cell> Zelle;
    /// Takes over from the cell how high the row is, and whether it can be used.
    void Aktualisiere();

protected:
    void Aufbau() override;
    /// The gaps between rows belong to them.
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);

    const Schwach<TableView> besitzer_;
};

/// A few rows under titles, as for settings:
///
///     <TableView><TableRoot><TableSection Title='Ansicht'><SwitchCell
///     Text='Umbruch'/></TableSection></TableRoot>
class TableView : public Control {
    TERVAN_KLASSE(TableView, Control, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"MinWidth=\"120\" MinHeight=\"80\"")
    TERVAN_INHALT(Root)

public:
    TableView();

    TERVAN_EIGENSCHAFT(Ref<TableRoot>, Root)
    TERVAN_EIGENSCHAFT(TableIntent, Intent)
    /// -1: as high as rows mostly are.
    TERVAN_EIGENSCHAFT(double, RowHeight)
    /// Each row is as high as its cell says.
    TERVAN_EIGENSCHAFT(bool, HasUnevenRows)
    double HoeheFuer(const Cell& zelle) const;
    /// The next row that can be used, `schritt` being 1 or -1; null when there is none.
    TableViewRow* Nachbar(const TableViewRow& zeile, int schritt) const;

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    void Baue();
    void Loese();
    void Hoehen();

    const Ref<Layout::Panel> stapel_;
    const Ref<Layout::ScrollViewer> rolle_;
    std::vector<Ref<TableViewRow>> zeilen_;
    Ref<TableRoot> wurzel_; // that is watched, with its sections
    std::vector<Ref<TableSection>> abschnitte_;
    std::vector<Ref<Griff>> titelwachen_;
};

} // namespace Tervan::UI::Controls
