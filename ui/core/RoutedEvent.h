#pragma once

#include "ui/core/PropertyMetadata.h"

namespace Tervan::UI {

class UIElement;
class RoutedEventArgs;

enum class RoutingStrategy : uint8_t {
    Direct, // the element alone
    Bubble, // from the element up to the root
    Tunnel, // from the root down to the element
};
TERVAN_AUFZAEHLUNG(RoutingStrategy, Direct, Bubble, Tunnel)

template <typename TArgs = void>
class RoutedEvent;

/// What every routed event is, whatever its arguments.
template <>
class RoutedEvent<void> : public Klassenglied {
public:
    std::u16string_view Name() const { return name_; }
    const Typ& OwnerType() const { return besitzer_; }
    UI::RoutingStrategy RoutingStrategy() const { return strategie_; }
    /// For example u"UIElement.KeyDown".
    std::u16string ToString() const;

protected:
    RoutedEvent(const Typ& besitzer, std::u16string_view name, UI::RoutingStrategy strategie)
        : Klassenglied(besitzer), name_(name), besitzer_(besitzer), strategie_(strategie) {}

    using Klassenruf = Metadatenruf<void(UIElement&, RoutedEventArgs&)>;
    void NimmKlassenHandler(const Typ& klasse, const Klassenruf& handler, bool auchBehandelte) const;

private:
    friend class UIElement;
    void Registriere() const final;

    struct KlassenHandler {
        const Typ* Klasse;
        Klassenruf Handler;
        bool AuchBehandelte;
    };
    using KlassenHandlerListe = std::vector<KlassenHandler>;

    std::u16string_view name_;
    const Typ& besitzer_;
    UI::RoutingStrategy strategie_;
    // Read without a lock: every registration publishes a longer copy, and the old ones stay.
    mutable std::atomic<const KlassenHandlerListe*> klassenHandler_ = nullptr;
};

/// An event that travels through the element tree. A static member of the class
/// that raises it, defined in its source file:
///
///     const RoutedEvent<RoutedEventArgs> ButtonBase::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};
template <typename TArgs>
class RoutedEvent : public RoutedEvent<> {
public:
    RoutedEvent(const Typ& besitzer, std::u16string_view name, UI::RoutingStrategy strategie)
        : RoutedEvent<>(besitzer, name, strategie) {}

    /// Calls a method of the class, `void M(TArgs&)`, or a function, `void F(Klasse&, TArgs&)`, for every
    /// element of the class, before the element's own handlers. Belongs into its RichteKlasseEin().
    template <typename F>
    void RegisterClassHandler(const Typ& klasse, F handler, bool auchBehandelte = false) const {
        NimmKlassenHandler(klasse, Handlerruf(AlsFunktion(handler)), auchBehandelte);
    }

private:
    struct Handlerruf : Klassenruf {
        template <typename F>
        explicit Handlerruf(F handler) : Klassenruf(handler, &Rufe<F>) {}
        template <typename F>
        static void Rufe(const typename Klassenruf::Platz& platz, UIElement& element, RoutedEventArgs& e) {
            std::invoke(Handlerruf::template Funktion<F>(platz), static_cast<Empfaenger<F>&>(element),
                        static_cast<TArgs&>(e));
        }
    };
};

/// A handler of one element: `{this, &Fenster::BeimKlick}` or a lambda that takes the element on which it
/// was added and the arguments.
template <typename TArgs>
using RoutedEventHandler = Rueckruf<UIElement&, TArgs&>;

/// What handlers are told. Objects that derive from this take the event of their own type, so that event and
/// arguments always fit. Handlers keep no reference to it: the arguments of input are used again.
class RoutedEventArgs {
public:
    explicit RoutedEventArgs(const RoutedEvent<RoutedEventArgs>& ereignis) : ereignis_(&ereignis) {}
    RoutedEventArgs(const RoutedEventArgs&) = delete;
    RoutedEventArgs& operator=(const RoutedEventArgs&) = delete;
    virtual ~RoutedEventArgs() = default;

    const RoutedEvent<>& Event() const { return *ereignis_; }
    /// The element on which the event was raised, unless the caller named another one before.
    UIElement* Source = nullptr;
    /// Further handlers are skipped, except those that asked for handled events.
    bool Handled = false;

protected:
    struct Abgeleitet {};
    RoutedEventArgs(const RoutedEvent<>& ereignis, Abgeleitet) : ereignis_(&ereignis) {}
    /// For arguments that are used again.
    void Beginne(const RoutedEvent<>& ereignis) {
        ereignis_ = &ereignis;
        Source = nullptr;
        Handled = false;
    }

private:
    const RoutedEvent<>* ereignis_;
};

} // namespace Tervan::UI
