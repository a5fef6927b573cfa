/*
 * Holds the actions that a swipe offers and reports changes to them. A change of an item's looks
 * or visibility goes from the item to its SwipeItems and on to whoever listens there, so a view
 * needs to watch only the collection.
 */
#include "ui/controls/sammlungen/SwipeItems.h"

#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(SwipeItem, ContentProperty, .Changed = &SwipeItem::MeldeAenderung);
TERVAN_DEFINIERE(SwipeItem, BackgroundProperty, .Changed = &SwipeItem::MeldeAenderung);
TERVAN_DEFINIERE(SwipeItem, IsVisibleProperty, .DefaultValue = true, .Changed = &SwipeItem::MeldeAenderung);
TERVAN_DEFINIERE(SwipeItem, CommandProperty);
TERVAN_DEFINIERE(SwipeItem, CommandParameterProperty);
TERVAN_DEFINIERE(SwipeItems, ModeProperty, .Changed = &SwipeItems::MeldeAenderung,
                 .Validate = IstMitglied<SwipeMode>);

void SwipeItem::Ausloesen() {
    SignalArgs::Bereich bereich;
    // Handlers run before the command is read, so what they change in it or its parameter still
    // counts.
    Invoked(*this);
    if (const Ref<Befehle::ICommand> befehl = Command(); befehl && befehl->CanExecute(CommandParameter()))
        befehl->Execute(CommandParameter());
}

void SwipeItems::Aufbau() {
    TervanObject::Aufbau();
    Items.Geaendert += {this, &SwipeItems::EintraegeGeaendert};
}

void SwipeItems::EintraegeGeaendert() {
    // Items that were removed are no longer in Items, so the remembered list is needed to stop
    // listening to them.
    for (const auto& eintrag : beobachtete_)
        eintrag->Geaendert -= {this, &SwipeItems::MeldeAenderung};
    beobachtete_ = Items.Stand();
    for (const auto& eintrag : beobachtete_)
        eintrag->Geaendert += {this, &SwipeItems::MeldeAenderung};
    Geaendert();
}

std::vector<Ref<SwipeItem>> SwipeItems::Sichtbare() const {
    auto sichtbare = Items.Stand();
    // Works on a copy; Items keeps the hidden ones.
    std::erase_if(sichtbare, [](const Ref<SwipeItem>& eintrag) { return !eintrag->IsVisible(); });
    return sichtbare;
}

} // namespace Tervan::UI::Controls
