#pragma once

#include "app/fenster/Werkzeugfenster.h"
#include "ui/controls/baeume/TreeView.h"
#include "ui/core/daten/Abgleichliste.h"

namespace Tervan::Studio::App {

/// A file or a folder, which reads what is in it when somebody asks.
class Dateiknoten final : public Objekt {
    TERVAN_KLASSE(Dateiknoten, Objekt, u"Tervan.Studio.App")

public:
    /// The watcher learns of each folder that is read.
    Dateiknoten(std::u16string pfad, bool istOrdner, std::shared_ptr<Ordnerwaechter> waechter);
    std::u16string ToString() const override;

    const std::u16string Pfad;
    const bool IstOrdner;
    /// Called when a folder proves to be empty, or isn't any more. What is below it calls the same.
    Rueckruf<Dateiknoten&> LeereGeaendert;

    /// Null for files. Until a folder is read, it says that it is being loaded.
    const Ref<UI::Abgleichliste>& Kinder();
    /// Brings what was read in line with the disk.
    Aufgabe<> AktualisiereAsync();

private:
    using Liste = UI::Abgleichliste::Elemente;
    static Liste Lies(const std::u16string& ordner, const Liste& bisherige,
                      const std::shared_ptr<Ordnerwaechter>& waechter);
    static bool StehtVor(Objekt& a, Objekt& b);
    static std::vector<Ref<Dateiknoten>> OrdnerIn(const Liste& knoten);

    const std::string schluessel_; // for sorting
    const std::shared_ptr<Ordnerwaechter> waechter_;
    Ref<UI::Abgleichliste> kinder_;
    bool gelesen_ = false;
    bool liest_ = false, nochmals_ = false; // one reads at a time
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
    void ZeigeAufklapper(Dateiknoten& knoten);
    void Aktualisiere();
    void Beginne();

    IStudio& studio_; // owns this
    const Ref<UI::Controls::TreeView> baum_ = Neu<UI::Controls::TreeView>();
    Ref<Dateiknoten> wurzel_;
    bool amAnfang_ = false; // the folder with which the studio starts is still to come
};

} // namespace Tervan::Studio::App
