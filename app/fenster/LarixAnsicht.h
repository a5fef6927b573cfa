#pragma once

#include "app/fenster/IStudio.h"
#include "app/fenster/JsonBruecke.h"
#include "app/kern/BeitragsRegister.h"
#include "app/protokoll/HostProtokoll.h"
#include "basis/aufgaben/Aufgabe.h"
#include "ui/larix/LarixLaufzeitLeser.h"
#include "ui/vorlagen/ContentControl.h"

namespace Tervan::Studio::App {

/// A view that an extension describes in markup. The extension host keeps its data and hears of what the user
/// does in it.
class LarixAnsicht final : public UI::Controls::ContentControl {
    TERVAN_KLASSE(LarixAnsicht, ContentControl, u"Tervan.Studio.App")

public:
    /// Of one view there may be several instances, opened as documents with an argument.
    LarixAnsicht(IStudio& studio, BeitragsRegister::Ansicht ansicht, std::u16string instanz,
                 Wahltext argument = {})
        : studio_(studio), ansicht_(std::move(ansicht)), instanz_(std::move(instanz)),
          argument_(std::move(argument)) {}

    const AnsichtsBeitrag& Ansicht() const { return ansicht_.Beitrag; }
    const std::u16string& Instanz() const { return instanz_; }

    /// Asks the host what it shows, again if need be.
    Aufgabe<> LadeAsync();
    /// The extension has changed its data.
    void UebernimmDaten(const DatenParameter& neue);
    /// There will be no host any more.
    void ZeigeAngehalten();
    /// For good.
    void Schliesse();

    static constexpr size_t MaxZeichen = 1 << 20;

protected:
    void Aufbau() override;

private:
    using LarixMeldung = UI::Markup::Laufzeit::LarixMeldung;
    void Baue(const InhaltErgebnis& inhalt);
    void BeiEreignis(const UI::Markup::Laufzeit::LarixEreignisFall& fall);
    void BeiEingabe(const std::u16string& name, const Ref<Objekt>& wert);
    void Schreibe(const LarixMeldung& meldung);
    void Notiere(std::u16string_view text);
    void Scheitere(std::u16string_view text);
    void ZeigeText(std::u16string_view text);
    void LoeseAb();

    IStudio& studio_; // owns this
    const BeitragsRegister::Ansicht ansicht_;
    const std::u16string instanz_;
    const Wahltext argument_;
    Ref<UI::Markup::Laufzeit::LarixObjekt> daten_;
    Ref<UI::Markup::Laufzeit::LarixErgebnis> gebaute_;
    int32_t ladung_ = 0; // only the newest one counts
    bool geschlossen_ = false;
};

} // namespace Tervan::Studio::App
