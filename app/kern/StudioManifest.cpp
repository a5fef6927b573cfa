/*
 * Turns the JSON in Text into the one Manifest that describes the IDE itself, parsed on first use
 * and kept from then on. In the text, befehle gives each command its id; menues, leisten and
 * kuerzel refer to it by befehl, so an id that is renamed has to change in those lists too. A
 * command may stand in befehle alone, as starten.profilWaehlen does. The test of this manifest
 * compares the number of entries in each list, so whoever adds or removes one has to change a
 * number there as well.
 */
#include "app/kern/StudioManifest.h"

#include "app/protokoll/ManifestLeser.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/prozesse/Umgebung.h"

namespace Tervan::Studio {

// clang-format off
constexpr std::string_view Text = R"json({
  "id": "tervan.studio", "name": "Tervan.Studio", "version": "2.1.0", "einstieg": "Tervan.Studio.App.dll",
  "beitraege": {
    "befehle": [
      {"id": "studio.befehlspalette", "titel": "Befehlspalette…", "kategorie": "Ansicht", "symbol": "suche"},
      {"id": "studio.ordnerOeffnen", "titel": "Ordner öffnen…", "kategorie": "Datei", "symbol": "ordner"},
      {"id": "studio.dateiOeffnen", "titel": "Datei öffnen…", "kategorie": "Datei", "symbol": "datei"},
      {"id": "studio.speichern", "titel": "Speichern", "kategorie": "Datei", "symbol": "speichern"},
      {"id": "studio.alleSpeichern", "titel": "Alle speichern", "kategorie": "Datei", "symbol": "alleSpeichern"},
      {"id": "studio.schliessen", "titel": "Schliessen", "kategorie": "Datei"},
      {"id": "studio.ordnerSchliessen", "titel": "Ordner schliessen", "kategorie": "Datei"},
      {"id": "studio.beenden", "titel": "Beenden", "kategorie": "Datei"},
      {"id": "studio.ansicht.ausgabe", "titel": "Ausgabe", "kategorie": "Ansicht"},
      {"id": "studio.ansicht.fehlerliste", "titel": "Fehlerliste", "kategorie": "Ansicht"},
      {"id": "studio.ansicht.eigenschaften", "titel": "Eigenschaftenfenster", "kategorie": "Ansicht"},
      {"id": "studio.thema.umschalten", "titel": "Hell/Dunkel umschalten", "kategorie": "Extras"},
      {"id": "studio.anordnungZuruecksetzen", "titel": "Fensterlayout zurücksetzen", "kategorie": "Fenster"},
      {"id": "studio.erweiterungen.zeigen", "titel": "Geladene Erweiterungen", "kategorie": "Erweiterungen"},
      {"id": "studio.info", "titel": "Info zu Tervan.Studio", "kategorie": "Hilfe"},
      {"id": "studio.ausschneiden", "titel": "Ausschneiden", "kategorie": "Bearbeiten", "freigabe": "editorOffen"},
      {"id": "studio.kopieren", "titel": "Kopieren", "kategorie": "Bearbeiten", "freigabe": "editorOffen"},
      {"id": "studio.einfuegen", "titel": "Einfügen", "kategorie": "Bearbeiten", "freigabe": "editorOffen"},
      {"id": "studio.textKopieren", "titel": "Text in die Zwischenablage", "kategorie": "Bearbeiten"},
      {"id": "studio.erweiterungenVerwalten", "titel": "Erweiterungen verwalten", "kategorie": "Erweiterungen"},
      {"id": "studio.erweiterungInstallieren", "titel": "Erweiterung aus Datei installieren…", "kategorie": "Erweiterungen"},
      {"id": "studio.neuLaden", "titel": "Neu laden", "kategorie": "Erweiterungen"},
      {"id": "sprache.neuStarten", "titel": "Sprachserver neu starten", "kategorie": "Extras", "freigabe": "editorOffen"},
      {"id": "editor.gzDefinition", "titel": "Gehe zu Definition", "kategorie": "Bearbeiten", "freigabe": "editorOffen && sprache.definition"},
      {"id": "editor.umbenennen", "titel": "Umbenennen…", "kategorie": "Bearbeiten", "freigabe": "editorOffen && sprache.umbenennen"},
      {"id": "editor.formatieren", "titel": "Dokument formatieren", "kategorie": "Bearbeiten", "freigabe": "editorOffen && sprache.formatieren"},
      {"id": "erstellen.erstellen", "titel": "Projektmappe erstellen", "kategorie": "Erstellen", "freigabe": "aufgaben.erstellen && !aufgabeLaeuft"},
      {"id": "erstellen.neu", "titel": "Projektmappe neu erstellen", "kategorie": "Erstellen", "freigabe": "aufgaben.neuErstellen && !aufgabeLaeuft"},
      {"id": "erstellen.bereinigen", "titel": "Projektmappe bereinigen", "kategorie": "Erstellen", "freigabe": "aufgaben.bereinigen && !aufgabeLaeuft"},
      {"id": "erstellen.abbrechen", "titel": "Abbrechen", "kategorie": "Erstellen", "freigabe": "aufgabeLaeuft"},
      {"id": "aufgaben.ausfuehren", "titel": "Aufgabe ausführen…", "kategorie": "Erstellen", "freigabe": "aufgaben.vorhanden && !aufgabeLaeuft"},
      {"id": "test.alle", "titel": "Alle Tests ausführen", "kategorie": "Test", "freigabe": "aufgaben.testen && !aufgabeLaeuft"},
      {"id": "starten.ohneDebuggen", "titel": "Starten ohne Debuggen", "kategorie": "Debuggen"},
      {"id": "studio.ansicht.terminal", "titel": "Terminal", "kategorie": "Ansicht"},
      {"id": "terminal.neu", "titel": "Neues Terminal", "kategorie": "Ansicht"},
      {"id": "starten.profilWaehlen", "titel": "Startprofil wählen…", "kategorie": "Debuggen", "freigabe": "startprofile"},
      {"id": "debuggen.starten", "titel": "Debuggen starten", "kategorie": "Debuggen", "freigabe": "!debuggen.laeuft"},
      {"id": "debuggen.weiter", "titel": "Weiter", "kategorie": "Debuggen", "freigabe": "debuggen.angehalten"},
      {"id": "debuggen.beenden", "titel": "Debuggen beenden", "kategorie": "Debuggen", "freigabe": "debuggen.laeuft || debuggen.startet"},
      {"id": "debuggen.neuStarten", "titel": "Neu starten", "kategorie": "Debuggen", "freigabe": "debuggen.laeuft"},
      {"id": "debuggen.alleUnterbrechen", "titel": "Alle unterbrechen", "kategorie": "Debuggen", "freigabe": "debuggen.laeuft && !debuggen.angehalten"},
      {"id": "debuggen.prozedurschritt", "titel": "Prozedurschritt", "kategorie": "Debuggen", "freigabe": "debuggen.angehalten"},
      {"id": "debuggen.einzelschritt", "titel": "Einzelschritt", "kategorie": "Debuggen", "freigabe": "debuggen.angehalten"},
      {"id": "debuggen.ausfuehrenBisRuecksprung", "titel": "Ausführen bis Rücksprung", "kategorie": "Debuggen", "freigabe": "debuggen.angehalten"},
      {"id": "debuggen.haltepunktUmschalten", "titel": "Haltepunkt umschalten", "kategorie": "Debuggen", "freigabe": "editorOffen"},
      {"id": "debuggen.alleHaltepunkteLoeschen", "titel": "Alle Haltepunkte löschen", "kategorie": "Debuggen"},
      {"id": "debuggen.fenster.aufrufliste", "titel": "Aufrufliste", "kategorie": "Debuggen"},
      {"id": "debuggen.fenster.lokal", "titel": "Lokal", "kategorie": "Debuggen"},
      {"id": "debuggen.fenster.ueberwachen", "titel": "Überwachen", "kategorie": "Debuggen"},
      {"id": "debuggen.fenster.direkt", "titel": "Direktfenster", "kategorie": "Debuggen"},
      {"id": "debuggen.fenster.haltepunkte", "titel": "Haltepunkte", "kategorie": "Debuggen"}
    ],
    "menues": [
      {"ort": "hauptmenue/datei/oeffnen", "befehl": "studio.ordnerOeffnen", "gruppe": "1@2"},
      {"ort": "hauptmenue/datei/oeffnen", "befehl": "studio.dateiOeffnen", "gruppe": "1@1"},
      {"ort": "hauptmenue/datei", "befehl": "studio.schliessen", "gruppe": "2_schliessen@1"},
      {"ort": "hauptmenue/datei", "befehl": "studio.ordnerSchliessen", "gruppe": "2_schliessen@2"},
      {"ort": "hauptmenue/datei", "befehl": "studio.speichern", "gruppe": "3_speichern@1"},
      {"ort": "hauptmenue/datei", "befehl": "studio.alleSpeichern", "gruppe": "3_speichern@2"},
      {"ort": "hauptmenue/datei", "befehl": "studio.beenden", "gruppe": "9_beenden"},
      {"ort": "hauptmenue/ansicht", "befehl": "studio.befehlspalette", "gruppe": "1_befehle"},
      {"ort": "hauptmenue/ansicht", "befehl": "studio.ansicht.fehlerliste", "gruppe": "3_fenster@0"},
      {"ort": "hauptmenue/ansicht", "befehl": "studio.ansicht.ausgabe", "gruppe": "3_fenster@1"},
      {"ort": "hauptmenue/ansicht", "befehl": "studio.ansicht.eigenschaften", "gruppe": "3_fenster@2"},
      {"ort": "hauptmenue/ansicht", "befehl": "studio.ansicht.terminal", "gruppe": "3_fenster@3"},
      {"ort": "hauptmenue/extras", "befehl": "studio.thema.umschalten", "gruppe": "5_darstellung"},
      {"ort": "hauptmenue/extras", "befehl": "sprache.neuStarten", "gruppe": "6_sprachen"},
      {"ort": "hauptmenue/bearbeiten/gehezu", "befehl": "editor.gzDefinition", "gruppe": "1"},
      {"ort": "hauptmenue/bearbeiten/umgestalten", "befehl": "editor.umbenennen", "gruppe": "1"},
      {"ort": "hauptmenue/bearbeiten/erweitert", "befehl": "editor.formatieren", "gruppe": "1"},
      {"ort": "kontext/editor", "befehl": "editor.gzDefinition", "gruppe": "1_navigation@1", "wenn": "sprache.definition"},
      {"ort": "kontext/editor", "befehl": "editor.umbenennen", "gruppe": "2_umgestalten@1", "wenn": "sprache.umbenennen"},
      {"ort": "kontext/editor", "befehl": "studio.ausschneiden", "gruppe": "1_zwischenablage@1"},
      {"ort": "kontext/editor", "befehl": "studio.kopieren", "gruppe": "1_zwischenablage@2"},
      {"ort": "kontext/editor", "befehl": "studio.einfuegen", "gruppe": "1_zwischenablage@3"},
      {"ort": "kontext/editor", "befehl": "debuggen.haltepunktUmschalten", "gruppe": "3_debuggen@1"},
      {"ort": "hauptmenue/erweiterungen", "befehl": "studio.erweiterungenVerwalten", "gruppe": "1@1"},
      {"ort": "hauptmenue/erweiterungen", "befehl": "studio.erweiterungInstallieren", "gruppe": "1@2"},
      {"ort": "hauptmenue/erweiterungen", "befehl": "studio.erweiterungen.zeigen", "gruppe": "2"},
      {"ort": "hauptmenue/erweiterungen", "befehl": "studio.neuLaden", "gruppe": "3"},
      {"ort": "hauptmenue/fenster", "befehl": "studio.anordnungZuruecksetzen", "gruppe": "1"},
      {"ort": "hauptmenue/hilfe", "befehl": "studio.info", "gruppe": "9"},
      {"ort": "hauptmenue/bearbeiten", "befehl": "studio.ausschneiden", "gruppe": "2_zwischenablage@1"},
      {"ort": "hauptmenue/bearbeiten", "befehl": "studio.kopieren", "gruppe": "2_zwischenablage@2"},
      {"ort": "hauptmenue/bearbeiten", "befehl": "studio.einfuegen", "gruppe": "2_zwischenablage@3"},
      {"ort": "hauptmenue/erstellen", "befehl": "erstellen.erstellen", "gruppe": "1_mappe@1"},
      {"ort": "hauptmenue/erstellen", "befehl": "erstellen.neu", "gruppe": "1_mappe@2"},
      {"ort": "hauptmenue/erstellen", "befehl": "erstellen.bereinigen", "gruppe": "1_mappe@3"},
      {"ort": "hauptmenue/erstellen", "befehl": "aufgaben.ausfuehren", "gruppe": "2_aufgaben"},
      {"ort": "hauptmenue/erstellen", "befehl": "erstellen.abbrechen", "gruppe": "9_abbrechen"},
      {"ort": "hauptmenue/test", "befehl": "test.alle", "gruppe": "1_ausfuehren"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.starten", "gruppe": "1_starten@1", "wenn": "!debuggen.angehalten"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.weiter", "gruppe": "1_starten@1", "wenn": "debuggen.angehalten"},
      {"ort": "hauptmenue/debuggen", "befehl": "starten.ohneDebuggen", "gruppe": "1_starten@2"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.alleUnterbrechen", "gruppe": "2_ablauf@1"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.beenden", "gruppe": "2_ablauf@2"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.neuStarten", "gruppe": "2_ablauf@3"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.einzelschritt", "gruppe": "3_schritte@1"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.prozedurschritt", "gruppe": "3_schritte@2"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.ausfuehrenBisRuecksprung", "gruppe": "3_schritte@3"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.haltepunktUmschalten", "gruppe": "4_haltepunkte@1"},
      {"ort": "hauptmenue/debuggen", "befehl": "debuggen.alleHaltepunkteLoeschen", "gruppe": "4_haltepunkte@2"},
      {"ort": "hauptmenue/debuggen/fenster", "befehl": "debuggen.fenster.haltepunkte", "gruppe": "1@1"},
      {"ort": "hauptmenue/debuggen/fenster", "befehl": "debuggen.fenster.ueberwachen", "gruppe": "2@1"},
      {"ort": "hauptmenue/debuggen/fenster", "befehl": "debuggen.fenster.lokal", "gruppe": "2@2"},
      {"ort": "hauptmenue/debuggen/fenster", "befehl": "debuggen.fenster.aufrufliste", "gruppe": "2@3"},
      {"ort": "hauptmenue/debuggen/fenster", "befehl": "debuggen.fenster.direkt", "gruppe": "2@4"}
    ],
    "leisten": [
      {"ort": "standard", "befehl": "studio.dateiOeffnen"},
      {"ort": "standard", "befehl": "studio.ordnerOeffnen"},
      {"ort": "standard", "befehl": "studio.speichern"},
      {"ort": "standard", "befehl": "studio.alleSpeichern"},
      {"ort": "standard", "befehl": "studio.befehlspalette"},
      {"ort": "debuggen", "befehl": "debuggen.weiter", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.alleUnterbrechen", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.beenden", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.neuStarten", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.einzelschritt", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.prozedurschritt", "wenn": "debuggen.laeuft"},
      {"ort": "debuggen", "befehl": "debuggen.ausfuehrenBisRuecksprung", "wenn": "debuggen.laeuft"}
    ],
    "kuerzel": [
      {"befehl": "studio.befehlspalette", "taste": "Strg+Umschalt+P"},
      {"befehl": "studio.befehlspalette", "taste": "Strg+Q"},
      {"befehl": "studio.ordnerOeffnen", "taste": "Strg+K Strg+O"},
      {"befehl": "studio.dateiOeffnen", "taste": "Strg+O"},
      {"befehl": "studio.speichern", "taste": "Strg+S"},
      {"befehl": "studio.alleSpeichern", "taste": "Strg+Umschalt+S"},
      {"befehl": "studio.schliessen", "taste": "Strg+F4"},
      {"befehl": "studio.beenden", "taste": "Alt+F4"},
      {"befehl": "studio.ansicht.ausgabe", "taste": "Strg+Alt+O"},
      {"befehl": "studio.ansicht.fehlerliste", "taste": "Strg+W E"},
      {"befehl": "studio.ansicht.eigenschaften", "taste": "F4"},
      {"befehl": "studio.erweiterungenVerwalten", "taste": "Strg+Umschalt+X"},
      {"befehl": "editor.gzDefinition", "taste": "F12", "wenn": "editorFokus"},
      {"befehl": "editor.umbenennen", "taste": "F2", "wenn": "editorFokus"},
      {"befehl": "editor.umbenennen", "taste": "Strg+R Strg+R", "wenn": "editorFokus"},
      {"befehl": "editor.formatieren", "taste": "Strg+K Strg+D", "wenn": "editorFokus"},
      {"befehl": "erstellen.erstellen", "taste": "Strg+Umschalt+B"},
      {"befehl": "erstellen.abbrechen", "taste": "Strg+Pause"},
      {"befehl": "test.alle", "taste": "Strg+R A"},
      {"befehl": "starten.ohneDebuggen", "taste": "Strg+F5"},
      {"befehl": "studio.ansicht.terminal", "taste": "Strg+Ö"},
      {"befehl": "terminal.neu", "taste": "Strg+Umschalt+Ö"},
      {"befehl": "debuggen.starten", "taste": "F5", "wenn": "!debuggen.laeuft"},
      {"befehl": "debuggen.weiter", "taste": "F5", "wenn": "debuggen.angehalten"},
      {"befehl": "debuggen.beenden", "taste": "Umschalt+F5"},
      {"befehl": "debuggen.neuStarten", "taste": "Strg+Umschalt+F5"},
      {"befehl": "debuggen.alleUnterbrechen", "taste": "Strg+Alt+Pause"},
      {"befehl": "debuggen.prozedurschritt", "taste": "F10"},
      {"befehl": "debuggen.einzelschritt", "taste": "F11"},
      {"befehl": "debuggen.ausfuehrenBisRuecksprung", "taste": "Umschalt+F11"},
      {"befehl": "debuggen.haltepunktUmschalten", "taste": "F9", "wenn": "editorOffen"},
      {"befehl": "debuggen.alleHaltepunkteLoeschen", "taste": "Strg+Umschalt+F9"},
      {"befehl": "debuggen.fenster.aufrufliste", "taste": "Strg+Alt+C"},
      {"befehl": "debuggen.fenster.lokal", "taste": "Strg+Alt+V L"},
      {"befehl": "debuggen.fenster.ueberwachen", "taste": "Strg+Alt+W 1"},
      {"befehl": "debuggen.fenster.direkt", "taste": "Strg+Alt+I"},
      {"befehl": "debuggen.fenster.haltepunkte", "taste": "Strg+Alt+B"}
    ],
    "einstellungen": [
      {"schluessel": "studio.thema", "typ": "text", "vorgabe": "dunkel", "titel": "Farbschema (dunkel, hell, system)"},
      {"schluessel": "terminal.shell", "typ": "text", "vorgabe": "", "titel": "Shell des Terminals (leer: die des Systems)"}
    ]
  }
}
)json";
// clang-format on

const Manifest& StudioManifest() {
    // The lambda runs until it has succeeded once. C++ guards the start of a static local: if
    // several threads come at the same time, one runs the lambda and the others wait for it. If it
    // throws, the static stays uninitialised, that caller gets the exception, and the next call
    // parses again. Being built on first use, the manifest doesn't depend on the order in which
    // the globals of other source files are set up. Nothing that the lambda calls may come back to
    // StudioManifest, since entering the same initialisation again on one thread is undefined.
    static const Manifest manifest = [] {
        // The order of the entries in menues isn't the order in the menu. In gruppe, the part
        // before the @ makes the section and the number after it the place within: Ordner öffnen
        // with 1@2 is listed before Datei öffnen with 1@1, yet the test finds Datei öffnen first.
        // In hauptmenue/datei, 2_schliessen, 3_speichern and 9_beenden each get a divider before
        // them. Two entries may share a place if their wenn exclude each other, as
        // debuggen.starten and debuggen.weiter do at 1_starten@1. The text itself mustn't contain
        // the closing mark of its raw literal.
        auto ergebnis = ManifestLeser::Lies(Text, Programmordner());
        // A text that the reader refuses leaves Manifest empty, so this has to be tested before it
        // is dereferenced below. Because of the exception, no caller has to check what
        // StudioManifest gives back: it is a whole manifest or nothing. Text is fixed when the
        // program is built, so a mistake in it doesn't depend on the user's files; it shows at the
        // first call after every start.
        if (!ergebnis.Manifest)
            throw InvalidOperationException(u"Das Manifest der IDE ist ungültig.");
        // The lambda's return type is deduced without a reference, so the manifest leaves as a
        // value of its own. That matters because ergebnis is a local and gone once the lambda
        // ends; a lambda that returned a reference into it could leave the static to be built from
        // a dead object.
        return *ergebnis.Manifest;
    }();
    // Each caller gets the same object, which lives until the program's statics are destroyed, so
    // references into its lists stay good until then. It is const, and readers share it without a
    // lock. Those who read kuerzel must expect a key twice: F5 belongs to debuggen.starten under
    // !debuggen.laeuft and to debuggen.weiter under debuggen.angehalten. With debuggen.laeuft true
    // and debuggen.angehalten false, neither applies. A space in taste parts two strokes, as in
    // Strg+K Strg+O and Strg+K Strg+D; none of the first strokes used that way is also bound by
    // itself here.
    return manifest;
}

} // namespace Tervan::Studio
