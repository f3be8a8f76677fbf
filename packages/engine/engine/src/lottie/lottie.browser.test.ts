/*
 * Draws small generated documents, and one real animation, in a browser and compares the resulting
 * pixels. The cases go through `play`, which loads the source, builds a player and draws it to a
 * canvas, except where loading alone should refuse the document. Squares are centred at 20,20 in a
 * 40 by 40 document, so expected colours and edges can be worked out by hand. The groups cover
 * drawing, overrides of colours and widths, and failures while loading.
 */
import type { LottieOverride } from '@kavrix/editor-document'
import realUrl from 'lottie-web/test/animations/bodymovin.json?url'
import { describe, expect, test } from 'vitest'

import { canvasPicture, expectSamePicture, pixelAt } from '../compositor/testing/index.ts'
import { loadLottieAsset } from './index.ts'
import {
  BLUE,
  fill,
  gradient,
  GREEN,
  image,
  lottieOf,
  mask,
  moving,
  precomposition,
  RED,
  square,
  still,
  stroke,
} from './testing/index.ts'
import { bytesOf, play, recolour } from './testing/play.ts'

describe('drawing', () => {
  test('colours hold through resizes and empty frames', async () => {
    const { centreAt } = await play(lottieOf([square('Box', fill(still(RED)))]))
    expect(centreAt(0)).toEqual(bytesOf(RED))
    expect(centreAt(0, 80)).toEqual(bytesOf(RED))
    // The empty frame must clear the canvas to full transparency, and the draw after it must bring
    // the colour back at the same size.
    expect(centreAt('empty', 80)).toEqual([0, 0, 0, 0])
    expect(centreAt(3, 80)).toEqual(bytesOf(RED))
  })

  test('a translucent fill fades with its layer', async () => {
    const box = square('Box', { ...fill(still(RED)), o: still(40) })
    const { centreAt } = await play(lottieOf([{ ...box, ks: { o: still(50) } }]))
    // Opacities multiply: 0.4 of the fill times 0.5 of the layer is 0.2, and 0.2 of 255 is 51. Red
    // is 51 as well, because the expected channels are premultiplied by alpha.
    expect(centreAt(0)).toEqual([51, 0, 0, 51])
  })

  // Earlier layers lie on top. Red screened over blue gives magenta, and if the green square
  // wrongly kept that blend mode, the centre would turn white instead of green.
  test('a layer over one that blends is plain', async () => {
    const { centreAt } = await play(
      lottieOf([
        square('Top', fill(still(GREEN)), 10),
        { ...square('Screen', fill(still(RED))), bm: 2 },
        square('Ground', fill(still(BLUE))),
      ]),
    )
    expect(centreAt(0)).toEqual(bytesOf(GREEN))
  })

  test('a layer behind a matte is whole when drawn larger than the document', async () => {
    const matte = { ...square('Matte', fill(still(BLUE)), 20), ind: 1, td: 1 }
    const { draw } = await play(
      lottieOf([matte, { ...square('Box', fill(still(RED))), ind: 2, tt: 1 }]),
    )
    // The matte has side 20 and so spans 10 to 30. At three times the size that is 30 to 90, a
    // square of 60; a matte buffer left at document size would cut the box short.
    const expected = canvasPicture(120, 120, (context) => {
      context.fillStyle = 'red'
      context.fillRect(30, 30, 60, 60)
    })
    expectSamePicture(draw(0, 120), expected)
  })

  test('a fading composition with a matte in it leaves what lies beneath alone', async () => {
    const matte = { ...square('Matte', fill(still(BLUE)), 20), ind: 1, td: 1 }
    const { draw } = await play(
      lottieOf(
        [
          { ...precomposition('Comp', 'inner'), ks: { o: still(60) } },
          square('Ground', fill(still(GREEN))),
        ],
        {
          assets: [
            { id: 'inner', layers: [matte, { ...square('Box', fill(still(RED))), ind: 2, tt: 1 }] },
          ],
        },
      ),
    )
    // Inside the matte, red at 0.6 lies over green: 0.6 of 255 is 153 and the remaining 0.4 is
    // 102. At 5,5 the matte hides the box, so the ground must show through unchanged.
    const picture = draw(0)
    expect([pixelAt(picture, 20, 20), pixelAt(picture, 5, 5)]).toEqual([
      [153, 102, 0, 255],
      bytesOf(GREEN),
    ])
  })

  // The layer below has number 9, so neither a matte numbered 4 nor one without a number can be
  // found by counting back from it. Position in the list has to decide.
  test.each([
    ['with numbers that skip', { ind: 4 }],
    ['without a number', {}],
  ])('the matte of a layer is the one just above it, %s', async (_, number) => {
    const matte = { ...square('Matte', fill(still(BLUE)), 20), ...number, td: 1 }
    const { draw } = await play(
      lottieOf([matte, { ...square('Box', fill(still(RED))), ind: 9, tt: 1 }]),
    )
    const picture = draw(0)
    expect([pixelAt(picture, 20, 20), pixelAt(picture, 5, 5)]).toEqual([bytesOf(RED), [0, 0, 0, 0]])
  })

  // `tt` asks for a matte, but no layer stands above this one. The corner at 5,5 shows that the
  // box is neither hidden nor clipped.
  test('a layer whose matte is missing is drawn whole', async () => {
    const { draw } = await play(lottieOf([{ ...square('Box', fill(still(RED))), tt: 1 }]))
    expect(pixelAt(draw(0), 5, 5)).toEqual(bytesOf(RED))
  })

  // Pure red has a brightness of about 0.21, which is 54 of 255. Mode 4 takes the inverse, 255 -
  // 54 = 201.
  test.each([
    [3, 54],
    [4, 201],
  ])('a matte can count by its brightness (%i)', async (tt, alpha) => {
    const matte = { ...square('Matte', fill(still(RED))), ind: 1, td: 1 }
    const { centreAt } = await play(
      lottieOf([matte, { ...square('Box', fill(still(BLUE))), ind: 2, tt }]),
    )
    expect(centreAt(0)).toEqual([0, 0, alpha, alpha])
  })

  // Each pattern reads the diagonal at 5, 15, 25 and 35, with # for opaque. Masks apply in list
  // order: adding 0 to 30 gives "###.", and subtracting 10 to 20 then clears the point at 15,
  // which leaves "#.#.". When the first mask subtracts, it cuts from the whole layer, hence "#..#"
  // for 10 to 30.
  test.each([
    ['cut a hole', [mask('s', 10, 30)], '#..#'],
    ['cut the added ones', [mask('a', 0, 30), mask('s', 10, 20)], '#.#.'],
    ['leave an overlap', [mask('a', 0, 20), mask('i', 10, 40)], '.#..'],
    ['add to what was cut', [mask('s', 0, 30), mask('a', 10, 20)], '.#.#'],
    ['be inverted', [{ ...mask('a', 10, 30), inv: true }], '#..#'],
    ['be open and without effect', [mask('a', 10, 30, false)], '####'],
  ])('masks can %s', async (_, masksProperties, diagonal) => {
    const box = { ...square('Box', fill(still(RED))), hasMask: true, masksProperties }
    const picture = (await play(lottieOf([box]))).draw(0)
    const shown = [5, 15, 25, 35].map((at) => (pixelAt(picture, at, at)[3] === 255 ? '#' : '.'))
    expect(shown.join('')).toBe(diagonal)
  })

  test('a real animation looks the same after seeks and resizes as in a fresh player', async () => {
    const [used, fresh] = await Promise.all([play(realUrl), play(realUrl)])
    // Jumps back and forth at changing widths, so anything the player keeps from an earlier frame
    // or size would show up against the fresh one.
    for (const [frame, width] of [
      [90, 320],
      [5, 100],
      [70, 160],
    ] as const)
      used.draw(frame, width, 40)
    const expected = fresh.draw(40.5, 160, 40)
    // Two blank pictures would also match, so the expected one must contain something.
    expect(expected.data.some(Boolean)).toBe(true)
    expectSamePicture(used.draw(40.5, 160, 40), expected, { tolerance: 8, skipEdges: true })
  })

  test('a frame that cannot be drawn fails every time, and the others still draw', async () => {
    // The second stop has offset 2, outside the 0 to 1 that a canvas gradient accepts, so drawing
    // throws. The layer starts at frame 5, which leaves frame 1 drawable.
    const broken = { ...square('Late', gradient(still([0, 1, 0, 0, 2, 0, 0, 1]))), ip: 5 }
    const { centreAt } = await play(lottieOf([broken, square('Box', fill(still(RED)))]))
    expect(() => centreAt(6)).toThrow('addColorStop')
    // Asked for again on purpose: a player that took frame 6 as already drawn would return a stale
    // picture instead of failing.
    expect(() => centreAt(6)).toThrow('addColorStop')
    expect(centreAt(1)).toEqual(bytesOf(RED))
  })
})

describe('overrides', () => {
  test('reach into precompositions and follow the palette', async () => {
    const document = lottieOf([precomposition('Comp', 'inner')], {
      assets: [{ id: 'inner', layers: [square('Box', fill(still(RED)))] }],
    })
    // The path runs through layer names from the outside in, then the shape's name, then the
    // property keys. The paint names a slot, so its colour comes from the palette given to the
    // player.
    const bound: LottieOverride = { kind: 'fill', path: 'Comp/Box/Fill/c/k', paint: { slot: 2 } }
    const { centreAt, issues } = await play(document, [bound], { 2: '#00f' })
    expect([centreAt(0), centreAt(7, 80), issues]).toEqual([bytesOf(BLUE), bytesOf(BLUE), []])
    // Without a palette the slot has no colour, and building the player must fail rather than fall
    // back to red.
    await expect(play(document, [bound])).rejects.toThrow('Unbound palette slot 2')
  })

  test('of one keyframe last, and leave the other keyframes alone', async () => {
    const solid = await play(lottieOf([square('Box', fill(moving(RED, BLUE)))]), [
      recolour('Box/Fill/c/k/1/s'),
    ])
    // Frame 9 lies after the last keyframe at 8 and shows the new green. Returning to frame 0
    // proves that the first keyframe kept its red.
    expect([0, 9, 0].map((frame) => solid.centreAt(frame))).toEqual([RED, GREEN, RED].map(bytesOf))
    // Both stops share one colour within a keyframe, so the centre is plain red at the start and
    // would be plain blue at the end without the override.
    const stops = moving([0, 1, 0, 0, 1, 1, 0, 0], [0, 0, 0, 1, 1, 0, 0, 1])
    const graded = await play(lottieOf([square('Sky', gradient(stops))]), [
      recolour('Sky/Gradient/g/k/k/1/s'),
    ])
    expect([0, 9].map((frame) => graded.centreAt(frame))).toEqual([RED, GREEN].map(bytesOf))
  })

  test('give a gradient other stops and a stroke another width', async () => {
    const stops = [0, 0.25, 0.75, 1].map((offset) => ({
      offset,
      color: offset % 1 ? '#00f' : '#fff',
    }))
    const layers = [
      square('Rim', stroke(still(RED), moving([1], [2])), 30),
      square('Sky', gradient(still([0, 1, 0, 0, 1, 1, 0, 0]))),
    ]
    const { draw } = await play(lottieOf(layers), [
      { kind: 'fill', path: 'Sky/Gradient/g/k/k', paint: { stops } },
      { kind: 'stroke', path: 'Rim/Stroke/c/k', paint: { rgba: GREEN } },
      { kind: 'strokeWidth', path: 'Rim/Stroke/w/k', value: 10 },
    ])
    // The rim's left edge is at x = 5. A width of 10 covers 0 to 10 and so reaches x = 8, which
    // the original width of at most 2 would not. The centre at 20 lies between the blue stops.
    expect([8, 20].map((x) => pixelAt(draw(4), x, 20))).toEqual([GREEN, BLUE].map(bytesOf))
  })

  test('that find nothing are reported, unless they are optional', async () => {
    // No layer refers to this asset. Its path exists in the document but nothing draws it, which
    // gives a different code from a path that is not found.
    const unused = { id: 'unused', layers: [square('', fill(still(RED)))] }
    const { issues } = await play(lottieOf([], { assets: [unused] }), [
      recolour('Gone/Fill/c/k'),
      { ...recolour('Also gone'), optionalTarget: true },
      recolour('Asset/Layer/Fill/c/k'),
    ])
    expect(issues.map(({ code, path }) => [code, path])).toEqual([
      ['lottie-override-path', 'Gone/Fill/c/k'],
      ['lottie-override-not-applied', 'Asset/Layer/Fill/c/k'],
    ])
  })

  test.each([
    ['has no name', '', 'Layer'],
    ['has a slash in its name', '24/7', '24/7'],
  ])('reach a layer that %s', async (_, name, path) => {
    const document = lottieOf([precomposition(name, 'inner')], {
      assets: [{ id: 'inner', layers: [square(name, fill(moving(RED, RED)))] }],
    })
    // The composition and the layer inside it share one name, so the path repeats it. Both
    // keyframes are recoloured because frame 4 lies between them and would mix in red if one were
    // missed.
    const { centreAt, issues } = await play(document, [
      recolour(`${path}/${path}/Fill/c/k/0/s`),
      recolour(`${path}/${path}/Fill/c/k/1/s`),
    ])
    expect([centreAt(4), issues]).toEqual([bytesOf(GREEN), []])
  })
})

describe('loading', () => {
  // With `e` set to 1 the picture is embedded in `p`, and the folder in `u` must not be put in
  // front of it.
  const assetsOf = (p: string) => ({
    assets: [{ id: 'photo', w: 40, h: 40, e: 1, u: 'ignored/', p }],
  })
  const bluePicture = () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 40 })
    Object.assign(canvas.getContext('2d')!, { fillStyle: 'blue' }).fillRect(0, 0, 40, 40)
    return canvas.toDataURL()
  }

  test('an image is drawn, and one that does not decode is reported', async () => {
    expect((await play(lottieOf([image('photo')], assetsOf(bluePicture())))).centreAt(0)).toEqual(
      bytesOf(BLUE),
    )
    // The payload is valid base64 for three bytes, but they form no picture, so the failure comes
    // from decoding and not from reading the address.
    expect(
      (await play(lottieOf([image('photo')], assetsOf('data:image/png;base64,AAAA')))).issues,
    ).toMatchObject([{ code: 'lottie-image-unavailable', path: 'assets/photo' }])
  })

  // The sound's file sits among the assets just as images do. Trying to decode it as a picture
  // would report a false issue.
  test('a sound is no missing image', async () => {
    const sound = { ...image('music'), ty: 6, au: { lv: still([100, 100]) } }
    const { centreAt, issues } = await play(
      lottieOf([sound, square('Box', fill(still(RED)))], {
        assets: [{ id: 'music', u: '', p: 'data:audio/mpeg;base64,AAAA', e: 1 }],
      }),
    )
    expect([centreAt(0), issues]).toEqual([bytesOf(RED), []])
  })

  // The count may be fixed or reached only by the last keyframe. The loader is called directly, so
  // the refusal comes before a player is built.
  test.each([still(1e9), moving([1], [1e9])])('a repeater without bound is refused', async (c) => {
    await expect(loadLottieAsset(lottieOf([square('Box', { ty: 'rp', c })]))).rejects.toThrow(
      'Lottie animation has too many layers',
    )
  })

  test('a damaged document fails instead of waiting', async () => {
    // A fill without a colour. It is tried alone and beside a valid image, since a pending image
    // must not hide the failure or leave the promise open.
    const colourless = square('Box', { ty: 'fl' })
    await expect(play(lottieOf([], { fonts: {} }))).rejects.toThrow('Lottie data failed')
    await expect(play(lottieOf([colourless]))).rejects.toThrow(TypeError)
    await expect(
      play(lottieOf([colourless, image('photo')], assetsOf(bluePicture()))),
    ).rejects.toThrow(TypeError)
    await expect(play(lottieOf([precomposition('Comp', 'absent')]))).rejects.toThrow(TypeError)
  })
})
