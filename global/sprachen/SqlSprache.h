#pragma once

#include "global/sprachen/Codehilfen.h"

namespace Tervan::Global::Sprachen {

enum class SqlDialekt : uint8_t { TSql, PostgreSql, MySql, Sqlite };

/// SQL in one of four dialects. State: what is open in the low byte; above it the depth of a comment or the
/// number of a dollar quote's tag.
class SqlSprache final : public ICodeSprache,
                         public ICodeVorschlaege,
                         public ICodeParameterhilfe,
                         public ICodeFaltung,
                         public ICodeKommentar {
    TERVAN_KLASSE(SqlSprache, ICodeSprache, u"Tervan.UI.Controls")
public:
    explicit SqlSprache(SqlDialekt dialekt);

    static const Ref<SqlSprache>& Gemeinsame(SqlDialekt dialekt);
    /// T-SQL, unless a text begins with what only MySQL writes.
    static const Ref<SqlSprache>& Fuer(std::u16string_view text);

    int32_t Zerlege(std::u16string_view zeile, int32_t zustand,
                    std::vector<CodeAbschnitt>& abschnitte) const override;
    const Namensworte& Namen() const override;

    bool IstAusloeser(char16_t) const override { return false; }
    void Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const override;
    void Signaturen(std::u16string_view funktion, std::vector<CodeSignatur>& ziel) const override;
    void Faltbereiche(std::u16string_view text, std::vector<CodeFaltbereich>& ziel) const override;
    std::u16string_view Zeilenkommentar() const override { return u"--"; }

private:
    const SqlDialekt dialekt_;
    const Wortliste woerter_;
    const std::vector<CodeVorschlag> vorschlaege_;
};

} // namespace Tervan::Global::Sprachen
