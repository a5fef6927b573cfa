/*
 * Keeps pictures in a list ordered by last use, with a map from key to list position beside it.
 * Hole moves a hit to the front, and Lege drops entries from the back until the new picture fits.
 * List, map and byte count change together under one lock.
 */
#include "ui/media/Bildcache.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

Bildcache::Bildcache(int64_t maxBytes) : maxBytes_(maxBytes) {
    if (maxBytes < 0)
        throw ArgumentOutOfRangeException(u"maxBytes");
}

Bildcache& Bildcache::Standard() {
    // Never destroyed: pictures may still be in use while the process ends.
    static auto& cache = *new Bildcache(256 << 20);
    return cache;
}

int64_t Bildcache::Groesse(const BitmapSource& bild) {
    // Four bytes a pixel and a third more, rounded down: 10 by 1 pixels count for 160 / 3 = 53.
    // Widening comes first, so the product cannot overflow 32 bits.
    return int64_t{bild.PixelWidth()} * bild.PixelHeight() * 16 / 3;
}

Ref<BitmapSource> Bildcache::Hole(std::u16string_view schluessel) {
    std::lock_guard halter(sperre_);
    auto ort = orte_.find(schluessel);
    if (ort == orte_.end())
        return nullptr;
    // Splicing leaves iterators valid, so the map needs no update.
    eintraege_.splice(eintraege_.begin(), eintraege_, ort->second);
    return ort->second->Bild;
}

void Bildcache::Lege(std::u16string_view schluessel, Ref<BitmapSource> bild) {
    if (!bild)
        throw ArgumentNullException(u"bild");
    int64_t groesse = Groesse(*bild);
    // Declared before the lock and therefore destroyed after it is released.
    Eintraege fort;
    std::lock_guard halter(sperre_);
    if (auto ort = orte_.find(schluessel); ort != orte_.end())
        Entferne(ort->second, fort);
    if (groesse > maxBytes_)
        return;
    while (bytes_ + groesse > maxBytes_)
        Entferne(std::prev(eintraege_.end()), fort);
    eintraege_.push_front({std::u16string(schluessel), std::move(bild)});
    // The map's key is a view into the entry's own string, as the caller's text may not last.
    orte_.emplace(eintraege_.front().Schluessel, eintraege_.begin());
    bytes_ += groesse;
}

void Bildcache::Entferne(Eintraege::iterator eintrag, Eintraege& fort) {
    bytes_ -= Groesse(*eintrag->Bild);
    orte_.erase(eintrag->Schluessel);
    fort.splice(fort.end(), eintraege_, eintrag);
}

} // namespace Tervan::UI::Media
