#pragma once

#include "ui/core/automation/AutomationArten.h"

#include <atomic>
#include <string_view>

namespace Tervan::UI {
class UIElement;
class Visual;
} // namespace Tervan::UI

namespace Tervan::UI::Automation {

/// What has changed about an element, as far as assistive programs care.
enum class Anlass : uint8_t {
    Bild,    // what it draws: its peer, or one above it, may answer differently
    Antwort, // what its peer answers
    Aufbau,  // what there is from the element down, and where it stands
};

/// Keeps the picture of a window that assistive programs see. A window root knows the one that watches it.
class IAutomationsBeobachter {
public:
    virtual void Geaendert(const Visual& v, Anlass anlass) = 0;
    /// A text is to be read out.
    virtual void NimmMeldung(UIElement& element, std::u16string_view text,
                             AutomationLiveSetting dringlichkeit) = 0;

protected:
    ~IAutomationsBeobachter() = default;
};

/// The way from elements to whoever watches their window. While nobody in the
/// process does, it costs one comparison.
class AutomationBeobachtung {
public:
    /// Call it wherever the answers of an element's peer change. The elements themselves tell what they draw
    /// and where they stand.
    static void Geaendert(const Visual* v, Anlass anlass = Anlass::Antwort) {
        if (beobachter_.load(std::memory_order_relaxed) > 0 && v) [[unlikely]]
            MeldeGeaendert(*v, anlass);
    }
    static void Meldung(UIElement& element, std::u16string_view text, AutomationLiveSetting dringlichkeit);

    /// Observers come, with 1, and go, with -1.
    static void Zaehle(int32_t aenderung);

private:
    static void MeldeGeaendert(const Visual& v, Anlass anlass);
    static constinit inline std::atomic<int32_t> beobachter_ = 0;
};

} // namespace Tervan::UI::Automation
