/*
 * Turns the place and length that the translator gave a find into a span of the current text, and
 * picks the find under the cursor. `An` works out the span of each find, skips those that `Stimmt`
 * rejects, and ranks the rest. The text can be shorter than it was, so spans are cut at its end.
 */
#include "larix/server/Fundstellen.h"

namespace Tervan::UI::Larix::Sprachserver {

Spanne Fundstellen::Spanne(const Schnappschuss& stand, const Fund& fund) {
    const std::u16string_view text = stand.Text;
    const size_t von = stand.Offset(fund.Ort), laenge = static_cast<size_t>(std::max(fund.Laenge, 1));
    const size_t bis = std::min(von + laenge, text.size());
    if (fund.Art != FundArt::Typ && fund.Art != FundArt::Eigenschaft && fund.Art != FundArt::Ereignis)
        return {von, bis};
    size_t namensende = von;
    while (namensende < text.size() && XmlZerleger::IstNamenszeichen(text[namensende]) &&
           text[namensende] != u',' && text[namensende] != u'}') // which end it in a markup extension
        namensende++;
    const size_t punkt = text.substr(von, namensende - von).find(u'.');
    if (punkt == text.npos)
        return {von, std::max(bis, namensende)};
    if (fund.Art == FundArt::Typ) // "Grid" of "Grid.Row"
        return {von, von + punkt};
    // A length of 8 for "Grid.Row" reaches past the dot at 4, so the span is "Row", from 5 to 8.
    if (punkt < laenge)
        return {von + punkt + 1, namensende};
    return {von, bis};
}

// Relies on the order of the enum: only kinds from Handler to Pfadstufe must still match the text,
// the others pass unchecked.
bool Fundstellen::Stimmt(const Schnappschuss& stand, const Fund& fund, Sprachserver::Spanne spanne) {
    return fund.Art < FundArt::Handler || fund.Art > FundArt::Pfadstufe ||
           std::u16string_view(stand.Text).substr(spanne.Von, spanne.Laenge()) == fund.Text;
}

const Fund* Fundstellen::An(const Schnappschuss& stand, const Fundbuch& funde, size_t offset) {
    const Fund* bester = nullptr;
    std::pair<bool, size_t> besterRang; // behind it, then the length
    for (const Fund& fund : funde.Funde()) {
        const Sprachserver::Spanne spanne = Spanne(stand, fund);
        if (offset < spanne.Von || offset > spanne.Bis || !Stimmt(stand, fund, spanne))
            continue;
        // False sorts before true: at offset 4, a find from 4 to 9 beats one from 0 to 4. Of
        // equals, the first stays.
        const std::pair rang{offset == spanne.Bis, spanne.Laenge()};
        if (!bester || rang < besterRang) {
            bester = &fund;
            besterRang = rang;
        }
    }
    return bester;
}

} // namespace Tervan::UI::Larix::Sprachserver
