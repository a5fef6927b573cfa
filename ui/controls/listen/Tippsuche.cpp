#include "ui/controls/listen/Tippsuche.h"

#include "basis/text/Text.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/Textergaenzung.h"
#include "ui/controls/listen/Waehlbar.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

int32_t Tippsuche::Finde(const Eingabe::TextInputEventArgs& e, const ItemsControl& liste, int32_t bezug,
                         int32_t hoechstens) {
    constexpr size_t MaxLaenge = 64;
    const int32_t anzahl = liste.AnzeigeAnzahl();
    if (anzahl == 0 || e.Zeichen < 32)
        return -1;
    const bool neu = !Laeuft(e.Zeit) || bezug != ort_; // somebody has gone elsewhere
    if (neu && e.Zeichen == U' ')
        return -1; // the next one is to select
    zeit_ = e.Zeit;
    ort_ = bezug;
    if (neu)
        gesucht_.clear();
    std::u16string zeichen;
    HaengeSkalarAn(zeichen, e.Zeichen);
    if (gesucht_.size() < MaxLaenge)
        gesucht_ += zeichen;
    bool wiederholt = gesucht_.size() % zeichen.size() == 0;
    for (size_t i = 0; wiederholt && i < gesucht_.size(); i++)
        wiederholt = gesucht_[i] == zeichen[i % zeichen.size()];

    const std::u16string& gesucht = wiederholt ? zeichen : gesucht_;
    const int64_t anfang = std::max(0, bezug + (neu || wiederholt ? 1 : 0));
    for (int64_t i = 0; i < std::min(anzahl, hoechstens); i++) {
        const auto index = int32_t((anfang + i) % anzahl);
        if (Textergaenzung::BeginntMit(Textergaenzung::TextVon(liste.LiesElement(index)), gesucht, false) &&
            Waehlbar::Ist(liste, index))
            return ort_ = index;
    }
    return -1;
}

} // namespace Tervan::UI::Controls
