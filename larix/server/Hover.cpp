/*
 * Builds the markdown that is shown for the name under the cursor. `An` looks up the find and its
 * span, `Text` chooses the wording by its kind, and `Block` and `Kommentar` supply the signature
 * and the documentation. An empty text means that there is nothing to show, and then there is no
 * hover.
 */
#include "larix/server/Hover.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "larix/server/Doku.h"
#include "larix/server/Fundstellen.h"

namespace Tervan::UI::Larix::Sprachserver {

std::optional<Lsp::Hover> Hover::An(const Sicht& sicht) {
    const Schnappschuss& stand = *sicht.Analyse->Stand;
    const Fund* fund = Fundstellen::An(stand, *sicht.Funde, sicht.Offset);
    std::u16string text = fund ? Text(*fund) : u"";
    if (text.empty())
        return std::nullopt;
    const Spanne spanne = Fundstellen::Spanne(stand, *fund);
    return Lsp::Hover{{u"markdown", std::move(text)}, stand.Bereich(spanne.Von, spanne.Bis)};
}

std::u16string Hover::Text(const Fund& fund) {
    const auto typ = fund.Symbol.As<CSharp::ITypeSymbol>();
    // The type follows only if the symbol is one, as in "Titel : TextBlock".
    const std::u16string mitTyp = fund.Text + (typ ? u" : " + typ.ToDisplayString() : u"");
    switch (fund.Art) {
    case FundArt::Name:
        return Block(u"x:Name " + mitTyp);
    case FundArt::NameVerweis:
        return Block(u"x:Name " + mitTyp) +
               (fund.Symbol ? u"" : u"\n\nIn diesem Namensbereich gibt es keinen solchen Namen.");
    case FundArt::Schluessel:
    case FundArt::SchluesselVerweis:
        return Block(u"Ressource " + mitTyp) + u"\n\n" +
               (fund.Datei.empty() ? u"Erklärt in dieser Datei."
                                   : u"Aus " + Doku::Maskiere(Pfad::Name(fund.Datei)) + u".");
    default:
        // Without a symbol there is no signature, and the empty text makes `An` return nothing.
        if (!fund.Symbol)
            return {};
        std::u16string text = Block(fund.Symbol.ToDisplayString(CSharp::SymbolDisplayFormat::Hover));
        if (const std::u16string doku = Doku::Markdown(Kommentar(fund.Symbol)); !doku.empty())
            text += u"\n\n" + doku;
        return text;
    }
}

// Breaks become blanks, so that the code stays one line between its fences.
std::u16string Hover::Block(std::u16string text) {
    std::ranges::replace(text, u'\r', u' ');
    std::ranges::replace(text, u'\n', u' ');
    const std::u16string zaun = Doku::Zaun(text, 3);
    return zaun + u"csharp\n" + text + u"\n" + zaun;
}

/// Properties are documented where they have their plain C# form.
std::u16string Hover::Kommentar(const CSharp::ISymbol& symbol) {
    std::u16string kommentar = symbol.GetDocumentationCommentXml();
    std::u16string_view name = symbol.Name();
    if (!IstLeer(kommentar) || symbol.Kind() != CSharp::SymbolKind::Field || name.size() < 8 ||
        !name.ends_with(u"Property"))
        return kommentar;
    name.remove_suffix(8);
    // "WidthProperty" without a comment of its own takes that of "Width". If several members have
    // the name, the last one counts; if none has, the comment stays blank.
    for (const CSharp::ISymbol& glied : symbol.ContainingType().GetMembers(name))
        kommentar = glied.GetDocumentationCommentXml();
    return kommentar;
}

} // namespace Tervan::UI::Larix::Sprachserver
