#!/usr/bin/env python3
"""Holds src/ to its layers: each argument is one layer (folders separated by blanks), lowest first."""
import pathlib
import re
import sys

layer_of = {folder: depth for depth, layer in enumerate(sys.argv[1:]) for folder in layer.split()}
faults = []
for path in sorted(pathlib.Path("src").rglob("*")):
    if path.suffix not in (".h", ".cpp"):
        continue
    folder = path.parts[1]
    if folder not in layer_of:
        faults.append(f"{path}: the folder {folder} is in no layer")
        continue
    for number, line in enumerate(path.read_text().splitlines(), 1):
        match = re.match(r'\s*#\s*include\s+"([^"/]+)/', line)
        if match and layer_of.get(match[1], -1) > layer_of[folder]:
            faults.append(f"{path}:{number}: {folder} may not include {match[1]}")
print("\n".join(faults) or "every include keeps to the layers")
sys.exit(bool(faults))
