/*
 * Shows the diagnostics of a DiagnosenSammlung as a list that can be narrowed by file and by
 * severity. Aktualisiere does the whole work each time: it takes the chosen scope, counts,
 * filters, sorts and turns each finding into one line of text. Row i of the list belongs to
 * gezeigte_[i], and Oeffne relies on that to report the chosen finding through Geoeffnet.
 * AktualisiereSpaeter gathers quick calls into one refresh by means of generation_.
 */
#include "app/fenster/FehlerListe.h"

#include "app/fenster/Nebenbei.h"
#include "basis/Meldung.h"
#include "basis/Pfad.h"
#include "basis/Text.h"
#include "global/lsp/Dateiuri.h"
#include "ui/core/eingabe/GestenEventArgs.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::DockPanel;
using UI::Layout::StackPanel;

namespace {

// A URI that stands for no path is used as it is, so such findings can still be sorted, compared
// and shown.
std::u16string PfadVon(const SprachDiagnose& d) { return Global::Dateiuri::Pfad(d.Uri).value_or(d.Uri); }

// Orders by severity, then by file name without regard to case, then by full path, line and
// column. The path comes before the line so that "a/main.cpp" and "b/main.cpp" don't mix their
// findings.
bool StehtVor(const SprachDiagnose& a, const SprachDiagnose& b) {
    const std::u16string pa = PfadVon(a), pb = PfadVon(b);
    if (a.Schwere != b.Schwere)
        return a.Schwere < b.Schwere;
    if (const int folge = Vergleiche(Pfad::Name(pa), Pfad::Name(pb), GrossKlein::Egal))
        return folge < 0;
    return std::tie(pa, a.Bereich.Start.Line, a.Bereich.Start.Character) <
           std::tie(pb, b.Bereich.Start.Line, b.Bereich.Start.Character);
}

/// Servers write their notes below a message.
std::u16string_view ErsteZeile(std::u16string_view text) {
    // Without a line break, find_first_of gives npos and the whole text remains.
    return text.substr(0, text.find_first_of(u"\r\n"));
}

std::u16string Zeile(const SprachDiagnose& d) {
    const std::u16string_view symbol = d.Schwere == DiagnoseSchwere::Fehler    ? u"✕"
                                       : d.Schwere == DiagnoseSchwere::Warnung ? u"⚠"
                                                                               : u"ℹ";
    const std::u16string code = d.Code ? *d.Code + u"  " : std::u16string();
    return Verbinde(symbol, u"  ", code, ErsteZeile(d.Meldung), u"  –  ", Pfad::Name(PfadVon(d)), u" (",
                    d.Bereich.Start.Line + 1, u", ", d.Bereich.Start.Character + 1, u")  ", d.Sprache);
}

// Only 1 takes the singular, so none is "0 Warnungen".
std::u16string Anzahl(int32_t anzahl, std::u16string_view eine, std::u16string_view viele) {
    return Verbinde(anzahl, u" ", anzahl == 1 ? eine : viele);
}

} // namespace

void FehlerListe::Aufbau() {
    DockPane::Aufbau();
    SetId(u"studio.fehlerliste");
    SetTitle(u"Fehlerliste");
    auto schalter = Neu<StackPanel>();
    schalter->SetOrientation(UI::Layout::Orientation::Horizontal);
    bereich_->SetMinWidth(200);
    bereich_->SetMargin({8, 4, 4, 4});
    // ImBereich goes by the index of these entries: 0 is everything, 1 the open files, 2 the one
    // in front. A new order here needs the same change there.
    for (const char16_t* name : {u"Gesamte Projektmappe", u"Offene Dokumente", u"Aktuelles Dokument"})
        bereich_->Items().Add(name);
    // Chosen before the handler is attached. Otherwise the change would call Aktualisiere while
    // the three switches below are still null.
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
    liste_->AddHandler(UI::UIElement::TappedEvent,
                       [this](UI::UIElement&, UI::Eingabe::TappedEventArgs&) { Oeffne(); });
    // The preview event comes before the list deals with the key itself. Enter counts as handled
    // only if a finding was opened; otherwise it goes its usual way.
    liste_->AddHandler(UI::UIElement::PreviewKeyDownEvent,
                       [this](UI::UIElement&, UI::Eingabe::KeyEventArgs& e) {
                           if (e.Key == UI::Eingabe::Key::Enter)
                               e.Handled = Oeffne();
                       });
    DockPanel::SetDock(*schalter, UI::Layout::Dock::Top);
    auto flaeche = Neu<DockPanel>();
    flaeche->FuegeHinzu(schalter);
    flaeche->FuegeHinzu(liste_);
    SetContent(Ref<Objekt>(flaeche));
    Aktualisiere();
}

// Everything that is neither error nor warning falls to the third switch, just as Zeile gives it
// the third symbol.
const FehlerListe::Schalter& FehlerListe::SchalterVon(DiagnoseSchwere schwere) const {
    return schwere == DiagnoseSchwere::Fehler    ? fehler_
           : schwere == DiagnoseSchwere::Warnung ? warnungen_
                                                 : meldungen_;
}

std::vector<SprachDiagnose> FehlerListe::ImBereich() const {
    auto alle = diagnosen_->Alle();
    std::vector<std::u16string> pfade;
    // If the function for the chosen scope isn't set, all findings are shown.
    if (bereich_->SelectedIndex() == 1 && OffeneDateien)
        pfade = OffeneDateien();
    else if (bereich_->SelectedIndex() == 2 && AktuelleDatei)
        pfade = {AktuelleDatei()};
    else
        return alle;
    // Paths must match exactly. If no file is in front, the only path is empty, and findings in
    // files drop out.
    std::erase_if(alle, [&](const SprachDiagnose& d) { return std::ranges::count(pfade, PfadVon(d)) == 0; });
    return alle;
}

void FehlerListe::Aktualisiere() {
    // Makes any delayed refresh still waiting give up, since this one already shows the latest
    // state.
    generation_++;
    const int32_t alterIndex = liste_->SelectedIndex();
    // Kept as a copy, because gezeigte_ is about to be replaced and the same finding may land on
    // another row.
    std::optional<SprachDiagnose> gewaehlte;
    if (alterIndex >= 0 && size_t(alterIndex) < gezeigte_.size())
        gewaehlte = gezeigte_[size_t(alterIndex)];

    gezeigte_ = ImBereich();
    // Counted before the switches filter, so a switch that is off still tells how many findings it
    // hides.
    std::map<ToggleButton*, int32_t> anzahl;
    for (const SprachDiagnose& d : gezeigte_)
        anzahl[SchalterVon(d.Schwere).get()]++;
    fehler_->SetContent(Anzahl(anzahl[fehler_.get()], u"Fehler", u"Fehler"));
    warnungen_->SetContent(Anzahl(anzahl[warnungen_.get()], u"Warnung", u"Warnungen"));
    meldungen_->SetContent(Anzahl(anzahl[meldungen_.get()], u"Meldung", u"Meldungen"));

    std::erase_if(gezeigte_,
                  [&](const SprachDiagnose& d) { return SchalterVon(d.Schwere)->IsChecked() != true; });
    std::ranges::stable_sort(gezeigte_, StehtVor);
    auto zeilen = Neu<UI::ObservableCollection>();
    for (const SprachDiagnose& d : gezeigte_)
        zeilen->Add(Zeile(d));
    liste_->SetItemsSource(zeilen);
    // Looks for the same finding again: if it was in row 3 and two rows above it went away, row 1
    // is selected. If it is gone, nothing is selected here.
    if (gewaehlte)
        if (const auto ort = std::ranges::find(gezeigte_, *gewaehlte); ort != gezeigte_.end())
            liste_->SetSelectedIndex(int32_t(ort - gezeigte_.begin()));
}

// Each call outdates the ones before it, so the refresh waits for a pause. Calls at 0, 50 and 120
// lead to one refresh, at 320.
void FehlerListe::AktualisiereSpaeter() { Nebenbei(AktualisiereNach(Ref(this), ++generation_)); }

// Static, with a Ref of its own, so that the list outlives the wait even if its pane is closed.
Aufgabe<> FehlerListe::AktualisiereNach(Ref<FehlerListe> ich, int32_t generation) {
    co_await Verzoegerung(200);
    if (ich->generation_ == generation)
        ich->Aktualisiere();
}

bool FehlerListe::Oeffne() {
    const int32_t index = liste_->SelectedIndex();
    if (index < 0 || size_t(index) >= gezeigte_.size())
        return false;
    // Passes on a copy: a listener may cause a refresh, which replaces gezeigte_ and would leave a
    // reference into it dangling.
    Geoeffnet(SprachDiagnose(gezeigte_[size_t(index)]));
    return true;
}

} // namespace Tervan::Studio::App
