/*
 * Plays small text documents in a real browser and compares their frames with pictures drawn
 * straight onto a canvas in the same font. Documents are shown at three times their size, so
 * expected lengths are the document's numbers times 3. Expected pictures name the test family,
 * which the page knows only once a play has loaded the file, so they are drawn after it. Edges are
 * skipped in the comparisons.
 */
import fontUrl from '@fontsource/roboto/files/roboto-latin-900-normal.woff2?url'
import { describe, expect, test } from 'vitest'

import { canvasPicture, expectSamePicture } from '../../compositor/testing/index.ts'
import { fill, lottieOf, precomposition, RED, square, still, words } from '../testing/index.ts'
import { play, recolour } from '../testing/play.ts'

describe('text', () => {
  // Origin 'p' makes the path count as a font file, and the style 'Black' maps to weight 900,
  // which is why the expected pictures ask for 900.
  const fontsOf = (fFamily: string, fPath: string) => ({
    fonts: { list: [{ fName: 'Body', fFamily, fStyle: 'Black', fOrigin: 'p', fPath, ascent: 75 }] },
  })

  test('is drawn in its font file, with new words and a colour for each keyframe', async () => {
    // Compared again after destroy, so a probe or measuring element left in the body fails the
    // test.
    const elementCount = document.body.childElementCount
    const { draw, issues, destroy } = await play(
      lottieOf([words('Title', ['x', 'E'])], fontsOf('Test Face', fontUrl)),
      [{ kind: 'text', path: 'Title', value: 'Hi' }, recolour('Title/t/d/k/1/s/fc')],
    )
    const written = (text: string, colour: string) =>
      canvasPicture(120, 120, (context) => {
        Object.assign(context, { font: '900 90px "Test Face"', fillStyle: colour })
        context.fillText(text, 6, 96)
      })
    expect(issues).toEqual([])
    // The new words replace those of the first keyframe only: frame 6 still shows E, in the
    // changed green, and frame 1 shows Hi in the first keyframe's red.
    expectSamePicture(draw(6, 120), written('E', '#0f0'), { skipEdges: true })
    expectSamePicture(draw(1, 120), written('Hi', '#f00'), { skipEdges: true })
    destroy()
    expect(document.body.childElementCount).toBe(elementCount)
  })

  const inTestFace = (text: string) =>
    canvasPicture(120, 120, (context) => {
      Object.assign(context, { font: '900 90px "Test Face"', fillStyle: 'red' })
      context.fillText(text, 6, 96)
    })

  test('takes new words beside a shape of the same name', async () => {
    // The shape comes first under the shared name, so a search by name alone could stop at it
    // instead of the text.
    const { draw } = await play(
      lottieOf([square('Title', fill(still(RED)), 0), words('Title', ['x'])], {
        ...fontsOf('Test Face', fontUrl),
      }),
      [{ kind: 'text', path: 'Title', value: 'Hi' }],
    )
    expectSamePicture(draw(0, 120), inTestFace('Hi'), { skipEdges: true })
  })

  // Justification 2 centres the text on its position, here x 16, so a room of 32 reaches from 0 to
  // 32.
  const centred = words('Title', ['x'])
  Object.assign(centred.ks as object, { p: still([16, 32, 0]) })
  Object.assign((centred.t as { d: { k: [{ s: object }] } }).d.k[0].s, { j: 2 })

  const plate = { assets: [{ id: 'inner', layers: [centred] }] }

  // Room and left are in document units. The picture is 40 wide, so text that starts at 2 has 38
  // left.
  test.each([
    { holder: 'picture', path: 'Title', layer: words('Title', ['x']), room: 38, left: 2 },
    {
      holder: 'plate',
      path: 'Plate/Title',
      layer: precomposition('Plate', 'inner'),
      room: 32,
      left: 0,
    },
  ])('longer than its $holder gets smaller', async ({ path, layer, room, left }) => {
    const { draw } = await play(lottieOf([layer], { ...fontsOf('Test Face', fontUrl), ...plate }), [
      { kind: 'text', path, value: 'Elizabeth' },
    ])
    const fitting = canvasPicture(120, 120, (context) => {
      Object.assign(context, { font: '900 90px "Test Face"', fillStyle: 'red' })
      // The factor that makes the word just fit: with a room of 38 and a word 228 pixels wide, 114
      // / 228 gives 0.5 and a font of 45px.
      const share = (room * 3) / context.measureText('Elizabeth').width
      context.font = `900 ${90 * share}px "Test Face"`
      // The ascent is 75 percent of the size, 67.5 pixels here, and the baseline rises by half of
      // what it loses: at a share of 0.5 that is 16.875, from 96 to 79.125.
      context.fillText('Elizabeth', left * 3, 96 - (90 * 0.75 * (1 - share)) / 2)
    })
    expectSamePicture(draw(0, 120), fitting, { skipEdges: true })
  })

  test('spreads letters that the document has no glyphs for', async () => {
    // With no glyphs to give widths, the place of the i rests on the measured width of the H, and
    // a wrong one would shift it.
    const { draw } = await play(
      lottieOf([words('Title', ['Hi'])], { ...fontsOf('Test Face', fontUrl), chars: [] }),
    )
    expectSamePicture(draw(0, 120), inTestFace('Hi'), { skipEdges: true })
  })

  test('loses an outline that is animated to nothing', async () => {
    // The outline is written in beside the fill, so the letter has both before the animator acts.
    const title = JSON.parse(
      JSON.stringify(words('Title', ['E'])).replace(
        '"fc":[1,0,0]',
        '"fc":[1,0,0],"sc":[0,0,1],"sw":3',
      ),
    )
    // Start 0, end 100 and amount 100 make the animator act on the whole text at full strength.
    const selector = {
      t: 0,
      b: 1,
      rn: 0,
      sh: 1,
      s: still(0),
      e: still(100),
      o: still(0),
      a: still(100),
      xe: still(0),
      ne: still(0),
    }
    // The animator's width is added to the text's own: 3 and -3 give 0, so only the filled letter
    // may remain.
    title.t.a = [{ nm: 'Fade', s: selector, a: { sw: still(-3) } }]
    const { draw } = await play(lottieOf([title], fontsOf('Test Face', fontUrl)))
    expectSamePicture(draw(0, 120), inTestFace('E'), { skipEdges: true })
  })

  test('is stroked in its own width and colour', async () => {
    // Here the outline takes the place of the fill, so nothing but the stroke is drawn.
    const outlined = JSON.stringify(words('Title', ['E'])).replace(
      '"fc":[1,0,0]',
      '"sc":[0,0,1],"sw":3',
    )
    const { draw } = await play(lottieOf([JSON.parse(outlined)], fontsOf('Test Face', fontUrl)))
    const expected = canvasPicture(120, 120, (context) => {
      // The outline's width of 3 is 9 pixels at three times the size.
      Object.assign(context, { font: '900 90px "Test Face"', strokeStyle: 'blue', lineWidth: 9 })
      context.strokeText('E', 6, 96)
    })
    expectSamePicture(draw(0, 120), expected, { skipEdges: true })
  })

  test('whose fonts are missing is reported', async () => {
    // The data address can be fetched but holds no font, so loading fails without a server. Apart
    // from that, the layer names a font that is not in the list.
    const { issues } = await play(
      lottieOf([words('Title', ['a'], 'Other')], fontsOf('Lost Face', 'data:,nothing')),
    )
    // Matching a whole array also fixes its length and order: the font's issue comes first, then
    // the layer's.
    expect(issues).toMatchObject([
      {
        code: 'lottie-font-unavailable',
        path: 'fonts/Body',
        message: expect.stringContaining('Font file data:,nothing did not load: '),
      },
      {
        path: 'layers/Title',
        message: 'Text layer names font Other, which the animation does not list',
      },
    ])
  })
})
