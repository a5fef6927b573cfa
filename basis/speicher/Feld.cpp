/*
 * Hands out and takes back memory for large arrays: from 2 MB on as mapped large pages, below that
 * from the heap. Nothing is noted in the block itself, so GibGrossspeicher works out the kind
 * again from the byte count and needs the same count as was asked for.
 */
#include "basis/speicher/Feld.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Grossseiten.h"

#include <cstdint>
#include <cstdlib>
#include <sys/mman.h>

namespace Tervan {

namespace {

constexpr size_t Grossseite = 2 << 20;

bool IstGross(size_t bytes) { return bytes >= Grossseite; }
// Rounds up: 2 MB and one byte become 4 MB.
size_t GanzeSeiten(size_t bytes) { return (bytes + Grossseite - 1) & ~(Grossseite - 1); }

/// A stretch of address space that starts with a large page. It reads as zeros.
void* HoleSeiten(size_t bytes) {
    bytes = GanzeSeiten(bytes);
    // One large page more than needed, so that an aligned start lies within; the surplus on both
    // sides goes back below.
    void* platz =
        mmap(nullptr, bytes + Grossseite, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (platz == MAP_FAILED)
        return nullptr;
    auto anfang = static_cast<char*>(platz);
    // The distance to the next multiple of 2 MB, 0 if already on one.
    size_t davor = -reinterpret_cast<uintptr_t>(anfang) & (Grossseite - 1);
    if (davor > 0)
        munmap(anfang, davor);
    munmap(anfang + davor + bytes, Grossseite - davor);
    madvise(anfang + davor, bytes, MADV_HUGEPAGE); // a wish that may be refused
    return anfang + davor;
}

} // namespace

void* HoleGrossspeicher(size_t anzahl, size_t groesse, bool nullen) {
    size_t bytes;
    // The limit also leaves room for rounding up without overflow.
    if (__builtin_mul_overflow(anzahl, groesse, &bytes) || bytes > PTRDIFF_MAX)
        throw OutOfMemoryException();
    // An empty block from malloc may be a null pointer.
    void* speicher = IstGross(bytes) ? HoleSeiten(bytes)
                     : nullen        ? std::calloc(bytes + 1, 1)
                                     : std::malloc(bytes + 1);
    if (!speicher)
        throw OutOfMemoryException();
    return speicher;
}

void ErbitteGrossseiten(void* speicher, size_t bytes) noexcept {
    const auto anfang = reinterpret_cast<uintptr_t>(speicher);
    const size_t davor = -anfang & (Grossseite - 1);
    // Only large pages that lie wholly within the block are asked for.
    if (bytes >= davor + Grossseite)
        madvise(static_cast<char*>(speicher) + davor, (bytes - davor) & ~(Grossseite - 1), MADV_HUGEPAGE);
}

void GibGrossspeicher(void* speicher, size_t bytes) noexcept {
    if (IstGross(bytes))
        munmap(speicher, GanzeSeiten(bytes));
    else
        std::free(speicher);
}

} // namespace Tervan
