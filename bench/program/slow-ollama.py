"""Answers like Ollama with llama3.2 on a laptop without a graphics card, as far as waits and memory are concerned.

Prints its port, and then a line for each complete answer. The argument is the free memory in GiB.
"""
import http.server, json, os, select, socket, sys, threading, time

LOADING, READ_PER_SECOND, WRITTEN_PER_SECOND = 8, 200, 10
turn = threading.Lock()
loaded = {"context": 0, "read": ""}


class Ollama(http.server.BaseHTTPRequestHandler):
    def log_message(self, *_):
        pass

    def work(self, seconds):
        """Ends early if nobody is waiting for the answer anymore."""
        if select.select([self.connection], [], [], seconds)[0]:
            raise ConnectionError

    def answer(self, body, status=200):
        self.send_response(status)
        self.end_headers()
        self.wfile.write(json.dumps(body).encode())

    def do_GET(self):
        self.answer({"models": [{"name": "llama3.2"}] if self.path == "/api/tags" else []})

    def do_POST(self):
        question = json.loads(self.rfile.read(int(self.headers["Content-Length"])))
        if self.path != "/api/generate":
            return self.answer({"model_info": {"general.architecture": "llama", "llama.context_length": 131072}})
        try:
            while not turn.acquire(timeout=.05):
                self.work(0)
            try:
                self.generate(question.get("prompt", ""), question.get("options", {}), question.get("keep_alive"))
            finally:
                turn.release()
        except ConnectionError:
            pass

    def generate(self, prompt, options, keep_alive):
        if keep_alive == 0:
            loaded.update(context=0, read="")
            return self.answer({})
        context = options["num_ctx"]
        if 2.3 + context * 112 / 2**20 > float(sys.argv[1]):
            return self.answer({"error": "model requires more system memory than is available"}, 500)
        if context != loaded["context"]:
            loaded.update(context=0, read="")
            self.work(LOADING)
            loaded["context"] = context
        known = len(os.path.commonprefix([loaded["read"], prompt]))
        self.work(len(prompt[known:]) / 4.2 / READ_PER_SECOND)
        loaded["read"] = prompt
        reply = "Go forward ten meters."
        if "calendar" in prompt:
            reply = '{"provider": "calendar", "action": "send", "parameters": {"title": "Lunch with Tom"}}'
        self.work(min(len(reply) / 4.2, options["num_predict"]) / WRITTEN_PER_SECOND if prompt else 0)
        self.answer({"response": reply, "done": True})
        if options["num_predict"] > 1 and prompt:
            print("answered", flush=True)


server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Ollama)
print(server.server_port, flush=True)
server.serve_forever()
