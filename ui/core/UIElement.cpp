#include "ui/core/UIElement.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Handlerbilanz.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestureRecognizer.h"
#include "ui/core/eingabe/InputBinding.h"
#include "ui/core/eingabe/KeyEventArgs.h"

namespace Tervan::UI {

using Automation::AutomationBeobachtung;
using Automation::AutomationDaten;
using Eingabe::EingabeVerwaltung;
using enum RoutingStrategy;

// Properties and events, in the order in which the class registers them -----------------

TERVAN_DEFINIERE(UIElement, CursorProperty, .Changed = &UIElement::CursorGeaendert);
TERVAN_DEFINIERE(UIElement, ForceCursorProperty, .Changed = &UIElement::CursorGeaendert);
TERVAN_DEFINIERE(UIElement, IsEnabledProperty, .DefaultValue = true,
                 .Changed = &UIElement::IsEnabledGeaendert, .Coerce = &UIElement::BegrenzeIsEnabled,
                 .Inherits = true, .CoerceDefault = true);
TERVAN_DEFINIERE(UIElement, FocusableProperty, .Changed = &UIElement::FocusableGeaendert);
TERVAN_DEFINIERE(UIElement, IsTabStopProperty, .DefaultValue = true);
TERVAN_DEFINIERE(UIElement, TabIndexProperty, .DefaultValue = std::numeric_limits<int32_t>::max());
TERVAN_DEFINIERE(UIElement, IsPointerOverPropertyKey);
TERVAN_DEFINIERE(
    UIElement, IsFocusedPropertyKey,
    .Changed = [](UIElement& element) { AutomationBeobachtung::Geaendert(&element); });

#define EREIGNIS(TArgs, Name, strategie)                                                                     \
    const RoutedEvent<TArgs> UIElement::Name##Event { Klasse(), u"" #Name, strategie }

EREIGNIS(Eingabe::PointerEventArgs, PreviewPointerPressed, Tunnel);
EREIGNIS(Eingabe::PointerEventArgs, PointerPressed, Bubble);
EREIGNIS(Eingabe::PointerEventArgs, PreviewPointerMoved, Tunnel);
EREIGNIS(Eingabe::PointerEventArgs, PointerMoved, Bubble);
EREIGNIS(Eingabe::PointerEventArgs, PreviewPointerReleased, Tunnel);
EREIGNIS(Eingabe::PointerEventArgs, PointerReleased, Bubble);
EREIGNIS(Eingabe::PointerWheelEventArgs, PreviewPointerWheelChanged, Tunnel);
EREIGNIS(Eingabe::PointerWheelEventArgs, PointerWheelChanged, Bubble);
EREIGNIS(Eingabe::PointerEventArgs, PointerEntered, Direct);
EREIGNIS(Eingabe::PointerEventArgs, PointerExited, Direct);
EREIGNIS(Eingabe::PointerEventArgs, PointerCaptureLost, Direct);
EREIGNIS(Eingabe::KeyEventArgs, PreviewKeyDown, Tunnel);
EREIGNIS(Eingabe::KeyEventArgs, KeyDown, Bubble);
EREIGNIS(Eingabe::KeyEventArgs, PreviewKeyUp, Tunnel);
EREIGNIS(Eingabe::KeyEventArgs, KeyUp, Bubble);
EREIGNIS(Eingabe::TextInputEventArgs, PreviewTextInput, Tunnel);
EREIGNIS(Eingabe::TextInputEventArgs, TextInput, Bubble);
EREIGNIS(Eingabe::TextCompositionEventArgs, PreviewTextComposition, Tunnel);
EREIGNIS(Eingabe::TextCompositionEventArgs, TextComposition, Bubble);
EREIGNIS(RoutedEventArgs, GotFocus, Bubble);
EREIGNIS(RoutedEventArgs, LostFocus, Bubble);

TERVAN_DEFINIERE(
    UIElement, ManipulationModeProperty,
    .Validate = [](Eingabe::ManipulationModes wert) { return uint16_t(wert) < 256; });

EREIGNIS(Eingabe::ManipulationStartedEventArgs, ManipulationStarted, Bubble);
EREIGNIS(Eingabe::ManipulationDeltaEventArgs, ManipulationDelta, Bubble);
EREIGNIS(Eingabe::ManipulationInertiaStartingEventArgs, ManipulationInertiaStarting, Bubble);
EREIGNIS(Eingabe::ManipulationCompletedEventArgs, ManipulationCompleted, Bubble);
EREIGNIS(Eingabe::TappedEventArgs, Tapped, Bubble);
EREIGNIS(Eingabe::TappedEventArgs, DoubleTapped, Bubble);
EREIGNIS(Eingabe::GewischtEventArgs, Gewischt, Bubble);

TERVAN_DEFINIERE(UIElement, AllowDropProperty);

EREIGNIS(Eingabe::DragEventArgs, PreviewDragEnter, Tunnel);
EREIGNIS(Eingabe::DragEventArgs, DragEnter, Bubble);
EREIGNIS(Eingabe::DragEventArgs, PreviewDragOver, Tunnel);
EREIGNIS(Eingabe::DragEventArgs, DragOver, Bubble);
EREIGNIS(Eingabe::DragEventArgs, PreviewDragLeave, Tunnel);
EREIGNIS(Eingabe::DragEventArgs, DragLeave, Bubble);
EREIGNIS(Eingabe::DragEventArgs, PreviewDrop, Tunnel);
EREIGNIS(Eingabe::DragEventArgs, Drop, Bubble);
EREIGNIS(RoutedEventArgs, PreviewZurueck, Tunnel);
EREIGNIS(RoutedEventArgs, Zurueck, Bubble);

TERVAN_DEFINIERE(UIElement, UseLayoutRoundingProperty, .DefaultValue = true,
                 .Changed = &UIElement::InvalidateArrange, .Inherits = true);
TERVAN_DEFINIERE(
    UIElement, SkalierungProperty, .DefaultValue = 1,
    .Changed =
        [](UIElement& element) {
            element.InvalidateMeasure();
            element.InvalidateVisual(); // borders are whole pixels thick
        },
    .Coerce = [](double wert) { return std::isfinite(wert) && wert > 0 ? Begrenze(wert, 0.25, 16.0) : 1.0; },
    .Inherits = true);

UIElement::UIElement() = default;
UIElement::~UIElement() = default;
UIElement::Seltenes::Seltenes() = default;
UIElement::Seltenes::~Seltenes() = default;

UIElement::Seltenes& UIElement::MitSeltenem() {
    if (!seltenes_)
        seltenes_ = std::make_unique<Seltenes>();
    return *seltenes_;
}

// Layout ------------------------------------------------------------------------------

namespace {

/// One Measure or Arrange at work on this thread.
struct Layoutschritt {
    const bool Aeusserster = tiefe++ == 0;
    ~Layoutschritt() { tiefe--; }
    static constinit thread_local int tiefe;
};
constinit thread_local int Layoutschritt::tiefe = 0;

/// Somebody has measured the element after the layout, which had done so with `Vorgabe`.
struct Gefragter {
    Ref<UIElement> Element;
    Size Vorgabe;
    Rect Platz;
};
constinit thread_local std::vector<Gefragter>* gefragte = nullptr;

bool WirdNachgeholt(const UIElement& element) {
    return gefragte && std::ranges::any_of(*gefragte, [&](const auto& g) { return g.Element == &element; });
}

} // namespace

void UIElement::Measure(Size verfuegbar) {
    PruefeZugriff();
    const Size vorgabe{verfuegbar.Width > 0 ? verfuegbar.Width : 0,
                       verfuegbar.Height > 0 ? verfuegbar.Height : 0};
    const bool reicht = genuegsam_ && wunsch_.Width <= vorgabe.Width && wunsch_.Height <= vorgabe.Height;
    if (gemessen_ && !messenOffen_ && (reicht || vorgabe == vorgabe_)) {
        vorgabe_ = vorgabe;
        return;
    }
    SignalArgs::Bereich bereich;
    const Layoutschritt schritt;
    if (schritt.Aeusserster && gefragte && gemessen_ && !IstLayoutOffen())
        gefragte->push_back({this, vorgabe_, platz_});
    gemessen_ = false; // stays so if measuring fails
    wunsch_ = Miss(vorgabe);
    vorgabe_ = vorgabe;
    gemessen_ = true;
    eingepasst_ = false;
    messenOffen_ = false;
    ordnenOffen_ = true;
    // Somebody only wanted to know: the parent lays it out for its place again.
    if (auto* eltern =
            schritt.Aeusserster && !WirdNachgeholt(*this) ? Als<UIElement>(VisualParent()) : nullptr)
        eltern->InvalidateMeasure();
}

void LayoutManager::LaufeNach(const std::function<void()>& schritt) {
    std::vector<Gefragter> hier;
    auto* aussen = std::exchange(gefragte, &hier);
    Endlich(schritt, [&] { gefragte = aussen; });
    const Layoutschritt wieder;
    for (const auto& [element, vorgabe, platz] : hier)
        if (element->VisualParent() && element->IstLayoutOffen()) { // else somebody has given it a place
            element->Measure(vorgabe);
            element->Arrange(platz);
        }
}

/// A failure that the application takes costs the element its room, and nobody else's.
Size UIElement::Miss(Size vorgabe) {
    genuegsam_ = Visibility() == UI::Visibility::Collapsed;
    if (genuegsam_)
        return {};
    try {
        const Size wunsch = MeasureCore(vorgabe);
        return {AlsLaenge(wunsch.Width), AlsLaenge(wunsch.Height)};
    } catch (...) {
        if (!SignalArgs::MeldeEinmal(std::current_exception()))
            throw;
        return {};
    }
}

void UIElement::Arrange(const Rect& endgueltig) {
    PruefeZugriff();
    if (gemessen_ && !messenOffen_ && !ordnenOffen_ && endgueltig == platz_)
        return;
    SignalArgs::Bereich bereich;
    const Layoutschritt schritt;
    if (!gemessen_)
        Measure({endgueltig.Width, endgueltig.Height});
    else if (messenOffen_)
        MissNach();

    const Rect platz{std::isfinite(endgueltig.X) ? endgueltig.X : 0,
                     std::isfinite(endgueltig.Y) ? endgueltig.Y : 0,
                     endgueltig.Width == Unendlich ? wunsch_.Width : AlsLaenge(endgueltig.Width),
                     endgueltig.Height == Unendlich ? wunsch_.Height : AlsLaenge(endgueltig.Height)};
    if (!ordnenOffen_ && platz == platz_)
        return;
    ordnenOffen_ = false;
    try {
        PasseEin(platz);
        if (Visibility() != UI::Visibility::Collapsed)
            ArrangeCore(platz);
    } catch (...) {
        if (!SignalArgs::MeldeEinmal(std::current_exception())) {
            ordnenOffen_ = true;
            throw;
        }
    }
    platz_ = platz;
    Angeordnet();
}

/// The element asked for it when its parent had measured it already, and had reckoned with the old size.
void UIElement::MissNach() {
    const Size vorher = wunsch_;
    Measure(vorgabe_);
    auto* eltern = Als<UIElement>(VisualParent());
    if (eltern && wunsch_ != vorher)
        eltern->InvalidateMeasure();
}

namespace {

/// The element that lays out its content for less room, on this thread. What changes in there meanwhile is no
/// business of its parents: they would ask for the old room again, and so on without end.
constinit thread_local const Visual* anpassung = nullptr;

} // namespace

/// An element that gets another room than it asked for lays out its content for what it gets. What it asked
/// for stays as it is, so that its parent reckons with the same figures next time.
void UIElement::PasseEin(const Rect& platz) {
    const Size bisher = eingepasst_ ? VorgabeFuer(platz_) : vorgabe_, noetig = VorgabeFuer(platz);
    platz_ = platz;
    eingepasst_ = true;
    if (noetig != bisher) {
        const Visual* aussen = std::exchange(anpassung, this);
        Endlich([&] { Miss(noetig); }, [&] { anpassung = aussen; });
        genuegsam_ = false; // what it wanted was for another room
    }
}

Size UIElement::VorgabeFuer(const Rect& platz) const {
    constexpr double rundungsrest = 1e-6; // sums of tracks and shares
    const bool passt =
        wunsch_.Width <= platz.Width + rundungsrest && wunsch_.Height <= platz.Height + rundungsrest;
    auto laenge = [passt](double vorgabe, double wunsch, double platz) {
        // Who took all there was, such as a list that scrolls, can use what there is more.
        if (wunsch == vorgabe && platz > vorgabe + rundungsrest)
            return platz;
        return passt ? vorgabe : std::min(vorgabe, platz);
    };
    return {laenge(vorgabe_.Width, wunsch_.Width, platz.Width),
            laenge(vorgabe_.Height, wunsch_.Height, platz.Height)};
}

// Marks all ancestors, also behind one that is marked already: a parent that is being measured just now
// may have been past this child.
void UIElement::Markiere(bool messen) {
    PruefeZugriff();
    bool neu = false;
    Visual* v = this;
    for (int i = 0; v && v != anpassung && i < MaxTiefe; i++, v = v->VisualParent()) {
        auto* element = Als<UIElement>(v);
        if (!element)
            continue;
        neu |= (messen && !element->messenOffen_) || !element->ordnenOffen_;
        element->messenOffen_ |= messen;
        element->ordnenOffen_ = true;
        if (neu && !element->VisualParent())
            element->BildAngefordert();
    }
}

double UIElement::AufPixel(double wert, double skalierung) {
    const double pixel = RundeWeg(wert * skalierung) / skalierung;
    return std::isfinite(pixel) ? pixel : wert;
}

Rect UIElement::Runde(const Rect& r) const {
    if (!UseLayoutRounding())
        return r;
    const double s = Skalierung(), x = AufPixel(r.X, s), y = AufPixel(r.Y, s);
    return {x, y, AlsLaenge(AufPixel(r.Right(), s) - x), AlsLaenge(AufPixel(r.Bottom(), s) - y)};
}

// Input -------------------------------------------------------------------------------

bool UIElement::Focus() {
    PruefeZugriff();
    auto* eingabe = EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Fokussiere(this);
}

bool UIElement::HasPointerCapture(uint32_t zeiger) const {
    auto* eingabe = EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Fang(zeiger) == this;
}

void UIElement::RichteKlasseEin() {
    KeyDownEvent.RegisterClassHandler(Klasse(), &UIElement::FuehreTastenbindung);
}

Eingabe::InputBindingCollection& UIElement::InputBindings() {
    auto& bindungen = MitSeltenem().Tastenbindungen;
    if (!bindungen)
        bindungen = std::make_unique<Eingabe::InputBindingCollection>();
    return *bindungen;
}

Eingabe::Gestenerkennerliste& UIElement::GestureRecognizers() {
    auto& erkenner = MitSeltenem().Gestenerkenner;
    if (!erkenner)
        erkenner = std::make_unique<Eingabe::Gestenerkennerliste>(*this);
    return *erkenner;
}

void UIElement::FuehreTastenbindung(Eingabe::KeyEventArgs& e) {
    if (seltenes_ && seltenes_->Tastenbindungen && seltenes_->Tastenbindungen->Fuehre(e))
        e.Handled = true;
}

bool UIElement::BegrenzeIsEnabled(bool wert) const {
    auto* eltern = Als<UIElement>(VererbungsEltern());
    return wert && !(eltern && !eltern->IsEnabled()) && IsEnabledCore();
}

void UIElement::AktualisiereIsEnabled() {
    if (IstGesetzt(IsEnabledProperty))
        CoerceValue(IsEnabledProperty);
    else
        SetValue(IsEnabledProperty, true, Vorrang::Theme);
}

/// After a layout the window looks what is under a pointer that rests, and who can have the keyboard.
static void PruefeEingabe(UIElement& element) {
    if (auto* wurzel = Als<UIElement>(&element.Oberstes()); wurzel && EingabeVerwaltung::Von(*wurzel))
        wurzel->InvalidateArrange();
}

void UIElement::IsEnabledGeaendert(bool, bool neu) {
    AutomationBeobachtung::Geaendert(this);
    if (!neu)
        NimmEingabe();
    PruefeEingabe(*this);
}

void UIElement::FocusableGeaendert(bool, bool neu) {
    AutomationBeobachtung::Geaendert(this);
    if (neu || !IsFocused())
        return;
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->PruefeFokus();
}

void UIElement::CursorGeaendert() {
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->AktualisiereCursor();
}

void UIElement::NimmEingabe() {
    if (auto* eingabe = EingabeVerwaltung::Von(*this))
        eingabe->TeilbaumVerliertEingabe(*this, nullptr);
}

void UIElement::SichtbarkeitGeaendert(UI::Visibility alt, UI::Visibility neu) {
    Visual::SichtbarkeitGeaendert(alt, neu);
    if (alt == UI::Visibility::Collapsed || neu == UI::Visibility::Collapsed)
        InvalidateMeasure();
    if (neu != UI::Visibility::Visible) {
        NimmEingabe();
        if (auto* eltern = Als<UIElement>(VisualParent()); eltern && alt == UI::Visibility::Visible)
            TeilbaumGeloest(*this, *eltern);
    }
    PruefeEingabe(*this);
}

// The tree ----------------------------------------------------------------------------

constinit Ereignis<Visual&, UIElement&> UIElement::TeilbaumGeloest;

void UIElement::KindEntfernt(Visual& kind, Visual& wurzel) {
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, TeilbaumGeloest, kind, *this);
    SignalArgs::Versuche(fehler, [&] {
        if (auto* eingabe = EingabeVerwaltung::Von(wurzel))
            eingabe->TeilbaumVerliertEingabe(kind, this);
    });
    SignalArgs::Versuche(fehler, [&] {
        if (auto* ebene = OverlayEbene::Von(wurzel))
            ebene->TeilbaumEntfernt(kind);
    });
    SignalArgs::Wirf(fehler);
}

void UIElement::PruefeInhalt(Objekt* inhalt) {
    auto* element = Als<UIElement>(inhalt);
    if (!element)
        return;
    const Visual* v = this;
    for (int i = 0; v && i < MaxTiefe; i++) {
        if (v == element)
            throw InvalidOperationException(
                u"Ein Element kann nicht Inhalt von sich selbst oder von etwas sein, das in ihm steht.");
        const auto* oberstes = v->RoutenEltern() ? nullptr : Als<UIElement>(v);
        if (!oberstes)
            v = v->RoutenEltern();
        else
            v = oberstes->seltenes_ ? oberstes->seltenes_->InhaltVon.Hole().get() : nullptr;
    }
    element->MitSeltenem().InhaltVon = Schwach<UIElement>(this);
}

void UIElement::TauscheKind(Ref<UIElement>& feld, Ref<UIElement> neu) {
    PruefeZugriff();
    if (neu == feld && (!neu || neu->VisualParent() == this))
        return;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    if (neu) {
        // What a class puts over its child, such as scroll bars, stays over it.
        const size_t stelle = feld ? NimmKinderStand().Finde(*feld) : 0;
        fehler.Versuche([&] { InsertVisualChild(stelle, neu); });
        if (neu->VisualParent() != this)
            return fehler.Wirf();
    }
    if (neu)
        neu->HaltIn(feld);
    const Ref<UIElement> alt = std::exchange(feld, std::move(neu));
    if (alt && alt->VisualParent() == this)
        fehler.Versuche([&] { RemoveVisualChild(alt.get()); });
    InvalidateMeasure();
    fehler.Wirf();
}

// Overlays and inheritance --------------------------------------------------------------

Kinderfolge<OverlayEintrag> UIElement::OffeneOverlays() const {
    return Kinderfolge<OverlayEintrag>(seltenes_ ? seltenes_->Overlays : KinderStand());
}

void UIElement::MerkeOverlay(OverlayEintrag& eintrag) {
    KinderStand& overlays = MitSeltenem().Overlays;
    overlays.FuegeEin(overlays.size(), &eintrag);
}

void UIElement::VergissOverlay(OverlayEintrag& eintrag) {
    KinderStand& overlays = MitSeltenem().Overlays;
    if (const size_t stelle = overlays.Finde(eintrag); stelle < overlays.size())
        overlays.Entferne(stelle);
}

KinderStand UIElement::NimmVererbungsStand() const {
    KinderStand alle = NimmKinderStand();
    if (seltenes_)
        for (const auto& eintrag : seltenes_->Overlays)
            alle.FuegeEin(alle.size(), eintrag);
    return alle;
}

// Accessibility -------------------------------------------------------------------------

AutomationDaten& UIElement::Automation() {
    auto& daten = MitSeltenem().Vorstellung;
    if (!daten) {
        daten = std::make_unique<AutomationDaten>();
        StelleVor(*daten);
        daten->element_ = this; // from now on others hear of changes
    }
    return *daten;
}

bool UIElement::IstVorgestellt() const { return seltenes_ && seltenes_->Vorstellung; }

Ref<Automation::Peers::AutomationPeer> UIElement::OnCreateAutomationPeer() { return nullptr; }

// Events ------------------------------------------------------------------------------

void UIElement::FuegeHandlerHinzu(InstanzHandler handler) {
    PruefeZugriff();
    EigeneHandler().push_back(std::move(handler));
}

UIElement::Handlerliste& UIElement::EigeneHandler() {
    auto& handler = MitSeltenem().Handler;
    if (!handler)
        handler = std::make_shared<Handlerliste>();
    else if (handler.use_count() > 1)
        handler = std::make_shared<Handlerliste>(*handler);
    return *handler;
}

void UIElement::EntferneHandler(const RoutedEvent<>& ereignis,
                                const Rueckruf<UIElement&, RoutedEventArgs&>& handler) {
    PruefeZugriff();
    const Handlerliste* liste = seltenes_ ? seltenes_->Handler.get() : nullptr;
    for (size_t i = liste ? liste->size() : 0; i-- > 0;)
        if ((*liste)[i].Ereignis == &ereignis && (*liste)[i].Handler == handler) {
            Handlerliste& eigene = EigeneHandler();
            const InstanzHandler weg = std::move(eigene[i]); // dies last: its end may reach this list
            eigene.erase(eigene.begin() + i);
            return;
        }
}

namespace {

constexpr int MaxVerschachtelung = 64;

/// The roads of the events that are being raised on a thread, one inside the other.
struct Routen {
    int tiefe = 0;
    std::array<std::vector<UIElement*>, MaxVerschachtelung> puffer;
    std::array<Handlerbilanz, MaxVerschachtelung + 1> bilanzen; // by depth, like the others
};
thread_local Routen routen;

} // namespace

const Handlerbilanz& Handlerbilanz::Letzte() { return routen.bilanzen[size_t(routen.tiefe)]; }

void UIElement::RaiseEvent(RoutedEventArgs& e) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    const RoutedEvent<>& ereignis = e.RoutedEvent();
    Routen& offen = routen;
    if (offen.tiefe >= MaxVerschachtelung) {
        auto fehler = std::make_exception_ptr(InvalidOperationException(
            Verbinde(u"RaiseEvent(", ereignis, u") ist über ", MaxVerschachtelung,
                     u" Stufen verschachtelt (ein Handler löst das Ereignis immer wieder aus); das weitere "
                     u"Auslösen entfällt.")));
        if (SignalArgs::MeldeEinmal(fehler))
            return;
        std::rethrow_exception(fehler);
    }
    if (!e.Source)
        e.Source = this;

    offen.bilanzen[offen.tiefe] = {};
    std::vector<UIElement*>& route = offen.puffer[offen.tiefe];
    route.assign(1, this);
    if (ereignis.RoutingStrategy() != Direct)
        for (Visual* v = RoutenEltern(); v && route.size() < MaxTiefe; v = v->RoutenEltern())
            if (auto* element = Als<UIElement>(v))
                route.push_back(element);
    if (ereignis.RoutingStrategy() == Tunnel)
        std::reverse(route.begin(), route.end());

    struct Stufe {
        int& tiefe;
        explicit Stufe(int& t) : tiefe(t) { tiefe++; }
        ~Stufe() { tiefe--; }
    } stufe(offen.tiefe);
    auto* klassenHandler = ereignis.klassenHandler_.load(std::memory_order_acquire);
    for (UIElement* element : route)
        element->RufeHandler(e, klassenHandler);
}

void UIElement::RufeHandler(RoutedEventArgs& e, const RoutedEvent<>::KlassenHandlerListe* klassenHandler) {
    Handlerbilanz& bilanz = routen.bilanzen[routen.tiefe - 1];
    auto rufe = [&](auto& eintrag) {
        if (e.Handled && !eintrag.AuchBehandelte)
            return;
        try {
            eintrag.Handler(*this, e);
            bilanz.Gelungene++;
        } catch (...) {
            bilanz.Gescheiterte++;
            if (!SignalArgs::MeldeEinmal(std::current_exception()))
                throw;
        }
    };
    if (klassenHandler)
        for (const auto& eintrag : *klassenHandler)
            if (GetType().IstEin(*eintrag.Klasse))
                rufe(eintrag);
    if (const auto eigene = seltenes_ ? seltenes_->Handler : nullptr)
        for (const InstanzHandler& eintrag : *eigene)
            if (eintrag.Ereignis == &e.RoutedEvent())
                rufe(eintrag);
}

} // namespace Tervan::UI
