#include "ui/hosts/windows/UiaBruecke.h"

#include "ui/hosts/windows/UiaElement.h"
#include "ui/hosts/windows/UiaUebersetzung.h"

namespace Tervan::UI::Hosts::Windows {

using namespace Uia;
using Automation::AutomationLiveSetting;
using Automation::AutomationZustand;

namespace {
constexpr size_t MaxElemente = 20'000; // then those without a node go
}

void UiaBruecke::Aufbau() {
    Objekt::Aufbau();
    baum_->Ereignisse += {this, &UiaBruecke::Melde};
}

intptr_t UiaBruecke::Antworte(uintptr_t wParam, intptr_t lParam) {
    if (int32_t(lParam) == UiaNobodyId)
        baum_->Deaktiviere();
    if (int32_t(lParam) != UiaRootObjectId)
        return 0;
    baum_->Aktiviere();
    const Ref<UiaElement> wurzel = Wurzel();
    return wurzel ? UiaReturnRawElementProvider(hwnd_, wParam, lParam, wurzel) : 0;
}

void UiaBruecke::Trenne() {
    baum_->Ereignisse -= {this, &UiaBruecke::Melde};
    std::unordered_map<int32_t, Ref<UiaElement>> elemente; // each holds this
    {
        std::lock_guard wache(schloss_);
        std::swap(elemente, elemente_);
    }
    if (hwnd_)
        UiaReturnRawElementProvider(hwnd_, 0, 0, nullptr);
}

// Elements ----------------------------------------------------------------------------------

Ref<UiaElement> UiaBruecke::Element(int32_t id) {
    const Standzeiger stand = Stand();
    auto* knoten = stand ? stand->Knoten(id) : nullptr;
    if (!knoten)
        return nullptr;
    std::lock_guard wache(schloss_);
    if (elemente_.size() > MaxElemente)
        Raeume(*stand);
    Ref<UiaElement>& element = elemente_[id];
    if (!element)
        element = Neu<UiaElement>(*this, id, knoten->Eltern, id == stand->Wurzel);
    return element;
}

Ref<UiaElement> UiaBruecke::Wurzel() {
    const Standzeiger stand = Stand();
    return stand ? Element(stand->Wurzel) : nullptr;
}

void UiaBruecke::Raeume(const BarriereStand& stand) {
    std::erase_if(elemente_, [&](const auto& eintrag) { return !stand.Knoten(eintrag.first); });
}

std::optional<int32_t> UiaBruecke::Zelle(int32_t gitter, int32_t zeile, int32_t spalte) {
    const Standzeiger stand = Stand();
    if (!stand)
        return std::nullopt;
    std::lock_guard wache(schloss_);
    if (stand != zellstand_) {
        zellen_.clear();
        stand->Tafel.FuerAlle([&](const BarriereKnoten& k) {
            if (k.Gitter != 0 && k.Zeile >= 0 && k.Spalte >= 0)
                zellen_.try_emplace({k.Gitter, k.Zeile, k.Spalte}, k.Id);
        });
        zellstand_ = stand;
    }
    const auto ort = zellen_.find({gitter, zeile, spalte});
    return ort == zellen_.end() ? std::nullopt : std::optional(ort->second);
}

// Places ------------------------------------------------------------------------------------

Win32::POINT UiaBruecke::Ursprung() const {
    Win32::POINT ecke{};
    ClientToScreen(hwnd_, ecke);
    return ecke;
}

UiaRect UiaBruecke::Bildschirm(const Media::Rect& r) const {
    const Win32::POINT ecke = Ursprung();
    return UiaUebersetzung::Bildschirm(r, Skalierung, ecke.x, ecke.y);
}

Media::Point UiaBruecke::Einheiten(double x, double y) const {
    const Win32::POINT ecke = Ursprung();
    return UiaUebersetzung::Einheiten(x, y, Skalierung, ecke.x, ecke.y);
}

// Events ------------------------------------------------------------------------------------

void UiaBruecke::Melde(const BarriereStand& stand, std::span<const BarriereEreignis> ereignisse) {
    const bool gehoert = gehoert_();
    for (const BarriereEreignis& e : ereignisse)
        if (e.Art == BarriereEreignisArt::Entfernt) {
            std::unique_lock wache(schloss_);
            const auto weg = elemente_.extract(e.Id);
            wache.unlock();
            if (weg && gehoert)
                entfernte_[e.Id] = weg.mapped()->LetzteEltern();
        }
    if (gehoert)
        for (const BarriereEreignis& e : ereignisse)
            Melde(stand, e);
    entfernte_.clear();
}

void UiaBruecke::Melde(const BarriereStand& stand, const BarriereEreignis& e) {
    switch (e.Art) {
    case BarriereEreignisArt::Neuaufbau:
        return Struktur(stand.Wurzel, StructureChangeType_ChildrenInvalidated, stand.Wurzel);
    case BarriereEreignisArt::KinderGeaendert:
        return Struktur(e.Id, StructureChangeType_ChildrenInvalidated, e.Id);
    case BarriereEreignisArt::Entfernt: {
        const auto eltern = entfernte_.find(e.Id);
        const bool da = eltern != entfernte_.end() && stand.Knoten(eltern->second);
        return Struktur(da ? eltern->second : stand.Wurzel, StructureChangeType_ChildRemoved, e.Id);
    }
    case BarriereEreignisArt::EigenschaftGeaendert:
        if (auto* knoten = stand.Knoten(e.Id))
            MeldeEigenschaften(stand, *knoten, e.Eigenschaften);
        return;
    case BarriereEreignisArt::FokusGeaendert:
        return Ereignis(e.Id, UIA_AutomationFocusChangedEventId);
    case BarriereEreignisArt::LiveGeaendert:
        return Ereignis(e.Id, UIA_LiveRegionChangedEventId);
    case BarriereEreignisArt::Meldung:
        return Ansage(e.Id, e.Text, e.Dringlichkeit);
    }
}

void UiaBruecke::MeldeEigenschaften(const BarriereStand& stand, const BarriereKnoten& knoten,
                                    BarriereEigenschaft geaenderte) {
    for (int32_t eigenschaft : UiaUebersetzung::Eigenschaften(geaenderte, knoten))
        Eigenschaft(knoten, eigenschaft, knoten.Id == stand.Fokus);
    if (Hat(geaenderte, BarriereEigenschaft::Text))
        Ereignis(knoten.Id, UIA_Text_TextSelectionChangedEventId);
    if (Hat(geaenderte, BarriereEigenschaft::Wert) && Hat(knoten.Muster, BarriereMuster::Textinhalt))
        Ereignis(knoten.Id, UIA_Text_TextChangedEventId);
    if (Hat(geaenderte, BarriereEigenschaft::Zustand) &&
        Hat(knoten.Zustand, AutomationZustand::Ausgewaehlt) &&
        Hat(knoten.Muster, BarriereMuster::Auswahleintrag))
        Ereignis(knoten.Id, UIA_SelectionItem_ElementSelectedEventId);
}

void UiaBruecke::Ereignis(int32_t id, int32_t ereignis) {
    if (const auto element = Element(id))
        UiaRaiseAutomationEvent(element, ereignis);
}

void UiaBruecke::Eigenschaft(const BarriereKnoten& k, int32_t eigenschaft, bool fokussiert) {
    const auto element = Element(k.Id);
    if (!element)
        return;
    auto wert = [&]() -> Variante {
        switch (eigenschaft) {
        case UIA_ValueValuePropertyId:
            return k.Wert;
        case UIA_RangeValueValuePropertyId:
            return k.Bereich.Wert;
        case UIA_ExpandCollapseExpandCollapseStatePropertyId:
            return int32_t(k.Klappzustand);
        case UIA_SelectionItemIsSelectedPropertyId:
            return Hat(k.Zustand, AutomationZustand::Ausgewaehlt);
        case UIA_ToggleToggleStatePropertyId:
            return int32_t(k.Umschaltzustand);
        default:
            return UiaUebersetzung::Wert(k, eigenschaft, fokussiert, {});
        }
    };
    UiaRaiseAutomationPropertyChangedEvent(element, eigenschaft, {}, wert());
}

void UiaBruecke::Struktur(int32_t id, int32_t art, int32_t wert) {
    if (const auto element = Element(id))
        UiaRaiseStructureChangedEvent(element, art, {UiaAppendRuntimeId, wert});
}

void UiaBruecke::Ansage(int32_t id, const std::u16string& text, AutomationLiveSetting dringlichkeit) {
    Ref<UiaElement> element = Element(id);
    if (!element)
        element = Wurzel();
    if (element)
        UiaRaiseNotificationEvent(element, NotificationKind_Other,
                                  dringlichkeit == AutomationLiveSetting::Assertive
                                      ? NotificationProcessing_ImportantMostRecent
                                      : NotificationProcessing_All,
                                  text, u"Tervan.UI.Ansage");
}

} // namespace Tervan::UI::Hosts::Windows
