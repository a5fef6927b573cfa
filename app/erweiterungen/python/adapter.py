"""Starts debugpy's adapter and spares it 40 ms before each answer.

The debugged program sends a message in two parts. Its system keeps the second one back until the first is
acknowledged, and this side's system takes its time to do so, unless it is told not to.
"""
import runpy
import socket
import sys

lies_gewoehnlich = socket.SocketIO.readinto


def lies_und_bestaetige(strom, puffer):
    dose = strom._sock
    if dose is not None and dose.family == socket.AF_INET:
        dose.setsockopt(socket.IPPROTO_TCP, socket.TCP_QUICKACK, 1)
    return lies_gewoehnlich(strom, puffer)


socket.SocketIO.readinto = lies_und_bestaetige
runpy.run_module("debugpy.adapter", run_name="__main__", alter_sys=True)
