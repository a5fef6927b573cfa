#include "app/fenster/Oberflaeche.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/Hauptfenster.h"
#include "app/fenster/Nebenbei.h"
#include "basis/fehler/Ausnahme.h"

namespace Tervan::Studio::App {

Oberflaeche::Oberflaeche(Hauptfenster& fenster, Ref<UI::Dispatcher> dispatcher)
    : fenster_(&fenster), dispatcher_(std::move(dispatcher)) {}

void Oberflaeche::Auf(std::function<void(Hauptfenster&)> schritt) const {
    if (UI::Dispatcher::Aktuell() != dispatcher_.get())
        Spaeter(std::move(schritt));
    else if (const auto fenster = fenster_.Hole())
        schritt(*fenster);
}

void Oberflaeche::Spaeter(std::function<void(Hauptfenster&)> schritt) const {
    try {
        dispatcher_->Post(UI::DispatcherPrioritaet::Normal,
                          [fenster = fenster_, schritt = std::move(schritt)] {
                              if (const auto f = fenster.Hole())
                                  schritt(*f);
                          });
    } catch (const InvalidOperationException&) {
        // The studio is closing; nobody would see it.
    }
}

namespace {

template <typename T>
Aufgabe<> Beantworte(std::function<Aufgabe<T>(Ref<Hauptfenster>)> frage, Ref<Hauptfenster> fenster,
                     Aufgabenquelle<T> quelle) {
    try {
        quelle.Setze(co_await frage(fenster));
    } catch (...) {
        quelle.SetzeFehler(std::current_exception());
    }
}

} // namespace

template <typename T>
Aufgabe<T> Oberflaeche::AufAsync(std::function<Aufgabe<T>(Ref<Hauptfenster>)> frage) const {
    Aufgabenquelle<T> quelle;
    auto antwort = quelle.HoleAufgabe();
    Auf([frage = std::move(frage), quelle = std::move(quelle)](Hauptfenster& fenster) {
        Nebenbei(Beantworte<T>(frage, Ref(&fenster), quelle));
    });
    return antwort;
}

void Oberflaeche::Schreibe(std::u16string_view kanal, std::u16string_view text) {
    Auf([kanal = std::u16string(kanal), text = std::u16string(text)](Hauptfenster& fenster) {
        fenster.Ausgabe().Schreibe(kanal, text);
    });
}

Aufgabe<Wahltext> Oberflaeche::ZeigeMeldungAsync(MeldungsArt art, std::u16string text,
                                                 std::vector<std::u16string> knoepfe) {
    return AufAsync<Wahltext>(
        [=](Ref<Hauptfenster> fenster) { return Dialoge::MeldungAsync(fenster, art, text, knoepfe); });
}

void Oberflaeche::BaumGeaendert(std::u16string_view ansicht, std::optional<std::u16string> knoten) {
    Auf([id = std::u16string(ansicht), knoten](Hauptfenster& fenster) {
        if (const auto baum = fenster.Baum(id))
            Nebenbei(BaumAnsicht::LadeNeuAsync(baum, knoten));
    });
}

void Oberflaeche::SetzeStatus(std::u16string_view id, std::u16string_view text) {
    Auf([id = std::u16string(id), text = std::u16string(text)](Hauptfenster& fenster) {
        fenster.SetzeStatus(id, text);
    });
}

Aufgabe<Wahltext> Oberflaeche::WaehleOrdnerAsync(std::u16string titel) {
    return AufAsync<Wahltext>(
        [=](Ref<Hauptfenster> fenster) { return Dialoge::OrdnerAsync(fenster, titel); });
}

Aufgabe<Wahltext> Oberflaeche::FrageAsync(std::u16string titel, std::u16string vorgabe) {
    return AufAsync<Wahltext>(
        [=](Ref<Hauptfenster> fenster) { return Dialoge::EingabeAsync(fenster, titel, vorgabe); });
}

Aufgabe<Wahltext> Oberflaeche::OeffneAnsichtAsync(OeffnenParameter parameter) {
    return AufAsync<Wahltext>([parameter](Ref<Hauptfenster> fenster) -> Aufgabe<Wahltext> {
        co_return fenster->OeffneLarixDokument(parameter);
    });
}

Aufgabe<std::optional<int32_t>>
Oberflaeche::StarteImTerminalAsync(std::u16string titel, std::vector<std::u16string> befehlszeile,
                                   std::u16string ordner,
                                   std::map<std::u16string, std::optional<std::u16string>> umgebung) {
    Prozessstart start{.Ordner = std::move(ordner)};
    if (!befehlszeile.empty()) {
        start.Programm = befehlszeile[0];
        start.Argumente.assign(befehlszeile.begin() + 1, befehlszeile.end());
    }
    for (const auto& [name, wert] : umgebung)
        if (wert)
            start.Umgebung.emplace_back(name, *wert);
    return AufAsync<std::optional<int32_t>>(
        [titel, start](Ref<Hauptfenster> fenster) -> Aufgabe<std::optional<int32_t>> {
            co_return fenster->StarteImTerminal(titel, start);
        });
}

} // namespace Tervan::Studio::App
