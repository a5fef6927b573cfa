#include "larix/dokument/Schreiber.h"

#include <charconv>

namespace Tervan::UI::Larix {

namespace {

constexpr size_t MaxSpalte = 65'535; // C# takes no larger one in a #line

} // namespace

void Schreiber::Zeile(Teile teile) {
    text_.append(static_cast<size_t>(Einrueckung) * 4, u' ');
    for (std::u16string_view teil : teile)
        text_ += teil;
    text_ += u'\n';
}

void Schreiber::Zeile(Teile teile, Ort ort, size_t laenge) {
    const size_t ende = static_cast<size_t>(ort.Spalte) + std::max<size_t>(laenge, 1);
    if (!pfadIstSicher_ || ende > MaxSpalte)
        return Zeile(teile);
    HaengeAn(u"#line (", ort.Zeile);
    HaengeAn(u", ", ort.Spalte);
    HaengeAn(u") - (", ort.Zeile);
    HaengeAn(u", ", static_cast<int32_t>(ende));
    text_.append(u") \"").append(pfad_).append(u"\"\n");
    Zeile(teile);
    text_ += u"#line default\n";
}

void Schreiber::HaengeAn(std::u16string_view text, int32_t zahl) {
    char ziffern[12];
    text_.append(text).append(ziffern, std::to_chars(ziffern, std::end(ziffern), zahl).ptr);
}

bool Schreiber::PfadSicher(std::u16string_view pfad) {
    return pfad.find_first_of(u"\r\n\"\u0085\u2028\u2029") == pfad.npos;
}

} // namespace Tervan::UI::Larix
