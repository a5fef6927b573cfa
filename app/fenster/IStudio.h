#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/dateien/Ordnerwaechter.h"
#include "basis/objekte/Ereignis.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Tervan::Global::Lsp {
struct Range;
}
namespace Tervan::UI {
class UIElement;
}
namespace Tervan::UI::Controls {
class DockContent;
class DockManager;
class Window;
} // namespace Tervan::UI::Controls
namespace Tervan::Studio {
class Arbeitsbereich;
class BefehlsRegister;
class BeitragsRegister;
class DiagnosenSammlung;
class Einstellungen;
class ErweiterungsSchalter;
class ErweiterungsVerwaltung;
class HostAnschluss;
class KontextWerte;
class SprachDienste;
class Zustimmungen;
struct MenueEintrag;
} // namespace Tervan::Studio

namespace Tervan::Studio::App {

class Aufgabenwerk;
class EditorDokument;
class Erweiterungsansichten;
class Oberflaeche;
struct StudioOptionen;
class Werkzeugfenster;

/// A command that the studio itself brings. One that its manifest declares needs no more than the id; for the
/// others this is their declaration, and what is empty is left out.
struct Befehlsangabe {
    std::u16string Id;
    std::u16string Titel, Kategorie;
    std::u16string Freigabe; ///< the condition under which it can be run
    std::u16string Taste;    ///< "Strg+Alt+N" or "Strg+K N"
    std::u16string Menue;    ///< "hauptmenue/ansicht", "kontext/editor"
    std::u16string Gruppe;   ///< in that menu: "3_fenster@4"
};

/// The studio, as its tool windows and features see it. It owns them, so they know it by a plain reference.
/// Work that awaits on its own holds `Fenster()` meanwhile; commands are held anyway.
class IStudio {
public:
    virtual ~IStudio() = default;

    // Services -----------------------------------------------------------------------------------

    virtual Arbeitsbereich& Ordner() = 0;
    virtual KontextWerte& Kontext() = 0;
    virtual Einstellungen& Einstellung() const = 0;
    virtual void SpeichereEinstellungen() = 0;
    /// Runs what writes something for which nobody has to wait. Only the last one counts of those that say
    /// the same when they fail.
    virtual void SchreibeNebenher(const std::u16string& fehlertext, std::function<void()> arbeit) = 0;
    virtual BefehlsRegister& Befehle() const = 0;
    virtual BeitragsRegister& Beitraege() const = 0;
    virtual DiagnosenSammlung& Diagnosen() const = 0;
    virtual SprachDienste& Sprachen() const = 0;
    virtual HostAnschluss& Host() const = 0;
    virtual ErweiterungsVerwaltung& Erweiterungen() const = 0;
    virtual Erweiterungsansichten& Ansichten() const = 0;
    virtual Aufgabenwerk& Aufgaben() const = 0;
    virtual ErweiterungsSchalter& Schalter() = 0;
    virtual Zustimmungen& Zustimmung() = 0;
    virtual const StudioOptionen& Optionen() const = 0;
    /// For other threads.
    virtual const std::shared_ptr<Oberflaeche>& Bruecke() const = 0;
    /// Folders that are shown, or of which a file is, are to be watched: then what others change there comes
    /// by itself.
    virtual const std::shared_ptr<Ordnerwaechter>& Waechter() const = 0;

    // Commands -------------------------------------------------------------------------------------

    using Argumente = std::vector<std::u16string>;
    using Befehlshandler = std::function<Aufgabe<>(Argumente)>;
    /// Belongs into Aufbau() of tools and features: what comes later may find its name or key taken.
    virtual void Biete(const Befehlsangabe& befehl, Befehlshandler handler) = 0;
    /// The same with a method, which may await and may take the arguments. Its object lives until it ends.
    template <typename T, typename U, typename R, typename... A>
    void Biete(const Befehlsangabe& befehl, T* objekt, R (U::*methode)(A...));
    void Biete(const Befehlsangabe& befehl, std::function<void()> handler);
    /// Runs a command that nobody waits for.
    virtual void FuehreAus(const std::u16string& befehl) = 0;
    /// Gives an element a menu that is made anew each time it opens.
    virtual void HaengeKontextmenue(UI::UIElement& element,
                                    std::function<std::vector<MenueEintrag>()> eintraege,
                                    std::function<void(const std::u16string& befehl)> lauf) = 0;

    // What is shown --------------------------------------------------------------------------------

    virtual Ref<UI::Controls::Window> Fenster() = 0;
    virtual UI::Controls::DockManager& Andockung() const = 0;
    /// Brings a tool or a document to the front, with the keyboard.
    virtual void Zeige(const Ref<UI::Controls::DockContent>& inhalt) const = 0;
    /// The same, but the keyboard stays where it is. What would cover the place where it is comes only as a
    /// tab, unless `auchHier` says that the user wants it there, too; see Anliegen.
    virtual void ZeigeNebenbei(UI::Controls::DockContent& inhalt, bool auchHier = false) const = 0;
    /// In a low window the tools below give height to the documents, which want so much, unless the user has
    /// given them theirs.
    virtual void GibDokumenten(double hoehe) = 0;
    /// The tool window of that class, or derived from it; it is made when somebody asks first.
    template <typename T>
    T& Werkzeug() {
        return static_cast<T&>(HoleWerkzeug(T::Klasse()));
    }

    /// The main entry of the status bar.
    /// `nurVorn`: holds only until something else is in front.
    virtual void SetzeZustand(std::u16string_view text, bool nurVorn = false) = 0;
    /// A further entry; an empty text removes it.
    virtual void SetzeStatus(const std::u16string& id, std::u16string_view text) = 0;
    /// One line for an output channel.
    virtual void Melde(std::u16string_view kanal, std::u16string_view text) = 0;

    // Files ------------------------------------------------------------------------------------------

    /// Shows the file; the keyboard stays where it is if that is only by the way. Null, and the user knows
    /// why, when it can't be read.
    virtual Aufgabe<Ref<EditorDokument>> OeffneDateiAsync(std::u16string pfad, bool nebenbei = false) = 0;
    virtual void Springe(const std::u16string& uri, const Global::Lsp::Range& bereich) = 0;
    /// Before programs read the files. False, and the user knows why, when one of them can't be saved.
    virtual Aufgabe<bool> SpeichereBearbeiteteAsync() = 0;
    /// Null when it isn't open.
    virtual Ref<EditorDokument> OffenesDokument(std::u16string_view pfad) const = 0;
    /// Null when no file is in front.
    virtual Ref<EditorDokument> AktiverEditor() const = 0;
    virtual std::vector<Ref<EditorDokument>> Editoren() const = 0;
    /// Other programs have been at work: shows what is in the folder and in the open files now. What the user
    /// has changed stays.
    virtual void PruefeFremdeAenderungen() = 0;

    // What happens -----------------------------------------------------------------------------------

    /// The window is there, and so are all tools; extensions are about to start.
    Ereignis<> Begonnen;
    /// A file is open now, but not shown yet; the place for margins, marks and hints.
    Ereignis<EditorDokument&> DokumentGeoeffnet;
    Ereignis<EditorDokument&> DokumentGeschlossen;
    /// Another document or tool has the user's attention.
    Ereignis<> AktivGewechselt;
    /// Files may look different on the disk.
    Ereignis<> DateienGeaendert;
    /// The studio ends. What takes its time goes into the list; it is waited for, but not for ever.
    Ereignis<std::vector<Aufgabe<>>&> Endet;

protected:
    virtual Werkzeugfenster& HoleWerkzeug(const Typ& klasse) = 0;
};

template <typename T, typename U, typename R, typename... A>
void IStudio::Biete(const Befehlsangabe& befehl, T* objekt, R (U::*methode)(A...)) {
    Biete(befehl, [ziel = Schwach<T>(objekt), methode](Argumente argumente) -> Aufgabe<> {
        const Ref<T> halt = ziel.Hole();
        if (!halt)
            co_return;
        auto rufe = [&] {
            if constexpr (sizeof...(A) == 0)
                return (halt.get()->*methode)();
            else
                return (halt.get()->*methode)(std::move(argumente));
        };
        if constexpr (std::is_same_v<R, Aufgabe<>>)
            co_await rufe();
        else
            rufe();
    });
}

inline void IStudio::Biete(const Befehlsangabe& befehl, std::function<void()> handler) {
    Biete(befehl, [handler = std::move(handler)](Argumente) -> Aufgabe<> {
        handler();
        co_return;
    });
}

} // namespace Tervan::Studio::App
