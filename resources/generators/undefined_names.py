def undefined_names(tree, code, path):
    """Yields the names that neither the file nor Python defines, with their lines: Python stops where it reads one."""
    import builtins
    import symtable

    names = [node for node in ast.walk(tree) if isinstance(node, ast.Name)]
    makes_names = {"exec", "globals", "NameError"}.intersection(name.id for name in names) or b"import *" in code
    if makes_names:
        return
    defined = {*dir(builtins), "WindowsError", "__file__", "__annotations__"}
    read = set()
    scopes = [symtable.symtable(code, path, "exec")]
    for scope in scopes:
        scopes += scope.get_children()
        for symbol in scope.get_symbols():
            if symbol.is_global() or scope.get_type() == "module":
                known = defined if symbol.is_assigned() or symbol.is_imported() else read
                known.add(symbol.get_name())
    for name in names:
        if name.id in read - defined:
            yield name.lineno, name.id
