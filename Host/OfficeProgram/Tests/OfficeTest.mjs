// VELLOR_BUILD=build/release node --test OfficeTest.mjs: the office program, with this test as the field program.
import assert from "node:assert/strict";
import { spawn } from "node:child_process";
import { connect, createServer } from "node:net";
import { join } from "node:path";
import { test } from "node:test";
import { Browser, findPort, waitFor } from "../../Program/Tests/Browser.mjs";

const listen = () => new Promise((resolve) => {
  const server = createServer().listen(0, "127.0.0.1", () => resolve(server));
});

/** The lines that come over a connection; each is waited for once. */
function gather(socket) {
  const lines = [];
  let begun = "";
  let seen = 0;
  socket.on("data", (chunk) => {
    const parts = (begun + chunk).split("\n");
    begun = parts.pop();
    lines.push(...parts);
  });
  const take = (pattern) => {
    while (seen < lines.length) if (pattern.test(lines[seen++])) return lines[seen - 1];
  };
  return { lines, next: (pattern) => waitFor(String(pattern), () => take(pattern)) };
}

test("a measured point is stored under a name", async () => {
  const browser = await Browser.start(1280, 800); // first: where it fails nothing else runs yet, and the test ends
  const command = await findPort();
  const servers = await Promise.all([listen(), listen()]);
  const [station, gnss] = servers.map((server) => server.address().port);
  const office = spawn(join(process.env.VELLOR_BUILD, "bin/office"), [command, station, gnss, 0].map(String));
  const url = await new Promise((resolve) => office.stdout.on("data", (text) => resolve(/http:\S+\d/.exec(text)[0])));
  try {
    const instrument = new Promise((resolve) => servers[0].on("connection", resolve));
    const field = connect(command, "127.0.0.1");
    const commands = gather(field);
    field.write("Ping\nPROJECT(OPEN,/data/Main Street (5).qrd)\n");
    await commands.next(/^PROJECTCHANGED\(OPENED\)$/);
    assert.deepEqual(commands.lines, ["OK", "OK", "PROJECTCHANGED(OPENED)"]);

    await browser.open(url);
    await browser.see("/data/Main Street (5).qrd");
    const socket = await instrument;
    const requests = gather(socket);
    const askDistance = async () => {
      await browser.click("Distance");
      await requests.next(/^MEASURE=HZ;VZ;SD;$/);
    };
    await askDistance();
    socket.write("OK\nMEASUREVALUES=HZ 50.00000Gon;VZ 100.00");  // in two pieces
    socket.write("000Gon;SD 14.1421;\n");
    await waitFor("the measured point", () => browser.run("return document.querySelector('[name=east]').value !== ''"));
    await browser.run("document.querySelector('[name=point]').value = 'A<1'");
    await browser.click("Store");
    const stored = await commands.next(/^DOTNOTIFICATION/);
    assert.match(stored, /Name="A&#60;1".*<Y>1010\.0000<\/Y><X>1010\.0000<\/X>.*<Z>101\.5500<\/Z>/);

    await askDistance();
    socket.write("OK\nMEASURERROR=EDMGeneral\n");
    await browser.see("The instrument could not measure.");
    assert.equal(await browser.run("return document.querySelector('[name=east]').value"), "", "the point before could be stored again");
    await askDistance();
    socket.write("OK\nMEASUREVALUES=HZ 50.00000Gon;VZ 100.00000Gon;SD 14.1421;\n");
    await waitFor("the same point once more", () => browser.run("return document.querySelector('[name=east]').value === '1010.0000'"));
    assert.deepEqual(await browser.getErrors(), []);
    await browser.takePicture(join(process.env.VELLOR_BUILD, "pictures"), "office");

    field.write("Quit\n");
    assert.equal(await new Promise((resolve) => office.on("exit", resolve)), 0);
  } finally {
    office.kill();
    await browser.stop();
    servers.forEach((server) => server.close());
  }
});
