/*
 * Builds the looks of the suggestion box and the search box in code. Each StandardVorlage wraps a
 * function that assembles the element tree and binds colours and sizes to the box, so they follow
 * its state. Both trees end in the same drop-down frame, made by Klappe here and put into a popup
 * by AutoCompleteBox::Klappe. Parts that other code needs carry PART_ names; BeimKlick, for
 * example, finds the clear button by its name.
 */
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/suche/SearchBox.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;

namespace {

// Each entry pairs a theme key with a value, and the builders below look it up through the box.
const Farbe VorschlagFlaeche{u"Theme.VorschlagFlaeche", Farben::KlappFlaeche};
const Farbe VorschlagRand{u"Theme.VorschlagRand", Farben::KlappRand};
const Farbe VorschlagText{u"Theme.VorschlagTrefferText", Farben::TextPrimaer};
const Mass<UI::CornerRadius> VorschlagEcken{u"Theme.VorschlagEckenRadius", {8, 8, 8, 8}};
const Mass<bool> VorschlagSchatten{u"Theme.VorschlagSchatten", true};
const Farbe SuchfeldFlaeche{u"Theme.SuchfeldFlaeche", Farben::Flaeche};
const Farbe SuchfeldRand{u"Theme.SuchfeldRand", Farben::Rand};
const Farbe SuchsymbolFarbe{u"Theme.SuchsymbolFarbe", Farben::TextSekundaer};
const Farbe LoeschknopfFarbe{u"Theme.LoeschknopfFarbe", Farben::TextSekundaer};
const Mass<UI::CornerRadius> SuchfeldEcken{u"Theme.SuchfeldEckenRadius", {4, 4, 4, 4}};
const Mass<bool> SuchsymbolRechts{u"Theme.SuchsymbolRechts", true};

Ref<Popup> Klappe(VorlagenKontext& kontext) {
    auto flaeche = Neu<Border>();
    flaeche->SetPadding({0, 2, 0, 2});
    kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                  [](const Control& box) { return Suche(box, VorschlagEcken); });
    // With the shadow on, the lower edge is 2 thick and the others 1; without it, the edge is 1
    // all round.
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, [](const Control& box) {
        return Thickness{1, 1, 1, Suche(box, VorschlagSchatten) ? 2.0 : 1.0};
    });
    kontext.Binde(*flaeche, Border::BackgroundProperty, VorschlagFlaeche);
    kontext.Binde(*flaeche, Border::BorderBrushProperty, VorschlagRand);
    kontext.Binde(*flaeche, TextElement::ForegroundProperty, VorschlagText);
    auto popup = AutoCompleteBox::Klappe(kontext, flaeche);
    popup->SetVerticalOffset(4);
    return popup;
}

Ref<UIElement> Vorschlagsfeld(AutoCompleteBox&, VorlagenKontext& kontext) {
    auto wurzel = Neu<Layout::Grid>();
    wurzel->FuegeHinzu(kontext.Teil(u"PART_TextBox", Neu<TextBox>()));
    wurzel->FuegeHinzu(Klappe(kontext));
    return wurzel;
}

// The search box ------------------------------------------------------------------------------------

bool SymbolRechts(const SearchBox& box) { return Suche(box, SuchsymbolRechts); }

Ref<UIElement> Lupe(VorlagenKontext& kontext) {
    auto lupe = kontext.Teil(u"PART_Suchsymbol", PathIcon::Mit(Symbole::Suche(), 14));
    lupe->SetVerticalAlignment(VerticalAlignment::Center);
    // Clicks go through the lens to what lies behind it.
    lupe->SetIsHitTestVisible(false);
    kontext.Binde(*lupe, TextElement::ForegroundProperty, [](const SearchBox& box) {
        return Suche(box, box.IsEnabled() ? SuchsymbolFarbe : Farben::TextAus);
    });
    // The gap of 10 faces the outer edge and the 4 the neighbour, so the margins swap with the
    // side: on the right, 4 is left and 10 right.
    kontext.Binde(*lupe, FrameworkElement::MarginProperty, [](const SearchBox& box) {
        return SymbolRechts(box) ? Thickness{4, 0, 10, 0} : Thickness{10, 0, 4, 0};
    });
    kontext.Binde(*lupe, DockPanel::DockProperty,
                  [](const SearchBox& box) { return SymbolRechts(box) ? Dock::Right : Dock::Left; });
    return lupe;
}

Ref<UIElement> Loeschknopf(VorlagenKontext& kontext) {
    auto knopf = kontext.Teil(u"PART_Loeschknopf", Neu<Button>());
    knopf->SetContent(PathIcon::Mit(Symbole::Schliessen(), 10));
    // The button shows an icon alone, so screen readers need a name for it.
    knopf->Automation().SetName(Standardtexte::Text(Standardtext::SucheLeeren));
    // A click must not take the focus out of the text field, nor Tab stop here; from the keyboard,
    // Escape clears the text.
    knopf->SetFocusable(false);
    knopf->SetIsTabStop(false);
    knopf->SetBackground(nullptr);
    knopf->SetBorderThickness({});
    knopf->SetPadding({6, 6, 6, 6});
    knopf->SetMargin({0, 0, 4, 0});
    knopf->SetMinHeight(0);
    knopf->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*knopf, TextElement::ForegroundProperty, LoeschknopfFarbe);
    // Shown only while there is text to clear.
    kontext.Binde(*knopf, Visual::VisibilityProperty,
                  [](const SearchBox& box) { return WennSichtbar(!box.Text().empty()); });
    DockPanel::SetDock(*knopf, Dock::Right);
    return knopf;
}

Ref<UIElement> Suchfeld(SearchBox&, VorlagenKontext& kontext) {
    auto rahmen = Neu<Border>();
    rahmen->SetBorderThickness({1, 1, 1, 1});
    kontext.Binde(*rahmen, Border::CornerRadiusProperty,
                  [](const SearchBox& box) { return Suche(box, SuchfeldEcken); });
    kontext.Binde(*rahmen, Border::BackgroundProperty, SuchfeldFlaeche);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, [](const SearchBox& box) {
        return Suche(box, box.FeldFokussiert() ? Farben::Akzent : SuchfeldRand);
    });

    auto feld = kontext.Teil(u"PART_TextBox", Neu<TextBox>());
    feld->SetTemplate(TextBoxBase::PlatzhalterVorlage());
    // The outer frame draws background and edge, so the text box gives up its own; otherwise two
    // edges would show.
    feld->SetBackground(nullptr);
    feld->SetBorderThickness({});
    feld->SetPadding({});
    feld->SetMargin({10, 0, 0, 0});
    feld->SetMinHeight(0);
    feld->SetVerticalAlignment(VerticalAlignment::Center);

    auto zeile = Neu<DockPanel>();
    // Order matters in a DockPanel: the lens takes its edge first, the button docks next, and the
    // text box gets the rest. With the lens on the right, the row reads text, button, lens.
    zeile->FuegeHinzu(Lupe(kontext));
    zeile->FuegeHinzu(Loeschknopf(kontext));
    zeile->FuegeHinzu(feld);
    auto wurzel = Neu<Layout::Grid>();
    // The frame is added before the row, so that it lies behind it.
    wurzel->FuegeHinzu(rahmen);
    wurzel->FuegeHinzu(zeile);
    wurzel->FuegeHinzu(Klappe(kontext));
    return wurzel;
}

} // namespace

ControlTemplate* AutoCompleteBox::StandardVorlage() const {
    // Built on the first call and shared by later ones; the static keeps it alive, since a bare
    // pointer is returned.
    static const auto vorlage = ControlTemplate::Fuer<AutoCompleteBox>(Vorschlagsfeld);
    return vorlage.get();
}
ControlTemplate* SearchBox::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<SearchBox>(Suchfeld);
    return vorlage.get();
}
Ref<Style> SearchBox::Aussehen() { return Stil<SearchBox>({{MinHeightProperty, 32}}); }

} // namespace Tervan::UI::Controls
