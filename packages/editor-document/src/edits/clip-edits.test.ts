/*
 * Tests the edits that act on clips, items and layers of a composition, mostly through tables of
 * an edit and its expected outcome. A shared base project serves the simple field edits and
 * refusals, while the boundary, row effect and media tests build small projects whose numbers can
 * be worked out by hand. Items are read back by id after an edit, and the row layout is compared
 * as text such as "a 0–4, b 4–5". The last test holds the edits to leaving their input unchanged,
 * which is also what lets the tables share one base.
 */
import { describe, expect, test } from 'vitest'

import { parseComposition } from '../composition/index.ts'
import type { MediaAsset } from '../document/index.ts'
import type {
  Clip,
  Composition,
  GifClip,
  GroupItem,
  ImageClip,
  LottieClip,
  TextClip,
  VideoClip,
} from '../items/index.ts'
import {
  audio,
  captions,
  group,
  image,
  layoutOf,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '../test-projects.ts'
import {
  applyRowEffectToClip,
  createMediaClip,
  findItemForEdit,
  moveLayoutBoundary,
  placeItem,
  setCaptionWords,
  setClipBackdrop,
  setClipBlend,
  setClipCaptioned,
  setClipEffects,
  setClipFraming,
  setClipFramingLayout,
  setClipMedia,
  setClipOpacity,
  setClipSound,
  setEffectItemEffect,
  setItemTransform,
  setLayerMuted,
  setLayoutCell,
  setLottieOverrides,
  setTimelineBackdrop,
} from './index.ts'

const itemOf = (from: Composition, id: string) => findItemForEdit(from, id).item
const key = (time: number) => ({ atTicks: seconds(time), value: 1, easing: 'linear' as const })
const crop = { left: 0.1, top: 0, right: 0.1, bottom: 0 }
const transform = { x: 0, y: 0, width: 10, height: 10 }

const lottie: LottieClip = {
  ...image('spark', 3, 1),
  kind: 'lottie',
  wrap: 'clamp',
  lottie: { assetId: 'spark' },
}
/**
 * The fade is there to show that changing the medium of a track keeps its other fields.
 */
const sound = { assetId: 'film', fadeIn: { durationTicks: 9, easing: 'linear' as const } }
const layout = { cells: [{ transform, crop }] }

/**
 * The rows have indexes 0 to 2, which makes 3 the missing layer in the refusals. The film has a
 * transcript, though an empty one.
 */
const base = project(
  {
    main: [
      video('film', 0, 2, { audio: sound, captioned: {} }),
      image('still', 2, 1, { layout }),
      lottie,
      text('title', 4, 1),
      group('pair', 5, [text('inner', 0, 1)]),
    ],
    sounds: [audio('song', 0, 1)],
    looks: [rowEffect('soft', 0, 1)],
  },
  { captions: captions({ film: [] }) },
)

/** The project with its main row locked. */
function locked(from: Composition): Composition {
  // Just the first row is locked, so an edit must touch an item of the main row to be refused.
  const [main, ...others] = from.timeline.layers
  return {
    ...from,
    timeline: { ...from.timeline, layers: [{ ...main!, locked: true }, ...others] },
  }
}

describe('fields of an item', () => {
  const paint = { kind: 'paint' as const, paint: '#fff' }
  const none: [] = []

  // Each row gives a title, the edit, the id of the item to read back and the fields expected on
  // it.
  test.each<[string, (from: Composition) => Composition, string, object]>([
    ['merge', (from) => setClipFraming(from, 'still', { crop }), 'still', { crop, layout }],
    [
      'are removed when they have no value',
      (from) => setClipSound(from, 'film', { fadeIn: undefined, gain: 2 }),
      'film',
      { audio: { assetId: 'film', gain: 2 } },
    ],
    [
      'reach into layouts',
      (from) => setLayoutCell(from, 'still', 0, { crop: undefined }),
      'still',
      { layout: { cells: [{ transform }] } },
    ],
    [
      'give a clip a scene',
      (from) => setClipBackdrop(from, 'spark', paint),
      'spark',
      { backdrop: paint },
    ],
    ['reach groups', (from) => setClipOpacity(from, 'pair', 0.5), 'pair', { opacity: 0.5 }],
    [
      'reach items in groups',
      (from) => setItemTransform(from, 'inner', { x: 7 }),
      'inner',
      { transform: { x: 7, y: 540 } },
    ],
  ])('%s', (_, edit, id, fields) => {
    expect(itemOf(edit(base), id)).toMatchObject(fields)
    // The same edit must throw on a locked row, not quietly do nothing. The row for "inner" shows
    // that the lock of a layer also covers items inside its groups.
    expect(() => edit(locked(base))).toThrow('Layer is locked')
  })

  test('a new framing takes the place of the zoom and of the old layout', () => {
    const zoomed = setClipFraming(base, 'still', { zoom: { factor: 2 } })
    const framed = setClipFramingLayout(zoomed, 'still', { transform }, undefined)
    // The clip had a layout from the base and a zoom from the step before, so both undefined
    // values here stand for a removal.
    const { zoom, layout: cells, transform: box } = itemOf(framed, 'still') as ImageClip
    expect([zoom, cells, box]).toEqual([undefined, undefined, transform])
  })

  // Each row pairs the expected message with the edit that must cause it. A group is an item but
  // not a clip, so clip edits report "pair" as missing, and on the locked project they do so
  // before the lock is mentioned.
  test.each<[string, (from: Composition) => Composition]>([
    ['A text clip has no framed picture', (from) => setClipFraming(from, 'title', {})],
    ['Missing clip pair', (from) => setClipFraming(from, 'pair', {})],
    ['Missing clip pair', (from) => setClipFraming(locked(from), 'pair', {})],
    [
      'A lottie clip has no framed picture',
      (from) => setClipBackdrop(from, 'spark', { kind: 'blurredSelf', radius: 1 }),
    ],
    ['Missing layout cell', (from) => setLayoutCell(from, 'still', 1, {})],
    ['Missing layout cell', (from) => setLayoutCell(from, 'still', -1, {})],
    ['A audio item has no opacity', (from) => setClipOpacity(from, 'song', 1)],
    ['An audio clip has no blend', (from) => setClipBlend(from, 'song', 'add')],
    ['An audio clip has no effects', (from) => setClipEffects(from, 'song', none)],
    [
      'Item title is not an effect',
      (from) => setEffectItemEffect(from, 'title', { shader: { type: 'none' } }),
    ],
    ['Clip still has no sound', (from) => setClipSound(from, 'still', {})],
    ['A image clip has no captions', (from) => setClipCaptioned(from, 'still', {})],
    ['Clip still is not captioned', (from) => setCaptionWords(from, 'still', none)],
    [
      'Caption words must be in time order',
      (from) =>
        setCaptionWords(
          from,
          'film',
          [2, 1].map((at) => ({ text: '', startTicks: at, endTicks: at })),
        ),
    ],
    ['A video clip is not a Lottie', (from) => setLottieOverrides(from, 'film', none)],
    ['Missing layer 3', (from) => setLayerMuted(from, 3, true)],
    [
      'Group transforms use uniform scale, not a stored box',
      (from) => setItemTransform(from, 'pair', { width: 1 }),
    ],
    [
      'Clip transforms use width and height',
      (from) => setItemTransform(from, 'film', { scale: 1 }),
    ],
    ['An audio clip has no transform', (from) => setItemTransform(from, 'song', { x: 1 })],
    [
      'timeline.backdrop.paint: Expected a CSS color',
      (from) => setTimelineBackdrop(from, { kind: 'paint', paint: 'red' }),
    ],
  ])('are refused where they have no place: %s', (message, edit) => {
    // Given a string, toThrow looks for it anywhere in the message, so a row may name just a part.
    expect(() => edit(base)).toThrow(message)
  })

  test('a text of its own size gets the box it was drawn in when it is resized', () => {
    const sizing = { mode: 'intrinsic' as const, anchorX: 0, anchorY: 0 }
    const value = project({ a: [text('t', 0, 1, { sizing })] })
    const resize = () => setItemTransform(value, 't', { width: 50 }, transform)
    // The drawn box is 10 by 10. The edit names a width of 50, and the height it leaves out comes
    // from that box.
    expect(itemOf(resize(), 't')).toMatchObject({
      sizing: { mode: 'bounds' },
      transform: { width: 50, height: 10 },
    })
    // Without the drawn box there is nothing to take the missing height from, so a resize throws.
    // A plain move needs no box and leaves the intrinsic sizing in place.
    expect(() => setItemTransform(value, 't', { width: 50 })).toThrow('evaluated geometry')
    expect(itemOf(setItemTransform(value, 't', { x: 5 }), 't')).toMatchObject({ sizing })
  })
})

describe('the boundary between two cells', () => {
  // The position of a transform is its centre: box(100, 200) has y 150 and height 100.
  const box = (top: number, bottom: number) => ({
    x: 50,
    y: (top + bottom) / 2,
    width: 100,
    height: bottom - top,
  })
  // A square cell that shows the middle half of the width holds a picture twice as wide as it is
  // high: 1 × 1 / 0.5 = 2, the aspect checked below.
  const whole = { left: 0.25, right: 0.25, top: 0, bottom: 0 }
  const split = project({
    main: [
      image('i', 0, 1, {
        transform: box(0, 100),
        crop: whole,
        layout: { cells: [{ transform: box(100, 200), crop: whole }] },
      }),
    ],
  })

  test('moves with the pictures keeping their proportions', () => {
    const clip = itemOf(moveLayoutBoundary(split, 'i', 0, 1, 150), 'i') as ImageClip
    // Cell 0 is the framing of the clip itself, and the cells of its layout follow from 1.
    const cells = [clip, ...clip.layout!.cells]
    // The shared edge goes from 100 to 150, while the outer edges at 0 and 200 stay where they
    // were.
    expect(cells.map((cell) => cell.transform)).toEqual([box(0, 150), box(150, 200)])
    for (const { transform: shape, crop: shown } of cells) {
      const { left, right, top, bottom } = shown!
      // Works back from the cell and its crop to the aspect of the uncropped picture. A cell of
      // 100 by 150 that shows the full height must show a third of the width: 0.667 / 0.333 = 2.
      const aspect = (shape.width / shape.height) * ((1 - top - bottom) / (1 - left - right))
      expect(aspect).toBeCloseTo(2)
      // Equal crops on both sides mean that the picture stays centred.
      expect(left).toBeCloseTo(right)
    }
  })

  // In order: a cell paired with itself, a position that is no number, a cell that does not exist,
  // the neighbours in swapped order, and a position that would leave the upper cell without
  // height.
  test.each([
    [0, 0, 50, 'Invalid layout boundary'],
    [0, 1, Number.NaN, 'Invalid layout boundary'],
    [0, 2, 50, 'Layout boundary requires unrotated neighbouring cells'],
    [1, 0, 50, 'Layout boundary must remain inside neighbouring cells'],
    [0, 1, 0, 'Layout boundary must remain inside neighbouring cells'],
  ])('of cells %d and %d cannot move to %d', (upper, lower, y, message) => {
    expect(() => moveLayoutBoundary(split, 'i', upper, lower, y)).toThrow(message)
  })
})

describe('a row effect dropped on a clip', () => {
  // The effect lasts 2 s in its row and has one key 1 s after its start.
  const effect = {
    ...rowEffect('e', 0, 2),
    effect: { shader: { type: 'blur' as const, strength: 1 }, animation: { strength: [key(1)] } },
  }
  // Timeline 4 to 6 s at speed 2 plays content 10 to 14 s, so timeline time t shows content 10 +
  // (t − 4) × 2.
  const clip = video('v', 4, 2, { speed: 2, contentInTicks: seconds(10) })
  const value = project({ row: [clip], looks: [effect] })

  // Dropped at 5, the effect would run to 7 but the clip ends at 6, giving content 12 to 14.
  // Dropped at 3, it starts before the clip and is cut to 10 to 12. At 5.95 a mere 0.05 s of the
  // clip is left, and the effect gets the whole clip instead.
  test.each([
    [5, 12, 14],
    [5.95, 10, 14],
    [3, 10, 12],
    [4, 10, 14],
  ])('at %d s acts from %d to %d s of its content', (at, from, to) => {
    const { project: applied } = applyRowEffectToClip(value, 'e', 'v', seconds(at))
    // The effect has moved onto the clip, so its own row is gone from the layout.
    expect(layoutOf(applied)).toEqual({ row: 'v 4–6' })
    const [window] = (itemOf(applied, 'v') as VideoClip).effects!
    expect([window!.fromTicks, window!.toTicks]).toEqual([seconds(from), seconds(to)])
    const keyTicks = window!.effect.animation!.strength![0]!.atTicks
    // Keys follow the drop time and are not held inside the window: dropped at 5.95, the key lies
    // at 15.9 s although the window ends at 14 s.
    expect(keyTicks).toBe(seconds(10 + (at + 1 - 4) * 2))
  })

  test('keeps a jump whose keys fall on one tick of a slow clip', () => {
    // The keys are one tick apart. At speed 0.1 that is a tenth of a tick of content, so both land
    // on tick 0 and the second value has to be kept as coincident with the first.
    const strength = [0, 1].map((atTicks) => ({ ...key(0), atTicks, value: atTicks }))
    const jump = { ...effect, effect: { ...effect.effect, animation: { strength } } }
    const slow = project({ row: [video('v', 0, 2, { speed: 0.1 })], looks: [jump] })
    const { project: applied } = applyRowEffectToClip(slow, 'e', 'v', 0)
    const [window] = (itemOf(parseComposition(applied), 'v') as VideoClip).effects!
    expect(window!.effect.animation!.strength).toMatchObject([
      { value: 0, coincident: [{ value: 1 }] },
    ])
  })

  test('needs an effect and a visual clip', () => {
    // The first call names a clip where the effect belongs, the second an effect where the clip
    // belongs.
    expect(() => applyRowEffectToClip(value, 'v', 'v', 0)).toThrow('Item v is not a row effect')
    expect(() => applyRowEffectToClip(value, 'e', 'e', 0)).toThrow('not e')
  })
})

describe('media', () => {
  const size = { width: 1920, height: 1080 }
  // The extra hundredth of a second shows that clip lengths are cut down to whole frames: 4.01 s
  // becomes 4 s.
  const film = {
    kind: 'video',
    assetId: 'new',
    durationTicks: seconds(4.01),
    hasAudio: true,
    ...size,
  }
  const picture = { kind: 'image', assetId: 'new', ...size }
  const opened = (media: object) => media as MediaAsset

  // Each row is a medium and some of the fields its clip must have. Stills bring no length of
  // their own and get 5 s.
  test.each<[object, object]>([
    [film, { durationTicks: seconds(4), audio: { assetId: 'new' }, wrap: 'clamp' }],
    [{ ...film, hasAudio: false }, { kind: 'video' }],
    [picture, { durationTicks: seconds(5), transform: { x: 540, y: 960, ...size } }],
    [
      { ...picture, kind: 'gif' },
      { wrap: 'repeat', gif: { assetId: 'new' } },
    ],
    [
      { ...film, kind: 'lottie' },
      { durationTicks: seconds(4), transform: size },
    ],
    [{ ...film, kind: 'audio' }, { audio: { assetId: 'new' } }],
  ])('%o become a clip that can be placed', (media, fields) => {
    const tall = project(
      { a: [] },
      { display: { width: 1080, height: 1920, backgroundColor: '#0' } },
    )
    const clip = createMediaClip(tall, opened(media), 'c', seconds(1))
    expect(clip).toMatchObject(fields)
    if (clip.kind === 'video') {
      // The video covers the tall display: its height of 1080 grows to 1920, so its width becomes
      // 1920 × 1920 / 1080 = 3413.33. The picture in the table keeps its own size, centred at 540,
      // 960.
      expect(clip.transform.width).toBeCloseTo(3413.33)
      // For a silent video the key itself must be absent, not present with an undefined value.
      expect('audio' in clip).toBe('hasAudio' in media && media.hasAudio)
    }
    expect(() => placeItem(tall, { kind: 'layer', layerId: 'a' }, clip)).not.toThrow()
  })

  test('shorter than a frame make no clip', () => {
    const short = opened({ ...film, durationTicks: 9 })
    expect(() => createMediaClip(base, short, 'c', 0)).toThrow('Media new is shorter than a frame')
    expect(() => setClipMedia(base, 'film', short)).toThrow('Media new is shorter than a frame')
  })

  test('take the place of others, with the later clips following', () => {
    const value = project({
      main: [
        video('a', 0, 10, { audio: sound, video: { assetId: 'film', freezeTicks: 9 } }),
        image('b', 10, 1),
        video('c', 11, 1),
      ],
      sounds: [audio('s', 0, 2, { speed: 2 })],
    })
    const replaced = setClipMedia(value, 'a', opened(film)).project
    // The new film lasts 4 s in place of 10, so both later clips move 6 s earlier.
    expect(layoutOf(replaced).main).toBe('a 0–4, b 4–5, c 5–6')
    const shown = itemOf(replaced, 'a') as VideoClip
    expect(shown.audio).toEqual({ ...sound, assetId: 'new' })
    // A frame of the old medium to hold says nothing about the new one.
    expect(shown.video).toEqual({ assetId: 'new' })
    // A longer medium does not stretch the video clip: it stays at 10 s and the row is unchanged.
    // As this medium is silent, the audio track goes.
    const longer = { ...film, durationTicks: seconds(20), hasAudio: false }
    const kept = setClipMedia(value, 'a', opened(longer)).project
    expect(layoutOf(kept).main).toBe(layoutOf(value).main)
    expect(itemOf(kept, 'a')).not.toHaveProperty('audio')
    const heard = opened({ kind: 'audio', assetId: 'new', durationTicks: seconds(10) })
    // Ten seconds of sound at speed 2 last 5 s on the timeline, so this clip grows from its former
    // 2 s.
    expect(layoutOf(setClipMedia(value, 's', heard).project).sounds).toBe('s 0–5')
    const gif = itemOf(setClipMedia(value, 'b', opened({ ...picture, kind: 'gif' })).project, 'b')
    expect(gif).toMatchObject({ kind: 'gif', wrap: 'repeat', durationTicks: seconds(1) })
    expect(gif).not.toHaveProperty('image')
    // A GIF can carry a speed, but once a still takes its place the field has no meaning and must
    // go.
    const back = project({ main: [{ ...(gif as GifClip), startTicks: 0, speed: 2 }] })
    expect(itemOf(setClipMedia(back, 'b', opened(picture)).project, 'b')).not.toHaveProperty(
      'speed',
    )
    // Images and GIFs can replace each other, as above, but a video clip does not turn into an
    // image, and a group shows no medium at all.
    expect(() => setClipMedia(value, 'a', opened(picture))).toThrow(
      'A video clip cannot show image media',
    )
    expect(() => setClipMedia(base, 'pair', opened(picture))).toThrow(
      'A group clip cannot show image media',
    )
  })

  test('fill the box of the clip they replace', () => {
    const square = project({ a: [image('i', 0, 1, { transform })] })
    const { crop: filled } = itemOf(
      setClipMedia(square, 'i', opened(picture)).project,
      'i',
    ) as ImageClip
    // The box is square, so the full height and 1080 / 1920 = 0.5625 of the width are shown. The
    // remaining 0.4375 is split evenly: 0.21875 on each side.
    expect(filled).toEqual({ left: 0.21875, right: 0.21875, top: 0, bottom: 0 })
  })

  test('leave effects and keyframes where they were on the timeline', () => {
    const effect = {
      shader: { type: 'blur' as const, strength: 1 },
      animation: { strength: [key(61)] },
    }
    // Keys and effect windows are in content time. The old content started at 60 s and the new
    // starts at 0, so each time drops by 60 s: 61 becomes 1, 62 becomes 2, and on the timeline
    // nothing moves.
    const clip = video('v', 0, 4, {
      contentInTicks: seconds(60),
      effects: [{ effect, fromTicks: seconds(60), toTicks: seconds(64) }],
      animation: { opacity: [key(62)] },
    })
    const replaced = setClipMedia(project({ a: [clip] }), 'v', opened(film)).project
    expect(itemOf(replaced, 'v')).toMatchObject({
      contentInTicks: 0,
      effects: [
        { fromTicks: 0, toTicks: seconds(4), effect: { animation: { strength: [key(1)] } } },
      ],
      animation: { opacity: [key(2)] },
    })
    const { image: _image, ...still } = image('g', 0, 4, { animation: { opacity: [key(1)] } })
    // At half speed, the key at 1 s of content appears 2 s into the clip. The still that replaces
    // it has no speed, so the key must be stored at 2 s to appear at the same moment.
    const slow: GifClip = { ...still, kind: 'gif', gif: sound, wrap: 'repeat', speed: 0.5 }
    const pictured = setClipMedia(project({ a: [slow] }), 'g', opened(picture)).project
    expect(itemOf(pictured, 'g')).toMatchObject({ animation: { opacity: [key(2)] } })
  })

  test('bring captions of their own or none', () => {
    const captioned = { presetId: 'bold', words: [], fromTicks: 0, toTicks: 9 }
    // Being listed counts here, even with no words: "new" has a transcript and "silent" has none.
    const spoken = { captions: captions({ film: [], new: [] }) }
    const value = project({ a: [video('v', 0, 1, { captioned })] }, spoken)
    const captionsWith = (assetId: string) => {
      const { project: replaced } = setClipMedia(value, 'v', opened({ ...film, assetId }))
      return (itemOf(parseComposition(replaced), 'v') as VideoClip).captioned
    }
    // The preset is a matter of style and stays, while the words and bounds belonged to the speech
    // of the old video and are dropped.
    expect(captionsWith('new')).toEqual({ presetId: 'bold' })
    expect(captionsWith('silent')).toBeUndefined()
  })
})

test('edits change no record they were given', () => {
  const frozen = parseComposition(
    project({ main: [video('v', 0, 2, { audio: sound })], a: [group('g', 0, [text('t', 0, 1)])] }),
  )
  // A deep copy is needed, since a second reference to the same object would change along with it.
  const before = structuredClone(frozen)
  setClipSound(frozen, 'v', { gain: 2 })
  setClipOpacity(frozen, 't', 0.1)
  const changed = setItemTransform(frozen, 'g', { scale: 2 })
  expect(frozen).toEqual(before)
  // Compared by identity: scaling the group must reuse its untouched child, not copy it.
  expect((itemOf(changed, 'g') as GroupItem).children[0]).toBe(
    itemOf(frozen, 't') as Clip | TextClip,
  )
})
