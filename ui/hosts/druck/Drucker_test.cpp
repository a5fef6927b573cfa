/*
 * Tests the printing against a real print server that is started once for all tests, in a
 * temporary folder named after the process. The printers come from that server, and jobs are
 * checked by reading the files in its jobs folder. When the tests are done, the server is stopped
 * first and the folder removed after that.
 */
#include "ui/hosts/druck/Drucker.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Testdaten.h"
#include "basis/proben/Warten.h"
#include "basis/text/Text.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include <csignal>

namespace Tervan::UI::Hosts::Drucken {
namespace {

using Dienste::Druckauftrag;

/// A print server of its own, see testdaten/druckserver.
class DruckerTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        ordner = std::filesystem::temp_directory_path() / ("drucker" + std::to_string(getpid()));
        // Must be set before anything asks CUPS for printers, so that the library talks to the
        // socket in this folder and not to the server of the machine.
        setenv("CUPS_SERVER", (ordner / "cups.sock").c_str(), 1);
        const std::string befehl = std::string(Testdaten) + "druckserver " + ordner.string();
        FILE* ausgabe = popen(befehl.c_str(), "r");
        // The script has to print the server's process id first, which is needed later to stop it.
        ASSERT_EQ(fscanf(ausgabe, "%d", &server), 1) << "no print server";
        pclose(ausgabe);
    }
    static void TearDownTestSuite() {
        // Repeats the signal until the process is gone, for 200 times 20 ms or about four seconds
        // at most. With an id of 0 the signal would go to the test's own process group, hence the
        // first condition.
        for (int i = 0; server > 0 && kill(server, SIGTERM) == 0 && i < 200; i++)
            usleep(20'000); // it writes down what it knows first
        std::filesystem::remove_all(ordner);
    }

    static std::vector<std::string> Auftraege() {
        std::vector<std::string> dateien;
        for (auto& datei : std::filesystem::directory_iterator(ordner / "jobs")) {
            std::ifstream strom(datei.path(), std::ios::binary);
            dateien.emplace_back(std::istreambuf_iterator<char>(strom), std::istreambuf_iterator<char>());
        }
        return dateien;
    }
    static Ref<Druckauftrag> Auftrag(Media::Size groesse) {
        Media::DrawingContext dc;
        dc.DrawRectangle(Neu<Media::SolidColorBrush>(Media::Color{255, 255, 0, 0}), nullptr, {0, 0, 50, 50});
        const auto seite = dc.Close();
        // The same drawing serves as both pages, which the test finds again as "/Count 2".
        return Neu<Druckauftrag>(u"Größe", groesse, std::vector{seite, seite});
    }

    static inline std::filesystem::path ordner;
    static inline int server = 0;
};

TEST_F(DruckerTest, BekommtAlleSeiten) {
    const auto alle = Drucker::Alle();
    ASSERT_EQ(alle.size(), 2u);
    EXPECT_EQ(alle[0].Name, u"Ablage");
    EXPECT_EQ(alle[0].Beschreibung, u"Ablage im Flur");
    EXPECT_EQ(alle[0].Ort, u"Flur");
    EXPECT_TRUE(alle[0].IstVorgabe);

    Drucker::Drucke(*Auftrag(Dienste::Seitenformat::A4().Groesse()), u"Ablage", 2);
    std::vector<std::string> auftraege;
    const auto fertig = [](const std::string& pdf) { return pdf.find("%%EOF") != std::string::npos; };
    // A job's file can be seen before it is complete, so the wait is for the mark at the end of a
    // PDF. The list is assigned inside the condition, so the checks below see the very state that
    // ended the wait.
    WarteBis([&] { return std::ranges::any_of(auftraege = Auftraege(), fertig); });
    // Two copies are still one job, and its page count stays 2.
    ASSERT_EQ(auftraege.size(), 1u);
    EXPECT_TRUE(auftraege[0].starts_with("%PDF-"));
    EXPECT_NE(auftraege[0].find("/Count 2"), std::string::npos);
}

TEST_F(DruckerTest, SagtWennEsNichtGeht) {
    const auto auftrag = Auftrag({100, 100});
    EXPECT_THROW(Drucker::Drucke(*auftrag, u"Zu", 1), InvalidOperationException);
    EXPECT_THROW(Drucker::Drucke(*auftrag, u"Weg", 1), InvalidOperationException);
    CancellationTokenSource abbruch;
    // Cancelled before the call: the printer is still looked up, and the exception comes while the
    // PDF is written, before anything is sent.
    abbruch.BrichAb();
    EXPECT_THROW(Drucker::Drucke(*auftrag, u"Ablage", 1, abbruch.Token()), OperationCanceledException);
}

} // namespace
} // namespace Tervan::UI::Hosts::Drucken
