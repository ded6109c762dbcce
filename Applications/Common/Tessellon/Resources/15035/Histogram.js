// How many points there are in each interval of the colour scale, in its colours, and the finer distribution as a line.
import { svgElement } from "/element.js";

const WIDTH = 300;
const HEIGHT = 200;
const MARGIN = { left: 10, right: 10, top: 16, bottom: 24 };
const LETTER = 5.6; // a wide one; two values below that touch could not be read

export function draw(element, properties) {
  if (!properties.bins) {
    element.replaceChildren();
    return;
  }
  const { units, metres, frequencies, intervals, colors, line = [] } = JSON.parse(properties.bins);
  const svg = svgElement("svg", { viewBox: `0 0 ${WIDTH} ${HEIGHT}`, width: "100%", "font-size": 10, "text-anchor": "middle" });
  const bottom = HEIGHT - MARGIN.bottom;
  const height = bottom - MARGIN.top;
  const width = WIDTH - MARGIN.left - MARGIN.right;
  const first = intervals[0];
  const range = intervals[intervals.length - 1] - first || 1;
  const toX = (value) => MARGIN.left + ((value - first) / range) * width;

  // Stops at the same place are one limit: the hard change of a colour.
  const limits = intervals.filter((value, index) => index === 0 || value - intervals[index - 1] > 1e-5);
  const most = Math.max(1, ...frequencies);
  frequencies.forEach((count, index) => {
    if (limits[index + 1] === undefined) return;
    const left = toX(limits[index]);
    const right = toX(limits[index + 1]);
    const top = bottom - (count / most) * height;
    const colour = colors[intervals.lastIndexOf(limits[index])];
    svg.append(svgElement("rect", { x: left, y: top, width: right - left, height: bottom - top, fill: colour, stroke: "#52606d", "stroke-width": 0.6 }));
    if (count > 0) svg.append(svgElement("text", { x: (left + right) / 2, y: top - 4 }, count));
  });

  const highest = Math.max(1, ...line.map(([, count]) => count));
  const path = line.map(([position, count]) => `${MARGIN.left + position * width} ${bottom - (count / highest) * height}`);
  if (path.length > 0) svg.append(svgElement("polyline", { points: path.join(" "), fill: "none", stroke: "#102a43", "stroke-width": 1.5 }));

  svg.append(svgElement("path", { d: `M${MARGIN.left} ${bottom}h${width}`, stroke: "#52606d" }));
  let lastX = -Infinity;
  for (const value of limits) {
    const text = `${(value / metres).toFixed(3)} ${units}`; // the limits come in metres
    if (toX(value) - lastX < text.length * LETTER) continue;
    lastX = toX(value);
    svg.append(svgElement("text", { x: Math.min(Math.max(lastX, 28), WIDTH - 28), y: HEIGHT - 8 }, text));
  }
  element.replaceChildren(svg);
}
