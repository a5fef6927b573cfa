#include "plattform/dotnet/Projektauswertung.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"

#include <cstdlib>

// Any file is a project, or there is a message that says why not.

using namespace Tervan;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    static const std::u16string ordner = [] {
        std::u16string neuer = Pfad::Verbinde(Zwischenordner(), u"fuzz/" + ZufallsId());
        LegeOrdnerAn(neuer);
        setenv("XDG_STATE_HOME", Pfad::FuerSystem(neuer).c_str(), 1);
        return neuer;
    }();
    const std::u16string projekt = Pfad::Verbinde(ordner, u"P.csproj");
    ErsetzeDatei(projekt, {daten, laenge});
    try {
        Dotnet::Projektauswertung auswertung(projekt, ordner);
        for (const char16_t* art : {u"Compile", u"AdditionalFiles", u"ReferenceCopyLocalPaths"})
            auswertung.Posten(art);
    } catch (const Ausnahme&) {
        // It is one for people.
    }
    return 0;
}
