#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Codeablage.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::ModifierKeys;

// Typing ----------------------------------------------------------------------------------------

void CodeEditor::BeiText(Eingabe::TextInputEventArgs& e) {
    if (!IsFocused() || IsReadOnly() || e.IstZugriffstaste())
        return;
    e.Handled = true;
    std::u16string zeichen;
    HaengeSkalarAn(zeichen, e.Zeichen);
    Solange(schreibt_, [&] { Tippe(zeichen); });
}

void CodeEditor::Tippe(std::u16string_view text) {
    if (mehrere_) {
        mehrere_.Ersetze([&](const Mehrfachauswahl::Auswahl& a) -> CodeErsetzung {
            return {a.Von(), a.Bis(), std::u16string(text)};
        });
        return;
    }
    if (spalten_) {
        spalten_.Tippe(text);
        return;
    }
    const bool getan = Bearbeite([&] {
        auto& puffer = Puffer();
        const int32_t caret = puffer.Caret();
        if (IsOverwriteMode() && !puffer.HatAuswahl() &&
            caret < dokument_->ZeilenEnde(dokument_->ZeileVon(caret)))
            return dokument_->Ersetze(caret, puffer.NaechsteGrenze(caret), text, AenderungsArt::Eingabe);
        return puffer.Ersetze(text, AenderungsArt::Eingabe);
    });
    if (!getan)
        return;
    vorschlaege_->NachZeichen(text[0]);
    if (text[0] == u'(')
        signaturen_->Zeige();
}

bool CodeEditor::ReplaceSelection(std::u16string_view text) {
    if (spalten_)
        return spalten_.Ersetze(text);
    return Bearbeite([&] { return Puffer().Ersetze(dokument_->Angeglichen(text), AenderungsArt::Ersetzen); });
}

bool CodeEditor::UebernimmtSchritt(Schrittlauf lauf) {
    PruefeZugriff();
    if (IsReadOnly())
        return false;
    UebernimmKomposition();
    bool uebernommen = false;
    StepRequested(lauf, uebernommen);
    return uebernommen;
}

bool CodeEditor::Undo() {
    return UebernimmtSchritt(Schrittlauf::Zurueck) || Bearbeite([&] { return Puffer().Rueckgaengig(); });
}

bool CodeEditor::Redo() {
    return UebernimmtSchritt(Schrittlauf::Wieder) || Bearbeite([&] { return Puffer().Wiederholen(); });
}

// Clipboard -------------------------------------------------------------------------------------

bool CodeEditor::Copy() {
    PruefeZugriff();
    if (mehrere_)
        return mehrere_.Kopiere();
    if (spalten_)
        return spalten_.Kopiere();
    const auto [von, bis] = Puffer().HatAuswahl()
                                ? Textbereich{Puffer().AuswahlAnfang(), Puffer().AuswahlEnde()}
                                : Befehle().GanzeZeile(Puffer().Caret());
    Zeichenfeld ablage;
    const auto text = Puffer().Teil(von, bis, ablage);
    return !text.empty() && Codeablage::Schreibe(*this, text);
}

bool CodeEditor::Cut() {
    if (IsReadOnly() || !Copy())
        return false;
    if (mehrere_)
        return mehrere_.Ersetze([](const Mehrfachauswahl::Auswahl& a) -> CodeErsetzung {
            return {a.Von(), a.Bis(), u""};
        });
    if (spalten_)
        return spalten_.Tippe(u"");
    return Bearbeite([&] {
        if (Puffer().HatAuswahl())
            return Puffer().Ersetze({}, AenderungsArt::Ersetzen);
        const auto [von, bis] = Befehle().GanzeZeile(Puffer().Caret());
        return dokument_->Ersetze(von, bis, {}, AenderungsArt::Ersetzen);
    });
}

bool CodeEditor::Paste() {
    PruefeZugriff();
    if (mehrere_)
        return mehrere_.FuegeEin();
    if (spalten_)
        return spalten_.FuegeEin();
    const auto text = IsReadOnly() ? std::nullopt : Codeablage::Lies(*this);
    return text && ReplaceSelection(*text);
}

// Input methods ---------------------------------------------------------------------------------

void CodeEditor::BeiKomposition(Eingabe::TextCompositionEventArgs& e) {
    using enum Eingabe::Kompositionsphase;
    if (IsReadOnly() || leisten_.Enthaelt(e.Source))
        return;
    e.Handled = true;
    SignalArgs::Bereich bereich;
    if (e.Phase == Beginn)
        UebernimmKomposition();
    const int32_t anker = Puffer().Anker(), caret = Puffer().Caret();
    if (e.Phase == Beginn) {
        komposition_->Beginne();
    } else if (e.Phase == Aenderung) {
        komposition_->Aendere(e.KompositionsText, e.KompositionsCursor);
    } else {
        komposition_->Beende();
        FuegeKomponiertesEin(e.KompositionsText);
    }
    Solange(schreibt_, [&] { NachAenderung(anker, caret); });
}

void CodeEditor::FuegeKomponiertesEin(std::u16string_view text) {
    if (text.empty())
        return;
    if (mehrere_ || spalten_)
        Tippe(text);
    else
        Puffer().Ersetze(text, AenderungsArt::Komposition);
}

/// Whatever the user does next, the text under composition stays as it is.
void CodeEditor::UebernimmKomposition() {
    if (!komposition_->Laeuft())
        return;
    FuegeKomponiertesEin(komposition_->Beende());
    // The input method shall begin anew.
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->BeendeTexteingabe(*this);
    MeldeTexteingabe();
}

/// Until then the text has to stay as it is: they know the places where they will change it.
void CodeEditor::VorFremderAenderung() {
    if (!komposition_->Laeuft())
        return;
    mehrere_.HebeAuf();
    spalten_.HebeAuf();
    UebernimmKomposition();
}

void CodeEditor::MeldeTexteingabe() {
    auto* eingabe = IsFocused() && ansicht_ ? EingabeVerwaltung::Von(*this) : nullptr;
    const auto zuEditor = eingabe ? LokalZuWurzel().TryInvert() : std::nullopt;
    if (!zuEditor)
        return;
    const Rect caret = Transformiere(ansicht_->CaretRechteck(), ansicht_->LokalZuWurzel() * *zuEditor);
    eingabe->MeldeTexteingabe(
        *this, {.ImeErlaubt = !IsReadOnly(),
                .Caret = caret,
                .Tastatur = IsReadOnly() ? Eingabe::Tastaturart::Keine : Eingabe::Tastaturart::Text,
                .Mehrzeilig = true});
}

} // namespace Tervan::UI::Controls
