#include "ui/hosts/PlattformMerkmale.h"

#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Themes {

PlattformMerkmale PlattformMerkmale::Aktuell() {
    PlattformMerkmale merkmale{.ThemeAngabe = Umgebungsvariable(u"TERVAN_UI_THEME")};
    for (auto name : {u"XDG_CURRENT_DESKTOP", u"DESKTOP_SESSION"})
        if (auto wert = Umgebungsvariable(name); wert && !IstLeer(*wert)) {
            merkmale.Desktop = std::move(wert);
            break;
        }
    return merkmale;
}

} // namespace Tervan::UI::Themes
