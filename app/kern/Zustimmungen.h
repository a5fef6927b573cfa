#pragma once

#include "app/kern/Einstellungen.h"
#include "basis/aufgaben/Aufgabe.h"
#include "basis/objekte/Ereignis.h"

namespace Tervan::Studio {

/// What the user has agreed to: the projects whose code may run, or folders by themselves. What somebody puts
/// in the place of such a project is another one. Only the user's own folder says it, never that of a
/// project.
class Zustimmungen {
public:
    /// The file remembers them.
    explicit Zustimmungen(std::u16string datei) : datei_(std::move(datei), meldungen_) {}

    /// For the project to which a file belongs, or for a folder itself. No project is looked for above
    /// `grenze`, the open folder. The disk is read elsewhere; this object has to live until the answer comes.
    Aufgabe<bool> GiltAsync(std::u16string pfad, std::u16string grenze) const;
    /// It counts at once; an IOException says that it can't be remembered.
    Aufgabe<> SetzeAsync(std::u16string pfad, std::u16string grenze, bool zugestimmt);
    Ereignis<> Geaendert;

private:
    std::vector<std::u16string> meldungen_;
    Einstellungsdatei datei_;
};

} // namespace Tervan::Studio
