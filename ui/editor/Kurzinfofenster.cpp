#include "ui/editor/Kurzinfofenster.h"

#include "basis/text/Text.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Codeworte.h"
#include "ui/editor/Hilfsfenster.h"
#include "ui/text/TextBlock.h"

namespace Tervan::UI::Controls {

void Kurzinfofenster::Oeffne(const std::u16string& text, int32_t ort) {
    auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Kurzinfo");
    auto* block = editor_.GetTemplateChild<TextBlock>(u"PART_KurzinfoText");
    if (!popup || !block)
        return;
    gezeigt_ = ort;
    Hilfsfenster::OeffneBei(ort, editor_, *popup);
    Hilfsfenster::ZeigeWasPasst(*popup, text, [&](const std::u16string& anfang) { block->SetText(anfang); });
}

void Kurzinfofenster::Schliesse() {
    if (std::exchange(gezeigt_, -1) < 0)
        return;
    if (auto* popup = editor_.GetTemplateChild<Popup>(u"PART_Kurzinfo"))
        popup->SetIsOpen(false);
}

void Kurzinfofenster::BrichAb() {
    vomZeiger_ = false;
    anfrage_.BrichAb();
    Schliesse();
}

void Kurzinfofenster::Zeige(int32_t ort) {
    // Who has asked by the keyboard hears it, too.
    const auto sage = [](const Kurzinfofenster& fenster, std::u16string_view was) {
        if (!fenster.vomZeiger_)
            fenster.editor_.Automation().Melde(was, Automation::AutomationLiveSetting::Polite);
    };
    anfrage_.BrichAb();
    auto diagnosen = editor_.GetDiagnosticsAt(ort);
    ort = std::clamp(ort, 0, editor_.Document().Laenge());
    const int32_t anker = diagnosen.empty() ? ort : diagnosen.front().Anfang;
    std::ranges::stable_sort(diagnosen, std::greater(), &CodeDiagnose::Schwere);
    std::u16string text;
    for (auto& d : diagnosen)
        text += (text.empty() ? u"" : u"\n") + d.Meldung;
    if (diagnosen.empty())
        Schliesse();
    else
        Oeffne(text, anker);
    sage(*this, text);

    auto* quelle = dynamic_cast<ICodeKurzinfo*>(editor_.QuickInfoProvider());
    if (!quelle)
        return;
    anfrage_.Stelle(
        *this,
        [&](const CancellationToken& abbruch) {
            return quelle->KurzinfoAsync(editor_.Document(), ort, abbruch);
        },
        [text, anker, sage](Kurzinfofenster& fenster, const std::u16string& antwort) {
            constexpr size_t hoechstens = 20'000;
            if (IstLeer(antwort))
                return;
            const std::u16string dazu(Kuerze(antwort, hoechstens));
            fenster.Oeffne(text.empty() ? dazu : text + u"\n―――\n" + dazu, anker);
            sage(fenster, dazu);
        });
}

// The pointer -----------------------------------------------------------------------------------

/// Where something begins that could be explained; -1 without it.
int32_t Kurzinfofenster::Schwebeort(const Eingabe::PointerEventArgs& e) {
    const Point punkt = e.PositionIn(*editor_.Ansicht());
    marke_.clear();
    if (const int32_t zeile = editor_.Ansicht()->MarkenrandBei(punkt); zeile >= 0)
        for (const CodeZeilenmarke& marke : editor_.LineMarkers())
            if (marke.Zeile == zeile && !marke.Hinweis.empty())
                return marke_ = marke.Hinweis, editor_.Document().Anfang(zeile);
    const auto [ort, imRand, daneben] = editor_.Ansicht()->ZeichenBei(punkt);
    if (imRand || daneben)
        return -1;
    if (const auto diagnosen = editor_.GetDiagnosticsAt(ort); !diagnosen.empty())
        return diagnosen.front().Anfang;
    const auto& puffer = editor_.Puffer();
    const Codeworte worte(editor_);
    const bool aufWort =
        editor_.QuickInfoProvider() && ort < puffer.Laenge() && worte.IstZeichen(puffer[ort]);
    return aufWort ? worte.Anfang(ort + 1) : -1;
}

void Kurzinfofenster::Schwebt(const Eingabe::PointerEventArgs& e) {
    if (!editor_.Ansicht() ||
        (!editor_.QuickInfoProvider() && editor_.Diagnostics().empty() && editor_.LineMarkers().empty()))
        return;
    const int32_t ort = Schwebeort(e);
    if (ort == schwebt_)
        return;
    schwebt_ = ort;
    if (vomZeiger_ && (ort < 0 || ort != gezeigt_))
        BrichAb();
    seit_ = std::nullopt;
    if (auto* eingabe = ort >= 0 ? Eingabe::EingabeVerwaltung::Von(editor_) : nullptr)
        eingabe->MeldeAnimation(*this);
}

void Kurzinfofenster::ZeigerVerlaesst() {
    schwebt_ = -1;
    if (vomZeiger_)
        BrichAb();
}

bool Kurzinfofenster::Takt(int64_t zeit) {
    constexpr int64_t ruhe = 400;
    if (schwebt_ < 0 || editor_.SelectedCompletionIndex() >= 0) // not over the list that one uses
        return false;
    if (!seit_)
        seit_ = zeit;
    if (zeit - *seit_ < ruhe)
        return true;
    vomZeiger_ = true;
    if (marke_.empty())
        Zeige(schwebt_);
    else
        Oeffne(marke_, schwebt_);
    vomZeiger_ = IstOffen() || anfrage_;
    return false;
}

} // namespace Tervan::UI::Controls
