/*
 * Starts the preview host as a child process and connects a StromKanal to its standard input and
 * output. Starte checks the program, has Startangaben put together its command line and
 * environment, and turns a failed start into a message. Meanwhile a thread drains the error stream
 * into a ring shared under a lock, from which Zusatz later takes the last output to add to a
 * message.
 */
#include "larix/vorschau/ProzessKanal.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Designer {

// StderrPuffer ------------------------------------------------------------------------------

Ref<StderrPuffer> StderrPuffer::Lies(Ref<Strom> strom) {
    auto puffer = Neu<StderrPuffer>();
    // The thread holds references to both the buffer and the stream, so they stay valid even if
    // the channel goes before the stream ends.
    StarteFaden("Vorschaufehler", [puffer, strom] {
        std::vector<uint8_t> stueck(16'384);
        while (const size_t n = strom->Lies(stueck))
            puffer->Nimm(std::span(stueck).first(n));
        // Set after the last Nimm, so whoever wakes from WarteAufEnde finds the complete output.
        puffer->ende_.Setze();
    });
    return puffer;
}

// The ring grows up to Groesse, and stelle_ stays 0 until then. After that each byte replaces the
// oldest: byte 65,537 lands at index 0 and moves stelle_ to 1.
void StderrPuffer::Nimm(std::span<const uint8_t> bytes) {
    std::lock_guard halt(sperre_);
    for (uint8_t b : bytes)
        if (ring_.size() < Groesse) {
            ring_.push_back(b);
        } else {
            ring_[stelle_] = b;
            stelle_ = (stelle_ + 1) % Groesse;
        }
}

std::u16string StderrPuffer::Text() {
    std::string bytes;
    {
        // Held just for the copy, so decoding doesn't keep the reading thread waiting.
        std::lock_guard halt(sperre_);
        // From the oldest byte to the end, then from the start up to it. While the ring isn't
        // full, the second part is empty.
        bytes.append(ring_.begin() + stelle_, ring_.end()).append(ring_.begin(), ring_.begin() + stelle_);
    }
    const bool gekuerzt = bytes.size() > Gezeigt;
    if (gekuerzt)
        bytes.erase(0, bytes.size() - Gezeigt);
    std::u16string text = VonUtf8(bytes);
    // Only after a cut, which can split a UTF-8 sequence. In an uncut text such a character at the
    // front belongs to the output and stays.
    while (gekuerzt && text.starts_with(u'\uFFFD')) // the rest of a character
        text.erase(0, 1);
    if (text.size() > MaxZeichen) {
        const size_t anfang = text.size() - MaxZeichen;
        // If the cut falls between the halves of a surrogate pair, the low half goes as well,
        // which leaves 4,095 units instead of 4,096.
        text.erase(0, IstTiefeHaelfte(text[anfang]) ? anfang + 1 : anfang);
    }
    return text;
}

// ProzessKanal ------------------------------------------------------------------------------

ProzessKanal::ProzessKanal(Ref<Prozess> prozess, int64_t frist)
    : StromKanal(
          &prozess->Eingabe(), &prozess->Ausgabe(),
          [prozess](bool geordnet) {
              // The captured reference keeps the process alive for as long as this function
              // exists. Toete is called in the orderly case too, which differs just in its shorter
              // wait.
              prozess->Eingabe().Schliesse();
              prozess->Toete();
              prozess->Ende().Warte(geordnet ? 2'000 : 5'000);
              prozess->Ausgabe().Schliesse();
          },
          frist),
      fehlerausgabe_(StderrPuffer::Lies(&prozess->Fehlerausgabe())) {
    prozess->Eingabe().Rueckstandsgrenze =
        Protokoll::VorschauRahmen::MaxKopf + Protokoll::VorschauRahmen::MaxNutzlast; // one frame
}

std::u16string ProzessKanal::Zusatz() const {
    fehlerausgabe_->WarteAufEnde(1'000); // its last words may still be on their way
    // The string is built within this statement, while the temporary from Text still lives. Output
    // of nothing but white space adds nothing to the message.
    const std::u16string text(Trimme(fehlerausgabe_->Text()));
    return text.empty() ? text : u" Ausgabe: " + text;
}

/// Nothing of the server's own environment reaches the host but what programs need to run.
Prozessstart ProzessKanal::Startangaben(const std::u16string& starter, const std::u16string& programm) {
    static constexpr const char16_t* uebernommene[] = {u"PATH",
                                                       u"SystemRoot",
                                                       u"windir",
                                                       u"SystemDrive",
                                                       u"ComSpec",
                                                       u"TEMP",
                                                       u"TMP",
                                                       u"TMPDIR",
                                                       u"HOME",
                                                       u"USERPROFILE",
                                                       u"LOCALAPPDATA",
                                                       u"APPDATA",
                                                       u"ProgramData",
                                                       u"ProgramFiles",
                                                       u"ProgramW6432",
                                                       u"ProgramFiles(x86)",
                                                       u"NUMBER_OF_PROCESSORS",
                                                       u"PROCESSOR_ARCHITECTURE",
                                                       u"OS",
                                                       u"DOTNET_ROOT",
                                                       u"DOTNET_ROOT_X64",
                                                       u"DOTNET_ROOT_X86",
                                                       u"DOTNET_ROOT_ARM64",
                                                       u"DOTNET_MULTILEVEL_LOOKUP",
                                                       u"LANG",
                                                       u"LC_ALL",
                                                       u"XDG_RUNTIME_DIR"};
    // With a launcher, that is what gets started, and the program becomes its argument. The
    // working folder is the program's in both cases, not the launcher's.
    Prozessstart start{.Programm = starter.empty() ? programm : starter,
                       .Ordner = std::u16string(Pfad::Ordner(Pfad::Voll(programm))),
                       .OhneEigeneUmgebung = true};
    if (!starter.empty())
        start.Argumente = {programm};
    // Variables that aren't set here are left out, not passed on as empty.
    for (const char16_t* name : uebernommene)
        if (auto wert = Umgebungsvariable(name))
            start.Umgebung.emplace_back(name, *std::move(wert));
    // Settings for the .NET runtime: a heap of at most 0x40000000 bytes, which is 1 GiB, and no
    // server garbage collection. None of these names is in the list above, so none occurs twice.
    start.Umgebung.insert(start.Umgebung.end(), {{u"DOTNET_GCHeapHardLimit", u"0x40000000"},
                                                 {u"DOTNET_gcServer", u"0"},
                                                 {u"DOTNET_CLI_TELEMETRY_OPTOUT", u"1"}});
    return start;
}

ProzessKanal::Antwort ProzessKanal::Starte(const std::u16string& starter, const std::u16string& programm,
                                           int64_t frist) {
    // Looks for the program only. A problem with the launcher shows up when the start below fails.
    if (ArtVon(programm) != Dateiart::Datei)
        return {nullptr, u"Der Vorschauprozess fehlt: " + programm};
    // A failed start comes back as a text with a null Kanal, so callers must look at Kanal before
    // they use it.
    try {
        return {std::make_unique<ProzessKanal>(Neu<Prozess>(Startangaben(starter, programm)), frist), {}};
    } catch (const Ausnahme& fehler) {
        return {nullptr, u"Der Vorschauprozess liess sich nicht starten: " + fehler.Nachricht()};
    }
}

} // namespace Tervan::UI::Designer
