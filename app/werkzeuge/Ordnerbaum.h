#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/baeume/TreeView.h"

namespace Tervan::Studio::App {

/// A file or a folder, which reads what is in it when somebody asks.
class Dateiknoten final : public Objekt {
    TERVAN_KLASSE(Dateiknoten, Objekt, u"Tervan.Studio.App")

public:
    Dateiknoten(std::u16string pfad, bool istOrdner);
    std::u16string ToString() const override;

    const std::u16string Pfad;
    const bool IstOrdner;

    /// Null for files.
    const Ref<UI::ObservableCollection>& Kinder();
    /// Brings what was read in line with the disk.
    void Aktualisiere();

private:
    void GleicheAb();
    static std::vector<Ref<Dateiknoten>> Lies(const std::u16string& ordner);
    /// Folders first, then by name as people read it.
    bool StehtVor(const Dateiknoten& anderer) const;
    Dateiknoten& Kind(int32_t index) const { return *Als<Dateiknoten>(kinder_->Item(index)); }

    const std::string schluessel_; // for sorting
    Ref<UI::ObservableCollection> kinder_;
};

/// The files of the open folder.
class Ordnerbaum final : public Werkzeugfenster {
    TERVAN_KLASSE(Ordnerbaum, Werkzeugfenster, u"Tervan.Studio.App")

public:
    explicit Ordnerbaum(IStudio& studio) : studio_(studio) {}
    bool Fokussiere() override { return baum_->Focus(); }

protected:
    void Aufbau() override;

private:
    bool Oeffne();
    void WechsleOrdner();
    void Aktualisiere();

    IStudio& studio_; // owns this
    const Ref<UI::Controls::TreeView> baum_ = Neu<UI::Controls::TreeView>();
    Ref<Dateiknoten> wurzel_;
};

} // namespace Tervan::Studio::App
