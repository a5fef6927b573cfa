#include "ui/editor/Zeilenunterlage.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Controls {

void Zeilenunterlage::Lege() {
    for (auto& marke : editor_.LineMarkers())
        if (marke.Zeile == zeile_ && marke.Art >= CodeMarkenArt::Ausfuehrung)
            flaechen_.push_back(
                {marke.Art == CodeMarkenArt::Ausfuehrung ? CodeFlaeche::Ausfuehrung : CodeFlaeche::Aufrufer});
    if (editor_.IsFindBarOpen())
        editor_.Textsuche().Unterlege(zeile_, satz_, flaechen_);
    if (editor_.ColumnSelection())
        LegeBlock();
    else
        LegeAuswahlen();
    const bool klammern = editor_.IsFocused() && !editor_.Ansicht()->IstVorlaeufig();
    if (const auto paar = klammern ? editor_.MatchingBrackets() : std::nullopt)
        for (int32_t ort : {paar->first, paar->second})
            if (const auto [z, spalte] = editor_.Document().Position(ort); z == zeile_)
                for (auto [links, rechts] : satz_.Strecken(spalte, spalte + 1))
                    flaechen_.push_back({CodeFlaeche::Klammer, links, rechts});
    LegeDiagnosen();
}

void Zeilenunterlage::LegeAuswahlen() const {
    LegeBereich(editor_.Puffer().AuswahlAnfang(), editor_.Puffer().AuswahlEnde());
    const int32_t anfang = editor_.Document().Anfang(zeile_), ende = anfang + satz_.Laenge();
    for (auto a = std::ranges::lower_bound(editor_.Mehrere().Weitere(), anfang, {},
                                           &Mehrfachauswahl::Auswahl::Bis);
         a != editor_.Mehrere().Weitere().end() && a->Von() <= ende; ++a) {
        LegeBereich(a->Von(), a->Bis());
        if (a->Caret >= anfang && a->Caret <= ende) {
            const double x = satz_.CaretX(a->Caret - anfang);
            flaechen_.push_back({CodeFlaeche::Strich, x, x});
        }
    }
}

void Zeilenunterlage::LegeBlock() const {
    const auto& block = editor_.ColumnSelection();
    if (zeile_ < block->ErsteZeile() || zeile_ > block->LetzteZeile())
        return;
    const double links = editor_.Ansicht()->XBeiSicht(zeile_, block->Links());
    const double rechts = editor_.Ansicht()->XBeiSicht(zeile_, block->Rechts());
    flaechen_.push_back({links < rechts ? CodeFlaeche::Auswahl : CodeFlaeche::Haarstrich, links, rechts});
}

/// Where the selection goes on behind the line, its break is seen, too.
void Zeilenunterlage::LegeBereich(int32_t von, int32_t bis) const {
    const int32_t anfang = editor_.Document().Anfang(zeile_), ende = anfang + satz_.Laenge();
    if (von >= bis || bis <= anfang || von > ende)
        return;
    const bool weiter = bis > ende && zeile_ < editor_.Document().Zeilenzahl() - 1;
    for (auto [links, rechts] :
         satz_.Strecken(std::max(von, anfang) - anfang, std::min(bis, ende + weiter) - anfang))
        flaechen_.push_back({CodeFlaeche::Auswahl, links, rechts});
}

void Zeilenunterlage::LegeDiagnosen() const {
    constexpr double mindestens = 6;
    const int32_t anfang = editor_.Document().Anfang(zeile_), ende = anfang + satz_.Laenge();
    for (auto& d : editor_.Befunde().Zwischen(anfang, ende)) {
        const int32_t bis = d.Anfang + d.Laenge;
        if (bis < anfang || (bis == anfang && d.Laenge > 0))
            continue;
        const int32_t spalte = std::max(d.Anfang - anfang, 0);
        auto strecken = satz_.Strecken(spalte, std::min(bis, ende) - anfang);
        if (strecken.empty())
            strecken.push_back({satz_.CaretX(spalte), 0});
        const auto art = d.Schwere == CodeSchwere::Fehler    ? CodeFlaeche::Fehler
                         : d.Schwere == CodeSchwere::Warnung ? CodeFlaeche::Warnung
                                                             : CodeFlaeche::Hinweis;
        for (auto [links, rechts] : strecken)
            flaechen_.push_back({art, links, std::max(rechts, links + mindestens)});
    }
}

} // namespace Tervan::UI::Controls
