/*
 * Turns the JSON of a debug adapter into the plain structs of the header without failing on wrong
 * input. Small helpers read single values and give nothing for a wrong kind, and Liste applies
 * such a reader to an array up to a limit. The functions for the various messages differ in what
 * they do with an unusable entry: most lists drop it, breakpoints keep its place, and single
 * results become absent or take defaults. Texts are shortened on the way, except where a cut would
 * change their meaning.
 */
#include "global/dap/DapLeser.h"

#include "basis/fehler/Meldung.h"
#include "global/dap/DapGegenstelle.h"

namespace Tervan::Global::Dap::DapLeser {

namespace {

Wahltext Text(const Json& wert) {
    auto text = wert.AlsText();
    return text ? Wahltext(DapGrenzen::Kuerze(*text)) : std::nullopt;
}
// A fraction such as 1.5 or a string such as "8" counts as absent; nothing is rounded or
// converted.
Wahlzahl Zahl(const Json& wert) { return wert.AlsGanzzahl<int32_t>(); }
// Comparing the optional with true makes absent, false and values of another kind all false.
bool Wahr(const Json& wert) { return wert.AlsWahrheitswert() == true; }

/// What `lies` makes of the entries; those it makes nothing of are left out.
template <typename F>
auto Liste(const Json& wert, size_t hoechstens, F&& lies) {
    // The element type comes from the optional that `lies` returns, so a reader must return one:
    // Zahl gives a list of int32_t.
    std::vector<typename std::invoke_result_t<F&, const Json&>::value_type> liste;
    for (const Json& eintrag : wert.AlsListe()) {
        // Counts the entries kept, not those looked at, so dropped ones do not use up the limit.
        if (liste.size() == hoechstens)
            break;
        if (auto gelesen = lies(eintrag))
            liste.push_back(*std::move(gelesen));
    }
    return liste;
}

std::optional<DapQuelle> Quelle(const Json& wert) {
    // Anything but an object means no source, while an empty object gives a source whose fields
    // are all absent.
    if (!wert.IstObjekt())
        return std::nullopt;
    // A reference is kept when it is above 0: 5 stays 5, whereas 0 and -1 become absent, so
    // callers need not check for them again.
    auto referenz = Zahl(wert[u"sourceReference"]);
    return DapQuelle{Text(wert[u"name"]), Text(wert[u"path"]),
                     referenz.value_or(0) > 0 ? referenz : std::nullopt};
}

/// The members that variables and values share.
DapVariable Variable(const Json& wert, std::u16string text) {
    // Name and Ausdruck stay empty here, because the result of an evaluation has neither;
    // Variablen fills them in afterwards.
    return {.Wert = std::move(text),
            .Typ = Text(wert[u"type"]),
            .Referenz = Zahl(wert[u"variablesReference"]).value_or(0),
            .Benannt = Zahl(wert[u"namedVariables"]),
            .Indiziert = Zahl(wert[u"indexedVariables"])};
}

} // namespace

DapFaehigkeiten Faehigkeiten(const Json& inhalt) {
    // A capability that is missing, or is not a JSON true, stays off, so an undefined body gives
    // the defaults.
    return {.ConfigurationDone = Wahr(inhalt[u"supportsConfigurationDoneRequest"]),
            .BedingteHaltepunkte = Wahr(inhalt[u"supportsConditionalBreakpoints"]),
            .Trefferzahl = Wahr(inhalt[u"supportsHitConditionalBreakpoints"]),
            .Protokollpunkte = Wahr(inhalt[u"supportsLogPoints"]),
            .Beenden = Wahr(inhalt[u"supportsTerminateRequest"]),
            .NeuStarten = Wahr(inhalt[u"supportsRestartRequest"]),
            .Hover = Wahr(inhalt[u"supportsEvaluateForHovers"]),
            .VariableSetzen = Wahr(inhalt[u"supportsSetVariable"]),
            .Ausnahmeangaben = Wahr(inhalt[u"supportsExceptionInfoRequest"])};
}

std::optional<DapHaltepunkt> Haltepunkt(const Json& haltepunkt) {
    if (!haltepunkt.IstObjekt())
        return std::nullopt;
    return DapHaltepunkt{Zahl(haltepunkt[u"id"]), Wahr(haltepunkt[u"verified"]), Zahl(haltepunkt[u"line"]),
                         Text(haltepunkt[u"message"]), Quelle(haltepunkt[u"source"])};
}

std::vector<DapHaltepunkt> Haltepunkte(const Json& inhalt) {
    return Liste(inhalt[u"breakpoints"], 10'000,
                 [](const Json& wert) { return std::optional(Haltepunkt(wert).value_or(DapHaltepunkt())); });
}

std::vector<DapThread> Threads(const Json& inhalt) {
    return Liste(inhalt[u"threads"], 1'000, [](const Json& wert) -> std::optional<DapThread> {
        const auto id = Zahl(wert[u"id"]);
        // An entry without a usable id is dropped even if it has a name. Without a name, id 7 is
        // shown as "Thread 7".
        if (!id)
            return std::nullopt;
        auto name = Text(wert[u"name"]);
        return DapThread{*id, name ? *std::move(name) : Verbinde(u"Thread ", *id)};
    });
}

std::vector<DapRahmen> Rahmen(const Json& inhalt) {
    return Liste(inhalt[u"stackFrames"], 1'000, [](const Json& wert) -> std::optional<DapRahmen> {
        const auto id = Zahl(wert[u"id"]);
        if (!id)
            return std::nullopt;
        // Just the id is required. A missing name becomes "?", and a missing line or column
        // becomes 0, which cannot be mistaken for a real one as they count from 1.
        return DapRahmen{*id, Text(wert[u"name"]).value_or(u"?"), Quelle(wert[u"source"]),
                         Zahl(wert[u"line"]).value_or(0), Zahl(wert[u"column"]).value_or(0)};
    });
}

std::vector<DapBereich> Bereiche(const Json& inhalt) {
    return Liste(inhalt[u"scopes"], 64, [](const Json& wert) -> std::optional<DapBereich> {
        auto name = Text(wert[u"name"]);
        const auto referenz = Zahl(wert[u"variablesReference"]);
        // A scope needs both its name and the reference by which its variables are fetched. A
        // reference of 0 still counts as present.
        if (!name || !referenz)
            return std::nullopt;
        return DapBereich{*std::move(name), *referenz, Wahr(wert[u"expensive"])};
    });
}

std::vector<DapVariable> Variablen(const Json& inhalt) {
    return Liste(inhalt[u"variables"], 10'000, [](const Json& wert) -> std::optional<DapVariable> {
        auto name = Text(wert[u"name"]);
        if (!name)
            return std::nullopt;
        // A missing value becomes an empty text; a missing name has already dropped the entry.
        DapVariable variable = Variable(wert, Text(wert[u"value"]).value_or(u""));
        variable.Name = *std::move(name);
        variable.Ausdruck = Text(wert[u"evaluateName"]);
        return variable;
    });
}

std::optional<DapVariable> Auswertung(const Json& inhalt) {
    // "evaluate" answers in "result" and "setVariable" in "value". If both are there, "result"
    // wins, even when it is an empty text.
    auto text = Text(inhalt[u"result"]);
    if (!text)
        text = Text(inhalt[u"value"]);
    return text ? std::optional(Variable(inhalt, *std::move(text))) : std::nullopt;
}

Wahltext Quelltext(const Json& inhalt) {
    // Reads the text directly instead of through Text, which would cut a long source.
    auto text = inhalt[u"content"].AlsText();
    return text ? Wahltext(*text) : std::nullopt;
}

DapHalt Halt(const Json& inhalt) {
    auto text = Text(inhalt[u"text"]);
    // The values are given by position, so their order must follow the fields of DapHalt. For the
    // text, "text" goes before "description".
    return {Text(inhalt[u"reason"]).value_or(u"unbekannt"),
            Zahl(inhalt[u"threadId"]),
            Wahr(inhalt[u"allThreadsStopped"]),
            text ? std::move(text) : Text(inhalt[u"description"]),
            Liste(inhalt[u"hitBreakpointIds"], 10'000, Zahl),
            Wahr(inhalt[u"preserveFocusHint"])};
}

DapAusgabe Ausgabe(const Json& inhalt) {
    return {Text(inhalt[u"category"]).value_or(u"console"), Text(inhalt[u"output"]).value_or(u"")};
}

std::optional<DapTerminalAnfrage> TerminalAnfrage(const Json& argumente) {
    constexpr size_t Hoechstens = 256;
    // Keeps texts at full length: a shortened argument or environment value would run a different
    // command.
    auto ganz = [](const Json& wert) {
        auto text = wert.AlsText();
        return text ? Wahltext(*text) : std::nullopt;
    };
    DapTerminalAnfrage anfrage{Text(argumente[u"kind"]).value_or(u"integrated"),
                               Text(argumente[u"title"]),
                               Text(argumente[u"cwd"]).value_or(u""),
                               Liste(argumente[u"args"], Hoechstens, ganz),
                               {}};
    // Checked after reading, so a list that holds no text at all counts as having no program, just
    // like an empty one.
    if (anfrage.Argumente.empty())
        return std::nullopt;
    const auto umgebung = argumente[u"env"].AlsObjekt();
    // The smaller of both counts is taken because first() must not reach past the end. A null
    // value is stored without a text, which means that the variable is not to be set; numbers and
    // other kinds are skipped.
    for (const auto& [name, wert] : umgebung.first(std::min(umgebung.size(), Hoechstens)))
        if (wert.IstText() || wert.IstNull())
            anfrage.Umgebung.insert_or_assign(std::u16string(name), ganz(wert));
    return anfrage;
}

std::optional<DapStartAnfrage> StartAnfrage(const Json& argumente) {
    const Json& konfiguration = argumente[u"configuration"];
    if (!konfiguration.IstObjekt())
        return std::nullopt;
    // Just the exact text "attach" selects attaching. Everything else, "Attach" and a missing
    // value included, becomes "launch".
    return DapStartAnfrage{argumente[u"request"].AlsText() == u"attach" ? u"attach" : u"launch",
                           konfiguration};
}

} // namespace Tervan::Global::Dap::DapLeser
