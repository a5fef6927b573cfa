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
    /// The file remembers them. It is read elsewhere, and who asks early waits for it.
    explicit Zustimmungen(std::u16string datei);

    /// For the project to which a file belongs, or for a folder itself; never where none is open. No project
    /// is looked for above `grenze`, the open folder. The disk is read elsewhere; this object has to live
    /// until the answer comes.
    Aufgabe<bool> GiltAsync(std::u16string pfad, std::u16string grenze);
    /// For a folder, or one that it lies in; by its real path.
    Aufgabe<bool> GiltDarueberAsync(std::u16string ordner);
    /// The folder that counts for a file because it belongs to no project; else empty.
    Aufgabe<std::u16string> OrdnerFuerAsync(std::u16string datei, std::u16string grenze);
    /// It counts at once; an IOException says that it can't be remembered.
    Aufgabe<> StimmeZuAsync(std::u16string pfad, std::u16string grenze);
    /// All that concerns a folder or lies in it, and what counts for the project of `datei`, if there is one.
    /// False when the user has agreed to nothing there.
    Aufgabe<bool> NimmZurueckAsync(std::u16string ordner, std::u16string datei);
    /// What the user has typed in a folder for debuggers to evaluate. The folder's own files may say the
    /// same, and more.
    Aufgabe<std::vector<std::u16string>> AusdrueckeAsync(std::u16string ordner);
    /// It counts at once. Writes it; to be called where one can wait for a disk.
    std::function<void()> MerkeAusdruck(std::u16string_view ordner, const std::u16string& ausdruck);
    /// Whether the user has opened a terminal in this folder before.
    Aufgabe<bool> KenntTerminalAsync(std::u16string ordner);
    /// Writes that; to be called where one can wait for a disk.
    std::function<void()> MerkeTerminal(std::u16string ordner) const;
    /// The user may have said something else in another studio.
    Aufgabe<> LiesNeuAsync();
    Ereignis<> Geaendert;

private:
    Aufgabe<> SpeichereAsync() const;

    const Aufgabe<std::shared_ptr<Einstellungsdatei>> datei_;
};

} // namespace Tervan::Studio
