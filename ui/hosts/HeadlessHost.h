#pragma once

#include "ui/hosts/HeadlessDienste.h"
#include "ui/hosts/IHostWindow.h"
#include "ui/hosts/Tastaturplan.h"
#include "ui/hosts/barriere/HeadlessBarriere.h"

namespace Tervan::UI::Hosts {

class HeadlessHost;

/// A window without a screen. Whoever drives it plays the user and the display:
///
///     fenster->Klicke(*feld);
///     fenster->Tippe(u"Grüße");
///     EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n  Eingabefeld = \"Grüße\" Fokussiert [WertSetzen]\n");
///     EXPECT_EQ(fenster->Farbe(5, 5), (Color{255, 255, 255, 255}));
///     fenster->BehalteBild(u"gruss"); // for whoever wants to look
///
/// Probefenster makes one around any element.
class HeadlessFenster final : public IHostWindow,
                              public HeadlessDienste,
                              public HeadlessBarriere,
                              public IHostTexteingabe,
                              public IHostCursor,
                              public IHostLage,
                              public IHostEinzuege,
                              public IHostZurueck {
    TERVAN_KLASSE(HeadlessFenster, IHostWindow, u"Tervan.UI.Hosts")

public:
    HeadlessFenster(HeadlessHost* host, const FensterOptionen& optionen);

    // What a test plays -----------------------------------------------------------------

    /// One frame, if one was asked for. False when there was nothing to draw.
    bool Bild(int64_t zeit = 0);
    /// Frames until the window rests, or `hoechstens` of them, 16 ms apart.
    int Bilder(int hoechstens = 100);

    // The user acts on what he sees: a frame that is due is drawn before each of these.

    void Bewege(Point ort);
    void Druecke(Point ort, Eingabe::ZeigerTasten taste = Eingabe::ZeigerTasten::Links);
    void Lasse(Point ort);
    void Klicke(Point ort, Eingabe::ZeigerTasten taste = Eingabe::ZeigerTasten::Links);
    void Klicke(const UIElement& element, Eingabe::ZeigerTasten taste = Eingabe::ZeigerTasten::Links) {
        Klicke(Mitte(element), taste);
    }
    void Rolle(Point ort, double raster);
    void Taste(Eingabe::Key taste, Eingabe::ModifierKeys modifikatoren = Eingabe::ModifierKeys::None);
    /// One half of Taste. A key that is pressed again without a release repeats itself. Those that type do,
    /// as on an American keyboard.
    void Druecke(Eingabe::Key taste, Eingabe::ModifierKeys modifikatoren = Eingabe::ModifierKeys::None);
    void Lasse(Eingabe::Key taste, Eingabe::ModifierKeys modifikatoren = Eingabe::ModifierKeys::None);
    /// Each letter with its key, as on an American keyboard. Those that it lacks come without, as from an
    /// input method.
    void Tippe(std::u16string_view text);

    void SetzeSkalierung(double skalierung);
    void SetzeEinzuege(const Hosts::Einzuege& einzuege);
    /// The system has changed the window: shown, hidden, minimized, activated …
    void Melde(FensterAenderungsArt art);
    /// Asks whether the window may close, and closes it.
    bool FrageSchliessen();

    /// On: no frame is drawn before the user acts, as when events come in a burst.
    bool Eilig = false;
    /// With what the user points.
    Eingabe::ZeigerArt Zeigerart = Eingabe::ZeigerArt::Maus;
    /// Keys that are held all the while, such as Control for clicks.
    Eingabe::ModifierKeys Gehalten = Eingabe::ModifierKeys::None;
    /// Off: the system doesn't tell where the window stands.
    bool HatLage = true;
    /// What a maximized window and one in full screen fill.
    Size Bildschirm{1920, 1080};
    /// Of the keyboard that the system shows for texts. 0: there are real keys.
    double Tastaturhoehe = 0;

    // What the user sees and hears -------------------------------------------------------

    /// Where the middle of an element stands in the window.
    Point Mitte(const UIElement& element);
    /// That of a pixel.
    Media::Color Farbe(int x, int y);
    /// Every pixel as a character, from "#" for dark to "." for bright, in lines. For small windows.
    std::string Gesehen();
    /// The window as it is read out, as AlsText shows it.
    std::string Vorgelesen();
    /// Writes NAME.png into the folder that the environment variable TERVAN_BILDER names, if it does.
    void BehalteBild(std::u16string_view name);

    // What the window was told -----------------------------------------------------------

    const Ref<PixelFlaeche>& Flaeche() const { return flaeche_; }
    const std::vector<PixelRechteck>& Bereiche() const { return bereiche_; }
    const std::u16string& Titel() const { return titel_; }
    bool ImTaskleiste() const { return imTaskleiste_; }
    IHostWindow* Besitzer() const { return besitzer_.Hole().get(); }
    WindowState Zustand() const { return zustand_; }
    bool IstAktiv() const { return aktiv_; }
    bool IstGeschlossen() const { return geschlossen_; }
    const Eingabe::TexteingabeZustand& Texteingabe() const { return texteingabe_; }
    Eingabe::Cursor* Cursor() const { return cursor_.get(); }
    /// That of the last frame, in milliseconds.
    int64_t Zeit() const { return zeit_; }

    // The window ---------------------------------------------------------------------------

    Size Groesse() const override { return groesse_; }
    double Skalierung() const override { return skalierung_; }
    void FordereBildAn() override { bildOffen_ = !geschlossen_; }
    void ZeigeBereiche(std::span<const PixelRechteck> bereiche, const Ref<PixelFlaeche>& flaeche) override;
    void Zeige() override {
        if (nimmtTastatur_)
            Aktiviere();
    }
    void SetzeTitel(std::u16string_view titel) override { titel_ = titel; }
    void SetzeGroesse(Size groesse) override;
    void SetzeZustand(WindowState zustand) override;
    void SetzeBesitzer(IHostWindow* besitzer) override { besitzer_ = Schwach<IHostWindow>(besitzer); }
    void SetzeAktivierbar(bool aktivierbar) override { aktivierbar_ = aktivierbar; }
    void Aktiviere() override;
    void Dispose() override;

    void SetzeTexteingabe(const Eingabe::TexteingabeZustand& zustand) override;
    void SetzeCursor(Eingabe::Cursor& cursor) override;
    std::optional<Point> Lage() const override { return HatLage ? std::optional(lage_) : std::nullopt; }
    void SetzeLage(Point lage) override;
    Hosts::Einzuege Einzuege() const override { return einzuege_; }
    void ZurueckUnbehandelt() override { FrageSchliessen(); }

private:
    friend class HeadlessHost;
    void Sende(const Eingabe::EingabeEreignis& e);
    const PixelFlaeche& Aktuelle();
    void SendeZeiger(Eingabe::EingabeArt art, Point ort, Eingabe::ZeigerTasten geaendert);

    void Wechsle(WindowState zustand);

    HeadlessHost* host_;
    Size groesse_, normal_; // as it is, and as it was last neither maximized nor in full screen
    double skalierung_ = 1;
    std::u16string titel_;
    const bool imTaskleiste_, nimmtTastatur_;
    Schwach<IHostWindow> besitzer_;
    Point lage_;
    WindowState zustand_ = WindowState::Normal;
    Hosts::Einzuege einzuege_;
    bool aktiv_ = false, aktivierbar_ = true, bildOffen_ = false;
    Ref<PixelFlaeche> flaeche_;
    std::vector<PixelRechteck> bereiche_;
    Eingabe::TexteingabeZustand texteingabe_;
    Plattform::Tastaturplan tastatur_;
    Ref<Eingabe::Cursor> cursor_;
    std::array<Eingabe::ZeigerTasten, 3> tasten_{}; // of each Zeigerart
    Eingabe::Key taste_ = Eingabe::Key::None;       // the one that was last pressed, while it is held
    int64_t zeit_ = 0;
};

/// Runs the framework without a screen: in tests, and where the environment
/// variable TERVAN_UI_HOST is "headless".
class HeadlessHost final : public ITervanHost {
    TERVAN_KLASSE(HeadlessHost, ITervanHost, u"Tervan.UI.Hosts")

public:
    ~HeadlessHost() override;
    Ref<IHostWindow> ErzeugeFenster(const FensterOptionen& optionen) override;
    void Starte(const std::function<void()>& anwendungsStart) override;
    Hosts::SystemDarstellung SystemDarstellung() const override { return Aussehen; }

    /// The open windows in the order in which they were made.
    const std::vector<Ref<HeadlessFenster>>& Fenster() const { return fenster_; }
    Ereignis<HeadlessFenster&> FensterErzeugt;
    Hosts::SystemDarstellung Aussehen{.Akzent = {255, 0, 120, 212}, .Systemschrift = u"Segoe UI"};
    HeadlessTaskleiste Taskleiste;

private:
    friend class HeadlessFenster;
    std::vector<Ref<HeadlessFenster>> fenster_;
};

} // namespace Tervan::UI::Hosts
