#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/seiten/Seitenansicht.h"
#include "ui/core/dienste/Druckauftrag.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

struct SelectionChangedEventArgs;

/// Shows how a document will lie on paper, page by page, and prints it.
class Druckvorschau : public Control {
    TERVAN_KLASSE(Druckvorschau, Control, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<LayoutDocument>, Dokument)
    TERVAN_EIGENSCHAFT(Dienste::Seitenformat, Papierformat)
    TERVAN_EIGENSCHAFT(bool, Querformat)

    /// The one that is shown, counted from 0.
    TERVAN_EIGENSCHAFT(int32_t, Seite)
    TERVAN_LESBARE_EIGENSCHAFT(int32_t, Seitenzahl)
    /// 1 is the size on paper. As long as it isn't set, the whole page is seen.
    TERVAN_EIGENSCHAFT(double, Massstab)

    /// All pages. False when the user has changed his mind, or where one can't print.
    Aufgabe<bool> DruckeAsync();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();

    Global::Szenen::PageSize Papier() const;
    void LegeSeitenAn();
    void ZeigeSeite();
    void PasseEin();
    int32_t BegrenzeSeite(int32_t seite) const { return std::clamp(seite, 0, std::max(Seitenzahl() - 1, 0)); }

    void Geklickt(RoutedEventArgs& e);
    void PapierGewaehlt(SelectionChangedEventArgs& e);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    Seitenansicht* Ansicht() const;

    std::vector<Ref<Global::Szenen::Seitenszene>> seiten_;
};

} // namespace Tervan::UI::Controls
