#pragma once

#include "basis/objekte/Ereignis.h"

#include <functional>

namespace Tervan::UI::Befehle {

/// Something that buttons, menus and keys can do.
class ICommand : public Objekt {
    TERVAN_KLASSE(ICommand, Objekt, u"Tervan.UI.Befehle")

public:
    virtual void Execute(Objekt* parameter) = 0;
    virtual bool CanExecute(Objekt* parameter) const = 0;
    Ereignis<> CanExecuteChanged;
};

/// A command made of functions. While it runs, it cannot be started again.
class RelayCommand final : public ICommand {
    TERVAN_KLASSE(RelayCommand, ICommand, u"Tervan.UI.Befehle")

public:
    explicit RelayCommand(std::function<void()> fuehre, std::function<bool()> darf = nullptr)
        : fuehre_(std::move(fuehre)), darf_(std::move(darf)) {}

    void Execute(Objekt* parameter) override;
    bool CanExecute(Objekt* parameter) const override;

private:
    const std::function<void()> fuehre_;
    const std::function<bool()> darf_;
    bool laeuft_ = false;
    mutable bool gefragt_ = false; // while it ran, somebody was told that it can't
};

/// Knows for an element whether its command can run:
///
///     void Knopf::PruefeCommand() { // whenever Command or CommandParameter change
///         if (befehl_.Pruefe(Command(), CommandParameter(), {this, &Knopf::PruefeCommand}))
///             AktualisiereIsEnabled();
///     }
class Befehlswache {
public:
    Befehlswache() = default;
    Befehlswache(const Befehlswache&) = delete;
    ~Befehlswache();

    /// As it was at the last check; true without a command.
    bool Ausfuehrbar() const { return ausfuehrbar_; }
    /// True when the answer has changed. Has the command call `erneut` when another check is due.
    bool Pruefe(Ref<ICommand> befehl, Objekt* parameter, const Rueckruf<>& erneut);

private:
    Ref<ICommand> befehl_;
    Rueckruf<> erneut_;
    bool ausfuehrbar_ = true;
};

/// Whether something may be done: yes without a condition, no when the condition fails and the application
/// takes the failure.
bool Darf(const std::function<bool()>& bedingung);

} // namespace Tervan::UI::Befehle
