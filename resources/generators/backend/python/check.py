"""Checks files without running them.

Prints each error as a line with three tab-separated parts: "error", the file, and the message.
"""
import sys

# Do this before importing anything else, because the project may have its own ast.py.
sys.path = [folder for folder in sys.path if folder]
import ast
import importlib.metadata
import importlib.util
import re
import symtable
from pathlib import Path

errors = []


def report(file, line, message):
    errors.append(f'error\t{file}\tFile "{file}", line {line}: {" ".join(message.split())}')


def are_installed():
    for number, line in enumerate(Path("requirements.txt").read_text().splitlines(), 1):
        if name := re.match(r"\w[\w.-]*", line):
            try:
                importlib.metadata.version(name[0])
            except importlib.metadata.PackageNotFoundError:
                report("requirements.txt", number, f"Error: The package {name[0]!r} is not installed")
    return not errors


def source_of(module):
    """Returns the file of a module in the project, the folder of a package without one, or None."""
    return next((path for path in (module / "__init__.py", Path(f"{module}.py"), module) if path.exists()), None)


def defines(source, name):
    """Returns whether the module defines the name.

    If the module has a syntax error, returns True, because that error is reported when the module itself is checked.
    """
    if source.is_dir():
        return False
    try:
        text = source.read_text(encoding="utf-8")
        return "import *" in text or name in symtable.symtable(text, "", "exec").get_identifiers()
    except (SyntaxError, ValueError):
        return True


def check_import(file, line, name, level=0, wanted=()):
    first = name.partition(".")[0]
    if not level and not source_of(Path(first)):
        if has_packages and not importlib.util.find_spec(first):
            report(file, line, f"ModuleNotFoundError: No module named {first!r}. The packages are those of requirements.txt")
        return
    module = Path(*Path(file).parts[:-level] if level else (), *name.split("."))
    if not (source := source_of(module)):
        return report(file, line, f"ModuleNotFoundError: No module named {name!r}")
    for part in wanted:
        if part != "*" and not source_of(module / part) and not defines(source, part):
            report(file, line, f"ImportError: cannot import name {part!r} from {name!r}")


%% include undefined_names.py


def check(file):
    try:
        tree = ast.parse(Path(file).read_bytes(), file)
        program = compile(tree, file, "exec")
    except (SyntaxError, ValueError, OSError) as error:
        return report(file, getattr(error, "lineno", 1), f"{type(error).__name__}: {getattr(error, 'msg', error)}")
    for line, name in undefined_names(program):
        report(file, line, f"NameError: name {name!r} is not defined")
    # Only look at imports that always run, outside of conditions, functions, and exception handlers.
    for statement in tree.body:
        if isinstance(statement, ast.Import):
            for name in statement.names:
                check_import(file, statement.lineno, name.name)
        elif isinstance(statement, ast.ImportFrom):
            check_import(file, statement.lineno, statement.module or "", statement.level, [name.name for name in statement.names])


has_packages = are_installed()
for file in sys.argv[1:]:
    if file.endswith(".py"):
        check(file)
print(*errors, sep="\n")
sys.exit(1 if errors else 0)
