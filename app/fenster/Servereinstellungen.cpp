#include "app/fenster/Baustein.h"
#include "app/fenster/EditorDokument.h"
#include "app/fenster/Oberflaeche.h"
#include "app/fenster/Ordnervertrauen.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/kern/HostAnschluss.h"
#include "app/kern/Zustimmungen.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Anzeigename.h"
#include "ui/core/Nebenbei.h"

#include <set>

namespace Tervan::Studio::App {

/// Answers language servers that ask for settings. What the open folder sets may name programs that they run,
/// so it counts only when the user has agreed.
class Servereinstellungen final : public Objekt {
    TERVAN_KLASSE(Servereinstellungen, Objekt, u"Tervan.Studio.App")

public:
    explicit Servereinstellungen(IStudio& studio) : studio_(studio) {}

protected:
    void Aufbau() override {
        studio_.Ordner().Geaendert += {this, &Servereinstellungen::SiehNeu};
        studio_.Zustimmung().Geaendert += {this, &Servereinstellungen::SiehNeu};
        studio_.Sprachen().EinstellungenAusgelassen +=
            [this, ui = studio_.Bruecke()](const std::u16string& datei) {
                ui->Auf([this, datei](IStudio&) { Nebenbei(PruefeAsync(datei)); });
            };
        SiehNeu();
        studio_.Sprachen().Einstellung = [this, e = Ref(&studio_.Einstellung()), ui = studio_.Bruecke(),
                                          erlaubt = erlaubt_](std::u16string_view schluessel) {
            const bool gilt = *erlaubt;
            if (!gilt && e->Von(schluessel) == Einstellungen::Herkunft::Arbeitsbereich)
                ui->Neuestes(u"servereinstellungen", [this](IStudio& studio) {
                    Nebenbei(PruefeAsync(studio.Ordner().Einstellungsdatei()));
                });
            return e->Roh(schluessel, gilt);
        };
    }

private:
    void SiehNeu() {
        stand_++;
        if (erlaubt_->exchange(false))
            MeldeEinstellungen();
        Nebenbei(SiehNeuAsync());
    }
    void MeldeEinstellungen();
    Aufgabe<> SiehNeuAsync();
    Aufgabe<bool> VertrautAsync(std::u16string ordner) const;
    Aufgabe<> PruefeAsync(std::u16string datei);

    IStudio& studio_;                   // owns this
    std::set<std::u16string> gefragte_; // the folders of which the user has heard
    int64_t stand_ = 0;                 // another one with each change of folder or trust
    const std::shared_ptr<std::atomic<bool>> erlaubt_ = std::make_shared<std::atomic<bool>>(false);
};

static const Baustein<Servereinstellungen> baustein;

/// Some servers start with other settings once the folder is trusted.
Aufgabe<> Servereinstellungen::SiehNeuAsync() {
    const auto fenster = studio_.Fenster();
    const std::u16string ordner = studio_.Ordner().Ordner();
    const bool gilt = co_await VertrautAsync(ordner);
    if (studio_.Ordner().Ordner() == ordner)
        studio_.Host().SetzeVertrauten(gilt ? ordner : u"");
}

/// The disk may be slow, and the user takes his trust back meanwhile.
Aufgabe<bool> Servereinstellungen::VertrautAsync(std::u16string ordner) const {
    for (;;) {
        const int64_t stand = stand_;
        const bool gilt = co_await studio_.Zustimmung().GiltAsync(ordner, ordner);
        if (stand == stand_)
            co_return gilt;
    }
}

/// The user is asked once for each folder. Then servers hear that there are other settings.
Aufgabe<> Servereinstellungen::PruefeAsync(std::u16string datei) {
    const auto fenster = studio_.Fenster();
    const std::u16string ordner = studio_.Ordner().Ordner();
    if (ordner.empty())
        co_return;
    bool gilt = co_await VertrautAsync(ordner);
    if (!gilt && gefragte_.insert(ordner).second) {
        const std::u16string frage =
            Verbinde(datei.starts_with(ordner)
                         ? u"Ein Sprachserver fragt nach Einstellungen, die dieser Ordner mitbringt:\n"
                         : u"Ein Sprachserver liest diese Einstellungen nur zusammen mit denen, die der "
                           u"Ordner mitbringt:\n",
                     Namenszeile(datei), u"\nSie können Programme nennen, die er dann startet.");
        co_await FrageNachVertrauenAsync(studio_, ordner, frage, Dialoge::Anlass::VonSelbst);
        gilt = co_await VertrautAsync(ordner);
    }
    if (!gilt || studio_.Ordner().Ordner() != ordner)
        co_return;
    *erlaubt_ = true;
    MeldeEinstellungen();
}

/// Servers ask for them again.
void Servereinstellungen::MeldeEinstellungen() {
    std::set<LspKunde*> kunden;
    for (const auto& editor : studio_.Editoren())
        if (const auto kunde = editor->Anbindung ? editor->Anbindung->Kunde() : nullptr)
            if (kunden.insert(kunde.get()).second)
                kunde->MeldeEinstellungen();
}

} // namespace Tervan::Studio::App
