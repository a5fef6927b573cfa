/*
 * Feeds arbitrary bytes to the reader as text and aborts on a broken promise. Pruefe walks the
 * tree and looks up each place in the text again with TextAb, which counts lines apart from the
 * reader. Attribute values also go through ErweiterungsLeser and PfadPruefer, whatever they were
 * meant for.
 */
#include "basis/text/Text.h"
#include "larix/dokument/Abhaengigkeiten.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/dokument/LarixLeser.h"
#include "larix/dokument/PfadPruefer.h"

#include <cstdlib>

// Any text gives a document or a diagnosis, and every place that either names lies in the text.

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

void Verlange(bool bedingung) {
    if (!bedingung)
        std::abort();
}

/// What stands at a place, to the end of the text.
std::u16string_view TextAb(std::u16string_view text, Ort ort) {
    for (int32_t zeile = 1; zeile < ort.Zeile; zeile++) {
        size_t ende = text.find_first_of(u"\n\r\u0085\u2028\u2029");
        Verlange(ende != text.npos);
        // Cuts off one line with its break; "\r\n" is one break of two characters.
        text.remove_prefix(ende + (text.substr(ende).starts_with(u"\r\n") ? 2 : 1));
    }
    // A place may lie just behind the last character, as with a fault at the end of the text.
    Verlange(ort.Spalte >= 1 && static_cast<size_t>(ort.Spalte) <= text.size() + 1);
    return text.substr(static_cast<size_t>(ort.Spalte) - 1);
}

void PruefeWert(std::u16string_view wert) {
    Textfehler fehler;
    Verlange(ErweiterungsLeser::Lies(wert, fehler) || fehler.Stelle <= wert.size());
    if (auto pfadfehler = PfadPruefer::Pruefe(wert))
        Verlange(pfadfehler->Stelle <= wert.size());
}

void Pruefe(const LxKnoten& knoten, std::u16string_view text) {
    std::u16string_view ab = TextAb(text, knoten.Ort);
    // The place of an element is that of its prefix, if it has one: for "x:Name" the name follows
    // the colon. Without a colon, npos + 1 wraps to 0 and the search starts at the front.
    Verlange(knoten.IstText() || ab.starts_with(knoten.Name) ||
             ab.substr(ab.find(u':') + 1).starts_with(knoten.Name));
    for (const LxAttribut& attribut : knoten.Attribute) {
        TextAb(text, attribut.Ort);
        Verlange(!attribut.Unveraendert || TextAb(text, attribut.WertOrt).starts_with(attribut.Wert));
        PruefeWert(attribut.Wert);
    }
    for (const LxKnoten& kind : knoten.Kinder)
        Pruefe(kind, text);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    std::u16string text = VonUtf8({reinterpret_cast<const char*>(daten), laenge});
    // UTF-8 has no halves of surrogate pairs: some private characters stand for them.
    for (char16_t& c : text)
        c = c >= 0xE000 && c < 0xE800 ? c - 0x800 : c;

    Dokument dokument = LarixLeser::Lies(u"a/b.larix", text);
    Verlange(dokument.Wurzel.has_value() == dokument.Diagnosen.empty() && dokument.Diagnosen.size() <= 1);
    if (dokument.Wurzel)
        Pruefe(*dokument.Wurzel, text);
    else
        TextAb(text, dokument.Diagnosen[0].Ort);
    // The result is not looked at; only a crash would count.
    Abhaengigkeiten::Waehle(dokument, {});
    return 0;
}
