#include "ui/core/eingabe/Befehl.h"

#include "basis/Ausnahme.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Befehle {

bool Darf(const std::function<bool()>& bedingung) {
    try {
        return !bedingung || bedingung();
    } catch (...) {
        if (!Anwendung::Melde(std::current_exception()))
            throw;
        return false;
    }
}

bool RelayCommand::CanExecute(Objekt*) const { return !laeuft_ && Darf(darf_); }

void RelayCommand::Execute(Objekt* parameter) {
    if (!CanExecute(parameter))
        return;
    Ref<RelayCommand> halt(this);
    laeuft_ = true;
    Endlich(
        [&] {
            try {
                fuehre_();
            } catch (...) {
                if (!Anwendung::Melde(std::current_exception()))
                    throw;
            }
        },
        [&] { laeuft_ = false; });
}

} // namespace Tervan::UI::Befehle
