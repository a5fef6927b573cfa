/*
 * Ties the control to a web view of the system for as long as one is attached. Source drives the
 * view through QuelleGesetzt, and the address of a loaded page flows back into Source through
 * BeiGeladen, with uebernimmt_ keeping the two from chasing each other. Each navigation passes
 * BeiNavigation first, which can cancel it.
 */
#include "ui/controls/systemansichten/WebView.h"

#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(WebView, SourceProperty, .Changed = &WebView::QuelleGesetzt);

void WebView::Aufbau() {
    NativeControlHost::Aufbau();
    SetValue(FlowDirectionProperty, UI::FlowDirection::LeftToRight, Vorrang::Theme); // pages know their own
    Automation().SetRolle(Automation::AutomationRolle::Gruppe);
}

void WebView::Verbunden(Dienste::Systemansicht& ansicht) {
    ansicht_ = Als<Dienste::Webansicht>(&ansicht);
    if (!ansicht_)
        return;
    ansicht_->Navigiert += {this, &WebView::BeiNavigation};
    ansicht_->Geladen += {this, &WebView::BeiGeladen};
    ansicht_->NachrichtEmpfangen += {this, &WebView::BeiNachricht};
    // Source may have been set while no view was there, when QuelleGesetzt did nothing; the page
    // is asked for now.
    QuelleGesetzt();
}

void WebView::Getrennt(Dienste::Systemansicht&) {
    const auto ansicht = std::exchange(ansicht_, nullptr);
    if (!ansicht)
        return;
    ansicht->Navigiert -= {this, &WebView::BeiNavigation};
    ansicht->Geladen -= {this, &WebView::BeiGeladen};
    ansicht->NachrichtEmpfangen -= {this, &WebView::BeiNachricht};
}

void WebView::QuelleGesetzt() {
    if (ansicht_ && !uebernimmt_ && !Source().empty())
        ansicht_->Navigiere(Source());
}

void WebView::BeiNavigation(Dienste::WebNavigationArgs& e) {
    const std::u16string schema = NachKlein(e.Ziel.substr(0, e.Ziel.find(u':')));
    e.Cancel = schema != u"http" && schema != u"https" && schema != u"about" && schema != u"data";
    if (e.Cancel)
        return;
    WebViewNavigatingEventArgs frage;
    frage.Uri = e.Ziel;
    Navigating(*this, frage);
    e.Cancel = frage.Cancel;
}

void WebView::BeiGeladen(const std::u16string& adresse, bool erfolgreich) {
    // SetSource runs QuelleGesetzt, which would load the page a second time if the flag were not
    // set meanwhile.
    Solange(uebernimmt_, [&] { SetSource(adresse); });
    Automation().SetName(ansicht_ ? ansicht_->Titel().value_or(u"") : std::u16string());
    NavigationCompleted(*this, {adresse, erfolgreich});
}

} // namespace Tervan::UI::Controls
