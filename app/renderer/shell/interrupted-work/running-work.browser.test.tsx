import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'

import { takeInterruptedWork, useRunningWorkNote } from './running-work.ts'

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
