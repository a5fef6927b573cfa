/*
 * Turns an errno value into an exception with a German text. Text chooses the words and
 * WirfSystemfehler the type, each with its own switch, so a new number may need a case in both.
 */
#include "basis/fehler/Systemfehler.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Anzeigename.h"
#include "basis/zahlen/Zahl.h"

#include <cerrno>

namespace Tervan {

namespace {

std::u16string Text(int nummer) {
    switch (nummer) {
    case ENOENT:
        return u"Nicht gefunden";
    case ENOTDIR:
        return u"Der Ordner wurde nicht gefunden";
    case EACCES:
    case EPERM:
        return u"Der Zugriff wurde verweigert";
    case ENAMETOOLONG:
        return u"Der Pfad ist zu lang";
    case EEXIST:
        return u"Das gibt es schon";
    case EISDIR:
        return u"Das ist ein Ordner";
    case ENOTEMPTY:
        return u"Der Ordner ist nicht leer";
    case ELOOP:
        return u"Die Verweise führen im Kreis";
    case EROFS:
        return u"Der Datenträger ist schreibgeschützt";
    case ENOSPC:
    case EDQUOT:
        return u"Der Datenträger ist voll";
    case EMFILE:
    case ENFILE:
        return u"Zu viele Dateien sind offen";
    case EBUSY:
    case ETXTBSY:
        return u"Die Datei wird gerade benutzt";
    default:
        return u"Das System meldet Fehler " + ZahlText(nummer);
    }
}

} // namespace

// The number comes as a copy, so building the text cannot change it, even if a call on the way
// sets errno. Every branch throws, as [[noreturn]] demands.
void WirfSystemfehler(int nummer, std::u16string_view pfad) {
    std::u16string text = Text(nummer);
    // Without a path the text ends here, as in "Nicht gefunden."
    text += pfad.empty() ? u"." : u": ";
    text += Anzeigename(pfad, pfad.size()); // it may come from elsewhere
    switch (nummer) {
    case ENOENT:
        throw FileNotFoundException(text);
    case ENOTDIR:
        throw DirectoryNotFoundException(text);
    case EACCES:
    case EPERM:
        throw UnauthorizedAccessException(text);
    case ENAMETOOLONG:
        throw PathTooLongException(text);
    case ENOMEM:
        // This exception takes neither the text nor the path.
        throw OutOfMemoryException();
    default:
        // Numbers such as EEXIST and ENOSPC share this type and differ only in their text.
        throw IOException(text);
    }
}

} // namespace Tervan
