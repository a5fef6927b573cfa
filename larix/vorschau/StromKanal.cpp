#include "larix/vorschau/StromKanal.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"

namespace Tervan::UI::Designer {

using Protokoll::VorschauProtokollFehler;
using Protokoll::VorschauRahmen;

std::optional<VorschauInhalt> StromKanal::Frage(VorschauKopf kopf, std::span<const uint8_t> nutzlast) {
    if (totGrund_)
        return std::nullopt;
    kopf.Id = ++anfragen_;
    if (!Schreibe(kopf, nutzlast))
        return std::nullopt;
    std::optional<VorschauInhalt> antwort = Lies();
    if (antwort && antwort->Kopf.Id != kopf.Id) {
        Tot(u"Die Vorschau hat auf eine andere Anfrage geantwortet.");
        return std::nullopt;
    }
    return antwort;
}

bool StromKanal::Schreibe(const VorschauKopf& kopf, std::span<const uint8_t> nutzlast) {
    try {
        VorschauRahmen::Schreibe(*zumHost_, kopf, nutzlast);
        return true;
    } catch (const Ausnahme& fehler) {
        Tot(Verbinde(u"Die Vorschau nimmt keine Anfragen mehr an (", VonUtf8(fehler.Typname()), u")."));
        return false;
    }
}

std::optional<VorschauInhalt> StromKanal::Lies() {
    const int64_t ende = JetztMs() + frist_;
    try {
        auto antwort = VorschauRahmen::Lies([&](std::span<uint8_t> ziel) {
            if (!vomHost_->IstBereit(std::max<int64_t>(ende - JetztMs(), 0)))
                throw TimeoutException();
            return vomHost_->Lies(ziel);
        });
        if (!antwort)
            Tot(u"Die Vorschau ist beendet.");
        return antwort;
    } catch (const VorschauProtokollFehler& fehler) {
        Tot(u"Die Vorschau hat das Protokoll verletzt: " + fehler.Nachricht());
    } catch (const TimeoutException&) {
        Tot(Verbinde(u"Die Vorschau antwortet nicht innerhalb von ", double(frist_ / 100) / 10,
                     u" s (hängt der Code des Projekts?) und wurde beendet."));
    }
    return std::nullopt;
}

/// The first reason stays.
void StromKanal::Tot(std::u16string grund) {
    Beende(false);
    if (!totGrund_)
        totGrund_ = grund + Zusatz();
}

void StromKanal::Beende(bool geordnet) {
    if (const Ende ende = std::exchange(ende_, nullptr))
        ende(geordnet);
}

void StromKanal::Schliesse() {
    if (totGrund_)
        return;
    try {
        VorschauRahmen::Schreibe(*zumHost_, {.Art = u"ende", .Id = ++anfragen_});
    } catch (const Ausnahme&) {
        // It has gone before.
    }
    totGrund_ = u"Die Vorschau ist geschlossen.";
    Beende(true);
}

} // namespace Tervan::UI::Designer
