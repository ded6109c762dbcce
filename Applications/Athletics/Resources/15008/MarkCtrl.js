// A mark in metres, as large as the width allows.
import { element as make } from "/element.js";

export function draw(element, { label, mark }) {
  Object.assign(element.style, { flex: "0 0 auto", minHeight: "0", borderBottom: "2px solid #b9c4be" });
  element.setAttribute("aria-label", `${label} ${mark ? mark + " m" : ""}`);
  const line = make("div", {}, make("span", {}, label), make("b", {}, mark || "\u00a0"), make("span", {}, "m"));
  Object.assign(line.style, { display: "flex", alignItems: "baseline", gap: "10px", padding: "0 14px" });
  Object.assign(line.children[1].style, {
    flex: "1", textAlign: "right", fontSize: "min(5.2rem, 20vw)", lineHeight: "1.15", fontVariantNumeric: "tabular-nums",
  });
  element.replaceChildren(line);
}
