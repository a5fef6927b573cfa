#include "ui/controls/hinweise/InfoBar.h"
#include "ui/controls/hinweise/NotificationCard.h"
#include "ui/controls/knoepfe/Knopfvorlage.h"
#include "ui/controls/leisten/Leistenstil.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::StackPanel;

namespace {

/// PART_Schliessen
Ref<Button> Kreuz(VorlagenKontext& kontext, double groesse) {
    auto knopf = kontext.Teil(u"PART_Schliessen", Neu<Button>());
    knopf->SetStyle(Leistenknopfstil());
    knopf->SetContent(PathIcon::Mit(Symbole::Schliessen(), groesse));
    knopf->SetPadding({6, 6, 6, 6});
    knopf->SetVerticalAlignment(VerticalAlignment::Top);
    knopf->Automation().SetName(Standardtexte::Text(Standardtext::Schliessen));
    DockPanel::SetDock(*knopf, Dock::Right);
    return knopf;
}

template <typename F>
Ref<TextBlock> Text(VorlagenKontext& kontext, std::u16string_view name, F text) {
    auto block = kontext.Teil(name, Neu<TextBlock>());
    block->SetTextWrapping(TextWrapping::Wrap);
    kontext.Binde(*block, TextBlock::TextProperty, text);
    return block;
}

// Info bars ---------------------------------------------------------------------------------------

struct Stufe {
    const Farbschluessel& Farbe;
    Symbole::Symbol Zeichen;
};
Stufe StufeVon(const InfoBar& leiste) {
    switch (leiste.Severity()) {
    case InfoBarSeverity::Success:
        return {Farben::Erfolg, Symbole::Haken()};
    case InfoBarSeverity::Warning:
        return {Farben::Warnung, Symbole::Warnung()};
    case InfoBarSeverity::Error:
        return {Farben::Kritisch, Symbole::Fehler()};
    default:
        return {Farben::Akzent, Symbole::Info()};
    }
}

/// The colour of the severity, as strong as asked for.
template <uint8_t Alpha>
Pinsel Toenung(const InfoBar& leiste) {
    const Pinsel pinsel = Suche(leiste, StufeVon(leiste).Farbe);
    const auto* farbe = Als<Media::SolidColorBrush>(pinsel.get());
    const auto [a, r, g, b] = farbe ? farbe->Color() : Media::Color{255, 128, 128, 128};
    return Neu<Media::SolidColorBrush>(Media::Color{Alpha, r, g, b});
}

/// The text, and its button beside it; or below it, where the text would be left too little room.
class Hinweiszeile final : public Layout::Panel {
    TERVAN_KLASSE(Hinweiszeile, Panel, u"Tervan.UI.Controls")

public:
    Hinweiszeile(Ref<UIElement> text, Ref<UIElement> knopf)
        : text_(std::move(text)), knopf_(std::move(knopf)) {}

protected:
    void Aufbau() override {
        Panel::Aufbau();
        FuegeHinzu(text_);
        FuegeHinzu(knopf_);
    }
    Size MeasureOverride(Size platz) override {
        knopf_->Measure({Unendlich, Unendlich});
        const Size knopf = knopf_->DesiredSize();
        neben_ = knopf.Width > 0 ? knopf.Width + 12 : 0;
        darunter_ = neben_ > platz.Width * 0.4;
        text_->Measure({darunter_ ? platz.Width : platz.Width - neben_, platz.Height});
        const Size text = text_->DesiredSize();
        if (darunter_)
            return {std::max(text.Width, knopf.Width), text.Height + 8 + knopf.Height};
        return {text.Width + neben_, std::max(text.Height, knopf.Height - 2 * Ueberstand)};
    }
    Size ArrangeOverride(Size endgueltig) override {
        const Size knopf = knopf_->DesiredSize();
        if (darunter_) {
            text_->Arrange({0, 0, endgueltig.Width, text_->DesiredSize().Height});
            knopf_->Arrange({0, endgueltig.Height - knopf.Height, knopf.Width, knopf.Height});
        } else {
            text_->Arrange({0, 0, std::max(0.0, endgueltig.Width - neben_), endgueltig.Height});
            knopf_->Arrange({endgueltig.Width - knopf.Width, -Ueberstand, knopf.Width, knopf.Height});
        }
        return endgueltig;
    }

private:
    static constexpr double Ueberstand = 6; // so that it stands in the middle of the first line
    const Ref<UIElement> text_, knopf_;
    double neben_ = 0; // what the button takes from the text
    bool darunter_ = false;
};

Ref<UIElement> Leiste(InfoBar&, VorlagenKontext& kontext) {
    auto symbol = kontext.Teil(u"PART_Symbol", PathIcon::Mit(nullptr, 16));
    symbol->SetVerticalAlignment(VerticalAlignment::Top);
    symbol->SetMargin({0, 2, 12, 0});
    kontext.Binde(*symbol, PathIcon::DataProperty,
                  [](const InfoBar& leiste) { return StufeVon(leiste).Zeichen; });
    kontext.Binde(*symbol, TextElement::ForegroundProperty, Toenung<255>);
    kontext.Binde(*symbol, Visual::VisibilityProperty,
                  [](const InfoBar& leiste) { return WennSichtbar(leiste.IsIconVisible()); });

    auto kreuz = Kreuz(kontext, 10);
    kreuz->SetMargin({8, -4, 0, -4});
    kontext.Binde(*kreuz, Visual::VisibilityProperty,
                  [](const InfoBar& leiste) { return WennSichtbar(leiste.IsClosable()); });

    auto aktion = kontext.Teil(u"PART_Aktion", Neu<ContentPresenter>());
    kontext.Binde(*aktion, ContentPresenter::ContentProperty,
                  [](const InfoBar& leiste) { return Ref<Objekt>(leiste.ActionButton()); });

    auto titel = Text(kontext, u"PART_Titel", [](const InfoBar& leiste) { return leiste.Title(); });
    titel->SetMargin({0, 0, 8, 0});
    TextElement::SetFontWeight(*titel, 600);
    kontext.Binde(*titel, Visual::VisibilityProperty,
                  [](const InfoBar& leiste) { return WennSichtbar(!leiste.Title().empty()); });
    auto zeile = Neu<Layout::WrapPanel>();
    zeile->FuegeHinzu(titel);
    zeile->FuegeHinzu(Text(kontext, u"PART_Text", [](const InfoBar& leiste) { return leiste.Message(); }));

    auto inhalt = Neu<ContentPresenter>();
    inhalt->SetMargin({0, 8, 0, 0});
    kontext.Binde(*inhalt, ContentPresenter::ContentProperty, ContentControl::ContentProperty);
    kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty,
                  ContentControl::ContentTemplateProperty);
    kontext.Binde(*inhalt, Visual::VisibilityProperty,
                  [](const InfoBar& leiste) { return WennSichtbar(leiste.HasContent()); });
    auto texte = Neu<StackPanel>();
    texte->FuegeHinzu(zeile);
    texte->FuegeHinzu(inhalt);

    auto teile = Neu<DockPanel>();
    for (const Ref<UIElement>& teil :
         std::initializer_list<Ref<UIElement>>{symbol, kreuz, Neu<Hinweiszeile>(texte, aktion)})
        teile->FuegeHinzu(teil);
    auto rahmen = kontext.Teil(u"PART_Rahmen", Neu<Border>());
    rahmen->SetPadding({16, 12, 12, 12});
    rahmen->SetBorderThickness({1, 1, 1, 1});
    rahmen->SetCornerRadius(Ecken(4));
    rahmen->SetChild(teile);
    kontext.Binde(*rahmen, Border::BackgroundProperty, Toenung<0x22>);
    kontext.Binde(*rahmen, Border::BorderBrushProperty, Toenung<0x66>);
    kontext.Binde(*rahmen, Visual::VisibilityProperty,
                  [](const InfoBar& leiste) { return WennSichtbar(leiste.IsOpen()); });
    return rahmen;
}

// Notifications -----------------------------------------------------------------------------------

const Mass<UI::CornerRadius> BenachrichtigungRadius{u"Theme.BenachrichtigungRadius", {8, 8, 8, 8}};
const Mass<UI::CornerRadius> SnackbarRadius{u"Theme.SnackbarRadius", {4, 4, 4, 4}};

/// Gives what lies over it this width where there is room; by a MinWidth, it would stick out of narrow panes.
Ref<UIElement> Mindestbreite(double breite) {
    auto platz = Neu<Border>();
    platz->SetWidth(breite);
    return platz;
}

Pinsel Kennfarbe(const NotificationCard& karte) {
    switch (karte.NotificationType()) {
    case NotificationType::Success:
        return Suche(karte, Farben::Erfolg);
    case NotificationType::Warning:
        return Suche(karte, Farben::Warnung);
    case NotificationType::Error:
        return Suche(karte, Farben::Kritisch);
    default:
        return Suche(karte, Farben::Akzent);
    }
}

Ref<UIElement> Benachrichtigung(NotificationCard&, VorlagenKontext& kontext) {
    auto streifen = Neu<Border>();
    streifen->SetWidth(4);
    streifen->SetMargin({0, 0, 12, 0});
    streifen->SetCornerRadius(Ecken(2));
    kontext.Binde(*streifen, Border::BackgroundProperty, Kennfarbe);

    auto titel = Text(kontext, u"PART_Titel", [](const NotificationCard& karte) { return karte.Title(); });
    TextElement::SetFontWeight(*titel, 600);
    auto text = Text(kontext, u"PART_Text", [](const NotificationCard& karte) { return karte.Message(); });
    text->SetMargin({0, 2, 0, 0});
    kontext.Binde(*text, TextElement::ForegroundProperty, Farben::TextSekundaer);
    kontext.Binde(*text, Visual::VisibilityProperty,
                  [](const NotificationCard& karte) { return WennSichtbar(!karte.Message().empty()); });
    auto texte = Neu<StackPanel>();
    texte->SetVerticalAlignment(VerticalAlignment::Center);
    texte->FuegeHinzu(titel);
    texte->FuegeHinzu(text);

    auto kreuz = Kreuz(kontext, 12);
    kreuz->SetMargin({8, -4, -6, 0});
    auto teile = Neu<DockPanel>();
    for (const Ref<UIElement>& teil : std::initializer_list<Ref<UIElement>>{streifen, kreuz, texte})
        teile->FuegeHinzu(teil);
    auto flaeche = Neu<Border>();
    flaeche->SetPadding({12, 12, 12, 12});
    flaeche->SetChild(teile);
    Flyout::GestalteFlaeche(*flaeche, kontext);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                  [](const Control& c) { return Suche(c, BenachrichtigungRadius); });

    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(Mindestbreite(240));
    wurzel->FuegeHinzu(flaeche);
    ZeigeFokus(kontext);
    return wurzel;
}

/// Its colours are those of the window, turned round.
Ref<UIElement> Snackleiste(Snackbar&, VorlagenKontext& kontext) {
    const auto schrift = [](const Control& c) { return Suche(c, Farben::FensterHintergrund); };
    auto aktion = kontext.Teil(u"PART_Aktion", Neu<Button>());
    aktion->SetStyle(FluentTextknopfstil());
    aktion->SetMargin({12, 0, -8, 0});
    TextElement::SetFontWeight(*aktion, 600);
    DockPanel::SetDock(*aktion, Dock::Right);
    kontext.Binde(*aktion, TextElement::ForegroundProperty, schrift);
    kontext.Binde(*aktion, ContentControl::ContentProperty,
                  [](const Snackbar& leiste) { return Verpacke(leiste.ActionText()); });
    kontext.Binde(*aktion, Visual::VisibilityProperty,
                  [](const Snackbar& leiste) { return WennSichtbar(!leiste.ActionText().empty()); });

    auto text = Text(kontext, u"PART_Text", [](const Snackbar& leiste) { return leiste.Message(); });
    text->SetVerticalAlignment(VerticalAlignment::Center);
    text->SetMargin({0, 6, 0, 6});
    auto teile = Neu<DockPanel>();
    teile->FuegeHinzu(aktion);
    teile->FuegeHinzu(text);
    auto flaeche = Neu<Border>();
    flaeche->SetPadding({16, 6, 16, 6});
    flaeche->SetChild(teile);
    kontext.Binde(*flaeche, TextElement::ForegroundProperty, schrift);
    kontext.Binde(*flaeche, Border::BackgroundProperty, Farben::TextPrimaer);
    kontext.Binde(*flaeche, Border::CornerRadiusProperty,
                  [](const Control& c) { return Suche(c, SnackbarRadius); });
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(Mindestbreite(288));
    wurzel->FuegeHinzu(flaeche);
    return wurzel;
}

} // namespace

Ref<Style> InfoBar::Aussehen() {
    return Stil<InfoBar>({{TemplateProperty, ControlTemplate::Fuer<InfoBar>(Leiste)}});
}

Ref<Style> NotificationCard::Aussehen() {
    return Stil<NotificationCard>({
        {TemplateProperty, ControlTemplate::Fuer<NotificationCard>(Benachrichtigung)},
        {CornerRadiusProperty, BenachrichtigungRadius},
    });
}

Ref<Style> Snackbar::Aussehen() {
    return Stil<Snackbar>({
        {TemplateProperty, ControlTemplate::Fuer<Snackbar>(Snackleiste)},
        {MaxWidthProperty, 568},
    });
}

} // namespace Tervan::UI::Controls
