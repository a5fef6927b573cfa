#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/objekte/Ereignis.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Tervan::Studio {

struct StudioBefehl {
    std::u16string Id;
    std::u16string Titel;
    std::u16string Kategorie;
    std::u16string Symbol;
    /// Lives until its work has ended, so even a lambda that awaits may capture.
    std::function<Aufgabe<>(std::vector<std::u16string> argumente)> Ausfuehren;
};

/// Everything that can be run by name. Any thread may use it; handlers run on the caller's.
class BefehlsRegister : public Objekt {
public:
    /// A handler failed; nobody else tells the user.
    Ereignis<const std::u16string&, const std::exception_ptr&> Fehlgeschlagen;
    /// Asked before each run; set once, before the first.
    std::function<bool(std::u16string_view id)> IstFreigegeben;

    /// False if the id is taken; the first one stays.
    bool Registriere(StudioBefehl befehl);
    /// Null if there is none.
    std::shared_ptr<const StudioBefehl> Finde(std::u16string_view id) const;
    /// In the order of registration.
    std::vector<std::shared_ptr<const StudioBefehl>> Alle() const;

    /// Fails for an unknown command and does nothing for one that isn't enabled now. A failure of the handler
    /// is reported and becomes the result.
    Aufgabe<std::exception_ptr> AusfuehrenAsync(std::u16string id,
                                                std::vector<std::u16string> argumente = {});

private:
    mutable std::mutex sperre_;
    std::vector<std::shared_ptr<const StudioBefehl>> befehle_;
    std::map<std::u16string_view, std::shared_ptr<const StudioBefehl>> nachId_;
};

} // namespace Tervan::Studio
