/*
 * Keeps the suggestions as one vector that IList readers reach by index and that is replaced
 * whole, never changed piece by piece.
 */
#pragma once

#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

/// What a box suggests now. It changes as a whole.
class Vorschlagsliste final : public IList {
    TERVAN_KLASSE(Vorschlagsliste, IList, u"Tervan.UI.Controls")

public:
    int32_t Count() const override { return int32_t(elemente_.size()); }
    Ref<Objekt> Item(int32_t index) const override {
        if (index < 0 || index >= Count())
            throw ArgumentOutOfRangeException(u"index");
        return elemente_[size_t(index)];
    }
    void Setze(std::vector<Ref<Objekt>> elemente) {
        // The new elements are in place before Melde runs, so whoever it reaches reads the new
        // list.
        elemente_ = std::move(elemente);
        Melde({});
    }

private:
    std::vector<Ref<Objekt>> elemente_;
};

} // namespace Tervan::UI::Controls
