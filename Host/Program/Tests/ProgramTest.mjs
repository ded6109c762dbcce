// VELLOR_BUILD=build/release node --test ProgramTest.mjs: the program as scripts, cards and other programs treat it.
import assert from "node:assert/strict";
import { spawn, spawnSync } from "node:child_process";
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, renameSync, rmSync, statSync, symlinkSync, writeFileSync } from "node:fs";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { Program, sleep, waitFor } from "./Browser.mjs";

const bin = join(process.env.VELLOR_BUILD, "bin/vellor");
let program;

before(async () => { program = await Program.start(bin); });
after(() => program?.stop());

const get = async (path, of = program) => (await fetch(of.url + path)).json();
const post = async (path, body, of = program) => {
  const answer = await fetch(of.url + path, { method: "POST", body: typeof body === "string" ? body : JSON.stringify(body) });
  return { status: answer.status, ...(await answer.json()) };
};
const choose = async (title, of = program) => {
  const { items } = await of.getScreen();
  await of.act(["Item", items.find((item) => item.title === title).id]);
};
const leaveAll = async (of = program) => {
  for (let screen; !(screen = await of.getScreen()).items?.some((item) => item.group);) await post("/act", [["Escape"]], of);
};

test("a first start that was interrupted is repeated", async () => {
  const data = mkdtempSync(join(tmpdir(), "vellor-first-"));
  const jobs = join(data, "Internal/Jobs");
  // What starts of earlier versions left behind,
  mkdirSync(join(jobs, "Sample/Images"), { recursive: true });
  mkdirSync(join(jobs, "Sample road"));
  mkdirSync(join(data, "Internal/Data"));
  writeFileSync(join(data, "Internal/Data/South front.dxf"), "");
  // and what kills at other moments do.
  for (const moment of [60, 110, 170, 250]) {
    const child = spawn(bin, ["--port", "0", "--data", data], { stdio: "ignore" });
    await sleep(moment);
    child.kill("SIGKILL");
    await new Promise((resolve) => child.on("exit", resolve));
  }
  const started = await Program.start(bin, ["--data", data]);
  try {
    await choose("Points", started);
    assert.equal((await started.getScreen()).ctrls[0].rowCount, 11);
    await leaveAll(started);
    assert.deepEqual(readdirSync(jobs).sort(), ["Levels", "Sample", "Sample UTM", "Sample design", "Sample road", "Sample terrain", "Sample tunnel"]);
    assert.ok(statSync(join(data, "Internal/Data/South front.dxf")).size > 0);
  } finally {
    await started.stop();
    rmSync(data, { recursive: true });
  }
});

test("a sample job keeps what lies in it, whatever it lacks", async () => {
  const data = mkdtempSync(join(tmpdir(), "vellor-kept-"));
  const jobs = join(data, "Internal/Jobs");
  const start = async (use) => {
    const started = await Program.start(bin, ["--data", data]);
    await use(started).finally(() => started.stop());
  };
  try {
    await start(async (started) => {
      await choose("Points", started);
      for (let left; (left = (await started.getScreen()).ctrls[0].rowCount) > 0;) {
        await post("/act", [["Key", 3]], started);
        await post("/act", [["Key", 0]], started);
        assert.ok((await started.getScreen()).ctrls[0].rowCount < left);
      }
    });
    const report = join(jobs, "Sample/Report.html");
    writeFileSync(report, "mine");
    writeFileSync(join(jobs, "Sample design/My wall.sdb"), "mine");
    rmSync(join(jobs, "Sample design/Sample design.job"));
    await start(async (started) => {
      await choose("Points", started);
      assert.equal((await started.getScreen()).ctrls[0].rowCount, 0);
    });
    assert.equal(readFileSync(report, "utf8"), "mine");
    assert.equal(readFileSync(join(jobs, "Sample design/My wall.sdb"), "utf8"), "mine");
    assert.ok(existsSync(join(jobs, "Sample design/Sample design.job")));
  } finally {
    rmSync(data, { recursive: true });
  }
});

test("a job that was closed stays closed, also when it was the first one of all", async () => {
  const started = await Program.start(bin, ["--job", "Levels"]);
  try {
    await choose("Levels", started);
    await started.act(["Key", 2]);
    started.options.splice(-2);
    await started.restart();
    assert.equal((await started.getScreen()).items[0].title, "No job");
  } finally {
    await started.stop();
  }
});

test("without a place for the data it ends with one sentence", () => {
  const { status, stderr } = spawnSync(bin, ["--port", "0", "--data", "/proc/nowhere"], { encoding: "utf8", timeout: 60000 });
  assert.equal(status, 1);
  assert.match(stderr, /^Nothing can be stored in the folder \/proc\/nowhere\..*\n$/);
  assert.ok(!existsSync("/Sample") && !existsSync("/Sample road"));
});

test("a script goes on when its call opens a question", async () => {
  await choose("Fastsoil");
  await program.act(["Key", 0]);
  const opened = await post("/act", [["Enter", 10, "0"], ["Key", 0]]);
  assert.match(opened.message, /scale factor/);
  assert.deepEqual(await post("/act", [["Key", 3]]), { status: 200 });
  assert.equal((await program.getScreen()).message, null);
  await leaveAll();
});

test("a surveyor works in a job of his own", async () => {
  const getJob = async () => (await get("/status")).job;
  await choose("Sample");
  await program.act(["Key", 1], ["Enter", 1, "Main Street 5"], ["Key", 0]);
  assert.equal(await getJob(), "Main Street 5");
  await choose("Plumbright");
  await program.act(["Key", 0]);
  await leaveAll();
  await choose("Main Street 5");
  await program.act(["Key", 2]);
  await program.restart();
  assert.equal(await getJob(), "", "or the next day would be measured into the sample job");
  await choose("Plumbright");  // would store nothing
  assert.equal((await program.getScreen()).title, "Jobs");
  await program.act(["Choose", "#0", "Sample"], ["Key", 0]);
  assert.equal(await getJob(), "Sample");

  for (const [unit, more, expected] of [
    ["US survey feet", [], "3280.833"], // 1000 m
    ["US survey feet", [["Choose", "#3", "0.0"]], "3280.8"],
    ["US survey feet and inches", [["Choose", "#4", "1/16"]], "332' 0 1/4\""], // 101.2 m
  ]) {
    await choose("Units");
    await program.act(["Choose", "#0", unit], ...more, ["Key", 0]);
    await program.restart();
    await choose("Points");
    const { ctrls: [{ rows }] } = await program.getScreen();
    assert.ok(rows.flatMap(({ cells }) => cells).includes(expected), `${expected} in ${JSON.stringify(rows)}`);
    await leaveAll();
  }
  await choose("Units");
  await program.act(["Choose", "#0", "Metres"], ["Choose", "#3", "0.000"], ["Key", 0]);
});

test("each job keeps its control job, a new one is its own", async () => {
  const seesControlJob = async (name) =>
    assert.equal((await program.getScreen()).items[0].text.split("Control job: ")[1], name);
  await choose("Sample");
  await program.act(["Key", 1], ["Enter", 1, "Wall"], ["Key", 0]);
  await seesControlJob("Wall");
  await choose("Wall");
  await program.act(["Key", 1], ["Enter", 1, "House"], ["Choose", 5, "Levels"], ["Key", 0]);
  await seesControlJob("Levels");
  for (const [former, job, control] of [["House", "Sample", "Sample design"], ["Sample", "Wall", "Wall"], ["Wall", "House", "Levels"],
    ["House", "Levels", "Levels"], ["Levels", "Sample", "Sample design"]]) {
    await choose(former);
    await program.act(["Choose", "#0", job], ["Key", 0]);
    await seesControlJob(control);
  }
  await post("/instruments/controller", { sdCard: true });
  await choose("Sample");
  await program.act(["Key", 1], ["Enter", 1, "Plan"], ["Choose", 4, "SD card"], ["Key", 0]);
  await choose("Plan");
  await program.act(["Key", 1], ["Enter", 1, "Site"], ["Choose", 4, "Internal memory"], ["Choose", 5, "Plan"], ["Key", 0]);
  for (const [sdCard, control] of [[true, "Plan"], [false, "Site"], [true, "Plan"]]) {
    await post("/instruments/controller", { sdCard });
    await choose("Site");
    await program.act(["Choose", "#0", "Sample"], ["Key", 0]);
    await choose("Sample");
    await program.act(["Choose", "#0", "Site"], ["Key", 0]);
    await seesControlJob(control);
  }
  await choose("Site");
  await program.act(["Choose", "#0", "Sample"], ["Key", 0]);
});

test("tells which instrument measures, whichever is active", async () => {
  const getInstrument = async () => (await get("/status")).instrument;
  const [receiver, totalStation] = [1, 2];
  for (const active of [totalStation, receiver]) {
    await post("/instruments/active", active);
    await choose("Pulse");
    assert.equal(await getInstrument(), receiver);
    await leaveAll();
    await choose("Plumbright");
    assert.equal(await getInstrument(), totalStation);
    await leaveAll();
    assert.equal(await getInstrument(), active);
  }
  await post("/instruments/active", totalStation);
});

test("what the instruments were set to survives a power cut", async () => {
  const find = async (label) => (await program.getScreen()).ctrls.find((ctrl) => ctrl.label === label);
  const enter = async (label, text) => program.act(["Enter", (await find(label)).place, text]);
  const [receiver, totalStation] = [1, 2];
  await choose("Feedcast");
  await program.act(["Tab", 0]);
  await enter("Prism height", "1.3");
  await leaveAll();
  await choose("Pulse");
  await enter("Antenna height", "1.7");
  await leaveAll();
  await program.actOnSite(["SetUpStation", "S7"], ["Carry", "station", 3, 0, 0]);
  const { e } = (await get("/instruments")).station;
  await post("/instruments/active", receiver);
  await choose("Plumbright");  // measures with a height of its own

  await program.restart("SIGKILL");
  assert.equal((await get("/instruments")).active, receiver);
  assert.equal((await get("/instruments")).station.id, "S7");
  assert.equal((await get("/instruments")).station.e, e, "it stays where it was carried");
  await choose("Feedcast");
  await program.act(["Tab", 0]);
  assert.equal((await find("Prism height")).text, "1.300");
  await enter("Prism height", "0");
  await leaveAll();
  await choose("Pulse");
  assert.equal((await find("Antenna height")).text, "1.700");
  await enter("Antenna height", "2");
  await leaveAll();
  await post("/instruments/active", totalStation);

  await program.actOnSite(["SetUpStation", ""]);
  await program.restart();
  assert.equal((await get("/instruments")).station.id, "", "nobody has set it up since");
  await program.actOnSite(["Carry", "station", -3, 0, 0], ["SetUpStation", "S1"]);
});

test("time that is let pass goes on when the instrument starts again meanwhile", async () => {
  const before = (await get("/instruments")).clock;
  const week = 7 * 86400;
  await post("/instruments/restart");  // a moment later
  await fetch(program.url + "/instruments/time", { method: "POST", body: String(week) }).catch(() => {});
  await waitFor("the end of the week", async () => {
    const site = await get("/instruments").catch(() => null);
    return site && !site.passing && site.clock - before >= week * 1000;
  });
});

test("a job whose card is out is not replaced by another one", async () => {
  const jobs = join(program.folder, "Internal/Jobs");
  await choose("Sample");
  await program.act(["Key", 1], ["Enter", 1, "On the card"], ["Key", 0]);
  renameSync(join(jobs, "On the card"), join(program.folder, "card"));
  for (const isRestarted of [false, true]) {
    if (isRestarted) await program.restart();
    await choose("Pulse");
    const screen = await program.getScreen();
    assert.equal(screen.title, "Jobs");
    assert.match(screen.info, /"On the card" is not found/);
    await leaveAll();
  }
  // At an unattended station the card may be readable a few seconds late.
  program.options.push("Pulse");
  await program.restart();
  program.options.pop();
  assert.match((await program.getScreen()).info, /"On the card" is not found/);
  renameSync(join(program.folder, "card"), join(jobs, "On the card"));
  await waitFor("the application", async () => (await program.getScreen()).title === "Events");
  await leaveAll();
  await choose("On the card");
  await program.act(["Choose", "#0", "Sample"], ["Key", 0]);
});

test("a job is made on the card, and found again when the card is back", async () => {
  const setCard = (isIn) => post("/instruments/controller", { sdCard: isIn });
  await setCard(true);
  await choose("Sample");
  await program.act(["Key", 1], ["Enter", 1, "Straße Süd"], ["Choose", 4, "SD card"], ["Key", 0]);
  assert.ok(existsSync(join(program.folder, "SDCard/Jobs/Straße Süd/Straße Süd.job")));
  await setCard(false);
  assert.match((await program.getScreen()).items[0].text, /^Not found/);
  await choose("Points");
  assert.match((await program.getScreen()).info, /"Straße Süd" is not found/);
  await choose("Pulse");
  await program.act(["Key", 0]);  // no other job is opened unseen
  assert.equal((await program.getScreen()).title, "Jobs");
  await setCard(true);
  await program.act(["Key", 0]);
  assert.equal((await get("/status")).job, "Straße Süd");
  await choose("Straße Süd");
  await setCard(false);  // while its row is chosen
  await program.act(["Key", 0]);
  assert.equal((await get("/status")).job, "Straße Süd");
  await program.act(["Key", 1]);
  assert.ok(!JSON.stringify(await program.getScreen()).includes("Codes and coordinate system as in"));
  await program.act(["Escape"], ["Choose", "#0", "Sample"], ["Key", 0]);
});

test("stakes the points of the job that the surveyor chooses", async () => {
  const getInfo = async () => (await program.getScreen()).items.find((item) => item.title === "Jobs").text;
  const chooseData = async (job) => { await choose("Jobs"); await program.act(["Choose", 1, job], ["Key", 0]); };
  await choose("StakeTrial");
  assert.match(await getInfo(), /"Sample design"/);
  await chooseData(0);  // none: those of the measurement job
  assert.match(await getInfo(), /"Sample"/);
  await choose("With the receiver");
  const point = (await program.getScreen()).ctrls.find((ctrl) => ctrl.label === "Point");
  assert.equal(point.rowCount, 11);
  await program.act(["Escape"]);
  await chooseData("Sample design");
  await leaveAll();
});

test("an application begins with the control job that lies there", async () => {
  const jobs = join(program.folder, "Internal/Jobs");
  const useControlJob = async (job) => {
    await choose("Sample");
    await program.act(["Key", 3], ["Choose", "#0", job], ["Key", 0]);
    await leaveAll();
  };
  const countPoints = async () => {
    await choose("StakeTrial");
    await choose("With the total station");
    const { ctrls } = await program.getScreen();
    await leaveAll();
    return ctrls.find((ctrl) => ctrl.label === "Point").rowCount;
  };
  const all = await countPoints();
  await useControlJob("Levels");
  assert.notEqual(await countPoints(), all);
  copyFileSync(join(jobs, "Sample design/Sample design.job"), join(jobs, "new"));
  rmSync(join(jobs, "Levels/Levels.job-wal"), { force: true });
  renameSync(join(jobs, "new"), join(jobs, "Levels/Levels.job"));
  assert.equal(await countPoints(), all);
  await useControlJob("Sample design");
});

test("shows what applications wrote, and nothing else of the disk", async () => {
  const data = join(program.folder, "Internal/Data");
  writeFileSync(join(data, "Report of wall.html"), "<script>fetch('/act')</script>");
  writeFileSync(join(program.folder, "secret.txt"), "secret");
  symlinkSync(join(program.folder, "secret.txt"), join(data, "link.txt"));
  symlinkSync("/etc", join(data, "folder"));

  const page = await fetch(program.url);
  assert.match(page.headers.get("content-security-policy"), /frame-ancestors 'none'/);
  const files = await get("/files");
  assert.equal(files[0], "/files/1/Data/Report%20of%20wall.html");
  assert.ok(!files.some((file) => /link|folder|\.job/.test(file)));
  const report = await fetch(program.url + files[0]);
  assert.equal(report.status, 200);
  assert.match(report.headers.get("content-security-policy"), /^sandbox;/);
  // A browser shows XML that has no stylesheet without its tags.
  writeFileSync(join(data, "Results.xml"), "<a><b>1</b><b>2</b></a>");
  assert.match((await fetch(program.url + "/files/1/Data/Results.xml")).headers.get("content-type"), /^text\/plain/);
  const { port } = new URL(program.url);
  for (const path of ["/files/1/Data/link.txt", "/files/1/Data/folder/passwd", "/files/1/Data/../../secret.txt",
    "/files/1/Data/%2e%2e/%2e%2e/secret.txt", "/files/1//etc/passwd", "/files/1/Jobs/Sample/Sample.job",
    "/../../../../../../etc/passwd", "/resources/%2e%2e/texts/0.txt", "/picture?file=/etc/passwd"]) {
    const answer = await new Promise((resolve) => {
      const socket = connect(port, "127.0.0.1", () => socket.write(`GET ${path} HTTP/1.1\r\nHost: localhost:${port}\r\nConnection: close\r\n\r\n`));
      let text = "";
      socket.on("data", (chunk) => { text += chunk; }).on("close", () => resolve(text));
    });
    assert.match(answer, /^HTTP\/1.1 404/, path);
  }
});

test("a supplied stylesheet is renewed unless the user has changed it", async () => {
  const [used, copy] = ["Internal", "System"].map((device) => join(program.folder, device, "Formats/Inspection.xsl"));
  const start = async () => { await choose("Tessellon"); await leaveAll(); };
  await start();
  const supplied = readFileSync(used, "utf8");
  for (const file of [used, copy]) writeFileSync(file, "the version before");
  await start();
  assert.equal(readFileSync(used, "utf8"), supplied);
  const own = supplied.replace("<html", "<html lang='de'");
  writeFileSync(used, own);
  await start();
  assert.equal(readFileSync(used, "utf8"), own);
});

test("no odd client stops or blocks it", async () => {
  const { port } = new URL(program.url);
  const open = (text) => new Promise((resolve, reject) => {
    const socket = connect(port, "127.0.0.1", () => { socket.write(text); resolve(socket); }).on("error", reject);
  });
  const nested = "[".repeat(100000) + "]".repeat(100000);
  assert.equal((await post("/act", `[["Focus", ${nested}]]`)).status, 409);
  assert.equal((await post("/instruments/act", nested)).status, 409);

  const head = `POST /act HTTP/1.1\r\nHost: localhost:${port}\r\n`;
  const idle = await Promise.all(Array.from({ length: 600 }, (_, i) => open(i % 2 ? head : `${head}Content-Length: 9\r\n\r\n[`)));
  const endless = await open(`${head}Transfer-Encoding: chunked\r\n\r\n`);
  const chunk = "100000\r\n" + " ".repeat(1 << 20) + "\r\n";
  let sent = 0;
  const closed = new Promise((resolve) => endless.on("error", resolve).on("close", resolve).on("end", resolve).resume());
  const send = () => { while (!endless.destroyed && sent < 200 && endless.write(chunk)) ++sent; };
  endless.on("drain", send);
  send();
  await closed;
  assert.ok(sent < 60, `${sent} MB`);
  const start = Date.now();
  await program.getScreen();
  assert.ok(Date.now() - start < 10000);
  idle.forEach((socket) => socket.on("error", () => {}).destroy());
});

test("two programs in one job keep their places apart", async () => {
  const other = await Program.start(bin, ["--data", program.folder]);
  try {
    for (const [of, east] of [[program, 1040], [other, 1040.03]]) {
      await post("/instruments/active", "1", of);
      await of.actOnSite(["PlaceRover", east, 1005, 100.3]);
      await choose("Pulse", of);
    }
    // Each has proposed its next number before the other stores, and some events come at the same moment.
    const events = 20;
    await Promise.all([program, other].map(async (of) => {
      for (let i = 0; i < events; ++i) {
        await post("/act", [["Key", 2]], of);
        await post("/act", [["Escape"]], of);
      }
    }));
    await leaveAll();
    await choose("Points");
    const { ctrls } = await get("/screen?rows=200");
    const measured = ctrls[0].rows.filter(({ cells }) => /^\d+$/.test(cells[0])).map(({ cells }) => cells[0]);
    assert.equal(measured.length, 2 * events);
    assert.equal(new Set(measured).size, 2 * events);
    await leaveAll();
  } finally {
    await other.stop();
  }
});

test("ends in order when it is told to, also in the middle of a question", async () => {
  const folder = mkdtempSync(join(tmpdir(), "vellor-log-"));
  const child = spawn(bin, ["--port", "0", "--data", program.folder, "Plumbright"],
    { stdio: ["ignore", "pipe", "inherit"], env: { ...process.env, XDG_STATE_HOME: folder } });
  const url = await new Promise((resolve) => child.stdout.on("data", (text) => resolve(/http:\S+\d/.exec(text)[0])));
  const of = Object.assign(new Program(), { url });
  await waitFor("Plumbright", async () => (await of.getScreen()).application === 15018);
  await of.act(["Key", 0]);
  await leaveAll(of);
  await choose("Fastsoil", of);
  await of.act(["Key", 0]);
  assert.ok((await post("/act", [["Enter", 10, "0"], ["Key", 0]], of)).message);
  child.kill("SIGTERM");
  assert.equal(await new Promise((resolve) => child.on("exit", resolve)), 0);
  assert.match(readFileSync(join(folder, "vellor/vellor.log"), "utf8"), /\w.*\n$/);
  rmSync(folder, { recursive: true });
});
