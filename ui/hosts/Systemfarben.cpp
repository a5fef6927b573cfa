#include "ui/hosts/Systemfarben.h"

namespace Tervan::UI::Themes {

std::u16string Systemfarben::ToString() const {
    const std::u16string texte[] = {
        WertText(Fenster),          WertText(FensterText),   WertText(Hervorhebung),
        WertText(HervorhebungText), WertText(Schaltflaeche), WertText(SchaltflaecheText),
        WertText(Verweis),          WertText(TextAus),       WertText(IstDunkel())};
    return VerbundText(Typname, std::u16string(Feldnamen) + u", IstDunkel", texte);
}

} // namespace Tervan::UI::Themes
