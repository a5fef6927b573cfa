/*
 * Turns the result of an analysis into diagnostics for the protocol, first a message on the
 * document as a whole, if there is one, then the single findings until `Hoechstens` is reached.
 */
#include "larix/server/Meldungen.h"

namespace Tervan::UI::Larix::Sprachserver {

// The protocol fixes these numbers; its 3 is Information.
enum : int32_t { Fehler = 1, Warnung = 2, Hinweis = 3 };

namespace {

/// Names begin with their prefix, but the translator counts only what follows it.
int32_t Laenge(const Schnappschuss& stand, const DiagnoseInfo& d) {
    std::u16string_view name = std::u16string_view(stand.Text).substr(stand.Offset(d.Ort));
    name = name.substr(0, std::ranges::find_if_not(name, XmlZerleger::IstNamenszeichen) - name.begin());
    const size_t praefix = name.find(u':') + 1; // none: 0
    const auto laenge = static_cast<int32_t>(name.size());
    // For "a:Button" with a given length of 6, the prefix takes 2 and the name 8, so 8 is used. If
    // the sum doesn't fit, the given length stays.
    return praefix && laenge == d.Laenge + static_cast<int32_t>(praefix) ? laenge : d.Laenge;
}

} // namespace

std::vector<Lsp::Diagnostic> Meldungen::Von(const DokumentAnalyse& analyse) {
    std::vector<Lsp::Diagnostic> meldungen;
    const auto neu = [&](Lsp::Range bereich, int32_t schwere, std::u16string id, std::u16string text) {
        meldungen.push_back({bereich, schwere, std::move(id), u"larix", std::move(text)});
    };
    // At most one of the two is reported, at the start of the document, and it counts towards the
    // limit below.
    if (!analyse.Unbrauchbar.empty())
        neu({}, Fehler, u"LX9002", analyse.Unbrauchbar);
    else if (!analyse.Fehler.empty())
        neu({}, Hinweis, u"LX9001", analyse.Fehler);
    for (const DiagnoseInfo& d : analyse.Diagnosen()) {
        if (meldungen.size() >= Hoechstens)
            break;
        neu(analyse.Stand->Bereich(d.Ort, Laenge(*analyse.Stand, d)), d.Id == u"LX0008" ? Warnung : Fehler,
            d.Id, d.Text);
    }
    return meldungen;
}

} // namespace Tervan::UI::Larix::Sprachserver
