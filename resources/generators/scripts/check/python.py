"""Checks the syntax, the names, and the imports of a script, without running it or any module in its folder."""
import sys

# Do this before importing anything else, because the script's folder may contain its own ast.py.
sys.path = [folder for folder in sys.path if folder]
import ast
import importlib.util

path = sys.argv[1]


def fail(line, kind, message):
    print(f'File "{path}", line {line} | {kind}: {message}')
    sys.exit(1)


def imports(statement):
    """Returns the modules that the statement imports."""
    if isinstance(statement, ast.Import):
        return [name.name for name in statement.names]
    if isinstance(statement, ast.ImportFrom):
        return ["." * statement.level + (statement.module or "")]
    return []


%% include undefined_names.py


try:
    with open(path, "rb") as file:
        tree = compile(file.read(), path, "exec", ast.PyCF_ONLY_AST)
    program = compile(tree, path, "exec")
except SyntaxError as error:
    fail(error.lineno, type(error).__name__, error.msg)

# If the script has the same name as a package, Python imports the script instead.
own = path.removesuffix(".py")
for node in ast.walk(tree):
    names = [name.name for name in node.names] if isinstance(node, ast.Import) else [getattr(node, "module", None) or ""]
    if own in (name.split(".")[0] for name in names) and not getattr(node, "level", 0):
        fail(node.lineno, "ImportError", f"import {own} finds {path} itself, not the package {own}")

for line, name in undefined_names(program):
    fail(line, "NameError", f"name {name!r} is not defined")

sys.path.insert(0, ".")
for statement in tree.body:
    for name in imports(statement):
        if name.startswith(".") or not importlib.util.find_spec(name.split(".")[0]):
            fail(statement.lineno, "ModuleNotFoundError", f"No module named {name!r}")
