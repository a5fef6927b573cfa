#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "app/protokoll/HostProtokoll.h"
#include "app/protokoll/Manifest.h"
#include "ui/controls/baeume/TreeView.h"

#include <map>

namespace Tervan::Studio::App {

/// A node that an extension shows. What is below it comes when it is opened.
class BaumEintrag final : public Objekt {
    TERVAN_KLASSE(BaumEintrag, Objekt, u"Tervan.Studio.App")

public:
    explicit BaumEintrag(BaumKnoten knoten);
    std::u16string ToString() const override { return Knoten.Text; }

    const BaumKnoten Knoten;
    Ref<UI::ObservableCollection> Kinder; ///< null for leaves; "Wird geladen…" at first
    bool Offen = false, Geladen = false;
};

/// A tree that an extension contributes. Its host says what stands in it.
class BaumAnsicht final : public Werkzeugfenster {
    TERVAN_KLASSE(BaumAnsicht, Werkzeugfenster, u"Tervan.Studio.App")

public:
    BaumAnsicht(IStudio& studio, AnsichtsBeitrag ansicht);
    const AnsichtsBeitrag& Ansicht() const { return ansicht_; }
    bool Fokussiere() override { return baum_->Focus(); }

    /// Reads a node again; the whole tree without one, or when it isn't shown. What goes wrong, the user
    /// reads among the output.
    Aufgabe<> LadeNeuAsync(std::optional<std::u16string> knoten = {});

protected:
    void Aufbau() override;

private:
    Aufgabe<> LadeKinderAsync(Ref<BaumEintrag> eintrag);
    Aufgabe<bool> FuelleAsync(Ref<UI::ObservableCollection> liste, std::optional<std::u16string> knoten);
    static Ref<BaumEintrag> Finde(const UI::ObservableCollection& eintraege, std::u16string_view id);
    BaumEintrag* Gewaehlter() const { return Als<BaumEintrag>(baum_->SelectedItem()); }
    void Oeffne(BaumEintrag& eintrag, bool offen);
    void Betaetige();
    void FuehreAus(const std::u16string& befehl);

    IStudio& studio_; // owns this
    const AnsichtsBeitrag ansicht_;
    const Ref<UI::ObservableCollection> wurzeln_ = Neu<UI::ObservableCollection>();
    const Ref<UI::Controls::TreeView> baum_;
    std::map<std::optional<std::u16string>, int32_t> fragen_; // by node
};

} // namespace Tervan::Studio::App
