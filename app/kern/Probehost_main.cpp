// A host for tests: it does what the names of extensions, views and folders say.

#include "app/protokoll/HostProtokoll.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "global/jsonrpc/RpcGegenstelle.h"

#include <iostream>

#include <unistd.h>

using namespace Tervan;
using namespace Tervan::Studio;

/// Dies as often as there are files of this name, "sterben1", "sterben2" …
static void StirbWenn(const std::u16string& ordner, std::u16string_view wann) {
    // With "laden1" and "laden2" in the folder, the first host dies while loading, the second does
    // too, and the third lives.
    for (char16_t n : {u'1', u'2', u'3'})
        if (auto datei = Pfad::Verbinde(ordner, std::u16string(wann) + n); ArtVon(datei) == Dateiart::Datei) {
            // Deleted before dying, or each new host would find the same file and die again.
            Loesche(datei);
            _exit(7);
        }
}

/// The file "dauer" says how many microseconds each host lives.
static void LebeNurKurz(const std::u16string& ordner) {
    auto datei = Pfad::Verbinde(ordner, u"dauer");
    if (ArtVon(datei) != Dateiart::Datei)
        return;
    auto dauer = Json::Lies(LiesDatei(datei, 100)).AlsGanzzahl().value();
    // On a thread of its own, so the host goes on answering until its time is up. The number is
    // copied, as this function has returned by then.
    StarteFaden("Tod", [dauer] {
        usleep(dauer);
        _exit(7);
    });
}

int main() {
    std::u16string ordner;
    // The protocol runs over standard input and output, so anything else the host says has to go
    // to std::cerr.
    auto studio = Neu<Global::RpcGegenstelle>(Neu<Strom>(Deskriptor(dup(0))), Neu<Strom>(Deskriptor(dup(1))));
    Warteereignis ende(Warteereignis::Bleibend);
    studio->Getrennt += [&] { ende.Setze(); };

    studio->Behandle<LadenParameter, Ergebnis>(
        u"host/laden", [&](LadenParameter p, CancellationToken) -> Aufgabe<Ergebnis> {
            // The other handlers look for their files in this folder, so loading has to come
            // before them.
            ordner = p.Arbeitsordner.value_or(u"");
            // The clock starts before StirbWenn, and before the answer is sent.
            LebeNurKurz(ordner);
            StirbWenn(ordner, u"laden");
            std::cerr << "geladen: " << p.Erweiterungen.size() << std::endl;
            co_return Ergebnis{true, {}};
        });
    studio->Behandle<AktivierenParameter, Ergebnis>(
        u"host/aktivieren", [&](AktivierenParameter p, CancellationToken) -> Aufgabe<Ergebnis> {
            StirbWenn(ordner, p.Id);
            // Only the extension called "nein" refuses, and only it gets a text with the result.
            co_return Ergebnis{p.Id != u"nein", p.Id != u"nein" ? Wahltext() : u"mag nicht"};
        });
    studio->Behandle<BefehlParameter, Ergebnis>(
        u"befehl/ausfuehren", [](BefehlParameter p, CancellationToken) -> Aufgabe<Ergebnis> {
            // Dies without an answer, so the studio sees the connection break in the middle of a
            // command.
            if (p.Befehl == u"stirb")
                _exit(7);
            co_return Ergebnis{p.Befehl == u"gut", u"schlecht"};
        });
    // Asks or tells the studio what the node says, and answers with the studio's answer.
    studio->Behandle<KinderParameter, KinderErgebnis>(
        u"baum/kinder", [&](KinderParameter p, CancellationToken) -> Aufgabe<KinderErgebnis> {
            // The node's text is itself JSON and becomes the parameter; without a node it is null.
            Json parameter = Json::Lies(NachUtf8(p.Knoten.value_or(u"null")));
            // A view called "!x" sends the notice x and has no children; one called "x" asks the
            // question x and shows the answer as the text of its only node.
            if (p.Ansicht.starts_with(u"!")) {
                studio->Melde(p.Ansicht.substr(1), parameter);
                co_return KinderErgebnis();
            }
            Json antwort = co_await studio->FrageAsync(p.Ansicht, parameter);
            co_return KinderErgebnis{{BaumKnoten{.Text = VonUtf8(antwort.Schreibe())}}};
        });
    // Answers with the file that the extension names.
    auto datei = [&](ListeParameter p, CancellationToken) -> Aufgabe<Json> {
        // Read anew for each request, so a test can change the file in between. At most 1 << 20
        // bytes, a mebibyte, are asked for.
        co_return Json::Lies(LiesDatei(Pfad::Verbinde(ordner, *p.Erweiterung), 1 << 20));
    };
    studio->Behandle<ListeParameter, Json>(u"aufgaben/liste", datei);
    studio->Behandle<ListeParameter, Json>(u"startprofile/liste", datei);
    studio->Behandle<DebugAdapterParameter, Json>(
        u"debug/adapter", [](DebugAdapterParameter p, CancellationToken) -> Aufgabe<Json> {
            co_return p.Konfiguration.Argumente;
        });
    // Starts only now that all handlers are in place, so no early message finds its handler
    // missing.
    studio->Starte();
    // Holds main until the connection is gone; the handlers refer to its local variables.
    ende.Warte();
}
