#include "ui/controls/dialoge/Dialogkarten.h"

#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Dialogkarte, SchwebendProperty);

void DetailsAnsicht::Aufbau() {
    StackPanel::Aufbau();
    Text->SetIsTabStop(false);
    Text->SetTextWrapping(TextWrapping::Wrap);
    Text->SetMargin({0, 4, 0, 0});
    Text->SetVisibility(UI::Visibility::Collapsed);
    auto zeige = [text = Schwach<UIElement>(Text.get())](UI::Visibility sichtbar) {
        return [text, sichtbar](UIElement&, RoutedEventArgs&) {
            if (const Ref<UIElement> halt = text.Hole())
                halt->SetVisibility(sichtbar);
        };
    };
    Schalter->AddHandler(Expander::ExpandedEvent, zeige(UI::Visibility::Visible));
    Schalter->AddHandler(Expander::CollapsedEvent, zeige(UI::Visibility::Collapsed));
    FuegeHinzu(Schalter);
    FuegeHinzu(Text);
}

void Meldungskarte::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false); // its buttons can have the focus
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void Aufgabenkarte::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

std::u16string Meldungskarte::Beschriftung(MessageBoxResult antwort) {
    auto text = [&] {
        switch (antwort) {
        case MessageBoxResult::Ok:
            return Standardtext::Ok;
        case MessageBoxResult::Cancel:
            return Standardtext::Abbrechen;
        case MessageBoxResult::Abort:
            return Standardtext::Beenden;
        case MessageBoxResult::Retry:
            return Standardtext::Wiederholen;
        case MessageBoxResult::Ignore:
            return Standardtext::Ignorieren;
        case MessageBoxResult::Yes:
            return Standardtext::Ja;
        case MessageBoxResult::No:
            return Standardtext::Nein;
        case MessageBoxResult::TryAgain:
            return Standardtext::Erneut;
        default:
            return Standardtext::Weiter;
        }
    };
    return Standardtexte::Text(text());
}

namespace {

using Themes::Farbe;
const Farbe SymbolInfo{u"Theme.SymbolInfo", 0xFF0067C0, 0xFF60CDFF};
const Farbe SymbolWarnung{u"Theme.SymbolWarnung", 0xFF9D5D00, 0xFFFCE100};
const Farbe SymbolFehler{u"Theme.SymbolFehler", 0xFFC42B1C, 0xFFFF99A4};
const Farbe KopfbandText{u"Theme.DialogKopfbandText", 0xFFFFFFFF, 0xFFFFFFFF};

} // namespace

Aufgabenkarte::Zeichen Aufgabenkarte::Symbol(TaskDialogIcon symbol) {
    switch (symbol) {
    case TaskDialogIcon::None:
        return {nullptr, SymbolInfo, Standardtext::Information};
    case TaskDialogIcon::Information:
        return {Symbole::Info(), SymbolInfo, Standardtext::Information};
    case TaskDialogIcon::Warning:
        return {Symbole::Warnung(), SymbolWarnung, Standardtext::Warnung};
    case TaskDialogIcon::Error:
        return {Symbole::Fehler(), SymbolFehler, Standardtext::Fehler};
    case TaskDialogIcon::Shield:
        return {Symbole::Schild(), SymbolInfo, Standardtext::Schild};
    default:
        return {Symbole::Schild(), KopfbandText, Standardtext::Schild};
    }
}

} // namespace Tervan::UI::Controls
