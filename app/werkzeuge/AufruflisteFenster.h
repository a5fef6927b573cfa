#pragma once

#include "app/debuggen/DebugSitzung.h"
#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/tabelle/DataGrid.h"

namespace Tervan::Studio::App {

/// A frame as a row.
class AufrufEintrag final : public Objekt {
    TERVAN_KLASSE(AufrufEintrag, Objekt, u"Tervan.Studio.App")

public:
    AufrufEintrag(DebugRahmen rahmen, std::u16string pfeil)
        : Rahmen(std::move(rahmen)), Pfeil(std::move(pfeil)) {}

    const DebugRahmen Rahmen;
    const std::u16string Pfeil; ///< where the program stands, and where the user looks
    std::u16string Ort() const;
};

/// Where each thread of the stopped program stands, and how it got there.
class AufruflisteFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(AufruflisteFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return tabelle_->Focus(); }

    using Threads = std::vector<Global::Dap::DapThread>;
    /// `gewaehlter` is the frame that the user looks at; null for none.
    void Setze(Threads threads, std::optional<int32_t> thread, const std::vector<DebugRahmen>& rahmen,
               const DebugRahmen* gewaehlter);
    void Leere() { Setze({}, {}, {}, nullptr); }

    // The user wants to look there.
    Ereignis<const DebugRahmen&> RahmenGewaehlt;
    Ereignis<int32_t> ThreadGewaehlt;

protected:
    void Aufbau() override;

private:
    void WaehleThread();

    const Ref<UI::Controls::ComboBox> auswahl_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::DataGrid> tabelle_ = Neu<UI::Controls::DataGrid>();
    Threads threads_;
    bool setzt_ = false; // no choice of the user
};

} // namespace Tervan::Studio::App
