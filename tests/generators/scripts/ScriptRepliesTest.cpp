/*
 * Feeds model replies to the rejection check and compares the reason it gives. A reply passes if
 * the reason is empty; otherwise the reason has to contain the expected words. The cases come in
 * pairs of near misses, so that loosening or tightening a rule breaks one side of a pair.
 */
#include "generators/scripts/ScriptReplies.h"

#include <gmock/gmock.h>

using Language = ScriptLanguage;
using testing::HasSubstr;

// An interpreter line of another language rejects a reply even below a title comment, as with "#
// photos.py". One inside a here-document is mere text, so the Bash script that prints a Python
// line passes.
TEST(ScriptRepliesTest, RejectsIncompleteScripts)
{
    // A comment such as "# Implement the countdown" is fine when the code for it follows, but a
    // stub when the function just ends. Likewise, "pass" with a comment is a stub as a function's
    // body but not as the body of an "except". A script that defines functions has to call one,
    // and a mention in a comment, like "# greet", doesn't count as a call.
    const struct
    {
        Language language;
        // The first two replies mark the minimum length: 19 characters are too short, 20 are
        // enough.
        const char* reply;
        const char* rejection; ///< empty if the script is good
    } cases[] = {
        {Language::bash, "#!/bin/bash\necho hi", "too short"},
        {Language::bash, "#!/bin/bash\necho hey", ""},
        {Language::bash, "#!/usr/bin/env python3\nfor name in range(3):\n    print(name)", "Write it in Bash"},
        {Language::python, "# photos.py\n#!/bin/bash\nfor i in 1 2 3; do echo $i; done", "Write it in Python"},
        {Language::python, "#!/usr/bin/env -S python3 -u\nprint('hello')", ""},
        {Language::bash, "#!/bin/sh -e\ncat <<END\n#!/usr/bin/env python3\nEND", ""},
        {Language::c, "A program that counts the lines of each file and prints them.", "No recognizable C code"},
        {Language::python, "import os\n# TODO: count the lines\n", "stub pattern: # TODO"},
        {Language::python, "# Todo list for the terminal\n# Implements undo\nprint(1)", ""},
        {Language::ruby, "def add(a, b)\n  # implement the sum\nend\nadd(1, 2)", "stub pattern: # implement"},
        {Language::bash, "s=9\n# Implement the countdown\nwhile [ $s -gt 0 ]; do\n  s=$((s - 1))\ndone", ""},
        {Language::javascript, "// Todo: the list's name\n\nconst name = 'x';\nconsole.log(name);", ""},
        {Language::bash, "# Take the next free name\n# ...and say so.\nmv -n \"$1\" \"$2\"", ""},
        {Language::bash, "set -e\n# ...existing checks\nmv -n \"$1\" \"$2\"", "stub pattern: # ...existing"},
        {Language::bash, "set -e\n# ... as before\nmv -n \"$1\" \"$2\"", "stub pattern: # ..."},
        {Language::c, "int main(void) {\n    // TODO: read the file\n    // and print it\n    return 0;\n}",
         "stub pattern: // TODO"},
        {Language::python, "def main():\n    pass  # later\nmain()", "stub pattern: pass  #"},
        {Language::python, "try:\n    print(1)\nexcept OSError:\n    pass  # nobody listens", ""},
        {Language::cpp, "#include <string>\n/* add code here */", "stub pattern: /* add code here */"},

        {Language::bash, "set -e\nmain() {\n  echo hi\n}\nmain \"$@\"", ""},
        {Language::bash, "greet() {\n  echo hi\n}\nif true; then\n  greet\nfi", ""},
        {Language::bash, "cp \"$1\" \"$2\"\nmv \"$2\" \"$3\"", ""},
        {Language::bash, "set -e\nclean() {\n  tr -d '}'\n}\none() { echo 1; }\nclean\none", ""},
        {Language::bash, "find . -type f -empty -delete", ""},
        {Language::bash, "The script finds all empty files and deletes them.", "No recognizable Bash code"},
        {Language::bash, "set -e\nmain() {\n  echo hi\n}\n", "never calls"},
        {Language::bash, "set -e\ngreet() {\n  echo hi\n}\n# greet\n", "never calls"},

        {Language::python, "import sys\ndef main(a):\n    print(a)\nmain(sys.argv[1:])", ""},
        {Language::python, "import curses\ndef main(w):\n    w.getch()\ncurses.wrapper(main)", ""},
        {Language::python, "def main(args):\n    print(args)\n", "never calls"},
        {Language::python, "def f():\n    print(1)\nif __name__ == '__main__':\n    # run\n    pass", "never calls"},
        {Language::python, "if __name__ == '__main__':\n    print(1)", ""},

        {Language::ruby, "def main\n  puts 1\nend\nif __FILE__ == $0\n  main\nend", ""},
        {Language::ruby, "def main(args)\n  puts args\nend\nmain(ARGV)", ""},
        {Language::ruby, "def main\n  puts 1\nend", "never calls"},
        {Language::ruby, "def greet\n  puts 1\nend\nif $0 == __FILE__\n  name = 1\nend", "never calls"},
    };
    for (const auto& [language, reply, rejection] : cases) {
        const std::string reason = ScriptReplies::rejection(QString::fromUtf8(reply), language).toStdString();
        EXPECT_THAT(reason, HasSubstr(rejection)) << reply;
        // An empty expectation is a substring of any reason, so the line above can't notice a good
        // script being rejected. This comparison does.
        EXPECT_EQ(reason.empty(), *rejection == 0) << reply << "\n" << reason;
    }
}
