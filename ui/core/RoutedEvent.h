#pragma once

#include "ui/core/PropertyMetadata.h"
#include "ui/core/TervanObject.h"

namespace Tervan::UI {

class RoutedEventArgs;
class UIElement;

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
    ~RoutedEvent() = default;

    using Klassenruf = Metadatenruf<void(TervanObject&, RoutedEventArgs&)>;
    void NimmKlassenHandler(const Typ& klasse, const Klassenruf& handler, bool auchBehandelte) const;

private:
    friend class UIElement;
    void Registriere() const final;

    struct KlassenHandler {
        const Typ* Klasse;
        Klassenruf Handler;
        bool AuchBehandelte;
    };
    /// Those of derived classes come first, those of one class in the order of their registration.
    using KlassenHandlerListe = std::vector<KlassenHandler>;

    std::u16string_view name_;
    const Typ& besitzer_;
    UI::RoutingStrategy strategie_;
    // Read without a lock: every registration publishes a longer copy, and the old ones stay.
    mutable std::atomic<const KlassenHandlerListe*> klassenHandler_ = nullptr;
};

/// The arguments as their event gives them.
template <typename TArgs>
TArgs& AlsArgumente(RoutedEventArgs& e) {
    constexpr bool bekannt = requires { sizeof(TArgs); };
    static_assert(bekannt, "the event's arguments are only declared here: include their header");
    if constexpr (bekannt)
        return static_cast<TArgs&>(e);
    else
        __builtin_unreachable();
}

/// An event that travels through the element tree. A static member of the class
/// that raises it, defined in its source file:
///
///     const RoutedEvent<RoutedEventArgs> ButtonBase::ClickEvent{Klasse(), u"Click",
///     RoutingStrategy::Bubble};
template <typename TArgs>
class RoutedEvent : public RoutedEvent<> {
public:
    RoutedEvent(const Typ& besitzer, std::u16string_view name, UI::RoutingStrategy strategie)
        : RoutedEvent<>(besitzer, name, strategie) {}

    /// Calls a method of the class, `void M(TArgs&)`, or a function, `void F(Klasse&, TArgs&)`, for every
    /// element of the class, before the element's own handlers. Belongs into its RichteKlasseEin(). A handler
    /// may do with RoutedEventArgs for all events.
    template <typename F>
    void RegisterClassHandler(const Typ& klasse, F handler, bool auchBehandelte = false) const {
        NimmKlassenHandler(klasse, Handlerruf(AlsFunktion(handler)), auchBehandelte);
    }

private:
    struct Handlerruf : Klassenruf {
        template <typename F>
        explicit Handlerruf(F handler) : Klassenruf(handler, &Rufe<F>) {}
        template <typename F>
        static void Rufe(const Funktionsplatz& platz, TervanObject& element, RoutedEventArgs& e) {
            auto& empfaenger = static_cast<Empfaenger<F>&>(element);
            if constexpr (std::is_invocable_v<F, decltype(empfaenger), RoutedEventArgs&>)
                std::invoke(Handlerruf::template Funktion<F>(platz), empfaenger, e);
            else
                std::invoke(Handlerruf::template Funktion<F>(platz), empfaenger, AlsArgumente<TArgs>(e));
        }
    };
};

/// A handler of one element: `{this, &Fenster::BeimKlick}`, or a lambda. It is called with the element to
/// which it was added, and the arguments.
template <typename TArgs>
using RoutedEventHandler = Rueckruf<UIElement&, TArgs&>;

/// What handlers are told. The arguments of input are used again and again: who wants to keep something of
/// them, copies it.
///
/// A class derived from this takes events of its own type, so that event and arguments always fit:
///
///     explicit KeyEventArgs(const UI::RoutedEvent<KeyEventArgs>& e) : RoutedEventArgs(e, Abgeleitet()) {}
class RoutedEventArgs {
public:
    explicit RoutedEventArgs(const UI::RoutedEvent<RoutedEventArgs>& ereignis) : ereignis_(&ereignis) {}
    RoutedEventArgs(const RoutedEventArgs&) = delete;
    RoutedEventArgs& operator=(const RoutedEventArgs&) = delete;
    virtual ~RoutedEventArgs() = default;

    const UI::RoutedEvent<>& RoutedEvent() const { return *ereignis_; }
    /// The element on which the event was raised, unless the caller named another one before.
    UIElement* Source = nullptr;
    /// Further handlers are skipped, except those that asked for handled events.
    bool Handled = false;

    /// The same arguments go on with another event, handled or not.
    void Wechsle(const UI::RoutedEvent<>& ereignis) {
        ereignis_ = &ereignis;
        Source = nullptr;
    }

protected:
    struct Abgeleitet {};
    RoutedEventArgs(const UI::RoutedEvent<>& ereignis, Abgeleitet) : ereignis_(&ereignis) {}

private:
    const UI::RoutedEvent<>* ereignis_;
};

} // namespace Tervan::UI
