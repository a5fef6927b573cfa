#pragma once

#include "ui/controls/systemansichten/NativeControlHost.h"
#include "ui/core/CancelEventArgs.h"

namespace Tervan::UI::Controls {

struct WebViewNavigatingEventArgs : CancelEventArgs {
    std::u16string Uri;
};
struct WebViewNavigationCompletedEventArgs {
    std::u16string Uri;
    bool Erfolgreich = false;
};

/// A page of the web.
class WebView : public NativeControlHost {
    TERVAN_KLASSE(WebView, NativeControlHost, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(NavigationCompleted)

public:
    /// The address of the page, also of one to which the user has gone.
    TERVAN_EIGENSCHAFT(std::u16string, Source)
    /// Only pages of the web, written ones and empty ones are asked for; the view goes nowhere else.
    Ereignis<WebView&, WebViewNavigatingEventArgs&> Navigating;
    Ereignis<WebView&, const WebViewNavigationCompletedEventArgs&> NavigationCompleted;
    /// The page says something to the program.
    Ereignis<WebView&, const std::u16string&> WebMessageReceived;

protected:
    void Aufbau() override;
    Dienste::Systemansichtsart Art() const override { return Dienste::Systemansichtsart::Web; }
    void Verbunden(Dienste::Systemansicht& ansicht) override;
    void Getrennt(Dienste::Systemansicht& ansicht) override;

private:
    void QuelleGesetzt();
    void BeiNavigation(Dienste::WebNavigationArgs& e);
    void BeiGeladen(const std::u16string& adresse, bool erfolgreich);
    void BeiNachricht(const std::u16string& text) { WebMessageReceived(*this, text); }

    Ref<Dienste::Webansicht> ansicht_;
    bool uebernimmt_ = false; // the address comes from the view, which is there already
};

} // namespace Tervan::UI::Controls
