// VELLOR_BUILD=build/release node --test PageTest.mjs: the page in a browser, and the server's manners.
import assert from "node:assert/strict";
import { spawnSync } from "node:child_process";
import { request } from "node:http";
import { connect } from "node:net";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Browser, Program, waitFor } from "./Browser.mjs";

const build = process.env.VELLOR_BUILD;
const bin = join(build, "bin/vellor");
const pictures = join(build, "pictures");
const ESCAPE = "\uE00C";
let program;
let browser;

before(async () => {
  program = await Program.start(bin);
  browser = await Browser.start();
  await browser.open(program.url);
});
after(async () => {
  await browser?.stop();
  await program?.stop();
});

test("shows the installed applications", async () => {
  await browser.see("Applications", "#title");
  await browser.see("Plumbright", ".menu");
  await browser.takePicture(pictures, "applications");
});

test("the side panel moves the instruments", async () => {
  await browser.click("Site");
  await browser.see("GNSS rover", "#site");
  const getRover = async () => (await (await fetch(program.url + "/instruments")).json()).rover;
  const before = await getRover();
  await browser.click("N", "#site .pad button");
  await waitFor("the rover to arrive", async () => Math.abs((await getRover()).n - before.n - 1) < 0.001);
  await browser.click("Site");
});

test("refuses whoever is not its own page", async () => {
  const { port } = new URL(program.url);
  const ask = (headers) =>
    new Promise((resolve) => {
      const sent = request({ host: "127.0.0.1", port, path: "/act", method: "POST", headers }, (answer) => {
        answer.resume();
        resolve(answer.statusCode);
      });
      sent.end('[["Escape"]]');
    });
  assert.equal(await ask({ Host: "evil.example" }), 403);
  assert.equal(await ask({ Origin: "http://evil.example" }), 403);
  assert.notEqual(await ask({ Origin: program.url }), 403);
  // Every address 127.x.y.z is this machine; a server that listens on all addresses would answer here.
  const isOpen = await new Promise((resolve) => {
    const socket = connect(port, "127.0.0.2", () => resolve(true)).on("error", () => resolve(false));
    socket.unref();
  });
  assert.equal(isOpen, false);
});

test("says in one sentence why it can't start", () => {
  const { port } = new URL(program.url);
  for (const [options, reason] of [
    [["--port", port, "--data", program.folder + "/other"], /in use/],
    [["--port", "0", "--data", program.folder, "--job", "Nowhere"], /job "Nowhere"/],
    [["--port", "0", "--data", program.folder, "Nothing"], /no application "Nothing"/],
  ]) {
    const { status, stderr } = spawnSync(bin, options, { encoding: "utf8", timeout: 10000 });
    assert.equal(status, 1);
    assert.match(stderr, reason);
    assert.equal(stderr.trim().split("\n").length, 1);
  }
});

test("works without errors and on a small screen", async () => {
  await browser.type(ESCAPE);
  await browser.see("Plumbright", ".menu");
  await browser.resize(360, 640);
  assert.ok(await browser.run("return document.documentElement.scrollWidth <= innerWidth"));
  await browser.resize(1000, 720);
  assert.deepEqual(await browser.getErrors(), []);
});
