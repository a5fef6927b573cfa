#include "app/designer/Markupstelle.h"
#include "app/designer/Seitendesigner.h"
#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/kern/SprachDienste.h"
#include "app/werkzeuge/EigenschaftenFenster.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/controls/teiler/SplitContainer.h"

#include <set>

namespace Tervan::Studio::App {

using UI::Controls::DockManager;
using UI::Controls::SplitContainer;

/// Gives every page a designer above its text. The preview follows the page in front.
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
    };
    void Begleite(EditorDokument& dokument);
    void Verlasse(EditorDokument& dokument);
    Seite* Vordere();
    void Folge();
    void Klappe();
    void StimmeZu(std::u16string_view pfad);
    void BeiBild(const Json& bild);
    void BeiNeuemServer();

    IStudio& studio_; // owns this
    std::map<const EditorDokument*, Seite> seiten_;
    std::set<std::u16string> zugestimmte_; // folders of projects whose code may run
    Ref<Seitendesigner> laufender_;
    bool zugeklappt_ = false; // for pages that are opened next
};

static const Baustein<Designer> baustein;

/// That of the nearest project file; without one, the page stands alone.
static std::u16string Projektordner(std::u16string_view pfad) {
    const std::u16string_view eigener = Pfad::Ordner(pfad);
    try {
        for (std::u16string_view ordner = eigener; !ordner.empty(); ordner = Pfad::Ordner(ordner))
            for (const Ordnereintrag& eintrag : LiesOrdner(ordner))
                if (!eintrag.istOrdner && Endet(eintrag.pfad, u".csproj", GrossKlein::Egal))
                    return std::u16string(ordner);
    } catch (const Ausnahme&) {
        // Nobody knows what lies in an unreadable folder.
    }
    return std::u16string(eigener);
}

void Designer::Aufbau() {
    studio_.DokumentGeoeffnet += [this](EditorDokument& dokument) {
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
    studio_.Biete({.Id = u"studio.ansicht.designer",
                   .Titel = u"Designer",
                   .Kategorie = u"Ansicht",
                   .Taste = u"Umschalt+F7",
                   .Menue = u"hauptmenue/ansicht",
                   .Gruppe = u"3_fenster@9"},
                  this, &Designer::Klappe);

    SprachDienste& sprachen = studio_.Sprachen();
    sprachen.VorschauGezeichnet += [this, bruecke = studio_.Bruecke()](const Json& bild) {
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
    flaeche->Zugestimmt += [this, pfad = dokument.Pfad()] { StimmeZu(pfad); };
    flaeche->AuswahlGeaendert += {this, &Designer::Folge};
    auto teilung = Neu<SplitContainer>();
    teilung->SetOrientation(UI::Layout::Orientation::Horizontal);
    teilung->SetSplitterDistance(300);
    teilung->SetPanel1Collapsed(zugeklappt_);
    const Ref<Objekt> text(dokument.Content());
    dokument.SetContent(nullptr); // it gets another place
    teilung->SetPanel1(Ref<Objekt>(flaeche));
    teilung->SetPanel2(text);
    dokument.SetContent(Ref<Objekt>(teilung));
    seiten_[&dokument] = {teilung, flaeche};

    auto& eigenschaften = studio_.Werkzeug<EigenschaftenFenster>();
    const DockManager& andockung = studio_.Andockung();
    const bool geschlossen = andockung.FruehererPlatz(eigenschaften); // by the user, and so it stays
    if (!andockung.Gehoert(eigenschaften) && !geschlossen)
        studio_.ZeigeNebenbei(eigenschaften);
}

void Designer::Verlasse(EditorDokument& dokument) {
    const auto seite = seiten_.find(&dokument);
    if (seite == seiten_.end())
        return;
    if (laufender_ == seite->second.Flaeche)
        laufender_ = nullptr; // the server closes the preview with the document
    seiten_.erase(seite);
    Folge();
}

Designer::Seite* Designer::Vordere() {
    const auto seite = seiten_.find(studio_.AktiverEditor().get());
    return seite == seiten_.end() ? nullptr : &seite->second;
}

void Designer::Folge() {
    Seite* vorn = Vordere();
    studio_.Werkzeug<EigenschaftenFenster>().Zeige(vorn ? vorn->Flaeche->Auswahl() : nullptr);
    if (!vorn || vorn->Flaeche == laufender_ || vorn->Teilung->Panel1Collapsed() ||
        !zugestimmte_.contains(Projektordner(studio_.AktiverEditor()->Pfad())))
        return;
    if (laufender_)
        laufender_->Ruhe();
    laufender_ = vorn->Flaeche;
    laufender_->Beginne();
}

void Designer::Klappe() {
    Seite* vorn = Vordere();
    if (!vorn)
        return studio_.SetzeZustand(u"Der Designer zeigt Larix-Seiten; im Moment ist keine vorn.");
    zugeklappt_ = !vorn->Teilung->Panel1Collapsed();
    vorn->Teilung->SetPanel1Collapsed(zugeklappt_);
    studio_.SetzeZustand(zugeklappt_ ? u"Designer geschlossen" : u"Designer geöffnet");
    if (zugeklappt_) // the keyboard doesn't stay in what is gone
        studio_.AktiverEditor()->Editor().Focus();
    if (zugeklappt_ && vorn->Flaeche == laufender_)
        std::exchange(laufender_, nullptr)->Ruhe();
    Folge();
}

void Designer::StimmeZu(std::u16string_view pfad) {
    zugestimmte_.insert(Projektordner(pfad));
    Folge();
}

// The language server -------------------------------------------------------------------------

void Designer::BeiBild(const Json& bild) {
    for (const auto& [dokument, seite] : seiten_)
        if (dokument->Anbindung->Uri() == bild[u"uri"].AlsText() && seite.Flaeche->Laeuft())
            return seite.Flaeche->BeiBild(bild);
}

/// It knows no preview yet.
void Designer::BeiNeuemServer() {
    if (laufender_)
        laufender_->Beginne();
}

} // namespace Tervan::Studio::App
