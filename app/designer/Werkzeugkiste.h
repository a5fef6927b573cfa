#pragma once

#include "larix/vorschau/Vorschaunachrichten.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/controls/listen/Listenziehen.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::Studio::App {

/// The elements for pages, in groups. They are dragged to the picture of a page.
class Werkzeugkiste final : public UI::Layout::DockPanel {
    TERVAN_KLASSE(Werkzeugkiste, DockPanel, u"Tervan.Studio.App")

public:
    /// Takes what the language server offers for a page.
    void Nimm(const UI::Larix::VorschauWerkzeugkiste& kiste);
    bool IstLeer() const { return gruppen_.empty(); }
    /// The user wants one in the selected element: its type.
    Ereignis<const std::u16string&> Verlangt;

protected:
    void Aufbau() override;

private:
    class Werkzeug;
    const Werkzeug* Gewaehltes() const;
    void Zeige();
    void Druecke(UI::Eingabe::PointerEventArgs& e);
    void Bewege(UI::Eingabe::PointerEventArgs& e);

    std::vector<Ref<Werkzeug>> gruppen_;
    const Ref<UI::Controls::TextBox> suche_ = Neu<UI::Controls::TextBox>();
    const Ref<UI::Controls::TreeView> baum_ = Neu<UI::Controls::TreeView>();
    UI::Controls::Ziehbeginn ziehbeginn_;
};

} // namespace Tervan::Studio::App
