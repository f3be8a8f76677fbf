import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { PanelHeader } from '../parts/index.ts'
import { EditorSidebarRail } from './editor-sidebar-rail.tsx'

test('the keyboard goes from the tab of the open panel into the panel, which is named by it', async () => {
  mountScreen(
    <EditorSidebarRail
      activeItemKey="audio"
      is9x16Display
      canOpen={() => true}
      onItemClick={() => {}}
    >
      <button type="button">Waves</button>
    </EditorSidebarRail>,
    {} as Domain,
  )
  await expect.element(page.getByRole('tabpanel', { name: 'Audio' })).toBeVisible()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('tab', { name: 'Audio' })).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button', { name: 'Waves' })).toHaveFocus()
})

test('a panel without a tab, as those of a picked clip, is named by its own title', async () => {
  mountScreen(
    <EditorSidebarRail
      activeItemKey="filters"
      is9x16Display
      canOpen={() => true}
      onItemClick={() => {}}
    >
      <PanelHeader title="Filters" />
    </EditorSidebarRail>,
    {} as Domain,
  )
  await expect.element(page.getByRole('region', { name: 'Filters' })).toBeVisible()
})
