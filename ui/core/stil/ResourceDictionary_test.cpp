/*
 * Checks the order of lookup, the messages about changes, the identity of keys, the limits on
 * including, and freezing across threads. The tests build small graphs of dictionaries, mostly
 * with Mit, and look at values, at the letters that listeners leave behind, or at the text of
 * exceptions. Those texts are compared word for word, so a reworded message has to be changed here
 * as well.
 */
#include "ui/core/stil/ResourceDictionary.h"

#include "basis/aufgaben/Faden.h"
#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>
#include <thread>

namespace Tervan::UI {
namespace {

constexpr RessourcenSchluessel<double> Breite{u"Breite"}, AndereBreite{u"Breite"};
constexpr RessourcenSchluessel<Ref<Objekt>> Ding{u"Ding"};

// Add makes the calling thread the owner of the new dictionary. Mit({}) adds nothing, so its
// dictionary has no owner until somebody writes to it or includes it.
Ref<ResourceDictionary> Mit(std::initializer_list<Ref<ResourceDictionary>> eingebundene) {
    auto d = Neu<ResourceDictionary>();
    for (const auto& eingebundenes : eingebundene)
        d->MergedDictionaries.Add(eingebundenes);
    return d;
}

TEST(ResourceDictionary, DasNaechsteUndDasLetzteGewinnt) {
    auto erstes = Mit({}), zweites = Mit({});
    auto d = Mit({erstes, zweites});
    EXPECT_EQ(d->TryGet(Breite), std::nullopt);
    erstes->Setze(Breite, 1);
    EXPECT_EQ(d->TryGet(Breite), 1);
    zweites->Setze(Breite, 2);
    EXPECT_EQ(d->TryGet(Breite), 2);
    d->Setze(Breite, 3);
    EXPECT_EQ(d->TryGet(Breite), 3);
    EXPECT_EQ(d->TryGet(AndereBreite), std::nullopt);

    d->Setze(Ding, nullptr); // an entry, and not none
    EXPECT_EQ(d->TryGet(Ding), Ref<Objekt>());
    EXPECT_NE(Fehlertext([] { RessourcenSchluessel<double> leer(u" \t"); }), "");
}

TEST(ResourceDictionary, NachrichtenErreichenJedenEinmal) {
    std::string spur;
    auto hoere = [&](const char* name) {
        return Neu<ResourceDictionary>([&spur, name] { spur += name; }, FadenId());
    };
    auto a = hoere("a"), b = hoere("b"), c = hoere("c"), d = hoere("d");
    // A diamond: a includes b and c, and both include d. Each listener adds its letter to spur,
    // which thus shows the order of the calls.
    b->MergedDictionaries.Add(d);
    c->MergedDictionaries.Add(d);
    a->MergedDictionaries.Add(b);
    a->MergedDictionaries.Add(c);

    auto nach = [&](auto&& schritt) {
        spur.clear();
        schritt();
        return spur;
    };
    auto frage = [&] {
        for (auto& woerterbuch : {a, b, c, d})
            woerterbuch->TryGet(Breite);
    };
    frage();
    // First d itself, then its includers b and c in the order they were added, then a, once,
    // though two paths lead to it.
    EXPECT_EQ(nach([&] { d->Setze(Breite, 1); }), "dbca");
    frage();
    EXPECT_EQ(nach([&] { d->Setze(Breite, 1); }), "");
    EXPECT_EQ(nach([&] { a->MergedDictionaries.RemoveAt(0); }), "a");
    frage();
    b = nullptr;
    // b is gone, since a no longer included it and d holds only a weak reference to it.
    EXPECT_EQ(nach([&] { d->Setze(Breite, 2); }), "dca");

    // Only what somebody has looked up since the last time is worth a word.
    EXPECT_EQ(nach([&] { d->Setze(Breite, 3); }), "");
    c->TryGet(Breite);
    EXPECT_EQ(nach([&] { d->Setze(AndereBreite, 3); }), "");
    // Nobody has asked d since its last message, so it stays silent, yet the news still passes
    // through it to c.
    EXPECT_EQ(nach([&] { d->Setze(Breite, 4); }), "c");

    auto boeses = Neu<ResourceDictionary>([] { throw InvalidOperationException(u"böse"); }, FadenId());
    EXPECT_EQ(Fehlertext([&] { boeses->MergedDictionaries.Add(c); }), "InvalidOperationException: böse");
    for (auto& woerterbuch : {boeses, c, a})
        woerterbuch->TryGet(Breite);
    // c comes before its includers a and boeses, so both letters are there when the exception
    // comes out. The Add that threw above had already included c.
    EXPECT_EQ(
        nach([&] { EXPECT_EQ(Fehlertext([&] { c->Setze(Breite, 3); }), "InvalidOperationException: böse"); }),
        "ca");
}

TEST(ResourceDictionary, SchluesselAmSelbenOrtSindVerschiedene) {
    auto d = Neu<ResourceDictionary>();
    std::optional<RessourcenSchluessel<double>> schluessel;
    schluessel.emplace(u"a");
    d->Setze(*schluessel, 1);
    // The optional builds the new key in the same storage, so the address is the old one and only
    // the name tells them apart.
    schluessel.emplace(u"b");
    EXPECT_FALSE(d->TryGet(*schluessel));
    d->Setze(*schluessel, 2);
    EXPECT_EQ(d->TryGet(*schluessel), 2);
}

TEST(ResourceDictionary, KeineKreiseUndNichtZuTief) {
    const std::string kreis = "InvalidOperationException: Das Wörterbuch enthält das einbindende schon "
                              "(Kreis) oder ist zu tief verschachtelt.";
    auto a = Mit({}), b = Mit({a});
    EXPECT_EQ(Fehlertext([&] { a->MergedDictionaries.Add(b); }), kreis);
    EXPECT_EQ(Fehlertext([&] { a->MergedDictionaries.Add(a); }), kreis);
    EXPECT_EQ(a->MergedDictionaries.Count(), 0);

    auto unterstes = Mit({}), kette = unterstes;
    unterstes->Setze(Breite, 1);
    // After 16 rounds unterstes lies 16 levels below the top, the last depth still searched. The
    // next Mit puts it at 17: Add accepts that, since it measures from the included dictionary,
    // but the lookup finds nothing.
    for (int tiefe = 1; tiefe <= 16; tiefe++)
        kette = Mit({kette});
    EXPECT_EQ(kette->TryGet(Breite), 1);
    kette = Mit({kette});
    EXPECT_EQ(kette->TryGet(Breite), std::nullopt);
    EXPECT_EQ(Fehlertext([&] { Mit({kette}); }), kreis);

    for (int i = 0; i < 64; i++)
        a->MergedDictionaries.Add(Mit({}));
    EXPECT_EQ(Fehlertext([&] { a->MergedDictionaries.Add(Mit({})); }),
              "InvalidOperationException: Ein Wörterbuch bindet höchstens 64 weitere ein.");
}

TEST(ResourceDictionary, EingefrorenesTeilenSichAlleFaeden) {
    const std::string gefroren =
        "InvalidOperationException: Das Wörterbuch ist eingefroren und kann nicht geändert werden.";
    const std::string fremd = "InvalidOperationException: Ein Wörterbuch darf nur von dem Thread geändert "
                              "werden, dem es gehört.";
    auto teil = Mit({}), d = Mit({teil, Mit({teil})});
    std::thread([&] {
        EXPECT_EQ(Fehlertext([&] { d->Setze(Breite, 1); }), fremd);
        EXPECT_EQ(Fehlertext([&] { Mit({d}); }), fremd);
        EXPECT_EQ(Fehlertext([&] { d->FriereEin(); }), fremd);
    }).join();
    // These are d, teil and the one between them; teil is reached twice but counted once.
    EXPECT_EQ(d->FriereEin(), 3);
    EXPECT_EQ(Fehlertext([&] { teil->Setze(Breite, 1); }), gefroren);
    EXPECT_EQ(Fehlertext([&] { teil->MergedDictionaries.Add(Mit({})); }), gefroren);
    // Frozen, d need not record who includes it, so TrageEin returns before the check of the
    // thread.
    std::thread([&] { EXPECT_EQ(Mit({d})->MergedDictionaries.Count(), 1); }).join();
}

} // namespace
} // namespace Tervan::UI
