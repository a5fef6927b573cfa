/*
 * A strip of headers without content, with an optional close button in each and a stroke under the
 * selected one. TabStripItem passes presses on to TabStrip, which selects or raises
 * TabCloseRequested. The stroke is shared work: OnSelectionChanged stores where it starts, the
 * arrange of TabStripPanel stores where it has to go, Takt advances fortschritt_, and OnRender
 * paints the place that UnterstrichLage works out from the three. The panel therefore reads and
 * writes private fields of its strip.
 */
#include "ui/controls/reiter/TabStrip.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/reiter/Reiterfolge.h"
#include "ui/controls/reiter/Reiterleiste.h"
#include "ui/controls/reiter/Reiterreihe.h"
#include "ui/core/animation/Uebergang.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/DockPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/Standardtexte.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ZeigerTasten;

// A header --------------------------------------------------------------------------------

TERVAN_DEFINIERE(TabStripItem, IsClosableProperty);

void TabStripItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the strip chooses one
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TabStripItem::BeimDruck);
}

void TabStripItem::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

// Builds the inside of a header for this one item; the click handler holds on to it, so the row
// must not be used for another.
Ref<UIElement> TabStripItem::Zeile(VorlagenKontext& kontext) {
    auto schliessen =
        kontext.Teil(u"PART_Schliessen", Neu<DockSymbolKnopf>(Symbole::Schliessen(),
                                                              Standardtexte::Text(Standardtext::Schliessen)));
    // A click on the button must not take the focus from the headers, where the arrow keys are
    // handled.
    schliessen->SetFocusable(false);
    schliessen->SetMargin({0, 0, 6, 0});
    schliessen->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) { Schliessen(); });
    kontext.Binde(*schliessen, VisibilityProperty,
                  [](const TabStripItem& tab) { return Themes::WennSichtbar(tab.IsClosable()); });
    auto zeile = Neu<Layout::DockPanel>();
    Layout::DockPanel::SetDock(*schliessen, Layout::Dock::Right);
    // The button goes in first and keeps its width at the right; the title gets what is left.
    zeile->FuegeHinzu(schliessen);
    zeile->FuegeHinzu(Darsteller(kontext));
    return zeile;
}

void TabStripItem::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    ContentControl::EigenschaftGeaendert(eigenschaft);
    // Besitzer is looked up just for IsEnabled, because a disabled header can't remain the Tab
    // stop. The test of the property is folded into the pointer, which is null for the others.
    if (const TabStrip* besitzer = &eigenschaft == &IsEnabledProperty ? Besitzer() : nullptr)
        Reiterfolge::SetzeTabHalt(*besitzer);
}

void TabStripItem::OnContentChanged(Objekt* neu) {
    ContentControl::OnContentChanged(neu);
    BenenneKnopf();
}

// Gives the close button a spoken name with the title in it, so that several buttons can be told
// apart. Content that is no text, or empty text, leaves the general name that Zeile gave it.
void TabStripItem::BenenneKnopf() {
    const auto* titel = Entpacke<std::u16string>(Content());
    if (auto* knopf = titel && !titel->empty() ? GetTemplateChild<UIElement>(u"PART_Schliessen") : nullptr)
        knopf->Automation().SetName(Formatiere(Standardtexte::Text(Standardtext::InhaltSchliessen), *titel));
}

ControlTemplate* TabStripItem::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<TabStripItem>([](TabStripItem& tab, VorlagenKontext& kontext) {
            auto rahmen = Neu<Border>();
            kontext.Binde(*rahmen, Border::BackgroundProperty, [](const Control& t) {
                const Ref<Media::Brush> eigener = t.Background();
                return eigener ? eigener : Themes::Durchsichtig;
            });
            // Zeile is called on the very item that the template is being applied to, though the
            // template itself is shared.
            rahmen->SetChild(tab.Zeile(kontext));
            return rahmen;
        });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> TabStripItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SelectorItemAutomationPeer>(*this);
}

// Null while the header is in no TabStrip, so callers check it.
TabStrip* TabStripItem::Besitzer() const {
    return Als<TabStrip>(ItemsControl::ItemsControlFromItemContainer(*this));
}

// Just passes the wish on. The header stays until someone who listens to the strip removes its
// item.
void TabStripItem::Schliessen() {
    if (auto* besitzer = Besitzer())
        besitzer->SchliessenAngefragt(*this);
}

void TabStripItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    auto* besitzer = Besitzer();
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    // Left selects and middle closes; with other buttons the event goes on unhandled.
    if (!besitzer || (!links && e.GeaenderteTaste != ZeigerTasten::Mitte))
        return;
    e.Handled = true;
    if (!links)
        return Schliessen();
    // A header that is no longer among the items has a negative index, which must not reach the
    // selection.
    if (const int32_t index = besitzer->ItemContainerGenerator.IndexFromContainer(*this); index >= 0)
        besitzer->SetSelectedIndex(index);
}

// The headers in their row ----------------------------------------------------------------

class TabStrip::TabStripPanel final : public Reiterreihe {
    TERVAN_KLASSE(TabStripPanel, Reiterreihe, u"Tervan.UI.Controls")

protected:
    void Aufbau() override {
        Reiterreihe::Aufbau();
        HoereMit();
    }
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override {
        Reiterreihe::EigenschaftGeaendert(eigenschaft);
        // OnRender chooses its brush by IsEnabled, so the stroke has to be painted again.
        if (&eigenschaft == &IsEnabledProperty)
            InvalidateVisual();
    }
    Size MeasureOverride(Size verfuegbar) override {
        const Size wunsch = Reiterreihe::MeasureOverride(verfuegbar);
        // Asks for 3 more than the headers need. ArrangeOverride takes the same 3 off again, and
        // OnRender fills them.
        return {wunsch.Width, wunsch.Height + Strich};
    }
    Size ArrangeOverride(Size endgueltig) override {
        auto* besitzer = Besitzer();
        // Set before the row is arranged, so that the headers are placed by the mode that holds
        // now.
        Geteilt = besitzer && besitzer->Modus() == TabStripModus::Fest;
        // Of a height of 40 the headers get 37. With less than 3 the result is held at 0, as a
        // size can't be negative.
        Reiterreihe::ArrangeOverride({endgueltig.Width, std::max(0.0, endgueltig.Height - Strich)});
        if (besitzer) {
            // Emptied first: if no header is selected, the target has no width and the stroke ends
            // up unseen.
            besitzer->ziel_ = {};
            for (UIElement& kopf : Kinder<UIElement>())
                if (GetIsSelected(kopf))
                    besitzer->ziel_ = {kopf.Lage().X, kopf.Lage().Width};
            // At rest the start follows the target, so the stroke moves along at once when headers
            // change their width. During a run the start stays, and the stroke heads for the new
            // target.
            if (besitzer->fortschritt_ >= 1)
                besitzer->start_ = besitzer->ziel_;
            // The stroke may have to move even if the size of the row is the same.
            InvalidateVisual();
        }
        return endgueltig;
    }
    void OnRender(Media::DrawingContext& zeichnung) override {
        Reiterreihe::OnRender(zeichnung);
        const auto* besitzer = Besitzer();
        const Strecke strich = besitzer ? besitzer->UnterstrichLage() : Strecke();
        // Without an owner the strip is null and the stretch is a default one; this return is what
        // keeps besitzer from being used below.
        if (strich.Breite <= 0)
            return;
        // A disabled row takes its colour from the theme instead of from Unterstrich.
        const Ref<Media::Brush> eigener = IsEnabled() ? Ref<Media::Brush>(besitzer->Unterstrich())
                                                      : Themes::Suche(*besitzer, Themes::Farben::AkzentAus);
        // If neither gives a brush, the stroke takes the colour of the text.
        const auto pinsel = eigener ? eigener : TextElement::WirksamerVordergrund(*besitzer);
        // Fills the lowest 3 of the row: at a height of 40 from 37 to 40.
        zeichnung.DrawRectangle(pinsel.get(), nullptr,
                                {strich.X, Kasten().Height - Strich, strich.Breite, Strich});
    }

private:
    // The height of the stroke. Measure, arrange and render all count on the same value.
    static constexpr double Strich = 3;
    TabStrip* Besitzer() const { return Als<TabStrip>(ItemsControl::GetItemsOwner(*this)); }
};

// The strip -------------------------------------------------------------------------------

TERVAN_DEFINIERE(TabStrip, ModusProperty, .DefaultValue = TabStripModus::Rollbar,
                 .Changed = &TabStrip::MissReihe, .Validate = IstMitglied<TabStripModus>);
// A new brush changes no sizes, so painting again is enough; Modus above needs a new measure.
TERVAN_DEFINIERE(TabStrip, UnterstrichProperty, .Changed = &TabStrip::ZeichneReihe);

void TabStrip::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // the headers can have the focus
    // The stroke is painted by this panel, and ArrangeOverride there sets its target. Another
    // ItemsPanel would show the headers without it.
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<TabStripPanel>(); }));
    KeyDownEvent.RegisterClassHandler(Klasse(), &TabStrip::BeiTaste);
}

void TabStrip::Aufbau() {
    Selector::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerliste);
}

ControlTemplate* TabStrip::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<TabStrip>([](TabStrip&, VorlagenKontext& kontext) {
        auto leiste = kontext.Teil(u"PART_Leiste", Neu<Reiterleiste>());
        leiste->SetKoepfe(ElementPanel(kontext));
        auto rahmen = Border::Fuer(kontext);
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(leiste);
        return rahmen;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> TabStrip::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PflichtauswahlAutomationPeer>(*this);
}

void TabStrip::MissReihe() {
    // Host gives null if there is no row yet; then there is nothing to measure again.
    if (auto* reihe = Host())
        reihe->InvalidateMeasure();
}

void TabStrip::ZeichneReihe() {
    if (auto* reihe = Host())
        reihe->InvalidateVisual();
}

Size TabStrip::ArrangeOverride(Size endgueltig) {
    Reiterfolge::SetzeTabHalt(*this); // headers may have come into being
    return Selector::ArrangeOverride(endgueltig);
}

void TabStrip::SchliessenAngefragt(TabStripItem& tab) {
    const int32_t index = ItemContainerGenerator.IndexFromContainer(tab);
    // Hands over the item as well as its header, and changes nothing itself. A header that has
    // left the strip raises no event.
    if (index >= 0)
        TabCloseRequested(*this, {LiesElement(index), &tab});
}

// Selection -------------------------------------------------------------------------------

int32_t TabStrip::ErsatzStelle() const { return Reiterfolge::Naechster(*this, -1, 1, false); }

void TabStrip::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Selector::OnItemsChanged(e);
    // Keeps something selected as long as a header can be: the search begins before the first one
    // and doesn't wrap.
    if (const int32_t erster = ErsatzStelle(); SelectedIndex() < 0 && erster >= 0)
        SetSelectedIndex(erster);
    // Also when the selection stays as it was, since the new or remaining headers need exactly one
    // fitting stop.
    Reiterfolge::SetzeTabHalt(*this);
    MissReihe();
}

void TabStrip::OnSelectionChanged(const SelectionChangedEventArgs&) {
    constexpr double dauer = 200;
    // Taken before fortschritt_ is reset, so a change in the middle of a run goes on from where
    // the stroke is seen. On the way from 0 to 100, with the eased share at 0.75, the next run
    // starts at 75.
    start_ = UnterstrichLage();
    // The first selection has no width to start from, so the stroke appears in its place without
    // gliding in from the left edge.
    if (start_.Breite > 0 && Ablauf::Moeglich(*this)) {
        fortschritt_ = 0;
        ablauf_.Beginne(*this, dauer);
    } else {
        fortschritt_ = 1;
    }
    Reiterfolge::SetzeTabHalt(*this);
    // The arrange finds the new target. Until then a run that has just begun still paints the
    // start.
    if (auto* reihe = Host())
        reihe->InvalidateArrange();
    auto* leiste = GetTemplateChild<Reiterleiste>(u"PART_Leiste");
    if (const int32_t index = SelectedIndex(); leiste && index >= 0)
        leiste->Zeige(ItemContainerGenerator.ContainerFromIndex(index));
}

void TabStrip::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Combinations such as Ctrl+Tab are left for others.
    if (e.Modifikatoren != Eingabe::ModifierKeys::None)
        return;
    auto suche = [this](int32_t start, int32_t schritt, bool umlaufen) {
        return Reiterfolge::Naechster(*this, start, schritt, umlaufen);
    };
    int32_t ziel;
    // Left and Right are swapped where the text runs from right to left, so the cases below can
    // think in previous and next.
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Home:
        ziel = suche(-1, 1, false);
        break;
    case Key::End:
        // One past the last: with five items it starts at 5 and tries 4 first.
        ziel = suche(AnzeigeAnzahl(), -1, false);
        break;
    case Key::Left:
        ziel = suche(SelectedIndex(), -1, true);
        break;
    case Key::Right:
        ziel = suche(SelectedIndex(), 1, true);
        break;
    default:
        return;
    }
    // No header can be selected, so the key stays unhandled.
    if (ziel < 0)
        return;
    e.Handled = true;
    SetSelectedIndex(ziel);
    // Looked up after the selection has changed. Without a container the selection holds, but
    // there is nothing to focus or scroll to.
    if (const Ref<UIElement> kopf = ItemContainerGenerator.ContainerFromIndex(ziel)) {
        kopf->Focus();
        if (auto* leiste = GetTemplateChild<Reiterleiste>(u"PART_Leiste"))
            leiste->Zeige(kopf.get()); // also one that was selected already, and is out of sight
    }
}

// The stroke ------------------------------------------------------------------------------

TabStrip::Strecke TabStrip::UnterstrichLage() const {
    // The easing bends the share of time, then position and width move by the same share. From X
    // 0, width 60 to X 100, width 80, a share of 0.5 gives X 50, width 70.
    const double t = Animation::Beschleunigungen::Abbremsend(fortschritt_);
    return {start_.X + (ziel_.X - start_.X) * t, start_.Breite + (ziel_.Breite - start_.Breite) * t};
}

bool TabStrip::Takt(int64_t zeit) {
    // A frame that arrives when no run is active changes nothing and asks for no more.
    if (!ablauf_.Laeuft())
        return false;
    fortschritt_ = ablauf_.Anteil(*this, zeit);
    // Painting is enough: the headers stay in place while the stroke moves.
    ZeichneReihe();
    // Ends the run at its full share, so the return below reports that no further frame is wanted.
    if (fortschritt_ >= 1)
        ablauf_.Beende(*this);
    return ablauf_.Laeuft();
}

} // namespace Tervan::UI::Controls
