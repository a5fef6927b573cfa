#include "ui/editor/CodeSuchleiste.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Schwebeleiste.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::WrapPanel;

namespace {

constexpr double Feldbreite = 180;

/// In a narrow editor, it takes more than one.
Ref<WrapPanel> Zeile(std::initializer_list<Ref<UIElement>> elemente) {
    auto zeile = Neu<WrapPanel>();
    for (auto& e : elemente)
        zeile->FuegeHinzu(e);
    return zeile;
}

Ref<TextBox> Feld(Standardtext name) {
    auto feld = Neu<TextBox>();
    feld->SetWidth(Feldbreite);
    feld->Automation().SetName(Standardtexte::Text(name));
    return feld;
}

/// The expression that finds just this text.
std::u16string AlsAusdruck(std::u16string_view text) {
    std::u16string muster;
    for (const char16_t z : text) {
        if (std::u16string_view(u"\\^$.|?*+()[]{}").find(z) != std::u16string_view::npos)
            muster += u'\\';
        muster += z;
    }
    return muster;
}

} // namespace

CodeEditor* CodeSuchleiste::Editor() const { return Naechstes<CodeEditor>(); }

Ref<ToggleButton> CodeSuchleiste::Schalter(std::u16string_view zeichen, Standardtext name) {
    auto schalter = Neu<ToggleButton>();
    schalter->SetContent(zeichen);
    schalter->SetMargin({2, 0, 0, 0});
    schalter->SetPadding({5, 2, 5, 2});
    schalter->SetMinWidth(0);
    schalter->Automation().SetName(Standardtexte::Text(name));
    const auto zurueck = [this](UIElement&, Eingabe::PointerEventArgs&) { letztes_->Focus(); };
    schalter->AddHandler(PointerReleasedEvent, zurueck, true); // who switches by mouse goes on typing
    return schalter;
}

void CodeSuchleiste::Aufbau() {
    Control::Aufbau();
    auto text = [](Standardtext t) { return Standardtexte::Text(t); };
    suchfeld_ = Feld(Standardtext::Suchen);
    ersatzfeld_ = Feld(Standardtext::Ersetzen);
    letztes_ = suchfeld_;
    stand_ = Neu<TextBlock>();
    stand_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    stand_->SetMargin({6, 0, 6, 0});
    stand_->SetMinWidth(70);
    grossKlein_ = Schalter(u"Aa", Standardtext::GrossKleinBeachten);
    ganzesWort_ = Schalter(u"ab", Standardtext::GanzesWort);
    regex_ = Schalter(u".*", Standardtext::RegulaererAusdruck);
    inAuswahl_ = Schalter(u"[ ]", Standardtext::NurInAuswahl);

    auto knopf = [&](Symbole::Symbol symbol, Standardtext name, auto tut) {
        auto neu = Neu<DockSymbolKnopf>(symbol, text(name));
        neu->AddHandler(ButtonBase::ClickEvent, [this, tut](UIElement&, RoutedEventArgs&) { tut(*this); });
        return neu;
    };
    auto textknopf = [&](Standardtext name, auto tut) {
        auto neu = Neu<Button>();
        neu->SetContent(text(name));
        neu->SetMargin({6, 0, 0, 0});
        neu->AddHandler(ButtonBase::ClickEvent, [this, tut](UIElement&, RoutedEventArgs&) { tut(*this); });
        return neu;
    };
    auto schliesse = [](CodeSuchleiste& l) {
        if (auto* editor = l.Editor())
            editor->CloseFindBar();
    };
    zeilen_ = Neu<Layout::StackPanel>();
    zeilen_->FuegeHinzu(Zeile(
        {suchfeld_, stand_,
         knopf(Symbole::ChevronOben(), Standardtext::VorigerTreffer, [](auto& l) { l.Wandere(true); }),
         knopf(Symbole::ChevronUnten(), Standardtext::NaechsterTreffer, [](auto& l) { l.Wandere(false); }),
         grossKlein_, ganzesWort_, regex_, inAuswahl_,
         knopf(Symbole::Schliessen(), Standardtext::Schliessen, schliesse)}));
    ersatzzeile_ =
        Zeile({ersatzfeld_, textknopf(Standardtext::Ersetzen, [](auto& l) { l.ErsetzeNaechsten(); }),
               textknopf(Standardtext::AlleErsetzen, [](auto& l) { l.ErsetzeAlle(); })});
    ersatzzeile_->SetMargin({0, 4, 0, 0});
    ersatzzeile_->SetVisibility(UI::Visibility::Collapsed);
    zeilen_->FuegeHinzu(ersatzzeile_);

    suchfeld_->AddHandler(TextBoxBase::TextChangedEvent, [this](UIElement&, RoutedEventArgs&) { Suche(); });
    for (auto& schalter : {grossKlein_, ganzesWort_, regex_})
        schalter->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) { Suche(); });
    inAuswahl_->AddHandler(ButtonBase::ClickEvent,
                           [this](UIElement&, RoutedEventArgs&) { BereichGeschaltet(); });
    AddHandler(PreviewKeyDownEvent, [this](UIElement&, Eingabe::KeyEventArgs& e) { BeiTaste(e); });

    SetIsTabStop(false);
    AddHandler(GotFocusEvent, [this](UIElement&, RoutedEventArgs& e) {
        if (e.Source == this) // by a press beside the field, which isn't meant for the text below
            suchfeld_->Focus();
        else if (auto* feld = Als<TextBox>(e.Source))
            letztes_ = feld;
    });
    SetHorizontalAlignment(UI::HorizontalAlignment::Right);
    SetVerticalAlignment(UI::VerticalAlignment::Top);
    SetMargin({0, 4, 20, 4});
    SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::Arrow));
    Automation().SetName(text(Standardtext::Suchen));
}

ControlTemplate* CodeSuchleiste::StandardVorlage() const { return Schwebeleiste::Vorlage(); }
void CodeSuchleiste::OnApplyTemplate() { Schwebeleiste::SetzeInhalt(*this, zeilen_); }

// Opening and closing ---------------------------------------------------------------------------

void CodeSuchleiste::Oeffne(bool ersetzen, const std::optional<std::u16string>& begriff, bool inAuswahl) {
    auto* editor = Editor();
    if (!editor)
        return;
    ersatzzeile_->SetVisibility(ersetzen ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    gesuchte_.Stelle = ersetzte_.Stelle = -1;
    editor->Textsuche().SetzeBeginn(editor->Document().Puffer().AuswahlAnfang());
    if (inAuswahl) {
        inAuswahl_->SetIsChecked(true);
        BereichGeschaltet();
    }
    ApplyTemplate();
    if (begriff)
        suchfeld_->SetText(regex_->IsChecked() == true ? AlsAusdruck(*begriff) : *begriff);
    suchfeld_->Focus();
    suchfeld_->SelectAll();
    Aktualisiere();
}

void CodeSuchleiste::Geschlossen() {
    inAuswahl_->SetIsChecked(false);
    if (auto* editor = Editor())
        editor->SetFindScope({});
}

/// Only what is selected, or else the line with the caret.
void CodeSuchleiste::BereichGeschaltet() {
    auto* editor = Editor();
    if (!editor)
        return;
    if (inAuswahl_->IsChecked() != true) {
        editor->SetFindScope({});
    } else {
        auto& dokument = editor->Document();
        int32_t von = dokument.Puffer().AuswahlAnfang(), bis = dokument.Puffer().AuswahlEnde();
        if (von == bis) {
            const int32_t zeile = dokument.ZeileVon(von);
            von = dokument.Anfang(zeile), bis = dokument.ZeilenEnde(zeile);
        }
        editor->SetFindScope(Textbereich{von, bis});
    }
    Aktualisiere();
}

// Searching and replacing -----------------------------------------------------------------------

Global::Sprachen::CodeSuchOptionen CodeSuchleiste::Optionen() const {
    return {grossKlein_->IsChecked() == true, ganzesWort_->IsChecked() == true, regex_->IsChecked() == true};
}

/// With every key, the first hit from where the bar was opened.
void CodeSuchleiste::Suche() {
    auto* editor = Editor();
    if (!editor)
        return;
    if (!suchfeld_->Text().empty()) {
        editor->Select(editor->Textsuche().Beginn(), 0);
        editor->FindNext(suchfeld_->Text(), Optionen(), false);
    }
    Aktualisiere();
    SageTrefferAn(false);
}

/// The focus stays in the bar, so assistive programs don't see where the hit is. Between two letters it
/// mostly stays the same.
void CodeSuchleiste::SageTrefferAn(bool erneut) {
    auto* editor = Editor();
    if (!editor || suchfeld_->Text().empty())
        return;
    const CodeDokument& dokument = editor->Document();
    std::u16string text = stand_->Text();
    if (editor->SelectionLength() > 0)
        text = std::u16string(Trimme(dokument.Zeile(dokument.ZeileVon(editor->CaretIndex())))) + u"\n" + text;
    if (erneut || text != angesagt_)
        suchfeld_->Automation().Melde(text, Automation::AutomationLiveSetting::Polite);
    angesagt_ = std::move(text);
}

void CodeSuchleiste::Wandere(bool rueckwaerts) {
    auto* editor = Editor();
    if (editor && !suchfeld_->Text().empty())
        editor->FindNext(suchfeld_->Text(), Optionen(), rueckwaerts);
    gesuchte_.Merke(suchfeld_->Text());
    Aktualisiere();
    SageTrefferAn(true);
}

void CodeSuchleiste::ErsetzeNaechsten() {
    if (auto* editor = Editor())
        editor->ReplaceNext(suchfeld_->Text(), ersatzfeld_->Text(), Optionen());
    gesuchte_.Merke(suchfeld_->Text());
    ersetzte_.Merke(ersatzfeld_->Text());
    Aktualisiere();
}

void CodeSuchleiste::ErsetzeAlle() {
    auto* editor = Editor();
    const int32_t anzahl =
        editor ? editor->ReplaceAll(suchfeld_->Text(), ersatzfeld_->Text(), Optionen()) : 0;
    gesuchte_.Merke(suchfeld_->Text());
    ersetzte_.Merke(ersatzfeld_->Text());
    Aktualisiere();
    if (anzahl == 0)
        return;
    ersetzt_ = Verbinde(Standardtexte::Text(Standardtext::AlleErsetzen), u": ", anzahl);
    ersatzstand_ = editor->Document().Puffer().Version();
    ZeigeStand();
    suchfeld_->Automation().Melde(ersetzt_, Automation::AutomationLiveSetting::Polite);
}

void CodeSuchleiste::Aktualisiere() {
    auto* editor = Editor();
    if (!editor)
        return;
    editor->Textsuche().Merke(suchfeld_->Text(), Optionen());
    ersatzstand_ = -1;
    ZeigeStand();
}

void CodeSuchleiste::ZeigeStand() {
    if (auto* editor = Editor())
        stand_->SetText(editor->Document().Puffer().Version() == ersatzstand_ ? ersetzt_
                                                                              : editor->Textsuche().Status());
}

// Keys ------------------------------------------------------------------------------------------

void CodeSuchleiste::Verlauf::Merke(const std::u16string& text) {
    constexpr size_t hoechstens = 20;
    Stelle = -1;
    if (text.empty())
        return;
    std::erase(Texte, text);
    Texte.insert(Texte.begin(), text);
    if (Texte.size() > hoechstens)
        Texte.pop_back();
}

void CodeSuchleiste::Blaettere(TextBox& feld, Verlauf& verlauf, bool aeltere) {
    const int schritt = aeltere ? 1 : -1;
    int stelle = verlauf.Stelle + schritt;
    while (stelle >= 0 && stelle < int(verlauf.Texte.size()) && verlauf.Texte[size_t(stelle)] == feld.Text())
        stelle += schritt;
    if (stelle >= int(verlauf.Texte.size()))
        return;
    verlauf.Stelle = std::max(stelle, -1);
    feld.SetText(stelle < 0 ? std::u16string() : verlauf.Texte[size_t(stelle)]);
    feld.SelectAll();
}

void CodeSuchleiste::BeiTaste(Eingabe::KeyEventArgs& e) { e.Handled = e.Handled || Taste(e); }

bool CodeSuchleiste::Taste(const Eingabe::KeyEventArgs& e) {
    const bool ersetzen = ersatzzeile_->Visibility() == UI::Visibility::Visible;
    const bool imErsatz = ersatzfeld_->IsFocused(), imFeld = imErsatz || suchfeld_->IsFocused();
    if (e.Modifikatoren == ModifierKeys::Alt)
        switch (e.Key) {
        case Key::Up:
        case Key::Down:
            if (imFeld)
                Blaettere(imErsatz ? *ersatzfeld_ : *suchfeld_, imErsatz ? ersetzte_ : gesuchte_,
                          e.Key == Key::Up);
            return imFeld;
        case Key::R:
            return ersetzen && (ErsetzeNaechsten(), true);
        case Key::A:
            return ersetzen && (ErsetzeAlle(), true);
        case Key::L:
            inAuswahl_->SetIsChecked(inAuswahl_->IsChecked() != true);
            BereichGeschaltet();
            return true;
        default:
            return false;
        }
    if ((e.Modifikatoren & ~ModifierKeys::Shift) != ModifierKeys::None)
        return false;
    switch (e.Key) {
    case Key::Escape:
        if (auto* editor = Editor()) {
            editor->CloseFindBar();
            editor->Focus(); // it would be nowhere
        }
        return true;
    case Key::Enter:
        if (imErsatz)
            return ErsetzeNaechsten(), true;
        if (!imFeld)
            return false; // a button
        [[fallthrough]];
    case Key::F3:
        return Wandere(Hat(e.Modifikatoren, ModifierKeys::Shift)), true;
    case Key::Tab:
        if (ersetzen && imFeld)
            (imErsatz ? suchfeld_ : ersatzfeld_)->Focus();
        return ersetzen && imFeld;
    default:
        return false;
    }
}

} // namespace Tervan::UI::Controls
