#include "ui/controls/listen/HeaderedItemsControl.h"

#include "basis/proben/Testfehler.h"
#include "ui/controls/listen/VirtualizingStackPanel.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/LayoutManager.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/ObservableCollection.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/stil/Style.h"
#include "ui/layout/Layoutprobe.h"
#include "ui/layout/StackPanel.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <random>
#include <thread>

namespace Tervan::UI::Controls {
namespace {

using Aktion = NotifyCollectionChangedAction;
using Args = NotifyCollectionChangedEventArgs;
using Layout::Meldungen;

std::string Texte(const IList& liste) {
    std::string texte;
    for (const auto& element : liste)
        texte += (texte.empty() ? "" : " ") + NachUtf8(WertText(element));
    return texte;
}

/// What the containers show, with "?" for one that doesn't do what it should.
std::string Gezeigt(const ItemsControl& control) {
    std::string texte;
    for (int32_t i = 0; auto* container = control.ItemContainerGenerator.ContainerFromIndex(i); i++) {
        const Ref<Objekt> element = control.ItemContainerGenerator.ItemFromContainer(*container);
        auto* presenter = Als<ContentPresenter>(container);
        const bool gut = presenter ? presenter->Content() == element : element == container;
        texte += (texte.empty() ? "" : " ") + NachUtf8(WertText(element)) + (gut ? "" : "?");
    }
    return texte;
}

template <typename T = ItemsControl>
Ref<T> Aufgebaut() {
    auto control = Neu<T>();
    control->ApplyTemplate();
    return control;
}

/// A sequence that changes at random, and may lie about it.
template <typename Basis>
class Zufallsfolge : public Basis {
    TERVAN_KLASSE(Zufallsfolge, Basis, u"Test")
public:
    explicit Zufallsfolge(std::mt19937& zufall, bool ehrlich) : zufall_(zufall), ehrlich_(ehrlich) {}

    void Durchlaufe(const std::function<bool(const Ref<Objekt>&)>& nimm) const override {
        for (const auto& element : std::vector(elemente_))
            if (!nimm(element))
                return;
    }
    int32_t Anzahl() const { return int32_t(elemente_.size()); }
    const Ref<Objekt>& Lies(int32_t index) const { return elemente_.at(index); }

    void Aendere() {
        Args e = Schritt();
        if (!ehrlich_ && Zahl(3) == 0)
            (Zahl(2) ? e.NewStartingIndex : e.OldStartingIndex) += Zahl(4) - 2;
        if (!ehrlich_ && Zahl(5) == 0)
            e.OldItems.resize(Zahl(3), Verpacke(u"x"));
        this->Melde(e);
    }

private:
    int32_t Zahl(int32_t grenze) { return std::uniform_int_distribution(0, grenze - 1)(zufall_); }
    /// Elements, which can be in the list once, and texts. Of these, some are equal, unless the lies that
    /// this would hide are to be seen through.
    Ref<Objekt> Element() {
        if (Zahl(3) == 0)
            return Neu<Border>();
        return Verpacke(ehrlich_ ? Zahl(6) : naechster_++);
    }
    Args Schritt() {
        const int32_t anzahl = Anzahl(), hier = anzahl ? Zahl(anzahl) : 0, dort = anzahl ? Zahl(anzahl) : 0;
        const auto anfang = elemente_.begin();
        if (anzahl == 0 || Zahl(5) < 2) {
            std::vector<Ref<Objekt>> neue(1 + Zahl(3));
            std::generate(neue.begin(), neue.end(), [&] { return Element(); });
            elemente_.insert(anfang + hier, neue.begin(), neue.end());
            return {.Action = Aktion::Add, .NewItems = neue, .NewStartingIndex = hier};
        }
        const Ref<Objekt> alt = elemente_[hier];
        switch (Zahl(8)) {
        case 0:
            elemente_.clear();
            return {};
        case 1:
        case 2:
            elemente_[hier] = Element();
            return {Aktion::Replace, {elemente_[hier]}, hier, {alt}, hier};
        case 3:
        case 4:
            elemente_.erase(anfang + hier);
            elemente_.insert(elemente_.begin() + dort, alt);
            return {Aktion::Move, {alt}, dort, {alt}, hier};
        default:
            elemente_.erase(anfang + hier);
            return {.Action = Aktion::Remove, .OldItems = {alt}, .OldStartingIndex = hier};
        }
    }

    std::mt19937& zufall_;
    const bool ehrlich_;
    int32_t naechster_ = 0;
    std::vector<Ref<Objekt>> elemente_;
};

using Folge = Zufallsfolge<IEnumerable>;
class Liste : public Zufallsfolge<IList> {
    TERVAN_KLASSE(Liste, Zufallsfolge<IList>, u"Test")
public:
    using Zufallsfolge::Zufallsfolge;
    int32_t Count() const override { return Anzahl(); }
    Ref<Objekt> Item(int32_t index) const override { return Lies(index); }
    void Durchlaufe(const std::function<bool(const Ref<Objekt>&)>& nimm) const override {
        IList::Durchlaufe(nimm);
    }
};

/// Some of its preparations change the items.
class Unruhige : public ItemsControl {
    TERVAN_KLASSE(Unruhige, ItemsControl, u"Test")
public:
    std::function<void()> beimBereiten;

protected:
    void PrepareContainerForItemOverride(UIElement& container, Objekt* item) override {
        ItemsControl::PrepareContainerForItemOverride(container, item);
        if (beimBereiten)
            beimBereiten();
    }
};

template <typename Quelle>
void PruefeZufaellig(bool ehrlich, bool unruhig) {
    for (uint32_t saat = 0; saat < 30; saat++) {
        SCOPED_TRACE(saat);
        std::mt19937 zufall(saat);
        auto quelle = Neu<Quelle>(zufall, ehrlich);
        auto control = Aufgebaut<Unruhige>();
        // Who hears of the changes first may change more; the control then hears of the last one first.
        int stoerungen = 0;
        auto stoere = [&](int selten) {
            if (unruhig && stoerungen < 4 && zufall() % selten == 0) {
                stoerungen++;
                quelle->Aendere();
            }
        };
        quelle->CollectionChanged += [&](IEnumerable&, const Args&) { stoere(4); };
        control->SetItemsSource(quelle);
        control->beimBereiten = [&] { stoere(20); };
        for (int schritt = 0; schritt < 60; schritt++) {
            stoerungen = 0;
            quelle->Aendere();
            ASSERT_EQ(Gezeigt(*control), Texte(control->Items())) << "step " << schritt;
            if (!ehrlich)
                continue;
            ASSERT_EQ(control->Items().Count(), quelle->Anzahl());
            for (int32_t i = 0; i < quelle->Anzahl(); i++)
                ASSERT_EQ(control->Items().Item(i), quelle->Lies(i));
        }
        control->SetItemsSource(nullptr);
        EXPECT_EQ(Gezeigt(*control), "");
    }
}

TEST(ItemsControl, ContainerFolgenJederQuelle) {
    PruefeZufaellig<Liste>(true, false);
    PruefeZufaellig<Folge>(true, false);
}
TEST(ItemsControl, ContainerStimmenAuchBeiFalschenMeldungen) {
    PruefeZufaellig<Liste>(false, false);
    PruefeZufaellig<Folge>(false, false);
}
TEST(ItemsControl, ContainerStimmenAuchBeiAenderungenMittendrin) {
    PruefeZufaellig<Liste>(true, true);
    PruefeZufaellig<Folge>(true, true);
    PruefeZufaellig<Liste>(false, true);
}

TEST(ItemsControl, WerStaendigWeiteraendertWirdAngehalten) {
    auto control = Aufgebaut<Unruhige>();
    int bereitet = 0;
    control->beimBereiten = [&] {
        if (++bereitet < 1000)
            control->Items().Add(u"noch einer");
    };
    testing::internal::CaptureStderr(); // nobody takes the message, and nothing fails for that
    control->Items().Add(u"a");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "Die Elemente ändern sich bei jedem Nachführen der Container erneut; der Rest entfällt.\n");
    control->beimBereiten = nullptr;
    control->Items().RemoveAt(0);
    EXPECT_EQ(Gezeigt(*control), Texte(control->Items()));
}

// The source -------------------------------------------------------------------------------------

TEST(ItemsControl, NimmtEigeneElementeOderEineQuelle) {
    auto control = Aufgebaut();
    control->Items().Add(u"Apfel");
    control->Items().Add(7);
    control->Items().Insert(1, Neu<Border>());
    EXPECT_TRUE(control->HasItems());
    EXPECT_EQ(Gezeigt(*control), "Apfel Tervan.UI.Controls.Border 7");

    auto quelle = Neu<ObservableCollection>();
    const auto setze = [&] { control->SetItemsSource(quelle); };
    EXPECT_EQ(Fehlertext(setze),
              "InvalidOperationException: Items ist nicht leer: vor dem Setzen von ItemsSource "
              "zuerst Items leeren.");
    control->Items().Clear();
    EXPECT_FALSE(control->HasItems());
    setze();
    quelle->Add(u"Birne");
    quelle->Add(u"Kirsche");
    quelle->Move(0, 1);
    EXPECT_EQ(Gezeigt(*control), "Kirsche Birne");
    const char* nurLesbar =
        "InvalidOperationException: ItemsSource ist gesetzt: die Elemente sind nur lesbar.";
    EXPECT_EQ(Fehlertext([&] { control->Items().Add(u"x"); }), nurLesbar);
    EXPECT_EQ(Fehlertext([&] { control->Items().Remove(u"x"); }), nurLesbar);
    EXPECT_EQ(Fehlertext([&] { control->Items().Clear(); }), nurLesbar);
    EXPECT_EQ(Fehlertext([&] { control->Items().Item(2); }),
              "ArgumentOutOfRangeException index: Index ausserhalb der Elemente.");
}

TEST(ItemsControl, AufzaehlungenMerkenAenderungen) {
    auto control = Neu<ItemsControl>();
    for (const char16_t* text : {u"a", u"b", u"c"})
        control->Items().Add(text);
    auto zaehle = [&](int32_t stelle, auto aendere) {
        return Fehlertext([&] {
            for (int32_t i = 0; const auto& element : control->Items())
                if (element && i++ == stelle)
                    aendere();
        });
    };
    EXPECT_EQ(zaehle(0, [&] { control->Items().Add(u"d"); }),
              "InvalidOperationException: Die Elemente wurden während der Aufzählung geändert.");
    EXPECT_EQ(zaehle(3, [&] { control->Items().RemoveAt(3); }), "");
}

/// Keeps its items behind a lock, and is changed by another thread.
class Faedenliste : public IList {
    TERVAN_KLASSE(Faedenliste, IList, u"Test")
public:
    int32_t Count() const override { return anzahl_; }
    Ref<Objekt> Item(int32_t index) const override { return Verpacke(index); }
    void Wachse() {
        anzahl_++;
        Melde({.Action = Aktion::Add, .NewItems = {Verpacke(anzahl_ - 1)}, .NewStartingIndex = anzahl_ - 1});
    }

private:
    std::atomic<int32_t> anzahl_ = 0;
};

TEST(ItemsControl, LiestMeldungenAndererThreadsAufDemEigenen) {
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto quelle = Neu<Faedenliste>();
    auto control = Aufgebaut();
    auto anderes = Aufgebaut();
    control->SetItemsSource(quelle);
    anderes->SetItemsSource(quelle);
    Meldungen meldungen;
    std::thread([&] {
        for (int i = 0; i < 50; i++)
            quelle->Wachse();
    }).join();
    EXPECT_EQ(meldungen.Texte.size(), 100);
    EXPECT_TRUE(meldungen.Texte[0].ends_with(
        u" gemeldet; die Elemente werden auf dem Thread des Controls neu gelesen."));
    EXPECT_EQ(Gezeigt(*control), "");
    anderes = nullptr; // what was posted for it finds nobody
    dispatcher->Abarbeiten();
    EXPECT_EQ(Gezeigt(*control), Texte(*quelle));
    EXPECT_EQ(control->Items().Count(), 50);
    dispatcher->Dispose();
}

TEST(ItemsControl, FehlerDerQuelleGehenAnDieAnwendung) {
    class Kaputt : public IList {
        TERVAN_KLASSE(Kaputt, IList, u"Test")
    public:
        int32_t Count() const override { return 2; }
        Ref<Objekt> Item(int32_t) const override { throw IOException(u"Datei weg."); }
    };
    auto control = Aufgebaut();
    EXPECT_EQ(Fehlertext([&] { control->SetItemsSource(Neu<Kaputt>()); }), "IOException: Datei weg.");
    Meldungen meldungen;
    control->SetItemsSource(nullptr);
    control->SetItemsSource(Neu<Kaputt>());
    EXPECT_NE(control->ItemContainerGenerator.ContainerFromIndex(1), nullptr);
    EXPECT_EQ(meldungen.Texte[0], u"Datei weg.");
}

// The host -----------------------------------------------------------------------------------------

TEST(ItemsControl, JedeVorlageBekommtIhrPanel) {
    auto control = Neu<ItemsControl>();
    auto eigener = Neu<Border>();
    control->Items().Add(eigener);
    control->Items().Add(u"b");
    control->Measure({100, 100});
    auto* erster = control->ItemContainerGenerator.ContainerFromIndex(0);
    EXPECT_EQ(erster, eigener.get());
    EXPECT_EQ(ItemsControl::ItemsControlFromItemContainer(*erster), control.get());
    const Ref<Visual> altesPanel = erster->VisualParent();

    control->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
    control->Measure({100, 100});
    EXPECT_TRUE(Als<VirtualizingStackPanel>(eigener->VisualParent()));
    EXPECT_EQ(ItemsControl::GetItemsOwner(*altesPanel), nullptr);
    EXPECT_EQ(altesPanel->VisualChildrenCount(), 0);
    EXPECT_EQ(Gezeigt(*control), "Tervan.UI.Controls.Border b");

    control->SetTemplate(
        ControlTemplate::Fuer<ItemsControl>([](ItemsControl&, VorlagenKontext&) { return Neu<Border>(); }));
    control->Measure({100, 100});
    EXPECT_EQ(eigener->VisualParent(), nullptr);
    EXPECT_EQ(control->ItemContainerGenerator.ContainerFromIndex(0), nullptr);

    struct Fall {
        std::function<Ref<Layout::Panel>()> baue;
        const char* fehler;
    };
    control->SetTemplate(nullptr);
    for (const Fall& fall :
         {Fall{[] { return nullptr; },
               "InvalidOperationException: Die Panel-Vorlage hat kein Panel geliefert."},
          Fall{[] { return Layout::Tafel<Layout::StackPanel>({Neu<Border>()}); },
               "InvalidOperationException: Die Panel-Vorlage muss ein neues, leeres Panel liefern."}}) {
        control->SetItemsPanel(Neu<ItemsPanelTemplate>(fall.baue));
        EXPECT_EQ(Fehlertext([&] { control->ApplyTemplate(); }), fall.fehler);
    }
}

TEST(ItemsControl, VorlageUndStilErreichenAlleContainer) {
    for (const bool virtuell : {false, true}) {
        auto control = Neu<ItemsControl>();
        if (virtuell)
            control->SetItemsPanel(Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
        for (int i = 0; i < 3; i++)
            control->Items().Add(i);
        auto breite = [&] {
            control->Measure({100, 100});
            double summe = 0;
            for (int i = 0; i < 3; i++)
                summe += control->ItemContainerGenerator.ContainerFromIndex(i)->DesiredSize().Width;
            return summe;
        };
        EXPECT_LT(breite(), 30);
        control->SetItemTemplate(Neu<DataTemplate>([](Objekt* zahl) {
            auto kasten = Neu<Border>();
            kasten->SetWidth(10 * *Entpacke<int>(zahl));
            return kasten;
        }));
        EXPECT_EQ(breite(), 30);
        auto stil = Neu<Style>(ContentPresenter::Klasse());
        stil->Setters.Add({FrameworkElement::WidthProperty, 50});
        control->SetItemContainerStyle(stil);
        EXPECT_EQ(breite(), 150);
        control->SetItemContainerStyle(nullptr);
        EXPECT_EQ(breite(), 30);
    }
}

TEST(ItemsControl, WerWandertBehaeltDenFokus) {
    auto control = Neu<ItemsControl>();
    auto quelle = Neu<ObservableCollection>();
    control->SetItemsSource(quelle);
    auto element = Neu<Border>();
    element->SetFocusable(true);
    quelle->Add(element);
    quelle->Add(u"b");
    auto fenster = Neu<Fensterwurzel>(*control);
    Eingabe::EingabeVerwaltung eingabe(*fenster);
    LayoutManager::Aktualisiere(*fenster, {100, 100});
    EXPECT_TRUE(element->Focus());
    quelle->Move(0, 1);
    EXPECT_TRUE(element->IsFocused());
    EXPECT_EQ(control->ItemContainerGenerator.IndexFromContainer(*element), 1);
}

TEST(ItemsControl, EinEinfachesPanelHatEineGrenze) {
    class Viele : public IList {
        TERVAN_KLASSE(Viele, IList, u"Test")
    public:
        int32_t Count() const override { return 150'000; }
        Ref<Objekt> Item(int32_t) const override { return nullptr; }
        using IEnumerable::Melde;
    };
    auto control = Aufgebaut();
    auto quelle = Neu<Viele>();
    Meldungen meldungen;
    control->SetItemsSource(quelle);
    quelle->Melde({});
    EXPECT_NE(control->ItemContainerGenerator.ContainerFromIndex(99'999), nullptr);
    EXPECT_EQ(control->ItemContainerGenerator.ContainerFromIndex(100'000), nullptr);
    EXPECT_EQ(
        meldungen.Texte,
        std::vector<std::u16string>{
            u"150000 Elemente in einem nicht virtualisierenden Panel: gezeigt werden die ersten 100000. "
            u"Für grosse Listen ein VirtualizingStackPanel als ItemsPanel nehmen."});
}

TEST(ItemsControl, ElementeInContainernWerdenFrei) {
    class Verpackend : public ItemsControl {
        TERVAN_KLASSE(Verpackend, ItemsControl, u"Test")

        bool IsItemItsOwnContainerOverride(Objekt*) const override { return false; }
    };
    auto control = Neu<Verpackend>();
    auto element = Neu<Border>();
    control->SetDataContext(u"Daten");
    control->Items().Add(element);
    control->Measure({100, 100});
    EXPECT_EQ(WertText(Ref(element->DataContext())), u"Daten");
    const Schwach<Border> zeuge = element;
    control = nullptr;
    element = nullptr;
    EXPECT_FALSE(zeuge.Hole());
}

TEST(HeaderedItemsControl, EinTextAlsKopfNenntDasControl) {
    auto control = Neu<HeaderedItemsControl>();
    control->SetHeader(u"Datei");
    control->SetHeader(Neu<Border>());
    EXPECT_EQ(control->Automation().Name(), u"Datei");
}

} // namespace
} // namespace Tervan::UI::Controls
