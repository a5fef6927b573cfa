#include "app/host/Erweiterungshost.h"

#include "app/protokoll/Sprachmeldungen.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"

namespace Tervan::Studio {

constexpr int64_t MaxBytes = 1 << 20;

void Erweiterungshost::MeldeAn() {
    // The connection lives as long as this object, and ends with the program.
    auto frage = [this]<typename TP>(const char16_t* methode, auto antworte) {
        using TE = std::invoke_result_t<decltype(antworte), TP>;
        studio_->Behandle<TP, TE>(methode, [=](TP parameter, CancellationToken) -> Aufgabe<TE> {
            co_return antworte(std::move(parameter));
        });
    };
    frage.operator()<LadenParameter>(u"host/laden", [this](LadenParameter p) { return Lade(std::move(p)); });
    frage.operator()<ListeParameter>(u"aufgaben/liste", [this](ListeParameter p) { return Aufgaben(p); });
    frage.operator()<ListeParameter>(u"startprofile/liste",
                                     [this](ListeParameter p) { return Startprofile(p); });
    frage.operator()<DebugAdapterParameter>(u"debug/adapter",
                                            [this](DebugAdapterParameter p) { return DebugAdapter(p); });
    frage.operator()<KinderParameter>(u"baum/kinder", [this](KinderParameter p) { return Kinder(p); });
    frage.operator()<InhaltParameter>(u"ansicht/inhalt", [this](InhaltParameter p) { return Inhalt(p); });
    frage.operator()<BefehlParameter>(u"befehl/ausfuehren", [](BefehlParameter p) {
        return Ergebnis{false, Verbinde(u"Keine Erweiterung führt den Befehl „", p.Befehl, u"“ aus.")};
    });
    studio_->Behandle<AktivierenParameter, Ergebnis>(
        u"host/aktivieren",
        [this](AktivierenParameter p, CancellationToken) { return Aktiviere(std::move(p.Id)); });
    studio_->BeiMeldung<ArbeitsbereichParameter>(
        u"arbeitsbereich/geaendert", [this](ArbeitsbereichParameter p) { WechsleOrdner(p.Ordner); });
    studio_->BeiMeldung<EreignisParameter>(u"ansicht/ereignis",
                                           [this](EreignisParameter p) { BeiEreignis(p); });
    studio_->BeiMeldung<InstanzParameter>(u"ansicht/geschlossen", [this](InstanzParameter p) {
        std::lock_guard halt(sperre_);
        instanzen_.erase(p.Instanz);
    });
}

Ergebnis Erweiterungshost::Lade(LadenParameter parameter) {
    std::lock_guard halt(sperre_);
    erweiterungen_.clear();
    for (ZuLaden& angaben : parameter.Erweiterungen)
        erweiterungen_.push_back({std::move(angaben), {}});
    arbeitsordner_ = parameter.Arbeitsordner.value_or(u"");
    return {true, {}};
}

Aufgabe<Ergebnis> Erweiterungshost::Aktiviere(std::u16string id) {
    Angebot angebot;
    try {
        std::lock_guard halt(sperre_);
        auto e = std::ranges::find_if(erweiterungen_, [&](auto& e) { return e.Angaben.Id == id; });
        if (e == erweiterungen_.end())
            co_return Ergebnis{false, u"Diese Erweiterung ist nicht geladen."};
        if (e->Angebot)
            co_return Ergebnis{true, {}};
        std::u16string datei = Pfad::Verbinde(e->Angaben.Ordner, e->Angaben.Einstieg);
        angebot = VonJson<Angebot>(Json::Lies(LiesDatei(datei, MaxBytes), {.Nachsichtig = true}));
        e->Angebot = angebot;
    } catch (const Ausnahme& e) {
        co_return Ergebnis{false, e.Nachricht()};
    }
    for (const Sprachserver& server : angebot.Sprachserver)
        co_await StarteServer(id, server);
    studio_->Melde(u"aufgaben/geaendert", AktivierenParameter{id});
    co_return Ergebnis{true, {}};
}

/// A server that isn't there is no reason to do without the rest.
Aufgabe<> Erweiterungshost::StarteServer(std::u16string id, Sprachserver server) {
    SprachStartParameter start{.Erweiterung = id,
                               .Sprache = server.Sprache,
                               .Programm = server.Programm,
                               .Argumente = server.Argumente,
                               .Umgebung = server.Umgebung,
                               .Optionen = server.Optionen};
    auto antwort = co_await studio_->FrageAsync<TextErgebnis>(u"sprache/starten", start);
    if (!antwort.Text)
        co_return;
    MeldungParameter meldung{MeldungsArt::Warnung, *antwort.Text, {}};
    if (!server.Hinweis.empty())
        meldung.Text += u"\n\n" + server.Hinweis;
    // Nobody waits until the user has read it.
    [[maybe_unused]] auto gelesen = studio_->FrageAsync<TextErgebnis>(u"meldung/zeigen", meldung);
}

void Erweiterungshost::WechsleOrdner(const Wahltext& ordner) {
    {
        std::lock_guard halt(sperre_);
        arbeitsordner_ = ordner.value_or(u"");
    }
    FuerAktive({}, [&](const std::u16string& id, const Angebot&) {
        studio_->Melde(u"aufgaben/geaendert", AktivierenParameter{id});
    });
}

// Views ------------------------------------------------------------------------------

KinderErgebnis Erweiterungshost::Kinder(const KinderParameter& parameter) const {
    KinderErgebnis ergebnis;
    FuerAktive({}, [&](const std::u16string&, const Angebot& angebot) {
        for (const Knotenangebot& k : angebot.Knoten)
            if (k.Ansicht == parameter.Ansicht && k.Unter == parameter.Knoten)
                ergebnis.Knoten.push_back(k.Knoten);
    });
    return ergebnis;
}

InhaltErgebnis Erweiterungshost::Inhalt(const InhaltParameter& parameter) {
    InhaltErgebnis ergebnis;
    FuerAktive({}, [&](const std::u16string&, const Angebot& angebot) {
        for (const Ansichtsangebot& a : angebot.Ansichten)
            if (a.Ansicht == parameter.Ansicht)
                ergebnis = a.Inhalt;
    });
    std::lock_guard halt(sperre_);
    instanzen_[parameter.Instanz] = parameter.Ansicht;
    return ergebnis;
}

void Erweiterungshost::BeiEreignis(const EreignisParameter& parameter) const {
    std::vector<BefehlParameter> befehle;
    FuerAktive({}, [&](const std::u16string&, const Angebot& angebot) {
        const auto instanz = instanzen_.find(parameter.Instanz);
        for (const Ansichtsangebot& a : angebot.Ansichten)
            for (const Handlerangebot& h : a.Handler)
                if (instanz != instanzen_.end() && a.Ansicht == instanz->second &&
                    h.Name == parameter.Handler)
                    befehle.push_back(h.Befehl);
    });
    for (const BefehlParameter& befehl : befehle)
        [[maybe_unused]] auto antwort = studio_->FrageAsync<Ergebnis>(u"ide/befehl", befehl);
}

// Lists ------------------------------------------------------------------------------

template <typename F>
void Erweiterungshost::FuerAktive(const Wahltext& id, F nimm) const {
    std::lock_guard halt(sperre_);
    for (const Erweiterung& e : erweiterungen_)
        if (e.Angebot && (!id || *id == e.Angaben.Id))
            nimm(e.Angaben.Id, *e.Angebot);
}

bool Erweiterungshost::Passt(const std::u16string& braucht) const {
    return braucht.empty() ||
           (!arbeitsordner_.empty() && ArtVon(Pfad::Verbinde(arbeitsordner_, braucht)) != Dateiart::Fehlt);
}

AufgabenErgebnis Erweiterungshost::Aufgaben(const ListeParameter& parameter) const {
    AufgabenErgebnis ergebnis;
    FuerAktive(parameter.Erweiterung, [&](const std::u16string& id, const Angebot& angebot) {
        for (const Aufgabenangebot& a : angebot.Aufgaben)
            if (Passt(a.Braucht))
                ergebnis.Aufgaben.push_back({id, a.Aufgabe});
    });
    return ergebnis;
}

StartprofilErgebnis Erweiterungshost::Startprofile(const ListeParameter& parameter) const {
    StartprofilErgebnis ergebnis;
    FuerAktive(parameter.Erweiterung, [&](const std::u16string& id, const Angebot& angebot) {
        for (const Profilangebot& p : angebot.Startprofile)
            if (Passt(p.Braucht))
                ergebnis.Profile.push_back({id, p.Profil});
    });
    return ergebnis;
}

DebugAdapterErgebnis Erweiterungshost::DebugAdapter(const DebugAdapterParameter& parameter) const {
    DebugAdapterErgebnis ergebnis;
    FuerAktive(parameter.Erweiterung, [&](const std::u16string&, const Angebot& angebot) {
        for (const Debuggerangebot& d : angebot.Debugger)
            if (d.Typ == parameter.Typ)
                ergebnis.Start = d.Start;
    });
    return ergebnis;
}

} // namespace Tervan::Studio
