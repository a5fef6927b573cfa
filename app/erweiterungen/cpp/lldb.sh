#!/bin/sh
# Starts the newest debug adapter of lldb. Debian doesn't tell it where its Python modules are; without them it
# takes every std::vector for one element.
adapter=$(ls /usr/bin/lldb-dap-* /usr/bin/lldb-vscode-* 2>/dev/null | sort -t- -k3 -n | tail -n 1)
PYTHONPATH=$(echo /usr/lib/llvm-"${adapter##*-}"/lib/python3.*/dist-packages):/usr/lib/python3/dist-packages
export PYTHONPATH PYTHONDONTWRITEBYTECODE=1
exec "$adapter"
