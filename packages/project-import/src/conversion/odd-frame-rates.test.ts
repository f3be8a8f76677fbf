/*
 * Checks that cuts made on whole frames survive conversion at fractional frame rates, even an hour
 * into the timeline, where rounding errors have had time to grow. `hourOfShots` builds a long
 * project with exact or deliberately shifted cuts, and `errorsOf` converts it and keeps only the
 * codes of error severity. The last test compares effect windows and held keys with ticks counted
 * from frame numbers.
 */
import { frameDurationTicks } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { importIssueSeverity } from '../issues/index.ts'
import type { SavedRecord } from '../saved-values.ts'
import { convertStoredProject } from './convert-project.ts'
import { clip, effect, image, mainRow, row, savedProject, video } from './testing/saved-projects.ts'

const SECONDS = 3_600
const SPARE_FRAMES = 7
const WORDS = [{ text: 'Hello', start: 0, end: 400 }]

/**
 * Takes the `mediaDataId` off the record, so the title is saved without one.
 */
function titleOf(id: string, span: number[]): SavedRecord {
  const { mediaDataId: _, ...title } = clip('CustomTextClip', id, span, { text: 'Hello' })
  return title
}

/** Two videos that dissolve into each other and a photo, by turns, with titles and captions. */
function hourOfShots(fps: number, partOfFrame = 0): SavedRecord[] {
  const spare = SPARE_FRAMES / fps
  const shots: SavedRecord[] = []
  const titles: SavedRecord[] = []
  const others: SavedRecord[] = []
  const transitions: SavedRecord[] = []
  for (let frame = 0, count = 0; frame < SECONDS * fps; count++) {
    // Each shot is 37 frames longer than the one before, so the cuts fall on varied frame numbers.
    // `partOfFrame` adds up from shot to shot: with 0.1 the first cut is a tenth of a frame off
    // the grid and the second two tenths.
    const next = frame + 1_000 + count * 37 + partOfFrame
    const span = [frame / fps, next / fps] as const
    const [shot, title] = [`shot-${count}`, `title-${count}`]
    titles.push(titleOf(title, [...span]))
    // Shots go in threes: a video at speed 1, a video at speed 2, then a photo grouped with its
    // title.
    if (count % 3 === 2) {
      shots.push(image(shot, [...span]))
      others.push(
        clip('CustomGroupClip', `both-${count}`, [...span], { groupClips: [shot, title] }),
      )
    } else {
      const duration = span[1] - span[0] + 2 * spare
      // The trims cancel the spare frames, so `startTime + leftTrim` is again the start of the
      // span. For the first shot `startTime` is therefore negative, seven frames before 0.
      const trims = { startTime: span[0] - spare, duration, leftTrim: spare, rightTrim: spare }
      shots.push(video(shot, [...span], { ...trims, playbackSpeed: 1 + (count % 3) }))
      const data = { videoClipId: shot }
      const spoken = { subtitles: WORDS, config: {}, data }
      others.push(clip('CaptionClip', `words-${count}`, [...span], spoken))
    }
    // Only the second video of each three gets a transition, from the one before it. The window is
    // as long as that earlier shot, the shorter of the two by 37 frames.
    if (count % 3 === 1) {
      const between = { startClipId: `shot-${count - 1}`, endClipId: shot }
      // As long as they can be.
      const length = (1_000 + (count - 1) * 37) / fps
      const window = { inDuration: length, outDuration: length }
      transitions.push({ id: shot, transitionId: 'cross_dissolve', ...between, ...window })
    }
    frame = next
  }
  return [mainRow(shots, { transitions }), row('titles', titles), row('others', others)]
}

function errorsOf(fps: number, layers: SavedRecord[], filmSeconds?: number) {
  const project = { ...savedProject([]), timeline: { fps, layers } }
  // The measured length is stored under `film`, so it matters only to the test that uses that id.
  const measured = filmSeconds === undefined ? undefined : new Map([['film', filmSeconds]])
  const { issues } = convertStoredProject(project, [], undefined, measured)
  return issues.map(({ code }) => code).filter((code) => importIssueSeverity[code] === 'error')
}

test.each([30, 29.97, 30_000 / 1_001, 23.976, 59.94])(
  'what was cut between two frames at %f a second can be edited, also after an hour',
  (fps) => {
    expect(errorsOf(fps, hourOfShots(fps))).toEqual([])
    expect(errorsOf(fps, hourOfShots(fps, 0.1))).toContain('off-frame-grid')
    // The saved length is out of date.
    expect(errorsOf(fps, [mainRow([video('film', [0, 10])])], SECONDS)).toEqual([])
  },
)

test.each([30, 29.97, 23.976])('effects and held keys keep their frames at %f a second', (fps) => {
  const keyframes = [0, 24].map((frame) => ({ time: frame / fps, value: 1, hold: true }))
  const shot = video('shot', [0, 100 / fps], {
    effects: [effect('halo_effect')],
    data: { sceneClipEffects: { halo_effect: { startOffset: 24 / fps, endOffset: 100 / fps } } },
    propertyAnimator: { tracks: [{ property: 'alpha', keyframes }] },
  })
  const project = { ...savedProject([]), timeline: { fps, layers: [mainRow([shot])] } }
  // Counted from frame numbers rather than from seconds, so a time such as 24 / 29.97 that is
  // rounded to a neighbouring tick would fail.
  const [from, to] = [24, 100].map((frame) => frame * frameDurationTicks(fps))
  expect(convertStoredProject(project, []).project?.timeline.layers[0]?.clips).toMatchObject([
    {
      effects: [{ fromTicks: from, toTicks: to }],
      animation: { opacity: [{ atTicks: 0 }, { atTicks: from }] },
    },
  ])
})
