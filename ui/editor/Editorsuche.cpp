#include "ui/editor/Editorsuche.h"

#include "basis/fehler/Meldung.h"
#include "ui/editor/CodeEditor.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

using namespace Global::Sprachen;

void Editorsuche::Merke(std::u16string_view begriff, CodeSuchOptionen optionen) {
    if (suche_.Begriff() != begriff || suche_.Optionen() != optionen) {
        suche_ = CodeSuche(std::u16string(begriff), optionen);
        treffer_ = std::nullopt;
    }
    if (editor_.Ansicht())
        editor_.Ansicht()->Aktualisiere();
}

void Editorsuche::SetzeBereich(std::optional<Textbereich> bereich) {
    editor_.PruefeZugriff();
    if (bereich) {
        bereich->Anfang = std::clamp(bereich->Anfang, 0, editor_.Document().Laenge());
        bereich->Ende = std::clamp(bereich->Ende, bereich->Anfang, editor_.Document().Laenge());
    }
    if (bereich == bereich_)
        return;
    bereich_ = bereich;
    treffer_ = std::nullopt;
    if (editor_.Ansicht())
        editor_.Ansicht()->Aktualisiere();
}

Textbereich Editorsuche::Grenzen() const {
    return bereich_.value_or(Textbereich{0, editor_.Document().Laenge()});
}

/// The range grows over text that replaces a part of it.
void Editorsuche::Folge(const CodeStellen& stellen) {
    suche_.TextGeaendert();
    treffer_ = std::nullopt;
    beginn_ = stellen.Anfang(beginn_);
    if (!bereich_)
        return;
    const int32_t anfang = stellen.Anfang(bereich_->Anfang);
    bereich_ = {anfang, std::max(anfang, stellen.Ende(bereich_->Ende))};
}

void Editorsuche::Vergiss() {
    bereich_ = std::nullopt;
    beginn_ = 0;
    treffer_ = std::nullopt;
    suche_.TextGeaendert();
}

const std::vector<CodeTreffer>& Editorsuche::Alle() {
    if (!treffer_) {
        const auto [von, bis] = Grenzen();
        treffer_ = suche_.Alle(editor_.Puffer().Text(), von, bis);
    }
    return *treffer_;
}

bool Editorsuche::FindeNaechsten(std::u16string_view begriff, CodeSuchOptionen optionen, bool rueckwaerts) {
    editor_.PruefeZugriff();
    if (begriff.empty())
        return false;
    Merke(begriff, optionen);
    const auto [von, bis] = Grenzen();
    const int32_t ort = rueckwaerts ? editor_.Puffer().AuswahlAnfang() : editor_.Puffer().AuswahlEnde();
    const auto treffer = suche_.Naechster(editor_.Puffer().Text(), ort, rueckwaerts, von, bis);
    if (treffer)
        editor_.Waehle(treffer->Anfang, treffer->Anfang + treffer->Laenge, true);
    return treffer.has_value();
}

bool Editorsuche::ErsetzeNaechsten(std::u16string_view begriff, std::u16string_view ersatz,
                                   CodeSuchOptionen optionen) {
    editor_.PruefeZugriff();
    if (begriff.empty())
        return false;
    Merke(begriff, optionen);
    const auto [von, bis] = Grenzen();
    const int32_t anfang = editor_.Puffer().AuswahlAnfang();
    if (editor_.Puffer().HatAuswahl() && !editor_.IsReadOnly() && anfang >= von) {
        const auto text = editor_.Puffer().Text();
        const auto hier = suche_.Alle(text, anfang, bis, 1);
        if (!hier.empty() && hier[0] == CodeTreffer{anfang, editor_.Puffer().AuswahlEnde() - anfang}) {
            const auto neu = suche_.Ersatz(text, hier[0], ersatz);
            editor_.Bearbeite([&] { return editor_.Puffer().Ersetze(neu, AenderungsArt::Ersetzen); });
            FindeNaechsten(begriff, optionen, false);
            return true;
        }
    }
    return FindeNaechsten(begriff, optionen, false);
}

int32_t Editorsuche::ErsetzeAlle(std::u16string_view begriff, std::u16string_view ersatz,
                                 CodeSuchOptionen optionen) {
    editor_.PruefeZugriff();
    if (begriff.empty() || editor_.IsReadOnly())
        return 0;
    Merke(begriff, optionen);
    const auto [von, bis] = Grenzen();
    const auto ergebnis =
        suche_.ErsetzeAlle(editor_.Puffer().Text(), ersatz, von, bis, TextPuffer::HoechsteLaenge);
    if (!ergebnis)
        return 0;
    const auto& neu = ergebnis->Ersetzung;
    const int32_t caret = std::min(neu.Von, editor_.Puffer().Caret());
    editor_.Bearbeite([&] {
        editor_.Document().Ersetze(neu.Von, neu.Bis, neu.Text, ergebnis->Stellen);
        editor_.Puffer().Waehle(caret, caret);
        return true;
    });
    return ergebnis->Anzahl;
}

std::u16string Editorsuche::Status() {
    if (suche_.Begriff().empty())
        return {};
    const auto& alle = Alle();
    if (suche_.DauertZuLange())
        return Standardtexte::Text(Standardtext::SucheZuLang);
    if (alle.empty())
        return Standardtexte::Text(Standardtext::KeineTreffer);
    const CodeTreffer gewaehlt{editor_.Puffer().AuswahlAnfang(), editor_.SelectionLength()};
    const auto hier = std::ranges::lower_bound(alle, gewaehlt.Anfang, {}, &CodeTreffer::Anfang);
    const bool istTreffer = hier != alle.end() && *hier == gewaehlt;
    const std::u16string nummer = istTreffer ? Verbinde(hier - alle.begin() + 1) : u"–";
    return Formatiere(Standardtexte::Text(Standardtext::TrefferVon), nummer, alle.size());
}

/// Each line is searched by itself, so that only what is seen costs anything.
void Editorsuche::Unterlege(int32_t zeile, const CodeZeilenSatz& satz,
                            std::vector<CodeFlaeche>& flaechen) const {
    constexpr size_t hoechstens = 1'000;
    const auto [von, bis] = Grenzen();
    const int32_t anfang = editor_.Document().Anfang(zeile);
    for (auto [spalte, laenge] : suche_.Alle(editor_.Document().Zeile(zeile), 0, satz.Laenge(), hoechstens))
        if (anfang + spalte >= von && anfang + spalte + laenge <= bis)
            for (auto [links, rechts] : satz.Strecken(spalte, spalte + laenge))
                flaechen.push_back({CodeFlaeche::Treffer, links, rechts});
}

} // namespace Tervan::UI::Controls
