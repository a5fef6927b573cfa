/*
 * Swaps one content for the next by means of two presenters that lie over each other in a grid and
 * trade roles. A content change ends any running transition, exchanges the presenters, leaves the
 * old content in one and puts the new in the other. Takt then asks the clock how much of the time
 * has passed, and Stelle turns that into opacity and offset until Beende empties the old presenter
 * and resets both. A transition starts only when both presenters exist, so Stelle and the rest of
 * Beende use them without a check.
 */
#include "ui/controls/ansichten/TransitioningContentControl.h"

#include "ui/core/animation/Uebergang.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/layout/Grid.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(TransitioningContentControl, UebergangProperty, .DefaultValue = UebergangsArt::Ueberblenden,
                 .Validate = IstMitglied<UebergangsArt>);
TERVAN_DEFINIERE(TransitioningContentControl, RichtungProperty, .Validate = IstMitglied<UebergangsRichtung>);
TERVAN_DEFINIERE(TransitioningContentControl, IsTransitionReversedProperty);
// Zero is allowed and turns the animation off, as OnContentChanged tests for it; negative values
// and more than 60,000 ms are refused.
TERVAN_DEFINIERE(
    TransitioningContentControl, DauerProperty, .DefaultValue = TimeSpan(std::chrono::milliseconds(200)),
    .Validate = [](TimeSpan d) { return d >= TimeSpan() && d <= TimeSpan(std::chrono::minutes(1)); });
const RoutedEvent<RoutedEventArgs> TransitioningContentControl::UebergangBeendetEvent{
    Klasse(), u"UebergangBeendet", RoutingStrategy::Bubble};

ControlTemplate* TransitioningContentControl::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<TransitioningContentControl>(
        [](TransitioningContentControl&, VorlagenKontext& kontext) {
            auto raster = Neu<Layout::Grid>();
            // Both places get the same bindings because either may hold the current content.
            for (const char16_t* name : {u"PART_A", u"PART_B"}) {
                auto platz = kontext.Teil(name, Neu<ContentPresenter>());
                kontext.Binde(*platz, ContentPresenter::ContentTemplateProperty, ContentTemplateProperty);
                kontext.Binde(*platz, MarginProperty, PaddingProperty);
                kontext.Binde(*platz, HorizontalAlignmentProperty, HorizontalContentAlignmentProperty);
                kontext.Binde(*platz, VerticalAlignmentProperty, VerticalContentAlignmentProperty);
                raster->FuegeHinzu(platz);
            }
            auto rahmen = Border::Fuer(kontext);
            rahmen->SetChild(raster);
            return rahmen;
        });
    return vorlage.get();
}

void TransitioningContentControl::OnApplyTemplate() {
    // Has to come before the presenters are replaced, as it resets the pair that the running
    // transition uses.
    Beende(false);
    // Content that is itself an element must leave its old presenter before a new one takes it.
    for (const auto& alter : {aktueller_, anderer_})
        if (alter)
            alter->SetContent(nullptr);
    aktueller_ = GetTemplateChild<ContentPresenter>(u"PART_A");
    anderer_ = GetTemplateChild<ContentPresenter>(u"PART_B");
    if (aktueller_)
        aktueller_->SetContent(Content());
}

void TransitioningContentControl::OnContentChanged(Objekt* neu) {
    ContentControl::OnContentChanged(neu);
    if (!aktueller_ || !anderer_)
        return;
    Beende(true);
    // A handler that set newer content has already been through this method; going on with neu
    // would bring the older one back.
    if (Content() != neu || aktueller_->Content() == neu)
        return; // a handler may have brought the next content
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const bool fokus = eingabe && aktueller_->Enthaelt(eingabe->FokusElement());
    // Without earlier content there is nothing to lead away from, so the first content appears at
    // once, in the same presenter.
    const bool gleitet = Uebergang() != UebergangsArt::Keiner && Dauer() != TimeSpan() &&
                         aktueller_->Content() && Ablauf::Moeglich(*this);
    if (gleitet) {
        std::swap(aktueller_, anderer_);
        aktueller_->SetValue(Eingabe::KeyboardNavigation::VerdecktProperty, false);
        aktueller_->SetIsHitTestVisible(true);
        if (auto* raster = Als<Layout::Grid>(aktueller_->VisualParent());
            raster && anderer_->VisualParent() == raster)
            raster->MoveVisualChild(raster->Children.IndexOf(aktueller_.get()), raster->Children.Count() - 1);

        // Kind and direction are kept for the whole run, so that changing the properties halfway
        // doesn't make the picture jump.
        art_ = Uebergang();
        // Indexed by UebergangsRichtung, so the order must match the enum. Links gives {-1, 0};
        // reversed it becomes {1, 0} and the old content leaves to the right.
        static constexpr Point richtungen[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
        const Point weg = richtungen[int(Richtung())];
        richtung_ = IsTransitionReversed() ? Point{-weg.X, -weg.Y} : weg;
        ablauf_.Beginne(*this, std::chrono::duration<double, std::milli>(Dauer()).count());
        // Sets the first picture before the new content goes in, so that it isn't seen in its
        // final place first.
        Stelle(0);
    }
    // Who loses the focus now may bring the next content, or take all this out of its window.
    aktueller_->SetContent(neu);
    eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (fokus && eingabe)
        eingabe->SucheFokus(*aktueller_);
    // Asked again because a nested change may have ended the transition. The old presenter is
    // closed to input only now, after the focus has had its chance to move.
    if (ablauf_.Laeuft()) {
        anderer_->SetIsHitTestVisible(false);
        anderer_->SetValue(Eingabe::KeyboardNavigation::VerdecktProperty, true);
    }
}

bool TransitioningContentControl::Takt(int64_t zeit) {
    if (!ablauf_.Laeuft())
        return false;
    const double t = ablauf_.Anteil(*this, zeit);
    if (t < 1)
        Stelle(Animation::Beschleunigungen::Abbremsend(t));
    else
        Beende(true);
    // A handler of the event may have started the next transition, which makes this true again.
    return ablauf_.Laeuft();
}

/// The picture when a part of the way is done.
void TransitioningContentControl::Stelle(double p) {
    auto verschiebe = [&](UIElement& platz, double x, double y) {
        platz.SetRenderTransform(Matrix::CreateTranslation(richtung_.X * x, richtung_.Y * y));
    };
    const double q = 1 - p;
    switch (art_) {
    // With Links, a width of 400 and p = 0.25, the old content stands at -100 and the new one at
    // 300, so their edges always meet.
    case UebergangsArt::Schieben:
        verschiebe(*anderer_, ActualWidth() * p, ActualHeight() * p);
        verschiebe(*aktueller_, -ActualWidth() * q, -ActualHeight() * q);
        break;
    // The fades follow each other: at p = 0.25 the old content has opacity 0.5 and the new one 0,
    // at 0.5 both have 0, and at 0.75 the new one has 0.5.
    case UebergangsArt::GeteilteAchse: {
        constexpr double weg = 30;
        anderer_->SetOpacity(1 - std::min(2 * p, 1.0));
        aktueller_->SetOpacity(std::max(2 * p - 1, 0.0));
        verschiebe(*anderer_, weg * p, weg * p);
        verschiebe(*aktueller_, -weg * q, -weg * q);
        break;
    }
    default:
        anderer_->SetOpacity(q);
        aktueller_->SetOpacity(p);
    }
}

void TransitioningContentControl::Beende(bool melden) {
    if (!ablauf_.Laeuft())
        return;
    ablauf_.Beende(*this);
    anderer_->SetContent(nullptr);
    for (const auto& platz : {aktueller_, anderer_}) {
        platz->ClearValue(OpacityProperty);
        platz->ClearValue(RenderTransformProperty);
        platz->SetIsHitTestVisible(true);
        platz->SetValue(Eingabe::KeyboardNavigation::VerdecktProperty, false);
    }
    if (!melden)
        return;
    // Raised last, when everything is reset, so that a handler can set new content at once.
    RoutedEventArgs e(UebergangBeendetEvent);
    RaiseEvent(e);
}

} // namespace Tervan::UI::Controls
