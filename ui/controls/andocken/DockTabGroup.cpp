/*
 * Keeps a group of docked contents, their tabs and the one on display in step. A change of the
 * contents runs through Geaendert, which mends the selection, and Synchronisiere, which makes
 * koepfe_ match Contents index for index. Both that and a change of SelectedContent end in
 * Gewaehlt, which marks the tabs, shows the content and fills the title bar. User input goes
 * through Betritt or Aktiviere where the manager has to learn of it too. Template parts may be
 * absent, so each is looked up and tested before use.
 */
#include "ui/controls/andocken/DockTabGroup.h"

#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/andocken/DockTabStrip.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/menues/MenuFlyout.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Automation::Peers {

// Presents the group as a list of tabs of which one is selected. It keeps no state and reads the
// group's tabs and contents on each request.
class DockTabGroupAutomationPeer final
    : public PeerFuer<Controls::DockTabGroup, Provider::ISelectionProvider> {
    TERVAN_KLASSE(DockTabGroupAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    std::u16string GetName() const override {
        const std::u16string name = PeerFuer::GetName();
        // A name set on the group wins; the selected content's title only fills in for an empty
        // one.
        const auto* gewaehlter = Element().SelectedContent();
        return name.empty() && gewaehlter ? gewaehlter->Title() : name;
    }
    bool CanSelectMultiple() const override { return false; }
    // Matches Geaendert, which picks another content when the selected one leaves, as long as
    // there is one.
    bool IsSelectionRequired() const override { return Element().Contents.Count() > 0; }
    std::vector<UIElement*> GetSelection() const override {
        std::vector<UIElement*> gewaehlte;
        for (const auto& kopf : Element().Koepfe())
            if (kopf->IsSelected())
                gewaehlte.push_back(kopf.get());
        return gewaehlte;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Themes::WennSichtbar;

TERVAN_DEFINIERE(DockTabGroup, IsDocumentGroupProperty, .Changed = &DockTabGroup::ArtGeaendert);
TERVAN_DEFINIERE(DockTabGroup, IsActiveProperty, .Changed = &DockTabGroup::MeldeWahl);
TERVAN_DEFINIERE(DockTabGroup, IsFloatingProperty);
TERVAN_DEFINIERE(DockTabGroup, IsInNativeWindowProperty);
// Setting the property is enough to refresh tabs, title and content; callers need not call
// Gewaehlt themselves.
TERVAN_DEFINIERE(DockTabGroup, SelectedContentProperty, .Changed = &DockTabGroup::Gewaehlt);

void DockTabGroup::RichteKlasseEin() {
    // Focus belongs to the tabs and the content. The group's key handler still sees their keys as
    // these bubble up.
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &DockTabGroup::Taste);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DockTabGroup::Gedrueckt);
}

void DockTabGroup::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerliste);
    // Works without a template: the tabs are made and an empty tool group is hidden before there
    // is a strip to put them in.
    Synchronisiere();
}

Ref<Automation::Peers::AutomationPeer> DockTabGroup::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DockTabGroupAutomationPeer>(*this);
}

void DockTabGroup::OnApplyTemplate() {
    auto klick = [this](std::u16string_view name, auto methode) {
        if (auto* knopf = GetTemplateChild<ButtonBase>(name))
            knopf->AddHandler(ButtonBase::ClickEvent, {this, methode});
    };
    klick(u"PART_TitelSchliessen", &DockTabGroup::TitelSchliessen);
    klick(u"PART_TitelAnheften", &DockTabGroup::PinGeklickt);
    klick(u"PART_Ueberlauf", &DockTabGroup::UeberlaufGeklickt);
    // What stays leaves the last template.
    if (reiter_)
        reiter_->Children.Clear();
    // The content still sits in the old template's border. ZeigeInhalt takes nothing that has a
    // parent, so without this step the new place would stay empty.
    const auto* gewaehlter = SelectedContent();
    if (auto* platz = gewaehlter ? Als<Border>(gewaehlter->VisualParent()) : nullptr)
        platz->SetChild(nullptr);
    reiter_ = GetTemplateChild<DockTabStrip>(u"PART_Reiter");
    if (reiter_)
        reiter_->UeberlaufGeaendert = {this, &DockTabGroup::ZeigeUeberlauf};
    // The new strip gets the existing tabs here, since koepfe_ outlives the template.
    Synchronisiere();
}

FrameworkElement* DockTabGroup::Reiterleiste() const {
    return GetTemplateChild<FrameworkElement>(u"PART_Reiterleiste");
}

// Contents --------------------------------------------------------------------------------

void DockTabGroup::Geaendert(DockContent* hinzu, DockContent* entfernt, int32_t index) {
    // Contents has already changed at this point. If the selected one of three was removed at
    // index 2, the index is clamped to 1, the new last; if it was at 0, its successor now stands
    // there and is chosen.
    const int32_t anzahl = Contents.Count();
    if (auto* gewaehlter = SelectedContent(); gewaehlter && !Contents.Contains(gewaehlter))
        SetSelectedContent(anzahl ? &Contents[Begrenze(index, 0, anzahl - 1)] : nullptr);
    // Only a group without a selection picks what is added; otherwise the user's choice stays.
    if (hinzu && !SelectedContent())
        SetSelectedContent(hinzu);
    Synchronisiere();
    // The manager hears of it last, when selection and tabs already fit the remaining contents.
    if (auto* manager = entfernt ? DockManager::Von(*this) : nullptr)
        manager->Entfernt(*entfernt, *this);
}

/// Tabs whose content stays are kept, with focus and all.
void DockTabGroup::Synchronisiere() {
    // Keyed by content, so each tab is found without searching the whole list again.
    std::unordered_map<const DockContent*, Ref<DockTabHeader>> alte; // there may be a thousand
    for (const auto& kopf : std::exchange(koepfe_, {}))
        alte.emplace(&kopf->Item(), kopf);
    for (const auto& inhalt : Contents.Stand()) {
        // Taking the entry out of the map means that what is left in it afterwards are the tabs of
        // contents that have gone.
        const auto alter = alte.extract(inhalt.get());
        koepfe_.push_back(alter ? alter.mapped() : Neu<DockTabHeader>(*this, *inhalt));
        if (!alter)
            koepfe_.back()->Aktualisiere();
    }
    if (reiter_) {
        auto& kinder = reiter_->Children;
        // These go first, so that the loop below only has to insert and move.
        for (const auto& [inhalt, kopf] : alte)
            if (const int32_t ort = kinder.IndexOf(kopf.get()); ort >= 0)
                kinder.RemoveAt(size_t(ort));
        // After each round the strip's children up to i are those of koepfe_. From A B C to C A B,
        // the first round moves C from 2 to 0, and A and B then already stand right.
        for (size_t i = 0; i < koepfe_.size(); i++) {
            if (i < size_t(kinder.Count()) && &kinder[i] == koepfe_[i].get())
                continue;
            const int32_t jetzt = kinder.IndexOf(koepfe_[i].get());
            if (jetzt < 0)
                reiter_->FuegeEin(i, koepfe_[i]);
            else if (size_t(jetzt) != i)
                reiter_->MoveVisualChild(size_t(jetzt), i);
        }
        reiter_->InvalidateMeasure();
    }
    // A document group shows its strip even when empty; a tool group needs at least two contents
    // for it.
    if (auto* leiste = Reiterleiste())
        leiste->SetVisibility(WennSichtbar(IsDocumentGroup() || Contents.Count() > 1));
    // An empty document group keeps its place in the layout, while an empty tool group disappears.
    const auto sichtbar = WennSichtbar(IsDocumentGroup() || Contents.Count() > 0);
    if (Visibility() != sichtbar)
        SetVisibility(sichtbar);
    // Needed even if the selection has just been set above: that call still saw the old tabs, and
    // new ones have no mark yet.
    Gewaehlt();
}

// Existing tabs are refreshed here because Synchronisiere does so only for those it creates.
void DockTabGroup::ArtGeaendert() {
    for (const auto& kopf : koepfe_)
        kopf->Aktualisiere();
    Synchronisiere();
}

void DockTabGroup::TitelGeaendert(DockContent& inhalt) {
    for (const auto& kopf : koepfe_)
        if (&kopf->Item() == &inhalt)
            kopf->Aktualisiere();
    // The selected title also stands in the title bar and in the names of its buttons, which
    // Gewaehlt writes.
    if (SelectedContent() == &inhalt)
        Gewaehlt();
}

// Only changes order and selection; the keyboard stays where it is. Contents of other groups are
// ignored.
void DockTabGroup::NachVorn(DockContent& inhalt) {
    const int32_t index = Contents.IndexOf(&inhalt);
    if (index < 0)
        return;
    Contents.Move(index, 0);
    SetSelectedContent(&inhalt);
}

void DockTabGroup::Aktiviere(DockContent& inhalt) {
    SignalArgs::Bereich bereich;
    SetSelectedContent(&inhalt);
    auto* manager = DockManager::Von(*this);
    // Content that isn't the manager's is merely selected here, and what is already active is not
    // set again.
    if (manager && manager->Gehoert(inhalt) && manager->ActiveContent() != &inhalt)
        manager->SetActiveContent(&inhalt);
}

void DockTabGroup::Betritt(DockContent& inhalt) {
    // The order matters: selecting puts the content into the tree, and only there can it take the
    // keyboard.
    Aktiviere(inhalt);
    inhalt.NimmTastatur();
}

// The selected one --------------------------------------------------------------------------

void DockTabGroup::Gewaehlt() {
    // The reference keeps the content alive through the calls below, even if one of them takes it
    // out of the group.
    const Ref<DockContent> gewaehlter = SelectedContent();
    for (const auto& kopf : koepfe_) {
        const bool gewaehlt = &kopf->Item() == gewaehlter.get();
        kopf->SetIsSelected(gewaehlt);
        kopf->SetIsTabStop(gewaehlt); // arrows lead to the others
    }
    ZeigeInhalt();
    const std::u16string titel = gewaehlter ? gewaehlter->Title() : u"";
    if (auto* text = GetTemplateChild<TextBlock>(u"PART_Titel"))
        text->SetText(titel);
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_TitelSchliessen")) {
        // Hidden for content that can't be closed, and when nothing is selected.
        knopf->SetVisibility(WennSichtbar(gewaehlter && gewaehlter->CanClose()));
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltSchliessen, titel));
    }
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_TitelAnheften"))
        DockFarben::Benenne(*knopf, DockFarben::Name(Standardtext::InhaltAusblenden, titel));
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_Ueberlauf"))
        DockFarben::Benenne(*knopf, Standardtexte::Text(Standardtext::AlleReiter));
    if (reiter_)
        reiter_->InvalidateArrange(); // whoever works on something sees its name
    MeldeWahl();
}

void DockTabGroup::ZeigeInhalt() {
    auto* platz = GetTemplateChild<Border>(u"PART_Inhalt");
    auto* gewaehlter = SelectedContent();
    if (!platz || platz->Child() == gewaehlter)
        return;
    // Has to be asked before the old content is taken out, since the place no longer contains the
    // focus afterwards.
    const bool fokus = DockManager::HatFokus(*platz);
    platz->SetChild(nullptr);
    // Content that still has a parent elsewhere is not pulled out of it; the place stays empty
    // until a later call finds it free.
    if (!gewaehlter || gewaehlter->VisualParent())
        return;
    platz->SetChild(gewaehlter);
    if (fokus) // otherwise the keys would go nowhere
        gewaehlter->NimmTastatur();
}

// What the user does ----------------------------------------------------------------------

void DockTabGroup::TitelSchliessen(UIElement&, RoutedEventArgs&) {
    if (auto* gewaehlter = SelectedContent())
        gewaehlter->Close();
}

void DockTabGroup::PinGeklickt(UIElement&, RoutedEventArgs&) {
    // Hands over the whole group, not just the selected content.
    if (auto* manager = DockManager::Von(*this))
        manager->AutoHide(this);
}

/// The button opens the menu right after this.
void DockTabGroup::UeberlaufGeklickt(UIElement& knopf, RoutedEventArgs&) {
    // Built anew for each click, so entries have the present titles and order.
    auto menue = Neu<MenuFlyout>();
    menue->SetPlacement(FlyoutPlacementMode::Bottom);
    for (const auto& inhalt : Contents.Stand()) {
        auto eintrag = Neu<MenuFlyoutItem>();
        eintrag->SetText(inhalt->Title().empty() ? u"(ohne Titel)"
                                                 : Dienste::NativesMenue::Woertlich(inhalt->Title()));
        // The menu can outlive the group or a content, hence the weak references and the test when
        // an entry is chosen. A strong one to the group would also close a ring through its own
        // button and menu.
        eintrag->AddHandler(MenuItem::ClickEvent,
                            [gruppe = Schwach<DockTabGroup>(this),
                             inhalt = Schwach<DockContent>(inhalt)](UIElement&, RoutedEventArgs&) {
                                const auto g = gruppe.Hole();
                                const auto i = inhalt.Hole();
                                if (!g || !i)
                                    return;
                                // From A B C D, choosing D gives D A B C; then D gets the
                                // keyboard.
                                g->NachVorn(*i);
                                g->Betritt(*i);
                            });
        menue->Items().Add(eintrag);
    }
    // The cast needs a template whose PART_Ueberlauf is a Button.
    static_cast<Button&>(knopf).SetFlyout(menue);
}

void DockTabGroup::ZeigeUeberlauf(bool ueberlauf) {
    // Hidden instead of collapsed: the button keeps its room, so showing it doesn't narrow the
    // strip and change the very overflow it reports.
    if (auto* knopf = GetTemplateChild<UIElement>(u"PART_Ueberlauf"))
        knopf->SetVisibility(WennSichtbar(ueberlauf, UI::Visibility::Hidden));
}

/// The title bar is a handle.
void DockTabGroup::Gedrueckt(Eingabe::PointerEventArgs& e) {
    const Ref<DockContent> gewaehlter = SelectedContent();
    auto* leiste = GetTemplateChild<UIElement>(u"PART_Titelleiste");
    auto* schliessen = GetTemplateChild<UIElement>(u"PART_TitelSchliessen");
    // A press on the close button must stay a click, so it neither activates the content nor
    // starts a drag.
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !gewaehlter || !leiste ||
        !leiste->Enthaelt(e.Source) || (schliessen && schliessen->Enthaelt(e.Source)))
        return;
    e.Handled = true;
    // The content is active and has the keyboard before the manager starts to drag it.
    Betritt(*gewaehlter);
    if (auto* manager = DockManager::Von(*this))
        manager->BeginneZiehen(*gewaehlter, e);
}

void DockTabGroup::Taste(Eingabe::KeyEventArgs& e) {
    const bool umschalt = e.Modifikatoren == (ModifierKeys::Control | ModifierKeys::Shift);
    // Keys on a tab come first. What no branch takes stays unhandled and goes on outward, such as
    // Control+F4 in a tool group or Control+Tab with a single content.
    if (TasteAmReiter(e)) {
        e.Handled = true;
    } else if (e.Key == Key::F4 && e.Modifikatoren == ModifierKeys::Control && IsDocumentGroup()) {
        if (const Ref<DockContent> gewaehlter = SelectedContent()) {
            e.Handled = true;
            gewaehlter->Close();
        }
    } else if (e.Key == Key::Tab && (umschalt || e.Modifikatoren == ModifierKeys::Control) &&
               Contents.Count() > 1) {
        e.Handled = true;
        Blaettere(umschalt);
    }
}

// Needs at least one content, which Taste ensures. With three, backwards from 0 gives (0 + 2) % 3
// = 2, and forwards from 2 gives 0. If nothing is selected, it counts from the first.
void DockTabGroup::Blaettere(bool rueckwaerts) {
    const int32_t anzahl = Contents.Count(), jetzt = std::max(0, Contents.IndexOf(SelectedContent()));
    SetSelectedContent(&Contents[(jetzt + (rueckwaerts ? anzahl - 1 : 1)) % anzahl]);
}

bool DockTabGroup::TasteAmReiter(Eingabe::KeyEventArgs& e) {
    const int32_t anzahl = int32_t(koepfe_.size());
    const auto kopf = std::find(koepfe_.begin(), koepfe_.end(), Als<DockTabHeader>(e.Source));
    // The cast gives null for a source that is no tab, and null is not in the list. Past this test
    // there is at least one tab, so the remainders below are defined.
    if (kopf == koepfe_.end() || e.Modifikatoren != ModifierKeys::None)
        return false;
    int32_t ziel = int32_t(kopf - koepfe_.begin());
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Home:
        ziel = 0;
        break;
    case Key::End:
        ziel = anzahl - 1;
        break;
    case Key::Left:
        // Adding the count first keeps the value from going negative: of four tabs, Left on the
        // first leads to 3.
        ziel = (ziel + anzahl - 1) % anzahl;
        break;
    case Key::Right:
        ziel = (ziel + 1) % anzahl;
        break;
    default:
        return false;
    }
    // Held by reference because selecting may rebuild koepfe_ before the focus is set.
    const Ref<DockTabHeader> neuer = koepfe_[size_t(ziel)];
    neuer->SetVisibility(UI::Visibility::Visible); // it will have room
    neuer->Waehle();
    // Comes after the tab was made visible, as a hidden one can't take the focus.
    neuer->Focus();
    return true;
}

} // namespace Tervan::UI::Controls
