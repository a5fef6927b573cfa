#pragma once

#include "app/fenster/Dateitext.h"
#include "basis/dateien/Notablage.h"

#include <atomic>
#include <mutex>

namespace Tervan::Studio::App {

/// What the studio keeps of an open text until that is saved. Threads that can wait for a disk write it, in
/// any order: a newer text is never replaced by an older one.
class Rettungskopie {
public:
    Rettungskopie() = default;
    /// One that has come back.
    Rettungskopie(Notablage ablage, int64_t stand) : ablage_(std::move(ablage)), stand_(stand) {}

    /// Which change of the text it holds.
    int64_t Stand() const { return stand_; }
    /// The text comes with what its file holds, and where that is.
    void Lege(std::u16string_view pfad, int64_t stand, const Dateitext& text);
    /// The text is safe, or the user doesn't want it.
    void Verwirf();
    /// Ends the word for what the file held: links may lead elsewhere when the text comes back.
    static std::u16string Ortszeichen(const std::u16string& ort);

private:
    std::mutex schloss_;
    std::optional<Notablage> ablage_;
    std::atomic<int64_t> stand_ = -1;
    bool verworfen_ = false;
};

} // namespace Tervan::Studio::App
