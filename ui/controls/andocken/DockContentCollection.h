#pragma once

#include "ui/controls/andocken/DockContent.h"

namespace Tervan::UI::Controls {

/// The contents of a group in the order of their tabs. Each stands in one group at most, and knows it.
class DockContentCollection {
public:
    explicit DockContentCollection(DockTabGroup& besitzer) : besitzer_(besitzer) {}
    DockContentCollection(const DockContentCollection&) = delete;

    int32_t Count() const { return int32_t(inhalte_.size()); }
    DockContent& operator[](int32_t index) const { return *inhalte_.at(size_t(index)); }
    /// -1 for what does not stand here.
    int32_t IndexOf(const DockContent* inhalt) const;
    bool Contains(const DockContent* inhalt) const { return IndexOf(inhalt) >= 0; }
    /// The contents as they stand now, whatever becomes of them meanwhile.
    std::vector<Ref<DockContent>> Stand() const { return inhalte_; }

    void Add(const Ref<DockContent>& inhalt) { Insert(Count(), inhalt); }
    void Insert(int32_t index, const Ref<DockContent>& inhalt);
    bool Remove(DockContent* inhalt);
    void RemoveAt(int32_t index);
    void Clear();
    void Move(int32_t von, int32_t nach);

private:
    void Loese(DockContent& inhalt);

    DockTabGroup& besitzer_; // owns this
    std::vector<Ref<DockContent>> inhalte_;
};

} // namespace Tervan::UI::Controls
