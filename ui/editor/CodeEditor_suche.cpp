#include "basis/fehler/Meldung.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/CodeSuchleiste.h"
#include "ui/editor/CodeZeilensprung.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

using namespace Global::Sprachen;

// The search ------------------------------------------------------------------------------------

void CodeEditor::MerkeSuche(std::u16string_view begriff, CodeSuchOptionen optionen) {
    if (suche_.Begriff() != begriff || suche_.Optionen() != optionen) {
        suche_ = CodeSuche(std::u16string(begriff), optionen);
        treffer_ = std::nullopt;
    }
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::SetFindScope(std::optional<Textbereich> bereich) {
    PruefeZugriff();
    if (bereich) {
        bereich->Anfang = std::clamp(bereich->Anfang, 0, dokument_->Laenge());
        bereich->Ende = std::clamp(bereich->Ende, bereich->Anfang, dokument_->Laenge());
    }
    if (bereich == suchbereich_)
        return;
    suchbereich_ = bereich;
    treffer_ = std::nullopt;
    if (ansicht_)
        ansicht_->Aktualisiere();
}

Textbereich CodeEditor::Suchgrenzen() const {
    return suchbereich_.value_or(Textbereich{0, dokument_->Laenge()});
}

/// The range grows over text that replaces a part of it.
void CodeEditor::VerschiebeSuchbereich(const CodeAenderung& a) {
    if (!suchbereich_)
        return;
    auto& [anfang, ende] = *suchbereich_;
    const int32_t bis = a.Von + a.AltLaenge, versatz = a.NeuLaenge - a.AltLaenge;
    if (bis < anfang || (bis == anfang && (a.Von < anfang || a.AltLaenge == 0))) {
        anfang += versatz, ende += versatz;
    } else if (a.Von < ende) {
        anfang = std::min(anfang, a.Von);
        ende = std::max(anfang, bis < ende ? ende + versatz : a.Von + a.NeuLaenge);
    }
}

const std::vector<CodeTreffer>& CodeEditor::AlleTreffer() {
    if (!treffer_) {
        const auto [von, bis] = Suchgrenzen();
        treffer_ = suche_.Alle(Puffer().Text(), von, bis);
    }
    return *treffer_;
}

bool CodeEditor::FindNext(std::u16string_view begriff, CodeSuchOptionen optionen, bool rueckwaerts) {
    PruefeZugriff();
    if (begriff.empty())
        return false;
    MerkeSuche(begriff, optionen);
    const auto [von, bis] = Suchgrenzen();
    const int32_t ort = rueckwaerts ? Puffer().AuswahlAnfang() : Puffer().AuswahlEnde();
    const auto treffer = suche_.Naechster(Puffer().Text(), ort, rueckwaerts, von, bis);
    if (treffer)
        Waehle(treffer->Anfang, treffer->Anfang + treffer->Laenge, true);
    return treffer.has_value();
}

bool CodeEditor::ReplaceNext(std::u16string_view begriff, std::u16string_view ersatz,
                             CodeSuchOptionen optionen) {
    PruefeZugriff();
    if (begriff.empty())
        return false;
    MerkeSuche(begriff, optionen);
    const auto [von, bis] = Suchgrenzen();
    const int32_t anfang = Puffer().AuswahlAnfang();
    if (Puffer().HatAuswahl() && !IsReadOnly() && anfang >= von) {
        const auto text = Puffer().Text();
        const auto hier = suche_.Alle(text, anfang, bis, 1);
        if (!hier.empty() && hier[0] == CodeTreffer{anfang, Puffer().AuswahlEnde() - anfang}) {
            const auto neu = suche_.Ersatz(text, hier[0], ersatz);
            Bearbeite([&] { return Puffer().Ersetze(neu, AenderungsArt::Ersetzen); });
            FindNext(begriff, optionen, false);
            return true;
        }
    }
    return FindNext(begriff, optionen, false);
}

int32_t CodeEditor::ReplaceAll(std::u16string_view begriff, std::u16string_view ersatz,
                               CodeSuchOptionen optionen) {
    PruefeZugriff();
    if (begriff.empty() || IsReadOnly())
        return 0;
    MerkeSuche(begriff, optionen);
    const auto [von, bis] = Suchgrenzen();
    const auto ergebnis = suche_.ErsetzeAlle(Puffer().Text(), ersatz, von, bis, TextPuffer::HoechsteLaenge);
    if (!ergebnis)
        return 0;
    const auto& neu = ergebnis->Ersetzung;
    const int32_t caret = std::min(neu.Von, Puffer().Caret());
    Bearbeite([&] {
        dokument_->Ersetze(neu.Von, neu.Bis, neu.Text, AenderungsArt::Ersetzen);
        Puffer().Waehle(caret, caret);
        return true;
    });
    return ergebnis->Anzahl;
}

std::u16string CodeEditor::SuchStatus() {
    if (suche_.Begriff().empty())
        return {};
    const auto& alle = AlleTreffer();
    if (alle.empty())
        return Standardtexte::Text(Standardtext::KeineTreffer);
    const CodeTreffer gewaehlt{Puffer().AuswahlAnfang(), SelectionLength()};
    const auto hier = std::ranges::lower_bound(alle, gewaehlt.Anfang, {}, &CodeTreffer::Anfang);
    const bool istTreffer = hier != alle.end() && *hier == gewaehlt;
    const std::u16string nummer = istTreffer ? Verbinde(hier - alle.begin() + 1) : u"–";
    return Formatiere(Standardtexte::Text(Standardtext::TrefferVon), nummer, alle.size());
}

/// Each line is searched by itself, so that only what is seen costs anything.
void CodeEditor::UnterlegeTreffer(int32_t zeile, const CodeZeilenSatz& satz,
                                  std::vector<CodeFlaeche>& flaechen) const {
    constexpr size_t hoechstens = 1'000;
    const auto [von, bis] = Suchgrenzen();
    const int32_t anfang = dokument_->Anfang(zeile);
    for (auto [spalte, laenge] : suche_.Alle(dokument_->Zeile(zeile), 0, satz.Laenge(), hoechstens))
        if (anfang + spalte >= von && anfang + spalte + laenge <= bis)
            flaechen.push_back({CodeFlaeche::Treffer, satz.CaretX(spalte), satz.CaretX(spalte + laenge)});
}

// The bars --------------------------------------------------------------------------------------

bool CodeEditor::IsFindBarOpen() const {
    return suchleiste_ && suchleiste_->Visibility() == UI::Visibility::Visible;
}

void CodeEditor::OpenFindBar(bool ersetzen) {
    PruefeZugriff();
    if (!suchleiste_)
        return;
    CloseGoToLine(false);
    const auto text = dokument_->Text(Puffer().AuswahlAnfang(), Puffer().AuswahlEnde());
    const bool mehrzeilig = text.find_first_of(u"\r\n") != text.npos;
    suchleiste_->SetVisibility(UI::Visibility::Visible);
    suchleiste_->Oeffne(ersetzen, text.empty() || mehrzeilig ? std::nullopt : std::optional(text),
                        mehrzeilig);
}

void CodeEditor::CloseFindBar() {
    if (!IsFindBarOpen())
        return;
    suchleiste_->SetVisibility(UI::Visibility::Collapsed);
    suchleiste_->Geschlossen();
    if (ansicht_)
        ansicht_->Aktualisiere();
}

void CodeEditor::OpenGoToLine() {
    PruefeZugriff();
    if (!zeilensprung_)
        return;
    CloseFindBar();
    zeilensprung_->SetVisibility(UI::Visibility::Visible);
    zeilensprung_->Oeffne();
}

void CodeEditor::CloseGoToLine(bool fokussieren) {
    if (!zeilensprung_ || zeilensprung_->Visibility() != UI::Visibility::Visible)
        return;
    zeilensprung_->SetVisibility(UI::Visibility::Collapsed);
    if (fokussieren)
        Focus();
}

void CodeEditor::GoToLine(int32_t line) {
    PruefeZugriff();
    line = std::max(line, 0);
    const int32_t ort = dokument_->Anfang(line);
    Waehle(ort, ort, false);
    const int32_t sichtbar = ansicht_ ? ansicht_->LetzteSichtbare() - ansicht_->ErsteSichtbare() : 0;
    ScrollToLine(std::max(line - std::max(sichtbar, 0) / 2, 0));
    BringeCaretInsBild();
}

bool CodeEditor::AusLeiste(const UIElement* quelle) const {
    return quelle && ((suchleiste_ && suchleiste_->Enthaelt(quelle)) ||
                      (zeilensprung_ && zeilensprung_->Enthaelt(quelle)));
}

} // namespace Tervan::UI::Controls
