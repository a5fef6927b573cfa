/*
 * Builds the main menu, the tool bar, the command palette and context menus from what the studio's
 * contributions offer in the present context. A change of context leads to Plane, which gathers
 * several changes into one later Baue; that renews the bar and the menu only if they differ from
 * what they show. The palette and the context menus are filled when they open instead. Whatever
 * the user picks there goes back to the studio as the id of a command, or to the function that was
 * given with the context menu.
 */
#include "app/fenster/Befehlsleisten.h"

#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/Oberflaeche.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/WrapPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::UIElement;
using UI::Eingabe::FocusManager;

void Befehlsleisten::Aufbau() {
    // In a narrow window they go on in a second line.
    Menue->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<UI::Layout::WrapPanel>(); }));
    studio_.Biete({.Id = u"studio.befehlspalette"}, this, &Befehlsleisten::ZeigePalette);
    studio_.Kontext().Geaendert += {this, &Befehlsleisten::Plane};
    // Baue leaves the menu alone while it has the focus; what was put off then is made up for
    // here.
    Menue->AddHandler(UIElement::LostFocusEvent, [this](UIElement&, UI::RoutedEventArgs&) { Plane(); });
    // As a focus scope of its own, the bar can hand the focus back to where it was before, which
    // the click and Escape below rely on.
    FocusManager::SetIsFocusScope(*Leiste, true);
    Leiste->AddHandler(ButtonBase::ClickEvent, {this, &Befehlsleisten::GibTastaturZurueck});
    Leiste->AddHandler(UIElement::KeyDownEvent, [](UIElement& leiste, UI::Eingabe::KeyEventArgs& e) {
        // Escape counts as handled only if the focus could be given back; otherwise others may
        // still use it.
        if (e.Key == UI::Eingabe::Key::Escape)
            e.Handled = FocusManager::FokusZurueck(leiste);
    });
}

/// Whoever clicks in the tool bar goes on where he was, also when the button is disabled by now.
void Befehlsleisten::GibTastaturZurueck(UIElement&, UI::RoutedEventArgs&) {
    const auto* eingabe = UI::Eingabe::EingabeVerwaltung::Von(*Leiste);
    // Somebody who moves through the bar with the keyboard keeps his place in it.
    if (!eingabe || eingabe->FokusPerTastatur())
        return;
    // No focus at all is what a button can leave behind that was disabled by its own command. If
    // the command has moved the focus out of the bar, it stays where it is now.
    if (const UIElement* fokus = eingabe->FokusElement(); !fokus || Leiste->Enthaelt(fokus))
        FocusManager::FokusZurueck(*Leiste);
}

// Menus ------------------------------------------------------------------------------------------

void Befehlsleisten::Plane() {
    // Only the first call puts a rebuild in the queue; the others until then are covered by it.
    if (std::exchange(geplant_, true))
        return;
    studio_.Bruecke()->Spaeter([this](IStudio&) {
        // Reset before building, so that a change that happens during Baue plans another round.
        geplant_ = false;
        Baue();
    });
}

/// The menu stays as it is while somebody is in it.
void Befehlsleisten::Baue() {
    BaueLeiste();
    auto eintraege = studio_.Beitraege().Menue(u"hauptmenue", studio_.Kontext());
    // What is remembered as shown changes only after a real rebuild. A menu that was skipped
    // because of its focus therefore still counts as different the next time.
    if (eintraege == gezeigteMenues_ || Menue->HatFokus())
        return;
    Menue->Items().Clear();
    FuegeEin(Menue->Items(), eintraege, [this](const std::u16string& befehl) { studio_.FuehreAus(befehl); });
    gezeigteMenues_ = std::move(eintraege);
}

void Befehlsleisten::BaueLeiste() {
    std::vector<std::pair<std::u16string, bool>> werkzeuge; // an empty name stands for the start bar
    const auto fuege = [&](std::u16string_view leiste) {
        // Each command is noted together with whether it is enabled, so a change in that alone
        // also renews the bar.
        for (const std::u16string& befehl : studio_.Beitraege().Leiste(leiste, studio_.Kontext()))
            werkzeuge.emplace_back(befehl, studio_.Beitraege().IstFreigegeben(befehl, studio_.Kontext()));
    };
    fuege(u"standard");
    werkzeuge.emplace_back();
    fuege(u"debuggen"); // comes and goes, so it pushes nothing aside
    if (werkzeuge == gezeigteWerkzeuge_)
        return;
    Leiste->Items().Clear();
    // With a and b from "standard" and c from "debuggen" this gives: a, b, separator, start bar,
    // separator, c.
    for (const auto& [befehl, frei] : werkzeuge) {
        if (!befehl.empty()) {
            auto knopf = Leistenknopf(befehl);
            knopf->SetIsEnabled(frei);
            Leiste->Items().Add(knopf);
            continue;
        }
        Leiste->Items().Add(Neu<Separator>());
        // Button and selection are the same objects every time, not new ones, so they have to be
        // out of the bar, by the Clear above, before they are added again.
        Leiste->Items().Add(studio_.Aufgaben().Leiste->Knopf);
        Leiste->Items().Add(studio_.Aufgaben().Leiste->Auswahl);
        // If "debuggen" offers nothing, the last element is the empty name itself, and no
        // separator is left hanging at the end.
        if (!werkzeuge.back().first.empty())
            Leiste->Items().Add(Neu<Separator>());
    }
    gezeigteWerkzeuge_ = std::move(werkzeuge);
}

Ref<Button> Befehlsleisten::Leistenknopf(const std::u16string& befehl) {
    std::u16string titel = studio_.Beitraege().BefehlsTitel(befehl);
    // The button's label goes without the dots, while the tooltip keeps the full title: "Öffnen…"
    // with the shortcut Ctrl+O would read "Öffnen" on the button and "Öffnen… (Ctrl+O)" in the
    // tooltip.
    while (titel.ends_with(u'…'))
        titel.pop_back();
    auto knopf = Neu<Button>();
    knopf->SetContent(titel);
    const std::u16string kuerzel = studio_.Beitraege().Kuerzel().KuerzelVon(befehl);
    const std::u16string hilfe =
        studio_.Beitraege().BefehlsTitel(befehl) + (kuerzel.empty() ? u"" : u" (" + kuerzel + u")");
    ToolTipService::SetToolTip(*knopf, hilfe);
    knopf->AddHandler(Button::ClickEvent,
                      [this, befehl](UIElement&, UI::RoutedEventArgs&) { studio_.FuehreAus(befehl); });
    return knopf;
}

/// All that can be done now; made when the palette opens.
void Befehlsleisten::ZeigePalette() {
    Palette->Items().Clear();
    for (const auto& befehl : studio_.Befehle().Alle()) {
        // Disabled commands are left out rather than shown grey.
        if (!studio_.Beitraege().IstFreigegeben(befehl->Id, studio_.Kontext()))
            continue;
        const auto* beitrag = studio_.Beitraege().Befehl(befehl->Id);
        auto eintrag = Neu<CommandPaletteItem>();
        eintrag->SetTag(Verpacke(befehl->Id)); // by which the palette knows it again
        eintrag->SetTitle(studio_.Beitraege().BefehlsTitel(befehl->Id));
        // The category of the contribution goes first; a command that no contribution describes
        // brings its own.
        eintrag->SetGroup(beitrag ? beitrag->Kategorie : befehl->Kategorie);
        eintrag->SetShortcut(studio_.Beitraege().Kuerzel().KuerzelVon(befehl->Id));
        eintrag->SetCommand(Neu<UI::Befehle::RelayCommand>([this, id = befehl->Id] {
            studio_.SetzeZustand(u"Bereit"); // unless the command has something to say
            studio_.FuehreAus(id);
        }));
        Palette->Items().Add(eintrag);
    }
    Palette->SetIsOpen(true);
}

// Calls Menuepunkt for each entry, which calls this again for its children, so menus may be nested
// to any depth.
void Befehlsleisten::FuegeEin(ItemCollection& menue, const std::vector<MenueEintrag>& eintraege,
                              const Befehlslauf& lauf) {
    for (const MenueEintrag& eintrag : eintraege)
        menue.Add(eintrag.IstTrenner ? Ref<Objekt>(Neu<Separator>())
                                     : Ref<Objekt>(Menuepunkt(eintrag, lauf)));
}

Ref<MenuItem> Befehlsleisten::Menuepunkt(const MenueEintrag& eintrag, const Befehlslauf& lauf) {
    auto punkt = Neu<MenuItem>();
    punkt->SetHeader(eintrag.Titel);
    punkt->SetInputGestureText(eintrag.Kuerzel);
    // An entry with a command also needs one that is registered under that id. An entry without a
    // command is a submenu and is enabled only if it has children, so an empty one shows grey.
    punkt->SetIsEnabled(
        eintrag.Freigegeben &&
        (eintrag.Befehl.empty() ? !eintrag.Kinder.empty() : bool(studio_.Befehle().Finde(eintrag.Befehl))));
    if (!eintrag.Befehl.empty())
        punkt->AddHandler(MenuItem::ClickEvent, [lauf, befehl = eintrag.Befehl](
                                                    UIElement&, UI::RoutedEventArgs&) { lauf(befehl); });
    FuegeEin(punkt->Items(), eintrag.Kinder, lauf);
    return punkt;
}

void Befehlsleisten::HaengeKontextmenue(UIElement& element,
                                        std::function<std::vector<MenueEintrag>()> eintraege,
                                        Befehlslauf lauf) {
    auto menue = Neu<ContextMenu>();
    // Asks for the entries anew at each opening, so they fit the state of that moment, such as the
    // node that is selected in a tree. The handler holds on to this object, which therefore has to
    // live as long as the menu can open.
    menue->Opened += [this, eintraege = std::move(eintraege), lauf = std::move(lauf)](ContextMenu& offenes) {
        offenes.Items().Clear();
        FuegeEin(offenes.Items(), eintraege(), lauf);
        // With nothing to offer, the menu closes again at once instead of showing an empty box.
        if (!offenes.HasItems())
            offenes.SetIsOpen(false);
    };
    ContextMenuService::SetContextMenu(element, menue);
}

} // namespace Tervan::Studio::App
