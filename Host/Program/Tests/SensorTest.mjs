// VELLOR_BUILD=build/release node --test SensorTest.mjs: sensor plug-ins find their application, and it runs without them.
import assert from "node:assert/strict";
import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { test } from "node:test";
import { Program } from "./Browser.mjs";

test("an application starts with the sensors that work, and the log names the others", async () => {
  const build = process.env.VELLOR_BUILD;
  const state = mkdtempSync(join(tmpdir(), "vellor-state-"));
  process.env.XDG_STATE_HOME = state;
  // The program looks for applications beside its own folder.
  mkdirSync(join(build, "toys/bin"), { recursive: true });
  copyFileSync(join(build, "bin/vellor"), join(build, "toys/bin/vellor"));
  const program = await Program.start(join(build, "toys/bin/vellor"), ["Toybook"]);
  try {
    assert.equal((await program.getScreen()).title, "Sensors: <opt>");
  } finally {
    await program.stop();
  }
  const log = readFileSync(join(state, "vellor/vellor.log"), "utf8");
  assert.match(log, /Toybook runs without libToysat: .*undefined symbol/);
  assert.match(log, /Toybook runs without libToygone: .*No such file/);
  assert.doesNotMatch(log, /libToyopt/);
  rmSync(state, { recursive: true });
});
