import type { VideoClip } from '@kavrix/editor-document'
import { project, video } from '@kavrix/editor-document/testing'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { createTestHost, pointerOver } from '../testing/index.ts'
import { VoiceOverPanel, VoiceOverSessionContext, VoiceOverStage } from './index.ts'
import { createVoiceOverSession } from './session/voice-over-session.ts'

test('"Try again" opens a camera that was blocked, and its place on the stage is kept', async () => {
  await page.viewport(900, 900)
  localStorage.setItem('voice-over-settings', '{"source":"camera","cameraShape":"square"}')
  onTestFinished(() => localStorage.removeItem('voice-over-settings'))
  const host = createTestHost(project({ main: [video('clip', 0, 10)] })).getHost()
  let isBlocked = true
  const session = createVoiceOverSession({
    projectKey: 'test',
    getEditor: () => host.editor,
    getProject: () => host.project,
    apply: host.apply,
    record: () => Promise.reject(new Error('not asked')),
    async getUserMedia(wish) {
      if (isBlocked) throw new DOMException('No', 'NotAllowedError')
      return navigator.mediaDevices.getUserMedia(wish)
    },
  })
  const { container, update } = mount(
    <VoiceOverSessionContext value={session}>
      <div className="relative size-50">
        <VoiceOverStage host={host} width={200} height={200} />
      </div>
      <VoiceOverPanel host={host} onClose={() => {}} />
    </VoiceOverSessionContext>,
  )
  await expect.element(page.getByText('Camera blocked')).toBeVisible()
  isBlocked = false
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.element(page.getByRole('group', { name: /Drag and resize/ })).toBeVisible()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()

  const drag = pointerOver(container)
  await drag([142, 142], [100, 100])
  await drag([150, 150], [170, 160])
  expect(session.getState().settings.cameraFrame).toEqual({ x: 0.55, y: 0.55, size: 0.6 })

  const camera = session.getState().cameraStream
  update(null)
  await expect.poll(() => camera?.active).toBe(false)
})

test('a take can begin only where there is a video to play', async () => {
  const session = createVoiceOverSession({
    projectKey: 'test',
    getEditor: () => undefined,
    getProject: () => project({ main: [] }),
    apply: () => {},
    record: () => Promise.reject(new Error('not asked')),
  })
  const panelOf = (main: VideoClip[]) => (
    <VoiceOverSessionContext value={session}>
      <VoiceOverPanel host={createTestHost(project({ main })).getHost()} onClose={() => {}} />
    </VoiceOverSessionContext>
  )
  const { update } = mount(panelOf([]))
  const record = page.getByRole('button', { name: /^Record from/ })
  await expect.element(record).toBeDisabled()
  update(panelOf([video('clip', 0, 10)]))
  await expect.element(record).toBeEnabled()
})
