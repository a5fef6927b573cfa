#pragma once

#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class TreeView;

/// A row of a tree. The tree tells it what to show and hears of its clicks.
class TreeViewItem : public ContentControl {
    TERVAN_KLASSE(TreeViewItem, ContentControl, u"Tervan.UI.Controls")

public:
    /// 0 for roots.
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, Tiefe)
    TERVAN_LESBARE_EIGENSCHAFT(double, Einzug)
    TERVAN_LESBARE_EIGENSCHAFT(bool, HatKinder)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)
    TERVAN_EIGENSCHAFT(bool, IsExpanded)

    /// The tree shows check boxes.
    TERVAN_LESBARE_EIGENSCHAFT(bool, HatHaken)
    TERVAN_LESBARE_EIGENSCHAFT(std::optional<bool>, IsChecked)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsLocked)
    TERVAN_LESBARE_EIGENSCHAFT(std::u16string, Sperrgrund)

    /// The row that a tap means. Null beside them, and on the sign that opens one, which has had its click.
    static TreeViewItem* Getippt(const Eingabe::TappedEventArgs& e);

    /// Null while the item is out of use.
    TreeView* Baum() const { return baum_.Hole().get(); }
    const Ref<Objekt>& Knoten() const { return knoten_; }

    /// For templates: indent, sign of the expander, the elements, content.
    static Ref<Border> Zeile(VorlagenKontext& kontext, const Ref<UIElement>& zeichen,
                             std::initializer_list<Ref<UIElement>> weitere = {});

    /// For templates: the frame in which `anzeige` shows whether the node is checked.
    static Ref<Border> Kaestchen(VorlagenKontext& kontext, const Ref<UIElement>& anzeige);

    // What the tree says ---------------------------------------------------------------------

    struct Stand {
        int32_t Tiefe;
        double Einzug;
        bool HatKinder, Offen, Gewaehlt;
    };
    void Zeige(TreeView& baum, Ref<Objekt> knoten, const Stand& stand);
    void ZeigeHaken(bool hatHaken, std::optional<bool> haken, const std::u16string& sperrgrund);
    void ZeigeAuswahl(bool gewaehlt) { SetIsSelected(gewaehlt); }
    /// Shows nothing any more.
    void Loese();

protected:
    void Aufbau() override;
    bool HitTestCore(Point lokal) override { return FrameworkElement::HitTestCore(lokal); }
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    void BeimDruck(Eingabe::PointerEventArgs& e);
    void BeimFokus(RoutedEventArgs& e);
    void AufgeklapptGesetzt();
    void StandGeaendert();
    void DatenAufgeklappt();
    void DatenHaken();
    void BeendeAbos();

    Schwach<TreeView> baum_;
    Ref<Objekt> knoten_;
    Ref<Griff> aboAufgeklappt_, aboHaken_, aboSperre_; // to the program's data
    bool zeigtGerade_ = false;                         // what IsExpanded says now comes from the tree
};

} // namespace Tervan::UI::Controls
