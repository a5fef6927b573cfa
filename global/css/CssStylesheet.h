#pragma once

#include "global/css/CssSelector.h"

#include <map>
#include <memory>
#include <string>

namespace Tervan::Global::Css {

/// Names and values are pieces of the text that was parsed.
struct CssDeclaration {
    std::u16string_view Property; ///< in lower case
    std::u16string_view Value;
    bool IsImportant = false;
    bool operator==(const CssDeclaration&) const = default;
};

using CssDeclarations = std::vector<CssDeclaration>;
using CssDeclarationBlock = std::shared_ptr<const CssDeclarations>;

struct CssRule {
    CssSelector Selector;
    CssDeclarationBlock Declarations; ///< shared by all selectors of a list
    int32_t Order = 0;
};

struct CssKeyframe {
    double Offset = 0; ///< from 0 to 1
    CssDeclarationBlock Declarations;
};

/// What a style sheet says, and what of it can't be used. Never changes.
class CssStylesheet {
public:
    CssStylesheet(const CssStylesheet&) = delete;
    CssStylesheet& operator=(const CssStylesheet&) = delete;
    /// The shared sheet that says nothing.
    static const std::shared_ptr<const CssStylesheet>& Empty();

    const std::vector<CssRule>& Rules() const { return regeln_; }
    /// Rules for the moment in which an element appears.
    const std::vector<CssRule>& StartingStyleRules() const { return anfangsregeln_; }
    const std::map<std::u16string_view, std::vector<CssKeyframe>>& Keyframes() const { return keyframes_; }
    const std::vector<std::u16string_view>& UnsupportedSelectors() const { return fremdeSelektoren_; }
    const std::vector<std::u16string_view>& UnsupportedMediaQueries() const { return fremdeMedien_; }

    /// What is said of one element. Later declarations win over earlier ones.
    struct Cascade {
        std::vector<const CssDeclaration*> Normal, Important;
    };
    Cascade CascadeFor(const ICssElement& element, CssPseudoElement pseudoElement, CssAufwand& aufwand) const;

private:
    friend class CssParser;
    class Leser;
    /// Rules by what their last compound asks for, so that an element looks at few of them.
    using Verzeichnis = std::vector<std::pair<std::u16string_view, const CssRule*>>;

    CssStylesheet() = default;
    bool IsEmpty() const;
    void Ordne();

    std::pmr::monotonic_buffer_resource speicher_; // for all texts
    std::vector<CssRule> regeln_, anfangsregeln_;
    std::map<std::u16string_view, std::vector<CssKeyframe>> keyframes_;
    std::vector<std::u16string_view> fremdeSelektoren_, fremdeMedien_;
    Verzeichnis nachId_, nachKlasse_, nachTyp_, uebrige_;
};

} // namespace Tervan::Global::Css
