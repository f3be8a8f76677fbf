/*
 * Checks in a real browser that arrow keys move both selection and focus through a tab strip, and
 * that no tab shifts sideways.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { TabList } from './tab-list.tsx'

const TABS = [
  { value: 'text', label: 'Text' },
  { value: 'media', label: 'Media' },
  { value: 'effects', label: 'Effects' },
]

test('arrow keys choose and focus the next tab, around both ends, and move none', async () => {
  function Panel() {
    const [value, setValue] = useState('text')
    return <TabList tabs={TABS} value={value} onChange={setValue} ariaLabel="Panel" />
  }
  mount(<Panel />)
  // Late fonts would change the tabs' widths after the first measurement.
  await document.fonts.ready
  const places = () =>
    page
      .getByRole('tab')
      .elements()
      .map((tab) => tab.getBoundingClientRect().x)
  const placesAtFirst = places()
  await userEvent.tab()
  // Starting at Text, left wraps to Effects, right wraps back to Text, and another right reaches
  // Media.
  for (const [key, name] of [
    ['{ArrowLeft}', 'Effects'],
    ['{ArrowRight}', 'Text'],
    ['{ArrowRight}', 'Media'],
  ]) {
    await userEvent.keyboard(key!)
    const tab = page.getByRole('tab', { name })
    await expect.element(tab).toHaveFocus()
    await expect.element(tab).toHaveAttribute('aria-selected', 'true')
    // Holds because SteadyLabel reserves the bold width.
    expect(places()).toEqual(placesAtFirst)
  }
})
