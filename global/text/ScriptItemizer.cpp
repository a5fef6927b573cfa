#include "global/text/ScriptItemizer.h"

#include <algorithm>
#include <array>

namespace Tervan::Global::Text {

namespace {

bool IstNeutral(Script schrift) { return schrift == Script::Common || schrift == Script::Inherited; }

/// The brackets that are open, each with the script of the text around it. Only the innermost
/// ones are kept, so that a long row of them costs no more than its length.
class OffeneKlammern {
public:
    void Oeffne(char32_t klammer, Script schrift) {
        if (anzahl_ == offen_.size()) {
            std::move(offen_.begin() + 1, offen_.end(), offen_.begin());
            anzahl_--;
        }
        offen_[anzahl_++] = {Spiegelbild(klammer), schrift};
    }
    /// The script around the opening partner; the given one when there is none.
    Script Schliesse(char32_t klammer, Script schrift) {
        for (size_t i = anzahl_; i-- > 0;)
            if (offen_[i].Zu == klammer) {
                anzahl_ = i;
                return offen_[i].Schrift;
            }
        return schrift;
    }
    /// Text that began with neutral characters turned out to be of this script.
    void Bestimme(Script schrift) {
        for (size_t i = anzahl_; i > 0 && IstNeutral(offen_[i - 1].Schrift); i--)
            offen_[i - 1].Schrift = schrift;
    }

private:
    struct Klammer {
        char32_t Zu;
        Script Schrift;
    };
    std::array<Klammer, 64> offen_;
    size_t anzahl_ = 0;
};

} // namespace

std::vector<ScriptRun> ScriptItemizer::Itemize(std::u32string_view codepoints) {
    std::vector<Zeichenart> arten;
    std::vector<ScriptRun> laeufe;
    Zeichenart::Lies(codepoints, arten);
    Itemize(codepoints, arten, laeufe);
    return laeufe;
}

void ScriptItemizer::Itemize(std::u32string_view codepoints, std::span<const Zeichenart> arten,
                             std::vector<ScriptRun>& laeufe) {
    laeufe.clear();
    OffeneKlammern klammern;
    size_t anfang = 0;
    auto aktuell = Script::Common;
    for (size_t i = 0; i < arten.size();) {
        auto eigene = arten[i].Schrift();
        if (arten[i].IstOeffnend())
            klammern.Oeffne(codepoints[i], aktuell);
        else if (arten[i].IstSchliessend())
            eigene = klammern.Schliesse(codepoints[i], eigene);

        if (!IstNeutral(eigene) && IstNeutral(aktuell)) {
            aktuell = eigene;
            klammern.Bestimme(eigene);
        } else if (!IstNeutral(eigene) && eigene != aktuell) {
            laeufe.push_back({static_cast<int>(anfang), static_cast<int>(i - anfang), aktuell});
            anfang = i;
            aktuell = Script::Common;
            continue; // the character is seen again, as the first of its run
        }
        i++;
    }
    if (anfang < arten.size())
        laeufe.push_back({static_cast<int>(anfang), static_cast<int>(arten.size() - anfang), aktuell});
}

} // namespace Tervan::Global::Text
