#pragma once

#include "plattform/win32/Win32.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/dienste/Datei.h"
#include "ui/core/dienste/Systemdienste.h"
#include "ui/hosts/IHostMenuefenster.h"
#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/windows/UiaBruecke.h"
#include "ui/hosts/windows/WindowsAblage.h"
#include "ui/hosts/windows/WindowsPipette.h"
#include "ui/hosts/windows/WindowsZeiger.h"
#include "ui/hosts/windows/Zeichenpuffer.h"

#include <bitset>

namespace Tervan::UI::Hosts::Windows {

/// A window of the system, for one window of the framework. The system's window
/// holds this object from its creation to its end. Everything happens on the
/// thread that made it.
class WindowsFenster final : public IHostWindow,
                             public IHostCursor,
                             public IHostLage,
                             public IHostMenuefenster,
                             public IHostBarriere,
                             public IHostTexteingabe,
                             public Dienste::IZwischenablage,
                             public Dienste::IPipette,
                             public Eingabe::IHostZiehen {
    TERVAN_KLASSE(WindowsFenster, IHostWindow, u"Tervan.UI.Hosts.Windows")

public:
    explicit WindowsFenster(FensterOptionen optionen);

    /// The user may want programs to look different now.
    Ereignis<> SystemGeaendert;

    // IHostWindow -----------------------------------------------------------------------
    Size Groesse() const override { return groesse_; }
    double Skalierung() const override { return skalierung_; }
    void Zeige() override;
    void FordereBildAn() override;
    void FordereBildAnIn(int64_t ms) override;
    void ZeigeBereiche(std::span<const PixelRechteck> bereiche, const Ref<PixelFlaeche>& flaeche) override;
    void SetzeTitel(std::u16string_view titel) override;
    void SetzeGroesse(Size groesse) override;
    void SetzeZustand(WindowState zustand) override;
    void SetzeBesitzer(IHostWindow* besitzer) override;
    void SetzeAktivierbar(bool aktivierbar) override;
    void Aktiviere() override;
    void Dispose() override;

    // What it offers besides --------------------------------------------------------------
    void SetzeCursor(Eingabe::Cursor& cursor) override;
    /// Input methods get the keys first while somebody writes who knows of compositions.
    void SetzeTexteingabe(const Eingabe::TexteingabeZustand& zustand) override;
    std::optional<Point> Lage() const override;
    void SetzeLage(Point ort) override;
    Point BedeckeSchirm(Point ort) override;
    void SetzeForm(std::span<const Media::Rect> teile) override;
    void SetzeBarriere(Barrierebaum* baum) override;
    std::optional<std::u16string> LeseText() override;
    bool SchreibeText(std::u16string_view text) override;
    bool KannWaehlen() const override { return hwnd_ && Win32::GetPixel({}) != Win32::CLR_INVALID; }
    Aufgabe<std::optional<Media::Color>> WaehleAsync(CancellationToken abbruch) override;
    bool KannHinausziehen() const override { return hwnd_; }
    Aufgabe<Eingabe::DragDropEffects> ZieheHinausAsync(Ref<Eingabe::DataObject> daten,
                                                       Eingabe::DragDropEffects erlaubt) override;

    /// Something is dragged over the window, to a place on the screen. Answers with what a drop does there.
    Eingabe::DragDropEffects MeldeAblage(Eingabe::EingabeArt art, Ref<Eingabe::DataObject> daten,
                                         Eingabe::ModifierKeys modifikatoren, Win32::POINT ort,
                                         Eingabe::DragDropEffects erlaubt);

    /// Keeps a failure of a window procedure, which must not leave it, for the message loop.
    static void MerkeAusnahme(const std::exception_ptr& ausnahme);
    /// Raises the kept one.
    static void WirfAusstehende();

protected:
    void Aufbau() override;

private:
    static constexpr uint32_t ZieheHinaus = Win32::WM_APP + 0x51; // a message of its own

    // Life
    static void ReserviereKlasse();
    void ZaehleAb();
    static void GibKlasseFrei();
    void PruefeThread() const;
    void Schliesse();

    // Size and state
    void SetzeClientGroesse(Size groesse);
    static int Befehl(WindowState zustand);
    bool IstVollbild() const;
    void BetreteVollbild();
    void VerlasseVollbild(WindowState ziel);
    void Wechsle(WindowState zustand, FensterAenderungsArt art);

    // Messages
    static intptr_t Fensterprozedur(Win32::HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam);
    /// Nothing when the system's own answer holds.
    std::optional<intptr_t> Behandle(uint32_t message, uintptr_t wParam, intptr_t lParam);
    void VerarbeiteGroesse(uintptr_t art, intptr_t lParam);
    void VerarbeiteAufloesung(uint32_t dpi, const Win32::RECT& vorschlag);
    void VerarbeiteSchliessen();
    bool GehoertHierher(intptr_t lParam);
    void VerarbeiteMaus(uint32_t message, uintptr_t wParam, intptr_t lParam, int64_t zeit);
    bool VerarbeiteZeiger(uint32_t message, uint32_t id, int64_t zeit);
    void VerarbeiteRad(uint32_t message, uintptr_t wParam, intptr_t lParam, int64_t zeit);
    void VerarbeiteZeichen(char16_t einheit, int64_t zeit);
    void VerarbeiteKomposition(uint32_t message, uintptr_t wParam, intptr_t lParam, int64_t zeit);
    void VerarbeiteFangverlust(int64_t zeit);
    static Eingabe::ModifierKeys Modifikatoren();
    void FuehreZiehenHinausAus();
    void BeendeZiehen(Eingabe::DragDropEffects wirkung);
    void Melde(FensterAenderungsArt art);

    // Painting
    void BeiWecker(DispatcherTimer&) { FordereBildAn(); }
    void Male(int64_t zeit);
    static void Blitte(Win32::HDC dc, const PixelFlaeche& flaeche, PixelRechteck bereich);

    void SetzeSkalierung(uint32_t dpi);

    const FensterOptionen optionen_;
    const int32_t besitzerfaden_;
    Win32::HWND hwnd_ = nullptr;
    bool klasseFrei_ = false;

    double skalierung_ = 1;
    Size groesse_;
    WindowState gemeldet_ = WindowState::Normal;
    WindowState gewuenscht_ = WindowState::Normal;

    bool bildAngefordert_ = false;
    Ref<DispatcherTimer> wecker_; // for a frame that has time, from the first one on
    Ref<PixelFlaeche> flaeche_;   // the last one shown; serves repaints
    PixelRechteck fehlt_;         // what the display has lost of it, as long as nobody showed it anew

    struct Zug {
        Ref<Eingabe::DataObject> Daten;
        Eingabe::DragDropEffects Erlaubt;
        Aufgabenquelle<Eingabe::DragDropEffects> Ende{};
        std::u16string Zielordner{}; // for files that don't exist yet
    };
    std::optional<Zug> zug_; // out of the window
    WindowsAblage ablage_{*this};

    Ref<WindowsPipette> pipette_; // from its first use on
    Ref<UiaBruecke> barriere_;
    WindowsZeiger zeiger_;
    Zeichenpuffer zeichen_;
    std::bitset<512> tasten_; // that went down while it had the keyboard, by their scan codes
    bool komponiert_ = false;
    bool mausVerfolgt_ = false;
    bool tasteGefangen_ = false;
    Point mausort_;
};

} // namespace Tervan::UI::Hosts::Windows
