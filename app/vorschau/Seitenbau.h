#pragma once

#include "app/vorschau/Seitennamen.h"
#include "ui/layout/Panel.h"

namespace Tervan::UI {
class FrameworkElement;
class Style;
class Trigger;
} // namespace Tervan::UI

namespace Tervan::UI::Designer {

/// Makes an object of a project's page, by running the statements that the translator has written over the
/// classes of this program. Code that people wrote doesn't run here; what is missing because of that stands
/// in Hinweise().
class Seitenbau {
public:
    explicit Seitenbau(Seitenvorrat& vorrat) : vorrat_(vorrat), namen_(vorrat) {}
    ~Seitenbau();

    /// An InvalidOperationException where there is nothing to show.
    Ref<Objekt> Erzeuge(const std::u16string& klasse);
    const std::vector<std::u16string>& Hinweise() const { return hinweise_; }
    /// Elements find the resources around them when they have their place in the window. False when none was
    /// waiting for that.
    bool LoeseVerweise();

    /// Where the name of an element stands in the markup.
    struct Ort {
        int32_t Zeile, Spalte;
        bool operator==(const Ort&) const = default;
    };
    const Ort* Herkunft(const Objekt& element) const;
    Objekt* Element(Ort ort) const;

private:
    /// What an expression yields.
    struct Wert {
        Ref<Tervan::Objekt> Objekt;
        std::u16string Text =
            {}; // of a value whose type the target knows, such as the member of an enumeration
        bool IstText = false;
        const TervanProperty<>* Feld = nullptr;
        const RessourcenSchluessel<>* Schluessel = nullptr;
        const Tervan::Typ* Typ = nullptr;
    };
    /// The variables of a block, and those around it.
    struct Bereich;
    using Umgebung = std::shared_ptr<Bereich>;
    using Argumente = std::span<const Ausdruck* const>;

    static constexpr const char16_t* OhneHandler = u"Ereignishandler laufen in der Vorschau nicht.";
    static constexpr const char16_t* OhneDaten = u"Bindungen an Daten bleiben in der Vorschau leer.";
    static constexpr const char16_t* OhneCode = u"Die Vorschau zeigt die Seite ohne ihren Code-Behind.";
    void Hinweis(std::u16string text);
    static const RessourcenSchluessel<>& Schluessel(const Wert& wert);

    Umgebung NeueUmgebung(Umgebung aussen);
    /// What the block returns.
    Wert Fuehre(const std::vector<Anweisung>& block, const Umgebung& umgebung);
    void Fuehre(const Anweisung& anweisung, const Umgebung& umgebung);
    void Weise(const Ausdruck& ziel, const Wert& wert, const Umgebung& umgebung);
    Wert Rufe(const Ausdruck& funktion, const Umgebung& umgebung, std::span<const Ref<Objekt>> argumente);

    Wert Lies(const Ausdruck& a, const Umgebung& umgebung);
    Wert LiesWeg(const std::u16string& weg);
    Wert LiesGlied(const Ausdruck& a, const Umgebung& umgebung);
    Wert Neues(const Ausdruck& a, const Umgebung& umgebung);

    // Calls, in Seitenbau_aufrufe.cpp
    Wert Aufruf(const Ausdruck& a, const Umgebung& umgebung);
    Wert Statisch(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung);
    Wert Methode(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung);
    void Fuege(const Ausdruck& liste, const Wert& wert, const Umgebung& umgebung);
    Wert AmElement(TervanObject& element, std::u16string_view name, Argumente argumente,
                   const Umgebung& umgebung);
    void Binde(TervanObject& ziel, Argumente argumente, const Umgebung& umgebung);
    void BindeVorlage(bool bedingt, Objekt& control, Argumente argumente, const Umgebung& umgebung);
    Ref<Objekt> Vorlage(const Ausdruck& was, Argumente argumente, const Umgebung& umgebung);
    template <typename T>
    void Setze(T& stil, Argumente argumente, const Umgebung& umgebung);

    bool Wahr(const Ausdruck& a, const Umgebung& umgebung);
    std::u16string AlsText(const Wert& wert) const;
    Ref<Objekt> Passend(const Wert& wert, const Tervan::Typ& ziel) const;
    Ref<Objekt> Passend(const Ausdruck& a, const Tervan::Typ& ziel, const Umgebung& umgebung) {
        return Passend(Lies(a, umgebung), ziel);
    }
    template <typename T>
    T& Als(const Wert& wert) const;

    Seitenvorrat& vorrat_;
    Seitennamen namen_;
    struct Verweis {
        Ref<FrameworkElement> Element;
        const TervanProperty<>& Feld;
        const RessourcenSchluessel<>& Schluessel;
    };
    std::vector<Verweis> verweise_;
    std::vector<std::weak_ptr<Bereich>> umgebungen_;
    std::vector<std::u16string> hinweise_;
    struct Gemerkt {
        Ref<Objekt> Element;
        Seitenbau::Ort Ort;
    };
    std::unordered_map<const Objekt*, Gemerkt> herkunft_;
    int tiefe_ = 0; // of pages in pages
};

} // namespace Tervan::UI::Designer
