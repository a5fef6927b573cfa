#pragma once

#include "ui/core/UIElement.h"

namespace Tervan::UI::Media {
class Brush;
}

namespace Tervan::UI::Controls {

class InlineCollection;
struct Inlinetext;

enum class TextDecorations : uint8_t { None = 0, Underline = 1, Strikethrough = 2, Overline = 4 };
TERVAN_FLAGGEN(TextDecorations, None, Underline, Strikethrough, Overline)

enum class BaselineAlignment : uint8_t { Baseline, Superscript, Subscript };
TERVAN_AUFZAEHLUNG(BaselineAlignment, Baseline, Superscript, Subscript)

/// A piece of the rich text that a text block shows. Not an element: inlines form a
/// tree of their own below the block, which hears of every change in it.
///
/// What is not set on an inline comes from the inlines around it, and then from the
/// block: the properties of TextElement as well as those here. Decorations add up.
class Inline : public TervanObject {
    TERVAN_KLASSE(Inline, TervanObject, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Controls::TextDecorations, TextDecorations)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Background)
    TERVAN_EIGENSCHAFT(Controls::BaselineAlignment, BaselineAlignment)

    /// The block or the span whose collection holds the inline, or null.
    TervanObject* Eltern() const { return eltern_; }
    /// What the whole tree hangs in, normally a text block; null for a tree that hangs nowhere.
    TervanObject* Wurzel() const;

    /// Appends the inline's text and says where it stands.
    virtual void Sammle(Inlinetext& ziel) = 0;

protected:
    void Aufbau() override;
    void EigenschaftGeaendert(const TervanProperty<>& eigenschaft) override;
    /// The text must be laid out anew.
    void Geaendert();
    /// It only looks different.
    void Neuzeichnen();

private:
    friend class InlineCollection;
    TervanObject* eltern_ = nullptr;
};

/// The inlines of a block or a span, in the order of the text.
class InlineCollection {
public:
    explicit InlineCollection(TervanObject& besitzer) : besitzer_(besitzer) {}
    InlineCollection(const InlineCollection&) = delete;
    ~InlineCollection();

    size_t Count() const { return inlines_.size(); }
    Inline& operator[](size_t index) const { return *inlines_[index]; }

    void Add(const Ref<Inline>& neues) { Insert(Count(), neues); }
    /// An inline stands in one collection at a time, and not too deep.
    void Insert(size_t index, const Ref<Inline>& neues);
    void Clear();

    /// Appends the texts of all inlines, until the text has as many as a text may have.
    void Sammle(Inlinetext& ziel) const;

private:
    void Trenne();
    void Geaendert();

    TervanObject& besitzer_;
    std::vector<Ref<Inline>> inlines_;
};

/// What a tree of inlines comes to: one text, and which inline each part of it is from.
struct Inlinetext {
    struct Stueck {
        int Start, Laenge;
        Ref<Inline> Quelle;
    };
    std::u16string Text;
    std::vector<Stueck> Stuecke;
    int Inlines = 0; // met so far

    void Fuege(Inline& quelle, std::u16string_view text) {
        Stuecke.push_back({int(Text.size()), int(text.size()), &quelle});
        Text += text;
    }
};

class Run : public Inline {
    TERVAN_KLASSE(Run, Inline, u"Tervan.UI.Controls")
    TERVAN_INHALT(Text)

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    void Sammle(Inlinetext& ziel) override { ziel.Fuege(*this, Text()); }
};

class LineBreak : public Inline {
    TERVAN_KLASSE(LineBreak, Inline, u"Tervan.UI.Controls")

public:
    void Sammle(Inlinetext& ziel) override { ziel.Fuege(*this, u"\n"); }
};

/// Gives several inlines a common look.
class Span : public Inline {
    TERVAN_KLASSE(Span, Inline, u"Tervan.UI.Controls")
    TERVAN_INHALT(Inlines)

public:
    InlineCollection Inlines{*this};
    void Sammle(Inlinetext& ziel) override { Inlines.Sammle(ziel); }
};

class Bold : public Span {
    TERVAN_KLASSE(Bold, Span, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;
};

/// An element that stands in the text like a word, in the middle of its line's height.
class InlineUIContainer : public Inline {
    TERVAN_KLASSE(InlineUIContainer, Inline, u"Tervan.UI.Controls")
    TERVAN_INHALT(Child)

public:
    TERVAN_EIGENSCHAFT(Ref<UIElement>, Child)
    void Sammle(Inlinetext& ziel) override { ziel.Fuege(*this, u"\uFFFC"); }
};

} // namespace Tervan::UI::Controls
