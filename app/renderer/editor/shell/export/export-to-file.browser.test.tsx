import { MediumError, openVideoIndex } from '@kavrix/engine'
import { useEffect, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import type { LocalExportFiles } from '../../../foundation/desktop-app/index.ts'
import { areLeaveConditionsMet, hasLeaveConditions } from '../../../shell/leave-conditions.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { EditorServicesProvider } from '../../host/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { LeaveExportDialog } from './leave-export-dialog.tsx'
import { useExportToFile } from './use-export-to-file.ts'

function Exporter({ editor }: { editor: NativeEditorSession }) {
  const { start } = useExportToFile({ editor, name: 'Q1/Q2', onSaved: () => {} })
  // Pressed twice, as an impatient person does.
  return (
    <button type="button" onClick={() => void Promise.all([start(), start()])}>
      Start
    </button>
  )
}

async function startExport(
  run: NativeEditorSession['export'],
  missingIds: string[] = [],
  duration = 1,
) {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  const names: string[] = []
  const create: LocalExportFiles['create'] = async (name) => {
    const isFull = names.push(name) === 1
    const path = `/disk${names.length}/${name}`
    const write = () => (isFull ? Promise.reject(new Error('disk full')) : Promise.resolve())
    return {
      kind: 'created',
      target: { path, write, close: async () => ({ path }), abort: async () => {} },
    }
  }
  const localExport = { create } as LocalExportFiles
  const media = [
    { id: 'm1', name: 'Interview.mov' },
    { id: 'm2', name: 'Drone.mp4' },
  ]
  const editor = {
    export: run,
    getMissingMedia: () => missingIds.map((assetId) => ({ assetId })),
    store: { duration: () => duration, getSnapshot: () => ({ document: { media } }) },
  } as unknown as NativeEditorSession
  mountScreen(
    <EditorServicesProvider
      services={{ mediaStorage: { kind: 'cloud' }, user: null, updateUser: () => {}, localExport }}
    >
      <Exporter editor={editor} />
    </EditorServicesProvider>,
    {} as Domain,
  )
  await page.getByRole('button', { name: 'Start' }).click()
  return names
}

test.each([
  [
    'what is no file of the project',
    new MediumError('The context was lost', 'drawn', null),
    [],
    /^Something unexpected stopped/,
  ],
  ['a medium that did not open', new Error('m1 (unreadable)'), ['m1', 'm1'], /^Interview\.mov /],
  [
    'a medium that broke off',
    new Error('Drawing failed', { cause: new MediumError('no frame 8–8', 'm2', null) }),
    [],
    /^Drone\.mp4 couldn't be read: replace the file/,
  ],
])('a failure by %s says what to do, and offers no folder', async (_, error, missing, text) => {
  await startExport(() => Promise.reject(error), missing)
  await expect.element(page.getByText(text)).toBeVisible()
  expect(page.getByText('Choose another folder').query()).toBeNull()
})

test('an empty timeline is told of before anybody chooses a folder', async () => {
  const names = await startExport(() => Promise.reject(new Error('no frames')), [], 0)
  await expect.element(page.getByText('Nothing to export')).toBeVisible()
  expect(names).toEqual([])
})

test('a file that cannot be written leads to another folder, and each export has the notice of the last', async () => {
  const names = await startExport(async ({ target }) => {
    await target.write(new Uint8Array(1), 0)
    return { ...(await target.close()), frameCount: 1, durationSeconds: 1, warnings: [] }
  })
  await expect.element(page.getByText(/^The disk is full/)).toBeVisible()
  await page.getByRole('button', { name: 'Choose another folder' }).click()
  await expect.element(page.getByText('/disk2/Q1-Q2.mp4')).toBeVisible()
  expect(names).toEqual(['Q1-Q2.mp4', 'Q1-Q2.mp4'])
  await page.getByRole('button', { name: 'Start' }).click()
  await expect.element(page.getByText('/disk3/Q1-Q2.mp4')).toBeVisible()
  await expect.element(page.getByText('/disk2/Q1-Q2.mp4')).not.toBeInTheDocument()
})

test('an export that waits for its media says so until it goes on', async () => {
  let isReachable = false
  const source = {
    id: 'interview',
    size: 64,
    async read() {
      if (!isReachable) throw new TypeError('Failed to fetch')
      return new Uint8Array(64)
    },
  }
  await startExport(async ({ onProgress }) => {
    onProgress?.({ encodedFrames: 4, totalFrames: 10 })
    await openVideoIndex({ assetId: 'm1', key: 'interview', source }).catch(() => {})
    onProgress?.({ encodedFrames: 4, totalFrames: 10 })
    return new Promise(() => {})
  })
  await expect.element(page.getByText("We can't reach Kavrix right now")).toBeVisible()
  isReachable = true
  await expect.element(page.getByText('Rendering your video')).toBeVisible()
})

function RunningExport({ ended }: { ended: Promise<void> }) {
  const [isRunning, setRunning] = useState(true)
  useEffect(() => void ended.then(() => setRunning(false)), [ended])
  return isRunning && <LeaveExportDialog />
}

test('a change of page waits for a yes while an export runs, and stays when it ends first', async () => {
  const end = Promise.withResolvers<void>()
  mountScreen(<RunningExport ended={end.promise} />, {} as Domain)
  await expect.poll(hasLeaveConditions).toBe(true)
  for (const [answer, mayLeave] of [
    ['Keep exporting', false],
    ['Stop and leave', true],
  ] as const) {
    const leaving = areLeaveConditionsMet()
    await page.getByRole('button', { name: answer }).click()
    expect(await leaving).toBe(mayLeave)
  }
  const leaving = areLeaveConditionsMet()
  await expect.element(page.getByText('Stop the export?')).toBeVisible()
  end.resolve()
  expect(await leaving).toBe(false)
  expect(hasLeaveConditions()).toBe(false)
})
