#pragma once

#include "basis/fehler/Ausnahme.h"
#include "ui/core/UIElement.h"

namespace Tervan::UI::Layout {

template <typename T>
class Spurliste;

/// What a panel is told of one of its tracks. Belongs to one panel at a time, which lays out anew when it
/// changes.
class Spurangabe : public Objekt {
    TERVAN_KLASSE(Spurangabe, Objekt, u"Tervan.UI.Layout")

protected:
    template <typename T>
    void Setze(T& feld, const T& wert) {
        if (panel_)
            panel_->PruefeZugriff();
        if (Gleich(feld, wert))
            return;
        feld = wert;
        if (panel_)
            panel_->InvalidateMeasure();
    }
    /// The panel has let go.
    virtual void Geloest() {}

private:
    template <typename T>
    friend class Spurliste;
    UIElement* panel_ = nullptr;
};

/// The tracks of a panel along one axis. T names the parameter and the message for errors.
template <typename T>
class Spurliste {
public:
    explicit Spurliste(UIElement& panel) : panel_(panel) {}
    Spurliste(const Spurliste&) = delete;
    ~Spurliste() {
        for (const auto& angabe : angaben_)
            Loese(*angabe);
    }

    size_t Count() const { return angaben_.size(); }
    T& operator[](size_t index) const {
        PruefeIndex(index, Count());
        return *angaben_[index];
    }
    // For loops, which must not change the list.
    auto begin() const { return angaben_.begin(); }
    auto end() const { return angaben_.end(); }

    void Add(Ref<T> angabe) { Insert(Count(), std::move(angabe)); }
    void Insert(size_t index, Ref<T> angabe) {
        PruefeNeue(angabe.get());
        PruefeIndex(index, Count() + 1);
        angabe->panel_ = &panel_;
        angaben_.insert(angaben_.begin() + index, std::move(angabe));
        panel_.InvalidateMeasure();
    }
    void Replace(size_t index, Ref<T> angabe) {
        PruefeIndex(index, Count());
        if (angabe == angaben_[index])
            return;
        PruefeNeue(angabe.get());
        angabe->panel_ = &panel_;
        Loese(*std::exchange(angaben_[index], std::move(angabe)));
        panel_.InvalidateMeasure();
    }
    void RemoveAt(size_t index) {
        panel_.PruefeZugriff();
        PruefeIndex(index, Count());
        Loese(*angaben_[index]);
        angaben_.erase(angaben_.begin() + index);
        panel_.InvalidateMeasure();
    }
    void Clear() {
        panel_.PruefeZugriff();
        for (const auto& angabe : std::exchange(angaben_, {}))
            Loese(*angabe);
        panel_.InvalidateMeasure();
    }

private:
    static void PruefeIndex(size_t index, size_t grenze) {
        if (index >= grenze)
            throw ArgumentOutOfRangeException(u"index");
    }
    void PruefeNeue(const T* angabe) const {
        if (!angabe)
            throw ArgumentNullException(T::Parametername);
        panel_.PruefeZugriff();
        if (angabe->panel_)
            throw InvalidOperationException(T::SchonVergeben);
    }
    static void Loese(T& angabe) {
        angabe.panel_ = nullptr;
        static_cast<Spurangabe&>(angabe).Geloest();
    }

    UIElement& panel_;
    std::vector<Ref<T>> angaben_;
};

} // namespace Tervan::UI::Layout
