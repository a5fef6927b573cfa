/*
 * Makes a test fail when the window's thread looks at a watched folder while it works. The
 * program's stat, lstat, realpath, opendir and open are replaced by functions that first call
 * Pruefe and then the system's own. A Plattenwache names the folder for the thread that creates
 * it, and Pruefe tells the window's work from the test's by whether a dropped object lives on.
 */
#include "app/fenster/Plattenwache.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Pfad.h"
#include "basis/objekte/Objekt.h"

#include <cstdarg>
#include <cstdlib>
#include <dirent.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <gtest/gtest-spi.h>
#include <sys/stat.h>

// Only some builds have it.
extern "C" [[gnu::weak]] void __sanitizer_symbolize_pc(void* ort, const char* form, char* text,
                                                       size_t laenge);

namespace Tervan::Studio::App {

// One for each thread, so what other threads read in the same folder is not reported.
static thread_local std::string bewachter; // the folder; empty for none

/// Until the window is done, what nobody holds any more lives on.
static bool Arbeitet() {
    // Not a plain local: a kept Probe dies after this function has returned, and its destructor
    // still writes here.
    static thread_local bool lebt;
    struct Probe : Objekt {
        ~Probe() override { lebt = false; }
    };
    lebt = true;
    // Nobody holds the new object. Outside of any Lebensbereich it dies in this line and clears
    // the flag; inside one it is kept, and the flag stays true.
    Neu<Probe>();
    return lebt;
}

/// Who asks.
static std::string Rufer() {
    std::array<void*, 20> orte;
    std::array<char, 300> text;
    std::string alle;
    // The weak symbol is null in builds without it. Then no frames are taken and the text stays
    // empty.
    const int anzahl = __sanitizer_symbolize_pc ? backtrace(orte.data(), int(orte.size())) : 0;
    for (void* ort : std::span(orte).first(size_t(anzahl))) {
        __sanitizer_symbolize_pc(ort, "\n  %S", text.data(), text.size());
        alle += text.data();
    }
    return alle;
}

static void Pruefe(const char* ruf, std::string_view pfad) {
    if (bewachter.empty() || !pfad.starts_with(bewachter))
        return;
    const std::string ordner = std::exchange(bewachter, {}); // what follows may look at files, too
    if (Arbeitet())
        ADD_FAILURE() << "The window waits for a disk: " << ruf << "(" << pfad << ")" << Rufer();
    // Put back only after the report. Were it set meanwhile, a file that the report opens would
    // lead back in here, again and again.
    bewachter = ordner;
}

// Remembers the folder watched before, and the destructor restores it. Guards can therefore be
// nested, as long as the last one made goes first.
Plattenwache::Plattenwache(const std::u16string& ordner)
    : vorher_(std::exchange(bewachter, Pfad::FuerSystem(ordner))) {}
Plattenwache::~Plattenwache() { bewachter = vorher_; }

TEST(Plattenwache, HoertWasDasFensterFragt) {
    const Plattenwache wache(u"/tmp");
    ArtVon(u"/tmp");
    // The first ArtVon is the test's own business and must pass in silence. This one has to give
    // exactly one failure that names the folder.
    EXPECT_NONFATAL_FAILURE(
        {
            const Lebensbereich arbeit;
            ArtVon(u"/tmp");
        },
        "/tmp");
}

} // namespace Tervan::Studio::App

// In place of the system's own, for the whole program. All that looks at files begins with one of them.

using Tervan::Studio::App::Pruefe;

// The first argument is there only for its type, so that the result has the signature of the
// function it stands for. RTLD_NEXT skips the definition in this program and finds the one behind
// it.
template <typename F>
static F* Echtes(F*, const char* name) {
    return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}

extern "C" {
int stat(const char* pfad, struct stat* angaben) noexcept {
    // Looked up on the first call and kept, as in the other functions below.
    static const auto echtes = Echtes(&stat, "stat");
    Pruefe("stat", pfad);
    return echtes(pfad, angaben);
}
int lstat(const char* pfad, struct stat* angaben) noexcept {
    static const auto echtes = Echtes(&lstat, "lstat");
    Pruefe("lstat", pfad);
    return echtes(pfad, angaben);
}
char* realpath(const char* pfad, char* platz) noexcept {
    static const auto echtes = Echtes(&realpath, "realpath");
    Pruefe("realpath", pfad);
    return echtes(pfad, platz);
}
DIR* opendir(const char* pfad) {
    static const auto echtes = Echtes(&opendir, "opendir");
    Pruefe("opendir", pfad);
    return echtes(pfad);
}
int open(const char* pfad, int art, ...) {
    static const auto echtes = Echtes(&open, "open");
    va_list weitere;
    va_start(weitere, art);
    // The third argument exists only if the caller has passed it, which the flags tell; reading
    // one that isn't there is undefined.
    const mode_t rechte = art & (O_CREAT | O_TMPFILE) ? va_arg(weitere, mode_t) : 0;
    va_end(weitere);
    Pruefe("open", pfad);
    // Without a flag that creates something, the real function ignores the last argument, so a 0
    // does no harm.
    return echtes(pfad, art, rechte);
}
}
