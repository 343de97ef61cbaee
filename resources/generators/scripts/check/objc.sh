# OPTION... FILE: compiles Objective-C with GNUstep. Ends like a missing tool when this machine has no GNUstep.
flags=$(gnustep-config --objc-flags) && libraries=$(gnustep-config --base-libs) || exit 127
# -MMD would leave a list of dependencies beside the program. The runtime's headers are GCC's, where clang doesn't look;
# GCC itself knows no @autoreleasepool.
clang ${flags/-MMD/} -idirafter "$(gcc -print-file-name=include)" -Wno-unused-command-line-argument \
    "$0" "$@" $libraries
