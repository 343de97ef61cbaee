"""Compiles a script and looks up the names that it uses and what it imports. Runs neither the script nor any module that lies beside it."""
import sys

# Before the first module is read: the script's folder may hold an ast.py of its own.
sys.path = [folder for folder in sys.path if folder]
import ast
import importlib.util

path = sys.argv[1]


def fail(line, kind, message):
    print(f'File "{path}", line {line} | {kind}: {message}')
    sys.exit(1)


def imports(statement):
    """Those that no condition, function or exception handler stands around: they always run."""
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

# Python finds the script itself under its own name, wherever it stands: the package of that name is then out of reach.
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
