/*
 * Answers questions about registered classes by name or by type. The first query walks the linked
 * Klassenliste objects, writes each entry into its Typ and builds the name index; later queries
 * only read. Lists that link themselves in after that stay unknown.
 */
#include "basis/objekte/Klassenliste.h"

#include <algorithm>
#include <unordered_map>

namespace Tervan {

/// Made when somebody first asks.
struct Typ::Verzeichnis {
    std::vector<const Typ*> Alle;
    std::unordered_map<std::u16string, const Typ*> NachName;

    Verzeichnis() {
        for (auto* liste = Klassenliste::Erste; liste; liste = liste->Naechste)
            for (const Klasseneintrag& eintrag : liste->Klassen) {
                const Typ& typ = eintrag.Klasse();
                typ.eintrag_ = &eintrag;
                Alle.push_back(&typ);
                NachName[typ.VollerName()] = &typ;
            }
        std::sort(Alle.begin(), Alle.end(),
                  [](const Typ* a, const Typ* b) { return a->VollerName() < b->VollerName(); });
        // A short name goes to the first class in full-name order, but a creatable class displaces
        // one that is not. Without the sort, the winner would depend on the order in which the
        // lists were linked. eintrag_ is read directly because Eintrag() would re-enter the
        // static's initialisation.
        for (const Typ* typ : Alle) {
            const Typ*& platz = NachName[std::u16string(typ->Name())];
            if (!platz || (!platz->eintrag_->Erzeuge && typ->eintrag_->Erzeuge))
                platz = typ;
        }
    }

    static const Verzeichnis& Eines() {
        static const Verzeichnis verzeichnis;
        return verzeichnis;
    }
};

std::span<const Typ* const> Typ::Alle() { return Verzeichnis::Eines().Alle; }

const Typ* Typ::Finde(std::u16string_view name) {
    const auto& namen = Verzeichnis::Eines().NachName;
    auto gefunden = namen.find(std::u16string(name));
    return gefunden == namen.end() ? nullptr : gefunden->second;
}

const Klasseneintrag* Typ::Eintrag() const {
    // Called for its side effect: building the directory is what fills eintrag_.
    Verzeichnis::Eines();
    return eintrag_;
}

bool Typ::IstErzeugbar() const { return Eintrag() && Eintrag()->Erzeuge; }

Ref<Objekt> Typ::Erzeuge() const { return IstErzeugbar() ? Eintrag()->Erzeuge() : nullptr; }

// The nearest class up the chain with a non-empty Inhalt decides; Ablage and EinfacheGlieder look
// at the class's own entry alone.
std::u16string_view Typ::Inhalt() const {
    for (const Typ* typ = this; typ; typ = typ->Basis())
        if (auto* eintrag = typ->Eintrag(); eintrag && !eintrag->Inhalt.empty())
            return eintrag->Inhalt;
    return {};
}

std::u16string_view Typ::Ablage() const { return Eintrag() ? Eintrag()->Ablage : std::u16string_view(); }

std::span<const EinfachesGlied> Typ::EinfacheGlieder() const {
    return Eintrag() ? Eintrag()->Glieder : std::span<const EinfachesGlied>();
}

} // namespace Tervan
