// A colour scale as an upright bar, the largest deviation on top, with its values on the right and, on the left, how
// many points there are of each deviation.
import { svgElement } from "/element.js";

const WIDTH = 260;
const HEIGHT = 240;
const MARGIN = 12;
const BAR = { left: 120, width: 36 };
const LEAST_GAP = 11; // between two values, or they could not be read

const toY = (position) => MARGIN + position * (HEIGHT - 2 * MARGIN);

export function draw(element, properties) {
  const stops = JSON.parse(properties.stops || "[]");
  const bins = JSON.parse(properties.histogram || "[]");
  const texts = (properties.stopsTexts || "").split("|");
  const svg = svgElement("svg", { viewBox: `0 0 ${WIDTH} ${HEIGHT}`, width: "100%", "font-size": 10 });

  const id = `scale${Math.random().toString(36).slice(2)}`;
  const gradient = svgElement("linearGradient", { id, x1: 0, y1: 0, x2: 0, y2: 1 });
  for (const [position, colour] of stops) gradient.append(svgElement("stop", { offset: position, "stop-color": colour }));
  svg.append(gradient);
  svg.append(svgElement("rect", { x: BAR.left, y: toY(0), width: BAR.width, height: toY(1) - toY(0), fill: `url(#${id})`, stroke: "#52606d", "stroke-width": 0.6 }));

  let lastY = -Infinity;
  stops.forEach(([position], index) => {
    const y = toY(position);
    if (y - lastY < LEAST_GAP) return;
    lastY = y;
    svg.append(svgElement("path", { d: `M${BAR.left + BAR.width} ${y}h5`, stroke: "#52606d", "stroke-width": 0.6 }));
    svg.append(svgElement("text", { x: BAR.left + BAR.width + 8, y: y + 3.5 }, texts[index]));
  });

  const most = Math.max(1, ...bins.map(([, count]) => count));
  const height = Math.max(2, (toY(1) - toY(0)) / Math.max(1, bins.length) - 2);
  for (const [position, count] of bins) {
    const width = (count / most) * (BAR.left - 10);
    svg.append(svgElement("rect", { x: BAR.left - 4 - width, y: toY(position) - height / 2, width, height, fill: "#9aa5b1" }));
  }
  element.replaceChildren(svg);
}
