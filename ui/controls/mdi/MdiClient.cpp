/*
 * Keeps the child windows of one client and shows them over one another or as tabs. MdiChildren
 * holds them in the order of tabs and menu, reihenfolge_ from back to front, and aktives_ is the
 * one in front. Presses, focus, tabs, keys and the menu lead to ActivateMdiChild, which reorders
 * and calls WechsleZu; that tells both windows, has Zeige renew what is seen, and moves the
 * keyboard if needed. Adding and removing change the collection first and then go through
 * Eingehaengt or Ausgehaengt. Handlers can switch windows in between, so aktives_ is compared
 * again after them.
 */
#include "ui/controls/mdi/MdiClient.h"

#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/reiter/TabStrip.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/TeileCollection.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Fenster = Ref<MdiChildWindow>;

// The windows ---------------------------------------------------------------------------------------------

int32_t MdiChildCollection::IndexOf(const MdiChildWindow* fenster) const {
    // Null is never in the list, since Insert refuses it, so it gives -1; FuelleReiter uses that
    // to select no tab.
    const auto ort = std::find(fenster_.begin(), fenster_.end(), fenster);
    return ort == fenster_.end() ? -1 : int32_t(ort - fenster_.begin());
}

void MdiChildCollection::Insert(int32_t index, const Fenster& item) {
    if (!item)
        throw ArgumentNullException(u"item");
    // Also refuses a window that is already in this very collection, so none is in it twice. The
    // checks come before the change, so a refusal leaves the list as it was.
    if (item->Client())
        throw InvalidOperationException(u"Das Fenster gehört schon zu einem MdiClient.");
    if (index < 0 || index > Count())
        throw ArgumentOutOfRangeException(u"index");
    fenster_.insert(fenster_.begin() + index, item);
    besitzer_.Eingehaengt(*item);
}

bool MdiChildCollection::Remove(const MdiChildWindow* item) {
    const int32_t index = IndexOf(item);
    if (index < 0)
        return false;
    // Holds the window past erase, as Ausgehaengt still works with it. The list is changed first
    // because Ausgehaengt has tabs and menu filled from it.
    const Fenster weg = fenster_[size_t(index)];
    fenster_.erase(fenster_.begin() + index);
    besitzer_.Ausgehaengt(*weg);
    return true;
}

void MdiChildCollection::Clear() {
    for (const Fenster& weg : std::exchange(fenster_, {}))
        besitzer_.Ausgehaengt(*weg);
}

void MdiClient::Eingehaengt(MdiChildWindow& fenster) {
    constexpr int stufen = 8;
    constexpr double stufe = 24;
    fenster.client_ = Schwach<Objekt>(this);
    // Only a window with neither place set joins the cascade: 0, 24, 48 and so on up to 168, then
    // 0 again.
    if (std::isnan(fenster.Left()) && std::isnan(fenster.Top())) {
        const double stelle = kaskade_++ % stufen * stufe;
        fenster.SetLeft(stelle);
        fenster.SetTop(stelle);
    }
    reihenfolge_.push_back(&fenster);
    WechsleZu(&fenster);
}

void MdiClient::Ausgehaengt(MdiChildWindow& fenster) {
    SignalArgs::Bereich bereich;
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const UIElement* element = eingabe ? eingabe->FokusElement() : nullptr;
    // A small one shows nobody who could have it, and would leave it to its neighbour.
    const bool fokus = fenster.Enthaelt(element) || (eingabe && !element && aktives_ == &fenster);
    // Has to go before WechsleZu, or the closing window would still be the last one and be chosen
    // again.
    std::erase(reihenfolge_, &fenster);
    fenster.client_ = nullptr;
    if (aktives_ == &fenster)
        WechsleZu(reihenfolge_.empty() ? nullptr : reihenfolge_.back());
    else
        Zeige();
    fenster.SetAlsReiter(false);
    // GehWeiter moves the focus, and handlers may then bring another window to the front; a place
    // for the focus is sought in here only if this one is still active.
    const Fenster vorderes = aktives_;
    if (fokus && vorderes && !vorderes->GehWeiter() && aktives_ == vorderes) // that may close it, too
        eingabe->SucheFokus(*vorderes);
}

/// Where nothing takes it, as in a picture, nobody has it: what is nearest would bring its own window to the
/// front again.
void MdiClient::GibTastatur(MdiChildWindow& fenster) {
    if (fenster.GehWeiter())
        return;
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(fenster))
        eingabe->SucheFokus(fenster, false);
}

void MdiClient::Betritt(const Fenster& fenster) {
    // The content of a minimized window is hidden and could not take the keyboard, so it is
    // restored first.
    if (fenster->WindowState() == Hosts::WindowState::Minimized)
        fenster->SetWindowState(Hosts::WindowState::Normal);
    ActivateMdiChild(fenster);
    GibTastatur(*fenster);
}

/// One types into the window in front.
void MdiClient::BeimFokus(RoutedEventArgs& e) {
    // Climbs to the window that belongs to this client. With an MdiClient inside a child window,
    // the inner windows are passed over here, as their Client is another one.
    if (auto* fenster = Als<MdiChildWindow>(Aufstieg(e.Source, [&](Visual& v) {
            const auto* kind = Als<MdiChildWindow>(&v);
            return kind && kind->Client() == this;
        }))) {
        if (!Als<MenuItem>(e.Source)) // which gives it back
            fenster->letzter_ = Schwach(Als<UIElement>(e.Source));
        ActivateMdiChild(fenster);
    }
}

void MdiClient::ActivateMdiChild(const Fenster& fenster) {
    // Null is allowed and leaves no window active.
    if (fenster && fenster->Client() != this)
        throw ArgumentException(u"Das Fenster gehört nicht zu diesem MdiClient.", u"fenster");
    if (fenster == aktives_)
        return;
    // Moves the window to the end and keeps the others in order: from A B C D, activating B gives
    // A C D B.
    if (const auto ort = std::find(reihenfolge_.begin(), reihenfolge_.end(), fenster);
        ort != reihenfolge_.end())
        std::rotate(ort, ort + 1, reihenfolge_.end());
    WechsleZu(fenster);
}

void MdiClient::WechsleZu(Fenster fenster) {
    SignalArgs::Bereich bereich;
    // aktives_ changes before anybody is told, so a handler that activates a further window runs a
    // whole switch inside of this one. The checks below notice that and leave the rest to the
    // inner call.
    const Fenster alt = std::exchange(aktives_, fenster);
    if (alt)
        alt->MeldeAktiv(false);
    if (fenster && aktives_ == fenster)
        fenster->MeldeAktiv(true);
    if (aktives_ != fenster)
        return; // a handler has chosen another one
    Zeige();
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // If keys would still go to a window now behind, the front one takes them; focus outside of
    // the child windows is left where it is.
    const UIElement* ziel = eingabe ? &eingabe->Tastenziel() : nullptr;
    const auto anderes = [&](const Fenster& f) { return f != fenster && f->Enthaelt(ziel); };
    if (fenster && std::ranges::any_of(reihenfolge_, anderes))
        GibTastatur(*fenster); // or one would type into what it covers
    MdiChildActivate(*this);
}

// What is seen ----------------------------------------------------------------------------------------------

/// Windows over one another, the small ones at the bottom.
class MdiClient::Flaeche final : public Layout::Panel {
    TERVAN_KLASSE(Flaeche, Panel, u"Tervan.UI.Controls")

public:
    std::vector<Fenster> Reihe; // for the small ones, in which their places don't change

protected:
    // Asks for room up to the outermost right and lower edges of the free windows: one at (50, 40)
    // of 320 x 220 needs 370 x 260. Outside the tab view, maximized and minimized ones add
    // nothing. The result is capped at verfuegbar.
    Size MeasureOverride(Size verfuegbar) override {
        Size ganz;
        for (MdiChildWindow& fenster : Kinder<MdiChildWindow>()) {
            const Rect platz = fenster.RestoreBounds();
            fenster.Measure(fenster.StehtFrei() ? Size{platz.Width, platz.Height} : verfuegbar);
            if (fenster.AlsReiter())
                ganz = fenster.DesiredSize();
            else if (fenster.StehtFrei())
                ganz = {std::max(ganz.Width, platz.X + platz.Width),
                        std::max(ganz.Height, platz.Y + platz.Height)};
        }
        return {std::min(ganz.Width, verfuegbar.Width), std::min(ganz.Height, verfuegbar.Height)};
    }
    Size ArrangeOverride(Size endgueltig) override {
        constexpr double breite = 160, hoehe = 30;
        const int spalten = std::max(1, int(endgueltig.Width / breite));
        int kleine = 0;
        for (const Fenster& fenster : std::vector(Reihe)) { // a title may say how big its window is
            // Reihe holds all windows of the client, but in the tab view only the active one is a
            // child of this panel.
            if (fenster->VisualParent() != this)
                continue;
            if (fenster->StehtFrei())
                fenster->Arrange(fenster->RestoreBounds());
            else if (fenster->AlsReiter() || fenster->WindowState() == Hosts::WindowState::Maximized)
                fenster->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
            else {
                // Fills rows from the lower left upwards. In 500 x 400 there are 3 columns: the
                // first small window stands at (0, 370), the third at (320, 370), the fourth at
                // (0, 340).
                fenster->Arrange({kleine % spalten * breite,
                                  endgueltig.Height - (kleine / spalten + 1) * hoehe, breite, hoehe});
                kleine++;
            }
        }
        return endgueltig;
    }
};

TERVAN_DEFINIERE(MdiClient, DarstellungProperty, .Changed = &MdiClient::Zeige,
                 .Validate = IstMitglied<MdiDarstellung>);

void MdiClient::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    KeyDownEvent.RegisterClassHandler(Klasse(), &MdiClient::BeiTaste);
    GotFocusEvent.RegisterClassHandler(Klasse(), &MdiClient::BeimFokus, true);
}

MdiClient::MdiClient() : reiter_(Neu<TabStrip>()), flaeche_(Neu<Flaeche>()) {}

MdiClient::~MdiClient() = default;

void MdiClient::Aufbau() {
    Control::Aufbau();
    SetClipToBounds(true);
    Abonniere(BackgroundProperty, Rueckruf<>(this, &MdiClient::InvalidateMeasure));
    Layout::DockPanel::SetDock(*reiter_, Layout::Dock::Top);
    auto wurzel = Neu<Layout::DockPanel>();
    wurzel->FuegeHinzu(reiter_);
    wurzel->FuegeHinzu(flaeche_);
    AddVisualChild(wurzel);
    reiter_->AddHandler(Selector::SelectionChangedEvent, {this, &MdiClient::ReiterGewaehlt});
    reiter_->TabCloseRequested += {this, &MdiClient::ReiterSchliesst};
    Zeige();
}

Size MdiClient::MeasureOverride(Size verfuegbar) {
    const Ref<Media::Brush> eigener = Background();
    flaeche_->SetBackground(eigener ? eigener : Themes::Suche(*this, DockFarben::Leiste));
    if (Window* fenster = Window::FensterVon(*this)) {
        const Rueckruf<Window&, CancelEventArgs&> frage(this, &MdiClient::FensterSchliesst);
        // Measuring happens again and again; taking the handler off first keeps it on only once. A
        // client that has moved subscribes to its new window here, and FensterSchliesst ignores
        // the old one.
        fenster->Closing -= frage;
        fenster->Closing += frage;
    }
    return Control::MeasureOverride(verfuegbar);
}

/// Those in here close with it, so they are asked, too.
void MdiClient::FensterSchliesst(Window& fenster, CancelEventArgs& e) {
    if (Window::FensterVon(*this) != &fenster) // it has moved since
        return;
    // Only asks, nothing is closed here. After the first refusal, or if e.Cancel was set already,
    // no further window is asked.
    for (const Fenster& kind : MdiChildren.Stand())
        e.Cancel = e.Cancel || kind->FrageSchliessen();
}

void MdiClient::Zeige() {
    const bool alsReiter = Darstellung() == MdiDarstellung::Reiter;
    Automation().SetRolle(alsReiter ? Automation::AutomationRolle::Registerliste
                                    : Automation::AutomationRolle::Gruppe);
    for (const Fenster& fenster : reihenfolge_)
        fenster->SetAlsReiter(alsReiter);
    // In the order of the collection, not of reihenfolge_, so a minimized window keeps its place
    // when another comes to the front.
    flaeche_->Reihe = MdiChildren.Stand();
    // Who has the focus in a window keeps it when that comes to the front.
    Layout::StelleIn(*flaeche_, !alsReiter ? reihenfolge_
                                : aktives_ ? std::vector<Fenster>{aktives_}
                                           : std::vector<Fenster>());
    reiter_->SetVisibility(Themes::WennSichtbar(alsReiter && MdiChildren.Count() > 0));
    FuelleReiter();
    FuelleFenstermenue();
}

void MdiClient::FuelleReiter() {
    // baut_ is set meanwhile, so selections that come from the rebuild don't activate a window in
    // ReiterGewaehlt. Tabs are reused: with 3 tabs and 2 windows the last one goes and the others
    // get their titles anew, so tab i stands for window i.
    Solange(baut_, [&] {
        ItemCollection& reiter = reiter_->Items();
        while (reiter.Count() > MdiChildren.Count())
            reiter.RemoveAt(reiter.Count() - 1);
        for (int32_t i = 0; i < MdiChildren.Count(); i++) {
            if (i == reiter.Count())
                reiter.Add(Neu<TabStripItem>());
            auto& tab = static_cast<TabStripItem&>(*reiter.Item(i));
            tab.SetContent(MdiChildren[i].Title());
            tab.SetIsClosable(MdiChildren[i].ControlBox());
        }
        reiter_->SetSelectedIndex(MdiChildren.IndexOf(aktives_.get()));
    });
}

void MdiClient::ReiterGewaehlt(UIElement&, RoutedEventArgs&) {
    if (const int32_t index = reiter_->SelectedIndex(); !baut_ && index >= 0 && index < MdiChildren.Count())
        ActivateMdiChild(&MdiChildren[index]);
}

void MdiClient::ReiterSchliesst(TabStrip&, const TabCloseRequestedEventArgs& e) {
    // The Ref holds the window through Close, which takes it out of the collection.
    if (const int32_t index = reiter_->Items().IndexOf(e.Item); index >= 0 && index < MdiChildren.Count())
        Ref(&MdiChildren[index])->Close();
}

// The list in the menu ---------------------------------------------------------------------------------

void MdiClient::SetWindowListMenuItem(Ref<MenuItem> eintrag) {
    // The old entries have to leave the old menu before menue_ points to the new one.
    LeereFenstermenue();
    menue_ = std::move(eintrag);
    FuelleFenstermenue();
}

// Removes just the entries this client has added. Without a menu there are none, since
// FuelleFenstermenue returns early then, so menue_ is not touched.
void MdiClient::LeereFenstermenue() {
    for (const auto& eintrag : std::exchange(menueeintraege_, {}))
        menue_->Items().Remove(eintrag);
}

void MdiClient::FuelleFenstermenue() {
    constexpr int32_t hoechstens = 9;
    if (!menue_)
        return;
    LeereFenstermenue();
    auto fuege = [&](const Ref<Objekt>& eintrag) {
        menue_->Items().Add(eintrag);
        menueeintraege_.push_back(eintrag);
    };
    if (MdiChildren.Count() > 0)
        fuege(Neu<Separator>());
    for (int32_t i = 0; i < std::min(MdiChildren.Count(), hoechstens); i++) {
        MdiChildWindow& fenster = MdiChildren[i];
        auto eintrag = Neu<MenuItem>();
        // The underscore makes the digit the key of the entry; with at most 9 windows it stays a
        // single digit.
        eintrag->SetHeader(Verbinde(u"_", i + 1, u" ", Dienste::NativesMenue::Woertlich(fenster.Title())));
        eintrag->SetIsCheckable(true);
        eintrag->SetIsChecked(aktives_ == &fenster);
        // Holds the window weakly, so an entry keeps no closed window alive; one that is gone or
        // has left its client is ignored.
        eintrag->AddHandler(MenuItem::ClickEvent,
                            [ziel = Schwach<MdiChildWindow>(&fenster)](UIElement&, RoutedEventArgs&) {
                                const Fenster fenster = ziel.Hole();
                                auto* client = fenster ? fenster->Client() : nullptr;
                                if (!client)
                                    return;
                                client->Betritt(fenster);
                                client->FuelleFenstermenue(); // the click has turned the check round
                            });
        fuege(eintrag);
    }
}

// Keys -------------------------------------------------------------------------------------------------

void MdiClient::BeiTaste(Eingabe::KeyEventArgs& e) {
    const bool zurueck = Hat(e.Modifikatoren, ModifierKeys::Shift);
    if (!aktives_ || !Hat(e.Modifikatoren, ModifierKeys::Control))
        return;
    if (e.Key == Key::F4 && !zurueck) {
        e.Handled = true;
        // Needs a reference of its own: Close changes aktives_ while it still works on the window.
        Fenster(aktives_)->Close();
    } else if (const int32_t anzahl = MdiChildren.Count();
               (e.Key == Key::Tab || e.Key == Key::F6) && anzahl > 1) {
        e.Handled = true;
        const int32_t hier = MdiChildren.IndexOf(aktives_.get());
        // Goes in the order of the tabs, not of last use. Adding anzahl - 1 is one step back
        // without going below zero: with 3 windows, back from 0 gives (0 + 2) % 3 = 2, and forward
        // from 2 gives 0.
        Betritt(&MdiChildren[(hier + (zurueck ? anzahl - 1 : 1)) % anzahl]);
    }
}

} // namespace Tervan::UI::Controls
