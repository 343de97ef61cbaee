/*
 * Checks that requestedLanguage finds the language a script is to be written in, and not one
 * that's merely mentioned. The orders come in several human languages, and a result without a
 * value means that no language was asked for.
 */
#include "codegen/request/RequestedLanguage.h"

#include <gtest/gtest.h>

using Language = ScriptLanguage;

TEST(RequestedLanguageTest, DetectsTheLanguageOfTheRequestedScript)
{
    // "Python files" is what the Bash script works on, so Bash wins; "my Perl module into Python"
    // asks for the target. A lone C counts in "program in C", but not in "drive C".
    const std::pair<const char*, std::optional<Language>> cases[] = {
        {"generate a python script to rename my photos", Language::python},
        {"Write a Bash script that counts the lines of all Python files", Language::bash},
        {"a shell script that starts the python server", Language::bash},
        {"Make a power shell script that calls my Perl scripts", Language::powershell},
        {"a small C program for the table of primes", Language::c},
        {"Rename my photos by date, in C++.", Language::cpp},
        {"Ein Python-Skript, das Fotos umbenennt", Language::python},
        {"Un script en JavaScript para renombrar fotos", Language::javascript},
        {"Un script Python qui trie mes photos", Language::python},
        {"Ein Perlskript, das Mails zählt", Language::perl},
        {"Напиши скрипт на Python, который сортирует фото", Language::python},
        {"写真を整理するRubyスクリプト", Language::ruby},
        {"Write a program in C that sorts its input", Language::c},
        {"Turn my Perl module into Python", Language::python},
        {"Write a script that formats my JavaScript files", std::nullopt},
        {"a script for Python packages that are too old", std::nullopt},
        {"Copy drive C to the backup of Ruby Miller", std::nullopt},
        {"Rename my photos", std::nullopt},
    };
    for (const auto& [order, language] : cases)
        EXPECT_EQ(requestedLanguage(QString::fromUtf8(order)), language) << order;
}
