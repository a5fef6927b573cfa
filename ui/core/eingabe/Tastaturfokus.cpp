#include "ui/core/eingabe/Tastaturfokus.h"

#include "basis/fehler/Solange.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/Tabsprung.h"

namespace Tervan::UI::Eingabe {

namespace {

constexpr size_t MaxBesuche = 100'000; // visuals that one search looks at

struct TabStopp {
    UIElement* Element;
    int32_t TabIndex;
};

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

/// Calls f for every enabled element in the order of the document; what is hidden or disabled is left out
/// with all that stands below it.
template <typename F>
void Tastaturfokus::FuerSichtbare(Visual& bereich, F&& f) {
    std::vector<Visual*> stapel{&bereich};
    for (size_t besuche = 0; !stapel.empty() && besuche < MaxBesuche; besuche++) {
        Visual& v = *stapel.back();
        stapel.pop_back();
        auto* element = Als<UIElement>(&v);
        if (v.Visibility() != Visibility::Visible || (element && !element->IsEnabled()))
            continue;
        if (element)
            f(*element);
        for (size_t i = v.VisualChildrenCount(); i-- > 0;)
            stapel.push_back(&v.GetVisualChild(i));
    }
}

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

bool Tastaturfokus::Bewege(bool rueckwaerts, bool umlaufen) {
    eingabe_.PruefeZugriff();
    SignalArgs::Bereich bereich;
    PerTastatur = true;
    std::vector<TabStopp> stopps;
    if (Visual* tabbereich = Tabbereich())
        FuerSichtbare(*tabbereich, [&](UIElement& element) {
            if (element.Focusable() && element.IsTabStop())
                stopps.push_back({&element, element.TabIndex()});
        });
    if (stopps.empty())
        return false;
    std::stable_sort(stopps.begin(), stopps.end(),
                     [](const TabStopp& a, const TabStopp& b) { return a.TabIndex < b.TabIndex; });

    const size_t n = stopps.size();
    const auto hier =
        std::find_if(stopps.begin(), stopps.end(), [&](const TabStopp& s) { return s.Element == Element(); });
    size_t i = hier - stopps.begin();
    if (hier == stopps.end())
        i = rueckwaerts ? n - 1 : 0;
    else if (!umlaufen && i == (rueckwaerts ? 0 : n - 1))
        return false;
    else
        i = (i + (rueckwaerts ? n - 1 : 1)) % n;
    bool gelungen = false;
    Solange(tabsprung, [&] { gelungen = FokussiereSichtbar(*stopps[i].Element); });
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

    std::vector<UIElement*> ziele;
    FuerSichtbare(*behaelter, [&](UIElement& ziel) {
        if (ziel.Focusable() && &ziel != behaelter)
            ziele.push_back(&ziel);
    });
    const auto hier = std::find(ziele.begin(), ziele.end(), element);
    if (hier == ziele.end())
        return false;
    size_t i = hier - ziele.begin();
    const bool amRand = i == (vorwaerts ? ziele.size() - 1 : 0);
    if (amRand && modus == KeyboardNavigationMode::Continue)
        return Bewege(!vorwaerts, true);
    if (amRand && modus != KeyboardNavigationMode::Cycle)
        return false;
    i = (i + (vorwaerts ? 1 : ziele.size() - 1)) % ziele.size();
    if (ziele[i] == element)
        return false;
    const bool vorher = std::exchange(PerTastatur, true);
    if (FokussiereSichtbar(*ziele[i]))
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
