/*
 * Shows the selected object's properties in a grid, or a short text when nothing is selected, by
 * exchanging the content of the window.
 */
#include "app/werkzeuge/EigenschaftenFenster.h"

#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

static const Werkzeug<EigenschaftenFenster> werkzeug({.Id = u"studio.eigenschaften",
                                                      .Titel = u"Eigenschaften",
                                                      .Platz = Werkzeugplatz::Rechts,
                                                      .Rang = 10,
                                                      .Befehl = u"studio.ansicht.eigenschaften"});

void EigenschaftenFenster::Aufbau() {
    Eigenschaften::Aufbau();
    Zeige(nullptr);
}

void EigenschaftenFenster::Zeige(const Ref<UI::Controls::PropertySource>& quelle) {
    // HasContent matters for the first call from Aufbau: null equals the grid's empty selection,
    // and without this check the window would stay blank.
    if (HasContent() && raster_->SelectedObject() == Ref<Objekt>(quelle))
        return;
    // Done for null as well, so the grid doesn't keep an object that is no longer selected.
    raster_->SetSelectedObject(Ref<Objekt>(quelle));
    if (quelle)
        return SetContent(Ref<Objekt>(raster_));
    auto text = Neu<UI::Controls::TextBlock>();
    text->SetText(u"Keine Auswahl");
    text->SetMargin({8, 8, 8, 8});
    SetContent(Ref<Objekt>(text));
}

} // namespace Tervan::Studio::App
