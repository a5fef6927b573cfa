/*
 * Checks that elements which vanish while Busbaum reads them take no others with them. Testelement
 * builds a window with a list of three entries; setting Weg makes an entry throw. The test then
 * reports changes as a window would and looks at the nodes that remain.
 */
#include "plattform/barriere/Busbaum.h"

#include <algorithm>

#include <gtest/gtest.h>

namespace Tervan::Barriere {
namespace {

using namespace Uia;

/// An element of a window that changes while it is read: once gone, it answers nothing any more.
class Testelement final : public IRawElementProviderSimple, public IRawElementProviderFragment {
    TERVAN_KLASSE(Testelement, Objekt, u"Tervan.Barriere")

public:
    explicit Testelement(int32_t id) : id_(id) {}

    void Nimm(std::vector<Ref<Testelement>> kinder) {
        // Entries left out of a new list keep their old parent and place.
        kinder_ = std::move(kinder);
        for (size_t i = 0; i < kinder_.size(); i++)
            kinder_[i]->eltern_ = this, kinder_[i]->stelle_ = i;
    }
    bool Weg = false;

    Objekt* GetPatternProvider(int32_t) override { return Pruefe(), nullptr; }
    Variante GetPropertyValue(int32_t) override { return Pruefe(), Variante(); }
    Element Navigate(int32_t richtung) override {
        Pruefe();
        if (richtung == NavigateDirection_Parent)
            return eltern_;
        const bool hinein = richtung == NavigateDirection_FirstChild;
        // A sibling is sought through the parent, so the element must have one.
        const auto& reihe = hinein ? kinder_ : eltern_->kinder_;
        const size_t ort = hinein ? 0 : stelle_ + 1;
        return ort < reihe.size() ? Element(reihe[ort]) : nullptr;
    }
    std::vector<int32_t> GetRuntimeId() override {
        // Answers even when gone, so that late changes still find their node. The window has no
        // number and is found by its source.
        return id_ ? std::vector{UiaAppendRuntimeId, id_} : std::vector<int32_t>();
    }
    UiaRect GetBoundingRectangle() override { return {}; }
    void SetFocus() override {}
    Element GetFragmentRoot() override { return nullptr; }

private:
    void Pruefe() const {
        if (Weg)
            throw UiaException(UIA_E_ELEMENTNOTAVAILABLE, u"weg");
    }

    const int32_t id_;
    std::vector<Ref<Testelement>> kinder_;
    Testelement* eltern_ = nullptr;
    size_t stelle_ = 0;
};

} // namespace

TEST(BusbaumTest, WasBeimLesenVerschwindetNimmtNichtsAnderesMit) {
    const auto fenster = Neu<Testelement>(0), liste = Neu<Testelement>(1), erstes = Neu<Testelement>(2),
               zweites = Neu<Testelement>(3), drittes = Neu<Testelement>(4);
    const auto hwnd = reinterpret_cast<Win32::HWND>(intptr_t(7));
    liste->Nimm({erstes, zweites, drittes});
    fenster->Nimm({liste});
    Busbaum baum(nullptr);
    // {-1} tells an unknown node from one without children.
    auto kinder = [&](int32_t id) { return baum.Finde(id) ? baum.Finde(id)->Kinder : std::vector{-1}; };

    // Entry 3 breaks off the first walk through the list, so 4 isn't reached until the list is
    // reported again.
    zweites->Weg = true;
    baum.NimmFenster(hwnd, fenster);
    EXPECT_EQ(kinder(Busbaum::Programm), std::vector{-7});
    EXPECT_EQ(kinder(-7), std::vector{1});
    EXPECT_FALSE(baum.Finde(3));
    liste->Nimm({erstes, drittes});
    baum.Nimm({liste, Aenderung::Kinder});
    EXPECT_EQ(kinder(1), (std::vector{2, 4}));

    drittes->Weg = true;
    baum.Nimm({drittes, Aenderung::Gesprochen});
    // The walk breaks off at 4. The list is known by now, so its old children stay.
    baum.Nimm({liste, Aenderung::Kinder});
    EXPECT_EQ(kinder(1), (std::vector{2, 4})); // until the window tells of it
    liste->Nimm({erstes});
    baum.Nimm({liste, Aenderung::Kinder});
    // Entry 4 has no node any more, so the message goes to the active window, here none, and the
    // failing look for its parent is caught.
    baum.Nimm({drittes, Aenderung::Meldung, u"Gespeichert."}); // said before it went
    // Searched by name, since announcements get their numbers inside the tree.
    EXPECT_TRUE(
        std::ranges::any_of(baum.Alle(), [&](int32_t id) { return baum.Finde(id)->Name == "Gespeichert."; }));
}

} // namespace Tervan::Barriere
