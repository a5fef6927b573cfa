/*
 * Turns a stop of the program into what the user sees. ZeigeHalt awaits the frames and threads of
 * the stop, keeps them in the Debugger's members, starts ErklaereHalt beside it for the status
 * text and ends in ZeigeRahmen, which sets the markers, opens the source and fills the windows.
 * ZeigeThread joins that path with the frames of another thread. The program may go on during a
 * co_await, so the coroutines note the Laufnummer first and ask Gilt afterwards; wahlen_ does the
 * same for choices that overtake each other.
 */
#include "app/fenster/EditorDokument.h"
#include "app/werkzeuge/Debugger.h"
#include "app/werkzeuge/TerminalFenster.h"
#include "app/werkzeuge/VariablenFenster.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Datei.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Ausdruck.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/Nebenbei.h"
#include "ui/editor/Stellenansage.h"

/// What the studio shows while the program stands.
namespace Tervan::Studio::App {

namespace {

// The limit that ZeigeThread passes when it asks for frames, so that a deep recursion doesn't fill
// the call stack window without end.
constexpr int32_t MaxRahmen = 1'000;

std::u16string Grund(const std::u16string& grund) {
    constexpr std::pair<std::u16string_view, std::u16string_view> Gruende[] = {
        {u"step", u"Schritt"},
        {u"breakpoint", u"Haltepunkt"},
        {u"exception", u"Ausnahme"},
        {u"pause", u"Anhalten"},
        {u"entry", u"Einstieg"},
        {u"goto", u"Sprung"},
        {u"function breakpoint", u"Funktionshaltepunkt"},
        {u"data breakpoint", u"Datenhaltepunkt"},
    };
    for (const auto& [name, text] : Gruende)
        if (name == grund)
            return std::u16string(text);
    // A reason that isn't in the table is shown as the adapter sent it, rather than not at all.
    return grund;
}

/// Texts that only the adapter has stand in documents of these names.
std::u16string Quellpfad(const DebugRahmen& rahmen) {
    // Quellreferenz must be set. The number keeps sources of the same name apart: reference 7 with
    // the name x.c becomes "quelle:7/x.c".
    return Verbinde(u"quelle:", *rahmen.Quellreferenz, u"/", rahmen.Quellname.value_or(u"Quelle"));
}

/// Whoever evaluates it once more changes something.
bool AendertWerte(std::u16string_view ausdruck) {
    // Finds "i++", "i = 3", "i += 1" and "i <<= 1", but not "i == 3", "i != 3" or "i <= 3": a
    // single = counts only if no =, !, < or > stands before it and no = after it. That is why the
    // shifts need an alternative of their own.
    static const auto zuweisung =
        Ausdruck::Baue(uR"(\+\+|--|(?:^|[^=!<>])=(?:[^=]|$)|(?:<<|>>)=)", {.Linear = true});
    return zuweisung->Finde(ausdruck).has_value();
}

/// Of all that a compiler writes about an expression.
std::u16string_view Kern(std::u16string_view fehler) {
    // From "error: <expr>:1:1: unknown name" the group takes "unknown name"; the position in angle
    // brackets may be absent.
    static const auto satz = Ausdruck::Baue(uR"(error: (?:<[^>]*>:\d+:\d+: )?([^\n]+))", {.Linear = true});
    const auto treffer = satz->Finde(fehler);
    // Without a match the first line has to do; if there is no line break, find gives npos and
    // substr takes the whole text. The result is a view, so the argument must outlive its use.
    return Trimme(treffer ? *treffer->Gruppe(1) : fehler.substr(0, fehler.find(u'\n')));
}

/// Which of the frames' files are there.
Aufgabe<std::set<std::u16string>> SucheQuellen(std::vector<DebugRahmen> alle) {
    // One lookup for each path, however many frames a recursion has in the same file. All lookups
    // are started before the first is awaited, so they don't wait for one another.
    std::map<std::u16string, Aufgabe<Dateiart>> arten;
    for (const DebugRahmen& rahmen : alle)
        if (rahmen.Datei && !arten.contains(*rahmen.Datei))
            arten.emplace(*rahmen.Datei, ImHintergrundAsync([pfad = *rahmen.Datei] { return ArtVon(pfad); }));
    std::set<std::u16string> vorhandene;
    for (const auto& [pfad, art] : arten) {
        const Dateiart gefundene = co_await art;
        // A directory or a path that leads nowhere doesn't count, so its frames are treated as
        // having no file here.
        if (gefundene == Dateiart::Datei)
            vorhandene.insert(pfad);
    }
    co_return vorhandene;
}

} // namespace

// Answers from quelldateien_ without asking the disk, so that set must be replaced together with
// rahmen_.
bool Debugger::HatDatei(const DebugRahmen& rahmen) const {
    return rahmen.Datei && quelldateien_.contains(*rahmen.Datei);
}

// A file that is there goes before the adapter's text. A frame that names a missing file still has
// a place if it also has a reference.
std::optional<Haltmarken::Ort> Debugger::OrtVon(const DebugRahmen& rahmen) const {
    if (HatDatei(rahmen))
        return Haltmarken::Ort{*rahmen.Datei, rahmen.Zeile};
    if (rahmen.Quellreferenz)
        return Haltmarken::Ort{Quellpfad(rahmen), rahmen.Zeile};
    return std::nullopt;
}

/// Within a library there is nothing to see: the user's own code has called it.
std::optional<DebugRahmen> Debugger::Sehenswerter() const {
    if (rahmen_.empty())
        return std::nullopt;
    // With the frames memcpy (no file here), Lies and main (both with files) this picks Lies. If
    // no frame has a file, the first one is taken, even though it may have no source to show.
    const auto eigener = std::ranges::find_if(rahmen_, [this](const auto& r) { return HatDatei(r); });
    return eigener == rahmen_.end() ? rahmen_[0] : *eigener;
}

Debugger::Haltbild Debugger::HoleHaltbild(const Sitzung& sitzung) const {
    {
        // The lock covers only the comparison and the copy. A new Haltbild is made after it is
        // released, so the debuggers' threads needn't wait for that.
        std::lock_guard halt(post_->Sperre);
        if (post_->Bild && post_->Bild->IstVon(sitzung))
            return *post_->Bild;
    }
    return Haltbild(sitzung);
}

Aufgabe<> Debugger::ZeigeHalt(Selbst ich, Sitzung sitzung) {
    // Not read below: it is held until the coroutine ends, because ich knows the studio only by
    // reference and uses it after the awaits.
    const auto fenster = ich->studio_.Fenster();
    const int32_t laufnummer = sitzung->Laufnummer();
    const Haltbild bild = ich->HoleHaltbild(sitzung);
    auto gefundene = co_await bild.Rahmen;
    ich->threads_ = co_await bild.Threads;
    auto quelldateien = co_await SucheQuellen(gefundene);
    // Frames and files have waited in locals until here, so a late answer can't replace those of a
    // newer stop.
    if (!ich->Gilt(sitzung, laufnummer))
        co_return;
    ich->rahmen_ = std::move(gefundene);
    ich->quelldateien_ = std::move(quelldateien);
    ich->thread_ = sitzung->Thread();
    // Stays true over several steps: either the terminal has the keyboard now, or it had it at the
    // previous stop and nobody has typed since. For this haltzeit_ must still hold the time of the
    // previous stop, so it is set only afterwards.
    ich->ausTerminal_ = ich->studio_.Werkzeug<TerminalFenster>().IstImDebuggten() ||
                        (ich->ausTerminal_ && !Anliegen::Tippt(ich->studio_, ich->haltzeit_));
    ich->haltzeit_ = bild.Zeit;
    // The first frame tells where the program really stands, whichever frame is shown later.
    // OrtVon needs the new quelldateien_, which are in place by now.
    ich->ausfuehrung_ = ich->rahmen_.empty() ? std::nullopt : ich->OrtVon(ich->rahmen_[0]);
    const bool tippt = ich->BenutzerTippt(bild.Zeit);
    // Once for each session. If the user is typing at the first stop, the session isn't
    // remembered, and the next stop tries again to bring the windows to the front.
    if (ich->vorgestellte_ != sitzung.get()) {
        if (!tippt)
            ich->vorgestellte_ = sitzung.get();
        ich->studio_.ZeigeNebenbei(ich->studio_.Werkzeug<LokalFenster>(), !tippt);
        ich->studio_.ZeigeNebenbei(ich->studio_.Werkzeug<AufruflisteFenster>(), !tippt);
    }
    // Not awaited, since it may have to ask the adapter and the source shouldn't wait for that. It
    // reads ausfuehrung_ and rahmen_, so it must not start before they are set.
    Nebenbei(ErklaereHalt(ich, sitzung));
    co_await ZeigeRahmen(ich, ich->Sehenswerter(), tippt);
}

Aufgabe<> Debugger::ErklaereHalt(Selbst ich, Sitzung sitzung) {
    const auto fenster = ich->studio_.Fenster();
    const int32_t laufnummer = sitzung->Laufnummer();
    const auto halt = sitzung->Halt();
    if (!halt) {
        ich->studio_.SetzeZustand(u"Angehalten");
        co_return;
    }
    std::u16string text = halt->Text.value_or(u"");
    if (text.empty() && halt->Grund == u"exception")
        text = (co_await sitzung->AusnahmeAsync()).value_or(u"");
    if (halt->Grund == u"breakpoint") {
        // A condition that can't be evaluated matters more than the adapter's own text and
        // replaces it.
        const std::u16string fehler = co_await PruefeBedingung(ich, sitzung);
        text = fehler.empty() ? text : fehler;
    }
    if (ich->Gilt(sitzung, laufnummer))
        ich->studio_.SetzeZustand(
            Verbinde(u"Angehalten (", Grund(halt->Grund), u")", text.empty() ? u"" : u": ", text));
}

/// Debuggers stop where they can't evaluate a condition, and don't say so. Why it can't be, or nothing.
Aufgabe<std::u16string> Debugger::PruefeBedingung(Selbst ich, Sitzung sitzung) {
    // Copied before the await, as a new stop may change the members meanwhile. Without a place the
    // list of breakpoints stays empty, so the search below never reads ort.
    const auto ort = ich->ausfuehrung_;
    const auto rahmen = ich->rahmen_.empty() ? std::nullopt : std::optional(ich->rahmen_[0].Id);
    const auto punkte = ort ? ich->punkte_->InDatei(ort->Datei) : std::vector<Haltepunkt>();
    const auto punkt = std::ranges::find_if(punkte, [&](const Haltepunkt& p) {
        return p.Zeile == ort->Zeile && p.Aktiv && p.Bedingung && !ich->punkte_->IstFremd(p);
    });
    // Nothing is evaluated for a foreign breakpoint, which the search has passed over, nor for a
    // condition such as "i = 3", which would assign a second time.
    if (punkt == punkte.end() || AendertWerte(*punkt->Bedingung))
        co_return std::u16string();
    const std::u16string bedingung = *punkt->Bedingung;
    const DebugAuswertung antwort = co_await sitzung->AuswertenAsync(bedingung, rahmen, u"watch");
    // A value means that the condition works and the stop is an ordinary one.
    if (antwort.Wert || !antwort.Fehler)
        co_return std::u16string();
    co_return Verbinde(u"Die Bedingung „", bedingung, u"“ lässt sich nicht auswerten: ",
                       Kern(*antwort.Fehler));
}

Aufgabe<> Debugger::ZeigeThread(Selbst ich, int32_t thread) {
    const auto fenster = ich->studio_.Fenster();
    const Sitzung sitzung = ich->dienst_->Aktive();
    if (!sitzung || !sitzung->IstAngehalten())
        co_return;
    // Of two quick choices the later has the higher number, so the answer to the earlier is
    // dropped even if it arrives last.
    const int32_t laufnummer = sitzung->Laufnummer(), wahl = ++ich->wahlen_;
    auto rahmen = co_await sitzung->RahmenAsync(thread, 0, MaxRahmen);
    auto quelldateien = co_await SucheQuellen(rahmen);
    if (!ich->Gilt(sitzung, laufnummer) || wahl != ich->wahlen_)
        co_return;
    ich->rahmen_ = std::move(rahmen);
    ich->quelldateien_ = std::move(quelldateien);
    ich->thread_ = thread;
    // ausfuehrung_ is left alone: the other thread's place is marked beside the one where the
    // program stopped.
    co_await ZeigeRahmen(ich, ich->Sehenswerter());
}

Aufgabe<> Debugger::ZeigeRahmen(Selbst ich, std::optional<DebugRahmen> rahmen, bool nebenbei) {
    const auto fenster = ich->studio_.Fenster();
    const Sitzung sitzung = ich->dienst_->Aktive();
    if (!sitzung || !sitzung->IstAngehalten())
        co_return;
    const int32_t laufnummer = sitzung->Laufnummer(), wahl = ++ich->wahlen_;
    // Set before the await, so that Haltestelle names the new frame while its source is still
    // being opened.
    ich->gewaehlter_ = rahmen;
    const auto ort = rahmen ? ich->OrtVon(*rahmen) : std::nullopt;
    // If the chosen frame is where the program stands, one marker is enough and the second is left
    // out.
    ich->marken_->Setze(ich->ausfuehrung_, ort == ich->ausfuehrung_ ? std::nullopt : ort);
    if (ort) {
        const auto dokument = co_await Oeffne(ich, *rahmen, nebenbei);
        if (!ich->Gilt(sitzung, laufnummer) || wahl != ich->wahlen_)
            co_return;
        // Somebody typing in this very document keeps the caret; otherwise the next letters would
        // land at the stop.
        const bool schreibtDort = nebenbei && ich->studio_.Andockung().ActiveContent() == dokument.get();
        if (dokument && !schreibtDort) {
            auto& editor = dokument->Editor();
            const int32_t anfang = editor.Document().Index({rahmen->Zeile, 0});
            editor.RevealLine(editor.Document().ZeileVon(anfang));
            editor.Waehle(anfang, anfang, true);
            UI::Controls::SageStelleAn(editor);
        }
    }
    // Also reached when the frame has no place or its text couldn't be had: the call stack and the
    // values are shown all the same.
    ich->studio_.Werkzeug<AufruflisteFenster>().Setze(ich->threads_, ich->thread_, ich->rahmen_,
                                                      rahmen ? &*rahmen : nullptr);
    ich->ZeigeWerte();
}

Aufgabe<Ref<EditorDokument>> Debugger::Oeffne(Selbst ich, DebugRahmen rahmen, bool nebenbei) {
    IStudio& studio = ich->studio_;
    if (ich->HatDatei(rahmen))
        co_return co_await studio.OeffneDateiAsync(*rahmen.Datei, nebenbei);
    const std::u16string pfad = Quellpfad(rahmen);
    auto dokument = Ref(Als<EditorDokument>(studio.Andockung().Find(EditorDokument::IdVon(pfad))));
    if (!dokument) {
        // Not null: ZeigeRahmen has just checked it, and nothing was awaited since.
        const Sitzung sitzung = ich->dienst_->Aktive();
        const int32_t laufnummer = sitzung->Laufnummer();
        const auto text = co_await sitzung->QuelleAsync(*rahmen.Quellreferenz);
        if (!text || !ich->Gilt(sitzung, laufnummer))
            co_return nullptr;
        dokument = Neu<EditorDokument>(pfad);
        dokument->Zeige({.Text = *text});
        dokument->Sperre({});
        ich->quellen_.push_back(dokument);
    }
    if (nebenbei)
        studio.ZeigeNebenbei(*dokument);
    else
        studio.Zeige(dokument);
    // ZeigeRahmen set the markers before this document existed, so they have to be brought into it
    // now.
    ich->marken_->Aktualisiere();
    co_return dokument;
}

bool Debugger::BenutzerTippt(int64_t zeit) const {
    constexpr int64_t Weile = 1000;
    // The later bound counts. With a stop at 5'200 and befehlszeit_ at 5'000, only typing since
    // 5'000 matters, not since 4'200; with befehlszeit_ at 1'000 it is 4'200.
    return Anliegen::Tippt(studio_, std::max(zeit - Weile, befehlszeit_));
}

void Debugger::ZeigeWerte() {
    // Both windows get the same stop. While the program runs it is empty, which takes the old
    // session from them.
    const auto ziel = Haltestelle();
    studio_.Werkzeug<LokalFenster>().Zeige(ziel.Sitzung, ziel.Rahmen);
    studio_.Werkzeug<UeberwachenFenster>().Zeige(ziel.Sitzung, ziel.Rahmen);
}

Haltmarken::Haltestelle Debugger::Haltestelle() const {
    const Sitzung sitzung = dienst_->Aktive();
    if (!sitzung || !sitzung->IstAngehalten())
        return {};
    return {sitzung, gewaehlter_ ? std::optional(gewaehlter_->Id) : std::nullopt};
}

} // namespace Tervan::Studio::App
