#include "ui/controls/andocken/DockContentCollection.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/andocken/DockManager.h"

namespace Tervan::UI::Controls {

int32_t DockContentCollection::IndexOf(const DockContent* inhalt) const {
    const auto ort = std::find(inhalte_.begin(), inhalte_.end(), inhalt);
    return ort == inhalte_.end() ? -1 : int32_t(ort - inhalte_.begin());
}

void DockContentCollection::Insert(int32_t index, const Ref<DockContent>& inhalt) {
    if (!inhalt)
        throw ArgumentNullException(u"item");
    if (inhalt->Gruppe())
        throw InvalidOperationException(
            Verbinde(u"„", inhalt->Title(), u"“ steht schon in einer Gruppe; zuerst dort entfernen."));
    if (index < 0 || index > Count())
        throw ArgumentOutOfRangeException(u"index");
    SignalArgs::Bereich bereich;
    if (auto* manager = inhalt->VerstecktIn()) // it can't stay at the edge, too
        manager->Rand().Entlasse(static_cast<DockPane&>(*inhalt));
    inhalte_.insert(inhalte_.begin() + index, inhalt);
    inhalt->gruppe_ = &besitzer_;
    besitzer_.Geaendert(inhalt.get(), nullptr, -1);
}

void DockContentCollection::Loese(DockContent& inhalt) {
    inhalt.gruppe_ = {};
    if (!besitzer_.Fenster())
        inhalt.vorigeGruppe_ = &besitzer_;
}

bool DockContentCollection::Remove(DockContent* inhalt) {
    const int32_t index = IndexOf(inhalt);
    if (index >= 0)
        RemoveAt(index);
    return index >= 0;
}

void DockContentCollection::RemoveAt(int32_t index) {
    if (index < 0 || index >= Count())
        throw ArgumentOutOfRangeException(u"index");
    SignalArgs::Bereich bereich;
    const Ref<DockContent> inhalt = inhalte_[size_t(index)];
    inhalte_.erase(inhalte_.begin() + index);
    Loese(*inhalt);
    besitzer_.Geaendert(nullptr, inhalt.get(), index);
}

void DockContentCollection::Clear() {
    SignalArgs::Bereich bereich;
    const auto alle = std::exchange(inhalte_, {});
    for (const auto& inhalt : alle)
        Loese(*inhalt);
    besitzer_.Geaendert(nullptr, nullptr, -1);
    for (const auto& inhalt : alle)
        if (auto* manager = DockManager::Von(besitzer_))
            manager->Entfernt(*inhalt, besitzer_);
}

void DockContentCollection::Move(int32_t von, int32_t nach) {
    if (von < 0 || von >= Count() || nach < 0 || nach >= Count())
        throw ArgumentOutOfRangeException(u"von");
    if (von == nach)
        return;
    const auto a = inhalte_.begin() + von, b = inhalte_.begin() + nach;
    von < nach ? std::rotate(a, a + 1, b + 1) : std::rotate(b, a, a + 1);
    besitzer_.Geaendert(nullptr, nullptr, -1);
}

} // namespace Tervan::UI::Controls
