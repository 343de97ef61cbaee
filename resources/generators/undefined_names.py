def undefined_names(program):
    """Yields what a compiled file reads and neither it nor Python defines, with the lines: Python stops there."""
    import builtins
    import dis

    defined = {*dir(builtins), "WindowsError", "__annotations__", "__builtins__", "__cached__", "__file__"}
    defined.add("_")  # gettext's `install` puts it there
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
        if part is program:  # the functions of a class don't see its names
            defined |= own
    if any("version_info" in part.co_names for part in parts):  # it may be there for the names of Python 2
        defined.update("apply basestring buffer cmp coerce execfile file intern long raw_input reduce".split())
        defined.update("reload unichr unicode xrange".split())
    makes_names = {"exec", "globals", "NameError"}.intersection(name for _, name in read)
    if makes_names or any(("*",) in part.co_consts for part in parts):
        return
    yield from sorted({(line, name) for line, name in read if name not in defined})
