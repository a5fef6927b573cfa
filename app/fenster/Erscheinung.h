#pragma once

#include "app/fenster/IStudio.h"
#include "ui/hosts/SystemDarstellung.h"

namespace Tervan::Studio::App {

/// Dark or light, with the colour and the font of the desktop.
class Erscheinung final : public Objekt {
public:
    Erscheinung(IStudio& studio, std::optional<UI::Hosts::SystemDarstellung> system)
        : studio_(studio), system_(std::move(system)) {}

    /// As the settings say.
    void Waehle();
    /// The desktop looks different now.
    void Folge(const UI::Hosts::SystemDarstellung& system);

protected:
    void Aufbau() override;

private:
    bool SollDunkel() const;
    bool FolgeEinstellung();
    void SchalteUm();
    void Setze();

    IStudio& studio_; // owns this
    std::optional<UI::Hosts::SystemDarstellung> system_;
    bool dunkel_ = true, soll_ = true; // as the settings say
};

} // namespace Tervan::Studio::App
