/*
 * Drives the captions lane in a real browser with presses, drags, typing and menu clicks, then
 * checks the resulting phrases. Each test mounts its own timeline with a seven-second clip and
 * three words in two phrases. Phrases are read back as text with their start and end in seconds,
 * so one string covers wording and timing.
 */
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { captionPhrases, captionWordsOf, findVideoClip } from '../../captions/index.ts'
import { deleteSelection } from '../../commands/index.ts'
import { mountTimeline, press } from '../testing/mount-timeline.tsx'

/**
 * Each word lasts one second, and words with the same `phrase` number belong together.
 */
const word = (text: string, start: number, phrase: number) => ({
  text,
  startTicks: seconds(start),
  endTicks: seconds(start + 1),
  phrase,
})

/**
 * The starting phrases are "Good morning" at 1–3 and "everyone" at 4–5, with a free second between
 * them.
 */
async function mountLane() {
  const film = [word('Good', 1, 0), word('morning', 2, 0), word('everyone', 4, 1)]
  const timeline = await mountTimeline(
    project({ main: [video('talk', 0, 7, { captioned: {} })] }, { captions: captions({ film }) }),
  )
  function phrases(): string[] {
    // Read at each call, since an edit replaces the host and its project.
    const { project } = timeline.getHost()
    return captionPhrases(project, findVideoClip(project, 'talk').clip).map(
      ({ text, startTicks, endTicks }) =>
        `${text} ${startTicks / seconds(1)}–${endTicks / seconds(1)}`,
    )
  }
  return { ...timeline, phrases, first: () => timeline.find('[data-caption-segment]') }
}

test('a click shows a phrase; a drag stops at its neighbour and at its shortest length', async () => {
  const lane = await mountLane()
  // Two pixels stay under the drag threshold, so this counts as a click.
  press(lane.first()).by(2).release()
  expect(lane.getHost().selection).toEqual({
    kind: 'caption',
    clipId: 'talk',
    phrase: { first: 0, count: 2 },
  })
  // With no entrance animation, a phrase counts as shown one frame after its start at 1 s.
  expect(lane.editor.getObservation().time).toBeCloseTo(1 + 1 / 30)
  // The phrase is two seconds long and its neighbour starts at 4, so it cannot start later than 2.
  press(lane.first()).by(400).release()
  expect(lane.phrases()[0]).toBe('Good morning 2–4')
  // The end stays at 4 while the start stops at the minimum length, a tenth of a second before it.
  press(lane.find('[data-caption-handle="start"]')).by(400).release()
  expect(lane.phrases()[0]).toBe('Good morning 3.9–4')
})

test('a phrase that is deleted in the hand leaves the next one where it is', async () => {
  const lane = await mountLane()
  // This click selects the phrase, which gives `deleteSelection` something to delete during the
  // drag below.
  press(lane.first()).release()
  const hand = press(lane.first()).by(-50)
  // `flushSync` commits the deletion before the next move, so the gesture already finds "everyone"
  // in the component it holds.
  flushSync(() => deleteSelection(lane.getHost()))
  hand.by(-10).release()
  expect(lane.phrases()).toEqual(['everyone 4–5'])
})

test('Enter keeps typed words and Escape drops them', async () => {
  const lane = await mountLane()
  await userEvent.dblClick(lane.first())
  await userEvent.keyboard('Never{Escape}')
  await userEvent.dblClick(lane.first())
  await userEvent.keyboard('Good evening{Enter}')
  expect(lane.phrases()).toEqual(['Good evening 1–3', 'everyone 4–5'])
  // A single undo empties the history, which shows that the typing ended with Escape made no edit.
  lane.store.undo()
  expect(lane.store.getSnapshot().canUndo).toBe(false)
})

test('a line break that was typed outlives the next correction', async () => {
  const lane = await mountLane()
  await userEvent.dblClick(lane.first())
  await userEvent.keyboard('Good{Shift>}{Enter}{/Shift}evening{Enter}')
  await userEvent.dblClick(lane.first())
  // The box opens with everything selected, so End is needed to add to the text instead of
  // replacing it.
  await userEvent.keyboard('{End}!{Enter}')
  const { project } = lane.getHost()
  expect(captionWordsOf(project, findVideoClip(project, 'talk').clip)).toMatchObject([
    { text: 'Good', lineBreak: true },
    { text: 'evening!', lineBreak: false },
    { text: 'everyone' },
  ])
})

test('the menu splits a phrase at the playhead and merges it again', async () => {
  const lane = await mountLane()
  // The playhead is inside "morning", and the cut falls at that word's start, 2 s.
  await lane.editor.seek(2.2)
  await page.getByText('Good morning').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Split at playhead' }).click()
  expect(lane.phrases()).toEqual(['Good 1–2', 'morning 2–3', 'everyone 4–5'])
  await page.getByText('morning').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Merge with previous' }).click()
  expect(lane.phrases()).toEqual(['Good morning 1–3', 'everyone 4–5'])
})
