"""Expected values of the station solver tests, worked out apart from them: numerical derivatives, a general minimiser
and closed formulas. Needs numpy. Prints one block for each case."""
import math

import numpy as np

# Hz, V, slope distance, reflector height, known (E, N, H)
TARGETS = [
    (6.2722501, 1.5219723, 75.1108, 1.5, (434561.882, 5812455.107, 191.220)),
    (4.2957487, 4.7035375, 185.2134, 1.5, (434688.410, 5812341.296, 185.917)),
    (2.7734242, 1.5687054, 118.9126, 1.3, (434470.015, 5812287.644, 188.003)),
    (1.3509114, 4.7661705, 139.2712, 0.0, (434391.127, 5812466.930, 196.541)),
    (5.6548538, 1.5546356, 205.5870, 1.5, (434533.650, 5812603.218, 190.876)),
]
ORIGIN = np.array([434500.0, 5812400.0])
START = np.array([12.0, -1.0, 0.73, 1.0])  # E, N, turn, scale
INSTRUMENT_HEIGHT = 1.623


def wrapped(angle):
    return (angle + math.pi) % (2 * math.pi) - math.pi


def plan(target):
    hz, v, slope = target[:3]
    if v > math.pi:
        hz, v = hz + math.pi, 2 * math.pi - v
    return hz, slope * math.sin(v), np.array(target[4][:2]) - ORIGIN


CENTRING = 0.0005  # what a known point and the prism on it are off, in metres


def residuals(x, targets, without_distance=(), place=None):
    """measured - computed, with standard deviations as seen from a place"""
    place = x[:2] if place is None else place
    out = []
    for i, target in enumerate(targets):
        hz, distance, known = plan(target)
        d = known - x[:2]
        out.append((wrapped(hz + x[2] - math.atan2(d[0], d[1])), math.hypot(5e-6, CENTRING / math.dist(known, place))))
        if i not in without_distance:
            out.append((distance - math.hypot(*d) / x[3], 0.001 + 1.5e-6 * distance + CENTRING))
    return np.array(out)


def minimise(targets, free, start=START, without_distance=(), robust=False):
    """The accuracy of a direction depends on how far its point is, so on the station."""
    result = (np.array(start, dtype=float),)
    for _ in range(10):
        result = minimise_as_seen_from(result[0][:2], targets, free, result[0], without_distance, robust)
    return result


def minimise_as_seen_from(place, targets, free, start, without_distance, robust):
    """Levenberg-Marquardt on numerical derivatives; Huber's loss through its square root."""
    free = list(free)
    x = np.array(start, dtype=float)

    def f(x):
        r = residuals(x, targets, without_distance, place)
        u = r[:, 0] / r[:, 1]
        if robust:
            k = 1.5
            a = np.abs(u)
            u = np.sign(u) * np.where(a <= k, a, np.sqrt(np.maximum(2 * k * a - k * k, 0)))
        return u

    def jacobian(x):
        columns = []
        for i in free:
            step = np.zeros(4)
            step[i] = 1e-5 if i < 2 else 1e-8
            columns.append((f(x + step) - f(x - step)) / (2 * step[i]))
        return np.array(columns).T

    damping = 1e-3
    for _ in range(2000):
        u, j = f(x), jacobian(x)
        n = j.T @ j
        trial = x.copy()
        trial[free] -= np.linalg.solve(n + damping * np.diag(np.diag(n)), j.T @ u)
        if np.sum(f(trial) ** 2) < np.sum(u ** 2):
            x, damping = trial, damping / 5
        else:
            damping *= 4
        if damping > 1e12:
            break
    u, j = f(x), jacobian(x)
    factor = max(1.0, np.sum(u ** 2) / (len(u) - len(free))) if len(u) > len(free) else 1.0
    return x, np.linalg.inv(j.T @ j) * factor, np.sum(u ** 2)


def report(name, x, covariance=None, free=(0, 1, 2)):
    print(f"{name}\n  E {x[0] + ORIGIN[0]:.5f}  N {x[1] + ORIGIN[1]:.5f}  turn {x[2]:.8f}  scale {x[3]:.8f}")
    if covariance is not None:
        free = list(free)
        pick = lambda a, b: covariance[free.index(a), free.index(b)]
        if 0 in free:
            print(f"  NN {pick(1, 1):.5e}  NE {pick(0, 1):.5e}  EE {pick(0, 0):.5e}", end="")
        print(f"  sigma turn {math.sqrt(pick(2, 2)):.5e}")


def changed(index, distance):
    targets = [list(t) for t in TARGETS]
    targets[index][2] += distance
    return targets


def free_station():
    x, q, _ = minimise(TARGETS, (0, 1, 2))
    report("five targets", x, q)
    for i, (value, _) in enumerate(residuals(x, TARGETS)):
        print(f"    {'direction' if i % 2 == 0 else 'distance '} {i // 2}: {value:.4e}")
    x, q, _ = minimise(TARGETS, (0, 1, 2, 3))
    report("five targets with scale", x, q, (0, 1, 2, 3))
    x, q, _ = minimise(changed(1, 0.050), (0, 1, 2), robust=True)
    report("distance 1 wrong by 50 mm, robust", x)
    x, q, _ = minimise(changed(1, 0.050), (0, 1, 2))
    report("distance 1 wrong by 50 mm", x, q)
    x, q, _ = minimise(TARGETS[:2], (0, 1, 2))
    report("two targets", x, q)
    x, q, _ = minimise(TARGETS, (0, 1, 2), without_distance=(3,))
    report("distance 3 missing", x, q)
    x, q, _ = minimise(TARGETS[:3], (0, 1, 2), without_distance=(0, 1, 2))
    report("three directions", x, q)
    x, q, _ = minimise(TARGETS[:1], (2,), start=(10.0, 0.0, 0.7, 1.0))
    report("one target, station held at 434510, 5812400", x, q, (2,))


def two_solutions(first, second):
    """Distance to A, none to B: the law of cosines gives two places along the ray to B."""
    hz_a, s, a = plan(TARGETS[first])
    hz_b, _, b = plan(TARGETS[second])
    angle = hz_b - hz_a
    d = math.dist(a, b)
    root = math.sqrt(d * d - (s * math.sin(angle)) ** 2)
    for t in (s * math.cos(angle) + root, s * math.cos(angle) - root):
        print(f"targets {first} and {second}, no distance to the latter: length of its ray {t:.4f}")
        if t > 0:
            # bearing of A from the station: turn the measured triangle onto the known one
            m = complex(t * math.cos(hz_b), t * math.sin(hz_b)) - complex(s * math.cos(hz_a), s * math.sin(hz_a))
            k = complex(b[1] - a[1], b[0] - a[0])
            turn = math.atan2((k / m).imag, (k / m).real)
            station = complex(a[1], a[0]) - complex(s * math.cos(hz_a + turn), s * math.sin(hz_a + turn))
            report("  station", (station.imag, station.real, turn, 1.0))


def helmert():
    """Linear: E = x + a p + b q, N = y + a q - b p, with p, q measured."""
    for with_scale in (True, False):
        rows, right = [], []
        for target in TARGETS:
            hz, s, known = plan(target)
            p, q = s * math.sin(hz), s * math.cos(hz)
            rows += [[1, 0, p, q], [0, 1, q, -p]]
            right += [known[0], known[1]]
        rows, right = np.array(rows), np.array(right)
        if with_scale:
            (x, y, a, b), *_ = np.linalg.lstsq(rows, right, rcond=None)
            scale, turn = math.hypot(a, b), math.atan2(b, a)
        else:  # best rotation by singular values
            m = np.array([rows[0::2, 2], rows[0::2, 3]]).T
            k = np.array([right[0::2], right[1::2]]).T
            mc, kc = m.mean(axis=0), k.mean(axis=0)
            u, _, vt = np.linalg.svd((m - mc).T @ (k - kc))
            r = (u @ vt).T
            x, y = kc - r @ mc
            scale, turn = 1.0, math.atan2(r[0, 1], r[0, 0])
        a, b = scale * math.cos(turn), scale * math.sin(turn)
        v = rows @ np.array([x, y, a, b]) - right
        design = np.array([[r[0], r[1], r[3] * a - r[2] * b, (r[2] * a + r[3] * b) / scale] for r in rows])
        design = design[:, :4 if with_scale else 3] / 0.002
        factor = max(1.0, np.sum((v / 0.002) ** 2) / (len(v) - design.shape[1]))
        q = np.linalg.inv(design.T @ design) * factor
        report("Helmert" + (" with scale" if with_scale else ""), (x, y, turn, scale), q, (0, 1, 2, 3))
        print("    E, N residuals", " ".join(f"{value:.5f}" for value in v))


def heights():
    for name, power, targets in (
        ("height transfer", 2, TARGETS),
        ("Helmert height, 1/d", 1, TARGETS),
    ):
        h = np.array([t[4][2] + t[3] - INSTRUMENT_HEIGHT - t[2] * math.cos(t[1]) for t in targets])
        w = np.array([1 / t[2] ** power for t in targets])
        sigma = np.array([max(0.001, 5e-6 * t[2]) for t in targets])
        mean = np.sum(w * (h - h[0])) / np.sum(w) + h[0]
        factor = max(1.0, np.sum(((h - mean) / sigma) ** 2) / (len(h) - 1))
        variance = np.sum((w * sigma) ** 2) / np.sum(w) ** 2 * factor
        print(f"{name}: {mean:.6f}  HH {variance:.5e}  residuals", " ".join(f"{mean - v:.6f}" for v in h))


free_station()
two_solutions(2, 0)
two_solutions(4, 0)
helmert()
heights()
