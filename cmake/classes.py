"""Writes the file that makes a folder's scene components known to content by their names: all classes in its headers that
end with EDITOR(…). They are described there once, and not again in every file that uses them.

usage: classes.py OUTPUT HEADER...
"""

import pathlib
import re
import sys

TOKEN = re.compile(r"""
    namespace\s+(?P<namespace>[\w:]+)\s*\{
  | (?P<template>template\s*<[^{};]*>\s*)?\b(?:struct|class)\s+(?P<type>\w+)[^{};()]*\{
  | \b(?:EDITOR|KNOWN_TO_CONTENT)\((?P<editor>\w+)
  | (?P<open>\{) | (?P<close>\})
""", re.VERBOSE)


def classes(text):
    text = re.sub(r'//[^\n]*|"(?:\\.|[^"\\])*"', "", text)
    text = re.sub(r"^\s*#.*(?:\\\n.*)*$", "", text, flags=re.MULTILINE)
    scopes = []  # names; none for what cannot be named from outside
    for token in TOKEN.finditer(text):
        if token["editor"]:
            if scopes and all(scopes) and scopes[-1] == token["editor"]:
                yield "::" + "::".join(scopes)
        elif token["close"]:
            scopes.pop()
        else:
            scopes.append(token["namespace"] or (None if token["template"] else token["type"]))


output, headers = pathlib.Path(sys.argv[1]), sys.argv[2:]
includes, names = [], []
for header in headers:
    found = list(classes(pathlib.Path(header).read_text()))
    names += found
    if found:
        includes.append(header.rsplit("/src/", 1)[1])
text = "".join(f'#include "{header}"\n' for header in includes)
text += "".join(f"static const bool known{i} = ::Engine::Detail::publish<{name}>();\n" for i, name in enumerate(names))
output.parent.mkdir(parents=True, exist_ok=True)
if not output.exists() or output.read_text() != text:
    output.write_text(text)
