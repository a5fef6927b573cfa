/*
 * Shows one page of a task dialog as a card and keeps what the user picks on it. SetSeite stores
 * the page, resets the state and renews the template; Vorlage then reads the page and stacks band,
 * content and foot in a grid, leaving out what is empty. Choices, check box and details take their
 * first state from the card's properties. Later clicks come back through class handlers, which
 * write Wahl, IstBestaetigt and ZeigtDetails. Progress is bound instead, so it can follow its
 * property without a new tree.
 */
#include "ui/controls/dialoge/Aufgabenkarte.h"

#include "ui/controls/dialoge/Dialogthema.h"
#include "ui/controls/dialoge/Kartenteile.h"
#include "ui/controls/knoepfe/RadioButton.h"
#include "ui/controls/regler/ProgressBar.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/Grid.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Aufgabenkarte, FortschrittProperty, .DefaultValue = Unbestimmt,
                 .Validate = IstLaengeOderUnbestimmt);
// -1 means that nothing is picked; the buttons write their place in the page's Wahlen here,
// counted from 0.
TERVAN_DEFINIERE(Aufgabenkarte, WahlProperty, .DefaultValue = -1);
TERVAN_DEFINIERE(Aufgabenkarte, IstBestaetigtProperty);
TERVAN_DEFINIERE(Aufgabenkarte, ZeigtDetailsProperty);

void Aufgabenkarte::RichteKlasseEin() {
    // Registered on the class, so parts that come and go with each template need no handlers of
    // their own. On and off share one handler, which reads the new state from the source.
    ToggleButton::CheckedEvent.RegisterClassHandler(Klasse(), &Aufgabenkarte::Umgeschaltet);
    ToggleButton::UncheckedEvent.RegisterClassHandler(Klasse(), &Aufgabenkarte::Umgeschaltet);
    Expander::ExpandedEvent.RegisterClassHandler(Klasse(), &Aufgabenkarte::Geklappt);
    Expander::CollapsedEvent.RegisterClassHandler(Klasse(), &Aufgabenkarte::Geklappt);
}

void Aufgabenkarte::SetSeite(Aufgabenseite seite) {
    PruefeZugriff();
    seite_ = std::move(seite);
    // Reset before the template is renewed: Wahlen, Fuss and Details read these values while they
    // build. A 2 left over from the old page would check the third choice of the new one, which
    // the user never picked.
    SetWahl(-1);
    SetIstBestaetigt(false);
    SetZeigtDetails(false);
    VorlageGeaendert();
}

Kartenzeichen Aufgabenkarte::Symbol(TaskDialogIcon symbol) {
    using namespace Kartenteile;
    switch (symbol) {
    case TaskDialogIcon::None:
        // There is no picture here, so Inhalt and Fussnote test for None before they place one;
        // colour and text are filled in all the same.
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
        // The shields of the header band end up here, SchildBlau among them. They take the colour
        // of the band's text because Kopfband puts them beside it.
        return {Symbole::Schild(), KopfbandText, Standardtext::Schild};
    }
}

// The template --------------------------------------------------------------------------------------

namespace {

using namespace Themes;
using Layout::Dock;
using Layout::DockPanel;
using Layout::StackPanel;

const Farbe KopfbandBlau{u"Theme.DialogKopfbandBlau", 0xFF0067C0, 0xFF005A9E};
const Farbe KopfbandGrau{u"Theme.DialogKopfbandGrau", 0xFF5E5E5E, 0xFF4A4A4A};
const Farbe KopfbandGelb{u"Theme.DialogKopfbandGelb", 0xFF9D5D00, 0xFF7A4A00};
const Farbe KopfbandRot{u"Theme.DialogKopfbandRot", 0xFFC42B1C, 0xFFA52214};
const Farbe KopfbandGruen{u"Theme.DialogKopfbandGruen", 0xFF0F7B0F, 0xFF107C10};

// Rests on the order of the enum: SchildBlau and every value after it gets a band. A new icon
// added behind it gets one too, blue unless Kopfbandfarbe has a case for it.
bool HatKopfband(const Aufgabenseite& seite) { return seite.Symbol >= TaskDialogIcon::SchildBlau; }

const Farbe& Kopfbandfarbe(TaskDialogIcon symbol) {
    switch (symbol) {
    case TaskDialogIcon::SchildGrau:
        return KopfbandGrau;
    case TaskDialogIcon::SchildGelb:
        return KopfbandGelb;
    case TaskDialogIcon::SchildRot:
        return KopfbandRot;
    case TaskDialogIcon::SchildGruen:
        return KopfbandGruen;
    default:
        return KopfbandBlau;
    }
}

Ref<StackPanel> Stapel(double abstand) {
    auto stapel = Neu<StackPanel>();
    stapel->SetSpacing(abstand);
    return stapel;
}

/// A sign and the text beside it.
Ref<Layout::Panel> Paar(const Ref<UIElement>& zeichen, const Ref<UIElement>& text) {
    DockPanel::SetDock(*zeichen, Dock::Left);
    auto paar = Neu<DockPanel>();
    paar->FuegeHinzu(zeichen);
    paar->FuegeHinzu(text);
    return paar;
}

Ref<SelectableTextBlock> Text(VorlagenKontext& kontext, std::u16string_view name,
                              const std::u16string& inhalt) {
    auto text = Kartenteile::Text(kontext, name);
    text->SetText(inhalt);
    return text;
}

// HatKopfband decides whether the band or the content places the heading, so one tree holds
// PART_Ueberschrift at most once.
Ref<SelectableTextBlock> Ueberschrift(VorlagenKontext& kontext, const Aufgabenseite& seite) {
    auto text = Text(kontext, u"PART_Ueberschrift", seite.Ueberschrift);
    TextElement::SetFontSize(*text, 20);
    TextElement::SetFontWeight(*text, 600);
    return text;
}

Ref<UIElement> Kopfband(VorlagenKontext& kontext, const Aufgabenseite& seite) {
    auto symbol = Kartenteile::Bild(kontext, u"PART_Kopfsymbol", Aufgabenkarte::Symbol(seite.Symbol), 28);
    symbol->SetVerticalAlignment(VerticalAlignment::Center);
    symbol->SetMargin({0, 0, 12, 0});
    auto text = Ueberschrift(kontext, seite);
    text->SetVerticalAlignment(VerticalAlignment::Center);
    kontext.Binde(*text, TextElement::ForegroundProperty, Kartenteile::KopfbandText);

    auto band = kontext.Teil(u"PART_Kopfband", Neu<Border>());
    band->SetChild(Paar(symbol, text));
    // Captures the address of a colour that lives as long as the program, not the page, so the
    // binding doesn't depend on seite after SetSeite replaces it.
    kontext.Binde(*band, Border::BackgroundProperty,
                  [farbe = &Kopfbandfarbe(seite.Symbol)](const Control& c) { return Suche(c, *farbe); });
    kontext.Binde(*band, Border::PaddingProperty, [](const Control& c) {
        const Thickness rand = Suche(c, Dialogthema::DialogAbstand);
        return Thickness{rand.Left, rand.Top / 2, rand.Right, rand.Top / 2};
    });
    return band;
}

// Details ---------------------------------------------------------------------------------------

/// An arrow and a text, without a card around them.
Ref<UIElement> Detailsschalter(Expander&, VorlagenKontext& kontext) {
    auto pfeil = Neu<FluentGlyphe>();
    pfeil->SetWidth(12);
    pfeil->SetHeight(12);
    kontext.Binde(*pfeil, FluentGlyphe::FormProperty, [](const Expander& e) {
        return e.IsExpanded() ? GlyphenForm::PfeilOben : GlyphenForm::PfeilUnten;
    });
    kontext.Binde(*pfeil, FluentGlyphe::FuellungProperty, TextElement::ForegroundProperty);
    auto teile = Stapel(8);
    teile->SetOrientation(Layout::Orientation::Horizontal);
    teile->FuegeHinzu(pfeil);
    // Just the header is placed here. The text that opens isn't in this template but in
    // DetailsAnsicht, where Details fills it.
    teile->FuegeHinzu(HeaderedContentControl::Kopfdarsteller(kontext));
    auto zeile = kontext.Teil(u"PART_Kopfzeile", Neu<Border>());
    zeile->SetPadding({0, 4, 0, 4});
    zeile->SetBackground(Durchsichtig);
    zeile->SetChild(teile);
    auto wurzel = Neu<Layout::Panel>();
    wurzel->FuegeHinzu(zeile);
    ZeigeFokus(kontext);
    return wurzel;
}

// Called from Inhalt or from Fuss, never from both for one page, as they test DetailsImFuss the
// opposite way. All these switches share one template, and ZeigtDetails brings back the open state
// when the tree is built anew.
Ref<UIElement> Details(const Aufgabenkarte& karte) {
    static const auto vorlage = ControlTemplate::Fuer<Expander>(Detailsschalter);
    auto details = Neu<DetailsAnsicht>();
    details->Text->SetText(karte.Seite().Details);
    details->Schalter->SetTemplate(vorlage);
    details->Schalter->SetHorizontalAlignment(HorizontalAlignment::Left);
    details->Schalter->SetIsExpanded(karte.ZeigtDetails());
    return details;
}

// The content --------------------------------------------------------------------------------------

/// A choice that knows its place among the others.
class Wahlknopf final : public RadioButton {
    TERVAN_KLASSE(Wahlknopf, RadioButton, u"Tervan.UI.Controls")

public:
    explicit Wahlknopf(int32_t stelle) : Stelle(stelle) {}
    const int32_t Stelle;
};

Ref<UIElement> Wahlen(const Aufgabenkarte& karte) {
    auto wahlen = Stapel(4);
    for (const std::u16string& text : karte.Seite().Wahlen) {
        // The count before adding is the place: 0 for the first button, 1 for the second. With
        // Wahl at -1 none matches, so none is checked.
        auto wahl = Neu<Wahlknopf>(int32_t(wahlen->Children.Count()));
        wahl->SetContent(text);
        wahl->SetIsChecked(wahl->Stelle == karte.Wahl());
        wahlen->FuegeHinzu(wahl);
    }
    return wahlen;
}

Ref<UIElement> Fortschritt(VorlagenKontext& kontext) {
    auto balken = kontext.Teil(u"PART_Fortschritt", Neu<ProgressBar>());
    balken->SetMargin({0, 4, 0, 4});
    kontext.Binde(*balken, ProgressBar::IsIndeterminateProperty,
                  [](const Aufgabenkarte& karte) { return !IstEndlich(karte.Fortschritt()); });
    // The value has to stay a number while the progress is unknown, so anything not finite becomes
    // 0 and the bar turns indeterminate. A Fortschritt of 40 gives the value 40 and a determinate
    // bar.
    kontext.Binde(*balken, RangeBase::ValueProperty, [](const Aufgabenkarte& karte) {
        return IstEndlich(karte.Fortschritt()) ? karte.Fortschritt() : 0;
    });
    return balken;
}

Ref<UIElement> Inhalt(const Aufgabenkarte& karte, VorlagenKontext& kontext) {
    const Aufgabenseite& seite = karte.Seite();
    // The order of the tests below is the order on the card. Empty texts and lists add no child,
    // so the stack leaves no gap of 12 for them.
    auto teile = Stapel(12);
    if (!HatKopfband(seite) && !seite.Ueberschrift.empty())
        teile->FuegeHinzu(Ueberschrift(kontext, seite));
    if (!seite.Text.empty())
        teile->FuegeHinzu(Text(kontext, u"PART_Text", seite.Text));
    if (!seite.Details.empty() && !seite.DetailsImFuss)
        teile->FuegeHinzu(Details(karte));
    if (seite.MitFortschritt)
        teile->FuegeHinzu(Fortschritt(kontext));
    if (!seite.Wahlen.empty())
        teile->FuegeHinzu(Wahlen(karte));
    if (!seite.Antworten.empty())
        teile->FuegeHinzu(Kartenteile::Antwortreihe(kontext, seite.Antworten));

    auto meldung = Neu<Meldungsinhalt>();
    // A page with a band already has its symbol up there, so it isn't repeated beside the text.
    if (!HatKopfband(seite) && seite.Symbol != TaskDialogIcon::None)
        meldung->FuegeHinzu(
            Kartenteile::Bild(kontext, u"PART_Symbol", Aufgabenkarte::Symbol(seite.Symbol), 32));
    meldung->FuegeHinzu(teile);
    return Kartenteile::Inhalt(kontext, Kartenteile::Rollend(meldung));
}

// The foot -----------------------------------------------------------------------------------------

Ref<UIElement> Fussnote(VorlagenKontext& kontext, const Aufgabenseite& seite) {
    auto text = Text(kontext, u"PART_Fusszeile", seite.Fusszeile);
    TextElement::SetFontSize(*text, 12);
    kontext.Binde(*text, TextElement::ForegroundProperty, Farben::TextSekundaer);
    if (seite.Fusssymbol == TaskDialogIcon::None)
        return text;
    auto symbol = Kartenteile::Bild(kontext, u"PART_Fusssymbol", Aufgabenkarte::Symbol(seite.Fusssymbol), 16);
    symbol->SetMargin({0, 1, 8, 0});
    auto note = Paar(symbol, text);
    note->SetMargin({0, 4, 0, 0});
    return note;
}

/// Null when nothing stands there.
Ref<UIElement> Fuss(const Aufgabenkarte& karte, VorlagenKontext& kontext) {
    const Aufgabenseite& seite = karte.Seite();
    auto teile = Stapel(8);
    if (!seite.Bestaetigung.empty()) {
        auto haken = kontext.Teil(u"PART_Bestaetigung", Neu<CheckBox>());
        haken->SetContent(seite.Bestaetigung);
        haken->SetIsChecked(karte.IstBestaetigt());
        teile->FuegeHinzu(haken);
    }
    if (!seite.Details.empty() && seite.DetailsImFuss)
        teile->FuegeHinzu(Details(karte));
    if (!seite.Fusszeile.empty())
        teile->FuegeHinzu(Fussnote(kontext, seite));
    // Null tells Vorlage to leave the row out, so no empty foot stands under the content.
    return teile->Children.Count() > 0 ? Kartenteile::Fuss(kontext, teile) : nullptr;
}

Ref<UIElement> Vorlage(Aufgabenkarte& karte, VorlagenKontext& kontext) {
    auto teile = Neu<Layout::Grid>(); // in the order in which Tab goes through them
    // The row number is the count before the row is added, so the rows close up: the content is in
    // row 0 without a band and in row 1 with one.
    auto nimm = [&](const Ref<UIElement>& teil, const Layout::GridLength& hoehe) {
        auto zeile = Neu<Layout::RowDefinition>();
        zeile->SetHeight(hoehe);
        Layout::Grid::SetRow(*teil, int32_t(teile->RowDefinitions.Count()));
        teile->RowDefinitions.Add(zeile);
        teile->FuegeHinzu(teil);
    };
    if (HatKopfband(karte.Seite()))
        nimm(Kopfband(kontext, karte.Seite()), Layout::GridLength::Auto());
    // The one Star row takes the height that band and foot leave over, while those two are sized
    // by what they hold.
    nimm(Inhalt(karte, kontext), Layout::GridLength::Star());
    if (const auto fuss = Fuss(karte, kontext))
        nimm(fuss, Layout::GridLength::Auto());
    return Kartenteile::Karte(kontext, teile);
}

} // namespace

ControlTemplate* Aufgabenkarte::StandardVorlage() const {
    // The template is shared, but Vorlage runs for the card it is given and reads its page at that
    // moment. That is why a new page needs VorlageGeaendert.
    static const auto vorlage = ControlTemplate::Fuer<Aufgabenkarte>(Vorlage);
    return vorlage.get();
}

// What the user does -----------------------------------------------------------------------------------

void Aufgabenkarte::Umgeschaltet(RoutedEventArgs& e) {
    auto* schalter = Als<ToggleButton>(e.Source);
    if (!schalter)
        return;
    const bool an = schalter->IsChecked() == true;
    if (auto* wahl = Als<Wahlknopf>(schalter)) {
        // Going from choice 0 to choice 2 also reports that 0 went off. Just the button that went
        // on may write, or the order of the two events would decide the result.
        if (an)
            SetWahl(wahl->Stelle);
    } else if (schalter == GetTemplateChild<CheckBox>(u"PART_Bestaetigung")) {
        // The source is compared with the named part itself, so other toggle buttons inside the
        // card change nothing.
        SetIstBestaetigt(an);
    }
}

void Aufgabenkarte::Geklappt(RoutedEventArgs& e) {
    // Kept on the card, from where Details takes it at the next build.
    if (auto* schalter = Als<Expander>(e.Source))
        SetZeigtDetails(schalter->IsExpanded());
}

} // namespace Tervan::UI::Controls
