#pragma once

#include "basis/json/Json.h"
#include "basis/objekte/Ereignis.h"

#include <map>
#include <mutex>

namespace Tervan::Studio {

/// What a file of this studio says, as long as the studio may have to write it again. A file that can't be
/// read is never overwritten: before something new takes its name, it gets another one.
class Einstellungsdatei {
public:
    /// Reads it; what goes wrong is added to the messages.
    Einstellungsdatei(std::u16string pfad, std::vector<std::u16string>& meldungen);

    const std::u16string& Pfad() const { return pfad_; }
    const Json* Finde(std::u16string_view schluessel) const;
    /// Undefiniert takes it out.
    void Setze(std::u16string_view schluessel, Json wert);
    /// Reads again what people may have changed; a file that can't be read just now changes nothing. Whether
    /// anything says something else.
    bool LiesNeu();
    /// Writes what was set here into the file as it is now, which people may have changed meanwhile. Without
    /// anything set, it does nothing, unless a missing file shall be made.
    void Speichere(bool legeAn = false);

private:
    using Werte = std::map<std::u16string, Json, std::less<>>;
    /// Nothing when there is a file that can't be read.
    std::optional<Werte> Lies(std::vector<std::u16string>& meldungen) const;
    Werte MitGesetzten(Werte werte) const;

    std::u16string pfad_;
    Werte werte_;
    Werte gesetzte_; // since it was written
};

/// The settings: those of the open folder, then those of the user, then what the manifests say. Changes
/// belong to the UI thread, any thread may read.
class Einstellungen final : public Objekt {
public:
    explicit Einstellungen(std::u16string benutzerDatei, std::u16string arbeitsbereichDatei = {});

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
    /// Speichere() writes it.
    void Setze(const std::u16string& schluessel, Json wert, bool imArbeitsbereich = false);
    void SetzeVorgabe(const std::u16string& schluessel, Json wert);

    /// Another folder was opened, or none. The changes of the old one are written.
    void WechsleArbeitsbereich(const std::u16string& datei);
    /// The user may have changed the files.
    void LiesNeu();
    void Speichere();

    /// What could not be read or written, for the user.
    const std::vector<std::u16string>& Meldungen() const { return meldungen_; }

private:
    const Json* Finde(std::u16string_view schluessel, Herkunft& herkunft,
                      bool auchVomArbeitsbereich = true) const;

    mutable std::mutex sperre_;
    std::vector<std::u16string> meldungen_;
    Einstellungsdatei benutzer_;
    std::optional<Einstellungsdatei> arbeitsbereich_;
    std::map<std::u16string, Json, std::less<>> vorgaben_;
};

/// Gives a file that can't be read a free name beside its own, so that a new one can take its place.
void LegeBeiseite(const std::u16string& pfad);

} // namespace Tervan::Studio
