#pragma once

#include "app/fenster/Anordnung.h"
#include "app/fenster/SprachAnbindung.h"
#include "app/kern/Bearbeitungen.h"
#include "basis/dateien/Datei.h"

namespace Tervan::Studio::App {

/// An open file. What can't be kept as it is byte by byte, such as a picture or a text in another encoding,
/// is only shown.
class EditorDokument final : public UI::Controls::DockDocument,
                             public IFokussierbar,
                             public IOffenesDokument {
    TERVAN_KLASSE(EditorDokument, DockDocument, u"Tervan.Studio.App")

public:
    static constexpr int64_t HoechsteGroesse = 64 * 1024 * 1024;

    /// Reads the file. Fails with the reason, for people.
    static Ref<EditorDokument> Lies(std::u16string_view pfad);
    static std::u16string IdVon(std::u16string_view vollerPfad) {
        return u"datei:" + std::u16string(vollerPfad);
    }

    explicit EditorDokument(std::u16string vollerPfad) : pfad_(std::move(vollerPfad)) {}

    /// Full.
    const std::u16string& Pfad() const override { return pfad_; }
    UI::Controls::CodeEditor& Editor() const { return *editor_; }
    bool Fokussiere() override { return editor_->Focus(); }

    // For edits of language servers
    std::u16string Text() const override { return editor_->Text(); }
    int64_t Stand() const override { return editor_->Document().Puffer().Version(); }
    bool ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen) override {
        return !NurLesend() && editor_->Document().ErsetzeMehrere(ersetzungen);
    }

    /// There is something to save.
    bool Geaendert() const { return geaendert_; }
    bool NurLesend() const { return editor_->IsReadOnly(); }

    /// After a failure or a crash, the file is whole: the old one or the new one. False for what is only
    /// shown.
    bool Speichere(Schreibschutz schutz = Schreibschutz::Achten);
    /// Somebody else has written the file, or it is gone, since it was read or saved here.
    bool IstFremdGeaendert() const;
    /// Takes over what stands in the file now; it can be taken back.
    void LiesNeu();

    /// Null where no extension knows the language.
    Ref<SprachAnbindung> Anbindung;
    /// The user has said what becomes of the changes.
    bool SchliessenBestaetigt = false;

protected:
    void Aufbau() override;

private:
    struct Dateistand {
        int64_t Zeit = 0, Laenge = -1;
        bool operator==(const Dateistand&) const = default;
    };
    static Dateistand StandVon(std::u16string_view pfad);
    std::u16string LiesText();
    void SetzeGeaendert(bool geaendert);

    const std::u16string pfad_;
    const Ref<UI::Controls::CodeEditor> editor_ = Neu<UI::Controls::CodeEditor>();
    Dateistand stand_;
    bool marke_ = false; // the file begins with a byte-order mark
    bool geaendert_ = false;
};

} // namespace Tervan::Studio::App
