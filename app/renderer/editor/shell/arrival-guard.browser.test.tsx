import { project } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { areLeaveConditionsMet, hasLeaveConditions } from '../../shell/leave-conditions.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import type { EditorHost } from '../host/index.ts'
import type { IntakeUpload } from '../intake/index.ts'
import { createTestHost, OverHost } from '../testing/index.ts'
import { useOwnVoiceOverSession } from '../voice-over/index.ts'
import { ArrivalGuard } from './arrival-guard.tsx'

const UPLOAD = { id: 'u', name: 'recording-1.webm', kind: 'video', progress: 4 } as const

function Guarded({ host }: { host: EditorHost }) {
  return <ArrivalGuard host={host} voiceOver={useOwnVoiceOverSession(host)} />
}

function open() {
  let listed: readonly IntakeUpload[] = []
  const listeners = new Set<() => void>()
  const uploads = {
    getSnapshot: () => listed,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  mountScreen(
    <OverHost of={createTestHost(project({}), { uploads })}>
      {(host) => <Guarded host={host} />}
    </OverHost>,
    {} as Domain,
  )
  return (...uploads: IntakeUpload[]) => {
    listed = uploads
    listeners.forEach((listener) => listener())
  }
}

const asksBeforeClosing = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }))

test('whatever the project does not have yet is asked about, except for a file that failed', async () => {
  const list = open()
  list({ ...UPLOAD, status: 'failed' })
  expect([hasLeaveConditions(), asksBeforeClosing()]).toEqual([false, false])

  for (const [status, isRecording, explanation] of [
    ['processing', false, /^What you added is still being prepared/],
    ['processing', true, /^It isn't saved yet/],
    ['failed', true, /^We couldn't save it/],
  ] as const) {
    list({ ...UPLOAD, status, isRecording })
    await expect.poll(asksBeforeClosing).toBe(true)
    const leaving = areLeaveConditionsMet()
    const question = page.getByRole('dialog')
    await expect.element(question.getByText(explanation)).toBeVisible()
    await question.getByRole('button', { name: 'Stay' }).click()
    expect(await leaving).toBe(false)
  }

  const leaving = areLeaveConditionsMet()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  list()
  expect(await leaving).toBe(true)
  await expect.poll(asksBeforeClosing).toBe(false)
  expect(hasLeaveConditions()).toBe(false)
})
