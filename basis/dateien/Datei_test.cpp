/*
 * Runs the file layer against a real disk: reading, replacing, swapping on a condition, the store
 * for overwritten content, listings and path arithmetic. The fixture's tests work mainly in a
 * folder of their own and check the outcome with system calls or std::filesystem, so that modes,
 * links and leftover files show. Loss of rights and sudden death need forked children, judged by
 * exit status or by what they leave on disk. XDG_STATE_HOME and TMPDIR are set for the whole
 * process, so a value lasts until another test sets or removes it.
 */
#include "basis/dateien/TauscheDatei.h"

#include "basis/dateien/Hierdatei.h"
#include "basis/dateien/Notablage.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/proben/Probeordner.h"
#include "basis/proben/Testfehler.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include <fcntl.h>
#include <grp.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <gtest/gtest.h>

using namespace Tervan;

namespace {

// Relative names given to Schreibe and Lies land in the fixture's folder: Schreibe(u"datei") and
// In(u"datei") mean the same file.
class Dateien : public Probeordner {};

TEST_F(Dateien, LiestNurGewoehnlicheDateien) {
    Schreibe(In(u"süß.txt"), "zehn Bytes");
    EXPECT_EQ(Lies(In(u"süß.txt")), "zehn Bytes");
    Lesedatei datei(In(u"süß.txt"));
    EXPECT_EQ(datei.Laenge(), 10);
    EXPECT_EQ(datei.Lies(4)[0], 'z');
    // LiesAb must leave the reading position alone. Lies(4) took "zehn", so the next Lies(1) has
    // to give the space at index 4, although 'B' at index 5 was read in between. After that five
    // bytes are left, and asking for six throws instead of returning fewer.
    EXPECT_EQ(datei.LiesAb(5, 5)[0], 'B');
    EXPECT_EQ(datei.Lies(1)[0], ' ');
    EXPECT_EQ(datei.Abbild()[9], 's');
    EXPECT_THROW(datei.Lies(6), EndOfStreamException);
    // The limit is one byte below the file's ten.
    EXPECT_THROW(LiesDatei(In(u"süß.txt"), 9), IOException);

    // The second entry is the time of writing, the first that of the last access.
    timespec zeiten[2] = {{0, 0}, {1'700'000'000, 123'456'789}};
    ASSERT_EQ(utimensat(AT_FDCWD, Pfad::FuerSystem(In(u"süß.txt")).c_str(), zeiten, 0), 0);
    // Counted in steps of 100 ns from the start of the year 1: 621'355'968'000'000'000 up to 1970,
    // then 1'700'000'000 s * 10'000'000, then 123'456'789 ns / 100 = 1'234'567. The last 89 ns are
    // lost.
    EXPECT_EQ(Lesedatei(In(u"süß.txt")).Schreibzeit(), 638'355'968'001'234'567);

    // Nobody writes to the pipe: opening it the usual way would never return.
    ASSERT_EQ(mkfifo(Pfad::FuerSystem(In(u"rohr")).c_str(), 0600), 0);
    EXPECT_EQ(ArtVon(In(u"rohr")), Dateiart::Anderes);
    EXPECT_THROW(Lesedatei(In(u"rohr")), IOException);
    EXPECT_THROW(Lesedatei{ordner}, IOException);
    EXPECT_THROW(Lesedatei(In(u"fehlt")), FileNotFoundException);
    EXPECT_THROW(Lesedatei(In(u"fehlt/auch")), DirectoryNotFoundException);
    EXPECT_THROW(Lesedatei(In(u"süß.txt/auch")), DirectoryNotFoundException);
    // The explicit length of 12 keeps the null character and ".png" in the view. Passed on to the
    // system, the path would end at the null and open "süß.txt".
    EXPECT_EQ(Fehlertext([&] { Lesedatei(In(std::u16string_view(u"süß.txt\0.png", 12))); }),
              "ArgumentException pfad: Das ist kein gültiger Pfad.");
}

TEST_F(Dateien, ErsetztOhneRechteOderVerweiseZuVerlieren) {
    Schreibe(In(u"skript"), "alt");
    std::filesystem::permissions(In(u"skript"), std::filesystem::perms(0750));
    std::filesystem::create_symlink("skript", In(u"verweis"));
    std::filesystem::create_symlink("fehlt", In(u"ins_leere"));
    // Not every disk takes notes.
    const bool notiert = setxattr(Pfad::FuerSystem(In(u"skript")).c_str(), "user.notiz", "x", 1, 0) == 0;
    // Both writes go through a link: the first to a file that exists, the second to one that the
    // link only names. The links have to stay links, and the target keeps its mode and its
    // extended attribute.
    Schreibe(In(u"verweis"), "neu");
    Schreibe(In(u"ins_leere"), "da");
    EXPECT_EQ(Lies(In(u"skript")), "neu");
    EXPECT_EQ(Lies(In(u"fehlt")), "da");
    EXPECT_TRUE(std::filesystem::is_symlink(In(u"verweis")));
    EXPECT_EQ(std::filesystem::status(In(u"skript")).permissions(), std::filesystem::perms(0750));
    char notiz;
    // Where the disk took no attribute, none may be found afterwards, so both outcomes are
    // compared with what setxattr said.
    EXPECT_EQ(getxattr(Pfad::FuerSystem(In(u"skript")).c_str(), "user.notiz", &notiz, 1) == 1, notiert);
    // "skript", "verweis", "ins_leere" and "fehlt": a fifth entry would be a temporary file left
    // behind.
    EXPECT_EQ(LiesOrdner(ordner).size(), 4u);

    EXPECT_THROW(Schreibe(u"/dev/null", "x"), IOException);
    // /dev/full is a device, so nothing can lie below it.
    EXPECT_THROW(ErsetzeDatei(u"/dev/full/x", {}), DirectoryNotFoundException);
}

TEST_F(Dateien, SchreibtHierAuchWoEinVerweisWegfuehrt) {
    Schreibe(In(u"fremd/ziel"), "alt");
    LegeOrdnerAn(In(u"o"));
    // Three ways out of the folder "o": a link to a file, a second name for the same file, and a
    // link to nothing. "p" is different, as there the folder itself is the link.
    std::filesystem::create_symlink(In(u"fremd/ziel"), In(u"o/verweis"));
    std::filesystem::create_hard_link(In(u"fremd/ziel"), In(u"o/zweitname"));
    std::filesystem::create_symlink(In(u"fremd/neu"), In(u"o/ins_leere"));
    std::filesystem::create_symlink(In(u"o"), In(u"p"));
    for (const char16_t* name : {u"o/verweis", u"o/zweitname", u"o/ins_leere", u"o/neu"}) {
        ErsetzeDateiHier(In(name), AlsBytes("hier"));
        EXPECT_EQ(Lies(In(name)), "hier");
        EXPECT_FALSE(IstUmgeleitet(In(name)));
    }
    // The old content shows that neither the link nor the shared inode was written through. The
    // single entry shows that "fremd/neu" was not created by way of the dangling link.
    EXPECT_EQ(Lies(In(u"fremd/ziel")), "alt");
    EXPECT_EQ(LiesOrdner(In(u"fremd")).size(), 1u);
    // "o/neu" is a plain file by now, but reached through "p" it counts as redirected, because its
    // folder is a link.
    EXPECT_TRUE(IstUmgeleitet(In(u"p/neu")));
    EXPECT_THROW(ErsetzeDateiHier(In(u"p/neu"), {}), UnauthorizedAccessException);
}

/// Whoever is asked last sees the old file, and can keep it.
TEST_F(Dateien, TauschtNurWasNochGilt) {
    // A file with a second name can't be swapped by renaming without parting the two names, so
    // both situations are tried.
    for (const bool zweiNamen : {false, true}) {
        Schreibe(In(u"t/a"), "alt");
        if (zweiNamen)
            std::filesystem::create_hard_link(In(u"t/a"), In(u"t/b"));
        // The refusal comes first, since it has to leave "alt" in place for the round that
        // accepts.
        for (const bool gilt : {false, true}) {
            // Reads the file at the moment of the question. If the new content were already there,
            // this would be false even with gilt set, and the swap would report a refusal.
            const auto frage = [&] { return Lies(In(u"t/a")) == "alt" && gilt; };
            EXPECT_EQ(
                TauscheDatei(In(u"t/a"), AlsBytes(std::string_view("neu")), Schreibschutz::Achten, frage),
                gilt);
            EXPECT_EQ(Lies(In(u"t/a")), gilt ? "neu" : "alt");
            // Counts the folder's entries after refusal and success alike, so a forgotten
            // temporary file fails the test.
            EXPECT_EQ(LiesOrdner(In(u"t")).size(), zweiNamen ? 2u : 1u);
        }
    }
}

TEST_F(Dateien, AchtetSchreibschutzBisManIhnUebergeht) {
    Schreibe(In(u"fest"), "alt");
    EXPECT_FALSE(IstSchreibgeschuetzt(In(u"fest")));
    std::filesystem::permissions(In(u"fest"), std::filesystem::perms(0440));
    EXPECT_TRUE(IstSchreibgeschuetzt(In(u"fest")));
    EXPECT_THROW(Schreibe(In(u"fest"), "neu"), UnauthorizedAccessException);
    EXPECT_EQ(Lies(In(u"fest")), "alt");
    // Overriding the protection changes the content alone: the mode is still 0440 afterwards, so
    // the next ordinary write would be refused again.
    ErsetzeDatei(In(u"fest"), std::vector<uint8_t>{'n'}, Schreibschutz::Uebergehen);
    EXPECT_EQ(Lies(In(u"fest")), "n");
    EXPECT_EQ(std::filesystem::status(In(u"fest")).permissions(), std::filesystem::perms(0440));
}

/// As a user who owns neither the files nor their folder.
TEST_F(Dateien, SchreibtHineinWoNichtsAnDieStelleTretenKann) {
    // Only root can create files as one user and then become another.
    if (geteuid() != 0)
        GTEST_SKIP() << "needs a second user";
    constexpr uid_t fremder = 65534;
    const std::string oben = "/tmp/" + NachUtf8(ZufallsId());
    // Ordner and Datei are the modes before the write, Verweis asks for a second hard link, Danach
    // is the file's mode afterwards, and DieselbeDatei tells whether the inode must survive, that
    // is, whether the content was written in place. In the last case a new file takes the old
    // one's place and belongs to the stranger's group. The group's 6 therefore shrinks to the 2
    // that others had, and 0662 becomes 0622.
    struct {
        const char* Name;
        mode_t Ordner, Datei;
        bool Verweis;
        mode_t Danach; // 0: refused
        bool DieselbeDatei;
    } faelle[] = {
        {"the folder is protected", 0755, 0646, false, 0646, true},
        {"only owners replace", 01777, 0646, false, 0646, true},
        {"two names", 0777, 0646, true, 0646, true},
        {"the file is protected", 0777, 0644, false, 0, true},
        {"another group now", 0777, 0662, false, 0622, false},
    };
    for (const auto& f : faelle) {
        std::filesystem::create_directory(oben);
        // Longer than "neu", so that writing in place without shortening the file would leave a
        // visible tail.
        std::ofstream(oben + "/datei") << "old, and longer";
        // Set by chmod, because the umask would cut bits from a mode given at creation.
        chmod((oben + "/datei").c_str(), f.Datei);
        if (f.Verweis)
            std::filesystem::create_hard_link(oben + "/datei", oben + "/zweiter");
        chmod(oben.c_str(), f.Ordner);
        struct stat vorher, nachher;
        stat((oben + "/datei").c_str(), &vorher);
        // Giving up root can't be undone, so a child does it, and the parent keeps the rights to
        // inspect and clean up.
        const pid_t kind = fork();
        if (kind == 0) {
            // The stranger needs a state folder that he may write to, for the copy made before
            // writing in place. It is created and handed over while the child is still root.
            const std::string eigener = oben + "-" + std::to_string(getpid());
            std::filesystem::create_directory(eigener);
            [[maybe_unused]] const int egal = chown(eigener.c_str(), fremder, fremder);
            setenv("XDG_STATE_HOME", eigener.c_str(), 1);
            // The user changes last: after setuid the process would no longer be allowed to change
            // its groups.
            if (setgroups(0, nullptr) || setgid(fremder) || setuid(fremder))
                _exit(9);
            int ergebnis = 0;
            try {
                ErsetzeDatei(VonUtf8(oben + "/datei"), std::vector<uint8_t>{'n', 'e', 'u'});
                // After a successful write no copy may be left over, so the expected status is 0.
                // A refusal gives 1.
                ergebnis = int(Notablage::Verwaiste().size());
            } catch (const UnauthorizedAccessException&) {
                ergebnis = 1;
            }
            std::error_code leer;
            std::filesystem::remove_all(eigener, leer);
            // Ends the child without the exit handlers and buffered output that it inherited from
            // the test program.
            _exit(ergebnis);
        }
        int ergebnis = -1;
        waitpid(kind, &ergebnis, 0);
        EXPECT_EQ(WEXITSTATUS(ergebnis), f.Danach ? 0 : 1) << f.Name;
        stat((oben + "/datei").c_str(), &nachher);
        EXPECT_EQ(nachher.st_mode & 07777, f.Danach ? f.Danach : f.Datei) << f.Name;
        EXPECT_EQ(nachher.st_ino == vorher.st_ino, f.DieselbeDatei) << f.Name;
        EXPECT_EQ(Lies(VonUtf8(oben + "/datei")), f.Danach ? "neu" : "old, and longer") << f.Name;
        std::filesystem::remove_all(oben);
    }
}

TEST_F(Dateien, DieNotablageGibtHerWasKeinemMehrGehoert) {
    setenv("XDG_STATE_HOME", Pfad::FuerSystem(ordner).c_str(), 1);
    // The zero in the middle shows that content is kept by length and not as a C string.
    const uint8_t text[] = {'a', 0, 'b'};
    std::optional<Notablage> ablage = Notablage::Lege(u"/süß", text);
    // While its owner holds it, an entry isn't orphaned. Destroying the object without Verwirf
    // makes it so.
    EXPECT_TRUE(Notablage::Verwaiste().empty());
    ablage.reset();
    LegeOrdnerAn(In(u"Tervan/Notablage/0")); // what can't be read hides nothing else
    Schreibe(u"Tervan/Notablage/1~", std::string_view("/a\0hal", 6));
    auto verwaiste = Notablage::Verwaiste();
    ASSERT_EQ(verwaiste.size(), 1u);
    // The entry is still held by verwaiste, and a second search must not hand it out again.
    EXPECT_TRUE(Notablage::Verwaiste().empty()) << "two programs got it";
    EXPECT_EQ(verwaiste[0].Pfad(), u"/süß");
    EXPECT_TRUE(std::ranges::equal(verwaiste[0].Inhalt(), text));
    // Without Verwirf, clear() would merely orphan the entry again, and the next search would find
    // it.
    verwaiste[0].Verwirf();
    verwaiste.clear();
    EXPECT_TRUE(Notablage::Verwaiste().empty());
    unsetenv("XDG_STATE_HOME");
}

TEST_F(Dateien, DieNotablageWeichtAus) {
    setenv("XDG_STATE_HOME", Pfad::FuerSystem(ordner).c_str(), 1);
    // A file where the folder should be, so that the store has to go elsewhere.
    Schreibe(u"Tervan", "no room for a folder");
    // The result is dropped at once, which leaves the entry orphaned for the search that follows.
    Notablage::Lege(u"/a", {});
    auto verwaiste = Notablage::Verwaiste();
    ASSERT_EQ(verwaiste.size(), 1u);
    verwaiste[0].Verwirf();
    std::error_code egal;
    for (const auto& ordner : std::filesystem::directory_iterator("/var/tmp"))
        if (ordner.path().filename().string().starts_with("tervan-notablage-"))
            std::filesystem::remove(ordner, egal); // unless there is something in it
}

TEST_F(Dateien, WasUeberschriebenWirdLiegtVorherInDerNotablage) {
    setenv("XDG_STATE_HOME", Pfad::FuerSystem(ordner).c_str(), 1);
    // Makes the store's folder exist, since inotify can't watch what isn't there.
    Notablage::Lege(u"/a", {}).Verwirf();
    Schreibe(u"datei", "alt");
    // With a second name the file is written in place. Otherwise a new file would replace it, and
    // the watched inode would never report IN_MODIFY.
    std::filesystem::create_hard_link(Pfad::FuerSystem(In(u"datei")), Pfad::FuerSystem(In(u"zweiter")));
    const Deskriptor ereignisse(inotify_init1(IN_CLOEXEC));
    const auto beobachte = [&](const char16_t* name, uint32_t was) {
        return inotify_add_watch(ereignisse.Nummer(), Pfad::FuerSystem(In(name)).c_str(), was);
    };
    const int ablage = beobachte(u"Tervan/Notablage", IN_MOVED_TO);
    beobachte(u"datei", IN_MODIFY);
    Schreibe(u"datei", "neu");
    alignas(inotify_event) char erstes[4096];
    // Events arrive in the order in which they happened. If the first belongs to the store, the
    // copy had its final name there before the file was touched.
    ASSERT_GT(read(ereignisse.Nummer(), erstes, sizeof erstes), 0);
    EXPECT_EQ(reinterpret_cast<const inotify_event*>(erstes)->wd, ablage);
}

/// Whoever dies while writing leaves the old content or the new one.
TEST_F(Dateien, EinAbsturzHinterlaesstGanzeDateien) {
    // The lengths differ as well as the letters, so a cut or mixed file matches neither state.
    const std::string staende[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    Schreibe(u"datei", staende[0]);
    std::mt19937 zufall(1);
    int wechsel = 0;
    std::string vorher = staende[0];
    int meldungen[2];
    ASSERT_EQ(pipe(meldungen), 0);
    for (int runde = 0; runde < 100; runde++) {
        const pid_t kind = fork();
        ASSERT_GE(kind, 0);
        // Starts with the state that belongs to the round, then alternates until killed: round 1
        // writes 'b', 'a', 'b' and so on.
        for (int i = runde; kind == 0; i++) { // ended by the parent alone
            Schreibe(u"datei", staende[i % 2]);
            if (i == runde)
                (void)!write(meldungen[1], "", 1);
        }
        char erste; // a busy machine may let the child wait
        // Waits until the child has saved once, so that the kill falls into later writes and not
        // into its start.
        ASSERT_EQ(read(meldungen[0], &erste, 1), 1);
        // Up to 3999 µs, so that the kill hits different points of a write. The fixed seed repeats
        // the same delays in each run.
        usleep(zufall() % 4000);
        kill(kind, SIGKILL);
        ASSERT_EQ(waitpid(kind, nullptr, 0), kind);
        const std::string jetzt = Lies(u"datei");
        ASSERT_TRUE(jetzt == staende[0] || jetzt == staende[1]) << runde << ": " << jetzt.size();
        // exchange returns the content of the round before while storing the present one, so this
        // counts the rounds that ended in another state.
        wechsel += jetzt != std::exchange(vorher, jetzt);
    }
    close(meldungen[0]), close(meldungen[1]);
    EXPECT_GT(wechsel, 0) << "nothing was written at all";

    // What a dead one has left goes with the next program that saves there; others may be at it just now.
    const std::u16string alter = u"rest/.tervan-" + ZufallsId(), frischer = u"rest/.tervan-" + ZufallsId();
    const timespec alt[2] = {{0, 0}, {1'700'000'000, 0}};
    LegeOrdnerAn(In(u"rest"));
    for (const auto& name : {alter, frischer})
        std::ofstream(Pfad::FuerSystem(In(name))) << "ganz";
    // The two leftovers differ in their times: the aged one has to go, while the fresh one could
    // belong to a program still writing.
    ASSERT_EQ(utimensat(AT_FDCWD, Pfad::FuerSystem(In(alter)).c_str(), alt, 0), 0);
    Schreibe(u"rest/datei", "neu");
    EXPECT_EQ(ArtVon(In(alter)), Dateiart::Fehlt);
    EXPECT_EQ(ArtVon(In(frischer)), Dateiart::Datei);
}

TEST_F(Dateien, ZaehltEintraegeGeordnetAufUndErkenntVerweise) {
    LegeOrdnerAn(In(u"b/tief/tiefer"));
    // The folder exists already and the path ends in a separator; neither may be an error.
    LegeOrdnerAn(In(u"b/tief/"));
    Schreibe(In(u".a"), "");
    // A link to a folder counts as folder and link, "c/@", while one that leads nowhere is just a
    // link, "d@".
    std::filesystem::create_symlink(".", In(u"c"));
    std::filesystem::create_symlink("nirgends", In(u"d"));
    std::string gesehen;
    for (auto& [pfad, istOrdner, istVerweis] : LiesOrdner(ordner))
        gesehen += NachUtf8(Pfad::Name(pfad)) + (istOrdner ? "/" : "") + (istVerweis ? "@ " : " ");
    EXPECT_EQ(gesehen, ".a b/ c/@ d@ ");
    EXPECT_THROW(LegeOrdnerAn(In(u".a/x")), DirectoryNotFoundException);
    EXPECT_THROW(LiesOrdner(In(u"fehlt")), DirectoryNotFoundException);
}

/// Old archives leave such names.
TEST_F(Dateien, NamenSindBytesUndKommenAlleWieder) {
    for (const std::string name :
         {"\xE4hre.txt", "\xC3", "\xC3\xA4\xF0\x9F\x98", "\xED\xB3\xA4", "\xEF\xBF\xBD"}) {
        std::ofstream(Pfad::FuerSystem(ordner) + "/" + name) << "alt";
        const auto eintraege = LiesOrdner(ordner);
        ASSERT_EQ(eintraege.size(), 1u);
        const std::u16string& pfad = eintraege[0].pfad;
        EXPECT_EQ(Pfad::FuerSystem(pfad), Pfad::FuerSystem(ordner) + "/" + name);
        ErsetzeDatei(pfad, AlsBytes(std::string_view("neu")));
        EXPECT_EQ(Lies(pfad), "neu");
        // Clears the folder for the next name, as each round expects exactly one entry.
        Loesche(pfad);
    }
}

TEST(Pfad, ZerlegtUndVervollstaendigt) {
    // Voll resolves the path, while Ordner, Name and Endung merely cut the text: for "/a/.." Voll
    // is "/", but the name is still "..". A final dot makes no ending, and a leading one does:
    // ".git" is its own.
    struct {
        std::u16string_view pfad, voll, ordner, name, endung;
    } faelle[] = {
        {u"/", u"/", u"", u"", u""},
        {u"/a", u"/a", u"/", u"a", u""},
        {u"/a/b.c.ttf", u"/a/b.c.ttf", u"/a", u"b.c.ttf", u".ttf"},
        {u"/a.d/b/", u"/a.d/b/", u"/a.d/b", u"", u""},
        {u"//a/./b//../../../c.", u"/c.", u"//a/./b//../../..", u"c.", u""},
        {u"/a/..", u"/", u"/a", u"..", u""},
        {u"/ä/.git", u"/ä/.git", u"/ä", u".git", u".git"},
    };
    for (auto& f : faelle) {
        EXPECT_EQ(Pfad::Voll(f.pfad), f.voll);
        EXPECT_EQ(Pfad::Ordner(f.pfad), f.ordner) << NachUtf8(f.pfad);
        EXPECT_EQ(Pfad::Name(f.pfad), f.name);
        EXPECT_EQ(Pfad::Endung(f.pfad), f.endung) << NachUtf8(f.pfad);
    }
    std::u16string hier = VonUtf8(std::filesystem::current_path().string());
    EXPECT_EQ(Pfad::Voll(u"a/../b"), hier + u"/b");
    EXPECT_EQ(Pfad::Ordner(u"a"), u"");
    // An absolute second part replaces the first.
    EXPECT_EQ(Pfad::Verbinde(u"/a", u"/b"), u"/b");
    EXPECT_EQ(Pfad::Verbinde(u"/a/", u"b"), u"/a/b");
    EXPECT_EQ(Pfad::OhneEndtrenner(u"/a//"), u"/a");
    EXPECT_EQ(Pfad::OhneEndtrenner(u"//"), u"/");
}

TEST(Umgebung, DerZwischenordnerGehoertNurDemBenutzer) {
    std::u16string oben = Pfad::Verbinde(Zwischenordner(), ZufallsId());
    LegeOrdnerAn(oben);
    setenv("TMPDIR", Pfad::FuerSystem(oben).c_str(), 1);
    std::u16string pfad = Zwischenordner();
    EXPECT_EQ(Pfad::Ordner(pfad), oben);
    // Readable by others now, which is enough to refuse a folder that was accepted before.
    std::filesystem::permissions(pfad, std::filesystem::perms(0755));
    EXPECT_THROW(Zwischenordner(), UnauthorizedAccessException);
    std::filesystem::remove(pfad);
    std::filesystem::create_symlink(".", pfad);
    EXPECT_THROW(Zwischenordner(), UnauthorizedAccessException);
    unsetenv("TMPDIR");
    std::filesystem::remove_all(oben);
}

} // namespace
