/** Small Lottie documents: 40 x 40, ten frames in a second. */

type Json = Record<string, unknown>

export const RED = [1, 0, 0, 1]
export const GREEN = [0, 1, 0, 1]
export const BLUE = [0, 0, 1, 1]

export const still = (k: unknown): Json => ({ a: 0, k })

/** Goes evenly from the first value at frame 0 to the second at frame 8. */
export const moving = (first: number[], last: number[]): Json => ({
  a: 1,
  k: [
    { t: 0, s: first, i: { x: 1, y: 1 }, o: { x: 0, y: 0 } },
    { t: 8, s: last },
  ],
})

export const fill = (c: Json): Json => ({ ty: 'fl', nm: 'Fill', c, o: still(100) })

export const stroke = (c: Json, w = still(2)): Json => ({
  ty: 'st',
  nm: 'Stroke',
  c,
  w,
  o: still(100),
})

/** Two colour stops, from the left edge to the right. */
export const gradient = (k: Json): Json => ({
  ty: 'gf',
  nm: 'Gradient',
  t: 1,
  o: still(100),
  s: still([0, 0]),
  e: still([40, 0]),
  g: { p: 2, k },
})

const layer = (nm: string, ty: number, more: Json, position = [0, 0, 0]): Json => ({
  nm,
  ty,
  ip: 0,
  op: 10,
  st: 0,
  sr: 1,
  ks: {
    o: still(100),
    r: still(0),
    p: still(position),
    a: still([0, 0, 0]),
    s: still([100, 100, 100]),
  },
  ...more,
})

export const square = (name: string, style: Json, side = 40): Json =>
  layer(name, 4, {
    shapes: [
      { ty: 'rc', nm: 'Square', p: still([20, 20]), s: still([side, side]), r: still(0) },
      style,
    ],
  })

export const precomposition = (name: string, refId: string): Json =>
  layer(name, 0, { refId, w: 40, h: 40 })

export const image = (refId: string): Json => layer('Image', 2, { refId })

/** A square between two points of the diagonal. */
export const mask = (mode: string, from: number, to: number, isClosed = true): Json => {
  const corners = [
    [from, from],
    [to, from],
    [to, to],
    [from, to],
  ]
  const handles = corners.map(() => [0, 0])
  const pt = still({ c: isClosed, v: corners, i: handles, o: handles })
  return { mode, inv: false, pt, o: still(100), x: still(0) }
}

/** One text document for every text, five frames apart. */
export const words = (name: string, texts: string[], f = 'Body'): Json =>
  layer(
    name,
    5,
    {
      t: {
        d: {
          k: texts.map((t, index) => ({
            t: index * 5,
            s: { t, f, s: 30, j: 0, tr: 0, lh: 30, ls: 0, fc: [1, 0, 0] },
          })),
        },
        p: {},
        m: { g: 1, a: still([0, 0]) },
        a: [],
      },
    },
    [2, 32, 0],
  )

export const lottieOf = (layers: Json[], more: Json = {}): Json => ({
  v: '5.12.2',
  w: 40,
  h: 40,
  fr: 10,
  ip: 0,
  op: 10,
  layers,
  ...more,
})
