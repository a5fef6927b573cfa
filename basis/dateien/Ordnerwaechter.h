#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace Tervan {

enum class Dateiaenderung : uint8_t { Neu = 1, Geaendert, Weg };

/// Tells what happens to the files of some folders, whoever does it: all of a moment at once, on a thread of
/// its own. Where the system doesn't tell, as on disks of other machines, it looks there every two seconds.
class Ordnerwaechter {
public:
    /// By path.
    using Aenderungen = std::map<std::u16string, Dateiaenderung>;
    static constexpr size_t MaxAenderungen = 10'000;

    /// More than `MaxAenderungen` are told as none, and so is a folder that gets another name: then anything
    /// may be different.
    explicit Ordnerwaechter(std::function<void(Aenderungen)> melde, bool siehtNach = false);
    ~Ordnerwaechter();

    /// From now on, and without the folders in it. For threads that can wait for a disk; whoever reads the
    /// folder afterwards misses nothing. One that goes is forgotten: who sees it again asks again.
    void Beobachte(const std::u16string& ordner) const;

private:
    struct Lauf;
    const std::shared_ptr<Lauf> lauf_;
};

} // namespace Tervan
