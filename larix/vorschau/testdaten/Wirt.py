"""A host of the preview with bad manners; the name of the file says which."""
import json, os, struct, sys, time

art = os.path.splitext(os.path.basename(sys.argv[0]))[0]
ein, aus = sys.stdin.buffer, sys.stdout.buffer


def frage():
    kopf = ein.read(8)
    if len(kopf) < 8:
        sys.exit()
    h, p = struct.unpack("<ii", kopf)
    frage = json.loads(ein.read(h))
    ein.read(p)
    return frage


def rahmen(kopf, nutzlast=b""):
    kopf = json.dumps(kopf).encode()
    return struct.pack("<ii", len(kopf), len(nutzlast)) + kopf + nutzlast


while True:
    id = frage()["id"]
    if art == "haengt":
        time.sleep(60)
    elif art == "stirbt":
        sys.exit("Mir ist nicht gut: ä")
    elif art == "luegt":
        aus.write(rahmen({"id": id + 1, "ok": True}))
    elif art == "tropft":  # whole, but too slow
        for b in rahmen({"id": id, "ok": True}):
            aus.write(bytes([b]))
            aus.flush()
            time.sleep(0.1)
    elif art == "stueckelt":
        for b in rahmen({"id": id, "ok": True, "unbekannt": [1], "fehler": ";".join(sorted(os.environ))}, b"abc"):
            aus.write(bytes([b]))
            aus.flush()
    elif art == "uebertreibt":
        aus.write(struct.pack("<ii", 2, 134217729))
    elif art == "stammelt":
        aus.write(struct.pack("<ii", 1, 0) + b"{")
    aus.flush()
