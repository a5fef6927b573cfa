#pragma once

#include "ui/media/Rect.h"

#include <mutex>

namespace Tervan::UI::Media {

/// Hears of every change of the value lists that it observes. Implemented by
/// objects alone: the lists watch them without holding them.
class IWertelistenBeobachter {
public:
    virtual void WertelisteGeaendert(Objekt& liste) = 0;

protected:
    ~IWertelistenBeobachter() = default;
};

/// A list of values that only grows, up to a maximum set at its creation, and
/// tells its observers, on the thread of the change. For any thread.
template <typename T>
class WertelistenKern : public Objekt {
public:
    int Count() const;
    T operator[](int index) const;
    /// A copy, so that whatever is done with the values may change the list.
    std::vector<T> Werte() const;

    /// Fails when the list is full. If observers fail, the others still hear of the change; the first
    /// failure is raised at the end.
    void Add(const T& wert);

    /// False when there are too many observers already. Observing twice counts once.
    bool Beobachte(IWertelistenBeobachter& beobachter);
    void Vergiss(IWertelistenBeobachter& beobachter);

protected:
    explicit WertelistenKern(int maximum) : maximum_(maximum) {}

private:
    struct Eintrag {
        Schwach<Objekt> Wer;
        IWertelistenBeobachter* Beobachter;
    };
    void Melde(std::unique_lock<std::mutex>& wache);
    void EntferneTote();

    // Held for all that follows, but never while an observer runs. What dies under the lock might hold the
    // list itself: whoever locks opens a life scope first.
    mutable std::mutex schloss_;
    std::vector<T> werte_;
    const int maximum_;
    std::vector<Eintrag> beobachter_;
    int32_t meldender_ = 0; // the thread that is telling the observers
    int durchgang_ = 0;
    bool nochmal_ = false; // changed meanwhile
};
extern template class WertelistenKern<double>;
extern template class WertelistenKern<Point>;

class DoubleCollection final : public WertelistenKern<double> {
    TERVAN_KLASSE(DoubleCollection, Objekt, u"Tervan.UI.Media")

public:
    explicit DoubleCollection(int maximum) : WertelistenKern(maximum) {}
    /// Reads "1, 2 3". Null when the text has a fault, which `fehler` then names.
    static Ref<DoubleCollection> Lies(std::u16string_view text, int maximum, std::u16string& fehler);
};

class PointCollection final : public WertelistenKern<Point> {
    TERVAN_KLASSE(PointCollection, Objekt, u"Tervan.UI.Media")

public:
    explicit PointCollection(int maximum) : WertelistenKern(maximum) {}
    /// Reads "0,0 10,0": numbers in pairs.
    static Ref<PointCollection> Lies(std::u16string_view text, int maximum, std::u16string& fehler);
};

} // namespace Tervan::UI::Media
