#pragma once

#include "app/fenster/IStudio.h"
#include "app/kern/Bearbeitungen.h"
#include "ui/text/Textprotokoll.h"

namespace Tervan::Studio::App {

/// Renamings in several files. Each is one step for all of them: whoever takes it back in one file, or does
/// it again, takes the others along.
class Umbenennungen final : public Objekt {
    TERVAN_KLASSE(Umbenennungen, Objekt, u"Tervan.Studio.App")

public:
    explicit Umbenennungen(IStudio& studio) : studio_(studio) {}

    /// To be called before anybody changes the files again.
    void Merke(const std::vector<Dateitausch>& dateien);

protected:
    void Aufbau() override;

private:
    using Lauf = UI::Controls::Schrittlauf;
    struct Datei {
        Dateitausch Aenderung;
        Schwach<EditorDokument> Dokument; // in which it was open
        int32_t Schritt = 0;              // there
    };
    using Umbenennung = std::vector<Datei>;
    /// The files that follow a step, and those that would but have another text by now.
    struct Gefolge {
        std::vector<Ref<EditorDokument>> Offene;
        std::vector<const Datei*> Geschlossene;
        std::vector<std::u16string> Andere;
    };

    void Begleite(EditorDokument& dokument);
    bool Uebernimm(EditorDokument& dokument, Lauf lauf);
    Gefolge HoleGefolge(const Umbenennung& umbenennung, Lauf lauf) const;
    Aufgabe<> GeheAsync(Ref<EditorDokument> dokument, std::shared_ptr<const Umbenennung> umbenennung,
                        Lauf lauf);
    Aufgabe<std::optional<bool>> FrageAsync(Gefolge gefolge, bool zurueck) const;
    Aufgabe<> SchreibeAsync(std::shared_ptr<const Umbenennung> umbenennung, std::vector<const Datei*> dateien,
                            bool zurueck) const;

    IStudio& studio_; // owns this
    std::vector<std::shared_ptr<const Umbenennung>> alle_;
    std::weak_ptr<void> laufende_; // step, while it waits for the disk or the user
    bool geht_ = false;            // within the steps themselves
};

} // namespace Tervan::Studio::App
