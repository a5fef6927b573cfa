/*
 * Lets a finger pull a circle in from one edge of the content and raises RefreshRequested when it
 * lets go after pulling far enough. The manipulation handlers turn the finger's way into zug_ and
 * take State from Idle to Interacting and Pending; Stelle then places the circle by zug_. Letting
 * go either starts the refresh, which lasts until the counted handles are disposed of, or sends
 * the circle back. The slide back runs in Takt, frame by frame, while State is already Idle, so a
 * new pull has to stop it first.
 */
#include "ui/controls/sammlungen/RefreshContainer.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/regler/ProgressBar.h"
#include "ui/core/animation/Uebergang.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/Panel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::ManipulationModes;
using enum RefreshVisualizerState;

namespace {
// The side of the circle, the pull from which on letting go refreshes, and the most that a pull
// counts. As a pull is half the finger's way, the finger needs 128 to reach 64, and beyond 240
// nothing moves any more.
constexpr double Kreis = 40, Schwelle = 64, Hoechstens = 120;
}

TERVAN_DEFINIERE(RefreshContainer, PullDirectionProperty, .Changed = &RefreshContainer::RichtungGeaendert,
                 .Validate = IstMitglied<RefreshPullDirection>);
TERVAN_DEFINIERE(RefreshContainer, StatePropertyKey);

void RefreshContainer::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    HorizontalContentAlignmentProperty.OverrideMetadata(Klasse(), UI::HorizontalAlignment::Stretch);
    VerticalContentAlignmentProperty.OverrideMetadata(Klasse(), UI::VerticalAlignment::Stretch);
}

void RefreshContainer::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    Automation().SetName(Standardtexte::Text(Standardtext::Aktualisieren));
    // The property's handler runs only on a change, so the mode for the initial direction is set
    // here.
    RichtungGeaendert();
    AddHandler(ManipulationStartedEvent, {this, &RefreshContainer::BeginntZug});
    AddHandler(ManipulationDeltaEvent, {this, &RefreshContainer::Gezogen});
    AddHandler(ManipulationInertiaStartingEvent, {this, &RefreshContainer::Geschleudert});
    AddHandler(ManipulationCompletedEvent, {this, &RefreshContainer::Losgelassen});
}

void RefreshContainer::RichtungGeaendert() {
    // Only the axis of the pull is claimed; which way along it counts is decided in Gezogen.
    SetManipulationMode((IstSenkrecht() ? ManipulationModes::TranslateY : ManipulationModes::TranslateX) |
                        ManipulationModes::TranslateInertia);
}

ControlTemplate* RefreshContainer::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<RefreshContainer>([](RefreshContainer&, VorlagenKontext& kontext) {
            auto ring = kontext.Teil(u"PART_Ring", Neu<ProgressRing>());
            ring->SetWidth(24);
            ring->SetHeight(24);
            ring->SetIsActive(false);
            auto kreis = kontext.Teil(u"PART_Kreis", Neu<Border>());
            kreis->SetWidth(Kreis);
            kreis->SetHeight(Kreis);
            kreis->SetCornerRadius(Themes::Ecken(Kreis / 2));
            kreis->SetBorderThickness({1, 1, 1, 1});
            // Stelle moves the circle by a transform that counts from the top left corner, so the
            // layout must put it there.
            kreis->SetHorizontalAlignment(UI::HorizontalAlignment::Left);
            kreis->SetVerticalAlignment(UI::VerticalAlignment::Top);
            // Presses go through the circle to the content under it.
            kreis->SetIsHitTestVisible(false);
            kontext.Binde(*kreis, Border::BackgroundProperty, [](const Control& c) {
                const Ref<Media::Brush> eigener = c.Background();
                return eigener ? eigener : Themes::Suche(c, Themes::Farben::KlappFlaeche);
            });
            kontext.Binde(*kreis, Border::BorderBrushProperty, Themes::Farben::KlappRand);
            kreis->SetChild(ring);
            auto wurzel = Neu<Layout::Panel>();
            wurzel->FuegeHinzu(Darsteller(kontext));
            // Added after the content, so that it lies on top.
            wurzel->FuegeHinzu(kreis);
            return wurzel;
        });
    return vorlage.get();
}

Size RefreshContainer::ArrangeOverride(Size endgueltig) {
    const Size groesse = ContentControl::ArrangeOverride(endgueltig);
    // The place across and at the far edge depends on the size, so the circle is placed again with
    // each arrangement.
    Stelle();
    return groesse;
}

/// The circle comes in from the edge, as far as it was pulled.
void RefreshContainer::Stelle() {
    auto* kreis = GetTemplateChild<UIElement>(u"PART_Kreis");
    if (!kreis)
        return;
    const double breite = ActualWidth(), hoehe = ActualHeight();
    // Centred across the pull: in a width of 200 the circle stands at 80.
    const double quer = ((IstSenkrecht() ? breite : hoehe) - Kreis) / 2;
    const bool vomAnfang = PullDirection() == RefreshPullDirection::TopToBottom ||
                           PullDirection() == RefreshPullDirection::LeftToRight;
    // At a pull of 0 the circle lies just outside its edge: at -40 from the start, or at the full
    // height or width from the end. At 64 it is wholly inside, 24 away from the edge in either
    // case.
    const double entlang = vomAnfang ? zug_ - Kreis : (IstSenkrecht() ? hoehe : breite) - zug_;
    kreis->SetRenderTransform(IstSenkrecht() ? Matrix::CreateTranslation(quer, entlang)
                                             : Matrix::CreateTranslation(entlang, quer));
    SetClipToBounds(zug_ > 0); // frames of the focus reach beyond
    kreis->SetVisibility(Themes::WennSichtbar(zug_ > 0, UI::Visibility::Hidden));
    kreis->SetOpacity(Begrenze(zug_ / Schwelle, 0.0, 1.0));
}

// Pulling ---------------------------------------------------------------------------------------------

void RefreshContainer::BeginntZug(UIElement&, Eingabe::ManipulationStartedEventArgs& e) {
    // Manipulations of elements inside the content may arrive here too and are not meant for the
    // container. During a refresh the circle stays where it is.
    if (e.Source != this || State() == Refreshing)
        return;
    // The circle may still be sliding back; Takt would otherwise go on overwriting zug_ while the
    // finger pulls.
    ablauf_.Beende(*this);
    SetState(Interacting);
}

void RefreshContainer::Gezogen(UIElement&, Eingabe::ManipulationDeltaEventArgs& e) {
    constexpr double anteil = 0.5; // of the finger's way
    if (e.Source != this || e.Traege || (State() != Interacting && State() != Pending))
        return;
    const Point weg = Eingabe::WegIn(*this, e.Verschiebung);
    // Indexed by PullDirection, so the order must be that of the enumeration.
    const double wege[] = {weg.Y, -weg.Y, weg.X, -weg.X}; // one for each direction
    // Set and not added to, since the way counts from the start of the pull. A way against the
    // direction is negative and becomes 0.
    zug_ = Begrenze(wege[int(PullDirection())] * anteil, 0.0, Hoechstens);
    // Goes both ways: a finger that moves back below the threshold before letting go calls the
    // refresh off.
    SetState(zug_ >= Schwelle ? Pending : Interacting);
    Stelle();
}

void RefreshContainer::Geschleudert(UIElement&, Eingabe::ManipulationInertiaStartingEventArgs& e) {
    // Without speed the pull doesn't run on by itself once the finger is off.
    if (e.Source == this)
        e.Geschwindigkeiten = {};
}

void RefreshContainer::Losgelassen(UIElement&, Eingabe::ManipulationCompletedEventArgs& e) {
    if (e.Source != this)
        return;
    if (State() == Pending)
        Aktualisiere();
    else if (State() == Interacting)
        GleiteZurueck();
}

// Refreshing --------------------------------------------------------------------------------------------

class RefreshContainer::Aufschub final : public Griff {
    TERVAN_KLASSE(Aufschub, Griff, u"Tervan.UI.Controls")

public:
    // Counts itself in at once. The container is held weakly, so a handle that someone keeps does
    // not keep the container alive.
    explicit Aufschub(RefreshContainer& container) : container_(&container) { container.aufschuebe_++; }
    void Dispose() override {
        // The exchange empties the reference, so a second Dispose doesn't count down again.
        if (const Ref<RefreshContainer> container = std::exchange(container_, {}).Hole())
            container->AufschubErledigt();
    }

private:
    Schwach<RefreshContainer> container_;
};

// Each call gives a handle of its own, and the refresh waits for each of them.
Ref<Griff> RefreshRequestedEventArgs::Aufschub() const { return Neu<RefreshContainer::Aufschub>(*Container); }

void RefreshContainer::Aktualisiere() {
    SetState(Refreshing);
    // A circle pulled further, say to 100, goes back to the threshold and rests there while the
    // refresh lasts.
    zug_ = Schwelle;
    if (auto* ring = GetTemplateChild<ProgressRing>(u"PART_Ring"))
        ring->SetIsActive(true);
    Stelle();
    // The container's own handle keeps the count above 0 while the event is raised. Without it, a
    // handler that disposes of its handle at once would end the refresh before the next handler
    // has run. If nobody takes a handle, disposing of this one ends the refresh.
    const Ref<Griff> eigener = Neu<Aufschub>(*this);
    Endlich([&] { RefreshRequested(*this, {this}); }, [&] { eigener->Dispose(); });
}

void RefreshContainer::AufschubErledigt() {
    // The count goes down in any state; only the last handle of a running refresh sends the circle
    // back.
    if (--aufschuebe_ == 0 && State() == Refreshing)
        GleiteZurueck();
}

void RefreshContainer::GleiteZurueck() {
    constexpr double dauer = 200;
    if (auto* ring = GetTemplateChild<ProgressRing>(u"PART_Ring"))
        ring->SetIsActive(false);
    // Idle from the start of the slide, so that a new pull can begin while the circle still moves.
    SetState(Idle);
    anfang_ = zug_;
    // Where nothing was pulled or no animation is possible, the circle is put away at once.
    if (zug_ > 0 && Ablauf::Moeglich(*this))
        return ablauf_.Beginne(*this, dauer);
    zug_ = 0;
    Stelle();
}

bool RefreshContainer::Takt(int64_t zeit) {
    if (!ablauf_.Laeuft())
        return false;
    const double t = ablauf_.Anteil(*this, zeit);
    // Ended before the last placement, so that this frame still draws the circle at its end and
    // the return value then asks for no more.
    if (t >= 1)
        ablauf_.Beende(*this);
    // Reckoned from where the slide began, not from the last frame, so frames left out do no harm:
    // from 64, half the time leaves 8.
    zug_ = (1 - Animation::Beschleunigungen::Abbremsend(t)) * anfang_;
    Stelle();
    return ablauf_.Laeuft();
}

} // namespace Tervan::UI::Controls
