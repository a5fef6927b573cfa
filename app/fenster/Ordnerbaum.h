#pragma once

#include "app/fenster/Anordnung.h"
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
class Ordnerbaum final : public UI::Controls::DockPane, public IFokussierbar {
    TERVAN_KLASSE(Ordnerbaum, DockPane, u"Tervan.Studio.App")

public:
    bool Fokussiere() override { return baum_->Focus(); }

    /// The user wants to see a file.
    Ereignis<const std::u16string&> Geoeffnet;

    /// An empty text shows nothing.
    void SetOrdner(const std::u16string& ordner);
    void Aktualisiere();

protected:
    void Aufbau() override;

private:
    bool Oeffne();

    const Ref<UI::Controls::TreeView> baum_ = Neu<UI::Controls::TreeView>();
    Ref<Dateiknoten> wurzel_;
};

} // namespace Tervan::Studio::App
