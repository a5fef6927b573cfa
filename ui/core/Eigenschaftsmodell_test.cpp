/*
 * Checks the property system against a model by comparing traces. For each event Lebe carries out
 * one Zug, and the callbacks that follow take further ones from the script, nested as deep as it
 * lasts; each call leaves a line, and the final line holds the values of all objects. The base
 * class Welt keeps script, trace, parents and limits, so that Regeln and Wirklichkeit differ only
 * in how they carry out an operation. State is carried from event to event, hence a difference may
 * have its cause much earlier than the step that shows it.
 */
#include "ui/core/Anwendung.h"
#include "ui/core/TervanObject.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <random>

/// Two worlds live through the same random events: the property system, and its
/// rules, told as plainly as possible. Every call that one makes the other must
/// make too, at the same moment and with the same values.
///
/// Values are the numbers 0 to 3, whatever type a property gives them.

namespace Tervan::UI {
namespace {

// The number tells failures apart, so the trace shows not only that one arrived but which.
struct Wurf {
    int nummer;
};

enum class Tat { Nichts, Setze, Loesche, Begrenze, Haenge, Abonniere, Beende, Wirf };
// Every field is drawn for every event, and some serve twice: Haenge makes the new parent out of
// eigenschaft and wert, Beende the subscription out of wert and objekt.
struct Zug {
    Tat tat;
    int objekt, eigenschaft, stufe, wert;
    bool hier; // in a callback: on the very object and property that it is about
};

struct Art {
    int standard, standardDerZweige;
    bool meldet, vererbt, begrenzt, begrenztStandard;
};
// Must agree with the TERVAN_DEFINIERE lines and with the override in Zweig, which say the same to
// the property system.
constexpr Art Arten[] = {
    {1, 1, true, false, false, false}, // A: double
    {2, 2, true, true, true, true},    // B: double
    {0, 0, true, true, false, false},  // C: text
    {0, 0, false, true, false, false}, // D: object
    {1, 3, false, false, true, false}, // E: int
};
// Objects 0 to 3 are a Knoten each, 4 to 6 a Zweig.
constexpr int Eigenschaften = std::size(Arten), Objekte = 7, ErsterZweig = 4;

/// What both worlds share: the script of events, and the trace of the calls.
class Welt {
public:
    virtual ~Welt() = default;

    /// Does what is asked, and in each callback that follows from it the next thing in the script.
    std::vector<std::string> Lebe(const Zug& zug, std::vector<Zug> drehbuch) {
        spur_.clear();
        drehbuch_ = std::move(drehbuch);
        naechster_ = 0;
        try {
            Tue(zug);
        } catch (const Wurf& w) {
            Notiere("beim Schreiber", w.nummer);
        }
        Notiere("danach");
        for (int o = 0; o < Objekte; o++)
            for (int e = 0; e < Eigenschaften; e++)
                spur_.back() += char('0' + Wert(o, e));
        return spur_;
    }

    // Notes the call first, then acts. The position moves on before Tue, because Tue may lead to
    // further callbacks, and those must get the next entry rather than this one again. Once the
    // script is used up, callbacks are only noted, which ends the recursion.
    template <typename... Z>
    void Gerufen(const char* wer, int objekt, int eigenschaft, Z... zahlen) {
        Notiere(wer, objekt, eigenschaft, zahlen...);
        if (naechster_ == drehbuch_.size())
            return;
        Zug zug = drehbuch_[naechster_++];
        if (zug.hier) {
            zug.objekt = objekt;
            zug.eigenschaft = eigenschaft;
        }
        Tue(zug);
    }
    // A limit may fail but do nothing else, so the next entry is taken only if it is a Wirf; any
    // other stays for the next callback. With the limit at 3, where it begins, each value passes.
    int Begrenzt(int objekt, int eigenschaft, int wert) {
        Notiere("begrenze", objekt, eigenschaft, wert);
        if (naechster_ < drehbuch_.size() && drehbuch_[naechster_].tat == Tat::Wirf)
            Tue(drehbuch_[naechster_++]);
        return std::min(wert, grenzen_[objekt]);
    }
    /// The application's handler takes some failures, and fails at others.
    bool Gemeldet(int wurf) {
        Notiere("gemeldet", wurf);
        // Number 6 at a trace of 12 lines becomes 12006. The remainder by 5 is still 1, so if this
        // failure is reported in turn, the handler fails again.
        if (wurf % 5 == 1)
            throw Wurf{wurf + 1000 * int(spur_.size())};
        return wurf % 5 == 2;
    }

protected:
    virtual int Wert(int objekt, int eigenschaft) const = 0;
    virtual void Setze(int objekt, int eigenschaft, int stufe, int wert) = 0;
    virtual void Loesche(int objekt, int eigenschaft, int stufe) = 0;
    virtual void Begrenze(int objekt, int eigenschaft) = 0;
    virtual void Haenge(int objekt, int von, int an) = 0;
    /// Of the subscribers 0 and 1 there is one each; 2 stands for an action, which is a new one every time.
    virtual void Abonniere(int objekt, int eigenschaft, int beobachter) = 0;
    virtual void Beende(int abonnement) = 0;

    int abonnements_ = 0;
    int eltern_[Objekte] = {-1, -1, -1, -1, -1, -1, -1};

private:
    template <typename... Z>
    void Notiere(const char* wer, Z... zahlen) {
        std::string zeile = wer;
        ((zeile += " " + std::to_string(zahlen)), ...);
        spur_.push_back(std::move(zeile));
    }
    void Tue(const Zug& z) {
        switch (z.tat) {
        case Tat::Nichts:
            return;
        case Tat::Setze:
            return Setze(z.objekt, z.eigenschaft, z.stufe, z.wert);
        case Tat::Loesche:
            return Loesche(z.objekt, z.eigenschaft, z.stufe);
        case Tat::Begrenze:
            grenzen_[z.objekt] = z.wert;
            return Begrenze(z.objekt, z.eigenschaft);
        case Tat::Haenge: {
            // Property 2 and value 3 give parent 4; the range is -1 to 6, so each object can be
            // chosen.
            const int an = z.eigenschaft + z.wert - 1; // -1: nowhere
            // Hanging an object under itself or one of its descendants would close a circle, so
            // such an event is dropped in both worlds.
            for (int o = an; o >= 0; o = eltern_[o])
                if (o == z.objekt)
                    return;
            // The parent is recorded before Haenge runs, since callbacks in there may already ask
            // for it or change it again.
            return Haenge(z.objekt, std::exchange(eltern_[z.objekt], an), an);
        }
        case Tat::Abonniere:
            Abonniere(z.objekt, z.eigenschaft, z.wert % 3);
            // Counted afterwards, so that inside Abonniere the number is the index that the new
            // subscription gets.
            abonnements_++;
            return;
        case Tat::Beende:
            return abonnements_ ? Beende((z.wert + z.objekt * 4) % abonnements_) : void();
        case Tat::Wirf:
            throw Wurf{z.wert};
        }
    }

    // One limit for all properties of an object. A Begrenze event lowers or raises it but has only
    // the named property looked at again; the others keep their value until they next change.
    int grenzen_[Objekte] = {3, 3, 3, 3, 3, 3, 3};
    std::vector<Zug> drehbuch_;
    size_t naechster_ = 0;
    std::vector<std::string> spur_;
};

// The rules -----------------------------------------------------------------------------

class Regeln final : public Welt {
public:
    Regeln() {
        for (int o = 0; o < Objekte; o++)
            for (int e = 0; e < Eigenschaften; e++) {
                Stand& s = staende_[o][e];
                s.basis = s.wert = o < ErsterZweig ? Arten[e].standard : Arten[e].standardDerZweige;
            }
    }

private:
    using Stufen = std::map<int, int>;
    // The levels keep what was asked for, wert what the limit left of it. Set to 3 under a limit
    // of 1, a property has the value 1; if the limit then rises to 2 and Begrenze follows, it has
    // 2.
    struct Stand {
        Stufen stufen;
        int basis, wert;
        std::vector<int> beobachter;
    };

    int Wert(int o, int e) const override { return staende_[o][e].wert; }
    void Setze(int o, int e, int stufe, int wert) override { Setze(o, e, stufe, wert, -1); }
    void Loesche(int o, int e, int stufe) override { Loesche(o, e, stufe, -1); }
    void Begrenze(int o, int e) override {
        // Without a level nothing happens, not even for B, whose default is otherwise limited too.
        if (Stufen stufen = staende_[o][e].stufen; !stufen.empty())
            Aendere(o, e, stufen, -1);
    }

    void Setze(int o, int e, int stufe, int wert, int ebene) {
        Stufen stufen = staende_[o][e].stufen;
        // Done on a copy: if the limit fails in Aendere, the levels must be as they were.
        stufen[stufe] = wert;
        Aendere(o, e, stufen, ebene);
    }
    void Loesche(int o, int e, int stufe, int ebene) {
        Stufen stufen = staende_[o][e].stufen;
        if (stufen.erase(stufe))
            Aendere(o, e, stufen, ebene);
    }

    /// The highest level counts, else the base value. What comes down the tree and cannot be corrected is
    /// the application's business.
    void Aendere(int o, int e, const Stufen& stufen, int ebene) {
        Stand& s = staende_[o][e];
        int neu = stufen.empty() ? s.basis : stufen.rbegin()->second;
        // A property that falls back to its default skips the limit, unless begrenztStandard is
        // set: E does, B doesn't.
        if (Arten[e].begrenzt && (!stufen.empty() || Arten[e].begrenztStandard))
            try {
                neu = Begrenzt(o, e, neu);
            } catch (const Wurf& w) {
                // A level of -1 means that somebody wrote here directly, and the failure goes back
                // to them. From 0 on the value came from a parent; if the application takes the
                // failure, the object keeps its old levels and value, else the original failure
                // goes on.
                if (ebene < 0 || !GemeldetOhneFehler(w.nummer))
                    throw;
                return;
            }
        s.stufen = stufen;
        // Levels may change without any call. If 3 replaces 2 under a limit of 2, the value stays
        // 2 and nobody is told.
        if (int alt = std::exchange(s.wert, neu); alt != neu)
            Melde(o, e, alt, neu, ebene);
    }
    bool GemeldetOhneFehler(int wurf) {
        try {
            return Gemeldet(wurf);
        } catch (const Wurf&) {
            return false;
        }
    }

    /// First the class, then the subscribers, then the children. A failure keeps none of the others from
    /// being told; the first one that the application leaves reaches the writer at the end.
    void Melde(int o, int e, int alt, int neu, int ebene) {
        // Counts how deep the calls of Melde are nested. The remembered failure is dropped when
        // the outermost one ends, by an exception too, hence the destructor.
        struct Signal {
            Regeln& r;
            explicit Signal(Regeln& r) : r(r) { r.tiefe_++; }
            ~Signal() {
                if (--r.tiefe_ == 0)
                    r.gemerkt_ = -1;
            }
        } signal(*this);
        int fehler = -1;
        auto gemeldet = [&](auto schritt) {
            try {
                schritt();
            } catch (const Wurf& w) {
                // If the application's handler fails itself, that new failure leaves Melde at
                // once, and the remaining subscribers and children are not told. Otherwise only
                // the first failure not taken is kept.
                if (!MeldeEinmal(w.nummer) && fehler < 0)
                    fehler = w.nummer;
            }
        };
        if (Arten[e].meldet)
            gemeldet([&] { Gerufen("geaendert", o, e, alt, neu); });
        // Runs over a copy, since callbacks subscribe and unsubscribe. Whoever is removed
        // meanwhile is still called this time, whoever is added is not. Actions get no values,
        // which the trace shows as -1.
        for (int b : std::vector(staende_[o][e].beobachter))
            gemeldet(
                [&] { Gerufen("beobachter", o, e, std::min(b, 2), b < 2 ? alt : -1, b < 2 ? neu : -1); });
        // A callback may have hung a child elsewhere, so its parent is checked again. Failures
        // from below are not reported here, only carried on.
        if (Arten[e].vererbt)
            for (int kind : std::vector(kinder_[o]))
                if (eltern_[kind] == o)
                    Versuche(fehler, [&] { GibWeiter(o, kind, e, ebene + 1); });
        if (fehler >= 0)
            throw Wurf{fehler};
    }
    // A failure may pass through several nested calls of Melde on its way out. Once the
    // application has refused it, the outer ones recognise its number and don't ask again.
    bool MeldeEinmal(int wurf) {
        if (wurf == gemerkt_)
            return false;
        if (Gemeldet(wurf))
            return true;
        gemerkt_ = wurf;
        return false;
    }
    template <typename F>
    static void Versuche(int& fehler, F schritt) {
        try {
            schritt();
        } catch (const Wurf& w) {
            fehler = fehler < 0 ? w.nummer : fehler;
        }
    }

    /// A parent hands on what somebody set, never its default.
    void GibWeiter(int von, int an, int e, int ebene) {
        // Level 1 is the place for what comes from the parent. It gets the parent's limited value,
        // not the one asked for. As a level 1 at the parent counts as set too, values reach
        // grandchildren.
        if (von >= 0 && !staende_[von][e].stufen.empty())
            Setze(an, e, 1, staende_[von][e].wert, ebene);
        else
            Loesche(an, e, 1, ebene);
    }
    void Haenge(int o, int von, int an) override {
        // Taken out and added at the end even if the parent stays the same; this changes the order
        // in which siblings are told.
        if (von >= 0)
            std::erase(kinder_[von], o);
        if (an >= 0)
            kinder_[an].push_back(o);
        int fehler = -1;
        // A callback may hang it elsewhere; then everything comes from there already.
        for (int e = 0; e < Eigenschaften && eltern_[o] == an; e++)
            if (Arten[e].vererbt)
                Versuche(fehler, [&] { GibWeiter(an, o, e, 0); });
        if (fehler >= 0)
            throw Wurf{fehler};
    }

    void Abonniere(int o, int e, int beobachter) override {
        // Each action gets a number of its own from 2 up, so that ending it finds that one and no
        // other.
        const int b = beobachter < 2 ? beobachter : 2 + abonnements_;
        staende_[o][e].beobachter.push_back(b);
        griffe_.push_back({o, e, b});
    }
    void Beende(int abonnement) override {
        auto& [o, e, b] = griffe_[abonnement];
        if (b < 0)
            return;
        auto& liste = staende_[o][e].beobachter;
        // From the back: if the same subscriber is there twice, the later entry goes. The -1 below
        // makes ending it a second time do nothing.
        for (size_t i = liste.size(); i-- > 0;)
            if (liste[i] == b) {
                liste.erase(liste.begin() + i);
                break;
            }
        b = -1;
    }

    Stand staende_[Objekte][Eigenschaften];
    std::vector<int> kinder_[Objekte];
    std::vector<std::array<int, 3>> griffe_;
    int tiefe_ = 0, gemerkt_ = -1;
};

// The property system ---------------------------------------------------------------------

template <typename T>
T Als(int zahl) {
    // 3 becomes NaN, which isn't equal to itself. The rules see 3 and 3 as no change, so the
    // property system must treat two NaNs as equal.
    if constexpr (std::is_same_v<T, double>)
        return zahl == 3 ? std::numeric_limits<double>::quiet_NaN() : zahl;
    else if constexpr (std::is_same_v<T, std::u16string>)
        return std::u16string(size_t(zahl) * 10, u'x');
    else if constexpr (std::is_same_v<T, Ref<Objekt>>)
        return zahl == 0 ? nullptr : Verpacke(zahl);
    else
        return zahl;
}
int Zahl(int wert) { return wert; }
int Zahl(double wert) { return wert != wert ? 3 : int(wert); }
int Zahl(const std::u16string& wert) { return int(wert.size() / 10); }
int Zahl(Objekt* wert) { return wert ? *Entpacke<int>(wert) : 0; }

class Knoten : public TervanObject {
    TERVAN_KLASSE(Knoten, TervanObject, u"Test")
public:
    TERVAN_EIGENSCHAFT(double, A)
    TERVAN_EIGENSCHAFT(double, B)
    TERVAN_EIGENSCHAFT(std::u16string, C)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, D)
    TERVAN_EIGENSCHAFT(int, E)

    Knoten(Welt& welt, int nummer) : welt(welt), nummer(nummer) {}
    KinderStand kinder;
    Welt& welt;
    const int nummer;

private:
    template <int E, typename T>
    void Geaendert(T alt, T neu) {
        welt.Gerufen("geaendert", nummer, E, Zahl(alt), Zahl(neu));
    }
    // Translates to the number, asks the world for the limit and translates back, so that both
    // worlds share one limit.
    template <int E, typename T>
    T Begrenzt(T wert) {
        return Als<T>(welt.Begrenzt(nummer, E, Zahl(wert)));
    }
    KinderStand NimmVererbungsStand() const override { return kinder; }
};
class Zweig : public Knoten {
    TERVAN_KLASSE(Zweig, Knoten, u"Test")
    using Knoten::Knoten;
    static void RichteKlasseEin() { EProperty.OverrideMetadata(Klasse(), 3); }
};

TERVAN_DEFINIERE(Knoten, AProperty, .DefaultValue = 1, .Changed = &Knoten::Geaendert<0, double>);
TERVAN_DEFINIERE(Knoten, BProperty, .DefaultValue = 2, .Changed = &Knoten::Geaendert<1, double>,
                 .Coerce = &Knoten::Begrenzt<1, double>, .Inherits = true, .CoerceDefault = true);
TERVAN_DEFINIERE(Knoten, CProperty, .Changed = &Knoten::Geaendert<2, const std::u16string&>,
                 .Inherits = true);
TERVAN_DEFINIERE(Knoten, DProperty, .Inherits = true);
TERVAN_DEFINIERE(Knoten, EProperty, .DefaultValue = 1, .Coerce = &Knoten::Begrenzt<4, int>);

class Wirklichkeit final : public Welt {
public:
    Wirklichkeit() {
        for (int o = 0; o < Objekte; o++)
            knoten_[o] = o < ErsterZweig ? Neu<Knoten>(*this, o) : Ref<Knoten>(Neu<Zweig>(*this, o));
        // The event is static and outlives this world, so the destructor has to take the handler
        // out again. Regeln calls Gemeldet directly and never hears it.
        Anwendung::UnhandledException += melder_;
    }
    ~Wirklichkeit() override { Anwendung::UnhandledException -= melder_; }

private:
    template <int E>
    using Nummer = std::integral_constant<int, E>;
    // Turns a number known only at run time into a typed property and a compile-time index. All
    // branches must return the same type, so f has to do so for each property.
    template <typename F>
    static auto Mit(int eigenschaft, F f) {
        switch (eigenschaft) {
        case 0:
            return f(Knoten::AProperty, Nummer<0>());
        case 1:
            return f(Knoten::BProperty, Nummer<1>());
        case 2:
            return f(Knoten::CProperty, Nummer<2>());
        case 3:
            return f(Knoten::DProperty, Nummer<3>());
        default:
            return f(Knoten::EProperty, Nummer<4>());
        }
    }

    int Wert(int o, int e) const override {
        return Mit(e, [&](auto& p, auto) { return Zahl(knoten_[o]->GetValue(p)); });
    }
    void Setze(int o, int e, int stufe, int wert) override {
        Mit(e, [&]<typename T>(const TervanProperty<T>& p, auto) {
            knoten_[o]->SetValue(p, Als<T>(wert), Vorrang(stufe));
        });
    }
    void Loesche(int o, int e, int stufe) override {
        Mit(e, [&](auto& p, auto) { knoten_[o]->ClearValue(p, Vorrang(stufe)); });
    }
    void Begrenze(int o, int e) override {
        Mit(e, [&](auto& p, auto) { knoten_[o]->CoerceValue(p); });
    }
    void Haenge(int o, int von, int an) override {
        if (von >= 0) {
            KinderStand& kinder = knoten_[von]->kinder;
            kinder.Entferne(std::find(kinder.begin(), kinder.end(), knoten_[o]) - kinder.begin());
        }
        if (an >= 0)
            knoten_[an]->kinder.FuegeEin(knoten_[an]->kinder.size(), knoten_[o]);
        // Comes after both lists are up to date, because values are handed down here and the
        // callbacks may move nodes again.
        knoten_[o]->SetzeVererbungsEltern(an >= 0 ? knoten_[an].get() : nullptr);
    }

    template <int B, int E, typename T>
    static void Hoere(TervanObject& objekt, T alt, T neu) {
        auto& knoten = static_cast<Knoten&>(objekt);
        knoten.welt.Gerufen("beobachter", knoten.nummer, E, B, Zahl(alt), Zahl(neu));
    }
    void Abonniere(int o, int e, int beobachter) override {
        griffe_.push_back(Mit(e, [&]<typename T, int E>(const TervanProperty<T>& p, Nummer<E>) {
            if (beobachter == 2)
                return knoten_[o]->Abonniere(p, [=, this] { Gerufen("beobachter", o, E, 2, -1, -1); });
            return knoten_[o]->Abonniere(p, beobachter ? &Hoere<1, E, Lesart<T>> : &Hoere<0, E, Lesart<T>>);
        }));
    }
    // May be called again for a subscription that has ended, as the script picks numbers without
    // regard to that.
    void Beende(int abonnement) override { griffe_[abonnement]->Dispose(); }

    Ref<Knoten> knoten_[Objekte];
    std::vector<Ref<Griff>> griffe_;
    Rueckruf<UnbehandelteAusnahmeEventArgs&> melder_{[this](UnbehandelteAusnahmeEventArgs& args) {
        try {
            // Rethrown to get at the number. If Gemeldet throws, its failure leaves the handler,
            // which is how an application's handler fails.
            std::rethrow_exception(args.Ausnahme);
        } catch (const Wurf& w) {
            args.Handled = Gemeldet(w.nummer);
        }
    }};
};

// Random lives ------------------------------------------------------------------------------

class Zufall {
public:
    explicit Zufall(unsigned start) : zufall_(start) {}
    Zug NaechsterZug(bool imRueckruf) {
        // The first six weights add up to 100, so outside callbacks the draw never reaches Wirf. A
        // draw of 70 goes down to 20, then 5, then -5, and picks Haenge.
        static constexpr std::pair<Tat, int> anteile[] = {
            {Tat::Setze, 50},     {Tat::Loesche, 15}, {Tat::Haenge, 10}, {Tat::Begrenze, 5},
            {Tat::Abonniere, 15}, {Tat::Beende, 5},   {Tat::Wirf, 15}};
        int los = Bis(imRueckruf ? 115 : 100);
        auto* anteil = anteile;
        while ((los -= anteil->second) >= 0)
            anteil++;
        // In callbacks about half the entries do nothing, which keeps the nesting from growing too
        // dense.
        const Tat tat = imRueckruf && Bis(2) ? Tat::Nichts : anteil->first;
        const int stufe = Bis(2) ? int(Vorrang::Lokal) : int(Vorrang::Theme) + Bis(4);
        // A Wirf gets a fresh number instead of a value from 0 to 3, so no two drawn in one life
        // are alike.
        return {tat,        Bis(Objekte), Bis(Eigenschaften), stufe, tat == Tat::Wirf ? ++wuerfe_ : Bis(4),
                Bis(2) == 0};
    }
    int Bis(int ende) { return int(zufall_() % unsigned(ende)); }

private:
    std::mt19937 zufall_;
    int wuerfe_ = 0;
};

// EIGENSCHAFTSMODELL_LEBEN makes a trial of it.
TEST(Eigenschaftsmodell, DasSystemTutWasDieRegelnSagen) {
    // Without the variable there are 40 lives; text that isn't a number gives 0, and none is run.
    const char* anzahl = std::getenv("EIGENSCHAFTSMODELL_LEBEN");
    for (int leben = 0; leben < (anzahl ? std::atoi(anzahl) : 40); leben++) {
        Zufall zufall(leben);
        Regeln regeln;
        Wirklichkeit wirklichkeit;
        for (int i = 0; i < 300; i++) {
            const Zug zug = zufall.NaechsterZug(false);
            std::vector<Zug> drehbuch;
            for (int n = zufall.Bis(12); n > 0; n--)
                drehbuch.push_back(zufall.NaechsterZug(true));
            // Each world gets its own copy of the script, as Lebe moves it into the world and
            // walks through it there.
            ASSERT_EQ(regeln.Lebe(zug, drehbuch), wirklichkeit.Lebe(zug, drehbuch))
                << "life " << leben << ", event " << i;
        }
    }
}

} // namespace
} // namespace Tervan::UI
