#include "ui/core/RoutedEvent.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

#include <mutex>
#include <set>

namespace Tervan::UI {

namespace {

std::mutex& Registerschloss() {
    static std::mutex schloss;
    return schloss;
}

} // namespace

std::u16string RoutedEvent<>::ToString() const { return Verbinde(besitzer_.Name(), u".", name_); }

void RoutedEvent<>::Registriere() const {
    if (IstLeer(name_))
        throw ArgumentException(u"Ein Ereignis braucht einen Namen.", u"name");
    if (strategie_ > UI::RoutingStrategy::Tunnel)
        throw ArgumentOutOfRangeException(u"strategy", u"Unbekannte Strategie.", WertText(strategie_));

    static std::set<std::pair<const Typ*, std::u16string_view>> namen;
    std::lock_guard wache(Registerschloss());
    if (!namen.emplace(&besitzer_, name_).second)
        throw ArgumentException(
            Verbinde(u"Das Ereignis „", name_, u"“ ist für ", besitzer_.Name(), u" bereits registriert."),
            u"name");
}

void RoutedEvent<>::NimmKlassenHandler(const Typ& klasse, const Klassenruf& handler,
                                       bool auchBehandelte) const {
    static std::vector<std::unique_ptr<const KlassenHandlerListe>> listen; // all that were ever published
    std::lock_guard wache(Registerschloss());
    auto* alt = klassenHandler_.load(std::memory_order_relaxed);
    auto neu = alt ? std::make_unique<KlassenHandlerListe>(*alt) : std::make_unique<KlassenHandlerListe>();
    auto ort = std::find_if(neu->begin(), neu->end(), [&](const KlassenHandler& eintrag) {
        return eintrag.Klasse->Tiefe() < klasse.Tiefe();
    });
    neu->insert(ort, {&klasse, handler, auchBehandelte});
    klassenHandler_.store(neu.get(), std::memory_order_release);
    listen.push_back(std::move(neu));
}

} // namespace Tervan::UI
