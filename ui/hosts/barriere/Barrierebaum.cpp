/*
 * Publishes snapshots of a window's nodes that other threads may read, and brings their demands
 * back to the window's thread. Geaendert and NimmMeldung collect what has happened and ask for an
 * update through FordereAn; Aktualisiere then reads the changes, exchanges stand_ and passes the
 * events on. FuehreAus checks a demand against the snapshot and posts it to the dispatcher, where
 * FuehreHier carries it out on the live peer. schloss_ guards stand_ and dispatcher_, which are
 * shared between threads. Aktiviere has to come first, and Deaktiviere undoes it.
 */
#include "ui/hosts/barriere/Barrierebaum.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI::Hosts {

using namespace Automation;
using Peers::AutomationPeer;
using Provider::ITextAttributeProvider;
using Provider::ITextProvider;
using namespace std::chrono_literals;

namespace {

constexpr size_t MaxMeldungen = 16;
constexpr int MeldungenJeStand = 4;
constexpr int MaxWartende = 64;
/// Peers may answer by things that no element of theirs shows. So some time after a change all are read.
constexpr TimeSpan Ruhezeit = 500ms;

} // namespace

// Life --------------------------------------------------------------------------------------

Barrierebaum::~Barrierebaum() {
    // Only while active, so that each Zaehle(1) is matched by one Zaehle(-1).
    if (aufnahme_)
        MeldeAb();
}

void Barrierebaum::Aktiviere() {
    wurzel_->PruefeZugriff();
    if (aufnahme_)
        return;
    aufnahme_ = std::make_shared<Barriereaufnahme>(*wurzel_);
    wurzel_->Beobachter = this;
    AutomationBeobachtung::Zaehle(1);
    {
        std::lock_guard wache(schloss_);
        dispatcher_ = Dispatcher::Aktuell();
    }
    // A new Barriereaufnahme has everything open, so this reads the whole window and gives the
    // first snapshot, for which no changes are told.
    Aktualisiere();
}

void Barrierebaum::Deaktiviere() {
    wurzel_->PruefeZugriff();
    if (!aufnahme_)
        return;
    MeldeAb();
    meldungen_.clear();
    angefordert_ = kuerzungGemeldet_ = false;
    Standzeiger stand;
    Ref<Dispatcher> dispatcher;
    std::lock_guard wache(schloss_); // what is let go dies after it
    std::swap(stand, stand_);
    std::swap(dispatcher, dispatcher_);
}

void Barrierebaum::MeldeAb() {
    // Another observer may have taken the place meanwhile and must keep it.
    if (wurzel_->Beobachter == this)
        wurzel_->Beobachter = nullptr;
    AutomationBeobachtung::Zaehle(-1);
    aufnahme_ = nullptr;
    if (ruhe_)
        ruhe_->Stop();
    ruhe_ = nullptr;
}

std::shared_ptr<const BarriereStand> Barrierebaum::Stand() const {
    // The lock covers only the copying of the pointer. The snapshot is const and lives on for its
    // holder, even after Deaktiviere.
    std::lock_guard wache(schloss_);
    return stand_;
}

// What changes ------------------------------------------------------------------------------

void Barrierebaum::Geaendert(const Visual& v, Anlass anlass) {
    // Relies on aufnahme_ being set: Aktiviere makes it before it enters this object as
    // Beobachter.
    aufnahme_->Merke(v, anlass);
    FordereAn();
}

void Barrierebaum::NimmMeldung(UIElement& element, std::u16string_view text,
                               AutomationLiveSetting dringlichkeit) {
    // Shortened before the comparison, so texts that differ only beyond MaxName count as the same.
    // A repeated one keeps the urgency of the first.
    const std::u16string kurz = Peerleser::Begrenze(std::u16string(text), Peerleser::MaxName);
    const bool bekannt = std::ranges::any_of(
        meldungen_, [&](const Meldung& m) { return m.Element == &element && m.Text == kurz; });
    if (!bekannt) {
        if (meldungen_.size() >= MaxMeldungen)
            meldungen_.pop_front();
        meldungen_.push_back({&element, kurz, dringlichkeit});
    }
    FordereAn();
}

void Barrierebaum::FordereAn() {
    if (!std::exchange(angefordert_, true))
        AktualisierungAngefordert();
}

bool Barrierebaum::Aktualisiere() {
    wurzel_->PruefeZugriff();
    // Before the reading, so that a change that arises during it can ask for another update.
    angefordert_ = false;
    if (!aufnahme_ || (!aufnahme_->HatOffenes() && meldungen_.empty()))
        return false;
    SignalArgs::Bereich bereich;
    const Standzeiger alt = Stand();
    std::vector<BarriereEreignis> ereignisse;
    const Standzeiger neu = aufnahme_->HatOffenes() ? Erneuere(alt, ereignisse) : alt;
    if (!neu)
        return false;
    NimmMeldungen(*neu, ereignisse);
    if (!ereignisse.empty())
        Anwendung::Versuche([&] { Ereignisse(*neu, ereignisse); });
    PruefeKuerzung(neu->Gekuerzt);
    return neu != alt;
}

/// The next snapshot, or the old one when nothing is different; null when somebody has ended the tree
/// meanwhile.
auto Barrierebaum::Erneuere(const Standzeiger& alt, std::vector<BarriereEreignis>& ereignisse)
    -> Standzeiger {
    // Holds the recording while it reads: a peer may run code that calls Deaktiviere, which lets
    // go of aufnahme_. A different pointer afterwards means that this activation has ended, even
    // if a new one has begun.
    const auto aufnahme = aufnahme_;
    const bool alles = aufnahme->Lies();
    if (aufnahme != aufnahme_)
        return nullptr;
    PlaneLesen(!alles);
    const std::vector<int32_t> geaenderte = aufnahme->NimmGeaenderte();
    if (alt && geaenderte.empty() && alt->Fokus == aufnahme->Fokus() &&
        alt->Gekuerzt == aufnahme->IstGekuerzt())
        return alt;

    std::vector<Knotentafel::Eintrag> eintraege;
    eintraege.reserve(geaenderte.size());
    for (int32_t id : geaenderte) {
        auto* eintrag = aufnahme->Finde(id);
        eintraege.push_back({id, eintrag ? eintrag->Knoten : nullptr});
    }
    const BarriereStand leer;
    const BarriereStand& vorher = alt ? *alt : leer;
    const auto neu = std::make_shared<const BarriereStand>(
        BarriereStand{vorher.Tafel.Mit(eintraege), aufnahme->Wurzel(), aufnahme->Fokus(), vorher.Folge + 1,
                      aufnahme->IstGekuerzt()});
    if (alt)
        ereignisse = neu->EreignisseSeit(*alt, geaenderte);
    // Locked only for the exchange. The caller still holds the old snapshot, so its nodes are not
    // destroyed under the lock.
    std::lock_guard wache(schloss_);
    stand_ = neu;
    return neu;
}

void Barrierebaum::NimmMeldungen(const BarriereStand& stand, std::vector<BarriereEreignis>& ereignisse) {
    for (int i = 0; i < MeldungenJeStand && !meldungen_.empty(); i++) {
        Meldung& m = meldungen_.front();
        // If the element is gone, KnotenAb gets null and answers 0, and the message is told at the
        // root.
        const int32_t knoten = aufnahme_->KnotenAb(m.Element.Hole().get());
        ereignisse.push_back({BarriereEreignisArt::Meldung, knoten ? knoten : stand.Wurzel,
                              BarriereEigenschaft::Keine, std::move(m.Text), m.Dringlichkeit});
        meldungen_.pop_front();
    }
    // Ten waiting messages go out as 4, 4 and 2, in three updates.
    if (!meldungen_.empty())
        FordereAn();
}

void Barrierebaum::PruefeKuerzung(bool gekuerzt) {
    // Reports the step from whole to shortened, not each shortened snapshot; after a whole one it
    // can report anew.
    if (!std::exchange(kuerzungGemeldet_, gekuerzt) && gekuerzt)
        Anwendung::MeldeGrenze(Verbinde(u"Der Barrierebaum wurde gekürzt (mehr als ",
                                        Barriereaufnahme::MaxKnoten, u" Knoten oder ",
                                        Barriereaufnahme::MaxEbenen, u" Ebenen)."));
}

void Barrierebaum::PlaneLesen(bool noetig) {
    if (!noetig) {
        if (ruhe_)
            ruhe_->Stop();
        return;
    }
    if (!ruhe_ && Dispatcher::Aktuell()) {
        ruhe_ = Neu<DispatcherTimer>(DispatcherPrioritaet::Hintergrund);
        ruhe_->SetInterval(Ruhezeit);
        ruhe_->Tick += {this, &Barrierebaum::LiesNachRuhe};
    }
    if (ruhe_)
        ruhe_->Start();
}

void Barrierebaum::LiesNachRuhe(DispatcherTimer& uhr) {
    // One tick is enough: the full reading it asks for ends in PlaneLesen(false), which does not
    // start the timer again.
    uhr.Stop();
    if (aufnahme_) {
        aufnahme_->MerkeAlles();
        FordereAn();
    }
}

// What is demanded --------------------------------------------------------------------------

bool Barrierebaum::FuehreAus(int32_t id, BarriereAuftrag auftrag) {
    Ref<Dispatcher> dispatcher;
    Standzeiger stand;
    {
        std::lock_guard wache(schloss_);
        dispatcher = dispatcher_;
        stand = stand_;
    }
    auto* knoten = stand ? stand->Knoten(id) : nullptr;
    if (!knoten || !auftrag.Passt(knoten->Muster))
        return false;
    if (FadenId() == faden_)
        return FuehreHier(id, auftrag);
    if (!dispatcher)
        return false;
    // With 64 waiting, the next one makes it 65, is turned away and takes its count back.
    if (++wartende_ > MaxWartende) {
        wartende_--;
        if (!ueberlaufGemeldet_.exchange(true))
            Anwendung::MeldeAusnahme(std::make_exception_ptr(InvalidOperationException(Verbinde(
                u"Mehr als ", MaxWartende, u" Aktionen warten auf das Fenster: weitere werden verworfen."))));
        return false;
    }
    const bool moeglich = !auftrag.IstZuLang(); // if not, the window says so
    try {
        dispatcher->Post(DispatcherPrioritaet::Eingabe,
                         [schwach = Schwach<Barrierebaum>(this), id, auftrag = std::move(auftrag)] {
                             // Only a weak reference waits in the queue, so the tree may die
                             // before its turn. The count goes down before the work, whatever
                             // comes of that.
                             if (const auto baum = schwach.Hole()) {
                                 baum->wartende_--;
                                 baum->FuehreHier(id, auftrag);
                             }
                         });
    } catch (const InvalidOperationException&) { // the window's thread takes no more work
        wartende_--;
        return false;
    }
    // True means only that the demand was accepted; whether it succeeds shows later, on the
    // window's thread.
    return moeglich;
}

bool Barrierebaum::FuehreHier(int32_t id, const BarriereAuftrag& auftrag) {
    // Looks at the current nodes, not the snapshot, because the node may have gone while the
    // demand was waiting.
    auto* eintrag = aufnahme_ ? aufnahme_->Finde(id) : nullptr;
    if (!eintrag || eintrag->Peer->IstVerwaist())
        return false;
    SignalArgs::Bereich bereich;
    // Held for the whole call: the action may remove the element or end the tree, and then eintrag
    // points nowhere.
    const Ref<AutomationPeer> peer = eintrag->Peer;
    const Ref<UIElement> element = &peer->Owner();
    // Tells the user why the action failed: the text is queued like a message of the element and
    // goes out with a later update.
    auto sage = [&](const Ausnahme& fehler) {
        NimmMeldung(*element, fehler.Nachricht(), AutomationLiveSetting::Assertive);
        return false;
    };
    try {
        return auftrag.Fuehre(*peer);
    } catch (const InvalidOperationException& fehler) {
        return sage(fehler);
    } catch (const ArgumentException& fehler) {
        return sage(fehler);
    } catch (const FormatException& fehler) {
        return sage(fehler);
    } catch (...) {
        // Exceptions of other kinds go to the application; where it does not take them, they
        // travel on to the caller.
        if (!Anwendung::MeldeAusnahme(std::current_exception()))
            throw;
        return false;
    }
}

// Texts -------------------------------------------------------------------------------------

/// What the text of a node answers; nothing when it has none, when it fails, or on another thread.
template <typename T, typename F>
auto Barrierebaum::FrageText(int32_t id, F frage) -> std::optional<std::invoke_result_t<F, const T&>> {
    using Antwort = std::optional<std::invoke_result_t<F, const T&>>;
    if (FadenId() != faden_)
        return std::nullopt;
    auto* eintrag = aufnahme_ ? aufnahme_->Finde(id) : nullptr;
    if (!eintrag || eintrag->Peer->IstVerwaist())
        return std::nullopt;
    const Ref<AutomationPeer> peer = eintrag->Peer;
    return Anwendung::Versuche(
        [&]() -> Antwort {
            auto* text = Als<T>(peer->GetPattern(PatternInterface::Text));
            return text ? Antwort(frage(*text)) : std::nullopt;
        },
        std::nullopt);
}

Media::Rect Barrierebaum::ZeichenRechteck(int32_t id, int32_t index) {
    const auto eigenes = FrageText<ITextProvider>(id, [&](const ITextProvider& text) {
        const UIElement& element = aufnahme_->Finde(id)->Peer->Owner();
        return Peerleser::ImFenster(text.GetCharacterBounds(index), element.LokalZuWurzel());
    });
    if (eigenes)
        return *eigenes;
    // Without an answer from the text, the rectangle of the whole node has to do. It comes from
    // the snapshot, so other threads get it, too; an unknown id gives a default Rect.
    const Standzeiger stand = Stand();
    auto* knoten = stand ? stand->Knoten(id) : nullptr;
    return knoten ? knoten->Rechteck : Media::Rect();
}

auto Barrierebaum::TextAttribute(int32_t id, int32_t index) -> std::optional<Textlauf> {
    return FrageText<ITextAttributeProvider>(id, [&](const ITextAttributeProvider& text) {
        Textlauf lauf{{index, index}, {}};
        lauf.Attribute = text.GetAttributes(index, lauf.Spanne);
        return lauf;
    });
}

// A text that offers only ITextProvider has no lines to tell here, although ZeichenRechteck can
// ask it.
std::optional<Textspanne> Barrierebaum::TextZeile(int32_t id, int32_t index) {
    return FrageText<ITextAttributeProvider>(id, [&](const auto& text) { return text.GetLine(index); });
}

std::optional<Textspanne> Barrierebaum::TextAbsatz(int32_t id, int32_t index) {
    return FrageText<ITextAttributeProvider>(id, [&](const auto& text) { return text.GetParagraph(index); });
}

} // namespace Tervan::UI::Hosts
