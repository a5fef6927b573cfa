#pragma once

#include "ui/core/daten/ObservableCollection.h"

namespace Tervan::UI {

/// A list that takes on the state of something from time to time, such as the files of a folder:
///
///     dateien->Uebernimm(LiesDateien(), NachNamen);
///
/// It tells of the items that came and went, range by range; of many ranges, only that all is to be read
/// anew.
class Abgleichliste : public ObservableCollection {
    TERVAN_KLASSE(Abgleichliste, ObservableCollection, u"Tervan.UI")

public:
    using Elemente = std::vector<Ref<Objekt>>;
    /// Whether an item stands before another one.
    using Ordnung = std::function<bool(Objekt&, Objekt&)>;

    const Elemente& Stand() const { return elemente_; }
    /// Both states should be in that order: in any other, more is told than has changed.
    void Uebernimm(Elemente neue, const Ordnung& stehtVor);

private:
    struct Abschnitt {
        size_t Ab, Weg;   // so many items go there …
        size_t Von, Dazu; // … and these new ones come
    };
    std::vector<Abschnitt> Vergleiche(const Elemente& neue, const Ordnung& stehtVor) const;
    bool Tausche(const Abschnitt& abschnitt, const Elemente& neue);
};

} // namespace Tervan::UI
