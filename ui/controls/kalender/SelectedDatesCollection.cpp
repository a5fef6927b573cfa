/*
 * Holds the selected days twice, in their order in tage_ and for quick lookup in menge_, and keeps
 * the two equal. Days that are to be added are checked against the mode and the blocked days, then
 * both containers change, and only then does Melde tell of it. Melde gathers the changes in weg_
 * and dazu_, from where folge_ passes them to handlers that may change the selection again.
 */
#include "ui/controls/kalender/SelectedDatesCollection.h"

#include "basis/zahlen/Zahl.h"
#include "ui/controls/kalender/CalendarBlackoutDatesCollection.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

std::optional<DateTime> SelectedDatesCollection::Kleinster() const {
    return tage_.empty() ? std::nullopt : std::optional(*std::ranges::min_element(tage_));
}
std::optional<DateTime> SelectedDatesCollection::Groesster() const {
    return tage_.empty() ? std::nullopt : std::optional(*std::ranges::max_element(tage_));
}
bool SelectedDatesCollection::EnthaeltTagIn(DateTime von, DateTime bis) const {
    return std::ranges::any_of(tage_, [&](DateTime tag) { return tag >= von && tag <= bis; });
}

void SelectedDatesCollection::PruefeModus() const {
    if (modus_ == CalendarSelectionMode::None)
        throw InvalidOperationException(u"Der Kalender erlaubt keine Auswahl (SelectionMode = None).");
}
bool SelectedDatesCollection::IstGesperrt(DateTime tag) const {
    const auto sperren = sperren_.Hole();
    return sperren && sperren->Contains(tag);
}

void SelectedDatesCollection::Nimm(Tage tage) {
    tage_ = std::move(tage);
    menge_ = {tage_.begin(), tage_.end()};
}

void SelectedDatesCollection::Add(DateTime tag) {
    tag = tag.Datum();
    // A day that is selected already is no error, whatever the mode.
    if (Contains(tag))
        return;
    // The checks come before the first change, so that a failing call leaves the selection as it
    // was.
    PruefeModus();
    if (modus_ == CalendarSelectionMode::SingleDate && !tage_.empty())
        throw InvalidOperationException(
            u"Der Kalender erlaubt nur einen gewählten Tag (SelectionMode = SingleDate).");
    if (IstGesperrt(tag))
        throw ArgumentOutOfRangeException(u"item", u"Der Tag ist gesperrt.");
    Tage weg;
    if (modus_ == CalendarSelectionMode::SingleRange) {
        weg = std::exchange(tage_, {});
        menge_.clear();
    } else if (Count() >= MaxTage) {
        throw ArgumentOutOfRangeException(u"item", u"Es sind höchstens " + ZahlText(MaxTage) +
                                                       u" gewählte Tage möglich.");
    }
    tage_.push_back(tag);
    menge_.insert(tag);
    Melde(weg, {tag});
}

bool SelectedDatesCollection::Remove(DateTime tag) {
    tag = tag.Datum();
    if (!menge_.erase(tag))
        return false;
    std::erase(tage_, tag);
    Melde({tag}, {});
    return true;
}

void SelectedDatesCollection::Clear() {
    const Tage weg = tage_;
    Nimm({});
    Melde(weg, {});
}

void SelectedDatesCollection::Ersetze(DateTime tag) {
    tag = tag.Datum();
    PruefeModus();
    if (IstGesperrt(tag))
        throw ArgumentOutOfRangeException(u"tag", u"Der Tag ist gesperrt.");
    const Tage weg = tage_;
    if (weg == Tage{tag})
        return;
    Nimm({tag});
    Melde(weg, {tag});
}

std::optional<DateTime> SelectedDatesCollection::AddRangeGekappt(DateTime von, DateTime bis, bool ersetzen,
                                                                 int32_t hoechstens, const Sperre& gesperrt) {
    using enum CalendarSelectionMode;
    if (modus_ == None)
        return std::nullopt;
    von = von.Datum();
    const int32_t schritt = von <= bis.Datum() ? 1 : -1;
    // Both ends count: from the 5th to the 3rd there are 3 days, taken as 5, 4, 3.
    const int64_t laenge = std::abs((bis.Datum() - von).count()) / DateTime::TicksAmTag + 1;
    hoechstens = std::clamp(hoechstens, 1, MaxTage);

    const Tage vorher = tage_;
    // In SingleDate mode, Ersetze compares with the old selection itself and must still find it.
    if (ersetzen && modus_ != SingleDate)
        Nimm({});
    Tage dazu;
    std::optional<DateTime> letzter, tag = von;
    // The counter ends the loop before a step beyond the end of the calendar would be read.
    // Blocked days use up steps, too.
    for (int64_t i = 0; i < std::min<int64_t>(laenge, hoechstens); i++, tag = tag->PlusTage(schritt)) {
        if (IstGesperrt(*tag) || (gesperrt && gesperrt(*tag))) {
            if (modus_ == SingleRange)
                break;
            continue;
        }
        if (modus_ == SingleDate) {
            Ersetze(*tag);
            return tag;
        }
        // Without `ersetzen`, the days selected before count towards the limit.
        if (Count() >= hoechstens)
            break;
        if (menge_.insert(*tag).second) {
            tage_.push_back(*tag);
            dazu.push_back(*tag);
        }
        // A day that was selected already counts as reached.
        letzter = tag;
    }
    if (!ersetzen || vorher.empty()) {
        Melde({}, dazu);
    } else if (dazu.empty() || (dazu.size() == vorher.size() &&
                                std::ranges::all_of(vorher, [&](DateTime t) { return Contains(t); }))) {
        Nimm(vorher); // in its order, too: nobody hears of another first day
    } else {
        // Whole lists and not the difference: when 4 to 6 replaces 3 to 5, handlers hear of 3, 4,
        // 5 as gone and of 4, 5, 6 as new.
        Melde(vorher, dazu);
    }
    return letzter;
}

void SelectedDatesCollection::Melde(const Tage& weg, const Tage& dazu) {
    if (weg.empty() && dazu.empty())
        return;
    weg_.insert(weg_.end(), weg.begin(), weg.end());
    dazu_.insert(dazu_.end(), dazu.begin(), dazu.end());
    // A handler that changes the selection comes back here one level deeper. The second function
    // adds its two answers instead of joining them with ||, so that both lists are emptied in any
    // case.
    folge_.Melde(
        [this] {
            // Taken out before the handlers run, so that what they change is gathered afresh and
            // nothing is told twice.
            const Tage weg = std::exchange(weg_, {}), dazu = std::exchange(dazu_, {});
            if (weg.empty() && dazu.empty())
                return false;
            Sammler fehler;
            SignalArgs::RufeAlle(fehler, Geaendert, weg, dazu);
            SignalArgs::Wirf(fehler);
            return true;
        },
        [this] { return !std::exchange(weg_, {}).empty() + !std::exchange(dazu_, {}).empty() > 0; },
        u"Die Handler der gewählten Tage lösen sich immer wieder selbst aus; weitere Meldungen entfallen.");
}

} // namespace Tervan::UI::Controls
