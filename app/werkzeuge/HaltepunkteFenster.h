#pragma once

#include "app/debuggen/Haltepunkte.h"
#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::Studio::App {

/// A breakpoint as a row.
class HaltepunktEintrag final : public Objekt {
    TERVAN_KLASSE(HaltepunktEintrag, Objekt, u"Tervan.Studio.App")

public:
    HaltepunktEintrag(Haltepunkt haltepunkt, HaltepunktStand stand)
        : Punkt(std::move(haltepunkt)), Stand(stand) {}

    Haltepunkt Punkt;
    const HaltepunktStand Stand;
    std::u16string Ort() const;
};

/// All breakpoints, with what they depend on.
class HaltepunkteFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(HaltepunkteFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return tabelle_->Focus(); }

    void Setze(Ref<Haltepunkte> punkte);
    /// After changes; not from within one.
    void Aktualisiere();
    /// The user wants to see the place.
    Ereignis<const Haltepunkt&> Geoeffnet;

protected:
    void Aufbau() override;

private:
    template <typename F>
    void Aendere(HaltepunktEintrag& eintrag, F&& aendere);
    void FuegeTextspalte(const char16_t* kopf, std::optional<std::u16string> Haltepunkt::*text);

    Ref<Haltepunkte> punkte_;
    const Ref<UI::Controls::DataGrid> tabelle_ = Neu<UI::Controls::DataGrid>();
};

} // namespace Tervan::Studio::App
