/*
 * Builds the default look of NumericUpDown: a text field and two arrow buttons in a DockPanel.
 */
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/Drehknopf.h"
#include "ui/controls/zahlen/NumericUpDown.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::DockPanel;

namespace {

Ref<UIElement> Knopf(VorlagenKontext& kontext, bool mehr) {
    auto knopf = Pfeilknopf(kontext, mehr);
    knopf->SetMargin({4, 0, 0, 0});
    // As wide as a field is high, but at most 32: a height of 24 gives 24, one of 40 gives 32.
    kontext.Binde(*knopf, FrameworkElement::WidthProperty,
                  [](const Control& feld) { return std::min(Suche(feld, Masse::FeldHoehe), 32.0); });
    return knopf;
}

Ref<UIElement> Zahlenfeld(NumericUpDown&, VorlagenKontext& kontext) {
    // NumericUpDown::Feld looks the field up by this name.
    auto feld = kontext.Teil(u"PART_Text", Neu<TextBox>());
    feld->SetMinWidth(32);
    auto wurzel = Neu<DockPanel>();
    wurzel->FuegeHinzu(Knopf(kontext, false));
    wurzel->FuegeHinzu(Knopf(kontext, true));
    wurzel->FuegeHinzu(feld);
    return wurzel;
}

} // namespace

ControlTemplate* NumericUpDown::StandardVorlage() const {
    // Built at the first call and shared by all instances; the static keeps the returned pointer
    // valid.
    static const auto vorlage = ControlTemplate::Fuer<NumericUpDown>(Zahlenfeld);
    return vorlage.get();
}
Ref<Style> NumericUpDown::Aussehen() { return Stil<NumericUpDown>({{MinHeightProperty, Masse::FeldHoehe}}); }

} // namespace Tervan::UI::Controls
