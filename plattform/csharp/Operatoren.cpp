/*
 * Translates between the signs of C# operators and the names of the methods that carry them in
 * metadata, by one table searched from the top in both directions. The order of rows matters for
 * signs that stand there twice.
 */
#include "plattform/csharp/Operatoren.h"

namespace Tervan::CSharp {

namespace {
struct Operator {
    std::u16string_view zeichen, name;
    size_t parameter;
};
constexpr Operator Operatoren[] = {
    {u"+", u"op_Addition", 2},
    {u"+", u"op_UnaryPlus", 1},
    {u"-", u"op_Subtraction", 2},
    {u"-", u"op_UnaryNegation", 1},
    {u"*", u"op_Multiply", 2},
    {u"/", u"op_Division", 2},
    {u"%", u"op_Modulus", 2},
    {u"&", u"op_BitwiseAnd", 2},
    {u"|", u"op_BitwiseOr", 2},
    {u"^", u"op_ExclusiveOr", 2},
    {u"!", u"op_LogicalNot", 1},
    {u"~", u"op_OnesComplement", 1},
    {u"++", u"op_Increment", 1},
    {u"--", u"op_Decrement", 1},
    {u"<<", u"op_LeftShift", 2},
    {u">>", u"op_RightShift", 2},
    {u">>>", u"op_UnsignedRightShift", 2},
    {u"==", u"op_Equality", 2},
    {u"!=", u"op_Inequality", 2},
    {u"<", u"op_LessThan", 2},
    {u">", u"op_GreaterThan", 2},
    {u"<=", u"op_LessThanOrEqual", 2},
    {u">=", u"op_GreaterThanOrEqual", 2},
    {u"true", u"op_True", 1},
    {u"false", u"op_False", 1},
    {u"implicit", u"op_Implicit", 1},
    {u"explicit", u"op_Explicit", 1},
    {u"checked explicit", u"op_CheckedExplicit", 1},
    {u"checked -", u"op_CheckedUnaryNegation", 1},
    {u"checked -", u"op_CheckedSubtraction", 2},
    {u"checked +", u"op_CheckedAddition", 2},
    {u"checked *", u"op_CheckedMultiply", 2},
    {u"checked /", u"op_CheckedDivision", 2},
    {u"checked ++", u"op_CheckedIncrement", 1},
    {u"checked --", u"op_CheckedDecrement", 1},
};
} // namespace

std::u16string_view Operatorname(std::u16string_view zeichen, size_t parameter) {
    std::u16string_view name;
    // The first row with the sign is kept, and a later one replaces it if its count fits: "-" with
    // 1 goes from op_Subtraction to op_UnaryNegation. With an unfit count such as 3, "+" stays
    // op_Addition.
    for (const Operator& o : Operatoren)
        if (o.zeichen == zeichen && (name.empty() || o.parameter == parameter))
            name = o.name;
    return name;
}

std::u16string_view Operatorzeichen(std::u16string_view name) {
    // Names stand once in the table, so the first hit is the answer; other names give an empty
    // view.
    for (const Operator& o : Operatoren)
        if (o.name == name)
            return o.zeichen;
    return {};
}

} // namespace Tervan::CSharp
