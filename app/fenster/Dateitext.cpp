#include "app/fenster/Dateitext.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/EchterPfad.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App {

constexpr std::string_view Marke = "\xEF\xBB\xBF";

Dateistand Dateistand::Von(std::u16string_view pfad) {
    try {
        const Lesedatei datei(pfad);
        return {datei.Schreibzeit(), datei.Laenge()};
    } catch (const Ausnahme&) {
        return {};
    }
}

Dateitext Dateitext::Lies(std::u16string_view pfad) {
    Lesedatei datei(pfad);
    if (datei.Laenge() > HoechsteGroesse)
        throw IOException(Verbinde(Pfad::Name(pfad), u" ist grösser als 64 MB."));
    const Bytes bytes = datei.Lies(datei.Laenge());
    Dateitext text = Von(AlsZeichen(bytes));
    text.Stand = {datei.Schreibzeit(), datei.Laenge()};
    text.Ort = EchterPfad(pfad);
    return text;
}

Dateitext Dateitext::Von(std::string_view inhalt) {
    Dateitext datei{.HatMarke = inhalt.starts_with(Marke)};
    if (datei.HatMarke)
        inhalt.remove_prefix(Marke.size());
    auto text = VonUtf8Streng(inhalt);
    datei.IstUtf8 = text.has_value();
    datei.Text = text ? std::move(*text) : VonUtf8(inhalt);
    return datei;
}

std::string Dateitext::Inhalt() const { return (HatMarke ? std::string(Marke) : "") + NachUtf8(Text); }

} // namespace Tervan::Studio::App
