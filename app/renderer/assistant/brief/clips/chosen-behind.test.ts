/*
 * Puts clips behind one another in small plans and checks which clips, parts and sentences come of
 * it. The stories lie ten seconds apart in one film, so a start time tells which story a part is
 * from. Most tests put one together by withClipBehind, take the new clip out of the results, and
 * pass it on to the functions that toggle its pieces, sentences or the whole clip. Each change
 * returns a plan, and the next one needs the clip as it is in that plan, not as it was before.
 */
import { expect, test } from 'vitest'

import { type ForeseenResult, placesSaid, type Project } from '../../../foundation/api/index.ts'
import { joinableTo, withClipBehind } from './chosen-behind.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { piecesOf, withPieceToggled } from './chosen-order.ts'
import { withSentenceToggled } from './chosen-sentences.ts'
import { isShownAgain } from './idle-clips.ts'
import type { Plan } from './plan-in-step.ts'

/** A story of two sentences that is told at this place of its film */
const story = (title: string, at: number, projectId?: string): ForeseenResult => ({
  id: title,
  title,
  headline: title,
  score: null,
  aspect: '9:16',
  parts: [{ mediaId: 'film', startMs: at * 10_000, endMs: at * 10_000 + 2_000 }],
  projectId,
  story: {
    sentences: [0, 1_000].map((ms) => ({
      text: `${title} ${ms}`,
      startMs: at * 10_000 + ms,
      endMs: at * 10_000 + ms + 1_000,
      isSaid: true,
      wasSaid: projectId ? true : undefined,
    })),
  },
})
const [GOAT, BOAT, COAT] = [story('Goat', 1), story('Boat', 2), story('Coat', 3)]
/**
 * Goat and Boat are planned, which makes the two outputs. Moat and Gone are finished clips by
 * their project ids, while Oats has none and counts as a mere moment.
 */
const PLAN: Plan = {
  format: { aspect: '9:16' },
  outputs: 2,
  results: [GOAT, BOAT],
  others: [COAT],
  further: [story('Moat', 5, 'moat'), story('Gone', 6, 'gone'), story('Oats', 0)],
}
const titlesIn = (clips: ForeseenResult[] = []): string[] => clips.map(({ title }) => title)

test('whatever a plan knows may come in, unless the clip shows it or it was deleted', () => {
  const listed = (plan: Plan) => {
    // Only Moat is still there for its owner, so Gone drops out of the finished ones.
    const { planned, finished, moments } = joinableTo(
      plan,
      plan.results![0]!,
      (id) => id === 'moat',
    )
    return [planned, finished, moments].map((clips) => titlesIn(clips).join(' '))
  }
  // Oats comes before Coat though it is added after it: both are of one film, and 0 ms sorts
  // before 30000 ms.
  expect(listed(PLAN)).toEqual(['Boat', 'Moat', 'Oats Coat'])
  // Coat is now shown by the first clip, and what shares film with that is not offered again.
  expect(listed(withClipBehind(PLAN, GOAT, COAT, PLAN))).toEqual(['Boat', 'Moat', 'Oats'])
})

test('a new clip that comes into another one is none of its own, and comes back by a click', () => {
  // Boat is planned, so it is toggled out first, and the outputs go from 2 to 1.
  const together = withClipBehind(PLAN, GOAT, BOAT, PLAN)
  const [clip] = together.results!
  expect(together).toMatchObject({ outputs: 1, clips: [{ becomes: 'joined', aspect: '9:16' }] })
  expect([clip!.title, piecesOf(clip!).map(({ title }) => title)]).toEqual([
    'Goat + 1 more',
    ['Goat', 'Boat'],
  ])
  expect(clip!.parts.map(({ startMs, isJoint }) => [startMs, isJoint])).toEqual([
    [10_000, undefined],
    [20_000, true],
  ])
  // Boat may be a clip of its own again without leaving the one that it was put into.
  const both = withMomentToggled(together, BOAT, PLAN)!
  expect([both.outputs, titlesIn(both.results)]).toEqual([2, ['Goat + 1 more', 'Boat']])

  // One that is left alone is a clip like any other.
  const alone = withPieceToggled(together, clip!, piecesOf(clip!)[1]!)!
  expect(alone.clips).toMatchObject([{ becomes: 'new' }])
  expect(alone.results).toMatchObject([{ title: 'Goat', parts: GOAT.parts }])
  const [goat] = alone.results!
  // A piece that is out keeps its place in the list, so index 1 is still Boat and a second click
  // restores the title.
  expect(withPieceToggled(alone, goat!, piecesOf(goat!)[1]!)!.results![0]!.title).toBe(clip!.title)
})

test('what is left of several clips is no version of the clip that shows it alone in another shape', () => {
  const wide = { ...BOAT, aspect: '16:9' as const }
  const plan = { ...PLAN, results: [GOAT, wide] }
  const together = withClipBehind(plan, GOAT, wide, plan)
  const [clip] = together.results!
  // Goat goes out of the joined clip, which leaves the vertical Boat beside the horizontal one,
  // both with the same parts.
  const both = withMomentToggled(
    withPieceToggled(together, clip!, piecesOf(clip!)[0]!)!,
    wide,
    plan,
  )!
  const [left, alone] = both.results!
  expect([left!.parts, alone!.parts]).toEqual([BOAT.parts, BOAT.parts])
  const saidIn = (next?: Plan) => next!.results!.map((each) => placesSaid(each).join(' '))
  // Places count through the pieces, those that are out as well: Goat holds 0 and 1, so Boat's
  // sentences are 2 and 3 here, but 0 and 1 in the clip that is Boat alone.
  expect(saidIn(withSentenceToggled(both, alone!, 0))).toEqual(['2 3', '1'])
  expect(saidIn(withSentenceToggled(both, left!, 2))).toEqual(['3', '0 1'])
})

test('what comes in takes the place of a part that is out, which may still come back', () => {
  const together = withClipBehind(PLAN, GOAT, BOAT, PLAN)
  const [clip] = together.results!
  const without = withPieceToggled(together, clip!, piecesOf(clip!)[0]!)!
  // Goat is the first piece with nothing said, at index 0, so Coat goes in there and pushes Goat
  // to index 1.
  const instead = withClipBehind(without, without.results![0]!, COAT, PLAN)
  const [next] = instead.results!
  const pieces = piecesOf(next!)
  expect(pieces.map(({ title, isOut }) => (isOut ? `(${title})` : title)).join(' ')).toBe(
    'Coat (Goat) Boat',
  )
  const [all] = withPieceToggled(instead, next!, pieces[1]!)!.results!
  expect([next!.title, all!.title]).toEqual(['Coat + 1 more', 'Coat + 2 more'])
})

test('what is put together stays so for whoever takes the clip out and in again', () => {
  const together = withClipBehind(PLAN, GOAT, COAT, PLAN)
  const [clip] = together.results!
  const again = withMomentToggled(withMomentToggled(together, clip!, PLAN)!, clip!, PLAN)!
  expect([again.results, again.clips]).toEqual([together.results, together.clips])
})

test('a finished clip is made anew with what comes in, and stays as it is without that', () => {
  const goat = story('Goat', 1, 'goat')
  const clips = [{ projectId: 'goat', becomes: 'changed' as const }]
  const plan: Plan = { ...PLAN, outputs: 1, clips, results: [goat], others: undefined }
  const next = withClipBehind(plan, goat, PLAN.further![0]!, plan)
  const [clip] = next.results!
  const [without] = withPieceToggled(next, clip!, piecesOf(clip!)[1]!)!.results!
  // Shape and length fit the two seconds of Goat alone, so only the version without Moat can count
  // as the finished clip.
  const finished = { width: 1080, height: 1920, durationMs: 2_000 } as Project
  expect([clip!, without!].map((each) => isShownAgain(plan, each, finished))).toEqual([false, true])
  expect(next.clips).toEqual(clips)
})
