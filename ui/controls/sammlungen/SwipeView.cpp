/*
 * Pushes its content sideways to uncover buttons for the items at either side, and offers the same
 * items in a context menu. Baue makes buttons and menu rows from the items whenever these change.
 * A press remembers the pointer, a move far enough to the side captures it and begins the swipe,
 * and Beende settles whether the side stays open, closes or runs its first item. The offset
 * versatz_ links it all: SetzeVersatz alone changes it and passes it to the panel that arranges
 * bars and content.
 */
#include "ui/controls/sammlungen/SwipeView.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using Eingabe::ZeigerTasten;

TERVAN_DEFINIERE(SwipeView, LeftItemsProperty, .Changed = &SwipeView::SeiteGewechselt);
TERVAN_DEFINIERE(SwipeView, RightItemsProperty, .Changed = &SwipeView::SeiteGewechselt);
TERVAN_DEFINIERE(SwipeView, ThresholdProperty, .Validate = IstLaenge);

void SwipeView::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    // Before the content, which may take presses itself.
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &SwipeView::Gedrueckt);
    PreviewPointerMovedEvent.RegisterClassHandler(Klasse(), &SwipeView::Bewegt);
    PreviewPointerReleasedEvent.RegisterClassHandler(Klasse(), &SwipeView::Losgelassen);
    // Bubbles up from inner elements too, which FangVerloren sorts out by the source.
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &SwipeView::FangVerloren);
}

// Bars and menu are made once and live as long as the view: Baue only refills them, and each new
// template takes the same bars over.
SwipeView::SwipeView()
    : links_(Neu<Layout::HorizontalStackLayout>()), rechts_(Neu<Layout::HorizontalStackLayout>()),
      menue_(Neu<ContextMenu>()) {}

void SwipeView::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
    // Hides both bars from the start, even before there is a template.
    SetzeVersatz(0);
}

// The layout ------------------------------------------------------------------------------------------

/// The items at both sides, and the content that covers them.
class SwipeView::Flaeche final : public Layout::Panel {
    TERVAN_KLASSE(Flaeche, Panel, u"Tervan.UI.Controls")

public:
    double Versatz = 0;

protected:
    // Children are the left bar, the right bar and the content, in the order in which the template
    // adds them. The content comes first here because its height limits the bars, and it alone
    // decides the size, so the bars cannot make the view wider.
    Size MeasureOverride(Size verfuegbar) override {
        Children[2].Measure(verfuegbar);
        const Size inhalt = Children[2].DesiredSize();
        for (size_t i : {0, 1})
            Children[i].Measure({Unendlich, inhalt.Height});
        return inhalt;
    }
    Size ArrangeOverride(Size endgueltig) override {
        const auto [breite, hoehe] = endgueltig;
        // Each bar gets just the strip that the content has left free. With a width of 300 and an
        // offset of -160 the content begins at -160, the right bar fills 140 to 300 and the left
        // one has no width.
        Children[0].Arrange({0, 0, std::max(Versatz, 0.0), hoehe});
        Children[1].Arrange({breite + std::min(Versatz, 0.0), 0, std::max(-Versatz, 0.0), hoehe});
        Children[2].Arrange({Versatz, 0, breite, hoehe});
        return endgueltig;
    }
};

ControlTemplate* SwipeView::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<SwipeView>([](SwipeView& view, VorlagenKontext& kontext) {
            auto flaeche = kontext.Teil(u"PART_Flaeche", Neu<Flaeche>());
            // A new template must show a side that is already open.
            flaeche->Versatz = view.versatz_;
            for (const auto& leiste : {view.links_, view.rechts_}) {
                // The bars outlive the template, and an element can have only one parent, so they
                // leave the former panel first.
                if (auto* frueheres = Als<Layout::Panel>(leiste->VisualParent()))
                    frueheres->Entferne(leiste.get());
                flaeche->FuegeHinzu(leiste);
            }
            // Last, so that it is the third child, as the panel expects, and covers the bars.
            flaeche->FuegeHinzu(Darsteller(kontext));
            return flaeche;
        });
    return vorlage.get();
}

void SwipeView::SetzeVersatz(double versatz) {
    versatz_ = versatz;
    SetClipToBounds(versatz != 0); // frames of the focus reach beyond
    links_->SetVisibility(Themes::WennSichtbar(versatz > 0));
    rechts_->SetVisibility(Themes::WennSichtbar(versatz < 0));
    if (auto* flaeche = GetTemplateChild<Flaeche>(u"PART_Flaeche")) {
        flaeche->Versatz = versatz;
        // The offset doesn't enter into the measured size, so arranging anew is enough.
        flaeche->InvalidateArrange();
    }
}

// The items --------------------------------------------------------------------------------------------

namespace {
constexpr double Knopfbreite = 80;
}

// Either side may be null. The old items are let go, or their changes would still rebuild the
// view.
void SwipeView::SeiteGewechselt(SwipeItems* alt, SwipeItems* neu) {
    if (alt)
        alt->Geaendert -= {this, &SwipeView::Baue};
    if (neu)
        neu->Geaendert += {this, &SwipeView::Baue};
    Baue();
}

// Builds everything anew for any change, with the left items before the right ones in the menu.
void SwipeView::Baue() {
    menue_->Items().Clear();
    for (const auto& [leiste, seite] :
         {std::pair(links_, Ref(LeftItems())), std::pair(rechts_, Ref(RightItems()))}) {
        leiste->Children.Clear();
        if (!seite)
            continue;
        for (const auto& eintrag : seite->Sichtbare()) {
            // Shared by the button and the menu row. It holds the item itself, which therefore
            // lives on while its handler rebuilds the view.
            auto tue = [eintrag](UIElement&, RoutedEventArgs&) { eintrag->Ausloesen(); };
            auto knopf = Neu<Button>();
            knopf->SetContent(Ref<Objekt>(eintrag->Content()));
            // Fixed, since Breite reckons the width of a side from the number of items alone.
            knopf->SetWidth(Knopfbreite);
            knopf->SetVerticalAlignment(UI::VerticalAlignment::Stretch);
            knopf->SetPadding({4, 4, 4, 4});
            knopf->SetCornerRadius({});
            if (const Ref<Media::Brush> pinsel = eintrag->Background())
                knopf->SetBackground(pinsel);
            knopf->AddHandler(ButtonBase::ClickEvent, tue);
            leiste->FuegeHinzu(knopf);

            // An element can only stand in one place, and that is the button: the menu says its name.
            auto zeile = Neu<MenuItem>();
            // An element is named by its automation peer, other content by its text; without
            // content the header is empty.
            zeile->SetHeader(Dienste::NativesMenue::Woertlich(
                Als<UIElement>(eintrag->Content())
                    ? Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(
                          static_cast<UIElement&>(*eintrag->Content()))
                          .GetName()
                : eintrag->Content() ? eintrag->Content()->ToString()
                                     : std::u16string()));
            zeile->AddHandler(MenuItem::ClickEvent, tue);
            menue_->Items().Add(zeile);
        }
    }
    // Null where no item is visible, so that no empty menu opens.
    ContextMenuService::SetContextMenu(*this, menue_->Items().Count() > 0 ? menue_ : nullptr);
    // With two right items open at -160, hiding one brings the offset to -80. During a swipe the
    // next move sets the limits itself.
    if (!wischt_) // a side that is open is as wide as its items
        SetzeVersatz(Begrenze(versatz_, -Breite(RightItems()), Breite(LeftItems())));
    InvalidateMeasure();
}

double SwipeView::Breite(const SwipeItems* seite) const {
    return seite ? Knopfbreite * double(seite->Sichtbare().size()) : 0;
}

/// How far the content can be pushed to show a side.
double SwipeView::Reichweite(const SwipeItems* seite) const {
    const double breite = Breite(seite);
    // An Execute side can be pushed across the whole view, however few its items; a side without
    // visible items not at all.
    return breite > 0 && seite->Mode() == SwipeMode::Execute ? ActualWidth() : breite;
}

// Swiping ----------------------------------------------------------------------------------------------

bool SwipeView::Verfolgt(const Eingabe::PointerEventArgs& e) const { return zeiger_ == e.ZeigerId; }

void SwipeView::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != ZeigerTasten::Links || wischt_)
        return;
    // A pointer whose release was not seen here is forgotten.
    zeiger_.reset();
    // With a side open, a press on the content only closes it and is kept from the content. A
    // press on a bar goes on to its button.
    if (versatz_ != 0 && !links_->Enthaelt(e.Source) && !rechts_->Enthaelt(e.Source)) {
        e.Handled = true;
        return Schliesse();
    }
    FingerAuf(e);
}

void SwipeView::FingerAuf(Eingabe::PointerEventArgs& e) {
    if (wischt_)
        return;
    zeiger_ = e.ZeigerId;
    start_ = e.PositionIn(*this);
    // A swipe may start from an open side and continues from there.
    anfang_ = versatz_;
}

bool SwipeView::ErwartetFinger(uint32_t zeigerId, Point weg) const {
    // A way that is more up or down than sideways is left to others, such as a list that scrolls.
    return zeiger_ == zeigerId && std::abs(weg.X) >= std::abs(weg.Y) &&
           (Breite(LeftItems()) > 0 || Breite(RightItems()) > 0);
}

/// Whether the pointer has gone far enough to the side, and nobody else holds it.
bool SwipeView::BeginneWischen(Eingabe::PointerEventArgs& e) {
    constexpr double schwelle = 8;
    const Point weg = e.PositionIn(*this) - start_;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (std::abs(weg.X) < schwelle || std::abs(weg.X) < std::abs(weg.Y) || !eingabe)
        return false;
    // A closed view moves only towards a side that has items, while an open one may be pushed
    // either way.
    const bool zeigtEtwas = anfang_ != 0 || Breite(weg.X > 0 ? LeftItems() : RightItems()) > 0;
    // A mouse that is captured while the text cursor shows is selecting text.
    const bool waehltText = e.ZeigerArt == Eingabe::ZeigerArt::Maus && eingabe->Fang(e.ZeigerId) &&
                            &eingabe->AktuellerCursor() == &Eingabe::Cursor::Von(Eingabe::CursorArt::IBeam);
    // Capturing stands last, so that the pointer is not taken from its holder unless everything
    // else allows the swipe.
    if (!zeigtEtwas || waehltText || InnererUebernimmt(e.Source, *this, e) ||
        !eingabe->Fange(*this, e.ZeigerId))
        return false;
    wischt_ = true;
    SwipeStarted(*this);
    return true;
}

// Not a mere question: it begins the swipe if the way is far enough.
bool SwipeView::SchiebtOderFaengt(Eingabe::PointerEventArgs& e) {
    return Verfolgt(e) && (wischt_ || BeginneWischen(e));
}

void SwipeView::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!Verfolgt(e))
        return;
    if (!Hat(e.Tasten, ZeigerTasten::Links)) // released where nobody saw it
        return Beende(false);
    if (!wischt_ && !BeginneWischen(e))
        return;
    e.Handled = true;
    // Pulling 100 to the right from an open side at -160 gives -60. A side without items has the
    // limit 0, so the content stops there.
    SetzeVersatz(Begrenze(e.PositionIn(*this).X - start_.X + anfang_, -Reichweite(RightItems()),
                          Reichweite(LeftItems())));
}

void SwipeView::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!Verfolgt(e) || e.GeaenderteTaste != ZeigerTasten::Links)
        return;
    // A press that never became a swipe stays unhandled and can still click the content.
    e.Handled = wischt_;
    Beende(true);
}

void SwipeView::FangVerloren(Eingabe::PointerEventArgs& e) {
    // When a swipe begins, an inner element may lose the capture to the view; that must not end
    // the swipe.
    if (Verfolgt(e) && e.Source == this)
        Beende(false);
}

void SwipeView::Beende(bool ausfuehren) {
    // Callers must have checked Verfolgt, as zeiger_ has to hold a value. It is cleared before the
    // capture is released, so that the loss reported for that release finds no pointer and doesn't
    // end the swipe twice.
    const uint32_t zeiger = *std::exchange(zeiger_, std::nullopt);
    if (!std::exchange(wischt_, false))
        return;
    SignalArgs::Bereich bereich;
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->GibFrei(*this, zeiger);
    const Ref<SwipeItems> seite = versatz_ < 0 ? RightItems() : LeftItems();
    // Taken before Schliesse sets the offset to 0.
    const double weg = std::abs(versatz_), breite = Breite(seite.get());
    // An Execute side closes in any case. Its first visible item runs only on a true release, not
    // on a lost capture, and only from the threshold on: by default 150 in a view 300 wide.
    if (seite && seite->Mode() == SwipeMode::Execute) {
        const auto eintraege = seite->Sichtbare();
        const double schwelle = Threshold() > 0 ? Threshold() : ActualWidth() / 2;
        Schliesse();
        // Runs from the copied list after closing, so a handler may change the items and finds the
        // view closed.
        if (ausfuehren && weg >= schwelle && !eintraege.empty())
            eintraege.front()->Ausloesen();
    } else {
        // From half its width on, a side opens fully, otherwise it closes: with 160, a pull of 90
        // opens and one of 70 doesn't. The test for more than 0 keeps a side without items from
        // counting as half open.
        SetzeVersatz(weg > 0 && weg >= breite / 2 ? std::copysign(breite, versatz_) : 0);
    }
    SwipeEnded(*this);
}

} // namespace Tervan::UI::Controls
