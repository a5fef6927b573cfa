#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <utility>

namespace Tervan {

/// Root of all errors that the system raises itself. The message is the German
/// text alone, fit to be shown or spoken; parameter name and cause stand apart.
/// Which object was thrown matters (an error is reported once): pass errors on
/// with `throw;` or std::rethrow_exception, never as a copy.
class Ausnahme : public std::exception {
public:
    explicit Ausnahme(std::u16string nachricht, std::exception_ptr ursache = nullptr);

    const std::u16string& Nachricht() const { return nachricht_; }
    const std::exception_ptr& Ursache() const { return ursache_; }
    /// Simple name of the kind, for example "ArgumentException".
    virtual const char* Typname() const noexcept { return "Exception"; }
    /// The message in UTF-8, and which argument it means: what is left to read when a program ends by it.
    const char* what() const noexcept override { return utf8_.c_str(); }

protected:
    Ausnahme(std::u16string nachricht, std::exception_ptr ursache, std::u16string_view parameter);

private:
    std::u16string nachricht_;
    std::exception_ptr ursache_;
    std::string utf8_;
};

/// Declares a kind of error that has nothing but a message and a cause.
#define TERVAN_AUSNAHME(Name, Basis, Vorgabe)                                                                \
    class Name : public Basis {                                                                              \
    public:                                                                                                  \
        explicit Name(std::u16string nachricht = Vorgabe, std::exception_ptr ursache = nullptr)              \
            : Basis(std::move(nachricht), std::move(ursache)) {}                                             \
        const char* Typname() const noexcept override { return #Name; }                                      \
    }

class ArgumentException : public Ausnahme {
public:
    explicit ArgumentException(std::u16string nachricht, std::u16string parameter = {},
                               std::exception_ptr ursache = nullptr)
        : Ausnahme(std::move(nachricht), std::move(ursache), parameter), parameter_(std::move(parameter)) {}
    const std::u16string& Parameter() const { return parameter_; }
    const char* Typname() const noexcept override { return "ArgumentException"; }

private:
    std::u16string parameter_;
};

class ArgumentNullException : public ArgumentException {
public:
    explicit ArgumentNullException(std::u16string parameter,
                                   std::u16string nachricht = u"Der Wert darf nicht fehlen.")
        : ArgumentException(std::move(nachricht), std::move(parameter)) {}
    const char* Typname() const noexcept override { return "ArgumentNullException"; }
};

class ArgumentOutOfRangeException : public ArgumentException {
public:
    explicit ArgumentOutOfRangeException(
        std::u16string parameter,
        std::u16string nachricht = u"Der Wert liegt ausserhalb des gültigen Bereichs.",
        std::u16string wert = {})
        : ArgumentException(std::move(nachricht), std::move(parameter)), wert_(std::move(wert)) {}
    /// Text form of the refused value; empty where none was given.
    const std::u16string& Wert() const { return wert_; }
    const char* Typname() const noexcept override { return "ArgumentOutOfRangeException"; }

private:
    std::u16string wert_;
};

TERVAN_AUSNAHME(InvalidOperationException, Ausnahme, u"Der Vorgang ist im jetzigen Zustand nicht möglich.");

class ObjectDisposedException : public InvalidOperationException {
public:
    explicit ObjectDisposedException(std::u16string objekt,
                                     std::u16string nachricht = u"Das Objekt ist schon freigegeben.")
        : InvalidOperationException(std::move(nachricht)), objekt_(std::move(objekt)) {}
    const std::u16string& Objektname() const { return objekt_; }
    const char* Typname() const noexcept override { return "ObjectDisposedException"; }

private:
    std::u16string objekt_;
};

TERVAN_AUSNAHME(IndexOutOfRangeException, Ausnahme, u"Der Index liegt ausserhalb der Grenzen.");
TERVAN_AUSNAHME(KeyNotFoundException, Ausnahme, u"Der Schlüssel ist nicht vorhanden.");
TERVAN_AUSNAHME(InvalidCastException, Ausnahme, u"Der Wert hat einen anderen Typ.");
TERVAN_AUSNAHME(FormatException, Ausnahme, u"Der Text hat nicht die erwartete Form.");
TERVAN_AUSNAHME(OverflowException, Ausnahme, u"Das Ergebnis ist zu gross.");
TERVAN_AUSNAHME(InvalidDataException, Ausnahme, u"Die Daten sind ungültig.");
TERVAN_AUSNAHME(NotSupportedException, Ausnahme, u"Der Vorgang wird nicht unterstützt.");
TERVAN_AUSNAHME(PlatformNotSupportedException, NotSupportedException,
                u"Der Vorgang wird auf diesem System nicht unterstützt.");
TERVAN_AUSNAHME(OperationCanceledException, Ausnahme, u"Der Vorgang wurde abgebrochen.");
TERVAN_AUSNAHME(TimeoutException, Ausnahme, u"Die Zeit ist abgelaufen.");
TERVAN_AUSNAHME(UnauthorizedAccessException, Ausnahme, u"Der Zugriff wurde verweigert.");
TERVAN_AUSNAHME(OutOfMemoryException, Ausnahme, u"Der Speicher reicht nicht aus.");
TERVAN_AUSNAHME(IOException, Ausnahme, u"Beim Lesen oder Schreiben ist ein Fehler aufgetreten.");
TERVAN_AUSNAHME(FileNotFoundException, IOException, u"Die Datei wurde nicht gefunden.");
TERVAN_AUSNAHME(DirectoryNotFoundException, IOException, u"Der Ordner wurde nicht gefunden.");
TERVAN_AUSNAHME(EndOfStreamException, IOException, u"Die Daten enden zu früh.");
TERVAN_AUSNAHME(PathTooLongException, IOException, u"Der Pfad ist zu lang.");

/// What reports and logs say of an error, whoever raised it.
struct Fehlerangaben {
    std::u16string Typname; // for example u"ArgumentException" or u"std::bad_alloc"
    std::u16string Nachricht;
};
Fehlerangaben Beschreibe(const std::exception_ptr& fehler);

/// Goes on after a failure, keeps the first one and raises it at the end:
///
///     Sammler fehler;
///     for (auto& schritt : schritte) fehler.Versuche(schritt);
///     fehler.Wirf();
class Sammler {
public:
    template <typename F>
    bool Versuche(F&& schritt) {
        try {
            schritt();
            return true;
        } catch (...) {
            Merke(std::current_exception());
            return false;
        }
    }
    void Merke(std::exception_ptr fehler) {
        if (!erster_)
            erster_ = std::move(fehler);
    }
    const std::exception_ptr& Erster() const { return erster_; }
    void Wirf() {
        if (erster_)
            std::rethrow_exception(std::exchange(erster_, nullptr));
    }

private:
    std::exception_ptr erster_;
};

/// Runs `danach` also when `arbeit` fails. Unlike a destructor, `danach` may
/// itself fail: its error then takes the place of the first.
template <typename Arbeit, typename Danach>
void Endlich(Arbeit&& arbeit, Danach&& danach) {
    try {
        arbeit();
    } catch (...) {
        danach();
        throw;
    }
    danach();
}

} // namespace Tervan
