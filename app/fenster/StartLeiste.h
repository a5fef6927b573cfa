#pragma once

#include "app/protokoll/HostProtokoll.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/Button.h"

namespace Tervan::Studio::App {

/// The two controls with which the user picks a start profile and starts it. They stand in the tool bar.
class StartLeiste final : public Objekt {
public:
    const Ref<UI::Controls::Button> Knopf = Neu<UI::Controls::Button>();
    const Ref<UI::Controls::ComboBox> Auswahl = Neu<UI::Controls::ComboBox>();

    /// The user has picked another one.
    Ereignis<const StartprofilEintrag&> Gewechselt;

    const std::vector<StartprofilEintrag>& Profile() const { return profile_; }
    /// Null when there is none.
    const StartprofilEintrag* Gewaehlt() const;
    /// The user has picked it, now or some day.
    bool IstGewuenscht() const { return gewuenscht_; }
    /// By which a profile is remembered.
    static std::u16string Schluessel(const StartprofilEintrag& eintrag);
    /// Others ask to which process the debugger should attach: who wants that chooses it.
    static bool StartetProgramm(const StartprofilEintrag& eintrag);
    /// Which of these stands there if the user has picked none: what already did, even if it was gone for a
    /// while, as during a build; else the first that starts a program. Null when there is none.
    const StartprofilEintrag* Vorgabe(const std::vector<StartprofilEintrag>& profile) const;
    /// What was picked stays so; else the remembered one counts, else `Vorgabe`.
    void Setze(std::vector<StartprofilEintrag> profile, const std::optional<std::u16string>& gemerkter);
    void Waehle(int32_t index);

protected:
    void Aufbau() override;

private:
    int32_t Finde(const std::optional<std::u16string>& schluessel) const;
    void Zeige();

    std::vector<StartprofilEintrag> profile_;
    std::vector<std::u16string> vorgaben_; // the keys of those that have stood there unpicked
    bool setzt_ = false;                   // what changes now isn't the user's choice
    bool gewuenscht_ = false;
};

} // namespace Tervan::Studio::App
