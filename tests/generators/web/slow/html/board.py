"""board.py JSON: uses the task board, and checks that stored records and links can't harm the user."""
from urllib.parse import quote

from selenium.webdriver.common.by import By

import walk
from walk import api, click, expect, field, fill, page_text, picture, reach_backend, see, setting, until, visit

MARKUP = "\"'><img src=x onerror=alert('ran')>" + "W" * 120
SITE = setting["pages"].removesuffix("/index.html#")


def script(text, *arguments):
    return walk.browser.execute_script(text, *arguments)


def see_as_text(text=MARKUP):
    see(text)
    assert not script("return alerts + [...document.images]"), "a record became markup"


def card(number, column):
    return until(f"card {number} in {column}", lambda: walk.browser.find_element(By.CSS_SELECTOR, f"[data-column={column}] [data-task-id='{number}']"))


def drag(element, target):
    """Sends the events of a drag, because the browser's driver can't drag elements."""
    script("""const [card, target] = [arguments[0], document.querySelector(arguments[1])];
              const options = {dataTransfer: new DataTransfer(), bubbles: true, cancelable: true};
              card.dispatchEvent(new DragEvent('dragstart', options));
              if (!target.dispatchEvent(new DragEvent('dragover', options))) target.dispatchEvent(new DragEvent('drop', options));
              card.dispatchEvent(new DragEvent('dragend', options))""", element, target)


def follow_no_foreign_link():
    walk.browser.get(f"{SITE}/login.html?redirect=" + quote("javascript:alert('ran')"))
    fill(**setting["login"])
    click("Sign in")
    see("Total Tasks")
    walk.browser.get(f"{SITE}/login.html?redirect=//127.0.0.1:5173/index.html")
    see("Total Tasks")
    assert walk.browser.current_url == f"{SITE}/index.html"


def move_cards():
    api("POST", "/projecttask", {"project": None})
    api("POST", "/projecttask", {"title": MARKUP, "status": "review", "priority": MARKUP, "dueDate": "2030-01-02"})
    visit("/board")
    see("#1")
    see_as_text("Jan 2, 2030")
    picture("board")
    drag(card(1, "todo"), "#page-header")
    reach_backend(False)
    drag(card(1, "todo"), "[data-column=done]")
    see("Failed to move task")
    reach_backend(True)
    drag(card(1, "todo"), "[data-column=in_progress]")
    see("Task moved successfully")
    visit("/board")
    card(1, "in_progress")
    script("arguments[0].querySelector('button').click()", card(2, "review"))
    assert field("title").get_attribute("value") == MARKUP

    api("POST", "/projecttask", {"title": "Typed", "status": "In Progress", "priority": "High"})
    visit("/board")
    assert "red" in card(3, "in_progress").find_element(By.TAG_NAME, "span").get_attribute("class")
    script("arguments[0].querySelector('button').click()", card(3, "in_progress"))
    until("its column", lambda: field("status").get_attribute("value") == "in_progress")
    fill(title="Written")
    click("Update")
    expect("/projecttask/3", title="Written", status="In Progress")


def show_records_as_text():
    for path in "/projecttask/2", "/projecttask":
        visit(path)
        see_as_text()
    picture("long-list")
    assert script("return [...document.querySelectorAll('.nav-link-active')].map(link => link.hash)") == ["#/projecttask"]
    see("☰ List")

    visit("/project/new")
    fill(name="1969-07-20 Moon")
    field("emailVerified").click()
    click("Create")
    see("Project created successfully")
    expect("/project/1", emailVerified=True)
    see("1969-07-20 Moon")
    assert "☰ List" not in page_text(), "only tasks have a board"


def keep_the_users_form_open():
    api("POST", "/auth/register", {"email": "o@example.com", "username": "O'Hara <img src=x>", "password": "analytical"})
    visit("/settings")
    see_as_text("O'Hara <img src=x>")
    click("Edit", row="o@example.com")
    fill(email=setting["login"]["email"])
    click("Save")
    see("Failed to update user")
    assert field("username").is_displayed() and field("username").get_attribute("value") == "O'Hara <img src=x>"


def tell_of_failures():
    visit("/project/new")
    field("name")
    reach_backend(False)
    script("location.hash = '/'")
    see("Error loading project:")
    assert walk.browser.find_element(By.ID, "count-project").text == "-"
    reach_backend(True)

    visit("/project/1/edit")
    fill(name="Mars")
    script("localStorage.accessToken = localStorage.refreshToken = 'expired'")
    click("Update")
    until("the sign-in page", lambda: "login.html" in walk.browser.current_url)
    see("Session expired")
    fill(**setting["login"])
    click("Sign in")
    see("Edit Project")


def steps():
    follow_no_foreign_link()
    move_cards()
    show_records_as_text()
    keep_the_users_form_open()
    tell_of_failures()


walk.run(steps)
