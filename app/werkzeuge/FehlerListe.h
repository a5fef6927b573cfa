#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "app/kern/DiagnosenSammlung.h"
#include "basis/aufgaben/Aufgabe.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/core/daten/Abgleichliste.h"
#include "ui/text/TextBlock.h"

namespace Tervan::Studio::App {

/// A finding as a row.
class FehlerEintrag final : public Objekt {
    TERVAN_KLASSE(FehlerEintrag, Objekt, u"Tervan.Studio.App")

public:
    FehlerEintrag(DiagnosenSammlung::Funde funde, size_t nummer);

    const DiagnosenSammlung::Funde Funde; ///< among which it stands
    const SprachDiagnose& Diagnose;
    const std::u16string Pfad; ///< the URI of what is no file

    std::u16string_view Symbol() const;
    /// The first line: servers write their notes below a message.
    std::u16string Beschreibung() const;
    std::u16string_view Datei() const { return datei_; }
    int32_t Zeile() const { return Diagnose.Bereich.Start.Line + 1; }
    int32_t Spalte() const { return Diagnose.Bereich.Start.Character + 1; }
    bool StehtVor(const FehlerEintrag& anderer) const;

private:
    const std::u16string_view datei_; // asked for often while they are sorted
};

/// What language servers and tasks have found, the worst first.
class FehlerListe final : public Werkzeugfenster {
    TERVAN_KLASSE(FehlerListe, Werkzeugfenster, u"Tervan.Studio.App")

public:
    explicit FehlerListe(Ref<DiagnosenSammlung> diagnosen) : diagnosen_(std::move(diagnosen)) {}
    void BereiteVor() override { Aktualisiere(); }
    bool Fokussiere() override { return tabelle_->Focus(); }

    /// The paths of the open files, and of the one in front, which may be empty.
    std::function<std::vector<std::u16string>()> OffeneDateien;
    std::function<std::u16string()> AktuelleDatei;
    /// The user wants to see the place.
    Ereignis<const SprachDiagnose&> Geoeffnet;

    void Aktualisiere();
    /// In a moment: findings come in swarms.
    void AktualisiereSpaeter();
    /// Others are open or in front.
    void DateienGewechselt();

protected:
    void Aufbau() override;

private:
    using Eintraege = UI::Abgleichliste::Elemente;
    void BaueTabelle();
    static Aufgabe<> AktualisiereNachAsync(Schwach<FehlerListe> liste);
    UI::Abgleichliste::Ordnung Ordnung() const;
    void SortiereNach(UI::Controls::DataGridColumn& spalte);
    void LiesFunde();
    void ReiheEin(Eintraege neue);
    std::optional<std::vector<std::u16string>> Bereich() const;
    void Zeige(Eintraege eintraege);

    const Ref<DiagnosenSammlung> diagnosen_;
    std::vector<DiagnosenSammlung::Funde> funde_;                    // as last read
    Eintraege eintraege_;                                            // of them, in their order
    const Ref<UI::Abgleichliste> zeilen_ = Neu<UI::Abgleichliste>(); // those that are shown
    bool geplant_ = false;
    std::array<Ref<UI::Controls::ToggleButton>, 3> schalter_; // for errors, warnings and the rest
    const Ref<UI::Controls::ComboBox> bereich_ = Neu<UI::Controls::ComboBox>();
    const Ref<UI::Controls::TextBlock> hinweis_ = Neu<UI::Controls::TextBlock>();
    Ref<UI::Controls::DataGridColumn> sortierspalte_; // null: the worst first
    const Ref<UI::Controls::DataGrid> tabelle_ = Neu<UI::Controls::DataGrid>();
};

} // namespace Tervan::Studio::App
