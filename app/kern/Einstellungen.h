#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/json/Json.h"
#include "basis/objekte/Ereignis.h"
#include "basis/prozesse/Deskriptor.h"

#include <map>
#include <mutex>

namespace Tervan::Studio {

/// What a file of this studio says, as long as the studio may have to write it again. Any thread may call;
/// who reads or writes the file waits for the disk.
class Einstellungsdatei {
public:
    /// What becomes of a file that can't be read, before the studio writes: its name is taken by a new one,
    /// or whoever has mistyped it mends it first.
    enum class Unlesbares : uint8_t { Beiseite, Bleibt };
    /// In a folder that may come from elsewhere, no link counts.
    explicit Einstellungsdatei(std::u16string pfad, Unlesbares art = Unlesbares::Beiseite,
                               bool mitVerweisen = true);

    const std::u16string& Pfad() const { return pfad_; }
    /// Undefiniert when it says nothing.
    Json Finde(std::u16string_view schluessel) const;
    /// All of which it says something.
    std::vector<std::u16string> Schluessel() const;
    /// Undefiniert takes it out. Others may add to a list and take from it meanwhile: that stays where
    /// `vorher` says what the list was.
    void Setze(std::u16string_view schluessel, Json wert, const Json& vorher = {});
    /// Why the file couldn't be read, for people; empty when it could.
    struct Fehler {
        std::u16string Text;
        size_t Inhalt = 0; ///< tells one attempt from the next
        bool operator==(const Fehler&) const = default;
    };
    Fehler Lesefehler() const;

    /// Reads again what others may have changed; a file that can't be read just now changes nothing. Whether
    /// anything says something else.
    bool LiesNeu();
    /// Writes what was set here into the file as it is now, which others may have changed meanwhile. One with
    /// comments keeps them, and all else that wasn't set. Without anything set, it does nothing, unless a
    /// missing file shall be made.
    void Speichere(bool legeAn = false);

private:
    struct Aenderung {
        Json Wert, Vorher;
        bool operator==(const Aenderung&) const = default;
    };
    using Werte = std::map<std::u16string, Json, std::less<>>;
    using Aenderungen = std::map<std::u16string, Aenderung, std::less<>>;
    /// Nothing when there is a file that can't be read.
    std::optional<Werte> Lies(std::string* text = nullptr);
    static Werte Mit(Werte werte, const Aenderungen& neue);
    /// `vorher` is what stood in the file.
    static std::string Schreibe(const Werte& werte, const Aenderungen& neue, std::string vorher);

    const std::u16string pfad_;
    const Unlesbares art_;
    const bool mitVerweisen_;
    std::mutex schreibt_;       // one after the other, so that the last one stays
    mutable std::mutex sperre_; // guards what follows
    Fehler lesefehler_;
    Werte gelesene_, werte_; // in the file, and with what follows
    Aenderungen gesetzte_;
};

/// The settings: those of the open folder, then those of the user, then what the manifests say. Changes
/// belong to the UI thread, any thread may read.
class Einstellungen final : public Objekt {
public:
    explicit Einstellungen(const std::u16string& benutzerDatei,
                           const std::u16string& arbeitsbereichDatei = {});

    /// The key that changed; an empty one stands for all of them.
    Ereignis<const std::u16string&> Geaendert;

    enum class Herkunft : uint8_t { Vorgabe, Benutzer, Arbeitsbereich };
    /// Whose value counts.
    Herkunft Von(std::u16string_view schluessel) const;
    /// Undefiniert when nobody sets it. What the folder says can be left out.
    Json Roh(std::u16string_view schluessel, bool auchVomArbeitsbereich = true) const;
    /// Nothing when it is no text.
    std::optional<std::u16string> LiesText(std::u16string_view schluessel) const;

    /// For the open folder, if there is one, or else for the user. Undefiniert takes back what was set there.
    /// Of a list to which others may add, `vorher` is what it was. Speicherung() writes it.
    void Setze(const std::u16string& schluessel, Json wert, bool imArbeitsbereich = false,
               const Json& vorher = {});
    void SetzeVorgabe(const std::u16string& schluessel, Json wert);

    using Datei = std::shared_ptr<Einstellungsdatei>; // outlives this while it is being read or written
    /// What a folder says; null for no file.
    struct Ordnerteil {
        Datei Gelesene;
        std::vector<std::u16string> Meldungen;
    };
    /// To be called where one can wait for a disk.
    static Ordnerteil LiesOrdner(const std::u16string& datei);
    /// Another folder was opened, or none. Returns what the old one says: changes may still be to be written.
    Datei WechsleArbeitsbereich(Ordnerteil neue);
    /// The user may have changed the files.
    Aufgabe<> LiesNeuAsync();
    /// Writes what was set; to be called where one can wait for a disk.
    std::function<void()> Speicherung() const;

    /// What could not be read or written, for the user.
    const std::vector<std::u16string>& Meldungen() const { return meldungen_; }
    /// What can't be read now.
    Einstellungsdatei::Fehler Lesefehler() const;

private:
    static Datei Oeffne(const std::u16string& pfad, std::vector<std::u16string>& meldungen,
                        bool mitVerweisen);
    Json Finde(std::u16string_view schluessel, Herkunft& herkunft, bool auchVomArbeitsbereich = true) const;

    std::vector<std::u16string> meldungen_;
    const Datei benutzer_;
    mutable std::mutex sperre_; // guards what follows
    Datei arbeitsbereich_;      // null without a folder
    std::map<std::u16string, Json, std::less<>> vorgaben_;
};

/// Gives a file that can't be read a free name beside its own, so that a new one can take its place.
void LegeBeiseite(const std::u16string& pfad);
/// A list that several change: what is wanted here, with what others have added to it since it was `vorher`,
/// and without what they have taken out.
Json::Liste Vereine(const Json& gewollte, const Json& vorher, const Json& jetzige);
/// Studios take turns at writing what they share. None waits for ever: one may hang at its disk.
Deskriptor WarteAufAndereStudios();

} // namespace Tervan::Studio
