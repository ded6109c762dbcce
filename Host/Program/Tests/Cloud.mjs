// Stands for a cloud service: node Cloud.mjs [port] prints the option to start the program with. What was uploaded lies in
// its folder. http://127.0.0.1:PORT+1/ switches between a service that works, a wrong password, error 500 and silence.
import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { createServer as createSwitch } from "node:http";
import { createServer } from "node:https";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { createSecureContext } from "node:tls";
import { fileURLToPath } from "node:url";

export const MODES = { works: "Works", password: "Wrong password", error: "Error 500", silence: "Silence" };

export class Cloud {
  constructor() {
    this.folder = mkdtempSync(join(tmpdir(), "vellor-cloud-"));
    this.mode = "works";
    this.requests = [];
    this.contexts = new Map();
    this.certificate = join(this.folder, "authority.pem");
    this.makeCertificate("authority", "Test authority");
    this.server = createServer({ SNICallback: (name, give) => give(null, this.getContext(name)) }, (request, answer) => this.serve(request, answer));
  }

  makeCertificate(file, subject, ...options) {
    const path = (end) => join(this.folder, file + end);
    execFileSync("openssl", ["req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-days", "2",
      "-subj", "/CN=" + subject, "-keyout", path(".key"), "-out", path(".pem"), ...options], { stdio: "ignore" });
    return { key: readFileSync(path(".key")), cert: readFileSync(path(".pem")) };
  }

  /** Whatever service the program believes to talk to, this is it. */
  getContext(name) {
    if (!/^[\w.-]+$/.test(name)) return undefined;
    if (!this.contexts.has(name)) {
      this.contexts.set(name, createSecureContext(this.makeCertificate(name, name, "-addext", "subjectAltName=DNS:" + name,
        "-CA", this.certificate, "-CAkey", join(this.folder, "authority.key"))));
    }
    return this.contexts.get(name);
  }

  listen(port = 0) {
    return new Promise((resolve, reject) => this.server.on("error", reject).listen(port, "127.0.0.1", () => {
      this.port = this.server.address().port;
      resolve(`127.0.0.1:${this.port}:${this.certificate}`);
    }));
  }

  serve(request, answer) {
    const chunks = [];
    request.on("data", (chunk) => chunks.push(chunk)).on("end", () => {
      this.requests.push(`${request.method} ${request.url}`);
      if (this.mode === "silence") return;
      if (this.mode === "error") return void answer.writeHead(500).end();
      if (this.mode === "password" || !request.headers.authorization) {
        return void answer.writeHead(401, { "WWW-Authenticate": 'Basic realm="Cloud"' }).end();
      }
      const name = new URL(request.url, "https://cloud").searchParams.get("fileName");
      if (request.method === "POST" && name) writeFileSync(join(this.folder, basename(name)), Buffer.concat(chunks));
      answer.writeHead(200, { "Content-Type": "text/plain" }).end("OK");
    });
  }

  close() {
    this.server.closeAllConnections();
    this.server.close();
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const cloud = new Cloud();
  const address = await cloud.listen(Number(process.argv[2] ?? 8443));
  createSwitch((request, answer) => {
    const mode = request.url.slice(1);
    if (mode in MODES) cloud.mode = mode;
    const links = Object.entries(MODES).map(([key, text]) => `<p><a href="/${key}">${key === cloud.mode ? `<b>${text}</b>` : text}</a>`);
    const escape = (text) => text.replace(/[&<]/g, (character) => `&#${character.charCodeAt(0)};`);
    answer.writeHead(200, { "Content-Type": "text/html; charset=utf-8" })
      .end(`<!doctype html><title>Cloud</title>${links.join("")}<pre>${escape(cloud.requests.join("\n"))}</pre>`);
  }).listen(cloud.port + 1, "127.0.0.1");
  console.log(`vellor --cloud ${address}\nSwitches: http://127.0.0.1:${cloud.port + 1}/\nUploads: ${cloud.folder}`);
}
