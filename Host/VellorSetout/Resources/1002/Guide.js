// The way to the peg: one arrow, a ring that turns green, and the two distances to go as large as the screen allows.
import { svgElement } from "/element.js";

const INK = "#101815";
const INSIDE = "#1d7a3a";
const SIGNAL = "#f2b705";
const RADIUS = 92;

const ARROW = "M0 -70L46 0H18V62H-18V0H-46Z";

/** The ring holds the arrow, and once one stands right a tick. */
function drawRing({ along, across }, isInside) {
  const ring = svgElement("g", { transform: "translate(104 108)" });
  ring.append(svgElement("circle", { r: RADIUS, fill: isInside ? INSIDE : "#fff", stroke: isInside ? INSIDE : INK, "stroke-width": 8 }));
  if (isInside) {
    ring.append(svgElement("path", { d: "M-42 4L-12 36L44 -32", fill: "none", stroke: "#fff", "stroke-width": 18, "stroke-linecap": "round", "stroke-linejoin": "round" }));
  } else {
    const turn = (Math.atan2(across, along) * 180) / Math.PI;
    ring.append(svgElement("path", { d: ARROW, transform: `rotate(${turn})`, fill: SIGNAL, stroke: INK, "stroke-width": 5, "stroke-linejoin": "round" }));
  }
  return ring;
}

/** An arrow with its number, shrunk when the number is long. */
function drawNumber(y, turn, text) {
  const line = svgElement("g", { transform: `translate(212 ${y})` });
  line.append(
    svgElement("path", { d: ARROW, transform: `translate(18 -25) rotate(${turn}) scale(.34)`, fill: INK }),
    svgElement("text", { x: 46, "font-size": text.length > 5 ? 56 * 5 / text.length : 56, "font-weight": "bold" }, text));
  return line;
}

export function draw(element, properties) {
  const { hint, along, across, distance, tolerance } = properties;
  const svg = svgElement("svg", { viewBox: "0 0 400 250", width: "100%", fill: INK });
  svg.style.fontVariantNumeric = "tabular-nums";
  element.setAttribute("aria-label", hint || `${properties.distanceStr} to go`);
  if (hint) {
    svg.append(svgElement("text", { x: 200, y: 130, "font-size": 24, "text-anchor": "middle" }, hint));
  } else {
    const isInside = distance <= tolerance;
    svg.append(
      drawRing(properties, isInside),
      drawNumber(76, along < 0 ? 180 : 0, properties.alongStr),
      drawNumber(146, across < 0 ? -90 : 90, properties.acrossStr),
      svgElement("text", { x: 214, y: 190, "font-size": 24 }, properties.heightStr),
      svgElement("text", { x: 12, y: 236, "font-size": 17 }, `${properties.distanceStr} to go. ${properties.ahead}`));
  }
  element.replaceChildren(svg);
}
