#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/eigenschaften/PropertyGrid.h"

namespace Tervan::Studio::App {

/// What is selected, in detail.
class EigenschaftenFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(EigenschaftenFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    /// Null: nothing is selected.
    void Zeige(const Ref<UI::Controls::PropertySource>& quelle);

protected:
    void Aufbau() override;

private:
    const Ref<UI::Controls::PropertyGrid> raster_ = Neu<UI::Controls::PropertyGrid>();
};

} // namespace Tervan::Studio::App
