#include "larix/dokument/Schreiber.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Larix {

namespace {

constexpr int32_t MaxSpalte = 65'535; // C# takes no larger one in a #line

} // namespace

void Schreiber::Zeile(std::u16string_view text) {
    text_.append(static_cast<size_t>(Einrueckung) * 4, u' ').append(text).append(1, u'\n');
}

void Schreiber::Zeile(std::u16string_view text, Ort ort, int32_t laenge) {
    int32_t ende = ort.Spalte + std::max(laenge, 1);
    if (!pfadIstSicher_ || ende > MaxSpalte)
        return Zeile(text);
    text_ += Formatiere(u"#line ({0}, {1}) - ({0}, {2}) \"{3}\"\n", ort.Zeile, ort.Spalte, ende, pfad_);
    Zeile(text);
    text_ += u"#line default\n";
}

bool Schreiber::PfadSicher(std::u16string_view pfad) {
    return pfad.find_first_of(u"\r\n\"\u0085\u2028\u2029") == pfad.npos;
}

} // namespace Tervan::UI::Larix
