// The other end of the instrument's serial line: what an office program or a scoreboard gets, and what it answers.
import { element } from "./element.js";
import { morphChildren } from "./morph.js";
import { acknowledgeLines, sendLine } from "./server.js";

export class LineView {
  constructor() {
    this.head = element("div", {});
    this.log = element("ol", { className: "line-log", attributes: { "aria-label": "Lines" } });
    this.field = element("input", { type: "text", attributes: { "aria-label": "Line to send" } });
    const send = async (event) => {
      event.preventDefault();
      this.refusal = await sendLine(this.field.value);
      if (!this.refusal) this.field.value = "";
    };
    this.element = element("section", { hidden: true }, this.head, this.log,
      element("form", { className: "row", onsubmit: send }, this.field, element("button", { type: "submit" }, "Send")));
  }

  /** @param line null when the system had none */
  refresh(line) {
    this.element.hidden = !line;
    if (!line) return;
    const { port, isOpen, acknowledges, lines, scoreboard } = line;
    morphChildren(this.head, [
      element("h2", {}, "Serial line"),
      element("p", { className: "note" }, `${port}, ${isOpen ? "opened by an application" : "not opened by any application"}`),
      element("output", { className: "scoreboard", hidden: !scoreboard, attributes: { "aria-label": "Scoreboard" } }, scoreboard),
      element("label", { className: "row" },
        element("input", { type: "checkbox", checked: acknowledges, onchange: ({ target }) => acknowledgeLines(target.checked) }),
        "Acknowledge by itself"),
      element("p", { className: "error", hidden: !this.refusal, attributes: { role: "alert" } }, this.refusal ?? ""),
    ]);
    const isAtEnd = this.log.scrollTop + this.log.clientHeight > this.log.scrollHeight - 10;
    morphChildren(this.log, lines.map(({ text, isSent }) => element("li", { className: isSent ? "sent" : "" }, text)));
    if (isAtEnd) this.log.scrollTop = this.log.scrollHeight;
  }
}
