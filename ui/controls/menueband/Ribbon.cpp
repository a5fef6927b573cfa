/*
 * Shows tabs, their groups and an application menu, and lets the keyboard reach them through key
 * tips after Alt. Changes to a tab, the menu or the ribbon's own properties lead to
 * Aktualisiere(), which repeats Baue() until nothing has changed meanwhile; Baue() corrects the
 * selection and then fills the header row and the groups. Clicks, key tips and automation don't
 * mark a header as chosen themselves: they set SelectedIndex, and the rebuild marks it. The key
 * tips are a small state machine in stufe_, from none to tabs to commands, and keyTips_ always
 * belongs to the current stage.
 */
#include "ui/controls/menueband/Ribbon.h"

#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/controls/ueberlagerung/Flyout.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/WrapPanel.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Automation::Peers {

// Presents the header of a tab as an item of a selection, though it is built as a toggle button.
// Exactly one is to be chosen, so requests for more or for none are refused.
class ReiterkopfAutomationPeer final
    : public PeerFuer<Controls::Reiterkopf, Provider::ISelectionItemProvider> {
    TERVAN_KLASSE(ReiterkopfAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    // Takes away the checked state that the base reports for a toggle button and reports the same
    // fact as selected.
    AutomationZustand GetZustand() const override {
        using enum AutomationZustand;
        return (PeerFuer::GetZustand() & ~Angekreuzt) |
               (Element().IsChecked() == true ? Ausgewaehlt : Keiner);
    }
    UIElement* SelectionContainer() const override { return Element().Naechstes<Controls::Ribbon>(); }
    void Select() override { Aktives(u"Wählen").OnToggle(); }
    // For the tab that is already chosen there is nothing to do; another one would be a second
    // choice.
    void AddToSelection() override {
        if (Element().IsChecked() != true)
            throw InvalidOperationException(u"Das Menüband zeigt nur eine Seite.");
    }
    void RemoveFromSelection() override {
        if (Element().IsChecked() == true)
            throw InvalidOperationException(u"Hier muss eine Seite gewählt bleiben.");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Themes::WennSichtbar;

// What the application fills ----------------------------------------------------------------------

TERVAN_DEFINIERE(RibbonTab, HeaderProperty, .Changed = &RibbonTab::Geaendert);
TERVAN_DEFINIERE(RibbonTab, IsContextualProperty, .Changed = &RibbonTab::Geaendert);
TERVAN_DEFINIERE(RibbonTab, IsVisibleProperty, .DefaultValue = true, .Changed = &RibbonTab::Geaendert);
// Needs no Changed: NimmReiter() reads the text each time the tips are made.
TERVAN_DEFINIERE(RibbonTab, KeyTipProperty);

// Hole() gives a strong reference, so the ribbon lives until the update is done, whatever handlers
// let go of. Without a ribbon nothing happens; the values are read when one builds.
void RibbonTab::Geaendert() {
    if (const Ref<Ribbon> ribbon = ribbon_.Hole())
        ribbon->Aktualisiere();
}

TERVAN_DEFINIERE(RibbonApplicationMenuItem, HeaderProperty,
                 .Changed = &RibbonApplicationMenuItem::KopfGeaendert);

void RibbonApplicationMenuItem::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

TERVAN_DEFINIERE(RibbonApplicationMenu, HeaderProperty, .DefaultValue = u"Datei",
                 .Changed = &RibbonApplicationMenu::Geaendert);
// Runs for opening and closing alike, whether the button, a click on an item or the popup itself
// caused it.
TERVAN_DEFINIERE(RibbonApplicationMenu, IsOpenProperty, .Changed = &RibbonApplicationMenu::OffenGeaendert);

void RibbonApplicationMenu::Geaendert() {
    if (const Ref<Ribbon> ribbon = ribbon_.Hole())
        ribbon->Aktualisiere();
}
void RibbonApplicationMenu::OffenGeaendert() {
    if (const Ref<Ribbon> ribbon = ribbon_.Hole())
        ribbon->MenueGeoeffnet();
}

// The ribbon --------------------------------------------------------------------------------------

TERVAN_DEFINIERE(Ribbon, SelectedIndexProperty, .Changed = &Ribbon::Aktualisiere,
                 .Coerce = &Ribbon::Begrenze);
TERVAN_DEFINIERE(Ribbon, IsMinimizedProperty, .Changed = &Ribbon::Aktualisiere);
TERVAN_DEFINIERE(Ribbon, DarstellungProperty, .Changed = &Ribbon::Aktualisiere,
                 .Validate = IstMitglied<RibbonDarstellung>);

Ribbon::~Ribbon() = default;

void Ribbon::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &Ribbon::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &Ribbon::BeiText);
    // The true at the end lets this hear keys that somebody else has handled already; otherwise
    // tips could stay after the window has lost the keyboard.
    KeyUpEvent.RegisterClassHandler(
        Klasse(),
        [](Ribbon& r, Eingabe::KeyEventArgs& e) {
            if (e.Abgebrochen) // Alt+Tab
                r.VergissKeyTips();
        },
        true);
    // The preview comes before the element under the pointer reacts, so the tips are gone before a
    // click does its work.
    PreviewPointerPressedEvent.RegisterClassHandler(
        Klasse(), [](Ribbon& r, Eingabe::PointerEventArgs&) { r.VergissKeyTips(); });
    LostFocusEvent.RegisterClassHandler(
        Klasse(), [](Ribbon& r, RoutedEventArgs&) { r.VergissKeyTips(); }, true);
}

void Ribbon::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerliste);
}

int32_t Ribbon::Begrenze(int32_t index) const {
    // With three tabs 7 becomes 2 and -1 becomes 0. Without tabs the upper limit would be -1,
    // below the lower one, which std::clamp doesn't allow; max makes it 0.
    return std::clamp(index, 0, std::max(int32_t(Tabs.Count()) - 1, 0));
}

// Null when there are no tabs, although SelectedIndex is 0 then. The pointer is only borrowed from
// Tabs.
RibbonTab* Ribbon::SelectedTab() const {
    const auto index = size_t(SelectedIndex());
    return index < Tabs.Count() ? &Tabs[index] : nullptr;
}

int32_t Ribbon::IndexVon(const RibbonTab& tab) const {
    // Compares identity, so two tabs with the same header stay apart.
    const auto ort = std::ranges::find(Tabs, &tab, [](const auto& t) { return t.get(); });
    return ort == Tabs.end() ? -1 : int32_t(ort - Tabs.begin());
}

void Ribbon::Nimm(RibbonTab& tab) {
    // A tab has one header and can stand in one ribbon only. This also refuses adding it twice to
    // the same one.
    if (tab.ribbon_.Hole())
        throw InvalidOperationException(u"Der Reiter gehört schon zu einem Ribbon.");
    tab.ribbon_ = this;
}

/// Who looks at another tab because his own is gone stays there when that comes back.
void Ribbon::Lasse(RibbonTab& tab) {
    // First the link goes, so later changes to the tab no longer reach this ribbon.
    tab.ribbon_ = nullptr;
    // Makes the limited index the set value. Coercing in Baue() alone would only cover the old
    // one.
    SetSelectedIndex(Begrenze(SelectedIndex()));
}

void Ribbon::SetApplicationMenu(const Ref<RibbonApplicationMenu>& menue) {
    if (menue == menue_)
        return;
    // Checked before anything changes, so a refused menu leaves the present one as it was.
    if (menue && menue->ribbon_.Hole())
        throw InvalidOperationException(u"Das Menü gehört schon zu einem Ribbon.");
    // Must happen while menue_ and the link back still stand: closing goes through
    // MenueGeoeffnet(), which reads menue_ to shut the popup.
    if (menue_)
        menue_->SetIsOpen(false);
    if (const Ref<RibbonApplicationMenu> altes = std::exchange(menue_, menue))
        altes->ribbon_ = nullptr;
    if (menue_)
        menue_->ribbon_ = this;
    Aktualisiere();
}

// What is seen ------------------------------------------------------------------------------------

void Ribbon::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The popup can close by itself, for example on a press outside. Without this IsOpen would
    // stay true, and the next click on the button would close a menu that is no longer there.
    if (auto* klappe = GetTemplateChild<Popup>(u"PART_Menue"))
        klappe->Closed += [this](Popup&) { // in its tree
            if (menue_)
                menue_->SetIsOpen(false);
        };
    // One handler on the list is enough, since the clicks of the items bubble up to it.
    if (auto* liste = GetTemplateChild<UIElement>(u"PART_Menueliste"))
        liste->AddHandler(ButtonBase::ClickEvent, {this, &Ribbon::MenueGeklickt});
    // Earlier calls found no parts to fill and returned; now the parts exist.
    Aktualisiere();
}

/// The items do what they do, and then the menu closes.
void Ribbon::MenueGeklickt(UIElement&, RoutedEventArgs&) {
    if (menue_)
        menue_->SetIsOpen(false);
}

/// What goes takes the focus along, and who hears of that may show other tabs. Then it begins anew.
void Ribbon::Aktualisiere() {
    constexpr int hoechstens = 16; // more often, handlers only answer each other
    // A call from within Baue() only leaves this mark, because baut_ keeps it out of the loop. The
    // outer call sees the mark when its round is over and builds again.
    veraltet_ = true;
    for (int i = 0; veraltet_ && !baut_ && i < hoechstens; i++)
        Solange(baut_, [&] { Baue(); });
}

void Ribbon::Baue() {
    // Cleared before the work, not after it, so that a change during the build isn't lost.
    veraltet_ = false;
    // Tabs may have come or gone since the index was set. If that changes the index, its Changed
    // marks the build for another round.
    CoerceValue(SelectedIndexProperty);
    // If tab 0 is hidden and chosen and tab 1 is visible, this round only sets the index to 1, and
    // the next one fills. If no tab is visible the index stays, and FuelleGruppen() shows no
    // group.
    if (const RibbonTab* tab = SelectedTab(); tab && !tab->IsVisible()) {
        const auto erster = std::ranges::find_if(Tabs, [](const auto& t) { return t->IsVisible(); });
        if (erster != Tabs.end())
            return SetSelectedIndex(int32_t(erster - Tabs.begin())); // comes back here
    }
    SignalArgs::Bereich bereich;
    FuelleKopfzeile();
    FuelleGruppen();
}

namespace {

/// Stands out from the tabs beside it.
class Anwendungsknopf final : public Button {
    TERVAN_KLASSE(Anwendungsknopf, Button, u"Tervan.UI.Controls")

public:
    bool IstHervorgehoben() const override { return true; }
};

/// Takes an element from where it stands now, if that is a panel.
void LoeseVonPanel(UIElement& element) {
    // An element with no parent, or with one that isn't a panel, is left alone.
    if (auto* panel = Als<Layout::Panel>(element.VisualParent()))
        panel->Entferne(&element);
}

/// The children of a panel become these; those that stay there keep their focus.
void Fuelle(Layout::Panel& panel, const std::vector<Ref<UIElement>>& teile) {
    // Expects each element only once in teile, since a second entry would pull the first out of
    // its place again.
    const auto bleibt = [&](const UIElement& kind) {
        return std::ranges::any_of(teile, [&](const auto& teil) { return teil.get() == &kind; });
    };
    // From the back, so a removal doesn't shift the places still to be looked at.
    for (size_t i = panel.Children.Count(); i-- > 0;)
        if (!bleibt(panel.Children[i]))
            panel.Children.RemoveAt(i);
    // Before step i the first i children are right. To turn A, B into B, A, B is taken from behind
    // and put at 0; A then stands at 1 already and is never taken out of the tree.
    for (size_t i = 0; i < teile.size(); i++) {
        if (i < panel.Children.Count() && &panel.Children[i] == teile[i].get())
            continue;
        LoeseVonPanel(*teile[i]);
        panel.FuegeEin(i, teile[i]);
    }
}

} // namespace

void Ribbon::Entlasse(UIElement& teil) { LoeseVonPanel(teil); }

void Ribbon::FuelleKopfzeile() {
    auto* zeile = GetTemplateChild<Layout::Panel>(u"PART_Kopfzeile");
    if (!zeile)
        return;
    std::vector<Ref<UIElement>> teile;
    if (menue_) {
        // Made once and used again, so it gets its handler once and Fuelle() can leave it in place
        // with its focus.
        if (!anwendungsknopf_) {
            anwendungsknopf_ = Neu<Anwendungsknopf>();
            anwendungsknopf_->AddHandler(ButtonBase::ClickEvent, [this](UIElement&, RoutedEventArgs&) {
                if (menue_) // the button is a part of this
                    menue_->SetIsOpen(!menue_->IsOpen());
            });
        }
        anwendungsknopf_->SetContent(menue_->Header());
        teile.push_back(anwendungsknopf_);
    }
    for (const Ref<UIElement>& teil : QuickAccessItems.Stand()) {
        // Parts that aren't an IRibbonteil have no such size and are shown as they are.
        if (auto* knopf = Als<IRibbonteil>(teil.get()))
            knopf->SetGroesse(RibbonItemSize::Small);
        teile.push_back(teil);
    }
    for (const Ref<RibbonTab>& tab : Tabs.Stand()) {
        // The header stays with its tab, so later rounds find the same element, and a tab that was
        // hidden comes back with it.
        if (!tab->kopf_)
            tab->kopf_ = Neu<Reiterkopf>(*tab);
        tab->kopf_->SetContent(tab->Header());
        // This follows from SelectedIndex; Reiterkopf::OnToggle() changes no header directly.
        tab->kopf_->SetIsChecked(tab == SelectedTab());
        tab->kopf_->SetKontextuell(tab->IsContextual());
        // A hidden tab's header is kept up to date, but it doesn't stand in the row and gets no
        // key tip.
        if (tab->IsVisible())
            teile.push_back(tab->kopf_);
    }
    Fuelle(*zeile, teile);
}

void Ribbon::FuelleGruppen() {
    auto* leiste = GetTemplateChild<Gruppenleiste>(u"PART_Gruppen");
    if (!leiste)
        return;
    const bool einzeilig = Darstellung() == RibbonDarstellung::Vereinfacht;
    leiste->SetHeight(einzeilig ? 36 : 88);
    leiste->SetVisibility(WennSichtbar(!IsMinimized()));
    std::vector<Ref<UIElement>> gruppen;
    // The groups of every tab stand in the panel, and only those of the chosen tab are visible.
    // Changing tabs therefore moves no elements.
    for (const Ref<RibbonTab>& tab : Tabs.Stand())
        for (const Ref<RibbonGroup>& gruppe : tab->Groups.Stand()) {
            gruppe->SetEinzeilig(einzeilig);
            const bool gezeigt = tab == SelectedTab() && tab->IsVisible();
            gruppe->SetVisibility(WennSichtbar(gezeigt));
            // A popup would otherwise stay open although its group has gone from sight.
            if (!gezeigt || IsMinimized())
                gruppe->SetIsDropDownOpen(false);
            gruppen.push_back(gruppe);
        }
    Fuelle(*leiste, gruppen);
    // After a change of tab Fuelle() finds all groups in place and touches nothing, so the new
    // measuring has to be asked for here.
    leiste->InvalidateMeasure();
}

void Ribbon::MenueGeoeffnet() {
    auto* klappe = GetTemplateChild<Popup>(u"PART_Menue");
    if (!klappe || !menue_)
        return;
    // Filled anew at each opening, so changes to the items show the next time. For closing, the
    // list is left alone.
    if (auto* liste = GetTemplateChild<Layout::Panel>(u"PART_Menueliste"); liste && menue_->IsOpen()) {
        std::vector<Ref<UIElement>> eintraege(menue_->Items.begin(), menue_->Items.end());
        Fuelle(*liste, eintraege);
        klappe->SetPlacementTarget(anwendungsknopf_.get());
        klappe->SetDurchlass(anwendungsknopf_.get());
    }
    // When this closes the popup, its Closed sets IsOpen to false once more; that changes nothing,
    // and so it ends there.
    klappe->SetIsOpen(menue_->IsOpen());
    // Only after the popup has been opened is there something in it that can take the focus.
    if (auto* eingabe = menue_->IsOpen() ? Eingabe::EingabeVerwaltung::Von(*klappe) : nullptr)
        eingabe->SucheFokus(*klappe->Child());
}

// The header of a tab -----------------------------------------------------------------------------

TERVAN_DEFINIERE(Reiterkopf, KontextuellProperty);

void Reiterkopf::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    DoubleTappedEvent.RegisterClassHandler(Klasse(), &Reiterkopf::DoppeltGetippt);
}

void Reiterkopf::Aufbau() {
    ToggleButton::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
}

Ref<Automation::Peers::AutomationPeer> Reiterkopf::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ReiterkopfAutomationPeer>(*this);
}

// Replaces the toggling of the base class: the header asks the ribbon for its tab, and Baue()
// checks it. A click on the chosen header leaves the index as it is, so it can't be unchecked.
// Without a tab or a ribbon nothing happens.
void Reiterkopf::OnToggle() {
    const Ref<RibbonTab> tab = tab_.Hole();
    if (auto* ribbon = tab ? Naechstes<Ribbon>() : nullptr)
        ribbon->SetSelectedIndex(ribbon->IndexVon(*tab));
}

void Reiterkopf::DoppeltGetippt(RoutedEventArgs& e) {
    e.Handled = true;
    if (auto* ribbon = Naechstes<Ribbon>())
        ribbon->SetIsMinimized(!ribbon->IsMinimized());
}

// Keys after Alt ----------------------------------------------------------------------------------

/// Draws the keys over what they are for.
class Ribbon::KeyTipEbene final : public FrameworkElement {
    TERVAN_KLASSE(KeyTipEbene, FrameworkElement, u"Tervan.UI.Controls")

protected:
    // The layer covers the whole ribbon, so pointers must go through it to the buttons.
    bool HitTestCore(Point) override { return false; }
    void OnRender(Media::DrawingContext& zeichnung) override;
};

void Ribbon::KeyTipEbene::OnRender(Media::DrawingContext& zeichnung) {
    using namespace Themes;
    const auto* ribbon = Naechstes<Ribbon>();
    const auto vonWurzel = LokalZuWurzel().TryInvert();
    const auto schrift = TextElement::LoeseSchrift(*this);
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // TryInvert() gives nothing when the transform has no inverse, for example at a scale of zero.
    if (!ribbon || !vonWurzel || !schrift || !eingabe)
        return;
    // The colours of text and window are swapped, so the tips stand out against the ribbon in
    // every theme.
    const Pinsel flaeche = Suche(*ribbon, Farben::TextPrimaer),
                 farbe = Suche(*ribbon, Farben::FensterHintergrund);
    for (const KeyTip& tipp : ribbon->keyTips_) {
        if (!eingabe->IstSichtbar(*tipp.Ziel))
            continue; // the ribbon is minimized
        const auto text = Media::TextFormatierer{TextElement::WirksameBibliothek(*this)}.Formatiere(
            tipp.Text, schrift, 11, Unendlich, Media::TextAusrichtung::Anfang);
        const Rect k = tipp.Ziel->Kasten();
        // The middle of the target, 4 above its lower edge, goes through the root into the
        // coordinates of this layer. In a target of 60 by 30 that is 30, 26; the max keeps very
        // low targets from giving a point above themselves.
        const Point anker = vonWurzel->Transform(
            tipp.Ziel->LokalZuWurzel().Transform({k.Width / 2, std::max(0.0, k.Height - 4)}));
        const double x = anker.X - text->Breite() / 2, hoehe = text->Hoehe() + 2;
        // If the layer is 118 high and the tip 16, an anchor at 114 gives 102, and the tip ends
        // with the layer.
        const double y = std::min(anker.Y, Kasten().Height - hoehe); // below stands somebody else
        zeichnung.DrawRoundedRectangle(flaeche, nullptr, {x - 3, y, text->Breite() + 6, hoehe}, 2, 2);
        if (farbe)
            Media::TextZeichner::DrawTextLayout(zeichnung, farbe, *text, {x, y + 1});
    }
}

Ref<UIElement> Ribbon::Vorlage(Ribbon&, VorlagenKontext& kontext) {
    auto kopfzeile = kontext.Teil(u"PART_Kopfzeile", Neu<Layout::WrapPanel>());
    auto bau = Neu<Layout::StackPanel>();
    bau->FuegeHinzu(kopfzeile);
    bau->FuegeHinzu(kontext.Teil(u"PART_Gruppen", Neu<Gruppenleiste>()));

    auto liste = Neu<Border>();
    liste->SetPadding({4, 4, 4, 4});
    liste->SetChild(kontext.Teil(u"PART_Menueliste", Neu<Layout::StackPanel>()));
    Eingabe::KeyboardNavigation::SetDirectionalNavigation(*liste, Eingabe::KeyboardNavigationMode::Cycle);
    Flyout::GestalteFlaeche(*liste, kontext);
    auto klappe = kontext.Teil(u"PART_Menue", Neu<Popup>());
    klappe->SetStaysOpen(false);
    klappe->SetChild(liste);

    auto teile = Neu<Layout::Panel>(); // one behind the other
    teile->FuegeHinzu(bau);
    // After bau, so the tips are drawn over headers and groups.
    teile->FuegeHinzu(kontext.Teil(u"PART_KeyTips", Neu<KeyTipEbene>()));
    teile->FuegeHinzu(klappe);
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(teile);
    return rahmen;
}

ControlTemplate* Ribbon::StandardVorlage() const {
    // One template serves all ribbons; it is made at the first call.
    static const auto vorlage = ControlTemplate::Fuer<Ribbon>(Vorlage);
    return vorlage.get();
}
Ref<Style> Ribbon::Aussehen() {
    return Stil<Ribbon>({
        {BackgroundProperty, Themes::Farben::Flaeche},
        {BorderBrushProperty, Themes::Farben::Trennlinie},
        {BorderThicknessProperty, {0, 0, 0, 1}},
    });
}

void Ribbon::NimmReiter() {
    for (size_t i = 0; i < Tabs.Count(); i++) {
        const RibbonTab& tab = Tabs[i];
        if (!tab.IsVisible() || !tab.kopf_)
            continue;
        // The first letter of the header stands in for a missing key tip; an empty header gives an
        // empty text.
        std::u16string text = tab.KeyTip().empty() ? NachGross(tab.Header().substr(0, 1)) : tab.KeyTip();
        // Ignores case as WaehleMit() does, which takes the first match: a second tip with the
        // same text could never be reached. "Start" and "Seite" at places 1 and 2 get S and 2.
        const bool vergeben = std::ranges::any_of(
            keyTips_, [&](const KeyTip& anderer) { return Gleich(anderer.Text, text, GrossKlein::Egal); });
        keyTips_.push_back({text.empty() || vergeben ? WertText(i + 1) : std::move(text), tab.kopf_});
    }
}

void Ribbon::NimmBefehle() {
    int32_t nummer = 0;
    const auto nimm = [&](const Ref<UIElement>& teil) {
        const auto* knopf = Als<IRibbonteil>(teil.get());
        // Only parts without a key tip of their own use up a number: of three commands whose
        // second has X, the tips are 1, X, 2.
        keyTips_.push_back({knopf && !knopf->KeyTip().empty() ? knopf->KeyTip() : WertText(++nummer), teil});
    };
    // Needs a selected tab; ZeigeKeyTips() checks that before it calls.
    for (const Ref<RibbonGroup>& gruppe : SelectedTab()->Groups) {
        if (gruppe->Stufe() == RibbonGroupStufe::Zugeklappt && !IsMinimized()) {
            nimm(&gruppe->Klappknopf()); // its commands aren't in sight
            continue;
        }
        // Waehle() casts its target to ButtonBase without asking, so nothing else may get in here.
        for (const Ref<UIElement>& teil : gruppe->Items)
            if (Als<ButtonBase>(teil.get()) && teil->Visibility() == UI::Visibility::Visible)
                nimm(teil);
    }
}

// Sets the stage and its tips together. Clearing the list ends every reference into it, so callers
// must copy what they still need.
void Ribbon::ZeigeKeyTips(Stufe stufe) {
    stufe_ = stufe;
    keyTips_.clear();
    if (stufe == Stufe::Reiter)
        NimmReiter();
    else if (stufe == Stufe::Befehle && SelectedTab())
        NimmBefehle();
    if (auto* ebene = GetTemplateChild<KeyTipEbene>(u"PART_KeyTips"))
        ebene->InvalidateVisual();
}

void Ribbon::VergissKeyTips() {
    if (stufe_ != Stufe::Keine)
        ZeigeKeyTips(Stufe::Keine);
}

void Ribbon::Waehle(const KeyTip& tipp) {
    // A reference of its own, which keeps the target alive when the list is cleared and while its
    // click runs.
    const Ref<UIElement> ziel = tipp.Ziel;
    if (stufe_ == Stufe::Reiter) {
        // In this stage NimmReiter() has filled the list, and its targets are all headers, so the
        // cast holds.
        static_cast<Reiterkopf&>(*ziel).OnToggle();
        // How narrow the groups of another tab are is known when they have been measured.
        if (auto* leiste = GetTemplateChild<Gruppenleiste>(u"PART_Gruppen");
            leiste && leiste->IstLayoutOffen())
            leiste->Measure({leiste->Kasten().Width, Unendlich});
        return ZeigeKeyTips(Stufe::Befehle);
    }
    // The tips go before the click, so the command finds the ribbon at rest. A disabled target
    // ends the tips too, but isn't clicked.
    ZeigeKeyTips(Stufe::Keine);
    if (ziel->IsEnabled())
        static_cast<ButtonBase&>(*ziel).OnClick();
}

void Ribbon::BeiTaste(Eingabe::KeyEventArgs& e) {
    SignalArgs::Bereich bereich;
    if (e.Key == Key::F1 && e.Modifikatoren == ModifierKeys::Control) {
        SetIsMinimized(!IsMinimized());
    } else if (stufe_ == Stufe::Keine) {
        // True for no modifier or Alt alone. Control+Alt keeps its other bit and fails, so such
        // shortcuts don't start the tips.
        const bool allein = (e.Modifikatoren | ModifierKeys::Alt) == ModifierKeys::Alt;
        if (!allein || (e.Key != Key::LeftAlt && e.Key != Key::RightAlt))
            return;
        ZeigeKeyTips(Stufe::Reiter);
    } else if (e.Key == Key::None) { // Alt was for the window manager
        // Returns without Handled, since the key wasn't meant for the ribbon.
        return VergissKeyTips();
    } else if (e.Key == Key::Escape) {
        // One step back: from the commands to the tabs, and from there to none.
        ZeigeKeyTips(stufe_ == Stufe::Befehle ? Stufe::Reiter : Stufe::Keine);
    } else {
        std::u16string taste = WertText(e.Key);
        // "D1" becomes "1", while the letter D has a length of 1 and stays.
        if (taste.size() == 2 && taste[0] == u'D')
            taste.erase(0, 1); // a digit
        // A key without a tip stays unhandled for others, and the tips remain.
        if (!WaehleMit(taste))
            return;
    }
    e.Handled = true;
}

bool Ribbon::WaehleMit(std::u16string_view taste) {
    const auto tipp = std::ranges::find_if(
        keyTips_, [&](const KeyTip& t) { return Gleich(t.Text, taste, GrossKlein::Egal); });
    if (tipp == keyTips_.end())
        return false;
    // Passes a copy, because Waehle() has the list cleared while it still works with its argument.
    Waehle(KeyTip(*tipp));
    return true;
}

/// Keys have no names for other letters, such as "Ü".
void Ribbon::BeiText(Eingabe::TextInputEventArgs& e) {
    const char16_t zeichen = char16_t(e.Zeichen);
    // Letters up to 0x7F have come through BeiTaste() already; taken here as well, one S could
    // choose a tab and then a command. The upper limit ensures that the cast above lost nothing.
    // No stage is asked for, since without tips the list is empty and nothing matches.
    if (e.Zeichen > 0x7F && e.Zeichen <= 0xFFFF && WaehleMit({&zeichen, 1}))
        e.Handled = true;
}

} // namespace Tervan::UI::Controls
