#include "ui/controls/fenster/Symbolmenue.h"

#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/core/OverlayEintrag.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/IHostMenuefenster.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Dienste::NativerMenueeintrag;

namespace {

/// At most one is open, as it has the pointer.
Ref<Symbolmenue> offenes;

void Fuelle(const ItemsControl& menue, const std::vector<NativerMenueeintrag>& eintraege) {
    for (const NativerMenueeintrag& e : eintraege) {
        if (e.Trennlinie) {
            menue.Items().Add(Neu<Separator>());
            continue;
        }
        auto eintrag = Neu<MenuItem>();
        eintrag->SetHeader(e.Text);
        eintrag->SetInputGestureText(e.Gestentext);
        eintrag->SetIsEnabled(e.Aktiv);
        eintrag->SetIsCheckable(e.Abhakbar);
        eintrag->SetIsChecked(e.Abgehakt);
        if (e.Kinder.empty())
            eintrag->AddHandler(MenuItem::ClickEvent, [e](UIElement&, RoutedEventArgs&) { e.Waehle(); });
        Fuelle(*eintrag, e.Kinder);
        menue.Items().Add(eintrag);
    }
}

/// A surface with round corners, row by row.
void Umreisse(std::vector<Media::Rect>& teile, const Media::Rect& r, double radius) {
    for (double zeile = 0; zeile < radius; zeile++) {
        const double hoch = radius - zeile - 0.5, einzug = radius - std::sqrt(radius * radius - hoch * hoch);
        for (const double y : {r.Y + zeile, r.Bottom() - zeile - 1})
            teile.push_back({r.X + einzug, y, r.Width - 2 * einzug, 1});
    }
    teile.push_back({r.X, r.Y + radius, r.Width, r.Height - 2 * radius});
}

} // namespace

void Symbolmenue::Oeffne(Hosts::ITervanHost& host, Dienste::INativesMenue& quelle, Media::Point ort) {
    const auto eintraege = quelle.NativeEintraege();
    if (eintraege.empty() || offenes)
        return;
    const auto system = host.SystemDarstellung();
    const Ref<Hosts::IHostWindow> fenster =
        host.ErzeugeFenster({.Titel = u"Menü", .Breite = 1, .Hoehe = 1, .ImTaskleiste = false});
    auto* schirm = Als<Hosts::IHostMenuefenster>(fenster);
    if (!schirm)
        return fenster->Dispose();
    const Media::Point stelle = schirm->BedeckeSchirm(ort);
    schirm->SetzeForm({});

    auto flaeche = Neu<Border>();
    flaeche->SetStyle(Stil<Border>({{Border::BackgroundProperty, Themes::Farben::KlappFlaeche}}));
    flaeche->SetTheme(Themes::Fluent::Erzeuge(system.Dunkel, system.Akzent, system.Systemschrift));
    offenes = Neu<Symbolmenue>();
    offenes->fenster_ = fenster;
    offenes->bindung_ = Neu<Hosts::Fensterbindung>(fenster, flaeche);
    offenes->bindung_->Fensterwurzel().NachLayout += {offenes.get(), &Symbolmenue::PasseFormAn};

    ContextMenu& menue = *offenes->menue_;
    Fuelle(menue, eintraege);
    menue.SetPlacementTarget(flaeche);
    menue.SetHorizontalOffset(stelle.X);
    menue.SetVerticalOffset(stelle.Y);
    menue.Closed += {offenes.get(), &Symbolmenue::BeiGeschlossen};
    fenster->Zeige();
    menue.SetIsOpen(true);
}

void Symbolmenue::BeiGeschlossen(ContextMenu&) {
    const Ref<Symbolmenue> halt = std::exchange(offenes, nullptr);
    Ref<Hosts::IHostWindow>(fenster_)->Dispose();
}

void Symbolmenue::PasseFormAn() {
    std::vector<Media::Rect> teile;
    for (const OverlayEintrag& eintrag : bindung_->Fensterwurzel().Overlays().Kinder<OverlayEintrag>())
        if (const UIElement* gezeigtes = eintrag.Child()) {
            const auto* menue = Als<Control>(gezeigtes);
            const auto* untermenue = Als<Border>(gezeigtes);
            const auto ecken = menue        ? menue->CornerRadius()
                               : untermenue ? untermenue->CornerRadius()
                                            : UI::CornerRadius();
            Umreisse(teile, gezeigtes->Lage(), ecken.TopLeft);
        }
    Als<Hosts::IHostMenuefenster>(fenster_)->SetzeForm(teile);
}

} // namespace Tervan::UI::Controls
