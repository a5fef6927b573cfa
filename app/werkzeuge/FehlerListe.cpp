#include "app/werkzeuge/FehlerListe.h"

#include "app/fenster/EditorDokument.h"
#include "app/fenster/Nebenbei.h"
#include "app/fenster/Oberflaeche.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/tabelle/DataGridEreignisse.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/tabellendaten/Sortierlauf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;
using UI::Layout::StackPanel;

// In the studio -------------------------------------------------------------------------------------

static Ref<Werkzeugfenster> ImStudio(IStudio& studio) {
    auto liste = Neu<FehlerListe>(Ref(&studio.Diagnosen()));
    liste->OffeneDateien = [&studio] {
        std::vector<std::u16string> pfade;
        for (const auto& editor : studio.Editoren())
            pfade.push_back(editor->Pfad());
        return pfade;
    };
    liste->AktuelleDatei = [&studio] {
        const auto editor = studio.AktiverEditor();
        return editor ? editor->Pfad() : std::u16string();
    };
    liste->Geoeffnet += [&studio](const SprachDiagnose& d) { studio.Springe(d.Uri, d.Bereich); };
    studio.Diagnosen().Geaendert += [ui = studio.Bruecke()](const std::u16string&) {
        ui->Auf([](IStudio& studio) { studio.Werkzeug<FehlerListe>().AktualisiereSpaeter(); });
    };
    return liste;
}

static const Werkzeug<FehlerListe> werkzeug({.Id = u"studio.fehlerliste",
                                             .Titel = u"Fehlerliste",
                                             .Platz = Werkzeugplatz::Unten,
                                             .Rang = 10,
                                             .Befehl = u"studio.ansicht.fehlerliste"},
                                            ImStudio);

// A row -------------------------------------------------------------------------------------------

FehlerEintrag::FehlerEintrag(SprachDiagnose diagnose)
    : Diagnose(std::move(diagnose)), Pfad(Dateiuri::Pfad(Diagnose.Uri).value_or(Diagnose.Uri)) {}

std::u16string_view FehlerEintrag::Symbol() const {
    return Diagnose.Schwere == DiagnoseSchwere::Fehler    ? u"✕"
           : Diagnose.Schwere == DiagnoseSchwere::Warnung ? u"⚠"
                                                          : u"ℹ";
}

std::u16string FehlerEintrag::Beschreibung() const {
    return Diagnose.Meldung.substr(0, Diagnose.Meldung.find_first_of(u"\r\n"));
}

std::u16string FehlerEintrag::Datei() const { return std::u16string(Tervan::Pfad::Name(Pfad)); }

bool FehlerEintrag::StehtVor(const FehlerEintrag& anderer) const {
    if (Diagnose.Schwere != anderer.Diagnose.Schwere)
        return Diagnose.Schwere < anderer.Diagnose.Schwere;
    if (const int folge = Vergleiche(Datei(), anderer.Datei(), GrossKlein::Egal))
        return folge < 0;
    return std::tuple(std::u16string_view(Pfad), Zeile(), Spalte()) <
           std::tuple(std::u16string_view(anderer.Pfad), anderer.Zeile(), anderer.Spalte());
}

// The list ------------------------------------------------------------------------------------------

namespace {

std::u16string Anzahl(int32_t anzahl, std::u16string_view eine, std::u16string_view viele) {
    return Verbinde(anzahl, u" ", anzahl == 1 ? eine : viele);
}

template <typename T>
void Spalte(DataGrid& tabelle, const char16_t* kopf, double breite, T (*wert)(FehlerEintrag&)) {
    auto spalte = Neu<DataGridTextColumn>();
    spalte->SetHeader(Verpacke(kopf));
    spalte->SetWidth(UI::Layout::GridLength::Pixel(breite));
    spalte->SetBinding(Zellbindung::Aus(
        UI::Bindung::BindingPath::Stufe<FehlerEintrag, T>(*kopf ? kopf : u"Symbol", wert), false));
    tabelle.Columns().Add(spalte);
}

} // namespace

void FehlerListe::BaueTabelle() {
    using E = FehlerEintrag;
    using Text = std::u16string;
    auto& t = *tabelle_;
    t.Automation().SetName(u"Fehlerliste");
    t.SetIsReadOnly(true);
    t.SetRowHeight(26); // the place below the editor is low
    t.Resources().Setze(UI::Themes::Tabelle::ZellAbstand, {6, 0, 6, 0});
    Spalte<Text>(t, u"", 40, [](E& e) { return Text(e.Symbol()); });
    Spalte<Text>(t, u"Code", 90, [](E& e) { return e.Diagnose.Code.value_or(u""); });
    Spalte<Text>(t, u"Beschreibung", 520, [](E& e) { return e.Beschreibung(); });
    Spalte<Text>(t, u"Datei", 160, [](E& e) { return e.Datei(); });
    Spalte<int32_t>(t, u"Zeile", 60, [](E& e) { return e.Zeile(); });
    Spalte<int32_t>(t, u"Spalte", 60, [](E& e) { return e.Spalte(); });
    Spalte<Text>(t, u"Sprache", 110, [](E& e) { return e.Diagnose.Sprache; });
    t.AddHandler(DataGrid::SortingEvent, [this](UIElement&, DataGridSortingEventArgs& e) {
        SortiereNach(*e.Column);
        e.Handled = true;
    });
    for (const auto* klick : {&TappedEvent, &DoubleTappedEvent}) // the second press brings the keyboard back
        t.Flaeche().AddHandler(*klick, [this](UIElement&, UI::Eingabe::TappedEventArgs&) { Oeffne(); });
    t.AddHandler(PreviewKeyDownEvent, [this](UIElement&, UI::Eingabe::KeyEventArgs& e) {
        if (e.Key == UI::Eingabe::Key::Enter)
            e.Handled = Oeffne();
    });
}

void FehlerListe::Aufbau() {
    Werkzeugfenster::Aufbau();
    auto schalter = Neu<StackPanel>();
    schalter->SetOrientation(UI::Layout::Orientation::Horizontal);
    bereich_->Automation().SetName(u"Fehler anzeigen von");
    bereich_->SetMinWidth(200);
    bereich_->SetMargin({8, 4, 4, 4});
    for (const char16_t* name : {u"Gesamte Projektmappe", u"Offene Dokumente", u"Aktuelles Dokument"})
        bereich_->Items().Add(name);
    bereich_->SetSelectedIndex(0);
    bereich_->AddHandler(Selector::SelectionChangedEvent,
                         [this](UI::UIElement&, SelectionChangedEventArgs&) { Aktualisiere(); });
    schalter->FuegeHinzu(bereich_);
    for (Schalter* s : {&fehler_, &warnungen_, &meldungen_}) {
        *s = Neu<ToggleButton>();
        (*s)->SetIsChecked(true);
        (*s)->SetMargin({4, 4, 4, 4});
        (*s)->SetPadding({8, 2, 8, 2});
        (*s)->AddHandler(ButtonBase::ClickEvent,
                         [this](UI::UIElement&, UI::RoutedEventArgs&) { Aktualisiere(); });
        schalter->FuegeHinzu(*s);
    }
    DockPanel::SetDock(*schalter, UI::Layout::Dock::Top);
    DockPanel::SetDock(*hinweis_, UI::Layout::Dock::Top);
    hinweis_->SetMargin({6, 2, 6, 2});
    BaueTabelle();
    auto flaeche = Neu<DockPanel>();
    flaeche->FuegeHinzu(schalter);
    flaeche->FuegeHinzu(hinweis_);
    flaeche->FuegeHinzu(tabelle_);
    SetContent(Ref<Objekt>(flaeche));
    Aktualisiere();
}

const FehlerListe::Schalter& FehlerListe::SchalterVon(DiagnoseSchwere schwere) const {
    return schwere == DiagnoseSchwere::Fehler    ? fehler_
           : schwere == DiagnoseSchwere::Warnung ? warnungen_
                                                 : meldungen_;
}

FehlerListe::Eintraege FehlerListe::ImBereich() const {
    std::optional<std::vector<std::u16string>> pfade;
    if (bereich_->SelectedIndex() == 1 && OffeneDateien)
        pfade = OffeneDateien();
    else if (bereich_->SelectedIndex() == 2 && AktuelleDatei)
        pfade = {AktuelleDatei()};
    Eintraege eintraege;
    for (SprachDiagnose& diagnose : diagnosen_->Alle())
        eintraege.push_back(Neu<FehlerEintrag>(std::move(diagnose)));
    if (pfade)
        std::erase_if(eintraege, [&](const auto& e) { return std::ranges::count(*pfade, e->Pfad) == 0; });
    return eintraege;
}

void FehlerListe::Aktualisiere() {
    generation_++;
    auto eintraege = ImBereich();
    std::map<ToggleButton*, int32_t> anzahl;
    for (const auto& e : eintraege)
        anzahl[SchalterVon(e->Diagnose.Schwere).get()]++;
    fehler_->SetContent(Anzahl(anzahl[fehler_.get()], u"Fehler", u"Fehler"));
    warnungen_->SetContent(Anzahl(anzahl[warnungen_.get()], u"Warnung", u"Warnungen"));
    meldungen_->SetContent(Anzahl(anzahl[meldungen_.get()], u"Meldung", u"Meldungen"));
    std::erase_if(eintraege,
                  [&](const auto& e) { return SchalterVon(e->Diagnose.Schwere)->IsChecked() != true; });
    Ordne(eintraege);
    Zeige(eintraege);

    const int32_t weitere = diagnosen_->Gekuerzt();
    hinweis_->SetText(Verbinde(u"Es werden nicht alle Diagnosen gezeigt (", weitere, u" weitere)."));
    hinweis_->SetVisibility(weitere > 0 ? UI::Visibility::Visible : UI::Visibility::Collapsed);
}

/// Not left to the table, which forgets the order with each new list, and so with each key typed.
void FehlerListe::SortiereNach(DataGridColumn& spalte) {
    const bool absteigend = spalte.SortDirection() == ListSortDirection::Ascending;
    if (sortierspalte_)
        sortierspalte_->SetSortDirection(std::nullopt);
    sortierspalte_ = Ref(&spalte);
    spalte.SetSortDirection(absteigend ? ListSortDirection::Descending : ListSortDirection::Ascending);
    Aktualisiere();
}

void FehlerListe::Ordne(Eintraege& eintraege) const {
    std::ranges::stable_sort(eintraege, [](const auto& a, const auto& b) { return a->StehtVor(*b); });
    if (!sortierspalte_)
        return;
    const bool absteigend = sortierspalte_->SortDirection() == ListSortDirection::Descending;
    Sortierlauf lauf;
    std::ranges::stable_sort(eintraege, [&](const auto& a, const auto& b) {
        const int folge = sortierspalte_->Vergleiche(lauf, a.get(), b.get());
        return absteigend ? folge > 0 : folge < 0;
    });
}

/// What was selected stays so.
void FehlerListe::Zeige(const Eintraege& eintraege) {
    const Ref<FehlerEintrag> gewaehlter(Gewaehlter());
    auto zeilen = Neu<UI::ObservableCollection>();
    int32_t index = -1;
    for (const auto& e : eintraege) {
        if (index < 0 && gewaehlter && e->Diagnose == gewaehlter->Diagnose)
            index = zeilen->Count();
        zeilen->Add(e);
    }
    tabelle_->SetItemsSource(zeilen);
    tabelle_->SetSelectedIndex(index);
}

FehlerEintrag* FehlerListe::Gewaehlter() const {
    return Als<FehlerEintrag>(tabelle_->ZeileBei(tabelle_->SelectedIndex()));
}

void FehlerListe::AktualisiereSpaeter() { Nebenbei(AktualisiereNach(++generation_)); }

Aufgabe<> FehlerListe::AktualisiereNach(int32_t generation) {
    const Ref ich(this);
    co_await Verzoegerung(200);
    if (generation_ == generation)
        Aktualisiere();
}

bool FehlerListe::Oeffne() {
    const Ref<FehlerEintrag> eintrag(Gewaehlter());
    if (eintrag)
        Geoeffnet(eintrag->Diagnose);
    return eintrag != nullptr;
}

} // namespace Tervan::Studio::App
