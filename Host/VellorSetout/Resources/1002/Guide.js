// The way to the peg: one arrow, a ring that turns green, and the two distances to go as large as the screen allows.
import { svgElement } from "/element.js";

const INK = "#101815";
const INSIDE = "#1d7a3a";
const SIGNAL = "#f2b705";
const RADIUS = 78;

const ARROW = "M0 -70L46 0H18V62H-18V0H-46Z";

/** The ring holds the arrow, and once one stands right a tick. */
function drawRing({ along, across }, isInside, transform) {
  const ring = svgElement("g", { transform });
  ring.append(svgElement("circle", { r: RADIUS, fill: isInside ? INSIDE : "#fff", stroke: isInside ? INSIDE : INK, "stroke-width": 8 }));
  if (isInside) {
    ring.append(svgElement("path", { d: "M-42 4L-12 36L44 -32", fill: "none", stroke: "#fff", "stroke-width": 18, "stroke-linecap": "round", "stroke-linejoin": "round" }));
  } else {
    const turn = (Math.atan2(across, along) * 180) / Math.PI;
    ring.append(svgElement("path", { d: ARROW, transform: `rotate(${turn})`, fill: SIGNAL, stroke: INK, "stroke-width": 5, "stroke-linejoin": "round" }));
  }
  return ring;
}

/** The two numbers that lead to the peg, each with the direction of its arrow if it has one. */
const getNumbers = ({ along, alongStr, across, acrossStr, distanceStr, bearingStr }) =>
  bearingStr ? [[null, distanceStr], [null, bearingStr]] : [[along < 0 ? 180 : 0, alongStr], [across < 0 ? -90 : 90, acrossStr]];

/** As large as there is room for, with characters that are so wide on average. */
const fit = (text, largest, width, character = 0.55) => Math.min(largest, width / (character * text.length));

function drawNumber(x, y, turn, text, largest, width) {
  const line = svgElement("g", { transform: `translate(${x} ${y})` });
  const start = turn === null ? 0 : largest * 0.72;
  if (turn !== null) {
    line.append(svgElement("path", { d: ARROW, transform: `translate(${largest * 0.29} ${largest * -0.34}) rotate(${turn}) scale(${largest * 0.0054})`, fill: INK }));
  }
  const size = fit(text, largest, width - start, turn === null ? 0.71 : 0.65);
  line.append(svgElement("text", { x: start, "font-size": size, "font-weight": "bold" }, text));
  return line;
}

/** A tick alone looks like no deviation at all. */
const tellWay = ({ distanceStr, toleranceStr }, isInside) => distanceStr + (isInside ? `, within ${toleranceStr}` : " to go");

function drawLarge(svg, properties, isInside) {
  const line = (properties.bearingStr && !isInside ? "" : `${tellWay(properties, isInside)}. `) + properties.ahead;
  svg.append(
    drawRing(properties, isInside, "translate(86 90)"),
    svgElement("text", { x: 186, y: 26, "font-size": fit(properties.id, 24, 206, 0.7), "font-weight": "bold" }, properties.id),
    ...getNumbers(properties).map(([turn, text], i) => drawNumber(186, 82 + 60 * i, turn, text, 56, 204)),
    svgElement("text", { x: 186, y: 172, "font-size": 21 }, properties.heightStr),
    svgElement("text", { x: 8, y: 197, "font-size": fit(line, 15, 388) }, line));
}

function drawSmall(svg, properties, isInside) {
  const line = [properties.id, properties.heightStr, isInside && `within ${properties.toleranceStr}`].filter(Boolean).join(", ");
  svg.append(
    drawRing(properties, isInside, "translate(30 30) scale(.3)"),
    svgElement("text", { x: 64, y: 20, "font-size": fit(line, 16, 330) }, line),
    ...getNumbers(properties).map(([turn, text], i) => drawNumber(64 + 168 * i, 50, turn, text, 28, 160)));
}

export function draw(element, properties) {
  const { hint, distance, tolerance, small } = properties;
  const height = small ? 60 : 204;
  const svg = svgElement("svg", { viewBox: `0 0 400 ${height}`, width: "100%", fill: INK });
  svg.style.fontVariantNumeric = "tabular-nums";
  Object.assign(element.style, { flex: "none", minHeight: 0 }); // the room that is left belongs to the lines below
  element.setAttribute("aria-label", hint || tellWay(properties, distance <= tolerance));
  if (hint) {
    svg.append(svgElement("text", { x: 200, y: height / 2 + 8, "font-size": 24, "text-anchor": "middle" }, hint));
  } else {
    (small ? drawSmall : drawLarge)(svg, properties, distance <= tolerance);
  }
  element.replaceChildren(svg);
}
