/*
 * Shows the menu or the tip of a tray icon in a window of its own that covers the screen. Oeffne
 * and ZeigeHinweis both let Bedecke make the window and bind a surface to it; the menu or tip then
 * appears as an overlay, and after a layout PasseFormAn cuts the window's shape to the overlays.
 * The variables offenes and hinweis hold the object while its window is up and are cleared before
 * it is closed.
 */
#include "ui/controls/fenster/Symbolmenue.h"

#include "basis/zahlen/Uhr.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/menues/Separator.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/OverlayEintrag.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/IHostMenuefenster.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Dienste::NativerMenueeintrag;

namespace {

/// At most one is open, as it has the pointer.
Ref<Symbolmenue> offenes;
Ref<Symbolmenue> hinweis;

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
        // Just entries without children do something when clicked; the others get a submenu,
        // filled below. The entry is captured by copy, as the list belongs to Oeffne and is gone
        // when the click comes.
        if (e.Kinder.empty())
            eintrag->AddHandler(MenuItem::ClickEvent, [e](UIElement&, RoutedEventArgs&) { e.Waehle(); });
        Fuelle(*eintrag, e.Kinder);
        menue.Items().Add(eintrag);
    }
}

/// A surface with round corners, row by row.
void Umreisse(std::vector<Media::Rect>& teile, const Media::Rect& r, double radius) {
    for (double zeile = 0; zeile < radius; zeile++) {
        // The inset is taken at the middle of the row, hence the 0.5. With radius 4 the outermost
        // row is set in by 4 - sqrt(16 - 12.25), about 2.06, and the row next to the straight part
        // by about 0.03.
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
    const auto neues = Neu<Symbolmenue>();
    const auto stelle = neues->Bedecke(host, ort);
    if (!stelle)
        return;
    // Set before the menu opens, since it keeps the object alive after this call and
    // BeiGeschlossen clears it.
    offenes = neues;
    const auto menue = Neu<ContextMenu>();
    Fuelle(*menue, eintraege);
    menue->SetPlacementTarget(neues->flaeche_);
    menue->SetHorizontalOffset(stelle->X);
    menue->SetVerticalOffset(stelle->Y);
    menue->Closed += {neues.get(), &Symbolmenue::BeiGeschlossen};
    neues->fenster_->Zeige();
    menue->SetIsOpen(true);
}

void Symbolmenue::ZeigeHinweis(Hosts::ITervanHost& host, std::u16string_view text, Media::Point ort) {
    // The old tip goes first in any case. So an empty text, or a menu that is open, just takes it
    // away.
    if (const Ref<Symbolmenue> alter = std::exchange(hinweis, nullptr))
        alter->Schliesse();
    const auto neuer = text.empty() || offenes ? nullptr : Neu<Symbolmenue>();
    const auto stelle = neuer ? neuer->Bedecke(host, ort) : std::nullopt;
    if (!stelle)
        return;
    hinweis = neuer;
    ToolTipService::SetToolTip(*neuer->flaeche_, std::u16string(text));
    ToolTipService::SetInitialShowDelay(*neuer->flaeche_, 0);
    neuer->fenster_->SetzeAktivierbar(false);
    neuer->fenster_->Zeige();
    // Taken by the next layout, in PasseFormAn.
    neuer->rast_ = stelle;
}

/// As if the pointer rested in the window, which it can't: this gets no input.
void Symbolmenue::Raste(Media::Point ort) {
    using namespace Eingabe;
    fenster_->Eingabe(EingabeEreignis::Zeiger(EingabeArt::ZeigerBewegt, 1, ZeigerArt::Maus, ort,
                                              ZeigerTasten::Keine, ZeigerTasten::Keine, ModifierKeys::None,
                                              JetztMs()));
}

std::optional<Media::Point> Symbolmenue::Bedecke(Hosts::ITervanHost& host, Media::Point ort) {
    const auto system = host.SystemDarstellung();
    fenster_ = host.ErzeugeFenster({.Titel = u"Menü", .Breite = 1, .Hoehe = 1, .ImTaskleiste = false});
    auto* schirm = Als<Hosts::IHostMenuefenster>(fenster_);
    if (!schirm)
        return Schliesse(), std::nullopt;
    const Media::Point stelle = schirm->BedeckeSchirm(ort);
    // Nothing of the window shows until a layout has told PasseFormAn which parts are needed.
    schirm->SetzeForm({});
    flaeche_->SetStyle(Stil<Border>({{Border::BackgroundProperty, Themes::Farben::KlappFlaeche}}));
    flaeche_->SetTheme(Themes::Fluent::Erzeuge(system.Dunkel, system.Akzent, system.Systemschrift));
    bindung_ = Neu<Hosts::Fensterbindung>(fenster_, flaeche_);
    bindung_->Fensterwurzel().NachLayout += {this, &Symbolmenue::PasseFormAn};
    return stelle;
}

void Symbolmenue::BeiGeschlossen(ContextMenu&) {
    // The global reference may be the last one; halt keeps the object until Schliesse has
    // returned.
    const Ref<Symbolmenue> halt = std::exchange(offenes, nullptr);
    Schliesse();
}

void Symbolmenue::PasseFormAn() {
    // Taken out at the first layout, so that later ones post nothing. The task holds a reference,
    // so the object outlives the wait.
    if (const auto ort = std::exchange(rast_, std::nullopt)) // now there is something to rest on
        Dispatcher::Aktuell()->Post(DispatcherPrioritaet::Eingabe,
                                    [ich = Ref(this), ort = *ort] { ich->Raste(ort); });
    std::vector<Media::Rect> teile;
    for (const OverlayEintrag& eintrag : bindung_->Fensterwurzel().Overlays().Kinder<OverlayEintrag>())
        if (const UIElement* gezeigtes = eintrag.Child()) {
            const auto* menue = Als<Control>(gezeigtes);
            const auto* untermenue = Als<Border>(gezeigtes);
            // A menu is a Control and a submenu a Border. Other elements count as square, and
            // Umreisse then adds one plain rectangle.
            const auto ecken = menue        ? menue->CornerRadius()
                               : untermenue ? untermenue->CornerRadius()
                                            : UI::CornerRadius();
            Umreisse(teile, gezeigtes->Lage(), ecken.TopLeft);
        }
    Als<Hosts::IHostMenuefenster>(fenster_)->SetzeForm(teile);
}

} // namespace Tervan::UI::Controls
