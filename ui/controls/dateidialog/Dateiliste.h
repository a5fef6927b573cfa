#pragma once

#include "ui/controls/dateidialog/Ordnerlauf.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

enum class Dateispalte : uint8_t { Name, Groesse, Geaendert };

/// What a folder holds, folders first, without what the user doesn't want to see.
class Dateiliste final : public IList {
    TERVAN_KLASSE(Dateiliste, IList, u"Tervan.UI.Controls")

public:
    int32_t Count() const override { return int32_t(sichtbare_.size()); }
    Ref<Objekt> Item(int32_t index) const override;
    int32_t IndexOf(const Objektgabe& wert) const override;
    const std::vector<Ref<Dateieintrag>>& Sichtbare() const { return sichtbare_; }
    /// Also those that aren't shown.
    size_t Gesamtzahl() const { return alle_.size(); }

    /// With `neu`, another folder begins.
    void Nimm(const Ordnerlieferung& lieferung, bool neu);
    void Leere() { Nimm({}, true); }

    using Frage = std::function<bool(const Dateieintrag&)>;
    void Filtere(Frage zeigt);
    /// A second time, the other way round.
    void OrdneNach(Dateispalte spalte);
    Dateispalte Ordnung() const { return spalte_; }
    bool IstAbsteigend() const { return absteigend_; }

private:
    bool StehtVor(const Ref<Dateieintrag>& a, const Ref<Dateieintrag>& b) const;
    void Ordne();

    std::vector<Ref<Dateieintrag>> alle_, sichtbare_;
    Frage zeigt_ = [](const Dateieintrag&) { return true; };
    Dateispalte spalte_ = Dateispalte::Name;
    bool absteigend_ = false;
};

} // namespace Tervan::UI::Controls
