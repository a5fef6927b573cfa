#include "ui/controls/dialoge/Dialogkarten.h"

#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/dialoge/Dialogpanels.h"
#include "ui/controls/dialoge/Dialogthema.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"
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

TERVAN_DEFINIERE(Meldungskarte, TitelProperty);
TERVAN_DEFINIERE(Meldungskarte, TextProperty);
TERVAN_DEFINIERE(Meldungskarte, SymbolProperty, .Validate = IstMitglied<MessageBoxImage>);

void Meldungskarte::RichteKlasseEin() {
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &Meldungskarte::Geklickt);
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
const Farbe SymbolFrage{u"Theme.SymbolFrage", 0xFF0067C0, 0xFF60CDFF};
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

// Messages ----------------------------------------------------------------------------------

namespace {

using namespace Themes;
using namespace Dialogthema;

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

Aufgabenkarte::Zeichen ZeichenFuer(MessageBoxImage symbol) {
    switch (symbol) {
    case MessageBoxImage::Information:
        return {Symbole::Info(), SymbolInfo, Standardtext::Information};
    case MessageBoxImage::Warning:
        return {Symbole::Warnung(), SymbolWarnung, Standardtext::Warnung};
    case MessageBoxImage::Error:
        return {Symbole::Fehler(), SymbolFehler, Standardtext::Fehler};
    default:
        return {Symbole::Frage(), SymbolFrage, Standardtext::Frage};
    }
}

Ref<UIElement> Bild(VorlagenKontext& kontext) {
    auto bild = kontext.Teil(u"PART_Symbol", Neu<PathIcon>());
    bild->SetWidth(32);
    bild->SetHeight(32);
    bild->SetVerticalAlignment(VerticalAlignment::Top);
    bild->Automation().SetRolle(Automation::AutomationRolle::Bild);
    kontext.Binde(*bild, PathIcon::DataProperty,
                  [](const Meldungskarte& karte) { return ZeichenFuer(karte.Symbol()).Form; });
    kontext.Binde(*bild, TextElement::ForegroundProperty,
                  [](const Meldungskarte& karte) { return Suche(karte, ZeichenFuer(karte.Symbol()).Farbe); });
    kontext.Binde(*bild, Visual::VisibilityProperty, [](const Meldungskarte& karte) {
        return WennSichtbar(karte.Symbol() != MessageBoxImage::None);
    });
    return bild;
}

Ref<SelectableTextBlock> Textteil(VorlagenKontext& kontext, std::u16string_view name,
                                  const TervanProperty<std::u16string>& quelle) {
    auto text = kontext.Teil(name, Neu<SelectableTextBlock>());
    text->SetIsTabStop(false);
    text->SetTextWrapping(TextWrapping::Wrap);
    kontext.Binde(*text, TextBlock::TextProperty, quelle);
    return text;
}

Ref<UIElement> Texte(VorlagenKontext& kontext) {
    auto titel = Textteil(kontext, u"PART_Titel", Meldungskarte::TitelProperty);
    TextElement::SetFontWeight(*titel, 600);
    titel->SetMargin({0, 0, 0, 8});
    kontext.Binde(*titel, Visual::VisibilityProperty,
                  [](const Meldungskarte& karte) { return WennSichtbar(!karte.Titel().empty()); });
    Layout::DockPanel::SetDock(*titel, Layout::Dock::Top);
    auto roller = Neu<Layout::ScrollViewer>();
    roller->SetFocusable(false);
    roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
    roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Disabled);
    roller->SetContent(Textteil(kontext, u"PART_Text", Meldungskarte::TextProperty));
    auto texte = Neu<Layout::DockPanel>();
    texte->FuegeHinzu(titel);
    texte->FuegeHinzu(roller);
    return texte;
}

Ref<UIElement> Antwortreihe(const Meldungskarte& karte, VorlagenKontext& kontext) {
    auto reihe = Neu<Knopfreihe>();
    for (const MessageBoxResult antwort : karte.Antworten()) {
        auto knopf = Neu<Antwortknopf>(antwort, reihe->Children.Count() == 0);
        knopf->SetContent(Meldungskarte::Beschriftung(antwort));
        knopf->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        knopf->SetMinWidth(96);
        reihe->FuegeHinzu(knopf);
    }
    auto fuss = kontext.Teil(u"PART_Fuss", Neu<Border>());
    fuss->SetChild(reihe);
    Layout::DockPanel::SetDock(*fuss, Layout::Dock::Bottom);
    kontext.Binde(*fuss, Border::BackgroundProperty,
                  [](const Control& c) { return Suche(c, DialogFussFlaeche); });
    kontext.Binde(*fuss, Border::PaddingProperty, [](const Control& c) {
        const Thickness rand = Suche(c, DialogAbstand, {24, 24, 24, 24});
        return Thickness{rand.Left, std::max(8.0, rand.Top / 2), rand.Right, std::max(8.0, rand.Bottom / 2)};
    });
    return fuss;
}

Ref<UIElement> Karte(Meldungskarte& karte, VorlagenKontext& kontext) {
    auto meldung = Neu<Meldungsinhalt>();
    meldung->FuegeHinzu(Bild(kontext));
    meldung->FuegeHinzu(Texte(kontext));
    auto inhalt = kontext.Teil(u"PART_Inhalt", Neu<Border>());
    inhalt->SetChild(meldung);
    kontext.Binde(*inhalt, Border::PaddingProperty, [](const Control& c) {
        return Suche(c, DialogAbstand, {24, 24, 24, 24});
    });

    auto teile = Neu<Layout::DockPanel>();
    if (!karte.Antworten().empty())
        teile->FuegeHinzu(Antwortreihe(karte, kontext));
    teile->FuegeHinzu(inhalt);
    auto flaeche = kontext.Teil(u"PART_Karte", Neu<Border>());
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, Border::BackgroundProperty,
                  [](const Control& c) { return Suche(c, DialogFlaeche); });
    kontext.Binde(*flaeche, Border::BorderBrushProperty,
                  [](const Dialogkarte& c) { return c.Schwebend() ? Suche(c, DialogRand) : nullptr; });
    kontext.Binde(*flaeche, Border::BorderThicknessProperty, [](const Dialogkarte& c) {
        return c.Schwebend() ? Thickness{1, 1, 1, 1} : Thickness();
    });
    kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                  [](const Dialogkarte& c) { return Ecken(c.Schwebend() ? 8 : 0); });
    return flaeche;
}

} // namespace

ControlTemplate* Meldungskarte::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Meldungskarte>(Karte);
    return vorlage.get();
}

void Meldungskarte::SetAntworten(std::vector<MessageBoxResult> antworten) {
    PruefeZugriff();
    antworten_ = std::move(antworten);
    VorlageGeaendert();
}

void Meldungskarte::Geklickt(RoutedEventArgs& e) {
    if (auto* knopf = Als<Antwortknopf>(e.Source)) {
        e.Handled = true;
        Beantwortet(*this, knopf->Antwort);
    }
}

Aufgabe<MessageBoxResult> Meldungskarte::ZeigeAsync(UIElement& besitzer) {
    auto dialog = Neu<ContentDialog>();
    dialog->SetPadding({});
    dialog->SetContent(Ref<Objekt>(this));
    dialog->Automation().SetName(Titel().empty() ? Text() : Titel());
    const Aufgabenquelle<MessageBoxResult> quelle;
    const Rueckruf<Meldungskarte&, MessageBoxResult> beantwortet =
        [quelle, offen = Schwach<ContentDialog>(dialog.get())](Meldungskarte&, MessageBoxResult antwort) {
            quelle.Setze(antwort);
            if (const auto halt = offen.Hole())
                halt->Schliesse();
        };
    Beantwortet += beantwortet;
    dialog->Closed += [quelle, beantwortet, karte = Schwach<Meldungskarte>(this)](
                          ContentDialog& geschlossener, const ContentDialogClosedEventArgs&) {
        geschlossener.SetContent(nullptr);
        if (const auto halt = karte.Hole())
            halt->Beantwortet -= beantwortet;
        quelle.Setze(MessageBoxResult::Cancel);
    };
    (void)dialog->ZeigeAsync(besitzer);
    return quelle.HoleAufgabe();
}

} // namespace Tervan::UI::Controls
