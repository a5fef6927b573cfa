/*
 * Builds input events for pointer, wheel, keys, text, composition and drops. The factories bring
 * doubtful values into range, so that whoever handles an event need not do so, and those that are
 * given a kind refuse one that does not fit. ToString lists the fields for display.
 */
#include "ui/core/eingabe/EingabeEreignis.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Eingabe {

namespace {

// The bounds rely on the order of the enum's values. The wheel is refused even where it lies
// between them, because it has its own factory.
void PruefeArt(EingabeArt art, EingabeArt von, EingabeArt bis, const char16_t* meldung) {
    if (art < von || art > bis || art == EingabeArt::ZeigerRad)
        throw ArgumentOutOfRangeException(u"art", meldung, WertText(int(art)));
}

// NaN and infinity become 0, while finite values are cut: 250 gives 100.
double BegrenzeRad(double delta) { return std::isfinite(delta) ? Begrenze(delta, -100.0, 100.0) : 0; }

} // namespace

EingabeEreignis EingabeEreignis::Zeiger(EingabeArt art, uint32_t id, Eingabe::ZeigerArt zeigerArt,
                                        Media::Point ort, ZeigerTasten tasten, ZeigerTasten geaendert,
                                        ModifierKeys modifikatoren, int64_t zeit, float druck) {
    PruefeArt(art, EingabeArt::ZeigerGedrueckt, EingabeArt::ZeigerAbgebrochen,
              u"Keine Zeigerart (für das Rad gilt EingabeEreignis.Rad).");
    // Pressure ends up between 0 and 1: 1.5 becomes 1, and negative values and NaN become 0, since
    // neither is greater than 0.
    return {.Art = art,
            .Zeit = zeit,
            .ZeigerId = id,
            .ZeigerArt = zeigerArt,
            .Position = ort,
            .Tasten = tasten,
            .GeaenderteTaste = geaendert,
            .Druck = druck > 0 ? std::min(druck, 1.0f) : 0,
            .Modifikatoren = modifikatoren};
}

EingabeEreignis EingabeEreignis::Rad(uint32_t id, Media::Point ort, double x, double y,
                                     ModifierKeys modifikatoren, int64_t zeit) {
    return {.Art = EingabeArt::ZeigerRad,
            .Zeit = zeit,
            .ZeigerId = id,
            .Position = ort,
            .RadX = BegrenzeRad(x),
            .RadY = BegrenzeRad(y),
            .Modifikatoren = modifikatoren};
}

EingabeEreignis EingabeEreignis::Taste(bool gedrueckt, Eingabe::Key key, ModifierKeys modifikatoren,
                                       bool wiederholung, int64_t zeit) {
    // A release is never a repetition, whatever the caller says.
    return {.Art = gedrueckt ? EingabeArt::TasteGedrueckt : EingabeArt::TasteLosgelassen,
            .Zeit = zeit,
            .Key = key,
            .Modifikatoren = modifikatoren,
            .Wiederholung = gedrueckt && wiederholung};
}

EingabeEreignis EingabeEreignis::Text(char32_t zeichen, ModifierKeys modifikatoren, int64_t zeit) {
    return {.Art = EingabeArt::Text, .Zeit = zeit, .Modifikatoren = modifikatoren, .Zeichen = zeichen};
}

EingabeEreignis EingabeEreignis::Komposition(EingabeArt art, std::u16string_view text, int32_t cursor,
                                             int64_t zeit) {
    PruefeArt(art, EingabeArt::KompositionBeginn, EingabeArt::KompositionEnde, u"Keine Kompositionsart.");
    // Only text still being composed is shortened; the final text is kept whole.
    if (art != EingabeArt::KompositionEnde)
        text = Kuerze(text, MaxKomposition);
    // Done after the shortening, so the cursor fits the text that remains. With 4 units, both -1
    // and 9 give 4.
    size_t ort = cursor < 0 ? text.size() : std::min(size_t(cursor), text.size());
    // A cursor between the two halves of a surrogate pair steps back before it: 1 becomes 0 when
    // the text starts with such a pair.
    if (IstImPaar(text, ort))
        ort--;
    return {.Art = art,
            .Zeit = zeit,
            .KompositionsText = std::u16string(text),
            .KompositionsCursor = int32_t(ort)};
}

EingabeEreignis EingabeEreignis::Ablage(EingabeArt art, Media::Point ort, Ref<DataObject> daten,
                                        DragDropEffects erlaubt, ModifierKeys modifikatoren, int64_t zeit) {
    PruefeArt(art, EingabeArt::AblageDarueber, EingabeArt::AblageAbgelegt, u"Keine Art einer Ablage.");
    // The data may be null here; NimmAblage copes with that. Bits outside the known effects are
    // dropped.
    return {.Art = art,
            .Zeit = zeit,
            .Position = ort,
            .Modifikatoren = modifikatoren,
            .Daten = std::move(daten),
            .Erlaubt = erlaubt & DragDropEffects::All};
}

EingabeEreignis EingabeEreignis::Zurueck(int64_t zeit) { return {.Art = EingabeArt::Zurueck, .Zeit = zeit}; }

std::u16string EingabeEreignis::ToString() const {
    // IstZeiger is computed, not a field, so it is added last to both names and values, which must
    // keep the same order.
    auto text = [&](const auto&... felder) {
        const std::u16string werte[] = {WertText(felder)..., WertText(IstZeiger())};
        return VerbundText(Typname, std::u16string(Feldnamen) + u", IstZeiger", werte);
    };
    return std::apply(text, Felder());
}

} // namespace Tervan::UI::Eingabe
