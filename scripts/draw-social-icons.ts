/** Writes the local service's social icons as Lottie files: `node scripts/draw-social-icons.ts`. */

import { writeFileSync } from 'node:fs'

import * as marks from 'simple-icons'
import svgpath from 'svgpath'

type Point = [number, number]
/**
 * The three arrays run in step. For each vertex in v, i and o hold the incoming and outgoing curve
 * handles as offsets from that vertex, so a side with [0, 0] at both ends is straight.
 */
type Outline = { c: true; v: Point[]; i: Point[]; o: Point[] }

const FOLDER = new URL('../packages/local-service/content/static/icons/', import.meta.url)
const SIDE = 96
const MARK_SIDE = 24

/** A disc, less the nine panes between its two meridians and two parallels. */
const GLOBE = [
  'M12 0a12 12 0 1 0 0 24a12 12 0 1 0 0-24Z',
  'M12 2.2Q14.1 4 15.1 7.2H8.9Q9.9 4 12 2.2Z',
  'M8.4 9.2H15.6Q16.1 12 15.6 14.8H8.4Q7.9 12 8.4 9.2Z',
  'M8.9 16.8H15.1Q14.1 20 12 21.8Q9.9 20 8.9 16.8Z',
  'M8.8 2.5Q7.4 4.6 6.8 7.2H3.2Q5.1 3.8 8.8 2.5Z',
  'M15.2 2.5Q16.6 4.6 17.2 7.2H20.8Q18.9 3.8 15.2 2.5Z',
  'M2.4 9.2H6.4Q6 12 6.4 14.8H2.4Q1.6 12 2.4 9.2Z',
  'M21.6 9.2H17.6Q18 12 17.6 14.8H21.6Q22.4 12 21.6 9.2Z',
  'M8.8 21.5Q7.4 19.4 6.8 16.8H3.2Q5.1 20.2 8.8 21.5Z',
  'M15.2 21.5Q16.6 19.4 17.2 16.8H20.8Q18.9 20.2 15.2 21.5Z',
].join('')

const ICONS = {
  fb: marks.siFacebook.path,
  ig: marks.siInstagram.path,
  kick: marks.siKick.path,
  telegram: marks.siTelegram.path,
  tt: marks.siTiktok.path,
  tw: marks.siTwitch.path,
  w: marks.siWhatsapp.path,
  web: GLOBE,
  x: marks.siX.path,
  yt: marks.siYoutube.path,
}

const rounded = (point: number[]) => point.map((n) => Math.round(n * 100) / 100) as Point
const towards = (from: Point, to: Point, share = 1) =>
  rounded([(to[0] - from[0]) * share, (to[1] - from[1]) * share])

function outlinesOf(path: string): Outline[] {
  const outlines: Outline[] = []
  // Adds a vertex to the outline begun last. The leaving handle belongs to the vertex before, so
  // it is written back there; the new vertex keeps a zero one until the next segment replaces it.
  // Right after an M there is no vertex to write back to.
  function reach(to: Point, leaving: Point = [0, 0], arriving: Point = [0, 0]): void {
    const { v, i, o } = outlines.at(-1)!
    if (v.length > 0) o[v.length - 1] = leaving
    v.push(rounded(to))
    i.push(arriving)
    o.push([0, 0])
  }
  // Scaling by 96 / 24 = 4 fills the icon's side. The other steps make coordinates absolute, spell
  // out shorthand curves and turn arcs into curves, which leaves the few commands handled below. Z
  // needs no branch, as each outline is marked closed.
  const plain = svgpath(path)
    .scale(SIDE / MARK_SIDE)
    .abs()
    .unshort()
    .unarc()
  plain.iterate(([command, ...numbers], _index, x, y) => {
    const from: Point = [x, y]
    const [first, second, third] = [0, 2, 4].map((at) => numbers.slice(at, at + 2)) as [
      Point,
      Point,
      Point,
    ]
    if (command === 'M') outlines.push({ c: true, v: [], i: [], o: [] })
    if (command === 'M' || command === 'L') reach(first)
    // H and V carry a single number, so the other coordinate comes from the current point.
    if (command === 'H') reach([first[0], y])
    if (command === 'V') reach([x, first[0]])
    // A quadratic curve becomes a cubic one with handles two thirds of the way to its control
    // point. From [0, 0] over [30, 0] to [30, 30], the handles are [20, 0] and [0, -20].
    if (command === 'Q') reach(second, towards(from, first, 2 / 3), towards(second, first, 2 / 3))
    if (command === 'C') reach(third, towards(from, first), towards(third, second))
  })
  return outlines
}

function fileOf(key: string, path: string) {
  const still = (k: unknown) => ({ a: 0, k })
  const ks = {
    o: still(100),
    r: still(0),
    p: still([0, 0]),
    a: still([0, 0]),
    s: still([100, 100]),
  }
  // Long enough for any animation that the icon is put into.
  const layer = { ind: 1, ip: 0, op: 9000, st: 0, sr: 1, ks }
  // Fill rule 2 is even-odd: an outline inside another cuts a hole, whichever way it is drawn. The
  // panes of the globe depend on it.
  const shapes = [
    ...outlinesOf(path).map((outline) => ({ ty: 'sh', nm: 'Outline', ks: still(outline) })),
    { ty: 'fl', nm: 'Fill', c: still([1, 1, 1, 1]), o: still(100), r: 2 },
  ]
  const [id, size] = [`icon_${key}`, { w: SIDE, h: SIDE }]
  return {
    v: '5.7.0',
    fr: 30,
    ip: 0,
    op: 30,
    ...size,
    assets: [{ id, layers: [{ ...layer, ty: 4, nm: 'Mark', shapes }] }],
    layers: [{ ...layer, ty: 0, nm: id, refId: id, ...size }],
  }
}

for (const [key, path] of Object.entries(ICONS)) {
  writeFileSync(new URL(`${key}.json`, FOLDER), `${JSON.stringify(fileOf(key, path))}\n`)
}
