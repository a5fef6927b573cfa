#include "ui/text/Projektschriften.h"

#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Controls {

namespace {

constexpr std::u16string_view Schriftordner = u"TervanUI.Schrift";
constexpr int HoechstensSchriften = 256;
constexpr int64_t HoechstensMegabytes = 64;

struct Bestand {
    std::mutex Sperre;
    std::vector<std::u16string> Ordner;
    Ref<Media::Schriftbibliothek> Verbundene;
};
/// Lives as long as the process, as the library does that threads may be using to the last.
Bestand& Alle() {
    static auto& bestand = *new Bestand;
    return bestand;
}

std::vector<Ordnereintrag> LiesSchriftordner(std::u16string_view ressourcenordner,
                                             Media::Schriftbibliothek& bibliothek) {
    const auto ordner = Pfad::Verbinde(ressourcenordner, Schriftordner);
    try {
        if (ArtVon(ordner) == Dateiart::Ordner)
            return LiesOrdner(ordner);
    } catch (const Ausnahme& fehler) {
        bibliothek.Melde(ressourcenordner,
                         u"Die Ressourcen der Assembly sind nicht lesbar: " + fehler.Nachricht());
    }
    return {};
}

std::optional<Bytes> Lies(const std::u16string& pfad, std::u16string_view name,
                          Media::Schriftbibliothek& bibliothek) {
    try {
        Lesedatei datei(pfad);
        if (datei.Laenge() <= HoechstensMegabytes << 20)
            return datei.Lies(datei.Laenge());
        bibliothek.Melde(name, u"Grösser als " + ZahlText(HoechstensMegabytes) + u" MB; übergangen.");
    } catch (const Ausnahme& fehler) {
        bibliothek.Melde(name, u"Nicht lesbar: " + fehler.Nachricht());
    }
    return {};
}

} // namespace

void Projektschriften::FuegeHinzu(std::u16string_view ressourcenordner) {
    Ref<Media::Schriftbibliothek> bibliothek;
    {
        std::lock_guard halter(Alle().Sperre);
        Alle().Ordner.emplace_back(ressourcenordner);
        bibliothek = Alle().Verbundene;
    }
    if (bibliothek)
        LadeIn(ressourcenordner, *bibliothek);
}

void Projektschriften::Verbinde(const Ref<Media::Schriftbibliothek>& bibliothek) {
    std::vector<std::u16string> ordner;
    {
        std::lock_guard halter(Alle().Sperre);
        Alle().Verbundene = bibliothek;
        ordner = Alle().Ordner;
    }
    for (auto& einer : ordner)
        LadeIn(einer, *bibliothek);
}

int Projektschriften::LadeIn(std::u16string_view ressourcenordner, Media::Schriftbibliothek& bibliothek) {
    int gelesen = 0, geladen = 0;
    for (auto& eintrag : LiesSchriftordner(ressourcenordner, bibliothek)) {
        if (eintrag.istOrdner)
            continue;
        if (gelesen++ == HoechstensSchriften) {
            bibliothek.Melde(ressourcenordner, u"Mehr als " + ZahlText(HoechstensSchriften) +
                                                   u" Schriften im Projekt; die weiteren werden übergangen.");
            break;
        }
        const auto name = Pfad::Verbinde(Schriftordner, Pfad::Name(eintrag.pfad));
        if (auto datei = Lies(eintrag.pfad, name, bibliothek))
            geladen += bibliothek.Registriere(*datei, name, Media::SchriftHerkunft::Anwendung) > 0;
    }
    return geladen;
}

} // namespace Tervan::UI::Controls
