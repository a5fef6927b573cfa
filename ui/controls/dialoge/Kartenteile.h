#pragma once

#include "ui/controls/dialoge/Dialogkarten.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"

/// What the templates of message and task cards have in common.
namespace Tervan::UI::Controls::Kartenteile {

extern const Themes::Farbe SymbolInfo, SymbolWarnung, SymbolFehler, SymbolFrage, KopfbandText;

/// A button that knows its answer.
class Antwortknopf final : public Button {
    TERVAN_KLASSE(Antwortknopf, Button, u"Tervan.UI.Controls")

public:
    Antwortknopf(MessageBoxResult antwort, bool hervor) : Antwort(antwort), hervor_(hervor) {}
    const MessageBoxResult Antwort;
    bool IstHervorgehoben() const override { return hervor_; }

private:
    const bool hervor_;
};

/// PART_Karte, the surface of the card.
Ref<UIElement> Karte(VorlagenKontext& kontext, const Ref<UIElement>& teile);
/// PART_Inhalt
Ref<UIElement> Inhalt(VorlagenKontext& kontext, const Ref<UIElement>& meldung);
/// PART_Fuss, docked at the bottom.
Ref<UIElement> Fuss(VorlagenKontext& kontext, const Ref<UIElement>& teile);

Ref<PathIcon> Bild(VorlagenKontext& kontext, std::u16string_view name, const Kartenzeichen& zeichen,
                   double groesse);
/// A text in several lines, which users can copy.
Ref<SelectableTextBlock> Text(VorlagenKontext& kontext, std::u16string_view name);
/// Shows a long text in what room there is.
Ref<UIElement> Rollend(const Ref<UIElement>& inhalt);
/// The first of the buttons is the one for Enter: PART_Standard.
Ref<UIElement> Antwortreihe(VorlagenKontext& kontext, const std::vector<MessageBoxResult>& antworten);

} // namespace Tervan::UI::Controls::Kartenteile
