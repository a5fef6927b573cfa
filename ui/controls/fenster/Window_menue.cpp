/*
 * Fills the window menu only for as long as it is open. Opening builds a fresh list from the
 * window states, closing and the entries of SystemMenuItems(), gives it to the window's one menu
 * and opens that. When the menu closes, its Closed event puts SystemMenuItems() back as the
 * source.
 */
#include "ui/controls/fenster/Window.h"
#include "ui/controls/menues/ContextMenu.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

using Zustand = Hosts::WindowState;

namespace {

template <typename F>
Ref<MenuItem> Eintrag(Standardtext text, bool aktiv, F&& tue) {
    auto eintrag = Neu<MenuItem>();
    eintrag->SetHeader(Standardtexte::Text(text));
    eintrag->SetIsEnabled(aktiv);
    // The handler keeps its own copy of the action, since a click comes after this call has
    // returned.
    eintrag->AddHandler(MenuItem::ClickEvent, [tue](UIElement&, RoutedEventArgs&) { tue(); });
    return eintrag;
}

} // namespace

ObservableCollection& Window::SystemMenuItems() {
    if (!systemMenuItems_)
        systemMenuItems_ = Neu<ObservableCollection>();
    return *systemMenuItems_;
}

ContextMenu& Window::Systemmenue() {
    if (!fenstermenue_) {
        fenstermenue_ = Neu<ContextMenu>();
        fenstermenue_->SetPlacementTarget(this);
        fenstermenue_->Closed += {this, &Window::FenstermenueGeschlossen};
        // Called by hand once: a new menu has not closed yet and would otherwise start without its
        // source.
        FenstermenueGeschlossen(*fenstermenue_);
    }
    return *fenstermenue_;
}

void Window::FenstermenueGeschlossen(ContextMenu& menue) { menue.SetItemsSource(&SystemMenuItems()); }

bool Window::OeffneFenstermenue() {
    // The entries belong to the menu, and that to the window.
    auto eintraege = Neu<ObservableCollection>();
    auto biete = [&](Standardtext text, Zustand zustand, bool aktiv) {
        // The inner lambda copies zustand, as it runs when the arguments of biete are long gone.
        eintraege->Add(Eintrag(text, aktiv, [this, zustand] { SetWindowState(zustand); }));
    };
    biete(Standardtext::Wiederherstellen, Zustand::Normal, WindowState() != Zustand::Normal);
    biete(Standardtext::Minimieren, Zustand::Minimized, WindowState() != Zustand::Minimized);
    // Offered from Normal only: a minimized or full-screen window must be restored first.
    biete(Standardtext::Maximieren, Zustand::Maximized, WindowState() == Zustand::Normal);
    eintraege->Add(Neu<Separator>());
    eintraege->Add(Eintrag(Standardtext::Schliessen, true, [this] { Close(); }));
    if (SystemMenuItems().Count() > 0)
        eintraege->Add(Neu<Separator>());
    for (const Ref<Objekt>& eintrag : SystemMenuItems())
        eintraege->Add(eintrag);

    ContextMenu& menue = Systemmenue();
    menue.SetItemsSource(eintraege);
    menue.SetIsOpen(true);
    return menue.IsOpen();
}

} // namespace Tervan::UI::Controls
