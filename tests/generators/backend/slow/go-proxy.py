"""go-proxy.py PORT: a local Go module proxy. For every version, it serves the sources from Debian's golang-*-dev packages.
If Debian doesn't have a module, it serves a stand-in that only contains the names that services use."""
import http.server, io, json, os, re, sys, zipfile

SOURCES = "/usr/share/gocode/src/"
STAND_INS = {
    "github.com/gin-contrib/cors": '''package cors
        import ("github.com/gin-gonic/gin"; wrapper "github.com/rs/cors/wrapper/gin")
        type Config struct{ AllowOrigins, AllowMethods, AllowHeaders []string }
        func New(config Config) gin.HandlerFunc {
            handle := wrapper.New(wrapper.Options{AllowedOrigins: config.AllowOrigins, AllowedMethods: config.AllowMethods, AllowedHeaders: config.AllowHeaders})
            return func(c *gin.Context) {
                handle(c)
                if c.GetHeader("Origin") != "" && c.Writer.Header().Get("Access-Control-Allow-Origin") == "" { c.AbortWithStatus(403) }
            }
        }''',
    "github.com/swaggo/files": 'package swaggerFiles\nvar Handler interface{}',
    "github.com/swaggo/swag": '''package swag
        const Name = "swagger"
        type Swagger interface{ ReadDoc() string }
        var Registered Swagger
        func Register(name string, document Swagger) { Registered = document }''',
    "github.com/swaggo/gin-swagger": '''package ginSwagger
        import ("github.com/gin-gonic/gin"; "github.com/swaggo/swag")
        func WrapHandler(interface{}) gin.HandlerFunc { return func(c *gin.Context) { c.String(200, "%s", swag.Registered.ReadDoc()) } }''',
}


def folder(module):
    return next(filter(os.path.isdir, [SOURCES + module, SOURCES + re.sub(r"/v\d+$", "", module)]), None)


def manifest(module):
    """Leaves out required modules that Debian doesn't have."""
    path = f"{folder(module)}/go.mod"
    lines = open(path).readlines() if os.path.exists(path) else []
    wanted = lambda line: re.match(r"\s*(?:require )?(\S+\.\S+) v", line)
    return f"module {module}\n" + "".join(line for line in lines if not line.startswith("module ") and (not wanted(line) or folder(wanted(line)[1])))


def files(module):
    yield "go.mod", manifest(module)
    if not folder(module):
        yield "stand_in.go", STAND_INS[module]
        return
    for base, folders, names in os.walk(folder(module)):
        folders[:] = [name for name in folders if name != "testdata" and not os.path.exists(f"{base}/{name}/go.mod")]
        for path in (f"{base}/{name}" for name in names):
            # Two optional files in Gin need JSON libraries that aren't installed. Version 4 of the token library takes the place of version 5.
            if os.path.isfile(path) and not path.endswith(("_test.go", "/go.mod", "/go_json.go", "/jsoniter.go")):
                yield os.path.relpath(path, folder(module)), open(path, "rb").read().replace(b"golang-jwt/jwt/v4", b"golang-jwt/jwt/v5")


def answer(module, request):
    version, _, kind = request.rpartition(".")
    if request == "list":
        major = re.search(r"/(v\d+)$", module)
        return f"{major[1] if major else 'v1'}.99.0\n".encode()
    if kind != "zip":
        return (manifest(module) if kind == "mod" else json.dumps({"Version": version})).encode()
    packed = io.BytesIO()
    with zipfile.ZipFile(packed, "w") as archive:
        for name, content in files(module):
            archive.writestr(f"{module}@{version}/{name}", content)
    return packed.getvalue()


class Proxy(http.server.BaseHTTPRequestHandler):
    def log_message(self, *_):
        pass

    def do_GET(self):
        module, _, request = re.sub(r"(?:!|%21)(.)", lambda letter: letter[1].upper(), self.path[1:]).partition("/@v/")
        if not request or not (module in STAND_INS or folder(module)):
            return self.send_error(404)
        body = answer(module, request)
        self.send_response(200)
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body)


http.server.ThreadingHTTPServer(("127.0.0.1", int(sys.argv[1])), Proxy).serve_forever()
