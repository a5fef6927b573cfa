#include "app/fenster/Werkzeugfenster.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// What is selected, in detail.
class EigenschaftenFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(EigenschaftenFenster, Werkzeugfenster, u"Tervan.Studio.App")

protected:
    void Aufbau() override {
        Werkzeugfenster::Aufbau();
        auto text = Neu<UI::Controls::TextBlock>();
        text->SetText(u"Keine Auswahl");
        text->SetMargin({8, 8, 8, 8});
        SetContent(Ref<Objekt>(text));
    }
};

static const Werkzeug<EigenschaftenFenster> werkzeug({.Id = u"studio.eigenschaften",
                                                      .Titel = u"Eigenschaften",
                                                      .Platz = Werkzeugplatz::Rechts,
                                                      .Rang = 10,
                                                      .Befehl = u"studio.ansicht.eigenschaften"});

} // namespace Tervan::Studio::App
