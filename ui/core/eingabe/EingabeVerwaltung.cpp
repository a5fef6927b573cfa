/*
 * Routes what the host reports about one window to the elements in it. Verarbeite sorts events by
 * kind: keys, text, compositions and the back command go to Tastenziel, where a preview event and
 * then the main one are raised with the same arguments, while pointers and drops go to zeiger_ and
 * ziehen_. Keys come before the text they type, and tasteGenutzt_ carries the outcome of the one
 * over to the other. Takt drives animations, gestures, pointers and registered participants, and
 * its result tells the host whether another frame is needed. Where several handlers run in one
 * step, their errors are collected and thrown at the end, so that one failure doesn't stop the
 * rest.
 */
#include "ui/core/eingabe/EingabeVerwaltung.h"

#include "basis/fehler/Solange.h"
#include "basis/text/Text.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/ISeitenhalter.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Eingabe {

// Enters itself in the root, which is where Von looks for it; the destructor takes the entry out
// again.
EingabeVerwaltung::EingabeVerwaltung(UIElement& wurzel)
    : wurzel_(&wurzel), cursor_(&Cursor::Von(CursorArt::Arrow)) {
    wurzel.PruefeZugriff();
    if (wurzel.VisualParent())
        throw ArgumentException(u"Die Wurzel darf keinen Elternteil haben.", u"wurzel");
    // A reference into the root's data, so the assignment below is the registration. If a check
    // throws before it, an earlier manager stays registered.
    EingabeVerwaltung*& verwaltung = wurzel.MitSeltenem().Verwaltung;
    if (verwaltung)
        throw InvalidOperationException(u"Die Wurzel hat schon eine Eingabeverwaltung.");
    verwaltung = this;
}

EingabeVerwaltung::~EingabeVerwaltung() {
    // The root is held weakly and may be gone before its manager; then there is no entry left to
    // clear.
    if (Ref<UIElement> wurzel = wurzel_.Hole())
        wurzel->MitSeltenem().Verwaltung = nullptr;
}

EingabeVerwaltung* EingabeVerwaltung::Von(const Visual& element) {
    // The way up ends at the topmost element of whatever tree this is. In a detached subtree that
    // is its own top, which gives null unless it has a manager itself.
    auto* wurzel = Als<UIElement>(&element.Oberstes());
    return wurzel && wurzel->seltenes_ ? wurzel->seltenes_->Verwaltung : nullptr;
}

void EingabeVerwaltung::PruefeZugriff() const {
    // The root does the checking. Once it is gone, the check passes without a word.
    if (const UIElement* wurzel = Wurzel())
        wurzel->PruefeZugriff();
}

bool EingabeVerwaltung::IstSichtbar(const Visual& v) const {
    const Visual* wurzel = Wurzel();
    // Visibility is tested before the comparison with the root, so a hidden root hides everything.
    // A visual of another tree never meets this root and ends in false, as does any visual once
    // the root is gone.
    for (const Visual& ort : Aufwaerts(&v)) {
        if (ort.Visibility() != Visibility::Visible)
            return false;
        if (&ort == wurzel)
            return true;
    }
    return false;
}

bool EingabeVerwaltung::Verarbeite(const EingabeEreignis& ereignis) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    if (!Wurzel())
        return false;
    // An element may have been hidden or disabled since the last layout. Without this step the key
    // or text would still go to it.
    if (!ereignis.IstZeiger())
        PruefeFokus(); // not only with the next frame
    switch (ereignis.Art) {
    case EingabeArt::TasteGedrueckt:
    case EingabeArt::TasteLosgelassen:
        return VerarbeiteTaste(ereignis);
    case EingabeArt::Text:
        // A key that has done something types nothing: its character counts as handled without any
        // event. The next key event, a release included, resets the flag.
        return tasteGenutzt_ || VerarbeiteText(ereignis);
    case EingabeArt::KompositionBeginn:
    case EingabeArt::KompositionAenderung:
    case EingabeArt::KompositionEnde:
        return VerarbeiteKomposition(ereignis);
    case EingabeArt::Zurueck:
        return VerarbeiteZurueck();
    case EingabeArt::AblageDarueber:
    case EingabeArt::AblageVerlassen:
    case EingabeArt::AblageAbgelegt:
        return ziehen_.NimmAblage(ereignis);
    default:
        // The pointer kinds end up here. The test also turns away values that are no member of the
        // enumeration.
        return ereignis.IstZeiger() && zeiger_.Verarbeite(ereignis);
    }
}

// Keys ------------------------------------------------------------------------------------------

/// Without a focus the keys go to the window's content.
UIElement& EingabeVerwaltung::Tastenziel() const {
    // The order is: the focused element, the place where a focus is being sought, the page that
    // the content shows, the content, the root. Without a focus or such a place the root must
    // still live, because it is dereferenced below.
    if (UIElement* element = FokusElement() ? FokusElement() : fokus_.Suchort())
        return *element;
    auto* fenster = Als<Fensterwurzel>(Wurzel());
    if (!fenster || !fenster->Inhalt())
        return *Wurzel();
    auto* halter = dynamic_cast<ISeitenhalter*>(fenster->Inhalt());
    UIElement* seite = halter ? halter->Seite() : nullptr;
    return seite ? *seite : *fenster->Inhalt();
}

// Works through one key. Escape first ends a drag; any other press is offered to a waiting chord,
// then to the handlers, then to focus movement, until one of them takes it.
bool EingabeVerwaltung::VerarbeiteTaste(const EingabeEreignis& e) {
    const bool gedrueckt = e.Art == EingabeArt::TasteGedrueckt;
    tasteGenutzt_ = false;
    if (gedrueckt && e.Key == Key::Escape && ziehen_.BrichAb())
        return true;
    // A repeated press comes without a release in between. Erasing first keeps one entry for each
    // held key.
    std::erase(gehalten_, e.Key);
    bool abgeschirmt = false;
    if (!gedrueckt)
        return MeldeTaste(e, abgeschirmt);
    // Noted before any handler runs, so a handler that calls SetzeZurueck gets this key released
    // as well.
    gehalten_.push_back(e.Key);
    bool behandelt = false;
    Solange(fokus_.Zeigt,
            [&] { behandelt = VollendeAkkord(e) || MeldeTaste(e, abgeschirmt) || BewegeFokusMit(e); });
    // A key that was merely shielded is reported as handled to the host, but its text may still be
    // typed.
    tasteGenutzt_ = behandelt && !abgeschirmt;
    return behandelt;
}

bool EingabeVerwaltung::MeldeTaste(const EingabeEreignis& e, bool& abgeschirmt) {
    const bool gedrueckt = e.Art == EingabeArt::TasteGedrueckt;
    // The target is chosen once. A preview handler that moves the focus doesn't send the main
    // event elsewhere.
    UIElement& ziel = Tastenziel();
    KeyEventArgs args(gedrueckt ? UIElement::PreviewKeyDownEvent : UIElement::PreviewKeyUpEvent);
    args.Key = e.Key;
    args.Modifikatoren = e.Modifikatoren;
    args.Wiederholung = e.Wiederholung;
    args.Zeit = e.Zeit;
    ziel.RaiseEvent(args);
    // The same arguments go on to the main event, so Handled set during the preview still stands
    // there and in the result.
    args.Wechsle(gedrueckt ? UIElement::KeyDownEvent : UIElement::KeyUpEvent);
    ziel.RaiseEvent(args);
    abgeschirmt = args.NurAbgeschirmt;
    return args.Handled;
}

bool EingabeVerwaltung::BewegeFokusMit(const EingabeEreignis& e) {
    constexpr auto keine = ModifierKeys::None;
    // Shift only turns the direction round. With Alt or Control, Tab is left to others.
    if (e.Key == Key::Tab && (e.Modifikatoren & (ModifierKeys::Alt | ModifierKeys::Control)) == keine)
        return BewegeFokus(Hat(e.Modifikatoren, ModifierKeys::Shift), true);
    // The comparison needs the four arrow keys to stand side by side in Key. Left and Up go
    // backwards, Right and Down forwards.
    if (e.Modifikatoren == keine && e.Key >= Key::Left && e.Key <= Key::Down)
        return BewegeFokusRichtung(e.Key == Key::Right || e.Key == Key::Down);
    return false;
}

// Commands of two strokes -------------------------------------------------------------------------

template <typename F>
bool EingabeVerwaltung::FrageAkkordziele(F&& frage) {
    // The references also keep the elements alive while they are asked.
    std::vector<Ref<Visual>> weg; // an answer may change the tree
    for (Visual& v : Aufwaerts(&Tastenziel()))
        weg.emplace_back(&v);
    // Goes from the key target outwards and stops at the first true. A question that answers false
    // therefore reaches every chord target on the way.
    return std::ranges::any_of(weg, [&](const auto& v) {
        auto* ziel = dynamic_cast<IAkkordziel*>(v.get());
        return ziel && frage(*ziel);
    });
}

void EingabeVerwaltung::BeginneAkkord(const KeyEventArgs& e) {
    akkord_ = {e.Key, e.Modifikatoren};
    // The comma makes each answer false, so all targets hear of the first stroke. The pointer
    // leads into akkord_ itself.
    FrageAkkordziele([&](IAkkordziel& ziel) { return ziel.AkkordWartet(&*akkord_), false; });
}

bool EingabeVerwaltung::VollendeAkkord(const EingabeEreignis& e) {
    // Modifier keys are no second stroke. After Ctrl+K, the press of Ctrl for Ctrl+S leaves the
    // chord waiting; only the S completes it.
    if (!akkord_ || (e.Key >= Key::LeftShift && e.Key <= Key::RWin))
        return false;
    if (e.Wiederholung && e.Key == akkord_->Key)
        return true; // the first one is still held
    // The chord is taken out before anybody is told, so it can't be completed twice, and a target
    // may begin a new one.
    const KeyGesture erste = *std::exchange(akkord_, std::nullopt), zweite{e.Key, e.Modifikatoren};
    FrageAkkordziele([](IAkkordziel& ziel) { return ziel.AkkordWartet(nullptr), false; });
    // If no target knows the pair, false lets the second stroke go on as an ordinary key in
    // VerarbeiteTaste.
    return FrageAkkordziele([&](IAkkordziel& ziel) { return ziel.Vollende(erste, zweite); });
}

/// The window has lost the keyboard and won't hear of the releases.
void EingabeVerwaltung::BrichTastenAb(Sammler& fehler) {
    // The list is emptied first, so a nested reset doesn't release the same keys again. The target
    // is asked anew for each key, since a handler may have moved the focus. Abgebrochen tells
    // these releases from real ones.
    for (Key taste : std::exchange(gehalten_, {})) {
        UIElement& ziel = Tastenziel();
        KeyEventArgs args(UIElement::PreviewKeyUpEvent);
        args.Key = taste;
        args.Abgebrochen = true;
        SignalArgs::Versuche(fehler, [&] { ziel.RaiseEvent(args); });
        args.Wechsle(UIElement::KeyUpEvent);
        SignalArgs::Versuche(fehler, [&] { ziel.RaiseEvent(args); });
    }
}

// Raised in two stages like a key, with the result taken after both. Nothing is done here when
// nobody handles it.
bool EingabeVerwaltung::VerarbeiteZurueck() {
    UIElement& ziel = Tastenziel();
    RoutedEventArgs args(UIElement::PreviewZurueckEvent);
    ziel.RaiseEvent(args);
    args.Wechsle(UIElement::ZurueckEvent);
    ziel.RaiseEvent(args);
    return args.Handled;
}

// Text ------------------------------------------------------------------------------------------

bool EingabeVerwaltung::VerarbeiteText(const EingabeEreignis& e) {
    // Looked up for each character: if a handler moves the focus within a composed text, the rest
    // follows it.
    UIElement& ziel = Tastenziel();
    TextInputEventArgs args(UIElement::PreviewTextInputEvent);
    args.Zeichen = e.Zeichen;
    args.Modifikatoren = e.Modifikatoren;
    args.Zeit = e.Zeit;
    ziel.RaiseEvent(args);
    args.Wechsle(UIElement::TextInputEvent);
    ziel.RaiseEvent(args);
    return args.Handled;
}

bool EingabeVerwaltung::VerarbeiteKomposition(const EingabeEreignis& e) {
    UIElement& ziel = Tastenziel();
    TextCompositionEventArgs args(UIElement::PreviewTextCompositionEvent);
    // Needs the three kinds to stand together in the order of Kompositionsphase: a beginning gives
    // 0, a change 1, the end 2.
    args.Phase = Kompositionsphase(int(e.Art) - int(EingabeArt::KompositionBeginn));
    args.KompositionsText = e.KompositionsText;
    args.KompositionsCursor = e.KompositionsCursor;
    args.Zeit = e.Zeit;
    ziel.RaiseEvent(args);
    args.Wechsle(UIElement::TextCompositionEvent);
    ziel.RaiseEvent(args);
    // Only the end carries the final text. Typing the intermediate states too would enter it
    // several times.
    if (args.Handled || e.Art != EingabeArt::KompositionEnde)
        return args.Handled;

    // Who knows nothing of compositions gets the text as if it were typed.
    bool behandelt = false;
    // Goes by whole characters, so a surrogate pair is typed once. Each one is sent, even after an
    // earlier one was handled.
    for (char32_t zeichen : Skalare(e.KompositionsText))
        behandelt |= VerarbeiteText(EingabeEreignis::Text(zeichen, ModifierKeys::None, e.Zeit));
    return behandelt;
}

void EingabeVerwaltung::MeldeTexteingabe(UIElement& quelle, TexteingabeZustand zustand) {
    PruefeZugriff();
    // An editor that has lost the focus can't overwrite the state of the one that has it now.
    if (&quelle != FokusElement())
        return;
    // Kept in the editor's own coordinates before the state gets those of the window, so that
    // NachLayout can convert it afresh.
    caret_ = zustand.Caret;
    zustand.Aktiv = true;
    // Values outside the enumerations become defaults before the host sees them.
    if (!IstMitglied(zustand.Tastatur))
        zustand.Tastatur = Tastaturart::Text;
    if (!IstMitglied(zustand.Aktion))
        zustand.Aktion = Eingabeaktion::Standard;
    zustand.Caret = CaretImFenster(quelle);
    SetzeTexteingabe(zustand);
}

Rect EingabeVerwaltung::CaretImFenster(const UIElement& editor) const {
    const Matrix zuWurzel = editor.LokalZuWurzel();
    // Two opposite corners are converted. A mirrored editor may swap them, so the smaller
    // coordinates give the place and the absolute differences the size: corners at X 50 and 49
    // give X 49 and width 1.
    const Point a = zuWurzel.Transform({caret_.X, caret_.Y}),
                b = zuWurzel.Transform({caret_.Right(), caret_.Bottom()});
    // A transformation without a finite result gives an empty rectangle instead of passing NaN or
    // infinity to the host.
    if (!a.IstEndlich() || !b.IstEndlich())
        return {};
    return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(b.X - a.X), std::abs(b.Y - a.Y)};
}

void EingabeVerwaltung::BeendeTexteingabe(UIElement& quelle) {
    PruefeZugriff();
    // A late call from an editor that has already lost the focus must not end the input of its
    // successor.
    if (&quelle == FokusElement())
        SetzeTexteingabe({});
}

void EingabeVerwaltung::LasseFokus() {
    // While the flag is set, SetzeTexteingabe reports through TexteingabeVerschoben, so the return
    // of the focus doesn't look like a new text field.
    Solange(laesstFokus_, [&] { fokus_.FolgeDochNicht(); });
}

/// What lies around the editor may have moved it, and tells him nothing.
void EingabeVerwaltung::NachLayout() {
    // The focus is settled first, because it decides whose caret is converted below.
    fokus_.NachLayout();
    const UIElement* editor = FokusElement();
    if (!editor || !texteingabe_.Aktiv)
        return;
    TexteingabeZustand zustand = texteingabe_;
    zustand.Caret = CaretImFenster(*editor);
    SetzeTexteingabe(zustand, true);
}

void EingabeVerwaltung::SetzeTexteingabe(const TexteingabeZustand& zustand, bool verschoben) {
    // The host hears of a state only when it differs from the last one; a layout that moves
    // nothing stays silent.
    if (zustand == texteingabe_)
        return;
    // Stored before the signal, so a listener that asks Texteingabe sees the new state.
    texteingabe_ = zustand;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] {
        (verschoben || laesstFokus_ ? TexteingabeVerschoben : TexteingabeGeaendert)(zustand);
    });
    fehler.Wirf();
}

// Pointers ----------------------------------------------------------------------------------------

void EingabeVerwaltung::SetzeZurueck() {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    Sammler fehler;
    // Keys, drag and pointers are reset in turn, each even if handlers of an earlier step threw.
    // The errors come out together at the end.
    BrichTastenAb(fehler);
    SignalArgs::Versuche(fehler, [&] { ziehen_.SetzeZurueck(); });
    zeiger_.SetzeZurueck(fehler);
    SignalArgs::Wirf(fehler);
}

void EingabeVerwaltung::TeilbaumVerliertEingabe(Visual& teilbaum, Visual* frueherUnter) {
    SignalArgs::Bereich bereich;
    Sammler fehler;
    // Where the pointers are taken to be from now on: the former parent of a removed subtree,
    // otherwise the present one.
    Visual* neuerOrt = frueherUnter ? frueherUnter : teilbaum.VisualParent();
    // First: what the loss of pointer and focus changes is there at once, and stays.
    if (frueherUnter) {
        // A removed subtree ends its animations before focus and pointers go, so changes that
        // their loss sets off take effect without a frame.
        animator_.Verlasse(teilbaum, fehler);
        fokus_.VerlasseEntferntes(teilbaum, *frueherUnter, fehler);
    } else if (teilbaum.Enthaelt(FokusElement())) {
        // What is merely hidden or disabled stays in the tree, so the focus needs checking only if
        // it lies inside.
        fokus_.Gleiche(fehler);
    }
    zeiger_.Verlasse(teilbaum, neuerOrt, fehler);
    SignalArgs::Wirf(fehler);
}

void EingabeVerwaltung::AktualisiereCursor() {
    PruefeZugriff();
    // The innermost element with a cursor counts, unless one further out forces its own on it.
    Cursor* gefunden = nullptr;
    Cursor* erzwungen = nullptr;
    // Runs from the inside outwards. The last forced cursor overwrites earlier ones, so the
    // outermost wins; of the others, the first one found stays. With Hand inside a forced Wait the
    // result is Wait.
    for (auto& element : Aufwaerts<UIElement>(zeiger_.Cursorelement())) {
        Cursor* eigener = element.Cursor();
        if (element.ForceCursor() && eigener)
            erzwungen = eigener;
        else if (!gefunden)
            gefunden = eigener ? eigener : element.StandardCursor();
    }
    // A cursor set by a drag comes before everything the elements want.
    Cursor* neuer = ziehen_.Zeiger() ? ziehen_.Zeiger()
                    : erzwungen      ? erzwungen
                    : gefunden       ? gefunden
                                     : &Cursor::Von(CursorArt::Arrow);
    if (neuer == cursor_.get())
        return;
    cursor_ = neuer;
    SignalArgs::Bereich bereich;
    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] { CursorGeaendert(*neuer); });
    fehler.Wirf();
}

// Movement ------------------------------------------------------------------------------------------

void EingabeVerwaltung::MeldeAnimation(ITaktTeilnehmer& teilnehmer) {
    PruefeZugriff();
    // One registration is enough. An entry whose object has died doesn't count, even if a new
    // participant has the same address.
    for (Teilnehmer& t : teilnehmer_)
        if (t.Ziel == &teilnehmer && t.Halt.Hole()) {
            // Zero means that it is due already. Only one that was resting needs a new frame to be
            // requested.
            if (std::exchange(t.RuhtBis, 0))
                TaktAngefordert();
            return;
        }
    teilnehmer_.emplace_back(teilnehmer);
    TaktAngefordert();
}

void EingabeVerwaltung::MeldeSystemansicht(ISystemansichtHalter& halter) {
    for (const Ansicht& a : ansichten_)
        if (a.Ziel == &halter && a.Halt.Hole())
            return;
    ansichten_.emplace_back(halter);
}

void EingabeVerwaltung::FuehreSystemansichtenNach() {
    // Works on a copy, since a holder may register others while it is called.
    for (const Ansicht& ansicht : std::vector(ansichten_)) {
        // Keeps the holder alive during the call. Those that are gone or answer false lose their
        // entry.
        const Ref<Objekt> halt = ansicht.Halt.Hole();
        if (!halt || !ansicht.Ziel->Nachfuehren(*this))
            std::erase_if(ansichten_, [&](const Ansicht& a) { return a.Ziel == ansicht.Ziel; });
    }
}

void EingabeVerwaltung::TrenneSystemansichten() {
    // Emptied before the calls, so a second call finds nobody and nobody is detached twice.
    for (const Ansicht& ansicht : std::exchange(ansichten_, {}))
        if (const Ref<Objekt> halt = ansicht.Halt.Hole())
            ansicht.Ziel->Trenne();
}

bool EingabeVerwaltung::EntferneTaktTeilnehmer(ITaktTeilnehmer& teilnehmer) {
    PruefeZugriff();
    for (size_t i = teilnehmer_.size(); i-- > 0;)
        if (teilnehmer_[i].Ziel == &teilnehmer) {
            teilnehmer_.erase(teilnehmer_.begin() + i);
            return true;
        }
    return false;
}

// Holds for one rest only: Takt sets the time back to zero before it calls the participant, who
// must ask again each time.
void EingabeVerwaltung::LasseRuhen(ITaktTeilnehmer& teilnehmer, int64_t bis) {
    for (Teilnehmer& t : teilnehmer_)
        if (t.Ziel == &teilnehmer)
            t.RuhtBis = bis;
}

std::optional<int64_t> EingabeVerwaltung::NaechsterTakt() const {
    // A participant that isn't resting has time 0 and so comes first. Empty when nobody is
    // registered.
    const auto naechster = std::ranges::min_element(teilnehmer_, {}, &Teilnehmer::RuhtBis);
    return naechster == teilnehmer_.end() ? std::nullopt : std::optional(naechster->RuhtBis);
}

bool EingabeVerwaltung::Takt(int64_t zeit) {
    PruefeZugriff();
    SignalArgs::Bereich bereich;
    Sammler fehler;
    bool bewegt = false;
    fehler.Versuche([&] { bewegt = animator_.Takt(zeit); });
    SignalArgs::Versuche(fehler, [&] { bewegt |= gesten_.Takt(zeit); });
    SignalArgs::Versuche(fehler, [&] { bewegt |= zeiger_.Takt(zeit); });
    // Going backwards, the removal of the current entry doesn't shift those still to come.
    for (size_t i = teilnehmer_.size(); i-- > 0;) {
        // If the last of five removes three others, indexes 3 and 2 no longer exist and are passed
        // over.
        if (i >= teilnehmer_.size()) // participants may remove others
            continue;
        // Reset before the call, since the participant may set a new time during it through
        // LasseRuhen.
        teilnehmer_[i].RuhtBis = 0;
        const Ref<Objekt> halt = teilnehmer_[i].Halt.Hole();
        // Target and owner are taken out of the entry, because the call may change the vector and
        // move its entries.
        ITaktTeilnehmer& teilnehmer = *teilnehmer_[i].Ziel;
        bool bleibt = false;
        if (halt)
            SignalArgs::Versuche(fehler, [&] { bleibt = teilnehmer.Takt(zeit); });
        // Also reached when the object is gone or its call threw: bleibt is then still false, and
        // it gets no further frames.
        if (!bleibt)
            EntferneTaktTeilnehmer(teilnehmer);
    }
    SignalArgs::Wirf(fehler);
    // A participant that isn't resting counts as due. One resting until 100 needs no frame at 32,
    // but does at 100.
    return bewegt || NaechsterTakt().value_or(INT64_MAX) <= zeit;
}

} // namespace Tervan::UI::Eingabe
