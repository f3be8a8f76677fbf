/*
 * Runs cuts, restores, trims, teasers and B-roll edits on small made-up documents and compares the
 * resulting rows. Most tests go through one helper that rebuilds to pairs of source seconds and
 * reads the result back, so the reader also has to accept it. Layouts are strings such as "a 0–4",
 * with the clip's id and its seconds on the timeline, while the ranges passed in are seconds of
 * the source video. Two tests run seeded random series, so a failure repeats with the same
 * numbers.
 */
import {
  type EditorDocument,
  type Layer,
  mapLayers,
  readEditorDocument,
  resolveClipCaptions,
  type VideoClip,
} from '@kavrix/editor-document'
import {
  audio,
  crossFade,
  group,
  image,
  layoutOf,
  randomFrom,
  seconds,
  text,
  video,
} from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { brollClips } from '../../editor/media/b-roll-clips.ts'
import { cutFromRanges } from '../kept-time.ts'
import { clipDocument, FULL_FRAME, rangesOf, shot, spoken } from '../testing/hook-clips.ts'
import {
  applyHookLayers,
  cutBrollRange,
  fitRangesToWindow,
  type HookTeaser,
  insertCollectionMedia,
  type KeptRange,
  keptRanges,
  mainTranscript,
  mainVideoClips,
  mainVideoStartSeconds,
  readCollectionHook,
  rebuildToRanges,
  rebuildWithHook,
  rebuildWithRange,
  replaceTranscriptRange,
} from './index.ts'

/**
 * A different look is what keeps two neighbouring scenes from being joined when the source between
 * them is whole again.
 */
const CROPPED = { crop: { left: 0.2, top: 0, right: 0.2, bottom: 0 } }
/**
 * Another asset than the main video's, so the clip tools treat such a clip as an intro, outro or
 * B-roll and not as a scene.
 */
const OTHER_VIDEO = { video: { assetId: 'other' } }
const FADE = { durationTicks: seconds(1), easing: 'linear' } as const

const pairOf = ({ startTime, endTime }: KeptRange): [number, number] => [startTime, endTime]
/**
 * The document is read before its layout is taken, so a comparison also covers what the reader
 * makes of it.
 */
const rowsOf = (document: EditorDocument) => layoutOf(readEditorDocument(document).project)
const rebuilt = (document: EditorDocument, ...pairs: [number, number][]) =>
  readEditorDocument(rebuildWithHook(document, rangesOf(...pairs)))
/**
 * Only the teaser changes; the other settings of the hook are read from the document and passed
 * back. Null takes the teaser off.
 */
const withHook = (document: EditorDocument, teaser: HookTeaser | null) =>
  applyHookLayers(document, { ...readCollectionHook(document), teaser })
const withTeaser = (document: EditorDocument, startTime: number, endTime: number) =>
  withHook(document, { startTime, endTime, transition: 'flash' })

test('a B-roll follows its moment, is parked with it and returns with it', () => {
  // The film shows source 10–30 from second 0, so broll-a at 4–6 lies over source 14–16 and
  // broll-b at 12–16 over source 22–26.
  const document = clipDocument({
    main: [shot('cut', 0, [10, 30])],
    brolls: [image('broll-a', 4, 2), video('broll-b', 12, 4, OTHER_VIDEO)],
    music: [audio('song', 0, 20)],
  })
  // Source 13–23 goes. That takes the whole moment of broll-a, but only the first second of
  // broll-b, which then follows the cut to 3–6. The parked row holds broll-a at 14–16, its source
  // seconds, since it has no place on the timeline now.
  const cut = rebuilt(document, [10, 13], [23, 30])
  expect(rowsOf(cut)).toEqual({
    main: 'cut 0–3, cut-1 3–10',
    brolls: 'broll-b 3–6',
    music: 'song 0–10',
    'brolls-parked': 'broll-a 14–16',
  })
  // Having lost its first second, broll-b has to start one second into its own file, or it would
  // show the wrong pictures for its moment.
  expect(cut.project.timeline.layers[1]!.clips[0]!.contentInTicks).toBe(seconds(1))
  const restored = rowsOf(rebuilt(cut, [10, 30]))
  // A returning B-roll is appended to its row, so broll-a stands last in the list although it
  // plays first.
  expect(restored.brolls).toBe('broll-b 12–16, broll-a 4–6')
  expect(restored).not.toHaveProperty('brolls-parked')
})

test('a sentence put back leaves every scene its own framing', () => {
  const document = clipDocument({
    main: [shot('a', 0, [0, 4]), shot('b', 4, [6, 8]), shot('c', 6, [8, 12], CROPPED)],
  })
  // Source 4–6 was never in the film. It is taken in between a and b, and as all three look alike
  // they become one clip of 8 seconds. The crop keeps c apart, though its source follows without a
  // gap.
  const whole = rebuilt(document, [0, 12])
  expect(rowsOf(whole).main).toBe('a 0–8, c 8–12')
  expect(mainVideoClips(whole).map(({ crop }) => crop?.left)).toEqual([undefined, 0.2])
})

test('an intro and an outro stay, and cell copies are cut with their clip', () => {
  const document = clipDocument({
    main: [image('intro', 0, 1), shot('a', 1, [0, 10]), shot('outro', 11, [5, 8], OTHER_VIDEO)],
    cells: [shot('cell', 1, [0, 10], CROPPED)],
  })
  // Source 2–6 is cut, so the scene splits in two and the outro moves from 11 to 7. The cell on
  // the other row shows the same source at the same time, and must split at the same frames to
  // stay in step.
  expect(rowsOf(rebuilt(document, [0, 2], [6, 10]))).toEqual({
    main: 'intro 0–1, a 1–3, a-1 3–7, outro 7–10',
    cells: 'cell 1–3, cell-1 3–7',
  })
})

test('a picture between two sentences stays there, whatever is cut or put back', () => {
  const document = clipDocument({
    main: [shot('a', 0, [0, 4]), image('between', 4, 2), shot('b', 6, [4, 10])],
  })
  // The source runs on from 4 without a gap, but the picture divides it on the row. The cuts on
  // both sides move the picture from 4 to 3 and leave its 2 seconds alone.
  const cut = rebuilt(document, [0, 2], [3, 4], [5, 10])
  expect(rowsOf(cut).main).toBe('a 0–2, a-1 2–3, between 3–5, b 5–10')
  // The first restore starts from the cut film and the second from the untouched one. Both must
  // give the same row, with a and b still separate clips around the picture.
  expect(rowsOf(rebuilt(cut, [0, 10])).main).toBe('a 0–4, between 4–6, b 6–12')
  expect(rowsOf(rebuilt(document, [0, 10])).main).toBe('a 0–4, between 4–6, b 6–12')
  // Here all of b is cut, and the picture stays although no scene follows it.
  expect(rowsOf(rebuilt(document, [0, 3])).main).toBe('a 0–3, between 3–5')
})

test('a video put before the clip is an intro, and not what the clip tools cut', () => {
  const document = clipDocument({
    main: [shot('intro', 0, [0, 3], OTHER_VIDEO), shot('a', 3, [10, 20])],
  })
  // The intro's 3 seconds belong to another asset, so they count neither as a kept range nor as
  // part of the talk, which starts at second 3.
  expect(keptRanges(document)).toEqual(rangesOf([10, 20]))
  expect(mainVideoStartSeconds(document)).toBe(3)
  expect(rowsOf(rebuilt(document, [10, 12], [16, 20])).main).toBe('intro 0–3, a 3–5, a-1 5–9')
})

test('no series of cuts makes a document that the reader refuses', () => {
  const random = randomFrom(7)
  const start = clipDocument({
    main: [
      shot('cut', 0, [0, 10], { transitionOut: crossFade(1) }),
      shot('cut-1', 10, [10, 20], CROPPED),
    ],
    brolls: [image('broll-a', 2, 3, { transitionOut: crossFade(0.5) }), image('broll-b', 5, 9)],
  })
  for (let series = 0; series < 12; series++) {
    // Odd series start with a teaser on, so the same kinds of cuts also run with a clip standing
    // before the talk.
    let document = series % 2 === 0 ? start : withTeaser(start, 12, 15)
    for (let step = 0; step < 5; step++) {
      // Edges are tenths of a second. With 0 and 200 among them, the pairs made below cover the 20
      // seconds of source without gaps, and the set drops duplicates that would give an empty
      // range.
      const edges = new Set([0, 200, ...Array.from({ length: 6 }, () => random(200))])
      const times = [...edges].map((tenths) => tenths / 10).sort((a, b) => a - b)
      const pairs = times.slice(1).map((end, index): [number, number] => [times[index]!, end])
      // Every other pair is kept, and which half changes with each step. So one step tends to
      // bring back what the step before has cut, and restores are tried as much as cuts.
      const kept = pairs.filter((_, index) => index % 2 === step % 2)
      document = rebuilt(document, ...kept)
      const length = keptRanges(document).reduce(
        (sum, each) => sum + each.endTime - each.startTime,
        0,
      )
      // Edges fall on whole frames and may shift a little with each range, so the sum only has to
      // agree within half a second.
      expect(length).toBeCloseTo(kept.reduce((sum, [from, to]) => sum + to - from, 0))
    }
  }
})

/** B-rolls return behind the others of their row. */
const inTimeOrder = ({ project }: EditorDocument) =>
  mapLayers(project, (row) => ({
    ...row,
    clips: row.clips.toSorted((a, b) => a.startTicks - b.startTicks),
  }))

test('what is cut and put back comes back to the letter, with a teaser on and off in between', () => {
  // The source is out of order on purpose: a starts at 20 and c at 4, at double speed. Fades, a
  // cropped scene with a cell, a grouped title and pictures between and behind the scenes give a
  // lossy restore many places to show.
  const plain = clipDocument({
    main: [
      shot('a', 0, [20, 26], { transitionOut: crossFade(1) }),
      shot('b', 6, [26, 30], { ...CROPPED, audio: { assetId: 'film', fadeOut: FADE } }),
      image('between', 10, 2),
      shot('c', 12, [4, 8], { speed: 2, contentInTicks: seconds(4) }),
      shot('d', 16, [30, 36], { transitionOut: crossFade(0.5) }),
      shot('e', 22, [36, 40], { transitionOut: crossFade(1) }),
      image('card', 26, 4),
    ],
    cells: [shot('cell', 6, [26, 30], CROPPED)],
    brolls: [video('broll-a', 1, 4, OTHER_VIDEO), image('broll-b', 5, 3), image('frame', 17, 9)],
    titles: [
      text('title', 2, 3, { transitionOut: crossFade(0.4) }),
      text('title-2', 5, 3),
      group('lower', 20, [text('name', 0, 9)]),
    ],
    logo: [image('logo', 0, 30, { transform: { ...FULL_FRAME, width: 90, height: 90 } })],
    behind: [text('subscribe', 27, 3)],
    added: [image('added-at-the-end', 26 - 1 / 30, 4)],
    music: [audio('song', 0, 30, { audio: { assetId: 'song', fadeOut: FADE } })],
  })
  // The comparison starts from a document that has been through the hook and the reader once, so
  // what those two normalize does not count as a difference later. The next check shows that this
  // left the layout as it was.
  const start = readEditorDocument(withHook(plain, null))
  expect(layoutOf(start.project)).toEqual(layoutOf(plain.project))
  const whole = keptRanges(start)
  for (let seed = 1; seed <= 60; seed++) {
    const random = randomFrom(seed)
    let document = start
    let hasTeaser = false
    for (let step = 0; step < 12; step++) {
      const from = 4 + random(360) / 10
      // Blocks start at 4 or later and last at least half a second. They may span several scenes,
      // or hit source that is already cut.
      const block = { start: from, end: from + 0.5 + random(60) / 10 }
      const kept = keptRanges(document)
      // About one step in five turns the teaser on or off instead of cutting, so cuts are made and
      // stored in both states.
      if (random(5) === 0) {
        hasTeaser = !hasTeaser
        const teaser = { startTime: 24, endTime: 27, transition: 'flash' } as const
        document = withHook(document, hasTeaser ? teaser : null)
      } else {
        const cut = cutFromRanges(kept, block)
        // A block that would leave nothing is not applied. The rebuild then runs on the ranges
        // already kept, and must change nothing that a later restore needs.
        document = rebuildWithHook(document, cut.length > 0 ? cut : kept)
      }
      // Cloning gives each step plain data with new objects, as after saving and loading, so no
      // step can rely on object identity from the one before.
      document = readEditorDocument(structuredClone(document))
    }
    // The start has no teaser, so one that is still on has to go before the comparison.
    if (hasTeaser) document = withHook(document, null)
    const returned = readEditorDocument(rebuildWithHook(document, whole))
    // Rows are sorted by time first, because the order within a row may differ after a restore.
    // Everything else has to match exactly, and the seed in the message tells which series to run
    // again.
    expect(inTimeOrder(returned), `seed ${seed}`).toEqual(start.project)
  }
})

test('the hook survives a cut, and a headline over the teaser stays at the start', () => {
  const document = clipDocument({
    main: [
      shot('collection-hook-recording', 0, [0, 1], OTHER_VIDEO),
      shot('a', 1, [0, 5]),
      shot('b', 6, [5, 10], CROPPED),
    ],
    texts: [text('later', 2, 1)],
  })
  const hooked = withTeaser(document, 6, 9)
  // Applying the same teaser again must replace the one that is there, not add a second.
  expect(withTeaser(hooked, 6, 9)).toEqual(hooked)
  // The clip at index 1 is the teaser, behind the recording. Its moment, 6–9, lies in b, so it
  // takes over b's crop.
  expect(hooked.project.timeline.layers[0]!.clips[1]).toMatchObject(CROPPED)
  // The headline begins at 0, before the talk, so no moment of the source can move it.
  hooked.project.timeline.layers.push({ id: 'title', clips: [text('headline', 0, 3)] })

  // The talk now starts at 4, behind 1 second of recording and 3 of teaser. The title "later" lay
  // 1 second into the talk and so stands at 5. Source 2–5 is cut, but the teaser still reads as
  // 6–9.
  const cut = rebuilt(hooked, [0, 2], [5, 10])
  expect(rowsOf(cut)).toEqual({
    main: 'collection-hook-recording 0–1, collection-hook-teaser 1–4, a 4–6, b 6–11',
    texts: 'later 5–6',
    title: 'headline 0–3',
  })
  expect(readCollectionHook(cut).teaser).toEqual({ startTime: 6, endTime: 9, transition: 'flash' })
})

test('a teaser from a scene at double speed shows its moment and no more', () => {
  // At double speed the 5 seconds on the timeline show 10 seconds of source. The teaser's 4
  // seconds of source therefore play in 2, and must still read back as source times 2 and 6.
  const document = clipDocument({ main: [shot('fast', 0, [0, 5], { speed: 2 })] })
  const hooked = withTeaser(document, 2, 6)
  expect(rowsOf(hooked).main).toBe('collection-hook-teaser 0–2, fast 2–7')
  expect(readCollectionHook(hooked).teaser).toMatchObject({ startTime: 2, endTime: 6 })
})

test('a title that returns to a place taken meanwhile gets a row of its own', () => {
  const whole = clipDocument({ main: [shot('a', 0, [0, 10])], texts: [text('title', 7, 2)] })
  // The title at 7 lies beyond the 6 seconds that stay, so its row is left empty.
  const cut = rebuilt(whole, [0, 6])
  expect(rowsOf(cut).texts).toBe('')
  // A clone is edited, so that the push does not change the cut document itself.
  const { project } = structuredClone(cut)
  project.timeline.layers[1]!.clips.push(text('newer', 4, 4))
  // The newer text at 4–8 overlaps the title's old place at 7–9. Neither is moved or shortened:
  // the title goes to a new row, whose id joins those of its old row and of the clip.
  expect(rowsOf(rebuilt({ ...cut, project }, [0, 10]))).toEqual({
    main: 'a 0–10',
    texts: 'newer 4–8',
    'texts-title': 'title 7–9',
  })
})

test('a trim keeps the cuts inside its window and the words near it', () => {
  const kept = rangesOf([10, 20], [30, 40])
  // No kept range reaches into this window, so the window itself becomes the range and the result
  // is not empty.
  expect(fitRangesToWindow(kept, { startTime: 50, endTime: 60 })).toEqual(rangesOf([50, 60]))
  const document = clipDocument({ main: [shot('a', 0, [10, 20]), shot('b', 10, [30, 40])] })
  const words = [...spoken('early', 2), ...spoken('near', 3.5), ...spoken('late', 37)]
  const trimmed = rebuildWithRange(document, { startTime: 5, endTime: 35 }, words)
  // The ends follow the window, with 5–10 added and 35–40 dropped, while the cut at 20–30 inside
  // it stays.
  expect(keptRanges(trimmed)).toEqual(rangesOf([5, 10], [10, 20], [30, 35]))
  // The word at 3.5 lies 1.5 seconds before the window and is kept. Those 3 seconds before it and
  // 2 seconds after it are dropped.
  expect(mainTranscript(trimmed).map((word) => word.text)).toEqual(['near'])
})

test("a fix reaches the transcript and a clip's own words", () => {
  // The same word is stored twice, in the transcript and in the clip's own list. A fix that
  // reached only one would leave the other showing "too".
  const own = [{ text: 'too', startTicks: seconds(0.5), endTicks: seconds(0.9) }]
  const main = [shot('a', 0, [0, 5], { captioned: { words: own } })]
  const document = clipDocument({ main }, spoken('one too three', 0))
  const fixed = replaceTranscriptRange(document, { startTime: 0.5, endTime: 1 }, spoken('two', 0.5))
  expect(mainTranscript(fixed).map((word) => word.text)).toEqual(['one', 'two', 'three'])
  expect(mainVideoClips(fixed)[0]!.captioned?.words).toMatchObject([{ text: 'two' }])
})

test('captions that an earlier version has deleted stay deleted at the ends of a talk', () => {
  // Words are half a second apart, so the talk has "one" at 10 and "four" at 11.5. The clip's own
  // list lacks both, which is how it records that they were deleted.
  const talk = spoken('one two three four', 10)
  const left = spoken('two three', 10.5).map(({ text, startTime, endTime }) => ({
    text,
    startTicks: seconds(startTime),
    endTicks: seconds(endTime),
  }))
  const main = [shot('a', 0, [10, 12], { captioned: { words: left } })]
  // The cut takes out 11–12, where "three" and "four" were spoken. The restore is handed the full
  // talk, and must still bring back only "three".
  const cut = rebuilt(clipDocument({ main }, talk), [10, 11])
  const returned = rebuildToRanges(cut, rangesOf([10, 12]), talk)
  const { captions } = returned.project
  const { words } = resolveClipCaptions(captions!, mainVideoClips(returned)[0]!)
  expect(words.map(({ text }) => text)).toEqual(['two', 'three'])
})

test('a placed video ends with its file, and a cut divides or removes it', () => {
  const placed = insertCollectionMedia(
    clipDocument({ main: [shot('a', 0, [0, 30])], texts: [text('title', 0, 3)] }),
    {
      name: 'Street',
      url: 'https://media.test/street',
      width: 1920,
      height: 1080,
      startSecs: 10,
      endSecs: 20,
      video: { durationSecs: 6, contentInSecs: 1 },
    },
  )
  // The new row goes directly above the main row and below the titles, so the video does not cover
  // them.
  expect(Object.keys(rowsOf(placed))).toEqual(['main', 'brolls', 'texts'])
  const entry = brollClips(placed)[0]!
  // Ten seconds were asked for, but a file of 6 seconds started at second 1 has only 5 left, so
  // the clip ends at 15.
  expect(entry).toMatchObject({ startSecs: 10, endSecs: 15 })

  const divided = readEditorDocument(cutBrollRange(placed, entry, { startSecs: 11, endSecs: 12 }))
  // The second part starts 2 seconds after the first did, so it starts 2 seconds later in the
  // file: 1 + 2 = 3. The height of 607.5 is 1080 × 1080 / 1920, the video's own proportions at
  // full width.
  expect(divided.project.timeline.layers[1]!.clips).toMatchObject([
    { id: entry.clipId, durationTicks: seconds(1), transform: { width: 1080, height: 607.5 } },
    { startTicks: seconds(12), durationTicks: seconds(3), contentInTicks: seconds(3) },
  ])
  // Only a tenth of a second would remain at each end. Such slivers are dropped, and the B-roll
  // goes with them.
  expect(brollClips(cutBrollRange(placed, entry, { startSecs: 10.1, endSecs: 14.9 }))).toEqual([])
})

test('what was cut from a video that has been replaced does not return in place of the new one', () => {
  const inVideo = (document: EditorDocument, assetId: string) => {
    const film = (row: Layer) => ({
      ...row,
      clips: row.clips.map((clip) => ({ ...clip, video: { assetId } }) as VideoClip),
    })
    return { ...document, project: mapLayers(document.project, film) }
  }
  const document = clipDocument({ main: [shot('a', 0, [0, 4]), shot('b', 4, [4, 10], CROPPED)] })
  // The cropped scene b is cut, then the asset is swapped. The restore must fill 4–10 from the new
  // video in the look of a, so a single clip comes out instead of a and the stored b.
  const replaced = rebuilt(inVideo(rebuilt(document, [0, 4]), 'other'), [0, 10])
  expect(mainVideoClips(replaced)).toMatchObject([{ id: 'a', ...OTHER_VIDEO }])
  // With the first asset back, its stored scene counts again and returns with its crop. It
  // therefore has to outlast the rebuilds made while the other video was in place.
  const returned = rebuilt(inVideo(rebuilt(replaced, [0, 4]), 'film'), [0, 10])
  expect(mainVideoClips(returned)).toEqual(mainVideoClips(document))
})

test('a long video with words of its own is not stored once more for every cut', () => {
  const text = Array.from({ length: 4000 }, (_, index) => `word${index}`).join(' ')
  const words = spoken(text, 0).map(({ text, startTime, endTime }) => ({
    text,
    startTicks: seconds(startTime),
    endTicks: seconds(endTime),
  }))
  const document = clipDocument({ main: [shot('a', 0, [0, 2000], { captioned: { words } })] })
  const sizeOf = (value: unknown) => JSON.stringify(value).length
  let cut = document
  // These are 19 cuts of 10 seconds each. If every part and every stored cut held all 4000 words,
  // the document would grow with each of them, far past the bound of four times checked below.
  for (let at = 100; at < 2000; at += 100) {
    cut = rebuilt(cut, ...cutFromRanges(keptRanges(cut), { start: at, end: at + 10 }).map(pairOf))
  }
  expect(sizeOf(cut)).toBeLessThan(4 * sizeOf(document))

  // A word is corrected in a part that stayed, another in one that was cut.
  const [early, late] = [spoken('Kept', 20), spoken('Cut', 102)]
  // Second 20 is still in the film, while second 102 lies in the cut at 100–110, so the second fix
  // has to reach words that no visible clip holds.
  for (const [word] of [early, late]) cut = replaceTranscriptRange(cut, word!, [word!])
  const [whole, ...others] = mainVideoClips(rebuilt(cut, [0, 2000]))
  // At two words a second, second 20 is word 40 and second 102 is word 204.
  const corrected = words.map((word, index) => ({
    ...word,
    text: index === 40 ? 'Kept' : index === 204 ? 'Cut' : word.text,
  }))
  // All parts have to join into one clip again, with each word present once and both fixes in
  // place.
  expect(others).toEqual([])
  expect(whole!.captioned!.words).toEqual(corrected)
})
