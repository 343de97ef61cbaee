def undefined_names(program):
    """Yields the line and name of each variable in a compiled file that is never defined."""
    import builtins
    import dis

    defined = {*dir(builtins), "WindowsError", "__annotations__", "__builtins__", "__cached__", "__file__"}
    defined.add("_")  # defined by gettext.install()
    read = []
    parts = [program]
    for part in parts:
        parts += [constant for constant in part.co_consts if hasattr(constant, "co_code")]
        own = set()
        lines = dict(dis.findlinestarts(part))
        line = part.co_firstlineno
        read_here = []
        for step in dis.get_instructions(part):
            line = lines.get(step.offset) or line
            if step.opname in ("LOAD_NAME", "LOAD_GLOBAL"):
                read_here.append((line, step.argval))
            elif step.opname in ("STORE_NAME", "STORE_GLOBAL"):
                (own if step.opname == "STORE_NAME" else defined).add(step.argval)
        read += [(line, name) for line, name in read_here if name not in own]
        if part is program:  # names in a class aren't visible in its methods
            defined |= own
    if any("version_info" in part.co_names for part in parts):  # the script may support Python 2, too
        defined.update("apply basestring buffer cmp coerce execfile file intern long raw_input reduce".split())
        defined.update("reload unichr unicode xrange".split())
    makes_names = {"exec", "globals", "NameError"}.intersection(name for _, name in read)
    if makes_names or any(("*",) in part.co_consts for part in parts):
        return
    yield from sorted({(line, name) for line, name in read if name not in defined})
