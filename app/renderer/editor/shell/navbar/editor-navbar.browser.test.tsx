/*
 * Runs the navbar in a real browser, since much of what is checked here is measured: whether
 * buttons stay in the window and whether parts overlap. `Bar` stands in for the editor page,
 * keeping the name in state and showing an error caught by `run` as text. The other tests cover
 * the emptied name, the restore dialog with its leave question, and the locked buttons.
 */
import { createEditorDocumentStore } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { project } from '@kavrix/editor-document/testing'
import { type ComponentProps, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { ensureLocaleResources, getI18n } from '../../../foundation/locale/index.ts'
import common from '../../../locales/pt/common.json'
import editor from '../../../locales/pt/editor.json'
import workspace from '../../../locales/pt/workspace.json'
import { useLeaveCondition } from '../../../shell/leave-conditions.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import type { InteractionLock } from '../../parts/index.ts'
import { ExportButton } from '../export/export-button.tsx'
import { EditorNavbar } from './editor-navbar.tsx'

/**
 * One shared object, because `useSyncExternalStore` compares snapshots by identity and a new one
 * at each call would render without end.
 */
const SAVED = { kind: 'saved', shouldWarnBeforeLeaving: false }
/**
 * Has just the two methods that the save button reads; the cast covers the rest of the type.
 */
const draft = {
  subscribe: () => () => {},
  getSnapshot: () => SAVED,
} as unknown as EditorDraftManager

const TO_FILE = { id: 'file', label: 'To file', onSelect: () => {} }

type BarProps = {
  rename: (name: string) => void
  onRestore: () => Promise<void>
  projectHeader?: ComponentProps<typeof EditorNavbar>['projectHeader']
}

function Bar({ lock, ...props }: BarProps & { lock: InteractionLock }) {
  // The initializer runs once, so typing in the name field does not replace the store.
  const [store] = useState(() =>
    createEditorDocumentStore({
      format: 'kavrix-editor',
      version: 1,
      project: project({ main: [] }),
      media: [],
    }),
  )
  const [name, setName] = useState('Trip')
  const [failure, setFailure] = useState('')
  return (
    <>
      <EditorNavbar
        store={store}
        draft={draft}
        name={name}
        onNameChange={(typed) => {
          setName(typed)
          props.rename(typed)
        }}
        onSave={() => {}}
        run={(task) => void Promise.try(task).catch((error: unknown) => setFailure(String(error)))}
        onRestore={props.onRestore}
        projectHeader={props.projectHeader}
        exportMenu={
          <>
            <ExportButton onOpenExportForm={() => {}} {...lock} />
            <ExportButton isSecondary options={[TO_FILE]} {...lock} />
          </>
        }
        {...lock}
      />
      <p>{failure}</p>
    </>
  )
}

/**
 * The viewport is set before mounting, so that the layout is measured at a known width of 1024
 * pixels.
 */
async function mountBar(onRestore = async () => {}, lock: InteractionLock = {}) {
  await page.viewport(1024, 680)
  const rename = vi.fn()
  mountScreen(<Bar rename={rename} onRestore={onRestore} lock={lock} />, {} as Domain)
  return { rename }
}

test('a long name leaves the buttons in view, and an emptied one comes back', async () => {
  const { rename } = await mountBar()
  const name = page.getByLabelText('Project Name')
  // 205 characters, far more than the bar can show.
  const long = 'A film of the holidays in the mountains, '.repeat(5)
  await name.click()
  await name.fill(long)
  const { right } = page.getByRole('button', { name: 'Share' }).element().getBoundingClientRect()
  expect(right).toBeLessThanOrEqual(1024)
  await userEvent.keyboard('{Enter}')
  await name.click()
  // The second edit starts from the long name, so that is what must come back. Emptying sends ''
  // to `rename` first and the end of editing sends the long name, which is why the last call is
  // checked.
  await name.fill('')
  await userEvent.keyboard('{Enter}')
  await expect.element(name).toHaveValue(long)
  expect(rename).toHaveBeenLastCalledWith(long)
})

test('in a small window with large text, the parts of the bar stand side by side', async () => {
  await page.viewport(1024, 680)
  const { style } = document.documentElement
  // Sizes given in rem grow by a quarter, while the window stays 1024 pixels wide.
  style.fontSize = '125%'
  const i18n = getI18n()
  // Its words are the longest.
  ensureLocaleResources(i18n, 'pt', { common, editor, workspace })
  await i18n.changeLanguage('pt')
  // The root font size and the language belong to the page and not to the mounted screen, so they
  // would leak into the next tests.
  onTestFinished(async () => {
    style.removeProperty('font-size')
    await i18n.changeLanguage('en')
  })
  const projectHeader = { projectName: 'A day of street food in Lisbon', onRender: () => {} }
  const props = { rename: () => {}, onRestore: async () => {}, lock: {} }
  mountScreen(<Bar {...props} projectHeader={projectHeader} />, {} as Domain)
  // Waits for the Portuguese words to be on screen; measuring earlier could catch other widths.
  await expect.element(page.getByRole('button', { name: 'Exportar' })).toBeVisible()
  const bar = page.getByRole('banner').element()
  const parts = [...bar.querySelectorAll('input, button')].map((part) =>
    part.getBoundingClientRect(),
  )
  // The name field, undo, redo, restore, save, the mode switch and the two export buttons. The
  // home link is neither an input nor a button.
  expect(parts).toHaveLength(8)
  // Each gap runs from the right edge of one part to the left edge of the next. A part ending at
  // 300 before one starting at 296 gives -4, an overlap. The last part is measured against the
  // window's edge.
  const gaps = parts.slice(1).map(({ left }, index) => left - parts[index]!.right)
  expect(Math.min(...gaps, 1024 - parts.at(-1)!.right)).toBeGreaterThanOrEqual(0)
})

test('the original edit is restored only when asked twice, and a failure can be read', async () => {
  // Settled by the test itself, so the restore stays under way while the dialog is looked at.
  const restoring = Promise.withResolvers<void>()
  const onRestore = vi.fn(() => restoring.promise)
  await mountBar(onRestore)
  const dialog = page.getByRole('alertdialog')
  const ask = () => page.getByRole('button', { name: 'Restore original edit' }).click()
  await ask()
  // The focus starts on Cancel, so Enter alone must not restore anything.
  await expect.element(dialog.getByRole('button', { name: 'Cancel' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onRestore).not.toHaveBeenCalled()

  await ask()
  await dialog.getByRole('button', { name: 'Restore edit' }).click()
  // While the restore runs, Escape must leave the dialog open; the disabled Close button shows
  // that it is still there.
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog.getByRole('button', { name: 'Close' })).toBeDisabled()
  // The rejection has to close the dialog and still reach `run`, which puts the message on the
  // page.
  restoring.reject(new Error('offline'))
  await expect.element(dialog).not.toBeInTheDocument()
  await expect.element(page.getByText('Error: offline')).toBeVisible()
})

test('what a restore would end is asked about before the restore itself', async () => {
  // The first press is answered with no, the second with yes.
  const answers = [false, true]
  function Recording() {
    // Registers a condition that is active for as long as this is mounted and uses up one answer
    // per question.
    useLeaveCondition(true, async () => answers.shift()!)
    return null
  }
  mountScreen(
    <>
      <Bar rename={() => {}} onRestore={async () => {}} lock={{}} />
      <Recording />
    </>,
    {} as Domain,
  )
  const restore = page.getByRole('button', { name: 'Restore original edit' })
  await restore.click()
  // One answer left means that the first question has been put. Without this wait, the check for
  // no dialog could pass before anything had happened.
  await expect.poll(() => answers).toEqual([true])
  expect(page.getByRole('alertdialog').elements()).toEqual([])
  await restore.click()
  await expect.element(page.getByRole('alertdialog')).toBeVisible()
})

// The same lock with and without a callback: with one, the buttons must stay pressable so that
// they can explain themselves.
test.each([
  ['say so when pressed', vi.fn<() => void>()],
  ['are disabled', undefined],
])('while the engine is not open, the buttons %s', async (_, onInteractionBlocked) => {
  const onRestore = vi.fn(async () => {})
  await mountBar(onRestore, { interactionLocked: true, onInteractionBlocked })
  const names = ['Undo', 'Redo', 'Saved', 'Restore original edit', 'Share']
  for (const name of names) {
    const button = page.getByRole('button', { name, exact: true }).element() as HTMLButtonElement
    // `aria-disabled` is set in both cases, the native `disabled` only when there is no callback
    // to call.
    expect([button.ariaDisabled, button.disabled]).toEqual(['true', !onInteractionBlocked])
    // The element's own click does not wait for the button to become enabled, and a natively
    // disabled button ignores it.
    button.click()
  }
  // One call for each of the five buttons, so none of them acts or stays silent while locked.
  if (onInteractionBlocked) expect(onInteractionBlocked).toHaveBeenCalledTimes(names.length)
  expect(page.getByRole('alertdialog').elements()).toEqual([])
})
