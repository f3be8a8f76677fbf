import { type ReactNode, useEffect } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../../../foundation/desktop-app/index.ts'
import { fixtures } from '../../../testing/media-fixtures.ts'
import { mount } from '../../../testing/mount.tsx'
import { BrollTrimDialog } from '../../b-roll-jobs/b-roll-trim-dialog.tsx'
import { heldBrolls, useHeldBrolls } from '../../b-roll-jobs/held-b-rolls.ts'
import { type ClipsStudio, ClipsStudioContext } from '../../studio/index.ts'
import { useBrollUploads } from './use-b-roll-uploads.ts'

type Uploads = ReturnType<typeof useBrollUploads>

function Probe({ onRender }: { onRender: (uploads: Uploads) => void }) {
  const uploads = useBrollUploads('project')
  useEffect(() => onRender(uploads))
  return null
}

const slotOf = (seconds: number) => ({
  sentence: { start: 5, end: 5 + seconds },
  span: { startSecs: 0, endSecs: seconds },
})

function Account({ children }: { children: ReactNode }) {
  const isBusy = useHeldBrolls()
  return (
    <>
      {children}
      {isBusy && <BrollTrimDialog store={heldBrolls} />}
    </>
  )
}

/** A collection's page beside what holds B-roll for an account, until either goes. */
function openPage(desktopApp: DesktopApp = WEB_PAGE_APP) {
  const seen = {} as { uploads: Uploads }
  const collection = (
    <ClipsStudioContext value={{ brollUploads: heldBrolls } as ClipsStudio}>
      <Probe onRender={(uploads) => void Object.assign(seen, { uploads })} />
    </ClipsStudioContext>
  )
  const pageOf = (screen: ReactNode) => (
    <DesktopAppContext value={desktopApp}>
      <Account>{screen}</Account>
    </DesktopAppContext>
  )
  const { update } = mount(pageOf(collection))
  return {
    uploads: () => seen.uploads,
    jobs: heldBrolls.getJobs,
    leave: () => update(pageOf(null)),
    logOut: () => update(null),
  }
}

const trimDialog = page.getByRole('dialog')
const trimButton = page.getByRole('button', { name: 'Trim', exact: true })

async function twoSeconds(name: string): Promise<File> {
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  return new File([await (await fetch(url)).blob()], name, { type: 'video/mp4' })
}

beforeEach(() => page.viewport(1024, 680))

test('a video that cannot be played here is converted first, and asked about on any page', async () => {
  const url = await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 })
  const converting = Promise.withResolvers<object[]>()
  const { uploads, jobs, leave } = openPage({
    isDesktopApp: true,
    media: { register: () => converting.promise },
  } as unknown as DesktopApp)
  const slot = slotOf(1.25)
  const added = uploads().add(slot, new File(['?'], 'SEA.MOV'), null)
  await expect.poll(() => uploads().progressIn(slot.sentence)).toEqual({ progress: null })
  leave()
  converting.resolve([{ url, name: 'sea-3fa9c1.mp4', mimeType: 'video/mp4' }])
  await added
  await expect.element(trimDialog).toBeVisible()
  await trimButton.click()
  await expect.poll(() => jobs().map(({ file }) => file.file.name)).toEqual(['SEA.mp4'])
})

test('videos that outlast their sentences are trimmed one after the other, each for its own', async () => {
  const { uploads, jobs } = openPage()
  await uploads().add(slotOf(3), await twoSeconds('short.mp4'), null)
  await uploads().add(slotOf(1.25), await twoSeconds('waves.mp4'), null)
  await uploads().add(slotOf(1.5), await twoSeconds('gulls.mp4'), null)
  await expect.element(page.getByText(/1\.3 s|1\.25 s/)).toBeVisible()
  const preview = document.querySelector('video')!.src
  await trimButton.click()
  await expect.poll(() => jobs().length).toBe(2)
  await page.getByRole('button', { name: 'Start 00:00:00' }).click()
  await userEvent.keyboard('1{Enter}')
  await trimButton.click()
  await expect.element(trimDialog).not.toBeInTheDocument()
  expect(jobs().map(({ file, video }) => [file.file.name, video])).toEqual([
    ['short.mp4', { contentInSecs: 0, durationSecs: expect.closeTo(2, 0) }],
    ['waves.mp4', { contentInSecs: 0, durationSecs: 1.25 }],
    ['gulls.mp4', { contentInSecs: 1, durationSecs: 1.5 }],
  ])
  await expect(fetch(preview)).rejects.toThrow()
})

test('what is still on its way is asked about before the window closes, and ends with the account', async () => {
  const { uploads, jobs, leave, logOut } = openPage()
  const isAsking = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  expect(isAsking()).toBe(false)
  await uploads().add(slotOf(3), await twoSeconds('waves.mp4'), null)
  leave()
  await expect.poll(isAsking).toBe(true)
  logOut()
  expect([jobs(), isAsking()]).toEqual([[], false])
})
