/*
 * Tests the undoable reducer by itself with a running sum, then the mounted provider through its
 * public methods. openStudio mounts a probe that captures the studio after each commit and returns
 * a runner: it applies one change to the newest studio and returns the studio rendered from it.
 * Changes must go through the runner one at a time, because a studio captured earlier still acts
 * on its old state.
 */
import { useLayoutEffect } from 'react'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'

import { mount } from '../../../testing/mount.tsx'
import { type Studio, StudioProvider, useStudio } from './studio-provider.tsx'
import type { ClipInput } from './studio-state.ts'
import { createUndoableReducer, historyTimelineOf, initialHistoryOf } from './undoable-history.ts'

/**
 * A landscape clip unless `more` overrides the size, which the orientation test relies on.
 */
const clipOf = (duration: number, more?: Partial<ClipInput>): ClipInput => ({
  mediaItemId: 'media',
  mediaUrl: 'old',
  mediaType: 'video',
  duration,
  trimStart: 0,
  mediaDuration: 60,
  transition: 'cut',
  width: 1920,
  height: 1080,
  ...more,
})

function Probe({ onStudio }: { onStudio: (studio: Studio) => void }) {
  const studio = useStudio()
  // void drops the callback's result, which React would otherwise take for a cleanup function.
  useLayoutEffect(() => void onStudio(studio))
  return null
}

async function openStudio() {
  let studio: Studio | undefined
  mount(
    <StudioProvider>
      <Probe onStudio={(newest) => (studio = newest)} />
    </StudioProvider>,
  )
  await expect.poll(() => studio).toBeDefined()
  return (change: (studio: Studio) => unknown) => {
    // flushSync renders and runs the probe's layout effect before it returns, so `studio` below is
    // already the new one.
    flushSync(() => change(studio!))
    return studio!
  }
}

/**
 * Writes each clip as start+duration: '5+4' starts at 5 seconds and lasts 4.
 */
const layoutOf = ({ state }: Studio) =>
  state.clips.map(({ startTime, duration }) => `${startTime}+${duration}`)

test('the history keeps fifty steps, jumps, and lets unnamed changes spare the redo', () => {
  const reduce = createUndoableReducer(
    (sum: number, { by }: { type: string; by: number }) => sum + by,
    ({ type }) => (type === 'quiet' ? null : type),
  )
  let history = initialHistoryOf(0)
  // With no past, an undo returns the very same history object.
  expect(reduce(history, { type: '__UNDO' })).toBe(history)
  // Of sixty steps the past keeps the states 10 to 59, with 60 as the present. Index 0 is
  // therefore 10, and the timeline has 51 entries.
  for (let step = 0; step < 60; step++) history = reduce(history, { type: 'add', by: 1 })
  expect(reduce(history, { type: 'add', by: 0 })).toBe(history)
  history = reduce(history, { type: '__JUMP_TO', index: 0 })
  expect([history.present.state, historyTimelineOf(history).length]).toEqual([10, 51])
  // The quiet change makes the present 110 and keeps the redo entries. Redo then gives 11, not
  // 111, because entries hold whole states and not differences.
  history = reduce(history, { type: 'quiet', by: 100 })
  expect(reduce(history, { type: '__REDO' }).present.state).toBe(11)
  expect(reduce(history, { type: 'add', by: 1 }).future).toEqual([])
})

test('clips lie back to back, follow their media and come back with an undo', async () => {
  const run = await openStudio()
  const added = run((studio) => studio.addMedia({ mediaUrl: 'old' }))
  // Adding media has no step name, so it leaves nothing to undo.
  expect(added.canUndo).toBe(false)
  const mediaItemId = added.state.mediaItems[0]!.id
  const { state } = run((studio) =>
    studio.replaceClips([4, 6, 5].map((length) => clipOf(length, { mediaItemId }))),
  )
  const [first, , last] = state.clips.map(({ id }) => id)
  expect(layoutOf(run((studio) => studio.reorderClips(last!, 0)))).toEqual(['0+5', '5+4', '9+6'])
  expect(layoutOf(run((studio) => studio.updateClip(last!, { duration: 2 })))).toEqual([
    '0+2',
    '2+4',
    '6+6',
  ])
  // The removed clip was the selected one, so the selection moves to the first clip left.
  expect(run((studio) => studio.removeClip(first!)).state.selectedClipId).toBe(last)
  // This change takes no step of its own but rewrites the present, which the removal below then
  // pushes to the past. That is why the undo brings back clips with the new address.
  run((studio) => studio.updateMediaItem(mediaItemId, { mediaUrl: 'new' }))
  expect(run((studio) => studio.removeMedia(mediaItemId)).state).toMatchObject({
    clips: [],
    aspectRatio: undefined,
  })
  expect(run((studio) => studio.undo()).state.clips.map(({ mediaUrl }) => mediaUrl)).toEqual([
    'new',
    'new',
  ])
})

test('a clip of the other orientation waits for a yes, which is one step', async () => {
  const run = await openStudio()
  const portrait = clipOf(3, { width: 1080, height: 1920 })
  run((studio) => studio.addClip(clipOf(4)))
  // The portrait clip is held back, so the timeline still shows only the landscape one.
  expect(layoutOf(run((studio) => studio.addClip(portrait)))).toEqual(['0+4'])
  const turned = run((studio) => studio.confirmAspectRatioChange())
  expect([layoutOf(turned), turned.state.aspectRatio]).toEqual([
    ['0+3'],
    { width: 1080, height: 1920 },
  ])
  // Emptying the timeline and adding the clip is a single action, so one undo restores the old
  // timeline.
  expect(layoutOf(run((studio) => studio.undo()))).toEqual(['0+4'])
})
