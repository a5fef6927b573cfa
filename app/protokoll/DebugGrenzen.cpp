/*
 * Tests what is to be debugged and how its adapter is started, and returns the first problem found
 * or an empty text. The check of a start ends with that of the configuration inside it, if there
 * is one, which in turn asks IstTyp about the debugger's name.
 */
#include "app/protokoll/DebugGrenzen.h"

#include "app/protokoll/Kennung.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::Studio::DebugGrenzen {

constexpr size_t MaxBytes = 1 << 20;

bool IstTyp(std::u16string_view text) {
    return !text.empty() && text.size() <= 40 && IstKleinbuchstabe(text[0]) &&
           std::ranges::all_of(text, [](char16_t c) {
               return IstKleinbuchstabe(c) || IstAsciiZiffer(c) || c == u'-' || c == u'.';
           });
}

std::u16string Pruefe(const DebugKonfiguration& k) {
    if (!IstTyp(k.Typ))
        return u"ungültige Debugger-Art";
    if (k.Anfrage != u"launch" && k.Anfrage != u"attach")
        return u"„anfrage“ muss launch oder attach sein";
    if (!k.Argumente.IstObjekt())
        return u"die Argumente müssen ein JSON-Objekt sein";
    if (k.Argumente.Schreibe().size() > MaxBytes)
        return Verbinde(u"die Argumente sind grösser als ", MaxBytes, u" Bytes");
    return {};
}

std::u16string Pruefe(const DebugAdapterStart& s) {
    auto hatNul = [](const std::u16string& text) { return text.find(u'\0') != text.npos; };
    // A NUL would end the text early wherever it is read as a C string.
    auto istFalsch = [&](const auto& text) { return !text || hatNul(*text); };
    if (s.Port && (*s.Port < 1 || *s.Port > 65'535))
        return u"ungültiger Port";
    const std::u16string programm = s.Programm.value_or(u"");
    // A missing program and an empty one count alike; either will do as long as there is a port.
    if (programm.empty() && !s.Port)
        return u"weder Programm noch Port";
    if (programm.size() > 4096 || hatNul(programm))
        return u"ungültiges Programm";
    // The list must be there even when only a port is used, but it may be empty.
    if (!s.Argumente || s.Argumente->size() > 256 || std::ranges::any_of(*s.Argumente, istFalsch))
        return u"ungültige Argumente";
    if (s.Umgebung && s.Umgebung->size() > 256)
        return u"zu viele Umgebungsvariablen";
    return s.Konfiguration ? Pruefe(*s.Konfiguration) : u"";
}

} // namespace Tervan::Studio::DebugGrenzen
