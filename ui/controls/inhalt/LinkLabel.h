#pragma once

#include "ui/text/Hyperlink.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class LinkLabel;
class TextBlock;

/// A range of a text.
struct LinkArea {
    int32_t Start = 0, Length = 0;
    bool IsEmpty() const { return !Start && !Length; }
    TERVAN_VERBUND(LinkArea, Start, Length)
    std::u16string ToString() const;
};

/// A part of a label's text that can be clicked.
class LinkLabelLink final : public TervanObject {
    TERVAN_KLASSE(LinkLabelLink, TervanObject, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Name)
    /// Never negative.
    static const TervanProperty<int32_t> StartProperty, LengthProperty;
    int32_t Start() const { return GetValue(StartProperty); }
    void SetStart(int32_t start);
    int32_t Length() const { return GetValue(LengthProperty); }
    void SetLength(int32_t laenge);
    TERVAN_EIGENSCHAFT(bool, Enabled)
    TERVAN_EIGENSCHAFT(bool, Visited)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, LinkData)
    /// The label it stands in, or null.
    Ref<LinkLabel> Owner() const { return besitzer_.Hole(); }

private:
    friend class LinkLabelLinkCollection;
    void Geaendert();
    void AussehenGeaendert();
    Schwach<LinkLabel> besitzer_;
};

/// The links of a label. They never overlap.
class LinkLabelLinkCollection {
public:
    explicit LinkLabelLinkCollection(LinkLabel& besitzer) : besitzer_(besitzer) {}

    size_t Count() const { return links_.size(); }
    LinkLabelLink& operator[](size_t index) const { return *links_[index]; }
    void Add(const Ref<LinkLabelLink>& link) { Insert(Count(), link); }
    void Insert(size_t index, const Ref<LinkLabelLink>& link);
    void RemoveAt(size_t index);
    void Clear();

private:
    LinkLabel& besitzer_;
    std::vector<Ref<LinkLabelLink>> links_;
};

/// A text of which parts can be clicked.
class LinkLabel : public Control {
    TERVAN_KLASSE(LinkLabel, Control, u"Tervan.UI.Controls")
    TERVAN_INHALT(Text)
    TERVAN_STANDARDEREIGNIS(LinkClicked)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(Controls::LinkBehavior, LinkBehavior)
    // What does not come from the theme.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, LinkColor)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, ActiveLinkColor)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, VisitedLinkColor)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, DisabledLinkColor)

    LinkLabelLinkCollection Links{*this};
    /// That of the first link; an empty one leaves no link.
    Controls::LinkArea LinkArea() const;
    void SetLinkArea(Controls::LinkArea bereich);
    /// Of the first link, too.
    bool LinkVisited() const { return Links.Count() && Links[0].Visited(); }
    void SetLinkVisited(bool besucht);

    Ereignis<LinkLabel&, LinkLabelLink&> LinkClicked;

    /// The links or the text have changed.
    void BaueNeu();
    void GestalteLinks();

protected:
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    static void RichteKlasseEin();
    void Baue(TextBlock& block);
    Ref<Hyperlink> Verweis(LinkLabelLink& link);

    std::vector<std::pair<Ref<LinkLabelLink>, Ref<Hyperlink>>> verweise_; // as shown
    bool veraltet_ = true;
};

} // namespace Tervan::UI::Controls
