/*
 * Writes a DateTime as text, leaving out the time at midnight, and reads such text strictly by
 * position.
 */
#include "basis/zahlen/DateTime.h"

#include "basis/zahlen/Zahl.h"

namespace Tervan {

std::u16string DateTime::ToString() const {
    std::u16string text = DezimalText(uint64_t(Jahr()), 4) + u'-' + DezimalText(uint64_t(Monat()), 2) + u'-' +
                          DezimalText(uint64_t(Tag()), 2);
    if (Uhrzeit() != TimeSpan())
        text += u'T' + Uhrzeit().ToString();
    return text;
}

std::optional<DateTime> DateTime::Lies(std::u16string_view text) {
    constexpr std::u16string_view form = u"0000-00-00T00:00:00";
    if (text.size() != 10 && text.size() != 16 && text.size() != form.size())
        return std::nullopt;
    int32_t teile[6]{}, i = 0;
    // A 0 in form asks for a digit, anything else for itself. Each separator moves on to the next
    // part, so "2026-12-24T14:05" fills 2026, 12, 24, 14 and 5 and leaves the seconds at 0.
    for (size_t ort = 0; ort < text.size(); ort++) {
        const bool ziffer = text[ort] >= u'0' && text[ort] <= u'9';
        if (form[ort] == u'0' ? !ziffer : text[ort] != form[ort])
            return std::nullopt;
        if (ziffer)
            teile[i] = teile[i] * 10 + (text[ort] - u'0');
        else
            i++;
    }
    const auto [jahr, monat, tag, stunde, minute, sekunde] = teile;
    // The month is checked before TageIn uses it, and all of this before the constructor, which
    // needs a day that exists.
    if (jahr < 1 || monat < 1 || monat > 12 || tag < 1 || tag > TageIn(jahr, monat) || stunde > 23 ||
        minute > 59 || sekunde > 59)
        return std::nullopt;
    return DateTime(jahr, monat, tag, std::chrono::seconds(stunde * 3600 + minute * 60 + sekunde));
}

} // namespace Tervan
