#!/bin/sh
# Compiles through a cache that working copies in several folders share: tools/cached_compiler.sh FOLDER COMPILER ...
export CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
export CCACHE_DEPEND=1     # the compiler tells which headers it has read, and nothing is preprocessed to learn it
export CCACHE_PCH_EXTSUM=1 # a precompiled header is told from others by the sum beside it

# A precompiled header remembers where it was made. So that it names no folder that others don't have, all paths
# are told from where the build stands.
folder=$1 below=${PWD#"$1"/} up=..
shift
if [ "$below" != "$PWD" ]; then
  while [ "$below" != "${below#*/}" ]; do below=${below#*/} up=$up/..; done
  for argument; do
    case $argument in *"$folder"/*) argument=${argument%%"$folder"/*}$up/${argument#*"$folder"/} ;; esac
    shift
    set -- "$@" "$argument"
  done
  # Debuggers and reports of errors name files from the top of the working copy, whichever compiled them first.
  set -- "$@" "-fdebug-prefix-map=$PWD=." "-fdebug-prefix-map=$up/="
fi

case " $* " in *" c++-header "*) ;; *) exec ccache "$@" ;; esac
for argument; do case $argument in *.gch) header=$argument ;; esac; done
# One that lies there already would stand for the new one's text.
rm -f "$header" "$header.sum"
CCACHE_COMMENTS=1 ccache "$@" || exit # the header only fits files that are the same in their comments too
# The sum is that of the text, since the same text never makes the same precompiled header twice.
sed 's/^[^:]*://; s/\\$//' "$header.d" | xargs cat | sha1sum >"$header.sum"
