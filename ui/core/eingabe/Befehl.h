#pragma once

#include "basis/Ereignis.h"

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
};

/// Whether something may be done: yes without a condition, no when the condition fails and the application
/// takes the failure.
bool Darf(const std::function<bool()>& bedingung);

} // namespace Tervan::UI::Befehle
