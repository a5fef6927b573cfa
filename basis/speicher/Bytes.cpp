/*
 * Puts a vector into shared ownership and cuts checked parts that keep the same memory alive.
 */
#include "basis/speicher/Bytes.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan {

Bytes::Bytes(std::vector<uint8_t> daten) {
    auto halter = std::make_shared<const std::vector<uint8_t>>(std::move(daten));
    // Has to come before the next line, which empties `halter`.
    daten_ = *halter;
    halter_ = std::move(halter);
}

Bytes Bytes::Teil(size_t ab, size_t anzahl) const { return {Ausschnitt(daten_, ab, anzahl), halter_}; }

void WirfLesenJenseits() {
    throw ArgumentOutOfRangeException(u"ort", u"Die Daten enden vor der gelesenen Stelle.");
}

} // namespace Tervan
