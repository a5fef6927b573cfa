#pragma once

#include "plattform/konsole/Pseudokonsole.h"
#include "ui/controls/terminal/TerminalView.h"

namespace Tervan::Studio::App {

/// One program in a terminal: what it writes goes to a screen that a view shows, what the user types goes to
/// the program. When the program has ended, its output stays.
class TerminalReiter final : public Objekt {
    TERVAN_KLASSE(TerminalReiter, Objekt, u"Tervan.Studio.App")

public:
    explicit TerminalReiter(std::u16string titel);

    UI::Controls::TerminalView& Ansicht() const { return *ansicht_; }
    const std::u16string& Titel() const { return titel_; }
    /// The title, and behind it what has become of the program.
    const std::u16string& Kopf() const { return kopf_; }
    Ereignis<> KopfGeaendert;

    /// A program that can't be started says so in the view. Ends when everything has ended, like BeendeAsync.
    Aufgabe<> Starte(Prozessstart start);
    /// Ends the program with all that it has started.
    Aufgabe<> BeendeAsync();

    /// Known when the program has been started; nothing when that could not be.
    Aufgabe<std::optional<int32_t>> ProzessIdAsync() const { return id_.HoleAufgabe(); }
    bool Beendet() const { return exitcode_.has_value(); }
    int32_t Exitcode() const { return exitcode_.value_or(0); }

    /// Shows a text of the studio's own.
    void Schreibe(std::u16string_view text);

protected:
    void Aufbau() override;

private:
    struct Bild;

    Aufgabe<> Laufe(Prozessstart start);
    Aufgabe<> Lies();
    void Sende(std::string_view bytes);
    void GibWeiter();
    void SetzeGroesse(int spalten, int zeilen);
    void FarbschemaGeaendert();
    void SetzeKopf(std::u16string_view zusatz);

    const std::u16string titel_;
    std::u16string kopf_ = titel_;
    const Ref<UI::Controls::TerminalView> ansicht_ = Neu<UI::Controls::TerminalView>();
    Ref<Bild> bild_;
    Ref<Global::Terminal::Pseudokonsole> konsole_;
    const Aufgabenquelle<std::optional<int32_t>> id_;
    const Aufgabenquelle<> gemessen_; // the view has its size
    std::string wartendes_;           // for the program, until it listens
    bool hoert_ = false;
    bool sollEnden_ = false;
    std::optional<Aufgabe<>> ende_;
    std::optional<int32_t> exitcode_;
};

} // namespace Tervan::Studio::App
