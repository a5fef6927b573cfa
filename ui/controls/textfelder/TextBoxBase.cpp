#include "ui/controls/textfelder/TextBoxBase.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/textfelder/TextAnsicht.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Tabsprung.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/core/stil/Theme.h"
#include "ui/layout/Grid.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Layout::ScrollBarVisibility;
using Layout::ScrollViewer;
using Media::TextAusrichtung;

TERVAN_DEFINIERE(TextBoxBase, PlatzhalterSichtbarPropertyKey);
TERVAN_DEFINIERE(TextBoxBase, IsReadOnlyProperty, .Changed = &TextBoxBase::SchreibschutzGeaendert);
TERVAN_DEFINIERE(
    TextBoxBase, MaxLengthProperty, .Changed = &TextBoxBase::GrenzenGeaendert,
    .Validate = [](int32_t n) { return n >= 0 && n <= TextPuffer::HoechsteLaenge; });
TERVAN_DEFINIERE(
    TextBoxBase, UndoLimitProperty, .DefaultValue = 100, .Changed = &TextBoxBase::GrenzenGeaendert,
    .Validate = [](int32_t n) { return n >= 0 && n <= 10'000; });
TERVAN_DEFINIERE(TextBoxBase, AcceptsReturnProperty, .Changed = &TextBoxBase::UmbruchGeaendert);
TERVAN_DEFINIERE(TextBoxBase, AcceptsTabProperty);
TERVAN_DEFINIERE(TextBoxBase, TextWrappingProperty, .Changed = &TextBoxBase::UmbruchGeaendert,
                 .Validate = IstMitglied<Controls::TextWrapping>);
TERVAN_DEFINIERE(
    TextBoxBase, TextAlignmentProperty, .DefaultValue = TextAusrichtung::Anfang,
    .Changed = &TextBoxBase::AnsichtGeaendert,
    .Validate = [](TextAusrichtung a) { return a < TextAusrichtung::Blocksatz; });
TERVAN_DEFINIERE(TextBoxBase, PlaceholderTextProperty, .Changed = &TextBoxBase::PruefePlatzhalter);
TERVAN_DEFINIERE(TextBoxBase, SelectionBrushProperty, .Changed = &TextBoxBase::ZeichnungGeaendert);
TERVAN_DEFINIERE(TextBoxBase, CaretBrushProperty, .Changed = &TextBoxBase::ZeichnungGeaendert);
TERVAN_DEFINIERE(
    TextBoxBase, CaretBlinkzeitProperty, .DefaultValue = 530, .Changed = &TextBoxBase::Belebe,
    .Validate = [](int32_t ms) { return ms >= 0 && ms <= 10'000; });
TERVAN_DEFINIERE(TextBoxBase, TastaturProperty, .Changed = &TextBoxBase::MeldeTexteingabe,
                 .Validate = IstMitglied<Eingabe::Tastaturart>);
TERVAN_DEFINIERE(TextBoxBase, EingabeaktionProperty, .Changed = &TextBoxBase::MeldeTexteingabe,
                 .Validate = IstMitglied<Eingabe::Eingabeaktion>);
const RoutedEvent<RoutedEventArgs> TextBoxBase::TextChangedEvent{Klasse(), u"TextChanged",
                                                                 RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> TextBoxBase::SelectionChangedEvent{Klasse(), u"SelectionChanged",
                                                                      RoutingStrategy::Bubble};
const RoutedEvent<EingabeaktionEventArgs> TextBoxBase::EingabeaktionAusgeloestEvent{
    Klasse(), u"EingabeaktionAusgeloest", RoutingStrategy::Bubble};

/// Where Tab types, it leads out with Ctrl, unless somebody around the field has another use for that.
static void GeheHinaus(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    using enum Eingabe::ModifierKeys;
    const auto* feld = Als<TextBoxBase>(e.Source);
    const bool zurueck = e.Modifikatoren == (Control | Shift);
    if (e.Key != Eingabe::Key::Tab || !feld || !feld->AcceptsTab() ||
        (e.Modifikatoren != Control && !zurueck))
        return;
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(fenster))
        e.Handled = eingabe->BewegeFokus(zurueck, true);
}

void TextBoxBase::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &TextBoxBase::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &TextBoxBase::BeiText);
    TextCompositionEvent.RegisterClassHandler(Klasse(), &TextBoxBase::BeiKomposition);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TextBoxBase::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &TextBoxBase::Bewegt);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &TextBoxBase::Rad);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &TextBoxBase::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &TextBoxBase::FangVerloren);
    GotFocusEvent.RegisterClassHandler(Klasse(), &TextBoxBase::BeiFokus);
    LostFocusEvent.RegisterClassHandler(Klasse(), &TextBoxBase::BeiFokus);
    KeyDownEvent.RegisterClassHandler(Fensterwurzel::Klasse(), GeheHinaus);
}

void TextBoxBase::Aufbau() {
    ansicht_ = Neu<TextAnsicht>(*this);
    puffer_.Geaendert = {this, &TextBoxBase::PufferGeaendert};
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Eingabefeld);
    GrenzenGeaendert();
}

TextBoxBase::~TextBoxBase() {
    if (ansicht_)
        ansicht_->Trenne();
}

// Look ------------------------------------------------------------------------------------------

ControlTemplate* TextBoxBase::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<TextBoxBase>([](TextBoxBase&, VorlagenKontext& kontext) {
            auto traeger = kontext.Teil(u"PART_ContentHost", Neu<ScrollViewer>());
            kontext.Binde(*traeger, MarginProperty, PaddingProperty);
            auto rahmen = Border::Fuer(kontext);
            rahmen->SetChild(traeger);
            return rahmen;
        });
    return vorlage.get();
}

Ref<TextBlock> TextBoxBase::Platzhalter(VorlagenKontext& kontext) {
    auto text = kontext.Teil(u"PART_Platzhalter", Neu<TextBlock>());
    text->SetIsHitTestVisible(false);
    text->SetTextTrimming(TextTrimming::CharacterEllipsis);
    kontext.Binde(*text, TextBlock::TextProperty, PlaceholderTextProperty);
    kontext.Binde(*text, TextElement::ForegroundProperty, [](const TextBoxBase& feld) {
        return feld.Farbe(nullptr, feld.IsEnabled() ? Platzhalterfarbe : UI::Theme::TextfarbeAus, nullptr);
    });
    return text;
}

Ref<ControlTemplate> TextBoxBase::PlatzhalterVorlage() {
    static const auto vorlage =
        ControlTemplate::Fuer<TextBoxBase>([](TextBoxBase&, VorlagenKontext& kontext) {
            auto platzhalter = Platzhalter(kontext);
            platzhalter->SetVerticalAlignment(UI::VerticalAlignment::Center);
            kontext.Binde(*platzhalter, VisibilityProperty, [](const TextBoxBase& feld) {
                return feld.PlatzhalterSichtbar() ? UI::Visibility::Visible : UI::Visibility::Collapsed;
            });
            auto traeger = kontext.Teil(u"PART_ContentHost", Neu<ScrollViewer>());
            traeger->SetVerticalAlignment(UI::VerticalAlignment::Center);
            auto wurzel = Neu<Layout::Grid>();
            wurzel->FuegeHinzu(platzhalter);
            wurzel->FuegeHinzu(traeger);
            return wurzel;
        });
    return vorlage;
}

void TextBoxBase::OnApplyTemplate() {
    if (auto* frueherer = Als<ScrollViewer>(ansicht_->VisualParent()))
        frueherer->SetContent(nullptr);
    traeger_ = GetTemplateChild<ScrollViewer>(u"PART_ContentHost", true);
    if (traeger_)
        traeger_->SetContent(ansicht_);
    UmbruchGeaendert();
}

void TextBoxBase::UmbruchGeaendert() {
    ansicht_->InvalidateMeasure();
    ansicht_->InvalidateVisual();
    if (!traeger_)
        return;
    const bool bricht = TextWrapping() == TextWrapping::Wrap;
    traeger_->SetHorizontalScrollBarVisibility(bricht ? ScrollBarVisibility::Disabled
                                                      : ScrollBarVisibility::Hidden);
    traeger_->SetVerticalScrollBarVisibility(IstMehrzeilig() ? ScrollBarVisibility::Auto
                                                             : ScrollBarVisibility::Disabled);
}

void TextBoxBase::AnsichtGeaendert() { ansicht_->Verwirf(); }
void TextBoxBase::ZeichnungGeaendert() { ansicht_->InvalidateVisual(); }

Ref<Media::Brush> TextBoxBase::Farbe(Media::Brush* eigene,
                                     const RessourcenSchluessel<Ref<Media::Brush>>& schluessel,
                                     const Ref<Media::Brush>& ersatz) const {
    if (eigene)
        return eigene;
    auto gefunden = TryFindResource(schluessel).value_or(nullptr);
    return gefunden ? gefunden : ersatz;
}

UI::Eingabe::Cursor* TextBoxBase::StandardCursor() const {
    return &Eingabe::Cursor::Von(Eingabe::CursorArt::IBeam);
}

void TextBoxBase::PruefePlatzhalter() {
    SetPlatzhalterSichtbar(!PlaceholderText().empty() && puffer_.Laenge() == 0 && !komposition_.Laeuft());
}

// Changes ---------------------------------------------------------------------------------------

void TextBoxBase::GrenzenGeaendert() {
    puffer_.SetMaxLength(MaxLength());
    puffer_.SetRueckgaengigGrenze(ProtokollErlaubt() ? UndoLimit() : 0);
}

void TextBoxBase::SchreibschutzGeaendert() {
    UebernimmKomposition();
    puffer_.BeendeLauf();
    MeldeTexteingabe();
    auto zustand = Automation().Zustand();
    using Automation::AutomationZustand;
    Automation().SetZustand(IsReadOnly() ? zustand | AutomationZustand::Schreibgeschuetzt
                                         : zustand & ~AutomationZustand::Schreibgeschuetzt);
}

void TextBoxBase::PufferGeaendert(int32_t von, int32_t alteLaenge, int32_t neueLaenge) {
    ansicht_->TextGeaendert(von, alteLaenge, neueLaenge);
}

/// Runs a step on the buffer and tells what has become of the text and the selection.
bool TextBoxBase::Melde(const std::function<bool()>& schritt) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    const int64_t version = puffer_.Version();
    const int32_t anker = puffer_.Anker(), caret = puffer_.Caret();
    const bool getan = schritt();
    const bool neuerText = puffer_.Version() != version;
    const bool neueAuswahl = puffer_.Anker() != anker || puffer_.Caret() != caret;
    if (neuerText) {
        spalte_ = std::nullopt;
        PruefePlatzhalter();
        Solange(meldet_, [&] {
            OnTextGeaendert();
            RoutedEventArgs e(TextChangedEvent);
            RaiseEvent(e);
        });
    }
    if (neuerText || neueAuswahl) {
        ansicht_->InvalidateVisual();
        Belebe();
    }
    if (neueAuswahl) {
        RoutedEventArgs e(SelectionChangedEvent);
        RaiseEvent(e);
    }
    return getan;
}

bool TextBoxBase::Ersetze(std::u16string_view text, AenderungsArt art, Textaenderungsart anlass) {
    UebernimmKomposition();
    return PruefeAenderung({anlass, {puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()}, text}) &&
           Melde([&] { return puffer_.Ersetze(text, art); });
}

void TextBoxBase::Loesche(bool rueckwaerts, bool wort) {
    UebernimmKomposition();
    Textbereich bereich{puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()};
    const bool auswahl = puffer_.HatAuswahl();
    if (!auswahl)
        (rueckwaerts ? bereich.Anfang : bereich.Ende) = Daneben(rueckwaerts, wort);
    const auto art =
        rueckwaerts ? Textaenderungsart::LoeschenRueckwaerts : Textaenderungsart::LoeschenVorwaerts;
    if (!PruefeAenderung({art, bereich, {}, wort}))
        return;
    Melde([&] {
        if (auswahl || !wort || WortgrenzenErlaubt())
            return rueckwaerts ? puffer_.LoescheRueckwaerts(wort) : puffer_.LoescheVorwaerts(wort);
        puffer_.Waehle(bereich.Anfang, bereich.Ende);
        return puffer_.Ersetze({}, AenderungsArt::Loeschen);
    });
}

void TextBoxBase::SetzeTextVonAussen(std::u16string_view text) {
    VerwirfKomposition();
    Melde([&] {
        puffer_.SetzeText(puffer_.Passend(text, puffer_.Laenge()));
        return true;
    });
}

void TextBoxBase::SetzeAnzeige(std::u16string_view text, int32_t caret) {
    VerwirfKomposition();
    Melde([&] {
        if (puffer_.Text() != text)
            puffer_.SetzeText(text);
        puffer_.Waehle(caret, caret);
        return true;
    });
}

bool TextBoxBase::PruefeWert(std::u16string_view text) {
    PruefeZugriff();
    if (puffer_.Passend(text, puffer_.Laenge()).size() < text.size())
        throw InvalidOperationException(u"Wert setzen ist nicht möglich: " +
                                        Standardtexte::Text(Standardtext::EingabeZuLang));
    return PruefeAenderung({Textaenderungsart::Wert, {0, puffer_.Laenge()}, text});
}

bool TextBoxBase::Undo() {
    if (IsReadOnly())
        return false;
    UebernimmKomposition();
    const Textbereich auswahl{puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()};
    return PruefeAenderung({Textaenderungsart::Rueckgaengig, auswahl, {}}) &&
           Melde([&] { return puffer_.Rueckgaengig(); });
}

bool TextBoxBase::Redo() {
    if (IsReadOnly())
        return false;
    UebernimmKomposition();
    const Textbereich auswahl{puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()};
    return PruefeAenderung({Textaenderungsart::Wiederholen, auswahl, {}}) &&
           Melde([&] { return puffer_.Wiederholen(); });
}

// Clipboard ---------------------------------------------------------------------------------------

std::u16string TextBoxBase::KopierText(int32_t von, int32_t bis) const {
    Zeichenfeld ablage;
    return std::u16string(puffer_.Teil(von, bis, ablage));
}

bool TextBoxBase::Copy() {
    PruefeZugriff();
    auto* eingabe = EingabeVerwaltung::Von(*this);
    return KopierenErlaubt() && puffer_.HatAuswahl() && eingabe && eingabe->Zwischenablage &&
           eingabe->Zwischenablage->SchreibeText(KopierText(puffer_.AuswahlAnfang(), puffer_.AuswahlEnde()));
}

bool TextBoxBase::Cut() {
    return !IsReadOnly() && Copy() && Ersetze({}, AenderungsArt::Ersetzen, Textaenderungsart::Ausschneiden);
}

bool TextBoxBase::Paste() {
    PruefeZugriff();
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (IsReadOnly() || !eingabe || !eingabe->Zwischenablage)
        return false;
    auto text = eingabe->Zwischenablage->LeseText();
    if (!text)
        return false;
    std::u16string_view neu = *text;
    if (!AcceptsReturn())
        neu = neu.substr(0, neu.find_first_of(u"\r\n"));
    const bool getan = !neu.empty() && Ersetze(neu, AenderungsArt::Ersetzen, Textaenderungsart::Einfuegen);
    Wische(*text);
    return getan;
}

// Selection ---------------------------------------------------------------------------------------

void TextBoxBase::Waehle(int32_t anker, int32_t caret) {
    UebernimmKomposition();
    Melde([&] {
        puffer_.Waehle(anker, caret);
        return true;
    });
}

void TextBoxBase::Select(int32_t anfang, int32_t laenge) {
    spalte_ = std::nullopt;
    const int64_t ende = int64_t(std::max(anfang, 0)) + std::max(laenge, 0);
    Waehle(anfang, int32_t(std::min<int64_t>(ende, TextPuffer::HoechsteLaenge)));
}

void TextBoxBase::SelectAll() {
    spalte_ = std::nullopt;
    Waehle(0, puffer_.Laenge());
}

// The caret ---------------------------------------------------------------------------------------

void TextBoxBase::BeiFokus(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    if (!IsFocused()) {
        zeiger_.Lasse();
        UebernimmKomposition();
    }
    if (IsFocused() && !IstMehrzeilig() && Eingabe::IstTabsprung())
        SelectAll(); // whoever goes from field to field replaces what stands there
    ansicht_->InvalidateVisual();
    Belebe();
    MeldeTexteingabe();
}

/// Something has happened where the caret stands.
void TextBoxBase::Belebe() {
    blinktSeit_ = std::nullopt;
    caretZeigen_ = IsFocused();
    InvalidateArrange();
    ansicht_->InvalidateArrange(); // it places the caret
    ansicht_->ZeigeCaret(IsFocused() && !puffer_.HatAuswahl());
    if (auto* eingabe = IsFocused() ? EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->MeldeAnimation(*this);
}

/// The caret blinks for a while after each change and then stays.
bool TextBoxBase::Takt(int64_t zeit) {
    constexpr int64_t dauer = 5'000;
    if (!blinktSeit_)
        blinktSeit_ = zeit;
    const int64_t t = zeit - *blinktSeit_;
    const bool sichtbar = IsFocused() && !puffer_.HatAuswahl();
    const bool blinkt = sichtbar && CaretBlinkzeit() > 0 && t < dauer;
    ansicht_->ZeigeCaret(sichtbar && (!blinkt || t / CaretBlinkzeit() % 2 == 0));
    if (auto* eingabe = blinkt ? EingabeVerwaltung::Von(*this) : nullptr)
        eingabe->LasseRuhen(*this, zeit + CaretBlinkzeit() - t % CaretBlinkzeit());
    return blinkt;
}

Size TextBoxBase::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    if (traeger_ && std::exchange(caretZeigen_, false)) {
        traeger_->ScrollIntoView(ansicht_->CaretBei(puffer_.Caret()));
        auto* fenster = seiteFolgt_ && IstMehrzeilig() ? Fensterwurzel::Von(*this) : nullptr;
        if (fenster) // only then everything has its place
            fenster->NachLayout += {this, &TextBoxBase::ZeigeAufSeite};
        seiteFolgt_ = false;
    }
    MeldeTexteingabe();
    return groesse;
}

/// The field may be taller than what is seen of its page.
void TextBoxBase::ZeigeAufSeite() {
    if (auto* fenster = Fensterwurzel::Von(*this))
        fenster->NachLayout -= {this, &TextBoxBase::ZeigeAufSeite};
    if (!traeger_ || !IsFocused())
        return;
    const Rect caret = ansicht_->CaretBei(puffer_.Caret());
    const Point oben = traeger_->Offset();
    traeger_->BringIntoView({caret.X - oben.X, caret.Y - oben.Y, caret.Width, caret.Height});
}

/// From the place in the text to that in the field.
Rect TextBoxBase::ImFeld(Rect ort) const {
    const auto zuFeld = LokalZuWurzel().TryInvert();
    if (!zuFeld)
        return {};
    ort.X -= ansicht_->Offset().X;
    ort.Y -= ansicht_->Offset().Y;
    return Transformiere(ort, ansicht_->LokalZuWurzel() * *zuFeld);
}

Textbereich TextBoxBase::SichtzeileBei(int32_t ort) const {
    const Feldsatz* satz = ansicht_->Satz();
    if (!satz)
        return {puffer_.ZeilenAnfang(ort), puffer_.ZeilenEnde(ort)};
    return satz->ZeileVon(std::clamp(ort, 0, puffer_.Laenge()));
}

Rect TextBoxBase::ZeichenRechteck(int32_t index) const {
    if (puffer_.Laenge() == 0)
        return {};
    index = std::clamp(index, 0, puffer_.Laenge() - 1);
    const Rect a = ansicht_->CaretBei(index), b = ansicht_->CaretBei(index + 1);
    if (a.Height == 0)
        return {};
    const bool nebeneinander = a.Y == b.Y;
    const double links = nebeneinander ? std::min(a.X, b.X) : a.X;
    const double breite = nebeneinander ? std::abs(b.X - a.X) : a.Width;
    return ImFeld({links, a.Y, std::max(1.0, breite), a.Height});
}

} // namespace Tervan::UI::Controls
