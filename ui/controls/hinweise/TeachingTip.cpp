/*
 * Shows a tip as a card on the overlay layer, beside a target, in the middle or in the bottom
 * right corner. IsOpen drives it: OffenGeaendert calls Zeige, which puts the reused Karte on the
 * layer in a new Eintrag, or Schliesse, which asks the Closing handlers and hands over to Beende.
 * As long as eintrag_ yields an entry, the tip is showing; since handlers may close or reopen it,
 * the steps after them look at eintrag_ again. The code's own writes to IsOpen go through
 * SchreibeOffen, so that they don't count as requests.
 */
#include "ui/controls/hinweise/TeachingTip.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/leisten/Leistenstil.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/controls/ueberlagerung/Nachbarplaetze.h"
#include "ui/controls/ueberlagerung/Nebeneintrag.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;
using Layout::StackPanel;
using Themes::WennSichtbar;

// The card ----------------------------------------------------------------------------------------

/// What is seen of a tip.
class TeachingTip::Karte final : public Border {
    TERVAN_KLASSE(Karte, Border, u"Tervan.UI.Controls")

public:
    explicit Karte(TeachingTip& tipp) : tipp_(&tipp) {}
    void Aktualisiere(const TeachingTip& tipp);
    /// Also another look, after the theme of the place.
    void Oeffne(const TeachingTip& tipp, const UIElement& anker) {
        Flyout::GestalteFlaeche(*this, anker);
        // The content is taken over at opening, whereas the texts in Aktualisiere also follow
        // later changes while the tip is showing.
        inhalt_->SetContent(tipp.Content());
        inhalt_->SetVisibility(WennSichtbar(tipp.HasContent()));
        Aktualisiere(tipp);
    }

protected:
    void Aufbau() override;

private:
    template <typename F>
    Ref<Button> Knopf(F beiKlick);

    const Schwach<TeachingTip> tipp_; // holds this
    const Ref<TextBlock> titel_ = Neu<TextBlock>(), untertitel_ = Neu<TextBlock>();
    const Ref<ContentPresenter> inhalt_ = Neu<ContentPresenter>();
    Ref<Button> kreuz_, aktion_, schliessen_;
};

template <typename F>
Ref<Button> TeachingTip::Karte::Knopf(F beiKlick) {
    auto knopf = Neu<Button>();
    // Captures the weak reference, since the tip owns the card and the card this button. Hole()
    // then keeps the tip alive for the length of the click, even if a handler drops it.
    knopf->AddHandler(ButtonBase::ClickEvent, [tipp = tipp_, beiKlick](UIElement&, RoutedEventArgs& e) {
        e.Handled = true;
        if (const Ref<TeachingTip> hier = tipp.Hole())
            beiKlick(*hier);
    });
    return knopf;
}

void TeachingTip::Karte::Aufbau() {
    Border::Aufbau();
    SetPadding({16, 12, 16, 12});
    SetMinWidth(240);
    SetMaxWidth(360);
    Automation().SetRolle(Automation::AutomationRolle::Benachrichtigung);
    // Escape takes the same way as the cross, so handlers see CloseButtonClick and the reason
    // CloseButton. Other keys stay unhandled and go on.
    AddHandler(KeyDownEvent, [tipp = tipp_](UIElement&, Eingabe::KeyEventArgs& e) {
        const Ref<TeachingTip> hier = e.Key == Eingabe::Key::Escape ? tipp.Hole() : nullptr;
        if (!hier)
            return;
        e.Handled = true;
        hier->ZuGeklickt();
    });

    const auto schliesse = [](TeachingTip& tipp) { tipp.ZuGeklickt(); };
    kreuz_ = Knopf(schliesse);
    kreuz_->SetStyle(Leistenknopfstil());
    kreuz_->SetContent(PathIcon::Mit(Symbole::Schliessen(), 10));
    kreuz_->SetPadding({6, 6, 6, 6});
    kreuz_->SetMargin({8, -4, -8, -4});
    kreuz_->SetVerticalAlignment(UI::VerticalAlignment::Top);
    kreuz_->Automation().SetName(Standardtexte::Text(Standardtext::Schliessen));
    DockPanel::SetDock(*kreuz_, Dock::Right);
    titel_->SetTextWrapping(TextWrapping::Wrap);
    untertitel_->SetTextWrapping(TextWrapping::Wrap);
    TextElement::SetFontWeight(*titel_, 600);
    auto kopf = Neu<DockPanel>();
    // The cross is docked before the title is added, so the title gets the width that is left and
    // wraps in it.
    kopf->FuegeHinzu(kreuz_);
    kopf->FuegeHinzu(titel_);

    aktion_ = Knopf([](TeachingTip& tipp) { tipp.ActionButtonClick(tipp); });
    schliessen_ = Knopf(schliesse);
    auto knoepfe = Neu<StackPanel>();
    knoepfe->SetOrientation(Layout::Orientation::Horizontal);
    knoepfe->SetSpacing(8);
    knoepfe->SetHorizontalAlignment(UI::HorizontalAlignment::Right);
    for (const Ref<Button>& knopf : {aktion_, schliessen_}) {
        knopf->SetMinWidth(96);
        knopf->SetMargin({0, 12, 0, 0});
        knoepfe->FuegeHinzu(knopf);
    }

    inhalt_->SetMargin({0, 8, 0, 0});
    auto teile = Neu<StackPanel>();
    for (const Ref<UIElement>& teil :
         std::initializer_list<Ref<UIElement>>{kopf, untertitel_, inhalt_, knoepfe})
        teile->FuegeHinzu(teil);
    SetChild(teile);
}

void TeachingTip::Karte::Aktualisiere(const TeachingTip& tipp) {
    titel_->SetText(tipp.Title());
    untertitel_->SetText(tipp.Subtitle());
    untertitel_->SetVisibility(WennSichtbar(!tipp.Subtitle().empty()));
    aktion_->SetContent(tipp.ActionButtonContent());
    aktion_->SetVisibility(WennSichtbar(!tipp.ActionButtonContent().empty()));
    // Exactly one of the two closes the tip: the button if it has a text, otherwise the cross.
    // There is no state without either.
    const bool mitKnopf = !tipp.CloseButtonContent().empty();
    schliessen_->SetContent(tipp.CloseButtonContent());
    schliessen_->SetVisibility(WennSichtbar(mitKnopf));
    kreuz_->SetVisibility(WennSichtbar(!mitKnopf));
    Automation().SetName(tipp.Title());
    Automation().SetHelpText(tipp.Subtitle());
}

/// Carries the card on the layer of the window.
class TeachingTip::Eintrag final : public Nebeneintrag {
    TERVAN_KLASSE(Eintrag, Nebeneintrag, u"Tervan.UI.Controls")

public:
    Eintrag(UIElement& anker, TeachingTip& tipp) : Nebeneintrag(anker), tipp_(&tipp) {
        // Read once for each opening; a change while the tip is showing counts from the next one.
        SetSchliesstAusserhalb(tipp.IsLightDismissEnabled());
    }

protected:
    Point Platziere(Size ebene, Size& kind) override { return tipp_->Lage(ebene, kind); }
    // A click outside is a request, which Closing can refuse. A lost anchor, below, leaves nothing
    // to stand on, so it ends the tip without asking.
    void OnSchliessenVerlangt() override { tipp_->Schliesse(TeachingTipCloseReason::LightDismiss); }
    void OnBesitzerVerloren() override { tipp_->Beende(TeachingTipCloseReason::Programmatic); }

private:
    // Keeps the tip alive while the entry exists. The tip itself looks the entry up through
    // Hole(), so the two don't hold each other.
    const Ref<TeachingTip> tipp_;
};

// The tip -----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(TeachingTip, IsOpenProperty, .Changed = &TeachingTip::OffenGeaendert);
TERVAN_DEFINIERE(TeachingTip, TitleProperty, .Changed = &TeachingTip::TextGeaendert);
TERVAN_DEFINIERE(TeachingTip, SubtitleProperty, .Changed = &TeachingTip::TextGeaendert);
TERVAN_DEFINIERE(TeachingTip, ActionButtonContentProperty, .Changed = &TeachingTip::TextGeaendert);
TERVAN_DEFINIERE(TeachingTip, CloseButtonContentProperty, .Changed = &TeachingTip::TextGeaendert);
TERVAN_DEFINIERE(TeachingTip, TargetProperty, .Changed = &TeachingTip::OrtGeaendert);
TERVAN_DEFINIERE(TeachingTip, PreferredPlacementProperty, .Changed = &TeachingTip::OrtGeaendert,
                 .Validate = IstMitglied<TeachingTipPlacementMode>);
TERVAN_DEFINIERE(TeachingTip, IsLightDismissEnabledProperty);

void TeachingTip::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); }

void TeachingTip::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Benachrichtigung);
}

void TeachingTip::TextGeaendert() {
    if (karte_)
        karte_->Aktualisiere(*this);
}

void TeachingTip::OrtGeaendert() {
    // Arranging again leads through Platziere to Lage, which reads the new target or placement.
    if (const Ref<Eintrag> eintrag = eintrag_.Hole())
        eintrag->InvalidateArrange();
}

// Opening and closing -----------------------------------------------------------------------------

void TeachingTip::SchreibeOffen(bool offen) {
    // The flag is set just for the length of the write, in which OffenGeaendert returns at once.
    Solange(schreibtSelbst_, [&] { SetIsOpen(offen); });
}

void TeachingTip::OffenGeaendert(bool, bool neu) {
    if (schreibtSelbst_)
        return;
    if (neu)
        return Zeige();
    // IsOpen is already false here while the card still stands. The second part also runs when a
    // handler throws, and makes IsOpen true again if the entry is still there.
    Endlich([&] { Schliesse(TeachingTipCloseReason::Programmatic); },
            [&] {
                if (eintrag_.Hole()) // a handler keeps it open, or has failed
                    SchreibeOffen(true);
            });
}

void TeachingTip::Zeige() {
    if (eintrag_.Hole()) // it is just being closed
        return;
    const Ref<FrameworkElement> ziel = Target().Hole();
    // Without a target the tip itself serves as anchor, to find the layer and the theme.
    UIElement& anker = ziel ? *ziel : *this;
    auto* ebene = OverlayEbene::FuerNeues(anker);
    // Nothing can be shown without a layer, so IsOpen goes back to false, with neither Closing nor
    // Closed.
    if (!ebene)
        return SchreibeOffen(false);
    if (!karte_)
        karte_ = Neu<Karte>(*this);
    karte_->Oeffne(*this, anker);
    const auto eintrag = Neu<Eintrag>(anker, *this);
    eintrag->Uebernimm(karte_);
    // Set before the layer opens the entry, so that a request to close that comes in during the
    // opening already finds it.
    eintrag_ = eintrag;
    try {
        ebene->Oeffne(eintrag);
    } catch (...) {
        // Emptied first, so that nothing called while the entry is taken down finds a tip to
        // close. Releasing the child matters too, as the next Zeige uses the same card.
        eintrag_ = {};
        ebene->Schliesse(*eintrag); // it may stand there in spite of the failure
        eintrag->SetChild(nullptr);
        SchreibeOffen(false);
        throw;
    }
    // Announced only after the opening has worked. A title "Neu" with the subtitle "Suche" is read
    // as "Neu: Suche", without a subtitle just as "Neu".
    Automation().Melde(Subtitle().empty() ? Title() : Verbinde(Title(), u": ", Subtitle()),
                       Automation::AutomationLiveSetting::Polite);
}

/// False when a handler keeps it open.
bool TeachingTip::Schliesse(TeachingTipCloseReason grund) {
    const Ref<Eintrag> eintrag = eintrag_.Hole();
    if (!eintrag)
        return true;
    SignalArgs::Bereich bereich;
    TeachingTipClosingEventArgs e(grund);
    Closing(*this, e);
    if (e.Cancel)
        return false;
    // If a handler has closed the tip and shown it again, eintrag_ holds another entry, and that
    // one must stay.
    if (eintrag_.Hole() == eintrag) // a handler may have gone on to the next thing with it
        Beende(grund);
    return true;
}

void TeachingTip::Beende(TeachingTipCloseReason grund) {
    // Emptying eintrag_ before anything else makes a nested call return at once, so each entry is
    // ended once and raises a single Closed.
    const Ref<Eintrag> eintrag = std::exchange(eintrag_, {}).Hole();
    if (!eintrag)
        return;
    SignalArgs::Bereich bereich;
    if (auto* ebene = Als<OverlayEbene>(eintrag->VisualParent()))
        ebene->Schliesse(*eintrag);
    eintrag->SetChild(nullptr);
    // Written before Closed is raised, so its handlers read an IsOpen that fits what is on the
    // layer.
    SchreibeOffen(eintrag_.Hole() != nullptr); // a handler may have shown it again
    Closed(*this, {grund});
}

void TeachingTip::ZuGeklickt() {
    SignalArgs::Bereich bereich;
    const Ref<Eintrag> eintrag = eintrag_.Hole();
    CloseButtonClick(*this);
    // A click handler may have closed the tip, or closed and reopened it; only the entry that was
    // clicked is closed here.
    if (eintrag_.Hole() == eintrag)
        Schliesse(TeachingTipCloseReason::CloseButton);
}

// Place -------------------------------------------------------------------------------------------

Point TeachingTip::Lage(Size ebene, Size karte) const {
    using enum TeachingTipPlacementMode;
    constexpr double abstand = 12;
    // In a layer of 800 by 600, a card of 300 by 120 stands at (250, 240).
    if (PreferredPlacement() == Center)
        return {(ebene.Width - karte.Width) / 2, (ebene.Height - karte.Height) / 2};
    const Ref<FrameworkElement> ziel = Target().Hole();
    // Without a target in the visual tree it goes to the bottom right corner, 12 from both edges:
    // (488, 468) for the same sizes.
    if (!ziel || !ziel->VisualParent())
        return {ebene.Width - karte.Width - abstand, ebene.Height - karte.Height - abstand};

    const Rect z = Popup::Huelle(*ziel);
    const Nachbarplaetze p(z, karte, ebene, abstand, abstand);
    // Centres the card on the target along the axis that the placement leaves open. A target at X
    // 400 with a width of 40 puts a card of 300 at 400 + (40 - 300) / 2 = 270.
    const double mitteX = z.X + (z.Width - karte.Width) / 2, mitteY = z.Y + (z.Height - karte.Height) / 2;
    switch (PreferredPlacement()) {
    case Top:
        return {mitteX, p.ObenOderUnten()};
    case Bottom:
        return {mitteX, p.UntenOderOben()};
    case Left:
        return {p.LinksOderRechts(), mitteY};
    case Right:
        return {p.RechtsOderLinks(), mitteY};
    default:
        // Below or above comes first, and is also the choice when the card fits nowhere. The sides
        // get their turn only if neither of the two has room and at least one side does.
        if (p.PasstUnten || p.PasstOben || (!p.PasstRechts && !p.PasstLinks))
            return {mitteX, p.UntenOderOben()};
        return {p.RechtsOderLinks(), mitteY};
    }
}

} // namespace Tervan::UI::Controls
