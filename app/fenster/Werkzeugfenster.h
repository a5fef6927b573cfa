#pragma once

#include "app/fenster/Bekannte.h"
#include "app/fenster/IStudio.h"
#include "ui/controls/andocken/DockContent.h"

namespace Tervan {
struct Prozessstart;
}

namespace Tervan::Studio::App {

/// A tool window.
class Werkzeugfenster : public UI::Controls::DockPane {
    TERVAN_KLASSE(Werkzeugfenster, DockPane, u"Tervan.Studio.App")

public:
    /// The user has asked for it, and it is about to be shown.
    virtual void BereiteVor() {}
};

/// What the studio, its extensions and tasks have to say, in channels of which the user picks one.
class Ausgabe : public Werkzeugfenster {
    TERVAN_KLASSE(Ausgabe, Werkzeugfenster, u"Tervan.Studio.App")

public:
    /// Appends to a channel, which is made when it is new. The first one is shown, later ones don't take its
    /// place.
    virtual void Schreibe(std::u16string_view kanal, std::u16string_view text) = 0;
    virtual void Waehle(std::u16string_view kanal) = 0;
};

/// What is selected on a page, in detail.
class Eigenschaften : public Werkzeugfenster {
    TERVAN_KLASSE(Eigenschaften, Werkzeugfenster, u"Tervan.Studio.App")

public:
    /// Hands over a value that is being typed, as Enter does. Ends when the page has taken or refused it.
    virtual Aufgabe<> UebernimmAsync() = 0;
};

/// A tab for each program that runs or has run.
class Terminals : public Werkzeugfenster {
    TERVAN_KLASSE(Terminals, Werkzeugfenster, u"Tervan.Studio.App")

public:
    /// Runs a program in a terminal of its own and shows it. The process id; nothing when it could not be
    /// started, about which the terminal says more.
    virtual Aufgabe<std::optional<int32_t>> StarteAsync(std::u16string titel, Prozessstart start,
                                                        bool mitDebugger = false) = 0;
    /// Whether the program in front can do something with keys: it runs, and no debugger has stopped it.
    virtual bool Hoert() const = 0;
};

/// Where a tool stands at first.
enum class Werkzeugplatz : uint8_t { Links, Rechts, Unten };

/// What the studio knows of a tool window before there is one.
struct Werkzeugangabe {
    std::u16string Id;         ///< by which a saved layout finds it
    std::u16string Titel = {}; ///< empty: that of its command, which the studio's manifest declares
    Werkzeugplatz Platz = Werkzeugplatz::Unten;
    int Rang = 100;      ///< among those at that place
    bool Anfangs = true; ///< stands in the layout from the start; else it is made when somebody asks for it
    std::u16string Befehl = {}; ///< shows it
    std::u16string Taste = {};  ///< of that command, if the studio's manifest doesn't declare it
};

/// Makes the tool windows of one class.
class Werkzeugart : public Bekannte<Werkzeugart> {
public:
    using Macher = Ref<Werkzeugfenster> (*)(IStudio& studio);
    const Werkzeugangabe Angabe;
    const Typ& (*const Klasse)();
    const Macher Erzeuge;

protected:
    Werkzeugart(Werkzeugangabe angabe, const Typ& (*klasse)(), Macher erzeuge)
        : Angabe(std::move(angabe)), Klasse(klasse), Erzeuge(erzeuge) {}
};

/// Makes a tool window known; nothing else names it:
///
///     static const Werkzeug<NotizFenster> werkzeug({.Id = u"studio.notizen",
///                                                   .Titel = u"Notizen",
///                                                   .Platz = Werkzeugplatz::Rechts,
///                                                   .Befehl = u"studio.ansicht.notizen",
///                                                   .Taste = u"Strg+Alt+N"});
///
/// The class may take an IStudio&. One that should know nothing of the studio is joined to it by a function.
template <typename T>
class Werkzeug final : public Werkzeugart {
public:
    explicit Werkzeug(Werkzeugangabe angabe, Macher erzeuge = &Mache)
        : Werkzeugart(std::move(angabe), &T::Klasse, erzeuge) {}

private:
    static Ref<Werkzeugfenster> Mache(IStudio& studio) {
        if constexpr (std::is_constructible_v<T, IStudio&>)
            return Neu<T>(studio);
        else
            return Neu<T>();
    }
};

} // namespace Tervan::Studio::App
