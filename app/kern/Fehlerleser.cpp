/*
 * Reads one line of tool output and makes a diagnosis of it. The constructor turns names such as
 * "$cc" into ready sets of expressions and compiles the rest, all into one ordered list. Lies goes
 * through that list and takes the first hit with a message; the helpers turn its named groups into
 * position, severity and URI. Lies keeps no state between lines, so a caller may try the same line
 * with several folders.
 */
#include "app/kern/Fehlerleser.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Studio {

namespace {

// Longer lines are cut before the search, which bounds the work for one line.
constexpr size_t MaxZeile = 8192;
constexpr int32_t MaxNummer = 10'000'000;

// clang-format off
constexpr std::u16string_view MsBuild = uR"(^\s*(?:\d+>)?(?<datei>[^\s(][^(]*?)\((?<zeile>\d+)(?:,(?<spalte>\d+))?(?:,\d+,\d+)?\)\s*:\s*(?<schwere>error|warning|info|message)\s+(?<code>[A-Za-z]*\d+)\s*:\s*(?<meldung>.*?)(?:\s+\[[^\]]*\])?\s*$)";
// The empty group "datei" leaves the diagnosis without a URI.
constexpr std::u16string_view MsBuildOhneDatei = uR"(^\s*(?:\d+>)?(?<datei>)[A-Za-z][\w.-]*\s*:\s*(?<schwere>error|warning)\s+(?<code>[A-Za-z]+\d+)\s*:\s*(?<meldung>.*?)(?:\s+\[[^\]]*\])?\s*$)";
// A colon may stand in the file name if a slash follows, so "C:/a.ts:12:5" keeps its drive.
constexpr std::u16string_view TypeScript = uR"(^\s*(?<datei>[^\s:][^:]*(?::[\\/][^:]*)?):(?<zeile>\d+):(?<spalte>\d+)\s+-\s+(?<schwere>error|warning)\s+(?<code>TS\d+)\s*:\s*(?<meldung>.*)$)";
constexpr std::u16string_view Javac = uR"(^\s*(?<datei>[^\s:][^:]*?(?::[\\/][^:]*?)?\.java):(?<zeile>\d+):\s*(?<schwere>error|warning|fehler|warnung)\s*:\s*(?<meldung>.*)$)";
constexpr std::u16string_view Maven = uR"(^\s*\[(?<schwere>ERROR|WARNING)\]\s+(?<datei>(?:file:)?[^\[\s][^\[]*?):\[(?<zeile>\d+)(?:,(?<spalte>\d+))?\]\s*(?<meldung>.*)$)";
// Schwere knows the "w" as a warning; "e" falls through to error there.
constexpr std::u16string_view Gradle = uR"(^\s*(?<schwere>e|w):\s+(?<datei>(?:file://)?[^\s:][^:]*?(?::[\\/][^:]*?)?):(?<zeile>\d+):(?<spalte>\d+)\s+(?<meldung>.*)$)";
constexpr std::u16string_view GradleKlammern = uR"(^\s*(?<schwere>e|w):\s+(?<datei>(?:file://)?[^\s:][^:]*?(?::[\\/][^:]*?)?):\s*\((?<zeile>\d+),\s*(?<spalte>\d+)\):\s*(?<meldung>.*)$)";
constexpr std::u16string_view Cc = uR"(^(?<datei>[^\s:][^:]*):(?<zeile>\d+):(?:(?<spalte>\d+):)?\s+(?:fatal |schwerwiegender )?(?<schwere>error|warning|Fehler|Warnung):\s+(?<meldung>.*?)(?:\s+\[(?<code>-W[^\]]+)\])?$)";
// Has no group "schwere", which makes it an error. In place of a line number there may be a
// section such as "(.text+0x5)"; the line is then 0.
constexpr std::u16string_view Binder = uR"(^(?:\S*\bld(?:\.\w+)?: )?(?<datei>[^\s:][^:]*):(?:(?<zeile>\d+):|\(\.[^)]*\):)\s+(?<meldung>(?:undefined reference to|multiple definition of|nicht definierter Verweis auf|Mehrfachdefinition von) .*)$)";
constexpr std::u16string_view BinderOhneDatei = uR"(^\S*\bld(?:\.\w+)?: (?<datei>)(?<meldung>(?:cannot find|kann nicht gefunden werden:|-l\S+ kann nicht gefunden werden).*)$)";
// clang-format on

/// The expressions behind a name such as "$tsc"; null if there is none of this name.
const std::vector<Ausdruck>* Eingebaute(const std::u16string& name) {
    // value() throws if an expression doesn't compile, so a mistake in one of these shows at the
    // first use of any name.
    static const auto satz = [](std::initializer_list<std::u16string_view> muster) {
        std::vector<Ausdruck> ausdruecke;
        for (std::u16string_view m : muster)
            ausdruecke.push_back(
                Ausdruck::Baue(m, {.GrossKleinEgal = true, .Linear = true, .Frist = 100}).value());
        return ausdruecke;
    };
    // The order within a set counts, because Lies stops at the first hit. "$tsc" begins with
    // MsBuild for the form "a.ts(12,5): error TS2304: …".
    static const std::map<std::u16string, std::vector<Ausdruck>> saetze = {
        {u"$msbuild", satz({MsBuild, MsBuildOhneDatei})},
        {u"$tsc", satz({MsBuild, TypeScript})},
        {u"$javac", satz({Javac})},
        {u"$maven", satz({Maven})},
        {u"$gradle", satz({Gradle, GradleKlammern, Javac})},
        {u"$cc", satz({Cc, Binder, BinderOhneDatei})},
    };
    auto gefunden = saetze.find(name);
    // Points into a static map, so it stays valid after the call.
    return gefunden == saetze.end() ? nullptr : &gefunden->second;
}

std::optional<Treffer> FindeInDerZeit(const Ausdruck& ausdruck, std::u16string_view zeile) {
    try {
        return ausdruck.Finde(zeile);
    } catch (const TimeoutException&) {
        // Running out of time counts as no hit, and the next expression gets its turn.
        return std::nullopt;
    }
}

std::u16string_view Gruppe(const Treffer& treffer, std::u16string_view name) {
    return Trimme(treffer.Gruppe(name).value_or(u""));
}

/// From 0 on; what is no number is 0.
int32_t Nummer(const Treffer& treffer, std::u16string_view name) {
    int32_t nummer = LiesGanzzahl<int32_t>(Gruppe(treffer, name)).value_or(0);
    // Tools count from 1, the diagnosis from 0: "12" gives 11, while "0" and a missing group both
    // give 0. The upper limit turns 99999999 into 9999999.
    return std::clamp(nummer, 1, MaxNummer) - 1;
}

DiagnoseSchwere Schwere(const Treffer& treffer) {
    // In capitals "Warnung" and "WARNING" need no cases of their own. A missing group or an
    // unknown word ends as an error.
    std::u16string wort = NachGross(treffer.Gruppe(u"schwere").value_or(u""));
    if (wort == u"W" || wort == u"WARN" || wort == u"WARNING" || wort == u"WARNUNG")
        return DiagnoseSchwere::Warnung;
    if (wort == u"INFO" || wort == u"NOTE" || wort == u"MESSAGE")
        return DiagnoseSchwere::Hinweis;
    return DiagnoseSchwere::Fehler;
}

std::u16string Uri(std::u16string_view datei, const std::u16string& basis) {
    if (datei.empty())
        return {};
    std::u16string pfad(datei);
    if (Beginnt(datei, u"file:", GrossKlein::EgalAscii)) {
        auto lokal = Dateiuri::Pfad(datei);
        if (!lokal)
            return pfad;
        pfad = *lokal;
    }
    try {
        return Dateiuri::Von(Pfad::Voll(Pfad::Verbinde(basis, pfad)));
    } catch (const ArgumentException&) {
        // The finding is still reported, just without a file.
        return {};
    }
}

} // namespace

Fehlerleser::Fehlerleser(const std::vector<Fehlermuster>& muster) {
    std::u16string egal;
    for (const Fehlermuster& m : muster)
        if (auto* satz = Eingebaute(m.Regex))
            for (const Ausdruck& ausdruck : *satz)
                muster_.push_back({ausdruck, m.Basisordner});
        else if (auto ausdruck = AufgabenGrenzen::Uebersetze(m.Regex, egal))
            muster_.push_back({*ausdruck, m.Basisordner});
}

std::optional<SprachDiagnose> Fehlerleser::Lies(std::u16string_view zeile,
                                                const std::u16string& arbeitsordner,
                                                const std::u16string& quelle) const {
    zeile = zeile.substr(0, MaxZeile);
    for (const Muster& muster : muster_) {
        auto treffer = FindeInDerZeit(muster.Regex, zeile);
        if (!treffer)
            continue;
        // Without a group "meldung" the whole line is the message.
        std::u16string_view meldung = Trimme(treffer->Gruppe(u"meldung").value_or(zeile));
        // An empty message doesn't count as a hit, so a later pattern may still fit.
        if (meldung.empty())
            continue;
        // Start and end are the same, since the patterns catch no end.
        Global::Lsp::Position ort{Nummer(*treffer, u"zeile"), Nummer(*treffer, u"spalte")};
        std::u16string code(treffer->Gruppe(u"code").value_or(u""));
        return SprachDiagnose{
            .Uri = Uri(Gruppe(*treffer, u"datei"), muster.Basisordner.value_or(arbeitsordner)),
            .Sprache = quelle,
            .Bereich = {ort, ort},
            .Schwere = Schwere(*treffer),
            .Code = code.empty() ? std::nullopt : std::optional(code),
            .Meldung = std::u16string(meldung),
        };
    }
    return std::nullopt;
}

} // namespace Tervan::Studio
