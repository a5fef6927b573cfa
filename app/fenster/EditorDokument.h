#pragma once

#include "app/fenster/Dateitext.h"
#include "app/fenster/Rettungskopie.h"
#include "app/fenster/SprachAnbindung.h"
#include "app/kern/Bearbeitungen.h"
#include "basis/dateien/Datei.h"
#include "ui/controls/andocken/DockContent.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// Somebody has written or deleted the file while it was to be saved.
struct Dateiwechsel : IOException {
    using IOException::IOException;
};

/// An open file. What can't be kept as it is byte by byte, such as a picture or a text in another encoding,
/// is only shown. Whatever has to do with the disk is awaited: no disk holds up the window.
class EditorDokument final : public UI::Controls::DockDocument, public IOffenesDokument {
    TERVAN_KLASSE(EditorDokument, DockDocument, u"Tervan.Studio.App")

public:
    static std::u16string IdVon(std::u16string_view vollerPfad) {
        return u"datei:" + std::u16string(vollerPfad);
    }

    explicit EditorDokument(std::u16string vollerPfad) : pfad_(std::move(vollerPfad)) {}

    /// Full; or a mere name, for a text that is in no file.
    const std::u16string& Pfad() const override { return pfad_; }
    bool HatDatei() const;
    const std::u16string& EchterPfad() const override { return ort_.empty() ? pfad_ : ort_; }
    /// As language servers and compilers name it.
    const std::u16string& Programmpfad() const { return programmort_.empty() ? pfad_ : programmort_; }
    UI::Controls::CodeEditor& Editor() const { return *editor_; }
    bool Fokussiere() override { return editor_->Focus(); }

    // For edits of language servers
    std::u16string Text() const override { return editor_->Text(); }
    std::u16string Sperrgrund() const override;
    int64_t Stand() const override { return editor_->Document().Puffer().Version(); }
    std::optional<int32_t> Version() const override {
        return Anbindung ? std::optional(Anbindung->Version()) : std::nullopt;
    }
    bool ErsetzeMehrere(const std::vector<CodeErsetzung>& ersetzungen) override {
        return !NurLesend() && editor_->Document().ErsetzeMehrere(ersetzungen);
    }

    /// Closing it would lose something: what the user has changed, or the text of a file that is gone.
    bool Geaendert() const { return bearbeitet_ || fehlt_; }
    /// The user has changed something.
    bool Bearbeitet() const { return bearbeitet_; }
    /// The file is gone.
    bool Fehlt() const { return fehlt_; }
    bool NurLesend() const { return editor_->IsReadOnly(); }

    /// Shows what stands in the file. What was there before can be brought back.
    void Zeige(const Dateitext& datei);
    /// The same for a text that the file doesn't hold yet, and what it held when that was written: where it
    /// is another one now, saving has to ask.
    void StelleWiederHer(const Dateitext& datei, std::u16string_view grundlage);
    /// From now on it is only shown. The reason stands above it.
    void Sperre(std::u16string_view grund, bool gesperrt = true);
    /// What the file would hold if it were saved now.
    std::string Inhalt() const override;
    /// What the Tab key does as long as the text doesn't show it.
    void SetzeEinzug(int32_t weite, bool mitLeerzeichen);
    /// Tells it from others of the same name.
    void SetzeZusatz(const std::u16string& zusatz);

    // The file ------------------------------------------------------------------------------

    /// The file as it was read or saved here.
    const Dateistand& Bekannt() const { return stand_; }
    /// Whether somebody has changed it since.
    bool IstFremd(const Dateistand& stand) const { return stand.IstDa() && !stand.HaeltDasselbe(stand_); }
    /// Shows what others have written, unless the user has changed the text. `davor` runs where the disk is
    /// read.
    Aufgabe<> FolgeDateiAsync(std::function<void()> davor = [] {});
    /// The same, whatever the user has changed.
    Aufgabe<> LadeNeuAsync();
    /// After a failure or a crash, the file is whole: the old one or the new one. With `ueber`, only that
    /// state of it is replaced; anything else is a Dateiwechsel.
    Aufgabe<> SpeichereAsync(Schreibschutz schutz = Schreibschutz::Achten,
                             std::optional<Dateistand> ueber = {});
    /// Ends when nothing is being saved any more.
    Aufgabe<> RuheAsync();
    bool Speichert() const { return speicherung_ && !speicherung_->IstFertig(); }

    /// Whether closing loses nothing that isn't in the copy, either.
    bool IstGerettet() const { return !Geaendert() || (Kopie && Kopie->Stand() == Stand()); }
    /// Brings the copy up to date; to be called where one can wait for a disk.
    std::function<void()> Rettung();

    /// Null where no extension knows the language.
    Ref<SprachAnbindung> Anbindung;
    /// Where saving writes to, as far as the user knows: links may lead elsewhere by now.
    std::u16string Schreibort;
    /// The user has said what becomes of the changes.
    bool SchliessenBestaetigt = false;
    /// What outlives a crash, as long as the text isn't saved. Null when there is nothing yet.
    std::shared_ptr<Rettungskopie> Kopie;

protected:
    void Aufbau() override;

private:
    bool Ersetze(const std::u16string& neu);
    void TextGeaendert();
    void FolgeEinzug();
    void SetzeStand(bool bearbeitet, bool fehlt);
    void ZeigeTitel();
    Aufgabe<> SchreibeNach(std::optional<Aufgabe<>> vorige, Schreibschutz schutz,
                           std::optional<Dateistand> ueber);

    const std::u16string pfad_;
    const Ref<UI::Controls::CodeEditor> editor_ = Neu<UI::Controls::CodeEditor>();
    const Ref<UI::Controls::TextBlock> hinweis_ = Neu<UI::Controls::TextBlock>();
    std::u16string ort_, programmort_, zusatz_;
    Dateistand stand_;
    std::optional<Aufgabe<>> speicherung_; // the last one
    bool hatMarke_ = false;
    bool bearbeitet_ = false, fehlt_ = false;
    bool kenntEinzug_ = false;
    bool liest_ = false, nochmals_ = false; // to follow the file
};

} // namespace Tervan::Studio::App
