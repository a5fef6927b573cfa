#include "ui/core/eingabe/Tastaturfokus.h"

#include "basis/fehler/Solange.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IWirktBeimLoslassen.h"
#include "ui/core/eingabe/Tabsprung.h"

namespace Tervan::UI::Eingabe {

namespace {

constinit thread_local bool tabsprung = false;

} // namespace

bool IstTabsprung() { return tabsprung; }

OverlayEintrag* Tastaturfokus::Modaler() const {
    Visual* wurzel = eingabe_.Wurzel();
    auto* ebene = wurzel ? OverlayEbene::Von(*wurzel) : nullptr;
    return ebene ? ebene->Modaler() : nullptr;
}

namespace {

/// Whether `decke` is drawn over the part of the window in which the visual stands.
bool LiegtUeber(const Visual& decke, const Visual& v) {
    if (decke.Enthaelt(&v) || v.Enthaelt(&decke))
        return false;
    const Visual *unten = &v, *oben = &decke;
    while (!unten->VisualParent()->Enthaelt(&decke))
        unten = unten->VisualParent();
    while (oben->VisualParent() != unten->VisualParent())
        oben = oben->VisualParent();
    const KinderStand kinder = oben->VisualParent()->NimmKinderStand();
    if (kinder.Finde(*oben) < kinder.Finde(*unten))
        return false;
    const Rect teil = Visual::Transformiere(unten->Kasten(), unten->LokalZuWurzel());
    return Als<OverlayEintrag>(&decke) || Visual::Transformiere(decke.Kasten(), decke.LokalZuWurzel())
                                              .Contains({teil.X + teil.Width / 2, teil.Y + teil.Height / 2});
}

} // namespace

bool Tastaturfokus::Erreicht(const Visual& v) const {
    if (!eingabe_.IstSichtbar(v))
        return false;
    for (const auto& element : Aufwaerts<UIElement>(&v))
        if (element.GetValue(KeyboardNavigation::VerdecktProperty))
            return false;
    const OverlayEintrag* modaler = Modaler();
    return !(modaler && LiegtUeber(*modaler, v)) && std::ranges::none_of(schleier_, [&](const auto& s) {
        const UIElement* schleier = s.Blick();
        return schleier && schleier->IsHitTestVisible() && eingabe_.IstSichtbar(*schleier) &&
               LiegtUeber(*schleier, v);
    });
}

void Tastaturfokus::Verdecke(UIElement& schleier) {
    std::erase_if(schleier_, [&](const auto& s) { return !s.Blick() || s == &schleier; });
    schleier_.emplace_back(&schleier);
}

bool Tastaturfokus::KannFokus(const UIElement& element) const {
    return element.Focusable() && element.IsEnabled() && Erreicht(element);
}

UIElement* Tastaturfokus::Ziel(Visual* ort) const {
    for (auto& element : Aufwaerts<UIElement>(ort))
        if (KannFokus(element))
            return &element;
    return nullptr;
}

bool Tastaturfokus::Fokussiere(UIElement* element) {
    eingabe_.PruefeZugriff();
    if (element && !KannFokus(*element)) {
        if (OverlayEintrag* modaler = Modaler(); modaler && !modaler->Enthaelt(element))
            for (Rueckgabe& r : rueckgaben_)
                if (r.Eintrag == modaler)
                    r.Ziel = element;
        return false;
    }
    stand_++;
    suchort_ = {};
    SignalArgs::Bereich bereich;
    Sammler fehler;
    const bool gelungen = Wechsle(element, fehler);
    if (auto* ziel = Als<FrameworkElement>(Element()); ziel && gelungen && Zeigt)
        fehler.Versuche([&] { Zeige(*ziel); });
    SignalArgs::Wirf(fehler);
    return gelungen;
}

/// The focus climbs the road of events: from a popup to the element that has opened it.
void Tastaturfokus::SteigeAuf(Visual* neuerOrt, Sammler& fehler) {
    Wechsle(Als<UIElement>(Aufstieg(neuerOrt,
                                    [&](Visual& v) {
                                        const auto* element = Als<UIElement>(&v);
                                        return element && KannFokus(*element);
                                    })),
            fehler);
}

void Tastaturfokus::Verlasse(const Visual& teilbaum, Visual* ort, Visual* nachbar, Sammler& fehler) {
    UIElement* fokus = Element();
    if (!teilbaum.Enthaelt(fokus ? fokus : suchort_.Blick()))
        return;
    if (fokus || Als<OverlayEintrag>(&teilbaum))
        SteigeAuf(ort, fehler);
    if (!Element() && nachbar)
        SucheBei(*nachbar);
}

void Tastaturfokus::VerlasseEntferntes(Visual& teilbaum, Visual& eltern, Sammler& fehler) {
    if (Als<OverlayEintrag>(&teilbaum)) {
        const auto r =
            std::ranges::find(rueckgaben_, &teilbaum, [](const Rueckgabe& r) { return r.Eintrag.Blick(); });
        const Ref<UIElement> danach = r == rueckgaben_.end() ? nullptr : r->Ziel.Hole();
        if (r != rueckgaben_.end())
            rueckgaben_.erase(r);
        Visual* ziel = danach && Erreicht(*danach) ? danach.get() : teilbaum.RoutenEltern();
        return Verlasse(teilbaum, ziel, ziel, fehler);
    }
    if (const UIElement* fokus = Element(); !teilbaum.Enthaelt(fokus ? fokus : suchort_.Blick()))
        return;
    // Those around still stand as before.
    Visual* nachbar = &eltern;
    double naechster = Unendlich;
    const Rect frueher = teilbaum.Lage();
    for (Visual& kind : eltern.Kinder())
        if (const double weit = std::hypot(kind.Lage().X - frueher.X, kind.Lage().Y - frueher.Y);
            weit <= naechster) {
            nachbar = &kind;
            naechster = weit;
        }
    Verlasse(teilbaum, &eltern, nachbar, fehler);
}

void Tastaturfokus::Merke(OverlayEintrag& eintrag) { rueckgaben_.push_back({&eintrag, Element()}); }

// Looking for somebody ----------------------------------------------------------------------

void Tastaturfokus::SucheBei(Visual& ort) {
    suchort_ = Schwach<Visual>(&ort);
    ringsum_ = true;
    zeigtSpaeter_ = Zeigt;
    if (UIElement* wurzel = eingabe_.Wurzel())
        wurzel->InvalidateArrange();
}

UIElement* Tastaturfokus::Suchort() const {
    return Als<UIElement>(Aufstieg(suchort_.Blick(), [&](Visual& v) {
        const auto* element = Als<UIElement>(&v);
        return element && element->IsEnabled() && Erreicht(*element);
    }));
}

void Tastaturfokus::NachLayout() {
    if (const Ref<UIElement> verdecktes = Element(); verdecktes && !KannFokus(*verdecktes))
        eingabe_.GibFokusAb(*verdecktes);
    const Ref<Visual> ort = suchort_.Hole();
    // Later on, only what comes into that place itself: who has found nobody must not look through the window
    // with each frame.
    if (UIElement* ziel = ort && !Element() ? Naechstes(*ort, std::exchange(ringsum_, false)) : nullptr)
        Fokussiere(ziel);
    if (auto* ziel = Als<FrameworkElement>(Element()); ziel && std::exchange(zeigtSpaeter_, false))
        ziel->BringIntoView();
}

/// Whoever moves by keyboard sees where he is, also when it has just come and has no place yet.
void Tastaturfokus::Zeige(FrameworkElement& element) {
    zeigtSpaeter_ = eingabe_.Wurzel()->IstLayoutOffen();
    if (!element.IstLayoutOffen())
        element.BringIntoView();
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

/// In there, or else going round it, always one step further out. There it is nobody whom Enter presses: who
/// presses a key twice must not set off something else. Rather the place is kept, and Tab goes on from it.
UIElement* Tastaturfokus::Naechstes(Visual& ort, bool ringsum) const {
    auto istStopp = [&](const UIElement& e) { return IstTabstopp(e) && Erreicht(e); };
    auto istHarmlos = [&](const UIElement& e) {
        return istStopp(e) && !Als<IWirktBeimLoslassen>(static_cast<const Objekt*>(&e));
    };
    UIElement* ziel = Suche(ort, false, istStopp);
    for (Visual* v = ringsum ? &ort : nullptr; v && !ziel;) {
        Visual* eltern = v->VisualParent();
        if (const auto* eintrag = Als<OverlayEintrag>(v)) {
            eltern = eintrag->IstModal() ? nullptr : eintrag->Besitzer();
            ziel = eltern ? Suche(*eltern, false, istStopp) : nullptr;
        } else if (eltern) {
            ziel = SucheUnter(*eltern, v, false, istHarmlos);
            if (!ziel)
                ziel = SucheUnter(*eltern, v, true, istHarmlos);
            if (auto* element = Als<UIElement>(eltern); !ziel && element && KannFokus(*element))
                ziel = element;
        }
        v = eltern;
    }
    return ziel;
}

/// Tab stays inside what lies over the window and has to be closed first.
Visual* Tastaturfokus::Tabbereich() const {
    const UIElement* element = Element();
    auto* eintrag = element ? element->Naechstes<OverlayEintrag>() : nullptr;
    if (eintrag && (eintrag->SchliesstAusserhalb() || eintrag->IstModal()))
        return eintrag;
    OverlayEintrag* modaler = Modaler();
    return modaler ? modaler : eingabe_.Wurzel();
}

/// Tab goes by the numbers of the stops, and among equal ones by the document.
UIElement* Tastaturfokus::Tabziel(Visual& bereich, bool rueckwaerts, bool umlaufen) const {
    UIElement* element = Element();
    const bool drin = element && IstTabstopp(*element) && KannFokus(*element) && bereich.Enthaelt(element);
    if (!element)
        element = Als<UIElement>(suchort_.Blick());
    const bool da = element && bereich.Enthaelt(element);
    if (da) {
        const int32_t nummer = element->TabIndex();
        if (UIElement* nachbar = SucheAb(*element, bereich, rueckwaerts, [&](const UIElement& e) {
                return IstTabstopp(e) && (e.TabIndex() == nummer || !drin) && Erreicht(e);
            }))
            return nachbar;
    }

    std::vector<UIElement*> stopps;
    Suche(bereich, false, [&](UIElement& e) {
        if (IstTabstopp(e) && Erreicht(e))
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
        Solange(Zeigt, [&] { Solange(tabsprung, [&] { gelungen = Fokussiere(ziel); }); });
    return gelungen;
}

bool Tastaturfokus::BewegeRichtung(bool vorwaerts) {
    eingabe_.PruefeZugriff();
    SignalArgs::Bereich bereich;
    UIElement* element = Element();
    if (!element)
        return false;
    auto modus = KeyboardNavigationMode::None;
    Visual* behaelter = nullptr;
    for (auto& eltern : Aufwaerts<UIElement>(element->VisualParent())) {
        behaelter = &eltern;
        modus = eltern.GetValue(KeyboardNavigation::DirectionalNavigationProperty);
        if (modus != KeyboardNavigationMode::None)
            break;
    }
    if (modus == KeyboardNavigationMode::None)
        return false;

    auto istZiel = [&](const UIElement& e) { return e.Focusable() && &e != behaelter && Erreicht(e); };
    UIElement* ziel = SucheAb(*element, *behaelter, !vorwaerts, istZiel);
    if (!ziel && modus == KeyboardNavigationMode::Continue)
        return Bewege(!vorwaerts, true);
    if (!ziel && modus == KeyboardNavigationMode::Cycle)
        ziel = Suche(*behaelter, !vorwaerts, istZiel);
    if (!ziel || ziel == element)
        return false;
    const bool vorher = std::exchange(PerTastatur, true);
    bool gelungen = false;
    Solange(Zeigt, [&] { gelungen = Fokussiere(ziel); });
    PerTastatur = gelungen || vorher;
    return gelungen;
}

const TervanProperty<KeyboardNavigationMode> KeyboardNavigation::DirectionalNavigationProperty{
    Klasse(),
    u"DirectionalNavigation",
    {.DefaultValue = KeyboardNavigationMode::None,
     .Validate = IstMitglied<KeyboardNavigationMode>,
     .Attached = true}};

const TervanProperty<bool> KeyboardNavigation::VerdecktProperty{
    Klasse(),
    u"Verdeckt",
    {.Changed =
         [](TervanObject& objekt, bool, bool neu) {
             auto* element = neu ? Als<UIElement>(&objekt) : nullptr;
             if (auto* eingabe = element ? EingabeVerwaltung::Von(*element) : nullptr)
                 eingabe->GibFokusAb(*element);
         },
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
