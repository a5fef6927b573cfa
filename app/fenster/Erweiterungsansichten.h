#pragma once

#include "app/fenster/BaumAnsicht.h"
#include "app/fenster/LarixAnsicht.h"

namespace Tervan::Studio::App {

class Anordnung;

/// What extensions show: trees, pages in markup, and such pages as documents.
class Erweiterungsansichten final : public Objekt {
public:
    explicit Erweiterungsansichten(IStudio& studio) : studio_(studio) {}

    /// Makes the views that extensions declare, as tools.
    void Stelle(Anordnung& anordnung);
    /// Extensions may begin when one sees their trees.
    void WeckeBaeume() const;
    /// Asks the extension, which runs now, for what stands in them.
    void LadeBaeume(std::u16string_view erweiterung) const;
    void LadeSeiten();

    /// Null if no extension shows a tree of that id.
    Ref<BaumAnsicht> Baum(std::u16string_view id) const;
    /// A view in markup as a document: the id of the new instance, or nothing if there is no such view.
    std::optional<std::u16string> OeffneDokument(const OeffnenParameter& parameter);

protected:
    void Aufbau() override;

private:
    IStudio& studio_; // owns this
    std::vector<Ref<BaumAnsicht>> baeume_;
    std::map<std::u16string, Ref<LarixAnsicht>> seiten_; // by instance
};

} // namespace Tervan::Studio::App
