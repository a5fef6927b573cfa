#pragma once

#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Objekt.h"

#include <mutex>
#include <set>
#include <string>

namespace Tervan::Studio {

/// What came with the open folder for debuggers to evaluate, and nobody here has typed. It could run anything
/// in any program, so it waits until the user has agreed. Any thread may ask.
class FremdeAusdruecke final : public Objekt {
public:
    /// Instead of the value. Columns may show only the beginning.
    static constexpr std::u16string_view Hinweis =
        u"Bestätigen Sie es mit F2 und Enter: Es kommt mit dem Ordner.";
    static constexpr std::u16string_view HaltepunktHinweis =
        u"Bestätigen Sie seine Angaben in „Haltepunkte“ mit F2 und Enter: Sie kommen mit dem Ordner.";

    bool Enthaelt(const std::u16string& ausdruck) const {
        std::lock_guard halt(sperre_);
        return ausdruecke_.contains(ausdruck);
    }
    void Nimm(const std::u16string& ausdruck) {
        std::lock_guard halt(sperre_);
        ausdruecke_.insert(ausdruck);
    }
    void Streiche(const std::u16string& ausdruck) {
        std::lock_guard halt(sperre_);
        ausdruecke_.erase(ausdruck);
    }
    void Leere() {
        std::lock_guard halt(sperre_);
        ausdruecke_.clear();
    }

    /// The user has typed it, whoever did so before.
    void NimmEingabe(const std::u16string& ausdruck) {
        Streiche(ausdruck);
        Eingegeben(ausdruck);
    }
    Ereignis<const std::u16string&> Eingegeben;

private:
    mutable std::mutex sperre_;
    std::set<std::u16string> ausdruecke_;
};

} // namespace Tervan::Studio
