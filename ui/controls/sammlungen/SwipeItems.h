#pragma once

#include "ui/core/eingabe/Befehl.h"
#include "ui/layout/TeileCollection.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

enum class SwipeMode : uint8_t {
    Reveal,  // the items stay in sight until one is chosen
    Execute, // a long swipe does what the first item says
};
TERVAN_AUFZAEHLUNG(SwipeMode, Reveal, Execute)

/// Something to do with what is swiped.
class SwipeItem : public TervanObject {
    TERVAN_KLASSE(SwipeItem, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Content)
    TERVAN_STANDARDEREIGNIS(Invoked)

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Content)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Background)
    TERVAN_EIGENSCHAFT(bool, IsVisible)
    Ereignis<SwipeItem&> Invoked;
    /// Runs after Invoked.
    TERVAN_EIGENSCHAFT(Ref<Befehle::ICommand>, Command)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, CommandParameter)

    void Ausloesen();
    Ereignis<> Geaendert;

private:
    void MeldeAenderung() { Geaendert(); }
};

/// What stands at one side of a swipe view.
class SwipeItems : public TervanObject {
    TERVAN_KLASSE(SwipeItems, TervanObject, u"Tervan.UI.Controls")
    TERVAN_INHALT(Items)

public:
    TERVAN_EIGENSCHAFT(SwipeMode, Mode)
    Layout::TeileCollection<SwipeItem> Items;
    /// Those that take part.
    std::vector<Ref<SwipeItem>> Sichtbare() const;
    /// Raised for each change of the items, too.
    Ereignis<> Geaendert;

protected:
    void Aufbau() override;

private:
    void EintraegeGeaendert();
    void MeldeAenderung() { Geaendert(); }
    std::vector<Ref<SwipeItem>> beobachtete_;
};

} // namespace Tervan::UI::Controls
