#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/Visual.h"
#include "ui/core/eingabe/ManipulationModes.h"

namespace Tervan::UI::Automation {
class AutomationDaten;
}
namespace Tervan::UI::Automation::Peers {
class AutomationPeer;
class UIElementAutomationPeer;
} // namespace Tervan::UI::Automation::Peers
namespace Tervan::UI::Eingabe {
class Cursor;
class DragEventArgs;
class EingabeVerwaltung;
class Gestenerkennerliste;
class GewischtEventArgs;
class InputBindingCollection;
class KeyEventArgs;
class ManipulationCompletedEventArgs;
class ManipulationDeltaEventArgs;
class ManipulationInertiaStartingEventArgs;
class ManipulationStartedEventArgs;
class PointerEventArgs;
class PointerWheelEventArgs;
class TappedEventArgs;
class Tastaturfokus;
class TextCompositionEventArgs;
class TextInputEventArgs;
class Zeigertafel;
} // namespace Tervan::UI::Eingabe

namespace Tervan::UI {

class OverlayEintrag;

/// A visual that takes part in layout, input, focus and accessibility.
///
/// Layout runs from the root down, in two steps: Measure asks how much room an
/// element wants, Arrange tells it where it stands. An element that is clean and
/// is asked the same as before does nothing.
class UIElement : public Visual {
    TERVAN_KLASSE(UIElement, Visual, u"Tervan.UI")
    TERVAN_STANDARDEREIGNIS(Tapped)

public:
    UIElement();
    ~UIElement() override;

    // Layout ------------------------------------------------------------------------

    void Measure(Size verfuegbar);
    void Arrange(const Rect& endgueltig);
    Size DesiredSize() const { return wunsch_; }
    void InvalidateMeasure() { Markiere(true); }
    void InvalidateArrange() { Markiere(false); }
    bool IstLayoutOffen() const { return messenOffen_ || ordnenOffen_; }
    /// Whether the element would want the same wherever there is room for that. Then another size of the room
    /// is no reason to measure it again.
    bool IstGenuegsam() const { return genuegsam_; }

    TERVAN_EIGENSCHAFT(bool, UseLayoutRounding)
    /// Device pixels for one unit of layout; the host sets it on the window root.
    TERVAN_EIGENSCHAFT(double, Skalierung)
    /// Both edges on whole device pixels, so that neighbours leave no gap.
    Rect Runde(const Rect& r) const;
    static double AufPixel(double wert, double skalierung);
    /// Raised after each time the element was arranged. For what must follow its place.
    Ereignis<> Angeordnet;

    // Input -------------------------------------------------------------------------

    /// Also false while an ancestor is disabled.
    TERVAN_EIGENSCHAFT(bool, IsEnabled)
    TERVAN_EIGENSCHAFT(bool, Focusable)
    TERVAN_EIGENSCHAFT(bool, IsTabStop)
    TERVAN_EIGENSCHAFT(int32_t, TabIndex)
    TERVAN_EIGENSCHAFT(Ref<Eingabe::Cursor>, Cursor)
    /// The cursor holds for everything below, too.
    TERVAN_EIGENSCHAFT(bool, ForceCursor)
    TERVAN_EIGENSCHAFT(Eingabe::ManipulationModes, ManipulationMode)
    TERVAN_EIGENSCHAFT(bool, AllowDrop)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsPointerOver)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsFocused)

    /// Asks for the keyboard focus; false when the element cannot have it.
    bool Focus();
    bool HasPointerCapture(uint32_t zeiger) const;
    /// The keys that do something while the focus is on the element or below it.
    Eingabe::InputBindingCollection& InputBindings();
    Eingabe::Gestenerkennerliste& GestureRecognizers();

    // Events ------------------------------------------------------------------------

    template <typename TArgs>
    void AddHandler(const RoutedEvent<TArgs>& ereignis,
                    std::type_identity_t<RoutedEventHandler<TArgs>> handler, bool auchBehandelte = false);
    /// For an event whose arguments the caller does not know.
    void AddHandler(const RoutedEvent<>& ereignis, RoutedEventHandler<RoutedEventArgs> handler) {
        FuegeHandlerHinzu({&ereignis, std::move(handler), false});
    }
    void RemoveHandler(const RoutedEvent<>& ereignis, const RoutedEventHandler<RoutedEventArgs>& handler) {
        EntferneHandler(ereignis, handler);
    }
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
    static const RoutedEvent<RoutedEventArgs> GotFocusEvent, LostFocusEvent;
    static const RoutedEvent<Eingabe::ManipulationStartedEventArgs> ManipulationStartedEvent;
    static const RoutedEvent<Eingabe::ManipulationDeltaEventArgs> ManipulationDeltaEvent;
    static const RoutedEvent<Eingabe::ManipulationInertiaStartingEventArgs> ManipulationInertiaStartingEvent;
    static const RoutedEvent<Eingabe::ManipulationCompletedEventArgs> ManipulationCompletedEvent;
    static const RoutedEvent<Eingabe::TappedEventArgs> TappedEvent, DoubleTappedEvent;
    static const RoutedEvent<Eingabe::GewischtEventArgs> GewischtEvent;
    static const RoutedEvent<Eingabe::DragEventArgs> PreviewDragEnterEvent, DragEnterEvent,
        PreviewDragOverEvent, DragOverEvent, PreviewDragLeaveEvent, DragLeaveEvent, PreviewDropEvent,
        DropEvent;
    /// The user wants to go back or close what is open.
    static const RoutedEvent<RoutedEventArgs> PreviewZurueckEvent, ZurueckEvent;

    // Accessibility -----------------------------------------------------------------

    /// What assistive programs are told of the element. Made when somebody first asks.
    UI::Automation::AutomationDaten& Automation();
    const UI::Automation::AutomationDaten& Automation() const {
        return const_cast<UIElement*>(this)->Automation();
    }

    // Overlays ------------------------------------------------------------------------

    /// What is open for this element: inherited values reach it as if it were a child.
    Kinderfolge<OverlayEintrag> OffeneOverlays() const;

    /// Raised for each subtree that has left its parent or is hidden there, for classes that keep account of
    /// elements in different places of a tree.
    static constinit Ereignis<Visual& /*teilbaum*/, UIElement& /*eltern*/> TeilbaumGeloest;

protected:
    // What kinds of elements decide ---------------------------------------------------

    /// The size that the element wants, for a constraint that may be infinite but never negative or NaN.
    virtual Size MeasureCore(Size verfuegbar) = 0;
    virtual void ArrangeCore(const Rect& endgueltig) = 0;
    /// Holds until the next measure, which begins without.
    void SetzeGenuegsam(bool genuegsam) { genuegsam_ = genuegsam; }
    /// Whether the element itself allows being enabled. Call AktualisiereIsEnabled when the answer changes.
    virtual bool IsEnabledCore() const { return true; }
    void AktualisiereIsEnabled();
    /// The cursor where none is set.
    virtual Eingabe::Cursor* StandardCursor() const { return nullptr; }
    /// Fills in what the element's class knows by itself, such as its role. For elements so frequent that
    /// data which nobody reads would cost.
    virtual void StelleVor(UI::Automation::AutomationDaten&) {}
    bool IstVorgestellt() const;
    /// The element's own voice towards assistive programs; with null it gets the common one.
    virtual Ref<UI::Automation::Peers::AutomationPeer> OnCreateAutomationPeer();

    /// Call before an object becomes content that a template will show: refuses an element in which this one
    /// stands.
    void PruefeInhalt(Objekt* inhalt);
    /// For elements with a single child: puts another one, or none, into its place among the visual children,
    /// and into `feld`. What fails once the new child hangs in the tree is raised when all is done.
    void TauscheKind(Ref<UIElement>& feld, Ref<UIElement> neu);

    void KindEntfernt(Visual& kind, Visual& wurzel) override;
    void SichtbarkeitGeaendert(UI::Visibility alt, UI::Visibility neu) override;
    KinderStand NimmVererbungsStand() const override;

private:
    friend class Eingabe::EingabeVerwaltung;
    friend class Eingabe::Tastaturfokus;
    friend class Eingabe::Zeigertafel;
    friend class OverlayEbene;
    friend class UI::Automation::Peers::UIElementAutomationPeer;

    struct InstanzHandler {
        const RoutedEvent<>* Ereignis;
        Rueckruf<UIElement&, RoutedEventArgs&> Handler;
        bool AuchBehandelte;
    };
    using Handlerliste = std::vector<InstanzHandler>;
    struct Seltenes;
    // The handler of one kind of arguments where all are alike.
    template <typename TArgs>
    struct Handlerruf {
        RoutedEventHandler<TArgs> Ruf;
        void operator()(UIElement& element, RoutedEventArgs& e) const {
            Ruf(element, AlsArgumente<TArgs>(e));
        }
        bool operator==(const Handlerruf&) const = default;
    };
    void FuegeHandlerHinzu(InstanzHandler handler);
    void EntferneHandler(const RoutedEvent<>& ereignis,
                         const Rueckruf<UIElement&, RoutedEventArgs&>& handler);
    void RufeHandler(RoutedEventArgs& e, const RoutedEvent<>::KlassenHandlerListe* klassenHandler);

    void MerkeOverlay(OverlayEintrag& eintrag);
    void VergissOverlay(OverlayEintrag& eintrag);

    static void RichteKlasseEin();
    void FuehreTastenbindung(Eingabe::KeyEventArgs& e);
    Size Miss(Size vorgabe);
    void MissNach();
    Size VorgabeFuer(const Rect& platz) const;
    void PasseEin(const Rect& platz);
    void Markiere(bool messen);
    bool BegrenzeIsEnabled(bool wert) const;
    void IsEnabledGeaendert(bool alt, bool neu);
    void FocusableGeaendert(bool alt, bool neu);
    void CursorGeaendert();
    void NimmEingabe();

    Handlerliste& EigeneHandler();
    Seltenes& MitSeltenem();
    std::unique_ptr<Seltenes> seltenes_; // what most elements never have
    Size vorgabe_;                       // the constraint of the last measure
    Size wunsch_;                        // what came of it
    Rect platz_;                         // the rectangle of the last arrange
    bool gemessen_ = false;
    bool genuegsam_ = false;
    bool eingepasst_ = false; // since the last measure, the content was laid out for `platz_`
    bool messenOffen_ = true;
    bool ordnenOffen_ = true;
};

/// What an element has when somebody asked for it.
struct UIElement::Seltenes {
    Seltenes();
    ~Seltenes();
    std::shared_ptr<Handlerliste> Handler; // copied before a change while a raise goes on with it
    KinderStand Overlays;
    Schwach<UIElement> InhaltVon; // whose content this is, also while no template shows it
    std::unique_ptr<UI::Automation::AutomationDaten> Vorstellung;
    std::unique_ptr<Eingabe::InputBindingCollection> Tastenbindungen;
    std::unique_ptr<Eingabe::Gestenerkennerliste> Gestenerkenner;
    Eingabe::EingabeVerwaltung* Verwaltung = nullptr; // only on the root of a window
    uint16_t Zeigermaske = 0;                         // a bit for each pointer that is over the element
};

template <typename TArgs>
void UIElement::AddHandler(const RoutedEvent<TArgs>& ereignis,
                           std::type_identity_t<RoutedEventHandler<TArgs>> handler, bool auchBehandelte) {
    if (!handler)
        throw ArgumentNullException(u"handler");
    FuegeHandlerHinzu({&ereignis, Handlerruf<TArgs>{std::move(handler)}, auchBehandelte});
}

template <typename TArgs>
void UIElement::RemoveHandler(const RoutedEvent<TArgs>& ereignis,
                              std::type_identity_t<RoutedEventHandler<TArgs>> handler) {
    if (!handler)
        throw ArgumentNullException(u"handler");
    EntferneHandler(ereignis, Handlerruf<TArgs>{std::move(handler)});
}

} // namespace Tervan::UI
