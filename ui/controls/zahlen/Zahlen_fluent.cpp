#include "ui/controls/knoepfe/RepeatButton.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/zahlen/NumericUpDown.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

Ref<UIElement> Pfeilknopf(VorlagenKontext& kontext, const char16_t* name, GlyphenForm form,
                          Standardtext text) {
    auto glyphe = Neu<FluentGlyphe>();
    glyphe->SetWidth(24);
    glyphe->SetHeight(24);
    glyphe->SetForm(form);
    kontext.Binde(*glyphe, FluentGlyphe::FuellungProperty, [](const Control& feld) {
        return feld.IsEnabled() ? Suche(feld, Farben::TextSekundaer) : Suche(feld, Farben::TextAus);
    });
    auto knopf = kontext.Teil(name, Neu<RepeatButton>());
    knopf->SetFocusable(false);
    knopf->SetMargin({4, 0, 0, 0});
    knopf->SetPadding({});
    knopf->SetContent(glyphe);
    knopf->Automation().SetName(Standardtexte::Text(text));
    kontext.Binde(*knopf, FrameworkElement::WidthProperty,
                  [](const Control& feld) { return std::min(Suche(feld, Masse::FeldHoehe, 32), 32.0); });
    DockPanel::SetDock(*knopf, Dock::Right);
    return knopf;
}

Ref<UIElement> Zahlenfeld(NumericUpDown&, VorlagenKontext& kontext) {
    auto feld = kontext.Teil(u"PART_Text", Neu<TextBox>());
    feld->SetMinWidth(32);
    auto wurzel = Neu<DockPanel>();
    wurzel->FuegeHinzu(
        Pfeilknopf(kontext, u"PART_Runter", GlyphenForm::PfeilUnten, Standardtext::Verringern));
    wurzel->FuegeHinzu(Pfeilknopf(kontext, u"PART_Hoch", GlyphenForm::PfeilOben, Standardtext::Erhoehen));
    wurzel->FuegeHinzu(feld);
    return wurzel;
}

} // namespace

Ref<Style> NumericUpDown::Aussehen() {
    return Stil<NumericUpDown>({{TemplateProperty, ControlTemplate::Fuer<NumericUpDown>(Zahlenfeld)},
                                {MinHeightProperty, Masse::FeldHoehe}});
}

} // namespace Tervan::UI::Controls
