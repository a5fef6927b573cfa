#include "ui/text/Systemschriften.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Ausnahme.h"
#include "ui/text/Projektschriften.h"

namespace Tervan::UI::Controls {

namespace {

using Bibliothek = Ref<Media::Schriftbibliothek>;
using Media::Schriftkatalog;

Bibliothek Neue() { return Neu<Media::Schriftbibliothek>(128 << 20, 10'000, 20'000); }

Bibliothek Suche(const std::u16string& ablage) {
    Bibliothek neue = Neue();
    const auto katalog = ablage.empty() ? Schriftkatalog() : Schriftkatalog::Lies(ablage);
    if (katalog.Ordner == Media::Schriftbibliothek::HiesigeSchriftordner())
        neue->Registriere(katalog);
    if (!neue->Rueckfall(400, 5, false)) { // nothing is known, or only what another machine has
        neue = Neue();
        neue->DurchsucheSystemschriften();
    }
    Projektschriften::Verbinde(neue);
    return neue;
}

/// Lives as long as the process, as threads may be using the fonts to the last.
struct Stand {
    std::u16string Ablage;
    std::optional<Aufgabe<Bibliothek>> Vorlauf;
    std::atomic<const Bibliothek*> Neuere = nullptr;
};
Stand& Hier() {
    static auto& stand = *new Stand;
    return stand;
}

} // namespace

const Bibliothek& Systemschriften::Bibliothek() {
    static const auto& erste = *new Ref(Hier().Vorlauf ? Hier().Vorlauf->Ergebnis() : Suche({}));
    const auto* neuere = Hier().Neuere.load(std::memory_order_acquire);
    return neuere ? *neuere : erste;
}

void Systemschriften::Merke(std::u16string ablage) {
    Hier().Ablage = ablage;
    Hier().Vorlauf = ImHintergrundAsync([ablage = std::move(ablage)] { return Suche(ablage); });
}

Aufgabe<Bibliothek> Systemschriften::PruefeAsync() {
    const auto pruefe = []() -> Controls::Bibliothek {
        const auto jetzige = Bibliothek()->Katalog();
        const auto neue = Neue();
        neue->DurchsucheSystemschriften(jetzige);
        const auto katalog = neue->Katalog();
        if (katalog.Ordner.empty())
            return nullptr; // some couldn't be looked at just now
        try {
            if (katalog != Schriftkatalog::Lies(Hier().Ablage))
                katalog.Schreibe(Hier().Ablage);
        } catch (const Ausnahme&) {
            // The next start takes its time.
        }
        if (katalog == jetzige)
            return nullptr;
        Projektschriften::Verbinde(neue);
        return neue;
    };
    const auto neue = co_await ImHintergrundAsync(pruefe);
    if (neue)
        Hier().Neuere = new Ref(neue);
    co_return neue;
}

} // namespace Tervan::UI::Controls
