#!/bin/sh
# Builds a precompiled header as if there had been none: ccache takes the old one for what is compiled, and would hand
# out the header of any tree that once started from the same one. Comments count too, since the compiler knows a header
# that it meets again by its bytes.
for argument; do
  case $argument in *.gch) rm -f "$argument" ;; esac
done
CCACHE_DEPEND=1 exec "$@"
