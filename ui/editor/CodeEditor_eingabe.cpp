#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;
using Eingabe::ModifierKeys;
using Eingabe::PointerEventArgs;

// Typing ----------------------------------------------------------------------------------------

void CodeEditor::BeiText(Eingabe::TextInputEventArgs& e) {
    if (IsReadOnly() || AusLeiste(e.Source) || e.Modifikatoren == ModifierKeys::Alt) // that is for menus
        return;
    e.Handled = true;
    std::u16string zeichen;
    HaengeSkalarAn(zeichen, e.Zeichen);
    Tippe(zeichen);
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
    return Bearbeite([&] { return Puffer().Ersetze(Angeglichen(text), AenderungsArt::Ersetzen); });
}

bool CodeEditor::Undo() {
    return Bearbeite([&] { return Puffer().Rueckgaengig(); });
}

bool CodeEditor::Redo() {
    return Bearbeite([&] { return Puffer().Wiederholen(); });
}

// Clipboard -------------------------------------------------------------------------------------

/// With the document's line breaks.
std::u16string CodeEditor::Angeglichen(std::u16string_view text) const {
    std::u16string neu;
    for (size_t i = 0; i < text.size();) {
        const size_t umbruch = std::min(text.find_first_of(u"\r\n", i), text.size());
        neu += text.substr(i, umbruch - i);
        if (umbruch == text.size())
            break;
        neu += dokument_->Zeilenumbruch();
        i = umbruch + (text.substr(umbruch).starts_with(u"\r\n") ? 2 : 1);
    }
    return neu;
}

bool CodeEditor::SchreibeAblage(std::u16string_view text) {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Zwischenablage &&
           Anwendung::Versuche([&] { return eingabe->Zwischenablage->SchreibeText(text); }, false);
}

std::optional<std::u16string> CodeEditor::LiesAblage() {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    if (!eingabe || !eingabe->Zwischenablage)
        return {};
    return Anwendung::Versuche([&] { return eingabe->Zwischenablage->LeseText(); }, std::nullopt);
}

/// The lines of a text, without an empty one behind the last break.
std::vector<std::u16string> CodeEditor::Zeilen(std::u16string_view text) {
    std::vector<std::u16string> zeilen;
    for (size_t ort = 0; ort != text.npos;)
        zeilen.emplace_back(Global::Sprachen::NimmZeile(text, ort));
    if (zeilen.size() > 1 && zeilen.back().empty())
        zeilen.pop_back();
    return zeilen;
}

bool CodeEditor::Copy() {
    PruefeZugriff();
    if (mehrere_)
        return mehrere_.Kopiere();
    if (spalten_)
        return spalten_.Kopiere();
    const auto [von, bis] = Befehle().GanzeZeile(Puffer().Caret());
    const auto text = Puffer().HatAuswahl() ? SelectedText() : dokument_->Text(von, bis);
    return !text.empty() && SchreibeAblage(text);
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
    const auto text = IsReadOnly() ? std::nullopt : LiesAblage();
    return text && ReplaceSelection(*text);
}

// Pointers --------------------------------------------------------------------------------------

/// The word at a place, or the line with its break.
Textbereich CodeEditor::EinheitBei(int32_t ort) const {
    switch (einheit_) {
    case Einheit::Wort:
        return Puffer().WortBei(ort);
    case Einheit::Zeile:
        return Befehle().GanzeZeile(ort);
    default:
        return {ort, ort};
    }
}

void CodeEditor::Gedrueckt(PointerEventArgs& e) {
    kurzinfo_->ZeigerVerlaesst(); // else it would open over the menu of a right click
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !ansicht_)
        return;
    e.Handled = true;
    if (!e.Source || !ansicht_->Enthaelt(e.Source))
        return; // it came from something over the text
    Focus();
    UebernimmKomposition();
    const Point ort = e.PositionIn(*ansicht_);
    if (e.Modifikatoren == (ModifierKeys::Control | ModifierKeys::Alt))
        return mehrere_.SchalteCaret(ansicht_->IndexBei(ort).Ort);
    if (const int32_t zeile = ansicht_->MarkenrandBei(ort); zeile >= 0)
        return GlyphMarginClick(zeile);
    if (const int32_t kopf = ansicht_->FaltmarkeBei(ort); kopf >= 0) {
        if (Faltung().Falte(kopf, !Faltung().IstGefaltet(kopf)))
            FaltungGeaendert();
        return;
    }
    if (Hat(e.Modifikatoren, ModifierKeys::Alt)) {
        ziehtSpalten_ = zeiger_.Nimm(e);
        return spalten_.Ziehe(ort, true);
    }
    const int klicks = klicks_.Zaehle(e);
    const auto treffer = ansicht_->IndexBei(ort);
    spalte_ = std::nullopt;
    einheit_ = treffer.ImRand ? Einheit::Zeile : Einheit(klicks - 1);
    const Textbereich ziel = EinheitBei(treffer.Ort);
    ursprung_ = ziel.Anfang;
    const bool erweitert = einheit_ == Einheit::Zeichen && Hat(e.Modifikatoren, ModifierKeys::Shift);
    Waehle(erweitert ? Puffer().Anker() : ziel.Anfang, ziel.Ende, true);
    zeiger_.Nimm(e);
}

void CodeEditor::Bewegt(PointerEventArgs& e) {
    if (!zeiger_.Haelt(e) || !ansicht_)
        return;
    e.Handled = true;
    zeiger_.GeheWeiterAusserhalb(e, *ansicht_);
    if (ziehtSpalten_)
        return spalten_.Ziehe(e.PositionIn(*ansicht_), false);
    const int32_t ort = ansicht_->IndexBei(e.PositionIn(*ansicht_)).Ort;
    if (einheit_ == Einheit::Zeichen)
        return Waehle(Puffer().Anker(), ort, true);
    const Textbereich ziel = EinheitBei(ort), anfang = EinheitBei(ursprung_);
    if (ort < ursprung_)
        Waehle(anfang.Ende, ziel.Anfang, true);
    else
        Waehle(anfang.Anfang, ziel.Ende, true);
}

void CodeEditor::Schwebt(PointerEventArgs& e) {
    if (!zeiger_)
        kurzinfo_->Schwebt(e);
}

void CodeEditor::ZeigerVerlaesst(PointerEventArgs&) { kurzinfo_->ZeigerVerlaesst(); }

void CodeEditor::Losgelassen(PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    ziehtSpalten_ = false;
    zeiger_.Lasse();
}

void CodeEditor::FangVerloren(PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    ziehtSpalten_ = false;
    zeiger_.Lasse();
}

// Input methods ---------------------------------------------------------------------------------

void CodeEditor::BeiKomposition(Eingabe::TextCompositionEventArgs& e) {
    using enum Eingabe::Kompositionsphase;
    if (IsReadOnly() || AusLeiste(e.Source))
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
    NachAenderung(anker, caret);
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
