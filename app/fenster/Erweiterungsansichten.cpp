/*
 * Connects the extension host with the trees and pages that extensions show. Stelle makes the
 * tools, OeffneDokument makes documents on request, and the handlers set in Aufbau carry the
 * host's events through the bridge to them. Pages of both kinds stand in seiten_, tools under the
 * id of their view and documents under a random one, so data, reloads and stops reach them the
 * same way. Trees are kept apart and are loaded when their extension becomes active.
 */
#include "app/fenster/Erweiterungsansichten.h"

#include "app/fenster/Anordnung.h"
#include "app/fenster/Oberflaeche.h"
#include "app/kern/ErweiterungsVerwaltung.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

// Views with this place are passed over by Stelle and are the only ones that OeffneDokument
// accepts.
constexpr std::u16string_view AlsDokument = u"dokument";

void Erweiterungsansichten::Aufbau() {
    HostAnschluss& host = studio_.Host();
    const auto& ui = studio_.Bruecke();
    // The handlers capture the bridge and not `this`. They reach the views through the studio that
    // the bridge passes in, when their turn comes.
    host.DatenGesetzt += [ui](const DatenParameter& daten) {
        ui->Auf([daten](IStudio& studio) {
            const auto& seiten = studio.Ansichten().seiten_;
            // The page may have been closed while the data was on its way. Data for an unknown
            // instance is dropped.
            if (const auto seite = seiten.find(daten.Instanz); seite != seiten.end())
                seite->second->UebernimmDaten(daten);
        });
    };
    // The second half of what WeckeBaeume begins: once the extension is active, its trees can be
    // asked for their content.
    host.Aktiviert += [ui](const std::u16string& erweiterung) {
        ui->Auf([erweiterung](IStudio& studio) { studio.Ansichten().LadeBaeume(erweiterung); });
    };
    // After a restart every open page is loaded again, tools and documents alike.
    host.Neugestartet += [ui](int32_t) { ui->Auf([](IStudio& studio) { studio.Ansichten().LadeSeiten(); }); };
    host.HostAngehalten += [ui] {
        ui->Auf([](IStudio& studio) {
            for (const auto& [instanz, seite] : studio.Ansichten().seiten_)
                seite->ZeigeAngehalten();
        });
    };
    // Assigned rather than added, as the host needs one answer: the task yields the outcome of
    // opening the view.
    host.AnsichtOeffnen = [ui](OeffnenParameter parameter) {
        return ui->OeffneAnsichtAsync(std::move(parameter));
    };
}

// As tools ------------------------------------------------------------------------------------------

static Werkzeugplatz PlatzVon(std::u16string_view ort) {
    // Whatever is neither "rechts" nor "unten" goes to the left, unknown words included.
    return ort == u"rechts"  ? Werkzeugplatz::Rechts
           : ort == u"unten" ? Werkzeugplatz::Unten
                             : Werkzeugplatz::Links;
}

/// Trees first.
void Erweiterungsansichten::Stelle(Anordnung& anordnung) {
    // Gives a pane its place and a command in the view menu that shows it. A view "foo.liste" gets
    // the command "ansicht.foo.liste".
    const auto stelle = [&](const AnsichtsBeitrag& ansicht, const Ref<UI::Controls::DockPane>& fenster) {
        anordnung.FuegeVorn(fenster, PlatzVon(ansicht.Ort));
        // Held weakly, so the command doesn't keep the pane alive. Once the pane is gone, the
        // command does nothing.
        const auto zeige = [this, schwach = Schwach<UI::Controls::DockPane>(fenster)] {
            if (const auto halt = schwach.Hole())
                studio_.Zeige(halt);
        };
        studio_.Biete({.Id = u"ansicht." + ansicht.Id,
                       .Titel = ansicht.Titel,
                       .Kategorie = u"Ansicht",
                       .Menue = u"hauptmenue/ansicht",
                       .Gruppe = u"3_fenster@9"},
                      zeige);
    };
    const auto& ansichten = studio_.Beitraege().Ansichten();
    for (const auto& ansicht : ansichten)
        if (ansicht.Beitrag.Art == u"baum")
            stelle(ansicht.Beitrag, baeume_.emplace_back(Neu<BaumAnsicht>(studio_, ansicht.Beitrag)));
    // A second pass over the same views, so that all trees have their place before the first page
    // gets one.
    for (const auto& ansicht : ansichten) {
        const auto& [id, titel, ort, art] = ansicht.Beitrag;
        if (art != u"larix" || ort == AlsDokument)
            continue;
        // A tool exists once, so the id of its view serves as its instance too.
        const auto& seite = seiten_[id] = Neu<LarixAnsicht>(studio_, ansicht, id);
        stelle(ansicht.Beitrag, UI::Controls::DockPane::Mit(id, titel, seite));
    }
}

void Erweiterungsansichten::WeckeBaeume() const {
    // Only sends the event and waits for nothing. The trees fill later, when Aktiviert arrives.
    for (const auto& baum : baeume_)
        Nebenbei(studio_.Erweiterungen().LoeseAusAsync(u"ansicht:" + baum->Ansicht().Id));
}

void Erweiterungsansichten::LadeBaeume(std::u16string_view erweiterung) const {
    // Baum gives null for this extension's pages, so only its trees are loaded again.
    for (const auto& ansicht : studio_.Beitraege().Ansichten())
        if (const auto baum = ansicht.Erweiterung == erweiterung ? Baum(ansicht.Beitrag.Id) : nullptr)
            Nebenbei(baum->LadeNeuAsync());
}

void Erweiterungsansichten::LadeSeiten() {
    for (const auto& [instanz, seite] : seiten_)
        Nebenbei(seite->LadeAsync());
}

Ref<BaumAnsicht> Erweiterungsansichten::Baum(std::u16string_view id) const {
    const auto baum = std::ranges::find_if(baeume_, [&](const auto& b) { return b->Ansicht().Id == id; });
    return baum == baeume_.end() ? nullptr : *baum;
}

// As documents ----------------------------------------------------------------------------------------

std::optional<std::u16string> Erweiterungsansichten::OeffneDokument(const OeffnenParameter& parameter) {
    constexpr size_t MaxTitel = 200;
    const auto& ansichten = studio_.Beitraege().Ansichten();
    const auto gefundene = std::ranges::find_if(
        ansichten, [&](const auto& ansicht) { return ansicht.Beitrag.Id == parameter.Ansicht; });
    // An unknown id, a tree and a page meant as a tool are all turned down with the same message,
    // and nothing is opened.
    if (gefundene == ansichten.end() || gefundene->Beitrag.Art != u"larix" ||
        gefundene->Beitrag.Ort != AlsDokument) {
        studio_.Melde(u"Erweiterungen",
                      Verbinde(u"Die Ansicht „", parameter.Ansicht, u"“ ist kein LARIX-Dokument."));
        return std::nullopt;
    }
    // Random, so the same view can be open several times, each with its own argument and its own
    // data.
    const std::u16string instanz = u"dok-" + ZufallsId();
    const auto& seite = seiten_[instanz] =
        Neu<LarixAnsicht>(studio_, *gefundene, instanz, parameter.Argument);
    const std::u16string titel = parameter.Titel.value_or(u"");
    // A title of nothing but blanks gives way to the declared one. Either is cut after 200 UTF-16
    // units: of 250, the first 200 remain.
    const auto dokument = UI::Controls::DockDocument::Mit(
        u"larix:" + instanz, (Trimme(titel).empty() ? gefundene->Beitrag.Titel : titel).substr(0, MaxTitel),
        seite);
    // The page leaves the map before it is closed, so data that arrives later no longer finds it.
    // If the event came twice, the second would find nothing to extract.
    dokument->Closed += [this, instanz](UI::Controls::DockContent&) {
        if (const auto knoten = seiten_.extract(instanz))
            knoten.mapped()->Schliesse();
    };
    studio_.Zeige(dokument);
    // Not awaited: the caller gets the id while the page may still be loading.
    Nebenbei(seite->LadeAsync());
    return instanz;
}

} // namespace Tervan::Studio::App
