#pragma once

#include "app/debuggen/DebugSitzung.h"
#include "app/debuggen/FremdeAusdruecke.h"
#include "app/fenster/Werkzeugfenster.h"
#include "app/werkzeuge/VariablenKnoten.h"
#include "ui/controls/baumtabelle/TreeDataGrid.h"

namespace Tervan::Studio::App {

/// Values of the stopped program, as a tree. Those that can be set can be edited.
class VariablenFenster : public Werkzeugfenster {
    TERVAN_KLASSE(VariablenFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return tabelle_->Focus(); }

    /// Of a frame; nothing without one.
    void Zeige(Ref<DebugSitzung> sitzung, std::optional<int32_t> rahmen);
    /// The user has changed one, and with it perhaps others.
    Ereignis<> Gesetzt;

protected:
    using DapVariable = Global::Dap::DapVariable;
    struct Wurzeln {
        std::vector<DapVariable> Werte;
        int32_t Behaelter = 0;   ///< the reference of what holds them
        bool ErsteOffen = false; ///< when it is new
    };
    virtual Aufgabe<Wurzeln> HoleAsync(Ref<DebugSitzung> sitzung, std::optional<int32_t> rahmen) = 0;
    /// A root has got another name; null: names stay.
    virtual std::function<void(VariablenKnoten&, const std::u16string&)> Umbenenner() { return nullptr; }

    void Aufbau() override;
    void ZeigeNeu() { Zeige(sitzung_, rahmen_); }
    const Ref<UI::Controls::TreeDataGrid> tabelle_ = Neu<UI::Controls::TreeDataGrid>();
    const Ref<UI::ObservableCollection> wurzeln_ = Neu<UI::ObservableCollection>();

private:
    static Aufgabe<> ZeigeAsync(Ref<VariablenFenster> ich, int32_t anzeige);
    void Setze(VariablenKnoten& knoten, const std::u16string& wert);
    static Aufgabe<> SetzeAsync(Ref<VariablenFenster> ich, Ref<VariablenKnoten> knoten, std::u16string wert);

    Ref<DebugSitzung> sitzung_;
    std::optional<int32_t> rahmen_;
    int32_t anzeigen_ = 0; // only the last one counts
};

/// What is in scope where the user looks.
class LokalFenster final : public VariablenFenster {
    TERVAN_KLASSE(LokalFenster, VariablenFenster, u"Tervan.Studio.App")

protected:
    Aufgabe<Wurzeln> HoleAsync(Ref<DebugSitzung> sitzung, std::optional<int32_t> rahmen) override;
};

/// The values of expressions that the user has entered. The last row takes a new one.
class UeberwachenFenster final : public VariablenFenster {
    TERVAN_KLASSE(UeberwachenFenster, VariablenFenster, u"Tervan.Studio.App")

public:
    using Texte = std::vector<std::u16string>;
    const Texte& Ausdruecke() const { return ausdruecke_; }
    /// The first 200 that aren't blank.
    void SetzeAusdruecke(const Texte& ausdruecke);
    /// By the user.
    Ereignis<> AusdrueckeGeaendert;
    /// These are not evaluated.
    Ref<FremdeAusdruecke> Fremde = Neu<FremdeAusdruecke>();
    bool Fokussiere() override;

protected:
    void Aufbau() override;
    Aufgabe<Wurzeln> HoleAsync(Ref<DebugSitzung> sitzung, std::optional<int32_t> rahmen) override;
    std::function<void(VariablenKnoten&, const std::u16string&)> Umbenenner() override;

private:
    Texte ausdruecke_;
};

} // namespace Tervan::Studio::App
