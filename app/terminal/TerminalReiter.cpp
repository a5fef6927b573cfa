#include "app/terminal/TerminalReiter.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "ui/controls/terminal/TerminalSpiegel.h"

namespace Tervan::Studio::App {

using Global::Terminal::Emulator;
using Global::Terminal::Pseudokonsole;
using UI::Controls::TerminalPuffer;
using UI::Controls::TerminalSpiegel;

namespace {

constexpr int Rueckblick = 10'000;
constexpr int64_t Restfrist = 500;  // for output that is still on its way when the program has ended
constexpr int64_t Bilddauer = 10;   // nobody sees what changes again within it
constexpr int64_t Messfrist = 100;  // what isn't shown has no size of its own
constexpr int64_t Schweigen = 1000; // a program that has said nothing by then waits for input
constexpr std::string_view AnfangEingefuegtes = "\x1B[200~", EndeEingefuegtes = "\x1B[201~";

} // namespace

/// What the reading thread needs. It outlives the view.
struct TerminalReiter::Bild : Objekt {
    explicit Bild(TerminalPuffer& puffer)
        : Puffer(&puffer), Schirm(puffer.Spalten(), puffer.Zeilen(), Rueckblick), Spiegel(Schirm, Puffer) {}

    /// To the end of the output. While more is waiting, only some states reach the view.
    void Lies(Strom& ausgabe) {
        std::vector<uint8_t> puffer(65'536);
        int64_t zuletzt = 0;
        while (size_t anzahl = ausgabe.Lies(puffer)) {
            Schirm.Schreibe(AlsZeichen(std::span(puffer).first(anzahl)));
            Begonnen.Setze();
            if (KenntKlammern())
                Bereit.Setze();
            if (ausgabe.IstBereit() && JetztMs() - zuletzt < Bilddauer)
                continue;
            Spiegel.Uebertrage();
            zuletzt = JetztMs();
        }
        Spiegel.Uebertrage();
        Begonnen.Setze();
        Bereit.Setze();
    }

    bool KenntKlammern() {
        std::lock_guard halter(Schirm.Sperre());
        return Schirm.Modi().KlammerEinfuegen;
    }

    const Ref<TerminalPuffer> Puffer;
    Emulator Schirm;
    TerminalSpiegel Spiegel;
    const Aufgabenquelle<> Begonnen; ///< the program has written something, or never will
    const Aufgabenquelle<> Bereit;   ///< it can tell what is pasted from what is typed, or never will
};

TerminalReiter::TerminalReiter(std::u16string titel) : titel_(std::move(titel)) {}

void TerminalReiter::Aufbau() {
    bild_ = Neu<Bild>(ansicht_->Puffer());
    ansicht_->KlammertImmer = true; // until it is known what the program can do
    ansicht_->Senden += {this, &TerminalReiter::Sende};
    ansicht_->GroesseGeaendert += {this, &TerminalReiter::SetzeGroesse};
    ansicht_->Abonniere(UI::Controls::TerminalView::FarbschemaProperty,
                        Rueckruf<>(this, &TerminalReiter::FarbschemaGeaendert));
}

Aufgabe<> TerminalReiter::Starte(Prozessstart start) {
    ende_ = Laufe(std::move(start));
    return *ende_;
}

/// The folder may be on a disk that takes its time. What the user types before the program has shown its
/// prompt waits for that: the terminal would show it in front of it, and a shell once more behind. What is
/// pasted waits for the prompt itself, whatever a shell says before: it would run each line.
Aufgabe<> TerminalReiter::Laufe(Prozessstart start) {
    const Ref ich(this);
    // A shell that gets another size while it starts may miss that, and then writes long lines over
    // themselves.
    co_await Erste(gemessen_.HoleAufgabe(), Verzoegerung(Messfrist));
    try {
        const auto oeffne = [start, spalten = bild_->Schirm.Spalten(), zeilen = bild_->Schirm.Zeilen()] {
            return Neu<Pseudokonsole>(start, spalten, zeilen);
        };
        konsole_ = co_await ImHintergrundAsync(oeffne);
    } catch (const Ausnahme& fehler) {
        Schreibe(u"„" + start.Programm + u"“ liess sich nicht starten: " + fehler.Nachricht() + u"\r\n");
        SetzeKopf(u" (nicht gestartet)");
        id_.Setze(std::nullopt);
        co_return;
    }
    id_.Setze(konsole_->ProzessId());
    konsole_->SetzeGroesse(bild_->Schirm.Spalten(), bild_->Schirm.Zeilen());
    if (sollEnden_)
        konsole_->Beende();
    const Rueckruf<std::string_view> antworte = [konsole = konsole_](std::string_view bytes) {
        konsole->Eingabe().Schreibe(AlsBytes(bytes));
    };
    bild_->Schirm.Antwort += antworte;
    const auto gelesen = Lies();
    co_await Erste(bild_->Begonnen.HoleAufgabe(), Verzoegerung(Schweigen));
    hoert_ = true;
    GibWeiter();
    co_await Erste(bild_->Bereit.HoleAufgabe(), Verzoegerung(Schweigen));
    if (!bild_->KenntKlammern())
        for (const std::string_view klammer : {AnfangEingefuegtes, EndeEingefuegtes})
            for (size_t ort; (ort = wartendes_.find(klammer)) != wartendes_.npos;)
                wartendes_.erase(ort, klammer.size());
    ansicht_->KlammertImmer = false;
    GibWeiter();
    const int32_t code = co_await konsole_->Ende();
    co_await Erste(gelesen, Verzoegerung(Restfrist));
    bild_->Schirm.RaeumeAuf();
    Schreibe(u"\r\n\x1B[0m[Prozess beendet (Code " + VonUtf8(std::to_string(code)) + u")]\r\n");
    co_await konsole_->DisposeAsync();
    bild_->Schirm.Antwort -= antworte;
    konsole_ = nullptr; // the system keeps an ended program for as long as somebody refers to it
    exitcode_ = code;
    SetzeKopf(u" (beendet)");
}

/// On a thread of its own, which waits most of the time.
Aufgabe<> TerminalReiter::Lies() {
    Aufgabenquelle<> quelle;
    StarteFaden("Terminal", [quelle, bild = bild_, konsole = konsole_] {
        try {
            bild->Lies(konsole->Ausgabe());
        } catch (const Ausnahme& fehler) {
            bild->Spiegel.Schreibe(u"\r\n[Fehler beim Lesen: " + fehler.Nachricht() + u"]\r\n");
        }
        quelle.Setze();
    });
    return quelle.HoleAufgabe();
}

Aufgabe<> TerminalReiter::BeendeAsync() {
    sollEnden_ = true;
    if (konsole_)
        konsole_->Beende();
    if (ende_)
        co_await *ende_;
}

void TerminalReiter::Schreibe(std::u16string_view text) { bild_->Spiegel.Schreibe(text); }

void TerminalReiter::Sende(std::string_view bytes) {
    wartendes_ += bytes;
    GibWeiter();
}

void TerminalReiter::GibWeiter() {
    if (!hoert_ || (ansicht_->KlammertImmer && wartendes_.find(AnfangEingefuegtes) != wartendes_.npos))
        return;
    const std::string bytes = std::exchange(wartendes_, {});
    if (konsole_)
        konsole_->Eingabe().Schreibe(AlsBytes(bytes));
}

/// The screen first: what the program draws for its new size must find it.
void TerminalReiter::SetzeGroesse(int spalten, int zeilen) {
    bild_->Schirm.SetzeGroesse(spalten, zeilen);
    bild_->Spiegel.Uebertrage();
    gemessen_.Setze();
    if (konsole_)
        konsole_->SetzeGroesse(spalten, zeilen);
}

void TerminalReiter::FarbschemaGeaendert() {
    bild_->Schirm.Hell = ansicht_->Farbschema()->Hintergrund.G > 127;
}

void TerminalReiter::SetzeKopf(std::u16string_view zusatz) {
    kopf_ = titel_ + std::u16string(zusatz);
    KopfGeaendert();
}

} // namespace Tervan::Studio::App
