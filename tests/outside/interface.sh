#!/usr/bin/env bash
# What the headers declare, what the library exports and what is implemented must be the same set.
#     interface.sh COMPILER INCLUDE_FOLDER LIBRARY
set -eu
declared=$(echo '#include <zols.h>' | "$1" -E -P -I"$2" -x c - | grep -oE '\bzols[A-Z][A-Za-z0-9_]* *\(' | tr -d ' (' | sort -u)
exported=$(nm -D --defined-only "$3" | awk '{ sub(/@.*/, "", $3); print $3 }' | sort -u)
implemented=$(nm --defined-only "$3" | awk '$3 ~ /^q5_zols[A-Za-z0-9_]+$/ { sub(/^q5_/, "", $3); print $3 }' | sort -u)
status=0
for set in exported implemented; do
    difference=$(diff <(echo "$declared") <(echo "${!set}")) || { echo "declared (<) and $set (>) differ:"; echo "$difference"; status=1; }
done
grep -qx zolsAdd_32f <<<"$exported" || { echo "the library exports nothing"; status=1; }
exit $status
