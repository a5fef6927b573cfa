/*
 * Turns the JSON that MSBuild prints into a ProjektInfo, or into a message for the user. Lies
 * first checks the syntax and the outer shape; after that only a lack of references makes it fail,
 * while other missing values stay empty or get a default. Paths pass through Jeden, which resolves
 * them against the project's folder and leaves out entries that give none. ErsterZielrahmen reads
 * a smaller answer, for projects that must first be asked for their target frameworks.
 */
#include "larix/projekt/MsBuildAuswertung.h"

#include "basis/fehler/Meldung.h"
#include "basis/json/Json.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Larix {

namespace {

// What is read here lies about four levels deep: the answer, Items, a list, an entry.
constexpr JsonRegeln Regeln{.Tiefe = 16};
constexpr size_t MaxPfad = 4096, MaxName = 256;

/// The full path that a member of an item gives; empty when it gives none.
std::u16string PfadAus(const Json& wert, std::u16string_view ordner) {
    // Anything but text counts as no path. So does text with a null character, at which the system
    // would end the path. In /p, ref/X.dll becomes /p/ref/X.dll and ../y.dll becomes /y.dll.
    const std::u16string_view text = wert.AlsText().value_or(u"");
    if (text.empty() || text.size() > MaxPfad || text.find(u'\0') != text.npos)
        return {};
    return Pfad::Voll(Pfad::Verbinde(ordner, text));
}

/// Calls `nimm` with each of the first items and its path.
template <typename F>
void Jeden(const Json& posten, size_t hoechstens, std::u16string_view ordner, F&& nimm) {
    // The limit counts entries as they stand in the list, with or without a usable path.
    const auto liste = posten.AlsListe();
    for (const Json& eintrag : liste.first(std::min(liste.size(), hoechstens))) {
        // Identity is asked only where FullPath is missing or no text; an empty FullPath drops the
        // entry.
        const Json& pfad = eintrag[u"FullPath"].IstText() ? eintrag[u"FullPath"] : eintrag[u"Identity"];
        if (std::u16string voll = PfadAus(pfad, ordner); !voll.empty())
            nimm(eintrag, std::move(voll));
    }
}

std::vector<std::u16string> Pfade(const Json& posten, size_t hoechstens, std::u16string_view ordner,
                                  std::u16string_view endung) {
    std::vector<std::u16string> pfade;
    Jeden(posten, hoechstens, ordner, [&](const Json&, std::u16string pfad) {
        // Upper and lower case are the same here, so c.CS is a source too.
        if (Endet(pfad, endung, GrossKlein::Egal))
            pfade.push_back(std::move(pfad));
    });
    return pfade;
}

std::vector<std::u16string> Symbole(std::u16string_view text) {
    std::vector<std::u16string> symbole;
    // " A ;; B" gives A and B. Empty parts, names of more than 128 characters and whatever follows
    // the 256th symbol are passed over without a message.
    for (std::u16string_view teil : Teile(text, u';'))
        if (teil = Trimme(teil); !teil.empty() && teil.size() <= 128 && symbole.size() < 256)
            symbole.emplace_back(teil);
    return symbole;
}

} // namespace

Projektantwort MsBuildAuswertung::Lies(const std::u16string& projektDatei, std::string_view json) {
    Json antwort;
    try {
        antwort = Json::Lies(json, Regeln);
    } catch (const JsonException&) {
        return {{}, u"Die Ausgabe von MSBuild ist kein gültiges JSON."};
    }
    // Both refer into `antwort`, which has to live as long as they are used.
    const Json &werte = antwort[u"Properties"], &posten = antwort[u"Items"];
    if (!werte.IstObjekt() || !posten.IstObjekt())
        return {{}, u"Die Ausgabe von MSBuild hat nicht die erwartete Form (Properties, Items)."};

    ProjektInfo info{.ProjektDatei = projektDatei};
    const std::u16string_view ordner = info.Ordner();
    Jeden(posten[u"ReferencePathWithRefAssemblies"], 4096, ordner,
          [&](const Json& eintrag, std::u16string pfad) {
              // The second path is the original file behind the reference; it stays empty when the
              // entry names none.
              info.Referenzen.push_back({std::move(pfad), PfadAus(eintrag[u"OriginalPath"], ordner)});
          });
    // A list whose entries all lack a usable path counts as empty as well.
    if (info.Referenzen.empty())
        return {{},
                u"MSBuild hat keine Referenzen geliefert (ist das Projekt wiederhergestellt? „dotnet "
                u"restore“ oder "
                u"einmal bauen)."};
    info.Quellen = Pfade(posten[u"Compile"], 20'000, ordner, u".cs");
    info.LarixDateien = Pfade(posten[u"AdditionalFiles"], 5000, ordner, u".larix");
    info.Laufzeit = Pfade(posten[u"ReferenceCopyLocalPaths"], 4096, ordner, u".dll");
    const Json& ungelesene = posten[u"Ungelesen"]; // MSBuild itself knows none
    info.VerweiseFehlen = !ungelesene.AlsListe().empty();
    // Any entry sets VerweiseFehlen, even one without a reason. The hint comes from the first
    // entry that has one, since a filled hint blocks those after it.
    for (const Json& eintrag : ungelesene.AlsListe())
        if (const auto grund = eintrag[u"Grund"].AlsText(); grund && info.Hinweis.empty())
            info.Hinweis =
                Verbinde(u"Das Projekt ", Pfad::Name(eintrag[u"Identity"].AlsText().value_or(u"")),
                         u", auf das dieses verweist, liess sich nicht laden, und was daraus stammt, "
                         u"wird nicht geprüft: ",
                         *grund);

    auto text = [&](const char16_t* name) { return std::u16string(werte[name].AlsText().value_or(u"")); };
    info.AssemblyName = text(u"AssemblyName");
    // Without a usable name the project file gives it: Werk.csproj has 11 characters, its ending
    // 7, which leaves the 4 of Werk.
    if (info.AssemblyName.empty() || info.AssemblyName.size() > MaxName) {
        const std::u16string_view name = Pfad::Name(projektDatei);
        info.AssemblyName = name.substr(0, name.size() - Pfad::Endung(name).size());
    }
    info.Defines = Symbole(text(u"DefineConstants"));
    info.LangVersion = text(u"LangVersion");
    info.Nullable = text(u"Nullable");
    // MSBuild doesn't mind the case of its truth values, and "True" is common.
    info.Unsafe = Gleich(text(u"AllowUnsafeBlocks"), u"true", GrossKlein::Egal);
    return {std::move(info), {}};
}

std::u16string MsBuildAuswertung::ErsterZielrahmen(std::string_view json) {
    Json antwort;
    try {
        antwort = Json::Lies(json, Regeln);
    } catch (const JsonException&) {
        return {};
    }
    const Json& werte = antwort[u"Properties"];
    const Json& einer = werte[u"TargetFramework"];
    const auto alle = werte[u"TargetFrameworks"].AlsText();
    // A project that names a single framework has settled on it, so the list is used only where
    // TargetFramework is absent or an empty text. A value that is no text counts as settled.
    if (!alle || alle->size() > 1023 || (einer.IstDa() && einer.AlsText() != u""))
        return {};
    // "; net9.0 ;net8.0" gives net9.0: the empty first part is passed over and the blanks go.
    for (std::u16string_view rahmen : Teile(*alle, u';'))
        if (rahmen = Trimme(rahmen); !rahmen.empty())
            return std::u16string(rahmen);
    return {};
}

} // namespace Tervan::UI::Larix
