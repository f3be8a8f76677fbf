/*
 * Presses real keys in a browser against a test host, and checks the effect on the main row, the
 * canvas size and the playback. The project starts with two videos, of 2 and 3 seconds, and the
 * first one selected. The mounted page also holds a text field, a slider and an alert dialog, to
 * see which of them keep their keys.
 */
import { layoutOf, project, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../../testing/mount.tsx'
import type { EditorHost } from '../../host/index.ts'
import { createTestHost, OverHost, type TestHost } from '../../testing/index.ts'
import { useEditorShortcuts } from './index.ts'

/**
 * With nothing hovered, paste falls back to the playhead.
 */
const NO_HOVER = { current: null }
const ignore = () => {}

function Keys({ host, of }: { host: EditorHost; of: TestHost }) {
  useEditorShortcuts({
    host,
    store: of.store,
    isEnabled: true,
    hover: NO_HOVER,
    zoom: 1,
    onZoom: ignore,
    save: ignore,
  })
  return (
    <>
      <input aria-label="name" />
      <input aria-label="slider" type="range" />
      <div role="alertdialog">
        <button type="button">answer</button>
      </div>
    </>
  )
}

/**
 * The row is read from the host anew on each call, so it shows the project after the latest edit.
 */
function openEditor() {
  const editor = createTestHost(project({ main: [video('a', 0, 2), video('b', 2, 3)] }))
  editor.selectItems('a')
  mount(<OverHost of={editor}>{(host) => <Keys host={host} of={editor} />}</OverHost>)
  return { editor, mainRow: () => layoutOf(editor.getHost().project).main }
}

test('keys cut, paste at the playhead, undo, redo and turn the canvas', async () => {
  const { editor, mainRow } = openEditor()
  await userEvent.keyboard('{Control>}x{/Control}')
  // With "a" cut, "b" closes the gap and starts at 0.
  expect(mainRow()).toBe('b 0–3')
  await editor.editor.seek(2.9)
  await userEvent.keyboard('{Meta>}v{/Meta}')
  // The playhead at 2.9 is inside "b", yet the clip lands behind it, at 3, and "b" stays whole.
  // The pasted clip's id is left open.
  expect(mainRow()).toMatch(/^b 0–3, .+ 3–5$/)
  // Two undos take back the paste and the cut, and the redo brings back the cut alone.
  await userEvent.keyboard('{Control>}zz{Shift>}z{/Shift}{/Control}')
  expect(mainRow()).toBe('b 0–3')
  await userEvent.keyboard('{Control>}{Shift>}v{/Shift}{/Control}')
  expect(editor.getHost().project.display).toMatchObject({ width: 1080, height: 1920 })
})

test('fields and dialogs keep their keys, but undo works from a slider', async () => {
  const { editor, mainRow } = openEditor()
  const slider = page.getByLabelText('slider')
  // "a" is selected all along, so a Delete that got through from one of these would remove it.
  for (const control of [page.getByLabelText('name'), page.getByText('answer'), slider]) {
    await control.click()
    await userEvent.keyboard('{Delete}')
  }
  expect(mainRow()).toBe('a 0–2, b 2–5')
  // The slider was clicked last and still has the focus, so the undo that follows is pressed from
  // there.
  editor.getHost().apply(() => ({ project: project({ main: [] }), dropped: [] }))
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(mainRow()).toBe('a 0–2, b 2–5')
})

test('the space bar plays and pauses, and does nothing while there is nothing to play', async () => {
  const { editor } = openEditor()
  const isPlaying = () => editor.editor.getState().isPlayRequested
  await userEvent.keyboard(' ')
  expect(isPlaying()).toBe(true)
  await userEvent.keyboard(' ')
  expect(isPlaying()).toBe(false)
  editor.getHost().apply(() => ({ project: project({ main: [] }), dropped: [] }))
  await userEvent.keyboard(' ')
  // The empty list of failures matters too: the key must be a quiet no-op, not a play that fails.
  expect([isPlaying(), editor.failures]).toEqual([false, []])
})
