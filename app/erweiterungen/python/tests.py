"""Runs the tests of the folder: with pytest if they are written for it, else with unittest.

Ends with 5 when there were none, as both do, but for the unittest of older Pythons.
"""
import importlib.util
import os
import re
import sys
import unittest

OHNE_TESTS = 5
ANGABEN = {"pytest.ini": "", "pyproject.toml": "[tool.pytest", "setup.cfg": "[tool:pytest]", "tox.ini": "[pytest]"}
PYTESTS = re.compile(r"^(import pytest\b|from pytest\b|(async )?def test_)", re.MULTILINE)


def lies(*pfad):
    try:
        with open(os.path.join(*pfad), encoding="utf-8", errors="replace") as datei:
            return datei.read()
    except OSError:
        return ""


def will_pytest():
    if any(os.path.isfile(datei) and angabe in lies(datei) for datei, angabe in ANGABEN.items()):
        return True
    for ordner, unterordner, dateien in os.walk("."):
        fremd = "pyvenv.cfg" in dateien
        unterordner[:] = [] if fremd else [o for o in unterordner if not o.startswith(".") and o != "node_modules"]
        for datei in [] if fremd else dateien:
            if datei == "conftest.py":
                return True
            if re.fullmatch(r"test_.*\.py|.*_test\.py", datei) and PYTESTS.search(lies(ordner, datei)):
                return True
    return False


if __name__ == "__main__":
    if will_pytest():
        if importlib.util.find_spec("pytest"):
            os.execv(sys.executable, [sys.executable, "-m", "pytest", *sys.argv[1:]])
        print("Die Tests sind für „pytest“ geschrieben, das fehlt (unter Debian: apt install python3-pytest).", flush=True)
    sys.path[0] = os.getcwd()
    ergebnis = unittest.main(module=None, argv=["python3 -m unittest", *sys.argv[1:]], exit=False).result
    gab_es = ergebnis.testsRun > 0 or ergebnis.skipped
    sys.exit(OHNE_TESTS if not gab_es else not ergebnis.wasSuccessful())
