#pragma once

#include "basis/objekte/Ereignis.h"
#include "ui/core/TervanObject.h"

#include <iterator>

namespace Tervan::UI {

enum class NotifyCollectionChangedAction : uint8_t { Add, Remove, Replace, Move, Reset };
TERVAN_AUFZAEHLUNG(NotifyCollectionChangedAction, Add, Remove, Replace, Move, Reset)

/// What has become of a sequence. A Reset says nothing but that it must be read again.
struct NotifyCollectionChangedEventArgs {
    NotifyCollectionChangedAction Action = NotifyCollectionChangedAction::Reset;
    std::vector<Ref<Objekt>> NewItems{};
    int32_t NewStartingIndex = -1; // -1: not told
    std::vector<Ref<Objekt>> OldItems{};
    int32_t OldStartingIndex = -1;

    /// Whether that is enough to follow the change item by item.
    bool Passt() const;
};

/// A sequence of objects, as controls show it. One that isn't an IList is read
/// once from its start to its end.
class IEnumerable : public TervanObject {
    TERVAN_KLASSE(IEnumerable, TervanObject, u"Tervan.UI")

public:
    /// Hands over one object after the other until `nimm` answers false.
    virtual void Durchlaufe(const std::function<bool(const Ref<Objekt>&)>& nimm) const = 0;

    /// Raised after each change, by sequences that can tell.
    Ereignis<IEnumerable&, const NotifyCollectionChangedEventArgs&> CollectionChanged;

protected:
    /// Raises CollectionChanged. A handler may change the sequence again; who hears of the first change only
    /// after that is told to read all anew, as the indexes no longer hold.
    void Melde(const NotifyCollectionChangedEventArgs& e);
    /// Counts the changes.
    uint32_t Version() const { return version_.load(std::memory_order_relaxed); }

private:
    std::atomic<uint32_t> version_ = 0; // some sequences tell of changes on other threads
};

/// A sequence whose items can be read in any order; controls read them when they
/// need them. A class that only implements Count and Item is a list nobody can
/// write.
///
///     for (const Ref<Objekt>& element : liste)
class IList : public IEnumerable {
    TERVAN_KLASSE(IList, IEnumerable, u"Tervan.UI")

public:
    virtual int32_t Count() const = 0;
    virtual Ref<Objekt> Item(int32_t index) const = 0;
    /// The first item that equals the value, or -1.
    virtual int32_t IndexOf(const Objektgabe& wert) const;

    virtual bool IsReadOnly() const { return true; }
    bool IsFixedSize() const { return IsReadOnly(); }
    /// Texts and numbers go into their boxes by themselves: `liste.Add(u"Apfel")`. Answers the new index.
    int32_t Add(const Objektgabe& wert);
    virtual void Insert(int32_t index, const Objektgabe& wert);
    /// Removes the first item that equals the value, if there is one.
    void Remove(const Objektgabe& wert);
    virtual void RemoveAt(int32_t index);
    virtual void Clear();

    void Durchlaufe(const std::function<bool(const Ref<Objekt>&)>& nimm) const override;

    /// A loop that changes the list fails with its next step.
    class Enumerator {
    public:
        explicit Enumerator(const IList& liste) : liste_(liste), version_(liste.Version()) {}
        Ref<Objekt> operator*() const;
        Enumerator& operator++() {
            index_++;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return index_ >= liste_.Count(); }

    private:
        const IList& liste_;
        uint32_t version_;
        int32_t index_ = 0;
    };
    Enumerator begin() const { return Enumerator(*this); }
    std::default_sentinel_t end() const { return {}; }

protected:
    /// Fails when the list cannot be written now.
    virtual void PruefeSchreiben() const;
    static void PruefeIndex(int32_t index, int32_t grenze);
};

} // namespace Tervan::UI
