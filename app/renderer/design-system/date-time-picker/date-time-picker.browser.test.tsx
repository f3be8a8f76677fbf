/*
 * Drives the date and time picker in a real browser: choosing a day and then a time, the scroll
 * position of the open time lists, and the way through them by keyboard. `Schedule` plays the
 * parent that owns the value and prints it, so that the tests can read back what the picker
 * reported. It is mounted at the bottom of the window because the popover opens upwards.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { DateTimePicker } from './index.ts'

/**
 * `minDate` is null so that the 15th can be chosen on whatever day the test runs.
 */
function Schedule({ start }: { start: string }) {
  const [value, setValue] = useState(start)
  return (
    <>
      <DateTimePicker
        aria-label="When"
        value={value}
        onChange={setValue}
        minDate={null}
        placeholder="Choose a time"
      />
      <output data-testid="value">{value}</output>
    </>
  )
}

/**
 * Reads the printed text back as a date, whose hours are then those of the local clock, as in the
 * picker.
 */
const shownMoment = () => new Date(page.getByTestId('value').element().textContent!)

test('a day comes first with noon, then its hour and minute', async () => {
  await page.viewport(800, 800)
  mount(
    <div className="absolute bottom-0">
      <Schedule start="not a date" />
    </div>,
  )
  // The start text does not parse, so the trigger shows the placeholder.
  await page.getByText('Choose a time').click()
  await page.getByRole('gridcell').getByText('15', { exact: true }).click()
  await expect.poll(shownMoment).toSatisfy((date: Date) => date.getHours() === 12)
  expect(shownMoment().getDate()).toBe(15)

  await page.getByRole('button', { name: '12:00', exact: true }).click()
  await page.getByRole('listbox', { name: 'Hours' }).getByText('09').click()
  await page.getByRole('listbox', { name: 'Minutes' }).getByText('30').click()
  const trigger = page.getByRole('button', { name: 'When' }).element()
  await expect.poll(() => trigger.textContent).toMatch(/, 09:30h$/)
})

test('the time lists open with the chosen time in their middle', async () => {
  await page.viewport(800, 800)
  mount(
    <div className="absolute bottom-0">
      <Schedule start="2026-03-07T14:05:00" />
    </div>,
  )
  await page.getByRole('button', { name: 'When' }).click()
  await page.getByRole('button', { name: '14:05', exact: true }).click()
  const list = page.getByRole('listbox', { name: 'Hours' }).element()
  // Both lists have an option "14"; the hours come first in the document.
  const option = page.getByRole('option', { name: '14', exact: true }).first().element()
  const middleOf = ({ top, height }: DOMRect) => top + height / 2
  const distance = middleOf(option.getBoundingClientRect()) - middleOf(list.getBoundingClientRect())
  expect(Math.abs(distance)).toBeLessThan(2)
})

test('the keyboard goes from the time to its hours, on to the minutes, and by the arrows within them', async () => {
  await page.viewport(800, 800)
  mount(
    <div className="absolute bottom-0">
      <Schedule start="2026-03-07T14:05:00" />
    </div>,
  )
  await page.getByRole('button', { name: 'When' }).click()
  await page.getByRole('button', { name: '14:05', exact: true }).click()
  // Focus starts on 14, so one step up and Enter choose 13. Tab then skips the other hours, since
  // only a chosen option is a tab stop, and lands on 05, from where one step down is 06.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await userEvent.tab()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.poll(() => shownMoment().getHours()).toBe(13)
  expect(shownMoment().getMinutes()).toBe(6)
})
