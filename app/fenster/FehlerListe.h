#pragma once

#include "app/fenster/Anordnung.h"
#include "app/kern/DiagnosenSammlung.h"
#include "basis/Aufgabe.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/ListBox.h"

namespace Tervan::Studio::App {

/// What language servers and tasks have found, the worst first.
class FehlerListe final : public UI::Controls::DockPane, public IFokussierbar {
    TERVAN_KLASSE(FehlerListe, DockPane, u"Tervan.Studio.App")

public:
    explicit FehlerListe(Ref<DiagnosenSammlung> diagnosen) : diagnosen_(std::move(diagnosen)) {}
    bool Fokussiere() override { return liste_->Focus(); }

    /// The paths of the open files, and of the one in front, which may be empty.
    std::function<std::vector<std::u16string>()> OffeneDateien;
    std::function<std::u16string()> AktuelleDatei;
    /// The user wants to see the place.
    Ereignis<const SprachDiagnose&> Geoeffnet;

    void Aktualisiere();
    /// In a moment: findings come in swarms.
    void AktualisiereSpaeter();

protected:
    void Aufbau() override;

private:
    using Schalter = Ref<UI::Controls::ToggleButton>;
    static Aufgabe<> AktualisiereNach(Ref<FehlerListe> ich, int32_t generation);
    const Schalter& SchalterVon(DiagnoseSchwere schwere) const;
    std::vector<SprachDiagnose> ImBereich() const;
    bool Oeffne();

    const Ref<DiagnosenSammlung> diagnosen_;
    std::vector<SprachDiagnose> gezeigte_;
    int32_t generation_ = 0;
    Schalter fehler_, warnungen_, meldungen_;
    const Ref<UI::Controls::ComboBox> bereich_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::ListBox> liste_ = Neu<UI::Controls::ListBox>();
};

} // namespace Tervan::Studio::App
