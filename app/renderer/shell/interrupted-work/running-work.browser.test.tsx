import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { mount } from '../../testing/mount.tsx'
import { takeInterruptedWork, useRunningWorkNote } from './running-work.ts'
import { useInterruptedWorkToast } from './use-interrupted-work-toasts.ts'

const notes = () =>
  Object.entries<string>(localStorage).filter(([, subjectId]) => subjectId === 'cut-off')

function Exporting() {
  useRunningWorkNote('export', 'cut-off')
  return null
}

test('only the note of a page that has crashed counts as interrupted work, and only once', async () => {
  const root = createRoot(document.createElement('div'))
  root.render(<Exporting />)
  await expect.poll(() => notes().length).toBe(1)
  const [[key, projectId] = ['', '']] = notes()
  expect([...takeInterruptedWork().values()]).not.toContain('cut-off')
  root.unmount()
  expect(notes().length).toBe(0)

  localStorage.setItem(key, projectId)
  expect(takeInterruptedWork().get('export')).toBe('cut-off')
  expect([...takeInterruptedWork().values()]).not.toContain('cut-off')
})

function Told() {
  const tell = useInterruptedWorkToast()
  useEffect(() => tell('export', 'cut-off'), [tell])
  return null
}

test('nothing goes on telling of an interrupted export once it runs again', async () => {
  mountScreen(<Told />, {} as Domain)
  const toast = page.getByText('Your export was interrupted')
  await expect.element(toast).toBeVisible()
  mount(<Exporting />)
  await expect.element(toast).not.toBeInTheDocument()
})
