/*
 * Turns the bytes of an XML file into UTF-16. XmlText first looks for UTF-16 in the first two
 * bytes, then for an encoding named in the declaration, which ICU converts, and otherwise demands
 * strict UTF-8. Bytes that don't fit throw an XmlException at offset 0.
 */
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "basis/xml/Xml.h"

#include <unicode/ucnv.h>

namespace Tervan {

namespace {

std::u16string AusUtf16(std::span<const uint8_t> bytes, bool klein) {
    std::u16string text(bytes.size() / 2, 0);
    // klein puts the low byte first: 41 00 becomes 0x0041, as 00 41 does without it. A byte order
    // mark stays in the text as U+FEFF, which XmlLeser passes over.
    for (size_t i = 0; i < text.size(); i++)
        text[i] = static_cast<char16_t>(bytes[2 * i + !klein] | bytes[2 * i + klein] << 8);
    return text;
}

/// The value of "encoding" in the declaration at the start, if there is one.
std::string GenannteKodierung(std::string_view datei) {
    // Without "?>" the search is limited to the first 200 bytes.
    const std::string_view deklaration = datei.substr(0, std::min(datei.find("?>"), size_t{200}));
    // A step that finds nothing hands npos on to the next, so the last line alone decides.
    const size_t name = deklaration.starts_with("<?xml") ? deklaration.find("encoding") : std::string::npos;
    const size_t auf = name == std::string::npos ? name : deklaration.find_first_of("\"'", name);
    const size_t zu = auf == std::string::npos ? auf : deklaration.find(deklaration[auf], auf + 1);
    return zu == std::string::npos ? "" : std::string(deklaration.substr(auf + 1, zu - auf - 1));
}

std::u16string AusKodierung(std::string_view datei, const std::string& kodierung) {
    UErrorCode fehler = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, decltype(&ucnv_close)> wandler(ucnv_open(kodierung.c_str(), &fehler),
                                                                     &ucnv_close);
    // ICU counts in int32_t. At the largest size allowed, 1,073,741,823, the buffer below has
    // 2,147,483,647 units, which just fits.
    if (U_FAILURE(fehler) || datei.size() > INT32_MAX / 2)
        throw XmlException(u"Die Kodierung „" + VonUtf8(kodierung) + u"“ ist unbekannt.", 0);
    // By default ICU would put U+FFFD for invalid bytes; with STOP they become an error.
    ucnv_setToUCallBack(wandler.get(), UCNV_TO_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &fehler);
    // No byte becomes more than two units.
    std::u16string text(2 * datei.size() + 1, 0);
    const int32_t laenge = ucnv_toUChars(wandler.get(), text.data(), static_cast<int32_t>(text.size()),
                                         datei.data(), static_cast<int32_t>(datei.size()), &fehler);
    if (U_FAILURE(fehler))
        throw XmlException(u"Der Text passt nicht zur Kodierung „" + VonUtf8(kodierung) + u"“.", 0);
    text.resize(static_cast<size_t>(laenge));
    return text;
}

} // namespace

std::u16string XmlText(std::span<const uint8_t> datei) {
    // Without a mark, "<" next to a zero byte shows UTF-16 and its byte order.
    auto beginnt = [&](int a, int b) { return datei.size() > 1 && datei[0] == a && datei[1] == b; };
    if (beginnt(0xFF, 0xFE) || beginnt('<', 0))
        return AusUtf16(datei, true);
    if (beginnt(0xFE, 0xFF) || beginnt(0, '<'))
        return AusUtf16(datei, false);

    const std::string kodierung = GenannteKodierung(AlsZeichen(datei));
    const std::u16string name = VonUtf8(kodierung);
    if (!kodierung.empty() && !Gleich(name, u"utf-8", GrossKlein::EgalAscii) &&
        !Gleich(name, u"utf8", GrossKlein::EgalAscii))
        return AusKodierung(AlsZeichen(datei), kodierung);
    if (auto text = VonUtf8Streng(AlsZeichen(datei)))
        return *std::move(text);
    throw XmlException(u"Der Text ist kein UTF-8.", 0);
}

} // namespace Tervan
