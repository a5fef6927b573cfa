#pragma once

#include "app/fenster/EditorDokument.h"
#include "app/fenster/IStudio.h"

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
    Ref<EditorDokument> Oeffne(std::u16string_view pfad);
    void Springe(const std::u16string& uri, const Global::Lsp::Range& bereich);
    /// Asks first when somebody else has changed the file. False when it isn't saved; the user knows why.
    Aufgabe<bool> SpeichereAsync(Ref<EditorDokument> dokument);
    /// Shows what other programs have written, unless there are changes here, too; then the question comes
    /// with saving.
    void UebernimmFremdes();
    /// Whether the studio may end; asks about what isn't saved.
    Aufgabe<bool> DuerfenSchliessenAsync();

protected:
    void Aufbau() override;

private:
    using Argumente = IStudio::Argumente;
    Aufgabe<> OeffneAsync(Argumente argumente);
    Aufgabe<> SpeichereAktivesAsync();
    Aufgabe<> SpeichereAlleAsync();
    void SchliesseAktives();
    void Bearbeite(bool (UI::Controls::CodeEditor::*befehl)());
    void BindeSprache(EditorDokument& dokument);
    void BeimSchliessen(EditorDokument& dokument, UI::CancelEventArgs& e);
    Aufgabe<> FrageSpeichernAsync(Ref<EditorDokument> dokument);
    std::vector<Ref<EditorDokument>> Geaenderte() const;

    IStudio& studio_; // owns this
};

} // namespace Tervan::Studio::App
