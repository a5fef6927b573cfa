/*
 * Follows two icons from having no service through two services and back to none, with a fake
 * service that records what it displays.
 */
#include "ui/core/dienste/TrayIcon.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Dienste {

struct Leiste : ITaskleistendienst {
    std::vector<TrayIcon*> Symbole;
    int Rufe = 0;
    void Zeige(TrayIcon& symbol) override {
        Rufe++;
        // Zeige also reports changes, so the same icon may arrive again.
        if (std::find(Symbole.begin(), Symbole.end(), &symbol) == Symbole.end())
            Symbole.push_back(&symbol);
    }
    void Entferne(TrayIcon& symbol) override {
        Rufe++;
        std::erase(Symbole, &symbol);
    }
};

TEST(TrayIconTest, SymboleZiehenMitDemDienstUm) {
    Leiste eine, andere;
    auto a = Neu<TrayIcon>(), b = Neu<TrayIcon>();
    // No service is set yet; the icon must turn up in the first one later.
    a->Zeige();
    TrayIcon::SetDienst(&eine);
    b->Zeige();
    EXPECT_EQ(eine.Symbole, (std::vector{a.get(), b.get()}));

    TrayIcon::SetDienst(&andere);
    EXPECT_TRUE(eine.Symbole.empty());
    EXPECT_EQ(andere.Symbole, (std::vector{a.get(), b.get()}));

    // Setting the same service again must not cause any calls.
    const int rufe = andere.Rufe;
    TrayIcon::SetDienst(&andere);
    EXPECT_EQ(andere.Rufe, rufe);

    a->Entferne();
    TrayIcon::SetDienst(nullptr);
    EXPECT_TRUE(andere.Symbole.empty());
    // The list outlives the test on this thread, so it has to be emptied here.
    b->Entferne();
    EXPECT_TRUE(TrayIcon::Sichtbare().empty());
}

} // namespace Tervan::UI::Dienste
