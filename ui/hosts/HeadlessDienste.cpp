/*
 * Answers a window's requests for files, folders, colours, printing, drags and embedded views from
 * fields that a test has filled, and records what was asked. A request that is cancelled
 * beforehand leaves no record. Once geschlossen_ is set, the clipboard, the colour picker,
 * printing and new views refuse without throwing.
 */
#include "ui/hosts/HeadlessDienste.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/hosts/HeadlessAnsichten.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/druck/PdfDruck.h"

namespace Tervan::UI::Hosts {

using Eingabe::DragDropEffects;

namespace {

template <typename T>
std::vector<T> Auswahl(std::vector<T> antwort, bool mehrfach) {
    // A single choice keeps the first of the prepared answers.
    if (!mehrfach && antwort.size() > 1)
        antwort.resize(1);
    return antwort;
}

} // namespace

std::optional<std::u16string> HeadlessDienste::LeseText() { return geschlossen_ ? std::nullopt : Ablagetext; }

bool HeadlessDienste::SchreibeText(std::u16string_view text) {
    if (!geschlossen_)
        Ablagetext = text;
    return !geschlossen_;
}

Aufgabe<std::vector<Ref<Dienste::Datei>>> HeadlessDienste::OeffneAsync(Dienste::DateiOeffnenOptionen optionen,
                                                                       CancellationToken abbruch) {
    abbruch.Pruefe();
    Dateifragen.push_back(optionen.Geprueft());
    // Auswahl works on a copy, so the prepared answer is still there for the next question.
    co_return Auswahl(Dateiantwort, optionen.Mehrfach);
}

Aufgabe<std::vector<Ref<Dienste::Ordner>>>
HeadlessDienste::WaehleOrdnerAsync(Dienste::OrdnerOptionen optionen, CancellationToken abbruch) {
    abbruch.Pruefe();
    Ordnerfragen.push_back(optionen.Geprueft());
    co_return Auswahl(Ordnerantwort, optionen.Mehrfach);
}

Aufgabe<HeadlessDienste::Farbwahl> HeadlessDienste::WaehleAsync(CancellationToken abbruch) {
    abbruch.Pruefe();
    if (!KannWaehlen())
        co_return std::nullopt;
    Pipettenfragen++;
    // The function goes before the fixed colour. Its task may stay open, and this one then waits
    // for it.
    if (Pipettenantwort)
        co_return co_await Pipettenantwort(abbruch);
    co_return Pipettenfarbe;
}

Aufgabe<bool> HeadlessDienste::DruckeAsync(Ref<Dienste::Druckauftrag> auftrag, CancellationToken abbruch) {
    if (!auftrag)
        throw ArgumentNullException(u"auftrag");
    abbruch.Pruefe();
    if (geschlossen_ || (Druckentscheidung && !Druckentscheidung(*auftrag)))
        co_return false;
    // The PDF is finished before the job is noted, so a cancellation halfway leaves no partial
    // entry in Drucke.
    std::string pdf;
    Drucken::PdfDruck::Schreibe(
        *auftrag, [&](std::string_view teil) { pdf += teil; }, abbruch);
    Drucke.push_back({std::move(auftrag), std::move(pdf)});
    co_return true;
}

Ref<Dienste::Systemansicht> HeadlessDienste::Erzeuge(Dienste::Systemansichtsart art) {
    if (!HatSystemansichten || geschlossen_)
        return nullptr;
    // The cast for media holds because the object is a HeadlessFenster; another class derived from
    // HeadlessDienste would break it.
    if (art == Dienste::Systemansichtsart::Web)
        Ansichten.push_back(Neu<HeadlessWebAnsicht>());
    else
        Ansichten.push_back(Neu<HeadlessMedienAnsicht>(static_cast<HeadlessFenster&>(*this)));
    return Ansichten.back();
}

Aufgabe<DragDropEffects> HeadlessDienste::ZieheHinausAsync(Ref<Eingabe::DataObject> daten,
                                                           DragDropEffects erlaubt) {
    // This is no coroutine: the exception reaches the caller at once, not through the task.
    if (ZiehenScheitert)
        throw InvalidOperationException(u"Das System kann das Ziehen nicht beginnen.");
    // The task stays open until somebody sets Ende in this entry.
    Zuege.push_back({std::move(daten), erlaubt, {}});
    return Zuege.back().Ende.HoleAufgabe();
}

void HeadlessTaskleiste::Zeige(Dienste::TrayIcon& symbol) {
    // Compared by address, so a symbol that is shown twice is listed once.
    if (std::find(Symbole.begin(), Symbole.end(), &symbol) == Symbole.end())
        Symbole.push_back(Ref(&symbol));
}

void HeadlessTaskleiste::Entferne(Dienste::TrayIcon& symbol) { std::erase(Symbole, Ref(&symbol)); }

} // namespace Tervan::UI::Hosts
