#pragma once

#include "app/fenster/Anliegen.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/IStudio.h"
#include "ui/core/DispatcherTimer.h"

#include <set>

namespace Tervan::Studio::App {

/// The open files, from opening to the question that comes with closing.
class Dokumente final : public Objekt {
public:
    explicit Dokumente(IStudio& studio) : studio_(studio) {}

    std::vector<Ref<EditorDokument>> Alle() const;
    /// Null when no file is in front.
    Ref<EditorDokument> Aktives() const;
    /// Null when it isn't open.
    Ref<EditorDokument> Finde(std::u16string_view pfad) const;

    /// Null, and the user knows why, when it can't be read.
    Aufgabe<Ref<EditorDokument>> OeffneAsync(std::u16string pfad, bool nebenbei = false);
    Aufgabe<> SpringeAsync(std::u16string uri, Global::Lsp::Range bereich);
    /// What becomes of a text whose file somebody has deleted or moved.
    enum class Fehlende : bool { Anlegen, Auslassen };
    /// Asks first when somebody else has changed the file. False when it isn't saved; the user knows why.
    Aufgabe<bool> SpeichereAsync(Ref<EditorDokument> dokument, Fehlende fehlende = Fehlende::Anlegen);
    /// All that the user has changed, but for files that are gone; stops at the first that isn't saved.
    Aufgabe<bool> SpeichereBearbeiteteAsync();
    /// Reads the files that have only a place yet. What is gone, or can't be read, stays away.
    Aufgabe<> HoleZurueckAsync();
    /// Shows what other programs have written, unless there are changes here, too; then the question comes
    /// with saving. Where nothing is named, anything may have changed.
    void UebernimmFremdes(Ordnerwaechter::Aenderungen aenderungen);
    /// Whether the studio may end; asks about what isn't saved.
    Aufgabe<bool> DuerfenSchliessenAsync();
    /// There is no time to ask: what isn't saved is kept for the next start.
    void Rette();

protected:
    void Aufbau() override;

private:
    using Argumente = IStudio::Argumente;
    Aufgabe<> WaehleAsync(Argumente argumente);
    Aufgabe<std::optional<std::u16string>> FrageAsync(Ref<EditorDokument> dokument, std::u16string text,
                                                      std::vector<std::u16string> knoepfe, Anliegen befehl);
    Aufgabe<> SpeichereAktivesAsync();
    Aufgabe<> SpeichereAlleAsync();
    void SchliesseAktives();
    template <typename T>
    Aufgabe<T> Erwarte(Aufgabe<T> arbeit, std::u16string pfad);
    Aufgabe<Dateitext> LiesAsync(std::u16string pfad);
    Aufgabe<Baudaten::Umfeld> OhneVertrautesAsync(Baudaten::Umfeld umfeld);
    Ref<EditorDokument> Richte(std::u16string_view pfad, const Dateitext& datei);
    void RueckeEin(EditorDokument& dokument) const;
    static Aufgabe<> SiehNachAsync(Schwach<Dokumente> dokumente, Schwach<EditorDokument> dokument);
    void NimmPlatz(EditorDokument& dokument);
    void UnterscheideNamen(std::u16string_view name);
    Aufgabe<> FolgeDateiAsync(Ref<EditorDokument> dokument);
    void BeimSchliessen(EditorDokument& dokument, UI::CancelEventArgs& e);
    Aufgabe<> FrageSpeichernAsync(Ref<EditorDokument> dokument);
    std::vector<Ref<EditorDokument>> Geaenderte() const;
    void ZeigeVermisste() const;
    void Sichere(UI::DispatcherTimer& uhr);
    Aufgabe<> SichereAsync(std::vector<Ref<EditorDokument>> dokumente);
    Aufgabe<> BieteGerettetesAsync();
    struct Nachlass;
    Aufgabe<> StelleWiederHerAsync(std::shared_ptr<Nachlass> nachlass);

    IStudio& studio_;                          // owns this
    std::set<std::u16string> selbstGemeldete_; // files of which the language servers know already
    std::set<const EditorDokument*> gefragte_; // whether they are to be saved all the same
    /// Runs while something that isn't saved isn't in its copy, either.
    const Ref<UI::DispatcherTimer> uhr_ = Neu<UI::DispatcherTimer>(UI::DispatcherPrioritaet::Hintergrund);
    std::optional<Aufgabe<>> sicherung_;
    std::vector<std::shared_ptr<Rettungskopie>> gerettete_; // stay when their files are closed
    bool ungesichert_ = false;                              // the last copy could not be written
    bool endet_ = false;                                    // it is settled what becomes of all texts
};

} // namespace Tervan::Studio::App
