/*
 * Collects C# source in one growing text. A line with a place is wrapped in a #line directive
 * before and #line default after it; if the path or the columns don't allow that, the line is
 * written plain, so the code itself is never lost.
 */
#include "larix/dokument/Schreiber.h"

#include <charconv>

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxSpalte = 65'535; // C# takes no larger one in a #line

} // namespace

// The later members read pfad_, not the parameter, which has been moved from by then. This relies
// on pfad_ being declared first in the class.
Schreiber::Schreiber(std::u16string pfad)
    : pfad_(std::move(pfad)), pfadIstSicher_(PfadSicher(pfad_)), zeilenende_(u") \"" + pfad_ + u"\"\n") {}

void Schreiber::Zeile(Teile teile) {
    text_.append(static_cast<size_t>(Einrueckung) * 4, u' ');
    for (std::u16string_view teil : teile)
        text_ += teil;
    text_ += u'\n';
}

void Schreiber::Zeile(Teile teile, Ort ort, size_t laenge) {
    // The end column is exclusive and at least one past the start: column 7 with length 0 gives 8.
    const size_t ende = static_cast<size_t>(ort.Spalte) + std::max<size_t>(laenge, 1);
    if (!pfadIstSicher_ || ende > MaxSpalte)
        return Zeile(teile);
    char anfang[64];
    char* z = anfang;
    auto schreibe = [&](std::string_view text, size_t zahl) {
        z = std::to_chars(std::copy(text.begin(), text.end(), z), std::end(anfang), zahl).ptr;
    };
    schreibe("#line (", static_cast<size_t>(ort.Zeile));
    schreibe(", ", static_cast<size_t>(ort.Spalte));
    schreibe(") - (", static_cast<size_t>(ort.Zeile));
    schreibe(", ", ende);
    char16_t weit[sizeof(anfang)];
    text_.append(weit, std::copy(anfang, z, weit) - weit).append(zeilenende_);
    Zeile(teile);
    // Without this, the lines that follow would be counted on from the markup place.
    text_ += u"#line default\n";
}

void Schreiber::Reserviere(size_t zeilen) {
    constexpr size_t zeile = 160;
    text_.reserve(zeilen * (zeile + pfad_.size()));
}

bool Schreiber::PfadSicher(std::u16string_view pfad) {
    // A quote would end the file name, and the other characters end a line in C#. Backslashes may
    // stay, since #line knows no escapes.
    return pfad.find_first_of(u"\r\n\"\u0085\u2028\u2029") == pfad.npos;
}

} // namespace Tervan::UI::Larix
