/*
 * Turns typed characters into the index of the item they lead to. Finde gathers characters into
 * one search text as long as they come quickly and the caller's reference item is still the
 * remembered one; otherwise it begins a new text. A hit is remembered by index and by weak
 * reference, and the next call compares both, so each call builds on the one before.
 */
#include "ui/controls/listen/Tippsuche.h"

#include "basis/text/Text.h"
#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/listen/Textergaenzung.h"
#include "ui/controls/listen/Waehlbar.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

namespace {

Ref<Objekt> Bei(const ItemsControl& liste, int32_t ort) {
    return ort >= 0 && ort < liste.AnzeigeAnzahl() ? liste.LiesElement(ort) : nullptr;
}

/// The first selectable item from `anfang` on, and then from the start, whose text begins like that; -1 for
/// none.
int32_t Suche(const ItemsControl& liste, std::u16string_view gesucht, int64_t anfang, int32_t hoechstens) {
    const int32_t anzahl = liste.AnzeigeAnzahl();
    // An empty list does not enter the loop, so the modulo has no zero divisor. The sum is 64 bits
    // wide and cannot overflow.
    for (int64_t i = 0; i < std::min(anzahl, hoechstens); i++) {
        const auto index = int32_t((anfang + i) % anzahl);
        if (Textergaenzung::BeginntMit(Textergaenzung::TextVon(liste.LiesElement(index)), gesucht, false) &&
            Waehlbar::Ist(liste, index))
            return index;
    }
    return -1;
}

} // namespace

void Tippsuche::Merke(const ItemsControl& liste, int32_t ort) {
    ort_ = ort;
    element_ = Bei(liste, ort);
}

/// Others may have come above it.
bool Tippsuche::StehtNochBei(const ItemsControl& liste, int32_t ort) const {
    const Ref<Objekt> element = element_.Hole();
    return ort == ort_ || (element && element == Bei(liste, ort));
}

int32_t Tippsuche::Finde(const Eingabe::TextInputEventArgs& e, const ItemsControl& liste, int32_t bezug,
                         int32_t hoechstens) {
    constexpr size_t MaxLaenge = 64;
    if (e.Zeichen < 32)
        return -1;
    const bool neu = !Laeuft(e.Zeit) || !StehtNochBei(liste, bezug); // somebody has gone elsewhere
    if (neu && e.Zeichen == U' ')
        return -1; // the next one is to select
    zeit_ = e.Zeit;
    Merke(liste, bezug);
    if (neu)
        gesucht_.clear();
    std::u16string zeichen;
    HaengeSkalarAn(zeichen, e.Zeichen);
    if (gesucht_.size() < MaxLaenge)
        gesucht_ += zeichen;
    bool wiederholt = gesucht_.size() % zeichen.size() == 0;
    for (size_t i = 0; wiederholt && i < gesucht_.size(); i++)
        wiederholt = gesucht_[i] == zeichen[i % zeichen.size()];

    // A new or repeated letter starts behind the current item, a longer text at the item itself.
    // With anna, anton, berta and anna current, "a" leads to anton; "n" then makes "an" and stays
    // there, while a second "a" would wrap round to anna.
    const int64_t anfang = std::max(0, bezug + (neu || wiederholt ? 1 : 0));
    const int32_t index = Suche(liste, wiederholt ? zeichen : gesucht_, anfang, hoechstens);
    if (index >= 0)
        Merke(liste, index);
    return index;
}

bool Tippsuche::GehtWeiterMitLeerzeichen(int64_t zeit, const ItemsControl& liste, int32_t hoechstens) const {
    return Laeuft(zeit) && Suche(liste, gesucht_ + u' ', 0, hoechstens) >= 0;
}

} // namespace Tervan::UI::Controls
