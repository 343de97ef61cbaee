"""components.py JSON: runs the components that no page uses, and loads every module of the project."""
from pathlib import Path

import walk


def steps():
    walk.visit("/")
    walk.field("password")  # the shell leads there only when all its imports were found
    walk.browser.get(walk.setting["pages"].replace("index.html#", "js/"))
    outcome = walk.browser.execute_async_script(Path(__file__).with_suffix(".js").read_text())
    assert outcome == "passed", outcome


walk.run(steps)
