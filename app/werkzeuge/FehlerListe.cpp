/*
 * Lists the findings of all files in a table, filtered by scope and severity. LiesFunde compares
 * the collection with what it saw last and updates eintraege_, which holds every entry in sorted
 * order; Aktualisiere filters and counts these, and Zeige hands them to the table without losing
 * the selection. Ordnung gives the one order that both eintraege_ and the table follow. Changes
 * that come in bursts go through AktualisiereSpaeter, and ImStudio connects the list with the
 * studio.
 */
#include "app/werkzeuge/FehlerListe.h"

#include "app/fenster/Aufgabenwerk.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/werkzeuge/Werkzeugtabelle.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "basis/text/Text.h"
#include "ui/controls/tabelle/DataGridEreignisse.h"
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;
using UI::Layout::StackPanel;

// In the studio -------------------------------------------------------------------------------------

static Ref<Werkzeugfenster> ImStudio(IStudio& studio) {
    auto liste = Neu<FehlerListe>(Ref(&studio.Diagnosen()));
    // The list itself knows no studio: it asks for files through these functions and reports a
    // chosen finding through Geoeffnet.
    liste->OffeneDateien = [&studio] {
        std::vector<std::u16string> pfade;
        for (const auto& editor : studio.Editoren())
            pfade.push_back(editor->Programmpfad());
        return pfade;
    };
    liste->AktuelleDatei = [&studio] {
        const auto editor = studio.AktiverEditor();
        return editor ? editor->Programmpfad() : std::u16string();
    };
    liste->Geoeffnet += [&studio](const SprachDiagnose& d) { studio.Springe(d.Uri, d.Bereich); };
    // Captures the bridge and not the studio, which comes back as the argument when the call is
    // carried out.
    studio.Diagnosen().Geaendert += [ui = studio.Bruecke()](const std::u16string&) {
        ui->Neuestes(u"fehlerliste",
                     [](IStudio& studio) { studio.Werkzeug<FehlerListe>().AktualisiereSpaeter(); });
    };
    studio.Aufgaben().FehlerGefunden += [&studio] {
        auto& liste = studio.Werkzeug<FehlerListe>();
        // At once and not through AktualisiereSpaeter, so that the errors are already in the list
        // when the window comes up.
        liste.Aktualisiere();
        studio.ZeigeNebenbei(liste, studio.Aufgaben().BenutzerWartet());
    };
    studio.AktivGewechselt += {liste.get(), &FehlerListe::DateienGewechselt};
    studio.DokumentGeschlossen +=
        [&studio](EditorDokument&) { studio.Werkzeug<FehlerListe>().DateienGewechselt(); };
    return liste;
}

static const Werkzeug<FehlerListe> werkzeug({.Id = u"studio.fehlerliste",
                                             .Platz = Werkzeugplatz::Unten,
                                             .Rang = 10,
                                             .Befehl = u"studio.ansicht.fehlerliste"},
                                            ImStudio);

// A row -------------------------------------------------------------------------------------------

FehlerEintrag::FehlerEintrag(DiagnosenSammlung::Funde funde, size_t nummer)
    : Funde(std::move(funde)), Diagnose((*Funde)[nummer]),
      Pfad(Dateiuri::Pfad(Diagnose.Uri).value_or(Diagnose.Uri)), datei_(Tervan::Pfad::Name(Pfad)) {}

// Whatever is neither an error nor a warning shares the last sign.
std::u16string_view FehlerEintrag::Symbol() const {
    return Diagnose.Schwere == DiagnoseSchwere::Fehler    ? u"✕"
           : Diagnose.Schwere == DiagnoseSchwere::Warnung ? u"⚠"
                                                          : u"ℹ";
}

// Only the first line fits a row. Without a line break the position is npos, and the whole message
// is taken.
std::u16string FehlerEintrag::Beschreibung() const {
    return Diagnose.Meldung.substr(0, Diagnose.Meldung.find_first_of(u"\r\n"));
}

bool FehlerEintrag::StehtVor(const FehlerEintrag& anderer) const {
    if (Diagnose.Schwere != anderer.Diagnose.Schwere)
        return Diagnose.Schwere < anderer.Diagnose.Schwere;
    // The name goes before the path, ignoring case. Files of the same name in two folders come out
    // equal here and are kept apart by the path below.
    if (const int folge = Vergleiche(Datei(), anderer.Datei(), GrossKlein::Egal))
        return folge < 0;
    // Line and column are compared as numbers, so 9 comes before 12. The address comes last and
    // decides between findings that are alike in everything else.
    auto stelle = [](const FehlerEintrag& e) {
        return std::tuple(std::u16string_view(e.Pfad), e.Zeile(), e.Spalte(),
                          std::u16string_view(e.Diagnose.Sprache), &e.Diagnose);
    };
    return stelle(*this) < stelle(anderer);
}

// The list ------------------------------------------------------------------------------------------

namespace {

std::u16string Anzahl(int32_t anzahl, std::u16string_view eine, std::u16string_view viele) {
    // Only 1 takes the singular: "1 Warnung", but "0 Warnungen" and "2 Warnungen".
    return Verbinde(anzahl, u" ", anzahl == 1 ? eine : viele);
}

/// Shows signs, and sorts by what they stand for. What is read aloud or copied is the word for them.
class Schwerespalte final : public DataGridTextColumn {
    TERVAN_KLASSE(Schwerespalte, DataGridTextColumn, u"Tervan.Studio.App")

public:
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur&) override {
        const DiagnoseSchwere schwere = static_cast<FehlerEintrag&>(*item).Diagnose.Schwere;
        const std::u16string_view wort = schwere == DiagnoseSchwere::Fehler    ? u"Fehler"
                                         : schwere == DiagnoseSchwere::Warnung ? u"Warnung"
                                                                               : u"Meldung";
        // Copies no more than the target can hold and returns how much that was; a longer word is
        // cut.
        return wort.copy(ziel.data(), ziel.size());
    }
    // Compares the severities themselves, as the signs would sort by their character codes. The
    // result is negative if a has the lower value, which StehtVor puts first too.
    int Vergleiche(Sortierlauf&, Objekt* a, Objekt* b) override {
        const auto schwere = [](Objekt* e) { return static_cast<FehlerEintrag&>(*e).Diagnose.Schwere; };
        return int(schwere(a)) - int(schwere(b));
    }
};

/// The number of the button: hints and messages share one.
size_t StufeVon(DiagnoseSchwere schwere) { return size_t(std::clamp(int32_t(schwere), 1, 3) - 1); }

} // namespace

void FehlerListe::BaueTabelle() {
    using E = FehlerEintrag;
    auto& t = *tabelle_;
    t.Automation().SetName(u"Fehlerliste");
    t.SetIsReadOnly(true);
    t.SetItemsSource(zeilen_);
    MacheNiedrig(t);
    auto& spalten = t.Columns();
    spalten.Add(Spalte<E, Schwerespalte>(u"", 40, &E::Symbol));
    spalten.Add(Spalte<E>(u"Code", 90, [](E& e) { return e.Diagnose.Code.value_or(u""); }));
    spalten.Add(Spalte<E>(u"Beschreibung", 520, &E::Beschreibung));
    spalten.Add(Spalte<E>(u"Datei", 160, [](E& e) { return Anzeigename(e.Datei(), e.Datei().size()); }));
    spalten.Add(Spalte<E>(u"Zeile", 60, &E::Zeile));
    spalten.Add(Spalte<E>(u"Spalte", 60, &E::Spalte));
    spalten.Add(Spalte<E>(u"Sprache", 110, [](E& e) { return e.Diagnose.Sprache; }));
    // Handled keeps the table from sorting by itself; the direction shown in the column header is
    // then set by SortiereNach.
    t.AddHandler(DataGrid::SortingEvent, [this](UIElement&, DataGridSortingEventArgs& e) {
        SortiereNach(*e.Column);
        e.Handled = true;
    });
    BeiWahl<E>(t, [this](E& e) { Geoeffnet(e.Diagnose); });
}

void FehlerListe::Aufbau() {
    Werkzeugfenster::Aufbau();
    auto schalter = Neu<StackPanel>();
    schalter->SetOrientation(UI::Layout::Orientation::Horizontal);
    bereich_->Automation().SetName(u"Fehler anzeigen von");
    bereich_->SetMinWidth(200);
    bereich_->SetMargin({8, 4, 4, 4});
    // Bereich goes by these positions: 0 is everything, 1 the open files, 2 the current one.
    for (const char16_t* name : {u"Gesamte Projektmappe", u"Offene Dokumente", u"Aktuelles Dokument"})
        bereich_->Items().Add(name);
    // Before the handler is attached, so this first choice doesn't call Aktualisiere while the
    // table isn't built yet.
    bereich_->SetSelectedIndex(0);
    bereich_->AddHandler(Selector::SelectionChangedEvent,
                         [this](UI::UIElement&, SelectionChangedEventArgs&) { Aktualisiere(); });
    schalter->FuegeHinzu(bereich_);
    // The position in schalter_ is the number that StufeVon gives: errors, warnings, then the
    // rest. All are switched on at first, so nothing is hidden.
    for (auto& s : schalter_) {
        s = Neu<ToggleButton>();
        s->SetIsChecked(true);
        s->SetMargin({4, 4, 4, 4});
        s->SetPadding({8, 2, 8, 2});
        s->AddHandler(ButtonBase::ClickEvent,
                      [this](UI::UIElement&, UI::RoutedEventArgs&) { Aktualisiere(); });
        schalter->FuegeHinzu(s);
    }
    DockPanel::SetDock(*schalter, UI::Layout::Dock::Top);
    DockPanel::SetDock(*hinweis_, UI::Layout::Dock::Top);
    hinweis_->SetMargin({6, 2, 6, 2});
    BaueTabelle();
    auto flaeche = Neu<DockPanel>();
    flaeche->FuegeHinzu(schalter);
    flaeche->FuegeHinzu(hinweis_);
    // Added last, without a dock of its own, so it takes the space that the switches and the hint
    // leave.
    flaeche->FuegeHinzu(tabelle_);
    SetContent(Ref<Objekt>(flaeche));
    Aktualisiere();
}

/// The worst first, or by the column that the user has chosen.
UI::Abgleichliste::Ordnung FehlerListe::Ordnung() const {
    auto vor = [](Objekt& a, Objekt& b) {
        return static_cast<FehlerEintrag&>(a).StehtVor(static_cast<FehlerEintrag&>(b));
    };
    if (!sortierspalte_)
        return vor;
    // Read now and kept in the function returned, so after a change of direction Ordnung has to be
    // called again.
    const bool absteigend = sortierspalte_->SortDirection() == ListSortDirection::Descending;
    // The algorithms copy their comparison; the shared pointer lets all copies use the same
    // Sortierlauf.
    return [=, spalte = sortierspalte_, lauf = std::make_shared<Sortierlauf>()](Objekt& a, Objekt& b) {
        const int folge = spalte->Vergleiche(*lauf, &a, &b);
        // Ascending, a folge of -1 gives false == false, so a comes first; descending, a folge of
        // 1 does. Equal values fall back on the usual order, which isn't reversed.
        return folge ? (folge > 0) == absteigend : vor(a, b);
    };
}

/// Not left to the table, for which the findings of a file that come anew would be a reason to sort all.
void FehlerListe::SortiereNach(UI::Controls::DataGridColumn& spalte) {
    // The first click on a column sorts upwards, the second downwards, the third upwards again.
    // This must be read before the next step, which clears the direction of the old column,
    // possibly the same one.
    const bool absteigend = spalte.SortDirection() == ListSortDirection::Ascending;
    if (sortierspalte_)
        sortierspalte_->SetSortDirection(std::nullopt);
    sortierspalte_ = Ref(&spalte);
    spalte.SetSortDirection(absteigend ? ListSortDirection::Descending : ListSortDirection::Ascending);
    // ReiheEin expects eintraege_ to be in the current order, which has just changed. So the list
    // is emptied and all its entries go in as new ones.
    ReiheEin(std::exchange(eintraege_, {}));
    Aktualisiere();
}

/// Whatever hasn't changed keeps its entries, and they their places.
void FehlerListe::LiesFunde() {
    auto funde = diagnosen_->Alle();
    // The differences and the binary search below need sorted lists. If it was {A, B} and is now
    // {B, C}, alte becomes {A} and neue {C}, and the entries of B aren't touched.
    std::ranges::sort(funde);
    std::vector<DiagnosenSammlung::Funde> alte, neue;
    std::ranges::set_difference(funde_, funde, std::back_inserter(alte));
    std::ranges::set_difference(funde, funde_, std::back_inserter(neue));
    funde_ = std::move(funde);
    if (alte.empty() && neue.empty())
        return;
    // Each entry knows the list it came from, so all findings of a replaced list go at once.
    std::erase_if(eintraege_, [&](const auto& e) {
        return std::ranges::binary_search(alte, static_cast<FehlerEintrag&>(*e).Funde);
    });
    Eintraege dazu;
    for (const auto& liste : neue)
        for (size_t i = 0; i < liste->size(); i++)
            dazu.push_back(Neu<FehlerEintrag>(liste, i));
    // Only after the old entries are gone, so findings that came anew don't stand beside their
    // predecessors.
    ReiheEin(std::move(dazu));
}

// Merges new entries into the sorted eintraege_ instead of sorting everything. With 1, 4, 6 there
// and 5, 2 new, it sorts the new ones to 2, 5, then takes 1, adds 2, takes 4, adds 5 and takes 6.
void FehlerListe::ReiheEin(Eintraege neue) {
    const auto vor = [vor = Ordnung()](const auto& a, const auto& b) { return vor(*a, *b); };
    std::ranges::sort(neue, vor);
    Eintraege alle;
    alle.reserve(eintraege_.size() + neue.size());
    auto naechster = eintraege_.begin();
    // Moves the old entries up to ort across and goes on from there, so each is moved exactly
    // once.
    auto nimmBis = [&](auto ort) {
        alle.insert(alle.end(), std::make_move_iterator(naechster), std::make_move_iterator(ort));
        naechster = ort;
    };
    for (auto& neuer : neue) {
        // The search can begin at naechster because the new entries are sorted as well. Those that
        // compare equal go behind the old ones.
        nimmBis(std::upper_bound(naechster, eintraege_.end(), neuer, vor));
        alle.push_back(std::move(neuer));
    }
    nimmBis(eintraege_.end());
    eintraege_ = std::move(alle);
}

/// The paths of the files whose findings are wanted; nothing stands for all.
std::optional<std::vector<std::u16string>> FehlerListe::Bereich() const {
    // A scope whose function isn't set is treated like the whole solution.
    if (bereich_->SelectedIndex() == 1 && OffeneDateien)
        return OffeneDateien();
    if (bereich_->SelectedIndex() != 2 || !AktuelleDatei)
        return std::nullopt;
    const std::u16string datei = AktuelleDatei();
    // An empty list lets nothing through, unlike nullopt, which doesn't filter at all.
    return datei.empty() ? std::vector<std::u16string>() : std::vector{datei}; // some findings are in no file
}

void FehlerListe::Aktualisiere() {
    LiesFunde();
    const auto pfade = Bereich();
    std::array<bool, 3> gewuenscht;
    std::ranges::transform(schalter_, gewuenscht.begin(),
                           [](const auto& s) { return s->IsChecked() == true; });
    std::array<int32_t, 3> anzahl{};
    Eintraege gezeigte;
    for (const auto& eintrag : eintraege_) {
        const auto& e = static_cast<FehlerEintrag&>(*eintrag);
        if (pfade && std::ranges::count(*pfade, e.Pfad) == 0)
            continue;
        // Severity 1 becomes 0 and 2 becomes 1, while 3 and everything above become 2, which keeps
        // the index within the three buttons.
        const size_t stufe = StufeVon(e.Diagnose.Schwere);
        // Counted before the buttons are asked, so one that is switched off still says how many it
        // hides. The scope does limit the counts.
        anzahl[stufe]++;
        if (gewuenscht[stufe])
            gezeigte.push_back(eintrag);
    }
    Zeige(std::move(gezeigte));
    schalter_[0]->SetContent(Anzahl(anzahl[0], u"Fehler", u"Fehler"));
    schalter_[1]->SetContent(Anzahl(anzahl[1], u"Warnung", u"Warnungen"));
    schalter_[2]->SetContent(Anzahl(anzahl[2], u"Meldung", u"Meldungen"));

    const int32_t weitere = diagnosen_->Gekuerzt();
    hinweis_->SetText(Verbinde(u"Es werden nicht alle Diagnosen gezeigt (", weitere, u" weitere)."));
    hinweis_->SetVisibility(weitere > 0 ? UI::Visibility::Visible : UI::Visibility::Collapsed);
}

/// What was selected stays so, also when it was found anew.
void FehlerListe::Zeige(Eintraege eintraege) {
    // Fetched before the rows change, as the table may drop the selection when the entry goes.
    const auto gewaehlter = GewaehlteZeile<FehlerEintrag>(*tabelle_);
    zeilen_->Uebernimm(std::move(eintraege), Ordnung());
    if (GewaehlteZeile<FehlerEintrag>(*tabelle_) == gewaehlter)
        return;
    const auto& zeilen = zeilen_->Stand();
    // The same finding may have come back as another entry. If it differs in any way, or nothing
    // was selected, no row is found and the selection is cleared with -1.
    const auto ort = std::ranges::find_if(zeilen, [&](const auto& e) {
        return gewaehlter && static_cast<FehlerEintrag&>(*e).Diagnose == gewaehlter->Diagnose;
    });
    tabelle_->SetSelectedIndex(ort == zeilen.end() ? -1 : int32_t(ort - zeilen.begin()));
}

void FehlerListe::AktualisiereSpaeter() {
    // Only the first wish starts the wait. Five changes within 200 milliseconds thus lead to one
    // refresh, which reads the state at its end.
    if (!std::exchange(geplant_, true))
        Nebenbei(AktualisiereNachAsync(Schwach<FehlerListe>(this)));
}

void FehlerListe::DateienGewechselt() {
    // With the whole solution shown, the open files make no difference, and the refresh is spared.
    if (Bereich())
        AktualisiereSpaeter();
}

/// Only watches the list: it asks the studio, which may go meanwhile.
Aufgabe<> FehlerListe::AktualisiereNachAsync(Schwach<FehlerListe> liste) {
    co_await Verzoegerung(200);
    if (const auto ich = liste.Hole()) {
        // Reset before the refresh, so that a change reported from now on plans another one
        // instead of being lost.
        ich->geplant_ = false;
        ich->Aktualisiere();
    }
}

} // namespace Tervan::Studio::App
