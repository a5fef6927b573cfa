/*
 * Tests paths of one step, of a collection and of a chain, each by reading, writing or counting
 * callbacks. The data objects raise PropertyChanged only when a test does so by hand, so each
 * count shows exactly which handlers still hang where. The last test covers the error mark on
 * elements.
 */
#include "ui/core/daten/BindingPath.h"

#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/daten/Validation.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Bindung {
namespace {

// `name` is a bare field: writing it raises nothing, which keeps the counts below free of side
// effects.
class Kunde : public Objekt, public INotifyPropertyChanged {
    TERVAN_KLASSE(Kunde, Objekt, u"Test")
public:
    std::u16string name = u"Ada";
};
class Konto : public TervanObject {
    TERVAN_KLASSE(Konto, TervanObject, u"Test")
public:
    TERVAN_EIGENSCHAFT(Ref<Kunde>, Inhaber)
    TERVAN_EIGENSCHAFT(Ref<Konto>, Ersatz)
};
TERVAN_DEFINIERE(Konto, InhaberProperty);
TERVAN_DEFINIERE(Konto, ErsatzProperty);

// Offers both events, to show which of them a step prefers.
class Liste : public ObservableCollection, public INotifyPropertyChanged {
    TERVAN_KLASSE(Liste, ObservableCollection, u"Test")
};

TEST(BindingPath, LiestSchreibtUndHoert) {
    auto pfad = BindingPath::Stufe<Kunde, std::u16string>(
        u"Name", [](Kunde& k) { return k.name; },
        [](Kunde& k, const std::u16string& wert) { k.name = wert; });
    auto kunde = Neu<Kunde>(), andere = Neu<Kunde>();
    EXPECT_TRUE(pfad->TrySet(kunde.get(), u"Grace"));
    EXPECT_EQ(pfad->TryGet(kunde.get()), u"Grace");
    EXPECT_FALSE(pfad->TryGet(nullptr) || pfad->TrySet(nullptr, u""));
    auto starr = BindingPath::Stufe<Kunde, bool>(u"", [](Kunde&) { return true; });
    EXPECT_FALSE(starr->TrySet(kunde.get(), true));

    int gerufen = 0;
    // The handle is cast because only IUmhaengbaresAbo can be moved to another source.
    const Ref<IUmhaengbaresAbo> abo = Als<IUmhaengbaresAbo>(pfad->Abonniere(kunde.get(), [&] { gerufen++; }));
    ASSERT_TRUE(abo);
    abo->Haenge(kunde.get()); // still one handler
    // The exact name and the empty one count, the name in other case doesn't: 2. A second handler
    // would have made it 4.
    for (auto* name : {u"Name", u"", u"name"})
        kunde->PropertyChanged(*kunde, name);
    EXPECT_EQ(gerufen, 2);
    abo->Haenge(andere.get());
    kunde->PropertyChanged(*kunde, u"Name");
    andere->PropertyChanged(*andere, u"Name");
    EXPECT_EQ(gerufen, 3);
    abo->Dispose();
    // Hanging an ended subscription does nothing, so the count stays at 3.
    abo->Haenge(kunde.get());
    kunde->PropertyChanged(*kunde, u"Name");
    andere->PropertyChanged(*andere, u"Name");
    EXPECT_EQ(gerufen, 3);
}

TEST(BindingPath, HoertBeiListenNurAufEintraege) {
    auto liste = Neu<Liste>();
    int gerufen = 0;
    auto anzahl = BindingPath::Stufe<Liste, int>(u"Count", [](Liste& l) { return l.Count(); });
    anzahl->Abonniere(liste.get(), [&] { gerufen++; }); // lasts without its handle
    // Not heard, since the step hangs on CollectionChanged; the one call comes from Add.
    liste->PropertyChanged(*liste, u"Count");
    liste->Add(u"a");
    EXPECT_EQ(gerufen, 1);
}

TEST(BindingPath, KettenFolgenDenObjektenDazwischen) {
    auto ersatz = BindingPath::Eigenschaft<Konto>(Konto::ErsatzProperty);
    auto inhaber = BindingPath::Eigenschaft<Konto>(Konto::InhaberProperty);
    auto name = BindingPath::Stufe<Kunde, std::u16string>(
        u"Name", [](Kunde& k) { return k.name; },
        [](Kunde& k, const std::u16string& wert) { k.name = wert; });
    // The inner chain is taken apart when the outer one is built, which leaves three steps in one
    // row: Ersatz, Inhaber, Name.
    auto pfad = BindingPath::Dann(BindingPath::Dann(ersatz, inhaber), name);

    auto konto = Neu<Konto>(), zweites = Neu<Konto>();
    auto ada = Neu<Kunde>(), grace = Neu<Kunde>();
    // `konto` has no Ersatz yet, so null runs through the remaining steps and ends as no value and
    // a refused write.
    EXPECT_FALSE(pfad->TryGet(konto.get()) || pfad->TrySet(konto.get(), u"x") || pfad->TryGet(nullptr));

    int gerufen = 0;
    auto abo = pfad->Abonniere(konto.get(), [&] { gerufen++; });
    // Resets the counter first, so each result belongs to one action alone.
    auto rufe = [&](auto&& schritt) {
        gerufen = 0;
        schritt();
        return gerufen;
    };
    auto melde = [](Kunde& k) { return [&k] { k.PropertyChanged(k, u"Name"); }; };
    // Moving the rest to `zweites` calls nothing by itself; the single call comes from the first
    // step.
    EXPECT_EQ(rufe([&] { konto->SetErsatz(zweites); }), 1);
    EXPECT_EQ(rufe([&] { zweites->SetInhaber(ada); }), 1);
    EXPECT_EQ(rufe(melde(*ada)), 1);
    EXPECT_TRUE(pfad->TrySet(konto.get(), u"Lovelace"));
    EXPECT_EQ(ada->name, u"Lovelace");
    EXPECT_EQ(rufe([&] { zweites->SetInhaber(grace); }), 1);
    // `ada` was left when `grace` took her place, though the object still lives.
    EXPECT_EQ(rufe(melde(*ada)), 0);
    EXPECT_EQ(rufe(melde(*grace)), 1);

    // Only what lies behind the first step, on an object that the caller names.
    const auto rest = dynamic_cast<const IUmhaengbarerPfad&>(*pfad).NeuesRestAbo([&] { gerufen += 10; });
    rest->Haenge(zweites.get());
    // Both subscriptions hear `grace`: 1 from the full path and 10 from the rest make 11.
    EXPECT_EQ(rufe(melde(*grace)), 11);
    rest->Haenge(nullptr);
    abo->Dispose();
    // One subscription hangs on null and the other has ended, so neither answers.
    EXPECT_EQ(rufe(melde(*grace)), 0);
    EXPECT_EQ(rufe([&] { konto->SetErsatz(nullptr); }), 0);

    auto hatInhaber = BindingPath::Eigenschaft<Konto, Ref<Kunde>, bool>(
        Konto::InhaberProperty, [](Kunde* k) { return k != nullptr; });
    EXPECT_EQ(hatInhaber->TryGet(zweites.get()), true);
    // Refused at compile time already, as the property's type and the path's type differ.
    EXPECT_FALSE(hatInhaber->TrySet(zweites.get(), true));
}

TEST(Validation, EinLeererTextIstEinFehler) {
    auto element = Neu<TervanObject>();
    Validation::Setze(*element, u"");
    EXPECT_TRUE(element->GetValue(Validation::HasErrorProperty));
    Validation::Setze(*element, std::nullopt);
    EXPECT_FALSE(element->GetValue(Validation::HasErrorProperty));
}

} // namespace
} // namespace Tervan::UI::Bindung
