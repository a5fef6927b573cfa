#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Objekt.h"

#include <functional>

namespace Tervan::UI::Controls {

/// What a list makes of an item: the key of its group, the text of a column.
class Elementwert final : public Objekt {
    TERVAN_KLASSE(Elementwert, Objekt, u"Tervan.UI.Controls")

public:
    explicit Elementwert(std::function<Ref<Objekt>(Objekt* element)> lies) : lies_(std::move(lies)) {
        if (!lies_)
            throw ArgumentNullException(u"lies");
    }
    Ref<Objekt> Lies(Objekt* element) const { return lies_(element); }

private:
    const std::function<Ref<Objekt>(Objekt*)> lies_;
};

} // namespace Tervan::UI::Controls
