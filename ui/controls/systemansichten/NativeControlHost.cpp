/*
 * Keeps a system view over the element's rectangle while the element is in a window. Arranging
 * registers it with the window's EingabeVerwaltung; Nachfuehren then asks the host for a view
 * once, connects it and passes on each change of place. Trenne undoes this and invalidates the
 * arrangement, so that a return to a window registers again. A placeholder shows wherever there is
 * no view.
 */
#include "ui/controls/systemansichten/NativeControlHost.h"

#include "ui/core/Anwendung.h"
#include "ui/core/Baumlauf.h"
#include "ui/media/PathGeometry.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::EingabeVerwaltung;

void NativeControlHost::Aufbau() {
    FrameworkElement::Aufbau();
    auto name = Neu<TextBlock>();
    // The name of the actual type, so each derived control shows its own.
    name->SetText(std::u16string(GetType().Name()));
    name->SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    name->SetVerticalAlignment(UI::VerticalAlignment::Center);
    auto flaeche = Neu<Border>();
    flaeche->SetBackground(Neu<Media::SolidColorBrush>(Media::Color{24, 128, 128, 128}));
    flaeche->SetBorderBrush(Neu<Media::SolidColorBrush>(Media::Color{96, 128, 128, 128}));
    flaeche->SetBorderThickness({1, 1, 1, 1});
    flaeche->SetChild(name);
    platzhalter_ = flaeche;
    AddVisualChild(platzhalter_);
}

// Layout --------------------------------------------------------------------------------------------

Size NativeControlHost::MeasureOverride(Size verfuegbar) {
    // An axis without limit, as in a scrolling stack, gets the usual length: 300 by infinity
    // becomes 300 by 240.
    constexpr Size ueblich{320, 240};
    const Size groesse{std::isfinite(verfuegbar.Width) ? verfuegbar.Width : ueblich.Width,
                       std::isfinite(verfuegbar.Height) ? verfuegbar.Height : ueblich.Height};
    platzhalter_->Measure(groesse);
    return groesse;
}

Size NativeControlHost::ArrangeOverride(Size endgueltig) {
    // A set eingabe_ means registered, so further arranging does not register twice. A new
    // registration allows a new attempt at a view.
    if (auto* eingabe = eingabe_ ? nullptr : EingabeVerwaltung::Von(*this)) {
        eingabe_ = eingabe;
        versucht_ = false;
        eingabe->MeldeSystemansicht(*this);
    }
    return FrameworkElement::ArrangeOverride(endgueltig);
}

namespace {

Rect Schnitt(const Rect& a, const Rect& b) {
    // Rectangles that do not meet give 0, not a negative size: X 0, width 10 and X 20, width 5
    // give X 20, width 0.
    const double x = std::max(a.X, b.X), y = std::max(a.Y, b.Y);
    return {x, y, std::max(0.0, std::min(a.X + a.Width, b.X + b.Width) - x),
            std::max(0.0, std::min(a.Y + a.Height, b.Y + b.Height) - y)};
}

} // namespace

NativeControlHost::Stand NativeControlHost::Lage() const {
    Stand stand{.Sichtbar = true, .Lage = Transformiere(Kasten(), LokalZuWurzel())};
    stand.Ausschnitt = stand.Lage;
    for (const Visual& v : Aufwaerts(this)) {
        stand.Sichtbar &= v.Visibility() == UI::Visibility::Visible;
        // The element's own visibility counts, but only its ancestors clip it.
        if (&v == this)
            continue;
        if (v.ClipToBounds())
            stand.Ausschnitt = Schnitt(stand.Ausschnitt, Transformiere(v.Kasten(), v.LokalZuWurzel()));
        if (const auto* form = v.Clip())
            stand.Ausschnitt = Schnitt(stand.Ausschnitt, Transformiere(form->Grenzen(), v.LokalZuWurzel()));
    }
    // Scrolled out entirely counts as not visible.
    stand.Sichtbar &= stand.Ausschnitt.Width > 0 && stand.Ausschnitt.Height > 0;
    return stand;
}

// The view --------------------------------------------------------------------------------------------

void NativeControlHost::SetzeAnsicht(Ref<Dienste::Systemansicht> ansicht) {
    ansicht_ = std::move(ansicht);
    platzhalter_->SetVisibility(ansicht_ ? UI::Visibility::Hidden : UI::Visibility::Visible);
}

bool NativeControlHost::Nachfuehren(EingabeVerwaltung& eingabe) {
    if (EingabeVerwaltung::Von(*this) != &eingabe) {
        Trenne();
        return false;
    }
    // One attempt for each registration, even if it fails; otherwise every call would ask the host
    // again.
    if (!ansicht_ && !std::exchange(versucht_, true)) {
        auto* host = eingabe.Systemansichten;
        SetzeAnsicht(host ? Anwendung::Versuche([&] { return host->Erzeuge(Art()); }, nullptr) : nullptr);
        // The local reference holds the view while Verbunden runs; ansicht_ is read anew below in
        // case it was emptied there.
        if (const auto ansicht = ansicht_)
            Anwendung::Versuche([&] { Verbunden(*ansicht); });
    }
    if (const auto ansicht = ansicht_)
        if (const Stand stand = Lage(); stand != gemeldet_) {
            // Remembered before the call, so a failed one is not repeated until the place changes.
            gemeldet_ = stand;
            Anwendung::Versuche([&] { ansicht->SetzeLage(stand.Lage, stand.Ausschnitt, stand.Sichtbar); });
        }
    return true;
}

void NativeControlHost::Trenne() {
    eingabe_ = nullptr;
    gemeldet_ = {};
    InvalidateArrange(); // back in a window, it begins anew
    const auto ansicht = ansicht_;
    // Emptied before Getrennt runs, and the placeholder is back by then. The view is disposed of
    // even if Getrennt fails.
    SetzeAnsicht(nullptr);
    if (ansicht)
        Endlich([&] { Anwendung::Versuche([&] { Getrennt(*ansicht); }); }, [&] { ansicht->Dispose(); });
}

} // namespace Tervan::UI::Controls
