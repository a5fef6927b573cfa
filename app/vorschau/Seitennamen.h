#pragma once

#include "app/vorschau/Programmtext.h"
#include "basis/fehler/Ausnahme.h"
#include "larix/vorschau/Abbild.h"
#include "ui/core/TervanProperty.h"
#include "ui/core/stil/ResourceDictionary.h"

#include <map>
#include <unordered_map>

namespace Tervan::UI::Designer {

/// The statement can't run here. An empty message: because an earlier one could not.
TERVAN_AUSNAHME(NichtAusfuehrbar, Ausnahme, u"");

/// The translated pages of a project, as the language server has sent them. Each is read when somebody uses
/// it, and once.
class Seitenvorrat {
public:
    void Nimm(Protokoll::Abbild abbild);
    /// Null for classes that are no page.
    const Programmtext* Seite(const std::u16string& klasse);
    /// The class of the framework that stands for one that is written in C# alone. Null for all others.
    const std::u16string* Vertretung(const std::u16string& klasse) const;

private:
    struct Eintrag {
        std::u16string Text;
        Ref<Programmtext> Gelesen;
    };
    std::map<std::u16string, Eintrag> seiten_; // by class, like the next one
    std::map<std::u16string, std::u16string> vertretungen_;
};

/// What the names in translated pages mean in this program: classes, properties and keys. What it doesn't
/// know can't run.
class Seitennamen {
public:
    explicit Seitennamen(Seitenvorrat& vorrat) : vorrat_(vorrat) {}

    /// The class of the framework that a name means, or that stands for one of the project.
    const Tervan::Typ& Typ(const std::u16string& name) const;
    const TervanProperty<>& Feld(const std::u16string& weg);
    const RessourcenSchluessel<Ref<Objekt>>& Schluessel(const std::u16string& weg);

    /// Fluent.Farben.X, ThemeFarben.X, ThemeMasse.X and Theme.X name keys of the theme; null for all others.
    static const RessourcenSchluessel<>* Themenschluessel(std::u16string_view weg);
    /// Values that are made of numbers or a text, as a reader of texts knows them; null for all others.
    static const Tervan::Typ* Werttyp(std::u16string_view name);
    static bool IstRahmenwerk(std::u16string_view weg) {
        return weg.starts_with(u"Tervan.UI.") || weg.starts_with(u"System.");
    }
    /// "A.B.C" as "A.B" and "C".
    static std::pair<std::u16string_view, std::u16string_view> Trenne(std::u16string_view weg);

private:
    Seitenvorrat& vorrat_;
    std::map<std::u16string, std::unique_ptr<RessourcenSchluessel<Ref<Objekt>>>> schluessel_;
    std::unordered_map<std::u16string, const TervanProperty<>*> felder_;
};

} // namespace Tervan::UI::Designer
