#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Objekt.h"

#include <deque>
#include <string>
#include <vector>

namespace Tervan::UI::Designer {

struct Ausdruck;

struct Anweisung {
    enum class Form : uint8_t { Variable, Zuweisung, Abonnement, Aufruf, Rueckgabe };
    Form Art;
    std::u16string_view Name;       // of the variable
    const Ausdruck* Ziel = nullptr; // of an assignment
    const Ausdruck* Wert = nullptr;
};

/// What generated code is made of. All texts are parts of the source.
struct Ausdruck {
    enum class Form : uint8_t {
        Konstante,
        Name,     // a variable, "this", a class of the same file
        Weg,      // "Tervan.UI.Controls.Button", and what follows there
        Typ,      // typeof(…)
        Glied,    // of Teile[0]
        Aufruf,   // of Teile[0], with the rest
        Neu,      // with Teile as arguments
        Reihe,    // an array
        Funktion, // a lambda
        Wahl,
        Und,
        Oder,
        Gleich,
        Nicht,
    };
    Form Art = Form::Konstante;
    std::u16string_view Name;
    std::u16string Weg;
    std::u16string Typargument; // the first one
    Ref<Objekt> Wert;
    std::vector<const Ausdruck*> Teile;
    std::vector<std::pair<std::u16string_view, const Ausdruck*>> Gesetzt; // { A = 1 } behind a new object
    std::vector<std::u16string_view> Parameter;
    std::vector<Anweisung> Rumpf; // of a lambda; an expression is one statement that returns it
};

/// The class that was made of a page.
class Programmtext final : public Objekt {
public:
    explicit Programmtext(std::u16string text);

    std::u16string Klassenname, Basisklasse;
    std::vector<Anweisung> Aufbau; // of InitializeComponent

private:
    friend class Programmleser;
    const std::u16string text_;
    std::deque<Ausdruck> ausdruecke_;
};

} // namespace Tervan::UI::Designer
