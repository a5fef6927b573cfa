#pragma once

#include "ui/core/dienste/Datei.h"
#include "ui/core/dienste/Druckauftrag.h"
#include "ui/core/dienste/NativesMenue.h"
#include "ui/core/dienste/Systemansichten.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/core/dienste/TrayIcon.h"
#include "ui/core/eingabe/DragDrop.h"

namespace Tervan::UI::Hosts {

/// A job that was printed without a printer.
struct HeadlessDruck {
    Ref<Dienste::Druckauftrag> Auftrag;
    std::string Pdf; // the file
};

/// What a window without a screen does for its user. It notes what was asked, and
/// gives the answers that a test has laid ready:
///
///     fenster->Dateiantwort = {Neu<Dienste::Pfaddatei>(u"/tmp/notiz.txt")};
///     fenster->Klicke(oeffnen);
///     EXPECT_EQ(fenster->Dateifragen.at(0).Titel, u"Datei öffnen");
class HeadlessDienste : public Dienste::IZwischenablage,
                        public Dienste::IDateiauswahl,
                        public Dienste::IPipette,
                        public Dienste::IDruckdienst,
                        public Dienste::IMenueleiste,
                        public Dienste::IHostSystemansichten,
                        public Eingabe::IHostZiehen {
public:
    // What there is
    bool HatZiehen = true, HatPipette = true, HatSystemansichten = true, HatMenueleiste = false;

    // Text of other programs, or for them
    std::optional<std::u16string> Ablagetext;

    // Files and folders; nobody chooses any unless a test says so
    std::vector<Ref<Dienste::Datei>> Dateiantwort;
    std::vector<Ref<Dienste::Ordner>> Ordnerantwort;
    std::vector<Dienste::DateiOeffnenOptionen> Dateifragen;
    std::vector<Dienste::OrdnerOptionen> Ordnerfragen;

    // Colours from the screen
    using Farbwahl = std::optional<Media::Color>;
    Farbwahl Pipettenfarbe;
    std::function<Aufgabe<Farbwahl>(CancellationToken)> Pipettenantwort; // in place of the colour, for later
    int Pipettenfragen = 0;

    // What was printed: every job, unless a test refuses it
    std::vector<HeadlessDruck> Drucke;
    std::function<bool(const Dienste::Druckauftrag&)> Druckentscheidung;

    // Drags that have left the window; a test ends them
    struct Zug {
        Ref<Eingabe::DataObject> Daten;
        Eingabe::DragDropEffects Erlaubt;
        Aufgabenquelle<Eingabe::DragDropEffects> Ende;
    };
    std::vector<Zug> Zuege;
    bool ZiehenScheitert = false;

    // The menu in the system's bar
    Dienste::INativesMenue* Menue = nullptr;

    std::vector<Ref<Dienste::Systemansicht>> Ansichten;

    // The services --------------------------------------------------------------------------

    std::optional<std::u16string> LeseText() override;
    bool SchreibeText(std::u16string_view text) override;
    Aufgabe<std::vector<Ref<Dienste::Datei>>> OeffneAsync(Dienste::DateiOeffnenOptionen optionen,
                                                          CancellationToken abbruch) override;
    Aufgabe<std::vector<Ref<Dienste::Ordner>>> WaehleOrdnerAsync(Dienste::OrdnerOptionen optionen,
                                                                 CancellationToken abbruch) override;
    bool KannWaehlen() const override { return HatPipette && !geschlossen_; }
    Aufgabe<Farbwahl> WaehleAsync(CancellationToken abbruch) override;
    Aufgabe<bool> DruckeAsync(Ref<Dienste::Druckauftrag> auftrag, CancellationToken abbruch) override;
    bool ZeigtMenue() const override { return HatMenueleiste; }
    void SetzeMenue(Dienste::INativesMenue* menue) override { Menue = menue; }
    Ref<Dienste::Systemansicht> Erzeuge(Dienste::Systemansichtsart art) override;
    bool KannHinausziehen() const override { return HatZiehen && !geschlossen_; }
    Aufgabe<Eingabe::DragDropEffects> ZieheHinausAsync(Ref<Eingabe::DataObject> daten,
                                                       Eingabe::DragDropEffects erlaubt) override;

protected:
    ~HeadlessDienste() = default;
    bool geschlossen_ = false;
};

/// A notification area that nobody sees.
class HeadlessTaskleiste final : public Dienste::ITaskleistendienst {
public:
    std::vector<Ref<Dienste::TrayIcon>> Symbole;

    void Zeige(Dienste::TrayIcon& symbol) override;
    void Entferne(Dienste::TrayIcon& symbol) override;
};

} // namespace Tervan::UI::Hosts
