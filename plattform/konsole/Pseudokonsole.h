#pragma once

#include "basis/prozesse/Prozess.h"

#include <mutex>

namespace Tervan::Global::Terminal {

/// A program that runs in a terminal of its own, and the other end of that terminal: what the program writes
/// there, and what it takes for typed.
class Pseudokonsole final : public Objekt {
public:
    /// A terminal's size is from 1 to 2000 columns and from 1 to 1000 rows. Programs are told that they write
    /// to an xterm with 256 colours, unless `start` says otherwise.
    Pseudokonsole(Prozessstart start, int spalten, int zeilen);
    ~Pseudokonsole() override;
    /// The user's shell.
    static Prozessstart StandardShell();

    /// Ends with the program, though others may still write.
    Strom& Ausgabe() const { return *strom_; }
    Strom& Eingabe() const { return *strom_; }
    void SetzeGroesse(int spalten, int zeilen);

    int32_t ProzessId() const { return prozess_->Id(); }
    /// The program's exit code, when it has ended.
    const Aufgabe<int32_t>& Ende() const { return prozess_->Ende(); }
    /// Hangs up. Whatever still runs in the terminal after a moment is ended.
    void Beende();
    /// Ends the program, waits for that, though not for long, and lets go of everything. Nothing that was
    /// started in the terminal is left then.
    Aufgabe<> DisposeAsync();

private:
    void GibFrei() noexcept;

    std::mutex sperre_;
    Deskriptor terminal_;
    Ref<Strom> strom_;
    Ref<Prozess> prozess_;
};

} // namespace Tervan::Global::Terminal
