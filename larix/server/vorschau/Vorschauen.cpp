/*
 * Keeps the open preview windows, each with its own build and host process, and answers the
 * editor's requests with pictures or a status. Aktualisiere analyses and builds; if the build
 * differs from the loaded one, Lade sends it over the channel that Kanal provides, and Antwort
 * checks and unpacks what comes back. Failures end in Zustand, which reports without a new
 * picture. MarkiereAlle notes windows as out of date, and Leerlauf updates them later and sends
 * only what has changed. In each window Geladen is what the host is known to show, BeimHost what
 * it has been sent.
 */
#include "larix/server/vorschau/Vorschauen.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Base64.h"
#include "basis/text/Text.h"
#include "larix/server/Verbindung.h"

#include <cmath>

namespace Tervan::UI::Larix::Sprachserver {

using Designer::VorschauInhalt;
using Designer::VorschauKopf;
using Designer::Protokoll::Kachel;

namespace {

// The host's answers are measured against these limits before anything is passed on to the editor.
constexpr int32_t MaxKante = 4096;
constexpr size_t MaxKacheln = 64;
// Clients skip longer messages, and would wait for their answer for ever.
constexpr size_t MaxBildtext = 16'000'000;

// For requests that are well formed but cannot be met now; FalscheAngabe is for parameters that
// are wrong in themselves.
[[noreturn]] void LehneAb(std::u16string grund) { throw JsonRpcFehler(Abgelehnt, std::move(grund)); }
[[noreturn]] void FalscheAngabe(std::u16string grund) {
    throw JsonRpcFehler(JsonRpcFehler::FalscheParameter, std::move(grund));
}

OptText Oder(const std::u16string& text) { return text.empty() ? std::nullopt : OptText(text); }

} // namespace

// Pictures ----------------------------------------------------------------------------------

void Vorschauen::PruefeGroesse(double breite, double hoehe, double skalierung) {
    // NaN is not <= 0, so the test for finite numbers is needed beside the comparison.
    for (const double x : {breite, hoehe, skalierung})
        if (!std::isfinite(x) || x <= 0)
            FalscheAngabe(u"Breite, Höhe und Skalierung der Vorschau müssen endliche Zahlen über null sein.");
}

// The reference holds until Schliesse removes the window. Throws if the document is absent or has
// no window, so callers need no test of their own.
Vorschauen::Fenster& Vorschauen::Offen(const Dokument& dokument) {
    const auto gefunden = dokument ? fenster_.find(dokument->Uri) : fenster_.end();
    if (gefunden == fenster_.end())
        LehneAb(u"Für dieses Dokument ist keine Vorschau offen.");
    return *gefunden->second;
}

VorschauBild Vorschauen::Oeffne(const VorschauOeffnenParams& p, Abbruch abbruch) {
    // Consent is checked before all else, as updating the window further down can start a host
    // that runs project code.
    if (!p.Zugestimmt)
        LehneAb(u"Die Vorschau führt Code des Projekts aus und braucht die Zustimmung des Benutzers.");
    if (!p.TextDocument)
        FalscheAngabe(u"larix/vorschau/oeffnen: textDocument fehlt.");
    PruefeGroesse(p.Breite, p.Hoehe, p.Skalierung);
    const std::u16string& uri = p.TextDocument->Uri;
    // Only a new window has to pass these tests; opening one again changes its settings and does
    // not count towards MaxFenster.
    if (!fenster_.contains(uri)) {
        if (!analysator_.Analyse(uri, abbruch))
            LehneAb(u"Das Dokument ist nicht offen.");
        if (fenster_.size() >= MaxFenster)
            LehneAb(Verbinde(u"Es sind schon ", MaxFenster, u" Vorschauen offen."));
        (fenster_[uri] = std::make_unique<Fenster>())->Uri = uri;
    }
    Fenster& fenster = *fenster_[uri];
    fenster.Breite = p.Breite;
    fenster.Hoehe = p.Hoehe;
    fenster.Skalierung = p.Skalierung;
    fenster.Dunkel = p.Dunkel;
    fenster.Umgebung = p.Umgebung.size() > 32 ? u"windows" : p.Umgebung;
    // Opening again lifts the block that Kanal imposes after too many starts.
    fenster.Starts = 0;
    // Forces a load even if the build is unchanged, because Dunkel and Umgebung reach the host
    // only with "laden".
    fenster.Geladen = nullptr;
    // With mitBild set, each path through Aktualisiere returns a value, so the result can be
    // dereferenced.
    VorschauBild bild = *Aktualisiere(fenster, true, abbruch);
    veraltete_.erase(uri);
    return bild;
}

VorschauBild Vorschauen::Groesse(const VorschauGroesseParams& p, Abbruch abbruch) {
    Fenster& fenster = Offen(p.TextDocument);
    PruefeGroesse(p.Breite, p.Hoehe, p.Skalierung);
    fenster.Breite = p.Breite;
    fenster.Hoehe = p.Hoehe;
    fenster.Skalierung = p.Skalierung;
    // Without a shown page there is nothing to resize. The new measures are already stored and go
    // out with the load.
    if (!fenster.Zeigt())
        return *Aktualisiere(fenster, true, abbruch);
    // Resizing needs no build, so status and message stay as they were.
    return Antwort(fenster,
                   fenster.Kanal->Frage({.Art = u"groesse",
                                         .Breite = fenster.Breite,
                                         .Hoehe = fenster.Hoehe,
                                         .Skalierung = fenster.Skalierung}),
                   fenster.Status, fenster.Meldung);
}

VorschauBild Vorschauen::Bild(const VorschauBildParams& p, Abbruch abbruch) {
    Fenster& fenster = Offen(p.TextDocument);
    if (!fenster.Zeigt())
        return *Aktualisiere(fenster, true, abbruch);
    return Antwort(fenster, fenster.Kanal->Frage({.Art = u"bild"}), fenster.Status, fenster.Meldung);
}

Vorschauen::OptBild Vorschauen::Aktualisiere(Fenster& fenster, bool mitBild, Abbruch abbruch) {
    const Analysator::Ergebnis analyse = analysator_.Analyse(fenster.Uri, abbruch);
    if (!analyse)
        return Zustand(fenster, u"fehler", u"Das Dokument ist nicht offen.", mitBild);
    const VorschauBau::Ergebnis bau = fenster.Bau.Baue(*analyse, analysator_, abbruch);
    if (!bau->Eigene) {
        // If there has been a picture the editor can keep it and call it out of date; otherwise
        // all there is to show is the error.
        const bool hatBild = fenster.Geladen || fenster.BildBreite > 0;
        return Zustand(fenster, hatBild ? u"veraltet" : u"fehler", bau->Fehler, mitBild);
    }
    // Baue returns the same object while nothing has changed, so comparing pointers is enough. A
    // dead host has to be loaded again in any case.
    if (bau != fenster.Geladen || !fenster.Lebt())
        return Lade(fenster, bau, analyse->Stand->Version, mitBild);
    // The text has a new version though the build is the same, for example after a change that
    // does not affect the preview.
    fenster.Fassung = analyse->Stand->Version;
    if (!mitBild)
        return Zustand(fenster, u"aktuell", std::nullopt, false);
    return Antwort(fenster, fenster.Kanal->Frage({.Art = u"bild"}), u"aktuell", std::nullopt);
}

Vorschauen::OptBild Vorschauen::Lade(Fenster& fenster, const VorschauBau::Ergebnis& bau, int32_t fassung,
                                     bool mitBild) {
    std::u16string fehler;
    Designer::IVorschauKanal* kanal = Kanal(fenster, fehler);
    // Kanal has put the reason into fehler.
    if (!kanal)
        return Zustand(fenster, fenster.Fehlstatus(), fehler, mitBild);
    fenster.Ladungen++;
    fenster.Geladen = nullptr; // until the host says that it shows the new one
    const Inhalt antwort = kanal->Frage({.Art = u"laden",
                                         .Klasse = bau->Klasse,
                                         .Abhaengigkeiten = bau->Abhaengigkeiten,
                                         .Breite = fenster.Breite,
                                         .Hoehe = fenster.Hoehe,
                                         .Skalierung = fenster.Skalierung,
                                         .Dunkel = fenster.Dunkel,
                                         .Umgebung = fenster.Umgebung,
                                         .Voll = mitBild || fenster.GanzesBild},
                                        bau->FuerHost(fenster.BeimHost.get()).Schreibe());
    // Set whatever the answer says, because the sources have been sent and the host keeps them.
    // The next FuerHost builds on this, while Geladen waits for a usable picture.
    fenster.BeimHost = bau;
    return Antwort(fenster, antwort, u"aktuell", std::nullopt, bau, fassung);
}

/// The window's host, or a new one. Null when it has died too often, until the preview is opened again.
Designer::IVorschauKanal* Vorschauen::Kanal(Fenster& fenster, std::u16string& fehler) {
    // A living host is used for at most MaxLaden loads and then replaced, since it piles up all
    // that it is sent.
    if (fenster.Lebt() && fenster.Ladungen < MaxLaden)
        return fenster.Kanal.get();
    if (fenster.Kanal) {
        // Has to be asked before the channel is released below. A living host is here only because
        // it has used up its loads, so the count of crashes starts afresh.
        if (fenster.Lebt())
            fenster.Starts = 0; // what was planned is no crash
        fenster.LetzterFehler = fehler = fenster.Kanal->TotGrund().value_or(u"");
        fenster.Kanal = nullptr;
    }
    // The count is lowered only by a planned change or by Oeffne, so a page that keeps killing its
    // host is not started for ever.
    if (fenster.Starts >= MaxStarts) {
        fehler =
            Verbinde(u"Die Vorschau ist ", MaxStarts,
                     u"-mal abgestürzt oder hängen geblieben; sie startet erst nach erneutem Öffnen wieder. "
                     u"Zuletzt: ",
                     fehler.empty() ? fenster.LetzterFehler : fehler);
        return nullptr;
    }
    Designer::ProzessKanal::Antwort neu = fabrik_();
    fenster.Geladen = nullptr;
    if (!neu.Kanal) {
        fenster.LetzterFehler = fehler =
            neu.Fehler.empty() ? u"Der Vorschauprozess liess sich nicht starten." : neu.Fehler;
        // A host that cannot even start is not tried again until the preview is reopened.
        fenster.Starts = MaxStarts;
        return nullptr;
    }
    fenster.Starts++;
    fenster.Ladungen = 0;
    // A new process knows nothing, so the next FuerHost has to send everything.
    fenster.BeimHost = nullptr;
    fenster.Kanal = std::move(neu.Kanal);
    return fenster.Kanal.get();
}

// Returns an empty text if the picture is usable. An empty list of tiles passes; an absent one
// does not.
std::u16string Vorschauen::PruefeBild(const VorschauInhalt& antwort) {
    const VorschauKopf& kopf = antwort.Kopf;
    if (kopf.BildBreite < 1 || kopf.BildBreite > MaxKante || kopf.BildHoehe < 1 || kopf.BildHoehe > MaxKante)
        return u"Die Bildgrösse ist unmöglich.";
    if (!kopf.Kacheln)
        return u"Das Bild hat kein Kachelfeld.";
    if (kopf.Kacheln->size() > MaxKacheln)
        return u"Zu viele Kacheln.";
    int64_t laenge = 0;
    for (const std::optional<Kachel>& k : *kopf.Kacheln) {
        if (!k)
            return u"Eine Kachel fehlt.";
        if (k->Laenge < 1 || k->B < 1 || k->H < 1 || k->X < 0 || k->Y < 0)
            return u"Eine Kachel hat unmögliche Masse.";
        // Widened before adding, so that a huge X and B cannot wrap round to a small sum.
        if (int64_t{k->X} + k->B > kopf.BildBreite || int64_t{k->Y} + k->H > kopf.BildHoehe)
            return u"Eine Kachel liegt ausserhalb des Bildes.";
        // Antwort cuts the payload by these lengths, so their sum must not exceed it.
        if ((laenge += k->Laenge) > int64_t(antwort.Nutzlast.size()))
            return u"Die Kacheln brauchen mehr Daten, als geschickt wurden.";
    }
    return {};
}

VorschauBild Vorschauen::Antwort(Fenster& fenster, const Inhalt& antwort, std::u16string status,
                                 OptText meldung, const VorschauBau::Ergebnis& bau, int32_t fassung) {
    // No answer came, so the channel is asked why.
    if (!antwort)
        return *Zustand(fenster, fenster.Fehlstatus(), fenster.Kanal->TotGrund(), true);
    const VorschauKopf& kopf = antwort->Kopf;
    if (!kopf.Ok)
        return *Zustand(fenster, fenster.Fehlstatus(), Oder(kopf.Fehler), true, kopf.Hinweise);
    // The editor never gets the tiles of a discarded picture. Clearing Geladen therefore forces a
    // new load, and GanzesBild makes it ask for the whole picture.
    const auto verwerfe = [&](std::u16string grund) {
        fenster.Geladen = nullptr;
        fenster.GanzesBild = true;
        return *Zustand(fenster, fenster.Fehlstatus(), std::move(grund), true);
    };
    if (const std::u16string fehler = PruefeBild(*antwort); !fehler.empty())
        return verwerfe(u"Die Vorschau hat ein unbrauchbares Bild geschickt: " + fehler);
    std::vector<VorschauKachel> kacheln;
    size_t stelle = 0, zeichen = 0;
    for (const std::optional<Kachel>& k : *kopf.Kacheln) {
        // The tiles lie in the payload back to back, in the order of the list.
        const auto png = std::span(antwort->Nutzlast).subspan(stelle, size_t(k->Laenge));
        stelle += png.size();
        // Base64 makes four characters of every three bytes begun: 10 bytes give (10 + 2) / 3 * 4
        // = 16. Counted before encoding, so that too large a picture is dropped early.
        if ((zeichen += (png.size() + 2) / 3 * 4) > MaxBildtext)
            return verwerfe(
                u"Das Bild ist zu gross für die Vorschau; eine kleinere Grösse oder Skalierung wählen.");
        kacheln.push_back({k->X, k->Y, k->B, k->H, NachBase64(png)});
    }
    // Only now, with the picture checked and unpacked, does the build count as shown. Requests
    // that load nothing pass no build and leave the version alone.
    if (bau) {
        fenster.Geladen = bau;
        fenster.Fassung = fassung;
    }
    std::vector<std::u16string> hinweise = kopf.Hinweise;
    // What is wrong with the project goes before the host's own hints.
    if (fenster.Geladen && !fenster.Geladen->Hinweis.empty())
        hinweise.insert(hinweise.begin(), fenster.Geladen->Hinweis);
    fenster.GanzesBild = false;
    fenster.Status = std::move(status);
    fenster.Meldung = std::move(meldung);
    fenster.BildBreite = kopf.BildBreite;
    fenster.BildHoehe = kopf.BildHoehe;
    return {fenster.Uri,     fenster.Fassung, fenster.Status, fenster.Meldung,   std::move(hinweise),
            kopf.BildBreite, kopf.BildHoehe,  kopf.Voll,      std::move(kacheln)};
}

/// A change of the status alone; the editor keeps the picture that it has. Nothing if nothing has changed and
/// nobody waits for an answer.
Vorschauen::OptBild Vorschauen::Zustand(Fenster& fenster, std::u16string status, OptText meldung,
                                        bool mitBild, std::vector<std::u16string> hinweise) {
    // Keeps Leerlauf from sending the same status again and again; a request always gets its
    // answer.
    if (!mitBild && status == fenster.Status && meldung == fenster.Meldung)
        return std::nullopt;
    fenster.Status = std::move(status);
    fenster.Meldung = std::move(meldung);
    VorschauBild bild{fenster.Uri, fenster.Fassung, fenster.Status, fenster.Meldung};
    if (!hinweise.empty())
        bild.Hinweise = std::move(hinweise);
    // The size of the last accepted picture, as no tiles come with this.
    bild.Breite = fenster.BildBreite;
    bild.Hoehe = fenster.BildHoehe;
    return bild;
}

// Life --------------------------------------------------------------------------------------

void Vorschauen::Schliesse(const std::u16string& uri) {
    // Destroys the window along with its build and its hold on the channel.
    fenster_.erase(uri);
    veraltete_.erase(uri);
}

void Vorschauen::MarkiereAlle() {
    for (const auto& [uri, fenster] : fenster_)
        veraltete_.insert(uri);
}

void Vorschauen::Leerlauf(const std::function<void(const VorschauBild&)>& sende, Abbruch abbruch) {
    // Works on a copy, because the loop erases from veraltete_.
    for (const std::u16string& uri : std::set(veraltete_)) {
        abbruch.Pruefe();
        OptBild bild;
        if (const auto fenster = fenster_.find(uri); fenster != fenster_.end())
            bild = Aktualisiere(*fenster->second, false, abbruch);
        // Erased only after the update, so that a window whose update is broken off stays marked
        // for the next time.
        veraltete_.erase(uri);
        if (bild)
            sende(*bild);
    }
}

VorschauBild Vorschauen::Eingabe(const VorschauEingabeParams& p) {
    Fenster& fenster = Offen(p.TextDocument);
    // Input refers to what the user sees, so nothing is built or loaded here first, unlike in Bild
    // and Groesse.
    if (!fenster.Zeigt())
        LehneAb(u"Die Vorschau zeigt gerade nichts.");
    constexpr std::u16string_view arten[] = {u"bewegen", u"druecken", u"loslassen",
                                             u"rad",     u"taste",    u"text"};
    if (std::ranges::find(arten, p.Ereignis) == std::end(arten))
        FalscheAngabe(u"Unbekannte Eingabe.");
    if (!std::isfinite(p.X) || !std::isfinite(p.Y) || !std::isfinite(p.Rad))
        FalscheAngabe(u"Stelle und Rad müssen endliche Zahlen sein.");
    // Bounds what one request can pass on to the host.
    if (p.Text.size() > 4096 || p.Key.size() > 4096)
        FalscheAngabe(u"Text oder Taste ist zu lang.");
    // The answer carries the picture after the input; status and message stay.
    return Antwort(fenster,
                   fenster.Kanal->Frage({.Art = u"eingabe",
                                         .X = p.X,
                                         .Y = p.Y,
                                         .Ereignis = p.Ereignis,
                                         .Taste = p.Taste,
                                         .Rad = p.Rad,
                                         .Text = p.Text,
                                         .Key = p.Key,
                                         .Mod = p.Mod}),
                   fenster.Status, fenster.Meldung);
}

} // namespace Tervan::UI::Larix::Sprachserver
