/*
 * Keeps menus, tool bar, command palette and theme in step with the state of the window.
 * AktualisiereKontext writes the state into kontext_; its changes lead to PlaneMenues, which
 * gathers them into one later BaueMenues, and that replaces bar and menu only where they differ
 * from what is shown. Entries come from beitraege_, judged by the same kontext_, and clicks on
 * them end in FuehreAus. The theme goes its own way: WaehleThema decides between dark and light,
 * SetzeThema builds it.
 */
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/themes/Fluent.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

// What holds now -----------------------------------------------------------------------------

void Hauptfenster::RichteKontextEin() {
    // Holds the window weakly; once it is gone, no command is allowed any more.
    befehle_->IstFreigegeben = [ich = Schwach<Hauptfenster>(this)](std::u16string_view id) {
        const auto fenster = ich.Hole();
        return fenster && fenster->beitraege_->IstFreigegeben(id, fenster->kontext_);
    };
    // Connected before the first AktualisiereKontext below, so the values set there can already
    // plan the menus.
    kontext_.Geaendert += {this, &Hauptfenster::PlaneMenues};
    // The value goes through the UI queue and isn't written here directly. Key and value are
    // copied into the inner lambda, as the references needn't outlast the event.
    host_->KontextGesetzt += [ui = ui_](const std::u16string& schluessel, const Kontextwert& wert) {
        ui->Auf([=](IStudio& studio) { studio.Kontext().Setze(schluessel, wert); });
    };
    AktualisiereKontext();
}

void Hauptfenster::AktualisiereKontext() {
    const auto editor = AktiverEditor();
    const auto aktiver = anordnung_->Manager->ActiveContent();
    kontext_.Setze(u"editorOffen", bool(editor));
    // Without an editor the key gets an empty value, so the extension of the last file doesn't
    // linger. Lower case makes Main.CPP and main.cpp meet the same condition.
    kontext_.Setze(u"dateiendung",
                   editor ? Kontextwert(NachKlein(Pfad::Endung(editor->Pfad()))) : Kontextwert());
    kontext_.Setze(u"ansichtFokus", aktiver && !aktiver->Id().empty()
                                        ? Kontextwert(std::u16string(aktiver->Id()))
                                        : Kontextwert());
    kontext_.Setze(u"arbeitsordnerOffen", !arbeitsbereich_.Ordner().empty());
    SetzeSprachkontext();
}

// Menus ------------------------------------------------------------------------------------------

void Hauptfenster::PlaneMenues() {
    // Of three context changes in a row, the first plans the rebuild and the other two return
    // here.
    if (std::exchange(menuesGeplant_, true))
        return;
    ui_->Spaeter([this](IStudio&) {
        // Cleared before building, so that a change during the build plans another one.
        menuesGeplant_ = false;
        BaueMenues();
    });
}

/// A menu that is open stays so as long as nothing in it changes.
void Hauptfenster::BaueMenues() {
    // The bar compares for itself and must come before the return below, which looks only at the
    // main menu.
    BaueLeiste();
    auto eintraege = beitraege_->Menue(u"hauptmenue", kontext_);
    if (eintraege == gezeigteMenues_)
        return;
    menue_->Items().Clear();
    FuegeEin(menue_->Items(), eintraege, [this](const std::u16string& befehl) { FuehreAus(befehl); });
    gezeigteMenues_ = std::move(eintraege);
}

void Hauptfenster::BaueLeiste() {
    constexpr std::u16string_view Leisten[] = {u"standard", u"debuggen"};
    // The flag beside the name makes a command that is merely enabled or disabled count as a
    // change, too.
    std::vector<std::pair<std::u16string, bool>> werkzeuge; // an empty name is a line between the bars
    for (std::u16string_view leiste : Leisten) {
        const auto befehle = beitraege_->Leiste(leiste, kontext_);
        // A line comes only between two bars that both have buttons: {a, b} and {c} give a, b,
        // line, c, while {a, b} and an empty second bar give no line.
        if (!befehle.empty() && !werkzeuge.empty())
            werkzeuge.emplace_back();
        for (const std::u16string& befehl : befehle)
            werkzeuge.emplace_back(befehl, beitraege_->IstFreigegeben(befehl, kontext_));
    }
    if (werkzeuge == gezeigteWerkzeuge_)
        return;
    leiste_->Items().Clear();
    for (const auto& [befehl, frei] : werkzeuge) {
        if (befehl.empty()) {
            leiste_->Items().Add(Neu<Separator>());
            continue;
        }
        auto knopf = Leistenknopf(befehl);
        knopf->SetIsEnabled(frei);
        leiste_->Items().Add(knopf);
    }
    leiste_->Items().Add(Neu<Separator>());
    // These two controls belong to aufgaben_ and are put back after each clearing, not made anew.
    // They aren't in the compared list, as they are there in either case.
    leiste_->Items().Add(aufgaben_->Leiste->Knopf);
    leiste_->Items().Add(aufgaben_->Leiste->Auswahl);
    gezeigteWerkzeuge_ = std::move(werkzeuge);
}

Ref<Button> Hauptfenster::Leistenknopf(const std::u16string& befehl) {
    std::u16string titel = beitraege_->BefehlsTitel(befehl);
    // The button drops the dots at the end, "Öffnen…" becoming "Öffnen"; the tool tip keeps them
    // and adds the shortcut in brackets, if there is one.
    while (titel.ends_with(u'…'))
        titel.pop_back();
    auto knopf = Neu<Button>();
    knopf->SetContent(titel);
    const std::u16string kuerzel = beitraege_->Kuerzel().KuerzelVon(befehl);
    const std::u16string hilfe =
        beitraege_->BefehlsTitel(befehl) + (kuerzel.empty() ? u"" : u" (" + kuerzel + u")");
    ToolTipService::SetToolTip(*knopf, hilfe);
    // The id is captured as a copy, because the parameter refers to a list that doesn't outlive
    // the build.
    knopf->AddHandler(Button::ClickEvent,
                      [this, befehl](UIElement&, UI::RoutedEventArgs&) { FuehreAus(befehl); });
    return knopf;
}

/// All that can be done now; made when the palette opens.
void Hauptfenster::ZeigePalette() {
    // The list is filled anew at each opening and doesn't follow the context while the palette is
    // open.
    palette_->Items().Clear();
    for (const auto& befehl : befehle_->Alle()) {
        if (!beitraege_->IstFreigegeben(befehl->Id, kontext_))
            continue;
        // May be null for a command that was registered without a contributed entry; then its own
        // category counts.
        const auto* beitrag = beitraege_->Befehl(befehl->Id);
        auto eintrag = Neu<CommandPaletteItem>();
        eintrag->SetTitle(beitraege_->BefehlsTitel(befehl->Id));
        eintrag->SetGroup(beitrag ? beitrag->Kategorie : befehl->Kategorie);
        eintrag->Shortcut = beitraege_->Kuerzel().KuerzelVon(befehl->Id);
        eintrag->Command = Neu<UI::Befehle::RelayCommand>([this, id = befehl->Id] { FuehreAus(id); });
        palette_->Items().Add(eintrag);
    }
    palette_->SetIsOpen(true);
}

void Hauptfenster::FuegeEin(ItemCollection& menue, const std::vector<MenueEintrag>& eintraege,
                            const Befehlslauf& lauf) {
    for (const MenueEintrag& eintrag : eintraege)
        menue.Add(eintrag.IstTrenner ? Ref<Objekt>(Neu<Separator>())
                                     : Ref<Objekt>(Menuepunkt(eintrag, lauf)));
}

Ref<MenuItem> Hauptfenster::Menuepunkt(const MenueEintrag& eintrag, const Befehlslauf& lauf) {
    auto punkt = Neu<MenuItem>();
    punkt->SetHeader(eintrag.Titel);
    punkt->SetInputGestureText(eintrag.Kuerzel);
    // An entry without a command, such as a submenu, needs only its own permission. One with a
    // command must also be registered, so a contributed command that nobody carries out yet
    // appears greyed out.
    punkt->SetIsEnabled(eintrag.Freigegeben && (eintrag.Befehl.empty() || befehle_->Finde(eintrag.Befehl)));
    if (!eintrag.Befehl.empty())
        punkt->AddHandler(MenuItem::ClickEvent, [lauf, befehl = eintrag.Befehl](
                                                    UIElement&, UI::RoutedEventArgs&) { lauf(befehl); });
    // Calls back into FuegeEin for the children and so builds submenus of any depth; an entry
    // without children ends the descent.
    FuegeEin(punkt->Items(), eintrag.Kinder, lauf);
    return punkt;
}

void Hauptfenster::HaengeKontextmenue(UIElement& element,
                                      std::function<std::vector<MenueEintrag>()> eintraege,
                                      Befehlslauf lauf) {
    auto menue = Neu<ContextMenu>();
    // The entries are fetched at each opening, so they fit the context of that moment. If none
    // come, the menu closes again at once and no empty box stays.
    menue->Opened += [this, eintraege = std::move(eintraege), lauf = std::move(lauf)](ContextMenu& offenes) {
        offenes.Items().Clear();
        FuegeEin(offenes.Items(), eintraege(), lauf);
        if (!offenes.HasItems())
            offenes.SetIsOpen(false);
    };
    ContextMenuService::SetContextMenu(element, menue);
}

// Theme ---------------------------------------------------------------------------------------------

void Hauptfenster::FolgeSystem(const UI::Hosts::SystemDarstellung& system) {
    // Kept for later, as WaehleThema and SetzeThema read it also when only the setting has
    // changed.
    system_ = system;
    WaehleThema();
}

void Hauptfenster::WaehleThema() {
    const auto thema = einstellungen_->LiesText(u"studio.thema");
    // With "system" the system decides, and light holds as long as nothing is known of it.
    // Otherwise only "hell" gives light; any other value gives dark.
    dunkel_ = thema == u"system" ? system_ && system_->Dunkel : thema != u"hell";
    SetzeThema();
}

void Hauptfenster::SetzeThema() {
    const auto& system = system_;
    // Until the system has reported, the theme is made without its accent colour and font.
    SetTheme(UI::Themes::Fluent::Erzeuge(dunkel_, system ? std::optional(system->Akzent) : std::nullopt,
                                         system ? std::u16string_view(system->Systemschrift) : u""));
}

} // namespace Tervan::Studio::App
