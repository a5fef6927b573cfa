/*
 * Keeps commands by id and in order of registration under one lock, which is released before a
 * handler runs, so a handler may use the register itself.
 */
#include "app/kern/BefehlsRegister.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::Studio {

bool BefehlsRegister::Registriere(StudioBefehl befehl) {
    auto neu = std::make_shared<const StudioBefehl>(std::move(befehl));
    std::lock_guard halt(sperre_);
    // The key is a view into the shared command's own Id, which stays where it is as long as the
    // command is kept.
    if (!nachId_.emplace(neu->Id, neu).second)
        return false;
    befehle_.push_back(std::move(neu));
    return true;
}

std::shared_ptr<const StudioBefehl> BefehlsRegister::Finde(std::u16string_view id) const {
    std::lock_guard halt(sperre_);
    auto gefunden = nachId_.find(id);
    return gefunden == nachId_.end() ? nullptr : gefunden->second;
}

std::vector<std::shared_ptr<const StudioBefehl>> BefehlsRegister::Alle() const {
    std::lock_guard halt(sperre_);
    return befehle_;
}

Aufgabe<std::exception_ptr> BefehlsRegister::AusfuehrenAsync(std::u16string id,
                                                             std::vector<std::u16string> argumente) {
    // Keeps the register alive while the handler is awaited.
    const Ref ich(this);
    auto befehl = Finde(id);
    if (!befehl)
        throw InvalidOperationException(u"Der Befehl „" + id + u"“ ist unbekannt.");
    // Gives the same null as a success.
    if (IstFreigegeben && !IstFreigegeben(id))
        co_return nullptr;
    std::exception_ptr fehler;
    try {
        co_await befehl->Ausfuehren(std::move(argumente));
    } catch (...) {
        fehler = std::current_exception();
    }
    if (fehler)
        Fehlgeschlagen(id, fehler);
    co_return fehler;
}

} // namespace Tervan::Studio
