/*
 * Declares the properties window, which keeps one grid and passes the selected object on to it.
 */
#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/eigenschaften/PropertyGrid.h"

namespace Tervan::Studio::App {

class EigenschaftenFenster final : public Eigenschaften {
    TERVAN_KLASSE(EigenschaftenFenster, Eigenschaften, u"Tervan.Studio.App")

public:
    /// Null: nothing is selected.
    void Zeige(const Ref<UI::Controls::PropertySource>& quelle);
    // Input not yet taken over lies in the grid, so its task is the answer.
    Aufgabe<> UebernimmAsync() override { return raster_->UebernimmAsync(); }

protected:
    void Aufbau() override;

private:
    // Stays alive while the text for an empty selection stands in its place.
    const Ref<UI::Controls::PropertyGrid> raster_ = Neu<UI::Controls::PropertyGrid>();
};

} // namespace Tervan::Studio::App
