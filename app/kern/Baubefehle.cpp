#include "app/kern/Baubefehle.h"

#include "app/protokoll/Baudaten.h"
#include "app/protokoll/Uebersetzeraufruf.h"
#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/prozesse/Prozess.h"
#include "basis/text/Text.h"
#include "basis/text/Zeilenleser.h"
#include "basis/zahlen/Uhr.h"

namespace Tervan::Studio {

void Baubefehle::Lies(std::u16string_view zeile, const Makeordner& ordner) {
    constexpr size_t MaxZeile = 65'536, MaxQuellen = 20'000;
    if (zeile.size() > MaxZeile || zeile.find(u".c") == zeile.npos || eintraege_.size() > MaxQuellen)
        return;
    const auto aufruf = Uebersetzeraufruf::Von(Uebersetzeraufruf::Zerlege(zeile));
    for (const std::u16string& quelle : aufruf.Quellen)
        for (const std::u16string& einer : ordner.Alle()) {
            std::u16string pfad = Pfad::Voll(Pfad::Verbinde(einer, quelle));
            if (ArtVon(pfad) != Dateiart::Datei)
                continue;
            eintraege_.insert_or_assign(pfad, Baudaten::Gebaut(einer, pfad, aufruf.Schalter));
            break;
        }
}

Json::Liste Baubefehle::Eintraege() const {
    Json::Liste alle;
    for (const auto& [quelle, eintrag] : eintraege_)
        alle.push_back(eintrag);
    return alle;
}

/// What make would do if the source had just changed. Never "-B", which would make the Makefile itself, too,
/// and run "configure" for that. It doesn't hand "-W" on by itself, and what CMake writes calls make three
/// times. The name goes by the environment, as make and the shell would read more into it.
static Ref<Prozess> FrageMake(const std::u16string& ordner, std::u16string quelle) {
    const auto make =
        Neu<Prozess>(Prozessstart{.Programm = u"sh",
                                  .Argumente = {u"-c",
                                                u"export TERVAN_QUELLE=\"$1\"; exec make -kn -W \"$1\" "
                                                u"'MAKE=make -W \"$$TERVAN_QUELLE\"' 2>/dev/null",
                                                u"sh", std::move(quelle)},
                                  .Ordner = ordner});
    make->Eingabe().Schliesse();
    return make;
}

Json::Liste Baubefehle::Erfrage(const std::vector<std::u16string>& makeordner,
                                const std::vector<std::u16string>& quellen) {
    constexpr int64_t Frist = 10'000; // for all: in big projects, each takes its time
    const int64_t bis = JetztMs() + Frist;
    Baubefehle befehle;
    for (const std::u16string& quelle : quellen) {
        std::u16string naechster;
        for (const std::u16string& ordner : makeordner)
            if (ordner.size() > naechster.size() && quelle.starts_with(Verbinde(ordner, u"/")))
                naechster = ordner;
        const int64_t frist = bis - JetztMs();
        if (naechster.empty() || !Uebersetzeraufruf::IstQuelle(quelle) || frist <= 0)
            continue;
        try {
            const auto make = FrageMake(naechster, quelle.substr(naechster.size() + 1));
            Zeitgeber ende([make] { make->Toete(); });
            ende.Stelle(frist);
            Makeordner ordner(naechster);
            Zeilenleser::LiesAlles(make->Ausgabe(), [&](std::u16string_view zeile) {
                ordner.Folge(zeile);
                befehle.Lies(zeile, ordner);
            });
        } catch (const Ausnahme&) { // there is less help then
        }
    }
    return befehle.Eintraege();
}

} // namespace Tervan::Studio
