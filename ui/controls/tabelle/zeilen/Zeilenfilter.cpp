/*
 * Reads the filter texts of the columns once into conditions and then tests items against all of
 * them. The constructor tries each wanted value as number, decimal, date and time of day, so that
 * a cell can later be compared by its own type. Zeigt takes an item through the conditions, and
 * Erfuellt decides by the displayed text or through Vergleiche, which falls back on the text when
 * no type fits. The text buffer is shared by all calls, so one filter must not be used by two
 * threads at once.
 */
#include "ui/controls/tabelle/zeilen/Zeilenfilter.h"

#include "basis/text/Kollation.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "basis/zahlen/Zahlformat.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/controls/tabellendaten/Zahlenkiste.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

namespace {

constexpr size_t HoechsteTextlaenge = 65'536;

/// In the order of a dictionary, whatever the case of the letters.
int VergleicheTexte(std::u16string_view a, std::u16string_view b) {
    return Gleich(a, b, GrossKlein::Egal) ? 0 : VergleicheWoerter(NachKlein(a), NachKlein(b));
}

bool Passt(FilterVergleich vergleich, int ergebnis) {
    switch (vergleich) {
    case FilterVergleich::Gleich:
        return ergebnis == 0;
    case FilterVergleich::Ungleich:
        return ergebnis != 0;
    case FilterVergleich::Kleiner:
        return ergebnis < 0;
    case FilterVergleich::KleinerGleich:
        return ergebnis <= 0;
    case FilterVergleich::Groesser:
        return ergebnis > 0;
    // Stands for greater or equal. Enthaelt doesn't get here, as Erfuellt answers it beforehand.
    default:
        return ergebnis >= 0;
    }
}

} // namespace

Zeilenfilter::Zeilenfilter(const DataGridColumnCollection& spalten) {
    const Kultur& kultur = Kultur::Aktuell();
    for (const auto& spalte : spalten)
        if (auto bedingung = Spaltenfilter::Zerlege(spalte->FilterText())) {
            const auto* textspalte = Als<DataGridTextColumn>(spalte);
            const auto zahl = LiesZahl(OhneGruppen(bedingung->Wert, kultur), kultur);
            const auto dezimal = Zellwert::LiesKulturwert<Decimal>(bedingung->Wert, kultur);
            // The format of a text column is passed along, so a date can be typed as the column
            // shows it.
            const auto zeit = Zellwert::LiesKulturwert<DateTime>(
                bedingung->Wert, kultur, textspalte ? textspalte->Format() : std::u16string_view());
            const auto uhrzeit = Zellwert::LiesKulturwert<TimeOnly>(bedingung->Wert, kultur);
            // The condition is moved from last, after all readings of its value. It is kept even
            // when none of them succeeded, and then compares as text.
            stufen_.push_back({spalte, *std::move(bedingung), zahl, dezimal, zeit, uhrzeit});
        }
}

bool Zeilenfilter::Zeigt(Objekt* item) {
    puffer_.resize(HoechsteTextlaenge);
    // An item whose cells can't be read counts as not matching. Without any conditions every item
    // matches.
    return Anwendung::Versuche(
        [&] {
            return std::all_of(stufen_.begin(), stufen_.end(),
                               [&](const Stufe& stufe) { return Erfuellt(stufe, item); });
        },
        false);
}

bool Zeilenfilter::Erfuellt(const Stufe& stufe, Objekt* item) {
    const auto& [wert, vergleich] = stufe.Bedingung;
    const size_t laenge = stufe.Spalte->FormatiereKopie(item, puffer_, Kultur::Aktuell());
    // Points into the shared buffer and holds until the next cell is formatted.
    const auto text = std::u16string_view(puffer_).substr(0, laenge);
    if (vergleich == FilterVergleich::Enthaelt)
        return EnthaeltWort(text, wert);
    // An empty wanted value asks about emptiness: equal shows the empty cells, unequal the filled
    // ones.
    if (wert.empty() && (vergleich == FilterVergleich::Gleich || vergleich == FilterVergleich::Ungleich))
        return text.empty() == (vergleich == FilterVergleich::Gleich);
    const auto ergebnis = Vergleiche(stufe, item, text);
    return ergebnis && Passt(vergleich, *ergebnis);
}

/// As precise as the cell is: its own text means its value.
template <typename T>
int Zeilenfilter::VergleicheZahl(T zahl, const Stufe& stufe) {
    // Large integers lose digits as double: 9007199254740993 would equal 9007199254740992. Values
    // beyond int64_t still take the way through double.
    if constexpr (std::integral<T>)
        if (stufe.Dezimal && std::in_range<int64_t>(zahl))
            return Zellwert::VergleicheWerte(Decimal(int64_t(zahl)), *stufe.Dezimal);
    using F = std::conditional_t<std::is_same_v<T, float>, float, double>;
    // A float cell showing 0.1 is about 0.100000001 as double and would not equal a typed 0.1, so
    // the wanted number is rounded to float as well.
    return Zellwert::VergleicheWerte(F(zahl), F(*stufe.Zahl));
}

/// Nothing for a cell without a value, which is neither less nor greater than any.
std::optional<int> Zeilenfilter::Vergleiche(const Stufe& stufe, Objekt* item,
                                            std::u16string_view text) const {
    const auto* gebunden = Als<DataGridBoundColumn>(stufe.Spalte);
    const auto bindung = gebunden ? gebunden->Binding() : nullptr;
    if (const auto wert = bindung ? bindung->Lies(item) : std::nullopt) {
        std::optional<int> ergebnis;
        const auto* dezimal = Entpacke<Decimal>(*wert);
        if (dezimal && stufe.Dezimal)
            return Zellwert::VergleicheWerte(*dezimal, *stufe.Dezimal);
        if (stufe.Zahl && NimmZahl(wert->get(), [&](auto zahl) { ergebnis = VergleicheZahl(zahl, stufe); }))
            return ergebnis;
        const auto* zeit = Entpacke<DateTime>(*wert);
        const auto* tag = Entpacke<DateOnly>(*wert);
        if (stufe.Zeit && (zeit || tag))
            return Zellwert::VergleicheWerte(zeit ? *zeit : tag->Datum, *stufe.Zeit);
        if (const auto* uhrzeit = Entpacke<TimeOnly>(*wert); uhrzeit && stufe.Uhrzeit)
            return Zellwert::VergleicheWerte(*uhrzeit, *stufe.Uhrzeit);
        // Only unequal goes on to the text, so a cell without a value is shown for "not 5" but for
        // no other comparison with 5.
        if (!*wert && stufe.Bedingung.Vergleich != FilterVergleich::Ungleich)
            return std::nullopt;
    }
    // Reached without a binding, or when cell and wanted value have no type in common.
    return VergleicheTexte(text, stufe.Bedingung.Wert);
}

} // namespace Tervan::UI::Controls
