/*
 * Shows a card of buttons as a dialog and turns a click, Enter or closing into one
 * MessageBoxResult. Clicks and Enter both end in Beantwortet; ZeigeAsync puts the card into a
 * ContentDialog, listens to that event, sets the result of its task and closes the dialog.
 * Meldungskarte supplies the template: title and text are bound to it, while a new symbol or new
 * answers call VorlageGeaendert, since they decide which parts exist at all.
 */
#include "ui/controls/dialoge/Dialogkarten.h"

#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/dialoge/Kartenteile.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Dialogkarte, SchwebendProperty);

void DetailsAnsicht::Aufbau() {
    StackPanel::Aufbau();
    Text->SetIsTabStop(false);
    Text->SetTextWrapping(TextWrapping::Wrap);
    Text->SetMargin({0, 4, 0, 0});
    Text->SetVisibility(UI::Visibility::Collapsed);
    // Makes the handler for one target state, so a single body serves both events. The text stands
    // beside the expander, not in it, so opening shows nothing until this sets its visibility. The
    // text is held weakly, so the handlers don't keep it alive.
    auto zeige = [text = Schwach<UIElement>(Text.get())](UI::Visibility sichtbar) {
        return [text, sichtbar](UIElement& schalter, RoutedEventArgs&) {
            const bool offen = sichtbar == UI::Visibility::Visible;
            static_cast<Expander&>(schalter).SetHeader(
                Standardtexte::Text(offen ? Standardtext::DetailsAus : Standardtext::DetailsEin));
            if (const Ref<UIElement> halt = text.Hole())
                halt->SetVisibility(sichtbar);
        };
    };
    Schalter->SetHeader(Standardtexte::Text(Standardtext::DetailsEin));
    Schalter->AddHandler(Expander::ExpandedEvent, zeige(UI::Visibility::Visible));
    Schalter->AddHandler(Expander::CollapsedEvent, zeige(UI::Visibility::Collapsed));
    FuegeHinzu(Schalter);
    FuegeHinzu(Text);
}

// Every card -----------------------------------------------------------------------------------

void Dialogkarte::RichteKlasseEin() {
    // Clicks are caught at the card as they come up from its buttons, so a template need not add a
    // handler to each button.
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &Dialogkarte::Geklickt);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Dialogkarte::BeiTaste);
    FocusableProperty.OverrideMetadata(Klasse(), false); // its buttons can have the focus
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void Dialogkarte::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Looked up at each key press, since a new template brings a new button. A card without
    // answers has none, and Enter then goes on unhandled.
    const auto* knopf = GetTemplateChild<Kartenteile::Antwortknopf>(u"PART_Standard");
    if (knopf && e.Key == Eingabe::Key::Enter && e.Modifikatoren == Eingabe::ModifierKeys::None) {
        e.Handled = true;
        Beantwortet(*this, knopf->Antwort);
    }
}

void Dialogkarte::Geklickt(RoutedEventArgs& e) {
    if (auto* knopf = Als<Kartenteile::Antwortknopf>(e.Source)) {
        e.Handled = true;
        Beantwortet(*this, knopf->Antwort);
    }
}

Aufgabe<MessageBoxResult> Dialogkarte::ZeigeAsync(UIElement& besitzer) {
    auto dialog = Neu<ContentDialog>();
    dialog->SetPadding({});
    dialog->SetContent(Ref<Objekt>(this));
    dialog->Automation().SetName(Ansage());
    const Aufgabenquelle<MessageBoxResult> quelle;
    // Kept in a variable so that the Closed handler can take this same handler off again. The
    // dialog is held weakly, or card and dialog would hold each other through content and event.
    const Rueckruf<Dialogkarte&, MessageBoxResult> beantwortet =
        [quelle, offen = Schwach<ContentDialog>(dialog.get())](Dialogkarte&, MessageBoxResult antwort) {
            // Set before the dialog closes: Closed sets Cancel, which must come after the answer.
            quelle.Setze(antwort);
            if (const auto halt = offen.Hole())
                halt->Schliesse();
        };
    dialog->Closed += [quelle, beantwortet, karte = Schwach<Dialogkarte>(this)](
                          ContentDialog& geschlossener, const ContentDialogClosedEventArgs&) {
        // Lets go of the card, and then of its handler, so that a later answer from the same card
        // doesn't reach this finished task.
        geschlossener.SetContent(nullptr);
        if (const auto halt = karte.Hole())
            halt->Beantwortet -= beantwortet;
        quelle.Setze(MessageBoxResult::Cancel);
    };
    const auto ende = dialog->ZeigeAsync(besitzer);
    // Added only while the dialog is open: if Closed had already run, nothing would take the
    // handler off again.
    if (dialog->IstOffen())
        Beantwortet += beantwortet;
    else if (ende.Fehler())
        quelle.SetzeFehler(ende.Fehler()); // the window is just closing
    return quelle.HoleAufgabe();
}

// Messages ----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(Meldungskarte, TitelProperty);
TERVAN_DEFINIERE(Meldungskarte, TextProperty);
// Unlike title and text, the symbol isn't bound: Vorlage builds an icon or leaves it out, so a
// change needs the template anew.
TERVAN_DEFINIERE(Meldungskarte, SymbolProperty, .Changed = &Meldungskarte::VorlageGeaendert,
                 .Validate = IstMitglied<MessageBoxImage>);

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
        // Continue lands here, and so does a number without a name, such as 9.
        default:
            return Standardtext::Weiter;
        }
    };
    return Standardtexte::Text(text());
}

void Meldungskarte::SetAntworten(std::vector<MessageBoxResult> antworten) {
    PruefeZugriff();
    antworten_ = std::move(antworten);
    // The buttons are built from the list, not bound to it. With an empty list the card has no
    // footer, and only closing the dialog ends it, with Cancel.
    VorlageGeaendert();
}

namespace {

using namespace Themes;

Kartenzeichen ZeichenFuer(MessageBoxImage symbol) {
    switch (symbol) {
    case MessageBoxImage::Information:
        return {Symbole::Info(), Kartenteile::SymbolInfo, Standardtext::Information};
    case MessageBoxImage::Warning:
        return {Symbole::Warnung(), Kartenteile::SymbolWarnung, Standardtext::Warnung};
    case MessageBoxImage::Error:
        return {Symbole::Fehler(), Kartenteile::SymbolFehler, Standardtext::Fehler};
    // Question, and None too, though Vorlage checks for None before it asks.
    default:
        return {Symbole::Frage(), Kartenteile::SymbolFrage, Standardtext::Frage};
    }
}

Ref<UIElement> Texte(VorlagenKontext& kontext) {
    auto titel = Kartenteile::Text(kontext, u"PART_Titel");
    TextElement::SetFontWeight(*titel, 600);
    titel->SetMargin({0, 0, 0, 8});
    kontext.Binde(*titel, TextBlock::TextProperty, Meldungskarte::TitelProperty);
    kontext.Binde(*titel, Visual::VisibilityProperty,
                  [](const Meldungskarte& karte) { return WennSichtbar(!karte.Titel().empty()); });
    Layout::DockPanel::SetDock(*titel, Layout::Dock::Top);
    auto text = Kartenteile::Text(kontext, u"PART_Text");
    kontext.Binde(*text, TextBlock::TextProperty, Meldungskarte::TextProperty);
    auto texte = Neu<Layout::DockPanel>();
    texte->FuegeHinzu(titel);
    // Only the text goes into the scroller, so the title stays in sight while a long text moves.
    texte->FuegeHinzu(Kartenteile::Rollend(text));
    return texte;
}

// The order of adding matters. Meldungsinhalt takes its last child for the text and the one before
// for the symbol; the footer is docked before the content, which gets the room that is left.
Ref<UIElement> Vorlage(Meldungskarte& karte, VorlagenKontext& kontext) {
    auto meldung = Neu<Meldungsinhalt>();
    if (karte.Symbol() != MessageBoxImage::None)
        meldung->FuegeHinzu(Kartenteile::Bild(kontext, u"PART_Symbol", ZeichenFuer(karte.Symbol()), 32));
    meldung->FuegeHinzu(Texte(kontext));
    auto teile = Neu<Layout::DockPanel>();
    if (!karte.Antworten().empty())
        teile->FuegeHinzu(Kartenteile::Fuss(kontext, Kartenteile::Antwortreihe(kontext, karte.Antworten())));
    teile->FuegeHinzu(Kartenteile::Inhalt(kontext, meldung));
    return Kartenteile::Karte(kontext, teile);
}

} // namespace

ControlTemplate* Meldungskarte::StandardVorlage() const {
    // One template serves all message cards. The static reference keeps it alive, so the plain
    // pointer handed out stays valid.
    static const auto vorlage = ControlTemplate::Fuer<Meldungskarte>(Vorlage);
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
