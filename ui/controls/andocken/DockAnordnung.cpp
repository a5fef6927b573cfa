/*
 * Reads a saved docking layout from JSON into a DockAnordnung, and lists the ids of the contents
 * in one. DockAnordnung::Lies parses the text and gives the root to a Leser, which descends
 * through the tree of splits and groups and then reads what lies outside it. Damage is treated in
 * two ways: a broken structure throws DockAnordnung::Fehler, while a senseless single value is
 * replaced by a default or skipped and reported in `meldungen`.
 */
#include "ui/controls/andocken/DockAnordnung.h"

#include "basis/fehler/Meldung.h"
#include "basis/json/Json.h"

namespace Tervan::UI::Controls {

using Layout::GridLength;
using Layout::Orientation;

namespace {

// Meant for one reading: knoten_ counts on and is never reset. The list of messages belongs to the
// caller and must outlive the reader.
class Leser {
public:
    explicit Leser(std::vector<std::u16string>& meldungen) : meldungen_(meldungen) {}
    DockAnordnung Lies(const Json& wurzel);

private:
    // Applies to each list by itself and to the nodes of the whole tree together.
    static constexpr size_t MaxEintraege = 10'000;
    static constexpr double MaxMass = 100'000;

    void Melde(std::u16string text) { meldungen_.push_back(std::move(text)); }
    static const Json& Objekt(const Json& wert, const char16_t* sonst) {
        return wert.IstObjekt() ? wert : throw DockAnordnung::Fehler(sonst);
    }
    static std::u16string Text(const Json& wert) { return std::u16string(wert.AlsText().value_or(u"")); }
    // Limits the amount and not the sign, because a window's position may be negative; callers
    // that need a positive number test for it themselves. NaN fails the comparison and so counts
    // as missing.
    static std::optional<double> Mass(const Json& wert) {
        const auto zahl = wert.AlsZahl();
        return zahl && std::abs(*zahl) <= MaxMass ? zahl : std::nullopt;
    }
    static std::span<const Json> Liste(const Json& objekt, const char16_t* name);

    static DockAnordnung::Belegung LiesBelegung(const Json& wert);
    DockAnordnung::Knoten LiesKnoten(const Json& wert);
    std::optional<GridLength> LiesLaenge(const Json& wert);
    std::optional<double> LiesMin(const Json& wert);
    Orientation LiesRichtung(const Json& wert);
    DockAnordnung::Versteck LiesVersteck(const Json& wert);
    DockAnordnung::Fenster LiesFenster(const Json& wert);
    std::optional<Rect> LiesLage(const Json& wert);
    void LiesPlatz(const Json& wert, std::vector<DockAnordnung::Platz>& plaetze);

    std::vector<std::u16string>& meldungen_;
    size_t knoten_ = 0;
};

// A list that is absent or null counts as empty, so whole sections may be left out; any other type
// throws. Exactly 10,000 entries still pass. The span points into the Json, which must live as
// long as it is used.
std::span<const Json> Leser::Liste(const Json& objekt, const char16_t* name) {
    const Json& wert = objekt[name];
    if (!wert.IstDa() || wert.IstNull())
        return {};
    if (!wert.IstListe())
        throw DockAnordnung::Fehler(Verbinde(u"„", name, u"“ ist keine Liste."));
    if (wert.AlsListe().size() > MaxEintraege)
        throw DockAnordnung::Fehler(Verbinde(u"„", name, u"“ hat mehr als ", MaxEintraege, u" Einträge."));
    return wert.AlsListe();
}

DockAnordnung Leser::Lies(const Json& wurzel) {
    Objekt(wurzel, u"Keine Anordnung: kein JSON-Objekt.");
    // Format and version are checked before anything else is read. If either is missing, the empty
    // optional differs from the expected value and is refused as well.
    if (wurzel[u"format"].AlsText() != DockAnordnung::Format)
        throw DockAnordnung::Fehler(Verbinde(u"Kein Format „", DockAnordnung::Format, u"“."));
    if (wurzel[u"version"].AlsGanzzahl<int32_t>() != DockAnordnung::Version)
        throw DockAnordnung::Fehler(Verbinde(u"Nur Version ", DockAnordnung::Version, u" wird gelesen."));
    DockAnordnung anordnung;
    if (const Json& baum = wurzel[u"root"]; baum.IstDa() && !baum.IstNull())
        anordnung.Wurzel = LiesKnoten(baum);
    for (const Json& wert : Liste(wurzel, u"autoHidden"))
        anordnung.Verstecke.push_back(LiesVersteck(wert));
    for (const Json& wert : Liste(wurzel, u"floating"))
        anordnung.SchwebendeFenster.push_back(LiesFenster(wert));
    for (const Json& wert : Liste(wurzel, u"closed"))
        LiesPlatz(wert, anordnung.Geschlossene);
    // An active entry that isn't text is passed over without a message, and Aktiver keeps its
    // default.
    if (wurzel[u"active"].IstText())
        anordnung.Aktiver = Text(wurzel[u"active"]);
    return anordnung;
}

DockAnordnung::Belegung Leser::LiesBelegung(const Json& wert) {
    DockAnordnung::Belegung belegung{.Gewaehlt = Text(wert[u"selected"])};
    // An entry of the wrong type throws, but an empty id is left out silently. Gewaehlt is taken
    // as it stands, so it can be empty or name an id that isn't in Inhalte.
    for (const Json& id : Liste(wert, u"items")) {
        if (!id.IstText())
            throw DockAnordnung::Fehler(u"Ein Inhalt ist keine Id (Zeichenkette).");
        if (!Text(id).empty())
            belegung.Inhalte.push_back(Text(id));
    }
    return belegung;
}

// The tree ----------------------------------------------------------------------------------

DockAnordnung::Knoten Leser::LiesKnoten(const Json& wert) {
    // Counted before the descent and over the whole tree, since Liste limits only the children of
    // one node. This bounds the depth of the recursion too.
    if (++knoten_ > MaxEintraege)
        throw DockAnordnung::Fehler(Verbinde(u"Mehr als ", MaxEintraege, u" Knoten."));
    Objekt(wert, u"Ein Knoten ist kein Objekt.");
    DockAnordnung::Knoten knoten{.Laenge = LiesLaenge(wert[u"length"]), .Min = LiesMin(wert[u"min"])};
    const std::u16string art = Text(wert[u"type"]);
    if (art == u"group") {
        knoten.Dokument = wert[u"document"].AlsWahrheitswert().value_or(false);
        knoten.Belegung = LiesBelegung(wert);
    } else if (art == u"split") {
        knoten.Richtung = LiesRichtung(wert[u"orientation"]);
        for (const Json& kind : Liste(wert, u"children"))
            knoten.Kinder.push_back(LiesKnoten(kind));
    } else {
        // There is no sensible default for an unknown type: the contents below it would vanish
        // unnoticed.
        throw DockAnordnung::Fehler(Verbinde(u"Unbekannter Knoten „", art, u"“."));
    }
    return knoten;
}

// A missing length is allowed and gives no message. Zero is valid in pixels but not as a star:
// value 0 with "pixel" gives Pixel(0), with "star" a message and GridLength::Star().
std::optional<GridLength> Leser::LiesLaenge(const Json& wert) {
    if (!wert.IstDa())
        return std::nullopt;
    const auto zahl = Mass(wert[u"value"]);
    const std::u16string einheit = Text(wert[u"unit"]);
    if (zahl && *zahl >= 0 && einheit == u"pixel")
        return GridLength::Pixel(*zahl);
    if (zahl && *zahl > 0 && einheit == u"star")
        return GridLength::Star(*zahl);
    Melde(u"Unsinnige Länge: ein Stern.");
    return GridLength::Star();
}

std::optional<double> Leser::LiesMin(const Json& wert) {
    const auto zahl = Mass(wert);
    // A missing minimum returns the empty value without a message. 0 is accepted; -5 or a text is
    // reported and then dropped.
    if (!wert.IstDa() || (zahl && *zahl >= 0))
        return zahl;
    Melde(u"Unsinnige Mindestlänge: Vorgabe.");
    return std::nullopt;
}

Orientation Leser::LiesRichtung(const Json& wert) {
    const auto name = wert.AlsText();
    if (name == u"vertical")
        return Orientation::Vertical;
    // Only an unknown name is reported; a direction that is missing or isn't text becomes
    // horizontal in silence.
    if (name && name != u"horizontal")
        Melde(Verbinde(u"Unbekannte Richtung „", *name, u"“: waagrecht."));
    return Orientation::Horizontal;
}

// What is outside the tree ------------------------------------------------------------------

DockAnordnung::Versteck Leser::LiesVersteck(const Json& wert) {
    Objekt(wert, u"Ein ausgeblendeter Eintrag ist kein Objekt.");
    DockAnordnung::Versteck versteck{.Gruppe = wert[u"group"].AlsGanzzahl<int32_t>().value_or(-1)};
    const std::u16string seite = Text(wert[u"side"]);
    const auto& namen = DockAnordnung::Seitennamen;
    // The position in Seitennamen is cast straight to Layout::Dock, so the names must stand in the
    // order of that enum. For an unknown name Seite keeps its default.
    if (const auto ort = std::find(std::begin(namen), std::end(namen), seite); ort != std::end(namen))
        versteck.Seite = Layout::Dock(ort - std::begin(namen));
    else
        Melde(Verbinde(u"Unbekannte Seite „", seite, u"“: links."));
    // The size has to be above zero; otherwise Groesse keeps the default of Versteck.
    if (const auto groesse = Mass(wert[u"size"]); groesse && *groesse > 0)
        versteck.Groesse = *groesse;
    else
        Melde(u"Unsinnige Grösse eines ausgeblendeten Fensters: Vorgabe.");
    versteck.Belegung = LiesBelegung(wert);
    return versteck;
}

DockAnordnung::Fenster Leser::LiesFenster(const Json& wert) {
    Objekt(wert, u"Ein schwebendes Fenster ist kein Objekt.");
    DockAnordnung::Fenster fenster{.Lage = LiesLage(wert[u"bounds"]),
                                   .Dokument = wert[u"document"].AlsWahrheitswert().value_or(false)};
    fenster.Belegung = LiesBelegung(wert);
    return fenster;
}

std::optional<Rect> Leser::LiesLage(const Json& wert) {
    const auto x = Mass(wert[0]), y = Mass(wert[1]), b = Mass(wert[2]), h = Mass(wert[3]);
    // The length is tested as well, because four good numbers with a fifth behind them would
    // otherwise pass. [10, 20, 300, 200] gives Rect{10, 20, 300, 200}.
    if (wert.AlsListe().size() == 4 && x && y && b && h)
        return Rect{*x, *y, *b, *h};
    Melde(u"Unsinnige Lage eines schwebenden Fensters: mittig.");
    return std::nullopt;
}

void Leser::LiesPlatz(const Json& wert, std::vector<DockAnordnung::Platz>& plaetze) {
    Objekt(wert, u"Ein geschlossener Eintrag ist kein Objekt.");
    const std::u16string id = Text(wert[u"id"]);
    const auto gruppe = wert[u"group"].AlsGanzzahl<int32_t>();
    // One unusable place costs only itself: it is reported and skipped, and the rest of the layout
    // is still read.
    if (!id.empty() && gruppe)
        plaetze.push_back({id, *gruppe});
    else
        Melde(u"Unsinniger Platz eines geschlossenen Fensters übersprungen.");
}

// Takes a node's own contents first and then its children in order, so the ids follow the order of
// the tree.
void Sammle(const DockAnordnung::Knoten& knoten, std::vector<std::u16string>& ids) {
    ids.insert(ids.end(), knoten.Belegung.Inhalte.begin(), knoten.Belegung.Inhalte.end());
    for (const auto& kind : knoten.Kinder)
        Sammle(kind, ids);
}

} // namespace

DockAnordnung DockAnordnung::Lies(std::string_view json, std::vector<std::u16string>& meldungen) {
    Json wurzel;
    try {
        wurzel = Json::Lies(json);
    } catch (const JsonException& fehler) {
        // Errors of the parser are turned into Fehler, so that callers have one kind to catch for
        // unreadable input.
        throw Fehler(Verbinde(u"Kein gültiges JSON: ", fehler.Nachricht()));
    }
    // Messages gathered before a Fehler is thrown stay in the caller's list.
    return Leser(meldungen).Lies(wurzel);
}

// The order is tree, hidden entries, floating windows. Closed contents aren't included, and an id
// that occurs twice is listed twice.
std::vector<std::u16string> DockAnordnung::Ids() const {
    std::vector<std::u16string> ids;
    if (Wurzel)
        Sammle(*Wurzel, ids);
    auto haenge = [&](const Belegung& b) { ids.insert(ids.end(), b.Inhalte.begin(), b.Inhalte.end()); };
    for (const Versteck& versteck : Verstecke)
        haenge(versteck.Belegung);
    for (const Fenster& fenster : SchwebendeFenster)
        haenge(fenster.Belegung);
    return ids;
}

} // namespace Tervan::UI::Controls
