import { secondsToTicks } from '@kavrix/editor-document'
import { project, video } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { CatalogQuery, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { AudioPanel } from './audio-panel.tsx'

const listItems = async (kind: string, { facets }: CatalogQuery) => ({
  items: [
    { itemId: '1', name: `${facets?.[0]?.value ?? 'any'} ${kind}`, variant: { fileUrl: '/tune' } },
    { itemId: '2', name: 'without a file', variant: { fileUrl: null } },
  ],
  nextCursor: null,
})

test('a mood is found through the grid, and its track added twice is one medium', async () => {
  const get = (assetId: string) => ({ kind: 'audio', assetId, durationTicks: secondsToTicks(2) })
  const opened = { get } as unknown as Map<string, OpenedMedia>
  const editor = createTestHost(project({ main: [video('a', 0, 2)] }), { opened })
  mountScreen(
    <OverHost of={editor}>{(host) => <AudioPanel host={host} onClose={() => {}} />}</OverHost>,
    { getCatalogContext: () => ({ listItems }) } as unknown as Domain,
  )
  const button = (name: string | RegExp) => page.getByRole('button', { name })

  await button('See all').click()
  await button('Sad').click()
  for (const count of [2, 3]) {
    await button(/^sad music/).click()
    await expect.poll(() => editor.items()).toHaveLength(count)
  }
  expect(editor.getHost().document.media.filter(({ name }) => name)).toHaveLength(1)
  expect(document.body.textContent).not.toContain('without a file')

  await button('Back').click()
  await expect.element(page.getByRole('heading', { name: 'Music Categories' })).toBeVisible()
  await button('Back').click()
  await page.getByRole('tab', { name: 'Sound effects' }).click()
  const panel = page.getByRole('tabpanel', { name: 'Sound effects' })
  await expect.element(panel.getByRole('button', { name: /^any sfx.*0:00/ })).toBeVisible()
})
