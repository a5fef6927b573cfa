#pragma once

#include "basis/text/Text.h"
#include "ui/core/Anwendung.h"

#include <gtest/gtest.h>

namespace Tervan::Affen {

/// What monkeys raise in handlers for the fun of it.
class Laune final : public InvalidOperationException {
public:
    Laune() : InvalidOperationException(u"Der Affe mag nicht.") {}
};

/// While there is one, it is a fault when the application hears of anything but moods, and of what monkeys
/// deserve to hear: they put one element into two places, or a menu into none.
class Meldungen {
public:
    Meldungen() { UI::Anwendung::UnhandledException += nimm_; }
    ~Meldungen() { UI::Anwendung::UnhandledException -= nimm_; }
    Meldungen(const Meldungen&) = delete;

private:
    static constexpr std::u16string_view Verdient[] = {u"Das Element hat schon einen Elternteil",
                                                       u"Das Visual hat schon einen Elternteil",
                                                       u"Ein Element kann nicht Inhalt von sich selbst",
                                                       u"Ein Visual kann nicht unter sich selbst",
                                                       u"Items ist nicht leer",
                                                       u"Ein Segment nur mit Symbol braucht einen Namen",
                                                       u"Das Kontextmenü braucht ein PlacementTarget",
                                                       u"Eine Seitenansicht zeigt nur Seitenszenen",
                                                       u"Der Kalender erlaubt keine Auswahl"};
    static void Nimm(UI::UnbehandelteAusnahmeEventArgs& e) {
        e.Handled = true;
        try {
            std::rethrow_exception(e.Ausnahme);
        } catch (const Laune&) {
        } catch (...) {
            const auto [typ, nachricht] = Beschreibe(e.Ausnahme);
            if (!std::ranges::any_of(Verdient, [&](auto text) { return nachricht.starts_with(text); }))
                ADD_FAILURE() << "reported: " << NachUtf8(typ) << ": " << NachUtf8(nachricht);
        }
    }
    const Rueckruf<UI::UnbehandelteAusnahmeEventArgs&> nimm_{&Meldungen::Nimm};
};

} // namespace Tervan::Affen
