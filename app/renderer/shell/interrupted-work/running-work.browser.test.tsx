/*
 * Exercises the notes of running work and the toasts made from them, in a real browser with its
 * real `localStorage`. A crash is imitated in four steps: write notes, copy the stored entries,
 * release the notes, then put the copies back. After that the entries exist on disk but no longer
 * belong to this page, which is how a crashed page leaves them.
 */
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { mount } from '../../testing/mount.tsx'
import { noteRunningWork, takeInterruptedWork, useRunningWorkNote } from './running-work.ts'
import { useInterruptedWorkToast, useInterruptedWorkToasts } from './use-interrupted-work-toasts.ts'

const notes = () =>
  Object.entries<string>(localStorage).filter(([, note]) => note.includes('cut-off'))

/**
 * Taking empties the storage of every note that isn't this page's own; the filter only narrows
 * what the test looks at.
 */
const takeOwn = () => takeInterruptedWork().filter(({ subjectId }) => subjectId === 'cut-off')

function Exporting() {
  useRunningWorkNote('export', 'cut-off')
  return null
}

test('only the notes of a page that has crashed count as interrupted work, all of them and only once', async () => {
  const root = createRoot(document.createElement('div'))
  root.render(<Exporting />)
  const forget = ['Harbour & sea.mp4', 'Walk.mp4'].map((name) =>
    noteRunningWork({ kind: 'download', subjectId: 'cut-off', name }),
  )
  // The export's note is written in an effect, some time after `render`, hence the poll: one
  // export and two downloads make three.
  await expect.poll(() => notes().length).toBe(3)
  const left = notes()
  // Nothing is taken while the page still owns the notes.
  expect(takeOwn()).toEqual([])
  root.unmount()
  forget.forEach((each) => each())
  expect(notes().length).toBe(0)

  left.forEach(([key, note]) => localStorage.setItem(key, note))
  const names = takeOwn().map(({ kind, name }) => `${kind} ${name}`)
  // Sorted, because the random keys give the entries no fixed order. The export was noted without
  // a name.
  expect(names.sort()).toEqual([
    'download Harbour & sea.mp4',
    'download Walk.mp4',
    'export undefined',
  ])
  expect(takeOwn()).toEqual([])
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
  // Noting the same kind and subject again dismisses the toast, as both derive the same toast id.
  mount(<Exporting />)
  await expect.element(toast).not.toBeInTheDocument()
})

function Started() {
  useInterruptedWorkToasts()
  return null
}

test('one notice names all the posts that a crash has ended', async () => {
  const forget = ['Walk · TikTok', 'Swim · YouTube'].map((subjectId) =>
    noteRunningWork({ kind: 'post', subjectId }),
  )
  const left = Object.entries<string>(localStorage)
  forget.forEach((each) => each())
  left.forEach(([key, note]) => localStorage.setItem(key, note))
  mountScreen(<Started />, {} as Domain)
  // The lookahead lets the two names stand in either order.
  await expect.element(page.getByText(/(?=.*Walk · TikTok).*Swim · YouTube/)).toBeVisible()
  expect(page.getByText(/interrupted/).elements()).toHaveLength(1)
})
