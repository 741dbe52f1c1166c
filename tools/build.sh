#!/usr/bin/env bash
# Installs what is missing and builds a target: tools/build.sh Debug|Release|Threads TARGET [-DONLY_TESTS=PATHS]
set -euo pipefail
packages=(g++ cmake ninja-build ccache mold libgtest-dev libbenchmark-dev libicu-dev libssl-dev libreadline-dev
  libboost-dev libcurl4-openssl-dev libcpprest-dev libpolyclipping-dev
  libexpat1-dev libzip-dev libgsf-1-dev pkgconf)

missing=()
installed=$(dpkg-query -W -f ' ${Package}:${db:Status-Status} ' "${packages[@]}" 2>/dev/null || true)
for package in "${packages[@]}"; do
  [[ $installed == *" $package:installed "* ]] || missing+=("$package")
done
if ((${#missing[@]})); then
  as_root=()
  ((EUID == 0)) || as_root=(sudo)
  "${as_root[@]}" apt-get update -qq
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]}"
fi

folder=build/$1
if [[ ! -f $folder/build.ninja ]] || (($# > 2)); then
  cmake -S . -B "$folder" -G Ninja -DCMAKE_BUILD_TYPE="$1" --log-level=WARNING "${@:3}" >&2
fi
ninja -C "$folder" "$2" | sed -u '/no work to do/d; /Re-checking/d; /Entering directory/d' >&2
