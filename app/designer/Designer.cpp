/*
 * Puts a designer above the text of each Larix page that is opened, and decides which of these
 * designers run a preview. Opening a document wraps its content in a split container and notes it
 * in seiten_; closing it removes the entry. Changes of the active editor, the selection, the
 * consent or the collapsed state lead to Folge, which compares all pages and starts or rests their
 * previews. Consent is looked up asynchronously and noted per page before Folge may start
 * anything. Pictures and restarts reported by the language services go through the studio's bridge
 * before they reach the pages.
 */
#include "app/designer/Markupstelle.h"
#include "app/designer/Seitendesigner.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Ordnervertrauen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/SprachDienste.h"
#include "app/kern/Zustimmungen.h"
#include "app/werkzeuge/EigenschaftenFenster.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/teiler/SplitContainer.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

using UI::Controls::SplitContainer;

/// The picture of a page and its text. In low windows they share the height that there is.
class Seitenteilung final : public SplitContainer {
    TERVAN_KLASSE(Seitenteilung, SplitContainer, u"Tervan.Studio.App")

protected:
    void Aufbau() override {
        SplitContainer::Aufbau();
        SetOrientation(UI::Layout::Orientation::Horizontal);
        SetPanel1MinSize(120);
        SetPanel2MinSize(80);
        SplitterMoved += [this](SplitContainer&) { verschoben_ = true; };
    }
    // Chooses the splitter's place before the base class measures with it. Once the user has moved
    // the splitter, his distance stays, whatever the height.
    UI::Size MeasureOverride(UI::Size verfuegbar) override {
        // The tool bar stands above the picture; some lines of text stay in sight.
        constexpr double bildhoehe = 300, leiste = 36, zeilen = 100;
        const double hoehe = verfuegbar.Height;
        // The last height is remembered, so measuring again at the same height changes nothing; an
        // infinite height is passed over and not remembered. The picture gets 300 at most, else
        // all but 100 for the text, but at least half when the tool bar is counted in. A height of
        // 700 gives 300, one of 300 gives 200, and one of 200 gives 118, where half outweighs the
        // rest.
        if (std::isfinite(hoehe) && !verschoben_ && std::exchange(hoehe_, hoehe) != hoehe)
            SetSplitterDistance(std::min(bildhoehe, std::max((hoehe + leiste) / 2, hoehe - zeilen)));
        return SplitContainer::MeasureOverride(verfuegbar);
    }

private:
    double hoehe_ = 0;
    bool verschoben_ = false; // the user has decided
};

/// Gives every page a designer above its text. Those in sight have a preview.
class Designer final : public Objekt {
    TERVAN_KLASSE(Designer, Objekt, u"Tervan.Studio.App")

public:
    explicit Designer(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override;

private:
    struct Seite {
        Ref<SplitContainer> Teilung;
        Ref<Seitendesigner> Flaeche;
        bool Erlaubt = false; // as far as is known yet
        // In sight at the last pass of Folge; a change from false to true is what calls Erscheine.
        bool Vorn = false;
    };
    void Begleite(EditorDokument& dokument);
    void Verlasse(EditorDokument& dokument);
    Seite* Vordere();
    void Folge();
    void Klappe();
    Aufgabe<> StimmeZu(std::u16string pfad);
    void FolgeZustimmungen();
    Aufgabe<> FolgeZustimmung(Schwach<EditorDokument> dokument);
    void BeiBild(const UI::Larix::VorschauBild& bild);
    void BeiNeuemServer();

    IStudio& studio_; // owns this
    // The keys are plain pointers that Folge follows, so an entry must go when its document
    // closes; Verlasse sees to that.
    std::map<EditorDokument*, Seite> seiten_;
    bool zugeklappt_ = false; // for pages that are opened next
};

static const Baustein<Designer> baustein;

void Designer::Aufbau() {
    studio_.DokumentGeoeffnet += [this](EditorDokument& dokument) {
        // The root tag is looked at only here, at opening. A page that becomes a dictionary later
        // keeps its designer.
        const std::u16string text = dokument.Text();
        // Of a dictionary nothing is to be seen.
        if (dokument.Anbindung && dokument.Anbindung->Sprache() == u"larix" &&
            !Wurzeltag(text).starts_with(u"ResourceDictionary"))
            Begleite(dokument);
    };
    studio_.DokumentGeschlossen += [this](EditorDokument& dokument) { Verlasse(dokument); };
    studio_.AktivGewechselt += [this] {
        if (!seiten_.empty())
            Folge();
    };
    studio_.DateienGeaendert += {this, &Designer::FolgeZustimmungen};
    studio_.Zustimmung().Geaendert += {this, &Designer::FolgeZustimmungen};
    studio_.Biete({.Id = u"studio.ansicht.designer",
                   .Titel = u"Designer",
                   .Kategorie = u"Ansicht",
                   .Taste = u"Umschalt+F7",
                   .Menue = u"hauptmenue/ansicht",
                   .Gruppe = u"3_fenster@9"},
                  this, &Designer::Klappe);

    SprachDienste& sprachen = studio_.Sprachen();
    // The picture is copied into the inner function, since the reference belongs to the caller and
    // the bridge may run the function after the caller has gone on.
    sprachen.VorschauGezeichnet += [this, bruecke = studio_.Bruecke()](const UI::Larix::VorschauBild& bild) {
        bruecke->Auf([this, bild](IStudio&) { BeiBild(bild); });
    };
    sprachen.ZustandGeaendert +=
        [this, bruecke = studio_.Bruecke()](const std::u16string& sprache, const std::u16string& zustand,
                                            const auto&) {
            if (sprache == u"larix" && (zustand == u"bereit" || zustand == u"neugestartet"))
                bruecke->Auf([this](IStudio&) { BeiNeuemServer(); });
        };
}

// Pages -------------------------------------------------------------------------------------

void Designer::Begleite(EditorDokument& dokument) {
    auto flaeche = Neu<Seitendesigner>(studio_, dokument);
    flaeche->Zugestimmt += [this, pfad = dokument.Pfad()] { Nebenbei(StimmeZu(pfad)); };
    flaeche->AuswahlGeaendert += {this, &Designer::Folge};
    auto teilung = Neu<Seitenteilung>();
    teilung->SetPanel1Collapsed(zugeklappt_);
    // This reference keeps the text view alive while it belongs to neither the document nor the
    // split container.
    const Ref<Objekt> text(dokument.Content());
    dokument.SetContent(nullptr); // it gets another place
    teilung->SetPanel1(Ref<Objekt>(flaeche));
    teilung->SetPanel2(text);
    dokument.SetContent(Ref<Objekt>(teilung));
    // The entry must exist before FolgeZustimmung runs, which gives up on a document that it
    // doesn't find here. Erlaubt starts as false, so Folge begins no preview before the answer is
    // there.
    seiten_[&dokument] = {teilung, flaeche};
    studio_.Bruecke()->Spaeter([this](IStudio&) { Folge(); }); // when the page has its place
    Nebenbei(FolgeZustimmung(Schwach(&dokument)));
}

void Designer::Verlasse(EditorDokument& dokument) {
    // Every document that closes comes by here, also those that never got a designer.
    const auto seite = seiten_.find(&dokument);
    if (seite == seiten_.end())
        return;
    seiten_.erase(seite); // the server closes the preview with the document
    Folge();
}

Designer::Seite* Designer::Vordere() {
    // Without an active editor the key is null, which no entry has, so the result is null as well.
    // The pointer holds until the entry is erased, as a map doesn't move its elements.
    const auto seite = seiten_.find(studio_.AktiverEditor().get());
    return seite == seiten_.end() ? nullptr : &seite->second;
}

void Designer::Folge() {
    const Seite* vorn = Vordere();
    auto& eigenschaften = studio_.Werkzeug<EigenschaftenFenster>();
    eigenschaften.Zeige(vorn ? vorn->Flaeche->Auswahl() : nullptr);
    if (vorn && !studio_.Andockung().HatPlatz(eigenschaften)) // what the user has closed stays so
        studio_.ZeigeNebenbei(eigenschaften);
    // The pages are sorted first and acted upon afterwards, because whether a hidden page must
    // rest depends on whether another one begins. Say page A runs and a source file covers it:
    // neue is empty and A goes on. When page B, which is allowed, covers A, A rests first and then
    // B begins. If B isn't allowed yet, A goes on until it is.
    std::vector<Ref<Seitendesigner>> neue, verdeckte;
    for (auto& [dokument, seite] : seiten_) {
        const bool zu = seite.Teilung->Panel1Collapsed();
        const bool vorne = dokument->Gruppe() && dokument->Gruppe()->SelectedContent() == dokument;
        // The exchange notes the new state in any case, but Erscheine runs only when the page has
        // just come into sight.
        if (!std::exchange(seite.Vorn, vorne) && vorne)
            seite.Flaeche->Erscheine();
        // A collapsed designer rests at once, even in front; the leniency below is only for pages
        // that are covered.
        if (zu)
            seite.Flaeche->Ruhe();
        else if (!vorne)
            verdeckte.push_back(seite.Flaeche);
        else if (seite.Erlaubt && !seite.Flaeche->Laeuft())
            neue.push_back(seite.Flaeche);
    }
    // Who looks at another file for a moment finds the page as it was.
    for (const auto& flaeche : neue.empty() ? neue : verdeckte)
        flaeche->Ruhe();
    if (!neue.empty())
        studio_.GibDokumenten(332);
    for (const auto& flaeche : neue)
        flaeche->Beginne();
}

void Designer::Klappe() {
    Seite* vorn = Vordere();
    if (!vorn) {
        const auto dokument = studio_.AktiverEditor();
        // A Larix document in front without an entry is one that was passed over at opening, hence
        // the message about a dictionary.
        const bool larix = dokument && dokument->Anbindung && dokument->Anbindung->Sprache() == u"larix";
        return studio_.SetzeZustand(larix ? u"Im Moment ist ein Wörterbuch vorn; es hat keine Vorschau."
                                          : u"Der Designer zeigt Larix-Seiten; im Moment ist keine vorn.",
                                    true);
    }
    // Only the page in front is switched. The flag is kept for pages opened later, while others
    // that are open stay as they are.
    zugeklappt_ = !vorn->Teilung->Panel1Collapsed();
    vorn->Teilung->SetPanel1Collapsed(zugeklappt_);
    studio_.SetzeZustand(zugeklappt_ ? u"Designer geschlossen" : u"Designer geöffnet");
    if (zugeklappt_) // the keyboard doesn't stay in what is gone
        studio_.AktiverEditor()->Editor().Focus();
    Folge();
}

/// Without a project, it is the folder that counts, and with it all that lies there.
Aufgabe<> Designer::StimmeZu(std::u16string pfad) {
    const auto fenster = studio_.Fenster();
    const std::u16string grenze = studio_.Ordner().Ordner();
    // An empty result means that no project folder was found within the boundary. Neither branch
    // uses an answer: the pages learn of a new consent through FolgeZustimmungen.
    const std::u16string ordner = co_await studio_.Zustimmung().OrdnerFuerAsync(pfad, grenze);
    if (ordner.empty())
        co_await StimmeZuAsync(studio_, pfad, grenze);
    else
        co_await FrageNachVertrauenAsync(
            studio_, ordner, u"Die Vorschau dieser Seite führt Code aus, der in ihrem Ordner liegt.",
            Dialoge::Anlass::Gefragt);
}

/// Those of the user, and what has become of the projects.
void Designer::FolgeZustimmungen() {
    for (const auto& [dokument, seite] : seiten_)
        Nebenbei(FolgeZustimmung(Schwach(dokument)));
}

Aufgabe<> Designer::FolgeZustimmung(Schwach<EditorDokument> dokument) {
    const auto fenster = studio_.Fenster();
    const bool erlaubt =
        co_await studio_.Zustimmung().GiltAsync(dokument.Hole()->Pfad(), studio_.Ordner().Ordner());
    // The page is looked up anew, as it may have been closed during the wait. A document that is
    // gone gives null here, which isn't in the map either.
    const auto seite = seiten_.find(dokument.Hole().get());
    if (seite == seiten_.end())
        co_return;
    // Erlaubt has to be set before Folge, which reads it to decide whether the preview may begin.
    seite->second.Erlaubt = erlaubt;
    seite->second.Flaeche->Erlaube(erlaubt);
    Folge();
}

// The language server -------------------------------------------------------------------------

void Designer::BeiBild(const UI::Larix::VorschauBild& bild) {
    // Pictures are matched by address. One that arrives late for a page at rest is dropped.
    for (const auto& [dokument, seite] : seiten_)
        if (dokument->Anbindung->Uri() == bild.Uri && seite.Flaeche->Laeuft())
            return seite.Flaeche->BeiBild(bild);
}

/// It knows no preview yet.
void Designer::BeiNeuemServer() {
    // These pages still count as running, so Folge would pass them over; they are begun again
    // directly. Pages at rest wait for Folge.
    for (const auto& [dokument, seite] : seiten_)
        if (seite.Flaeche->Laeuft())
            seite.Flaeche->Beginne();
}

} // namespace Tervan::Studio::App
