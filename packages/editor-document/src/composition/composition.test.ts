/*
 * Pins down how a project is read: which damaged records are refused and with what path, which
 * rules span the whole document, and what a second reading reuses. Many cases start from one
 * sample project, of which a copy gets fields overwritten by path; the safe parser then runs on it
 * and its issues are flattened to strings. The tables compare these lists in full, so a missing,
 * additional or reordered issue fails a case. The last group feeds the result of one reading into
 * the next and compares object identity.
 */
import { describe, expect, test } from 'vitest'

import type { Composition, TextClip, VideoClip } from '../items/index.ts'
import {
  audio,
  captions,
  crossFade,
  group,
  image,
  project,
  rowEffect,
  seconds,
  text,
  video,
} from '../test-projects.ts'
import { parseComposition, safeParseComposition, SchemaError } from './index.ts'

const key = (atTicks: number, value: number) => ({ atTicks, value, easing: 'linear' as const })
/**
 * A step is a keyframe with a pose added. The default x gives the pose something to animate; a
 * pose that holds only a charRange is refused, as a case below shows.
 */
const pose = (atTicks: number, fields: object = { x: 1 }) => ({ ...key(atTicks, 0), pose: fields })
const around = (place: string, kind = 'box') => ({ around: place, look: { kind } })

/**
 * The paths below count on this order: layer 0 is main, layer 1 titles and layer 2 looks. The
 * clips of main must follow each other without a gap, so film fills 0 to 4 seconds, still 4 to 8,
 * and pair begins at 8.
 */
function sample(): Composition {
  return project(
    {
      main: [
        video('film', 0, 4, { captioned: {}, transitionOut: crossFade(1) }),
        image('still', 4, 4),
        group('pair', 8, [text('inner', 0, 2), audio('beep', 0, 1)]),
      ],
      titles: [text('title', 0, 2), text('end', 5, 2)],
      looks: [rowEffect('soft', 0, 8)],
    },
    { captions: captions({ film: [{ text: 'Hi', startTicks: 0, endTicks: 9 }] }) },
  )
}

/** Sets fields of the sample by their path, as a damaged or foreign file would have them. */
function damaged(changes: Record<string, unknown>): unknown {
  // A structured clone is deep and not frozen, so the writes below succeed and reach no other
  // project.
  const value = structuredClone(sample())
  for (const [path, part] of Object.entries(changes)) {
    const keys = path.split('/')
    const last = keys.pop()!
    // Array positions serve as names too: timeline/layers/0/clips/1/crop walks to the second clip
    // of the first layer and sets its crop. Every part before the last must lead to an existing
    // object, which is why the cases set a whole animation rather than a track inside a missing
    // one.
    const owner = keys.reduce((record, name) => record[name] as Fields, value as unknown as Fields)
    // Assigning undefined leaves the key in place, and the cases about fields without a value
    // depend on that.
    owner[last] = part
  }
  return value
}
type Fields = { [name: string]: unknown }

/**
 * An empty list means that the project was accepted. Custom issues show their message, since
 * importers rely on it; for the others only the code counts, so the wording of the schema library
 * does not matter here.
 */
function issuesOf(value: unknown): string[] {
  const result = safeParseComposition(value)
  if (result.success) return []
  return result.issues.map(({ code, path, message }) =>
    code === 'custom' ? `${path.join('/')}: ${message}` : `${path.join('/')} (${code})`,
  )
}

/**
 * These are positions, not ids, so moving a clip or a layer of the sample would point them at
 * another record.
 */
const film = 'timeline/layers/0/clips/0'
const still = 'timeline/layers/0/clips/1'
const title = 'timeline/layers/1/clips/0'

describe('a damaged record is refused with its path', () => {
  // Two boundaries are easy to miss in this table. A mirrored loop has half its period as its
  // window, so with a period of 100 a step at 50 passes and one at 51 does not. Crops of 0.5 from
  // the left and 0.5 from the right leave no width and are refused.
  test.each<[string, Record<string, unknown>, string[]]>([
    [
      'colours, also inside of paints',
      {
        'timeline/backdrop': { kind: 'paint', paint: { gradient: 'linear', angle: 0, stops: [] } },
        [`${still}/stroke`]: { width: 1, style: 'dot', paint: 'blue' },
      },
      ['timeline/backdrop/paint/stops (too_small)', `${still}/stroke/paint: Expected a CSS color`],
    ],
    [
      'keyframes out of order',
      { [`${still}/animation`]: { opacity: [key(5, 1), key(5, 0)] } },
      [`${still}/animation/opacity: Keyframes must be in strictly increasing time order`],
    ],
    [
      'text backgrounds in a wrong place',
      {
        [`${title}/text/style/backgrounds`]: [around('line'), around('block')],
        [`${title}/text/runs/0/style/backgrounds`]: [around('word')],
      },
      [
        `${title}/text/style/backgrounds: A style has one text box`,
        `${title}/text/runs/0/style/backgrounds/0/look/kind (invalid_union)`,
      ],
    ],
    [
      'steps and poses of animations',
      {
        [`${still}/animations`]: [
          { phase: 'in', durationTicks: 9, steps: [pose(0, { charRange: 'full' }), pose(0)] },
          { phase: 'loop', periodTicks: 100, mirror: true, steps: [pose(51)] },
          { phase: 'loop', periodTicks: 100, mirror: true, steps: [pose(50)] },
        ],
        [`${title}/text/style/backgrounds`]: [{ ...around('block'), animation: {} }],
      },
      [
        `${still}/animations/0/steps/0/pose: Pose must animate a property`,
        `${still}/animations/0/steps: Steps must be strictly ascending`,
        `${still}/animations/1: Steps must lie inside the animation window`,
        `${title}/text/style/backgrounds/0/animation: A background animation needs a phase`,
      ],
    ],
    [
      'effects',
      {
        [`${film}/effects`]: [
          {
            effect: { shader: { type: 'none' }, animation: { amount: [key(0, 0)] } },
            fromTicks: 5,
            toTicks: 4,
          },
        ],
        'timeline/layers/2/clips/0/effect': {
          shader: { type: 'background_blur', blur_radius: 1, direction: [0, 1] },
          animation: { blur_radius: [key(0, 0)], direction: [key(0, 0)] },
        },
      },
      [
        `${film}/effects/0/effect/animation/amount: Unknown numeric none slider amount`,
        `${film}/effects/0/toTicks: Effect window ends before its start`,
        'timeline/layers/2/clips/0/effect/animation/direction: Unknown numeric background_blur slider direction',
      ],
    ],
    [
      'transitions without a look',
      { [`${film}/transitionOut/shader`]: undefined },
      [`${film}/transitionOut: A transition needs a shader or an overlay`],
    ],
    [
      'crops without a picture',
      { [`${still}/crop`]: { left: 0.5, right: 0.5, top: 0, bottom: 0 } },
      [`${still}/crop: Crop must leave a visible source rectangle`],
    ],
    [
      'captions',
      {
        'captions/transcripts/film/0/endTicks': -1,
        'captions/activeWord': { backgrounds: [around('line')] },
        'captions/animations': [
          {
            phase: 'in',
            trigger: 'word',
            split: { by: 'whole' },
            durationTicks: 9,
            steps: [pose(10)],
          },
        ],
        [`${film}/captioned`]: {
          fromTicks: 10,
          toTicks: 5,
          activeLine: { backgrounds: [around('block')] },
        },
      },
      [
        'captions/animations/0: Caption steps must lie inside the animation window',
        'captions/transcripts/film/0: Word end precedes its start',
        'captions/activeWord/backgrounds: Active word backgrounds surround each word',
        `${film}/captioned: Caption span is reversed`,
        `${film}/captioned/activeLine/backgrounds: Active line backgrounds surround each line`,
      ],
    ],
  ])('%s', (_, changes, issues) => {
    // The issues follow the order in which the records are read, not that of the changes: the
    // captions case sets its animations third but expects them first.
    expect(issuesOf(damaged(changes))).toEqual(issues)
  })
})

describe('the runs of a text', () => {
  const run = (start: number, end: number, style: object = {}) => ({ start, end, style })
  const runs = `${title}/text/runs`
  const covering = 'Runs must cover the entire UTF-16 string; empty text has no runs'
  const contiguous = 'Runs must be nonempty, ordered and contiguous'

  // Lengths count UTF-16 units: the bookmark sign takes two, so a run from 0 to 1 covers only half
  // of it. Empty text wants no runs at all, so a single run there breaks both the covering and the
  // order rule.
  test.each([
    ['', [], []],
    ['', [run(0, 1)], [`${runs}: ${covering}`, `${runs}/0: ${contiguous}`]],
    ['🔖', [run(0, 1)], [`${runs}: ${covering}`]],
    ['Hello', [run(0, 3), run(3, 5)], [`${runs}/1: Adjacent equal runs must be merged`]],
    // What has no value is lost in a stored file, and the runs would be equal on reopening.
    [
      'Hello',
      [run(0, 3), run(3, 5, { fill: undefined })],
      [`${runs}/1: Adjacent equal runs must be merged`],
    ],
    ['Hello', [run(0, 2), run(3, 5, { fontSize: 9 })], [`${runs}/1: ${contiguous}`]],
  ])('of "%s": %j', (value, runs, issues) => {
    // Text and runs are replaced together, because the runs of the sample would not fit another
    // text.
    const changes = { [`${title}/text/value`]: value, [`${title}/text/runs`]: runs }
    expect(issuesOf(damaged(changes))).toEqual(issues)
  })

  test('carry what a track changes', () => {
    // The stroke goes on the style of the text alone. The track is still refused, because the run
    // has no stroke of its own.
    const stroke = { color: '#000', width: 1 }
    const tracks = { 'stroke.width': [key(0, 0)], 'wrap.width': [key(0, 0)] }
    const changes = {
      [`${title}/text/animation`]: tracks,
      [`${title}/text/style/stroke`]: stroke,
      [`${title}/text/style/backgrounds`]: [around('line')],
    }
    expect(issuesOf(damaged(changes))).toEqual([
      `${title}/text/animation/stroke.width: A stroke.width track needs a stroke on the text and every run`,
      `${title}/text/animation/wrap.width: A wrap.width track needs a wrap on the text`,
      `${title}/text/style/backgrounds: A text clip's box surrounds the whole text`,
    ])
  })
})

describe('rules that span the document', () => {
  // The limit is tight: a cross fade of one second fits between two clips of one second each,
  // while a second part longer by 2e-9 seconds is already refused.
  const tooLong = 'Transition windows exceed available clip handles'
  // Three situations below earn this message: a gap from 1 to 1.6 seconds, a group as the
  // neighbour, and no following clip at all.
  const notAdjacent =
    'Transition requires the adjacent visual clip within the saved SDK adjacency envelope'

  // These projects satisfy the types and break only rules between records. The asset id
  // constructor is chosen because every plain object inherits a property of that name, which must
  // not count as a transcript.
  test.each<[string, Composition, string[]]>([
    ['the sample is sound', sample(), []],
    [
      'ids are unique, also inside of groups',
      project({
        a: [text('x', 0, 1)],
        b: [text('y', 0, 1), group('g', 2, [group('h', 0, [text('x', 0, 1)])])],
      }),
      ['timeline/layers/1/clips/1/id: Duplicate clip id x'],
    ],
    [
      'a transition fits its clips to the tick',
      project({
        a: [
          text('x', 0, 1, { transitionOut: crossFade(1) }),
          text('y', 1, 1),
          text('v', 5, 1, { transitionOut: crossFade(1, 1 + 2e-9) }),
          text('w', 6, 1),
        ],
      }),
      [`timeline/layers/0/clips/2/transitionOut: ${tooLong}`],
    ],
    [
      'a transition meets a visual clip',
      project({
        a: [text('x', 0, 1, { transitionOut: crossFade(0.1) }), text('y', 1.6, 1)],
        b: [text('v', 0, 1, { transitionOut: crossFade(0.1) }), group('g', 1, [])],
        c: [text('w', 0, 1, { transitionOut: crossFade(0.1) })],
      }),
      [0, 1, 2].map((row) => `timeline/layers/${row}/clips/0/transitionOut: ${notAdjacent}`),
    ],
    [
      'the scene belongs to clips of the main row',
      project({
        main: [
          image('x', 0, 1, { layout: { cells: [] } }),
          group('g', 1, [image('y', 0, 1, { layout: { cells: [] } })]),
        ],
        b: [video('z', 0, 1, { backdrop: { kind: 'blurredSelf', radius: 1 } })],
      }),
      [
        'timeline/layers/0/clips/1/layout: A layout belongs to a main-layer clip',
        'timeline/layers/1/clips/0/backdrop: A scene backdrop belongs to a main-layer clip',
      ],
    ],
    [
      'tracks stay within what they change',
      project({
        main: [
          image('x', 0, 1, {
            animation: {
              'zoom.factor': [key(0, 0.9)],
              'crop.left': [{ ...key(0, 0), coincident: [key(0, 1)] }],
              'cornerRadius.tl': [key(0, 1), key(1, 1.1)],
            },
          }),
        ],
      }),
      [
        ': Zoom keyframes must be at least one',
        ': Crop keyframes must be source fractions in [0, 1)',
        ': Corner radius keyframes must be fractions of the short side',
      ],
    ],
    [
      'captions need settings',
      { ...sample(), captions: undefined },
      ['captions: Captioned video film requires project captions'],
    ],
    [
      'captions need words of their own video',
      {
        ...sample(),
        timeline: project({
          main: [video('v', 0, 1, { captioned: {}, video: { assetId: 'constructor' } })],
        }).timeline,
      },
      ['captions/transcripts: Missing transcript for constructor'],
    ],
    [
      'the main row has no gaps',
      project({ main: [text('x', 0, 1), text('y', 1, 1), text('z', 2.5, 1), text('w', 3.5, 1)] }),
      [
        `timeline/layers/0/clips/2/startTicks: Main-track clip z must start at ${seconds(2)}, where the previous clip ends`,
      ],
    ],
  ])('%s', (_, value, issues) => {
    // The values go in as they are, without a damaged copy in between, since each row builds its
    // own project.
    expect(issuesOf(value)).toEqual(issues)
  })

  // The layer named top does exist, but only above the captions, so naming it as the main layer
  // counts as missing. Ids are still compared across both lists, hence the two duplicates.
  test('rows above the captions count on their own, and none of them is the main row', () => {
    const { timeline, ...rest } = project({ a: [text('x', 0, 1)] })
    const layersAboveCaptions = [
      { id: 'top', clips: [text('y', 0, 1)] },
      { id: 'a', clips: [text('x', 0, 1)] },
    ]
    const value = { ...rest, timeline: { ...timeline, mainLayerId: 'top', layersAboveCaptions } }
    expect(issuesOf(value)).toEqual([
      'timeline/layersAboveCaptions/1/id: Duplicate layer id a',
      'timeline/layersAboveCaptions/1/clips/0/id: Duplicate clip id x',
      'timeline/mainLayerId: Missing main layer top',
    ])
  })

  // A start of -1 is out of range but still a number that the document rules can work with, so the
  // missing main layer is reported beside it.
  test('are left out while a record is broken, but not for a number out of range', () => {
    const broken = { 'timeline/mainLayerId': 'none', [`${title}/startTicks`]: -1 }
    expect(issuesOf(damaged(broken))).toEqual([
      `${title}/startTicks (too_small)`,
      'timeline/mainLayerId: Missing main layer none',
    ])
    // An unknown kind leaves a record that the rules cannot walk. They are skipped, and the
    // missing main layer goes unreported until the kind is mended.
    expect(issuesOf(damaged({ ...broken, [`${still}/kind`]: 'hologram' }))).toEqual([
      `${still}/kind (invalid_union)`,
      `${title}/startTicks (too_small)`,
    ])
  })
})

describe('reading again', () => {
  // Read once and shared by the tests of this group, which build changed copies around it and must
  // not alter it.
  const first = parseComposition(sample())

  test('keeps what was read before as the same objects', () => {
    const changed: VideoClip = {
      ...(first.timeline.layers[0]!.clips[0] as VideoClip),
      opacity: 0.5,
    }
    const { timeline } = first
    // Only the first clip and the objects that contain it are new; its siblings and the other
    // layers are still those of the first reading.
    const clips = timeline.layers[0]!.clips.with(0, changed)
    const layers = timeline.layers.with(0, { id: 'main', clips })
    const second = parseComposition({ ...first, timeline: { ...timeline, layers } })
    expect(second.captions).toBe(first.captions)
    expect(second.timeline.layers[1]).toBe(timeline.layers[1])
    expect(second.timeline.layers[0]!.clips[1]).toBe(clips[1])
    // A spread copy is not itself a record that was read, even if most of its parts are, so it
    // comes back as a new object with equal content.
    expect(second.timeline.layers[0]!.clips[0]).not.toBe(changed)
    expect(second.timeline.layers[0]!.clips[0]).toEqual(changed)
    // Reuse stops below the root: the project as a whole is a new object after each reading.
    expect(parseComposition(first)).not.toBe(first)
  })

  test('trusts no object for being frozen, and no record in a foreign place', () => {
    const { timeline } = first
    // Freezing is something that any caller can do, so it must not pass as a sign of an earlier
    // reading; the opacity of 7 has to be found.
    const forged = Object.freeze({ ...timeline.layers[1]!.clips[0], opacity: 7 } as TextClip)
    // Puts the given records in place of the clips of layer 1, so the issues appear under the path
    // of the title.
    const put = (...children: unknown[]) => ({
      ...first,
      timeline: {
        ...timeline,
        layers: timeline.layers.toSpliced(1, 1, { id: 'x', clips: children } as never),
      },
    })
    expect(issuesOf(put(forged))).toEqual([`${title}/opacity (too_big)`])
    // This effect was read and accepted on its own layer, but a group does not take it as a child.
    // Having been read before must not let it through.
    const effect = timeline.layers[2]!.clips[0]
    expect(issuesOf(put({ ...group('g', 0, []), children: [effect] }))).toEqual([
      `${title}/children/0/kind (invalid_union)`,
    ])
    // A whole layer that was read before is put where a clip belongs, and it fails for want of a
    // known kind.
    expect(issuesOf(put(timeline.layers[1]))).toEqual([`${title}/kind (invalid_union)`])
  })

  test('drops what no record names or what has no value', () => {
    // The two fields vanish for different reasons: no schema knows colour, while blend is known
    // but holds undefined.
    const read = parseComposition(
      damaged({ [`${title}/colour`]: 1, [`${title}/blend`]: undefined }),
    )
    expect(Object.keys(read.timeline.layers[1]!.clips[0]!)).not.toContain('colour')
    expect(Object.keys(read.timeline.layers[1]!.clips[0]!)).not.toContain('blend')
    expect(Object.isFrozen((read.timeline.layers[1]!.clips[0] as TextClip).text.runs)).toBe(true)
  })

  test('fails with every issue at once', () => {
    // One fault breaks a rule between records and the other a single field. The message opens with
    // the field, although it was changed second.
    const value = damaged({ 'timeline/mainLayerId': 'none', 'display/width': 0.5 })
    expect(() => parseComposition(value)).toThrow(SchemaError)
    expect(() => parseComposition(value)).toThrow(/^display\.width: /)
  })
})
