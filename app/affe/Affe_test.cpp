#include "app/Klassenseite.h"
#include "app/affe/Meldungen.h"
#include "app/affe/Methoden.h"
#include "app/affe/Nutzer.h"

#include "basis/proben/Probeuhr.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/animation/Animator.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/hosts/Probefenster.h"
#include "ui/larix/LarixObjekt.h"
#include "ui/larix/Werteleser.h"
#include "ui/layout/WrapPanel.h"

#include <malloc.h>

extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

// A monkey at the window. It makes elements of all classes, gives them any values, data and each other as
// children, calls their methods, uses the window in every way, and answers events by failing, removing and
// changing. Whatever it does, the framework must have nothing to report; the window must go on, come to rest,
// and give all its memory back.
//
// tools/affe lets many of them play for long.

namespace Tervan::Affen {
namespace {

using namespace Markup::Laufzeit;

size_t Belegt() {
    return &__sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes()
                                                    : mallinfo2().uordblks;
}

class Affe {
public:
    explicit Affe(uint32_t samen) : los_(samen) {
        for (const Typ* typ : Typ::Alle())
            if (LarixLaufzeit::TryTyp(typ->Name()) == typ)
                (typ->IstEin(UIElement::Klasse()) ? elementtypen_ : andere_).push_back(typ);
        for (auto& liste : listen_)
            liste = Neu<ObservableCollection>();
        for (auto& satz : saetze_)
            satz = Neu<LarixObjekt>();
    }
    ~Affe() { dispatcher_->Dispose(); }

    /// One window, from its first element to its end.
    void Spiele(int schritte) {
        {
            auto wurzel = Neu<Layout::WrapPanel>();
            Hosts::Probefenster fenster(wurzel, 400, 300);
            fenster->Bildschirm = {600, 400};
            Nutzer nutzer(los_, *fenster.operator->());
            // What moves on and on by nature must rest for those who want it so.
            fenster.Wurzel().SetValue(Animation::Bewegung::ReduziertProperty, true);
            elemente_ = {Schwach<UIElement>(wurzel.get())};
            for (int i = 0; i < 40; i++)
                Versuche([&] { Baue(); });
            fenster->Eilig = true;
            for (int i = 0; i < schritte; fenster->Bild(fenster->Zeit() + 16))
                for (int stoss = los_.Stoss(); stoss > 0 && i < schritte; stoss--, i++) {
                    Lebensbereich bereich;
                    Schritt(nutzer);
                    PruefeTastatur(fenster);
                }
            fenster->Eilig = false;
            nutzer.GehWeg();
            Ruhe(*fenster.operator->());
            for (auto& griff : std::exchange(griffe_, {}))
                griff->Dispose();
        }
        LoeseKnoten();
        for (const auto& element : elemente_)
            if (auto lebt = element.Hole())
                ADD_FAILURE() << "never freed: " << NachUtf8(lebt->GetType().Name());
    }

private:
    void Schritt(Nutzer& nutzer) {
        switch (los_.Zahl(16)) {
        case 0:
        case 1:
            return Versuche([&] { Baue(); });
        case 2:
        case 3:
        case 4:
            return Versuche([&] { Setze(*Ding()); });
        case 5:
            return Versuche([&] { Entferne(*Element()); });
        case 6:
            return Versuche([&] { Horche(*Ding()); });
        case 7:
            return Versuche([&] { AendereDaten(); });
        case 8:
            return Versuche([&] { Rufe(*Element()); });
        case 9:
            return Warte(los_.Zahl(500));
        default:
            return nutzer.Handle();
        }
    }
    /// What the monkey does as a program may be refused.
    template <typename F>
    static void Versuche(F&& schritt) {
        try {
            schritt();
        } catch (const Ausnahme&) {
        }
    }
    void Warte(int millisekunden) {
        uhr_.Gehe(millisekunden);
        dispatcher_->Abarbeiten();
    }

    /// Keys go to somebody who can be seen and used.
    static void PruefeTastatur(const Hosts::Probefenster& fenster) {
        const auto& eingabe = fenster.Bindung().EingabeVerwaltung();
        const UIElement* fokus = fenster->Bilder(1) ? eingabe.FokusElement() : nullptr;
        EXPECT_TRUE(!fokus || (fokus->IsEnabled() && eingabe.ErreichenTasten(*fokus)))
            << "the keyboard is with a " << NachUtf8(fokus->GetType().Name());
    }

    /// With nobody at it, the window stops drawing.
    void Ruhe(Hosts::HeadlessFenster& fenster) {
        for (const auto& schwach : elemente_)
            if (auto element = schwach.Hole())
                Versuche([&] { element->ClearValue(Animation::Bewegung::ReduziertProperty); });
        fenster.Melde(Hosts::FensterAenderungsArt::Sichtbar);
        for (int i = 0; i < 20; i++) {
            fenster.Bilder(50);
            Warte(1000);
        }
        EXPECT_LT(fenster.Bilder(2000), 2000) << "the window does not come to rest";
    }

    /// Elements and data may hold each other, which is the monkey's own fault.
    void LoeseKnoten() {
        for (auto& liste : listen_)
            liste->Clear();
        for (auto& satz : saetze_)
            for (const auto& eintrag : std::vector(satz->Eintraege()))
                satz->Setze(eintrag.Schluessel, nullptr);
        for (const auto& [schwach, feld] : fremde_)
            if (auto element = schwach.Hole())
                Versuche([&] { element->ClearValue(*feld); });
        for (const auto& ding : Lebende())
            for (const TervanProperty<>* feld : Felder(ding->GetType()))
                if (feld->Werttyp().IstEin(Objekt::Klasse()))
                    Versuche([&] { ding->ClearValue(*feld); });
        for (const auto& ding : Lebende())
            for (const Typ* t = &ding->GetType(); t; t = t->Basis())
                for (const EinfachesGlied& glied : t->EinfacheGlieder()) {
                    if (glied.Leere)
                        Versuche([&] { glied.Leere(*ding); });
                    if (glied.Setze && glied.Werttyp().IstEin(UIElement::Klasse()))
                        Versuche([&] { glied.Setze(*ding, nullptr); });
                }
        for (const auto& ding : Lebende()) // rows stay until the next layout, and hold their items
            if (auto* element = Als<UIElement>(ding))
                Versuche([&] { element->Measure({400, 300}); });
        while (dispatcher_->Abarbeiten() > 0) {
        }
    }
    std::vector<Ref<TervanObject>> Lebende() const {
        std::vector<Ref<TervanObject>> lebende;
        for (const auto& schwach : elemente_)
            lebende.push_back(schwach.Hole());
        for (const auto& schwach : dinge_)
            lebende.push_back(schwach.Hole());
        std::erase(lebende, nullptr);
        return lebende;
    }
    static std::vector<const TervanProperty<>*> Felder(const Typ& typ) {
        std::vector<const TervanProperty<>*> felder;
        for (const Typ* t = &typ; t; t = t->Basis())
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* feld = dynamic_cast<const TervanProperty<>*>(glied); feld && !feld->ReadOnly())
                    felder.push_back(feld);
        return felder;
    }

    // Elements and values -----------------------------------------------------------------

    Ref<UIElement> Element() {
        while (true) { // the first one always lives
            Schwach<UIElement>& eines = los_.Eines(elemente_);
            if (auto element = eines.Hole())
                return element;
            std::swap(eines, elemente_.back());
            elemente_.pop_back();
        }
    }
    /// An element, or what belongs to some: a column, a flyout.
    Ref<TervanObject> Ding() {
        if (!dinge_.empty() && los_.Einmal(4))
            if (auto ding = los_.Eines(dinge_).Hole())
                return ding;
        return Element();
    }
    Ref<Objekt> Neues(const std::vector<const Typ*>& typen) {
        Ref<Objekt> neues = los_.Eines(typen)->Erzeuge();
        if (auto* element = Als<UIElement>(neues))
            elemente_.push_back(Schwach<UIElement>(element));
        else if (auto* ding = Als<TervanObject>(neues))
            dinge_.push_back(Schwach<TervanObject>(ding));
        return neues;
    }

    void Baue() {
        auto eltern = los_.Einmal(2) ? elemente_[0].Hole() : Element(); // most others hold only one
        const Typ& typ = eltern->GetType();
        auto feld = LarixLaufzeit::TryEigenschaft(typ, typ.Inhalt());
        if (!feld)
            return;
        Ref<Objekt> kind = los_.Zahl(6)   ? Neues(elementtypen_)
                           : los_.Zahl(3) ? Neues(andere_)
                                          : Ref<Objekt>(Element());
        feld->IstListe() ? feld->Fuege(*eltern, kind) : feld->Setze(*eltern, kind);
    }

    void Entferne(UIElement& element) {
        auto* eltern = element.VisualParent();
        if (auto* panel = Als<Layout::Panel>(eltern))
            return void(panel->Children.Remove(&element));
        if (auto feld = eltern ? LarixLaufzeit::TryEigenschaft(eltern->GetType(), eltern->GetType().Inhalt())
                               : std::nullopt;
            feld && feld->IstSetzbar())
            feld->Setze(*eltern, nullptr);
    }

    double Kommazahl() {
        static constexpr double zahlen[] = {0,
                                            1,
                                            -1,
                                            0.5,
                                            10,
                                            100,
                                            1e6,
                                            1e300,
                                            -1e300,
                                            1e-300,
                                            3e9,
                                            17.3,
                                            -0.0,
                                            200,
                                            std::numeric_limits<double>::infinity(),
                                            std::numeric_limits<double>::quiet_NaN()};
        return los_.Einmal(2) ? los_.Zahl(300) : los_.Eines(zahlen);
    }

    Ref<Objekt> Wert(const Typ& typ) {
        if (los_.Einmal(12))
            return nullptr;
        if (typ.Mitglieder())
            return typ.Mitglied(los_.Zahl(8) ? los_.Eines(typ.Mitglieder()->Werte) : los_.Zahl(256));
        if (typ == TypVon<double>())
            return Verpacke(Kommazahl());
        if (typ == TypVon<bool>())
            return Verpacke(los_.Einmal(2));
        if (typ == TypVon<int32_t>())
            return Verpacke(los_.Zahl(3) ? los_.Zahl(10) - 2 : los_.Irgendeine());
        if (typ == TypVon<std::u16string>())
            return Verpacke(los_.Text());
        if (typ == TypVon<Media::Point>())
            return Verpacke(Media::Point{Kommazahl(), Kommazahl()});
        if (typ == TypVon<Thickness>())
            return Verpacke(Thickness{Kommazahl(), Kommazahl(), Kommazahl(), Kommazahl()});
        if (typ == TypVon<CornerRadius>())
            return Verpacke(CornerRadius{Kommazahl(), Kommazahl(), Kommazahl(), Kommazahl()});
        if (typ == Objekt::Klasse())
            return los_.Einmal(2) ? Neues(elementtypen_) : Datum();
        if (typ == Befehle::ICommand::Klasse())
            return Neu<Befehle::RelayCommand>([this] { Antworte(*Element()); });
        if (ObservableCollection::Klasse().IstEin(typ))
            return los_.Eines(listen_);
        if (typ.IstEin(TervanObject::Klasse())) {
            std::vector<const Typ*> passende;
            for (auto* typen : {&elementtypen_, &andere_})
                std::copy_if(typen->begin(), typen->end(), std::back_inserter(passende),
                             [&](const Typ* t) { return t->IstEin(typ); });
            return passende.empty() ? nullptr : Neues(passende);
        }
        auto text = Beispielwert(typ);
        return text ? Markup::Werteleser::TryLies(*text, typ) : nullptr;
    }

    void Setze(TervanObject& element) {
        const Typ& typ =
            los_.Zahl(6) ? element.GetType() : *los_.Eines(Typ::Alle()); // attached ones, and those of others
        const auto felder = Felder(typ);
        if (felder.empty())
            return;
        const TervanProperty<>& feld = *los_.Eines(felder);
        typ.RichteEin();
        if (!element.GetType().IstEin(typ))
            fremde_.emplace_back(&element, &feld);
        if (los_.Zahl(5))
            feld.SchreibeIn(element, Wert(feld.Werttyp()));
        else
            element.ClearValue(feld);
    }

    void Rufe(UIElement& element) {
        std::vector<const Methode*> passende;
        for (const Methode& methode : Methode::Alle())
            if (methode.Hat(element))
                passende.push_back(&methode);
        los_.Eines(passende)->Rufe(element, [this](const Typ& typ) { return Wert(typ); });
    }

    // Data that is shown ----------------------------------------------------------------------

    Ref<Objekt> Datum() {
        switch (los_.Zahl(6)) {
        case 0:
            return los_.Eines(saetze_);
        case 1:
            return los_.Eines(listen_);
        case 2:
            return Verpacke(Kommazahl());
        default:
            return Verpacke(los_.Text());
        }
    }

    void AendereDaten() {
        ObservableCollection& liste = *los_.Eines(listen_);
        const int anzahl = liste.Count(), ort = los_.Zahl(anzahl + 1), anderer = los_.Zahl(anzahl + 1);
        switch (los_.Zahl(10)) {
        case 0:
            return liste.RemoveAt(ort);
        case 1:
            return liste.Replace(ort, Datum());
        case 2:
            return liste.Move(ort, anderer);
        case 3:
            return los_.Zahl(4) ? void() : liste.Clear();
        case 4:
        case 5:
            return los_.Eines(saetze_)->Setze(los_.Einmal(2) ? u"a" : u"b", Verpacke(los_.Text()));
        default:
            return liste.Insert(ort, los_.Zahl(8) ? Datum() : Neues(elementtypen_));
        }
    }

    // Events --------------------------------------------------------------------------------

    void Horche(TervanObject& element) {
        std::vector<LarixEreignis> ereignisse;
        for (const Typ* t = &element.GetType(); t; t = t->Basis()) {
            for (auto* glied = t->ErstesGlied(); glied; glied = glied->Naechstes())
                if (auto* feld = dynamic_cast<const RoutedEvent<>*>(glied); feld && Als<UIElement>(&element))
                    ereignisse.push_back({.Feld = feld});
            for (const EinfachesGlied& glied : t->EinfacheGlieder())
                if (glied.Abonniere)
                    ereignisse.push_back({.Glied = &glied});
        }
        if (ereignisse.empty())
            return;
        griffe_.push_back(
            los_.Eines(ereignisse).Abonniere(element, [this, e = Schwach<TervanObject>(&element)] {
                if (auto element = e.Hole())
                    Antworte(Als<UIElement>(element) ? *Als<UIElement>(element) : *Element());
            }));
    }
    void Antworte(UIElement& element) {
        if (tiefe_ > 2)
            return;
        tiefe_++;
        Versuche([&] {
            switch (los_.Zahl(7)) {
            case 0:
            case 1:
                return Entferne(element);
            case 2:
                return Baue();
            case 3:
                return AendereDaten();
            default:
                return Setze(element);
            }
        });
        tiefe_--;
        if (los_.Einmal(6))
            throw Laune();
    }

    Los los_;
    Probeuhr uhr_;
    const Ref<Dispatcher> dispatcher_ = Dispatcher::Erzeuge();
    std::vector<const Typ*> elementtypen_, andere_;
    std::array<Ref<ObservableCollection>, 4> listen_;
    std::array<Ref<LarixObjekt>, 4> saetze_;
    std::vector<Schwach<UIElement>> elemente_;
    std::vector<Schwach<TervanObject>> dinge_;
    std::vector<std::pair<Schwach<TervanObject>, const TervanProperty<>*>>
        fremde_; // set, though of other classes
    std::vector<Ref<Griff>> griffe_;
    int tiefe_ = 0;
};

TEST(Affe, BringtKeinFensterUm) {
    const Meldungen meldungen;
    const Spielplan plan(6000);
    size_t nachDerHaelfte = 0;
    plan.Spiele([&](uint32_t samen, int i) {
        Affe(samen).Spiele(plan.Schritte);
        if (i == plan.Fenster() / 2)
            nachDerHaelfte = Belegt();
    });
    EXPECT_LT(double(Belegt()), double(nachDerHaelfte) * 1.2 + 4e7); // fonts may still be read late
}

} // namespace
} // namespace Tervan::Affen
