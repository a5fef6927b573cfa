/*
 * Builds the pieces of a card's template, from the outer surface down to the answer buttons. The
 * wrapping functions take a finished inner element and return it inside a new one, so a template
 * is put together from the inside out. Colours and measures are bound to theme keys, not set once.
 * A name given to kontext is how a piece is found again: Dialogkarte gets its button for Enter as
 * PART_Standard.
 */
#include "ui/controls/dialoge/Kartenteile.h"

#include "ui/controls/dialoge/Dialogthema.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls::Kartenteile {

using namespace Themes;
using namespace Dialogthema;

const Farbe SymbolInfo{u"Theme.SymbolInfo", 0xFF0067C0, 0xFF60CDFF};
const Farbe SymbolWarnung{u"Theme.SymbolWarnung", 0xFF9D5D00, 0xFFFCE100};
const Farbe SymbolFehler{u"Theme.SymbolFehler", 0xFFC42B1C, 0xFFFF99A4};
// Has the same values as SymbolInfo but a key of its own, so a theme can tell the two apart.
const Farbe SymbolFrage{u"Theme.SymbolFrage", 0xFF0067C0, 0xFF60CDFF};
const Farbe KopfbandText{u"Theme.DialogKopfbandText", 0xFFFFFFFF, 0xFFFFFFFF};

Ref<UIElement> Karte(VorlagenKontext& kontext, const Ref<UIElement>& teile) {
    auto flaeche = kontext.Teil(u"PART_Karte", Neu<Border>());
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::BackgroundProperty, DialogFlaeche);
    // Border, its thickness and the corners all depend on Schwebend: a card that fills its window
    // has no line and square corners. These bindings need a Dialogkarte, not just any Control.
    kontext.Binde(*flaeche, Border::BorderBrushProperty,
                  [](const Dialogkarte& c) { return c.Schwebend() ? Suche(c, DialogRand) : nullptr; });
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, [](const Dialogkarte& c) {
        return c.Schwebend() ? Thickness{1, 1, 1, 1} : Thickness();
    });
    kontext.Binde(*flaeche, Border::CornerRadiusProperty, [](const Dialogkarte& c) {
        return Ecken(c.Schwebend() ? Suche(c, DialogEckenRadius) : 0);
    });
    return flaeche;
}

Ref<UIElement> Inhalt(VorlagenKontext& kontext, const Ref<UIElement>& meldung) {
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<Border>());
    inhalt->SetChild(meldung);
    kontext.Binde(*inhalt, Border::PaddingProperty, [](const Control& c) { return Suche(c, DialogAbstand); });
    return inhalt;
}

Ref<UIElement> Fuss(VorlagenKontext& kontext, const Ref<UIElement>& teile) {
    auto fuss = kontext.Teil(u"PART_Fuss", Neu<Border>());
    fuss->SetChild(teile);
    Layout::DockPanel::SetDock(*fuss, Layout::Dock::Bottom);
    kontext.Binde(*fuss, Border::BackgroundProperty, DialogFussFlaeche);
    kontext.Binde(*fuss, Border::PaddingProperty, [](const Control& c) {
        const Thickness rand = Suche(c, DialogAbstand);
        // Left and right match the content, so buttons and text line up. Above and below it is
        // half, but at least 8: 24 gives 12, 10 gives 8 instead of 5.
        return Thickness{rand.Left, std::max(8.0, rand.Top / 2), rand.Right, std::max(8.0, rand.Bottom / 2)};
    });
    return fuss;
}

Ref<PathIcon> Bild(VorlagenKontext& kontext, std::u16string_view name, const Kartenzeichen& zeichen,
                   double groesse) {
    auto bild = kontext.Teil(name, PathIcon::Mit(zeichen.Form, groesse));
    bild->SetVerticalAlignment(VerticalAlignment::Top);
    bild->Automation().SetRolle(Automation::AutomationRolle::Bild);
    bild->Automation().SetName(Standardtexte::Text(zeichen.Name));
    // Keeps the address of the colour key that zeichen refers to, not of zeichen itself, which may
    // be a temporary: Vorlage passes the result of ZeichenFuer directly.
    kontext.Binde(*bild, TextElement::ForegroundProperty,
                  [farbe = &zeichen.Farbe](const Control& c) { return Suche(c, *farbe); });
    return bild;
}

Ref<SelectableTextBlock> Text(VorlagenKontext& kontext, std::u16string_view name) {
    auto text = kontext.Teil(name, Neu<SelectableTextBlock>());
    text->SetIsTabStop(false);
    text->SetTextWrapping(TextWrapping::Wrap);
    // Uses the switch that also puts the symbol above the text, so both are centred together.
    kontext.Binde(*text, TextBlock::TextAlignmentProperty, [](const Control& c) {
        return Suche(c, Knopfreihe::TextMittig) ? Media::TextAusrichtung::Mitte
                                                : Media::TextAusrichtung::Anfang;
    });
    return text;
}

Ref<UIElement> Rollend(const Ref<UIElement>& inhalt) {
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetFocusable(false);
    roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    // Without sideways scrolling the text is measured with the width at hand and wraps; otherwise
    // it could run on in one long line.
    roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    roller->SetContent(inhalt);
    return roller;
}

Ref<UIElement> Antwortreihe(VorlagenKontext& kontext, const std::vector<MessageBoxResult>& antworten) {
    auto reihe = Neu<Knopfreihe>();
    for (const MessageBoxResult antwort : antworten) {
        // The row is still empty only for the first answer, so just one button stands out, even
        // when an answer occurs twice.
        auto knopf = Neu<Antwortknopf>(antwort, reihe->Children.Count() == 0);
        knopf->SetContent(Meldungskarte::Beschriftung(antwort));
        knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        // Counts in the measuring of Knopfreihe: two short captions still give a row of 2 * 96 + 8
        // = 200 at the default spacing.
        knopf->SetMinWidth(96);
        if (knopf->IstHervorgehoben())
            kontext.Teil(u"PART_Standard", knopf);
        reihe->FuegeHinzu(knopf);
    }
    return reihe;
}

} // namespace Tervan::UI::Controls::Kartenteile
