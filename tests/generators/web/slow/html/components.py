"""components.py JSON: tests the components that no page uses, divides lists into pages, and loads every module of the project."""
from pathlib import Path

import walk


def steps():
    walk.visit("/")
    walk.field("password")  # the app only gets there if all of its imports exist
    walk.browser.get(walk.setting["pages"].replace("index.html#", "js/"))
    outcome = walk.browser.execute_async_script(Path(__file__).with_suffix(".js").read_text())
    assert outcome == "passed", outcome


walk.run(steps)
