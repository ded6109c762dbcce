// The way to the peg: one arrow, a ring that turns green, and the two distances to go as large as the screen allows.
import { svgElement } from "/element.js";

const INK = "#101815";
const INSIDE = "#1d7a3a";
const SIGNAL = "#f2b705";
const RADIUS = 78;

const ARROW = "M0 -70L46 0H18V62H-18V0H-46Z";

/** The ring holds the arrow, and once one stands right a tick. */
function drawRing({ along, across }, isInside) {
  const ring = svgElement("g", { transform: "translate(86 90)" });
  ring.append(svgElement("circle", { r: RADIUS, fill: isInside ? INSIDE : "#fff", stroke: isInside ? INSIDE : INK, "stroke-width": 8 }));
  if (isInside) {
    ring.append(svgElement("path", { d: "M-42 4L-12 36L44 -32", fill: "none", stroke: "#fff", "stroke-width": 18, "stroke-linecap": "round", "stroke-linejoin": "round" }));
  } else {
    const turn = (Math.atan2(across, along) * 180) / Math.PI;
    ring.append(svgElement("path", { d: ARROW, transform: `rotate(${turn})`, fill: SIGNAL, stroke: INK, "stroke-width": 5, "stroke-linejoin": "round" }));
  }
  return ring;
}

/** An arrow with its number, as large as there is room for. */
function drawNumber(y, turn, text) {
  const size = Math.min(56, 265 / text.length);
  const line = svgElement("g", { transform: `translate(186 ${y})` });
  line.append(
    svgElement("path", { d: ARROW, transform: `translate(16 -19) rotate(${turn}) scale(.3)`, fill: INK }),
    svgElement("text", { x: 40, "font-size": size, "font-weight": "bold" }, text));
  return line;
}

export function draw(element, properties) {
  const { hint, along, across, distance, tolerance } = properties;
  const svg = svgElement("svg", { viewBox: "0 0 400 204", width: "100%", fill: INK });
  svg.style.fontVariantNumeric = "tabular-nums";
  element.setAttribute("aria-label", hint || `${properties.distanceStr} to go`);
  if (hint) {
    svg.append(svgElement("text", { x: 200, y: 110, "font-size": 24, "text-anchor": "middle" }, hint));
  } else {
    const isInside = distance <= tolerance;
    svg.append(
      drawRing(properties, isInside),
      svgElement("text", { x: 186, y: 26, "font-size": 24, "font-weight": "bold" }, properties.id),
      drawNumber(82, along < 0 ? 180 : 0, properties.alongStr),
      drawNumber(142, across < 0 ? -90 : 90, properties.acrossStr),
      svgElement("text", { x: 186, y: 172, "font-size": 21 }, properties.heightStr),
      svgElement("text", { x: 8, y: 197, "font-size": 15 }, `${properties.distanceStr} to go. ${properties.ahead}`));
  }
  element.replaceChildren(svg);
}
