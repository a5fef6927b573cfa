#include "ui/core/daten/BindingPath.h"

#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/daten/Validation.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Bindung {
namespace {

class Kunde : public Objekt, public INotifyPropertyChanged {
    TERVAN_KLASSE(Kunde, Objekt, u"Test")
public:
    std::u16string name = u"Ada";
};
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
    const Ref<IUmhaengbaresAbo> abo = Als<IUmhaengbaresAbo>(pfad->Abonniere(kunde.get(), [&] { gerufen++; }));
    ASSERT_TRUE(abo);
    abo->Haenge(kunde.get()); // still one handler
    for (auto* name : {u"Name", u"", u"name"})
        kunde->PropertyChanged(*kunde, name);
    EXPECT_EQ(gerufen, 2);
    abo->Haenge(andere.get());
    kunde->PropertyChanged(*kunde, u"Name");
    andere->PropertyChanged(*andere, u"Name");
    EXPECT_EQ(gerufen, 3);
    abo->Dispose();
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
    liste->PropertyChanged(*liste, u"Count");
    liste->Add(u"a");
    EXPECT_EQ(gerufen, 1);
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
