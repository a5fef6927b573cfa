/*
 * Decides which element of a window has the keyboard focus, and moves it by Tab, arrow keys,
 * presses and program calls. What counts is a list of claims, one for each area, the newest last;
 * the focused element follows from the newest claim that isn't covered. Requests therefore record
 * a claim first, and Wechsle then moves the focus and tells both elements. Some claims name only a
 * place to search, which NachLayout resolves when the layout is done. Handlers run in the middle
 * of a change and may ask for another one, so a counter tells the outer change to give way.
 */
#include "ui/core/eingabe/Tastaturfokus.h"

#include "basis/fehler/Solange.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/IWirktBeimLoslassen.h"
#include "ui/core/eingabe/Tabsprung.h"

#include <ranges>

namespace Tervan::UI::Eingabe {

namespace {

// Bewege holds this while it hands over the focus, so handlers that run inside can ask
// IstTabsprung. Arrow keys leave it alone, unless they run past the end of a container and go on
// through Bewege.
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
    // One that contains the other doesn't cover it. The climbs below also need a common ancestor,
    // so visuals of different trees stop here.
    if (decke.Enthaelt(&v) || v.Enthaelt(&decke) || &decke.Oberstes() != &v.Oberstes())
        return false;
    const Visual *unten = &v, *oben = &decke;
    // Both climb until they are children of the same parent, because siblings can be compared by
    // their order: the earlier child lies underneath.
    while (!unten->VisualParent()->Enthaelt(&decke))
        unten = unten->VisualParent();
    while (oben->VisualParent() != unten->VisualParent())
        oben = oben->VisualParent();
    const KinderStand kinder = oben->VisualParent()->NimmKinderStand();
    if (kinder.Finde(*oben) < kinder.Finde(*unten))
        return false;
    // The middle of the whole branch below the common parent decides, not that of the visual
    // itself: a branch of 100 by 40 at the origin is covered when the other box contains (50, 20).
    // An overlay entry covers whatever its box.
    const Rect teil = Visual::Transformiere(unten->Kasten(), unten->LokalZuWurzel());
    return Als<OverlayEintrag>(&decke) || Visual::Transformiere(decke.Kasten(), decke.LokalZuWurzel())
                                              .Contains({teil.X + teil.Width / 2, teil.Y + teil.Height / 2});
}

} // namespace

bool Tastaturfokus::IstVerdeckt(const Visual& v) const {
    for (const auto& element : Aufwaerts<UIElement>(&v))
        if (element.GetValue(KeyboardNavigation::VerdecktProperty))
            return true;
    // Three things cover: the property on the visual or above it, the open modal entry, and a
    // registered veil, which counts just while it is visible and takes hits.
    const OverlayEintrag* modaler = Modaler();
    return (modaler && LiegtUeber(*modaler, v)) || std::ranges::any_of(schleier_, [&](const auto& s) {
               const UIElement* schleier = s.Blick();
               return schleier && schleier->IsHitTestVisible() && eingabe_.IstSichtbar(*schleier) &&
                      LiegtUeber(*schleier, v);
           });
}

bool Tastaturfokus::Erreicht(const Visual& v) const { return eingabe_.IstSichtbar(v) && !IstVerdeckt(v); }

void Tastaturfokus::Verdecke(UIElement& schleier) {
    // Veils that are gone are dropped here, and one that is registered again doesn't stand in the
    // list twice.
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

// Whose it is -------------------------------------------------------------------------------

namespace {

/// What gives the keyboard back to those around it, such as a menu, a pane or something open over the window;
/// or else the window.
Visual& BereichVon(const Visual& v) {
    Visual* bereich = nullptr;
    // The search begins with the visual itself, so a scope or an overlay entry is its own area. If
    // nothing stops the climb, the topmost visual remains, and the result is never null.
    for (Visual& ort : Aufwaerts(&v)) {
        bereich = &ort;
        const auto* element = Als<UIElement>(&ort);
        if (Als<OverlayEintrag>(&ort) || (element && element->GetValue(FocusManager::IsFocusScopeProperty)))
            break;
    }
    return *bereich;
}

} // namespace

void Tastaturfokus::Vergib(Visual& bereich, Visual* ort, Wem wem) {
    // An area keeps a single claim. The new one goes to the end even if the area had one before,
    // since Geltender reads the order as age.
    std::erase_if(ansprueche_, [&](const Anspruch& a) { return a.Bereich == &bereich; });
    ansprueche_.push_back({&bereich, ort, wem});
}

// The newest claim that isn't covered, or, where all are covered, the newest of them, or null
// without a living area. The pointer leads into ansprueche_: Vergib makes it invalid, so read what
// you need first.
auto Tastaturfokus::Geltender() const -> const Anspruch* {
    const Anspruch* verdeckter = nullptr;
    for (const Anspruch& a : std::views::reverse(ansprueche_)) {
        const Visual *bereich = a.Bereich.Blick(), *ort = a.Ort.Blick();
        if (!bereich)
            continue;
        if (!IstVerdeckt(ort ? *ort : *bereich))
            return &a;
        if (!verdeckter)
            verdeckter = &a;
    }
    return verdeckter;
}

Visual* Tastaturfokus::Platz() const {
    const Anspruch* anspruch = Geltender();
    return anspruch ? anspruch->Ort.Blick() : nullptr;
}

bool Tastaturfokus::Fokussiere(UIElement* element) {
    eingabe_.PruefeZugriff();
    if (element && !KannFokus(*element)) {
        MerkeFuerDanach(*element);
        return false;
    }
    // Counted here as well as in Wechsle, which returns early when nothing changes. If a LostFocus
    // handler calls Fokussiere(nullptr), the element is already null; without this step the outer
    // change would miss the call and go on to its own target.
    stand_++;
    // The claim comes before the change, so that a Gleiche called by a handler leads to the same
    // element. With null, the area stays in the list without a place, and nobody in it has the
    // focus.
    if (element)
        Vergib(BereichVon(*element), element);
    else if (const Anspruch* anspruch = Geltender())
        Vergib(*anspruch->Bereich.Blick(), nullptr);
    SignalArgs::Bereich bereich;
    Sammler fehler;
    const bool steht = element == Element() && !tabsprung; // a page must not jump back to who has it already
    const bool gelungen = Wechsle(element, fehler);
    if (auto* ziel = Als<FrameworkElement>(Element()); ziel && gelungen && Zeigt && !steht)
        fehler.Versuche([&] { Zeige(*ziel); });
    // Errors of handlers are collected and thrown at the end, when the focus has settled.
    SignalArgs::Wirf(fehler);
    return gelungen;
}

/// Behind what has to be closed first, it belongs to whom the program has asked last.
void Tastaturfokus::MerkeFuerDanach(UIElement& element) {
    Visual& bereich = BereichVon(element);
    const Anspruch* jetzt = Geltender();
    // Focusable, enabled and visible, yet refused by KannFokus: then it must be covered. Its claim
    // becomes the newest, but Geltender passes over it while another one is uncovered, and it
    // counts once the cover is gone.
    if (jetzt && jetzt->Bereich != &bereich && element.Focusable() && element.IsEnabled() &&
        eingabe_.IstSichtbar(element))
        Vergib(bereich, &element);
}

void Tastaturfokus::FolgeZeiger(Visual* ort, Sammler& fehler) {
    PerTastatur = false;
    // Taken before the press changes a claim, and also when nobody there can have the focus, since
    // FolgeDochNicht goes back to exactly this state.
    vorDruck_ = ansprueche_;
    if (UIElement* ziel = Ziel(ort)) {
        Vergib(BereichVon(*ziel), ziel);
        Wechsle(ziel, fehler);
    }
}

/// What has given it back meanwhile doesn't get it again.
void Tastaturfokus::FolgeDochNicht() {
    auto vorher = vorDruck_;
    // An old claim returns only if its area still has one now. Areas that GibZurueck has dropped
    // since the press stay dropped.
    std::erase_if(vorher, [&](const Anspruch& alter) {
        return std::ranges::none_of(ansprueche_,
                                    [&](const Anspruch& a) { return a.Bereich == alter.Bereich.Blick(); });
    });
    ansprueche_ = std::move(vorher);
    Gleiche();
}

void Tastaturfokus::Gleiche(Sammler& fehler) {
    const Anspruch* anspruch = Geltender();
    // A claim that still searches for somebody gives null here: nobody has the focus until
    // NachLayout has found him. Otherwise Ziel climbs, so a disabled element is replaced by the
    // nearest one above that can have the focus, while its claim stays.
    Wechsle(anspruch && anspruch->An == Wem::Ihm ? Ziel(anspruch->Ort.Blick()) : nullptr, fehler);
}

void Tastaturfokus::Gleiche() {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    Gleiche(fehler);
    SignalArgs::Wirf(fehler);
}

// Waiting claims move to the parent and no longer search. The focus itself doesn't move until
// Gleiche runs next.
void Tastaturfokus::Vergiss(const Visual& teilbaum) {
    for (Anspruch& a : ansprueche_)
        if (teilbaum.Enthaelt(a.Ort.Blick()))
            a = {a.Bereich, teilbaum.VisualParent(), Wem::Ihm};
}

bool Tastaturfokus::GibZurueck(const UIElement& bereich) {
    // With the claims in there gone, an older one counts again. The result is false when just an
    // element around its place could take the focus.
    std::erase_if(ansprueche_, [&](const Anspruch& a) { return bereich.Umfasst(a.Bereich.Blick()); });
    Gleiche();
    return Element() && Element() == Platz();
}

namespace {

/// The nearest one around what has been removed; they still stand as before.
Visual* NachbarVon(const Visual& entfernt, Visual& eltern) {
    Visual* nachbar = &eltern;
    double naechster = Unendlich;
    const Rect frueher = entfernt.Lage();
    for (Visual& kind : eltern.Kinder())
        if (const double weit = std::hypot(kind.Lage().X - frueher.X, kind.Lage().Y - frueher.Y);
            weit <= naechster) {
            nachbar = &kind;
            naechster = weit;
        }
    return nachbar;
}

} // namespace

void Tastaturfokus::VerlasseEntferntes(Visual& teilbaum, Visual& eltern, Sammler& fehler) {
    // Areas that went away with the subtree lose their claims. Where only the place was inside,
    // the claim moves to the neighbour and searches around it after the next layout.
    std::erase_if(ansprueche_, [&](const Anspruch& a) {
        return !a.Bereich.Blick() || teilbaum.Enthaelt(a.Bereich.Blick());
    });
    for (Anspruch& a : ansprueche_)
        if (teilbaum.Enthaelt(a.Ort.Blick())) {
            a.Ort = NachbarVon(teilbaum, eltern);
            a.An = Wem::Naechstem;
        }
    if (!teilbaum.Enthaelt(Element()))
        return;
    // Where nobody had it before, it goes to whoever has opened the entry.
    Visual* ort = !Als<OverlayEintrag>(&teilbaum) ? &eltern : Platz() ? nullptr : teilbaum.RoutenEltern();
    // An element found here replaces the searching claim of its area, so no search follows. For an
    // overlay entry with an older place left, `ort` is null and Gleiche returns to that place.
    if (Visual* ziel = Aufstieg(ort, [&](Visual& v) {
            const auto* element = Als<UIElement>(&v);
            return element && KannFokus(*element);
        }))
        Vergib(BereichVon(*ziel), ziel);
    Gleiche(fehler);
}

// Looking for somebody ----------------------------------------------------------------------

void Tastaturfokus::SucheBei(Visual& ort, bool ringsum) {
    Vergib(BereichVon(ort), &ort, ringsum ? Wem::Naechstem : Wem::Erstem);
    zeigtSpaeter_ = Zeigt;
    // NachLayout resolves the claim, so a layout is asked for even if nothing else has changed.
    // Until then Gleiche takes the focus away if this claim counts.
    if (UIElement* wurzel = eingabe_.Wurzel())
        wurzel->InvalidateArrange();
    Gleiche();
}

// Unlike Ziel, this doesn't ask for Focusable: a plain panel may receive keys while nobody has the
// focus.
UIElement* Tastaturfokus::Suchort() const {
    return Als<UIElement>(Aufstieg(Platz(), [&](Visual& v) {
        const auto* element = Als<UIElement>(&v);
        return element && element->IsEnabled() && Erreicht(*element);
    }));
}

void Tastaturfokus::NachLayout() {
    OverlayEintrag* modaler = Modaler();
    // A modal entry that has just opened has no claim inside yet; it gets one, so that its first
    // tab stop is found below.
    if (modaler && std::ranges::none_of(
                       ansprueche_, [&](const Anspruch& a) { return modaler->Umfasst(a.Bereich.Blick()); }))
        Vergib(*modaler, modaler, Wem::Erstem);
    Gleiche();

    const Anspruch* anspruch = Geltender();
    if (const Ref<Visual> ort = anspruch && anspruch->An != Wem::Ihm ? anspruch->Ort.Hole() : nullptr) {
        // Read before Vergib, which replaces the claim that `anspruch` points to. The reference in
        // `ort` keeps the place alive as well.
        const bool ringsum = anspruch->An == Wem::Naechstem;
        // Later on, only what comes into that place itself: who has found nobody must not look through the
        // window with each frame.
        Vergib(*anspruch->Bereich.Blick(), ort.get(), Wem::Erstem);
        if (UIElement* ziel = Naechstes(*ort, ringsum))
            Fokussiere(ziel);
    }
    // The mark is cleared only when somebody has the focus; otherwise it waits for a later layout.
    if (auto* ziel = Als<FrameworkElement>(Element()); ziel && std::exchange(zeigtSpaeter_, false))
        ziel->BringIntoView();
}

/// Whoever moves by keyboard sees where he is, also when it has just come and has no place yet.
void Tastaturfokus::Zeige(FrameworkElement& element) {
    // With a layout pending, positions may still shift, so it is shown again afterwards. It is
    // shown at once too if its own layout is done.
    zeigtSpaeter_ = eingabe_.Wurzel()->IstLayoutOffen();
    if (!element.IstLayoutOffen())
        element.BringIntoView();
}

bool Tastaturfokus::Wechsle(UIElement* neu, Sammler& fehler) {
    UIElement* alt = Element();
    if (neu == alt)
        return true;
    const int stand = ++stand_;
    // Cleared before the handlers run, so during LostFocus nobody has the focus.
    element_ = {};
    if (alt) {
        fehler.Versuche([&] { alt->SetIsFocused(false); });
        Melde(*alt, UIElement::LostFocusEvent, fehler);
        if (stand_ != stand) // a handler has moved the focus meanwhile, and that counts
            return Element() == neu;
    }
    // Looked up after LostFocus, because a handler may have disabled or covered the new element.
    // Then the nearest one above gets the focus, and the result is false.
    UIElement* ziel = Ziel(neu);
    element_ = Schwach<UIElement>(ziel);
    Automation::AutomationBeobachtung::Geaendert(eingabe_.Wurzel());
    // Reset before the new element hears of its focus, so that a text input it sets up then isn't
    // wiped.
    fehler.Versuche([&] { eingabe_.SetzeTexteingabe({}); });
    if (ziel) {
        fehler.Versuche([&] { ziel->SetIsFocused(true); });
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
    // Forwards a parent comes before its children, backwards after them, which makes one order the
    // exact reverse of the other: A with B and C gives A, B, C or C, B, A.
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
    // Counts from the far end when going backwards, and undoes itself. With 5 children and `kind`
    // at 3, stelle gives 1, the loop starts at 2, and that is child 2.
    auto stelle = [&](size_t i) { return rueckwaerts ? anzahl - 1 - i : i; };
    for (size_t i = kind ? stelle(eltern.NimmKinderStand().Finde(*kind)) + 1 : 0; i < anzahl; i++)
        if (UIElement* gefunden = Suche(eltern.GetVisualChild(stelle(i)), rueckwaerts, f))
            return gefunden;
    return nullptr;
}

/// The same in an area, from one of its elements on.
template <typename F>
UIElement* SucheAb(UIElement& element, const Visual& bereich, bool rueckwaerts, const F& f) {
    // What stands below the element follows it in the document, so only the way forwards looks
    // there. The element must be inside `bereich`, or the climb runs past the top of the tree.
    UIElement* gefunden = rueckwaerts ? nullptr : SucheUnter(element, nullptr, false, f);
    for (Visual* v = &element; !gefunden && v != &bereich; v = v->VisualParent()) {
        Visual& eltern = *v->VisualParent();
        gefunden = SucheUnter(eltern, v, rueckwaerts, f);
        if (auto* ziel = Als<UIElement>(&eltern);
            !gefunden && rueckwaerts && ziel && ziel->IsEnabled() && f(*ziel))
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
    // Inside the place itself any tab stop will do; the stricter condition holds for the siblings
    // further out, first those behind, then those before. The climb ends at an overlay entry.
    UIElement* ziel = Suche(ort, false, istStopp);
    for (Visual* v = &ort; ringsum && !ziel && v->VisualParent() && !Als<OverlayEintrag>(v);
         v = v->VisualParent()) {
        Visual& eltern = *v->VisualParent();
        ziel = SucheUnter(eltern, v, false, istHarmlos);
        if (!ziel)
            ziel = SucheUnter(eltern, v, true, istHarmlos);
        if (auto* element = Als<UIElement>(&eltern); !ziel && element && KannFokus(*element))
            ziel = element;
    }
    return ziel;
}

/// Tab stays inside what lies over the window and has to be closed first.
Visual* Tastaturfokus::Tabbereich() const {
    const Visual* platz = Platz();
    auto* eintrag = platz ? platz->Naechstes<OverlayEintrag>() : nullptr;
    // An entry that is neither modal nor closed by a press outside doesn't hold Tab, which then
    // goes through the whole window.
    if (eintrag && (eintrag->SchliesstAusserhalb() || eintrag->IstModal()))
        return eintrag;
    OverlayEintrag* modaler = Modaler();
    return modaler ? modaler : eingabe_.Wurzel();
}

/// Tab goes by the numbers of the stops, and among equal ones by the document.
UIElement* Tastaturfokus::Tabziel(Visual& bereich, bool rueckwaerts, bool umlaufen) const {
    auto* element = Als<UIElement>(Platz());
    const bool da = element && bereich.Enthaelt(element);
    // If the place isn't a tab stop that can have the focus, its number means nothing, and the
    // next stop in the document is taken whatever its number.
    const bool drin = da && IstTabstopp(*element) && KannFokus(*element);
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
        // Never satisfied, so that the search visits the whole area and collects the stops.
        return false;
    });
    if (stopps.empty())
        return nullptr;
    std::ranges::stable_sort(stopps, {}, &UIElement::TabIndex);
    const size_t n = stopps.size(), rand = rueckwaerts ? 0 : n - 1;
    // Stops A, B, C numbered 1, 2, 1 are sorted as A, C, B. After B, at 2, comes (2 + 1) % 3 = 0,
    // so A, or null without `umlaufen`. Starting from outside, `rand` leads to the first stop, or
    // backwards to the last.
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

    // Tab stops aren't required here. The container is left out because SucheAb, going backwards,
    // also offers the parents it climbs through.
    auto istZiel = [&](const UIElement& e) { return e.Focusable() && &e != behaelter && Erreicht(e); };
    UIElement* ziel = SucheAb(*element, *behaelter, !vorwaerts, istZiel);
    if (!ziel && modus == KeyboardNavigationMode::Continue)
        return Bewege(!vorwaerts, true);
    // In the remaining modes the movement ends at the last element. Cycle may come round to the
    // element itself, which counts as not moved.
    if (!ziel && modus == KeyboardNavigationMode::Cycle)
        ziel = Suche(*behaelter, !vorwaerts, istZiel);
    if (!ziel || ziel == element)
        return false;
    // Set beforehand, so that handlers already see it during the change; if that fails, the old
    // value returns.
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
         [](TervanObject& objekt, bool, bool) {
             auto* element = Als<UIElement>(&objekt);
             // Covering or uncovering an element can change which claim counts, so the focus is
             // checked at once. An element without an input manager needs nothing.
             if (auto* eingabe = element ? EingabeVerwaltung::Von(*element) : nullptr)
                 eingabe->PruefeFokus();
         },
     .Attached = true}};

// Scopes ------------------------------------------------------------------------------------

const TervanProperty<bool> FocusManager::IsFocusScopeProperty{Klasse(), u"IsFocusScope", {.Attached = true}};

UIElement& FocusManager::GetFocusScope(UIElement& element) {
    UIElement* letztes = &element;
    Visual* v = element.RoutenEltern();
    // Starts above the element, so a scope isn't its own answer, unlike in BereichVon. MaxTiefe
    // bounds the walk along the route parents.
    for (int i = 0; v && i < Visual::MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* bereich = Als<UIElement>(v)) {
            letztes = bereich;
            if (bereich->GetValue(IsFocusScopeProperty))
                break;
        }
    return *letztes;
}

bool FocusManager::FokusZurueck(UIElement& bereich) {
    auto* eingabe = EingabeVerwaltung::Von(bereich);
    return eingabe && eingabe->GibFokusZurueck(bereich);
}

} // namespace Tervan::UI::Eingabe
