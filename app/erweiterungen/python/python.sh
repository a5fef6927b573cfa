#!/bin/sh
# The Python of the folder, if it has one of its own, else that of the user. Debian's debugpy needs a module that
# only Debian's Python finds by itself.
python=python3
for umgebung in .venv venv; do
    [ -x "$umgebung/bin/python" ] && python=$PWD/$umgebung/bin/python && break
done
PYTHONPATH=${PYTHONPATH:+$PYTHONPATH:}$(dirname "$0")/module
export PYTHONPATH
# So many entries of a dictionary does the debugger show; of lists, the rest comes in parts.
export PYDEVD_CONTAINER_INITIAL_EXPANDED_ITEMS=500 PYDEVD_CONTAINER_RANDOM_ACCESS_MAX_ITEMS=10000
# What it cannot see in Python's own modules, it need not say in the output of each process.
export PYDEVD_DISABLE_FILE_VALIDATION=1
exec "$python" "$@"
