/*
 * Gives the plain PDF values their text form and keeps a dictionary as a list in order of entry,
 * searched from the front.
 */
#include "global/pdf/PdfObject.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Global::Pdf {

std::u16string PdfObjectId::ToString() const {
    return ZahlText(ObjectNumber) + u" " + ZahlText(Generation) + u" R";
}

std::u16string PdfInteger::ToString() const { return ZahlText(Value); }

PdfName::PdfName(std::string value) : value_(std::move(value)) {
    // The writer adds the slash itself and would write one in the value as #2F.
    if (value_.starts_with('/'))
        throw ArgumentException(u"Der Wert darf keinen fuehrenden Schraegstrich enthalten.", u"value");
}

std::u16string PdfName::ToString() const { return u"/" + VonUtf8(value_); }

std::u16string PdfString::ToString() const { return u"PdfString[" + ZahlText(Bytes.size()) + u" bytes]"; }

PdfDictionary::PdfDictionary(std::initializer_list<Entry> entries) : entries_(entries) {}

bool PdfDictionary::Contains(std::string_view key) const {
    return std::ranges::find(entries_, key, &Entry::Key) != entries_.end();
}

PdfObject& PdfDictionary::operator[](std::string_view key) {
    auto fund = std::ranges::find(entries_, key, &Entry::Key);
    // A new entry starts as the integer 0, the first kind of the variant. Adding one can move the
    // others, so a reference got earlier must not be used afterwards.
    return fund != entries_.end() ? fund->Value : entries_.emplace_back(Entry{std::string(key), {}}).Value;
}

void HaengeHexAn(std::string& text, uint16_t wert) {
    // Goes from the highest four bits down, so zeros in front stay: 0x41 becomes 0041.
    for (int stelle = 12; stelle >= 0; stelle -= 4)
        text += "0123456789ABCDEF"[wert >> stelle & 15];
}

} // namespace Tervan::Global::Pdf
