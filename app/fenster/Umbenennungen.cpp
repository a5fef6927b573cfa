/*
 * Makes undo and redo of a renaming reach all its files. Merke records each file's change and the
 * editor step that made it; Begleite listens for step requests in opened documents, and Uebernimm
 * claims those that match a record. GeheAsync then sorts the files with HoleGefolge, checks the
 * closed ones on disk, asks the user if needed, steps the open editors and has SchreibeAsync write
 * the rest.
 */
#include "app/fenster/Umbenennungen.h"

#include "app/fenster/Dialoge.h"
#include "app/fenster/EditorDokument.h"
#include "app/kern/SprachDienste.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Meldung.h"
#include "basis/fehler/Solange.h"
#include "ui/core/Nebenbei.h"

namespace Tervan::Studio::App {

using Stand = Dateitausch::Stand;

void Umbenennungen::Aufbau() { studio_.DokumentGeoeffnet += {this, &Umbenennungen::Begleite}; }

void Umbenennungen::Begleite(EditorDokument& dokument) {
    // Weak references, because the handler sits in the document's own editor: a strong one would
    // keep the document alive through itself.
    dokument.Editor().StepRequested +=
        [ich = Schwach(this), d = Schwach(&dokument)](Lauf lauf, bool& uebernommen) {
            const Ref<Umbenennungen> umbenennungen = ich.Hole();
            if (const Ref<EditorDokument> offenes = d.Hole(); umbenennungen && offenes)
                uebernommen = umbenennungen->Uebernimm(*offenes, lauf);
        };
}

static const UI::Controls::TextPuffer& Puffer(const EditorDokument& dokument) {
    return dokument.Editor().Document().Puffer();
}

void Umbenennungen::Merke(const std::vector<Dateitausch>& dateien) {
    constexpr size_t hoechstens = 128 << 20; // bytes in all files
    // The editor's own undo is enough for a single file.
    if (dateien.size() < 2)
        return;
    Umbenennung neue;
    for (const Dateitausch& datei : dateien) {
        neue.push_back({datei});
        for (const auto& editor : studio_.Editoren())
            if (datei.ImEditor && editor->EchterPfad() == datei.Pfad) {
                neue.back().Dokument = Schwach(editor.get());
                // Right after the renaming, the next step back is the renaming itself. After any
                // further edit this would record the wrong step.
                neue.back().Schritt = Puffer(*editor).NaechsterSchritt(Lauf::Zurueck);
            }
    }
    alle_.push_back(std::make_shared<const Umbenennung>(std::move(neue)));
    // A record is reached through a document that took part. Once all of those are gone it is
    // dropped, and so is a new one that had no open document.
    std::erase_if(alle_, [](const auto& alte) { // nobody comes by there any more
        return std::ranges::none_of(*alte,
                                    [](const Datei& datei) { return datei.Dokument.Blick() != nullptr; });
    });
    size_t bytes = 0;
    // Adds up from the newest, so that the oldest go first. If the sum passes the limit at index 1
    // of four, records 0 and 1 are erased and 2 and 3 stay. A newest record that is too big by
    // itself goes as well.
    for (size_t i = alle_.size(); i-- > 0;) {
        for (const Datei& datei : *alle_[i])
            bytes += datei.Aenderung.Alt.size() + datei.Aenderung.Neu.size();
        if (bytes > hoechstens) {
            alle_.erase(alle_.begin(), alle_.begin() + std::ptrdiff_t(i) + 1);
            break;
        }
    }
}

bool Umbenennungen::Uebernimm(EditorDokument& dokument, Lauf lauf) {
    // Steps that GeheAsync makes itself must get through to the editor; claimed here, they would
    // not be carried out.
    if (geht_)
        return false;
    const int32_t schritt = Puffer(dokument).NaechsterSchritt(lauf);
    for (const auto& umbenennung : alle_)
        if (std::ranges::any_of(*umbenennung, [&](const Datei& datei) {
                return datei.Schritt == schritt && datei.Dokument == &dokument;
            })) {
            // While an earlier step still waits for the disk or the user, a repeated key press is
            // claimed but starts nothing, so no second question appears.
            if (laufende_.expired())
                Nebenbei(GeheAsync(Ref(&dokument), umbenennung, lauf));
            return true;
        }
    return false;
}

// Sorts the files for one step. A file may land in no list: one whose document already stands
// where the step leads needs nothing.
Umbenennungen::Gefolge Umbenennungen::HoleGefolge(const Umbenennung& umbenennung, Lauf lauf) const {
    Gefolge gefolge;
    for (const Datei& datei : umbenennung) {
        Ref<EditorDokument> offenes;
        for (const auto& editor : studio_.Editoren())
            if (editor->EchterPfad() == datei.Aenderung.Pfad)
                offenes = editor;
        // What was opened later knows nothing of the step, and follows its file.
        const bool kennt = offenes && datei.Dokument == offenes.get();
        // A document that took part follows if the renaming is its next step and it can be
        // written. If later typing lies on top, undo finds the renaming still done there and puts
        // the file under Andere. One opened later counts as Andere with unsaved changes, otherwise
        // as closed.
        if (kennt && !offenes->NurLesend() && Puffer(*offenes).NaechsterSchritt(lauf) == datei.Schritt)
            gefolge.Offene.push_back(offenes);
        else if (kennt ? Puffer(*offenes).IstGetan(datei.Schritt) == (lauf == Lauf::Zurueck)
                       : offenes && offenes->Geaendert())
            gefolge.Andere.emplace_back(Pfad::Name(datei.Aenderung.Pfad));
        else if (!kennt)
            gefolge.Geschlossene.push_back(&datei);
    }
    return gefolge;
}

Aufgabe<> Umbenennungen::GeheAsync(Ref<EditorDokument> dokument,
                                   std::shared_ptr<const Umbenennung> umbenennung, Lauf lauf) {
    const Ref ich(this);
    const auto fenster = studio_.Fenster();
    // This local pointer is the sole owner, so the mark in laufende_ expires on every way out,
    // exceptions included.
    const std::shared_ptr<void> laufende = std::make_shared<bool>();
    laufende_ = laufende;
    const bool zurueck = lauf == Lauf::Zurueck;
    const int32_t schritt = Puffer(*dokument).NaechsterSchritt(lauf);
    Gefolge gefolge = HoleGefolge(*umbenennung, lauf);
    if (!gefolge.Geschlossene.empty()) {
        // The pointers in dateien lead into the record. Capturing it keeps them valid in the
        // background, even if Merke drops it from the list meanwhile.
        const auto lies = [umbenennung, dateien = gefolge.Geschlossene] {
            std::vector<Stand> staende;
            for (const Datei* datei : dateien)
                staende.push_back(datei->Aenderung.Jetzt());
            return staende;
        };
        const std::vector<Stand> staende = co_await ImHintergrundAsync(lies);
        // Refills the list with files that need writing: undo wants the new text on disk, redo the
        // old one. A file that already has the wanted text drops out, and one with neither text
        // goes to Andere.
        const auto dateien = std::exchange(gefolge.Geschlossene, {});
        for (size_t i = 0; i < dateien.size(); i++)
            if (staende[i] == Stand::Anders)
                gefolge.Andere.emplace_back(Pfad::Name(dateien[i]->Aenderung.Pfad));
            else if (staende[i] == (zurueck ? Stand::Neu : Stand::Alt))
                gefolge.Geschlossene.push_back(dateien[i]);
    }
    bool ueberall = true;
    if (!gefolge.Geschlossene.empty() || !gefolge.Andere.empty()) {
        const auto antwort = co_await FrageAsync(gefolge, zurueck);
        // No answer cancels the step in this file too; an answer of false confines it to this
        // file.
        if (!antwort)
            co_return;
        ueberall = *antwort;
    }
    if (Puffer(*dokument).NaechsterSchritt(lauf) != schritt)
        co_return; // the user has gone on
    Solange(geht_, [&] {
        // Collected again, because editors may have been closed or edited during the waits above.
        for (const auto& offenes : HoleGefolge(*umbenennung, lauf).Offene)
            if (ueberall || offenes == dokument)
                zurueck ? offenes->Editor().Undo() : offenes->Editor().Redo();
    });
    if (ueberall)
        co_await SchreibeAsync(umbenennung, gefolge.Geschlossene, zurueck);
}

/// Whether the others are to follow; nothing if the user has thought better of it.
Aufgabe<std::optional<bool>> Umbenennungen::FrageAsync(Gefolge gefolge, bool zurueck) const {
    const size_t anzahl = gefolge.Geschlossene.size();
    std::u16string text;
    // After an undo that skips them, these files still have the new name; after a redo, the old
    // one.
    if (!gefolge.Andere.empty())
        text = Verbinde(u"Diese Dateien wurden seit dem Umbenennen geändert und behalten den ",
                        zurueck ? u"neuen" : u"alten", u" Namen:", Dialoge::Zeilen(gefolge.Andere), u"\n");
    if (anzahl > 0)
        text += Verbinde(u"Das Umbenennen hat auch ", anzahl, anzahl == 1 ? u" Datei" : u" Dateien",
                         u" geändert, die nicht geöffnet sind. Auch dort ",
                         zurueck ? u"zurücknehmen?" : u"wieder umbenennen?");
    else
        text += zurueck ? u"Trotzdem zurücknehmen?" : u"Trotzdem wieder umbenennen?";
    const std::vector<std::u16string> knoepfe{Verbinde(gefolge.Andere.empty() ? u"Überall " : u"Trotzdem ",
                                                       zurueck ? u"zurücknehmen" : u"umbenennen"),
                                              u"Nur in dieser Datei"};
    const auto antwort = co_await Dialoge::MeldungAsync(studio_.Fenster(), MeldungsArt::Warnung, text,
                                                        knoepfe, Dialoge::Anlass::Gefragt);
    if (!antwort)
        co_return std::nullopt;
    // The answer is the text of the chosen button, so it is compared with the first one as worded
    // above.
    co_return antwort == knoepfe[0];
}

/// Into files that aren't open.
Aufgabe<> Umbenennungen::SchreibeAsync(std::shared_ptr<const Umbenennung> umbenennung,
                                       std::vector<const Datei*> dateien, bool zurueck) const {
    // Holds the record for the same reason as the reading does: the file pointers lead into it.
    const auto schreibe = [umbenennung, dateien, zurueck] {
        std::vector<std::u16string> fehler;
        // The try stands inside the loop, so one file that fails doesn't keep the rest from being
        // written.
        for (const Datei* datei : dateien)
            try {
                datei->Aenderung.Schreibe(zurueck ? Stand::Alt : Stand::Neu);
            } catch (const Ausnahme& e) {
                fehler.push_back(Verbinde(Pfad::Name(datei->Aenderung.Pfad), u": ", e.Nachricht()));
            }
        return fehler;
    };
    std::vector<std::u16string> fehler;
    // With no closed files the trip to the background is saved, but the status is still set below.
    if (!dateien.empty())
        fehler = co_await ImHintergrundAsync(schreibe);
    std::vector<std::u16string> geschriebene;
    for (const Datei* datei : dateien)
        geschriebene.push_back(datei->Aenderung.Pfad);
    studio_.Sprachen().MerkeGeschriebene(geschriebene);
    studio_.SetzeZustand(zurueck ? u"Umbenennen zurückgenommen" : u"Wieder umbenannt");
    if (!fehler.empty())
        co_await Dialoge::MeldungAsync(studio_.Fenster(), MeldungsArt::Fehler,
                                       Verbinde(u"Diese Dateien liessen sich nicht ändern und behalten den ",
                                                zurueck ? u"neuen" : u"alten", u" Namen:",
                                                Dialoge::Zeilen(fehler)));
}

} // namespace Tervan::Studio::App
