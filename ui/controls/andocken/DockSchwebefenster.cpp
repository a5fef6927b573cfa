/*
 * Gives a floating part of the layout a window of its own and keeps both in step: moves and size
 * changes are written back to inhalt_ as its floating bounds. The window ends in one of two ways.
 * Entlasse lets go of the content and then closes; a close from outside first closes the contents,
 * and OnClosed hands what is left to the manager. A null inhalt_ means that the content has been
 * let go, and the handlers test for it.
 */
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockFloatingWindow.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/layout/Grid.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

void DockSchwebefenster::Aufbau() {
    Window::Aufbau();
    // Without content it stays a plain window, and rahmen_, ziele_ and andocken_ remain null.
    if (!inhalt_)
        return;
    rahmen_ = Neu<Border>();
    rahmen_->SetChild(inhalt_);
    ziele_ = Neu<DockZielEbene>(inhalt_.get());
    auto lagen = Neu<Layout::Grid>();
    lagen->FuegeHinzu(rahmen_);
    // Added after the frame, so that it lies above the content.
    lagen->FuegeHinzu(ziele_);
    SetContent(lagen);
    LocationChanged += {this, &DockSchwebefenster::LageGeaendert};
    Abonniere(WidthProperty, Rueckruf<>(this, &DockSchwebefenster::Uebernimm));
    Abonniere(HeightProperty, Rueckruf<>(this, &DockSchwebefenster::Uebernimm));
    andocken_ = Neu<MenuItem>();
    andocken_->AddHandler(MenuItem::ClickEvent, {this, &DockSchwebefenster::DockeAn});
    SystemMenuItems().Add(andocken_);
}

void DockSchwebefenster::Aktualisiere(const std::u16string& titel) {
    SetTitle(titel);
    andocken_->SetHeader(
        Dienste::NativesMenue::Woertlich(DockFarben::Name(Standardtext::InhaltAndocken, titel)));
}

void DockSchwebefenster::ZeichneZieleNeu() {
    if (ziele_)
        ziele_->InvalidateVisual();
}

void DockSchwebefenster::DockeAn(UIElement&, RoutedEventArgs&) {
    if (auto* manager = inhalt_ ? inhalt_->Manager() : nullptr)
        manager->Redock(inhalt_.get());
}

/// The user has moved the window or changed its size.
void DockSchwebefenster::Uebernimm() {
    // Changes count only while the content regards this window as its own, not while it is being
    // attached or has been let go.
    auto* manager = inhalt_ && inhalt_->Nativ() == this ? inhalt_->Manager() : nullptr;
    // One test covers both values: if either is NaN or infinite, so is the sum.
    if (!manager || !IstEndlich(Left() + Top()))
        return;
    const Point ort = manager->AusNativ(*inhalt_, {0, 0});
    const Rect vorher = inhalt_->FloatingBounds();
    // A size that isn't set is NaN and leaves the former one: with bounds 300 wide and no Width,
    // 300 stays.
    inhalt_->SetFloatingBounds({ort.X, ort.Y, IstEndlich(Width()) ? Width() : vorher.Width,
                                IstEndlich(Height()) ? Height() : vorher.Height});
}

void DockSchwebefenster::Entlasse() {
    // Emptied before Close, so that OnClosing doesn't close the contents and OnClosed doesn't hand
    // them back.
    const auto inhalt = std::exchange(inhalt_, nullptr);
    if (inhalt)
        inhalt->SetNativ(nullptr);
    if (rahmen_)
        rahmen_->SetChild(nullptr);
    Close();
}

/// The user closes the contents with the window, unless the whole application goes.
void DockSchwebefenster::OnClosing(CancelEventArgs& e) {
    Window::OnClosing(e);
    if (e.Cancel || !inhalt_ || BesitzerSchliesst())
        return;
    // Held because the group may drop out of the layout with its last content.
    const Ref<DockTabGroup> gruppe = &inhalt_->Gruppe();
    for (const auto& inhalt : gruppe->Contents.Stand())
        inhalt->Close();
    // If one of three contents refuses to close, the window stays open with that one.
    e.Cancel = gruppe->Contents.Count() > 0;
}

/// The owner has gone: what was in here floats over the layout again.
void DockSchwebefenster::OnClosed() {
    const auto inhalt = std::exchange(inhalt_, nullptr);
    if (inhalt) {
        // The content is detached from window and frame before the manager takes it, as it needs a
        // free parent there.
        inhalt->SetNativ(nullptr);
        rahmen_->SetChild(nullptr);
        if (auto* manager = inhalt->Manager())
            manager->NimmZurueck(*inhalt);
    }
    Window::OnClosed();
}

} // namespace Tervan::UI::Controls
