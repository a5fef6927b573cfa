/*
 * Shows the selected item as a page and lays its neighbours beside it, so that a finger can pull
 * them into view. Changes of selection, items or looping lead to Realisiere, which builds at most
 * three pages and reuses those whose item is still shown. Movement is one number, versatz_: a drag
 * sets it, Raste decides on release whether to turn, and Gleite starts the slide in which Takt
 * brings it back to 0. Of the flags, baut_ folds nested rebuilds into the running one, and
 * blaettert_ keeps SeiteGewechselt out while its caller places the pages itself.
 */
#include "ui/controls/sammlungen/Carousel.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/listen/Textergaenzung.h"
#include "ui/controls/listen/VirtualizingPanel.h"
#include "ui/controls/sammlungen/IndicatorView.h"
#include "ui/core/animation/Uebergang.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/core/eingabe/Tastaturfokus.h"
#include "ui/layout/DockPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ManipulationModes;
using Layout::DockPanel;

TERVAN_DEFINIERE(Carousel, OrientationProperty, .Changed = &Carousel::AusrichtungGeaendert,
                 .Validate = IstMitglied<Layout::Orientation>);
// Looping decides whether the first and the last page have a neighbour beyond them, so the pages
// are built anew.
TERVAN_DEFINIERE(Carousel, IsLoopingProperty, .Changed = &Carousel::Realisiere);
TERVAN_DEFINIERE(Carousel, IndicatorViewProperty, .Changed = &Carousel::AnzeigeGewechselt);

void Carousel::RichteKlasseEin() {
    BackgroundProperty.OverrideMetadata(Klasse(), Themes::Durchsichtig); // fingers take it everywhere
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Carousel::BeiTaste);
}

void Carousel::Aufbau() {
    Selector::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
    // Sets the manipulation mode for the initial orientation as well, not only after a change.
    AusrichtungGeaendert();
    Abonniere(ItemTemplateProperty, Rueckruf<>(this, &Carousel::Realisiere));
    // Between equal items, the selection stays the same.
    Abonniere(SelectedIndexProperty, Rueckruf<>(this, &Carousel::SeiteGewechselt));
    AddHandler(ManipulationStartedEvent, {this, &Carousel::BeginntZug});
    AddHandler(ManipulationDeltaEvent, {this, &Carousel::Gezogen});
    AddHandler(ManipulationInertiaStartingEvent, {this, &Carousel::Geschleudert});
    AddHandler(ManipulationCompletedEvent, {this, &Carousel::Losgelassen});
}

Ref<Automation::Peers::AutomationPeer> Carousel::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PflichtauswahlAutomationPeer>(*this);
}

// Fingers are followed along one axis only. An offset measured along the old axis means nothing on
// the new one, so it goes back to 0.
void Carousel::AusrichtungGeaendert() {
    SetManipulationMode((IstSenkrecht() ? ManipulationModes::TranslateY : ManipulationModes::TranslateX) |
                        ManipulationModes::TranslateInertia);
    SetzeVersatz(0);
}

// Empties the slot but does not fill it: the new view may yet get a place elsewhere in the tree,
// so ArrangeOverride decides that later.
void Carousel::AnzeigeGewechselt(Controls::IndicatorView* alt, Controls::IndicatorView* neu) {
    if (auto* platz = GetTemplateChild<ContentPresenter>(u"PART_Anzeige"))
        platz->SetContent(nullptr);
    InvalidateArrange();
    if (alt)
        alt->Verbinde(nullptr);
    if (neu)
        neu->Verbinde(this);
}

// The pages ---------------------------------------------------------------------------------------

/// The selected page and its neighbours.
class Carousel::Seiten final : public Layout::Panel {
    TERVAN_KLASSE(Seiten, Panel, u"Tervan.UI.Controls")

public:
    std::vector<int> Lagen; // of each child: -1 before the selected page, 0, or 1 behind it
    // Subtracted from the place of a page, so a positive offset moves the pages to the left or up.
    double Versatz = 0;
    bool Senkrecht = false;

protected:
    // Takes all the room there is, whatever the pages ask for; along an axis without limit it asks
    // for 0, since an infinite size cannot be arranged.
    Size MeasureOverride(Size verfuegbar) override {
        for (UIElement& seite : Kinder<UIElement>())
            seite.Measure(verfuegbar);
        auto endlich = [](double laenge) { return std::isfinite(laenge) ? laenge : 0; };
        return {endlich(verfuegbar.Width), endlich(verfuegbar.Height)};
    }
    // Pairs Lagen[i] with child i, so both must have the same order. With a width of 200 and an
    // offset of 50, the three pages stand at -250, -50 and 150.
    Size ArrangeOverride(Size endgueltig) override {
        const auto [breite, hoehe] = endgueltig;
        for (size_t i = 0; i < Lagen.size(); i++) {
            const double stelle = Lagen[i] * (Senkrecht ? hoehe : breite) - Versatz;
            Children[i].Arrange({Senkrecht ? 0 : stelle, Senkrecht ? stelle : 0, breite, hoehe});
        }
        return endgueltig;
    }
};

ControlTemplate* Carousel::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<Carousel>([](Carousel&, VorlagenKontext& kontext) {
        auto seiten = kontext.Teil(u"PART_Seiten", Neu<Seiten>());
        // The neighbours lie outside the panel's bounds and would otherwise be drawn over what
        // stands beside the carousel.
        seiten->SetClipToBounds(true);
        auto rahmen = Border::Fuer(kontext);
        auto anzeige = kontext.Teil(u"PART_Anzeige", Neu<ContentPresenter>());
        // Added first, the indicator takes its strip at the bottom; the pages come last and get
        // the rest.
        DockPanel::SetDock(*anzeige, Layout::Dock::Bottom);
        auto teile = Neu<DockPanel>();
        teile->FuegeHinzu(anzeige);
        teile->FuegeHinzu(seiten);
        rahmen->SetChild(teile);
        auto wurzel = Neu<Layout::Panel>();
        wurzel->FuegeHinzu(rahmen);
        Themes::ZeigeFokus(kontext);
        return wurzel;
    });
    return vorlage.get();
}

// Without PART_Seiten, BaueSeiten returns at once, so the first pages can only be made now.
void Carousel::OnApplyTemplate() { Realisiere(); }

/// By now, dots that stand elsewhere are there.
Size Carousel::ArrangeOverride(Size endgueltig) {
    auto* platz = GetTemplateChild<ContentPresenter>(u"PART_Anzeige");
    auto* anzeige = IndicatorView();
    // A view that already has a living place elsewhere stays there; only one without a parent, or
    // with one that is IstAbgeloest, goes into the slot.
    const auto* dort = anzeige ? anzeige->VisualParent() : nullptr;
    if (platz && anzeige && (!dort || IstAbgeloest(*dort)))
        platz->SetContent(anzeige);
    return Selector::ArrangeOverride(endgueltig);
}

// Of 3 pages at index 0, step -1 gives (0 - 1 + 3) % 3 = 2 when looping, else -1. Adding the count
// keeps the remainder from being negative. A single page would be its own neighbour, which also
// counts as none.
int32_t Carousel::Nachbar(int32_t schritt) const {
    const int32_t anzahl = AnzeigeAnzahl(), hier = SelectedIndex();
    if (hier < 0 || hier >= anzahl)
        return -1;
    const int32_t ziel = IsLooping() ? (hier + schritt + anzahl) % anzahl : hier + schritt;
    return ziel >= 0 && ziel < anzahl && ziel != hier ? ziel : -1;
}

/// A page that goes may have the focus, and who hears of that may change the items: then it begins anew.
void Carousel::Realisiere() {
    constexpr int hoechstens = 10;
    // Set before baut_ is looked at: a nested call only leaves this mark, and the outer loop
    // builds once more. The limit ends the loop if each round causes another.
    veraltet_ = true;
    if (!baut_)
        Solange(baut_, [&] {
            for (int i = 0; i < hoechstens && std::exchange(veraltet_, false); i++)
                BaueSeiten();
        });
}

void Carousel::BaueSeiten() {
    auto* seiten = GetTemplateChild<Seiten>(u"PART_Seiten");
    if (!seiten)
        return;
    // Kept for SeiteGewechselt, which learns from it which page was shown before.
    gezeigt_ = SelectedIndex();
    std::vector<Ref<ContentPresenter>> alte;
    for (ContentPresenter& seite : seiten->Kinder<ContentPresenter>())
        alte.push_back(&seite);
    std::vector<UIElement*> neue;
    seiten->Lagen.clear();
    auto zeige = [&](int32_t index, int lage) {
        if (index < 0 || index >= AnzeigeAnzahl())
            return;
        const Ref<Objekt> element = LiesElement(index);
        // A page stays with its item: the user may be typing in it.
        const auto bisherige =
            std::ranges::find_if(alte, [&](const auto& seite) { return seite->Content() == element.get(); });
        const Ref<ContentPresenter> seite = bisherige != alte.end() ? *bisherige : Neu<ContentPresenter>();
        // Once taken, a page leaves alte, so an item that is shown twice gets two pages, and what
        // remains at the end is no longer needed.
        if (bisherige != alte.end())
            alte.erase(bisherige);
        else
            seiten->FuegeHinzu(seite);
        seite->SetContentTemplate(ItemTemplate());
        seite->SetContent(element);
        // A neighbour is in the tree but out of sight, so neither automation nor the Tab key
        // should come upon it.
        seite->Automation().SetVerborgen(lage != 0);
        neue.push_back(seite.get());
        seite->SetValue(Eingabe::KeyboardNavigation::VerdecktProperty, lage != 0);
        seiten->Lagen.push_back(lage);
    };
    const int32_t vorige = Nachbar(-1), naechste = Nachbar(1);
    zeige(vorige, -1);
    zeige(gezeigt_, 0);
    // With two looping pages, the same page is both previous and next; it has one presenter and
    // stands only before the selected one.
    zeige(naechste == vorige ? -1 : naechste, 1);
    for (const auto& seite : alte) {
        seite->LeereSofort(); // the items may be elements, which others show next
        seiten->Entferne(seite.get());
    }
    // Reused pages may stand in an old order and new ones are appended, while Lagen follows neue;
    // ArrangeOverride needs both alike.
    OrdneKinder(*seiten, neue);
    seiten->InvalidateArrange(); // the same pages may stand elsewhere
    Automation().SetName(gezeigt_ < 0 ? std::u16string()
                                      : Formatiere(Standardtexte::Text(Standardtext::SeiteVon), gezeigt_ + 1,
                                                   AnzeigeAnzahl()));
    Automation().SetHelpText(gezeigt_ < 0 || gezeigt_ >= AnzeigeAnzahl()
                                 ? std::u16string()
                                 : Textergaenzung::TextVon(LiesElement(gezeigt_)));
}

// The base class moves the selected index along with its item, which is no turning of pages: with
// blaettert_ set, no slide begins. If nothing is selected but there are items, the first one is.
void Carousel::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Solange(blaettert_, [&] { // the page stays where it is, whatever its number is now
        Selector::OnItemsChanged(e);
        if (SelectedIndex() < 0 && AnzeigeAnzahl() > 0)
            SetSelectedIndex(0);
    });
    Realisiere();
}

// Reads gezeigt_ before Realisiere overwrites it. From page 0 to 2, the new page comes in from
// behind, with an offset of -Seite(); even a longer jump slides by one page only.
void Carousel::SeiteGewechselt() {
    if (blaettert_)
        return;
    const int32_t alt = gezeigt_, neu = SelectedIndex();
    Realisiere();
    if (alt >= 0 && neu >= 0 && alt != neu)
        Gleite(alt < neu ? -Seite() : Seite());
}

// Movement --------------------------------------------------------------------------------------------

void Carousel::SetzeVersatz(double versatz) {
    versatz_ = versatz;
    if (auto* seiten = GetTemplateChild<Seiten>(u"PART_Seiten")) {
        seiten->Versatz = versatz;
        seiten->Senkrecht = IstSenkrecht();
        seiten->InvalidateArrange();
    }
}

/// The selected page comes to its place from where it is now.
void Carousel::Gleite(double von) {
    constexpr double dauer = 250;
    // Where there is nothing to slide or no animation is possible, the page is put in its place at
    // once.
    const bool gleitet = von != 0 && Ablauf::Moeglich(*this);
    von_ = von;
    if (gleitet)
        ablauf_.Beginne(*this, dauer);
    else
        ablauf_.Beende(*this);
    // Set here already, so that the page does not show at its final place before the first Takt.
    SetzeVersatz(gleitet ? von : 0);
}

bool Carousel::Takt(int64_t zeit) {
    if (!ablauf_.Laeuft())
        return false;
    const double t = ablauf_.Anteil(*this, zeit);
    if (t >= 1)
        ablauf_.Beende(*this);
    // At the start the offset is von_, at the end 0. From -200, with an eased share of 0.75, it is
    // -50.
    SetzeVersatz((1 - Animation::Beschleunigungen::Abbremsend(t)) * von_);
    return ablauf_.Laeuft();
}

/// False when there is no page to turn to.
bool Carousel::Blaettere(int32_t schritt) {
    const int32_t ziel = Nachbar(schritt);
    if (ziel < 0)
        return false;
    // SeiteGewechselt would start the slide a full page away; here it has to go on from where the
    // finger left the pages.
    Solange(blaettert_, [&] { SetSelectedIndex(ziel); });
    const double versatz = versatz_;
    Realisiere();
    // Keeps the pages where they are seen. At an offset of 80 and a width of 200, the next page
    // stands at 200 - 80 = 120; as the selected one, it needs 80 - 200 = -120 to stand there
    // still.
    Gleite(versatz - Seite() * schritt);
    return true;
}

/// The finger has left the page: on to the next one, or back to its place.
void Carousel::Raste(double tempo) {
    constexpr double schnell = 300;
    // Cleared first, so that the end of the same manipulation does not come here a second time.
    zieht_ = false;
    const double halb = Seite() / 2;
    // With a width of 200, an offset of 120 turns the page and one of 80 does not, unless the
    // finger was fast enough.
    const int schritt = versatz_ > halb || tempo >= schnell     ? 1
                        : versatz_ < -halb || tempo <= -schnell ? -1
                                                                : 0;
    if (schritt == 0 || !Blaettere(schritt))
        Gleite(versatz_);
}

// What the user does --------------------------------------------------------------------------------------

double Carousel::Entlang(Point weg) const {
    // The sign is turned, since a finger that goes left or up brings the next page, which is a
    // positive offset.
    const Point hier = Eingabe::WegIn(*this, weg);
    return IstSenkrecht() ? -hier.Y : -hier.X;
}

bool Carousel::SchiebtFinger(uint32_t zeigerId) const {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    return eingabe && eingabe->Gestenerkennung().HaeltFinger(*this, zeigerId);
}

bool Carousel::SchiebtOderFaengt(Eingabe::PointerEventArgs& e) { return SchiebtFinger(e.ZeigerId); }

// Takes a finger only if it moves mainly along the pages: horizontally, (10, 4) is taken and (4,
// 10) is left to others, such as an upright slider on the page.
bool Carousel::ErwartetFinger(uint32_t, Point weg) const {
    const double x = std::abs(weg.X), y = std::abs(weg.Y);
    return AnzeigeAnzahl() > 1 && (IstSenkrecht() ? y >= x : x >= y);
}

void Carousel::BeginntZug(UIElement&, Eingabe::ManipulationStartedEventArgs& e) {
    // The event may come from an element on a page, whose manipulation does not concern the
    // carousel.
    if (e.Source != this)
        return;
    ablauf_.Beende(*this);
    zieht_ = true;
    // A page caught in mid-slide stays under the finger, as the drag counts from here.
    griff_ = versatz_;
}

void Carousel::Gezogen(UIElement&, Eingabe::ManipulationDeltaEventArgs& e) {
    constexpr double widerstand = 0.3; // where there is no further page
    if (e.Source != this || !zieht_ || e.Traege)
        return;
    // Verschiebung is added to the fixed griff_ each time, so it is the whole way since the start
    // and not the last step.
    const double weg = griff_ + Entlang(e.Verschiebung);
    const bool frei = weg == 0 || Nachbar(weg > 0 ? 1 : -1) >= 0;
    // No further than one page, as only the direct neighbours exist. At an end, a pull of 100
    // gives 30.
    SetzeVersatz(Begrenze(frei ? weg : weg * widerstand, -Seite(), Seite()));
}

void Carousel::Geschleudert(UIElement&, Eingabe::ManipulationInertiaStartingEventArgs& e) {
    if (e.Source != this || !zieht_)
        return;
    const double tempo = Entlang({e.Geschwindigkeiten.LinearX, e.Geschwindigkeiten.LinearY});
    // The inertia of the manipulation must not move anything, for Raste starts a slide of its own;
    // the speed was read before.
    e.Geschwindigkeiten = {};
    Raste(tempo);
}

// Does something only if no inertia began, for otherwise Raste has already cleared zieht_.
void Carousel::Losgelassen(UIElement&, Eingabe::ManipulationCompletedEventArgs& e) {
    if (e.Source == this && zieht_)
        Raste(0);
}

void Carousel::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t anzahl = AnzeigeAnzahl(), vorher = SelectedIndex();
    if (e.Modifikatoren != Eingabe::ModifierKeys::None || anzahl == 0)
        return;
    // From right to left, the left and right keys change places, so that they match what is seen.
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    if (taste == Key::Home || taste == Key::End) {
        SetSelectedIndex(taste == Key::Home ? 0 : anzahl - 1);
        // A key that changed nothing stays unhandled, so that others may use it; Blaettere answers
        // in the same sense.
        e.Handled = SelectedIndex() != vorher;
    } else if (taste == (IstSenkrecht() ? Key::Up : Key::Left)) {
        e.Handled = Blaettere(-1);
    } else if (taste == (IstSenkrecht() ? Key::Down : Key::Right)) {
        e.Handled = Blaettere(1);
    }
}

} // namespace Tervan::UI::Controls
