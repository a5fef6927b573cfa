/*
 * Starts the extensions and manages the views they contribute: trees, and LARIX pages as tools or
 * as documents. RichteAnsichtenEin creates the tools from the contributions and connects the host,
 * whose events reach the views through ui_. larix_ maps an instance to its view; tools are entered
 * under their contribution's id, documents under a random one until they are closed.
 * StarteErweiterungenAsync wakes the trees and loads the pages once the extensions have started or
 * the time is up.
 */
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App {

constexpr std::u16string_view Kanal = u"Erweiterungen", AlsDokument = u"dokument";

/// Whatever goes wrong with them, the studio goes on.
Aufgabe<> Hauptfenster::StarteErweiterungenAsync() {
    constexpr int64_t Frist = 10'000;
    Ref<Hauptfenster> ich(this);
    BelebeTerminal();
    SetzeZustand(u"Erweiterungen werden geladen…");
    const auto start = erweiterungen_->StarteAsync(arbeitsbereich_.Ordner());
    // Index 0 means that the start was done before the ten seconds were over. After a timeout it
    // goes on in the background, and the trees aren't woken here.
    if (co_await Erste(start, Verzoegerung(Frist)) != 0)
        Melde(Kanal, u"Die Erweiterungen brauchen lange; das Studio wartet nicht auf sie.");
    else if (start.Fehler())
        Melde(Kanal, Grund(start.Fehler()));
    else
        for (const auto& baum : std::vector(baeume_)) {
            // The trees take turns, each reloading after its event has been dealt with. The loop
            // runs over a copy, because baeume_ could change during the wait.
            co_await erweiterungen_->LoeseAusAsync(u"ansicht:" + baum->Ansicht().Id);
            Nebenbei(BaumAnsicht::LadeNeuAsync(baum));
        }
    LadeLarixNeu();
    aufgaben_->Plane();
    SetzeZustand(u"Bereit");
}

// Their views -----------------------------------------------------------------------------------------

/// Trees first, as tools are listed.
std::vector<Anordnung::Werkzeug> Hauptfenster::RichteAnsichtenEin() {
    // Two lists keep the trees in front, whatever the order of the contributions.
    std::vector<Anordnung::Werkzeug> baeume, seiten;
    for (const auto& ansicht : beitraege_->Ansichten()) {
        const auto& [id, titel, ort, art] = ansicht.Beitrag;
        if (art == u"baum") {
            const auto& baum = baeume_.emplace_back(Neu<BaumAnsicht>(*this, ansicht.Beitrag));
            baeume.push_back({baum, Anordnung::PlatzVon(ort)});
        } else if (art == u"larix" && ort != AlsDokument) {
            // LARIX views meant as documents are left out here; OeffneLarixDokument creates them
            // on demand.
            const auto& seite = larix_[id] = Neu<LarixAnsicht>(*this, ansicht, id);
            seiten.push_back({UI::Controls::DockPane::Mit(id, titel, seite), Anordnung::PlatzVon(ort)});
        }
    }
    RichteLarixEin();
    baeume.insert(baeume.end(), seiten.begin(), seiten.end());
    return baeume;
}

void Hauptfenster::RichteLarixEin() {
    host_->DatenGesetzt += [ui = ui_](const DatenParameter& daten) {
        ui->Auf([daten](Hauptfenster& fenster) {
            // Data for an instance that isn't in the map, such as a document closed meanwhile, is
            // dropped.
            if (const auto ansicht = fenster.larix_.find(daten.Instanz); ansicht != fenster.larix_.end())
                ansicht->second->UebernimmDaten(daten);
        });
    };
    host_->Neugestartet += [ui = ui_](int32_t) { ui->Auf(&Hauptfenster::LadeLarixNeu); };
    host_->HostAngehalten += [ui = ui_] {
        ui->Auf([](Hauptfenster& fenster) {
            for (const auto& [instanz, ansicht] : fenster.larix_)
                ansicht->ZeigeAngehalten();
        });
    };
    host_->AnsichtOeffnen = [ui = ui_](OeffnenParameter parameter) {
        return ui->OeffneAnsichtAsync(std::move(parameter));
    };
}

void Hauptfenster::LadeLarixNeu() {
    for (const auto& [instanz, ansicht] : larix_)
        Nebenbei(LarixAnsicht::LadeAsync(ansicht));
}

std::optional<std::u16string> Hauptfenster::OeffneLarixDokument(const OeffnenParameter& parameter) {
    constexpr size_t MaxTitel = 200;
    const auto& ansichten = beitraege_->Ansichten();
    const auto gefundene = std::ranges::find_if(
        ansichten, [&](const auto& ansicht) { return ansicht.Beitrag.Id == parameter.Ansicht; });
    // An unknown id, another kind of view or one meant as a tool is reported, and the caller gets
    // no instance.
    if (gefundene == ansichten.end() || gefundene->Beitrag.Art != u"larix" ||
        gefundene->Beitrag.Ort != AlsDokument) {
        Melde(Kanal, Verbinde(u"Die Ansicht „", parameter.Ansicht, u"“ ist kein LARIX-Dokument."));
        return std::nullopt;
    }
    // A new id for every call, so the same view can be open several times with different
    // arguments.
    const std::u16string instanz = u"dok-" + ZufallsId();
    const auto& ansicht = larix_[instanz] = Neu<LarixAnsicht>(*this, *gefundene, instanz, parameter.Argument);
    const std::u16string titel = parameter.Titel.value_or(u"");
    // A title that is missing or blank gives way to the contribution's. Either is cut to 200
    // UTF-16 units, so one of 250 loses its last 50.
    const auto dokument = UI::Controls::DockDocument::Mit(
        u"larix:" + instanz, (Trimme(titel).empty() ? gefundene->Beitrag.Titel : titel).substr(0, MaxTitel),
        ansicht);
    dokument->Closed += [this, instanz](UI::Controls::DockContent&) {
        // Takes the view out of the map before closing it, so later host events no longer find it.
        if (const auto knoten = larix_.extract(instanz))
            knoten.mapped()->Schliesse();
    };
    Zeige(dokument);
    Nebenbei(LarixAnsicht::LadeAsync(ansicht));
    return instanz;
}

Ref<BaumAnsicht> Hauptfenster::Baum(std::u16string_view id) const {
    // Gives null if no tree has this id, so callers have to check.
    const auto baum = std::ranges::find_if(baeume_, [&](const auto& b) { return b->Ansicht().Id == id; });
    return baum == baeume_.end() ? nullptr : *baum;
}

} // namespace Tervan::Studio::App
