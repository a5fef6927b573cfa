#include "ui/editor/Editorzeiger.h"

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

using Eingabe::ModifierKeys;
using Eingabe::PointerEventArgs;

Editorzeiger::Editorzeiger(CodeEditor& editor) : editor_(editor), zeiger_(editor) {}

/// The word at a place, or the line with its break.
Textbereich Editorzeiger::Bereich(int32_t ort, Textzeiger::Einheit einheit) const {
    return einheit == Textzeiger::Einheit::Wort ? editor_.Puffer().WortBei(ort)
                                                : editor_.Befehle().GanzeZeile(ort);
}

CodeAnsicht::Treffer Editorzeiger::Triff(Point ort, Textzeiger::Einheit einheit) const {
    CodeAnsicht& ansicht = *editor_.Ansicht();
    return einheit == Textzeiger::Einheit::Zeichen ? ansicht.IndexBei(ort) : ansicht.ZeichenBei(ort);
}

void Editorzeiger::Gedrueckt(PointerEventArgs& e) {
    CodeAnsicht* ansicht = editor_.Ansicht();
    if (ansicht && e.GeaenderteTaste == Eingabe::ZeigerTasten::Rechts)
        return DruecktRechts(e);
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !ansicht)
        return;
    e.Handled = true;
    if (!e.Source || !ansicht->Enthaelt(e.Source))
        return; // it came from something over the text
    editor_.Focus();
    editor_.UebernimmKomposition();
    const Point ort = e.PositionIn(*ansicht);
    if (DruecktDaneben(e, ort))
        return;
    if (Hat(e.Modifikatoren, ModifierKeys::Alt)) {
        ziehtSpalten_ = zeiger_.Nimm(e);
        return editor_.Spalten().Ziehe(ort, true);
    }
    const auto klicks = zeiger_.Zaehle(e);
    const auto treffer = Triff(ort, klicks);
    const std::optional<int32_t> anker =
        Hat(e.Modifikatoren, ModifierKeys::Shift) ? std::optional(editor_.Puffer().Anker()) : std::nullopt;
    const auto [von, bis] = zeiger_.Beginne(treffer.ImRand ? Textzeiger::Einheit::Zeile : klicks, treffer.Ort,
                                            anker, std::bind_front(&Editorzeiger::Bereich, this));
    editor_.Waehle(von, bis, true);
    zeiger_.Nimm(e);
}

/// What a menu does is done where it opens, or to what is selected there.
void Editorzeiger::DruecktRechts(const PointerEventArgs& e) {
    CodeAnsicht& ansicht = *editor_.Ansicht();
    const Point ort = e.PositionIn(ansicht);
    if (zeiger_ || !e.Source || !ansicht.Enthaelt(e.Source) || editor_.IstGewaehlt(ort))
        return;
    const int32_t ziel = ansicht.IndexBei(ort).Ort;
    editor_.Waehle(ziel, ziel, true);
}

/// What selects nothing: another caret, a marker, a fold.
bool Editorzeiger::DruecktDaneben(const PointerEventArgs& e, Point ort) {
    CodeAnsicht& ansicht = *editor_.Ansicht();
    if (e.Modifikatoren == (ModifierKeys::Control | ModifierKeys::Alt))
        editor_.Mehrere().SchalteCaret(ansicht.IndexBei(ort).Ort);
    else if (const int32_t zeile = ansicht.MarkenrandBei(ort); zeile >= 0)
        editor_.GlyphMarginClick(zeile);
    else if (const int32_t kopf = ansicht.FaltmarkeBei(ort); kopf >= 0)
        editor_.ToggleFold(kopf);
    else
        return false;
    return true;
}

void Editorzeiger::Bewegt(PointerEventArgs& e) {
    CodeAnsicht* ansicht = editor_.Ansicht();
    if (!zeiger_.Haelt(e) || !ansicht)
        return;
    e.Handled = true;
    zeiger_.GeheWeiterAusserhalb(e, *ansicht);
    const Point ort = e.PositionIn(*ansicht);
    if (ziehtSpalten_)
        return editor_.Spalten().Ziehe(ort, false);
    const auto [anker, caret] = zeiger_.Ziehe(Triff(ort, zeiger_.Gewaehlte()).Ort, editor_.Puffer().Anker(),
                                              std::bind_front(&Editorzeiger::Bereich, this));
    editor_.Waehle(anker, caret, true);
}

void Editorzeiger::Rad(Eingabe::PointerWheelEventArgs& e) {
    auto* rollbar = editor_.GetTemplateChild<Layout::ScrollViewer>(u"PART_Bildlauf");
    if (rollbar && zeiger_.Haelt(e))
        rollbar->RadBeimZiehen(e);
}

void Editorzeiger::Losgelassen(PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    Lasse();
}

void Editorzeiger::FangVerloren(const PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        Lasse();
}

void Editorzeiger::Lasse() {
    ziehtSpalten_ = false;
    zeiger_.Lasse();
}

} // namespace Tervan::UI::Controls
