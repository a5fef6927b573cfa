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

/// From a visual up to the top of its tree, or to `bis`, which is left out; only those of one class:
///
///     for (UIElement& element : Aufwaerts<UIElement>(&visual))
template <typename T = Visual>
class Aufwaerts {
public:
    explicit Aufwaerts(const Visual* von, const Visual* bis = nullptr)
        : v_(const_cast<Visual*>(von)), bis_(bis) {
        Suche();
    }
    Aufwaerts begin() const { return *this; }
    std::default_sentinel_t end() const { return {}; }

    T& operator*() const { return *hier_; }
    void operator++() {
        v_ = v_->VisualParent();
        Suche();
    }
    bool operator==(std::default_sentinel_t) const { return !hier_; }

private:
    void Suche() {
        hier_ = nullptr;
        while (v_ && v_ != bis_ && !(hier_ = Als<T>(v_)))
            v_ = v_->VisualParent();
    }

    Visual* v_;
    const Visual* bis_;
    T* hier_ = nullptr;
};

/// Whether no part of it is in sight, since something around it has scrolled it away.
inline bool IstAbgeschnitten(const Visual& visual) {
    Rect r = visual.Kasten();
    const Visual* hier = &visual;
    for (const Visual& eltern : Aufwaerts(visual.VisualParent())) {
        r = Visual::Transformiere(r, hier->LokalZuEltern());
        const Rect& flaeche = eltern.Lage();
        if (eltern.ClipToBounds() &&
            (r.Right() <= 0 || r.Bottom() <= 0 || r.X >= flaeche.Width || r.Y >= flaeche.Height))
            return true;
        hier = &eltern;
    }
    return false;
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
