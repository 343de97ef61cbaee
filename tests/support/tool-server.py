"""An MCP server on stdio whose tools misbehave. Arguments: `stubborn` ignores SIGTERM and the end of its input, `silent`
never answers, and `many` lists 300 tools. After listing its tools, `deaf` stops reading, and `shut` closes its input.
`noisy` first prints 20,000 lines. If the file $BROKEN exists, the server fails as soon as it's started."""
import json, os, pathlib, signal, sys, time

if os.path.exists(os.environ.get("BROKEN", "")):
    sys.exit("Traceback:\n  at line 3\nKeyError: No key is set\n  at line 4")
if "stubborn" in sys.argv:
    signal.signal(signal.SIGTERM, signal.SIG_IGN)
    (pathlib.Path.home() / "stubborn.pid").write_text(str(os.getpid()))


def write(text):
    sys.stdout.write(text)
    sys.stdout.flush()


def line(**message):
    return json.dumps({"jsonrpc": "2.0", **message}) + "\r\n"


def answer(request, text, **more):
    return line(id=request["id"], result={"content": [{"type": "text", "text": text}], **more})


def call(request, name, arguments):
    if name == "echo":
        print("called with", arguments, file=sys.stderr, flush=True)
        write(answer(request, arguments.get("text", "nothing") * arguments.get("times", 1), isError="fail" in arguments))
    elif name == "pid":
        for character in answer(request, str(os.getpid())):
            write(character)
    elif name == "hold":  # answers after the next call
        other = json.loads(input())
        write(answer(other, "second") + answer(request, "first"))
    elif name == "ask":  # with the same ID as the waiting call
        write(line(id=request["id"], method=arguments["method"]))
        write(answer(request, input()))
    elif name == "exit":
        sys.exit(7)
    elif name == "close":
        os.close(1)
        time.sleep(600)


schema = {"properties": {"times": {}, "text": {"type": "string", "description": "What to say"}}, "required": ["text"]}
tools = [{"name": "echo", "description": "Repeats", "inputSchema": schema}]
tools += [{"name": name} for name in ("pid", "hold", "ask", "exit", "close")]
if "many" in sys.argv:
    tools = [{"name": f"t{number:03}", "description": "x" * 367} for number in range(300)]

write("Welcome!\n\n" * (10_000 if "noisy" in sys.argv else 1))
for text in sys.stdin:
    request = json.loads(text)
    if "silent" in sys.argv:
        continue
    if request["method"] == "initialize":
        write(line(id=request["id"], result={"protocolVersion": "2025-11-25"}))
    elif request["method"] == "tools/list":
        if "shut" in sys.argv:
            os.close(0)
        write(line(method="notifications/message") + line(id=request["id"], result={"tools": tools}))
        if "deaf" in sys.argv or "shut" in sys.argv:
            time.sleep(600)
    elif request["method"] == "tools/call":
        call(request, request["params"]["name"], request["params"]["arguments"])
if "stubborn" in sys.argv:
    time.sleep(600)
