/*
 * Checks LiesOrte against a home folder made for the test: the places come from a user-dirs.dirs
 * and a bookmarks file written by hand, and their names and paths are joined into one string.
 * Comparing that string checks the order of the places along with their content.
 */
#include "ui/controls/dateidialog/Orte.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

namespace Tervan::UI::Controls {
namespace {

class OrteTest : public Probeordner {
protected:
    void SetUp() override {
        Probeordner::SetUp();
        setenv("HOME", NachUtf8(ordner).c_str(), true);
        setenv("XDG_CONFIG_HOME", NachUtf8(In(u"einst")).c_str(), true);
    }
    void TearDown() override {
        heim_ ? setenv("HOME", heim_->c_str(), true) : unsetenv("HOME");
        unsetenv("XDG_CONFIG_HOME");
        Probeordner::TearDown();
    }
    static std::optional<std::string> Lies(const char* name) {
        const char* wert = getenv(name);
        return wert ? std::optional<std::string>(wert) : std::nullopt;
    }
    // Filled while the test object is constructed, thus before SetUp changes HOME, so TearDown can
    // put the old value back.
    const std::optional<std::string> heim_ = Lies("HOME");
};

TEST_F(OrteTest, WieDerDesktopSieKennt) {
    Schreibe(u"einst/user-dirs.dirs", "# von Hand\n"
                                      "XDG_DESKTOP_DIR=\"$HOME/\"\n" // switched off
                                      "XDG_DOWNLOAD_DIR=\"$HOME/Geladenes\"\n"
                                      "XDG_MUSIC_DIR=\"$HOME/gibt es nicht\"\n"
                                      "XDG_PICTURES_DIR=\"\n");
    LegeOrdnerAn(In(u"Geladenes"));
    // The first line needs decoding and is named after its folder, the second brings its own name,
    // the third is no file address and the fourth repeats a path; the last two must not show up.
    Schreibe(u"einst/gtk-3.0/bookmarks", "file:///srv/mein%20Projekt\n"
                                         "file:///srv/b Büro\n"
                                         "sftp://woanders/c Fern\n"
                                         "file:///srv/b doppelt\n");
    std::string orte;
    // What is mounted differs from machine to machine, so it stays out of the comparison.
    for (const auto& ort : LiesOrte())
        if (!ort->Pfad.starts_with(u"/mnt/") && !ort->Pfad.starts_with(u"/media/"))
            orte += NachUtf8(ort->Name + u"=" + ort->Pfad + u"|");
    const std::string heim = NachUtf8(ordner);
    EXPECT_EQ(orte, "Persönlicher Ordner=" + heim + "|Geladenes=" + heim + "/Geladenes|Dateisystem=/|" +
                        "mein Projekt=/srv/mein Projekt|Büro=/srv/b|");
}

} // namespace
} // namespace Tervan::UI::Controls
