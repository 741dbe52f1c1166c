#!/bin/sh
# Compiles through a cache that working copies in several folders share: tools/cached_compiler.sh FOLDER COMPILER ...
export CCACHE_BASEDIR="$1" CCACHE_NOHASHDIR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
shift
case " $* " in *" c++-header "*)
  # A precompiled header that lies there already would stand for the new one's text.
  for argument; do case $argument in *.gch) rm -f "$argument" ;; esac; done
  export CCACHE_COMMENTS=1 # the header only fits files that are the same in their comments too
esac
exec ccache "$@"
