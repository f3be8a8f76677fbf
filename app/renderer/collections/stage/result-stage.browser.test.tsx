/*
 * Checks in a real browser which way of showing a result the stage picks and how that way behaves.
 * Each test mounts the stage over a stubbed service with just the calls its path makes, and the
 * changes to the result and the advanced flag decide the path. The tests cover a result's own
 * video, its render, its document, and the picture shown while a clip opens.
 */
import { useQueryClient } from '@tanstack/react-query'
import { Fragment, type ReactNode, useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { type ClipsStudio, ClipsStudioContext } from '../../clip-tools/studio/index.ts'
import { clipQueryKeys } from '../../features/clip-documents/index.ts'
import {
  buildCollectionResults,
  type CollectionResult,
} from '../../features/collection-results/index.ts'
import { testProject } from '../../features/collection-results/testing/test-projects.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mountCollection } from '../testing/mount-collection.tsx'
import { ResultStage } from './result-stage.tsx'

/**
 * A project of origin FULL lands among the edited results, which is what lets the stage try a
 * render for it.
 */
const [EDITED] = buildCollectionResults([testProject('tour', { originType: 'FULL' })]).edited
const PROJECT = {
  projectId: 'tour',
  width: 160,
  height: 90,
  headRevision: 1,
  document: { url: '' },
}

/**
 * Four seconds leave room for a range of 1 to 3 that ends before the video itself does.
 */
const smallVideo = () => fixtures.videoFixture({ seconds: 4, width: 160, height: 90 })
const video = () => document.querySelector('video')

/**
 * Spreads the changes over the edited result; with none it has no video of its own and is shown
 * through its project.
 */
function mountStage(
  changes: Partial<CollectionResult>,
  service: Parameters<typeof mountCollection>[1],
  isAdvanced = false,
) {
  return mountCollection(
    <ClipsStudioContext value={{ isAdvanced } as ClipsStudio}>
      <div style={{ display: 'flex', height: 400 }}>
        <ResultStage result={{ ...EDITED!, ...changes }} editorHref="/editor/tour" />
      </div>
    </ClipsStudioContext>,
    service,
  )
}

test('a ranged video counts from its start and loops at its end', async () => {
  mountStage({ videoUrl: await smallVideo(), range: { start: 1, end: 3 } }, {})
  // The range from 1 to 3 reads as two seconds counted from zero, while the element itself stands
  // at 1.
  await expect.element(page.getByRole('slider')).toHaveAttribute('aria-valuetext', '00:00 / 00:02')
  await page.getByRole('button', { name: 'Speed 1×' }).click()
  expect(video()).toMatchObject({ currentTime: 1, playbackRate: 1.25 })
  // Jumping past the end at 3 fires a time update, whose handler puts the video back to 1.
  video()!.currentTime = 3.2
  await expect.poll(() => video()!.currentTime).toBe(1)
})

test('an advanced edit plays its render, and keeps it while a newer one is made', async () => {
  const videoUrl = await smallVideo()
  // Handed out in the order of the requests: the first fails, the retry gets the finished one, and
  // the new revision gets the one still rendering.
  const renders = [
    { id: '0', status: 'FAILED' },
    { id: '1', status: 'READY', videoUrl },
    { id: '2', status: 'RENDERING', progress: 0.4 },
  ]
  let requests = 0
  const { client } = mountStage(
    {},
    {
      getProjectsContext: () => ({ get: async () => PROJECT }),
      getProjectRendersContext: () => ({
        request: async () => renders[requests++],
        get: async (_project: string, id: string) => renders[Number(id)],
      }),
    },
    true,
  )
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect.poll(video).not.toBeNull()
  // Kept to compare by identity below: an equal but new element would mean that playback had been
  // interrupted.
  const playing = video()
  // Writing to the cache stands for an edit that raised the head revision from 1 to 2.
  client.setQueryData(clipQueryKeys.project('tour'), { ...PROJECT, headRevision: 2 })
  await expect.element(page.getByText('Updating with your changes…')).toBeVisible()
  expect(video()).toBe(playing)
})

// Both documents fail to open, but only the older format leads to the editor; the damaged one can
// be tried again.
test.for([
  ['of the older editor', { timeline: {} }, 'Open in the editor'],
  ['that is damaged', { format: 'kavrix-editor' }, 'Retry'],
] as const)('a document %s offers its way out', async ([, stored, wayOut]) => {
  mountStage(
    {},
    { getProjectsContext: () => ({ get: async () => PROJECT, readDocument: async () => stored }) },
  )
  await expect.element(page.getByText(wayOut)).toBeVisible()
})

test('an advanced edit whose files only this computer has is shown from its document', async () => {
  // This failure makes the render player give way to the document player instead of showing its
  // own notice.
  const lacking = { id: '0', status: 'FAILED', error: { code: 'MEDIA_MISSING' } }
  // An older document makes the switch visible: its link to the editor is not part of the render's
  // failure notice.
  const readDocument = async () => ({ timeline: {} })
  mountStage(
    {},
    {
      getProjectsContext: () => ({ get: async () => PROJECT, readDocument }),
      getProjectRendersContext: () => ({ request: async () => lacking, get: async () => lacking }),
    },
    true,
  )
  await expect.element(page.getByText('Open in the editor')).toBeVisible()
})

const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>'

/**
 * Puts a drawn poster in the cache from a state initializer, which runs before the children
 * render, so the stage finds it on its first render.
 */
function Drawn({ children }: { children: ReactNode }) {
  const client = useQueryClient()
  useState(() => client.setQueryData(['document-poster', 'tour', 2], new Blob([])))
  return children
}

// The last column tells the pictures apart by address: the card's thumbnail is a data link, a
// drawn poster a blob link, and null means no picture, as the thumbnail would show the clip before
// its edits.
test.for([
  ['untouched', false, false, /^data:/],
  ['edited', true, true, /^blob:/],
  ['edited, not yet drawn', true, false, null],
] as const)(
  'a clip that opens shows its card’s picture: %s',
  async ([, isEdited, isDrawn, src]) => {
    const Before = isDrawn ? Drawn : Fragment
    const clip = { ...EDITED!, kind: 'clip' as const, thumbnailUrl: PICTURE, isEdited }
    // The project request never settles, which holds the stage in its opening state while the
    // picture is checked.
    mountCollection(
      <Before>
        <ResultStage result={clip} editorHref={null} />
      </Before>,
      { getProjectsContext: () => ({ get: () => new Promise(() => {}) }) },
    )
    await expect.poll(() => document.querySelector('.animate-spin')).not.toBeNull()
    const picture = document.querySelector('img')
    if (src) expect(picture?.src).toMatch(src)
    else expect(picture).toBeNull()
  },
)
