#include "app/werkzeuge/TerminalFenster.h"

#include "app/fenster/Nebenbei.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/stil/Style.h"
#include "ui/themes/Themenwert.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;

static const Werkzeug<TerminalFenster> werkzeug({.Id = u"studio.terminal",
                                                 .Titel = u"Terminal",
                                                 .Platz = Werkzeugplatz::Unten,
                                                 .Rang = 30,
                                                 .Befehl = u"studio.ansicht.terminal"});

void TerminalFenster::Aufbau() {
    Werkzeugfenster::Aufbau();
    reiter_->SetPadding({});
    SetContent(Ref<Objekt>(reiter_));
    studio_.Biete({.Id = u"terminal.neu"}, this, &TerminalFenster::NeuesTerminal);
    studio_.Begonnen += {this, &TerminalFenster::Belebe};
    studio_.AktivGewechselt += {this, &TerminalFenster::FolgeAktivem};
    studio_.Endet += {this, &TerminalFenster::Beende};
}

// Shells ---------------------------------------------------------------------------------------------

Prozessstart TerminalFenster::Shell() const {
    Prozessstart start = Global::Terminal::Pseudokonsole::StandardShell();
    if (const auto shell = studio_.Einstellung().LiesText(u"terminal.shell"); shell && !shell->empty()) {
        start.Programm = *shell;
        start.Argumente.clear();
    }
    const auto& ordner = studio_.Ordner().Ordner();
    start.Ordner = ordner.empty() ? Heimordner() : ordner;
    return start;
}

static std::u16string Kurzname(const Prozessstart& start) {
    std::u16string_view name = Pfad::Name(start.Programm);
    name.remove_suffix(Pfad::Endung(name).size());
    return std::u16string(name);
}

void TerminalFenster::NeuesTerminal() {
    const Prozessstart start = Shell();
    Oeffne(Kurzname(start), start);
    studio_.Zeige(Ref(this));
}

void TerminalFenster::BereiteVor() {
    if (terminals_.empty())
        NeuesTerminal();
}

/// Where terminals are in sight, there is one. The keyboard stays where it is.
void TerminalFenster::Belebe() {
    const auto* gruppe = Gruppe();
    if (!gruppe || gruppe->SelectedContent() != this || !terminals_.empty())
        return;
    const Prozessstart start = Shell();
    Oeffne(Kurzname(start), start);
}

/// Whoever comes from here may have changed files.
void TerminalFenster::FolgeAktivem() {
    const bool hier = studio_.Andockung().ActiveContent() == this;
    if (std::exchange(hier_, hier) && !hier)
        studio_.PruefeFremdeAenderungen();
    if (hier)
        BereiteVor();
}

// Tabs -----------------------------------------------------------------------------------------------

std::optional<int32_t> TerminalFenster::Starte(const std::u16string& titel, const Prozessstart& start) {
    if (start.Programm.empty())
        return std::nullopt;
    for (const auto& terminal : std::vector(terminals_)) // each run takes the place of the one before
        if (terminal->Beendet() && terminal->Titel() == titel)
            Schliesse(*terminal);
    const auto reiter = Oeffne(titel, start);
    studio_.Zeige(Ref(this));
    return reiter->ProzessId();
}

bool TerminalFenster::Fokussiere() {
    const int32_t index = reiter_->SelectedIndex();
    return index < 0 || terminals_[size_t(index)]->Ansicht().Focus();
}

namespace {

constexpr UI::RessourcenSchluessel<Ref<TerminalFarbschema>> Farben{u"Studio.TerminalFarben"};

/// Terminals are as light as the window.
const struct Schemawert : UI::Themes::Themenwert {
    Schemawert() : Themenwert(Farben) {}
    bool Trage(UI::ResourceDictionary& ressourcen, const UI::Themes::Variante& variante) const override {
        ressourcen.Setze(Farben, variante.Dunkel ? TerminalFarbschema::Dunkel() : TerminalFarbschema::Hell());
        return true;
    }
} farben;

} // namespace

/// The middle button on its tab ends a terminal.
Ref<TerminalReiter> TerminalFenster::Oeffne(std::u16string titel, Prozessstart start) {
    const auto terminal = terminals_.emplace_back(Neu<TerminalReiter>(std::move(titel)));
    terminal->Ansicht().SetStyle(UI::Stil<TerminalView>({{TerminalView::FarbschemaProperty, Farben}}));
    auto kopf = Neu<TabItem>();
    kopf->SetHeader(terminal->Kopf());
    kopf->SetContent(Ref<Objekt>(&terminal->Ansicht()));
    terminal->KopfGeaendert += [k = Schwach<TabItem>(kopf), t = terminal.get()] {
        if (const auto kopf = k.Hole()) // it may be closed before its program has ended
            kopf->SetHeader(t->Kopf());
    };
    kopf->AddHandler(PointerReleasedEvent,
                     [this, t = terminal.get()](UIElement&, UI::Eingabe::PointerEventArgs& e) {
                         if (e.GeaenderteTaste == UI::Eingabe::ZeigerTasten::Mitte)
                             Schliesse(*t);
                         else
                             Fokussiere();
                     });
    reiter_->Items().Add(kopf);
    reiter_->SetSelectedIndex(int32_t(terminals_.size()) - 1);
    Nebenbei(terminal->Starte(std::move(start)));
    return terminal;
}

void TerminalFenster::Schliesse(TerminalReiter& terminal) {
    const auto ort = std::ranges::find_if(terminals_, [&](const auto& t) { return t == &terminal; });
    if (ort == terminals_.end())
        return;
    const Ref<TerminalReiter> halt = *ort;
    Nebenbei(halt->BeendeAsync());
    const int32_t index = int32_t(ort - terminals_.begin());
    terminals_.erase(ort);
    reiter_->Items().RemoveAt(index);
}

void TerminalFenster::Beende(std::vector<Aufgabe<>>& enden) {
    for (const auto& terminal : terminals_)
        enden.push_back(terminal->BeendeAsync());
}

} // namespace Tervan::Studio::App
