#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "basis/json/Json.h"
#include "basis/speicher/Bytes.h"
#include "ui/controls/andocken/DockManager.h"
#include "ui/core/DispatcherTimer.h"

#include <set>

namespace Tervan::Studio {
class Einstellungsdatei;
}

namespace Tervan::Studio::App {

/// The tool windows, and where they and the documents stand in the main window.
class Anordnung final : public Objekt {
public:
    /// Begins to read what Lade() needs.
    explicit Anordnung(IStudio& studio);

    const Ref<UI::Controls::DockManager> Manager = Neu<UI::Controls::DockManager>();

    /// The tool of that class; made now if need be.
    Werkzeugfenster& Hole(const Typ& klasse);
    /// Offers the commands that show them, and makes those that are there from the start.
    void MacheWerkzeuge();
    /// Tools of extensions stand in front of the studio's own.
    void FuegeVorn(const Ref<UI::Controls::DockPane>& fenster, Werkzeugplatz platz);

    /// Everything where it stands at first; open documents stay open.
    void BaueStandard();
    /// As it was when it was saved, if it was; where that can't be used, the standard. The files that were
    /// open with this folder have their places; somebody else reads them.
    void Lade(const std::u16string& ordner);
    /// Another folder is open, or none: its files get places beside those that are open already, which stay
    /// files of the folder before. Whether there are such places.
    Aufgabe<bool> WechsleAsync(std::u16string ordner);
    /// At the end.
    void Speichere();

    /// Brings a content to the front and gives it the keyboard.
    void Zeige(const Ref<UI::Controls::DockContent>& inhalt);
    /// To the front only; where the user is, only if he wants it there.
    void ZeigeNebenbei(UI::Controls::DockContent& inhalt, bool auchHier) const;
    void GibDokumenten(double hoehe);

private:
    struct Eintrag {
        const Werkzeugart* Art; // null for those of extensions
        std::u16string Id;
        Werkzeugplatz Platz;
        Ref<UI::Controls::DockPane> Fenster; // null as long as nobody has asked for it
    };
    /// What the disk says of the last time.
    struct Gelesenes {
        Aufgabe<std::shared_ptr<Einstellungsdatei>> Sitzungen;
        Aufgabe<std::optional<Bytes>> Fenster;
    };
    Gelesenes Lies() const;
    const Ref<UI::Controls::DockPane>& Mache(Eintrag& eintrag);
    void BieteAn(const Werkzeugart& art);
    std::u16string Datei(std::u16string_view name) const;
    std::function<void()> Sitzungssicherung();
    std::vector<Ref<UI::Controls::DockContent>> Plaetze(const Json& sitzung);
    void ZeigeVorderen(const Json& sitzung) const;
    void SichereBald(UI::Controls::DockManager&);
    void Sichere(UI::DispatcherTimer& uhr);
    void LadeFenster(const Aufgabe<std::optional<Bytes>>& gelesenes,
                     const std::vector<Ref<UI::Controls::DockContent>>& dateien);
    std::vector<std::u16string> LadeFenster(std::string_view text,
                                            const std::vector<Ref<UI::Controls::DockContent>>& dateien);
    void Stelle(const Eintrag& eintrag) const;
    void StelleErstmals(const UI::Controls::DockContent& inhalt) const;
    void SichereDokumente() const;
    void Fokussiere();
    void NachLayout();

    IStudio& studio_;                    // owns this
    std::optional<Gelesenes> gelesenes_; // until it is used
    std::vector<Eintrag> werkzeuge_;
    double werkzeughoehe_ = 0;        // below, where it isn't the user's
    size_t vordere_ = 0;              // so many are of extensions
    std::u16string ordner_;           // whose files are open
    bool liest_ = false;              // which those were last time
    std::set<std::u16string> fremde_; // those that are of another one
    const Ref<UI::DispatcherTimer> uhr_ = Neu<UI::DispatcherTimer>(UI::DispatcherPrioritaet::Hintergrund);
};

} // namespace Tervan::Studio::App
