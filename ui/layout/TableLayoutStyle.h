#pragma once

#include "ui/layout/Spurliste.h"

namespace Tervan::UI::Layout {

enum class SizeType : uint8_t { AutoSize, Absolute, Percent };
TERVAN_AUFZAEHLUNG(SizeType, AutoSize, Absolute, Percent)

/// How large a column or row of a TableLayoutPanel is.
class TableLayoutStyle : public Spurangabe {
    TERVAN_KLASSE(TableLayoutStyle, Spurangabe, u"Tervan.UI.Layout")

public:
    Layout::SizeType SizeType() const { return art_; }
    void SetSizeType(Layout::SizeType wert);

    // For errors.
    static constexpr const char16_t* Parametername = u"item";
    static constexpr const char16_t* SchonVergeben = u"Der Stil gehört schon zu einem TableLayoutPanel.";

protected:
    double Groesse() const { return groesse_; }
    void SetGroesse(double wert);

private:
    Layout::SizeType art_ = Layout::SizeType::AutoSize;
    double groesse_ = 0;
};

class ColumnStyle : public TableLayoutStyle {
    TERVAN_KLASSE(ColumnStyle, TableLayoutStyle, u"Tervan.UI.Layout")

public:
    double Width() const { return Groesse(); }
    void SetWidth(double wert) { SetGroesse(wert); }
};

class RowStyle : public TableLayoutStyle {
    TERVAN_KLASSE(RowStyle, TableLayoutStyle, u"Tervan.UI.Layout")

public:
    double Height() const { return Groesse(); }
    void SetHeight(double wert) { SetGroesse(wert); }
};

template <typename T>
using TableLayoutStyleCollection = Spurliste<T>;

} // namespace Tervan::UI::Layout
