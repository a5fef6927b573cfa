#include "ui/core/UIElement.h"

#include "basis/Meldung.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI {

// Layout ------------------------------------------------------------------------------

const TervanProperty<bool> UIElement::UseLayoutRoundingProperty{
    Klasse(),
    u"UseLayoutRounding",
    {.DefaultValue = true, .Changed = &UIElement::InvalidateArrange, .Inherits = true}};
const TervanProperty<double> UIElement::SkalierungProperty{
    Klasse(),
    u"Skalierung",
    {.DefaultValue = 1,
     .Changed = &UIElement::InvalidateArrange,
     .Coerce = [](double wert) { return std::isfinite(wert) && wert > 0 ? Begrenze(wert, 0.25, 16.0) : 1.0; },
     .Inherits = true}};

namespace {

double Saubere(double laenge) { return std::isfinite(laenge) && laenge > 0 ? laenge : 0; }

} // namespace

void UIElement::Measure(Size verfuegbar) {
    PruefeZugriff();
    const Size vorgabe{verfuegbar.Width > 0 ? verfuegbar.Width : 0,
                       verfuegbar.Height > 0 ? verfuegbar.Height : 0};
    if (gemessen_ && !messenOffen_ && vorgabe == vorgabe_)
        return;
    gemessen_ = false; // stays so if measuring fails
    wunsch_ = {};
    if (Visibility() != UI::Visibility::Collapsed) {
        const Size wunsch = MeasureCore(vorgabe);
        wunsch_ = {Saubere(wunsch.Width), Saubere(wunsch.Height)};
    }
    vorgabe_ = vorgabe;
    gemessen_ = true;
    messenOffen_ = false;
    ordnenOffen_ = true;
}

void UIElement::Arrange(const Rect& endgueltig) {
    PruefeZugriff();
    if (!gemessen_)
        Measure({endgueltig.Width, endgueltig.Height});
    else if (messenOffen_)
        Measure(vorgabe_);

    constexpr double unendlich = std::numeric_limits<double>::infinity();
    const Rect platz{std::isfinite(endgueltig.X) ? endgueltig.X : 0,
                     std::isfinite(endgueltig.Y) ? endgueltig.Y : 0,
                     endgueltig.Width == unendlich ? wunsch_.Width : Saubere(endgueltig.Width),
                     endgueltig.Height == unendlich ? wunsch_.Height : Saubere(endgueltig.Height)};
    if (!ordnenOffen_ && platz == platz_)
        return;
    ordnenOffen_ = false;
    try {
        if (Visibility() != UI::Visibility::Collapsed)
            ArrangeCore(platz);
    } catch (...) {
        ordnenOffen_ = true;
        throw;
    }
    platz_ = platz;
}

// Marks all ancestors, also behind one that is marked already: a parent that is being measured just now
// may have been past this child.
void UIElement::Markiere(bool messen) {
    PruefeZugriff();
    bool neu = false;
    Visual* v = this;
    for (int i = 0; v && i < MaxTiefe; i++, v = v->VisualParent()) {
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
    return {x, y, Saubere(AufPixel(r.Right(), s) - x), Saubere(AufPixel(r.Bottom(), s) - y)};
}

// Events ------------------------------------------------------------------------------

void UIElement::FuegeHandlerHinzu(Ref<InstanzHandler> handler) {
    PruefeZugriff();
    auto neu = handler_ ? std::make_shared<Handlerliste>(*handler_) : std::make_shared<Handlerliste>();
    neu->push_back(std::move(handler));
    handler_ = std::move(neu);
}

void UIElement::EntferneHandler(const InstanzHandler& wie) {
    PruefeZugriff();
    if (!handler_)
        return;
    auto ort = std::find_if(handler_->rbegin(), handler_->rend(), [&](const auto& h) {
        return &h->Ereignis == &wie.Ereignis && h->Equals(wie);
    });
    if (ort == handler_->rend())
        return;
    auto neu = std::make_shared<Handlerliste>(*handler_);
    neu->erase(neu->begin() + (handler_->rend() - ort - 1));
    handler_ = std::move(neu);
}

namespace {

constexpr int MaxVerschachtelung = 64;

/// The roads of the events that are being raised on a thread, one inside the other.
struct Routen {
    int tiefe = 0;
    std::array<std::vector<UIElement*>, MaxVerschachtelung> puffer;
};
thread_local Routen routen;

} // namespace

void UIElement::RaiseEvent(RoutedEventArgs& e) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    const RoutedEvent<>& ereignis = e.Event();
    if (routen.tiefe >= MaxVerschachtelung) {
        auto fehler = std::make_exception_ptr(InvalidOperationException(
            Verbinde(u"RaiseEvent(", ereignis.ToString(), u") ist über ", MaxVerschachtelung,
                     u" Stufen verschachtelt (ein Handler löst das Ereignis immer wieder aus); das weitere "
                     u"Auslösen entfällt.")));
        if (SignalArgs::MeldeEinmal(fehler))
            return;
        std::rethrow_exception(fehler);
    }
    if (!e.Source)
        e.Source = this;

    struct Stufe {
        Stufe() { routen.tiefe++; }
        ~Stufe() { routen.tiefe--; }
    } stufe;
    std::vector<UIElement*>& route = routen.puffer[routen.tiefe - 1];
    route.clear();
    route.push_back(this);
    if (ereignis.RoutingStrategy() != RoutingStrategy::Direct)
        for (Visual* v = RoutenEltern(); v && route.size() < MaxTiefe; v = v->RoutenEltern())
            if (auto* element = Als<UIElement>(v))
                route.push_back(element);
    if (ereignis.RoutingStrategy() == RoutingStrategy::Tunnel)
        std::reverse(route.begin(), route.end());

    auto* klassenHandler = ereignis.klassenHandler_.load(std::memory_order_acquire);
    for (size_t i = 0; i < route.size(); i++)
        route[i]->RufeHandler(e, klassenHandler);
}

void UIElement::RufeHandler(RoutedEventArgs& e, const RoutedEvent<>::KlassenHandlerListe* klassenHandler) {
    auto rufe = [&](auto& handler, bool auchBehandelte) {
        if (e.Handled && !auchBehandelte)
            return;
        try {
            handler(*this, e);
        } catch (...) {
            if (!SignalArgs::MeldeEinmal(std::current_exception()))
                throw;
        }
    };
    if (klassenHandler)
        for (const Typ* klasse = &GetType(); klasse; klasse = klasse->Basis())
            for (const auto& eintrag : *klassenHandler)
                if (eintrag.Klasse == klasse)
                    rufe(eintrag.Handler, eintrag.AuchBehandelte);
    if (!handler_)
        return;
    const auto eigene = handler_;
    for (const auto& handler : *eigene)
        if (&handler->Ereignis == &e.Event())
            rufe(*handler, handler->AuchBehandelte);
}

} // namespace Tervan::UI
