#pragma once

#include "plattform/barriere/Uia.h"
#include "ui/core/Dispatcher.h"
#include "ui/hosts/barriere/Barrierebaum.h"

#include <future>
#include <map>
#include <unordered_map>

namespace Tervan::UI::Hosts::Windows {

class UiaElement;

/// Shows a window to assistive programs: each node of its tree as one element, and what changes as events. It
/// lives until the window closes. Whatever doesn't change the window may be called from any thread.
class UiaBruecke final : public Objekt {
    TERVAN_KLASSE(UiaBruecke, Objekt, u"Tervan.UI.Hosts.Windows")

public:
    using Standzeiger = std::shared_ptr<const BarriereStand>;
    using Gehoert = bool (*)();

    UiaBruecke(Uia::HWND hwnd, Barrierebaum& baum, Gehoert gehoert = &Uia::UiaClientsAreListening)
        : hwnd_(hwnd), baum_(&baum), gehoert_(gehoert) {}

    /// Pixels for each unit of the window.
    std::atomic<double> Skalierung = 1;

    // On the thread of the window -----------------------------------------------------------

    /// The answer to WM_GETOBJECT, 0 for none. With the first question the tree comes to life.
    intptr_t Antworte(uintptr_t wParam, intptr_t lParam);
    /// The window closes, or gets another tree.
    void Trenne();

    // From any thread -----------------------------------------------------------------------

    Barrierebaum& Baum() const { return *baum_; }
    Standzeiger Stand() const { return baum_->Stand(); }
    /// Null when there is no such node. Each has one element as long as it is there.
    Ref<UiaElement> Element(int32_t id);
    Ref<UiaElement> Wurzel();
    /// The node of a cell of a grid.
    std::optional<int32_t> Zelle(int32_t gitter, int32_t zeile, int32_t spalte);

    /// Has the window answer, but waits only for a moment: then, what can be told here has to do. The
    /// question holds all that it needs.
    template <typename F>
    auto FrageFenster(F frage) const -> std::invoke_result_t<F> {
        using Antwort = std::invoke_result_t<F>;
        constexpr std::chrono::milliseconds Geduld(100);
        if (!dispatcher_ || dispatcher_ == Dispatcher::Aktuell())
            return frage();
        auto antwort = std::make_shared<std::promise<Antwort>>();
        try {
            dispatcher_->Post(DispatcherPrioritaet::Eingabe, [=] { antwort->set_value(frage()); });
        } catch (const InvalidOperationException&) { // the window's thread has ended
            return frage();
        }
        auto kommende = antwort->get_future();
        return kommende.wait_for(Geduld) == std::future_status::ready ? kommende.get() : frage();
    }

    Uia::UiaRect Bildschirm(const Media::Rect& r) const;
    /// The point of the window that stands there on the screen.
    Media::Point Einheiten(double x, double y) const;

protected:
    void Aufbau() override;

private:
    Win32::POINT Ursprung() const;
    void Raeume(const BarriereStand& stand);

    // What the tree tells
    void Melde(const BarriereStand& stand, std::span<const BarriereEreignis> ereignisse);
    void Melde(const BarriereStand& stand, const BarriereEreignis& ereignis);
    void MeldeEigenschaften(const BarriereStand& stand, const BarriereKnoten& knoten,
                            BarriereEigenschaft geaenderte);
    void Ereignis(int32_t id, int32_t ereignis);
    void Eigenschaft(const BarriereKnoten& knoten, int32_t eigenschaft, bool fokussiert);
    void Struktur(int32_t id, int32_t art, int32_t wert);
    void Ansage(int32_t id, const std::u16string& text, Automation::AutomationLiveSetting dringlichkeit);

    const Uia::HWND hwnd_;
    const Ref<Barrierebaum> baum_;
    const Gehoert gehoert_;
    const Ref<Dispatcher> dispatcher_ = Dispatcher::Aktuell();
    std::unordered_map<int32_t, int32_t> entfernte_; // with their parents, while events are told

    std::mutex schloss_; // of all that follows
    std::unordered_map<int32_t, Ref<UiaElement>> elemente_;
    struct Zellort {
        int32_t Gitter, Zeile, Spalte;
        auto operator<=>(const Zellort&) const = default;
    };
    std::map<Zellort, int32_t> zellen_;
    Standzeiger zellstand_; // that they are of
};

} // namespace Tervan::UI::Hosts::Windows
