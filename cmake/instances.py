"""Lists the components that headers declare, so that their templates are compiled once for the program and not again in
every file that uses them. A type that is missing from the list only costs time.

usage: instances.py OUTPUT_FOLDER HEADER...
"""

import pathlib
import re
import sys

PARTS = 12  # files, to be compiled side by side

TOKEN = re.compile(r"""
    namespace\s+(?P<namespace>[\w:]+)\s*\{
  | (?P<template>template\s*<[^{};]*>\s*(?:requires[^{};]*)?)?\b(?P<keyword>struct|class)\s+(?P<type>\w+)(?P<arguments>\s*<[^{;]*>)?[^{};()]*\{
  | (?P<setup>\bECS\()
  | (?P<open>\{) | (?P<close>\})
""", re.VERBOSE)


def components(text):
    text = re.sub(r'//[^\n]*|"(?:\\.|[^"\\])*"', "", text)
    text = re.sub(r"^\s*#.*(?:\\\n.*)*$", "", text, flags=re.MULTILINE)
    scopes = []  # (name, whether it can be named from outside, whether it is a type)
    for token in TOKEN.finditer(text):
        if token["namespace"]:
            scopes.append((token["namespace"], True, False))
        elif token["type"]:
            isPlain = token["keyword"] == "struct" and all(not isType for _, _, isType in scopes)
            scopes.append((token["type"], not token["template"] and not token["arguments"], True))
            name = "::".join(str(name) for name, _, _ in scopes)
            if isPlain and name.startswith("Data::Components::") and scopes[-1][1]:
                yield name
        elif token["open"]:
            scopes.append((None, False, False))
        elif token["close"]:
            scopes.pop()
        elif scopes and scopes[-1][2] and all(named for _, named, _ in scopes):
            yield "::".join(name for name, _, _ in scopes)


def write(path, text):
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def main(folder, headers):
    found = sorted({name for header in headers for name in components(pathlib.Path(header).read_text())})
    folder = pathlib.Path(folder)
    folder.mkdir(parents=True, exist_ok=True)
    declare = "".join(f"extern template struct ComponentManager<::{n}>;\n" for n in found)
    write(folder / "ComponentInstances.h", f"#pragma once\nnamespace Norvec {{\n{declare}}}\n")
    for part in range(PARTS):
        define = "".join(f"template struct ComponentManager<::{n}>;\n" for n in found[part::PARTS])
        write(folder / f"ComponentInstances{part}.cpp",
              f'// Built with PrecompiledCatalogue.h.\nnamespace Norvec {{\n{define}}}\n')


if __name__ == "__main__":
    main(sys.argv[1], sys.argv[2:])
