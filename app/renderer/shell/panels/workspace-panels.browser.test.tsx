/*
 * Drives real handles inside the real providers and reads the outcome from the context. `Probe`
 * renders one handle for each panel and copies the context into `panels` after its renders, where
 * the tests look it up. Drags are made of dispatched pointer events, keys go through the browser's
 * keyboard. The expected widths rest on the window size set before mounting.
 */
import { useEffect } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { SidebarProvider, useSidebar } from '../sidebar-state/index.ts'
import { createHeldLibrary } from '../testing/held-library.ts'
import { PanelResizeHandle } from './panel-resize-handle.tsx'
import {
  useWorkspacePanels,
  WorkspacePanelsProvider,
  type WorkspacePanelsValue,
} from './workspace-panels-provider.tsx'
import type { PanelId } from './workspace-panels.ts'

let panels: WorkspacePanelsValue & { isCollapsed: boolean }

function Probe() {
  const values = { ...useWorkspacePanels(), isCollapsed: useSidebar().isCollapsed }
  // Without a dependency list the copy is renewed after each render of `Probe`.
  useEffect(() => {
    panels = values
  })
  return (['sidebar', 'chat', 'editorChat'] as const).map((panel) => (
    <div key={panel} style={{ position: 'relative', width: 300, height: 40 }}>
      <PanelResizeHandle panel={panel} label={panel} />
    </div>
  ))
}

const handleOf = (panel: PanelId) => page.getByRole('separator', { name: panel })

// The mouse is the pointer that is always there, so a handle can capture it.
function point(type: string, clientX: number, target: EventTarget = window, button = 0) {
  const place = { bubbles: true, cancelable: true, pointerId: 1, clientX, button }
  // The result is false when a handler has cancelled the event, which tells whether a press was
  // taken up.
  return target.dispatchEvent(new PointerEvent(type, place))
}

async function drag(panel: PanelId, distance: number, end = 'pointerup'): Promise<void> {
  point('pointerdown', 500, handleOf(panel).element())
  // The window listeners are added in an effect after the press, so a move sent straight away
  // could be lost.
  await expect.poll(() => panels.draggingPanel).toBe(panel)
  point('pointermove', 500 + distance)
  point(end, 500 + distance)
  await expect.poll(() => panels.draggingPanel).toBeNull()
}

beforeEach(async () => {
  // Stored flags from an earlier test would otherwise be loaded on mounting.
  localStorage.clear()
  await page.viewport(1440, 900)
  mountScreen(
    <SidebarProvider>
      <WorkspacePanelsProvider>
        <Probe />
      </WorkspacePanelsProvider>
    </SidebarProvider>,
    createHeldLibrary({}).domain,
  )
  await expect.element(handleOf('sidebar')).toBeInTheDocument()
})

test('the sidebar folds under 140 pixels and comes back after more than 60', async () => {
  // 240 − 90 is 150: too wide to fold, but under the minimum, so the width rests at 200.
  await drag('sidebar', -90)
  expect(panels).toMatchObject({ isCollapsed: false, sidebarWidth: 200 })
  // 200 − 61 is 139 and folds the sidebar; the stored width stays 200.
  await drag('sidebar', -61)
  expect(panels).toMatchObject({ isCollapsed: true, sidebarWidth: 200 })
  // Exactly 60 is not enough, as the distance must be greater.
  await drag('sidebar', 60)
  expect(panels.isCollapsed).toBe(true)
  await drag('sidebar', 61)
  expect(panels).toMatchObject({ isCollapsed: false, sidebarWidth: 200 })
  handleOf('sidebar')
    .element()
    .dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  await expect.poll(() => panels.sidebarWidth).toBe(240)
})

test('only the main button drags, and a drag that the browser cancels lets go of the panel', async () => {
  const isLeftAlone = point('pointerdown', 500, handleOf('editorChat').element(), 2)
  expect(isLeftAlone).toBe(true)
  // A move of 100 to the left widens this panel from 380 to 480. The later move to 900 finds no
  // listener.
  await drag('editorChat', -100, 'pointercancel')
  expect(panels.editorChatWidth).toBe(480)
  point('pointermove', 900)
  expect(panels.editorChatWidth).toBe(480)
})

test('the chat follows the window until it is sized by hand', async () => {
  // (1440 − 240) × 0.284 is 340.8, rounded to 341; at 1900 it is 471.44, which gives 471.
  expect(panels.chatWidth).toBe(341)
  await page.viewport(1900, 900)
  await expect.poll(() => panels.chatWidth).toBe(471)
  // 471 + 29 is 500, and from here on the window's size no longer counts.
  await drag('chat', 29)
  await page.viewport(1440, 900)
  expect(panels.chatWidth).toBe(500)
  handleOf('chat')
    .element()
    .dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  await expect.poll(() => panels.chatWidth).toBe(341)
})

test('a handle is moved with the keyboard, towards where its arrows point', async () => {
  const press = async (panel: PanelId, keys: string) => {
    ;(handleOf(panel).element() as HTMLElement).focus()
    await userEvent.keyboard(keys)
  }
  await press('editorChat', '{ArrowLeft}')
  await expect.element(handleOf('editorChat')).toHaveAttribute('aria-valuenow', '396')
  // `[[` types a single `[`. The handle ignores that key, and the sidebar's shortcut folds the
  // sidebar at 224.
  await press('sidebar', '{ArrowLeft}[[')
  await expect.poll(() => panels).toMatchObject({ isCollapsed: true, sidebarWidth: 224 })
  // End sets the maximum of 360, and setting a width also unfolds the sidebar.
  await press('sidebar', '{End}')
  await expect.poll(() => panels).toMatchObject({ isCollapsed: false, sidebarWidth: 360 })
})
