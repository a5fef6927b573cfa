/*
 * Shows a text in which ranges are clickable, and keeps the ranges, their hyperlinks and the text
 * block in step. A change of text or ranges goes through BaueNeu, which only marks the label; the
 * next MeasureOverride lets Baue fill the block anew. A change of colour or state goes through
 * GestalteLinks, which updates the present hyperlinks at once. verweise_ pairs each shown link
 * with its hyperlink, so that a rebuild can use it again and the focus survives.
 */
#include "ui/controls/inhalt/LinkLabel.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/SignalArgs.h"
#include "ui/text/TextBlock.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

// Links ---------------------------------------------------------------------------------------------

namespace {

constexpr size_t MaxLinks = 1000;
// Covers values that reach the property without the setters below, which reject negative ones with
// a message of their own.
bool IstNichtNegativ(int32_t wert) { return wert >= 0; }

} // namespace

TERVAN_DEFINIERE(LinkLabelLink, NameProperty);
TERVAN_DEFINIERE(LinkLabelLink, StartProperty, .Changed = &LinkLabelLink::Geaendert,
                 .Validate = IstNichtNegativ);
TERVAN_DEFINIERE(LinkLabelLink, LengthProperty, .Changed = &LinkLabelLink::Geaendert,
                 .Validate = IstNichtNegativ);
TERVAN_DEFINIERE(LinkLabelLink, EnabledProperty, .DefaultValue = true,
                 .Changed = &LinkLabelLink::AussehenGeaendert);
TERVAN_DEFINIERE(LinkLabelLink, VisitedProperty, .Changed = &LinkLabelLink::AussehenGeaendert);
TERVAN_DEFINIERE(LinkLabelLink, LinkDataProperty);

void LinkLabelLink::SetStart(int32_t start) {
    if (start < 0)
        throw ArgumentOutOfRangeException(u"value", u"Der Anfang eines Links darf nicht negativ sein.",
                                          WertText(start));
    SetValue(StartProperty, start);
}

void LinkLabelLink::SetLength(int32_t laenge) {
    if (laenge < 0)
        throw ArgumentOutOfRangeException(u"value", u"Die Länge eines Links darf nicht negativ sein.",
                                          WertText(laenge));
    SetValue(LengthProperty, laenge);
}

void LinkLabelLink::Geaendert() {
    // A link without an owner has nothing to refresh, so it can be set up freely before it is
    // added.
    if (const Ref<LinkLabel> besitzer = Owner())
        besitzer->BaueNeu();
}

void LinkLabelLink::AussehenGeaendert() {
    // Enabled and Visited do not alter the text, so no rebuild or measuring is asked for.
    if (const Ref<LinkLabel> besitzer = Owner())
        besitzer->GestalteLinks();
}

// All checks come before the first change, so a refused link leaves the collection and the label
// as they were.
void LinkLabelLinkCollection::Insert(size_t index, const Ref<LinkLabelLink>& link) {
    besitzer_.PruefeZugriff();
    if (!link)
        throw ArgumentNullException(u"item");
    if (index > Count())
        throw ArgumentOutOfRangeException(u"index");
    if (link->Owner())
        throw ArgumentException(
            u"Der Link gehört schon zu einem LinkLabel; ein Link kann nur in einer Sammlung stehen.",
            u"link");
    if (Count() >= MaxLinks)
        throw InvalidOperationException(Verbinde(u"Ein LinkLabel hat höchstens ", MaxLinks, u" Links."));
    // In 64 bits, as the sum of start and length can exceed int32_t: 2147483647 + 1 would
    // overflow.
    const int64_t a = link->Start(), n = link->Length();
    for (const auto& anderer : links_) {
        const int64_t b = anderer->Start(), m = anderer->Length();
        // The ranges are half open, so neighbours may touch: (14, 3) after (6, 8) gives 14 < 14,
        // which is false. An empty range collides with nothing.
        if (n && m && a < b + m && b < a + n)
            throw InvalidOperationException(
                Formatiere(u"Der Bereich ({0}, {1}) überlappt einen anderen Link ({2}, {3}).", a, n, b, m));
    }
    links_.insert(links_.begin() + ptrdiff_t(index), link);
    link->besitzer_ = &besitzer_;
    besitzer_.BaueNeu();
}

void LinkLabelLinkCollection::RemoveAt(size_t index) {
    if (index >= Count())
        throw ArgumentOutOfRangeException(u"index");
    besitzer_.PruefeZugriff();
    // Done before the erase, which may drop the last reference to the link. With no owner the link
    // can be inserted again, here or in another label.
    links_[index]->besitzer_ = {};
    links_.erase(links_.begin() + ptrdiff_t(index));
    besitzer_.BaueNeu();
}

void LinkLabelLinkCollection::Clear() {
    // Going from the end moves no other links. Each removal merely marks the label, so the text is
    // still rebuilt just once.
    while (Count())
        RemoveAt(Count() - 1);
}

std::u16string LinkArea::ToString() const {
    return Verbinde(u"LinkArea { Start = ", Start, u", Length = ", Length, u", IsEmpty = ", IsEmpty(), u" }");
}

// The label -----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(LinkLabel, TextProperty, .Changed = &LinkLabel::BaueNeu);
TERVAN_DEFINIERE(LinkLabel, LinkBehaviorProperty, .Changed = &LinkLabel::GestalteLinks,
                 .Validate = IstMitglied<Controls::LinkBehavior>);
TERVAN_DEFINIERE(LinkLabel, LinkColorProperty, .Changed = &LinkLabel::GestalteLinks);
TERVAN_DEFINIERE(LinkLabel, ActiveLinkColorProperty, .Changed = &LinkLabel::GestalteLinks);
TERVAN_DEFINIERE(LinkLabel, VisitedLinkColorProperty, .Changed = &LinkLabel::GestalteLinks);
TERVAN_DEFINIERE(LinkLabel, DisabledLinkColorProperty, .Changed = &LinkLabel::GestalteLinks);

void LinkLabel::RichteKlasseEin() { FocusableProperty.OverrideMetadata(Klasse(), false); } // the links are

ControlTemplate* LinkLabel::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<LinkLabel>([](LinkLabel&, VorlagenKontext& kontext) {
        auto text = kontext.Teil(u"PART_Text", Neu<TextBlock>());
        text->SetTextWrapping(TextWrapping::Wrap);
        return text;
    });
    return vorlage.get();
}

Controls::LinkArea LinkLabel::LinkArea() const {
    // Without links this is (0, 0), which SetLinkArea in turn takes as no link at all.
    return Links.Count() ? Controls::LinkArea{Links[0].Start(), Links[0].Length()} : Controls::LinkArea();
}

void LinkLabel::SetLinkVisited(bool besucht) {
    if (Links.Count())
        Links[0].SetVisited(besucht);
}

void LinkLabel::SetLinkArea(Controls::LinkArea bereich) {
    // Both checks precede Clear, so a bad range does not cost the label its present links.
    if (bereich.Start < 0)
        throw ArgumentOutOfRangeException(u"value", u"Der Anfang des Bereichs darf nicht negativ sein.",
                                          WertText(bereich.Start));
    if (bereich.Length < 0)
        throw ArgumentOutOfRangeException(u"value", u"Die Länge des Bereichs darf nicht negativ sein.",
                                          WertText(bereich.Length));
    Links.Clear();
    // Empty means that both numbers are 0. An area such as (5, 0) still adds a link, though Baue
    // shows nothing for it.
    if (bereich.IsEmpty())
        return;
    auto link = Neu<LinkLabelLink>();
    link->SetStart(bereich.Start);
    link->SetLength(bereich.Length);
    Links.Add(link);
}

void LinkLabel::BaueNeu() {
    // Several changes in a row share one rebuild, at the next measuring.
    veraltet_ = true;
    InvalidateMeasure();
}

void LinkLabel::OnApplyTemplate() {
    verweise_.clear(); // they stand in the last one
    // The new template brings a new text block, which would stay empty without this.
    veraltet_ = true;
}

Size LinkLabel::MeasureOverride(Size verfuegbar) {
    // Comes first because a new template replaces the block and sets veraltet_ again.
    ApplyTemplate();
    // The flag is reset only if there is a block to fill; with a template that lacks the part it
    // stays set. Baue runs before the base class measures, so the size belongs to the new text.
    if (auto* block = GetTemplateChild<TextBlock>(u"PART_Text"); block && std::exchange(veraltet_, false))
        Baue(*block);
    return Control::MeasureOverride(verfuegbar);
}

Ref<Hyperlink> LinkLabel::Verweis(LinkLabelLink& link) {
    auto verweis = Neu<Hyperlink>();
    // An empty run as a place for the text: Baue writes into Inlines[0] and counts on finding a
    // Run there.
    verweis->Inlines.Add(Neu<Run>());
    verweis->Click +=
        [label = Schwach<LinkLabel>(this), link = Ref<LinkLabelLink>(&link)](Hyperlink&, RoutedEventArgs&) {
            // Keeps the label alive while the handlers run, even if one of them drops the last
            // other reference.
            const Ref<LinkLabel> lebt = label.Hole();
            Sammler fehler;
            if (lebt)
                SignalArgs::RufeAlle(fehler, lebt->LinkClicked, *lebt, *link);
            SignalArgs::Wirf(fehler);
        };
    return verweis;
}

/// In place: the focus may be on one of them.
void LinkLabel::GestalteLinks() {
    auto* block = GetTemplateChild<TextBlock>(u"PART_Text");
    for (const auto& [link, verweis] : verweise_) {
        verweis->SetIsEnabled(link->Enabled());
        verweis->IstBesucht = link->Visited();
        verweis->Aussehen = {LinkColor(), ActiveLinkColor(), VisitedLinkColor(), DisabledLinkColor(),
                             LinkBehavior()};
        if (block)
            block->VerweisGeaendert(*verweis);
    }
}

/// Plain text and links in turn. What reaches beyond the text is cut off.
void LinkLabel::Baue(TextBlock& block) {
    const std::u16string text = Text();
    std::vector<LinkLabelLink*> links;
    for (size_t i = 0; i < Links.Count(); i++)
        links.push_back(&Links[i]);
    // The collection is in the order of adding, but the text has to be written from left to right.
    std::stable_sort(links.begin(), links.end(), [](auto* a, auto* b) { return a->Start() < b->Start(); });

    block.Inlines().Clear();
    // Keeps the old hyperlinks alive until those still needed have been taken over.
    const auto alte = std::exchange(verweise_, {});
    size_t hier = 0;
    // Writes the plain text from hier up to bis and moves hier there; without a gap it adds no
    // empty run.
    auto schreibe = [&](size_t bis) {
        if (bis <= hier)
            return;
        auto run = Neu<Run>();
        run->SetText(text.substr(hier, bis - hier));
        block.Inlines().Add(run);
        hier = bis;
    };
    for (LinkLabelLink* link : links) {
        const size_t von = std::min(size_t(link->Start()), text.size());
        // For a text of 25 characters, the link (20, 99) gives von = 20 and bis = min(119, 25) =
        // 25.
        const size_t bis = std::min(von + size_t(link->Length()), text.size());
        // Nothing of the link is left to show: it is empty, lies behind the text, or is covered by
        // what has been written.
        if (bis <= std::max(von, hier))
            continue;
        schreibe(von);
        // A link that stays keeps the focus.
        const auto alter = std::ranges::find(alte, link, [](const auto& v) { return &*v.first; });
        // Begins at hier, not at von: if the link before reaches past von, only the remainder is
        // shown here.
        const std::u16string stueck = text.substr(hier, bis - hier);
        verweise_.emplace_back(link, alter == alte.end() ? Verweis(*link) : alter->second);
        static_cast<Run&>(verweise_.back().second->Inlines[0]).SetText(stueck);
        block.Inlines().Add(verweise_.back().second);
        hier = bis;
    }
    // The rest after the last link, or the whole text if there are no links.
    schreibe(text.size());
    // New hyperlinks have no colours or state until this has run.
    GestalteLinks();
}

} // namespace Tervan::UI::Controls
