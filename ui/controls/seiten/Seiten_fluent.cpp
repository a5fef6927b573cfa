#include "basis/fehler/Meldung.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/seiten/Druckvorschau.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Dienste::Seitenformat;
using Layout::Dock;
using Layout::DockPanel;

namespace {

const Farbe Tisch{u"Theme.SeitenTisch", 0xFFDADADA, 0xFF1A1A1A}; // on which the paper lies

std::u16string Name(Standardtext text) { return Standardtexte::Text(text); }

Ref<UIElement> Knopf(VorlagenKontext& kontext, std::u16string_view teil, Symbole::Symbol symbol,
                     Standardtext name) {
    return kontext.Teil(teil, Neu<DockSymbolKnopf>(symbol, Name(name)));
}

Ref<TextBlock> Text(VorlagenKontext& kontext, std::u16string_view teil, double breite) {
    auto text = kontext.Teil(teil, Neu<TextBlock>());
    text->SetMinWidth(breite);
    text->SetTextAlignment(Media::TextAusrichtung::Mitte);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    return text;
}

/// Things that belong together.
Ref<UIElement> Gruppe(std::initializer_list<Ref<UIElement>> teile) {
    auto gruppe = Neu<Layout::StackPanel>();
    gruppe->SetOrientation(Layout::Orientation::Horizontal);
    gruppe->SetMargin({4, 4, 12, 4});
    for (const auto& teil : teile)
        gruppe->FuegeHinzu(teil);
    return gruppe;
}

Ref<UIElement> Seitengruppe(VorlagenKontext& kontext) {
    auto vorige = Knopf(kontext, u"PART_Vorige", Symbole::ChevronLinks(), Standardtext::VorherigeSeite);
    auto naechste = Knopf(kontext, u"PART_Naechste", Symbole::ChevronRechts(), Standardtext::NaechsteSeite);
    kontext.Binde(*vorige, UIElement::IsEnabledProperty,
                  [](const Druckvorschau& v) { return v.Seite() > 0; });
    kontext.Binde(*naechste, UIElement::IsEnabledProperty,
                  [](const Druckvorschau& v) { return v.Seite() + 1 < v.Seitenzahl(); });
    auto stand = Text(kontext, u"PART_Stand", 100);
    kontext.Binde(*stand, TextBlock::TextProperty, [](const Druckvorschau& v) {
        return Formatiere(Name(Standardtext::SeiteVon), std::min(v.Seite() + 1, v.Seitenzahl()),
                          v.Seitenzahl());
    });
    return Gruppe({vorige, stand, naechste});
}

Ref<UIElement> Papiergruppe(VorlagenKontext& kontext) {
    auto papier = kontext.Teil(u"PART_Papier", Neu<ComboBox>());
    papier->SetMinWidth(96);
    papier->Automation().SetName(Name(Standardtext::Papierformat));
    for (const Seitenformat& format : Seitenformat::Alle())
        papier->Items().Add(format.Name);
    kontext.Binde(*papier, Selector::SelectedIndexProperty, [](const Druckvorschau& v) {
        const auto formate = Seitenformat::Alle();
        const auto fund = std::ranges::find(formate, v.Papierformat());
        return fund == formate.end() ? -1 : static_cast<int32_t>(fund - formate.begin());
    });
    auto quer = kontext.Teil(u"PART_Quer", Neu<ToggleButton>());
    quer->SetContent(Name(Standardtext::Querformat));
    quer->SetMargin({6, 0, 0, 0});
    kontext.Binde(*quer, ToggleButton::IsCheckedProperty,
                  [](const Druckvorschau& v) { return std::optional(v.Querformat()); });
    return Gruppe({papier, quer});
}

Ref<UIElement> Leiste(VorlagenKontext& kontext) {
    auto drucken = kontext.Teil(u"PART_Drucken", Neu<Button>());
    drucken->SetContent(Name(Standardtext::Drucken));
    kontext.Binde(*drucken, UIElement::IsEnabledProperty,
                  [](const Druckvorschau& v) { return v.Seitenzahl() > 0; });
    auto teile = Neu<Layout::WrapPanel>();
    teile->FuegeHinzu(Gruppe({drucken}));
    teile->FuegeHinzu(Seitengruppe(kontext));
    teile->FuegeHinzu(
        Gruppe({Knopf(kontext, u"PART_Kleiner", Symbole::Minus(), Standardtext::Verkleinern),
                Text(kontext, u"PART_Prozent", 48),
                Knopf(kontext, u"PART_Groesser", Symbole::Plus(), Standardtext::Vergroessern)}));
    teile->FuegeHinzu(Papiergruppe(kontext));
    auto leiste = Neu<Border>();
    leiste->SetPadding({4, 2, 4, 2});
    leiste->SetChild(teile);
    kontext.Binde(*leiste, Border::BackgroundProperty, Farben::LeisteFlaeche);
    return leiste;
}

Ref<UIElement> Vorschau(Druckvorschau&, VorlagenKontext& kontext) {
    auto seite = kontext.Teil(u"PART_Seite", Neu<Seitenansicht>());
    seite->SetHorizontalAlignment(HorizontalAlignment::Center);
    seite->SetVerticalAlignment(VerticalAlignment::Center);
    auto rollen = kontext.Teil(u"PART_Rollen", Neu<Layout::ScrollViewer>());
    rollen->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    rollen->SetContent(seite);
    auto tisch = Neu<Border>();
    tisch->SetChild(rollen);
    kontext.Binde(*tisch, Border::BackgroundProperty, Tisch);

    auto leiste = Leiste(kontext);
    DockPanel::SetDock(*leiste, Dock::Top);
    auto alles = Neu<DockPanel>();
    alles->FuegeHinzu(leiste);
    alles->FuegeHinzu(tisch);
    return alles;
}

} // namespace

Ref<Style> Druckvorschau::Aussehen() { return Stil<Druckvorschau>({}); }

ControlTemplate* Druckvorschau::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Druckvorschau>(Vorschau);
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
