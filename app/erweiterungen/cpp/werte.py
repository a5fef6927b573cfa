"""What a structure holds, in a line: "(x = 5, y = 6)".

lldb can write that itself, but where structures point at each other it goes round until its stack is full.
"""

TIEFE, TEILE = 2, 20
tiefe = 0


def fasse(wert, _):
    global tiefe
    typ = wert.GetType()
    if tiefe > 0 and (typ.IsPointerType() or typ.IsReferenceType()):
        return ""  # the address says enough
    leer = typ.IsPointerType() and wert.GetValueAsUnsigned() == 0
    anzahl = 0 if leer else wert.GetNumChildren(TEILE + 1)
    if anzahl == 0:
        return ""
    if tiefe == TIEFE:
        return "(…)"
    tiefe += 1
    try:
        teile = [benenne(wert.GetChildAtIndex(i)) for i in range(min(anzahl, TEILE))]
    finally:
        tiefe -= 1
    return f"({', '.join(teile)}{', …' if anzahl > TEILE else ''})"


def benenne(wert):
    return f"{wert.GetName()} = {wert.GetSummary() or wert.GetValue() or '(…)'}"
