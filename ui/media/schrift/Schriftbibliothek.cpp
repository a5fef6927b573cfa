/*
 * Keeps a list of font faces by family and answers which face should draw a text or a character.
 * Folders are walked into a list of paths, each path is read into a small library of its own, and
 * the results are merged in order through Trage, which also drops remembered answers. Finde,
 * Rueckfall and the chains open a file when a face is first needed. Methods that hold the lock
 * call others that take it again, so it must be re-entrant. Failures end in Versuche, where
 * gestoert_ marks passing ones, and answers found under that mark are not remembered.
 */
#include "ui/media/schrift/Schriftbibliothek.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/dateien/Pfad.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/zahlen/Zahl.h"
#include "ui/media/schrift/Schriftauszug.h"

#include <sys/resource.h>

namespace Tervan::UI::Media {

namespace {

constexpr std::u16string_view Endungen[] = {u".ttf", u".otf", u".ttc", u".otc", u".woff", u".woff2"};

/// Families that together show nearly everything, by their order.
constexpr std::u16string_view Ersatzfamilien[] = {
    u"Noto Sans",        u"DejaVu Sans",          u"Noto Sans CJK SC", u"Noto Sans Arabic",
    u"Noto Sans Hebrew", u"Noto Sans Devanagari", u"Noto Sans Thai",   u"Noto Color Emoji"};

bool IstSchriftdatei(std::u16string_view pfad) {
    return std::any_of(
        std::begin(Endungen), std::end(Endungen),
        [endung = Pfad::Endung(pfad)](auto bekannte) { return Gleich(endung, bekannte, GrossKlein::Egal); });
}

/// Whether the same file may be read a moment later.
bool IstVoruebergehend(const Ausnahme& fehler) {
    auto ist = [&]<typename... T>(std::type_identity<T>...) {
        return (dynamic_cast<const T*>(&fehler) || ...);
    };
    // Too little memory or an IO failure may be gone at the next try. A missing file or folder and
    // an overlong path are IO failures too, but stay as they are. Everything else, such as a
    // broken table, is lasting.
    return ist(std::type_identity<OutOfMemoryException>()) ||
           (ist(std::type_identity<IOException>()) && !ist(std::type_identity<FileNotFoundException>(),
                                                           std::type_identity<DirectoryNotFoundException>(),
                                                           std::type_identity<PathTooLongException>()));
}

/// Packages replace their files and never write into them, so these can be shown from where they lie.
bool IstAusPaket(std::u16string_view pfad, const Lesedatei& datei) {
    // Lade maps such a file instead of copying it, and touching a mapping whose file has been cut
    // short kills the process. The closing slash keeps out neighbours such as /usr/shared.
    return pfad.starts_with(u"/usr/share/") && datei.IstBestaendig();
}

/// How often this thread has had to wait, such as for a disk.
int64_t Wartezeiten() {
    rusage verbrauch;
    // RUSAGE_THREAD leaves other threads out, and ru_nvcsw counts how often this one gave up the
    // processor by itself. Two equal values mean that it has not waited in between.
    getrusage(RUSAGE_THREAD, &verbrauch);
    return verbrauch.ru_nvcsw;
}

std::u16string Deckel(int64_t hoechstens, std::u16string_view wovon) {
    return u"Deckel von " + ZahlText(hoechstens) + u" " + std::u16string(wovon) +
           u" erreicht; der Rest wird übersprungen.";
}

} // namespace

// Files -----------------------------------------------------------------------------------

template <typename F>
auto Schriftbibliothek::Versuche(std::u16string_view quelle, F&& lies) -> decltype(lies()) {
    // On failure the caller gets the empty value of its result type: 0 faces, no file, an empty
    // folder list, a null face or false. Exceptions other than Ausnahme pass through.
    try {
        return lies();
    } catch (const Ausnahme& fehler) {
        std::lock_guard halter(sperre_);
        bool voruebergehend = IstVoruebergehend(fehler);
        gestoert_ |= voruebergehend;
        // Texts ask again and again.
        SchriftMeldung meldung{std::u16string(quelle), fehler.Nachricht()};
        // A passing failure is left out if the last message says the same; a lasting one is
        // reported each time.
        if (!voruebergehend || meldungen_.empty() || meldungen_.back() != meldung)
            Melde(quelle, fehler.Nachricht());
        return {};
    }
}

std::optional<Lesedatei> Schriftbibliothek::Oeffne(std::u16string_view pfad) {
    return Versuche(pfad, [&]() -> std::optional<Lesedatei> {
        std::optional<Lesedatei> datei;
        // The kind is asked for only after opening has failed. A regular file hands its error to
        // Versuche, which decides whether it is passing; a missing one is reported here and counts
        // as lasting; a folder or device leaves `datei` empty for the check below.
        try {
            datei.emplace(pfad);
        } catch (const Ausnahme&) {
            const Dateiart art = ArtVon(pfad);
            if (art == Dateiart::Datei)
                throw;
            if (art == Dateiart::Fehlt) {
                Melde(pfad, u"Datei nicht gefunden.");
                return {};
            }
        }
        if (!datei || datei->Laenge() == 0) {
            Melde(pfad, u"Keine lesbare reguläre Datei (Gerät oder leer); übersprungen.");
            return {};
        }
        if (datei->Laenge() > hoechstensBytes_) {
            Melde(pfad, u"Datei grösser als " + ZahlText(hoechstensBytes_) + u" Bytes; übersprungen.");
            return {};
        }
        return datei;
    });
}

int Schriftbibliothek::Registriere(const Bytes& datei, std::u16string_view quelle, SchriftHerkunft herkunft) {
    int anzahl = Versuche(quelle, [&] { return Schrift::AnzahlInSammlung(datei); });
    return RegistriereAlle(quelle, herkunft, anzahl, [&](Eintrag& eintrag) {
        eintrag.Schrift = Schrift::Laden(datei, eintrag.Nummer);
        eintrag.Merkmale = eintrag.Schrift->Merkmale();
    });
}

// Expects a library that has read nothing else, as RegistriereDateien provides: all entries it
// holds go into the catalogue under this one path, and no lock is taken for that.
int Schriftbibliothek::RegistriereDatei(const std::u16string& pfad, SchriftHerkunft herkunft,
                                        const Bekannte& bekannte) {
    const auto datei = Oeffne(pfad);
    const auto bekannt = bekannte.find(pfad);
    if (bekannt != bekannte.end()) {
        const auto& [ort, laenge, schreibzeit, schnitte] = *bekannt->second;
        // Size and write time stand for the content. If the file can't be opened for a passing
        // reason, the catalogue is believed, so that its faces are not lost; a file that is gone
        // is dropped.
        if (datei ? laenge == datei->Laenge() && schreibzeit == datei->Schreibzeit() : gestoert_)
            return Registriere(*bekannt->second, herkunft);
    }
    if (!datei)
        return 0;
    // Covers a file that can't be read at all. RegistriereAlle guards each face by itself, so a
    // broken one in a collection does not cost the others.
    const int registriert = Versuche(pfad, [&] {
        Schriftauszug auszug(*datei);
        return RegistriereAlle(pfad, herkunft, auszug.Anzahl(), [&](Eintrag& eintrag) {
            eintrag.Merkmale = Schriftmerkmale::Lies(*auszug.Oeffne(eintrag.Nummer));
        });
    });
    // After a passing failure the file stays out of the catalogue and is read anew next time. One
    // without usable faces goes in with an empty list and need not be read again while it is
    // unchanged.
    if (!gestoert_) {
        auto& neue = katalog_.Dateien.emplace_back(
            Schriftkatalog::Datei{pfad, datei->Laenge(), datei->Schreibzeit(), {}});
        for (const Eintrag& eintrag : eintraege_)
            neue.Schnitte.push_back({eintrag.Nummer, eintrag.Merkmale});
    }
    return registriert;
}

// Opens no file: the entries carry the known merits, and Lade opens the file at first need. It
// goes into this library's catalogue too, so that the next one still knows it.
int Schriftbibliothek::Registriere(const Schriftkatalog::Datei& datei, SchriftHerkunft herkunft) {
    int registriert = 0;
    for (const auto& schnitt : datei.Schnitte)
        registriert += Trage({.Merkmale = schnitt.Merkmale,
                              .Quelle = datei.Pfad,
                              .Herkunft = herkunft,
                              .Nummer = schnitt.Nummer});
    std::lock_guard halter(sperre_);
    katalog_.Dateien.push_back(datei);
    return registriert;
}

int Schriftbibliothek::Registriere(const Schriftkatalog& katalog) {
    int registriert = 0;
    for (const auto& datei : katalog.Dateien)
        registriert += Registriere(datei, SchriftHerkunft::System);
    std::lock_guard halter(sperre_);
    katalog_.Ordner = katalog.Ordner;
    return registriert;
}

Schriftkatalog Schriftbibliothek::Katalog() const {
    std::lock_guard halter(sperre_);
    return katalog_;
}

template <typename F>
int Schriftbibliothek::RegistriereAlle(std::u16string_view quelle, SchriftHerkunft herkunft, int anzahl,
                                       F&& lies) {
    int registriert = 0;
    for (int i = 0; i < anzahl; i++) {
        Eintrag eintrag{.Quelle = std::u16string(quelle), .Herkunft = herkunft, .Nummer = i};
        std::u16string name = anzahl > 1 ? eintrag.Quelle + u" #" + ZahlText(i) : eintrag.Quelle;
        // `lies` returns nothing, so the comma turns success into true. After a failure Versuche
        // yields false, and the next face gets its turn.
        if (!Versuche(name, [&] { return lies(eintrag), true; }))
            continue;
        if (!Trage(std::move(eintrag)))
            break;
        registriert++;
    }
    return registriert;
}

// The caller must hold the lock, or the count could change before Trage adds its entry.
bool Schriftbibliothek::IstVoll(std::u16string_view quelle) {
    if (eintraege_.size() < size_t(hoechstensSchriften_))
        return false;
    Melde(quelle, Deckel(hoechstensSchriften_, u"Schriften"));
    return true;
}

bool Schriftbibliothek::Trage(Eintrag eintrag) {
    std::lock_guard halter(sperre_);
    if (IstVoll(eintrag.Quelle))
        return false;
    // A deque does not move its elements when it grows at the end, so the pointers kept in the
    // families stay valid. In a vector they would dangle.
    eintraege_.push_back(std::move(eintrag));
    Familie& familie = familien_[eintraege_.back().Merkmale.Familie];
    familie.Eintraege.push_back(&eintraege_.back());
    // A new face can make earlier answers wrong, null included. Of the families only its own is
    // affected, but fallbacks and chains may draw on any family, so all of those go.
    familie.Gefundene.clear();
    rueckfaelle_.clear();
    ketten_.clear();
    return true;
}

// Folders -----------------------------------------------------------------------------------

int Schriftbibliothek::DurchsucheOrdner(std::u16string_view ordner, SchriftHerkunft herkunft,
                                        const Bekannte& bekannte) {
    // The given folder is level 0, and levels up to 16 are read. The entry limit holds for one
    // call, while dateien_ counts for the whole life of the library.
    constexpr int hoechstensEintraege = 200'000, tiefste = 16;
    if (ArtVon(ordner) != Dateiart::Ordner) {
        Melde(ordner, u"Ordner nicht gefunden.");
        return 0;
    }
    struct Unterordner {
        std::u16string Pfad;
        int Tiefe;
    };
    std::vector<Unterordner> offene{{std::u16string(ordner), 0}};
    std::vector<std::u16string> dateien;
    int eintraege = 0;
    while (!offene.empty()) {
        const std::u16string pfad = std::move(offene.back().Pfad);
        const int tiefe = offene.back().Tiefe;
        offene.pop_back();
        for (auto& eintrag : Versuche(pfad, [&] { return LiesOrdner(pfad); })) {
            if (eintraege++ == hoechstensEintraege) {
                Melde(ordner, Deckel(hoechstensEintraege, u"Einträgen"));
                return RegistriereDateien(dateien, herkunft, bekannte);
            }
            if (eintrag.istOrdner) {
                // Linked folders are not entered, so a link to a folder further up can't lead in
                // circles.
                if (!eintrag.istVerweis && tiefe < tiefste)
                    offene.push_back({eintrag.pfad, tiefe + 1});
                continue;
            }
            if (!IstSchriftdatei(eintrag.pfad))
                continue;
            // The counter keeps rising past the limit, also in later calls, so a test for equality
            // would not do. With a limit of 10 the eleventh font file ends the walk, and those
            // collected before are still registered.
            if (dateien_++ >= hoechstensDateien_) {
                Melde(ordner, Deckel(hoechstensDateien_, u"Schriftdateien"));
                return RegistriereDateien(dateien, herkunft, bekannte);
            }
            dateien.push_back(std::move(eintrag.pfad));
        }
    }
    return RegistriereDateien(dateien, herkunft, bekannte);
}

/// The first text waits for all of them. Files that are in memory are read quickest by one alone; a disk that
/// lets him wait is asked for many at once. Each goes into a library of its own first, so that their order
/// stays.
int Schriftbibliothek::RegistriereDateien(std::span<const std::u16string> pfade, SchriftHerkunft herkunft,
                                          const Bekannte& bekannte) {
    // One reader for every four files left, up to 64: 10 files left give 3 readers, 300 give 64.
    constexpr size_t jeLeser = 4, hoechstensLeser = 64;
    std::vector<Ref<Schriftbibliothek>> gelesene;
    // All libraries exist before the readers start, so the vector does not grow under them. Each
    // may hold as many faces as the whole, since it can't know what the others find; Trage limits
    // the total below.
    for (size_t i = 0; i < pfade.size(); i++)
        gelesene.push_back(Neu<Schriftbibliothek>(hoechstensBytes_, 1, hoechstensSchriften_));
    std::atomic<size_t> naechste = 0;
    // Each index is handed out once, so no two readers share a library. With several readers the
    // counter runs past the end, which the check catches.
    const auto liesEine = [&] {
        const size_t i = naechste++;
        if (i < pfade.size())
            gelesene[i]->RegistriereDatei(pfade[i], herkunft, bekannte);
        return i + 1 < pfade.size();
    };
    const int64_t wartezeiten = Wartezeiten();
    // Reads alone until this thread has had to wait. If it never does, no files are left, and the
    // loop below starts no readers.
    while (liesEine() && Wartezeiten() == wartezeiten) {
    }
    std::vector<Aufgabe<>> leser;
    for (size_t i = naechste; i < pfade.size() && leser.size() < hoechstensLeser; i += jeLeser)
        leser.push_back(ImHintergrundAsync([&] {
            while (liesEine()) {
            }
        }));
    // The readers refer to locals of this method, so it must not return before they are done.
    // After that the small libraries can be read without their locks.
    for (const Aufgabe<>& einer : leser)
        einer.Warte();
    int registriert = 0;
    // Merging in the order of the paths gives the same result however the readers were scheduled.
    // Once this library is full, whatever later files brought is dropped.
    for (const auto& eine : gelesene) {
        for (const SchriftMeldung& meldung : eine->meldungen_)
            Melde(meldung.Quelle, meldung.Text);
        for (Eintrag& eintrag : eine->eintraege_) {
            if (!Trage(std::move(eintrag)))
                return registriert;
            registriert++;
        }
        std::lock_guard halter(sperre_);
        std::ranges::move(eine->katalog_.Dateien, std::back_inserter(katalog_.Dateien));
    }
    return registriert;
}

int Schriftbibliothek::DurchsucheSystemschriften(const Schriftkatalog& bekannte) {
    // The keys are views into the paths of `bekannte`, which must outlive the map. If a path
    // occurs twice, the first one counts.
    Bekannte nachPfad;
    for (const auto& datei : bekannte.Dateien)
        nachPfad.emplace(datei.Pfad, &datei);
    const auto ordner = HiesigeSchriftordner();
    int registriert = 0;
    for (const auto& einer : ordner)
        if (ArtVon(einer) == Dateiart::Ordner)
            registriert += DurchsucheOrdner(einer, SchriftHerkunft::System, nachPfad);
    std::lock_guard halter(sperre_);
    katalog_.Ordner = ordner;
    // Files that could not be read set the mark in their own small library and are merely left
    // out, so they do not empty the catalogue.
    if (gestoert_) // a folder is missing in it
        katalog_ = {};
    return registriert;
}

std::vector<std::u16string> Schriftbibliothek::HiesigeSchriftordner() {
    auto umgebung = [](std::u16string_view name) { return Umgebungsvariable(name).value_or(u""); };
    return Systemschriftordner(umgebung(u"XDG_DATA_HOME"), umgebung(u"XDG_DATA_DIRS"), Heimordner());
}

std::vector<std::u16string> Schriftbibliothek::Systemschriftordner(std::u16string_view xdgDataHome,
                                                                   std::u16string_view xdgDataDirs,
                                                                   std::u16string_view heim) {
    std::vector<std::u16string> ordner;
    // Takes absolute paths only, and each one once. The order counts: among equally good faces of
    // a family, the one found first wins.
    auto fuege = [&](std::u16string_view ort, std::u16string_view darin) {
        auto pfad = Pfad::Verbinde(Pfad::OhneEndtrenner(ort), darin);
        if (Pfad::IstVoll(ort) && std::find(ordner.begin(), ordner.end(), pfad) == ordner.end())
            ordner.push_back(std::move(pfad));
    };
    if (Pfad::IstVoll(xdgDataHome))
        fuege(xdgDataHome, u"fonts");
    else
        fuege(heim, u".local/share/fonts");
    for (auto ort : Teile(IstLeer(xdgDataDirs) ? u"/usr/local/share:/usr/share" : xdgDataDirs, u':'))
        fuege(ort, u"fonts");
    fuege(heim, u".fonts");
    return ordner;
}

// Finding -----------------------------------------------------------------------------------

Ref<Schrift> Schriftbibliothek::Finde(std::u16string_view familie, int gewicht, int breite, bool kursiv) {
    // Values out of range move to the nearest end, so weights 1000 and 1200 share one remembered
    // answer.
    Schriftwunsch wunsch{std::clamp(gewicht, 1, 1000), std::clamp(breite, 1, 9), kursiv};
    std::lock_guard halter(sperre_);
    auto fund = familien_.find(familie);
    if (fund == familien_.end())
        return nullptr;
    auto& gefundene = fund->second.Gefundene;
    if (auto gefunden = gefundene.find(wunsch); gefunden != gefundene.end())
        return gefunden->second;
    // Cleared to see whether this very search is disturbed. The former value is added again below,
    // because callers such as Rueckfall and SucheUeberall watch the same mark.
    bool vorher = std::exchange(gestoert_, false);
    auto schrift = Waehle(fund->second, SchriftHerkunft::Anwendung, wunsch);
    if (!schrift)
        schrift = Waehle(fund->second, SchriftHerkunft::System, wunsch);
    if (!gestoert_)
        gefundene[wunsch] = schrift;
    gestoert_ |= vorher;
    return schrift;
}

Ref<Schrift> Schriftbibliothek::Waehle(const Familie& familie, SchriftHerkunft herkunft,
                                       const Schriftwunsch& wunsch) {
    auto abstand = [&](const Eintrag* eintrag) { return Schriftabstand(eintrag->Merkmale, wunsch); };
    auto verwendbare = familie.Eintraege;
    std::erase_if(verwendbare, [&](auto* e) { return e->Herkunft != herkunft || e->Unbrauchbar; });
    while (!verwendbare.empty()) {
        auto beste = std::ranges::min_element(verwendbare, {}, abstand);
        // A face that can't be loaded makes room for the next best. It is struck from the copy
        // only; the family keeps it.
        if (auto schrift = Lade(**beste))
            return schrift->Instanz(schrift->AchswerteFuer(wunsch.Gewicht, wunsch.Breite, wunsch.Kursiv));
        verwendbare.erase(beste);
    }
    return nullptr;
}

Ref<Schrift> Schriftbibliothek::Lade(Eintrag& eintrag) {
    return eintrag.Schrift ? eintrag.Schrift : Lade(eintrag, Oeffne(eintrag.Quelle));
}

Ref<Schrift> Schriftbibliothek::Lade(Eintrag& eintrag, std::optional<Lesedatei> datei) {
    // Others are read as a whole: whoever writes to them must not reach into the text that they show.
    if (datei)
        eintrag.Schrift = Versuche(eintrag.Quelle, [&] {
            return Schrift::Laden(IstAusPaket(eintrag.Quelle, *datei) ? datei->Abbild()
                                                                      : datei->Lies(datei->Laenge()),
                                  eintrag.Nummer);
        });
    // Only a lasting failure rules the face out. A mark left by another file has the same effect
    // as a passing failure here: the face may be tried again.
    eintrag.Unbrauchbar = !eintrag.Schrift && !gestoert_;
    return eintrag.Schrift;
}

Ref<Schrift> Schriftbibliothek::Rueckfall(int gewicht, int breite, bool kursiv) {
    std::lock_guard halter(sperre_);
    Schriftwunsch wunsch{gewicht, breite, kursiv};
    if (auto bekannt = rueckfaelle_.find(wunsch); bekannt != rueckfaelle_.end())
        return bekannt->second;
    bool vorher = std::exchange(gestoert_, false);
    Ref<Schrift> schrift;
    // Finde adds to the mark and does not clear it for us. So if DejaVu Sans stands in for a Noto
    // Sans that was unreadable for the moment, this is not remembered, and Noto Sans can return.
    for (auto familie : Ersatzfamilien)
        if ((schrift = Finde(familie, gewicht, breite, kursiv)))
            break;
    if (!schrift && !eintraege_.empty())
        schrift = Finde(eintraege_.front().Merkmale.Familie, gewicht, breite, kursiv);
    if (!gestoert_)
        rueckfaelle_[wunsch] = schrift;
    gestoert_ |= vorher;
    return schrift;
}

std::shared_ptr<const Ersatzkette> Schriftbibliothek::KetteFuer(const Schrift& gewaehlt) {
    auto& merkmale = gewaehlt.Merkmale();
    Schriftwunsch wunsch{merkmale.Gewicht, merkmale.Breite, merkmale.Kursiv};
    std::lock_guard halter(sperre_);
    auto& kette = ketten_[wunsch];
    if (!kette) {
        // No file is opened here; each link is a function that looks when it is asked. Faces of
        // equal weight, width and slant share one chain, whatever their family.
        std::vector<Ersatzkette::Glied> glieder;
        for (auto familie : Ersatzfamilien)
            if (familien_.contains(familie))
                glieder.emplace_back(Glied(familie, wunsch));
        // The functions hold a plain pointer to this library, so the chain may only be asked while
        // the library lives.
        kette = std::make_shared<Ersatzkette>(
            std::move(glieder), [this, wunsch](char32_t zeichen) { return SucheUeberall(zeichen, wunsch); });
    }
    return kette;
}

/// One face tells for its family which characters it has.
Ersatzkette::Quelle Schriftbibliothek::Glied(std::u16string_view familie, const Schriftwunsch& wunsch) {
    // A pointer to a pointer, because what a lambda captures by value is constant inside it.
    // Copies of the function share the table that one of them has read.
    auto vorrat = std::make_shared<std::shared_ptr<const Global::Fonts::TrueTypeFont>>();
    return [=, this](char32_t zeichen) -> Ref<Schrift> {
        std::lock_guard halter(sperre_);
        auto& eintrag =
            **std::ranges::min_element(familien_.find(familie)->second.Eintraege, {},
                                       [&](const Eintrag* e) { return Schriftabstand(e->Merkmale, wunsch); });
        if (!eintrag.Schrift && !*vorrat) {
            auto datei = eintrag.Unbrauchbar ? std::nullopt : Oeffne(eintrag.Quelle);
            if (datei && IstAusPaket(eintrag.Quelle, *datei))
                Lade(eintrag, std::move(datei)); // costs no more than what is read of it
            else if (datei)
                *vorrat = Versuche(eintrag.Quelle,
                                   [&] { return Schriftauszug(*datei).OeffneZeichen(eintrag.Nummer); });
        }
        // If neither the face nor its character table could be had, nothing is known, and Finde is
        // left to try the other faces of the family.
        if (eintrag.Schrift ? !eintrag.Schrift->KannZeichnen(zeichen)
                            : *vorrat && (*vorrat)->GidForCodepoint(zeichen) == 0)
            return nullptr;
        return Finde(familie, wunsch.Gewicht, wunsch.Breite, wunsch.Kursiv);
    };
}

/// Among all families, in the order in which they were found.
std::optional<Ref<Schrift>> Schriftbibliothek::SucheUeberall(char32_t zeichen, const Schriftwunsch& wunsch) {
    std::lock_guard halter(sperre_);
    gestoert_ = false;
    for (auto& eintrag : eintraege_) {
        const auto& familie = eintrag.Merkmale.Familie;
        // A family is asked once, through its first face. Otherwise ten weights of one family
        // could mean ten opened files for one character.
        if (familien_.find(familie)->second.Eintraege[0] != &eintrag || !HatZeichen(eintrag, zeichen))
            continue;
        auto schrift = Finde(familie, wunsch.Gewicht, wunsch.Breite, wunsch.Kursiv);
        // The first face has the character, but the one that fits the wish may lack it.
        if (schrift && schrift->KannZeichnen(zeichen))
            return schrift;
    }
    // No value means that the answer is open, because a file could not be read; a null face means
    // that the search found nobody.
    return gestoert_ ? std::nullopt : std::optional(Ref<Schrift>());
}

bool Schriftbibliothek::HatZeichen(const Eintrag& eintrag, char32_t zeichen) {
    if (eintrag.Schrift)
        return eintrag.Schrift->KannZeichnen(zeichen);
    const auto datei = eintrag.Unbrauchbar ? std::nullopt : Oeffne(eintrag.Quelle);
    // Keeps nothing of the file, so a search through all families does not fill the memory with
    // their tables. The price is opening it again for each question.
    return datei && Versuche(eintrag.Quelle, [&] {
               return Schriftauszug(*datei).OeffneZeichen(eintrag.Nummer)->GidForCodepoint(zeichen) != 0;
           });
}

// Messages ----------------------------------------------------------------------------------

void Schriftbibliothek::Melde(std::u16string_view quelle, std::u16string_view text) {
    // The list ends at 1001: 1000 messages and the closing one. At that size neither branch
    // applies, and the rest is dropped.
    constexpr size_t hoechstens = 1000;
    std::lock_guard halter(sperre_);
    if (meldungen_.size() < hoechstens)
        meldungen_.push_back({std::u16string(quelle), std::u16string(text)});
    else if (meldungen_.size() == hoechstens)
        meldungen_.push_back({std::u16string(quelle),
                              u"Weitere Meldungen unterdrückt (Deckel " + ZahlText(hoechstens) + u")."});
}

std::vector<SchriftMeldung> Schriftbibliothek::Meldungen() const {
    std::lock_guard halter(sperre_);
    return meldungen_;
}

} // namespace Tervan::UI::Media
