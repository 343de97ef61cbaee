"""walk.py JSON: uses a frontend for the bookshop like a person would, in headless Chromium and with its running backend.

It finds controls by their text, never by a framework's markup. JSON contains the differences from
DEFAULTS. If QUORIN_PICTURES is set, a wide and a narrow picture of every page is saved in that folder.
"""
import json
import os
import re
import sys
import time
import urllib.request
from http.client import HTTPException
from pathlib import Path

from selenium import webdriver
from selenium.common.exceptions import WebDriverException
from selenium.webdriver.common.action_chains import ActionChains
from selenium.webdriver.common.actions.wheel_input import ScrollOrigin
from selenium.webdriver.chrome.service import Service
from selenium.webdriver.common.by import By
from selenium.webdriver.common.keys import Keys
from selenium.webdriver.support.ui import WebDriverWait

import stand_in

DEFAULTS = {
    "login": None,  # the administrator's email and password
    "hasDashboard": True,
    "sources": None,  # the folder with the website's code. If set, only the development server's own features are tried
    "port": 3000,  # the backend's port
    "standIn": False,  # this script starts its own backend
    "isSnakeCase": False,
    "pages": "http://localhost:5173",  # precedes the path of a page
    "chart": ".recharts-surface, canvas",
    "refetches": True,  # loads an open record again when its window becomes active
    "timesOut": True,  # cancels a request that isn't answered
    "refreshesOnReload": True,  # refreshes an expired token; otherwise, only while a page is open
    "keepsSession": False,  # if the backend is down when the page is reloaded
    "hasQuietConsole": False,  # scripts must not report errors
    "confirm": None,  # the button in the framework's own dialog; otherwise, the browser asks
    "words": {},  # texts in this script, and what this framework shows instead
}
setting = {**DEFAULTS, **json.loads(sys.argv[1])}
opener = urllib.request.build_opener(urllib.request.ProxyHandler({}))
browser = token = None


def spell(name):
    return re.sub("[A-Z]", lambda capital: "_" + capital[0].lower(), name) if setting["isSnakeCase"] else name


def api(method, path, body=None):
    headers = {"Content-Type": "application/json", "Authorization": f"Bearer {token}"}
    request = urllib.request.Request(f"http://127.0.0.1:{setting['port']}/api{path}", body and json.dumps(body).encode(), headers, method=method)
    return json.load(opener.open(request))["data"]


def until(what, condition):
    return WebDriverWait(browser, 90, 0.1, [WebDriverException]).until(lambda _: condition(), what)


def word(text):
    return setting["words"].get(text, text)


def page_text():
    """Includes the page's alerts, and "valueMissing" while the browser itself asks for a value."""
    return browser.find_element(By.TAG_NAME, "body").text + browser.execute_script(
        "return alerts + (document.activeElement.validity?.valueMissing ? 'valueMissing' : '')")


def see(text):
    until(f"the text {text}", lambda: word(text) in page_text())


def visit(path):
    """Always loads the page, even if only the part after # is different."""
    if "#" in setting["pages"] + path:
        browser.get("about:blank")
    browser.get(setting["pages"] + path)


def click(text, row="", within=""):
    """Clicks a visible control with a script, because a toast may cover it. If the text ends with *, the control's text only has to begin with it."""
    within = f"//tr[contains(., '{row}')]" if row else within
    fits = f"starts-with(normalize-space(.), '{word(text)[:-1]}')" if word(text).endswith("*") else f"normalize-space(.) = '{word(text)}'"
    xpath = f"{within}//*[self::button or self::a][{fits}]"
    script = """const control = arguments[0].find(control => control.checkVisibility());
                control?.click();
                return Boolean(control)"""
    # If the click opens a dialog of the browser's, the script returns None.
    until(f"the control {text}", lambda: browser.execute_script(script, browser.find_elements(By.XPATH, xpath)) is not False)


def confirm():
    if setting["confirm"]:
        click(setting["confirm"], within="//*[@role = 'dialog']")
    else:
        until("a question", lambda: browser.switch_to.alert).accept()


def field(label):
    """Finds a visible field by its label or its placeholder."""
    script = """const fits = text => text.replace(/[\\s*]/g, '').toLowerCase() === arguments[0];
                const label = [...document.querySelectorAll('label')].find(label => fits(label.textContent));
                return label ? label.control ?? label.parentElement.querySelector('input')
                             : [...document.querySelectorAll('input')].find(input => fits(input.placeholder) && input.checkVisibility())"""
    return until(f"the field {label}", lambda: browser.execute_script(script, word(label).replace(" ", "").lower()))


def fill(**texts):
    for label, text in texts.items():
        field(label).send_keys(Keys.CONTROL, "a", Keys.NULL, text)


def choose(label, *names):
    """Chooses the records with these names, for a reference or a list of references."""
    script = """const label = [...document.querySelectorAll('label')].find(label => label.textContent.replace(/[\\s*]/g, '').toLowerCase() === arguments[0]);
                const choice = [...label.parentElement.querySelectorAll('option, label')].find(choice => choice.textContent.trim() === arguments[1]);
                choice.selected = true;
                choice.closest('select')?.dispatchEvent(new Event('change', {bubbles: true}));
                choice.control?.click();
                return true"""
    for name in names:
        until(f"{name} under {label}", lambda: browser.execute_script(script, label, name))


def expect(path, **values):
    until(f"{path} with {values}", lambda: {spell(key): value for key, value in values.items()}.items() <= api("GET", path).items())


def reach_backend(is_reached):
    """Blocks both the direct connection and a development server's proxy if it's False."""
    browser.execute_cdp_cmd("Network.enable", {})
    proxied = re.match("http://[^/]+", setting["pages"])[0] + "/api/*"
    browser.execute_cdp_cmd("Network.setBlockedURLs", {"urls": [] if is_reached else [f"*:{setting['port']}/*", proxied]})


def picture(name):
    if folder := os.environ.get("QUORIN_PICTURES"):
        for width in 390, 1280:
            browser.set_window_size(width, 900)
            until("a still page", lambda: browser.execute_async_script(
                "requestAnimationFrame(() => arguments[0](!document.getAnimations().some(a => a instanceof CSSTransition)))"))
            browser.save_screenshot(f"{folder}/{name}-{width}.png")


def sign_in():
    visit("/author/new")
    fill(email=setting["login"]["email"], password="a wrong one")
    click("Sign in")
    see("Invalid")
    picture("login")
    fill(password=setting["login"]["password"])
    click("Sign in")
    field("born")


def work_with_records():
    visit("/book/new")
    see("None yet")
    visit("/author/new")
    fill(name="   ")
    click("Create")
    see("Name is required")
    fill(name="Ada <b>King</b>")
    click("Create")
    see("Ada <b>King</b>")

    visit("/book/new")
    fill(title="Notes", pages=Keys.TAB)
    choose("author", "Ada <b>King</b>")
    click("Create")
    see("Pages is required")
    picture("form")
    fill(pages="66", unitPrice="9.5")
    click("Create")
    until("the book", lambda: api("GET", "/book"))
    expect("/book/1", title="Notes", author=1, pages=66, unitPrice=9.5, published=None)
    visit("/book/1")
    see("9.5")

    store_what_was_typed()

    before = api("POST", "/book", {"title": "Sketch", "author": 1, "pages": 3, "published": "1843-09-01T13:30:00"})
    visit("/book")
    see("Sketch")
    picture("list")
    click("Edit", row="Sketch")
    until("the day", lambda: field("published").get_attribute("value") == "1843-09-01")
    fill(title="Sketch II", pages="81-234")
    click("Update")
    until("an objection to 81-234", lambda: browser.execute_script("return document.activeElement.validity?.badInput"))
    fill(pages="3")
    click("Update")
    expect("/book/2", title="Sketch II", unitPrice=None, published=before["published"])

    visit("/author/1/edit")
    until("the name", lambda: field("name").get_attribute("value"))
    if setting["standIn"]:
        choose("favorites", "Notes")
    else:
        api("PUT", "/author/1", {"favorites": [1]})  # somebody else chooses "Notes" at the same time
    choose("favorites", "Sketch II")
    click("Update")
    expect("/author/1", favorites=[1, 2], born=None)
    visit("/author/1")
    see("Notes, Sketch II")
    picture("detail")

    gone = api("POST", "/author", {"name": "Ada <b>King</b>", "email": "ada@example.com"})["id"]
    visit("/book/new")
    fill(title="Refused", pages="1")
    choose("author", "Ada <b>King</b> ada@example.com")
    api("DELETE", f"/author/{gone}")
    click("Create")
    see("Failed to create book")
    assert field("title").get_attribute("value") == "Refused"

    api("POST", "/book", {"title": "Spare", "author": 1, "pages": 1})
    visit("/book")
    click("Delete", row="Spare")
    confirm()
    until("the deletion", lambda: "Notes" in page_text() and "Spare" not in page_text() and len(api("GET", "/book")) == 2)


def store_what_was_typed():
    """The mouse wheel and the browser's number format must not change a number, and a date must not be in the year 26."""
    visit("/book/1/edit")
    until("the title", lambda: field("title").get_attribute("value"))
    fill(pages="45", unitPrice="1250,125", published="12312026")
    field("pages").click()
    for _ in range(2):
        ActionChains(browser).scroll_from_origin(ScrollOrigin.from_element(field("pages")), 0, 100).perform()
    click("Update")
    expect("/book/1", pages=45, unitPrice=1250.125)
    visit("/book/1/edit")
    until("the title", lambda: field("title").get_attribute("value"))
    field("title").send_keys(Keys.CONTROL, "a", Keys.NULL, "35,50 EUR", Keys.CONTROL, "a", "x")
    field("unitPrice").send_keys(Keys.CONTROL, "a", "v")
    fill(title="Notes", published="123126", pages="1,250")
    see("= 1250")
    click("Update")
    until("an objection to the year 26", lambda: browser.execute_script("return document.activeElement.validity?.rangeUnderflow"))
    fill(published="12312026")
    click("Update")
    expect("/book/1", pages=1250, unitPrice=35.5)
    api("PUT", "/book/1", {"title": "Notes", "pages": 66, spell("unitPrice"): 9.5})


def return_to_the_list():
    """A long list must keep its page and scroll position, and a new record must be visible."""
    volumes = [api("POST", "/book", {"title": f"Volume {number}.", "author": 1, "pages": 1984})["id"] for number in range(98)]
    authors = [api("POST", "/author", {"name": name})["id"] for name in ["İzmir", *map(str, range(20))]]
    visit("/book")
    see("1–50 of 100")
    see("Ada <b>King</b>")
    requests = browser.execute_script("return performance.getEntriesByType('resource').map(r => r.name)")
    assert not [url for url in requests if re.search("/api/(book|author)$", url)], "whole lists were loaded"
    browser.execute_script("scrollTo(0, 1500)")
    click("Next")
    see("51–100 of 100")
    see("1984")
    until("the top of the page", lambda: browser.execute_script("return scrollY") == 0)
    picture("second-page")
    place = browser.execute_script("scrollTo(0, 1500); return scrollY")
    assert place > 1000
    def is_back():
        return "51–100 of 100" in page_text() and abs(browser.execute_script("return scrollY") - place) < 2
    click("Edit", row="Volume 9.")
    field("pages")
    browser.back()
    until("the place in the list", is_back)
    browser.back()
    until("the place on the first page", lambda: "1–50 of 100" in page_text() and abs(browser.execute_script("return scrollY") - 1500) < 2)
    browser.forward()
    until("the second page", is_back)
    click("Edit", row="Volume 9.")
    fill(pages="2")
    click("Update")
    see("Book updated successfully")
    until("the place in the list again", is_back)
    click("Delete", row="Volume 9.")
    confirm()
    until("the deletion", lambda: "Volume 9." not in page_text())
    assert abs(browser.execute_script("return scrollY") - place) < 100

    browser.execute_script("scrollTo(0, 0)")
    click("Add New")
    fill(title="The latest", pages="1")
    until("a search among many", lambda: browser.find_element(By.CSS_SELECTOR, "[type=search]")).send_keys("izmir")
    choose("author", "İzmir")
    click("Create")
    see("Book created successfully")
    until("the new record", lambda: browser.execute_script(
        "return [...document.querySelectorAll('td')].find(cell => cell.textContent === 'The latest').getBoundingClientRect().bottom < innerHeight"))
    click("Next")
    see("51–100 of 100")
    for number in [*volumes, volumes[-1] + 1]:
        if number != volumes[9]:
            api("DELETE", f"/book/{number}")
    return_to_the_window()
    until("the page before", lambda: "Notes" in page_text() and "Volume" not in page_text())
    for number in authors:
        api("DELETE", f"/author/{number}")


def jump_between_records():
    """Uses the history to go from one record's form directly to another's."""
    visit("/book")
    click("Edit", row="Notes")
    click("Cancel")
    click("Edit", row="Sketch II")
    until("the second book", lambda: field("title").get_attribute("value") == "Sketch II")
    browser.execute_script("history.go(-2)")
    until("the first book", lambda: field("title").get_attribute("value") == "Notes")


def return_to_the_window():
    """An hour later, the page becomes visible again. Phones may not report that the window has the focus."""
    browser.execute_script("""const now = Date.now;
                              Date.now = () => now() + 3600e3;
                              document.dispatchEvent(new Event('visibilitychange', {bubbles: true}))""")


def update_an_open_list():
    """A laptop that has just woken up may not be online yet."""
    visit("/book")
    see("Notes")
    added = api("POST", "/book", {"title": "Overnight", "author": 1, "pages": 1})["id"]
    reach_backend(False)
    return_to_the_window()
    see("Error loading data")
    reach_backend(True)
    return_to_the_window()
    see("Overnight")
    api("DELETE", f"/book/{added}")


def keep_what_was_typed():
    """The input must not be lost when somebody else changes the record, or when the backend is down."""
    grace = api("POST", "/author", {"name": "Grace"})["id"]
    visit("/book/1/edit")
    until("the title", lambda: field("title").get_attribute("value"))
    fill(title="Notes I")
    choose("author", "Grace")
    for _ in range(2):
        browser.refresh()
        until("the title again", lambda: field("title").get_attribute("value") == "Notes I")
    field("title").send_keys("I")
    api("PUT", "/book/1", {"title": "Theirs", "pages": 67})
    browser.execute_script("performance.clearResourceTimings()")
    return_to_the_window()
    if setting["refetches"]:
        until("the newer record", lambda: browser.execute_script("return performance.getEntriesByType('resource').some(r => r.name.endsWith('/book/1'))"))

    reach_backend(False)
    click("Update")
    see("Failed to update book")
    see("No response from the server")
    reach_backend(True)
    click("Update")
    expect("/book/1", title="Notes II", pages=67, unitPrice=9.5, author=grace)
    api("PUT", "/book/1", {"author": 1})
    api("DELETE", f"/author/{grace}")

    for button, title in (None, "Discarded"), ("Cancel", "Notes II"):
        visit("/book/1/edit")
        until("the title", lambda: field("title").get_attribute("value"))
        fill(title="Discarded")
        if button:
            click(button)
            see("Sketch II")
        visit("/book/1/edit")
        until(f"the title {title}", lambda: field("title").get_attribute("value") == title)

    visit("/book/99/edit")
    see("Error loading data")
    visit("/no/such/page/here")
    see("Page not found")
    picture("not-found")


def outlast_bad_answers():
    """The backend responds with error pages, even with status 200, or not at all."""
    for fault in [502, 200] + ["silence"] * setting["timesOut"]:
        visit("/book/1/edit")
        until("the title", lambda: field("title").get_attribute("value"))
        fill(title="Unsaved")
        stand_in.fault = fault
        click("Update")
        see("Failed to update book")
        see("needs a server")
        assert field("title").get_attribute("value") == "Unsaved"
        stand_in.fault = None

    visit("/book")
    see("Notes")
    stand_in.fault = 200
    click("Delete", row="Notes")
    confirm()
    see("Failed to delete book")
    visit("/book")
    see("Error loading data")
    stand_in.fault = None


def outlast_an_older_server():
    """The server was started before the field "status" was added, and ignores it. Later, it doesn't even know books."""
    stand_in.unknown = "status"
    visit("/book/new")
    fill(title="Newer", pages="1", status="lent")
    choose("author", "Ada <b>King</b>")
    click("Create")
    see("Everything is saved except Status")
    see("Book created successfully")
    stand_in.unknown = None
    api("DELETE", f"/book/{api('GET', '/book')[-1]['id']}")

    stand_in.fault = 404
    visit("/book")
    see("Restart the server")
    stand_in.fault = None


def see_start_page():
    """The list of the first entity arrives last."""
    delay = browser.execute_cdp_cmd("Page.addScriptToEvaluateOnNewDocument", {"source": """{
        const {open, send} = XMLHttpRequest.prototype;
        XMLHttpRequest.prototype.open = function (method, url, ...rest) {
            if (/\\/author\\b/.test(url)) this.send = body => setTimeout(() => send.call(this, body), 1000);
            open.call(this, method, url, ...rest);
        }}"""})
    visit("/")
    browser.execute_cdp_cmd("Page.removeScriptToEvaluateOnNewDocument", delay)
    see("Total Books" if setting["hasDashboard"] else "Ada <b>King</b>")
    if setting["hasDashboard"]:
        until("a chart", lambda: browser.find_elements(By.CSS_SELECTOR, setting["chart"]))
        picture("dashboard")
        assert "T13:30" not in page_text(), "an axis shows a raw timestamp"


def expire_access_token():
    spoiled = browser.execute_script(r"""
        let spoiled = false;
        for (const key of Object.keys(localStorage).filter(key => !/refresh/i.test(key))) {
            const text = localStorage[key];
            localStorage[key] = text.replace(/(?<=^|"accessToken":")eyJ[\w.-]+/, 'expired');
            spoiled ||= localStorage[key] !== text;
        }
        return spoiled""")
    assert spoiled, "no access token is stored"


def expire_tokens():
    browser.execute_script(r"for (const key of Object.keys(localStorage)) localStorage[key] = localStorage[key].replace(/eyJ[\w.-]+/g, 'expired')")


def outlast_the_access_token():
    """Does it twice, because the second refresh fails if the new token from the first one was lost."""
    for _ in range(2):
        visit("/author/new")
        field("born")
        expire_access_token()
        if setting["refreshesOnReload"]:
            visit("/")
        else:
            browser.find_element(By.PARTIAL_LINK_TEXT, "Dashboard").click()
        see("Total Books")


def outlast_another_tab():
    """The other tab has already used the refresh token. It stores the new tokens after this tab's refresh was refused."""
    visit("/author/new")
    field("born")
    expire_access_token()
    used = re.search(r"refreshToken\W+(eyJ[\w.-]+)", browser.execute_script("return JSON.stringify(localStorage)"))[1]
    newer = api("POST", "/auth/refresh", {"refreshToken": used})
    other_tab = browser.execute_cdp_cmd("Page.addScriptToEvaluateOnNewDocument", {"source": """
        new PerformanceObserver(requests => {
            if (!requests.getEntries().some(({name}) => name.endsWith('/refresh'))) return;
            for (const key of Object.keys(localStorage))
                localStorage[key] = localStorage[key].replace('expired', '%s').replace('%s', '%s');
        }).observe({type: 'resource'})""" % (newer["accessToken"], used, newer["refreshToken"])})
    visit("/")
    see("Total Books")
    browser.execute_cdp_cmd("Page.removeScriptToEvaluateOnNewDocument", other_tab)


def outlast_an_outage():
    """The backend is down when the stored token is first checked."""
    reach_backend(False)
    visit("/author/new")
    see("could not be reached")
    reach_backend(True)
    visit("/author/new")
    field("born")


def lose_the_session():
    """After a refused refresh, there must not be a second one, and signing in must lead back to the page."""
    browser.execute_script("for (const key of Object.keys(localStorage)) localStorage[key] = 'expired'")
    visit("/book/1")
    fill(**setting["login"])
    assert browser.execute_script("return performance.getEntriesByType('resource').filter(r => r.name.endsWith('/refresh')).length") <= 1
    click("Sign in")
    see("9.5")


def log_in_again(account=None):
    until("the login page", lambda: "redirect=" in browser.current_url)
    fill(**(account or setting["login"]))
    click("Sign in")


def keep_the_form_during_a_login():
    """Restores what was typed, but not what somebody else has changed in the meantime."""
    visit("/author/new")
    fill(name="Grace")
    choose("favorites", "Notes II")
    expire_tokens()
    click("Create")
    log_in_again()
    until("the name", lambda: field("name").get_attribute("value") == "Grace")
    click("Create")
    until("the author", lambda: {"name": "Grace", "favorites": [1]}.items() <= api("GET", "/author")[-1].items())

    visit("/book/1/edit")
    until("the title", lambda: field("title").get_attribute("value"))
    fill(title="Unsaved")
    api("PUT", "/book/1", {"pages": 68})
    expire_tokens()
    click("Update")
    log_in_again()
    until("the new title", lambda: field("title").get_attribute("value") == "Unsaved")
    click("Update")
    expect("/book/1", title="Unsaved", pages=68)


def hide_the_form_from(account):
    visit("/author/new")
    fill(name="Private")
    expire_tokens()
    click("Create")
    log_in_again(account)
    field("born")
    assert field("name").get_attribute("value") == ""


def manage_users():
    visit("/settings")
    see("User Management")
    click("Add User")
    picture("settings")
    account = {"email": "ada@example.com", "password": "analytical"}
    fill(email=account["email"], username="ada")
    browser.find_element(By.CSS_SELECTOR, "input[type=password]").send_keys(account["password"])
    click("Create User")
    click("Edit", row=account["email"])
    fill(username="countess")
    click("Update User")
    until("the new name", lambda: "countess" in [user["username"] for user in api("GET", "/users")])
    until("the list without a form", lambda: "countess" in page_text() and "Add New User" not in page_text())
    api("POST", "/auth/login", account)  # the empty field hasn't changed the password
    if setting["keepsSession"]:
        hide_the_form_from(account)
        visit("/settings")
    click("Logout")
    field("password")


def forget_the_password():
    click("Forgot your password?")
    see("Reset your password")
    fill(emailAddress=setting["login"]["email"])
    picture("forgot")
    click("Send reset link")
    see("Ask an administrator")

    visit("/reset-password?token=forged")
    fill(newPassword="a longer one", confirmNewPassword="another one")
    click("Reset password")
    see("Passwords do not match")
    picture("reset")
    fill(confirmNewPassword="a longer one")
    click("Reset password")
    until("the refusal", lambda: "do not match" not in page_text())
    assert field("newPassword").get_attribute("value") == "a longer one"


def walk():
    if setting["login"]:
        sign_in()
    work_with_records()
    return_to_the_list()  # comes early, because Chrome removes entries from a long history
    jump_between_records()
    update_an_open_list()
    keep_what_was_typed()
    if setting["standIn"]:
        outlast_bad_answers()
        outlast_an_older_server()
        assert not stand_in.server_requests
    see_start_page()
    if setting["login"]:
        outlast_the_access_token()
        outlast_another_tab()
        if setting["keepsSession"]:
            outlast_an_outage()
            lose_the_session()
            keep_the_form_during_a_login()
        manage_users()
        forget_the_password()


def glance():
    """Tries repeatedly, because a development server reloads the page whenever it finds another package, and then the input is lost."""
    def is_signed_in():
        if "Total Books" in page_text():
            return True
        for name, text in setting["login"].items():
            browser.find_element(By.CSS_SELECTOR, f"input[type={name}]").send_keys(Keys.CONTROL, "a", Keys.NULL, text)
        browser.find_element(By.CSS_SELECTOR, "[type=submit]:enabled").click()

    visit("/")
    until("the dashboard", is_signed_in)
    type_during_updates()


def type_during_updates():
    """When several files change, the server updates the open page for each of them."""
    visit("/book/new")
    typed = "Unsaved"
    fill(title=typed)
    module = next(Path(setting["sources"]).rglob("api/book*.ts"))
    for number in "12345":
        browser.execute_script("performance.clearResourceTimings()")
        opened = browser.execute_script("return performance.timeOrigin")
        for _ in range(2):
            module.write_text(module.read_text() + "\n")
            time.sleep(0.1)
        until("an update", lambda: browser.execute_script(
            "return performance.timeOrigin !== arguments[0] || performance.getEntriesByType('resource').length", opened))
        until(f"the text {typed}", lambda: field("title").get_attribute("value") == typed)
        until("a field that isn't being replaced", lambda: field("title").send_keys(number) is None)
        typed += number


def await_the_pages():
    """It isn't enough that the port is open: a development server may open it for a moment, to check that it's free, long before it's ready."""
    WebDriverWait(None, 300, 0.2, [OSError, HTTPException]).until(lambda _: opener.open(urllib.request.Request(setting["pages"], headers={"Accept": "text/html"})), "the server of the pages")


def script_errors():
    """The errors in the console, except failed requests, which this script causes on purpose."""
    entries = [entry for entry in browser.get_log("browser") if entry["level"] == "SEVERE" and entry["source"] != "network"]
    return [entry["message"] for entry in entries if "API Error:" not in entry["message"]]


def run(steps):
    global browser, token
    await_the_pages()
    options = webdriver.ChromeOptions()
    for argument in "--headless=new", "--no-sandbox", "--no-proxy-server", "--disable-dev-shm-usage", "--window-size=1280,900":
        options.add_argument(argument)
    browser = webdriver.Chrome(service=Service("/usr/bin/chromedriver"), options=options)
    try:
        browser.execute_cdp_cmd("Page.addScriptToEvaluateOnNewDocument", {"source": "alerts = ''; alert = text => alerts += text"})
        if setting["standIn"]:
            stand_in.start(setting["port"])
        if setting["login"]:
            token = api("POST", "/auth/login", setting["login"])["accessToken"]
        steps()
        if setting["hasQuietConsole"]:
            assert not (errors := script_errors()), errors
    except Exception:
        print(browser.current_url, page_text(), *browser.get_log("browser"), sep="\n")
        raise
    finally:
        browser.quit()


if __name__ == "__main__":
    run(glance if setting["sources"] else walk)
