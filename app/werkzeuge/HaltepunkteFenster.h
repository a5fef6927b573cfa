/*
 * Shows the breakpoints of a Haltepunkte object as rows that can be edited. Each row holds a copy
 * of its breakpoint, so a change has to reach punkte_ through Aendere, and changes made elsewhere
 * show only after Aktualisiere. Setze comes first: until then punkte_ is null.
 */
#pragma once

#include "app/debuggen/Haltepunkte.h"
#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::Studio::App {

/// A breakpoint as a row.
class HaltepunktEintrag final : public Objekt, public UI::INotifyPropertyChanged {
    TERVAN_KLASSE(HaltepunktEintrag, Objekt, u"Tervan.Studio.App")

public:
    explicit HaltepunktEintrag(Haltepunkt haltepunkt) : Punkt(std::move(haltepunkt)) {}

    Haltepunkt Punkt;
    std::u16string Meldung; ///< of the debugger
    // Notifies only if the breakpoint or the message differs, so it can be called for all rows on
    // every update.
    void Setze(const Haltepunkt& haltepunkt, const std::u16string& meldung);
    std::u16string Ort() const;
};

/// All breakpoints, with what they depend on.
class HaltepunkteFenster final : public Werkzeugfenster {
    TERVAN_KLASSE(HaltepunkteFenster, Werkzeugfenster, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return tabelle_->Focus(); }

    void Setze(Ref<Haltepunkte> punkte);
    /// After changes; not from within one.
    void Aktualisiere();
    /// The user wants to see the place.
    Ereignis<const Haltepunkt&> Geoeffnet;

protected:
    void Aufbau() override;

private:
    // Defined in the .cpp, so it can be used only there.
    template <typename F>
    void Aendere(HaltepunktEintrag& eintrag, F&& aendere);
    void FuegeTextspalte(const char16_t* kopf, std::optional<std::u16string> Haltepunkt::*text);
    void GeheZuFremdem(const Haltepunkt& punkt);

    // The cast holds because only Aktualisiere fills zeilen_, and with this type alone. The index
    // has to be below Count().
    HaltepunktEintrag& Zeile(int32_t index) const {
        return static_cast<HaltepunktEintrag&>(*zeilen_->Item(index));
    }

    Ref<Haltepunkte> punkte_;
    const Ref<UI::ObservableCollection> zeilen_ = Neu<UI::ObservableCollection>();
    const Ref<UI::Controls::DataGrid> tabelle_ = Neu<UI::Controls::DataGrid>();
    // Ties a column to the member that it edits, so that GeheZuFremdem can get from one to the
    // other.
    struct Textspalte {
        Ref<UI::Controls::DataGridColumn> Spalte;
        std::optional<std::u16string> Haltepunkt::*Text;
    };
    // In the order of the columns, so the first match is the leftmost.
    std::vector<Textspalte> textspalten_;
};

} // namespace Tervan::Studio::App
