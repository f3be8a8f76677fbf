/*
 * Browser tests of the clips showcase: which clip plays, and how its source is linked.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { demoOf } from '../demos/index.ts'
import { ClipsDemo } from './clips-demo.tsx'

const demo = demoOf('podcast')!

test('only the clip that is pointed at plays, and a source without an address is no link', async () => {
  const videos = () => [...document.querySelectorAll('video')]
  // The videos are not there to load, which soon ends what was started.
  const started: number[] = []
  const note = ({ target }: Event) => started.push(videos().indexOf(target as HTMLVideoElement))
  // Play events do not bubble, so the document can only catch them in the capture phase. Listening
  // begins before the mount, so no start is missed.
  document.addEventListener('play', note, true)
  onTestFinished(() => document.removeEventListener('play', note, true))
  mountScreen(<ClipsDemo demo={demo} />, {} as Domain)
  await page.getByRole('button', { name: /first customer/ }).hover()
  // Place 2 is the third clip. Only the latest start counts, because the clip at place 0 starts
  // without being pointed at.
  await expect.poll(() => started.at(-1)).toBe(2)
  expect(videos().filter(({ paused }, place) => place !== 2 && !paused)).toEqual([])
  expect(document.querySelector('section a')).toBeNull()
})

test('a source on YouTube has one link that can be reached, to its page there', async () => {
  mountScreen(<ClipsDemo demo={{ ...demo, youtubeId: 'an-id' }} />, {} as Domain)
  // The thumbnail's link is hidden from the accessibility tree, so the role matches the title's
  // link alone. Two matches would make the locator fail.
  await expect
    .element(page.getByRole('link'))
    .toHaveAttribute('href', 'https://www.youtube.com/watch?v=an-id')
})
