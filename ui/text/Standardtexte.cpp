#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

namespace {

using enum Standardtext;

constexpr std::array<std::u16string_view, 4> Sprachen{u"de", u"en", u"fr", u"it"};
std::atomic<size_t> sprache = 0;

struct Eintrag {
    Standardtext Schluessel;
    std::array<std::u16string_view, Sprachen.size()> Texte;
};

// clang-format off
constexpr Eintrag Tafel[] = {
    {Ok, {u"OK", u"OK", u"OK", u"OK"}},
    {Abbrechen, {u"Abbrechen", u"Cancel", u"Annuler", u"Annulla"}},
    {Ja, {u"Ja", u"Yes", u"Oui", u"Sì"}},
    {Nein, {u"Nein", u"No", u"Non", u"No"}},
    {Wiederholen, {u"Wiederholen", u"Retry", u"Réessayer", u"Ripeti"}},
    {Ignorieren, {u"Ignorieren", u"Ignore", u"Ignorer", u"Ignora"}},
    {Beenden, {u"Beenden", u"Exit", u"Quitter", u"Esci"}},
    {Erneut, {u"Erneut versuchen", u"Try Again", u"Recommencer", u"Riprova"}},
    {Weiter, {u"Weiter", u"Continue", u"Continuer", u"Continua"}},
    {Schliessen, {u"Schliessen", u"Close", u"Fermer", u"Chiudi"}},
    {Hilfe, {u"Hilfe", u"Help", u"Aide", u"Guida"}},
    {DetailsEin, {u"Details einblenden", u"Show details", u"Afficher les détails", u"Mostra dettagli"}},
    {DetailsAus, {u"Details ausblenden", u"Hide details", u"Masquer les détails", u"Nascondi dettagli"}},
    {Teiler, {u"Teiler", u"Splitter", u"Séparateur", u"Divisore"}},
    {Information, {u"Information", u"Information", u"Information", u"Informazione"}},
    {Warnung, {u"Warnung", u"Warning", u"Avertissement", u"Avviso"}},
    {Fehler, {u"Fehler", u"Error", u"Erreur", u"Errore"}},
    {Frage, {u"Frage", u"Question", u"Question", u"Domanda"}},
    {Schild, {u"Schild", u"Shield", u"Bouclier", u"Scudo"}},
    {Kalender, {u"Kalender", u"Calendar", u"Calendrier", u"Calendario"}},
    {Heute, {u"Heute", u"Today", u"Aujourd'hui", u"Oggi"}},
    {VorherigerMonat, {u"Vorheriger Monat", u"Previous month", u"Mois précédent", u"Mese precedente"}},
    {NaechsterMonat, {u"Nächster Monat", u"Next month", u"Mois suivant", u"Mese successivo"}},
    {VorherigesJahr, {u"Vorheriges Jahr", u"Previous year", u"Année précédente", u"Anno precedente"}},
    {NaechstesJahr, {u"Nächstes Jahr", u"Next year", u"Année suivante", u"Anno successivo"}},
    {VorherigesJahrzehnt, {u"Vorheriges Jahrzehnt", u"Previous decade", u"Décennie précédente", u"Decennio precedente"}},
    {NaechstesJahrzehnt, {u"Nächstes Jahrzehnt", u"Next decade", u"Décennie suivante", u"Decennio successivo"}},
    {AnsichtWechseln, {u"Ansicht wechseln", u"Change view", u"Changer de vue", u"Cambia vista"}},
    {NichtVerfuegbar, {u"Nicht verfügbar", u"Not available", u"Non disponible", u"Non disponibile"}},
    {Kalenderwoche, {u"Kalenderwoche", u"Calendar week", u"Semaine calendaire", u"Settimana del calendario"}},
    {KalenderOeffnen, {u"Kalender öffnen", u"Open calendar", u"Ouvrir le calendrier", u"Apri calendario"}},
    {DatumWaehlen, {u"Datum wählen", u"Select date", u"Choisir une date", u"Seleziona data"}},
    {ZeitWaehlen, {u"Zeit wählen", u"Select time", u"Choisir une heure", u"Seleziona ora"}},
    {Tag, {u"Tag", u"Day", u"Jour", u"Giorno"}},
    {Monat, {u"Monat", u"Month", u"Mois", u"Mese"}},
    {Jahr, {u"Jahr", u"Year", u"Année", u"Anno"}},
    {Stunde, {u"Stunde", u"Hour", u"Heure", u"Ora"}},
    {Minute, {u"Minute", u"Minute", u"Minute", u"Minuto"}},
    {Sekunde, {u"Sekunde", u"Second", u"Seconde", u"Secondo"}},
    {Tageszeit, {u"Tageszeit", u"AM/PM", u"AM/PM", u"AM/PM"}},
    {Uebernehmen, {u"Übernehmen", u"Apply", u"Appliquer", u"Applica"}},
    {DatumUnlesbar, {u"Das Datum ist nicht lesbar.", u"The date cannot be read.", u"La date n'est pas lisible.", u"La data non è leggibile."}},
    {DatumAusserhalb, {u"Das Datum liegt ausserhalb des erlaubten Bereichs.", u"The date is outside the allowed range.", u"La date est en dehors de la plage autorisée.", u"La data è fuori dall'intervallo consentito."}},
    {DatumGesperrt, {u"Dieses Datum ist nicht wählbar.", u"This date cannot be selected.", u"Cette date n'est pas sélectionnable.", u"Questa data non è selezionabile."}},
    {ZeitUnlesbar, {u"Die Zeit ist nicht lesbar.", u"The time cannot be read.", u"L'heure n'est pas lisible.", u"L'ora non è leggibile."}},
    {EingabeZuLang, {u"Die Eingabe ist zu lang.", u"The input is too long.", u"La saisie est trop longue.", u"L'inserimento è troppo lungo."}},
    {Suchen, {u"Suchen", u"Search", u"Rechercher", u"Cerca"}},
    {SucheLeeren, {u"Suche löschen", u"Clear search", u"Effacer la recherche", u"Cancella ricerca"}},
    {KeineTreffer, {u"Keine Treffer", u"No results", u"Aucun résultat", u"Nessun risultato"}},
    {Vorschlaege, {u"Vorschläge", u"Suggestions", u"Suggestions", u"Suggerimenti"}},
    {WeitereOptionen, {u"Weitere Optionen", u"More options", u"Plus d'options", u"Altre opzioni"}},
    {Entfernen, {u"Entfernen", u"Remove", u"Supprimer", u"Rimuovi"}},
    {Kopieren, {u"Kopieren", u"Copy", u"Copier", u"Copia"}},
    {AllesAuswaehlen, {u"Alles auswählen", u"Select all", u"Tout sélectionner", u"Seleziona tutto"}},
    {Erhoehen, {u"Erhöhen", u"Increase", u"Augmenter", u"Aumenta"}},
    {Verringern, {u"Verringern", u"Decrease", u"Diminuer", u"Diminuisci"}},
    {Untergrenze, {u"Untergrenze", u"Lower bound", u"Limite inférieure", u"Limite inferiore"}},
    {Obergrenze, {u"Obergrenze", u"Upper bound", u"Limite supérieure", u"Limite superiore"}},
    {Bewertung, {u"Bewertung", u"Rating", u"Évaluation", u"Valutazione"}},
    {SterneVon, {u"{0} von {1} Sternen", u"{0} of {1} stars", u"{0} étoiles sur {1}", u"{0} stelle su {1}"}},
    {KeineBewertung, {u"Keine Bewertung", u"No rating", u"Aucune évaluation", u"Nessuna valutazione"}},
    {Farbe, {u"Farbe", u"Color", u"Couleur", u"Colore"}},
    {FarbeWaehlen, {u"Farbe wählen", u"Select color", u"Choisir une couleur", u"Seleziona colore"}},
    {Farbflaeche, {u"Farbfläche", u"Color area", u"Surface de couleur", u"Area colore"}},
    {Farbton, {u"Farbton", u"Hue", u"Teinte", u"Tonalità"}},
    {Saettigung, {u"Sättigung", u"Saturation", u"Saturation", u"Saturazione"}},
    {Helligkeit, {u"Helligkeit", u"Brightness", u"Luminosité", u"Luminosità"}},
    {Deckkraft, {u"Deckkraft", u"Opacity", u"Opacité", u"Opacità"}},
    {Rot, {u"Rot", u"Red", u"Rouge", u"Rosso"}},
    {Gruen, {u"Grün", u"Green", u"Vert", u"Verde"}},
    {Blau, {u"Blau", u"Blue", u"Bleu", u"Blu"}},
    {Hexwert, {u"Hexwert", u"Hex value", u"Valeur hexadécimale", u"Valore esadecimale"}},
    {Farbpalette, {u"Farbpalette", u"Color palette", u"Palette de couleurs", u"Tavolozza dei colori"}},
    {Vorschau, {u"Vorschau", u"Preview", u"Aperçu", u"Anteprima"}},
    {EingabeUnvollstaendig, {u"Die Eingabe ist unvollständig.", u"The input is incomplete.", u"La saisie est incomplète.", u"L'inserimento è incompleto."}},
    {ZeichenNichtErlaubt, {u"Dieses Zeichen ist hier nicht erlaubt.", u"This character is not allowed here.", u"Ce caractère n'est pas autorisé ici.", u"Questo carattere non è consentito qui."}},
    {FarbeUnlesbar, {u"Der Farbwert ist nicht lesbar.", u"The color value cannot be read.", u"La valeur de couleur n'est pas lisible.", u"Il valore del colore non è leggibile."}},
    {Farbkanaele, {u"Kanäle", u"Channels", u"Canaux", u"Canali"}},
    {Suchfeld, {u"Suchfeld", u"search box", u"zone de recherche", u"casella di ricerca"}},
    {Drucken, {u"Drucken", u"Print", u"Imprimer", u"Stampa"}},
    {SeiteVon, {u"Seite {0} von {1}", u"Page {0} of {1}", u"Page {0} sur {1}", u"Pagina {0} di {1}"}},
    {VorherigeSeite, {u"Vorherige Seite", u"Previous page", u"Page précédente", u"Pagina precedente"}},
    {NaechsteSeite, {u"Nächste Seite", u"Next page", u"Page suivante", u"Pagina successiva"}},
    {Vergroessern, {u"Vergrössern", u"Zoom in", u"Agrandir", u"Ingrandisci"}},
    {Verkleinern, {u"Verkleinern", u"Zoom out", u"Réduire", u"Riduci"}},
    {Querformat, {u"Querformat", u"Landscape", u"Paysage", u"Orizzontale"}},
    {Papierformat, {u"Papierformat", u"Paper size", u"Format de papier", u"Formato carta"}},
    {Druckvorschau, {u"Druckvorschau", u"Print preview", u"Aperçu avant impression", u"Anteprima di stampa"}},
    {Pipette, {u"Farbe vom Bildschirm", u"Color from screen", u"Couleur de l'écran", u"Colore dallo schermo"}},
    {Hinweis, {u"Hinweis", u"Note", u"Remarque", u"Nota"}},
    {Erfolg, {u"Erfolg", u"Success", u"Succès", u"Operazione riuscita"}},
    {InhaltSchliessen, {u"{0} schliessen", u"Close {0}", u"Fermer {0}", u"Chiudi {0}"}},
    {InhaltAndocken, {u"{0} andocken", u"Dock {0}", u"Ancrer {0}", u"Ancora {0}"}},
    {InhaltAusblenden, {u"{0} automatisch ausblenden", u"Auto hide {0}", u"Masquer automatiquement {0}", u"Nascondi automaticamente {0}"}},
    {AlleReiter, {u"Alle Reiter", u"All tabs", u"Tous les onglets", u"Tutte le schede"}},
    {Ersetzen, {u"Ersetzen", u"Replace", u"Remplacer", u"Sostituisci"}},
    {AlleErsetzen, {u"Alle ersetzen", u"Replace all", u"Tout remplacer", u"Sostituisci tutto"}},
    {GrossKleinBeachten, {u"Gross-/Kleinschreibung beachten", u"Match case", u"Respecter la casse", u"Maiuscole/minuscole"}},
    {GanzesWort, {u"Nur ganze Wörter", u"Whole words only", u"Mots entiers uniquement", u"Solo parole intere"}},
    {RegulaererAusdruck, {u"Regulären Ausdruck verwenden", u"Use regular expression", u"Utiliser une expression régulière", u"Usa espressione regolare"}},
    {TrefferVon, {u"{0} von {1}", u"{0} of {1}", u"{0} sur {1}", u"{0} di {1}"}},
    {GeheZuZeile, {u"Gehe zu Zeile", u"Go to line", u"Aller à la ligne", u"Vai alla riga"}},
    {ZeileBis, {u"Zeile (1–{0})", u"Line (1–{0})", u"Ligne (1–{0})", u"Riga (1–{0})"}},
    {NaechsterTreffer, {u"Nächster Treffer", u"Next match", u"Résultat suivant", u"Risultato successivo"}},
    {VorigerTreffer, {u"Voriger Treffer", u"Previous match", u"Résultat précédent", u"Risultato precedente"}},
    {Diagramm, {u"Diagramm", u"Diagram", u"Diagramme", u"Diagramma"}},
    {KanteNach, {u"nach {0}", u"to {0}", u"vers {0}", u"verso {0}"}},
    {KanteVon, {u"von {0}", u"from {0}", u"depuis {0}", u"da {0}"}},
    {Zurueck, {u"Zurück", u"Back", u"Retour", u"Indietro"}},
    {FertigStellen, {u"Fertig stellen", u"Finish", u"Terminer", u"Fine"}},
    {SchrittVon, {u"Schritt {0} von {1}", u"Step {0} of {1}", u"Étape {0} sur {1}", u"Passaggio {0} di {1}"}},
    {Schritte, {u"Schritte", u"Steps", u"Étapes", u"Passaggi"}},
    {Verschiedenes, {u"Verschiedenes", u"Miscellaneous", u"Divers", u"Varie"}},
    {NachKategorien, {u"Nach Kategorien", u"By category", u"Par catégorie", u"Per categoria"}},
    {Alphabetisch, {u"Alphabetisch", u"Alphabetical", u"Alphabétique", u"Alfabetico"}},
    {Eigenschaften, {u"Eigenschaften", u"Properties", u"Propriétés", u"Proprietà"}},
    {UngueltigerWert, {u"„{0}“ ist kein gültiger Wert.", u"\"{0}\" is not a valid value.", u"« {0} » n'est pas une valeur valide.", u"«{0}» non è un valore valido."}},
    {Navigation, {u"Navigation", u"Navigation", u"Navigation", u"Navigazione"}},
    {Aktualisieren, {u"Aktualisieren", u"Refresh", u"Actualiser", u"Aggiorna"}},
    {Ziehgriff, {u"Ziehgriff", u"Drag handle", u"Poignée de déplacement", u"Maniglia di trascinamento"}},
    {ReiheN, {u"Reihe {0}", u"Series {0}", u"Série {0}", u"Serie {0}"}},
    {Minimieren, {u"Minimieren", u"Minimize", u"Réduire", u"Riduci a icona"}},
    {Maximieren, {u"Maximieren", u"Maximize", u"Agrandir", u"Ingrandisci"}},
    {Wiederherstellen, {u"Wiederherstellen", u"Restore", u"Restaurer", u"Ripristina"}},
    {Schriftart, {u"Schriftart", u"Font", u"Police", u"Tipo di carattere"}},
    {Schriftschnitt, {u"Schriftschnitt", u"Font style", u"Style de police", u"Stile carattere"}},
    {Schriftgrad, {u"Schriftgrad", u"Font size", u"Taille de police", u"Dimensione carattere"}},
    {Normal, {u"Normal", u"Regular", u"Normal", u"Normale"}},
    {Kursiv, {u"Kursiv", u"Italic", u"Italique", u"Corsivo"}},
    {Fett, {u"Fett", u"Bold", u"Gras", u"Grassetto"}},
    {FettKursiv, {u"Fett kursiv", u"Bold italic", u"Gras italique", u"Grassetto corsivo"}},
    {Unterstrichen, {u"Unterstrichen", u"Underline", u"Souligné", u"Sottolineato"}},
    {Durchgestrichen, {u"Durchgestrichen", u"Strikethrough", u"Barré", u"Barrato"}},
    {Befehlspalette, {u"Befehlspalette", u"Command Palette", u"Palette de commandes", u"Riquadro comandi"}},
    {BefehlEingeben, {u"Befehl eingeben", u"Enter a command", u"Saisir une commande", u"Immetti un comando"}},
    {NurInAuswahl, {u"Nur in der Auswahl", u"In selection only", u"Dans la sélection uniquement", u"Solo nella selezione"}},
    {AktiveWerkzeugfenster, {u"Aktive Werkzeugfenster", u"Active tool windows", u"Fenêtres d'outils actives", u"Finestre degli strumenti attive"}},
    {AktiveDokumente, {u"Aktive Dateien", u"Active files", u"Fichiers actifs", u"File attivi"}},
    {Uebersichtskarte, {u"Übersicht", u"Overview", u"Vue d'ensemble", u"Panoramica"}},
    {Minimap, {u"Übersicht des Texts", u"Minimap", u"Minimap", u"Minimappa"}},
    {Navigator, {u"Navigator", u"Navigator", u"Navigateur", u"Navigatore"}},
    {SucheZuLang, {u"Die Suche dauert zu lange", u"The search takes too long", u"La recherche prend trop de temps", u"La ricerca richiede troppo tempo"}},
};
// clang-format on

static_assert([] {
    for (size_t i = 0; i < std::size(Tafel); i++)
        if (static_cast<size_t>(Tafel[i].Schluessel) != i)
            return false;
    return Tafel[std::size(Tafel) - 1].Schluessel == SucheZuLang;
}());

} // namespace

std::u16string Standardtexte::Text(Standardtext text) {
    const auto stelle = static_cast<size_t>(text);
    return stelle < std::size(Tafel) ? std::u16string(Tafel[stelle].Texte[sprache]) : std::u16string();
}

std::u16string Standardtexte::Sprache() { return std::u16string(Sprachen[sprache]); }

void Standardtexte::SetzeSprache(std::u16string_view code) {
    const auto neue =
        static_cast<size_t>(std::find(Sprachen.begin(), Sprachen.end(), code) - Sprachen.begin());
    if (neue < Sprachen.size() && sprache.exchange(neue) != neue)
        SpracheGeaendert();
}

} // namespace Tervan::UI::Controls
