#pragma once

#include "ui/controls/ansichten/TransitioningContentControl.h"
#include "ui/core/CancelEventArgs.h"

#include <deque>
#include <functional>

namespace Tervan::UI::Controls {

enum class NavigationMode : uint8_t { New, Back, Forward };
TERVAN_AUFZAEHLUNG(NavigationMode, New, Back, Forward)

struct NavigatingCancelEventArgs : CancelEventArgs {
    Ref<Objekt> Parameter;
    Controls::NavigationMode NavigationMode = Controls::NavigationMode::New;
};
struct NavigationEventArgs {
    Ref<Objekt> Content, Parameter;
    Controls::NavigationMode NavigationMode = Controls::NavigationMode::New;
};
struct NavigationFailedEventArgs {
    std::exception_ptr Exception;
    bool Handled = false;
};

/// Shows one page, and knows the way back and forth between those that the user has seen.
///
///     rahmen->Navigate(Neu<Uebersicht>());
///     rahmen->Navigate([] { return Neu<Einzelheiten>(); }, nummer); // made anew with each visit
class Frame : public TransitioningContentControl {
    TERVAN_KLASSE(Frame, TransitioningContentControl, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(Navigated)

public:
    TERVAN_LESBARE_EIGENSCHAFT(bool, CanGoBack)
    TERVAN_LESBARE_EIGENSCHAFT(bool, CanGoForward)

    // False when nothing came of it: a handler was against it, there is no such page, or it has failed.

    bool Navigate(Ref<Objekt> inhalt, Ref<Objekt> parameter = nullptr);
    /// The content is made when it is shown, and kept only if it is a page that wants that.
    bool Navigate(std::function<Ref<Objekt>()> fabrik, Ref<Objekt> parameter = nullptr);
    bool GoBack();
    bool GoForward();

    Ereignis<Frame&, NavigatingCancelEventArgs&> Navigating;
    Ereignis<Frame&, const NavigationEventArgs&> Navigated;
    Ereignis<Frame&, NavigationFailedEventArgs&> NavigationFailed;

protected:
    void Aufbau() override;

private:
    struct PageStackEntry {
        Ref<Objekt> Parameter, Instanz;
        std::function<Ref<Objekt>()> Fabrik;
        void Behalte(const Ref<Objekt>& inhalt);
    };
    using Stapel = std::deque<PageStackEntry>;

    static void RichteKlasseEin();
    void BeiZurueck(RoutedEventArgs& e) { e.Handled = GoBack(); }
    bool Gehe(PageStackEntry eintrag, NavigationMode modus);
    bool Wechsle(PageStackEntry eintrag, NavigationMode modus);
    static void Lege(Stapel& stapel, PageStackEntry eintrag, const Ref<Objekt>& inhalt);

    Stapel zurueck_, vor_;
    std::optional<PageStackEntry> aktuell_;
    bool navigiert_ = false;
};

} // namespace Tervan::UI::Controls
