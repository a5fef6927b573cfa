#pragma once

#include "ui/controls/menueband/RibbonButton.h"
#include "ui/controls/menueband/RibbonCollection.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

/// How much room a group takes, from wide to narrow.
enum class RibbonGroupStufe : uint8_t {
    Gross,
    Mittel,
    Klein,
    Zugeklappt, // a single button, with the commands in what drops down
};
TERVAN_AUFZAEHLUNG(RibbonGroupStufe, Gross, Mittel, Klein, Zugeklappt)

using RibbonItemCollection = RibbonCollection<UIElement>;

/// Commands of a ribbon that belong together, under their name.
class RibbonGroup : public Control {
    TERVAN_KLASSE(RibbonGroup, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Header)
    /// The ribbon decides, unless the application does.
    TERVAN_EIGENSCHAFT(RibbonGroupStufe, Stufe)
    /// Only a group that is a single button can drop down.
    TERVAN_EIGENSCHAFT(bool, IsDropDownOpen)
    /// Buttons and any other elements.
    RibbonItemCollection Items{[](UIElement&) {}, [this](UIElement& teil) { Entferne(teil); },
                               [this] { EintraegeGeaendert(); }};

    /// Everything in one row, without the name.
    bool Einzeilig() const { return einzeilig_; }
    void SetEinzeilig(bool einzeilig);

    /// The button of a collapsed group.
    RibbonButton& Klappknopf() const { return *knopf_; }

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    class Befehlspanel;
    static void RichteKlasseEin();
    void TitelGesetzt();
    void EintraegeGeaendert();
    void Entferne(UIElement& teil);
    void StufeGeaendert();
    void KlappeGeaendert();
    bool IstAufgeklappt() const { return IsDropDownOpen() && Stufe() == RibbonGroupStufe::Zugeklappt; }
    void Stelle();
    void Geklickt(UIElement&, RoutedEventArgs& e);

    using Spalte = std::vector<UIElement*>;
    std::vector<Spalte> Spalten() const;
    static double Breite(const Spalte& spalte);
    double Zeilenhoehe(const Spalte& spalte) const;
    double Hoehe() const { return einzeilig_ ? 32 : 66; }
    Size MissSpalten() const;
    void OrdneSpalten() const;

    Ref<TextBlock> titel_;
    Ref<RibbonButton> knopf_;
    Ref<Popup> klappe_;
    // The items stand here, or there while the group has dropped down.
    Ref<Layout::Panel> befehle_, klappleiste_;
    bool einzeilig_ = false;
};

/// Places the groups of a ribbon, and makes them as narrow as they have to be.
class Gruppenleiste : public Layout::Panel {
    TERVAN_KLASSE(Gruppenleiste, Panel, u"Tervan.UI.Controls")

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    std::vector<RibbonGroup*> Sichtbare() const;
    static void PasseEin(const std::vector<RibbonGroup*>& gruppen, Size platz);

    double platz_ = -1; // for which the groups were made to fit
};

} // namespace Tervan::UI::Controls
