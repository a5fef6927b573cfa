#pragma once

#include "ui/core/Visual.h"

namespace Tervan::UI {

/// Calls f for a visual and all below it, parents first, in the order of the children. It ends when f answers
/// false, and after so many that something must be wrong. f must not change the tree.
template <typename F>
void Baumlauf(Visual& oben, F&& f) {
    constexpr size_t hoechstens = 100'000;
    std::vector<Visual*> stapel{&oben};
    for (size_t besucht = 0; !stapel.empty() && besucht < hoechstens; besucht++) {
        Visual& v = *stapel.back();
        stapel.pop_back();
        if (!f(v))
            return;
        for (size_t i = v.VisualChildrenCount(); i-- > 0;)
            stapel.push_back(&v.GetVisualChild(i));
    }
}

/// The first one for which f holds on the road of events from there up, or null.
template <typename F>
Visual* Aufstieg(Visual* von, F&& f) {
    for (int i = 0; von && i < Visual::MaxTiefe; i++, von = von->RoutenEltern())
        if (f(*von))
            return von;
    return nullptr;
}

} // namespace Tervan::UI
