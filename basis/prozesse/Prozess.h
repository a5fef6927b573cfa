#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/prozesse/Strom.h"

#include <string>
#include <utility>
#include <vector>

namespace Tervan {

struct Prozessstart {
    std::u16string Programm; ///< a name without "/" is looked for in PATH
    std::vector<std::u16string> Argumente;
    std::u16string Ordner; ///< where it works; empty for the current folder
    std::vector<std::pair<std::u16string, std::u16string>> Umgebung; ///< replaces and adds to the own
    bool OhneEigeneUmgebung = false;                                 ///< then Umgebung is all there is
    /// For programs that begin in a folder from elsewhere without the user having asked for them: of the own
    /// search paths they get only full ones, for the others lead to what lies in that folder.
    bool NurVolleSuchpfade = false;
    /// The device of a terminal. The program then leads a session there, which ends with it, and has no
    /// pipes.
    std::u16string Terminal;
};

/// A program that runs beside this one, with pipes for its standard streams. No shell looks at its arguments,
/// and it inherits no other descriptor. With the last reference, the program ends.
class Prozess final : public Objekt {
public:
    /// Fails with the reason of the system, such as a FileNotFoundException.
    explicit Prozess(const Prozessstart& start);
    ~Prozess() override;

    int32_t Id() const;
    /// To write to; whoever has nothing to say closes it.
    Strom& Eingabe() const { return *eingabe_; }
    Strom& Ausgabe() const { return *ausgabe_; }
    Strom& Fehlerausgabe() const { return *fehlerausgabe_; }

    /// Ends with the program, and gives its exit code; 128 and the signal's number if a signal ended it. Its
    /// output may still have to be read, and what it started may still write there.
    const Aufgabe<int32_t>& Ende() const;
    /// Ends the program with all that descends from it or belongs to its session. It may have ended already.
    void Toete() noexcept;

private:
    struct Kind;
    std::shared_ptr<Kind> kind_;
    Ref<Strom> eingabe_, ausgabe_, fehlerausgabe_;
};

} // namespace Tervan
