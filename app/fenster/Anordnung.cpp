/*
 * Arranges the tool windows and documents in a DockManager and carries their places and each
 * folder's open files to the next start. The constructor lists the tools and begins to read two
 * files in the background; Lade uses the result, builds the window from it and only then starts to
 * listen for changes. From there a change of the active content starts a timer that saves the
 * session, WechsleAsync brings in the files of another folder, and Speichere writes both files at
 * the end. Tools are made by Mache when first needed, so werkzeuge_ may hold entries without a
 * window.
 */
#include "app/fenster/Anordnung.h"

#include "app/fenster/Dateiplatz.h"
#include "app/fenster/StudioOptionen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/Einstellungen.h"
#include "app/kern/StudioManifest.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockSplitPanel.h"
#include "ui/controls/fenster/Window.h"
#include "ui/core/Fensterwurzel.h"

namespace Tervan::Studio::App {

using namespace UI::Controls;
using UI::Layout::Dock;
using UI::Layout::GridLength;
using UI::Layout::Orientation;

constexpr std::u16string_view Anordnungsdatei = u"anordnung.json", Sitzungsdatei = u"sitzungen.json",
                              Maximiert = u"maximiert"; // beside the folders, which begin with "/"

constexpr double Fusshoehe = 220; // of the tools below

namespace {

Ref<DockTabGroup> Gruppe(double laenge) {
    auto gruppe = Neu<DockTabGroup>();
    DockSplitPanel::SetLength(*gruppe, GridLength::Pixel(laenge));
    return gruppe;
}

Ref<DockSplitPanel> Teilung(Orientation richtung, std::initializer_list<Ref<UI::UIElement>> teile) {
    auto teilung = Neu<DockSplitPanel>();
    teilung->SetOrientation(richtung);
    for (const auto& teil : teile)
        teilung->FuegeHinzu(teil);
    return teilung;
}

} // namespace

// The tools ------------------------------------------------------------------------------------------

Anordnung::Anordnung(IStudio& studio) : studio_(studio), gelesenes_(Lies()) {
    for (const Werkzeugart* art : Werkzeugart::Alle())
        werkzeuge_.push_back({art, art->Angabe.Id, art->Angabe.Platz, nullptr});
    std::ranges::sort(werkzeuge_, {},
                      [](const Eintrag& e) { return std::tie(e.Platz, e.Art->Angabe.Rang, e.Id); });
}

/// The window may be needed before the commands are known.
static std::u16string Titel(const Werkzeugangabe& angabe) {
    if (!angabe.Titel.empty())
        return angabe.Titel;
    const auto& befehle = StudioManifest().Beitraege.Befehle;
    const auto befehl = std::ranges::find(befehle, angabe.Befehl, &BefehlsBeitrag::Id);
    return befehl == befehle.end() ? angabe.Id : befehl->Titel;
}

const Ref<DockPane>& Anordnung::Mache(Eintrag& eintrag) {
    // Made once and kept, so later calls give the same window. Entries from FuegeVorn arrive with
    // theirs, which is why their null Art is never read here.
    if (!eintrag.Fenster) {
        eintrag.Fenster = eintrag.Art->Erzeuge(studio_);
        eintrag.Fenster->SetId(eintrag.Id);
        eintrag.Fenster->SetTitle(Titel(eintrag.Art->Angabe));
    }
    return eintrag.Fenster;
}

Werkzeugfenster& Anordnung::Hole(const Typ& klasse) {
    const auto e =
        std::ranges::find_if(werkzeuge_, [&](auto& e) { return e.Art && e.Art->Klasse().IstEin(klasse); });
    if (e == werkzeuge_.end())
        throw InvalidOperationException(Verbinde(u"Das Werkzeug „", klasse.Name(), u"“ gibt es nicht."));
    return static_cast<Werkzeugfenster&>(*Mache(*e));
}

void Anordnung::MacheWerkzeuge() {
    for (Eintrag& eintrag : werkzeuge_) {
        // Reads Art without asking, so this has to run before FuegeVorn adds entries that have
        // none.
        if (!eintrag.Art->Angabe.Befehl.empty())
            BieteAn(*eintrag.Art);
        if (eintrag.Art->Angabe.Anfangs)
            Mache(eintrag);
    }
}

void Anordnung::BieteAn(const Werkzeugart& art) {
    studio_.Biete({.Id = art.Angabe.Befehl,
                   .Titel = Titel(art.Angabe),
                   .Kategorie = u"Ansicht",
                   .Taste = art.Angabe.Taste,
                   .Menue = u"hauptmenue/ansicht",
                   .Gruppe = u"3_fenster@9"},
                  [this, &art] {
                      // Looks the tool up only when the command runs, so offering it makes no
                      // window. The captured art is a reference and has to live as long as the
                      // command.
                      Werkzeugfenster& fenster = Hole(art.Klasse());
                      fenster.BereiteVor();
                      Zeige(Ref(&fenster));
                  });
}

void Anordnung::FuegeVorn(const Ref<DockPane>& fenster, Werkzeugplatz platz) {
    // Saved layouts name windows by id, so a second one with the same id could not be told apart.
    if (std::ranges::count(werkzeuge_, fenster->Id(), &Eintrag::Id))
        return studio_.Melde(u"Erweiterungen",
                             Verbinde(u"Die Ansicht „", fenster->Id(), u"“ gibt es schon."));
    // vordere_ is both the count and the next index: the first extension's tool goes to 0, the
    // second to 1, ahead of the sorted ones. The insertion may move all entries, so no reference
    // from Mache may be kept across it.
    werkzeuge_.insert(werkzeuge_.begin() + ptrdiff_t(vordere_++), {nullptr, fenster->Id(), platz, fenster});
}

// Their places -----------------------------------------------------------------------------------------

void Anordnung::BaueStandard() {
    const Ref<DockContent> vorn = Manager->ActiveDocument();
    std::vector<Ref<DockContent>> dokumente;
    for (DockContent* inhalt : Manager->Contents()) {
        if (Als<DockDocument>(inhalt))
            dokumente.emplace_back(inhalt);
        if (auto* gruppe = inhalt->Gruppe())
            gruppe->Contents.Remove(inhalt);
    }
    // Indexed by Werkzeugplatz: left, right, below. Seiten in Stelle has to keep the same order.
    const Ref<DockTabGroup> raender[] = {Gruppe(280), Gruppe(300), Gruppe(Fusshoehe)};
    auto mitte = Neu<DockTabGroup>();
    mitte->SetIsDocumentGroup(true);
    for (const auto& dokument : dokumente)
        mitte->Contents.Add(dokument);
    for (Eintrag& e : werkzeuge_)
        if (!e.Art || e.Art->Angabe.Anfangs)
            raender[size_t(e.Platz)]->Contents.Add(Mache(e));
    Manager->SetRoot(Teilung(Orientation::Horizontal,
                             {raender[0], Teilung(Orientation::Vertical, {mitte, raender[2]}), raender[1]}));
    SichereDokumente();
    if (vorn)
        Zeige(vorn);
}

/// In a small window the tools give way, so that there is text to be read.
void Anordnung::SichereDokumente() const {
    constexpr double Breite = 320, Hoehe = 220;
    UI::UIElement* teil = Manager->DocumentGroup();
    // Climbs from the documents to the root and sets a minimum at each split, in its direction. In
    // the standard layout the document group gets 220 of height and the column around it 320 of
    // width. A larger minimum that is already there stays.
    while (auto* teilung = teil ? Als<DockSplitPanel>(teil->VisualParent()) : nullptr) {
        const double platz = teilung->Orientation() == Orientation::Horizontal ? Breite : Hoehe;
        DockSplitPanel::SetMinLength(*teil, std::max(platz, DockSplitPanel::GetMinLength(*teil)));
        teil = teilung;
    }
}

void Anordnung::GibDokumenten(double hoehe) {
    constexpr double Mindestens = 90; // of which titles and tabs take 56
    const auto* mitte = Manager->DocumentGroup();
    const auto* teilung = mitte ? Als<DockSplitPanel>(mitte->VisualParent()) : nullptr;
    if (!teilung || teilung->Orientation() != Orientation::Vertical || teilung->ActualHeight() <= 0)
        return;
    // What the documents don't need is left to the tools: of 600 with hoehe 450 that is 150, with
    // 300 it is cut to 220, and with 550 raised to 90.
    const double neue = std::clamp(teilung->ActualHeight() - hoehe, Mindestens, Fusshoehe);
    // Touches only panes that still have the standard height or the one set here last; any other
    // height counts as the user's.
    for (auto& teil : teilung->Kinder<UI::UIElement>())
        if (const GridLength laenge = DockSplitPanel::GetLength(teil);
            &teil != mitte &&
            (laenge == GridLength::Pixel(Fusshoehe) || laenge == GridLength::Pixel(werkzeughoehe_)))
            DockSplitPanel::SetLength(teil, GridLength::Pixel(neue));
    werkzeughoehe_ = neue;
}

std::u16string Anordnung::Datei(std::u16string_view name) const {
    return Pfad::Verbinde(studio_.Optionen().Konfiguration, name);
}

void Anordnung::Speichere() {
    Manager->ActiveContentChanged -= {this, &Anordnung::SichereBald};
    uhr_->Stop();
    GibDokumenten(0); // the next window may be higher
    // The layout is turned into text now; the function holds only copies and needs neither the
    // manager nor this object later.
    const auto schreibe = [datei = Datei(Anordnungsdatei), text = Manager->SaveLayout()] {
        ErsetzeDatei(datei, AlsBytes(text));
    };
    studio_.SchreibeNebenher(u"Die Fensteranordnung liess sich nicht speichern", schreibe);
    Sichere(*uhr_);
}

/// A crash leaves no time.
void Anordnung::SichereBald(DockManager&) {
    uhr_->Stop(); // not while the user goes from one to the next
    uhr_->Start();
}

void Anordnung::Sichere(UI::DispatcherTimer& uhr) {
    // Makes the timer fire once for each start.
    uhr.Stop();
    if (liest_) // else the folder's files would be forgotten
        return;
    studio_.SchreibeNebenher(Verbinde(u"Welche Dateien offen sind, liess sich nicht speichern: ", ordner_),
                             Sitzungssicherung());
}

/// Which files are open, for the next start with this folder.
std::function<void()> Anordnung::Sitzungssicherung() {
    Json::Liste dateien, carets;
    Json vorn;
    // Forgets files that have been closed, so that one opened again later counts as the present
    // folder's.
    std::erase_if(fremde_, [&](const std::u16string& id) { return !Manager->Find(id); });
    for (DockContent* inhalt : Manager->Contents()) {
        const auto* platz = Als<Dateiplatz>(inhalt);
        const auto* dokument = Als<EditorDokument>(inhalt);
        if ((!platz && !dokument) || fremde_.contains(std::u16string(inhalt->Id())))
            continue;
        // A Dateiplatz knows path and caret of a file not read yet, so saving before the reading
        // is done loses neither. Both lists grow together, as Plaetze matches them by position.
        dateien.push_back(platz ? platz->Pfad : dokument->Pfad());
        carets.push_back(platz ? platz->Caret : dokument->Editor().CaretIndex());
        if (inhalt == Manager->ActiveDocument())
            vorn = dateien.back();
    }
    return
        [datei = Datei(Sitzungsdatei), ordner = ordner_,
         sitzung = Json(Json::Objekt{
             {u"dateien", std::move(dateien)}, {u"carets", std::move(carets)}, {u"vorn", std::move(vorn)}}),
         maximiert = studio_.Fenster()->WindowState() == UI::Hosts::WindowState::Maximized] {
            // Reads the file again and replaces only two entries, so the sessions of other folders
            // stay in it.
            Einstellungsdatei sitzungen(datei);
            sitzungen.Setze(ordner, sitzung);
            sitzungen.Setze(Maximiert, maximiert);
            sitzungen.Speichere();
        };
}

// Gives "/w/a/" and "/w/a" the same key. Without a folder the key is empty and Voll isn't asked.
static std::u16string Schluessel(std::u16string_view ordner) {
    return ordner.empty() ? std::u16string() : std::u16string(Pfad::OhneEndtrenner(Pfad::Voll(ordner)));
}

/// For those of its files that aren't open.
std::vector<Ref<DockContent>> Anordnung::Plaetze(const Json& sitzung) {
    std::vector<Ref<DockContent>> plaetze;
    size_t nummer = 0;
    for (const Json& datei : sitzung[u"dateien"].AlsListe()) {
        // Counts before the checks below, so that a file left out doesn't shift the carets of
        // those after it.
        const int32_t caret = sitzung[u"carets"][nummer++].AlsGanzzahl<int32_t>().value_or(0);
        const auto pfad = datei.AlsText();
        if (!pfad || !Pfad::IstVoll(*pfad))
            continue;
        const std::u16string id = EditorDokument::IdVon(*pfad);
        // Whatever this session names belongs to its folder, even if it was open as a file of
        // another.
        fremde_.erase(id);
        if (!Manager->Find(id))
            plaetze.push_back(Neu<Dateiplatz>(std::u16string(*pfad), caret));
    }
    return plaetze;
}

void Anordnung::ZeigeVorderen(const Json& sitzung) const {
    if (auto* vorn = Manager->Find(EditorDokument::IdVon(sitzung[u"vorn"].AlsText().value_or(u""))))
        Manager->SetActiveContent(vorn);
}

// Runs while the members are being initialised, so it may use studio_, which is declared earlier,
// but none declared after gelesenes_.
Anordnung::Gelesenes Anordnung::Lies() const {
    constexpr int64_t Hoechstens = 1 << 20;
    return {ImHintergrundAsync(
                [datei = Datei(Sitzungsdatei)] { return std::make_shared<Einstellungsdatei>(datei); }),
            ImHintergrundAsync([datei = Datei(Anordnungsdatei)] {
                // At the first start there is no file, which gives no text and no message; an
                // error in reading comes out at Ergebnis, where LadeFenster turns it into a
                // message.
                const bool istDa = ArtVon(datei) == Dateiart::Datei;
                return istDa ? std::optional(LiesDatei(datei, Hoechstens)) : std::nullopt;
            })};
}

Aufgabe<bool> Anordnung::WechsleAsync(std::u16string ordner) {
    const auto fenster = studio_.Fenster();
    ordner = Schluessel(ordner);
    if (ordner == ordner_)
        co_return false;
    // Has to come before ordner_ changes, as the session is filed under that name.
    Sichere(*uhr_);
    ordner_ = ordner;
    liest_ = true;
    // The slash keeps "/w/ab/x" from counting as a file in "/w/a".
    const std::u16string darin = EditorDokument::IdVon(ordner) + u"/";
    for (const DockContent* inhalt : Manager->Contents())
        if (ordner.empty() || !inhalt->Id().starts_with(darin))
            fremde_.insert(std::u16string(inhalt->Id()));
    const auto lies = [datei = Datei(Sitzungsdatei), ordner] {
        return Einstellungsdatei(datei).Finde(ordner);
    };
    const Json sitzung = co_await ImHintergrundAsync(lies);
    // The user has gone on to another folder during the reading. That later call has set liest_
    // for itself and will clear it.
    if (ordner != ordner_)
        co_return false;
    liest_ = false;
    const auto plaetze = Plaetze(sitzung);
    for (const auto& platz : plaetze)
        Manager->Show(platz);
    ZeigeVorderen(sitzung);
    co_return !plaetze.empty();
}

void Anordnung::Lade(const std::u16string& ordner) {
    // Works once: the member is empty afterwards, and a second call would have nothing to unpack.
    const Gelesenes gelesenes = *std::exchange(gelesenes_, {});
    const auto sitzungen = gelesenes.Sitzungen.Ergebnis();
    if (sitzungen->Finde(Maximiert).AlsWahrheitswert() == true)
        studio_.Fenster()->SetWindowState(UI::Hosts::WindowState::Maximized);
    ordner_ = Schluessel(ordner);
    const Json sitzung = sitzungen->Finde(ordner_);
    const std::vector<Ref<DockContent>> dateien = Plaetze(sitzung);
    LadeFenster(gelesenes.Fenster, dateien);
    for (const auto& datei : dateien) // the layout is that of another folder
        if (!datei->Gruppe())
            Manager->Show(datei);
    ZeigeVorderen(sitzung);
    // What documents left empty would only take room.
    for (DockTabGroup* gruppe : DockManager::GruppenIn(Manager->Root()))
        if (gruppe->IsDocumentGroup() && gruppe->Contents.Count() == 0 && gruppe != Manager->DocumentGroup())
            Manager->Entferne(*gruppe);
    SichereDokumente();
    // SichereBald begins these seconds anew at each change, so the session is written once the
    // active content has stayed the same for 3 seconds.
    uhr_->SetInterval(std::chrono::seconds(3));
    uhr_->Tick += {this, &Anordnung::Sichere};
    // Attached last, so that the building above doesn't start the timer.
    Manager->ActiveContentChanged += {this, &Anordnung::SichereBald};
}

void Anordnung::LadeFenster(const Aufgabe<std::optional<Bytes>>& gelesenes,
                            const std::vector<Ref<DockContent>>& dateien) {
    std::vector<std::u16string> meldungen;
    auto versuche = [&](auto&& schritt) {
        try {
            schritt();
        } catch (const Ausnahme& fehler) {
            meldungen.push_back(fehler.Nachricht());
        }
    };
    versuche([&] {
        if (const auto text = gelesenes.Ergebnis())
            meldungen = LadeFenster(AlsZeichen(*text), dateien);
    });
    if (!meldungen.empty()) // perhaps a newer studio can read it
        versuche([&] { LegeBeiseite(Datei(Anordnungsdatei)); });
    for (const auto& meldung : meldungen)
        studio_.Melde(u"Allgemein", Verbinde(u"Die Fensteranordnung liess sich nicht laden: ", meldung));
}

/// The messages say what went wrong.
std::vector<std::u16string> Anordnung::LadeFenster(std::string_view text,
                                                   const std::vector<Ref<DockContent>>& dateien) {
    // A tool named in the layout is made here if need be; null is the answer for an id that
    // neither a tool nor a file has.
    auto ergebnis = Manager->LoadLayout(text, [&](const std::u16string& id) -> Ref<DockContent> {
        if (const auto e = std::ranges::find(werkzeuge_, id, &Eintrag::Id); e != werkzeuge_.end())
            return Mache(*e);
        const auto d = std::ranges::find(dateien, id, [](const auto& datei) { return datei->Id(); });
        return d == dateien.end() ? nullptr : *d;
    });
    if (!ergebnis.Success) {
        BaueStandard();
        return std::move(ergebnis.Messages);
    }
    // What is new since the text was written has no place in it.
    for (const Eintrag& e : werkzeuge_)
        if (e.Fenster && text.find('"' + NachUtf8(e.Id) + '"') == text.npos)
            Stelle(e);
    // An empty list tells the caller to leave the file where it is.
    return {};
}

/// A tool that is new in the layout joins those of its place.
void Anordnung::Stelle(const Eintrag& eintrag) const {
    // The first tool of the same place that stands in a group decides; if there is none, Show puts
    // the new one at the edge that belongs to its place.
    for (const Eintrag& e : werkzeuge_)
        if (e.Platz == eintrag.Platz && e.Fenster && e.Fenster->Gruppe())
            return e.Fenster->Gruppe()->Contents.Add(eintrag.Fenster);
    constexpr Dock Seiten[] = {Dock::Left, Dock::Right, Dock::Bottom};
    Manager->Show(eintrag.Fenster, Seiten[size_t(eintrag.Platz)]);
}

/// One that has never stood anywhere comes to those of its place.
void Anordnung::StelleErstmals(const DockContent& inhalt) const {
    const auto e = std::ranges::find(werkzeuge_, &inhalt, [](const Eintrag& e) { return e.Fenster.get(); });
    if (e == werkzeuge_.end() || Manager->HatPlatz(inhalt))
        return;
    // Stelle may make the new tool active, so the old content is set again afterwards.
    const Ref<DockContent> aktiver = Manager->ActiveContent();
    Stelle(*e);
    Manager->SetActiveContent(aktiver);
}

void Anordnung::ZeigeNebenbei(DockContent& inhalt, bool auchHier) const {
    const Ref<DockContent> aktiver = Manager->ActiveContent();
    const Ref<DockTabGroup> hier = aktiver ? aktiver->Gruppe() : nullptr;
    StelleErstmals(inhalt);
    const bool istDokument = Als<DockDocument>(&inhalt);
    if (istDokument && !inhalt.Gruppe() && hier && hier->IsDocumentGroup())
        return hier->Contents.Add(Ref(&inhalt));
    // A tab in his own group would cover what he is looking at.
    const bool verdeckt = hier && inhalt.Gruppe() == hier; // or slides out, which takes the keyboard
    if (!auchHier && (verdeckt || inhalt.VerstecktIn()))
        return;
    // Selecting the tab is enough here and avoids Show, after which the active content would have
    // to be set back.
    if (inhalt.Gruppe() && !istDokument)
        return inhalt.Gruppe()->SetSelectedContent(Ref(&inhalt));
    Manager->Show(Ref(&inhalt));
    if (aktiver && (istDokument || !auchHier)) // from now on, commands for documents mean this one
        Manager->SetActiveContent(aktiver);
}

void Anordnung::Zeige(const Ref<DockContent>& inhalt) {
    StelleErstmals(*inhalt);
    Manager->Show(inhalt);
    Fokussiere();
}

/// What has just come into the window can take the keyboard only when it is laid out.
void Anordnung::Fokussiere() {
    auto* aktiver = Manager->ActiveContent();
    auto* fenster = UI::Fensterwurzel::Von(*Manager);
    if (aktiver && fenster && !aktiver->NimmTastatur())
        fenster->NachLayout += {this, &Anordnung::NachLayout};
}

void Anordnung::NachLayout() {
    // Detached first, so that one request leads to a single try.
    UI::Fensterwurzel::Von(*Manager)->NachLayout -= {this, &Anordnung::NachLayout};
    // Asks again, as another content may have become active in the meantime.
    if (auto* aktiver = Manager->ActiveContent())
        aktiver->NimmTastatur();
}

} // namespace Tervan::Studio::App
