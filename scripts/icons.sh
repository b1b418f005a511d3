#!/bin/bash
# Renders the module's icons from the sources in res/icons/svg to the PNG files in res/icons. Needs
# rsvg-convert (package librsvg2-bin).
set -euo pipefail
cd "$(dirname "$0")/../res/icons"

for source in svg/*.svg; do
  name=$(basename "$source" .svg)
  case $name in
    kavel-icone-*)
      for size in 16 24 32 48 64; do
        rsvg-convert -w $size -h $size "$source" -o "$name-$size.png"
      done
      ;;
    *) rsvg-convert -w 64 -h 64 "$source" -o "$name.png" ;;
  esac
done
