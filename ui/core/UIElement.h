#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/Visual.h"

namespace Tervan::UI::Automation {
class AutomationDaten;
}
namespace Tervan::UI::Automation::Peers {
class AutomationPeer;
}
namespace Tervan::UI::Eingabe {
class Cursor;
class DragEventArgs;
class EingabeVerwaltung;
class Gestenerkennerliste;
class GewischtEventArgs;
class KeyEventArgs;
class ManipulationCompletedEventArgs;
class ManipulationDeltaEventArgs;
class ManipulationInertiaStartingEventArgs;
class ManipulationStartedEventArgs;
class PointerEventArgs;
class PointerWheelEventArgs;
class TappedEventArgs;
class TextCompositionEventArgs;
class TextInputEventArgs;
} // namespace Tervan::UI::Eingabe

namespace Tervan::UI {

class OverlayEintrag;

/// What an element lets the user do with it by touch; Maus asks for the mouse, too.
enum class ManipulationModes : uint16_t {
    None = 0,
    TranslateX = 1,
    TranslateY = 2,
    Rotate = 4,
    Scale = 8,
    TranslateInertia = 16,
    RotateInertia = 32,
    ScaleInertia = 64,
    All = 127,
    Maus = 128,
};
TERVAN_FLAGGEN(ManipulationModes, None, TranslateX, TranslateY, Rotate, Scale, TranslateInertia, RotateInertia,
               ScaleInertia, All, Maus)

/// A visual that takes part in layout, input, focus and accessibility.
///
/// Layout runs from the root down, in two steps: Measure asks how much room an
/// element wants, Arrange tells it where it stands. An element that is clean and
/// gets the same answer as before does nothing.
class UIElement : public Visual {
    TERVAN_KLASSE(UIElement, Visual, u"Tervan.UI")

public:
    ~UIElement() override;

    // Layout ------------------------------------------------------------------------

    void Measure(Size verfuegbar);
    void Arrange(const Rect& endgueltig);
    Size DesiredSize() const { return wunsch_; }
    void InvalidateMeasure() { Markiere(true); }
    void InvalidateArrange() { Markiere(false); }
    bool IstLayoutOffen() const { return messenOffen_ || ordnenOffen_; }

    TERVAN_EIGENSCHAFT(bool, UseLayoutRounding)
    /// Device pixels for one unit of layout; the host sets it on the window root.
    TERVAN_EIGENSCHAFT(double, Skalierung)
    /// Both edges on whole device pixels, so that neighbours leave no gap.
    Rect Runde(const Rect& r) const;
    static double AufPixel(double wert, double skalierung);

    // Input -------------------------------------------------------------------------

    /// Also false while an ancestor is disabled.
    TERVAN_EIGENSCHAFT(bool, IsEnabled)
    TERVAN_EIGENSCHAFT(bool, Focusable)
    TERVAN_EIGENSCHAFT(bool, IsTabStop)
    TERVAN_EIGENSCHAFT(int32_t, TabIndex)
    TERVAN_EIGENSCHAFT(Ref<Eingabe::Cursor>, Cursor)
    /// The cursor holds for everything below, too.
    TERVAN_EIGENSCHAFT(bool, ForceCursor)
    TERVAN_EIGENSCHAFT(UI::ManipulationModes, ManipulationMode)
    TERVAN_EIGENSCHAFT(bool, AllowDrop)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsPointerOver)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsFocused)

    /// Asks for the keyboard focus; false when the element cannot have it.
    bool Focus();
    bool HasPointerCapture(uint32_t zeiger) const;
    Eingabe::Gestenerkennerliste& GestureRecognizers();

    // Events ------------------------------------------------------------------------

    template <typename TArgs>
    void AddHandler(const RoutedEvent<TArgs>& ereignis, std::type_identity_t<RoutedEventHandler<TArgs>> handler,
                    bool auchBehandelte = false);
    /// Removes the handler that was added last among equal ones.
    template <typename TArgs>
    void RemoveHandler(const RoutedEvent<TArgs>& ereignis,
                       std::type_identity_t<RoutedEventHandler<TArgs>> handler);
    /// Calls the handlers along the event's road: on each element first those of its class, then its own.
    void RaiseEvent(RoutedEventArgs& e);

    static const RoutedEvent<Eingabe::PointerEventArgs> PreviewPointerPressedEvent, PointerPressedEvent,
        PreviewPointerMovedEvent, PointerMovedEvent, PreviewPointerReleasedEvent, PointerReleasedEvent,
        PointerEnteredEvent, PointerExitedEvent, PointerCaptureLostEvent;
    static const RoutedEvent<Eingabe::PointerWheelEventArgs> PreviewPointerWheelChangedEvent,
        PointerWheelChangedEvent;
    static const RoutedEvent<Eingabe::KeyEventArgs> PreviewKeyDownEvent, KeyDownEvent, PreviewKeyUpEvent,
        KeyUpEvent;
    static const RoutedEvent<Eingabe::TextInputEventArgs> PreviewTextInputEvent, TextInputEvent;
    static const RoutedEvent<Eingabe::TextCompositionEventArgs> PreviewTextCompositionEvent,
        TextCompositionEvent;
    static const RoutedEvent<RoutedEventArgs> GotFocusEvent, LostFocusEvent, PreviewZurueckEvent, ZurueckEvent;
    static const RoutedEvent<Eingabe::ManipulationStartedEventArgs> ManipulationStartedEvent;
    static const RoutedEvent<Eingabe::ManipulationDeltaEventArgs> ManipulationDeltaEvent;
    static const RoutedEvent<Eingabe::ManipulationInertiaStartingEventArgs> ManipulationInertiaStartingEvent;
    static const RoutedEvent<Eingabe::ManipulationCompletedEventArgs> ManipulationCompletedEvent;
    static const RoutedEvent<Eingabe::TappedEventArgs> TappedEvent, DoubleTappedEvent;
    static const RoutedEvent<Eingabe::GewischtEventArgs> GewischtEvent;
    static const RoutedEvent<Eingabe::DragEventArgs> PreviewDragEnterEvent, DragEnterEvent, PreviewDragOverEvent,
        DragOverEvent, PreviewDragLeaveEvent, DragLeaveEvent, PreviewDropEvent, DropEvent;

    // Accessibility -----------------------------------------------------------------

    /// What assistive programs are told of the element; made when first asked for.
    Automation::AutomationDaten& Automation();

    // Overlays ------------------------------------------------------------------------

    /// The overlays that are open for this element: they inherit from it like children.
    const std::vector<OverlayEintrag*>& OffeneOverlays() const { return overlays_; }

protected:
    // What kinds of elements decide ---------------------------------------------------

    /// The size that the element wants, for a constraint that may be infinite but never negative or NaN.
    virtual Size MeasureCore(Size verfuegbar) = 0;
    virtual void ArrangeCore(const Rect& endgueltig) = 0;
    /// Whether the element itself allows being enabled. Call AktualisiereIsEnabled when the answer changes.
    virtual bool IsEnabledCore() const { return true; }
    void AktualisiereIsEnabled();
    /// The cursor where none is set.
    virtual Eingabe::Cursor* StandardCursor() const { return nullptr; }
    /// The element's own voice towards assistive programs; null for the common one.
    virtual Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer();

    void KindEntfernt(Visual& kind) override;
    void SichtbarkeitGeaendert(UI::Visibility alt, UI::Visibility neu) override;
    KinderStand NimmVererbungsStand() const override;

private:
    friend class Eingabe::EingabeVerwaltung;
    friend class OverlayEbene;

    struct InstanzHandler : Objekt {
        InstanzHandler(const RoutedEvent<>& ereignis, bool auchBehandelte)
            : Ereignis(ereignis), AuchBehandelte(auchBehandelte) {}
        virtual void operator()(UIElement& element, RoutedEventArgs& e) = 0;
        const RoutedEvent<>& Ereignis;
        const bool AuchBehandelte;
    };
    template <typename TArgs>
    struct TypisierterHandler;
    using Handlerliste = std::vector<Ref<InstanzHandler>>;

    void FuegeHandlerHinzu(Ref<InstanzHandler> handler);
    void EntferneHandler(const InstanzHandler& wie);
    void RufeHandler(RoutedEventArgs& e, const RoutedEvent<>::KlassenHandlerListe* klassenHandler);

    void Markiere(bool messen);
    bool BegrenzeIsEnabled(bool wert) const;
    void IsEnabledGeaendert();
    void FocusableGeaendert();
    void CursorGeaendert();

    std::shared_ptr<const Handlerliste> handler_; // replaced, never changed: a raise goes on with its list
    std::vector<OverlayEintrag*> overlays_;
    Ref<Automation::AutomationDaten> automation_;
    Eingabe::EingabeVerwaltung* eingabe_ = nullptr; // only on a window root
    Size vorgabe_;                                  // the constraint of the last measure
    Size wunsch_;
    Rect platz_; // the rectangle of the last arrange
    uint16_t zeigerMaske_ = 0;
    bool gemessen_ = false;
    bool messenOffen_ = true;
    bool ordnenOffen_ = true;
};

template <typename TArgs>
struct UIElement::TypisierterHandler final : InstanzHandler {
    TypisierterHandler(const RoutedEvent<>& ereignis, RoutedEventHandler<TArgs> handler, bool auchBehandelte)
        : InstanzHandler(ereignis, auchBehandelte), Handler(std::move(handler)) {}
    void operator()(UIElement& element, RoutedEventArgs& e) override {
        Handler(element, static_cast<TArgs&>(e));
    }
    bool Equals(const Objekt& anderer) const override {
        // Handlers of one event take the same arguments.
        auto& h = static_cast<const TypisierterHandler&>(anderer);
        return h.Handler == Handler;
    }
    RoutedEventHandler<TArgs> Handler;
};

template <typename TArgs>
void UIElement::AddHandler(const RoutedEvent<TArgs>& ereignis,
                           std::type_identity_t<RoutedEventHandler<TArgs>> handler, bool auchBehandelte) {
    if (!handler)
        throw ArgumentNullException(u"handler");
    FuegeHandlerHinzu(Neu<TypisierterHandler<TArgs>>(ereignis, std::move(handler), auchBehandelte));
}

template <typename TArgs>
void UIElement::RemoveHandler(const RoutedEvent<TArgs>& ereignis,
                              std::type_identity_t<RoutedEventHandler<TArgs>> handler) {
    if (!handler)
        throw ArgumentNullException(u"handler");
    EntferneHandler(*Neu<TypisierterHandler<TArgs>>(ereignis, std::move(handler), false));
}

} // namespace Tervan::UI
