/*
 * Holds the terminals of the studio as tabs, or a button that opens one while there are none.
 * Users, typed text, BereiteVor and BelebeAsync start shells, and StarteAsync runs programs; they
 * meet in Oeffne, which builds the tab and starts the process. Schliesse undoes that. The entries
 * of terminals_ and the tabs of reiter_ must stay in the same order, because a tab's index is used
 * to find its terminal.
 */
#include "app/werkzeuge/TerminalFenster.h"

#include "app/fenster/Aufgabenwerk.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/KontextWerte.h"
#include "app/kern/Zustimmungen.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "ui/controls/andocken/DockFarben.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/fenster/Window.h"
#include "ui/controls/knoepfe/DockSymbolKnopf.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"
#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

static const Werkzeug<TerminalFenster> werkzeug({.Id = u"studio.terminal",
                                                 .Platz = Werkzeugplatz::Unten,
                                                 .Rang = 30,
                                                 .Befehl = u"studio.ansicht.terminal"});

void TerminalFenster::Aufbau() {
    Terminals::Aufbau();
    Automation().SetRolle(UI::Automation::AutomationRolle::Gruppe);
    reiter_->Automation().SetName(u"Terminals");
    reiter_->SetPadding({});
    oeffner_->SetContent(u"Terminal öffnen");
    oeffner_->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    oeffner_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    oeffner_->AddHandler(ButtonBase::ClickEvent,
                         [this](UIElement&, UI::RoutedEventArgs&) { NeuesTerminal(); });
    AddHandler(TextInputEvent, [this](UIElement&, UI::Eingabe::TextInputEventArgs& e) { BeiText(e); });
    AddHandler(GotFocusEvent, [this](UIElement&, UI::RoutedEventArgs& e) {
        if (auto* eingabe = e.Source == this ? UI::Eingabe::EingabeVerwaltung::Von(*this) : nullptr)
            eingabe->MeldeTexteingabe(*this, {}); // one types here: a click that closes a menu asks for it
    });
    // The button comes first; Oeffne replaces it with the tabs, and Schliesse brings it back after
    // the last one.
    SetContent(Ref<Objekt>(oeffner_));
    studio_.Biete({.Id = u"terminal.neu"}, this, &TerminalFenster::NeuesTerminal);
    studio_.Begonnen += {this, &TerminalFenster::Belebe};
    studio_.Endet += {this, &TerminalFenster::Beende};
}

// Shells ---------------------------------------------------------------------------------------------

Prozessstart TerminalFenster::Shell() const {
    Prozessstart start = Global::Terminal::Pseudokonsole::StandardShell();
    // An empty setting counts as none. The arguments belong to the standard shell and would mean
    // nothing to another program, so they go with it.
    if (const auto shell = studio_.Einstellung().LiesText(u"terminal.shell"); shell && !shell->empty()) {
        start.Programm = *shell;
        start.Argumente.clear();
    }
    const auto& ordner = studio_.Ordner().Ordner();
    start.Ordner = ordner.empty() ? Heimordner() : ordner;
    return start;
}

// "/usr/bin/zsh" becomes "zsh". The view points into `start`, hence the copy at the end.
static std::u16string Kurzname(const Prozessstart& start) {
    std::u16string_view name = Pfad::Name(start.Programm);
    name.remove_suffix(Pfad::Endung(name).size());
    return std::u16string(name);
}

/// The user has asked for it.
void TerminalFenster::NeuesTerminal() {
    // BelebeAsync asks for this consent later, when it decides whether a shell may start by itself
    // in this folder. Without a folder there is nothing to remember.
    if (const auto& ordner = studio_.Ordner().Ordner(); !ordner.empty())
        studio_.SchreibeNebenher(u"Dass hier Terminals von selbst aufgehen dürfen, liess sich nicht merken",
                                 studio_.Zustimmung().MerkeTerminal(ordner));
    const Prozessstart start = Shell();
    // Copied, not moved: Kurzname reads `start` in the same call, and the order in which arguments
    // are evaluated is not fixed.
    Oeffne(Kurzname(start), start);
    studio_.Zeige(Ref(this));
}

/// Whoever types here means a shell. It gets the first letter, too: the rest alone may be another command.
void TerminalFenster::BeiText(UI::Eingabe::TextInputEventArgs& e) {
    // With a terminal open, the text is not for this handler. Access keys and control characters
    // start nothing either.
    if (!terminals_.empty() || e.IstZugriffstaste() || e.Zeichen <= U' ') // a blank presses the button
        return;
    e.Handled = true;
    NeuesTerminal();
    // The first event is used up, so the letter travels in a new one. NeuesTerminal has put its
    // tab in front, so Vorderes is the new terminal; if the event comes by here again, terminals_
    // is no longer empty and it is left alone.
    UI::Eingabe::TextInputEventArgs text(TextInputEvent);
    text.Zeichen = e.Zeichen;
    text.Modifikatoren = e.Modifikatoren;
    Vorderes()->Ansicht().RaiseEvent(text);
}

/// Whoever asks for a terminal wants one that works.
void TerminalFenster::BereiteVor() {
    // all_of is true for an empty list too, so one rule covers both no terminal and none that
    // still runs.
    if (std::ranges::all_of(terminals_, &TerminalReiter::Beendet, &Ref<TerminalReiter>::operator*))
        NeuesTerminal();
}

/// Not before now: the folder was not open yet.
void TerminalFenster::Belebe() {
    // Connected this late so that changes of the active content during the start open no shell.
    studio_.AktivGewechselt += {this, &TerminalFenster::FolgeAktivem};
    Nebenbei(BelebeAsync());
}

/// Where terminals are in sight, there is one, and the keyboard stays where it is. But the prompt of a shell
/// may run what lies in the folder, such as the programs that its settings for git name: in one that is new
/// to the user, nothing starts by itself.
Aufgabe<> TerminalFenster::BelebeAsync() {
    const auto fenster = studio_.Fenster();
    // A copy, because the folder may change during the waits below; it is compared with the
    // current one afterwards.
    const std::u16string ordner = studio_.Ordner().Ordner();
    // Without a folder there is nothing whose contents a prompt could run. Otherwise either of the
    // two consents is enough, and the second is asked for when the first is missing.
    bool darf = ordner.empty();
    if (!darf)
        darf = co_await studio_.Zustimmung().GiltAsync(ordner, ordner);
    if (!darf)
        darf = co_await studio_.Zustimmung().KenntTerminalAsync(ordner);
    const auto* gruppe = Gruppe();
    // Checked after the waits, not before: meanwhile the user may have chosen another tab, opened
    // a terminal or changed the folder.
    if (!darf || !gruppe || gruppe->SelectedContent() != this || !terminals_.empty() ||
        ordner != studio_.Ordner().Ordner())
        co_return;
    // Asked before Oeffne, which replaces the content and with it the button that may have the
    // keyboard.
    const bool hier = UI::Controls::DockManager::HatFokus(*this);
    const Prozessstart start = Shell();
    Oeffne(Kurzname(start), start);
    if (hier)
        studio_.Zeige(Ref(this));
}

/// Whoever comes from here may have changed files.
void TerminalFenster::FolgeAktivem() {
    const bool hier = studio_.Andockung().ActiveContent() == this;
    // True just when the keyboard leaves: hier_ was true and hier is false. The exchange runs in
    // any case and keeps hier_ up to date.
    if (std::exchange(hier_, hier) && !hier)
        studio_.PruefeFremdeAenderungen();
    if (hier && terminals_.empty() && !IsFocused()) // a click beside the button starts none
        Nebenbei(BelebeAsync());
}

// Tabs -----------------------------------------------------------------------------------------------

Aufgabe<std::optional<int32_t>> TerminalFenster::StarteAsync(std::u16string titel, Prozessstart start,
                                                             bool mitDebugger) {
    if (start.Programm.empty())
        co_return std::nullopt;
    const bool wartet = studio_.Aufgaben().BenutzerWartet(); // closing the last one moves the keyboard
    // Loops over a copy, since Schliesse erases from terminals_. A run with the same title that
    // hasn't ended keeps its tab.
    for (const auto& terminal : std::vector(terminals_))     // each run takes the place of the one before
        if (terminal->Beendet() && terminal->Titel() == titel)
            Schliesse(*terminal);
    // Stays behind when the user is active in this window and isn't waiting for the run, so the
    // terminal in use is not covered.
    const auto reiter = Oeffne(titel, start, wartet || studio_.Andockung().ActiveContent() != this);
    if (mitDebugger)
        debuggtes_ = reiter.get();
    else
        reiter->KopfGeaendert += [this, titel, t = reiter.get()] {
            if (t->Beendet())
                studio_.Aufgaben().MeldeAbsturz(titel, t->Exitcode());
        };
    if (wartet)
        studio_.Zeige(Ref(this));
    else
        studio_.ZeigeNebenbei(*this);
    co_return co_await reiter->ProzessIdAsync();
}

// Null without a selected tab. Otherwise the tab's index is also that of the terminal.
TerminalReiter* TerminalFenster::Vorderes() const {
    const int32_t index = reiter_->SelectedIndex();
    return index < 0 ? nullptr : terminals_[size_t(index)].get();
}

bool TerminalFenster::Fokussiere() {
    auto* vorderes = Vorderes();
    if (!vorderes)
        return oeffner_->Focus();
    // Such a view is not in the visual tree yet and could not take the focus. Measuring the tabs
    // at their present size puts it there now instead of at the next layout.
    if (!vorderes->Ansicht().VisualParent()) // its tab has only just come to the front
        reiter_->Measure({reiter_->ActualWidth(), reiter_->ActualHeight()});
    return vorderes->Ansicht().Focus();
}

// Says whether typed text would reach a running program. One that the debugger has stopped reads
// nothing, so its terminal doesn't count while it is in front.
bool TerminalFenster::Hoert() const {
    const auto* vorderes = Vorderes();
    const bool steht =
        debuggtes_ == vorderes && studio_.Kontext().Lies(u"debuggen.angehalten") == Kontextwert(true);
    return vorderes && !vorderes->Beendet() && !steht;
}

bool TerminalFenster::WaehleDebuggtes() {
    // If the debugged terminal is closed or there was none, nothing is found and the selection
    // stays.
    const auto ort = std::ranges::find(terminals_, debuggtes_.Hole());
    if (ort == terminals_.end())
        return false;
    reiter_->SetSelectedIndex(int32_t(ort - terminals_.begin()));
    return true;
}

bool TerminalFenster::IstImDebuggten() const {
    const auto* vorderes = Vorderes();
    // The first test matters: without terminals and without a debugged one, both pointers would be
    // null and thus equal.
    return vorderes && debuggtes_ == vorderes && studio_.Andockung().ActiveContent() == this;
}

namespace {

constexpr UI::RessourcenSchluessel<Ref<TerminalFarbschema>> Farben{u"Studio.TerminalFarben"};

/// Terminals are as light as the window.
const struct Schemawert : UI::Themes::Themenwert {
    Schemawert() : Themenwert(Farben) {}
    bool Trage(UI::ResourceDictionary& ressourcen, const UI::Themes::Variante& variante) const override {
        // The style in Oeffne names this key and not a scheme, so open terminals follow when the
        // theme changes.
        ressourcen.Setze(Farben, variante.Dunkel ? TerminalFarbschema::Dunkel() : TerminalFarbschema::Hell());
        return true;
    }
} farben;

/// The title, and a button that ends the terminal.
struct Reiterkopf {
    // The members are Refs: copies of this struct, such as those in handlers, work on the same
    // controls.
    const Ref<TextBlock> Titel = Neu<TextBlock>();
    const Ref<DockSymbolKnopf> Schliessen = Neu<DockSymbolKnopf>(Symbole::Schliessen());
    const Ref<TabItem> Reiter = Neu<TabItem>();

    Reiterkopf() {
        Titel->SetVerticalAlignment(UI::VerticalAlignment::Center);
        Schliessen->SetPadding({4, 4, 4, 4});
        Schliessen->SetIsTabStop(false); // the tab itself is one
        auto teile = Neu<UI::Layout::StackPanel>();
        teile->SetOrientation(UI::Layout::Orientation::Horizontal);
        teile->SetSpacing(6);
        teile->FuegeHinzu(Titel);
        teile->FuegeHinzu(Schliessen);
        Reiter->SetHeader(Ref<Objekt>(teile));
    }
    void Setze(const std::u16string& titel) const {
        Titel->SetText(titel);
        Reiter->Automation().SetName(titel);
        DockFarben::Benenne(*Schliessen,
                            DockFarben::Name(UI::Controls::Standardtext::InhaltSchliessen, titel));
    }
};

} // namespace

/// The middle button on its tab ends a terminal, too.
Ref<TerminalReiter> TerminalFenster::Oeffne(std::u16string titel, Prozessstart start, bool vorn) {
    // A Ref of its own, not a reference into the vector, which may move its elements when it
    // grows.
    const auto terminal = terminals_.emplace_back(Neu<TerminalReiter>(std::move(titel)));
    terminal->Ansicht().SetStyle(UI::Stil<TerminalView>({{TerminalView::FarbschemaProperty, Farben}}));
    const Reiterkopf teile;
    const Ref<TabItem>& kopf = teile.Reiter;
    teile.Setze(terminal->Kopf());
    kopf->SetContent(Ref<Objekt>(&terminal->Ansicht()));
    // Plain pointers to the terminal here and below, for a Ref in its own handler would keep it
    // from being freed.
    terminal->KopfGeaendert += [this, teile, t = terminal.get()] {
        teile.Setze(t->Kopf());
        studio_.Fenster()->Automation().Melde(t->Kopf(), UI::Automation::AutomationLiveSetting::Polite);
    };
    teile.Schliessen->AddHandler(ButtonBase::ClickEvent,
                                 [this, t = terminal.get()](UIElement&, UI::RoutedEventArgs& e) {
                                     // Keeps the click on the button from counting as one on the
                                     // tab as well.
                                     e.Handled = true;
                                     Schliesse(*t);
                                 });
    kopf->AddHandler(PointerReleasedEvent,
                     [this, t = terminal.get()](UIElement&, UI::Eingabe::PointerEventArgs& e) {
                         if (e.GeaenderteTaste == UI::Eingabe::ZeigerTasten::Mitte)
                             Schliesse(*t);
                         else
                             Fokussiere();
                     });
    SetContent(Ref<Objekt>(reiter_));
    reiter_->Items().Add(kopf);
    // The new terminal is already in the list: as the third, it has index 2, like its tab.
    if (vorn)
        reiter_->SetSelectedIndex(int32_t(terminals_.size()) - 1);
    // Started last, when the handlers are connected, so that no change of the header is missed.
    Nebenbei(terminal->Starte(std::move(start)));
    return terminal;
}

void TerminalFenster::Schliesse(TerminalReiter& terminal) {
    // A terminal that is already closed isn't found, so a second call does nothing.
    const auto ort = std::ranges::find_if(terminals_, [&](const auto& t) { return t == &terminal; });
    if (ort == terminals_.end())
        return;
    // Keeps the terminal alive after it leaves the list; otherwise the reference passed in might
    // dangle.
    const Ref<TerminalReiter> halt = *ort;
    Nebenbei(halt->BeendeAsync());
    // Worked out before the erase, which makes `ort` invalid.
    const int32_t index = int32_t(ort - terminals_.begin());
    terminals_.erase(ort);
    // Asked before the tab goes, because the focus may go with it.
    const bool fokus = DockManager::HatFokus(*this);
    reiter_->Items().RemoveAt(index);
    if (terminals_.empty())
        SetContent(Ref<Objekt>(oeffner_));
    if (!fokus)
        return;
    // The keyboard moves on to the terminal now in front or, after the last one, to the active
    // document. If the focus was elsewhere, it stays there.
    if (!terminals_.empty())
        studio_.Zeige(Ref(this));
    else if (const Ref<DockContent> dokument = studio_.Andockung().ActiveDocument())
        dokument->NimmTastatur();
}

// Starts the ending of the terminals and leaves the waiting to the caller. Tabs and list stay as
// they are.
void TerminalFenster::Beende(std::vector<Aufgabe<>>& enden) {
    for (const auto& terminal : terminals_)
        enden.push_back(terminal->BeendeAsync());
}

} // namespace Tervan::Studio::App
