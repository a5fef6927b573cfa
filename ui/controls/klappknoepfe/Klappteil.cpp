/*
 * Opens and closes what drops down from a button, and keeps one element from hanging at two
 * buttons. Oeffne opens a ContextMenu directly and puts other elements on a Flyout surface; both
 * paths report through gewechselt_, whereupon the buttons copy IstOffen into IsFlyoutOpen. The
 * owner is noted on the dropped element itself, as a weak reference.
 */
#include "ui/controls/klappknoepfe/Klappteil.h"

#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/Menuefolge.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/OverlayEbene.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(Klappteil, KlappknopfBesitzerProperty, .Attached = true);

void Klappteil::PruefeBesitz(const Control& knopf, const UIElement* neu) {
    // An owner that no longer exists yields null here, so its former element is free for another
    // button.
    const Ref<UIElement> besitzer = neu ? neu->GetValue(KlappknopfBesitzerProperty).Hole() : nullptr;
    if (besitzer && besitzer != &knopf)
        throw InvalidOperationException(
            u"Das Flyout hängt schon an einem anderen Knopf; erst dort entfernen.");
}

void Klappteil::FlyoutGewechselt(UIElement* alt, UIElement* neu) {
    Schliesse();
    const Ref<Control> knopf = knopf_.Hole();
    // The mark is cleared if it still names this button; the mark of another owner must stay.
    if (alt && alt->GetValue(KlappknopfBesitzerProperty).Hole() == knopf)
        alt->ClearValue(KlappknopfBesitzerProperty);
    if (neu)
        neu->SetValue(KlappknopfBesitzerProperty, Schwach<UIElement>(knopf.get()));
}

bool Klappteil::IstOffen() const { return menue_ || (flaeche_ && flaeche_->IsOpen()); }

void Klappteil::Oeffne(UIElement* flyout) {
    SignalArgs::Bereich bereich; // who hears of it may give the button another one
    const Ref<Control> knopf = knopf_.Hole();
    if (!flyout || !knopf || IstOffen() || !knopf->IsEnabled() || !OverlayEbene::Von(*knopf))
        return; // the click may have taken it out of its window
    if (auto* menue = Als<ContextMenu>(flyout))
        OeffneMenue(*menue);
    else
        OeffneFlaeche(*flyout);
}

void Klappteil::Schliesse() {
    if (menue_)
        menue_->SetIsOpen(false);
    else if (flaeche_)
        flaeche_->Schliesse(false);
}

void Klappteil::OeffneMenue(ContextMenu& menue) {
    menue.SetPlacementTarget(knopf_.Hole().get());
    menue.SetPlacement(PlacementMode::Bottom);
    menue.SetHorizontalOffset(0);
    menue.SetVerticalOffset(0);
    // Handler and menue_ are set before opening, so a close during SetIsOpen is already noticed.
    menue.Closed += {this, &Klappteil::MenueGeschlossen};
    menue_ = &menue;
    menue.SetIsOpen(true);
    // If the event has already run MenueGeschlossen, menue_ is empty and this second call reports
    // nothing.
    if (!menue.IsOpen())
        return MenueGeschlossen(menue);
    gewechselt_();
    menue.Measure({Unendlich, Unendlich});
    Menuefolge(menue).FokussiereErsten();
}

void Klappteil::MenueGeschlossen(ContextMenu& menue) {
    menue.Closed -= {this, &Klappteil::MenueGeschlossen};
    if (menue_ != &menue)
        return;
    menue_ = nullptr;
    gewechselt_();
}

void Klappteil::OeffneFlaeche(UIElement& inhalt) {
    // Built once and used again, so Closed is subscribed a single time.
    if (!flaeche_) {
        flaeche_ = Neu<Flyout>();
        flaeche_->SetPlacement(FlyoutPlacementMode::Bottom);
        flaeche_->Innenrand = {4, 4, 4, 4};
        flaeche_->Closed += {this, &Klappteil::FlaecheGeschlossen};
    }
    flaeche_->SetContent(&inhalt);
    flaeche_->ZeigeAn(*knopf_.Hole());
    if (flaeche_->IsOpen())
        gewechselt_();
}

} // namespace Tervan::UI::Controls
