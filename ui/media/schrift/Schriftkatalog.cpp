#include "ui/media/schrift/Schriftkatalog.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/json/JsonForm.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Media {

namespace {

/// Stands before the text. A name with one wrong letter would stay wrong for as long as its file does.
std::string Pruefsumme(std::string_view text) {
    return NachUtf8(HexText(std::hash<std::string_view>()(text), 16));
}

} // namespace

Schriftkatalog Schriftkatalog::Lies(std::u16string_view pfad) {
    constexpr int64_t hoechstens = 64 << 20;
    try {
        const Bytes inhalt = LiesDatei(pfad, hoechstens);
        const std::string_view ganz = AlsZeichen(inhalt),
                               text = ganz.substr(std::min<size_t>(ganz.size(), 16));
        if (ganz.substr(0, 16) == Pruefsumme(text))
            return VonJson<Schriftkatalog>(Json::Lies(text));
    } catch (const Ausnahme&) {
        // The fonts themselves are still there.
    }
    return {};
}

void Schriftkatalog::Schreibe(std::u16string_view pfad) const {
    const std::string text = NachJson(*this).Schreibe();
    LegeOrdnerAn(Pfad::Ordner(pfad));
    ErsetzeDatei(pfad, AlsBytes(Pruefsumme(text) + text));
}

} // namespace Tervan::UI::Media
