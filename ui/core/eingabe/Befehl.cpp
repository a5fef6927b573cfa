/*
 * Runs commands made of functions and tracks for elements whether a command can run. When a
 * command's answer may have changed, it raises CanExecuteChanged, and the callback that
 * Befehlswache registered there leads to another check.
 */
#include "ui/core/eingabe/Befehl.h"

#include "basis/fehler/Ausnahme.h"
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

bool RelayCommand::CanExecute(Objekt*) const {
    // Whoever gets a no only because the command is running must be told to ask again; Execute
    // does so at the end.
    gefragt_ |= laeuft_;
    return !laeuft_ && Darf(darf_);
}

void RelayCommand::Execute(Objekt* parameter) {
    if (!CanExecute(parameter))
        return;
    // The function may drop the last outside reference, yet the fields are needed afterwards.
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
        [&] {
            // Cleared before the event, so that handlers which ask again are not refused for the
            // run just ended.
            laeuft_ = false;
            if (std::exchange(gefragt_, false))
                CanExecuteChanged();
        });
}

Befehlswache::~Befehlswache() {
    if (befehl_)
        befehl_->CanExecuteChanged -= erneut_;
}

bool Befehlswache::Pruefe(Ref<ICommand> befehl, Objekt* parameter, const Rueckruf<>& erneut) {
    // While the command stays the same, the callback registered first remains in use and `erneut`
    // is ignored.
    if (befehl != befehl_) {
        if (befehl_)
            befehl_->CanExecuteChanged -= erneut_;
        befehl_ = befehl;
        erneut_ = erneut;
        if (befehl_)
            befehl_->CanExecuteChanged += erneut_;
    }
    const bool ausfuehrbar =
        !befehl || Anwendung::Versuche([&] { return befehl->CanExecute(parameter); }, false);
    return std::exchange(ausfuehrbar_, ausfuehrbar) != ausfuehrbar;
}

} // namespace Tervan::UI::Befehle
