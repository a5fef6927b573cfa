/*
 * Keeps a start button and a selector in step with a list of start profiles. A new list comes in
 * through `Setze`, which settles what is selected without raising `Gewechselt`. A selection
 * changed by the user or by `Waehle` goes through the selector's handler, which raises it.
 * `gewuenscht_` tells a wish from a mere default, and `setzt_` keeps the handler quiet while the
 * list is rebuilt.
 */
#include "app/fenster/StartLeiste.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::Studio::App {

void StartLeiste::Aufbau() {
    Auswahl->Automation().SetName(u"Startprofil");
    Auswahl->SetMinWidth(180);
    Auswahl->AddHandler(UI::Controls::Selector::SelectionChangedEvent,
                        [this](UI::UIElement&, UI::Controls::SelectionChangedEventArgs&) {
                            if (setzt_)
                                return;
                            gewuenscht_ = true;
                            Zeige();
                            // Receivers get a copy, so the entry stays valid even if one of them
                            // calls `Setze` and replaces `profile_`.
                            if (const auto* eintrag = Gewaehlt())
                                Gewechselt(StartprofilEintrag(*eintrag));
                        });
    Setze({}, {});
}

const StartprofilEintrag* StartLeiste::Gewaehlt() const {
    const int32_t index = Auswahl->SelectedIndex();
    return index >= 0 && size_t(index) < profile_.size() ? &profile_[size_t(index)] : nullptr;
}

std::u16string StartLeiste::Schluessel(const StartprofilEintrag& eintrag) {
    return Verbinde(eintrag.Erweiterung, u"/", eintrag.Profil->Id);
}

bool StartLeiste::StartetProgramm(const StartprofilEintrag& eintrag) {
    return !eintrag.Profil->Debuggen || eintrag.Profil->Debuggen->Anfrage != u"attach";
}

int32_t StartLeiste::Finde(const std::optional<std::u16string>& schluessel) const {
    for (size_t i = 0; schluessel && i < profile_.size(); i++)
        if (Schluessel(profile_[i]) == *schluessel)
            return int32_t(i);
    return -1;
}

const StartprofilEintrag* StartLeiste::Vorgabe(const std::vector<StartprofilEintrag>& profile) const {
    auto ort = profile.end();
    // Keys are tried in the order in which they first stood there: after b and then a, a list with
    // both gives b.
    for (size_t i = 0; ort == profile.end() && i < vorgaben_.size(); i++)
        ort = std::ranges::find(profile, vorgaben_[i], Schluessel);
    if (ort == profile.end())
        ort = std::ranges::find_if(profile, StartetProgramm);
    return ort == profile.end() ? nullptr : &*ort;
}

void StartLeiste::Setze(std::vector<StartprofilEintrag> profile,
                        const std::optional<std::u16string>& gemerkter) {
    // The old key must be taken before `profile_` is replaced, since `alter` points into it. A
    // default isn't carried over here; `Vorgabe` finds it again by its key.
    const auto* alter = gewuenscht_ ? Gewaehlt() : nullptr;
    const auto bisheriger = alter ? std::optional(Schluessel(*alter)) : std::nullopt;
    profile_ = std::move(profile);
    setzt_ = true;
    Auswahl->Items().Clear();
    for (const auto& eintrag : profile_)
        Auswahl->Items().Add(eintrag.Profil->Titel);
    int32_t index = Finde(bisheriger);
    if (index < 0)
        index = Finde(gemerkter);
    // A remembered key counts as a wish too. If neither key is in the new list, the wish lapses
    // and a default may stand in.
    gewuenscht_ = index >= 0;
    if (profile_.empty()) // another folder
        vorgaben_.clear();
    if (const auto* vorgabe = gewuenscht_ ? nullptr : Vorgabe(profile_)) {
        // This works because `Vorgabe` was given `profile_` itself, so the pointer lies in that
        // array.
        index = int32_t(vorgabe - profile_.data());
        if (!std::ranges::count(vorgaben_, Schluessel(*vorgabe)))
            vorgaben_.push_back(Schluessel(*vorgabe));
    }
    Auswahl->SetSelectedIndex(index);
    setzt_ = false;
    Auswahl->SetIsEnabled(!profile_.empty());
    Zeige();
}

void StartLeiste::Waehle(int32_t index) {
    if (index < 0 || size_t(index) >= profile_.size())
        return;
    // Picking the default that already stands there changes no index, so the wish is recorded and
    // reported here. For another index the handler does both.
    if (index == Auswahl->SelectedIndex() && !std::exchange(gewuenscht_, true))
        Gewechselt(StartprofilEintrag(profile_[size_t(index)])); // it was there by itself
    Auswahl->SetSelectedIndex(index);
}

void StartLeiste::Zeige() {
    const auto* eintrag = Gewaehlt();
    Knopf->SetContent(eintrag ? u"▶ " + eintrag->Profil->Titel : std::u16string(u"▶"));
    Knopf->Automation().SetName(eintrag ? eintrag->Profil->Titel + u" starten" : std::u16string(u"Starten"));
    Knopf->SetIsEnabled(eintrag);
}

} // namespace Tervan::Studio::App
