/*
 * Passes on what windows tell of changes to the Barrieredienst of the moment. The raise functions
 * turn the number of an event into a bit for the kind of change, and Melde hands that bit over
 * with the element and, for notifications, a text. Old and new property values are dropped here.
 * Without a service, reports vanish.
 */
#include "plattform/barriere/Uia.h"

#include "plattform/barriere/Barrieredienst.h"

namespace Tervan::Uia {

using Barriere::Aenderung;
using Barriere::Barrieredienst;

namespace {

void Melde(Element element, uint8_t teile, std::u16string text = {}) {
    if (auto* dienst = Barrieredienst::Hier())
        dienst->Nimm({std::move(element), teile, std::move(text)});
}

class Stellvertreter : public Objekt {
    TERVAN_KLASSE(Stellvertreter, Objekt, u"Tervan.Uia")
};

} // namespace

intptr_t UiaReturnRawElementProvider(HWND hwnd, uintptr_t, intptr_t, Element wurzel) {
    auto* dienst = Barrieredienst::Hier();
    // Taken before the move below, after which wurzel can't be relied on. The answer depends on
    // the root alone, so it is 1 for a root even when no service runs.
    const bool da = wurzel != nullptr;
    if (dienst)
        dienst->NimmFenster(hwnd, std::move(wurzel));
    return da;
}

bool UiaClientsAreListening() {
    auto* dienst = Barrieredienst::Hier();
    return dienst && dienst->WirdGehoert();
}

void UiaRaiseAutomationEvent(Element element, int32_t ereignis) {
    // Numbers without a case, such as UIA_SelectionItem_ElementSelectedEventId, report nothing.
    switch (ereignis) {
    case UIA_AutomationFocusChangedEventId:
        return Melde(std::move(element), Aenderung::Fokus);
    case UIA_Text_TextSelectionChangedEventId:
        return Melde(std::move(element), Aenderung::Caret);
    case UIA_Text_TextChangedEventId:
        return Melde(std::move(element), Aenderung::Inhalt);
    case UIA_LiveRegionChangedEventId:
        return Melde(std::move(element), Aenderung::Gesprochen);
    }
}

/// What it is now is asked for when it is told: more may have changed by then.
void UiaRaiseAutomationPropertyChangedEvent(Element element, int32_t eigenschaft, Variante, Variante) {
    Melde(std::move(element),
          uint8_t(Aenderung::Angaben | (eigenschaft == UIA_ValueValuePropertyId ? Aenderung::Inhalt : 0)));
}

/// Whoever loses a child also tells of the others.
void UiaRaiseStructureChangedEvent(Element element, int32_t art, std::vector<int32_t>) {
    if (art == StructureChangeType_ChildrenInvalidated)
        Melde(std::move(element), Aenderung::Kinder);
}

void UiaRaiseNotificationEvent(Element element, int32_t, int32_t, std::u16string text, std::u16string) {
    Melde(std::move(element), Aenderung::Meldung, std::move(text));
}

// Made at the first call and kept. It is another object than the one below, so identity tells the
// two answers apart.
const Ref<Objekt>& UiaGetReservedMixedAttributeValue() {
    static const Ref<Objekt> wert = Neu<Stellvertreter>();
    return wert;
}
const Ref<Objekt>& UiaGetReservedNotSupportedValue() {
    static const Ref<Objekt> wert = Neu<Stellvertreter>();
    return wert;
}

} // namespace Tervan::Uia
