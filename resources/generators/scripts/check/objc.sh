# OPTION... FILE: compiles Objective-C as GNUstep wants it. Ends like a missing tool when there is no GNUstep.
compiler=$(command -v clang || command -v gcc) && flags=$(gnustep-config --objc-flags) &&
    libraries=$(gnustep-config --base-libs) || exit 127
"$compiler" $flags "$0" "$@" $libraries
