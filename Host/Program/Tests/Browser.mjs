// The host program with a fresh data folder, and Chromium to look at its page. Node.js and ChromeDriver, no packages.
import { spawn } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";

const ELEMENT = "element-6066-11e4-a52e-4f735466cecf";

/** Starts a program and resolves with the first match in what it prints. */
function start(command, options, pattern) {
  const child = spawn(command, options, { stdio: ["ignore", "pipe", "pipe"] });
  const found = new Promise((resolve, reject) => {
    let text = "";
    const read = (chunk) => {
      text += chunk;
      const match = pattern.exec(text);
      if (match) resolve(match[1]);
    };
    child.stdout.on("data", read);
    child.stderr.on("data", read);
    child.on("error", reject);
    child.on("exit", () => reject(new Error(`${command} ended: ${text}`)));
  });
  return { child, found };
}

async function stop(child) {
  if (child.exitCode === null && child.signalCode === null) {
    await new Promise((resolve) => { child.on("exit", resolve).kill(); });
  }
  // What it has started itself may live on and keep them open, and the test would wait for that.
  child.stdout.destroy();
  child.stderr.destroy();
}

let nextPort = 11000 + (process.pid * 7919) % 19000; // browsers refuse 10080

/**
 * A port that nobody else is given: of those that the system hands out itself, from 32768 on, one may be gone again before it is
 * used. Tests that run side by side look in different places.
 */
export async function findPort() {
  for (;;) {
    const port = nextPort++;
    const isFree = await new Promise((resolve) => {
      const server = createServer().on("error", () => resolve(false))
        .listen(port, "127.0.0.1", () => server.close(() => resolve(true)));
    });
    if (isFree) return port;
  }
}

export const sleep = (milliseconds) => new Promise((resolve) => setTimeout(resolve, milliseconds));

const makeKeys = (text, pause = 0) => ({ type: "key", id: "keyboard", actions: [...text].flatMap((value) => [
  { type: "keyDown", value }, { type: "keyUp", value }, { type: "pause", duration: pause }]) });

/** The machine may be busy: whatever comes at all comes in time. */
const PATIENCE = 60000;

export async function waitFor(what, condition) {
  const end = Date.now() + PATIENCE;
  for (;;) {
    const result = await condition();
    if (result) return result;
    if (Date.now() > end) throw new Error("Waited in vain for " + what);
    await sleep(50);
  }
}

export class Program {
  static async start(bin, options = []) {
    const program = new Program();
    program.folder = mkdtempSync(join(tmpdir(), "vellor-page-"));
    program.options = ["--data", program.folder, ...options];
    program.bin = bin;
    await program.restart();
    return program;
  }

  async restart(signal) {
    if (this.child) {
      if (signal) this.child.kill(signal);
      await stop(this.child);
    }
    const { child, found } = start(this.bin, ["--port", String(await findPort()), ...this.options], /http:\/\/127\.0\.0\.1:(\d+)\//);
    this.child = child;
    this.url = `http://127.0.0.1:${await found}`;
  }

  async post(path, ...calls) {
    const answer = await fetch(this.url + path, { method: "POST", body: JSON.stringify(calls) });
    if (!answer.ok) throw new Error((await answer.json()).error);
  }
  act = (...calls) => this.post("/act", ...calls);
  actOnSite = (...calls) => this.post("/instruments/act", ...calls);
  getScreen = async () => (await fetch(this.url + "/screen")).json();

  async stop() {
    await stop(this.child);
    rmSync(this.folder, { recursive: true, force: true });
  }
}

export class Browser {
  static async start(width = 1000, height = 720) {
    const browser = new Browser();
    const { child, found } = start("chromedriver", ["--port=" + await findPort()], /started successfully on port (\d+)/);
    browser.child = child;
    browser.url = `http://127.0.0.1:${await found}/session`;
    const args = ["--headless=new", "--no-sandbox", "--disable-gpu", "--hide-scrollbars", `--window-size=${width},${height}`];
    const capabilities = { alwaysMatch: { browserName: "chrome", timeouts: { script: PATIENCE }, "goog:chromeOptions": { args }, "goog:loggingPrefs": { browser: "ALL" } } };
    const { sessionId } = await browser.ask("POST", "", { capabilities }).catch(async (error) => {
      await stop(child); // or the test would never end
      throw error;
    });
    browser.url += "/" + sessionId;
    if (width < 500) await browser.resize(width, height); // no window is that narrow
    return browser;
  }

  async ask(method, path, body) {
    const answer = await fetch(this.url + path, { method, body: body && JSON.stringify(body) });
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(value.message);
    return value;
  }

  async open(url) {
    await this.ask("POST", "/url", { url });
    await this.run(`const line = document.getElementById("info");
      const keep = () => { window.said = (window.said ?? "") + line.textContent + "\\n"; };
      if (line) new MutationObserver(keep).observe(line, { childList: true });`);
  }

  run = (script, ...args) => this.ask("POST", "/execute/sync", { script, args });
  getText = (selector) => this.run("return document.querySelector(arguments[0])?.innerText ?? ''", selector);
  resize = (width, height) => this.ask("POST", "/goog/cdp/execute", {
    cmd: "Emulation.setDeviceMetricsOverride", params: { width, height, deviceScaleFactor: 1, mobile: false } });

  /** On a busy machine the page lags behind the program, and the program behind what is pressed. The office's page needs none. */
  settle = () => this.run(
    "const page = document.querySelector('script[src=\"page.js\"]'); return page && import(page.src).then(({ settle }) => settle())");

  /** Keys, mouse and fingers meet the screen that the program shows, and have done their work there when this resolves. */
  async perform(...sources) {
    await this.settle();
    await this.ask("POST", "/actions", { actions: sources });
    await this.settle();
  }

  /** By what the user reads on it. */
  async click(text, selector = "button") {
    await waitFor(`"${text}" on the page`, async () => {
      await this.settle();
      const element = await this.run(
        "return [...document.querySelectorAll(arguments[0])].find(e => !e.disabled && e.offsetParent && e.innerText.includes(arguments[1]))",
        selector, text);
      // The page may draw itself anew just now.
      return element && this.ask("POST", `/element/${element[ELEMENT]}/click`, {}).then(
        () => true, (error) => { if (!error.message.includes("stale")) throw error; });
    });
    await this.settle();
  }

  /** A mouse or a finger ("touch") presses the element for some time. */
  async press(selector, pointerType = "mouse", milliseconds = 0) {
    await this.settle(); // or it may be drawn elsewhere by then
    const { x, y } = await this.run(
      "const box = document.querySelector(arguments[0]).getBoundingClientRect();" +
      "return { x: Math.round(box.x + box.width / 2), y: Math.round(box.y + box.height / 2) }", selector);
    const actions = [
      { type: "pointerMove", duration: 0, x, y }, { type: "pointerDown", button: 0 }, { type: "pause", duration: milliseconds },
      { type: "pointerUp", button: 0 },
    ];
    await this.perform({ type: "pointer", id: pointerType, parameters: { pointerType }, actions });
  }

  /** Keys as a user types them; special ones by their WebDriver code. Who presses a key again has read its new label. */
  async type(text) {
    const reading = 450 - (Date.now() - this.lastTyped?.time);
    if (text[0] === this.lastTyped?.key && reading > 0) await sleep(reading);
    await this.perform(makeKeys(text));
    this.lastTyped = { key: text.at(-1), time: Date.now() }; // a busy browser presses late
  }

  /** As fast as a person: what is typed in one go hides what happens in between. */
  typeSlowly = (text) => this.perform(makeKeys(text, 100));

  /** A key of the keyboard that is held down sends itself again and again. */
  async holdKey(key, code) {
    const send = (type, autoRepeat) => this.ask("POST", "/goog/cdp/execute", {
      cmd: "Input.dispatchKeyEvent", params: { type, key, code: key, windowsVirtualKeyCode: code, autoRepeat } });
    await this.settle();
    for (let i = 0; i < 20; ++i) await send("rawKeyDown", i > 0);
    await send("keyUp", false);
    await this.settle();
  }

  see = (text, selector = "body") =>
    waitFor(`"${text}" to be read on the page`, async () => (await this.getText(selector)).includes(text));

  /** They go after some seconds, and a busy machine looks later. */
  seeNotice = (text) =>
    waitFor(`the notice "${text}"`, () => this.run("return (window.said ?? '').includes(arguments[0])", text));

  async takePicture(folder, name) {
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, name + ".png"), Buffer.from(await this.ask("GET", "/screenshot"), "base64"));
  }

  /** What the browser reported as wrong; 409 is a refusal that the page shows to the user. */
  getErrors = async () =>
    (await this.ask("POST", "/se/log", { type: "browser" }))
      .filter((entry) => entry.level === "SEVERE" && !entry.message.includes("status of 409"))
      .map((entry) => entry.message);

  async stop() {
    await this.ask("DELETE", "").catch(() => {});
    await stop(this.child);
  }
}
