#include "ui/core/eingabe/Tastaturfokus.h"

#include "basis/fehler/Solange.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/Tabsprung.h"

namespace Tervan::UI::Eingabe {

namespace {

constinit thread_local bool tabsprung = false;

} // namespace

bool IstTabsprung() { return tabsprung; }

bool Tastaturfokus::KannFokus(const UIElement& element) const {
    return element.Focusable() && element.IsEnabled() && eingabe_.IstSichtbar(element);
}

UIElement* Tastaturfokus::Ziel(Visual* ort) const {
    for (int i = 0; ort && i < Visual::MaxTiefe; i++, ort = ort->VisualParent())
        if (auto* element = Als<UIElement>(ort); element && KannFokus(*element))
            return element;
    return nullptr;
}

bool Tastaturfokus::Fokussiere(UIElement* element) {
    eingabe_.PruefeZugriff();
    if (element && !KannFokus(*element))
        return false;
    stand_++;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    const bool gelungen = Wechsle(element, fehler);
    SignalArgs::Wirf(fehler);
    return gelungen;
}

/// The focus climbs the road of events: from a popup to the element that has opened it.
void Tastaturfokus::GibAb(UIElement& element, Visual* neuerOrt, Sammler& fehler) {
    if (Element() != &element)
        return;
    UIElement* ziel = nullptr;
    for (int i = 0; neuerOrt && !ziel && i < Visual::MaxTiefe; i++, neuerOrt = neuerOrt->RoutenEltern())
        if (auto* e = Als<UIElement>(neuerOrt); e && KannFokus(*e))
            ziel = e;
    Wechsle(ziel, fehler);
}

void Tastaturfokus::FolgeZeiger(Visual* ort, Sammler& fehler) {
    PerTastatur = false;
    if (UIElement* ziel = Ziel(ort))
        Wechsle(ziel, fehler);
}

bool Tastaturfokus::Wechsle(UIElement* neu, Sammler& fehler) {
    UIElement* alt = Element();
    if (neu == alt)
        return true;
    const int stand = ++stand_;
    element_ = {};
    if (alt) {
        fehler.Versuche([&] { alt->SetIsFocused(false); });
        Melde(*alt, UIElement::LostFocusEvent, fehler);
        if (stand_ != stand) // a handler has moved the focus meanwhile, and that counts
            return Element() == neu;
    }
    UIElement* ziel = Ziel(neu);
    element_ = Schwach<UIElement>(ziel);
    Automation::AutomationBeobachtung::Geaendert(eingabe_.Wurzel());
    fehler.Versuche([&] { eingabe_.SetzeTexteingabe({}); });
    if (ziel) {
        fehler.Versuche([&] { ziel->SetIsFocused(true); });
        fehler.Versuche([&] { FocusManager::Merke(*ziel); });
        Melde(*ziel, UIElement::GotFocusEvent, fehler);
    }
    return Element() == neu;
}

void Tastaturfokus::Melde(UIElement& element, const RoutedEvent<RoutedEventArgs>& ereignis, Sammler& fehler) {
    fehler.Versuche([&] {
        RoutedEventArgs e(ereignis);
        element.RaiseEvent(e);
    });
}

// Navigation ------------------------------------------------------------------------------

namespace {

template <typename F>
UIElement* SucheUnter(Visual& eltern, const Visual* kind, bool rueckwaerts, const F& f);

/// The first element of a subtree for which f holds, in the order of the document; backwards the last one.
/// What is hidden or disabled is left out with all that stands below it.
template <typename F>
UIElement* Suche(Visual& v, bool rueckwaerts, const F& f) {
    auto* element = Als<UIElement>(&v);
    if (v.Visibility() != Visibility::Visible || (element && !element->IsEnabled()))
        return nullptr;
    if (!rueckwaerts && element && f(*element))
        return element;
    if (UIElement* gefunden = SucheUnter(v, nullptr, rueckwaerts, f))
        return gefunden;
    return rueckwaerts && element && f(*element) ? element : nullptr;
}

/// The same among the children, from the one behind `kind` on.
template <typename F>
UIElement* SucheUnter(Visual& eltern, const Visual* kind, bool rueckwaerts, const F& f) {
    const size_t anzahl = eltern.VisualChildrenCount();
    auto stelle = [&](size_t i) { return rueckwaerts ? anzahl - 1 - i : i; };
    for (size_t i = kind ? stelle(eltern.NimmKinderStand().Finde(*kind)) + 1 : 0; i < anzahl; i++)
        if (UIElement* gefunden = Suche(eltern.GetVisualChild(stelle(i)), rueckwaerts, f))
            return gefunden;
    return nullptr;
}

/// The same in an area, from one of its elements on.
template <typename F>
UIElement* SucheAb(UIElement& element, const Visual& bereich, bool rueckwaerts, const F& f) {
    UIElement* gefunden = rueckwaerts ? nullptr : SucheUnter(element, nullptr, false, f);
    for (Visual* v = &element; !gefunden && v != &bereich; v = v->VisualParent()) {
        Visual& eltern = *v->VisualParent();
        gefunden = SucheUnter(eltern, v, rueckwaerts, f);
        if (auto* ziel = Als<UIElement>(&eltern); !gefunden && rueckwaerts && ziel && f(*ziel))
            gefunden = ziel;
    }
    return gefunden;
}

bool IstTabstopp(const UIElement& element) { return element.Focusable() && element.IsTabStop(); }

} // namespace

/// Whoever moves by keyboard sees where he is.
bool Tastaturfokus::FokussiereSichtbar(UIElement& element) {
    if (!Fokussiere(&element))
        return false;
    if (auto* ziel = Als<FrameworkElement>(&element))
        ziel->BringIntoView();
    return true;
}

/// Tab stays inside what lies over the window and has to be closed first.
Visual* Tastaturfokus::Tabbereich() const {
    const UIElement* element = Element();
    auto* eintrag = element ? element->Naechstes<OverlayEintrag>() : nullptr;
    if (eintrag && (eintrag->SchliesstAusserhalb() || eintrag->IstModal()))
        return eintrag;
    Visual* wurzel = eingabe_.Wurzel();
    auto* ebene = wurzel ? OverlayEbene::Von(*wurzel) : nullptr;
    OverlayEintrag* modaler = ebene ? ebene->Modaler() : nullptr;
    return modaler ? modaler : wurzel;
}

/// Tab goes by the numbers of the stops, and among equal ones by the document.
UIElement* Tastaturfokus::Tabziel(Visual& bereich, bool rueckwaerts, bool umlaufen) const {
    UIElement* element = Element();
    const bool drin = element && IstTabstopp(*element) && KannFokus(*element) && bereich.Enthaelt(element);
    if (drin) {
        const int32_t nummer = element->TabIndex();
        if (UIElement* nachbar = SucheAb(*element, bereich, rueckwaerts, [&](const UIElement& e) {
                return IstTabstopp(e) && e.TabIndex() == nummer;
            }))
            return nachbar;
    }

    std::vector<UIElement*> stopps;
    Suche(bereich, false, [&](UIElement& e) {
        if (IstTabstopp(e))
            stopps.push_back(&e);
        return false;
    });
    if (stopps.empty())
        return nullptr;
    std::ranges::stable_sort(stopps, {}, &UIElement::TabIndex);
    const size_t n = stopps.size(), rand = rueckwaerts ? 0 : n - 1;
    const size_t i = drin ? std::ranges::find(stopps, element) - stopps.begin() : rand;
    if (drin && !umlaufen && i == rand)
        return nullptr;
    return stopps[(i + (rueckwaerts ? n - 1 : 1)) % n];
}

bool Tastaturfokus::Bewege(bool rueckwaerts, bool umlaufen) {
    eingabe_.PruefeZugriff();
    SignalArgs::Bereich bereich;
    PerTastatur = true;
    Visual* tabbereich = Tabbereich();
    UIElement* ziel = tabbereich ? Tabziel(*tabbereich, rueckwaerts, umlaufen) : nullptr;
    bool gelungen = false;
    if (ziel)
        Solange(tabsprung, [&] { gelungen = FokussiereSichtbar(*ziel); });
    return gelungen;
}

bool Tastaturfokus::BewegeRichtung(bool vorwaerts) {
    eingabe_.PruefeZugriff();
    SignalArgs::Bereich bereich;
    UIElement* element = Element();
    if (!element)
        return false;
    auto modus = KeyboardNavigationMode::None;
    Visual* behaelter = element->VisualParent();
    for (int i = 0; behaelter && i < Visual::MaxTiefe; i++, behaelter = behaelter->VisualParent())
        if (Als<UIElement>(behaelter)) {
            modus = behaelter->GetValue(KeyboardNavigation::DirectionalNavigationProperty);
            if (modus != KeyboardNavigationMode::None)
                break;
        }
    if (modus == KeyboardNavigationMode::None)
        return false;

    auto istZiel = [&](const UIElement& e) { return e.Focusable() && &e != behaelter; };
    UIElement* ziel = SucheAb(*element, *behaelter, !vorwaerts, istZiel);
    if (!ziel && modus == KeyboardNavigationMode::Continue)
        return Bewege(!vorwaerts, true);
    if (!ziel && modus == KeyboardNavigationMode::Cycle)
        ziel = Suche(*behaelter, !vorwaerts, istZiel);
    if (!ziel || ziel == element)
        return false;
    const bool vorher = std::exchange(PerTastatur, true);
    if (FokussiereSichtbar(*ziel))
        return true;
    PerTastatur = vorher;
    return false;
}

const TervanProperty<KeyboardNavigationMode> KeyboardNavigation::DirectionalNavigationProperty{
    Klasse(),
    u"DirectionalNavigation",
    {.DefaultValue = KeyboardNavigationMode::None,
     .Validate = IstMitglied<KeyboardNavigationMode>,
     .Attached = true}};

// Scopes ------------------------------------------------------------------------------------

const TervanProperty<bool> FocusManager::IsFocusScopeProperty{Klasse(), u"IsFocusScope", {.Attached = true}};
const TervanProperty<Ref<Objekt>> FocusManager::FocusedElementProperty{
    Klasse(), u"FocusedElement", {.Attached = true}};

namespace {

struct Gemerkt final : Objekt {
    explicit Gemerkt(UIElement& element) : Element(&element) {}
    const Schwach<UIElement> Element;
};

} // namespace

UIElement* FocusManager::Gemerktes(const UIElement& bereich) {
    // Markup may have written anything.
    auto* gemerkt = dynamic_cast<Gemerkt*>(bereich.GetValue(FocusedElementProperty));
    return gemerkt ? gemerkt->Element.Hole().get() : nullptr;
}

UIElement& FocusManager::GetFocusScope(UIElement& element) {
    UIElement* letztes = &element;
    Visual* v = element.RoutenEltern();
    for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* bereich = Als<UIElement>(v)) {
            letztes = bereich;
            if (bereich->GetValue(IsFocusScopeProperty))
                break;
        }
    return *letztes;
}

void FocusManager::Merke(UIElement& element) {
    if (!element.GetValue(IsFocusScopeProperty))
        GetFocusScope(element).SetValue(FocusedElementProperty, Ref<Objekt>(Neu<Gemerkt>(element)));
}

bool FocusManager::FokusZurueck(UIElement& bereich) {
    UIElement* gemerkt = Gemerktes(GetFocusScope(bereich));
    return gemerkt && gemerkt != &bereich && gemerkt->Focus();
}

void FocusManager::Vergiss(Visual& entfernt, Visual& start) {
    Visual* v = &start;
    for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* element = Als<UIElement>(v); element && entfernt.Umfasst(Gemerktes(*element)))
            element->SetValue(FocusedElementProperty, nullptr);
}

} // namespace Tervan::UI::Eingabe
