/*
 * Checks that a tab keeps its contents while another is open. `Panel` owns the open tab, which
 * changes either through its own Music button or through `ToSounds`, which sits inside a tab and
 * gets the callback from `useDashedTabs`.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { DashedTabs, DashedTabsContent, useDashedTabs } from './index.ts'

function ToSounds() {
  const { onValueChange } = useDashedTabs()
  return <button onClick={() => onValueChange('sounds')}>Sounds</button>
}

function Panel() {
  const [tab, setTab] = useState('music')
  return (
    <DashedTabs value={tab} onValueChange={setTab}>
      <button onClick={() => setTab('music')}>Music</button>
      <DashedTabsContent value="music" className="flex">
        <input aria-label="Search" />
        <ToSounds />
      </DashedTabsContent>
      <DashedTabsContent value="sounds">Door bell</DashedTabsContent>
    </DashedTabs>
  )
}

test('a tab that is left keeps its state out of sight', async () => {
  mount(<Panel />)
  const search = page.getByLabelText('Search')
  await search.fill('piano')
  await expect.element(page.getByText('Door bell')).not.toBeVisible()

  await page.getByText('Sounds').click()
  await expect.element(page.getByText('Door bell')).toBeVisible()
  await expect.element(search).not.toBeVisible()

  await page.getByText('Music').click()
  // The input is uncontrolled, so `piano` lives in the DOM element alone and would be lost if the
  // tab were unmounted.
  await expect.element(search).toHaveValue('piano')
  await expect.element(search).toBeVisible()
})
