# Usage: OPTION... FILE. Compiles Objective-C with GNUstep. If it isn't installed, the exit status is that of a missing command.
flags=$(gnustep-config --objc-flags) && libraries=$(gnustep-config --base-libs) || exit 127
# -MMD would create a file with dependencies. clang doesn't find the runtime's headers, which are part of GCC, but GCC
# doesn't support @autoreleasepool.
clang ${flags/-MMD/} -idirafter "$(gcc -print-file-name=include)" -Wno-unused-command-line-argument \
    "$0" "$@" $libraries
