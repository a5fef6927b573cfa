#pragma once

#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"

namespace Tervan::UI::Hosts {

/// For tests: an element in a window without a screen.
///
///     auto knopf = Neu<Button>();
///     Probefenster fenster(knopf, 200, 100);
///     fenster->Klicke(*knopf);
///     EXPECT_EQ(fenster->Vorgelesen(), "Fenster\n  Schaltflaeche Fokussiert [Aufrufen]\n");
class Probefenster {
public:
    Probefenster(Ref<UIElement> inhalt, double breite, double hoehe)
        : fenster_(Neu<HeadlessFenster>(nullptr, FensterOptionen{.Breite = breite, .Hoehe = hoehe})),
          bindung_(Neu<Fensterbindung>(fenster_, std::move(inhalt))) {}

    HeadlessFenster* operator->() const { return fenster_.get(); }
    Fensterbindung& Bindung() const { return *bindung_; }
    Fensterwurzel& Wurzel() const { return bindung_->Fensterwurzel(); }
    UIElement* Fokus() const { return bindung_->EingabeVerwaltung().FokusElement(); }

private:
    const Ref<HeadlessFenster> fenster_;
    const Ref<Fensterbindung> bindung_;
};

} // namespace Tervan::UI::Hosts
