/*
 * Shows a dialog in which files or folders are picked, and offers it to windows as a service.
 * FrageAsync opens the dialog and waits; each change of folder goes through Lies, which starts a
 * reading whose deliveries arrive at Nimm, and ZeigeStand then brings texts and buttons up to
 * date. An answer leaves through Schliesse, either from the selection by way of Bestaetige and
 * PruefeAsync or from the typed path by way of OeffneAsync. Questions to the disk about typed or
 * chosen paths run on threads of their own, so after each wait the code checks whether the user
 * has meanwhile moved on.
 */
#include "ui/controls/dateidialog/Dateidialog.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/IstVerwehrt.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahlformat.h"
#include "ui/controls/dateidialog/Dateizeile.h"
#include "ui/controls/dialoge/ContentDialog.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/Button.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/listen/ListBox.h"
#include "ui/controls/suche/AutoCompleteBox.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Nebenbei.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/core/stil/Style.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/FluentGlyphe.h"

#include <ranges>

#include <fnmatch.h>

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

namespace {

constexpr size_t MaxErgebnisse = 10'000;
constexpr std::u16string_view Fehlendes = u"Das gibt es nicht.", Verwehrt = u"Der Zugriff wurde verweigert.";

// "*.*" is handled apart, since as a pattern it would demand a dot and miss names such as
// "Makefile". Case doesn't matter: "*.PNG" fits "bild.png".
bool Passt(const Dateieintrag& eintrag, const Dienste::Dateityp& typ) {
    return std::ranges::any_of(typ.Muster, [name = NachUtf8(eintrag.Name)](const auto& muster) {
        return muster == u"*.*" || fnmatch(NachUtf8(muster).c_str(), name.c_str(), FNM_CASEFOLD) == 0;
    });
}

std::u16string Zahl(double anzahl) { return ZahlText(anzahl, u"N0", Kultur::Aktuell()); }

/// Whether a file can have that name.
bool IstDateiname(std::u16string_view name) {
    // The limit counts bytes in UTF-8 and not characters: 127 times "ä" makes 254 bytes and is
    // accepted, 128 times makes 256 and isn't.
    constexpr size_t MaxBytes = 255;
    return !IstLeer(name) && name != u"." && name != u".." && name.find(u'/') == name.npos &&
           NachUtf8(name).size() <= MaxBytes;
}

/// Why a path can't be the answer; nothing when it can. Looks at the disk.
std::u16string_view Hindernis(const std::u16string& pfad, bool nurOrdner) {
    // The texts returned are all literals, so the view stays valid when it is handed from a worker
    // thread back to the dialog. An empty view means that the path will do.
    const Dateiart art = ArtVon(pfad);
    if (art == Dateiart::Fehlt)
        return IstVerwehrt(pfad) ? Verwehrt : Fehlendes;
    if (art == (nurOrdner ? Dateiart::Ordner : Dateiart::Datei))
        return {};
    return nurOrdner ? u"Das ist kein Ordner." : u"Das ist keine Datei.";
}

using Pfade = std::vector<std::u16string>;

/// The paths that begin like `text`, whose last part is to be found in `ordner`.
Aufgabe<Pfade> FindePfade(std::u16string ordner, std::u16string text, bool nurOrdner) {
    constexpr int MaxOffene = 8;
    static std::atomic<int> offene; // each key asks again, and a disk may answer none of them
    // Counted over all calls, raised here and lowered on the worker thread, hence atomic. At the
    // limit there is simply no suggestion; nothing is queued.
    if (ordner.empty() || offene >= MaxOffene)
        co_return Pfade();
    offene++;
    const auto finde = [=] {
        Pfade treffer;
        // Without a slash rfind gives npos, and adding 1 makes that 0, so the whole text is the
        // name. For "src/ba" the name begins at 4, and a folder "basis" becomes the hit
        // "src/basis/".
        const size_t name = text.rfind(u'/') + 1;
        const std::u16string anfang = text.substr(name);
        try {
            for (const auto& eintrag : LiesOrdner(ordner)) {
                const std::u16string_view kandidat = Pfad::Name(eintrag.pfad);
                // Hidden entries come up only once their dot has been typed. Case is ignored, but
                // the hit carries the spelling from the disk.
                if ((!nurOrdner || eintrag.istOrdner) && (!anfang.empty() || !kandidat.starts_with(u'.')) &&
                    Beginnt(kandidat, anfang, GrossKlein::Egal))
                    treffer.push_back(text.substr(0, name) + std::u16string(kandidat) +
                                      (eintrag.istOrdner ? u"/" : u""));
            }
        } catch (const Ausnahme&) {
            // There is no such folder yet.
        }
        offene--;
        return treffer;
    };
    const auto treffer = StarteFadenAsync("Dateidialog", finde);
    co_return co_await treffer;
}

template <typename F>
void FuerZeilen(Visual& v, const F& ruf) {
    // Doesn't look inside a row once it has found one; other visuals are searched to the bottom.
    if (auto* zeile = Als<Dateizeile>(&v))
        return ruf(*zeile);
    for (Visual& kind : v.Kinder())
        FuerZeilen(kind, ruf);
}

} // namespace

// Going about ---------------------------------------------------------------------------------------

void Dateidialog::Gehe(std::u16string_view pfad) {
    const std::u16string ziel(Pfad::OhneEndtrenner(Pfad::Voll(pfad)));
    // Going to the folder that is already shown reads it again without a second entry in the
    // history.
    if (ziel != Ordner()) {
        // Cuts off what lay ahead before the new folder is added. With /, /a, /b and stelle_ 1,
        // going to /c raises stelle_ to 2, keeps / and /a and appends /c, so stelle_ again points
        // to the folder shown.
        verlauf_.resize(++stelle_);
        verlauf_.push_back(ziel);
    }
    Lies();
}

void Dateidialog::Blaettere(int weite) {
    // A step back from 0 wraps around to a huge number, so the one comparison below stops at both
    // ends of the history.
    const size_t ziel = stelle_ + size_t(weite);
    if (ziel >= verlauf_.size())
        return;
    const std::u16string vorher = Ordner();
    stelle_ = ziel;
    // Whoever comes from a folder directly below finds it selected: back from /a/b to /a selects
    // b. Otherwise nothing is selected.
    Lies(Pfad::Ordner(vorher) == Ordner() ? Pfad::Name(vorher) : std::u16string_view());
}

void Dateidialog::Hinauf() {
    const std::u16string hier = Ordner();
    if (hier == u"/")
        return;
    // Going up is a new step in the history and not a step back, so Zurueck leads down again to
    // where one was.
    verlauf_.resize(++stelle_);
    verlauf_.emplace_back(Pfad::Ordner(hier));
    Lies(Pfad::Name(hier));
}

void Dateidialog::Lies(std::u16string_view auswahl) {
    // The former reading is called off before its token is replaced; afterwards there would be no
    // way to reach it.
    lauf_.BrichAb();
    lauf_ = {};
    // The old entries stay visible for now, which spares an empty list when the folder answers
    // quickly. Until the first delivery or the end of geduld_ they belong to another folder, and
    // Gewaehlte must not use them.
    veraltet_ = true;
    fertig_ = false;
    fehler_.clear();
    meldung_.clear();
    wunsch_ = auswahl;
    pfad_->SetText(Ordner());
    zurueck_->SetIsEnabled(stelle_ > 0);
    vor_->SetIsEnabled(stelle_ + 1 < verlauf_.size());
    hinauf_->SetIsEnabled(Ordner() != u"/");
    MarkiereOrt();
    geduld_->Stop();
    geduld_->Start();
    // The reading holds the dialog only weakly, so it neither keeps a closed dialog alive nor
    // calls into one that is gone.
    LiesOrdnerNebenbei(Ordner(), lauf_.Token(),
                       [ich = Schwach<Dateidialog>(this)](const Ordnerlieferung& lieferung) {
                           if (const auto dialog = ich.Hole())
                               dialog->Nimm(lieferung);
                       });
}

void Dateidialog::LiesNeu() {
    const auto gewaehlte = Gewaehlte();
    // The name is a view into an entry that gewaehlte holds, and Lies copies it before returning.
    // Several selected entries aren't remembered.
    Lies(gewaehlte.size() == 1 ? std::u16string_view(gewaehlte[0]->Name) : std::u16string_view());
}

void Dateidialog::Nimm(const Ordnerlieferung& lieferung) {
    // Only for the first place in the history, and not if that is the home folder itself.
    // Otherwise a home folder that can't be read would be tried again and again, instead of
    // showing its error.
    const bool heim = stelle_ == 0 && Ordner() != Heimordner();
    if (!lieferung.Fehler.empty() && heim && !Heimordner().empty()) {
        verlauf_ = {Heimordner()}; // where the dialog was to begin there is nothing
        return Lies();
    }
    fertig_ = lieferung.Fertig;
    fehler_ = lieferung.Fehler;
    Automation().Melde(fehler_, Automation::AutomationLiveSetting::Assertive);
    if (veraltet_)
        liste_->Auswahl.SetzeAktuell(0); // not where it was in the folder before
    // exchange passes the flag on and clears it at once, so just the first delivery for a folder
    // comes with true and the later ones with false.
    eintraege_->Nimm(lieferung, std::exchange(veraltet_, false));
    if (!lieferung.Angaben.empty())
        FuerZeilen(*liste_, [](Dateizeile& zeile) { zeile.Aktualisiere(); });
    // Tried after every delivery, for the wanted name may arrive only with a later one.
    WaehleGewuenschtes();
    ZeigeStand();
}

/// What takes long is told, and what isn't in this folder goes.
void Dateidialog::GeduldVorbei(DispatcherTimer& geduld) {
    geduld.Stop();
    // If a delivery came first, veraltet_ is already false and the entries stay, since they belong
    // to this folder.
    if (std::exchange(veraltet_, false))
        eintraege_->Leere();
    ZeigeStand();
}

void Dateidialog::WaehleGewuenschtes() {
    if (wunsch_.empty())
        return;
    const auto& sichtbare = eintraege_->Sichtbare();
    const auto ort = std::ranges::find(sichtbare, wunsch_, [](const auto& e) { return e->Name; });
    if (ort == sichtbare.end())
        return;
    // Forgotten as soon as it is fulfilled. Otherwise the next delivery would take the selection
    // away from whatever the user has chosen since.
    wunsch_.clear();
    const auto index = int32_t(ort - sichtbare.begin());
    liste_->SetSelectedIndex(index);
    liste_->BringIndexIntoView(index);
}

Aufgabe<> Dateidialog::FindeOrte() {
    const Ref ich(this);
    for (const auto& ort : co_await StarteFadenAsync("Dateidialog", &LiesOrte))
        orte_->Items().Add(ort);
    MarkiereOrt();
}

void Dateidialog::MarkiereOrt() {
    // Searches from the end and arrives at -1 if no place is the current folder, which leaves
    // nothing selected. An empty list of places gives -1 as well.
    int32_t index = orte_->Items().Count();
    while (--index >= 0 && Als<Ort>(orte_->Items().Item(index))->Pfad != Ordner()) {
    }
    // Up only while the selection is set from here, which tells this change from a choice by the
    // user.
    markiertOrt_ = true;
    Endlich([&] { orte_->SetSelectedIndex(index); }, [&] { markiertOrt_ = false; });
}

void Dateidialog::OnClosed() {
    geduld_->Stop();
    lauf_.BrichAb();
    Window::OnClosed();
}

// What is shown -------------------------------------------------------------------------------------

void Dateidialog::Filtere() {
    const bool verborgene = verborgene_->IsChecked() == true;
    // Points into plan_ and is copied into the filter below, so plan_.Dateitypen must not change
    // while that filter is in use. With no type chosen every file passes.
    const auto* typ =
        typen_ && typen_->SelectedIndex() >= 0 ? &plan_.Dateitypen[size_t(typen_->SelectedIndex())] : nullptr;
    // Folders pass whatever the type is, or there would be no way into them. Hidden entries are
    // held back first, folders included.
    eintraege_->Filtere([=, nurOrdner = plan_.Ordner](const Dateieintrag& eintrag) {
        return (verborgene || !eintrag.IstVerborgen()) &&
               (eintrag.IstOrdner || (!nurOrdner && (!typ || Passt(eintrag, *typ))));
    });
    ZeigeStand();
}

void Dateidialog::OrdneNach(Dateispalte spalte) {
    eintraege_->OrdneNach(spalte);
    ZeigeOrdnung();
}

void Dateidialog::ZeigeOrdnung() {
    const auto form = eintraege_->IstAbsteigend() ? GlyphenForm::PfeilUnten : GlyphenForm::PfeilOben;
    for (const auto& [spalte, pfeil] : pfeile_) {
        pfeil->SetForm(form);
        pfeil->SetVisibility(Themes::WennSichtbar(spalte == eintraege_->Ordnung()));
    }
}

void Dateidialog::ZeigeStand() {
    const int32_t anzahl = eintraege_->Count();
    const size_t gewaehlt = liste_->Auswahl.IstLeer() ? 0 : liste_->Auswahl.Auswahl().size();
    std::u16string stand = gewaehlt > 1  ? Zahl(double(gewaehlt)) + u" ausgewählt"
                           : anzahl == 1 ? u"1 Eintrag"
                                         : Zahl(anzahl) + u" Einträge";
    // While reading, the count is only provisional, so this replaces the text chosen above, even a
    // number of selected entries.
    if (!fertig_)
        stand = anzahl ? Zahl(anzahl) + u" Einträge, wird gelesen …" : u"Wird gelesen …";
    stand_->SetText(stand);
    // The text in place of an empty list. The order decides: first that reading isn't done, then
    // an error, then that the filter hides everything, and only then that the folder really is
    // empty.
    leer_->SetText(anzahl || !fertig_             ? u""
                   : !fehler_.empty()             ? fehler_
                   : eintraege_->Gesamtzahl() > 0 ? u"Hier ist nichts Passendes."
                                                  : u"Dieser Ordner ist leer.");
    // A folder dialog can be confirmed without a selection, because then the folder shown is the
    // answer.
    oeffnen_->SetIsEnabled(plan_.Ordner || gewaehlt > 0);
    // An error with entries present means that the folder was read in part, and it belongs in the
    // status line. Without entries leer_ already shows it, and the line is free for meldung_.
    const auto& fehler = anzahl && !fehler_.empty() ? fehler_ : meldung_; // the rest can't be read
    if (!fehler.empty())
        stand_->SetText(fehler);
    stand_->SetStyle(
        Stil<TextBlock>({{TextElement::ForegroundProperty,
                          fehler.empty() ? Themes::Farben::TextSekundaer : Themes::Farben::Kritisch}}));
}

void Dateidialog::Melde(std::u16string meldung) {
    // Kept in the field, so that later calls of ZeigeStand show it again until Lies clears it.
    meldung_ = std::move(meldung);
    Automation().Melde(meldung_, Automation::AutomationLiveSetting::Assertive);
    ZeigeStand();
}

// Keys ----------------------------------------------------------------------------------------------

void Dateidialog::VorTaste(Eingabe::KeyEventArgs& e) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (!eingabe) // a handler has closed the dialog
        return;
    const auto* fokus = eingabe->FokusElement();
    if (fokus && !Seite()->Enthaelt(fokus)) // a question comes first
        return;
    // Shortcuts come first and work wherever the focus is on the page; list and path keys need the
    // focus inside their control. The first one to take the key ends the evaluation.
    e.Handled = Kurzbefehl(e) || (fokus && liste_->Enthaelt(fokus) && Listentaste(e)) ||
                (fokus && pfad_->Enthaelt(fokus) && Pfadtaste(e));
}

bool Dateidialog::Kurzbefehl(const Eingabe::KeyEventArgs& e) {
    const struct {
        ModifierKeys Dazu;
        Key Taste;
        void (Dateidialog::*Befehl)();
    } befehle[] = {
        {ModifierKeys::Alt, Key::Left, &Dateidialog::Zurueck},
        {ModifierKeys::Alt, Key::Right, &Dateidialog::Vor},
        {ModifierKeys::Alt, Key::Up, &Dateidialog::Hinauf},
        {ModifierKeys::None, Key::F5, &Dateidialog::LiesNeu},
        {ModifierKeys::Control, Key::L, &Dateidialog::ZumPfad},
        {ModifierKeys::Control, Key::H, &Dateidialog::SchalteVerborgene},
        {ModifierKeys::Control | ModifierKeys::Shift, Key::N, &Dateidialog::NeuerOrdner},
    };
    for (const auto& befehl : befehle)
        if (e.Key == befehl.Taste && e.Modifikatoren == befehl.Dazu)
            return (this->*befehl.Befehl)(), true;
    return false;
}

bool Dateidialog::Listentaste(const Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != ModifierKeys::None)
        return false;
    if (e.Key == Key::Back)
        return Hinauf(), true;
    // True while the list shows the former folder or nothing at all yet. Enter is then swallowed,
    // so it doesn't confirm something the user hasn't seen.
    const bool unbekannt = veraltet_ || (!fertig_ && eintraege_->Count() == 0);
    if (e.Key == Key::Enter) // what it is for, nobody can tell before there is something to see
        return unbekannt || OeffneGewaehltenOrdner();
    // The first row has the focus already, but isn't selected.
    const bool erste = e.Key == Key::Down && liste_->SelectedIndex() < 0 && eintraege_->Count() > 0;
    if (erste)
        liste_->GeheZu(0);
    return erste;
}

bool Dateidialog::Pfadtaste(const Eingabe::KeyEventArgs& e) {
    if (e.Modifikatoren != ModifierKeys::None)
        return false;
    if (e.Key == Key::Enter) {
        pfad_->SetIsDropDownOpen(false);
        Nebenbei(OeffneAsync());
        return true;
    }
    // Tab always counts as handled, as ErgaenzePfad moves the focus itself if there is nothing to
    // add. The task is kept because an Enter right afterwards has to wait for it. Shift+Tab never
    // gets here.
    if (e.Key == Key::Tab)
        ergaenzung_ = ErgaenzePfad();
    return e.Key == Key::Tab;
}

void Dateidialog::ZumPfad() { pfad_->Focus(); }

void Dateidialog::SchalteVerborgene() { verborgene_->OnToggle(); }

/// A path can be typed right away. Other letters lead to names, as in every list, until they turn out to be
/// its beginning.
void Dateidialog::BeiText(Eingabe::TextInputEventArgs& e) {
    if (e.Zeichen != U'/' && e.Zeichen != U'~')
        return;
    e.Handled = true;
    ZumPfad();
    pfad_->SetText(e.Zeichen == U'/' ? liste_->Getippt() : u"~/");
}

// The path ------------------------------------------------------------------------------------------

/// From links, and from folders that have gone, ".." leads back to where they are shown.
std::u16string Dateidialog::Vollstaendig(std::u16string_view text) const {
    // min keeps substr within bounds: "~" has length 1 and leaves an empty rest, "~/x" leaves "x".
    // A text such as "~x" isn't the home folder but a name in the current one.
    if (text == u"~" || text.starts_with(u"~/"))
        return Pfad::Voll(Pfad::Verbinde(Heimordner(), text.substr(std::min<size_t>(2, text.size()))));
    return Pfad::Voll(Pfad::Verbinde(Ordner(), text));
}

/// What could be meant by a path that is only half there.
Aufgabe<std::vector<std::u16string>> Dateidialog::Gemeinte(const std::u16string& text) const {
    // As long as the field holds just the folder shown, nothing was typed; the empty folder makes
    // FindePfade return nothing. Otherwise the part up to the last slash is searched, and without
    // a slash that is the current folder.
    const bool getippt = text != Ordner();
    return FindePfade(getippt ? Vollstaendig(text.substr(0, text.rfind(u'/') + 1)) : u"", text, plan_.Ordner);
}

Aufgabe<Ref<IEnumerable>> Dateidialog::SchlageVor(std::u16string text) {
    const Ref ich(this);
    constexpr size_t Hoechstens = 200;
    const auto suche = Gemeinte(text);
    auto liste = Neu<ObservableCollection>();
    for (const auto& pfad : (co_await suche) | std::views::take(Hoechstens))
        liste->Add(pfad);
    co_return liste;
}

/// As far as all that could be meant goes together. Where that adds nothing, Tab goes on as always.
Aufgabe<> Dateidialog::ErgaenzePfad() {
    const Ref ich(this);
    const std::u16string text = pfad_->Text();
    const auto suche = Gemeinte(text);
    const Pfade gemeinte = co_await suche;
    // During the wait the dialog may have closed, the focus may have moved or the text may have
    // changed. Then neither text nor focus may be touched.
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    const auto* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    if (!fokus || !pfad_->Enthaelt(fokus) || pfad_->Text() != text)
        co_return; // the user has gone on
    // Starts with the first hit and cuts it down to what it shares with each of them: "src/basis/"
    // and "src/bau/" leave "src/ba". That adds to "src/b", but not to "src/ba", where the focus
    // moves on instead.
    std::u16string gemeinsam = gemeinte.empty() ? u"" : gemeinte[0];
    for (const auto& pfad : gemeinte)
        gemeinsam.erase(std::ranges::mismatch(gemeinsam, pfad).in1, gemeinsam.end());
    if (gemeinsam.size() > text.size())
        pfad_->SetText(gemeinsam);
    else
        eingabe->BewegeFokus(false, true);
}

Aufgabe<> Dateidialog::OeffneAsync() {
    const Ref ich(this);
    if (const auto ergaenzung = ergaenzung_)
        co_await *ergaenzung; // a Tab right before counts, too
    // Read only after the wait above, because the completion may have changed the text.
    const std::u16string text = pfad_->Text();
    const std::u16string pfad = Vollstaendig(Trimme(text));
    const auto frage = [pfad, nurOrdner = plan_.Ordner] {
        return std::pair(ArtVon(pfad), Hindernis(pfad, nurOrdner));
    };
    const auto [art, hindernis] = co_await StarteFadenAsync("Dateidialog", frage);
    if (!IstModal() || pfad_->Text() != text)
        co_return; // the user has gone on
    // Asked before the obstacle, as a folder counts as one when files are wanted. Typing a folder
    // always leads into it and never closes the dialog, not even when folders are being chosen.
    if (art == Dateiart::Ordner) {
        Gehe(pfad);
        liste_->Focus();
    } else if (!hindernis.empty())
        Melde(std::u16string(hindernis));
    else
        Schliesse({pfad});
}

// Choosing ------------------------------------------------------------------------------------------

std::vector<Ref<Dateieintrag>> Dateidialog::Gewaehlte() const {
    std::vector<Ref<Dateieintrag>> gewaehlte;
    // While the entries are out of date nothing counts as selected, or old names would be joined
    // to the new folder. Going through the visible entries gives the order of the list, not the
    // order of clicking.
    if (!veraltet_ && !liste_->Auswahl.IstLeer())
        std::ranges::copy_if(eintraege_->Sichtbare(), std::back_inserter(gewaehlte),
                             [this](const auto& eintrag) { return liste_->Auswahl.IstGewaehlt(eintrag); });
    return gewaehlte;
}

bool Dateidialog::OeffneGewaehltenOrdner() {
    const auto gewaehlte = Gewaehlte();
    if (gewaehlte.size() != 1 || !gewaehlte[0]->IstOrdner)
        return false;
    Gehe(Pfad::Verbinde(Ordner(), gewaehlte[0]->Name));
    return true;
}

void Dateidialog::Bestaetige() {
    // In a file dialog a single selected folder is entered instead of being returned. Among
    // several selected entries folders are just left out: two files and a folder give two paths.
    if (!plan_.Ordner && OeffneGewaehltenOrdner())
        return;
    std::vector<std::u16string> pfade;
    for (const auto& eintrag : Gewaehlte())
        if (eintrag->IstOrdner == plan_.Ordner && pfade.size() < MaxErgebnisse)
            pfade.push_back(Pfad::Verbinde(Ordner(), eintrag->Name));
    if (plan_.Ordner && pfade.empty())
        pfade.push_back(Ordner());
    if (!pfade.empty())
        Nebenbei(PruefeAsync(std::move(pfade)));
}

/// What the list shows may have gone since, and links may lead nowhere.
Aufgabe<> Dateidialog::PruefeAsync(std::vector<std::u16string> pfade) {
    const Ref ich(this);
    const std::u16string ordner = Ordner();
    const auto frage = [pfade, nurOrdner = plan_.Ordner] {
        // One bad path holds back the whole answer, and the first obstacle found is the one
        // reported.
        for (const auto& pfad : pfade)
            if (const auto hindernis = Hindernis(pfad, nurOrdner); !hindernis.empty())
                return hindernis;
        return std::u16string_view();
    };
    const std::u16string_view hindernis = co_await StarteFadenAsync("Dateidialog", frage);
    if (!IstModal() || Ordner() != ordner)
        co_return; // the user has gone on
    if (!hindernis.empty())
        Melde(std::u16string(hindernis));
    else
        Schliesse(std::move(pfade));
}

void Dateidialog::Schliesse(std::vector<std::u16string> pfade) {
    // Has to be there before the result is set, since FrageAsync reads it once the dialog has
    // answered.
    ergebnis_ = std::move(pfade);
    SetDialogResult(true);
}

Aufgabe<std::vector<std::u16string>> Dateidialog::FrageAsync(Ref<Window> besitzer, Dialogplan plan,
                                                             CancellationToken abbruch) {
    abbruch.Pruefe();
    const auto dialog = Neu<Dateidialog>(std::move(plan));
    dialog->SetOwner(besitzer.get());
    dialog->SetTheme(Ref(&besitzer->GeltendesTheme()));
    const Ref<Dispatcher> dispatcher = Dispatcher::Aktuell();
    // Cancellation may come from another thread, so the closing is posted to the dispatcher of the
    // dialog. The weak reference lets the dialog go even while the callback is still registered or
    // waiting in the queue.
    const auto schliesse = [dispatcher, ich = Schwach<Dateidialog>(dialog)] {
        dispatcher->Post(DispatcherPrioritaet::Normal, [ich] {
            if (const auto dialog = ich.Hole())
                dialog->Close();
        });
    };
    const auto anmeldung = abbruch.BeiAbbruch(schliesse);
    // Started here and awaited further down, so that the list can get the focus while the dialog
    // is open.
    const auto antwort = dialog->ZeigeDialogAsync();
    dialog->liste_->Focus();
    const bool gewaehlt = co_await antwort;
    // A dialog closed by cancellation looks like one the user has dismissed. This second check
    // keeps the caller from taking it for an empty choice.
    abbruch.Pruefe();
    co_return gewaehlt ? dialog->ergebnis_ : std::vector<std::u16string>();
}

// New folders ---------------------------------------------------------------------------------------

void Dateidialog::NeuerOrdner() { Nebenbei(NeuerOrdnerAsync()); }

Aufgabe<> Dateidialog::NeuerOrdnerAsync() {
    const Ref ich(this);
    const auto feld = Neu<TextBox>();
    feld->SetText(u"Neuer Ordner");
    feld->SelectAll();
    const auto frage = Neu<ContentDialog>();
    frage->SetTitle(u"Neuer Ordner");
    frage->SetContent(feld);
    frage->SetPrimaryButtonText(u"Anlegen");
    frage->SetCloseButtonText(u"Abbrechen");
    frage->SetDefaultButton(ContentDialogButton::Primary);
    // A plain pointer, because the question holds the field as its content: a counted reference in
    // the field's handler would close a circle and neither would be freed.
    feld->AddHandler(TextBox::TextChangedEvent, [f = frage.get()](UIElement& feld, RoutedEventArgs&) {
        f->SetIsPrimaryButtonEnabled(IstDateiname(static_cast<TextBox&>(feld).Text()));
    });
    const std::u16string ordner = Ordner();
    const auto antwort = frage->ZeigeAsync(*this);
    if (co_await antwort != ContentDialogResult::Primary)
        co_return;
    const std::u16string name = feld->Text();
    const std::u16string pfad = Pfad::Verbinde(ordner, name);
    // Runs on a worker thread with its own copy of the path. An empty text means success, and
    // errors come back as text to be shown in the dialog.
    const auto lege = [pfad]() -> std::u16string {
        if (ArtVon(pfad) != Dateiart::Fehlt)
            return u"Den Namen gibt es hier schon.";
        try {
            LegeOrdnerAn(pfad);
            return {};
        } catch (const Ausnahme& fehler) {
            return fehler.Nachricht();
        }
    };
    const std::u16string fehler = co_await StarteFadenAsync("Dateidialog", lege);
    // The folder may exist by now, but whoever has closed the dialog or gone elsewhere is neither
    // led back nor told.
    if (!IstModal() || Ordner() != ordner)
        co_return;
    // Reads the folder again and selects the new entry as soon as it is delivered.
    if (fehler.empty())
        Lies(name);
    else
        Melde(fehler);
}

// The service ---------------------------------------------------------------------------------------

void Dateiauswahl::Biete() {
    // Installs the factory by which windows get at this service. Each call makes a new object for
    // the window that asks.
    Window::Dateidialoge = [](Window& besitzer) { return Ref<Objekt>(Neu<Dateiauswahl>(besitzer)); };
}

Aufgabe<std::vector<Ref<Dienste::Datei>>> Dateiauswahl::OeffneAsync(Dienste::DateiOeffnenOptionen optionen,
                                                                    CancellationToken abbruch) {
    optionen = optionen.Geprueft();
    Dialogplan plan{.Titel = optionen.Titel,
                    .Mehrfach = optionen.Mehrfach,
                    .Dateitypen = optionen.Dateitypen,
                    .Startpfad = optionen.Startpfad};
    const auto frage = Dateidialog::FrageAsync(Ref(&besitzer_), std::move(plan), std::move(abbruch));
    std::vector<Ref<Dienste::Datei>> dateien;
    // A dismissed dialog gives no paths, so the caller gets an empty list and not an error.
    for (const auto& pfad : co_await frage)
        dateien.push_back(Neu<Dienste::Pfaddatei>(pfad));
    co_return dateien;
}

Aufgabe<std::vector<Ref<Dienste::Ordner>>> Dateiauswahl::WaehleOrdnerAsync(Dienste::OrdnerOptionen optionen,
                                                                           CancellationToken abbruch) {
    optionen = optionen.Geprueft();
    // Ordner makes the dialog hide files and accept the folder shown if nothing is selected. File
    // types play no part here and aren't passed on.
    Dialogplan plan{.Ordner = true,
                    .Titel = optionen.Titel,
                    .Mehrfach = optionen.Mehrfach,
                    .Startpfad = optionen.Startpfad};
    const auto frage = Dateidialog::FrageAsync(Ref(&besitzer_), std::move(plan), std::move(abbruch));
    std::vector<Ref<Dienste::Ordner>> ordner;
    for (const auto& pfad : co_await frage)
        ordner.push_back(Neu<Dienste::Pfadordner>(pfad));
    co_return ordner;
}

} // namespace Tervan::UI::Controls
