#include "global/css/CssStylesheet.h"

namespace Tervan::Global::Css {

const std::shared_ptr<const CssStylesheet>& CssStylesheet::Empty() {
    static const std::shared_ptr<const CssStylesheet> leer(new CssStylesheet);
    return leer;
}

bool CssStylesheet::IsEmpty() const {
    return regeln_.empty() && anfangsregeln_.empty() && keyframes_.empty() && fremdeSelektoren_.empty() &&
           fremdeMedien_.empty();
}

void CssStylesheet::Ordne() {
    for (const CssRule& regel : regeln_) {
        const CssCompoundSelector& letztes = regel.Selector.Compounds().back();
        if (!letztes.Id.empty())
            nachId_.emplace_back(letztes.Id, &regel);
        else if (!letztes.Classes.empty())
            nachKlasse_.emplace_back(letztes.Classes[0], &regel);
        else if (!letztes.TypeName.empty())
            nachTyp_.emplace_back(letztes.TypeName, &regel);
        else
            uebrige_.emplace_back(u"", &regel);
    }
    for (Verzeichnis* v : {&nachId_, &nachKlasse_, &nachTyp_})
        std::ranges::stable_sort(*v, {}, &Verzeichnis::value_type::first);
}

CssStylesheet::Cascade CssStylesheet::CascadeFor(const ICssElement& element, CssPseudoElement pseudoElement,
                                                 CssAufwand& aufwand) const {
    std::vector<const CssRule*> passende;
    auto pruefe = [&](const Verzeichnis& verzeichnis, std::u16string_view schluessel) {
        auto eintrag = std::ranges::lower_bound(verzeichnis, schluessel, {}, &Verzeichnis::value_type::first);
        for (; eintrag != verzeichnis.end() && eintrag->first == schluessel; ++eintrag) {
            const CssRule* regel = eintrag->second;
            if (regel->Selector.PseudoElement() == pseudoElement && regel->Selector.Matches(element, aufwand))
                passende.push_back(regel);
        }
    };
    if (!nachId_.empty())
        pruefe(nachId_, element.Id().value_or(u""));
    if (!nachKlasse_.empty())
        for (std::u16string_view klasse : element.Classes()) {
            aufwand.Nimm(1);
            pruefe(nachKlasse_, klasse);
        }
    pruefe(nachTyp_, element.Name());
    pruefe(uebrige_, u"");

    aufwand.Nimm(20 * passende.size()); // what ordering them costs
    std::ranges::sort(passende, [](const CssRule* a, const CssRule* b) {
        const auto vergleich = a->Selector.Specificity() <=> b->Selector.Specificity();
        return vergleich != 0 ? vergleich < 0 : a->Order < b->Order;
    });
    // A class that the element names twice brought its rules twice.
    passende.erase(std::unique(passende.begin(), passende.end()), passende.end());

    Cascade kaskade;
    for (const CssRule* regel : passende)
        for (const CssDeclaration& d : *regel->Declarations)
            (d.IsImportant ? kaskade.Important : kaskade.Normal).push_back(&d);
    aufwand.Nimm(kaskade.Normal.size() + kaskade.Important.size());
    return kaskade;
}

} // namespace Tervan::Global::Css
